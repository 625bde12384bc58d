#include "core/NbtMemory.h"

static size_t MemoryOf(const NbtValue& value) {
  if (const auto* compound = value.As<NbtCompound>()) return MemoryOf(*compound);
  if (const auto* bytes = value.As<Bytes>()) return bytes->size();
  if (const auto* text = value.As<std::string>()) return text->size();
  size_t sum = 0;
  if (const auto* list = value.As<NbtList>()) {
    for (const NbtValue& element : list->Values()) sum += sizeof element + MemoryOf(element);
  }
  return sum;
}

size_t MemoryOf(const NbtCompound& compound) {
  size_t sum = 0;
  for (const NbtTag& tag : compound.Tags()) sum += sizeof tag + tag.name.size() + MemoryOf(tag.value);
  return sum;
}
