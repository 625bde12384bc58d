/*
 * Lends out mesh buffers from one shared pool, writes them into meshes and moves their vertices.
 */
#include "render/MeshData.h"

#include "core/containers/SharedPool.h"
#include "render/MeshDataPool.h"

namespace {

constexpr size_t kMostFree = 32;  // more than wait for the main thread in a busy frame

SharedPool<MeshData>& ThePool() {
  // Never deleted, so that data given back while the program's statics are destroyed still finds
  // its pool.
  static auto& pool = *new SharedPool<MeshData>(kMostFree);
  return pool;
}

}  // namespace

PoolFill MeshDataPoolFill() {
  return ThePool().Fill();
}

MeshDataPtr MeshData::Create() {
  return MeshDataPtr(ThePool().Take().release());
}

void MeshData::PutBack::operator()(MeshData* data) const {
  std::unique_ptr<MeshData> owner(data);
  // The owner then deletes the data together with its large memory.
  if (data->positions.capacity() > kMostKept) return;
  data->Clear();
  ThePool().Give(std::move(owner));
}

bool MeshData::ToMesh(Mesh& mesh) const {
  // Data with neither positions nor colours counts as whole, and is set like a full mesh.
  bool isOnlyColors = positions.empty() && !colors.empty();
  if (!isOnlyColors) {
    mesh.Set(*this);
    return true;
  }
  if (colors.size() != mesh.Content().positions.size()) return false;
  mesh.SetColors(colors);
  return true;
}

void MeshData::Rotate(Quaternion rotation) {
  for (Vector3& position : positions) position = rotation * position;
}

void MeshData::Translate(Vector3 way) {
  for (Vector3& position : positions) position += way;
}
