// What all components that draw something in the scene share: materials, layer and visibility.
//
// A renderer is drawn while it is active and inside the view of a camera that sees its layer. Below the interface's
// root it belongs to the interface instead, see Interface.h.
//
// Subclasses that override one of the hooks below call it from theirs.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/Event.h"
#include "engine/drawing/Bounds.h"
#include "engine/drawing/Material.h"
#include "engine/scene/Component.h"

struct View;

class Renderer : public Component {
 public:
  // From near to far: the player's own hand is seen before everything, the sky behind it. Cameras of the far ones draw
  // first.
  enum class Layer : uint8_t { Hand, World, Sky };

  // Told after drawing when it came into the view of the cameras (true) or left it (false).
  Event<bool> InViewChanged;
  bool IsInView() const { return _isInView; }

  void SetLayer(Layer layer) { _layer = layer; }

  // Material i draws the triangles of list i; a list without one is not drawn.
  const std::vector<std::shared_ptr<Material>>& Materials() const { return _materials; }
  void SetMaterials(std::vector<std::shared_ptr<Material>> materials);
  void SetMaterial(std::shared_ptr<Material> material);
  // A copy of material i that only this renderer uses, made on the first call.
  Material& OwnMaterial(size_t i = 0);

  // The box around it in the scene; IsEmpty when there is nothing to draw.
  virtual Box Bounds() const = 0;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // How many triangles list i has now.
  virtual int TriangleCount(int list) const = 0;
  // Draws list i. The program is in use; the place is set through the view.
  virtual void Draw(int list, const View& view) const = 0;

 private:
  friend class SceneDrawing;
  friend class InterfaceTree;

  std::vector<std::shared_ptr<Material>> _materials;
  uint32_t _ownMaterials = 0;  // a bit for each
  Layer _layer = Layer::World;
  bool _isInView = false;
  uint32_t _seenInFrame = 0, _inLayout = 0;  // the last frame and interface that showed it
  size_t _index = 0;                         // in the list of active renderers
};
