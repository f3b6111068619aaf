/*
 * Starts a fade-out on a fresh person, interrupts it halfway in a different manner for each case,
 * then checks the state it settles in.
 */
#include "world/characters/person_fade.h"

#include <gtest/gtest.h>

#include "engine/drawing/sprite_renderer.h"
#include "testing/harness.h"

namespace game {
namespace {

// Whatever happens on the way, a picture ends as it was, or switched off.
TEST(PersonFade, EndsWholeOrGone) {
  // The whole fade takes 0.2 seconds, so 0.1 leaves about half of the alpha, near 0.25.
  constexpr float OWN_ALPHA = 0.5f, PART_OF_A_FADE = 0.1f;
  Harness game;
  struct Case {
    const char* about;
    void (*meanwhile)(SceneObject& person);
    bool is_shown;
  };
  for (const Case& now : {Case{"nothing", [](SceneObject&) {}, false},
                          {"called back", [](SceneObject& person) { person.Get<PersonFade>()->Show(true); }, true},
                          {"hidden and brought back",
                           [](SceneObject& person) {
                             // Switching the person off ends the fade at its goal, so on return
                             // the picture is already hidden.
                             person.SetActive(false);
                             person.SetActive(true);
                           },
                           false},
                          {"called back while hidden",
                           [](SceneObject& person) {
                             person.SetActive(false);
                             // Show finds the component not running and goes straight to the end,
                             // with no fade left for later.
                             person.Get<PersonFade>()->Show(true);
                             person.SetActive(true);
                           },
                           true}}) {
    SceneObject& person = SceneObject::Create("person");
    auto& picture = SceneObject::Create("hat", &person).Add<SpriteRenderer>();
    picture.color.a = OWN_ALPHA;
    person.Add<PersonFade>().Show(false);
    game.Step(PART_OF_A_FADE);
    // The dimmed alpha can be read here because it is given back only in the next Update.
    EXPECT_LT(picture.color.a, OWN_ALPHA);
    EXPECT_GT(picture.color.a, 0);
    now.meanwhile(person);
    game.Step(1);
    EXPECT_EQ(picture.IsEnabled(), now.is_shown) << now.about;
    if (now.is_shown) EXPECT_EQ(picture.color.a, OWN_ALPHA) << now.about;
  }
}

}  // namespace
}  // namespace game
