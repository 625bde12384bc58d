// The death window: resurrect, respawn, buy the compass or quit. It only tells what was chosen: whoever opened it
// closes it.
//
//   dieWnd.ShowAt(Chunk::ToChunkPosition(player.Position3i()));
//   const DieWnd::Result result = co_await Next(dieWnd.Closed);
//   dieWnd.Close();
#pragma once

#include "core/maths/Vector2i.h"
#include "ui/Window.h"

class DieWnd : public Window {
 public:
  enum class Result { Resurrect, Respawn, BuyCompass, QuitToTitle };
  Event<Result> Closed;

  static bool IsShowing() { return IsAnyShown<DieWnd>(); }
  void ShowAt(Vector2i chunk);  // in which the player died
  void Close() { Hide(); }

  void OnClosed(Result result);
  void OnBack() override { OnClosed(Result::QuitToTitle); }

 protected:
  void Build(Ui ui) override;
  void OnShown() override;

 private:
  Ui _message, _resurrect, _toStore, _compass;
};
