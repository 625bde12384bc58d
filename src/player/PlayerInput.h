// Turns what fingers, keys and buttons do into what the player wants: look, dig, build, jump, fly. It never touches the
// world itself; the game listens.
//
//   auto& input = scene.Add<PlayerInput>(player, gestures);
//   Listen(input.Build, [this](const Ray& ray) { UseItemOrHit(ray); });
//   input.SetEnabled(false);            // while a window is open
//
// A finger that drags looks round, and digs no more until it is lifted. One that rests first digs after 0.45 s, until
// the block breaks, and goes on with the next one, also when it slides there. A tap builds or uses what is in the hand.
// Rays go through the finger, or through the crosshair in the mode with split controls.
#pragma once

#include <optional>
#include <vector>

#include "engine/Event.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class FingerGesturesWrapper;
class Player;

class PlayerInput : public Component {
 public:
  PlayerInput(Player& player, FingerGesturesWrapper& gestures);

  // ---- What the player wants ----
  Event<Vector2> Move;  // x to the right, y ahead
  Event<> Jump;
  Event<Quaternion, int> Look;  // the new rotation of the head, and the finger
  Event<> FingerDown;           // a finger came to rest
  Event<const Ray&> FingerUp;   // and was lifted; the ray goes through the crosshair
  Event<const Ray&> Build;
  Event<const Ray&> DigStart, Dig;  // Dig: the block breaks now, or the food is eaten
  Event<const Ray*> DigStop;        // the ray may be none
  Event<const Ray&> Select;         // the block there is to be highlighted
  Event<bool> MoveModeChanged;      // to fly, or to walk
  Event<> EscapePressed;            // windows and the pause menu do not hear it here: see ui/Window.h
  Event<> ReturnBtnPressed, SlashButtonPressed;

  // ---- What the game tells it ----
  // Off while windows are open. What a finger was doing ends.
  void SetInputEnabled(bool enabled);
  bool IsInputEnabled() const { return _isInputEnabled; }
  // Set while the player types or a menu is on its way, for those who listen to keys. The input itself ignores it.
  bool Lock = false;
  // Where the head looks: yaw and pitch in degrees.
  Vector2 RotationAngle() const;
  void SetRotationAngle(Vector2 angle);
  // The highlight has moved to another block: the finger has to rest anew.
  void SetNewBlockSelected();
  // Parts of the screen that belong to controls: below and right of one corner, below and left of the other, below the
  // hot bar, above the top buttons, and more rectangles.
  void SetBorders(Vector2 topRightCorner, float hotbarsTop, Vector2 topLeftCorner, float topButtonsBottom,
                  std::vector<Rectangle> rects);
  bool CantAction(Vector2 pixel) const;

  // ---- Buttons, and the keys that stand for them ----
  void DoMove(Vector2 way) { Move.Raise(way); }
  void DoJump() { Jump.Raise(); }
  void JumpBtnOnClick();
  void FlyBtnOnClick();
  void EscapeBtnOnPress() { EscapePressed.Raise(); }
  void ReturnBtnPress() { ReturnBtnPressed.Raise(); }
  void SlashButtonPress() { SlashButtonPressed.Raise(); }

  void OnCreated() override;
  void OnFixedStep() override;
  void OnLateFrame() override;

 private:
  void OnDragBegin(int finger, Vector2 point);
  void OnDragMove(int finger, Vector2 point, Vector2 delta);
  void OnDragEnd(int finger);
  void OnRestBegin(int finger, Vector2 point);
  void OnRest(int finger, Vector2 point);
  void OnTap(Vector2 point);
  void Turn(Vector2 delta, int finger);
  void StartDigging(Vector2 point);
  void StopDigging(const Ray* ray = nullptr);
  void DoSelect(Vector2 point);
  void ForgetTouches();
  Ray RayThrough(Vector2 point) const;  // or through the crosshair

  Player& _player;
  FingerGesturesWrapper& _gestures;
  bool _isInputEnabled = true;
  Vector2 _rotationAngle{0};  // yaw without limit, pitch from -89 to 89

  // ---- The touch ----
  int _dragLookFinger = -1;  // turns the view
  int _digFinger = -1;       // came to rest
  bool _isDragBeforeStationary = false, _isStationaryBeforeDrag = false;
  bool _isMoving = false;  // dragged too far to dig
  bool _isSelecting = false, _newBlockSelected = false;
  bool _isFingerDown = false, _isLifted = false;
  bool _isBuilding = false;  // it was a tap

  // ---- Digging ----
  bool _isDigging = false;
  float _breakTime = 0;     // of the last block, in seconds; 0 until this touch digs
  double _lastDigTime = 0;  // the wait counts from here

  // ---- Where it does nothing ----
  Vector2 _topRightCorner{0}, _topLeftCorner{0};
  float _hotbarsTop = 0, _topButtonsBottom = 0;
  std::vector<Rectangle> _rects;
};
