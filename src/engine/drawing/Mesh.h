// Triangles to draw, with up to four lists of them over one list of vertices: list i is drawn with material i.
//
//   MeshContent box;
//   box.positions = ...; box.triangles[0] = ...;
//   auto mesh = std::make_shared<Mesh>(box);
//   mesh->SetColors(newLight);       // sends the colours only
//
// Fronts of triangles are clockwise. Missing texture coordinates count as 0, missing colours as white. Content may be
// filled on any thread; a Mesh belongs to the main thread.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/Maths.h"
#include "engine/drawing/GpuObject.h"

struct MeshContent {
  static constexpr int kLists = 4;

  std::vector<Vector3> positions;
  std::vector<Vector2> uv;
  std::vector<Color> colors;
  std::vector<uint8_t> bones;  // for bodies: the bone that each vertex follows, see Body.h
  std::array<std::vector<uint32_t>, kLists> triangles;

  // Adds another mesh, moved by `place`, list to list.
  void Append(const MeshContent& other, const Matrix4& place);
  // Adds a flat face seen from where its corners run clockwise: lower left, upper left, upper right, lower right.
  void AddFace(const std::array<Vector3, 4>& corners, const Rectangle& uvs, Color color, int list = 0);
  // Empty again, keeping its memory.
  void Clear();
};

class Mesh {
 public:
  Mesh() = default;
  explicit Mesh(const MeshContent& content) { Set(content); }

  const MeshContent& Content() const { return _content; }
  int VertexCount() const { return int(_content.positions.size()); }
  bool IsEmpty() const { return _content.positions.empty(); }
  const Box& Bounds() const { return _bounds; }
  // For each bone the box around the vertices that follow it; one for a rigid mesh.
  const std::vector<Box>& BoneBounds() const { return _boneBounds; }

  void Set(const MeshContent& content);
  // New colours for the vertices that are there. Throws ArgumentError when their number differs.
  void SetColors(std::span<const Color> colors);
  void Clear() { Set({}); }

  // Draws list i with whatever shader and texture are set.
  void Draw(int list) const;
  int TriangleCount(int list) const { return int(_content.triangles[size_t(list)].size() / 3); }

 private:
  void Send() const;

  MeshContent _content;
  Box _bounds;
  std::vector<Box> _boneBounds;
  mutable GpuObject _vertexArray{GpuObject::Kind::VertexArray}, _vertices{GpuObject::Kind::Buffer},
      _colors{GpuObject::Kind::Buffer}, _indices{GpuObject::Kind::Buffer};
  mutable bool _verticesChanged = true, _colorsChanged = true;
};
