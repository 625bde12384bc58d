// Pictures of blocks, items and creatures as the game draws them. Without arguments it says what it can show.
#include <cstdio>
#include <exception>
#include <sstream>
#include <string>
#include <vector>

#include "BlocksAndItems.h"
#include "Creatures.h"
#include "MovingThings.h"
#include "People.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/drawing/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "entities/EntityList.h"

namespace {

struct Subject {
  const char* name;
  Sheet (*draw)(Meadow&);
};
constexpr Subject kSubjects[] = {
    {"cubes", DrawCubes},     {"plants", DrawPlants}, {"fences", DrawFences},       {"doors", DrawDoors},
    {"pillars", DrawPillars}, {"fluids", DrawFluids}, {"items", DrawItems},         {"hands", DrawHands},
    {"drops", DrawDrops},     {"tnt", DrawTnt},       {"creatures", DrawCreatures}, {"people", DrawPeople},
};

void PrintHelp() {
  std::string subjects;
  for (const Subject& subject : kSubjects) subjects += std::string(" ") + subject.name;
  std::fprintf(stderr,
               "gallery PACK SUBJECT FILE.png      subjects are:%s\n"
               "gallery PACK KINDS FILE.png        creatures, such as Sheep or Cow,Calf, in all their skins\n"
               "gallery PACK KINDS CLIP FILE.png   how they move, such as Walk, or all\n"
               "PACK is the number of a texture pack, 0 to 3.\n",
               subjects.c_str());
}

std::vector<std::string> Split(const std::string& list) {
  std::vector<std::string> names;
  std::istringstream stream(list);
  for (std::string name; std::getline(stream, name, ',');) names.push_back(name);
  return names;
}

Sheet Draw(const std::vector<std::string>& what) {
  Meadow& meadow = SceneObject::Create("Meadow").Add<Meadow>();
  SceneObject::Create("EntityList").Add<EntityList>();
  Engine::RunFrame();
  if (what.size() == 2) return DrawClips(meadow, Split(what[0]), what[1]);
  for (const Subject& subject : kSubjects) {
    if (subject.name == what[0]) return subject.draw(meadow);
  }
  return DrawBodies(meadow, Split(what[0]));
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 4 && argc != 5) {
    PrintHelp();
    return 2;
  }
  try {
    Engine::Start({.output = Graphics::Output::Memory, .isSimulated = true});
    Graphics::SetFog({.start = 200, .end = 300, .color = {176, 206, 230, 255}});
    OptionsStorage::TexturePack.Hold(std::stoi(argv[1]));
    Draw({argv + 2, argv + argc - 1}).Save(argv[argc - 1]);
    Engine::Stop();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
