// Values as they cross the wire: big-endian, one after the other, without padding.
//
//   BEBinaryWriter(bytes).Put(id, name, skin);
//   BEBinaryParser(bytes).Get(id, name, skin);
//
//   numbers, enumerations   as wide as their type
//   bool                    one byte; exactly 1 is true
//   Vector3                 three floats
//   a string                a 16-bit count of bytes, then UTF-8
//   WholeText               UTF-8 up to the end
//   a vector of records     records up to the end
//   a record                what its `Fields` names, see Records.h
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/Errors.h"
#include "engine/Maths.h"
#include "engine/platform/Folders.h"

// The peer sent what cannot be read.
class MalformedError : public Error {
  using Error::Error;
};

struct WholeText {
  std::string text;
};

template <typename T>
concept WireNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

class BEBinaryWriter {
 public:
  // Appends to the bytes.
  explicit BEBinaryWriter(Bytes& bytes) : _bytes(bytes) {}

  // A string of more than 32767 bytes is an ArgumentError.
  void Put(const auto&... values) { (PutOne(values), ...); }
  void operator()(const auto&... values) { Put(values...); }

  // Fills in a count that was not known when its place was written.
  void PutAt(size_t place, int32_t value) { std::ranges::copy(BigEndian(value), _bytes.begin() + ptrdiff_t(place)); }

 private:
  template <typename T>
  static std::array<std::byte, sizeof(T)> BigEndian(T value) {
    auto bytes = std::bit_cast<std::array<std::byte, sizeof(T)>>(value);
    if constexpr (std::endian::native == std::endian::little) std::ranges::reverse(bytes);
    return bytes;
  }
  void Append(std::span<const std::byte> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }

  template <typename T>
  void PutOne(const T& value) {
    if constexpr (WireNumber<T>) {
      Append(BigEndian(value));
    } else if constexpr (std::is_same_v<T, Vector3>) {
      Put(value.x, value.y, value.z);
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
      const std::string_view text = value;
      if (text.size() > INT16_MAX) throw ArgumentError("text", "A text is too long to be sent");
      PutOne(int16_t(text.size()));
      Append(std::as_bytes(std::span(text)));
    } else if constexpr (std::is_same_v<T, WholeText>) {
      Append(std::as_bytes(std::span(value.text)));
    } else if constexpr (std::ranges::range<T>) {
      for (const auto& record : value) PutOne(record);
    } else {
      T::Fields(*this, value);
    }
  }

  Bytes& _bytes;
};

// Never reads beyond its bytes: what is missing is zero or empty, and IsShort says so afterwards. A list drops the
// record that the end cuts through. A negative count is a MalformedError.
class BEBinaryParser {
 public:
  explicit BEBinaryParser(std::span<const std::byte> bytes) : _bytes(bytes) {}

  void Get(auto&... values) { (GetOne(values), ...); }
  void operator()(auto&... values) { Get(values...); }
  template <typename T>
  T Read() {
    T value{};
    GetOne(value);
    return value;
  }
  // Empty unless all are there.
  std::span<const std::byte> ReadBytes(int64_t count) {
    if (count < 0) throw MalformedError("A count is negative");
    _index += size_t(count);
    return IsShort() ? std::span<const std::byte>() : _bytes.subspan(_index - size_t(count), size_t(count));
  }
  std::string_view ReadText(int64_t count) {
    const std::span<const std::byte> bytes = ReadBytes(count);
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
  }

  size_t PackageLength() const { return _bytes.size(); }
  size_t CurrentIndex() const { return _index; }  // bytes asked for, also those that were missing
  bool IsShort() const { return _index > _bytes.size(); }

 private:
  int64_t Left() const { return IsShort() ? 0 : int64_t(_bytes.size() - _index); }

  template <typename T>
  void GetOne(T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      value = Read<uint8_t>() == 1;
    } else if constexpr (WireNumber<T>) {
      std::array<std::byte, sizeof(T)> bytes{};
      std::ranges::copy(ReadBytes(sizeof(T)), bytes.begin());
      if constexpr (std::endian::native == std::endian::little) std::ranges::reverse(bytes);
      value = std::bit_cast<T>(bytes);
    } else if constexpr (std::is_same_v<T, Vector3>) {
      Get(value.x, value.y, value.z);
    } else if constexpr (std::is_same_v<T, std::string>) {
      value = ReadText(Read<int16_t>());
    } else if constexpr (std::is_same_v<T, WholeText>) {
      value.text = ReadText(Left());
    } else if constexpr (std::ranges::range<T>) {
      while (Left() > 0) {
        auto record = Read<typename T::value_type>();
        if (!IsShort()) value.push_back(std::move(record));
      }
    } else {
      T::Fields(*this, value);
    }
  }

  std::span<const std::byte> _bytes;
  size_t _index = 0;
};
