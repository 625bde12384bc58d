/*
 * Turns trees of named values into bytes and back, with the highest byte of each number first.
 * Writer and Reader mirror each other: both go down through compounds and lists by recursion, and
 * a change to one needs the same in the other. Reader takes all its bytes through Take, which
 * checks what is left, and it limits depth, values and tags. ReadNbt and ReadOldNbt differ only in
 * the method that adds a tag: the first refuses a name that comes twice, the second keeps both.
 */
#include "core/Nbt.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

#include "core/Deflate.h"

namespace {

// No record of the game comes near these; a damaged or hostile one shall not exhaust the memory.
constexpr int kMaxDepth = 64;
// Counted over the whole record, not for each list.
constexpr size_t kMaxValues = 1'000'000;
constexpr size_t kMaxTags = 100;  // of one compound; each name is compared with all before it

// The fewest bytes that a value takes, by its type.
constexpr std::array<size_t, 11> kSmallestSizes{0, 1, 2, 4, 8, 4, 8, 4, 2, 5, 1};

// The unsigned type of the same width, as std::bit_cast demands equal sizes.
template <size_t Size>
using Unsigned =
    std::conditional_t<Size == 1, uint8_t,
                       std::conditional_t<Size == 2, uint16_t, std::conditional_t<Size == 4, uint32_t, uint64_t>>>;

class Writer {
 public:
  Bytes Finish() && { return std::move(_data); }

  // Type, name, value: the order in which ReadCompound takes them. Values in a list have neither
  // type nor name of their own, since the list gives the type once.
  void Write(const NbtTag& tag) {
    Write(static_cast<int8_t>(tag.value.Type()));
    Write(tag.name);
    Write(tag.value);
  }

 private:
  void Write(const NbtValue& value) {
    // Picks the overload by what the variant holds.
    std::visit([&](const auto& content) { Write(content); }, static_cast<const NbtValue::variant&>(value));
  }

  template <typename T>
  requires std::is_arithmetic_v<T>
  void Write(T number) {
    auto bits = std::bit_cast<Unsigned<sizeof(T)>>(number);
    // Highest byte first: the short 258 becomes 1, 2.
    for (size_t i = sizeof(T); i-- > 0;) _data.push_back(static_cast<std::byte>(bits >> (8 * i)));
  }
  void Write(const Bytes& bytes) {
    Write(static_cast<int32_t>(bytes.size()));
    _data.insert(_data.end(), bytes.begin(), bytes.end());
  }
  void Write(const std::string& text) {
    // The length has just two bytes. One of 40000 is negative as a short, but its bits are the
    // same, and ReadText takes them as unsigned.
    if (text.size() > UINT16_MAX) throw ArgumentError("text", "The text is too long for a record");
    Write(static_cast<int16_t>(text.size()));
    for (char letter : text) _data.push_back(static_cast<std::byte>(letter));
  }
  void Write(const NbtList& list) {
    Write(static_cast<int8_t>(list.ElementType()));
    Write(static_cast<int32_t>(list.Values().size()));
    for (const NbtValue& value : list.Values()) Write(value);
  }
  void Write(const NbtCompound& compound) {
    for (const NbtTag& tag : compound.Tags()) Write(tag);
    // Marks where the compound ends, as no count of tags is written.
    Write(static_cast<int8_t>(NbtType::End));
  }

  Bytes _data;
};

class Reader {
 public:
  using AddTag = void (NbtCompound::*)(std::string, NbtValue);
  Reader(std::span<const std::byte> data, AddTag addTag) : _data(data), _addTag(addTag) {}

  // The root's name is read only to get past it, and bytes after the root are ignored.
  NbtCompound ReadRoot() {
    if (ReadType() != NbtType::Compound) throw IoError("The record does not begin with a compound");
    ReadText();
    return ReadCompound();
  }

 private:
  NbtType ReadType() {
    auto type = Read<uint8_t>();
    if (type > static_cast<uint8_t>(NbtType::Compound)) throw IoError("The record holds an unknown type");
    return static_cast<NbtType>(type);
  }

  std::string ReadText() {
    std::span<const std::byte> bytes = Take(Read<uint16_t>());
    return std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  }

  NbtCompound ReadCompound() {
    Nesting nesting(*this);
    NbtCompound compound;
    for (NbtType type = ReadType(); type != NbtType::End; type = ReadType()) {
      std::string name = ReadText();
      // Checked before the tag is added, so 100 are allowed and the next one fails.
      if (compound.Tags().size() == kMaxTags) throw IoError("The record holds too many tags");
      (compound.*_addTag)(std::move(name), ReadValue(type));
    }
    return compound;
  }

  // Counts the depth for as long as the caller's scope lasts, also when an exception leaves it.
  // Lists and compounds both count, and the root is the first level.
  struct Nesting {
    explicit Nesting(Reader& reader) : reader(reader) {
      if (++reader._depth > kMaxDepth) throw IoError("The record is nested too deeply");
    }
    ~Nesting() { --reader._depth; }
    Reader& reader;
  };

  // The result is a view of the caller's data, not a copy, so whoever keeps the bytes must copy
  // them.
  std::span<const std::byte> Take(size_t count) {
    if (count > _data.size()) throw IoError("The record ends too early");
    std::span<const std::byte> taken = _data.first(count);
    _data = _data.subspan(count);
    return taken;
  }

