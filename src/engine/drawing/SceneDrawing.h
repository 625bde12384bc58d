// Draws what a camera sees: everything active inside its view, the solid things front to back, then the see-through
// ones back to front. Part of Graphics.
//
//   SceneDrawing::Begin(width, height);
//   SceneDrawing::Clear(background);
//   SceneDrawing::Draw(camera, shape);
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Renderer.h"

class SceneDrawing {
 public:
  // ---- Who takes part ----
  static void Add(Renderer& renderer);
  static void Remove(Renderer& renderer);
  static void Add(Camera& camera);
  static void Remove(Camera& camera);
  static const std::vector<Camera*>& Cameras();  // in the order in which they draw

  // ---- Drawing ----
  // Sets what all drawing relies on.
  static void Begin(int width, int height);
  static void Clear(Color color);
  static void ClearDepth();
  static void Draw(const Camera& camera, float widthByHeight);
  // One renderer by itself, whether it is inside the view or not.
  static void Draw(const Renderer& renderer, const View& view, float alpha = 1);

  // ---- Who is in view ----
  // Between these two, whoever a camera sees or draws counts as in view; the second tells who has come and who has
  // left.
  static void BeginFrame();
  static void Look(const Camera& camera, float widthByHeight);
  static void TellWhoIsInView();

  // ---- For renderers ----
  // Tells the program in use where the mesh stands, or each of its bones; none is a bone that is not shown.
  static void SetPlaces(std::span<const Matrix4* const> places, const View& view);
  static void SetPlace(const Matrix4& place, const View& view) { SetPlaces(std::array{&place}, view); }

  static Graphics::Figures figures;  // of the frame so far

 private:
  struct Piece;  // one list of triangles with its material
  static std::vector<Piece> pieces;
  static bool IsInInterface(const Renderer& renderer);
  static void Look(const View& view, Renderer::Layer layer);
  static void Collect(const Renderer& renderer, const View& view);
  static void DrawPieces(const View& view, float alpha = 1);
};
