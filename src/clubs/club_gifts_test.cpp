#include <gtest/gtest.h>

#include <set>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/season_window.h"
#include "clubs/chat/chat_tab.h"
#include "clubs/club_gifts_manager.h"
#include "clubs/clubs_hub.h"
#include "clubs/clubs_test.h"
#include "clubs/windows/ui_club_gifts.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "save/configs.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/billing/purchase_request.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/gateway/clubs_service.h"
#include "testing/gateway/identity_service.h"

namespace game {
namespace {

TEST_F(InAClub, ComesBackToTheChatFromTheGiftsAndNotToAnotherWindow) {
  game.Press("marks_tgl/mark_03");
  game.Step(1);
  UIClubGifts::Open();
  game.Await<UIClubGifts>().JoinClub();
  game.Step(2);
  EXPECT_TRUE(window().PanelPart("chat_scroll_view_anim")->IsActive());
  window().CloseSelf();
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIClubsHub>());
}

TEST_F(InAClub, SeesAtOnceWhatBecomesOfRequestsForLives) {
  game.Press("btn_ask");
  game.Step(1);
  servers.HelpPlayer(201);
  game.Step(1);
  game.root().player_lives->Add(-4);
  game.Press("question_btn");
  game.Press("gifts_message_anim/pick_up_btn");
  game.Await<UIClubGifts>();
  game.Press("plate/save_btn");
  game.Step(1);
  OpenClubs();
  game.Press("question_btn");
  game.Step(1);
  EXPECT_TRUE(window().Part("club_screen_anchor/gifts_message/gifts_message_anim/plate_02")->IsActive())
      << "there is nothing to pick up";
}

TEST_F(InAClub, CanHelpWhoAsksWhileTheyHelpAnother) {
  game.gateway.Next<RPC_CLUB_LIFE_HELP>(Mishap::Late(2));
  game.Press("bubble_plate/btn");
  game.Step(0.5f);
  const std::uint32_t request = servers.AskLife(206).id;
  game.Step(5);
  const auto* const shown = window().FindTab<UIClubsHub::ChatTab>().FindMessage(request);
  ASSERT_TRUE(shown);
  EXPECT_TRUE(shown->Owner().Find("bubble_plate/btn")->IsActive());
}

TEST_F(InAClub, GetsEveryLifeOnceHoweverTheGameEnds) {
  for (const std::uint32_t friend_id : {201u, 202u, 203u}) servers.SendLife(friend_id, "Кто-то");
  window().CloseSelf();
  game.ComeHome();
  game.root().player_lives->Add(-4);
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE);
  UIClubGifts::Open();
  game.Await<UIClubGifts>();
  game.Press("plate/save_btn");
  game.Step(1);
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives + 3);
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives + 3);
  EXPECT_EQ(game.root().clubs_hub->gifts.Count(), 0);
}

TEST_F(InAClub, IsToldOfOneFriendWhoHasSentSeveralLives) {
  for (int day = 0; day < 2; ++day) servers.SendLife(261, "Боцман", true);
  UIClubGifts::Open();
  game.Await<UIClubGifts>();
  EXPECT_EQ(game.Text("bubble(Clone)/plate/message_text"), "<color=#628104>Боцман</color> прислал вам жизни!");
}

TEST_F(InAClub, SeesWhoHasSentLivesThoughTheServersDoNotKnowThemAll) {
  game.gateway.Get<IdentityService>().players.erase(204);
  for (const std::uint32_t sender : {204, 201}) servers.SendLife(sender, "");
  UIClubGifts::Open();
  game.Await<UIClubGifts>();
  game.Step(1);
  EXPECT_TRUE(game.IsShown("bubble(Clone)/plate/allies_container/avatar_container_02/plate_leader"));
}

TEST_F(InAClub, DismissesTheWordThatTheyHaveAllLivesWithATapOnIt) {
  servers.SendLife(201, "Irma");
  UIClubGifts::Open();
  game.Press("plate/save_btn");
  game.Step(1);
  const std::string bubble = "gifts_message_down/gifts_message_anim";
  const Place gifts = UI::Find<UIClubGifts>()->Part("club_gifts_pivot/club_gifts_anim");
  ASSERT_TRUE(gifts["gifts_message_down"]->IsActive());
  game.Press(bubble + "/plate_02");
  game.Step(1);
  EXPECT_FALSE(gifts["gifts_message_down"]->IsActive());
}

