#include "engine/drawing/Graphics.h"

#include "engine/drawing/DebugLines.h"
#include "engine/drawing/Program.h"
#include "engine/drawing/RenderTarget.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/drawing/SystemWindow.h"
#include "engine/drawing/Texture.h"
#include "engine/interface/Interface.h"
#include "engine/interface/InterfaceDrawing.h"
#include "engine/platform/Device.h"
#include "engine/platform/Folders.h"

namespace {

Graphics::Fog fog;

float Shape() {
  return float(Graphics::Width()) / float(Graphics::Height());
}

void DrawAll() {
  SceneDrawing::Begin(Graphics::Width(), Graphics::Height());
  SceneDrawing::Clear(fog.color);
  for (const Camera* camera : SceneDrawing::Cameras()) {
    if (camera->Background()) {
      SceneDrawing::Clear(*camera->Background());
    } else {
      SceneDrawing::ClearDepth();
    }
    SceneDrawing::Draw(*camera, Shape());
    if (camera->Sees() == Renderer::Layer::World) DebugLines::Draw(camera->Look(Shape()));
  }
  InterfaceDrawing::Draw();
}

}  // namespace

void Graphics::Start(Output output) {
  if (output == Output::Nothing) return;
  SystemWindow::Open(output);
  Program::Prepare();
}

void Graphics::Stop() {
  SystemWindow::Close();
}
bool Graphics::IsDrawing() {
  return SystemWindow::IsOpen();
}
int Graphics::Width() {
  return Device::Get().screenWidth;
}
int Graphics::Height() {
  return Device::Get().screenHeight;
}

void Graphics::DrawFrame() {
  if (!IsDrawing() || !SystemWindow::IsInView()) return SkipFrame();
  SceneDrawing::BeginFrame();
  SystemWindow::RenewLostContext();
  DrawAll();
  SystemWindow::Show();
  SceneDrawing::TellWhoIsInView();
  DebugLines::ForgetOld();
}

void Graphics::SkipFrame() {
  SceneDrawing::BeginFrame();
  for (const Camera* camera : SceneDrawing::Cameras()) SceneDrawing::Look(*camera, Shape());
  SceneDrawing::TellWhoIsInView();
  DebugLines::ForgetOld();
}

std::shared_ptr<Texture> Graphics::Picture() {
  if (!IsDrawing()) return nullptr;
  Interface::Layout();
  SystemWindow::RenewLostContext();
  RenderTarget target(Width(), Height());
  DrawAll();
  return target.Read();
}

void Graphics::SavePicture(const std::filesystem::path& path) {
  if (auto picture = Picture()) Folders::ReplaceFile(path, picture->ToPng());
}

const Graphics::Fog& Graphics::CurrentFog() {
  return fog;
}
void Graphics::SetFog(const Fog& changed) {
  fog = changed;
}
const Graphics::Figures& Graphics::LastFrame() {
  return SceneDrawing::figures;
}
