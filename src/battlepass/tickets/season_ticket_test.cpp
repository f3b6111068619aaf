#include <gtest/gtest.h>

#include "account/profile/player_profile.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_schedule.h"
#include "battlepass/battle_pass_test.h"
#include "battlepass/bot/battle_pass_test_extensions.h"
#include "battlepass/quests/ui_quest_card_behaviour.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "battlepass/tickets/ui_golden_ticket.h"
#include "battlepass/track/ui_battle_pass_reward_cards.h"
#include "battlepass/windows/ui_battle_pass_guides.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "battlepass/windows/ui_battle_pass_notices.h"
#include "clubs/club_gifts_manager.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/view/ui_m3.h"
#include "records/shop/shop.h"
#include "shop/billing/billing.h"
#include "shop/billing/stores/payment_api_debug.h"
#include "shop/offers/core/special_offers_manager.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

// A player who pays in the last minute gets what the ticket promised, also when the season ends meanwhile.
TEST(SeasonEnding, HonoursTheTicketThatIsBeingPaid) {
  SeasonGame season({"@season/post_roads", Ticket::FromTheStart, 0, false, true});
  season.OpenTrack();
  season.game.Press("buy_queen_card/green_btn");
  dynamic_cast<PaymentAPIDebug&>(*G::self->billing->api).delay_sec = 70;
  season.game.Press("btn_green");
  season.game.MoveCalendar(season.pass().SecondsLeft() + 5);
  ASSERT_TRUE(season.game.StepUntil([&] { return !season.pass().IsActive(); }, 60));
  ASSERT_FALSE(season.track().IsVip());
  season.game.Await<UIBillingResultBase>(90);
  season.game.ComeHome();
  EXPECT_TRUE(season.track().IsVip());
  EXPECT_EQ(season.game.Has(EnumStock::M3_LIFE_MAX), 3);
  season.game.Restart();
  EXPECT_EQ(season.game.Has(EnumStock::M3_LIFE), 8);
  season.SeeTheEnd();
  EXPECT_EQ(season.game.Has(EnumStock::M3_LIFE_MAX), 0);
  EXPECT_EQ(season.game.Has(EnumStock::M3_LIFE), 5);
}

TEST(SeasonEnding, ComesInPlaceOfATicketForASeasonThatIsOver) {
  for (const bool asks_in_guide : {false, true}) {
    SeasonGame season({"@season/post_roads", Ticket::None, 0});
    season.OpenTrack();
    if (asks_in_guide) season.game.Press("info_btn");
    season.game.Step(2);
    season.game.MoveCalendar(season.pass().SecondsLeft() + 5);
    season.game.Step(1);
    season.game.Press(asks_in_guide ? "icon_golden_ticket" : "buy_queen_card/green_btn");
    season.game.Await<UIBattlePassEndingWithRewards>();
  }
}

TEST(SeasonEnding, ComesInPlaceOfATicketThatIsStillShown) {
  for (const bool is_in_bank : {false, true}) {
    SeasonGame season({"@season/post_roads", Ticket::None, 0});
    G::self->special_offers->Check(true);
    if (!is_in_bank) season.OpenTrack();
    season.game.Press(is_in_bank ? "coins_counter/plate/plus" : "buy_queen_card/green_btn");
    season.game.Step(3);
    season.game.MoveCalendar(season.pass().SecondsLeft() + 5);
    season.game.Step(1);
    season.game.Press(is_in_bank ? "bank_plate_gold_pass/plate_anim/plate_01/btn" : "btn_green");
    season.game.Step(1);
    if (is_in_bank) UI::HandleAndroidBackButton();
    season.game.Await<UIBattlePassEndingWithRewards>();
    EXPECT_FALSE(season.track().IsVip());
  }
}

TEST(SeasonEnding, LeavesNoTicketForSaleInALevelThatGoesOn) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.OpenLevel();
  season.game.MakeMove();
  season.game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
  season.game.MoveCalendar(season.pass().SecondsLeft() + 5);
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  season.game.Await<UIM3LossBuyMoves>();
  EXPECT_FALSE(season.game.IsShown("bp_failed_screen_action_card"));
}

