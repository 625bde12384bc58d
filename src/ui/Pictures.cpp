// textures/pictures.txt, which the painter writes, has one line for each picture:
//   name  texture  left  bottom  width  height  border
#include "ui/Pictures.h"

#include <map>
#include <sstream>

#include "core/log/SLogger.h"
#include "engine/platform/Folders.h"
#include "ui/Theme.h"

namespace {

struct Entry {
  std::string file;
  SpritePicture picture;  // gets its texture when it is first asked for
};

struct Catalogue {
  Catalogue() {
    const Bytes file = Folders::ReadAsset("textures/pictures.txt");
    std::istringstream lines(std::string(reinterpret_cast<const char*>(file.data()), file.size()));
    std::string name;
    // One entry serves all lines: each line overwrites its fields, and the map takes a copy. A
    // name that comes twice keeps the later line, and reading ends at the first line that does not
    // parse.
    Entry entry{.picture = {.borderScale = Theme::FrameScale}};
    Rectangle& part = entry.picture.part;
    while (lines >> name >> entry.file >> part.x >> part.y >> part.width >> part.height >> entry.picture.border) {
      entries[name] = entry;
    }
  }

  // A map leaves its entries where they are when others are added, so the references that Get
  // returns stay valid.
  std::map<std::string, Entry, std::less<>> entries;
  std::map<std::string, std::shared_ptr<Texture>> textures;
  std::set<std::string, std::less<>> missing;
  SpritePicture nothing{std::make_shared<Texture>(1, 1, std::vector<Color>{Theme::Clear})};
};

Catalogue& All() {
  // Never destroyed, so that pictures can still be used while other statics are torn down.
  static auto& all = *new Catalogue;
  return all;
}

std::string AssetOf(std::string_view file) {
  return "textures/" + std::string(file) + ".png";
}

Entry* Find(std::string_view name) {
  Catalogue& all = All();
  if (const auto known = all.entries.find(name); known != all.entries.end()) return &known->second;
  const bool mayBeFile = !name.empty() && name.find('.') == name.npos && !all.missing.contains(name);
  if (!mayBeFile || !Folders::HasAsset(AssetOf(name))) return nullptr;
  // An entry without a part stands for the whole texture, as SizeOf reads it; once added, it is
  // found without asking for the file again.
  return &(all.entries[std::string(name)] = {std::string(name)});
}

}  // namespace

const SpritePicture& Pictures::Get(std::string_view name) {
  Entry* entry = Find(name);
  if (!entry) {
    // Only the first emplace of a name reports true, which limits the log to one line for each
    // name.
    if (!name.empty() && All().missing.emplace(name).second) {
      SLogger::LogError(LogComponents::GUI, "There is no picture \"" + std::string(name) + "\"");
    }
    return All().nothing;
  }
  if (!entry->picture.texture) {
    // Pictures cut from the same file share one texture, loaded for the first of them.
    std::shared_ptr<Texture>& texture = All().textures[entry->file];
    if (!texture) texture = Texture::FromAsset(AssetOf(entry->file));
    entry->picture.texture = texture;
  }
  return entry->picture;
}

bool Pictures::Has(std::string_view name) {
  return Find(name) != nullptr;
}

Vector2 Pictures::SizeOf(const SpritePicture& picture) {
  // A part may have a negative width or height, so -32 counts as 32 texels.
  if (picture.part.width != 0 || !picture.texture) return glm::abs(Vector2(picture.part.width, picture.part.height));
  return {picture.texture->Width(), picture.texture->Height()};
}

const std::set<std::string, std::less<>>& Pictures::Missing() {
  return All().missing;
}
