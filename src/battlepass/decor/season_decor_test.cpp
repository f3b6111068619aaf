/*
 * Plays whole games in which decors of the seasons are won, watched and moved: the tests press the
 * same buttons as a player and then ask the inventory, the scene and the game's state what came of
 * it. SeasonGame brings a season with its track, PlayedGame a game at a given level. Presses and
 * steps come in a set order, and some tests depend on how much time lies between them. Where a
 * result has to outlive the running game, Restart comes before the check.
 */
#include <gtest/gtest.h>

#include "account/profile/player_profile.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_migration.h"
#include "battlepass/battle_pass_test.h"
#include "battlepass/decor/battle_pass_replacement_monitor.h"
#include "battlepass/decor/interactive_decor.h"
#include "battlepass/season_scenes.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "engine/canvas/label.h"
#include "engine/device/preferences.h"
#include "match3/view/ui_m3.h"
#include "records/analytics/progress_events.h"
#include "records/progression/conditional_rewards.h"
#include "records/save/state.h"
#include "script/modules/builder.h"
#include "script/runtime/conditions.h"
#include "testing/game/live_script.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/heard_events.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/idle/game_mode_idle.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// The game may begin anew, or the player leave, in the middle of a scene.
TEST(SeasonDecor, HoldsOthersBackOnlyWhileItsSceneGoesOn) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.OpenTrack();
  season.game.Press("card_3/plate_paid");
  season.game.Press("tooltip_golden_ticket/gifts_message_anim/plate_01/green_btn");
  // The scene does not run at the press itself, so the test steps until it does. If it never
  // comes, the test ends here, since the checks below would mean nothing.
  ASSERT_TRUE(season.game.StepUntil([] { return G::self->idle_mode->IsInEventCutscene(); }, 60));
  EXPECT_TRUE(season.pass().GetProgress().block_ending_with_rewards);
  // Broken off, not played to its end: what the scene holds back must be let go on this path too.
  G::self->idle_mode->ForceStopEventCutscene();
  season.game.Step(1);
  EXPECT_FALSE(season.pass().GetProgress().block_ending_with_rewards);
  // This flag belongs to the class and not to a window, so left set it would hold dialogs back
  // even after this game is gone.
  EXPECT_FALSE(UITmntHelper::hold_check_fullscreen_dialog);
}

// Just before the first of two decors, the player takes another reward, to which a campaign adds something.
TEST(SeasonDecor, HasItsSceneBeforeTheNextOneIsWonAndAfterWhatElseIsShown) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  // Both decors, rewards 3 and 7, must be within reach at once, or the order of claim and scene
  // could not be seen.
  season.track().UpdateRewardsStates(100, 0);
  // An empty condition lets the campaign take part whatever the day. The hook has to be in place
  // before Restart for the restarted game to get the changed record.
  season.game.update = [](Configs& configs) {
    configs.Get<ConfConditionalRewards>("@rewards/calendar").availability_condition = {};
  };
  season.game.Restart();
  season.game.ComeHome();
  season.pass().OpenMainUI();
  // The next test finds the decor about to be claimed at 1.25. Stopping at 0.8 leaves room to take
  // card 4 first.
  season.game.Step(0.8f);
  season.game.Press("card_4/plate_free/green_btn");
  season.game.Step(5);
  // Reward 3 is claimed and its scene is due, so reward 7 has to wait although it is ready as
  // well.
  EXPECT_TRUE(season.track().vip_rewards[3].IsClaimed());
  EXPECT_FALSE(season.track().vip_rewards[7].IsClaimed());
  season.game.PressBack();
  // The campaign's window comes first once the track is closed, and the scene must not start
  // beneath it. Closing that window is what lets the scene begin.
  season.game.Await<UIConditionalReward>();
  EXPECT_FALSE(G::self->idle_mode->IsInEventCutscene());
  season.game.PressBack();
  EXPECT_TRUE(season.game.StepUntil([] { return G::self->idle_mode->IsInEventCutscene(); }, 10));
}

