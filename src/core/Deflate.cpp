/*
 * Packs and unpacks bytes with zlib, from memory to memory. Pack does its work in a single call
 * into a buffer of the largest possible size. Unpack and Measure share Unpacking, which goes on
 * piece by piece until the data ends, is damaged or passes the limit; one keeps the output, the
 * other only counts it.
 */
#include "core/Deflate.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <new>

#include "engine/Errors.h"

namespace {

// 15 alone means zlib's own format, 15 + 16 writes gzip, and 15 + 32 recognises either when
// unpacking.
constexpr int kLargestWindow = 15, kGzip = 16, kEitherKind = 32;  // what zlib adds up to its window bits

// zlib's input pointer is not const by default, though it only reads from there.
Bytef* ForZlib(const std::byte* data) {
  return reinterpret_cast<Bytef*>(const_cast<std::byte*>(data));
}

// Of a beginning, which fails only for want of memory: that says nothing about the data.
void Check(int result) {
  if (result != Z_OK) throw std::bad_alloc();
}

Bytes Pack(std::span<const std::byte> data, int level, int windowBits) {
  z_stream stream{};
  Check(deflateInit2(&stream, level, Z_DEFLATED, windowBits, 8, Z_DEFAULT_STRATEGY));
  // With this bound one call with Z_FINISH is enough, so any result but Z_STREAM_END is a failure.
  Bytes packed(deflateBound(&stream, data.size()));
  stream.next_in = ForZlib(data.data());
  stream.avail_in = static_cast<uInt>(data.size());
  stream.next_out = ForZlib(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  int result = deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  // Before the throw, or zlib's memory would leak.
  deflateEnd(&stream);
  if (result != Z_STREAM_END) throw IoError("Packing failed");
  return packed;
}

class Unpacking {
 public:
  explicit Unpacking(std::span<const std::byte> packed) {
    _stream.next_in = ForZlib(packed.data());
    _stream.avail_in = static_cast<uInt>(packed.size());
    Check(inflateInit2(&_stream, kLargestWindow + kEitherKind));
  }
  ~Unpacking() { inflateEnd(&_stream); }
  Unpacking(const Unpacking&) = delete;
  Unpacking& operator=(const Unpacking&) = delete;

  // Fills the room, unless the data ends or is damaged before.
  void Continue(std::span<std::byte> room) {
    _stream.next_out = ForZlib(room.data());
    _stream.avail_out = static_cast<uInt>(room.size());
    _result = inflate(&_stream, Z_NO_FLUSH);
    if (_result == Z_MEM_ERROR) throw std::bad_alloc();
  }
  size_t Size() const { return _stream.total_out; }  // so far
  // Data that is cut off ends here too: with no input left zlib reports Z_BUF_ERROR, which is
  // neither going on nor whole.
  bool GoesOn() const { return _result == Z_OK; }
  bool IsWhole() const { return _result == Z_STREAM_END; }

 private:
  z_stream _stream{};
  int _result = Z_OK;
};

}  // namespace

Bytes Deflate::ToZlib(std::span<const std::byte> data, int level) {
  return Pack(data, level, kLargestWindow);
}
Bytes Deflate::ToGzip(std::span<const std::byte> data, int level) {
  return Pack(data, level, kLargestWindow + kGzip);
}

Bytes Deflate::Unpack(std::span<const std::byte> packed, size_t limit) {
  Unpacking unpacking(packed);
  // One byte more than the limit, so that too much data shows itself. With 50 packed bytes and a
  // limit of 1000 the room is 401, then 803, then 1001; a size of 1001 is then too large.
  Bytes data(std::min(limit, packed.size() * 8) + 1);
  while (unpacking.GoesOn() && unpacking.Size() <= limit) {
    if (unpacking.Size() == data.size()) data.resize(std::min(limit, data.size() * 2) + 1);
    unpacking.Continue(std::span(data).subspan(unpacking.Size()));
  }
  if (unpacking.Size() > limit) throw IoError("The packed data is too large");
  if (!unpacking.IsWhole()) throw IoError("The packed data is damaged");
  data.resize(unpacking.Size());
  return data;
}

Deflate::Extent Deflate::Measure(std::span<const std::byte> packed, size_t limit) {
  Unpacking unpacking(packed);
  // Each piece overwrites the last, as zlib keeps the history it needs itself. The count passes
  // the limit by 32 KB at most.
  std::array<std::byte, 32 << 10> piece;
  while (unpacking.GoesOn() && unpacking.Size() <= limit) unpacking.Continue(piece);
  return {unpacking.Size(), unpacking.IsWhole() && unpacking.Size() <= limit};
}
