/*
 * Draws the nodes of the last layout in their order, mixing flat widgets with meshes and bodies.
 * Paint walks the nodes and fills two lists: the painter's batches of rectangles, and the figures,
 * which remember how many batches lie beneath them. Draw then alternates between runs of batches
 * and figures, so that what comes later covers what came before. Widgets are drawn in pixels
 * without a depth test, figures in interface units with one.
 */
#include "engine/interface/InterfaceDrawing.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_ptr.hpp>

#include "engine/drawing/Font.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Program.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/drawing/Texture.h"
#include "engine/interface/Interface.h"
#include "engine/interface/InterfaceTree.h"
#include "engine/interface/Widget.h"
#include "engine/interface/WidgetPainter.h"
#include "engine/scene/SceneObject.h"

// A mesh or body, and how many batches of widgets come before it. Neighbours with the same owner are parts of one
// figure.
struct InterfaceDrawing::Figure {
  const InterfaceTree::Node* node;
  size_t batches;

  // Equal batch counts mean that no widget is drawn between the two, so they can share a depth
  // slice and hide each other by depth.
  bool IsPartOf(const Figure& other) const { return node->owner == other.node->owner && batches == other.batches; }
};
std::vector<InterfaceDrawing::Figure> InterfaceDrawing::figures;

namespace {

void UseClip(const PixelArea& clip) {
  glEnable(GL_SCISSOR_TEST);
  glScissor(int(clip.left), int(clip.bottom), int(clip.right - clip.left), int(clip.top - clip.bottom));
}

// All rectangles have the same two triangles over their four corners.
void IndexRectangles(size_t count) {
  static GpuObject buffer(GpuObject::Kind::Buffer);
  static size_t indexed = 0;
  bool isKnown = buffer.Name() && count <= indexed;
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer.Make());
  if (isKnown) return;
  // Makes room for twice the need, so that a slowly growing interface does not send the indices
  // anew each time: 1500 rectangles reserve 3000.
  indexed = std::max(count * 2, size_t{1024});
  std::vector<uint32_t> indices;
  for (uint32_t first = 0; first < indexed * 4; first += 4) {
    // Rectangle 1 has the corners 4 to 7 and gets the triangles 4, 5, 6 and 4, 6, 7.
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint32_t)), indices.data(), GL_STATIC_DRAW);
}

}  // namespace

// The painter is kept from call to call, so the next call replaces what the returned reference
// shows.
const WidgetPainter& InterfaceDrawing::Collect() {
  static WidgetPainter painter;
  uint32_t renewals = Font::Default().Renewals();
  Paint(painter);
  if (Font::Default().Renewals() != renewals) Paint(painter);  // the first letters have moved
  return painter;
}

void InterfaceDrawing::Draw() {
  const WidgetPainter& painter = Collect();

  size_t slices = 0;
  // Counts figures, not their parts: a part that continues the figure before it adds nothing.
  for (size_t i = 0; i < figures.size(); i++) slices += i == 0 || !figures[i].IsPartOf(figures[i - 1]);
  // Once is enough for all figures, because each gets a depth slice of its own.
  if (slices > 0) SceneDrawing::ClearDepth();

  size_t drawn = 0;
  // Take 7 batches and parts at 2, 2 and 5, the first two with one owner. Batches 0 and 1 are
  // drawn, then both parts as slice 0, batches 2 to 4, the third part as slice 1, and after the
  // loop batches 5 and 6.
  for (size_t i = 0, slice = 0; i < figures.size(); slice++) {
    DrawBatches(painter, drawn, figures[i].batches);
    drawn = figures[i].batches;
    i = DrawFigure(i, slice, slices);
  }
  DrawBatches(painter, drawn, painter._batches.size());
  // Otherwise the last clip would also cut whatever is drawn or cleared next.
  glDisable(GL_SCISSOR_TEST);
}

// Collects what there is to draw.
void InterfaceDrawing::Paint(WidgetPainter& painter) {
  painter.Clear();
  figures.clear();
  for (const InterfaceTree::Node* node : InterfaceTree::InOrder()) {
    if (!node->object || node->clip.IsEmpty() || node->alpha <= 0) continue;
    const Matrix4& place = node->object->LocalToWorld();
    if (node->widget && node->widget->IsActive() && node->widget->Tint().a > 0 &&
        !node->clip.Common(PixelsAround(node->widget->Area(), place)).IsEmpty()) {
      Color tint = node->widget->Tint();
      // An alpha above 1 is cut off first, as the product might not fit into 8 bits: 255 * 1.2
      // would be 306.
      tint.a = uint8_t(float(tint.a) * std::min(node->alpha, 1.0f));
      painter.BeginWidget(place, node->clip, tint);
      node->widget->Draw(painter);
    }
    if (node->figure && node->figure->IsActive()) {
      figures.push_back({node, painter._batches.size()});
      // Widgets after the figure need a new batch; joined to the one before, they would be drawn
      // beneath it.
      painter.EndBatch();
    }
  }
}

