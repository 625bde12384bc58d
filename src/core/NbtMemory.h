// About how much memory a record takes: many times its file, when that holds little but empty tags.
#pragma once

#include "core/Nbt.h"

size_t MemoryOf(const NbtCompound& compound);
