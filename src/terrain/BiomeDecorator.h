// Puts ores into a new chunk, and on its ground what grows in a biome.
#pragma once

#include "core/maths/Randomizer.h"
#include "world/ChunkContent.h"

struct BiomeGenBase;

namespace BiomeDecorator {

// Ores go everywhere, trees and plants only onto the columns of the biome. None leaves the chunk as it is.
void Decorate(const BiomeGenBase& biome, ChunkContent& content, Randomizer& random);

}  // namespace BiomeDecorator
