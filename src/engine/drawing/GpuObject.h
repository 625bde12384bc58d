// One buffer, texture or vertex array in the graphics processor. Its name reads as 0 until Make and again after the
// context was lost: whoever owns it then sends its data once more. It may end on any thread; what it held is freed
// before the next frame.
#pragma once

#include <cstdint>

class GpuObject {
 public:
  enum class Kind : uint8_t { Buffer, Texture, VertexArray };

  explicit GpuObject(Kind kind) : _kind(kind) {}
  ~GpuObject() { Forget(); }
  GpuObject(const GpuObject&) = delete;
  GpuObject& operator=(const GpuObject&) = delete;

  uint32_t Name() const;
  uint32_t Make();  // the name, a new one when it reads as 0
  void Forget();

  // ---- For whoever owns the context ----
  static void BeginContext();
  static void EndContext();
  static uint32_t Context();  // its number; 0 while there is none
  static void FreeForgotten();

 private:
  Kind _kind;
  uint32_t _name = 0, _context = 0;
};
