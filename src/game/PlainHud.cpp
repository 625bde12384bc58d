/*
 * Draws a simple HUD of sprites and labels: a loading curtain, a hot bar, messages, a death text
 * and, in survival, three gauges. OnCreated makes all widgets and listens to the game for
 * progress, start and failed saves. From then on OnInput turns touches into a choice of slot or a
 * respawn, and OnFrame reads the player anew. Each slot and gauge remembers what it last showed,
 * so that unchanged ones cost little.
 */
#include "game/PlainHud.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "core/settings/Globals.h"
#include "core/text/LanguageWrapper.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Label.h"
#include "engine/interface/Sprite.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "render/building/ItemModels.h"
#include "storage/SaveFailureText.h"
#include "world/items/Item.h"

namespace {

constexpr float kSlotSize = 60, kBarBottom = 10;

// Column and row of assets/paint/interface/places.txt.
SpritePicture Picture(Vector2 place) {
  constexpr float kSize = 32;
  static const std::shared_ptr<Texture> texture = Texture::FromAsset("textures/interface.png");
  // Rows are counted from the top of the texture, but the part is measured from its bottom. In a
  // texture 256 high, row 1 begins at 256 - 2 * 32 = 192.
  const float bottom = static_cast<float>(texture->Height()) - (place.y + 1) * kSize;
  return {.texture = texture, .part = {place.x * kSize, bottom, kSize, kSize}};
}

constexpr Vector2 kSlot{5, 0}, kChosenSlot{6, 0};

Vector2 SlotPlace(int index) {
  // Places are measured from the middle of the screen, and slot 4 is centred: slot 0 lies at -240,
  // slot 8 at 240.
  const float middle = (static_cast<float>(index) - 4) * kSlotSize;
  return {middle, kBarBottom + kSlotSize / 2 - Interface::kDesignHeight / 2};
}

template <typename T, typename... Args>
T& AddWidget(const char* name, SceneObject& parent, Vector2 place, Args&&... args) {
  SceneObject& object = SceneObject::Create(name, &parent);
  object.SetLocalPosition({place, 0});
  return object.Add<T>(std::forward<Args>(args)...);
}

Label& AddText(const char* name, SceneObject& parent, Vector2 place, float height) {
  Label& label = AddWidget<Label>(name, parent, place, "", height);
  label.SetOutline({0, 0, 0, 255});
  // Icons have depth 1, the curtain 2 and texts 3, so that the loading text can be read on the
  // curtain.
  label.SetDepth(3);
  return label;
}

// In the middle of its slot, wherever its body has its grip.
void ShowIcon(MeshRenderer& icon, const Item& item, int metadata) {
  const std::shared_ptr<const Mesh> mesh = ItemModels::GetDrop(item, metadata);
  const Quaternion turn = FromEuler(item.IsBlock() ? Vector3(-25, 45, 0) : Vector3(0, 180, 0));
  const Vector3 extent = mesh->Bounds().Size();
  // A block is scaled until its longest side measures 28, so one with a side of 2 gets 14. Other
  // items get the same factor whatever their extent.
  const float size = item.IsBlock() ? 28 / std::max({extent.x, extent.y, extent.z}) : 44;
  icon.SetMesh(mesh);
  icon.SetMaterials(ItemModels::GetMaterials(item));
  icon.Object().SetLocalRotation(turn);
  icon.Object().SetLocalScale(Vector3(size));
  // Moves the mesh back by its turned and scaled centre. With a centre of (0, 0.5, 0), a half turn
  // about y and a size of 44, the place is (0, -22, 0), and the centre falls on the slot's own.
  icon.Object().SetLocalPosition(turn * mesh->Bounds().Center() * -size);
}

}  // namespace

// ---- Making it ----

void PlainHud::OnCreated() {
  SceneObject& root = Interface::Root();
  _curtain = &AddWidget<Sprite>("Curtain", root, {0, 0}, SpritePicture(), Interface::Size());
  _curtain->SetTint({34, 38, 52, 255});
  _curtain->SetDepth(2);
  for (int i = 0; i < kSlots; ++i) MakeSlot(i);
  _text = &AddText("Text", root, {0, -200}, 26);
  _death = &AddText("Death", root, {0, 40}, 44);

  Listen(_game.ProgressChanged, [this](int percent) { ShowProgress(percent); });
  // The bar has to have as many places in the inventory as there are slots here, since OnFrame
  // uses the index of one for the other. A progress of 100 then lifts the curtain.
  Listen(_game.Started, [this] {
    _game.Player().SetHotBarCount(kSlots);
    ShowProgress(100);
  });
  Listen(_game.SaveFailed, [this](const std::exception& error) { Tell(SaveFailureText(error)); });

  // The upper edge of the slots: 10 + 60 = 70 units above the bottom of the screen, turned into
  // pixels.
  const float barTop = Interface::ToPixels(SlotPlace(0) + kSlotSize / 2).y;
  const Vector2 screen(Graphics::Width(), Graphics::Height());
  _game.Input().SetBorders({0, 0}, barTop, {screen.x, 0}, screen.y, {});

  // Outside survival _gauges stays empty, which OnFrame takes as the sign to skip both gauges and
  // death text.
  if (!Globals::IsSurvival()) return;
  const float above = SlotPlace(0).y + kSlotSize / 2 + 16, side = 4.4f * kSlotSize;
  // The order counts, as OnFrame fills them by index: health, food, armor.
  _gauges = {{.full = {0, 1}, .half = {1, 1}, .empty = {2, 1}},
             {.full = {1, 2}, .half = {2, 2}, .empty = {3, 2}},
             {.full = {2, 3}, .half = {3, 3}, .empty = {4, 3}}};
  MakeGauge(_gauges[0], {-side, above}, 25);
  MakeGauge(_gauges[1], {side, above}, -25);
  MakeGauge(_gauges[2], {-side, above + 28}, 25);
}

