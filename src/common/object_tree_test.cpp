/*
 * Checks the object tree helpers on small trees built below one root: which object a search finds,
 * what errors say, how the path of a copy is cut, and what a change to a whole subtree leaves out.
 * The fixture is made anew for every test, so no tree carries over. Errors are compared as text,
 * which makes the wording of the messages part of what is checked.
 */
#include "common/object_tree.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/canvas/button.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/scene/scene.h"

namespace game {
namespace {

struct ObjectTree : testing::Test {
  Scenes scenes;
  // Members are made in the order they stand, so the scenes exist before the root is created.
  SceneObject& root = SceneObject::Create("root");
  SceneObject& Add(SceneObject& parent, const char* name) { return SceneObject::Create(name, &parent); }
};

std::string WhatThrows(const std::function<void()>& action) {
  try {
    action();
  } catch (const Error& error) {
    return error.what();
  }
  return "nothing";
}

TEST_F(ObjectTree, FindsTheFirstOfItsNameAlone) {
  SceneObject& hidden = Add(root, "a");
  SceneObject& shown = Add(root, "a");
  SceneObject& deep = Add(shown, "a");
  hidden.SetActive(false);
  EXPECT_EQ(FindRecursive(root, "a"), &hidden);
  // The hidden "a" is passed over, yet its shown sibling of the same name isn't found in its
  // place: the search only goes on below that one and ends at deep.
  EXPECT_EQ(FindRecursive(root, "a", true), &deep);
  EXPECT_EQ(FindRecursive(root, "b"), nullptr);
}

TEST_F(ObjectTree, SaysWhatIsMissingAndWhere) {
  SceneObject& panel = Add(root, "panel");
  EXPECT_EQ(WhatThrows([&] { GetChild(panel, "x/y"); }), "Child not found x/y in root/panel");
  EXPECT_EQ(WhatThrows([&] { AsComponent<Button>(panel); }), "Object root/panel must have component Button\n");
  EXPECT_EQ(FindChild<Button>(root, "none"), nullptr);
  EXPECT_NE(WhatThrows([&] { FindChild<Button>(root, "panel"); }), "nothing");
}

TEST_F(ObjectTree, PathsEndBelowACopy) {
  SceneObject& copy = CloneTpl(Add(root, "item"));
  EXPECT_EQ(copy.Parent(), &root);
  EXPECT_EQ(GetFullPath(copy), "root/item(Clone)");
  EXPECT_EQ(GetPathUntilClone(copy), "");
  EXPECT_EQ(GetPathUntilClone(Add(Add(copy, "a"), "b")), "a/b");
}

TEST_F(ObjectTree, ChangesWholeSubtreesButForWhatIsExcepted) {
  SceneObject& child = Add(root, "child");
  SceneObject& kept = Add(child, "kept");
  SceneObject& below = Add(kept, "below");
  kept.SetLayer(7);
  SetLayerRecursive(root, 3, 7);
  EXPECT_EQ(child.Layer(), 3);
  EXPECT_EQ(kept.Layer(), 7);
  EXPECT_EQ(below.Layer(), 0);

  auto& sprite = below.Add<SpriteRenderer>();
  auto& mask = below.Add<SpriteMask>();
  sprite.order = 30'000;
  mask.front_order = 4, mask.back_order = 1;
  below.SetActive(false);
  // The last argument brings the masks in: 30000 - 5 = 29995, 4 - 5 = -1 and 1 - 5 = -4, although
  // the object was hidden just before.
  AddRendererSortingOrderRecursive(root, -5, nullptr, true);
  EXPECT_EQ(sprite.order, 29'995);
  EXPECT_EQ(mask.front_order, -1);
  EXPECT_EQ(mask.back_order, -4);
  EXPECT_FALSE(SkipRenderer(&sprite));
  below.Add<SkipRenderComponent>();
  EXPECT_TRUE(SkipRenderer(&sprite));
}

}  // namespace
}  // namespace game
