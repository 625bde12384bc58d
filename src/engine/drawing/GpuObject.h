// The name of one buffer, texture or vertex array in the graphics processor. It reads as 0 until Make, after a lost
// context and after Forget: whoever owns it then sends its data again. May end on any thread; the name is freed before
// the next frame.
#pragma once

#include <cstdint>

class GpuObject {
 public:
  enum class Kind : uint8_t { Buffer, Texture, VertexArray };

  explicit GpuObject(Kind kind) : _kind(kind) {}
  ~GpuObject() { Forget(); }
  GpuObject(const GpuObject&) = delete;
  GpuObject& operator=(const GpuObject&) = delete;

  uint32_t Name() const { return _context == CurrentContext() ? _name : 0; }
  uint32_t Make();
  void Forget();

  // Counts the contexts that there were; 0 while there is none.
  static uint32_t CurrentContext();
  static void SetCurrentContext(uint32_t number);
  // Frees the names of the objects that ended since the last call.
  static void FreeForgotten();

 private:
  Kind _kind;
  uint32_t _name = 0, _context = 0;
};
