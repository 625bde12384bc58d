#include "game/ChatCommands.h"

#include <algorithm>
#include <cctype>
#include <optional>
#include <string>
#include <vector>

#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/Numbers.h"
#include "entities/EntityList.h"
#include "game/Game.h"
#include "game/PlayState.h"
#include "hud/HUD.h"
#include "hud/chat/ChatInputMessageWindow.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

namespace {

// What follows the command and one blank. Throws when the text ends before.
std::string_view ArgumentOf(std::string_view text, std::string_view command) {
  return text.substr(command.size() + 1);
}

void Spawn(std::string kind, const Player& player) {
  kind.at(0) = char(std::toupper(static_cast<unsigned char>(kind.at(0))));
  EntityList::Instance()->Instantiate(kind, player.Position());
}

// None when a word that counts is no number, or names no item.
std::optional<ItemStack> StackOf(std::string_view words) {
  std::vector<std::optional<int>> numbers;
  for (size_t begin = 0, end = 0; end != words.npos; begin = end + 1) {
    end = words.find(' ', begin);
    numbers.push_back(TryParseInt(words.substr(begin, end - begin)));
  }
  if (numbers.size() > 3) numbers.resize(1);
  if (std::find(numbers.begin(), numbers.end(), std::nullopt) != numbers.end()) return std::nullopt;

  const Item* item = ItemSet::Find(uint8_t(*numbers[numbers.size() == 3 ? 1 : 0]));
  if (!item) return std::nullopt;
  if (numbers.size() == 1) return ItemStack(item->Id(), uint8_t(item->MaxStackSize()), 0);
  return ItemStack(item->Id(), uint8_t(numbers.size() == 3 ? *numbers[0] : 1), int16_t(*numbers.back()));
}

void GiveMe(std::string_view words, InventoryPlayer& inventory) {
  if (std::optional<ItemStack> stack = StackOf(words)) inventory.AddItemStackToInventory(*stack);
  inventory.NotifyInventoryChanged.Raise();
}

}  // namespace

void ChatCommands::Run(std::string_view text, Player& player) {
  try {
    if (text.starts_with("/spawn")) return Spawn(std::string(ArgumentOf(text, "/spawn")), player);
    if (text.starts_with("/giveme")) return GiveMe(ArgumentOf(text, "/giveme"), player.Inventory());
    if (text.starts_with("/hunger")) return player.SetFoodLevel(PlayerEntity::MaxFoodLevel / 2);
  } catch (const std::exception&) {
    SLogger::LogError("Incorrect chat commands format");
  }
}

void ChatCommands::OnCreated() {
  Listen(_game.Input().SlashButtonPressed, [this] {
    if (OptionsStorage::IsDebugBuild() && !_typing.IsRunning()) _typing = Start(NewMessageWndShow());
  });
}

Routine ChatCommands::NewMessageWndShow() {
  ChatInputMessageWindow& window = _hud.ChatInputWindow();
  _playState.LockInput();
  _playState.SetInputState(false);
  window.Show(Term("MultiplayerGame_ENTER_MESSAGE"), window.LimitFor(OptionsStorage::PlayerName()), "/");
  const auto typed = Next(window.Closed);
  co_await Next(window.Hidden);  // by either button, or by the player's death
  if (typed.IsGiven()) Run(std::get<std::string>(typed.Value()), _game.Player());
  _playState.BackToGame();
}
