/*
 * Builds the column of sneak, fly and jump buttons and changes its look between walking and
 * flying. Fly exists only outside survival, so the code tests it before each use, also when it
 * works out the size.
 */
#include "hud/MoveButtons.h"

#include "core/settings/Globals.h"

namespace {

constexpr Vector2 kButtonSize(Theme::MoveButton);
constexpr float kGap = Theme::ScreenMargin;

}  // namespace

Control<MoveButtons> MoveButtons::AddTo(const Ui& ui) {
  return ui.Column("MoveButtons").Gap(kGap).Add<MoveButtons>();
}

void MoveButtons::OnCreated() {
  const Ui column(Object());
  Sneak = column.StateButton("Sneak", "crouch", "crouch");
  Sneak->SetScale(kButtonSize);
  if (!Globals::IsSurvival()) {
    Fly = column.StateButton("Fly", "wing", "wing");
    Fly->SetScale(kButtonSize);
  }
  Jump = column.HudButton("Jump", "jump");
  Jump->SetScale(kButtonSize);
}

// The corner opposite to the joystick's, which goes to the right for the left-handed.
void MoveButtons::SetIsLeftHanded(bool isLeftHanded) {
  Ui(Object()).Pin(isLeftHanded ? Side::BottomLeft : Side::BottomRight);
}

void MoveButtons::ShowFlight(bool isFlying) {
  if (isFlying) {
    Jump->SetIconSprite("fly-up");
    Sneak->SetIconSprite("fly-down");
  } else {
    Jump->Reset();
    Sneak->Reset();
  }
  // Each move to the end fixes the order: jump, fly, sneak in flight, and sneak, fly, jump on the
  // ground.
  if (Fly) {
    SetLit(*Fly, isFlying);
    (isFlying ? Ui(Jump) : Ui(Sneak)).MoveToEnd();
    Fly.MoveToEnd();
  }
  (isFlying ? Ui(Sneak) : Ui(Jump)).MoveToEnd();
}

void MoveButtons::SetLit(UIStateButton& button, bool isLit) {
  button.SetActive(isLit);
  button.SetChosen(isLit);
}

Vector2 MoveButtons::Size() const {
  const float count = Fly ? 3 : 2;
  // There is one gap fewer than buttons: three of 100 with gaps of 10 make 320, before scaling.
  return Vector2(kButtonSize.x, count * (kButtonSize.y + kGap) - kGap) * Object().LocalScale().x;
}
