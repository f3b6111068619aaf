#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "testing/game/world_touch.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_replacement_monitor.h"
#include "world/festival/geo_society_hideable.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

using testing::ElementsAre;
using Slot = EnumFestiveDecorSlot;

class Festival : public testing::Test {
 protected:
  Festival() { game.ComeHome(); }

  static std::uint32_t ID(const char* strid) { return Configs::ID(strid); }
  void Win(const char* item) { game.inventory().SetTotalAmount(ID(item), 1); }
  void Again() {
    game.Restart();
    game.ComeHome();
  }
  static FestivalZoneRegistry& Zones() { return *G::self->festival_zones; }
  static GeoSocietyLocationManager& Fair() { return *Zones().Get(EnumFestivalZone::GeoSociety); }
  static GeoSocietyLocationManager& Square() { return *Zones().Get(EnumFestivalZone::FestSquareCenter); }

  // The pieces of the zone's theme that are shown.
  static std::vector<std::string> Shown(const GeoSocietyLocationManager& zone) {
    std::vector<std::string> shown;
    if (!zone.IsThemeVisualsReady()) return shown;
    for (const ConfGeoSocietyThemeChild& piece : zone.GetCurrentTheme()->decor)
      if (zone.GetThemeChildForItem(zone.GetCurrentTheme(), piece.required_item)->IsActiveSelf())
        shown.push_back(piece.child);
    return shown;
  }
  static std::string ShownIn(Slot slot) {
    auto* placeholder = G::self->location_context->current_location()->festive_decor->FindPlaceholder(slot);
    placeholder->DisableDecorCulling();
    placeholder->Refresh(false);
    const auto* decor = placeholder->runtime_displayed_go.Get();
    return decor ? decor->GetInChildren<SpriteRenderer>()->sprite->Name() : "";
  }

  PlayedGame game{{.level = 20, .knows_everything = true}};
};

TEST_F(Festival, AThemeShowsThePiecesThatWereWonAndStaysWithThem) {
  Win("@item/festival/stall");
  Zones().GrantThemes({ID("@festival/theme/fair")});
  EXPECT_FALSE(Fair().GetCurrentTheme()) << "what is shown changes when somebody chooses";
  Again();
  EXPECT_THAT(Shown(Fair()), ElementsAre("stall"));

  Win("@item/festival/carousel");
  GeoSocietyUtil::AnimateAppliedGeoSocietyDecor(ID("@item/festival/carousel")).Forget();
  game.Step(1);
  EXPECT_THAT(Shown(Fair()), ElementsAre("stall", "carousel"));

  Zones().CleanupThemes({ID("@festival/theme/fair")});
  Again();
  EXPECT_THAT(Shown(Fair()), ElementsAre("stall", "carousel")) << "a theme with a piece is never taken back";
}

TEST_F(Festival, APieceTakesThePlaceOfAnObjectThatOthersWouldTakeToo) {
  Win("@item/festival/stall");
  Zones().GrantThemes({ID("@festival/theme/fair")});
  Again();
  for (const ConfGeoSocietyThemeChild& piece : Fair().GetCurrentTheme()->decor)
    const_cast<ConfGeoSocietyThemeChild&>(piece).hides = {EnumGeoSocietyHideableObject::Chandelier};
  Location& house = *G::self->location_context->current_location();
  SceneObject& lamp = SceneObject::Create("lamp", &house.Owner());
  lamp.Add<GeoSocietyHideable>().slot = EnumGeoSocietyHideableObject::Chandelier;
  Fair().AttachToLocation(&house, true).Forget();
  game.Step(1);
  EXPECT_FALSE(lamp.IsActiveSelf());
}

TEST_F(Festival, AThemeWithoutPiecesGoesWhenItsEventEnds) {
  Zones().GrantThemes({ID("@festival/theme/fair")});
  Zones().CleanupThemes({ID("@festival/theme/fair")});
  Again();
  EXPECT_FALSE(Fair().GetCurrentTheme());
  EXPECT_THAT(Fair().GetAvailableThemes(), testing::IsEmpty());

  Zones().GrantThemes({ID("@festival/theme/fair")});
  Zones().CleanupThemes({ID("@festival/theme/fair")});
  Zones().GrantThemes({ID("@festival/theme/fair")});
  Win("@item/festival/stall");
  Again();
  EXPECT_THAT(Shown(Fair()), ElementsAre("stall")) << "an event that comes again brings it again";
}

TEST_F(Festival, ANewPieceAppearsBeforeTheCamera) {
  Win("@item/festival/picnic");
  Win("@item/festival/balloon");
  Zones().GrantThemes({ID("@festival/theme/fair")});
  Fair().AnimateDecorSpawn(ID("@item/festival/balloon")).Forget();
  game.Step(4);
  EXPECT_THAT(Shown(Fair()), ElementsAre("picnic", "balloon"));
  const Camera& eye = *G::self->location_context->world->camera_component;
  const Vec2 on_screen = eye.WorldToScreen(game.Get("balloon").transform.Position()).XY();
  EXPECT_LT((on_screen - Screen::Get().Size() * 0.5f).Length(), 300);
}