void InterfaceDrawing::DrawBatches(const WidgetPainter& painter, size_t from, size_t to) {
  using Vertex = WidgetPainter::Vertex;
  static GpuObject vertexArray(GpuObject::Kind::VertexArray), buffer(GpuObject::Kind::Buffer);
  if (from == to) return;

  const Program& program = Program::UseInterface();
  glDisable(GL_DEPTH_TEST);
  glBindVertexArray(vertexArray.Make());
  glBindBuffer(GL_ARRAY_BUFFER, buffer.Make());
  // The first run that is not empty starts at batch 0 and sends the vertices of all batches. Later
  // runs of the same frame use what is then in the buffer, so the runs must be drawn in order.
  if (from == 0) {
    const std::vector<Vertex>& vertices = painter._vertices;
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
    auto input = [](VertexInput which, int parts, GLenum kind, bool isShare, size_t offset) {
      glEnableVertexAttribArray(GLuint(which));
      glVertexAttribPointer(GLuint(which), parts, kind, isShare, sizeof(Vertex), reinterpret_cast<void*>(offset));
    };
    input(VertexInput::Position, 2, GL_FLOAT, false, offsetof(Vertex, position));
    input(VertexInput::Uv, 2, GL_FLOAT, false, offsetof(Vertex, uv));
    input(VertexInput::Color, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
    input(VertexInput::Outline, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, outline));
    input(VertexInput::Region, 4, GL_UNSIGNED_SHORT, false, offsetof(Vertex, region));
    IndexRectangles(vertices.size() / 4);
  }
  Matrix4 toScreen = glm::ortho(0.0f, float(Graphics::Width()), 0.0f, float(Graphics::Height()));
  glUniformMatrix4fv(program[Program::kClip], 1, false, glm::value_ptr(toScreen));
  Font::Default().Bind(1);

  for (size_t i = from; i < to; i++) {
    const WidgetPainter::Batch& batch = painter._batches[i];
    bool isLast = i + 1 == painter._batches.size();
    size_t end = isLast ? painter._vertices.size() : painter._batches[i + 1].firstVertex;
    if (batch.texture) batch.texture->Bind();
    UseClip(batch.clip);
    // A rectangle has 4 vertices but 6 indices: a batch that begins at vertex 40 begins with
    // rectangle 10, thus at index 60.
    size_t rectangles = (end - batch.firstVertex) / 4, firstIndex = batch.firstVertex / 4 * 6;
    glDrawElements(GL_TRIANGLES, GLsizei(rectangles * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(firstIndex * sizeof(uint32_t)));
    SceneDrawing::figures.drawCalls++;
    SceneDrawing::figures.triangles += int(rectangles) * 2;
  }
}

// Draws the parts of one figure in their own slice of the depth range: each figure lies before all earlier ones,
// however deep they are. Returns where the next figure begins.
size_t InterfaceDrawing::DrawFigure(size_t first, size_t slice, size_t slices) {
  size_t end = first + 1;
  while (end < figures.size() && figures[end].IsPartOf(figures[first])) end++;

  Box bounds = kEmptyBox;
  for (size_t i = first; i < end; i++) Include(bounds, figures[i].node->figure->Bounds());
  // Still returns the end, so that the loop in Draw moves on.
  if (IsEmpty(bounds)) return end;
  Vector2 half = Interface::Size() / 2.0f;
  View view{.hasFog = false};
  // One unit is added before and behind, because a flat figure would otherwise leave no depth to
  // divide by.
  view.toScreen = glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, bounds.min.z - 1, bounds.max.z + 1);

  glEnable(GL_DEPTH_TEST);
  // Of two slices, the first figure gets the depths 0.5 to 1 and the second 0 to 0.5, which is
  // nearer.
  glDepthRangef(1 - float(slice + 1) / float(slices), 1 - float(slice) / float(slices));
  for (size_t i = first; i < end; i++) {
    UseClip(figures[i].node->clip);
    SceneDrawing::Draw(*figures[i].node->figure, view, figures[i].node->alpha);
  }
  glDepthRangef(0, 1);
  return end;
}
