// Watches for crashes and low memory: it notices that the last run ended while it was in front, which is a crash, and
// passes on the system's warning that memory is low. It lasts from StartApplication to the end, and shows nothing.
//
//   Listen(memory.ViewDistanceReduced, [this](int from, int to) { Start(TellOfCrash(from, to)); });   // the menu
//   memory.CheckLastRun();
//
//   _warning = MemoryController::Instance().ReportNextWarning();      // a game, or the converter
#pragma once

#include "engine/scene/Component.h"

class MemoryController : public Component {
 public:
  static MemoryController& Instance();

  // ---- Crashes ----
  // After a crash, the first call is ApplicationCrashedLastTime; all others do nothing.
  void CheckLastRun();
  // Tells the analytics, and lowers the view distance if it can.
  void ApplicationCrashedLastTime();
  static void DecrementChunkletLookRadius();  // not below 2
  Event<int, int> ViewDistanceReduced;        // after a crash: the old radius and the new one
  // For whoever has told the player, when the answer is "Change".
  void OnChangeViewDistanceClicked();
  Event<> ChangeViewDistanceClicked;

  // ---- Low memory ----
  void ReceivedMemoryWarning() { MemoryWarning.Raise(); }
  Event<> MemoryWarning;
  // While the subscription lasts, the first warning is logged and told to the analytics, and free memory is given back.
  [[nodiscard]] Subscription ReportNextWarning();

  void OnCreated() override;
  void OnFocus(bool focused) override;
  void OnPause(bool paused) override { OnFocus(!paused); }
  void OnLowMemory() override { ReceivedMemoryWarning(); }
  void OnQuit() override { OnFocus(false); }  // an orderly end is no crash

 private:
  static inline Handle<MemoryController> _instance;
  bool _showCrashMessage = false;
};
