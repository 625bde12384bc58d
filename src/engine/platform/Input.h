// What the player did with fingers, mouse and keys since the last frame, and what the system told the program.
//
//   for (const Touch& touch : Input::Touches()) {
//     if (touch.phase == Touch::Phase::Began) ...
//   }
//   if (Input::IsHeld(Key::Space)) ...
//
// The mouse is a finger while its left button is down, and its wheel is a pinch. Main thread only.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/Event.h"
#include "engine/Maths.h"

// One notice of one finger. It gets Began once, Held in each later frame, whether it moves or not, and Ended once.
// Began and Ended can come in the same frame.
struct Touch {
  enum class Phase { Began, Held, Ended };
  int finger = 0;  // the lowest number that is free when the finger touches down
  Phase phase = Phase::Began;
  Vector2 position{0};            // pixels from the lower left corner of the screen
  Vector2 movement{0};            // since the last notice of this finger
  float seconds = 0;              // since it touched down
  float pixelsPerMillimetre = 0;  // on the glass; of a mouse, on a monitor
};

// Two fingers that move apart (positive) or together, or a turning wheel.
struct Pinch {
  Vector2 position{0};  // the middle between the fingers, or the mouse
  float movement = 0;   // how much the distance between the fingers has grown since the last frame, in pixels
  float wheel = 0;      // steps of the wheel away from the player; zero for fingers
};

// Keys by their place on the keyboard, named after what a US keyboard has there. The numbers are the ones that USB
// keyboards send.
// clang-format off
enum class Key : uint16_t {
  None = 0,
  A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit1 = 30, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
  Return = 40, Escape, Backspace, Tab, Space, Minus, Equals,
  Comma = 54, Period, Slash,
  F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Home = 74, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
  LeftControl = 224, LeftShift, LeftAlt, RightControl = 228, RightShift, RightAlt,
};
// clang-format on

// A piece of what was typed: a text, or a key that edits one.
struct Typed {
  std::string text;  // UTF-8
  Key key = Key::None;
};

namespace Input {

// Takes in everything that happened since the last call. The engine does this at the beginning of each frame.
void Poll();

// ---- Fingers ----

std::span<const Touch> Touches();
// None in a frame in which nothing pinches.
const std::optional<Pinch>& CurrentPinch();
// In pixels; none until a mouse has moved, and while it is outside the window.
std::optional<Vector2> MousePlace();

// ---- Keys ----

bool IsHeld(Key key);
bool WentDown(Key key);  // in this frame

// The escape key or a phone's back key went down; also while a text is being typed.
extern Event<>& EscapePressed;

// Between these two calls the player types a text, on the screen's keyboard where there is one. All keys but Escape
// then belong to the text: neither held nor gone down.
void StartTyping();
void StopTyping();
// Ends by itself when the player puts the screen's keyboard away.
bool IsTyping();
// Whether typing covers the lower part of the screen.
bool HasScreenKeyboard();
// What was typed in this frame, in order; a key that is held down repeats.
std::span<const Typed> WhatWasTyped();

// ---- The system ----

extern Event<bool>& FocusChanged;
// The program leaves the screen (true) or comes back. What must survive has to be on the disk when the handlers return:
// the system may end the program at any time afterwards.
extern Event<bool>& PauseChanged;
bool IsAway();  // from the one to the other; a phone stops the program meanwhile, a PC does not
extern Event<>& MemoryRanLow;
extern Event<>& QuitAsked;

// ---- Without a player ----

// The next Poll takes these in, after the real input.
void SimulateTouchDown(int finger, Vector2 position);
void SimulateTouchMove(int finger, Vector2 position);
void SimulateTouchUp(int finger, Vector2 position);
void SimulateMouseMove(Vector2 position);
void SimulateWheel(float steps);
void SimulateKeyDown(Key key);
void SimulateKeyUp(Key key);
void SimulateText(std::string_view text);
void SimulatePause(bool paused);

// The key of that name, such as "W", "Space", "Left Shift" or "F3". Throws ArgumentError when there is none.
Key KeyNamed(const std::string& name);

}  // namespace Input
