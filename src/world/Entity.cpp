#include "world/Entity.h"

std::function<Entity*(std::string_view, Vector3)> Entity::Spawn;
std::function<Entity*(const NbtCompound&, Chunk&)> Entity::Restore;
std::function<void(Entity&, const Ray&, float)> Entity::Shoot;
