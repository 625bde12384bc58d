// Plays as somebody does who never plays nicely: everything at once, in odd places, for too long, and away in the
// middle of it. What that player does are steps of journeys, drawn from the tables of Whims.cpp.
//
//   play at random for 10 minutes      in worlds only; the same --seed leads to the same play
//   wander for 10 minutes              through the whole application; the disk and the network have a say, too
//
// Both end at the first thing that goes wrong and tell the last steps. All of them lie beside the journey's pictures,
// as a journey that leads there again.

#include <algorithm>
#include <deque>
#include <filesystem>
#include <fstream>
#include <optional>

#include "core/settings/Globals.h"
#include "driver/AnythingSteps.h"
#include "driver/BackingOut.h"
#include "driver/BodyWatch.h"
#include "driver/GameSteps.h"
#include "driver/Journey.h"
#include "driver/ServerSteps.h"
#include "driver/Watches.h"
#include "driver/Whims.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "game/Game.h"
#include "player/Player.h"
#include "store/StoreService.h"
#include "ui/Window.h"
#include "windows/store/OfferParts.h"

using Whims::Kind;

namespace {

std::optional<ErrorWatch> errors;

bool IsUnderAShade() {
  return Window::Top() && Window::Top()->GetRole() == Window::Role::Modal;
}

// ---- Doing steps, and keeping them ----

bool IsDone(const std::string& step) {
  try {
    Journey::Do(step);
    return true;
  } catch (const Journey::NotPossibleError&) {
    return false;
  }
}

class Play {
 public:
  Play() : random(Random::Int(0, 1 << 24)), _played(Journey::PictureFolder() / "played.txt") {
    Do(fmt::format("chance {}", random.Next(1 << 20)));  // so that the steps alone lead there again
  }

  // One that is not possible is left out.
  void Do(const std::string& step) {
    const int64_t start = Time::FrameCount();
    try {
      Try(step);
      if (Journey::CountFailures() > _failures) throw Error("Something went wrong");
      if (errors) errors->Check();
      if (const std::string& who = BodyWatch::Get().Fault(); who != "nobody") throw Error("In a block stands " + who);
    } catch (const std::exception& error) {
      throw Error(error.what() + Describe());
    }
    if (!IsWaiting(step)) _frames += Time::FrameCount() - start;
  }

  // Without those that wait for the disk or the network.
  int64_t Frames() const { return _frames; }

  Randomizer random;

 private:
  static bool IsWaiting(const std::string& step) {
    return step == "leave" || step.starts_with("back to") || step == "wait while busy" || step == "wait for the link";
  }

  // Also one that is not possible may have let frames pass, or have drawn on chance.
  void Try(const std::string& step) {
    _played << "try " << step << std::flush;  // at once, in case the program ends here
    _last.push_back(step);
    if (_last.size() > 30) _last.pop_front();
    const bool wasPossible = IsDone(step);
    std::string note = TakeLastChosenControl() + (wasPossible ? "" : " (not possible)");
    if (!note.empty()) note.insert(0, "  # ");
    _played << note << "\n";
    _last.back() += note;
  }

  std::string Describe() const {
    std::string text = "\nThe last steps were:";
    for (const std::string& step : _last) text += "\n  " + step;
    return text;
  }

  const int _failures = Journey::CountFailures();
  std::ofstream _played;
  std::deque<std::string> _last;
  int64_t _frames = 0;
};

// ---- In worlds ----

void PlayAtRandom(int frames) {
  Play play;
  if (!Player::Instance()) play.Do("open " + Whims::DrawWorld(play.random));
  while (play.Frames() < frames) {
    for (const std::string& step : Whims::Draw(Kind::InAWorld, play.random)) play.Do(step);
    play.Do(fmt::format("wait {} frames", play.random.Next(1, 15)));
    const bool isOutOfTheGame = !Player::Instance() || !Playing().IsPlaying() || IsUnderAShade();
    if (isOutOfTheGame || play.random.Next(4) == 0) play.Do("back to the game");
  }
}

// ---- Everywhere ----

class Wanderer {
 public:
  explicit Wanderer(int frames) : _frames(frames) {}