TEST_F(InAClub, IsOfferedAVideoForLivesWhileTheServersAreAway) {
  game.root().player_lives->Add(-4);
  game.gateway.is_away = true;
  UIClubGifts::Open();
  EXPECT_TRUE(game.WaitFor("UIAddLives", 5)) << game.OpenWindows();
}

TEST_F(InAClub, IsNotAskedForLivesByWhoHasLeft) {
  for (const std::uint32_t leaver : {206u, 207u}) {
    const std::uint32_t request = servers.AskLife(leaver).id;
    game.Step(1);
    const auto* const shown = window().FindTab<UIClubsHub::ChatTab>().FindMessage(request);
    ASSERT_TRUE(shown && shown->Owner().IsActive());
    servers.Leave(leaver, leaver == 207);
    game.Step(1);
    EXPECT_FALSE(shown->Owner().IsActive());
  }
}

TEST_F(InAClub, CannotHelpWhoHasAllTheLivesThatTheyAskedFor) {
  const ClubRoomMessageAskLife ask = servers.AskLife(206);
  game.Step(1);
  const auto* const shown = window().FindTab<UIClubsHub::ChatTab>().FindMessage(ask.id);
  ASSERT_TRUE(shown);
  EXPECT_TRUE(shown->Owner().Find("bubble_plate/btn")->IsActive());
  ClubRoomMessageGotHelp help;
  help.msg_id = ask.id;
  help.new_counter = window().conf().responses_per_life_request;
  servers.Post(*servers.FindByName(CLUB), help, 206);
  game.Step(1);
  EXPECT_FALSE(shown->Owner().Find("bubble_plate/btn")->IsActive());
}

// Gifts to the whole club

TEST_F(InAClub, HandsOutAPresentOnceThoughTheGameEndsBeforeItIsSent) {
  ClubGiftsManager& gifts = *game.root().club_gifts_manager;
  gifts.ScheduleClubGift(servers.player_id, "Marta", EnumClubGiftType::LIFE, std::uint32_t(EnumStock::M3_LIFE), 1);
  game.root().SaveStateLocal();
  game.gateway.Next<RPC_CLUB_GIFT>(Mishap::LostRequest());
  game.Kill();
  game.ComeHome();
  EXPECT_TRUE(game.StepUntil([&] { return game.root().club_gifts_manager->HistoryGetCount() == 0; }, 150));
  const auto sent = game.gateway.Received<RPC_CLUB_GIFT>();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent.front()->req.player_ids, (std::vector<std::uint32_t>{201, 202, 203, 204, 205, 206, 207}));
}

TEST_F(InAClub, IsToldOfAPresentThoughTheGameEndsBeforeThat) {
  RunSeason();
  window().CloseSelf();
  game.ComeHome();
  game.root().club_gifts_manager->ScheduleClubGift(servers.player_id, "Marta", EnumClubGiftType::GOLDEN_CARD_REWARD,
                                                   Configs::ID("@m3/boosters/rocket"), 1);
  game.gateway.Next<RPC_CLUB_ROOM_POST>(Mishap::LostRequest());
  ASSERT_TRUE(game.StepUntil([&] { return !game.gateway.Received<RPC_CLUB_GIFT>().empty(); }, 90));
  game.Step(2);
  game.Kill();
  game.ComeHome();
  RunSeason();
  EXPECT_TRUE(game.StepUntil([&] { return !game.gateway.Received<RPC_CLUB_ROOM_POST>().empty(); }, 90));
  EXPECT_EQ(game.gateway.Received<RPC_CLUB_GIFT>().size(), 1u);
}

TEST_F(InAClub, IsToldOfAPresentOnceASeasonRuns) {
  window().CloseSelf();
  game.ComeHome();
  game.root().club_gifts_manager->ScheduleClubGift(servers.player_id, "Marta", EnumClubGiftType::GOLDEN_CARD_REWARD,
                                                   Configs::ID("@m3/boosters/rocket"), 1);
  ASSERT_TRUE(game.StepUntil([&] { return !game.gateway.Received<RPC_CLUB_GIFT>().empty(); }, 90));
  game.Step(2);
  RunSeason();
  EXPECT_TRUE(game.StepUntil([&] { return !game.gateway.Received<RPC_CLUB_ROOM_POST>().empty(); }, 90));
}

