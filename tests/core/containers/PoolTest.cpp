/*
 * Exercises two pools that hand out reusable objects and a dictionary that keeps its order. A pool
 * starts with some spares, makes more when they run out, and keeps returned items only up to its
 * limit. The pool of scene objects also depends on the ScriptHost: once that is destroyed it holds
 * no spares, and an item that comes back later is destroyed.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <vector>

#include "core/ScriptHost.h"
#include "core/containers/IndexedDictionary.h"
#include "core/containers/ObjectPool.h"
#include "core/containers/SceneObjectPool.h"
#include "engine/scene/SceneObject.h"

using testing::ElementsAre;

namespace {

// Counts the pool's calls on each item. The count of destroyed items is static because it must be
// readable after an item is gone, so the test has to set it to 0 first.
struct Mesh : IPoolable {
  ~Mesh() override { ++destroyed; }
  void OnGetFromPool() override { ++gets; }
  void OnPutToPool() override { ++puts; }
  int gets = 0, puts = 0;
  static inline int destroyed = 0;
};

struct Avatar : Component, IPoolable {
  void OnGetFromPool() override { Object().SetActive(true); }
  void OnPutToPool() override { Object().SetActive(false); }
};
Avatar& MakeAvatar(SceneObject& parent) {
  return SceneObject::Create("Avatar", &parent).Add<Avatar>();
}

}  // namespace

TEST(ObjectPool, NeverRefusesAndKeepsAFew) {
  Mesh::destroyed = 0;
  ObjectPool<Mesh> pool(2, 3);
  EXPECT_EQ(pool.Count(), 2u);
  std::vector<Mesh*> meshes;
  for (int i = 0; i < 4; ++i) meshes.push_back(&pool.Get());
  // A spare made at the start was put once before its first Get; the third mesh is made on demand
  // and goes straight out without a put.
  EXPECT_EQ(meshes[0]->puts, 1);
  EXPECT_EQ(meshes[2]->puts, 0);
  EXPECT_EQ(meshes[2]->gets, 1);
  EXPECT_EQ(pool.ActiveItems(), meshes);

  pool.Put(*meshes[1]);
  EXPECT_THAT(pool.ActiveItems(), ElementsAre(meshes[0], meshes[2], meshes[3]));
  EXPECT_EQ(&pool.Get(), meshes[1]);
  pool.PutAll();
  // Four meshes come back and three may stay, so one is destroyed.
  EXPECT_EQ(pool.Count(), 3u);
  EXPECT_EQ(Mesh::destroyed, 1);
  EXPECT_TRUE(pool.ActiveItems().empty());
  EXPECT_THROW((ObjectPool<Mesh>(3, 2)), ArgumentError);
}

TEST(SceneObjectPool, KeepsNothingAfterTheEndOfItsScene) {
  SceneObject& scene = SceneObject::Create("Scene");
  SceneObject& host = SceneObject::Create("Host", &scene);
  host.Add<ScriptHost>();
  SceneObjectPool<Avatar> pool(MakeAvatar, scene, 1, 5);
  Avatar& avatar = pool.Get();
  // The only spare is already out as avatar, so this Get makes a second one, which then becomes
  // the spare.
  pool.Put(pool.Get());
  EXPECT_EQ(pool.Count(), 1u);

  host.Destroy();
  EXPECT_EQ(ScriptHost::Instance(), nullptr);
  EXPECT_EQ(pool.Count(), 0u);
  pool.Put(avatar);
  EXPECT_TRUE(avatar.Object().IsDestroyed());
  EXPECT_EQ(pool.Count(), 0u);
  scene.Destroy();
}

TEST(IndexedDictionary, KeepsTheOrderAndRefusesKeysThatItHas) {
  IndexedDictionary<char, int> dictionary;
  dictionary.AddFirst('a', 1);
  dictionary.AddFirst('b', 2);
  dictionary.Add('c', 3);
  EXPECT_THROW(dictionary.AddFirst('a', 4), ArgumentError);
  EXPECT_THAT(dictionary.All(), ElementsAre(std::pair('b', 2), std::pair('a', 1), std::pair('c', 3)));
  EXPECT_EQ(dictionary['a'], 1);
  EXPECT_THROW(dictionary['d'], IndexOutOfRangeError);
}
