#include "hud/toolbox/FurnaceWnd.h"

#include "hud/toolbox/ItemMoves.h"
#include "player/InventoryPlayer.h"
#include "world/items/FurnaceFactory.h"

namespace {

constexpr float kPreviewAlpha = 0.33f;

}  // namespace

void FurnaceWnd::Build(Ui ui) {
  const Ui halves = MakeSheet(ui, Term("Common_Furnace")).content.Row("Halves").Flex();
  _palette = &Palette::Make(halves, "Palette", _inventory.MaxSize());
  const Ui right = halves.Column("RightSection").Inset().Width(Theme::SheetSection);
  const Ui oven = right.Row("Oven").Gather(0.5f);
  const Ui inputs = oven.Column("Inputs").Gap(Theme::SmallGap);
  _source = &ToolBtn::Make(inputs, "Source", Theme::Control);
  _fire = inputs.Child<FireIcon>("Fire").Size(Vector2(Theme::Knob));
  _fuel = &ToolBtn::Make(inputs, "Fuel", Theme::Control);
  _arrow = oven.Child<ProgressArrow>("Arrow").Size(Vector2(Theme::Icon));
  _result = &ToolBtn::Make(oven, "Result", Theme::LargeSlot);
  _description = CraftDescriptionSection(right);
  _description.Background().Centred();

  Listen(_source->Clicked, [this](ToolBtn&) { OnSlotClicked(ToolBtnType::Source); });
  Listen(_fuel->Clicked, [this](ToolBtn&) { OnSlotClicked(ToolBtnType::Fuel); });
  Listen(_result->Clicked, [this](ToolBtn&) { OnSlotClicked(ToolBtnType::Result); });
  _palette->ListenToSlots(&ToolBtn::Pressed, [this](ToolBtn& slot, bool isDown) {
    if (!isDown && slot.Stack())
      SetSourceOrFuel(slot.Stack(), ItemMoves::AmountOf(*slot.Stack(), slot.PressProgress()));
  });
}

void FurnaceWnd::Initialize(std::shared_ptr<FurnaceTileEntity> furnace) {
  if (!furnace && !_furnace) throw InvalidOperationError("FurnaceTileEntity must be provided!");
  if (!furnace) return InitPalette();
  _furnace = std::move(furnace);
  Select(ToolBtnType::Source);
  Watch();
}

void FurnaceWnd::Watch() {
  if (!_furnace) return;
  _burning = _furnace->NotifyChangeBurnTime.Subscribe([this] { OnChangeBurnTime(); });
  _smelting = _furnace->NotifySmeltChangeState.Subscribe([this] { OnSlotsChanged(); });
  RefreshFurnace();
  OnChangeBurnTime();
}

// ---- What it shows ----

std::vector<SharedStack> FurnaceWnd::GetItemList(bool isForSource) const {
  return StacksOf(_inventory, isForSource ? FurnaceFactory::ItemIsSource : FurnaceFactory::ItemIsFuel);
}

void FurnaceWnd::InitPalette() {
  _palette->Show(GetItemList(_selected == ToolBtnType::Source));
}

// Until there is a result, its slot shows faintly what the source will become.
void FurnaceWnd::RefreshFurnace() {
  const SharedStack source = _furnace->GetItem(ToolBtnType::Source), result = _furnace->GetItem(ToolBtnType::Result);
  _source->Init(source);
  _fuel->Init(_furnace->GetItem(ToolBtnType::Fuel));
  result ? _result->Init(result) : _result->Init(FurnaceFactory::GetSmeltingResult(source.get()), 0, kPreviewAlpha);
  if (!_result->Stack()) return _description.Clear();
  _description.SetText(
      Computed([id = _result->Stack()->ItemId()] { return FurnaceFactory::GetDescriptionRecipe(id); }));
}

void FurnaceWnd::OnChangeBurnTime() {
  if (!_furnace->IsBurning()) {
    _fire->Reset();
    _arrow->Reset();
    return;
  }
  _fire->SetProgress(float(_furnace->FurnaceBurnTime()) / float(_furnace->CurrentItemBurnTime()));
  _arrow->SetProgress(1 - float(_furnace->FurnaceCookTime()) / FurnaceTileEntity::CookTime);
}

void FurnaceWnd::OnSlotsChanged() {
  RefreshFurnace();
  if (Chunk* chunk = _furnace->OwnerChunk()) NotifyChunkChanged.Raise(*chunk);
}

// ---- What the player does ----

void FurnaceWnd::SetSourceOrFuel(const SharedStack& stack, uint8_t count) {
  if (_furnace && ItemMoves::IntoFurnace(_inventory, stack, count, *_furnace, _selected)) OnSlotsChanged();
  InitPalette();
}

void FurnaceWnd::OnSlotClicked(ToolBtnType type) {
  const bool isResult = type == ToolBtnType::Result;
  if (!_furnace || (isResult && !_furnace->GetItem(type))) return;
  if ((isResult || type == _selected) && ItemMoves::OutOfFurnace(*_furnace, type, _inventory)) OnSlotsChanged();
  Select(isResult ? ToolBtnType::Source : type);
}

void FurnaceWnd::Select(ToolBtnType type) {
  _selected = type;
  _source->SetSelected(type == ToolBtnType::Source);
  _fuel->SetSelected(type == ToolBtnType::Fuel);
  InitPalette();
}
