#include "hud/toolbox/Toolbox.h"

#include <algorithm>

#include "core/Audio.h"
#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "player/InventoryPlayer.h"

// ---- Start-up and layout ----

void Toolbox::OnCreated() {
  constexpr float kMargin = Theme::ScreenMargin;
  const Ui ui(Object());
  SceneObject* safe = &Interface::SafeArea();
  ui.GetWidget().SetAnchors({{safe, 0, kMargin}, {safe, 1, -kMargin}, {safe, 0, kMargin}, {safe, 1, -kMargin}});
  _hotkeys = &::Hotkeys::Make(ui);
  _hotkeys->SetEnabled(false);
  SetScale(_scale);
}

void Toolbox::OnDestroyed() {
  ToolboxWnd::_activeWindow = WindowType::None;
  for (const Handle<ToolboxWnd>& window : _windows) {
    if (window) window->Object().Destroy();
  }
}

template <typename T, typename... Args>
T* Toolbox::AddWindow(Args&... args) {
  T& window = Window::Make<T>(args...);
  window.SetScale(_scale);
  _windows.emplace_back(&window);
  return &window;
}

void Toolbox::Init() {
  if (!Enabled() || !_windows.empty()) return;
  _inventoryWnd = AddWindow<InventoryWnd>(_inventory);
  _sign = AddWindow<SignWnd>();
  if (Globals::IsSurvival()) {
    _craft = AddWindow<CraftWnd>(_inventory);
    _furnace = AddWindow<FurnaceWnd>(_inventory);
    _chest = AddWindow<ChestWnd>(_inventory);
    _armor = AddWindow<ArmorWnd>(_inventory);
    Listen(_armor->ArmorChanged, [this] { OnArmorChanged(); });
  }

  _inventoryWnd->Palette().ListenToSlots(&ToolBtn::Clicked, [this](ToolBtn& button) { PaletteOnClick(button); });
  _inventoryWnd->Palette().ListenToSlots(&ToolBtn::LongPress, [this](ToolBtn& button) { OnLongPress(button); });
  Listen(_inventory.NotifyInventoryChanged, [this] { SyncWithInventory(); });
  _hotkeys->SetEnabled(true);
}

void Toolbox::Reposition(float availableLength, float leftIndent) {
  FitHotkeys();
  _hotkeys->SetPosition({leftIndent + (availableLength - Container().Size().x) / 2, 0});
  Initialized.Raise(_hotkeys->TopInPixels());
}

void Toolbox::FitHotkeys() {
  const auto count = size_t(::Hotkeys::Count);
  if (_hotkeysItems.size() == count) return;
  for (; _hotkeysItems.size() > count; _hotkeysItems.pop_back()) _hotkeysItems.back()->Object().Destroy();
  while (_hotkeysItems.size() < count) {
    ToolBtn& slot = *_hotkeysItems.emplace_back(&_hotkeys->AddSlot());
    Listen(slot.Clicked, [this](ToolBtn& button) { HotkeyOnClick(button); });
    Listen(slot.LongPress, [this](ToolBtn& button) { OnLongPress(button); });
  }
  _inventory.SetHotBarCount(::Hotkeys::Count);
  SetHotkeys(_inventory.HotBar());
}

Widget& Toolbox::Container() const {
  Interface::Layout(Object());
  return Ui(Object()).GetWidget();
}

void Toolbox::SetScale(float scale) {
  _scale = scale;
  _hotkeys->Object().SetLocalScale(Vector3(scale));
  for (const Handle<ToolboxWnd>& window : _windows) window->SetScale(scale);
}

// ---- The windows ----

void Toolbox::ShowToolboxWindow(WindowType type) {
  _hotkeys->BlockNameLabel().SetEnabled(false);
  ToolboxWnd::_activeWindow = type;
  ShowActiveWindow();
}

void Toolbox::ShowActiveWindow() {
  if (Object().IsDestroyed()) return;
  for (const Handle<ToolboxWnd>& window : _windows) {
    if (window) window->SetEnabled(IsActive() && window->WindowType() == ToolboxWnd::ActiveWindow());
  }
}

