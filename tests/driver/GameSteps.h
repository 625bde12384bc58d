// What the steps in an open world share. Without one, they throw Journey::NotPossibleError.
#pragma once

#include "core/maths/Vector3i.h"
#include "driver/Journey.h"

class Game;
class GameActions;
class Item;
class Map;
class Player;

Game& Playing();
Player& ThePlayer();
GameActions& TheActions();
Map& TheMap();

// Each scene begins with its threads in step with the frames, also after "let threads run".
void SetThreadsAsAsked();

// Points of journeys are those of the map; whole numbers are the middle of a block.
Vector3 NextScenePoint(Journey::Words& words);
Vector3i NextBlock(Journey::Words& words);
// By number, or by its key, such as "ItemSet_COAL" or "COAL".
const Item& NextItem(Journey::Words& words);
