// The least that one needs on the screen to play: the hot bar, hearts, hunger and armour, and a line of text. The real
// interface takes its place.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/Maths.h"
#include "engine/scene/Component.h"
#include "world/items/ItemStack.h"

class Game;
class Label;
class MeshRenderer;
class Sprite;

class PlainHud : public Component {
 public:
  explicit PlainHud(Game& game) : _game(game) {}

  static constexpr int kFrameOrder = -100;  // before gestures
  void OnCreated() override;
  void OnInput() override;
  void OnFrame() override;

 private:
  static constexpr int kSlots = 9;

  struct Slot {
    Sprite* frame = nullptr;
    MeshRenderer* icon = nullptr;
    Label* count = nullptr;
    std::array<int, 3> shown{};  // id, count and durability
  };
  // Ten icons of two points each.
  struct Gauge {
    std::array<Sprite*, 10> icons{};
    Vector2 full, half, empty;  // places in the texture
    int shown = -1;
    void Show(int value);
  };

  void ShowProgress(int percent);  // of loading; 100 hides it
  void Tell(std::string text);     // for a few seconds
  void MakeSlot(int index);
  void MakeGauge(Gauge& gauge, Vector2 place, float step);
  void Show(Slot& slot, const SharedStack& stack);
  static Routine Forget(Handle<Label> label);

  Game& _game;
  std::array<Slot, kSlots> _slots;
  int _chosen = -1;
  std::vector<Gauge> _gauges;  // health, hunger, armour; none in creative games
  Label* _text = nullptr;
  Label* _death = nullptr;
  Sprite* _curtain = nullptr;  // while the land is loaded
};
