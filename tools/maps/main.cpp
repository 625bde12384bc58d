// maps RECIPES OUT: builds the premade maps, OUT/1 to OUT/9. See README.md.

#include <cstdio>
#include <filesystem>

#include "Builder.h"
#include "Site.h"
#include "engine/platform/Folders.h"

namespace fs = std::filesystem;

// One Site and one Builder serve all three texts, and the recipe comes last, after the two shared
// ones it stands beside.
static void Build(const fs::path& recipe, const fs::path& folder) {
  Site site;
  Builder builder(site);
  for (const fs::path& file : {recipe.parent_path() / "blocks.txt", recipe.parent_path() / "parts.txt", recipe}) {
    const Bytes text = Folders::ReadFile(file);
    builder.Follow({reinterpret_cast<const char*>(text.data()), text.size()});
  }
  site.Save(folder);
}

int main(int count, char** words) {
  if (count != 3) return std::fputs("maps RECIPES OUT\n", stderr), 2;
  int result = 0;
  for (const fs::path& recipe : fs::directory_iterator(words[1])) {
    const std::string name = recipe.filename().string();
    // A name without a dash is no recipe, which keeps blocks.txt and parts.txt out.
    if (name.find('-') == name.npos) continue;
    try {
      // "3-x.txt" is built into OUT/3.
      Build(recipe, fs::path(words[2]) / name.substr(0, name.find('-')));
    } catch (const std::exception& error) {
      // A failed recipe leaves the others to go on, but the program still returns 1.
      std::fprintf(stderr, "%s: %s\n", name.c_str(), error.what());
      result = 1;
    }
  }
  return result;
}
