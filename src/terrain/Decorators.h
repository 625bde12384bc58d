// What grows in a new chunk. A decorator looks whether its place suits it, draws its sizes, and writes cells, light and
// heights. It never leaves the chunk, neither at its sides nor above.
//
//   Decorators::HighTree(content, random, x, content.Height(x, z), z);
//
// x and z are those in the chunk; y is the cell above the highest opaque one of the column.
#pragma once

#include "core/maths/Randomizer.h"
#include "world/ChunkContent.h"

using Decorator = void (*)(ChunkContent& content, Randomizer& random, int x, int y, int z);

namespace Decorators {

// Trees grow on the top block of the column's biome. High and standard ones need free space above.
void HighTree(ChunkContent& content, Randomizer& random, int x, int y, int z);
void StandardTree(ChunkContent& content, Randomizer& random, int x, int y, int z);
void FirTree(ChunkContent& content, Randomizer& random, int x, int y, int z);
void SavannaTree(ChunkContent& content, Randomizer& random, int x, int y, int z);

// So do plants.
void Flower(ChunkContent& content, Randomizer& random, int x, int y, int z);
void Grass(ChunkContent& content, Randomizer& random, int x, int y, int z);
void Cactus(ChunkContent& content, Randomizer& random, int x, int y, int z);

}  // namespace Decorators
