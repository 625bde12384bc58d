#include "driver/Sweep.h"

#include <algorithm>
#include <map>
#include <set>

#include "core/settings/Constants.h"
#include "core/text/LanguageWrapper.h"
#include "driver/ContactSheet.h"
#include "engine/Log.h"
#include "engine/drawing/Graphics.h"
#include "engine/platform/Device.h"
#include "engine/platform/Folders.h"
#include "engine/scene/Scenes.h"
#include "support/WindowFaults.h"
#include "ui/Window.h"

namespace {

constexpr float kBannerHeight = 100;  // as on a phone
constexpr int kFramesToOpen = 8;
constexpr const char* kEmptyScene = "Sweep";

struct Entry {
  std::string name;
  std::function<void()> show;
  Sweep::Options options;

  std::string Kind() const { return name.substr(0, name.find('-')); }
};

std::vector<Entry>& Entries() {
  static auto& entries = *new std::vector<Entry>;
  return entries;
}

std::vector<Handle<Window>> AllWindows() {
  std::vector<Window*> all = Interface::Root().FindAllInChildren<Window>();
  Interface::LastingRoot().FindAllInChildren(all);
  return {all.begin(), all.end()};
}

template <typename Items, typename Item>
bool Holds(const Items& items, const Item& item) {
  return std::find(items.begin(), items.end(), item) != items.end();
}

class Sweeper {
 public:
  Sweeper(std::vector<std::string> languages, bool picturesAll)
      : _languages(std::move(languages)), _picturesAll(picturesAll) {}

  void Run(std::vector<Entry> entries) {
    std::sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
      return std::tie(a.options.world, a.name) < std::tie(b.options.world, b.name);
    });
    const std::string language = LanguageWrapper::CurrentLanguage();
    for (const Entry& entry : entries) {
      Enter(entry.options.world);
      ContactSheet inLanguages(3, 2);
      for (const std::string& code : _languages) Visit(entry, code, inLanguages);
      if (inLanguages.Count() > 1) inLanguages.Save(FileOf(entry.name + "-languages"));
    }
    Enter(Sweep::World::None);
    LanguageWrapper::SwitchLanguage(language);
    if (entries.size() > 1) _all.Save(FileOf("all"));
    Log::Info("Pictures: " + FileOf("").parent_path().string());
  }

  void Fail(const std::string& fault, const std::string& where) { _faults[fault] += " " + where; }

  void Report() const {
    for (const auto& [fault, where] : _faults) Log::Error(fault + ":" + where);
    if (!_faults.empty()) throw InvalidOperationError(fmt::format("The sweep has found {} faults", _faults.size()));
  }

 private:
  static std::filesystem::path FileOf(const std::string& name) {
    const Device::Facts& device = Device::Get();
    const auto folder = Journey::PictureFolder() /
                        fmt::format("sweep-{}x{}-{}dpi", device.screenWidth, device.screenHeight, device.dpi);
    std::filesystem::create_directories(folder);
    return folder / (name + ".png");
  }

  void Enter(Sweep::World world) {
    if (_world == world) return;
    if (_world.value_or(Sweep::World::None) != Sweep::World::None) Journey::Do("leave");
    _world = world;
    if (world != Sweep::World::None) {
      Journey::Do(world == Sweep::World::Survival ? "open flat world SweepSurvival"
                                                  : "open creative flat world SweepCreative");
      return Journey::Do("wait until is shown Overlays/Fade = false");
    }
    Scenes::Register(kEmptyScene, [] {});
    Scenes::Load(kEmptyScene);
    Journey::RunFrames(1);
  }

  void Visit(const Entry& entry, const std::string& language, ContactSheet& inLanguages) {
    LanguageWrapper::SwitchLanguage(language);
    const std::vector<Handle<Window>> before = AllWindows();
    const std::vector<Window*> shownBefore = Window::AllShown();
    const auto missingBefore = Pictures::Missing();
    entry.show();
    Journey::RunFrames(kFramesToOpen);
    for (const std::string& picture : Pictures::Missing()) {
      if (!missingBefore.contains(picture)) Fail(entry.name + " asks for the missing picture " + picture, language);
    }

    const bool isFirst = language == _languages.front();
    Check(entry, shownBefore, language);
    if (isFirst || _picturesAll) {
      const std::shared_ptr<Texture> picture = Graphics::Picture();
      inLanguages.Add(*picture);
      if (isFirst) _all.Add(*picture);
      if (isFirst) Folders::ReplaceFile(FileOf(entry.name), picture->ToPng());
    }
    for (const Interface::Insets banner :
         {Interface::Insets{.top = kBannerHeight}, Interface::Insets{.bottom = kBannerHeight}}) {
      Interface::SetSafeInsets(banner);
      Journey::RunFrames(2);
      Check(entry, shownBefore, language + "+banner");
      if (_languages.size() == 1 && banner.top > 0) Graphics::SavePicture(FileOf(entry.name + "-banner"));
    }
    Interface::SetSafeInsets({});

    for (const Handle<Window>& window : AllWindows()) {
      if (window && window->IsShown() && !Holds(shownBefore, window.Get())) window->Hide();
    }
    if (entry.options.undo) entry.options.undo();
    for (const Handle<Window>& window : AllWindows()) {
      if (window && !Holds(before, window) && entry.options.world == Sweep::World::None) window->Object().Destroy();
    }
    Journey::RunFrames(1);
  }

  void Check(const Entry& entry, const std::vector<Window*>& shownBefore, const std::string& where) {
    bool isThere = false;
    for (const Window* window : Window::AllShown()) {
      const bool isIt = window->Object().Name() == entry.Kind();
      isThere |= isIt;
      if (!isIt && Holds(shownBefore, window)) continue;
      for (const std::string& fault : WindowFaults::Find(*window)) Fail(entry.name + ": " + fault, where);
    }
    if (!isThere) Fail(entry.name + " is not shown", where);
  }

  std::vector<std::string> _languages;
  bool _picturesAll;
  std::optional<Sweep::World> _world;
  ContactSheet _all{4, 3};
  std::map<std::string, std::string> _faults;  // and the languages that have them
};

