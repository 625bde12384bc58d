// Named binary tags: the records that worlds are stored in.
//
//   NbtCompound level;
//   level.Add<int32_t>("xPos", chunk.X);
//   level.Add<Bytes>("Blocks", std::move(blocks));
//   Bytes record = WriteNbt(level);
//
//   NbtCompound root = ReadNbt(record);            // damaged input is an IoError
//   int x = root.Number<int32_t>("xPos");
//   if (const Bytes* blocks = root.Find<Bytes>("Blocks")) ...
//
// All numbers are big-endian. A tag is its type, its name (16-bit byte count, UTF-8) and its value:
//   1-6   int8_t, int16_t, int32_t, int64_t, float, double
//   7     Bytes          32-bit count, bytes
//   8     std::string    16-bit count, UTF-8
//   9     NbtList        type of the elements, 32-bit count, values without type and name
//   10    NbtCompound    tags, then a 0
#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/Errors.h"
#include "engine/Maths.h"
#include "engine/platform/Folders.h"

struct NbtValue;
struct NbtTag;

// By the numbers in the file.
enum class NbtType : uint8_t { End, Byte, Short, Int, Long, Float, Double, ByteArray, String, List, Compound };

// Values of one type.
class NbtList {
 public:
  // The type matters only for a list that stays empty.
  explicit NbtList(NbtType elementType = NbtType::End);
  template <typename T>
  static NbtList Of(std::initializer_list<T> values);

  // A value of another type than the others is an ArgumentError.
  void Add(NbtValue value);

  NbtType ElementType() const { return _elementType; }
  const std::vector<NbtValue>& Values() const { return _values; }

 private:
  NbtType _elementType;
  std::vector<NbtValue> _values;
};

// Tags in the order in which they were added.
class NbtCompound {
 public:
  // A name that is there already is an ArgumentError.
  template <typename T>
  void Add(std::string name, std::type_identity_t<T> value);
  void Add(std::string name, NbtValue value);
  // In place of the tag of this name, or else at the end.
  void Set(std::string name, NbtValue value);
  // Whether the name is there already or not, as old builds did. Only ReadOldNbt reads such a compound.
  void Append(std::string name, NbtValue value);

  // The value, if there is one of this name and type.
  template <typename T>
  const T* Find(std::string_view name) const;
  // The same, but a missing one is an IoError.
  template <typename T>
  const T& Get(std::string_view name) const;

  // A number of any type, converted. A missing one is an IoError, or the other number.
  template <typename T>
  T Number(std::string_view name) const;
  template <typename T>
  T Number(std::string_view name, std::type_identity_t<T> otherwise) const;

  const std::vector<NbtTag>& Tags() const { return _tags; }
  // The first of this name, whatever its type.
  const NbtValue* FindValue(std::string_view name) const;

 private:
  std::vector<NbtTag> _tags;
};

struct NbtValue
    : std::variant<int8_t, int16_t, int32_t, int64_t, float, double, Bytes, std::string, NbtList, NbtCompound> {
  using variant::variant;
  NbtType Type() const { return static_cast<NbtType>(index() + 1); }

  // The content, if it has this type.
  template <typename T>
  const T* As() const {
    return std::get_if<T>(this);
  }
};

struct NbtTag {
  std::string name;
  NbtValue value;
};

// The root has the empty name.
Bytes WriteNbt(const NbtCompound& root);

// What follows the root is ignored.
NbtCompound ReadNbt(std::span<const std::byte> data);
// The same for a file that may be packed. What would unpack to more than the limit counts as damaged.
NbtCompound ReadNbtFile(std::span<const std::byte> content, size_t limit);
// The same for records of old builds, in which the tags of a compound may share a name. All of them are kept.
NbtCompound ReadOldNbt(std::span<const std::byte> data);

// The number in a value of any numeric type; none is 0, and so is a fraction too large for a whole T.
template <typename T>
T NumberIn(const NbtValue& value);

// The first elements of a list of numbers. Too few are an IoError.
Vector3 ToVector3(const NbtList& list);
Vector2 ToVector2(const NbtList& list);

// ---- Implementation ----

inline NbtList::NbtList(NbtType elementType) : _elementType(elementType) {}

template <typename T>
NbtList NbtList::Of(std::initializer_list<T> values) {
  NbtList list;
  for (const T& value : values) list.Add(NbtValue(std::in_place_type<T>, value));
  return list;
}

template <typename T>
void NbtCompound::Add(std::string name, std::type_identity_t<T> value) {
  Add(std::move(name), NbtValue(std::in_place_type<T>, std::move(value)));
}

template <typename T>
const T* NbtCompound::Find(std::string_view name) const {
  const NbtValue* value = FindValue(name);
  return value ? value->As<T>() : nullptr;
}

template <typename T>
const T& NbtCompound::Get(std::string_view name) const {
  if (const T* value = Find<T>(name)) return *value;
  throw IoError("The record has no " + std::string(name));
}

template <typename T>
T NbtCompound::Number(std::string_view name) const {
  if (const NbtValue* value = FindValue(name)) return NumberIn<T>(*value);
  throw IoError("The record has no " + std::string(name));
}

template <typename T>
T NbtCompound::Number(std::string_view name, std::type_identity_t<T> otherwise) const {
  const NbtValue* value = FindValue(name);
  return value ? NumberIn<T>(*value) : otherwise;
}

template <typename T>
T NumberIn(const NbtValue& value) {
  return std::visit(
      [](const auto& number) -> T {
        using Stored = std::decay_t<decltype(number)>;
        if constexpr (!std::is_arithmetic_v<Stored>) {
          return T(0);
        } else if constexpr (std::floating_point<Stored> && std::integral<T>) {
          return std::abs(number) < 0x1p62 ? static_cast<T>(static_cast<int64_t>(number)) : T(0);
        } else {
          return static_cast<T>(number);
        }
      },
      static_cast<const NbtValue::variant&>(value));
}
