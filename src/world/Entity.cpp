#include "world/Entity.h"

std::function<Entity*(const NbtCompound&, Chunk&)> Entity::Restore;
std::function<void(Entity&, const Ray&, float)> Entity::Shoot;
std::function<void(Entity&, const Ray&, const Item&)> Entity::Throw = [](auto&&...) {};
std::function<Entity*(const ItemStack&, Vector3, bool)> Entity::Drop = [](auto&&...) { return nullptr; };
std::function<void(Vector3i, int)> Entity::LightTnt = [](auto&&...) {};