// "sweep", "sweep Store", "sweep Store in de", "sweep with all pictures"
void RunSweep(Journey::Words& words) {
  const std::string prefix = words.IsEmpty() || words.Peek() == "in" || words.Peek() == "with" ? "" : words.Next();
  std::vector<std::string> languages;
  for (const Constants::Language& language : Constants::Languages) languages.emplace_back(language.code);
  if (words.Take("in")) {
    if (!Holds(languages, words.Peek())) throw ArgumentError("words", "There is no language " + words.Peek());
    languages = {words.Next()};
  }
  Sweeper sweeper(languages, words.Take("with all pictures"));

  std::vector<Entry> entries = Entries();
  std::erase_if(entries, [&](const Entry& entry) { return !entry.name.starts_with(prefix); });
  if (entries.empty()) throw ArgumentError("words", "No window that begins with \"" + prefix + "\" is registered");
  for (const std::string& kind : Window::Kinds()) {
    const bool isKnown =
        std::any_of(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.Kind() == kind; });
    if (kind.starts_with(prefix) && !isKnown) sweeper.Fail(kind + " is not registered", "see Sweep::Add");
  }
  sweeper.Run(entries);
  sweeper.Report();
}

const Journey::Steps kSteps([] {
  Journey::AddStep("sweep", RunSweep);
  Journey::AddStep("show", [](Journey::Words& words) {
    const std::string name = words.Next();
    const auto entry =
        std::find_if(Entries().begin(), Entries().end(), [&](const Entry& one) { return one.name == name; });
    if (entry == Entries().end()) throw ArgumentError("words", "No window \"" + name + "\" is registered");
    Journey::RunFrames(1);  // the first scene may not be there yet
    entry->show();
    Journey::RunFrames(kFramesToOpen);
  });
});

}  // namespace

void Sweep::Add(std::string name, std::function<void()> show, Options options) {
  Entries().push_back({std::move(name), std::move(show), std::move(options)});
}
