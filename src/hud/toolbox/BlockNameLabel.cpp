/*
 * Shows a name at full opacity, then fades it out after a delay and hides the label.
 */
#include "hud/toolbox/BlockNameLabel.h"

void BlockNameLabel::SetText(std::string_view text) {
  const Ui label = Ui(Object()).Set(Verbatim(text)).Alpha(1).Show();
  // The fade of an earlier name would otherwise go on and hide this one.
  _fade.Stop();
  _fade = Tweens::Run(Object(), Theme::NameFade, [label](float part) { label.Alpha(1 - part); },
                      {.delay = Theme::NameStay, .done = [label] { label.Hide(); }});
}
