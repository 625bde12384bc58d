#include "hud/toolbox/SignWnd.h"

#include "engine/drawing/Font.h"
#include "hud/toolbox/ItemIcon.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"

namespace {

// Two lines become one when the break between them is deleted.
bool HasOverlongLine(std::string_view text) {
  int length = 0;
  for (size_t at = 0; at < text.size() && length <= SignWnd::kLineLength;) {
    length = NextCharacter(text, at) == '\n' ? 0 : length + 1;
  }
  return length > SignWnd::kLineLength;
}

}  // namespace

void SignWnd::Build(Ui ui) {
  const Ui content = MakeSheet(ui, Term("ItemSet_Sign")).content.Gap(0);
  const Ui board = content.Layers("Board").Width(Theme::SignWidth).Tint(Theme::Outline).Padding(Theme::SmallGap);
  _plank = board.Image("Plank");
  _plank->SetLightened(Theme::SignLight);  // black letters must be read on it in every texture pack
  _post = content.Layers("Post")
              .Width(Theme::SignPost)
              .Flex()
              .Tint(Theme::Outline)
              .Padding({Theme::SmallGap, 0})
              .Image("Wood");
  _input = board.Layers("Margin").Padding(Theme::Gap).Field("Text");
  _input.TextSize(FontSize).Centred();
  Ui(_input->GetLabel().Object()).Tint(Theme::Black);
  _input->SetLines(kLines);
  _input->SetLimit(kLines * (kLineLength + 1));

  const auto hideFrame = [this](bool = false) { _input.Tint(Theme::Clear); };  // the plank is its background
  hideFrame();
  Listen(_input->SelectedChanged, hideFrame);
  Listen(_input->Changed, [this](const std::string& text) { OnTextChanged(text); });
  Listen(_input->Submitted, [this] { OnCloseButtonClicked(); });
}

void SignWnd::OnShown() {
  const Block& sign = BlockSet::Get(BlockSet::StandingSignId);
  _plank->SetPicture(ItemIcon::BlockPicture(sign.GetFace(CubeFace::Front, CardinalDirections::North, 0)));
  _post->SetPicture(_plank->GetPicture());
}

void SignWnd::Initialize(std::shared_ptr<SignTileEntity> sign) {
  _sign = std::move(sign);
  if (!_sign) throw InvalidOperationError("SignTileEntity must be provided!");
  _input->SetText("");
  _input->Select();
}

// In the field only a text that has grown is broken, or no break could ever be deleted.
void SignWnd::OnTextChanged(const std::string& text) {
  if (text.size() > _lengthBefore) {
    const std::string broken = BreakLines(text);
    if (broken != text) _input->SetText(broken);
  }
  const std::string& written = _input->Text();
  _lengthBefore = written.size();
  Write(HasOverlongLine(written) ? BreakLines(written) : written);
}

void SignWnd::Write(std::string text) const {
  if (_sign && _sign->OwnerChunk()) _sign->SetTitle(std::move(text));
}

std::string SignWnd::BreakLines(std::string_view text) {
  constexpr int kMost = kLines * kLineLength;
  std::string broken;
  int count = 0;
  for (size_t at = 0; at < text.size() && count < kMost;) {
    const size_t begin = at;
    if (NextCharacter(text, at) == '\n') continue;
    broken += text.substr(begin, at - begin);
    if (++count % kLineLength == 0 && count < kMost) broken += '\n';
  }
  return broken;
}

void SignWnd::OnBack() {
  Write("");
  ToolboxWnd::OnBack();
}

void SignWnd::OnCloseButtonClicked() {
  const std::shared_ptr<SignTileEntity> sign = _sign && _sign->OwnerChunk() ? _sign : nullptr;
  ToolboxWnd::OnCloseButtonClicked();
  if (sign) Closed.Raise(*sign);
}