void PlainHud::MakeSlot(int index) {
  Slot& slot = _slots[static_cast<size_t>(index)];
  slot.frame = &AddWidget<Sprite>("Slot", Interface::Root(), SlotPlace(index), Picture(kSlot), Vector2(kSlotSize - 4));
  // The mesh has an object of its own because ShowIcon turns and scales it; the count hangs on the
  // frame and stays upright.
  Widget& place = AddWidget<Widget>("Item", slot.frame->Object(), {0, 0});
  place.SetDepth(1);
  slot.icon = &place.Object().Add<MeshRenderer>();
  slot.count = &AddText("Count", slot.frame->Object(), {16, -16}, 20);
}

void PlainHud::MakeGauge(Gauge& gauge, Vector2 place, float step) {
  for (size_t i = 0; i < gauge.icons.size(); ++i) {
    // A negative step fills from the right inwards: from 264 with -25, the points lie at 264, 239,
    // 214 and so on.
    const Vector2 there = place + Vector2(static_cast<float>(i) * step, 0);
    gauge.icons[i] = &AddWidget<Sprite>("Point", Interface::Root(), there, Picture(gauge.empty), Vector2(26));
  }
}

// ---- Texts ----

void PlainHud::ShowProgress(int percent) {
  _curtain->Object().SetActive(percent < 100);
  _text->SetText(percent < 100 ? fmt::format("{} {} %", LanguageWrapper::Get("MainMenu_LOADING"), percent) : "");
}

void PlainHud::Tell(std::string text) {
  // Ends the wait of an earlier message, which would otherwise wipe out this one. A text told 3
  // seconds after another stays its full 5 seconds, not 2.
  StopRoutines();
  _text->SetText(std::move(text));
  Start(Forget(_text));
}

Routine PlainHud::Forget(Handle<Label> label) {
  constexpr float kSecondsToRead = 5;
  co_await Seconds(kSecondsToRead);
  // The label may have gone during the wait, so the handle is asked first.
  if (label) label->SetText("");
}

// ---- The hot bar, by finger or mouse; after death any touch leads on ----

void PlainHud::OnInput() {
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase != Touch::Phase::Began) continue;
    if (_game.Player().IsDead()) return _game.Respawn();
    // Measured from the lower left corner of slot 0. A touch at x = -100 gives -100 + 240 + 30 =
    // 170, and 170 / 60 rounds down to slot 2.
    const Vector2 way = Interface::FromPixels(touch.position) - SlotPlace(0) + kSlotSize / 2;
    // A plain cast would round -0.5 to 0 and let a touch just left of the bar choose the first
    // slot; floor makes it -1, which is refused below.
    const int slot = static_cast<int>(std::floor(way.x / kSlotSize));
    if (_game.Input().IsInputEnabled() && way.y < kSlotSize && slot >= 0 && slot < kSlots)
      _game.Actions().SelectHotKey(slot);
  }
}

// ---- What has changed ----

void PlainHud::OnFrame() {
  Player& player = _game.Player();
  const auto hotBar = player.Inventory().HotBar();
  for (size_t i = 0; i < hotBar.size(); ++i) Show(_slots[i], hotBar[i]);
  const int chosen = _game.Actions().HotKey();
  if (std::exchange(_chosen, chosen) != chosen) {
    for (int i = 0; i < kSlots; ++i)
      _slots[static_cast<size_t>(i)].frame->SetPicture(Picture(i == chosen ? kChosenSlot : kSlot));
  }
  if (_gauges.empty()) return;
  _gauges[0].Show(player.Health());
  _gauges[1].Show(player.FoodLevel());
  const int armor = player.Inventory().TotalArmorValue();
  _gauges[2].Show(armor);
  for (Sprite* icon : _gauges[2].icons) icon->Object().SetActive(armor > 0);
  // Leaves when the text already fits: dead with a text, or alive without one. Otherwise the text
  // is set at death and cleared after the respawn.
  if (player.IsDead() != _death->Text().empty()) return;
  _death->SetText(player.IsDead() ? LanguageWrapper::Get("DieWnd_Respawn") : "");
}

void PlainHud::Show(Slot& slot, const SharedStack& stack) {
  const Item* item = stack ? stack->GetItem() : nullptr;
  const std::array<int, 3> now =
      item ? std::array<int, 3>{stack->ItemId(), stack->StackSize(), stack->ItemDurability()} : std::array<int, 3>{};
  // Id, size and durability together decide whether anything is drawn anew; an empty slot counts
  // as three zeros. Without this, mesh and materials would be fetched for each slot in each frame.
  if (std::exchange(slot.shown, now) == now) return;
  slot.count->SetText(now[1] > 1 ? std::to_string(now[1]) : "");
  slot.icon->SetEnabled(item != nullptr);
  // Only the low eight bits of the durability choose the model, so 260 gives 4.
  if (item) ShowIcon(*slot.icon, *item, now[2] & 255);
}

void PlainHud::Gauge::Show(int value) {
  if (std::exchange(shown, value) == value) return;
  for (int i = 0; i < static_cast<int>(icons.size()); ++i) {
    // Each icon stands for two points. A value of 5 leaves 5, 3, 1 and -1 for the first four:
    // full, full, half, empty.
    const int points = value - 2 * i;
    icons[static_cast<size_t>(i)]->SetPicture(Picture(points >= 2 ? full : points == 1 ? half : empty));
  }
}
