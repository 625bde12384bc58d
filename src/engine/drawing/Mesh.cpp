#include "engine/drawing/Mesh.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/Errors.h"
#include "engine/drawing/Program.h"

namespace {

template <typename T>
void AppendFilled(std::vector<T>& list, const std::vector<T>& added, size_t before, size_t count, T missing) {
  if (list.empty() && added.empty()) return;
  list.resize(before, missing);
  list.insert(list.end(), added.begin(), added.end());
  list.resize(before + count, missing);
}

template <typename T>
size_t SizeInBytes(const std::vector<T>& list) {
  return list.size() * sizeof(T);
}

void CheckLengths(const MeshContent& content) {
  size_t count = content.positions.size();
  auto fits = [count](size_t length) { return length == 0 || length == count; };
  if (!fits(content.uv.size()) || !fits(content.colors.size()) || !fits(content.bones.size())) {
    throw ArgumentError("content", "Each vertex needs its own texture coordinate, colour and bone, or none has one");
  }
  for (const auto& list : content.triangles) {
    if (!list.empty() && *std::max_element(list.begin(), list.end()) >= count) {
      throw ArgumentError("content", "A triangle names a vertex that is not there");
    }
  }
}

}  // namespace

void MeshContent::Append(const MeshContent& other, const Matrix4& place) {
  size_t before = positions.size(), count = other.positions.size();
  AppendFilled(uv, other.uv, before, count, Vector2(0));
  AppendFilled(colors, other.colors, before, count, Color{});
  AppendFilled(bones, other.bones, before, count, uint8_t(0));
  for (Vector3 position : other.positions) positions.push_back(place * Vector4(position, 1));
  for (size_t i = 0; i < kLists; i++) {
    for (uint32_t index : other.triangles[i]) triangles[i].push_back(index + uint32_t(before));
  }
}

void MeshContent::AddFace(const std::array<Vector3, 4>& corners, const Rectangle& part, Color color, int list) {
  auto first = uint32_t(positions.size());
  positions.insert(positions.end(), corners.begin(), corners.end());
  float right = part.x + part.width, top = part.y + part.height;
  uv.insert(uv.end(), {{part.x, part.y}, {part.x, top}, {right, top}, {right, part.y}});
  colors.insert(colors.end(), 4, color);
  auto& indices = triangles[size_t(list)];
  indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void MeshContent::Clear() {
  positions.clear();
  uv.clear();
  colors.clear();
  bones.clear();
  for (auto& list : triangles) list.clear();
}

void Mesh::Set(const MeshContent& content) {
  CheckLengths(content);
  if (&content != &_content) _content = content;
  _isChanged = true;

  _bounds = kEmptyBox;
  _boneBounds.clear();
  for (size_t i = 0; i < _content.positions.size(); i++) {
    Include(_bounds, _content.positions[i]);
    size_t bone = _content.bones.empty() ? 0 : _content.bones[i];
    if (bone >= _boneBounds.size()) _boneBounds.resize(bone + 1, kEmptyBox);
    Include(_boneBounds[bone], _content.positions[i]);
  }
}

void Mesh::SetColors(std::span<const Color> colors) {
  if (colors.size() != _content.positions.size()) throw ArgumentError("colors", "Each vertex needs one colour");
  _content.colors.assign(colors.begin(), colors.end());
  _areColorsChanged = true;
}

void Mesh::Draw(int list) const {
  if (!_vertexArray.Name()) _isChanged = true;
  glBindVertexArray(_vertexArray.Make());
  if (_isChanged || _areColorsChanged) Send();

  size_t first = 0;
  for (int i = 0; i < list; i++) first += SizeInBytes(_content.triangles[size_t(i)]);
  glDrawElements(GL_TRIANGLES, GLsizei(_content.triangles[size_t(list)].size()), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(first));
}

void Mesh::Send() const {
  auto attribute = [](VertexInput input, int parts, GLenum kind, size_t offset, bool isFilled) {
    auto location = GLuint(input);
    if (!isFilled) return glDisableVertexAttribArray(location);
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, parts, kind, input == VertexInput::Color, 0, reinterpret_cast<void*>(offset));
  };

  glBindBuffer(GL_ARRAY_BUFFER, _colors.Make());
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(SizeInBytes(_content.colors)), _content.colors.data(), GL_STATIC_DRAW);
  attribute(VertexInput::Color, 4, GL_UNSIGNED_BYTE, 0, !_content.colors.empty());
  _areColorsChanged = false;
  if (!_isChanged) return;

  size_t positions = SizeInBytes(_content.positions), uv = SizeInBytes(_content.uv), bones = _content.bones.size();
  glBindBuffer(GL_ARRAY_BUFFER, _vertices.Make());
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(positions + uv + bones), nullptr, GL_STATIC_DRAW);
  glBufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(positions), _content.positions.data());
  glBufferSubData(GL_ARRAY_BUFFER, GLintptr(positions), GLsizeiptr(uv), _content.uv.data());
  glBufferSubData(GL_ARRAY_BUFFER, GLintptr(positions + uv), GLsizeiptr(bones), _content.bones.data());
  attribute(VertexInput::Position, 3, GL_FLOAT, 0, true);
  attribute(VertexInput::Uv, 2, GL_FLOAT, positions, uv > 0);
  attribute(VertexInput::Bone, 1, GL_UNSIGNED_BYTE, positions + uv, bones > 0);

  size_t indices = 0;
  for (const auto& list : _content.triangles) indices += SizeInBytes(list);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Make());
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices), nullptr, GL_STATIC_DRAW);
  size_t offset = 0;
  for (const auto& list : _content.triangles) {
    glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(offset), GLsizeiptr(SizeInBytes(list)), list.data());
    offset += SizeInBytes(list);
  }
  _isChanged = false;
}