  void Wander() {
    Do("real time off");
    while (_play.Frames() < _frames) {
      IsInAWorld() ? ActInAWorld() : ActInTheMenu();
      Do(fmt::format("wait {} frames", _play.random.Next(1, 15)));
      if (IsLinkLost() && Happens(12)) Do("regain the link");
    }
    GoHome();
    Do("lose the link");  // which tells whether the server has lived so long
    Do("regain the link");
    Log::Info(_visits.Describe());
    Log::Info("Memory at the main menu: " + _memory.Check());
  }

 private:
  bool Happens(int percent) { return _play.random.Next(100) < percent; }

  void ActInAWorld() {
    if (Happens(1)) return RunErrand();
    if (IsUnderAShade()) return Happens(15) ? Do("regain control") : Follow(Kind::Anywhere);
    if (Window::Top() && Happens(25)) return Do("regain control");
    if (Globals::IsMultiplayerMode && Happens(25)) return Follow(Kind::InARoom);
    Follow(Happens(85) ? Kind::InAWorld : Happens(60) ? Kind::AroundAWorld : Kind::Anywhere);
  }

  void ActInTheMenu() { Happens(IsAtMainMenu() ? 50 : 7) ? RunErrand() : Follow(Kind::Anywhere); }

  void GoHome() {
    Do("back to the main menu");
    _memory.Sample();
  }

  // Now and then something comes between two of its steps.
  void RunErrand() {
    GoHome();
    for (const std::string& step : Whims::Draw(Kind::Errand, _play.random)) {
      if (Happens(6)) Follow(Kind::Anywhere);
      Do(step);
    }
  }

  // Worlds are left and entered through their windows only.
  void Follow(Kind kind) {
    const std::vector<std::string> steps = Whims::Draw(kind, _play.random);
    if (std::ranges::count(steps, "leave") > 0) return;
    for (const std::string& step : steps) {
      if (kind != Kind::Anywhere && !IsInAWorld()) return;
      Do(step == "back to the game" ? "regain control" : step);
    }
  }

  void Do(const std::string& step) {
    _play.Do(step);
    _visits.Look();
    SetThreadsAsAsked();
    if (Engine::IsQuitting()) throw Error("The game has ended after \"" + step + "\"");
    if (IsAsked(Term("MainMenu_WANTEXIT"))) _play.Do("key Escape");
    if (_play.Frames() < _frames * 4 / 5 && IsOfferedNoMoreAds()) _play.Do("press BuyItemWnd/Close");
  }

  // Two things are declined: to quit, and until near the end to be rid of the ads.
  static bool IsAsked(const Caption& title) {
    if (!Window::Top()) return false;
    const std::vector<Label*> labels = Window::Top()->Object().FindAllInChildren<Label>();
    return std::ranges::count(labels, title.Text(), &Label::Text) > 0;
  }

  static bool IsOfferedNoMoreAds() {
    if (!Window::Top() || Window::Top()->Object().Name() != "BuyItemWnd") return false;
    const StoreItem* removal = StoreService::Instance().GetItem("remove_ads");
    return removal && IsAsked(NameOf(*removal));
  }

  const int _frames;
  Play _play;
  VisitWatch _visits;
  MemoryWatch _memory;
};

const Journey::Steps kSteps([] {
  using Journey::Words;
  Journey::AddStep("try", [](Words& words) { IsDone(words.Rest()); });
  Journey::AddStep("mind every error", [](Words&) { errors.emplace(); });
  Journey::AddStep("play at random for", [](Words& words) {
    std::filesystem::create_directories(Journey::PictureFolder());
    PlayAtRandom(words.NextFrames());
  });
  Journey::AddStep("wander for", [](Words& words) {
    std::filesystem::create_directories(Journey::PictureFolder());
    Wanderer(words.NextFrames()).Wander();
  });
});

}  // namespace
