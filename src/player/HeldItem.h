// What the player sees of his own hand: the item in it, the bow as it is drawn, or his bare arm; and how it moves.
//
//   HeldItem& hand = HeldItem::Make(player);           // shows what he holds, sways as he walks, takes his light
//   hand.BuildAnimation();                             // one swing: a tap
//   hand.DigAnimation();                               // swing after swing, until StopDigAnimation
//   Listen(hand.HitTargetBlock, [this] { Chip(); });   // each time one lands
//
//   hand.PlayBowAnimation();                           // a finger came to rest, with a bow in the hand
//   hand.StopBowAnimation();                           // it was lifted
//   LaunchProjectile(ray, hand.BowPullStrength());
//
// A camera of its own draws it over the world, so it never dips into a wall. Its movements are written in
// assets/clips/hand.txt. Figures that hold something take GeneratedModel and ItemModels::GetTool.
#pragma once

#include <string>

#include "engine/animation/Clip.h"
#include "engine/scene/Component.h"

class ClipPlayer;
class GeneratedModel;
class Player;
class SkinPack;

class HeldItem : public Component {
 public:
  static HeldItem& Make(Player& player);
  explicit HeldItem(Player& player) : _player(player) {}

  // ---- Movements: once, or over and over until they are stopped, which lets the last one end ----
  void BuildAnimation(Clip::Mode mode = Clip::Mode::Once);
  void DigAnimation(Clip::Mode mode = Clip::Mode::Loop);
  void EatAnimation(Clip::Mode mode = Clip::Mode::Loop);
  void StopBuildAnimation();
  void StopDigAnimation();
  void StopEatAnimation();
  void StopAllAnimations();

  // A swing lands; a bite is taken.
  Event<> HitTargetBlock, Eat;

  // ---- The bow: nothing happens without one in the hand ----
  void PlayBowAnimation();
  void StopBowAnimation();
  bool IsPlayingBowAnimation() const;
  float BowPullStrength() const { return _bowPullStrength; }  // of the last shot, from 0.1 to 1
  Event<> BowDrawn, BowReleased;                              // not when it is put away

  void OnCreated() override;
  void OnFrame() override;

 private:
  // Tells apart what looks different.
  struct Look {
    int item = -1;                   // 0 is the bare hand
    int variant = 0;                 // of a block, or the skin
    const SkinPack* pack = nullptr;  // of the skin
    bool operator==(const Look&) const = default;
  };
  Look CurrentLook() const;
  void Show(Look look);
  void ShowBow(int stage);
  void Walk(bool isWalking);
  void Play(const char* clip, Clip::Mode mode);
  void OnCalled(const std::string& name);

  Handle<Player> _player;
  ClipPlayer* _clips = nullptr;      // on the same object
  GeneratedModel* _model = nullptr;  // below it
  Look _look;
  bool _isWalking = false;
  float _bowPullStrength = 0;
};
