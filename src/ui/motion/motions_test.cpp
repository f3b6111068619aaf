/*
 * Runs the motions against a stepped clock and looks at them in the middle and after the end,
 * since most of their rules are about what happens between the two. Step times are chosen to fall
 * clearly on one side of a phase's limit. The tests also destroy, hide or interrupt objects on the
 * way, to see that waiting code still ends and is told. Effects have a clock of their own, moved
 * by VFX::TickAll.
 */
#include <gtest/gtest.h>

#include "engine/canvas/image.h"
#include "engine/drawing/particle_system.h"
#include "engine/motion/tween.h"
#include "testing/harness.h"
#include "ui/motion/fades.h"
#include "ui/motion/indicator_animation.h"
#include "ui/motion/tween.h"
#include "ui/motion/ui_routines.h"
#include "ui/motion/vfx.h"

namespace game {
namespace {

// Tween

TEST(Tween, PickupKeepsTheSizeUnlessOneIsGiven) {
  Harness game;
  SceneObject& icon = SceneObject::Create("icon");
  auto& image = icon.Add<Image>();
  Ref<SceneObject> arrived;
  // The looks name only the fade, so the scale stays at -1 and the size is left alone.
  Tween::Pickup(icon, {4, 0}, 0.5f, [&](Ref<SceneObject> object) { arrived = object; }, {.fade_duration_out = 0.2f});
  game.Step(0.25f);
  // Half way the curve with x of 0, 3, 6 and 4 is at about 3.9, where a straight flight would be
  // at 2.
  EXPECT_GT(icon.transform.Position().x, 2.5f);  // it bulges to the right
  // The fade takes the last 0.2 s of 0.5 s, so it has not begun at 0.25 s.
  EXPECT_EQ(image.color.a, 1);
  game.Step(0.3f);
  EXPECT_EQ(arrived, &icon);
  EXPECT_EQ(icon.transform.Position(), Vec3(4, 0));
  EXPECT_EQ(icon.transform.LocalScale(), Vec3::One());
  EXPECT_NEAR(image.color.a, 0, 1e-3f);
}

TEST(Tween, ChipsJumpToTheEndOfAPhaseThatIsInterrupted) {
  // The hop takes the first 0.25 s and ends one unit above the start; 0.35 s is in the flight,
  // which ends at the target.
  for (const auto& [when, where] : std::initializer_list<std::pair<float, Vec3>>{{0.1f, {0, 1}}, {0.35f, {5, 5}}}) {
    Harness game;
    SceneObject& chip = SceneObject::Create("chip");
    auto& host = SceneObject::Create("host").Add<UnsubscribeGuard>();
    bool stops = false, arrived = false;
    host.StartRoutine(Tween::PickupChip(
        &chip, {5, 5}, [&] { return stops; }, 0.5f, 2, 2, [&](auto) { arrived = true; }));
    game.Step(when);
    stops = true;
    game.Step();
    EXPECT_EQ(chip.transform.Position(), where);
    // More time shows that no tween is left running that could still move the chip.
    game.Step(0.5f);
    EXPECT_EQ(chip.transform.Position(), where);
    EXPECT_FALSE(arrived);
  }
}

TEST(Tween, TellsOfWhatWasDestroyedOnTheWay) {
  Harness game;
  int gone = 0;
  // Counts the calls that bring a reference to nothing.
  const auto then = [&](Ref<SceneObject> object) { gone += !object; };
  // Without an item the callback comes at once, before any step.
  Tween::CollectItem(nullptr, {}, 0.5f, {}, then);
  EXPECT_EQ(gone, 1);
  SceneObject& item = SceneObject::Create("item");
  SceneObject& chip = SceneObject::Create("chip");
  Tween::CollectItem(&item, {1, 1}, 0.5f, {}, then);
  Tween::KillChip(chip, {1, 1}, 0.5f, 1, then);
  // Both are still in their first leg, which lasts 0.15 s for the item and 0.2 s for the chip, so
  // the news has to come without the second leg ever starting.
  game.Step(0.05f);
  item.Destroy();
  chip.Destroy();
  game.Step(0.1f);
  EXPECT_EQ(gone, 3);
}

// VFX

TEST(Vfx, GoesBackToThePoolWhenItsTimeIsUp) {
  Harness game;
  VFX& first = VFX::Create("vfx/spark");
  first.ttl(2);
  first.tag_id = 5;
  first.pos({3, 3});
  VFX& tagged = VFX::Create("vfx/spark");
  tagged.manual = true;
  tagged.tag_id = 6;
  VFX::TickAll(0.5f);
  EXPECT_FLOAT_EQ(first.GetProgress(), 0.25f);
  EXPECT_EQ(VFX::FindAnyByTag(6), &tagged);
  // With 2.1 s in all, the first effect is past its 2 s, while the tagged one, which was given no
  // time, stays.
  VFX::TickAll(1.6f);
  EXPECT_EQ(VFX::vfxs, std::vector<VFX*>{&tagged});
  EXPECT_TRUE(first.dead);

  VFX& again = VFX::Create("vfx/spark");
  // The pool hands out the same object again, so the tag, time and place of its former use must
  // have been wiped.
  EXPECT_EQ(&again, &first);
  EXPECT_EQ(again.tag_id, 0);
  EXPECT_EQ(again.ttl(), -1);
  EXPECT_EQ(again.pos(), Vec3());
  VFX::RemoveByTag(6);
  VFX::TickAll(0.01f);
  EXPECT_EQ(VFX::FindAnyByTag(6), nullptr);
  // An object destroyed behind the pool's back must not upset the next tick or stay in the list.
  VFX::Create("vfx/spark").Owner().Destroy();
  VFX::TickAll(0.01f);
  VFX::RemoveAll();
  EXPECT_TRUE(VFX::vfxs.empty());
}

TEST(Vfx, LastsAsLongAsItsParticles) {
  Harness game;
  VFX& made = VFX::Create("vfx/dust");
  // The particles are added to an object that then goes back to the pool, so that the next Create
  // gets an effect that has them from the start.
  auto& particles = made.Owner().Add<ParticleSystem>();
  particles.duration = 2;
  Assets::Release(&made.Owner());
  VFX::Remove(&made);
  VFX& vfx = VFX::Create("vfx/dust");
  ASSERT_EQ(vfx.psystem, &particles);
  particles.Play();
  vfx.emit_ttl = 1;
  const auto run = [&](float seconds) {
    // The scene and the effects move by the same frame, which keeps particles and effect in step.
    for (float t = 0; t < seconds; t += Harness::FRAME) game.Step(), VFX::TickAll(Harness::FRAME);
  };
  run(0.9f);
  EXPECT_TRUE(particles.IsEmitting());
  // At 1.1 s emit_ttl is over: no more particles are emitted, but the effect stays for those still
  // in the air.
  run(0.2f);
  EXPECT_FALSE(particles.IsEmitting());
  EXPECT_EQ(VFX::vfxs.size(), 1u);
  run(1);
  EXPECT_TRUE(VFX::vfxs.empty());
}

// Fades

TEST(Fades, FadeOutIsFullWhileItsDelayLasts) {
  Harness game;
  auto& object = SceneObject::Create("light");
  auto& image = object.Add<Image>();
  image.color.a = 0.5f;
  auto& fade = object.Add<UIFadeOut>();
  fade.delay = 1;
  fade.fade_out_time = 1;
  // The delay shows the image at 1 although its own alpha is 0.5.
  game.Step(0.9f);
  EXPECT_EQ(image.color.a, 1);
  game.Step(0.6f);
  // At 1.5 s half of the fade is done, which leaves half of 0.5.
  EXPECT_NEAR(image.color.a, 0.25f, 0.02f);
  game.Step(0.7f);
  EXPECT_EQ(image.color.a, 0);
  EXPECT_FALSE(fade.IsEnabled());
}

TEST(Fades, FadeInRemovesItselfAndTheLastOneItsObject) {
  Harness game;
  const Ref<SceneObject> object = &SceneObject::Create("light");
  auto& image = object->Add<Image>();
  image.color.a = 0.6f;
  object->Add<UIFadeIn>().fade_in_time = 0.2f;
  EXPECT_EQ(image.color.a, 0) << "it starts in the next frame only";
  game.Step();
  EXPECT_LT(image.color.a, 0.1f);
  game.Step(0.4f);
  EXPECT_FLOAT_EQ(image.color.a, 0.6f);
  EXPECT_FALSE(object->Get<UIFadeIn>());
  bool told = false;
  auto& last = object->Add<UIFadeOutAndDestroy>();
  last.fade_out_time = 0.2f;
  last.on_destroy = [&] { told = true; };
  game.Step(0.4f);
  EXPECT_TRUE(told && object.IsGone());
}

TEST(IndicatorAnimation, FillsOnePictureAfterTheOther) {
  Harness game;
  auto& indicator = SceneObject::Create("indicator").Add<IndicatorAnimation>();
  for (int i = 0; i < 3; ++i) indicator.images.push_back(&SceneObject::Create("image").Add<Image>());
  indicator.is_play = true;
  // (0.27 - 0.05) / 0.6 of three pictures is 1.1: the first is full and the second has just begun.
  game.Step(0.27f);
  EXPECT_EQ(indicator.images[0]->fill_amount, 1);
  EXPECT_LT(indicator.images[1]->fill_amount, 0.2f);
  // At 0.57 s it is 2.6 pictures; the 0.15 s after that go past the end at 0.65 s.
  game.Step(0.3f);
  EXPECT_TRUE(indicator.is_play);
  game.Step(0.15f);
  EXPECT_TRUE(indicator.IsComplete());
  EXPECT_FALSE(indicator.is_play);
}

// Routines

TEST(Routines, WaitForAnAnimationToBeginAndToEnd) {
  Harness game;
  auto& animator = SceneObject::Create("door").Add<Animator>();
  animator.SetSource(Data::Parse(R"({"states": {"shut": {}, "open": {"length": 0.2, "then": "shut"}}})"));
  auto& host = SceneObject::Create("host").Add<UnsubscribeGuard>();
  std::string order;
  const Routine moved = host.StartRoutine(UIRoutines::WaitAnimatorMoveTo("open", &animator, [&] { order += "m"; }));
  const Routine played = host.StartRoutine(UIRoutines::WaitAnimation(&animator, "open", [&] { order += "p"; }));
  game.Step(0.1f);
  // Both callbacks have come, in whichever order, but only the wait for the move is over; the
  // other lasts until the state ends.
  EXPECT_EQ(order.size(), 2u);
  EXPECT_FALSE(moved.IsRunning());
  EXPECT_TRUE(played.IsRunning());
  game.Step(0.2f);
  EXPECT_FALSE(played.IsRunning());

  const Routine hidden = host.StartRoutine(UIRoutines::WaitAnimation(&animator, "open"));
  // A hidden animator won't reach the end of its state, so the wait has to give up.
  animator.Owner().SetActive(false);
  game.Step(0.1f);
  EXPECT_FALSE(hidden.IsRunning());
}

TEST(Routines, RunSideBySide) {
  Harness game;
  auto& host = SceneObject::Create("host").Add<UnsubscribeGuard>();
  UICoroutineParalAll all(host);
  EXPECT_TRUE(all.Run().IsDone());
  all.Add([]() -> Task<void> { co_await Seconds{0.1f}; });
  all.Add([]() -> Task<void> { co_await Seconds{0.3f}; });
  const auto run = all.Run();
  game.Step(0.2f);
  EXPECT_FALSE(run.IsDone());
  // At 0.35 s both are done; one after the other they would need 0.4 s.
  game.Step(0.15f);
  EXPECT_TRUE(run.IsDone());
}

TEST(Routines, GuardsTellWhenTheirObjectGoes) {
  Harness game;
  SceneObject& object = SceneObject::Create("widget");
  std::string order;
  object.Add<UnsubscribeGuard>().Init([&] { order += "x"; }, [&](bool on) { order += on ? "1" : "0"; });
  object.SetActive(false);
  object.SetActive(true);
  object.Destroy();
  game.Step();
  // Destroying an active object first switches it off, hence the second 0 before the x.
  EXPECT_EQ(order, "010x");
}

}  // namespace
}  // namespace game