TEST_F(Festival, TheSquareHasOneThemeAtATimeAndCanBeCleared) {
  for (const char* piece : {"@item/festival/harvest_table", "@item/festival/lantern_bower"}) Win(piece);
  Zones().GrantThemes({ID("@festival/theme/square_harvest"), ID("@festival/theme/square_lanterns")});
  Again();
  EXPECT_THAT(Shown(Square()), ElementsAre("lantern_bower"));
  EXPECT_EQ(Square().GetOpenedThemesToChoose().size(), 1u);
  Square().SelectThemeSync(Square().GetOpenedThemesToChoose()[0]);
  EXPECT_THAT(Shown(Square()), ElementsAre("harvest_table"));

  Zones().FestivalSquareSetToDefault();
  EXPECT_TRUE(Zones().FestivalSquareHasBeenSetToDefault());
  EXPECT_FALSE(Square().IsThemeVisualsReady());
  EXPECT_EQ(Square().GetOpenedThemesToChoose().size(), 2u);
}

TEST_F(Festival, APreviewShowsAllPiecesAndPutsTheZoneBack) {
  Win("@item/festival/lantern_table");
  Zones().GrantThemes({ID("@festival/theme/square_lanterns")});
  Again();
  Zones().Preview(ID("@festival/preview/square_harvest"), *G::self->location_context->world).Forget();
  game.Step(1);
  EXPECT_TRUE(Zones().IsInPreview());
  EXPECT_THAT(Shown(Square()), ElementsAre("harvest_table", "harvest_figure", "harvest_bower"));
  Zones().PreviewRollback();
  EXPECT_FALSE(Zones().IsInPreview());
  EXPECT_THAT(Shown(Square()), ElementsAre("lantern_table"));
}

TEST_F(Festival, DecorFillsItsSlotAfterEveryStart) {
  Win("@item/festive/wreath_winter");
  EXPECT_EQ(ShownIn(Slot::BallroomWall01), "");
  FestiveDecorState::SetSelectedDecor(Slot::BallroomWall01, ID("@item/festive/wreath_winter"), true);
  EXPECT_EQ(ShownIn(Slot::BallroomWall01), "festive_wreath_winter");
  Again();
  EXPECT_EQ(ShownIn(Slot::BallroomWall01), "festive_wreath_winter");
}

TEST_F(Festival, APreviewOfDecorGoesWithoutAChoice) {
  auto& placeholder =
      *G::self->location_context->current_location()->festive_decor->FindPlaceholder(Slot::BallroomWall01);
  placeholder.SelectPreview("decor/festive/festive_wreath_harvest");
  placeholder.SelectPreview("decor/festive/festive_wreath_lanterns");
  game.Step(0.1f);
  EXPECT_EQ(ShownIn(Slot::BallroomWall01), "festive_wreath_lanterns") << "the last wish of a frame counts";
  placeholder.SelectPreview("");
  game.Step(0.1f);
  EXPECT_EQ(ShownIn(Slot::BallroomWall01), "");
}

TEST_F(Festival, ASecondPieceForASlotIsWorthALesson) {
  FestiveReplacementMonitor monitor(*G::self->conf, game.inventory(), {});
  monitor.RefreshOwnedDecorStats(false);
  Win("@item/festive/gate_winter");
  monitor.RefreshOwnedDecorStats(true);
  EXPECT_THAT(FestiveDecorState::GetMarkedForTutorial(), testing::IsEmpty());
  Win("@item/festive/gate_harvest");
  monitor.RefreshOwnedDecorStats(true);
  EXPECT_THAT(FestiveDecorState::GetMarkedForTutorial(), ElementsAre(Slot::GardenGate));
  EXPECT_EQ(monitor.ResolveOwnedDecor(Slot::GardenGate)->decor.size(), 2u);
}

// The first window has room for one piece only.
TEST_F(Festival, TheChoiceTurnsToAnotherSlotWithAllItsPieces) {
  Win("@item/festive/gate_winter");
  for (const char* piece : {"@item/festive/wreath_harvest", "@item/festive/wreath_lanterns"}) Win(piece);
  const auto choose_for = [](Slot slot) {
    auto* placeholder = G::self->location_context->current_location()->festive_decor->FindPlaceholder(slot);
    G::self->idle_mode->reornament->OpenUIShop(placeholder->Owner());
  };
  FestiveDecorState::SetSelectedDecor(Slot::GardenGate, ID("@item/festive/gate_winter"), false);
  FestiveDecorState::SetSelectedDecor(Slot::BallroomWall01, ID("@item/festive/wreath_harvest"), false);
  choose_for(Slot::GardenGate);
  ASSERT_TRUE(game.WaitFor("UIFestiveDecorSingleSelection")) << game.OpenWindows();
  choose_for(Slot::BallroomWall01);
  ASSERT_TRUE(game.WaitFor("UIFestiveDecorDoubleSelection")) << game.OpenWindows();
  game.Press("plate_02");
  game.Press("select_btn");
  game.ComeHome();
  EXPECT_EQ(ShownIn(Slot::BallroomWall01), "festive_wreath_lanterns");
  EXPECT_EQ(ShownIn(Slot::GardenGate), "festive_gate_winter");
}

}  // namespace
}  // namespace game
