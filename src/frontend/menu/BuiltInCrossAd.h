// The three tiles that ship with the game: little scenes in which an arm swings to and fro. All open
// Constants::CrossAdsURL. Their pictures are in assets/paint/interface/promotion.txt.
#pragma once

#include <string_view>
#include <vector>

#include "frontend/menu/CrossAd.h"

class BuiltInCrossAd : public CrossAd {
 public:
  std::string URL() const override;
  bool IsReady() const override { return true; }

 protected:
  // An arm that swings between two angles: degrees from pointing up, to the left.
  struct Actor {
    Ui arm;
    float start = 0, end = 0;
  };

  void Build(Ui tile) final;
  // Answers the right actor, who sets the pace.
  virtual Actor BuildScene(Ui tile) = 0;
  // A swing begins, towards the end or back from there.
  virtual void OnSwing(bool /*isForwards*/) {}

  // A person on the ground, whose one arm hangs down. Answers the other, the one on the left (-1) or on the right (1).
  static Ui AddPerson(Ui tile, float x, std::string_view colour, float side, std::string name, std::string_view tool);
  static Ui AddPicture(Ui tile, std::string name, std::string_view picture, Vector2 place, Vector2 pivot);
  static void Turn(const Actor& actor, bool isForwards, std::function<void()> done = {});

 private:
  void Swing(bool isForwards);

  Actor _rightActor;
};

// A miner; each blow takes a block away.
class BuildCrossAd : public BuiltInCrossAd {
 public:
  int Id() const override { return -3; }

 private:
  Actor BuildScene(Ui tile) override;
  void OnSwing(bool isForwards) override;
  void OnSwitched() override { ShowAllBlocks(); }
  void ShowAllBlocks();

  std::vector<Ui> _blocks;
};

// Three friends, of whom one waves.
class MultiplayerCrossAd : public BuiltInCrossAd {
 public:
  int Id() const override { return -2; }

 private:
  Actor BuildScene(Ui tile) override;
};

// Two who fence.
class PVPCrossAd : public BuiltInCrossAd {
 public:
  int Id() const override { return -1; }

 private:
  Actor BuildScene(Ui tile) override;
  void OnSwing(bool isForwards) override { Turn(_leftActor, isForwards); }

  Actor _leftActor;
};
