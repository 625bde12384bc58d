#include "render/MeshData.h"

#include <mutex>
#include <vector>

#include "render/MeshDataPool.h"

namespace {

constexpr size_t kMostFree = 32;  // more than wait for the main thread in a busy frame

struct Pool {
  std::mutex mutex;
  std::vector<std::unique_ptr<MeshData>> free;
};

// Never ends: workers may let go of a mesh while the program ends.
Pool& ThePool() {
  static Pool& pool = *new Pool;
  return pool;
}

}  // namespace

PoolFill MeshDataPoolFill() {
  Pool& pool = ThePool();
  std::lock_guard lock(pool.mutex);
  return {pool.free.size(), kMostFree};
}

MeshDataPtr MeshData::Create() {
  {
    Pool& pool = ThePool();
    std::lock_guard lock(pool.mutex);
    if (!pool.free.empty()) {
      MeshDataPtr data(pool.free.back().release());
      pool.free.pop_back();
      return data;
    }
  }
  return MeshDataPtr(new MeshData);
}

void MeshData::PutBack::operator()(MeshData* data) const {
  std::unique_ptr<MeshData> owned(data);
  owned->Clear();
  Pool& pool = ThePool();
  std::lock_guard lock(pool.mutex);
  if (pool.free.size() < kMostFree) pool.free.push_back(std::move(owned));
}

bool MeshData::ToMesh(Mesh& mesh) const {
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