// A present of somebody who has bought the season's ticket

class APresent : public InAClub {
 protected:
  void Give(std::uint32_t amount, const char* what = "@m3/boosters/rocket") {
    DataClubGift& present = servers.SendLife(203, "Gleb");
    present.gift_type = EnumClubGiftType::GOLDEN_CARD_REWARD;
    present.item_proto_id = Configs::ID(what);
    present.items_count = amount;
  }
  ClubRoomMessageBattlePassReward Tell() {
    ClubRoomMessageBattlePassReward message;
    message.battle_pass_id = season.GetProto()->id;
    message.sender_id = 203;
    message.sender_name = "Gleb";
    return servers.Post(*servers.FindByName(CLUB), message);
  }
  void Take() {
    game.Press("bubble_club_battle_pass(Clone)/bubble_plate/green_btn");
    game.Step(0.2f);
  }

  BattlePass& season = RunSeason();
  const std::uint32_t item = Configs::ID("@m3/boosters/rocket");
  const std::int64_t rockets = game.inventory().GetTotalAmount(item);
};

TEST_F(APresent, CanBeTakenLaterWhenTheMailFailsAndHoldsUpNobody) {
  Give(2);
  game.gateway.Next<RPC_CLUB_GET_MAIL>(Mishap::LostReply());
  Tell();
  game.Step(12);
  game.Press("marks_tgl/mark_02");
  game.Step(1);
  game.gateway.Next<RPC_CLUB_GET_MAIL>(Mishap::Late(3));
  game.Press("marks_tgl/mark_01");
  game.Step(1);
  servers.Say(204, "Ого!");
  game.Step(1);
  EXPECT_EQ(Chat().back(), "Ого!");
  game.Step(3);
  Take();
  EXPECT_EQ(game.inventory().GetTotalAmount(item), rockets + 2);
}

TEST_F(APresent, CanBeTakenInTheSameVisitWhenTheMailFails) {
  Give(2);
  game.gateway.Next<RPC_CLUB_GET_MAIL>(Mishap::LostReply());
  Tell();
  game.Step(15);
  Take();
  EXPECT_EQ(game.inventory().GetTotalAmount(item), rockets + 2);
}

TEST_F(APresent, ComesOnceWhileTheyChat) {
  for (const std::uint32_t amount : {2u, 1u}) Give(amount);  // the second is left from the season before
  Give(4, "@m3/boosters/hammer");                            // and this one from an earlier one
  ClubRoomMessageBattlePassReward told = Tell();
  game.gateway.Push(told);
  game.Step(1);
  EXPECT_EQ(CountBubbles("bubble_club_battle_pass"), 1);
  Take();
  EXPECT_EQ(game.inventory().GetTotalAmount(item), rockets + 3);
  std::set<std::int64_t> shown;
  for (int i = 0; i < 2; ++i) {
    shown.insert(game.Await<UIBattlePassRewardBase>().reward.amount);
    game.Press("continue_btn");
    game.Step(1);
  }
  EXPECT_EQ(shown, (std::set<std::int64_t>{3, 4}));
  game.Kill();
  OpenClubs();
  EXPECT_EQ(game.inventory().GetTotalAmount(item), rockets + 3);
  EXPECT_EQ(game.root().clubs_hub->gifts.Count(), 0);
}

TEST_F(APresent, OfALaterVersionWaitsForTheUpdate) {
  Give(2, "@m3/boosters/of_a_later_version");
  Tell();
  game.Step(2);
  EXPECT_EQ(CountBubbles("bubble_club_battle_pass"), 0);
  Give(1);
  Tell();
  game.Step(2);
  Take();
  EXPECT_EQ(game.inventory().GetTotalAmount(item), rockets + 1);
  EXPECT_EQ(game.root().clubs_hub->gifts.Count(), 1);
}

TEST_F(APresent, IsSaidToComeNoMoreOnceTheSeasonHasEndedWhileTheyChat) {
  Give(2);
  Tell();
  game.Step(2);
  season.Info.status = EnumBattlePassStatus::Finished;
  Take();
  EXPECT_EQ(game.Text("club_dialog_pivot/dialog_anim/text"), "Сезон завершен");
}

