// Triangles to draw, with up to four lists of them over one list of vertices: list i is drawn with material i.
//
//   MeshContent sign;
//   sign.AddFace({...}, {0, 0, 1, 1});
//   auto mesh = std::make_shared<Mesh>(sign);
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
#include "engine/drawing/Bounds.h"
#include "engine/drawing/GpuObject.h"

struct MeshContent {
  static constexpr int kLists = 4;

  std::vector<Vector3> positions;
  std::vector<Vector2> uv;
  std::vector<Color> colors;
  std::vector<uint8_t> bones;  // for a Body: the bone that each vertex follows
  std::array<std::vector<uint32_t>, kLists> triangles;

  // Adds another mesh, moved by `place`, list to list.
  void Append(const MeshContent& other, const Matrix4& place);
  // Adds a four-cornered face. From its front the corners run clockwise: lower left, upper left, upper right, lower
  // right.
  void AddFace(const std::array<Vector3, 4>& corners, const Rectangle& part, Color color = {}, int list = 0);
  // Empty again, keeping its memory.
  void Clear();
};

class Mesh {
 public:
  Mesh() = default;
  explicit Mesh(const MeshContent& content) { Set(content); }

  const MeshContent& Content() const { return _content; }
  int VertexCount() const { return int(_content.positions.size()); }
  const Box& Bounds() const { return _bounds; }  // IsEmpty when there are no vertices
  // For each bone the box around the vertices that follow it.
  const std::vector<Box>& BoneBounds() const { return _boneBounds; }

  // Throws ArgumentError when a triangle names a vertex that is not there, or a list of vertices has another length.
  void Set(const MeshContent& content);
  // New colours for the vertices that are there. Throws ArgumentError when their number differs.
  void SetColors(std::span<const Color> colors);
  void Clear() { Set({}); }

  // Draws list i with whatever program and texture are in use.
  void Draw(int list) const;
  int TriangleCount(int list) const { return int(_content.triangles[size_t(list)].size() / 3); }

 private:
  void Send() const;

  MeshContent _content;
  Box _bounds = kEmptyBox;
  std::vector<Box> _boneBounds;
  mutable GpuObject _vertexArray{GpuObject::Kind::VertexArray};
  mutable GpuObject _vertices{GpuObject::Kind::Buffer}, _colors{GpuObject::Kind::Buffer};
  mutable GpuObject _indices{GpuObject::Kind::Buffer};
  mutable bool _isChanged = true, _areColorsChanged = true;
};