// Leaving the track just before the claim must neither start the scene over the home screen nor
// take the reward: it stays unclaimed.
TEST(SeasonDecor, WaitsForItsSceneWhenThePlayerLeavesTheTrack) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.track().UpdateRewardsStates(100, 0);
  season.game.ComeHome();
  season.pass().OpenMainUI();
  season.game.Step(1.25f);  // the decor is about to be claimed
  season.game.PressBack();
  season.game.Step(1);
  EXPECT_TRUE(season.game.IsAtHome()) << season.game.OpenWindows();
  EXPECT_FALSE(season.track().vip_rewards[3].IsClaimed());
}

// The decor is offered only to who lacks it.
TEST(SeasonDecor, CanBeSeenAgainOnceItIsClaimed) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  Configs& configs = *G::self->conf;
  // A reference into the records, so the edits below change what the season reads. Reward 1 takes
  // over the decor of reward 3, on a condition tied to the dress.
  auto& golden = configs.Get<ProtoBattlePassPartRewards>("@season/post_roads/rewards").vip;
  golden[1].item = {golden[3].item.front()};
  golden[1].item[0].condition = FindCondition(configs, "@item/dress/rire/postmistress");
  DataGame nothing;
  // Loading empty data wipes the progress made with the old records. The season is then run again
  // to build its track from the changed ones.
  G::self->battle_pass_hub->progress->Load(nothing);
  RunSeason(season.of.season);
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  // With the dress owned the condition no longer holds, so the reward's amount comes out as 0. The
  // decor must be offered for watching all the same.
  season.game.inventory().Add(Configs::ID("@item/dress/rire/postmistress"), 1);
  BattlePassReward& decor = season.track().vip_rewards[1];
  EXPECT_EQ(decor.item().amount, 0);
  // Both rewards of the card are marked as claimed by hand, since no claim is made in this test.
  season.track().regular_rewards[1].state = decor.state = EnumBattlePassRewardState::CLAIMED;
  season.OpenTrack();
  season.game.Press("card_1/plate_paid");
  // The button reads "Watch": the tooltip is the one for an episode, not the offer of the golden
  // ticket.
  EXPECT_EQ(season.game.Text("tooltip_watch_episode/gifts_message_anim/plate_01/green_btn/image/text"), "Посмотреть");
  season.game.Press("tooltip_watch_episode/gifts_message_anim/plate_01/green_btn");
}

// The world is put back to how it was before that one.
TEST(SeasonDecor, IsThereAgainAfterTheSceneOfAnEarlierOne) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.track().UpdateRewardsStates(60, 0);
  // Claimed directly, without the window. Both are needed: the scene of reward 3 is watched later,
  // while the cart has to be there already.
  for (const std::size_t decor : {3, 7}) season.pass().Claim(season.track().vip_rewards[decor]);
  season.game.Restart();
  season.game.ComeHome();
  // Looks the cart up anew at each call, because the scene takes it away and brings it back. A
  // pointer kept from before would tell nothing.
  const auto cart = [] { return CutsceneUtils::FindGameObject("props_seasons_cart"); };
  ASSERT_TRUE(cart());
  season.OpenTrack();
  // The cards must be scrolled to reward 3 before it can be pressed; a time of 0 makes the jump
  // immediate.
  UI::Find<UIBattlePassMainBase>()->ScrollToReward(3, 0);
  season.game.Step(0.5f);
  season.game.Press("card_3/plate_paid");
  season.game.Press("tooltip_watch_episode/gifts_message_anim/plate_01/green_btn");
  ASSERT_TRUE(season.game.StepUntil([] { return G::self->idle_mode->IsInEventCutscene(); }, 60));
  // The scene of the earlier decor plays in a world where the cart has not come yet.
  EXPECT_FALSE(cart());
  season.game.ComeHome();
  season.game.Step(2);
  EXPECT_TRUE(cart());
}

