// Gzipped archives of a world whose land is a sparse file of `said` bytes, as its header tells, and which yet go on for
// many more: they pack to next to nothing.
#pragma once

#include <fmt/format.h>

#include <numeric>
#include <string>

#include "core/Deflate.h"

namespace ForgedTar {

constexpr size_t kBlock = 512, kSaid = 8192;

inline std::string Header(const std::string& name, size_t size, bool isSparse = false, bool goesOn = false) {
  std::string header(kBlock, '\0');
  const auto put = [&](size_t place, const std::string& text) { header.replace(place, text.size(), text); };
  const auto number = [](size_t value) { return fmt::format("{:011o}", value); };
  put(0, name);
  put(100, "0000644");
  put(124, number(size));
  put(148, std::string(8, ' '));
  put(156, isSparse ? "S" : "0");
  put(257, "ustar  ");
  if (isSparse) {
    put(386, number(0));
    put(398, number(size));
    put(482, std::string(1, goesOn));
    put(483, number(kSaid));
  }
  put(148, fmt::format("{:06o}", std::accumulate(header.begin(), header.end(), 0)));
  return header;
}

inline Bytes Pack(const std::string& land) {
  const std::string tar = Header("level.dat", 0) + land + std::string(2 * kBlock, '\0');
  return Deflate::ToGzip(std::as_bytes(std::span(tar)), 1);
}

// The file itself has so many bytes.
inline Bytes WithLongFile(size_t bytes) {
  return Pack(Header("region/r.0.0.mcr", bytes, true) + std::string(bytes, '\0'));
}

// Its header goes on for so many.
inline Bytes WithLongHeader(size_t bytes) {
  std::string more(bytes, '\0');
  for (size_t end = kBlock; end < bytes; end += kBlock) more[end - 8] = 1;  // there is another block
  return Pack(Header("region/r.0.0.mcr", kSaid, true, true) + more + std::string(kSaid, '\0'));
}

}  // namespace ForgedTar
