/*
 * Cuts the byte stream into frames and reads the event in each. FrameQueue looks only at the
 * length; EventParser then reads the fields, and its result points into the frame.
 */
#include "net/wire/Frame.h"

#include <fmt/format.h>

ClientGameEvent EventParser::Parse(std::span<const std::byte> frame) {
  BEBinaryParser parser(frame);
  parser.ReadBytes(kFrameHeaderSize);
  ClientGameEvent event;
  parser.Get(event.type, event.error, event.playerId);
  // A negative count gives an empty message here, while a negative payload count throws.
  event.message = parser.ReadText(std::max<int16_t>(parser.Read<int16_t>(), 0));
  event.data = parser.ReadBytes(parser.Read<int32_t>());
  if (parser.IsShort()) throw MalformedError(fmt::format("Event {} is longer than its frame", int(event.type)));
  return event;
}

void FrameQueue::Append(std::span<const std::byte> bytes) {
  // Of 100 bytes with 60 read, the other 40 move to the front; with 40 read nothing moves yet.
  if (_start >= Size()) {  // moves no more than was read
    _bytes.erase(_bytes.begin(), _bytes.begin() + ptrdiff_t(_start));
    _start = 0;
  }
  _bytes.insert(_bytes.end(), bytes.begin(), bytes.end());
}

std::optional<std::span<const std::byte>> FrameQueue::Next() {
  if (Size() < kFrameHeaderSize) return std::nullopt;
  const std::span<const std::byte> rest = std::span(_bytes).subspan(_start);
  const auto length = BEBinaryParser(rest.subspan(sizeof(int32_t))).Read<int32_t>();
  if (length > _maxEventSize) throw MalformedError(fmt::format("A frame of {} bytes is too long", length));
  const size_t size = kFrameHeaderSize + size_t(std::max(length, 0));
  if (rest.size() < size) return std::nullopt;
  _start += size;
  return rest.first(size);
}

void FrameQueue::Clear() {
  _bytes.clear();
  _start = 0;
}
