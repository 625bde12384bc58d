// Sees in each frame whether anybody was put into a block, went into one, or did not get out of one that came to him,
// as a door does.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "core/maths/AABB.h"
#include "engine/scene/Component.h"

class Chunk;
class SceneEntity;

class BodyWatch : public Component {
 public:
  static BodyWatch& Get();  // from the first call on there is one, in all worlds
  // Whom it saw first, and where; or "nobody".
  const std::string& Fault() const { return _fault; }

  void OnLateFrame() override;

 private:
  struct Body {
    AABB box;
    bool isInABlock = false;
    std::optional<int64_t> putThere;  // the tick, unless it may be buried
  };
  Body Look(const SceneEntity& entity) const;
  bool MayBeBuried(const SceneEntity& entity) const;

  // Of the last frame.
  std::map<const SceneEntity*, Body> _bodies;
  std::set<const Chunk*> _chunks;
  std::set<const SceneEntity*> _others;  // whom it did not watch
  std::string _fault = "nobody";
};
