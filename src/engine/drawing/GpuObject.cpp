/*
 * Ties names of GL objects to the context they were made in. Forget makes no GL call; it puts the
 * name on a locked list, which is why it may run on a thread without the context. FreeForgotten
 * empties that list and has to run where the context is current.
 */
#include "engine/drawing/GpuObject.h"

#include <GLES3/gl3.h>

#include <vector>

#include "engine/Mutex.h"

namespace {

// lastContext just rises, so a new context is not mistaken for an old one.
uint32_t currentContext = 0, lastContext = 0;

struct Forgotten {
  GpuObject::Kind kind;
  uint32_t name, context;
};

// Never destroyed: static textures and meshes end after everything else.
struct Graveyard {
  Mutex mutex;
  std::vector<Forgotten> names GUARDED_BY(mutex);
};
Graveyard& TheGraveyard() {
  static auto* graveyard = new Graveyard;
  return *graveyard;
}

void Free(const Forgotten& object) {
  switch (object.kind) {
    case GpuObject::Kind::Buffer:
      return glDeleteBuffers(1, &object.name);
    case GpuObject::Kind::Texture:
      return glDeleteTextures(1, &object.name);
    case GpuObject::Kind::VertexArray:
      return glDeleteVertexArrays(1, &object.name);
  }
}

}  // namespace

uint32_t GpuObject::Name() const {
  return _context == currentContext ? _name : 0;
}

uint32_t GpuObject::Make() {
  // A name from a lost context reads as 0 and is simply overwritten, as its object went with that
  // context.
  if (Name()) return _name;
  switch (_kind) {
    case Kind::Buffer:
      glGenBuffers(1, &_name);
      break;
    case Kind::Texture:
      glGenTextures(1, &_name);
      break;
    case Kind::VertexArray:
      glGenVertexArrays(1, &_name);
      break;
  }
  _context = currentContext;
  return _name;
}

void GpuObject::Forget() {
  if (_name) {
    Graveyard& graveyard = TheGraveyard();
    const MutexLock lock(graveyard.mutex);
    graveyard.names.push_back({_kind, _name, _context});
  }
  _name = 0;
}

void GpuObject::FreeForgotten() {
  Graveyard& graveyard = TheGraveyard();
  const MutexLock lock(graveyard.mutex);
  for (const Forgotten& object : graveyard.names) {
    // Names of other contexts are dropped without a call, since the same number may now belong to
    // a living object.
    if (object.context == currentContext) Free(object);
  }
  graveyard.names.clear();
}

void GpuObject::BeginContext() {
  currentContext = ++lastContext;
}
void GpuObject::EndContext() {
  currentContext = 0;
}
uint32_t GpuObject::Context() {
  return currentContext;
}
