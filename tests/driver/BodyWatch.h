// Sees in each frame whether anybody was put into a block, went into one, or did not get out of one that turned into
// him, as a door does. One who is built in may stay there.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/maths/AABB.h"
#include "engine/Event.h"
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
    std::optional<int64_t> putThere;  // the tick, unless it may be there
  };
  Body Look(const SceneEntity& entity) const;
  bool IsBuiltIn(const AABB& body) const;
  bool MayBeBuried(const SceneEntity& entity) const;

  // Of the last frame.
  std::map<const SceneEntity*, Body> _bodies;
  std::set<const Chunk*> _chunks;
  std::set<const SceneEntity*> _others;  // whom it did not watch
  std::vector<AABB> _turned;             // cells, since then
  Subscription _turning;
  std::string _fault = "nobody";
};