TEST(SeasonWindows, PromiseOnlyWhatTheTicketBrings) {
  SeasonGame season({"@season/lantern_night", Ticket::None, 0});
  Configs& configs = *G::self->conf;
  season.pass().OpenGoldenTicketInfoUI();
  season.game.Await<UIGoldenTicket>();
  EXPECT_FALSE(season.game.IsShown("clock_icon")) << "nothing has to wait";
  season.game.Press("card_booster_plate");
  season.game.Await<UIBattlePassPopUpBooster>();
  season.game.ComeHome();

  UI::OpenAsync(WindowClass::Named("UIBattlePassSports21GuideGoldTicket")).Forget();
  season.game.Await<UIBattlePassGuideGoldTicket>();
  EXPECT_TRUE(season.game.IsShown("plate_01_anim/text_01")) << "lives";
  EXPECT_FALSE(season.game.IsShown("plate_02_anim/text_01")) << "nothing has to wait";
  season.game.ComeHome();

  season.pass().OpenGoldenTicketInfoUI();
  season.game.Press("btn_green");
  season.game.Await<UIBillingResultBase>();
  EXPECT_TRUE(season.game.IsShown("reward_layout/reward_01")) << "lives";
  EXPECT_FALSE(season.game.IsShown("reward_layout/reward_04")) << "nothing has to wait";
  season.game.ComeHome();

  configs.Get<ProtoBattlePass>(season.of.season).golden_ticket_info.ui_class = "UIBattlePassNewbie22GoldenTicket";
  configs.Get<ProtoBattlePassPartRewards>("@season/lantern_night/rewards").decors.clear();
  configs.Get<ProtoTicket>("@item/golden_ticket").rewards.clear();
  season.pass().OpenGoldenTicketInfoUI();
  season.game.Await<UIGoldenTicket>();
  EXPECT_TRUE(season.game.IsShown("reward_05"));
  EXPECT_FALSE(season.game.IsShown("reward_06")) << "a booster";
  EXPECT_FALSE(season.game.IsShown("reward_07")) << "a decor";
}

TEST(SeasonWindows, OfferTheTicketBesideTheLivesWhileItBringsSome) {
  PlayedGame game("season_lives");
  const auto is_offered = [&] {
    FindVisit("season_lives").lead(game);
    return game.IsShown("bp02_sport_more_lives_card");
  };
  auto& ticket = G::self->conf->Get<ProtoTicket>("@item/golden_ticket");
  const auto brings = std::exchange(ticket.rewards, {});
  EXPECT_FALSE(is_offered());
  ticket.rewards = brings;
  EXPECT_TRUE(is_offered());
  game.MoveCalendar(RunSeason().SecondsLeft() + 1);
  game.Step(1);
  EXPECT_FALSE(game.IsShown("bp02_sport_more_lives_card"));
}

// A step gives a dress, or coins to who has it. The window is read after the dress was won.
TEST(SeasonWindows, CountWhatTheTicketHasBrought) {
  SeasonGame season({"@season/honey_fair", Ticket::FromTheStart, 0});
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.track().UpdateRewardsStates(200, 0);
  season.pass().ApplyRewards();
  season.pass().OpenGoldenTicketInfoUI();
  season.game.Await<UIGoldenTicket>();
  EXPECT_EQ(season.game.Text("reward_04/counter_plate/text"), "x1100");
}

TEST(SeasonWindows, SellNoTicketOnceTheSeasonIsOver) {
  PlayedGame game("season_ticket");
  FindVisit("season_ticket").lead(game);
  game.Await<UIGoldenTicket>();
  game.MoveCalendar(RunSeason().SecondsLeft() + 1);
  game.Press("panel_anim/btn_green");
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UIBattlePassGoldenTicketBase>());
  EXPECT_FALSE(UI::Exists<UIBillingResultBase>());
}

TEST(SeasonReminder, ComesOnceNearTheEndToWhoHasNoTicket) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetMedalProtoId(), 20);
  season.OpenTrack();
  const auto is_offered = [] { return UI::Exists<UIGoldenTicket>(); };
  EXPECT_TRUE(season.game.ComeHomeUnless(is_offered));
  season.game.MoveCalendar(season.pass().SecondsLeft() - 3600);
  season.game.Step(5);
  EXPECT_FALSE(season.game.ComeHomeUnless(is_offered));
  season.game.Press("close_btn");
  season.game.Step(1);
  EXPECT_TRUE(season.game.ComeHomeUnless(is_offered));
}

