/*
 * Plays the horoscope in a simulated game and checks what the player sees and receives: the levels
 * with one try, the avatar, the finish window and the gifts. The tests begin at a turn of the
 * event or from a named visit, and often push the state forward with SetLevel, Load or
 * TrackVictory instead of playing matches. Some edit the live config through a cast, and such an
 * edit has to come before the step that reads it.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "match3/flow/level_sequence.h"
#include "match3/view/ui_m3.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/horoscope/ui_mesa_horoscope.h"
#include "minievents/horoscope/ui_mesa_horoscope_side_windows.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/minievents_test.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/visits/visits.h"
#include "ui/place.h"
#include "ui/widgets/ui_tooltip.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumMesaType;

// The horoscope's series may have come to an end for the player.
TEST(MiniEvents, AHoroscopeWithoutLevelsForThePlayerGivesWay) {
  PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
  auto& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
  // With its last sequence gone the horoscope has no levels for this player, so the test wants
  // some event to become active, but not this one.
  dynamic_cast<ConfMesaGameplayM3Accumulation&>(*game.root().conf->Get<ConfMesa>(horoscope.id).gameplay)
      .level_sequences.pop_back();
  game.inventory().Add(G::self->conf->ValidID("@item/mesa/horoscopes"), 1);
  const auto& manager = *game.root().mesa_manager;
  EXPECT_TRUE(game.StepUntil([&] { return manager.CountActive() > 0; }, 60));
  EXPECT_FALSE(horoscope.IsActive());
}

TEST(MiniEvents, ALevelWithOneTryPromisesAnAvatarIfThereIsOne) {
  for (const bool has_avatar : {true, false}) {
    PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
    game.ComeHome();
    auto& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
    auto& conf = dynamic_cast<ConfMesaGameplayM3Accumulation&>(*horoscope.conf.gameplay);
    if (!has_avatar) conf.final_rewards.clear();
    // SetLevel takes the number of levels done, and levels count from one: if the first level with
    // one try were 2, the value 1 would make it the next to play.
    horoscope.m3_gameplay->level_sequence().SetLevel(conf.disposable_levels.front() - 1);
    horoscope.hub.ui_events.RemoveAllRelated(horoscope);
    G::self->idle_mode->PlayM3(horoscope.m3_gameplay->level_sequence());
    game.EnterLevel();
    const Place hint = game.Await<UIM3>().Part(
        "ui_safe_area/goals_panel_anchor/goals_panel_anim/goals_panel/extra_reward_plate/tooltip_text_pink");
    const std::string& text = hint->Get<UITooltip>()->text->text;
    // Both directions are checked: the word for the avatar has to be there with a final reward and
    // missing without one.
    EXPECT_EQ(text.find("аватар") != std::string::npos, has_avatar) << text;
  }
}

TEST(MiniEvents, TheHoroscopeShowsAllThatItGives) {
  for (const bool has_more_than_places : {false, true}) {
    PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
    game.ComeHome();
    MesaHoroscope& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
    auto& levels = dynamic_cast<ConfMesaGameplayM3Accumulation&>(*horoscope.conf.gameplay).level_rewards;
    // The second pass changes the kind of one gift; the count at the end must match in both
    // passes.
    if (has_more_than_places) levels[1].reward[0].proto_id = std::uint32_t(EnumStock::M3_BOOSTER_SLEDGEHAMMER);
    levels[0].reward.insert(levels[0].reward.begin(), IInventory::MakeItem(0, 1));  // an update has removed it
    EXPECT_EQ(horoscope.m3_gameplay->GetFirstLevelReward(levels[0].id).size(), 1u);
    DataMesaState row = horoscope.Save();
    row.levels_mask = 0b111;  // those with one try are won
    horoscope.gameplay->Load(row);
    // Progress goes to the end, so that the summary covers the whole run.
    horoscope.m3_gameplay->level_sequence().SetLevel(horoscope.gameplay->GetProgressMax());
    const Place box = game.Await<UIMesaHoroscopeFinish>().Owner(), layouts = box["content/reward_layouts"];
    EXPECT_EQ(box["content/avatar_container"]->ChildCount(), 1) << "the avatar, which the player has by now";
    // Slots are counted over all layouts, so the check holds whichever of them the window fills.
    std::size_t shown = 0;
    for (int i = 0; i < layouts->ChildCount(); ++i)
      for (int slot = 0; slot < layouts->Child(i).ChildCount(); ++slot)
        shown += Place(layouts->Child(i).Child(slot))["reward_01"]->IsActive();
    EXPECT_EQ(shown, horoscope.m3_gameplay->GetSummaryCollectedRewards().size());
  }
}

TEST(MiniEvents, TheHoroscopeKeepsItsGiftsForWhoStaysAway) {
  PlayedGame game(TurnOf(EnumMesaType::Horoscope01Aries22));
  game.ComeHome();
  auto& horoscope = dynamic_cast<MesaHoroscope&>(MesaOf(game, EnumMesaType::Horoscope01Aries22));
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  // Two levels are done when the event finishes, and the game restarts three days later.
  // EndingIsActual has to keep the ending alive for that long, and exactly one hammer more shows
  // that the gift was given once.
  horoscope.m3_gameplay->level_sequence().SetLevel(2);
  horoscope.Finish();
  game.Restart(3 * PlayedGame::DAY);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1);
}

TEST(MiniEvents, AHoroscopesRulesPromiseNoAvatarThatWasMissed) {
  for (const char* visit : {"horoscope_hint", "horoscope_missed"}) {
    PlayedGame game(visit);
    FindVisit(visit).lead(game);
    game.root().mesa_manager->Get<MesaHoroscope>()->ui->ShowIntroUI();
    const Place avatar = game.Await<UIMesaHoroscopeIntro>().Part("plate_03_anchor");
    // The std::string makes this compare text; two plain char pointers would be compared by
    // address.
    EXPECT_EQ(avatar->IsActiveSelf(), visit == std::string("horoscope_hint"));
  }
}

TEST(MiniEvents, AStarsGiftStaysInItsBox) {
  PlayedGame game("horoscope");
  FindVisit("horoscope").lead(game);
  auto& horoscope = *game.root().mesa_manager->Get<MesaHoroscope>();
  // SetLevel moves past level 4 and TrackVictory then records that win, which is why card 4 is
  // watched.
  horoscope.m3_gameplay->level_sequence().SetLevel(4);
  horoscope.m3_gameplay->TrackVictory();
  const Place gift =
      UI::Find<UIMesaHoroscope>()->Part("panel_anchor/panel_anim/content/cards/card_04/plate_anim/image/icon");
  ASSERT_TRUE(game.StepUntil([&] { return !gift->IsActiveSelf(); }, 10));
  // StopFly hides the icon before putting it back in its place on the card, so it must not become
  // active again. This second wait is expected to run out.
  EXPECT_FALSE(game.StepUntil([&] { return gift->IsActiveSelf(); }, 3)) << "it would be back on its card";
}

TEST(MiniEvents, AStarStaysWonWhenMoreCanBeTriedOnce) {
  PlayedGame game(TurnOf(Horoscope01Aries22));
  game.ComeHome();
  // Each round wins a level and records it, so four are done under the old config.
  for (int i = 0; i < 4; ++i) {
    Win(MesaOf(game, Horoscope01Aries22), 1);
    game.root().mesa_manager->Get<MesaHoroscope>()->m3_gameplay->TrackVictory();
  }
  // The new list holds 2 and 4, which are won already, beside 8 and 12, which are still ahead. The
  // won ones must go on counting as won, or the final reward would be lost.
  game.update = [](Configs& configs) {
    GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).disposable_levels = {2, 4, 8, 12};
  };
  game.Restart();
  EXPECT_TRUE(game.root().mesa_manager->Get<MesaHoroscope>()->m3_gameplay->IsFinalRewardAvailable());
}

}  // namespace
}  // namespace game
