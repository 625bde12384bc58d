// The licence agreement, which the player must accept once. The back key does nothing here.
#pragma once

#include "ui/Window.h"

class EulaWnd : public Window {
 public:
  enum class Result { Accept, Decline };
  Event<Result> Closed;  // after it has hidden

  void OnBack() override {}

 protected:
  void Build(Ui ui) override;

 private:
  void OnClosed(Result result);
};
