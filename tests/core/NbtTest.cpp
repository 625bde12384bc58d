/*
 * Checks the binary records that WriteNbt and ReadNbt exchange, and the packing of bytes by
 * Deflate. Animal supplies a record with strings, numbers, lists and bytes, which the tests write,
 * read back, overfill or damage. Unreadable input has to end in an IoError and a wrong call in an
 * ArgumentError, so a caller can tell the two apart.
 */
#include "core/Nbt.h"

#include <gtest/gtest.h>

#include <functional>

#include "core/Deflate.h"
#include "engine/Random.h"

namespace {

Bytes BytesOf(std::string_view text) {
  auto data = reinterpret_cast<const std::byte*>(text.data());
  return Bytes(data, data + text.size());
}

// The values would show a lost width or sign: 1 << 40 does not fit into 32 bits, and -8 must stay
// negative.
NbtCompound Animal() {
  NbtCompound animal;
  animal.Add<std::string>("id", "Sheep");
  animal.Add<int8_t>("Sheared", 1);
  animal.Add<int16_t>("Health", -8);
  animal.Add<int64_t>("Born", int64_t{1} << 40);
  animal.Add<NbtList>("Pos", NbtList::Of<double>({1.5, 64, -3}));
  animal.Add<NbtList>("Rotation", NbtList::Of<float>({90, -10}));
  animal.Add<Bytes>("Wool", BytesOf("white"));
  return animal;
}

}  // namespace

TEST(Nbt, WritesBigEndianInTheOrderOfAdding) {
  NbtCompound root;
  root.Add<int32_t>("b", 258);
  root.Add<std::string>("a", "é");
  root.Add<NbtList>("l", NbtList(NbtType::Compound));
  // An entry is a type byte, a name length of two bytes, the name and the value. For "b" that is 1
  // + 2 + 1 + 4 = 8 bytes, with 258 as 0 0 1 2. The letter é takes two bytes in UTF-8, so its
  // length is 2. An empty list still names its element type before the count. The size is given
  // because the text contains zero bytes.
  EXPECT_EQ(WriteNbt(root), BytesOf({"\x0a\0\0"
                                     "\x03\0\1b\0\0\1\2"
                                     "\x08\0\1a\0\2\xc3\xa9"
                                     "\x09\0\1l\x0a\0\0\0\0"
                                     "\0",
                                     3 + 8 + 8 + 9 + 1}));
}

TEST(Nbt, ReadsBackWhatItWrote) {
  NbtCompound root;
  NbtList animals;
  animals.Add(Animal());
  root.Add<NbtList>("Entities", animals);

  Bytes written = WriteNbt(root);
  NbtCompound read = ReadNbt(written);
  EXPECT_EQ(WriteNbt(read), written);

  const NbtCompound& animal = *read.Get<NbtList>("Entities").Values().at(0).As<NbtCompound>();
  EXPECT_EQ(animal.Get<std::string>("id"), "Sheep");
  EXPECT_EQ(animal.Number<int>("Health"), -8);
  EXPECT_EQ(animal.Number<int64_t>("Born"), int64_t{1} << 40);
  EXPECT_EQ(ToVector3(animal.Get<NbtList>("Pos")), Vector3(1.5f, 64, -3));
  EXPECT_EQ(ToVector2(animal.Get<NbtList>("Rotation")), Vector2(90, -10));
  EXPECT_EQ(animal.Number<int>("Age", 7), 7);
  // Find wants the exact type, so the int16_t is not found as an int32_t, whereas Number converts
  // between widths.
  EXPECT_EQ(animal.Find<int32_t>("Health"), nullptr);
  EXPECT_THROW(animal.Number<int>("Age"), IoError);
  EXPECT_THROW(ToVector3(animal.Get<NbtList>("Rotation")), IoError);
}

TEST(Nbt, RefusesWhatCannotBeStored) {
  NbtCompound animal = Animal();
  EXPECT_THROW(animal.Add<int8_t>("id", 1), ArgumentError);
  EXPECT_THROW(NbtList::Of<double>({1}).Add(std::string("two")), ArgumentError);
  // The length of a string has two bytes, so 65535 is the most. Add takes the longer text, and
  // only writing refuses it.
  animal.Add<std::string>("Name", std::string(70'000, 'a'));
  EXPECT_THROW(WriteNbt(animal), ArgumentError);
}

TEST(Nbt, DamagedRecordsAreIoErrors) {
  Bytes whole = WriteNbt(Animal());
  for (size_t length = 0; length < whole.size(); ++length) {
    EXPECT_THROW(ReadNbt(std::span(whole).first(length)), IoError) << length;
  }
  // Any other damage is an IoError or gives some other record, never a crash.
  for (int i = 0; i < 20'000; ++i) {
    Bytes damaged = whole;
    for (int j = 0; j < 3; ++j)
      damaged[static_cast<size_t>(Random::Int(0, int(whole.size())))] = std::byte(Random::Int(0, 256));
    try {
      ReadNbt(damaged);
    } catch (const IoError&) {
    }
  }
}

TEST(Nbt, HostileCountsAndNestingAreIoErrors) {
  // In nested, 100,001 compounds lie inside each other, enough to exhaust the stack of a reader
  // that recurses without a limit. In sameName two entries are called "a".
  std::string nested("\x0a\0\0", 3), sameName("\x0a\0\0\1\0\1a\1\1\0\1a\1\0", 14);
  for (int i = 0; i < 100'000; ++i) nested += std::string("\x0a\0\0", 3);
  std::string crowded("\x0a\0\0", 3);  // to compare all names would take long
  for (char name = 1; name < 120; ++name) crowded += std::string("\1\0\1", 3) + name + '\0';
  // The last three records claim 2147483647 list elements, twice, and a byte array of length -1,
  // with nothing behind them. They must fail before memory is reserved for such counts.
  for (const Bytes& record :
       {BytesOf(nested), BytesOf(sameName), BytesOf(crowded + '\0'),
        BytesOf({"\x0a\0\0\x09\0\0\0\x7f\xff\xff\xff", 11}), BytesOf({"\x0a\0\0\x09\0\0\x0a\x7f\xff\xff\xff", 11}),
        BytesOf({"\x0a\0\0\x07\0\0\xff\xff\xff\xff", 10})}) {
    EXPECT_THROW(ReadNbt(record), IoError);
  }
}

TEST(Deflate, UnpacksBothKindsWithinTheLimit) {
  Bytes data(100'000, std::byte{7});
  for (auto pack : {Deflate::ToZlib, Deflate::ToGzip}) {
    Bytes packed = pack(data, 9);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(Deflate::Unpack(packed, data.size()), data);
    EXPECT_EQ(Deflate::Unpack(pack({}, 6), 0), Bytes());
    // The limit may be met exactly, as above, but one byte less is refused.
    EXPECT_THROW(Deflate::Unpack(packed, data.size() - 1), IoError);
    EXPECT_THROW(Deflate::Unpack(std::span(packed).first(packed.size() - 1), data.size()), IoError);
    packed[packed.size() / 2] ^= std::byte{255};
    EXPECT_THROW(Deflate::Unpack(packed, data.size()), IoError);
  }
  EXPECT_THROW(Deflate::Unpack({}, 10), IoError);
}