// A payment may be long on its way.
TEST(SeasonTicket, OpensTheGoldenRowBeforeThePlayersEyes) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetMedalProtoId(), 5);
  season.game.Step(1);
  BattlePassTestExtensions::CompleteQuests(season.pass().GetQuests()->quest_permanent);
  season.OpenTrack();
  season.game.Step(10);  // the medals of the tasks open another step
  season.game.Press("tabs/quests");
  const auto has_to_wait_for_tasks = [] {
    std::vector<UIQuestCardBehaviour*> cards;
    UI::Find<UIBattlePassMainBase>()->Owner().CollectInChildren(cards);
    return std::ranges::any_of(cards, &UIQuestCardBehaviour::IsFolded);
  };
  EXPECT_TRUE(season.game.StepUntil(has_to_wait_for_tasks, 30));
  const SpecialOffer* const offer =
      G::self->special_offers->OfferByProtoId(season.pass().GetProto()->offer_golden_ticket);
  G::self->billing->Purchase(*dynamic_cast<const SpecialOfferGoldenTicket&>(*offer).pack_offer());
  season.game.Await<UIBillingResultBase>(30);
  EXPECT_TRUE(season.game.StepUntil([&] { return !season.track().vip_rewards[1].IsLocked(); }));
  season.game.Press("tabs/quests");
  EXPECT_TRUE(season.game.StepUntil([&] { return !has_to_wait_for_tasks(); }, 30));
  season.game.Press("tabs/rewards");
  EXPECT_TRUE(season.game.StepUntil([&] { return season.game.IsShown("card_1/plate_paid/green_btn"); }, 10));
}

// The tabs start the track's animations over.
TEST(SeasonTicket, OpensTheSuperPrizeForGood) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.inventory().Add(season.track().GetVipProtoId(), 1);
  season.OpenTrack();
  for (const char* tab : {"tabs/quests", "tabs/rewards"}) {
    season.game.Press(tab);
    season.game.Step(1);
  }
  const auto* const super_prize = UI::Find<UIBattlePassMainBase>()->Owner().GetInChildren<UIBattlePassRewardSuperBox>();
  EXPECT_FALSE(Place(super_prize->Owner())["plate_paid/progress_locked_tag"]->IsActive());
  const auto& button = *season.game.Get("card_0/plate_free/green_btn").Get<Animator>();
  EXPECT_TRUE(season.game.StepUntil([&] { return button.IsIn("Attraction"); }, 4)) << "a reward waits there";
}

// The last level's session outlives the game in which it was played.
TEST(SeasonTicket, TreatsTheClubOnceAfterTheGameHasBegunAnew) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.WinLevel();
  season.game.root().RestartGame();
  ASSERT_TRUE(season.game.ReachTitleScreen());
  season.game.Press(RunningGame::PLAY);
  season.game.ComeHome();
  season.OpenTrack();
  season.game.Step(4);  // the level has done a task
  season.BuyTicket();
  EXPECT_EQ(G::self->club_gifts_manager->HistoryGetCount(), 1);
}

TEST(SeasonTicket, IsSoldBehindTheLastLevelOnlyForWhatHasBeenReached) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  LevelSequence& levels = *G::self->m3_levels->GetMainSequence();
  season.game.SkipBonusLevels();
  levels.SetLevel(levels.GetLevelsCount());
  EXPECT_FALSE(BattlePassExtensions::SellsTicket(season.pass()));
  season.game.inventory().Add(season.track().GetMedalProtoId(), 5);
  EXPECT_TRUE(BattlePassExtensions::SellsTicket(season.pass())) << "the first step waits to be opened";
}

TEST(SeasonTicket, FramesThePlayersPictureAtOnceAlsoWithoutAPresentForTheClub) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  std::erase(G::self->conf->Get<ProtoBattlePass>("@season/post_roads").parts, Configs::ID("@season/parts/club_gift"));
  season.BuyTicket();
  EXPECT_EQ(G::self->player_profile->avatar_frame, EnumPlayerAvatarFrame::Gold);
  Preferences::Get().Delete(BattlePassHub::LOCAL_STORAGE_KEY);  // as on another device
  Preferences::Get().Flush();
  season.game.Kill();
  EXPECT_EQ(G::self->player_profile->avatar_frame, EnumPlayerAvatarFrame::Gold);
}

}  // namespace
}  // namespace game