TEST_F(Clubs, AreOfferedToWhoStillHasAPresentFromTheirLastOne) {
  servers.SendLife(203, "Gleb").gift_type = EnumClubGiftType::GOLDEN_CARD_REWARD;
  game.ComeHome();
  game.root().clubs_hub->CheckNewGifts().Forget();
  EXPECT_TRUE(game.StepUntil([&] { return game.root().clubs_hub->gifts.Count() == 1; }, 5));
  UIClubGifts::Open();
  game.Press("club_join/plate_anchor/plate/green_btn");
  game.Await<UIClubsHub>();
}

TEST_F(InAClub, TreatsEverybodyWhenTheyBuyTheSeasonsTicket) {
  BattlePass& season = RunSeason();
  PurchaseRequest bought;
  const std::vector<ItemAmount> ticket{IInventory::MakeItem(BattlePassExtensions::GetVipProtoId(season), 1)};
  bought.offer = std::make_shared<Offer>("ticket", 5, 0, "5 $", ticket, false);
  window().CloseSelf();
  game.ComeHome();
  BillingGameCallbacks::OnPurchase(bought);
  game.gateway.Next<RPC_CLUB_ROOM_POST>(Mishap::Late(3));
  EXPECT_TRUE(game.StepUntil([&] { return !game.gateway.Received<RPC_CLUB_ROOM_POST>().empty(); }, 90));
  game.Step(70);
  ASSERT_EQ(game.gateway.Received<RPC_CLUB_GIFT>().size(), 1u);
  EXPECT_EQ(game.gateway.Received<RPC_CLUB_GIFT>().front()->req.items_count, 1u);
  ASSERT_EQ(game.gateway.Received<RPC_CLUB_ROOM_POST>().size(), 1u);
  const auto* told =
      game.gateway.Received<RPC_CLUB_ROOM_POST>().front()->req.message.as<ClubRoomMessageBattlePassReward>();
  ASSERT_TRUE(told);
  EXPECT_EQ(told->battle_pass_id, season.GetProto()->id);
}

TEST_F(InAClub, LeavesTheServersAloneWhenThereIsNoClubToTellOfAPresent) {
  RunSeason();
  window().CloseSelf();
  game.ComeHome();
  ClubGiftsManager& gifts = *game.root().club_gifts_manager;
  gifts.ScheduleClubGift(servers.player_id, "Marta", EnumClubGiftType::GOLDEN_CARD_REWARD, 1, 1);
  game.gateway.Next<RPC_CLUB_ROOM_POST>(Mishap::LostRequest());
  ASSERT_TRUE(game.StepUntil([&] { return !game.gateway.Received<RPC_CLUB_GIFT>().empty(); }, 90));
  game.Step(1);
  servers.Leave(servers.player_id);
  const std::size_t before = game.gateway.Received<RPC_CLUB_GET_MEMBERSHIP>().size();
  game.Step(50);
  EXPECT_LT(game.gateway.Received<RPC_CLUB_GET_MEMBERSHIP>().size(), before + 8);
}

TEST(ClubGifts, KeepsAClaimedGiftUntilTheServersKnowAndTellsOfNewOnesOnce) {
  const auto gift = [](std::uint32_t id, bool claimed) {
    DataClubGift row;
    row.id = id;
    row.claimed = claimed;
    return row;
  };
  ClubGifts gifts;
  std::vector<std::int32_t> told;
  gifts.OnReceived.Add([&](std::int32_t amount) { told.push_back(amount); });
  gifts.SyncWithRemote({gift(1, false), gift(2, false), gift(3, true)});
  EXPECT_TRUE(gifts.ClaimOne(gift(1, false)));
  EXPECT_FALSE(gifts.ClaimOne(gift(1, false)));
  gifts.SyncWithRemote({gift(1, false), gift(2, true), gift(3, true)});
  EXPECT_EQ(gifts.Count(), 1);
  EXPECT_EQ(gifts.gifts.size(), 2u);
  gifts.SyncWithRemote({gift(1, true)});
  EXPECT_EQ(gifts.gifts.size(), 1u);
  EXPECT_EQ(told, std::vector{2});
}

}  // namespace
}  // namespace game
