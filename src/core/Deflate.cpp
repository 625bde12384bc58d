#include "core/Deflate.h"

#include <zlib.h>

#include <algorithm>
#include <memory>
#include <new>

#include "engine/Errors.h"

namespace {

constexpr int kLargestWindow = 15, kGzip = 16, kEitherKind = 32;  // what zlib adds up to its window bits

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
  Bytes packed(deflateBound(&stream, data.size()));
  stream.next_in = ForZlib(data.data());
  stream.avail_in = static_cast<uInt>(data.size());
  stream.next_out = ForZlib(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  int result = deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  if (result != Z_STREAM_END) throw IoError("Packing failed");
  return packed;
}

}  // namespace

Bytes Deflate::ToZlib(std::span<const std::byte> data, int level) {
  return Pack(data, level, kLargestWindow);
}
Bytes Deflate::ToGzip(std::span<const std::byte> data, int level) {
  return Pack(data, level, kLargestWindow + kGzip);
}

Bytes Deflate::Unpack(std::span<const std::byte> packed, size_t limit) {
  z_stream stream{};
  stream.next_in = ForZlib(packed.data());
  stream.avail_in = static_cast<uInt>(packed.size());
  Check(inflateInit2(&stream, kLargestWindow + kEitherKind));
  std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);

  Bytes data(std::min(limit, packed.size() * 8) + 1);
  int result = Z_OK;
  while (result == Z_OK && stream.total_out <= limit) {
    if (stream.total_out == data.size()) data.resize(std::min(limit, data.size() * 2) + 1);
    stream.next_out = ForZlib(data.data() + stream.total_out);
    stream.avail_out = static_cast<uInt>(data.size() - stream.total_out);
    result = inflate(&stream, Z_NO_FLUSH);
  }
  if (result == Z_MEM_ERROR) throw std::bad_alloc();
  if (stream.total_out > limit) throw IoError("The packed data is too large");
  if (result != Z_STREAM_END) throw IoError("The packed data is damaged");
  data.resize(stream.total_out);
  return data;
}
