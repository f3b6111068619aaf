#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/input/input.h"
#include "testing/game/world_touch.h"
#include "world/decor/decor_placeholder.h"
#include "world/decor/decor_state.h"
#include "world/decor/windows/ui_decor_selection.h"
#include "world/ui_replacement_indicator.h"

namespace game {
namespace {

class Decor : public testing::Test {
 protected:
  Decor() { game.ComeHome(); }

  SpriteRenderer& PictureOf(const std::string& path) { return *game.Get(path).GetInChildren<SpriteRenderer>(); }
  std::string Shown(const std::string& name) { return PictureOf(HallPath(name)).sprite->Name(); }
  void Open(const std::string& name) {
    HoldOn(game, HallPath(name));
    game.Await<UIDecorSelection>();
  }
  void Choose(const std::string& name, const char* plate) {
    Open(name);
    game.Press(plate);
    game.Press("select_btn");
    game.ComeHome();
  }

  PlayedGame game{"decor"};
};

TEST_F(Decor, OnlyAFingerThatStaysOpensTheChoice) {
  const Vec2 sofa = LookAt(game, HallPath("sofa"));
  for (const float seconds : {0.05f, 0.5f}) {
    game.Hold(sofa, seconds);
    game.Step(2);
    EXPECT_TRUE(game.IsAtHome()) << seconds << ": " << game.OpenWindows();
  }
  Input::Get().PressButton();
  game.Step(0.5f);
  ASSERT_TRUE(UI::Find<UIReplacementIndicator>());
  const Vec2 ring = game.ScreenPoint(UI::Find<UIReplacementIndicator>()->GetChild("click_indicator_anchor"));
  EXPECT_NEAR(ring.x, sofa.x, 50);
  EXPECT_NEAR(ring.y, sofa.y, 130);
  Input::Get().MovePointer(sofa + Vec2{60, 0});
  game.Step(2);
  Input::Get().ReleaseButton();
  game.Step(1);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  Open("sofa");
}

TEST_F(Decor, TheRingStaysWithWhatTheFingerIsOn) {
  const Vec2 sofa = LookAt(game, HallPath("sofa"));
  Input::Get().MovePointer(sofa);
  Input::Get().PressButton();
  game.Step(0.5f);
  const SceneObject& ring = game.Get("click_indicator_anchor");
  const auto on_screen = [&] { return UI::camera->WorldToScreen(ring.transform.Position()).XY(); };
  const Vec2 beside = on_screen() - sofa;
  EXPECT_THAT(beside.x, testing::AllOf(testing::Lt(0), testing::Gt(-80)));
  EXPECT_THAT(beside.y, testing::AllOf(testing::Gt(30), testing::Lt(120)));

  Transform& place = game.Get(HallPath("sofa")).transform;
  place.SetPosition(place.Position() + Vec3{1, 0, 0});
  game.Step(0.05f);
  const Vec2 moved = WorldTouchPoint(game, HallPath("sofa"));
  EXPECT_GT((moved - sofa).Length(), 50);
  EXPECT_LT((on_screen() - moved - beside).Length(), 2);
  Input::Get().ReleaseButton();
}

TEST_F(Decor, WhatIsTriedShowsAtOnceAndIsTakenBack) {
  Open("sofa");
  game.Press("plate_02");
  EXPECT_EQ(Shown("sofa"), "hall_sofa_2");
  EXPECT_EQ(PictureOf(HallPath("sofa")).MaterialPath(), "highlighted");
  EXPECT_FALSE(PictureOf("characters_rire").IsEnabled());

  game.Tap(LookAt(game, HallPath("counter")));
  game.Step(1.5f);
  EXPECT_EQ(Shown("sofa"), "hall_sofa_1");
  game.Press("plate_03");
  EXPECT_EQ(Shown("counter"), "hall_counter_3");

  game.Press("backwards_btn");
  game.ComeHome();
  EXPECT_EQ(Shown("counter"), "hall_counter_1");
  EXPECT_EQ(PictureOf(HallPath("counter")).MaterialPath(), "");
  EXPECT_TRUE(PictureOf("characters_rire").IsEnabled());
  EXPECT_EQ(game.Has(EnumStock::MONEY), 1000);
}

TEST_F(Decor, AStyleIsPaidForOnceAndStays) {
  for (const char* plate : {"plate_03", "plate_02", "plate_03"}) Choose("counter", plate);
  game.Restart();
  game.ComeHome();
  LookAt(game, HallPath("counter"));
  EXPECT_EQ(Shown("counter"), "hall_counter_3");
  EXPECT_EQ(game.Has(EnumStock::MONEY), 700);
}

TEST_F(Decor, AStyleThatIsNotPaidForSurvivesNoKill) {
  Choose("counter", "plate_02");
  game.inventory().SetTotalAmount(EnumStock::MONEY, 299);
  Open("counter");
  game.Press("plate_03");
  game.ExpectError("Not enough money!");
  game.Press("select_btn");
  game.Await<UIDecorSelection>();
  G::self->SaveStateLocal();
  game.Kill();
  game.ComeHome();
  LookAt(game, HallPath("counter"));
  EXPECT_EQ(Shown("counter"), "hall_counter_2");
}

TEST_F(Decor, AChoiceThatTheGameNoLongerHasIsTheFirst) {
  DecorState::SetSelectedItemId("locations_mansion/visual/hall/sofa", 7);
  DecorState::SetSelectedItemId("locations_mansion/visual/attic/trunk", 1);
  game.Restart();
  game.ComeHome();
  Open("sofa");
  EXPECT_EQ(Shown("sofa"), "hall_sofa_1");
  EXPECT_EQ(UI::Find<UIDecorSelection>()->selected_item_index, 0);
}

TEST_F(Decor, EveryShopFindsItsPlaceholderWithAsManyOptions) {
  G::self->conf->Foreach<ConfShopDecor>([](const ConfShopDecor& shop) {
    SCOPED_TRACE(shop.strid);
    DecorPreview preview(shop, *G::self->conf, *G::self->cutscene_decor_states);
    ASSERT_EQ(preview.placeholders.size(), shop.affected_placeholders.size());
    EXPECT_EQ(preview.placeholders[0]->Strid(), shop.affected_placeholders[0]);
    EXPECT_EQ(preview.placeholders[0]->prefab_options.size(), shop.items.size());
  });
}

}  // namespace
}  // namespace game