// ---- Choosing ----

void Toolbox::HotkeyOnClick(ToolBtn& button) {
  Audio::PlayButtonClick();
  SetActiveHotkey(button);
  Select.Raise(SharedStack(button.Stack()), true);
}

void Toolbox::OnLongPress(ToolBtn& button) {
  LongPress.Raise(SharedStack(button.Stack()));
}

// Taking a stack into the hand gives it its place in the hot bar: see InventoryPlayer::SetCurrentItem.
void Toolbox::PaletteOnClick(ToolBtn& button) {
  const SharedStack stack = button.Stack();
  Audio::PlayButtonClick();
  Select.Raise(stack, false);
  SetHotkeys(_inventory.HotBar());
  ToolBtn* hotkey = FindHotkey(stack);
  if (!hotkey) return HideAllHotkeysFrames();
  SetActiveHotkey(*hotkey);
  hotkey->Blink();
}

ToolBtn* Toolbox::FindHotkey(const SharedStack& stack) const {
  const auto found = std::find_if(_hotkeysItems.begin(), _hotkeysItems.end(),
                                  [&](const ToolBtn* button) { return button->Stack() == stack; });
  return found == _hotkeysItems.end() ? nullptr : *found;
}

ToolBtn& Toolbox::GetHotkey(int pos) const {
  return *_hotkeysItems.at(std::min(size_t(pos), _hotkeysItems.size() - 1));
}

int Toolbox::ActiveHotkey() const {
  for (size_t i = 0; i < _hotkeysItems.size(); i++) {
    if (_hotkeysItems[i]->Selected()) return int(i);
  }
  return -1;
}

void Toolbox::SetActiveHotkey(int index) {
  ToolBtn* button = index < 0 || _hotkeysItems.empty() ? FindHotkey(nullptr) : &GetHotkey(index);
  if (!button) return SLogger::LogWarning("Invalid hotkey index");
  SetActiveHotkey(*button);
}

void Toolbox::SetActiveHotkey(ToolBtn& button) {
  for (ToolBtn* hotkey : _hotkeysItems) hotkey->SetSelected(hotkey == &button);
}

void Toolbox::HideAllHotkeysFrames() {
  for (ToolBtn* hotkey : _hotkeysItems) hotkey->SetSelected(false);
}

// ---- Following the inventory ----

void Toolbox::SetHotkeys(std::span<const SharedStack> stacks) {
  for (size_t i = 0; i < _hotkeysItems.size(); i++) _hotkeysItems[i]->Init(i < stacks.size() ? stacks[i] : nullptr);
}

// What comes to lie in the selected slot is in the hand. A slot keeps its frame when its last item has gone.
void Toolbox::SyncHudWithHotBar() {
  SetHotkeys(_inventory.HotBar());
  const SharedStack held = _inventory.CurrentItem();
  if (ToolBtn* hotkey = held ? FindHotkey(held) : nullptr) SetActiveHotkey(*hotkey);
  const int active = ActiveHotkey();
  if (const SharedStack stack = active < 0 ? nullptr : GetHotkey(active).Stack()) Select.Raise(stack, false);
  if (!_inventory.CurrentItem()) _inventory.SetCurrentItem(nullptr);
}

void Toolbox::SyncWithInventory() {
  SyncHudWithHotBar();
  for (const Handle<ToolboxWnd>& window : _windows) {
    if (window && window->WindowType() == ToolboxWnd::ActiveWindow()) window->Refresh();
  }
}

// Items also get into the hand without an event, such as a bucket that is filled.
void Toolbox::OnLateFrame() {
  const SharedStack held = _inventory.CurrentItem();
  const auto index = size_t(_inventory.CurrentItemIndex());
  if (!held || index >= _hotkeysItems.size()) return;
  if (!_hotkeysItems[index]->Selected() || _hotkeysItems[index]->Stack() != held) SyncHudWithHotBar();
}
