// The look of the interface: every colour, size and time that windows share. Sizes are units, 720 to the screen's
// height.
#pragma once

#include "engine/Maths.h"

namespace Theme {

// ---- Type, as heights of a line ----
constexpr float TitleText = 40, ButtonText = 30, BodyText = 26, SmallText = 22;

// ---- Colours ----
constexpr Color Dark{0x1e, 0x22, 0x30}, Text{0xf7, 0xf4, 0xea}, Dim{0xaa, 0xb6, 0xc3};
constexpr Color Accent{0xf2, 0xb3, 0x3d}, Good{0x79, 0xb2, 0x3c}, Danger{0xd8, 0x45, 0x3d};
constexpr Color Outline{0x12, 0x14, 0x1c}, White, Black{0, 0, 0}, Clear{0, 0, 0, 0};
constexpr Color Rule{0xaa, 0xb6, 0xc3, 60}, Selected{128, 128, 128};
constexpr Color CardShade{0, 0, 0, 102}, PageShade{0, 0, 0, 153}, DeathShade{90, 8, 8, 150}, OpaqueShade{20, 23, 33};
constexpr Color LoadingShade{44, 12, 40, 56};

// ---- Spacing ----
constexpr float SmallGap = 4, Gap = 12, Padding = 24, ScreenMargin = 16;

// ---- Controls ----
constexpr float Control = 80, SmallestTouch = 60;  // the second is also the height of a sheet's controls
constexpr float Thumb = 88;                        // 7 mm on a phone
constexpr float ButtonWidth = 220;                 // at least, with words
constexpr float Icon = 64, SmallIcon = 32, Knob = 48, TickBox = 48;
constexpr float Bar = 24, ScrollBar = 8, Caret = 2, RuleWidth = 2, Spinner = 64;
constexpr float FrameScale = 1.5f;  // units for each texel of a frame's border

// ---- Windows ----
constexpr float CardWidth = 640, PageWidth = 1200, TitleStrip = 64, LoadingBar = 600;
constexpr float HotBarRoom = 76;  // that sheets leave free above the screen's margin

// ---- The store ----
constexpr float WareTile = 236, CoinTile = 384, WareIcon = 120, PricePlate = 40, BadgePadding = 6, TileFigure = 138;
constexpr float OfferPicture = 216, OfferIcon = 176, OfferRow = 112, PreviewFigure = 320;
constexpr float PackList = 420, PackIcon = 48;
constexpr Color Price{0xff, 0xd9, 0x6a}, OtherRow{214, 214, 222};

// ---- The HUD ----
constexpr float Pad = 300, PadButton = 92, MoveButton = 112, StatIcon = 32, Crosshair = 48;
constexpr Color HudPlate{255, 255, 255, 170}, DamageFlash{255, 0, 0, 220};
constexpr float HealthBlink = 0.1f, DamageFlashTime = 0.35f;  // seconds

// ---- The toolbox ----
constexpr float ToolboxScale = 1.25f;  // on phones
constexpr float SlotPadding = 7, SmallestSlot = 54, LargeSlot = 92, WearBar = 6, SheetSection = 320, SignWidth = 560;
constexpr float FigureSection = 360, FigureHeight = 340, SignPost = 44, SignLight = 0.3f;
constexpr Color Ghost{255, 255, 255, 40};          // a gauge behind its shutter
constexpr float NameStay = 1.2f, NameFade = 0.6f;  // seconds, of an item's name above the hot bar
constexpr Color Lacking{190, 190, 190};            // over a recipe that cannot be made
constexpr Color Short{0xff, 0x8a, 0x7a};           // what is missing
constexpr Color Shadow{0, 0, 0, 110};              // a picture of what is not there yet

// ---- The chat ----
constexpr Color MessageGround{12, 14, 28, 110}, Chosen{0x9c, 0xe8, 0x5a}, Blue{0x4a, 0x8f, 0xe0};

// ---- The menu ----
constexpr float LogoWidth = 560, MenuButton = 340, LowMenuButton = 64, MenuIcon = 48, WideCard = 880;
constexpr float WorldTile = 340, WorldDetails = 270;
constexpr Color WorldShade{0x92, 0x9a, 0xa8};

// ---- The options ----
constexpr float OptionTab = 128, OptionGap = 8, OptionValue = 340, FigureOption = 200;
constexpr float CompactOption = 1 / 1.2f;  // of a row's height, beside a banner
constexpr Vector2 Lever{80, 48};
constexpr Color Highlight{0, 255, 0}, HalfShade{20, 23, 33, 128};

// ---- States ----
constexpr float HoverLight = 0.1f, DisabledAlpha = 0.4f, HudAlpha = 0.6f;
constexpr float PressedDrop = 2, PressedIconScale = 0.9f;

// ---- Times, in seconds ----
constexpr float FadeIn = 0.1f, TypingDelay = 0.1f, CaretBlink = 0.5f, CoinPulse = 0.4f;

}  // namespace Theme