// One claim gives two things here, the decor and a dress, and analytics must hear of each in an
// event of its own, the decor first.
TEST(SeasonDecor, ReportsTheDressThatComesWithItApart) {
  SeasonGame season({"@season/lantern_night", Ticket::None, 0});
  BattlePassReward& lanterns = season.track().vip_rewards.back();
  // Has to exist before the claim, or the events would pass unheard.
  const HeardEvents heard;
  season.pass().Claim(lanterns);
  std::vector<std::uint32_t> received;
  // Other rewards may report too, so only events with this reward's index are collected. The
  // comparison below also fixes their order and number.
  for (const auto& event : heard.Of<EventBattlePassReward>())
    if (event.reward_id == lanterns.index) received.push_back(event.res_received.at(0).id);
  EXPECT_EQ(received, (std::vector{lanterns.item().proto_id, Configs::ID("@item/dress/rire/festive")}));
}

// The scene is started directly, without a season. Finding the signpost afterwards is not enough:
// it must be active as well.
TEST(SeasonDecor, StaysInTheHallAfterItsScene) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  LoadBattlePassCutscene(Configs::ID("@cutscenes/seasons/post_roads/signpost"), {});
  game.ComeHome();
  const SceneObject* const signpost = CutsceneUtils::FindGameObject("props_seasons_signpost");
  EXPECT_TRUE(signpost && signpost->IsActive());
}

// The scene's decors of two seasons become two for the backyard, of which the player chooses one.
TEST(SeasonDecor, MovesBehindTheHouse) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  const auto has = [&](const char* item) { return game.inventory().GetTotalAmount(Configs::ID(item)); };
  const auto add = [&](const char* item) { game.inventory().Add(Configs::ID(item), 1); };
  add("@item/battle_pass/season/post_roads/decor1");
  add("@item/battle_pass/season/post_roads/decor3");
  add("@item/battle_pass/season/honey_fair/decor1");
  game.ExpectError("Could not load module");  // the game's own scripts are away meanwhile
  const vexa::Var decor("decor");
  // The script passes the id returned by the conversion on to the change of decor, so both natives
  // are tested in the order in which they depend on each other.
  RunLiveScript({vexa::Set(decor, vexa::Call("BattlePassConvertCutsceneDecorToBackyardDecor")),
                 vexa::Call("BattlePassChangeBackyardDecor", decor, true), vexa::Return(1)});
  // Three items go in and two come out: the pair from post_roads yields the dovecote alone, the
  // one from honey_fair the stall.
  EXPECT_EQ(has("@item/battle_pass/season/post_roads/decor1"), 0);
  EXPECT_EQ(has("@item/battle_pass/decor/signpost"), 0);  // the dovecote counts for more
  EXPECT_EQ(has("@item/battle_pass/decor/dovecote"), 1);
  EXPECT_EQ(has("@item/battle_pass/decor/stall"), 1);

  game.Restart();
  game.ComeHome();
  // The signpost's item was spent in the move, so the season's script must count it as lacking.
  EXPECT_TRUE(CheckVEXACondition(vexa::Reference("battle_pass", "lacks_signpost"))) << "it can be won again";
  const auto chosen = [] { return BattlePassDecorState::GetSelectedDecor(EnumBattlePassDecorSlot::BACK)->strid; };
  // The stall was the last to be given, and with no swans among the seasons the last one is
  // selected.
  EXPECT_EQ(chosen(), "@item/battle_pass/decor/stall");
  auto* place = G::self->location_context->current_location()->Owner().GetInChildren<DecorPlaceholderBattlePass>(
      engine::Search::AlsoInactive);
  // The choice sorts its decors by strid, so "dovecote" stands before "stall" and plate_01 is the
  // one not chosen so far.
  const auto open = [&] {
    BattlePassReplacementMonitor::battle_pass_replacement_monitor->OpenUIShop(place->Owner());
    game.Await<UIBattlePassDecorSelection>();
    game.Press("plate_01");
  };
  open();
  // Going back after touching a plate must leave the stored choice alone; select_btn, further
  // down, is what changes it.
  game.Press("backwards_btn");
  game.ComeHome();
  EXPECT_EQ(chosen(), "@item/battle_pass/decor/stall");
  open();
  game.Press("select_btn");
  game.ComeHome();
  EXPECT_EQ(chosen(), "@item/battle_pass/decor/dovecote");

  // The component is put on the decor now shown, so that a tap finds something to offer.
  place->runtime_displayed_go->Add<BattlePassInteractiveDecor>();
  BattlePassReplacementMonitor::OnStaticTap(place->Owner());
  game.Await<UIInteractiveIndicator>();
  EXPECT_TRUE(game.IsAtHome()) << "the offer of a scene holds nothing up";
}

