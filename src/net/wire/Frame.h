// One event on the stream, the same in both directions:
//   i32 72, not looked at      i32 N, the bytes that follow
//   u8 type    i8 error    i32 player    string message    i32 d    d bytes of payload
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "net/wire/BEBinary.h"
#include "net/wire/GameEvent.h"

struct EventHeader {
  GameEvent type{};
  int32_t playerId = 0;
  int8_t error = 0;
  std::string_view message;
};

// An event that has arrived. It looks into its frame, and lives no longer.
struct ClientGameEvent : EventHeader {
  std::span<const std::byte> data;
};

inline constexpr size_t kFrameHeaderSize = 8;

// Appends the frame of an event whose payload is these values.
void AppendFrame(Bytes& frames, const EventHeader& header, const auto&... payload) {
  constexpr int32_t kMark = 72;
  BEBinaryWriter writer(frames);
  writer.Put(kMark, int32_t(0));
  const size_t event = frames.size();
  writer.Put(header.type, header.error, header.playerId, header.message, int32_t(0));
  const size_t data = frames.size();
  writer.Put(payload...);
  writer.PutAt(event - sizeof(int32_t), int32_t(frames.size() - event));
  writer.PutAt(data - sizeof(int32_t), int32_t(frames.size() - data));
}

namespace EventParser {
// A MalformedError unless header and payload lie within the frame.
ClientGameEvent Parse(std::span<const std::byte> frame);
}  // namespace EventParser

// Takes bytes as they come and gives whole frames. Steady traffic allocates nothing.
class FrameQueue {
 public:
  static constexpr int32_t kMaxEventSize = 16 << 20;
  explicit FrameQueue(int32_t maxEventSize = kMaxEventSize) : _maxEventSize(maxEventSize) {}

  void Append(std::span<const std::byte> bytes);
  // The next frame, good until the next Append; one with N below 1 is its 8 bytes. A length beyond the limit is a
  // MalformedError at once, and the stream is of no more use.
  std::optional<std::span<const std::byte>> Next();

  size_t Size() const { return _bytes.size() - _start; }
  void Clear();

 private:
  int32_t _maxEventSize;
  Bytes _bytes;
  size_t _start = 0;
};
