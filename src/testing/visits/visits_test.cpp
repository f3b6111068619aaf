/*
 * Plays the named states as tests. Visit goes through the whole list and looks for faults in the
 * texts, while the other three suites take a few states and drive them further. Each of those
 * starts a PlayedGame from a state, runs its lead and then checks one thing: that a window goes in
 * time, that an effect lies above its window, or that the game survives a broken window.
 */
#include "testing/visits/visits.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/drawing/renderer.h"
#include "match3/flow/level_sequence.h"
#include "minievents/mesa_manager.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "records/events/kinds_enums.h"
#include "testing/game/played_game.h"
#include "testing/game/still_there.h"
#include "testing/visits/reach.h"
#include "testing/visits/text_faults.h"
#include "ui/motion/vfx.h"
#include "ui/ui.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

// The parameter is a position in AllVisits, not a state, so a failing test is named by the visit
// through the generator below.
class Visit : public testing::TestWithParam<std::size_t> {};

// The visits are spread over the languages; tools/visit names the faults in each.
TEST_P(Visit, LeadsWhereItSaysWithoutAnErrorAndShowsTextsThatFit) {
  GameState state = AllVisits()[GetParam()];
  using enum EnumLanguage;
  constexpr EnumLanguage LANGUAGES[] = {en, ru, de, fr, es, pt, ja, ko};
  // Position 9 gives 9 % 8 = 1, which is Russian. A visit added in the middle therefore shifts the
  // language of all that follow it.
  state.language = LANGUAGES[GetParam() % std::size(LANGUAGES)];
  PlayedGame game(state);
  if (state.lead) state.lead(game);
  game.Step(2);
  EXPECT_THAT(FindTextFaults(state.language), testing::IsEmpty());
}

// The visit's name becomes part of the test's name, so it must be unique and made of letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(All, Visit, testing::Range(std::size_t{0}, AllVisits().size()),
                         [](const auto& info) { return AllVisits()[info.param].name; });

struct WindowWithAnEnd : testing::TestWithParam<const char*> {};

// `tools/visit --later 8` shows what becomes of the others.
TEST_P(WindowWithAnEnd, GoesWithWhatItSellsOrPromises) {
  const GameState state = FindVisit(GetParam());
  PlayedGame game(state);
  state.lead(game);
  // A weak pointer, since a strong one would keep the window alive and the test could not pass.
  // The lead must leave the window it is about on top.
  const std::weak_ptr window = UI::windows.back();
  game.MoveCalendar(8 * game.DAY);
  EXPECT_TRUE(game.StepUntil([&] { return window.expired(); })) << game.OpenWindows();
}

INSTANTIATE_TEST_SUITE_P(Some, WindowWithAnEnd,
                         testing::Values("treasury", "offer_ladder", "mahjong_hints", "garden_welcome",
                                         "river_rumble_demo"),
                         [](const auto& info) { return std::string(info.param); });

struct EffectOfAWindow {
  // The effect is named as its prefab is; the test adds the "(Clone)" that an instance carries.
  const char *visit, *effect;
  void (*show)(PlayedGame&);
  friend void PrintTo(const EffectOfAWindow& shown, std::ostream* out) { *out << shown.effect; }
};

struct SeenEffect : testing::TestWithParam<EffectOfAWindow> {};

TEST_P(SeenEffect, IsDrawnAboveItsWindow) {
  const GameState state = FindVisit(GetParam().visit);
  PlayedGame game(state);
  state.lead(game);
  GetParam().show(game);
  const auto is_ours = [](const VFX* vfx) { return vfx->Owner().Name() == GetParam().effect + std::string("(Clone)"); };
  // ASSERT and not EXPECT: the next line dereferences what it finds, so the test must stop here if
  // the effect doesn't come.
  ASSERT_TRUE(game.StepUntil([&] { return std::ranges::any_of(VFX::vfxs, is_ours); }));
  const VFX& vfx = **std::ranges::find_if(VFX::vfxs, is_ours);
  const Renderer& shown = *GetFirstComponent<Renderer>(vfx.Owner());
  const Canvas& window = *UI::windows.back()->go->Get<Canvas>();
  // An order says something only within one layer, so the layer is checked along with it.
  EXPECT_EQ(shown.sorting_layer, SortingLayer("HUD"));
  EXPECT_GT(shown.order, window.order);
}

void WinForTheFoundling(PlayedGame&) {
  MesaBase& mesa = StillThere(G::self->mesa_manager->FindById(std::uint32_t(EnumMesaType::FosterKid)));
  LevelSequence& levels = dynamic_cast<MesaBaseM3Sequence&>(mesa).m3_gameplay->level_sequence();
  // Moves on to the level after the current progress: from 3 it goes to 4.
  levels.SetLevel(mesa.gameplay->GetProgressCurrent() + 1);
}

void OpenABox(PlayedGame& game) {
  game.Press("green_btn_anchor/green_btn");
}

// The first press picks the helper up, the tap then uses it on a cell of the board.
void UseTheFreeHammer(PlayedGame& game) {
  game.Press("helper_slot_01/image");
  game.Tap(game.CellPoint(2, 2));
}

INSTANTIATE_TEST_SUITE_P(
    Some, SeenEffect,
    testing::Values(EffectOfAWindow{"foundling", "baby_universal_positive_vfx", WinForTheFoundling},
                    EffectOfAWindow{"merge_honey", "merge", OpenABox},
                    EffectOfAWindow{"burning_booster", "burning_booster_end_vfx", UseTheFreeHammer}),
    [](const auto& info) { return std::string(info.param.effect); });

struct BrokenWindow {
  const char *name, *visit;
  friend void PrintTo(const BrokenWindow& window, std::ostream* out) { *out << window.name; }
};

struct WithoutAWindow : testing::TestWithParam<BrokenWindow> {};

TEST_P(WithoutAWindow, TheStoryGoesOn) {
  const GameState state = FindVisit(GetParam().visit);
  PlayedGame game(state);
  // The error is announced and the layout replaced before the lead runs, because the lead is what
  // meets the window.
  game.ExpectError("Left out: ");
  game.Set(UI::GetClassMeta(WindowClass::Named(GetParam().name)).prefab, "kit/heading");
  state.lead(game);
  // Coming home and winning a level shows that the game can still be played, not merely that it
  // didn't stop.
  FindTheWayHome(game);
  game.WinLevel();
}

INSTANTIATE_TEST_SUITE_P(Some, WithoutAWindow,
                         testing::Values(BrokenWindow{"UISpinner", "rout"},
                                         BrokenWindow{"UIGvntQuestTasksMain", "event_first_purchase"},
                                         BrokenWindow{"UIFestiveDecorAutoApply", "event_daily_present"}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace game
