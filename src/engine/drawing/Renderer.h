// What all components that draw something in the scene share: materials, place and visibility.
//
// A renderer is drawn while it is active and inside the view of a camera that sees its layer. Below the interface's
// root it belongs to the interface instead, see Interface.h.
#pragma once

#include <memory>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/drawing/Material.h"

class Renderer : public Component {
 public:
  enum class Layer : uint8_t { World, Sky };

  // Told when it enters (true) and leaves (false) the view of the cameras.
  Event<bool> InViewChanged;
  bool IsInView() const { return _inView; }

  Layer DrawnLayer() const { return _layer; }
  void SetLayer(Layer layer) { _layer = layer; }

  // Material i draws the triangles of list i; lists without one are not drawn.
  const std::vector<std::shared_ptr<Material>>& Materials() const { return _materials; }
  void SetMaterials(std::vector<std::shared_ptr<Material>> materials) { _materials = std::move(materials); }
  void SetMaterial(std::shared_ptr<Material> material) { SetMaterials({std::move(material)}); }
  // A copy that only this renderer uses, made on the first call.
  Material& OwnMaterial(int i = 0);

  // The box around it in the scene. Empty (min above max) when there is nothing to draw.
  virtual Box Bounds() const = 0;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class SceneDrawing;
  // Draws list i; shader, material and place are set.
  virtual void DrawList(int list) const = 0;
  virtual bool HasList(int list) const = 0;
  virtual const Matrix4& Place() const;

 private:
  std::vector<std::shared_ptr<Material>> _materials;
  std::vector<bool> _owned;
  Layer _layer = Layer::World;
  bool _inView = false;
  int _index = -1;  // in the list of active renderers
};