// Without the ticket there are only the parcels of the season's first scene, and they go.
TEST(SeasonDecor, IsSaidToMoveOnlyWhenItDoes) {
  PlayedGame game({.level = 26});
  game.ComeHome();
  const std::uint32_t parcels = Configs::ID("@item/battle_pass/season/post_roads/decor0");
  game.inventory().Add(parcels, 1);
  Tutorial& lessons = *G::self->tutorial;
  // Forced, so that the lesson runs whatever its own conditions say. With nothing to move to the
  // backyard it must end by itself, without a press.
  lessons.RunTutorial(Configs::ID(MOVE_TO_BACKYARD), {.force_run = true});
  EXPECT_TRUE(game.StepUntil([&] { return !lessons.IsBusy(); }, 1));
  EXPECT_FALSE(game.inventory().Has(parcels, 1));
}

// Both passes share one game, and false has to come first: what it wins is the "other" decor that
// the second pass talks about. The Russian word searched for means "others".
TEST(SeasonDecor, IsSaidToHaveOthersOnlyWhenItHas) {
  PlayedGame game({.level = 26});
  game.ComeHome();
  for (const bool has_others : {false, true}) {
    const char* const won = has_others ? "honey_fair/decor1" : "post_roads/decor3";
    game.inventory().Add(Configs::ID("@item/battle_pass/season/" + std::string(won)), 1);
    G::self->tutorial->RunTutorial(Configs::ID(MOVE_TO_BACKYARD), {.force_run = true});
    EXPECT_EQ(game.Await<UITutorialBubble>().text.find("другие") != std::string::npos, has_others);
    game.ComeHome();
  }
}

// The preference forces the migration at the next start, so it is set before Restart. Afterwards
// the cart must have its scene's state again, and the dovecote its slot.
TEST(SeasonDecor, ComesBackWhenTheClientIsNewer) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.inventory().Add(Configs::ID("@item/battle_pass/season/post_roads/decor2"), 1);
  game.inventory().Add(Configs::ID("@item/battle_pass/decor/dovecote"), 1);
  engine::Preferences::Get().SetInt(BattlePassMigration::PREF_KEY_FORCE, 1);
  game.Restart();
  game.ComeHome();
  EXPECT_NE(G::self->cutscene_decor_states->GetCutsceneId(Configs::ID("@props/seasons/cart")), 0u);
  const ProtoBattlePassDecor* chosen = BattlePassDecorState::GetSelectedDecor(EnumBattlePassDecorSlot::BACK);
  ASSERT_TRUE(chosen);
  EXPECT_EQ(chosen->strid, "@item/battle_pass/decor/dovecote");
}

// The decor is only put into the inventory and never selected. The restart alone has to fill the
// empty slot.
TEST(SeasonDecor, IsInItsPlaceAtTheNextStartWhenASeasonHasGivenItForTheBackyard) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.inventory().Add(Configs::ID("@item/battle_pass/decor/dovecote"), 1);
  game.Restart();
  game.ComeHome();
  EXPECT_TRUE(BattlePassDecorState::GetSelectedDecor(EnumBattlePassDecorSlot::BACK));
}

}  // namespace
}  // namespace game