  template <typename T>
  T Read() {
    Unsigned<sizeof(T)> bits = 0;
    // The bytes 1, 2 give 1, then 1 * 256 + 2 = 258. Shifting in 64 bits keeps the shift valid for
    // every width.
    for (std::byte byte : Take(sizeof(T))) bits = static_cast<Unsigned<sizeof(T)>>(uint64_t{bits} << 8 | uint8_t(byte));
    return std::bit_cast<T>(bits);
  }

  NbtValue ReadValue(NbtType type) {
    if (++_values > kMaxValues) throw IoError("The record holds too many values");
    switch (type) {
      case NbtType::Byte:
        return Read<int8_t>();
      case NbtType::Short:
        return Read<int16_t>();
      case NbtType::Int:
        return Read<int32_t>();
      case NbtType::Long:
        return Read<int64_t>();
      case NbtType::Float:
        return Read<float>();
      case NbtType::Double:
        return Read<double>();
      case NbtType::ByteArray:
        return ReadBytes();
      case NbtType::String:
        return ReadText();
      case NbtType::List:
        return ReadList();
      case NbtType::Compound:
        return ReadCompound();
      case NbtType::End:
        break;
    }
    throw IoError("The record holds a value without a type");
  }

  Bytes ReadBytes() {
    // Take checks the length before anything is allocated, so a false one costs no memory.
    std::span<const std::byte> bytes = Take(Read<uint32_t>());
    return Bytes(bytes.begin(), bytes.end());
  }

  NbtList ReadList() {
    Nesting nesting(*this);
    NbtType type = ReadType();
    auto count = Read<uint32_t>();
    // Refuses a false count before the loop: 1000 ints need 4000 bytes, so with 100 left it ends
    // here. The product is in 64 bits, because it could overflow 32.
    if (count * uint64_t{kSmallestSizes[static_cast<size_t>(type)]} > _data.size()) {
      throw IoError("The record ends too early");
    }
    // Given the type at once, so that an empty list keeps it.
    NbtList list(type);
    for (uint32_t i = 0; i < count; ++i) list.Add(ReadValue(type));
    return list;
  }

  std::span<const std::byte> _data;  // what is left
  AddTag _addTag;
  int _depth = 0;
  size_t _values = 0;
};

template <typename Vector>
Vector ToVector(const NbtList& list) {
  // Coordinates beyond those needed are ignored.
  if (list.Values().size() < static_cast<size_t>(Vector::length())) throw IoError("The record has too few coordinates");
  Vector vector;
  for (int i = 0; i < Vector::length(); ++i) vector[i] = NumberIn<float>(list.Values()[static_cast<size_t>(i)]);
  return vector;
}

}  // namespace

void NbtList::Add(NbtValue value) {
  // The first value decides the type, even if the empty list was made with another.
  if (_values.empty()) _elementType = value.Type();
  if (value.Type() != _elementType) throw ArgumentError("value", "A list holds values of one type");
  _values.push_back(std::move(value));
}

void NbtCompound::Add(std::string name, NbtValue value) {
  if (FindValue(name)) throw ArgumentError("name", "There is already a tag named " + name);
  Append(std::move(name), std::move(value));
}

void NbtCompound::Set(std::string name, NbtValue value) {
  // A tag that exists keeps its place in the order, and only its value changes.
  const auto tag = std::find_if(_tags.begin(), _tags.end(), [&](const NbtTag& other) { return other.name == name; });
  if (tag == _tags.end()) return Append(std::move(name), std::move(value));
  tag->value = std::move(value);
}

// Does not look for the name. When it is there twice, FindValue returns the first.
void NbtCompound::Append(std::string name, NbtValue value) {
  _tags.push_back({std::move(name), std::move(value)});
}

// The pointer leads into the compound's own tags, so it should not be kept while tags are added.
const NbtValue* NbtCompound::FindValue(std::string_view name) const {
  for (const NbtTag& tag : _tags) {
    if (tag.name == name) return &tag.value;
  }
  return nullptr;
}

Bytes WriteNbt(const NbtCompound& root) {
  Writer writer;
  writer.Write(NbtTag{"", root});
  return std::move(writer).Finish();
}

NbtCompound ReadNbt(std::span<const std::byte> data) {
  try {
    return Reader(data, &NbtCompound::Add).ReadRoot();
  } catch (const ArgumentError& error) {  // a name that comes twice
    // To the caller a repeated name is damaged data like any other, so it becomes the same kind of
    // error.
    throw IoError(error.what());
  }
}

NbtCompound ReadNbtFile(std::span<const std::byte> content, size_t limit) {
  // An unpacked record begins with the type of a compound, 10, which neither a zlib nor a gzip
  // header can begin with. Empty content goes to Unpack, which reports it as damaged.
  const bool isPacked = content.empty() || content[0] != static_cast<std::byte>(NbtType::Compound);
  return isPacked ? ReadNbt(Deflate::Unpack(content, limit)) : ReadNbt(content);
}

NbtCompound ReadOldNbt(std::span<const std::byte> data) {
  return Reader(data, &NbtCompound::Append).ReadRoot();
}

Vector3 ToVector3(const NbtList& list) {
  return ToVector<Vector3>(list);
}
Vector2 ToVector2(const NbtList& list) {
  return ToVector<Vector2>(list);
}
