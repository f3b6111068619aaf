/*
 * Plays events' shops, tracks and boxes in whole simulated games, and checks that rewards come
 * once, that pieces get their place, and that windows let the player go home. A test usually
 * builds a PlayedGame around one event, meets it, puts currency or items straight into the
 * inventory, and then drives the windows with Press, Step and Await. Kill and Restart stand
 * between the steps where the save matters. Prices, amounts and item names come from the game's
 * configuration, so a change there can call for a change here.
 */
#include <gtest/gtest.h>

#include <map>

#include "account/profile/player_profile.h"
#include "events/boards/ui_gvnt_quest_tasks.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/decor/ui_festive_decor_preview.h"
#include "events/decor/ui_geo_society_decor_auto_apply.h"
#include "events/gvnt_shop_walks.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/rewards/gvnt_reward_windows.h"
#include "events/rewards/ui_festive_milestone_reward.h"
#include "events/rewards/ui_gvnt_final_converted_reward.h"
#include "events/shop/ui_gvnt_decor_shop.h"
#include "events/shop/ui_gvnt_reward_track.h"
#include "events/ui/ui_gvnt_helper.h"
#include "progression/inventory/item_lists.h"
#include "records/events/currency_events.h"
#include "testing/game/event_at_home.h"
#include "testing/gateway/live_events_service.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"
#include "world/ui_markers_util.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

constexpr std::uint32_t ELEPHANT = std::uint32_t(EnumStock::GVNT_ELEPHANT);
constexpr std::uint32_t CANDYCANE = std::uint32_t(EnumStock::GVNT_CANDYCANE);

std::int64_t Has(PlayedGame& game, std::uint32_t item) {
  return game.inventory().GetTotalAmount(item);
}

// How a player comes to the next reward

void Earn(PlayedGame& game, const GvntBase& event) {
  // The whole price is added on top of what is there. The result is dereferenced, so there must be
  // a next reward.
  game.inventory().Add(*event.progress().GetNextRewardPrice());
}

// Makes a step for the table in ShowTheGiftsThatComeWithAPiece. The card's name is captured by
// value, because the step runs long after this call has returned.
auto BuyAt(std::string card) {
  return [card](PlayedGame& game, GvntBase& event) {
    Earn(game, event);
    event.ui_actions.Shop();
    game.Await<UIGvntQuestTasks>();
    game.Press(card + "/plate/btn_green");
  };
}

// Nothing is pressed here: with the price in the inventory, opening the main window has to be
// enough for the purchase.
void LetTheBoardBuy(PlayedGame& game, GvntBase& event) {
  Earn(game, event);
  event.ui_actions.Main();
}

void LetTheFieldPay(PlayedGame& game, GvntBase& event) {
  // The reward is copied, since the claim moves the progress on and the list is needed twice
  // below: for the inventory and for the sequence of windows.
  const std::vector<ItemAmount> reward = *event.progress().ClaimNextReward();
  game.inventory().Add(reward);
  event.ui_actions.NewRewardSeq(reward, {}, true);
}

// The purchase is cut short at four moments, then played to its end. The present of 150 must come
// once, whether a kill fell before it, during it or after it.
TEST(EventShops, SellAPieceAndGiveItsPresentOnceWhereverTheGameIsKilled) {
  PlayedGame game{WithEvent(EnumGvntType::SlaggersBirthday)};
  const std::uint32_t wreath = Configs::ID("@item/festive/wreath_harvest");
  MeetEvent(game, EnumGvntType::SlaggersBirthday);
  game.inventory().Add(ELEPHANT, 20);
  const std::int64_t money = game.Has(EnumStock::MONEY);
  game.Restart();

  const auto buy = [&] {
    MeetEvent(game, EnumGvntType::SlaggersBirthday).ui_actions.Shop();
    game.Await<UIGvntDecorShop>();
    // An earlier pass may have bought the wreath before its kill. Then the shop is just opened,
    // and has to make up for what is still owed.
    if (Has(game, wreath) > 0) return;
    game.Press("green_btn");
    game.Await<UIFestiveDecorBuy>();
    game.Press("buy_btn");
  };
  for (const float seconds : {0.1f, 1.0f, 3.0f, 6.0f}) {
    buy();
    game.Step(seconds);
    game.Kill();
    // The price is 15, so 20 elephants go with no wreath and 5 with one. Paying without getting
    // the piece, or getting it without paying, breaks the equation.
    EXPECT_EQ(Has(game, ELEPHANT), 20 - 15 * Has(game, wreath)) << seconds;
  }
  buy();
  game.Await<UIFestiveMilestoneRewardBase>();
  game.ComeHome();
  game.Restart();
  // The shop is opened once more after everything was given, to show that a further visit pays
  // nothing.
  MeetEvent(game, EnumGvntType::SlaggersBirthday).ui_actions.Shop();
  game.Step(6);
  EXPECT_EQ(Has(game, ELEPHANT), 5);
  EXPECT_EQ(Has(game, wreath), 1);
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 150);
}

// The piece goes straight into the inventory, with no purchase. Coming home must claim the step
// that belongs to it, and two more visits must leave the count at 1.
TEST(EventShops, GiveThePresentToWhoHasWonThePieceElsewhere) {
  for (const auto& [type, piece] : {std::pair{EnumGvntType::SlaggersBirthday, "@item/festive/wreath_harvest"},
                                    std::pair{EnumGvntType::FlowerFest, "@item/festive/wreath_lanterns"}}) {
    PlayedGame game{WithEvent(type)};
    MeetEvent(game, type);
    game.inventory().Add(Configs::ID(piece), 1);
    for (int visits = 0; visits < 3; ++visits) {
      game.Restart();
      game.ComeHome();
    }
    EXPECT_EQ(MeetEvent(game, type).progress().rewards_claimed, 1);
  }
}

// 85 canes reach the wreath and the figure but not the gate. The kills come later and later into
// the presentation, and the sum of money at the end shows whether a step was lost or paid twice.
TEST(EventShops, GiveEachStepOfATrackOnceWhereverTheGameIsKilled) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  MeetEvent(game, EnumGvntType::Christmas);
  game.inventory().Add(CANDYCANE, 85);
  const std::int64_t money = game.Has(EnumStock::MONEY);
  game.Restart();
  for (const float seconds : {0.1f, 2.0f, 4.0f, 8.0f}) {  // at home the track comes by itself
    game.Step(seconds);
    game.Kill();
  }
  MeetEvent(game, EnumGvntType::Christmas).ui_actions.Shop();
  // The last visit runs without a kill, so whatever the earlier ones left undone is finished by
  // now.
  game.Await<UIGvntDecorMilestones>();
  EXPECT_EQ(Has(game, Configs::ID("@item/festive/wreath_candles")), 1);
  EXPECT_EQ(Has(game, Configs::ID("@item/festive/figure_winter")), 1);
  EXPECT_EQ(Has(game, Configs::ID("@item/festive/gate_winter")), 0);
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 300);
  EXPECT_GE(MeetEvent(game, EnumGvntType::Christmas).progress().progress_last_seen, 80) << "the bar goes on from there";
}

TEST(EventShops, GiveWhatWasReachedAlsoAfterTheEnd) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  MeetEvent(game, EnumGvntType::Christmas);
  game.inventory().Add(CANDYCANE, 85);
  const std::int64_t money = game.Has(EnumStock::MONEY);
  // The event runs out while the game is shut, so the rewards have to be given at the next visits,
  // without its shop.
  game.Restart(3 * game.DAY);
  for (int visits = 0; visits < 3; ++visits) {
    game.ComeHome();
    game.Restart();
  }
  const auto& wreath = G::self->conf->Get<ProtoFestiveDecor>("@item/festive/wreath_candles");
  EXPECT_EQ(Has(game, wreath.id), 1);
  // Owning the wreath is not enough: it must also hang in its slot.
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(wreath.slot), &wreath);
  EXPECT_EQ(Has(game, Configs::ID("@item/festive/gate_winter")), 0);
  // This is a lower bound, where the test before asks for exactly 300, and so leaves room for what
  // else the end of the event may pay.
  EXPECT_GE(game.Has(EnumStock::MONEY), money + 300);
  EXPECT_EQ(Has(game, CANDYCANE), 0);
}

// Covers a piece alone, two pieces in one reward, and a dress, since the three may pass through
// different windows. Afterwards the search for new items must come back empty.
TEST(EventShops, ShowAPieceAsNewOnce) {
  const std::vector<std::string> rewards[] = {{"@item/festive/gate_winter"},
                                              {"@item/festive/wreath_candles", "@item/festive/figure_winter"},
                                              {"@item/dress/rire/harbor"}};
  for (const std::vector<std::string>& names : rewards) {
    PlayedGame game{WithEvent(EnumGvntType::Christmas)};
    GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
    std::vector<ItemAmount> reward;
    for (const std::string& name : names) reward.push_back(IInventory::MakeItem(Configs::ID(name), 1));
    // The configuration itself is changed through the reference, so that the dress belongs to a
    // step of the shop and the search below can come upon it.
    auto& money = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/lanterns/shop").milestones[2].reward;
    money.push_back(IInventory::MakeItem(Configs::ID("@item/dress/rire/harbor"), 1));  // before the gate
    game.inventory().Add(CANDYCANE, 10);
    game.inventory().Add(reward);
    event.ui_actions.NewRewardSeq(reward, {}, false);
    game.Step(2);
    // The window for clothes waits for a press, and appears for just some of these rewards.
    if (UI::Exists<UIGvntClothesReward>()) game.Press("continue_btn");
    game.ComeHome();
    std::int32_t index = 0;
    EXPECT_TRUE(GvntExtensions::FindNewClaimedDecorOrDress(event, event.hub, index).empty()) << names[0] << index;
  }
}

// The next game would wait for ever before it shows the house's buttons.
TEST(EventShops, LeaveNothingHeldBackWhenTheGameBeginsAnewAtAReward) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
  const ItemAmount gate = IInventory::MakeItem(Configs::ID("@item/festive/gate_winter"), 1);
  game.inventory().Add(gate);
  event.ui_actions.NewRewardSeq({gate}, {}, false);
  game.Await<UIFestiveDecorAutoApply>();
  // Without this check the last one would prove nothing, as the flag might not have been raised at
  // all.
  EXPECT_TRUE(UI::user_interaction_required_flag());
  game.root().RestartGame();
  EXPECT_FALSE(UI::user_interaction_required_flag());
}

TEST(EventShops, LeaveTheMarksInTheHouseWhereAPieceHasNoPlace) {
  PlayedGame game{WithEvent(EnumGvntType::DarkCastle21)};
  GvntBase& event = MeetEvent(game, EnumGvntType::DarkCastle21);
  UIMarkersUtil::Show();
  game.Await<UIGvntAreaMarker>();
  // This is a copy, so the impossible slot doesn't get into the configuration. The reference
  // passed on stays good, as the copy outlives the steps below.
  auto homeless = G::self->conf->Get<ProtoFestiveDecor>("@item/festive/gate_winter");
  homeless.slot = EnumFestiveDecorSlot(9999);
  bool has_ended = false;
  UIFestiveDecorAutoApply::Open(event, homeless, event.progress(), 5, [&] { has_ended = true; });
  game.Step(5);
  // The follow-up must run even though nothing could be placed, or the caller would wait in vain.
  EXPECT_TRUE(has_ended);
  EXPECT_TRUE(UI::Find<UIGvntAreaMarker>());
}

// The player has earned nothing here, so there is no progress to show, and the callback must still
// come within five seconds.
TEST(EventShops, ShowNoProgressForEver) {
  PlayedGame game{WithEvent(EnumGvntType::SlaggersBirthday)};
  GvntBase& event = MeetEvent(game, EnumGvntType::SlaggersBirthday);
  bool has_ended = false;
  event.ui_actions.MilestonesProgress([&] { has_ended = true; });
  game.Step(5);
  EXPECT_TRUE(has_ended);
}

// It would pay once more for what the player has. First it greets him.
TEST(EventShops, LeaveTheNextEventOfTheirKindAlone) {
  constexpr EnumGvntType kType = EnumGvntType::SlaggersBirthday;
  PlayedGame game({.level = 50, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(kType);
                   }});
  auto& servers = game.gateway.Get<LiveEventsService>();
  GvntBase& event = MeetEvent(game, kType);
  game.inventory().Add(Configs::ID("@item/festive/wreath_harvest"), 1);
  event.ui_actions.Shop();
  game.ComeHome();
  // The first event has given its present by now, so the sum noted next already includes it and
  // must not change again.
  EXPECT_EQ(event.progress().rewards_claimed, 1);
  const std::int64_t money = game.Has(EnumStock::MONEY);
  event.ui_actions.Shop();
  game.Press("view_btn");
  game.Await<UIFestiveDecorFullPreview>();
  servers.events.clear();
  // The new event is of the same kind but has another id, while the preview on the screen still
  // belongs to the old one.
  servers.Announce(kType).id = 2;
  // The hub learns of the change at a sync, hence the long limit. If it doesn't, the rest has no
  // meaning, so the test stops here.
  ASSERT_TRUE(game.StepUntil([] { return G::self->gvnt_hub->FindAvailable(kType)->info.id == 2; }, 70));
  game.Press("backwards_btn");
  game.Step(8);
  EXPECT_EQ(game.Has(EnumStock::MONEY), money);
  game.ComeHome();
}

// Which the event's configuration may add.
TEST(EventShops, LeadHomeFromTheStoriesAndPreviewsOfTheirEvents) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
  auto& conf = G::self->conf->Get<ConfGvntClaimingCurrency>(event.base_config.id);
  // Adds an ending story and two preview windows to the event. After each preview is opened, the
  // check that the game is not at home proves that it really came up.
  conf.cutscenes.outro_by_progress.emplace_back().id = Configs::ID("@cutscenes/events/honey");
  auto& windows = G::self->conf->Get<ConfGvntUIActions>(event.base_config.ui_actions);
  windows.dress_preview.ui_class = "UIGvntDressesPreview";
  windows.final_decor_preview.ui_class = "UIGvntFinalDecorPreview";
  event.ui_actions.DressPreview({&G::self->conf->Get<ProtoDress>("@item/dress/rire/lanterns")}, {});
  game.Step(3);
  EXPECT_FALSE(game.IsAtHome());
  game.ComeHome();
  event.ui_actions.FinalDecorPreview({});
  game.Step(3);
  EXPECT_FALSE(game.IsAtHome());
  game.ComeHome();
  // Two days later the event is over. The outro may need more than one return home, so there are
  // three.
  game.MoveCalendar(2 * game.DAY);
  for (int i = 0; i < 3; ++i) game.ComeHome();
  EXPECT_TRUE(event.progress().HasSeenOutro());
}

// A milestone of a shop may come before the player has bought that much.
TEST(EventShops, PlaceAPieceHoweverItWasWon) {
  PlayedGame game{WithEvent(EnumGvntType::SlaggersBirthday)};
  GvntBase& event = MeetEvent(game, EnumGvntType::SlaggersBirthday);
  const auto& gate = G::self->conf->Get<ProtoFestiveDecor>("@item/festive/gate_winter");
  // The gate is owned although no step of the shop has been claimed, and the placing window must
  // accept that.
  game.inventory().Add(gate.id, 1);
  UIFestiveDecorAutoApply::Open(event, gate, event.progress(), 5, {});
  game.Await<UIFestiveDecorAutoApply>();
  game.Press("buy_btn");
  game.ComeHome();
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(gate.slot), &gate);
}

// Whichever of the shelf's pieces a flower has brought first.
TEST(EventShops, PlaceForNothingWhatThePlayerHas) {
  PlayedGame game{WithEvent(EnumGvntType::FlowerFest)};
  GvntBase& event = MeetEvent(game, EnumGvntType::FlowerFest);
  const auto& gate = G::self->conf->Get<ProtoFestiveDecor>("@item/festive/gate_lanterns");
  game.inventory().Add(EnumStock::GVNT_FLOWER, 50);
  game.inventory().Add(gate.id, 1);
  // The first reward is claimed and marked as seen, so that the shop opens past it and offers the
  // gate as new.
  event.progress().ClaimNextReward();
  event.progress().UpdateLastSeenProgress(1);
  event.ui_actions.Shop();
  game.Press("new_btn");
  game.Await<UIFestiveDecorBuy>();
  game.Press("buy_btn");
  game.ComeHome();
  // All 50 flowers are still there and the gate is there once: the button has placed it and not
  // sold it again.
  EXPECT_EQ(game.Has(EnumStock::GVNT_FLOWER), 50);
  EXPECT_EQ(Has(game, gate.id), 1);
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(gate.slot), &gate);
}

TEST(EventShops, PlaceAtTheNextVisitWhatAKillHasLeft) {
  const std::pair<EnumGvntType, const char*> pieces[] = {{EnumGvntType::Christmas, "@item/festive/wreath_candles"},
                                                         {EnumGvntType::Easter21, "@item/festive/wreath_mail"},
                                                         {EnumGvntType::FlowerFest, "@item/festive/wreath_lanterns"}};
  for (const auto& [type, name] : pieces) {
    PlayedGame game{WithEvent(type)};
    GvntBase& event = MeetEvent(game, type);
    // Claiming the step and adding the piece without opening a window makes the state that a kill
    // between the gift and the placing leaves behind.
    event.progress().ClaimNextReward();
    game.inventory().Add(Configs::ID(name), 1);
    if (type == EnumGvntType::Christmas) game.inventory().Add(CANDYCANE, 20);  // which it has cost
    game.Restart();
    game.ComeHome();
    const auto& piece = G::self->conf->Get<ProtoFestiveDecor>(name);
    EXPECT_EQ(FestiveDecorState::GetSelectedDecor(piece.slot), &piece) << int(type);
  }
}

TEST(EventShops, ArePaidInTheirSecondCurrencyWhenTheTrackIsComplete) {
  constexpr EnumStock BLUE = EnumStock::GVNT_CANDYCANE_SPECIAL;
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
  game.inventory().Add(CANDYCANE, 120);
  // Claims until nothing is left, which makes the track complete. From then on a won level pays in
  // the other currency, and the 120 canes stay untouched.
  while (event.progress().ClaimNextReward()) {
  }
  game.WinLevel();
  EXPECT_GT(game.Has(BLUE), 0);
  EXPECT_EQ(Has(game, CANDYCANE), 120);
  event.Finish();
  EXPECT_EQ(game.Has(BLUE) + Has(game, CANDYCANE), 0) << "or else the next one would be complete when it begins";
}

// The victory window shows what the level has paid.
TEST(EventShops, NameTheirFirstCurrencyUntilTheLastRewardIsClaimed) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
  // The track takes 120, so 119 leaves exactly the last reward open. The level then wins more than
  // was missing, but nobody has claimed yet, so the first currency must still be named.
  game.inventory().Add(CANDYCANE, 119);
  while (event.progress().ReachesNextReward()) event.progress().ClaimNextReward();
  game.OpenLevel();
  game.WinOnBoard();
  EXPECT_GT(Has(game, CANDYCANE), 119);
  EXPECT_EQ(dynamic_cast<const IGvntWithCollectionCurrency&>(event).GetCollectionCurrency(), CANDYCANE);
}

// The rest of the reward waits for them.
TEST(EventShops, GoOnAfterTheCardsOfACollection) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
  const std::vector<ItemAmount> reward{IInventory::MakeItem(Configs::ID("@item/festive/wreath_candles"), 1),
                                       IInventory::MakeItem(std::uint32_t(EnumStock::COLLECTION_CARD), 1)};
  game.inventory().Add(reward);
  bool has_ended = false;
  // A piece and a card come in one reward. The callback has to run after both, and the interaction
  // hold must be gone by then.
  event.ui_actions.NewRewardSeq(
      reward, [&] { has_ended = true; }, false);
  game.Step(2);
  game.ComeHome();
  EXPECT_TRUE(has_ended);
  EXPECT_FALSE(UI::RequiresUserInteraction());
}

TEST(EventShops, GiveADailyBoxOnceWhereverTheGameIsKilled) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  // Brings the track to its end and marks that as seen, so that the shop of boxes can open. It can
  // be called after each kill: with nothing left to claim, the loop ends at once.
  const auto complete = [&]() -> GvntBase& {
    GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
    while (event.progress().ClaimNextReward()) {
    }
    event.progress().SetSeenComplete(true);
    return event;
  };
  MeetEvent(game, EnumGvntType::Christmas);
  game.inventory().Add(CANDYCANE, 120);  // for all that the track gives
  complete();
  game.inventory().Add(std::uint32_t(EnumStock::GVNT_CANDYCANE_SPECIAL), 25);  // for the first of its boxes
  const std::int64_t money = game.Has(EnumStock::MONEY);
  game.Restart();
  for (const float seconds : {0.5f, 3.0f, 5.0f}) {
    complete().ui_actions.SpecialShop();
    game.Step(seconds);
    game.Kill();
  }
  complete().ui_actions.SpecialShop();
  game.Step(6);
  game.ComeHome();
  // Four visits, three of them killed, must add up to one box of 100.
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 100);
}

TEST(EventShops, ShowAfterTheEndWhatTheLastLevelHasEarned) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  // The game stays shut until a minute after the end, with enough canes for the whole track.
  const std::uint32_t away = MeetEvent(game, EnumGvntType::Christmas).SecondsLeft() + 60;
  game.inventory().Add(CANDYCANE, 120);
  const auto is_shown = [] { return UI::Exists<UIGvntFinalConvertedReward>(); };
  game.Restart(away);
  // ComeHomeUnless gives false when the condition stops it on the way, so this line demands that
  // the window appears.
  EXPECT_FALSE(game.ComeHomeUnless(is_shown));
  game.ComeHome();
  for (const char* item : {"@item/dress/rire/lanterns", "@item/avatar/lanterns", "@item/festive/gate_winter"})
    EXPECT_EQ(Has(game, Configs::ID(item)), 1) << item;
}

TEST(EventShops, OpenTheBoxesThatWereShutWhenTheEventEnded) {
  for (const auto& [type, box] : {std::pair{EnumGvntType::Pirate21, "@gvnt/quest_events/box_small"},
                                  std::pair{EnumGvntType::Christmas22, "@gvnt/field_box_1"}}) {
    PlayedGame game{WithEvent(type)};
    const std::uint32_t away = MeetEvent(game, type).SecondsLeft() + 60;
    game.inventory().Add(Configs::ID(box), 3);
    game.Restart(away);
    game.ComeHome();
    // Of the three boxes two are opened at the first visit, which leaves 1, and the last one
    // follows after a restart.
    EXPECT_EQ(Has(game, Configs::ID(box)), 1) << "no more at once";
    game.Restart();
    game.ComeHome();
    EXPECT_EQ(Has(game, Configs::ID(box)), 0) << box;
  }
}

TEST(EventShops, EndWithWhatTheGuidesPromise) {
  {
    PlayedGame game{WithEvent(EnumGvntType::Christmas)};
    MeetEvent(game, EnumGvntType::Christmas);
    // 110 falls short of the last step at 120, and 35 more makes 145, so the surplus must do no
    // harm.
    for (const int amount : {110, 35}) {  // the last level wins more than was missing
      game.inventory().Add(CANDYCANE, amount);
      game.Restart();
      game.ComeHome();
    }
    const auto& dress = G::self->conf->Get<ProtoDressFestive>("@item/dress/rire/lanterns");
    EXPECT_EQ(Has(game, Configs::ID("@item/avatar/lanterns")), 1);
    // The dress must be worn, not merely owned.
    EXPECT_EQ(G::self->equipment_manager->GetStoredDress(std::uint32_t(dress.character)), &dress);
  }
  PlayedGame game{WithEvent(EnumGvntType::SlaggersBirthday)};
  MeetEvent(game, EnumGvntType::SlaggersBirthday);
  game.inventory().Add(ELEPHANT, 90);
  // Each round buys the next piece from the shop, and the cake comes with the third. The return
  // home between them lets the placing and the present finish.
  for (int pieces = 0; pieces < 3; ++pieces) {
    MeetEvent(game, EnumGvntType::SlaggersBirthday).ui_actions.Shop();
    game.Press("green_btn");
    game.Await<UIFestiveDecorBuy>();
    game.Press("buy_btn");
    game.ComeHome();
  }
  const auto& cake = G::self->conf->Get<ProtoFestiveDecor>("@item/festive/figure_cake");
  EXPECT_EQ(Has(game, cake.id), 1);
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(cake.slot), &cake);
}

TEST(EventShops, PlaceAPieceAmongThoseThatAreThere) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  GvntBase& event = MeetEvent(game, EnumGvntType::Christmas);
  for (const char* piece : {"@item/festival/picnic", "@item/festival/balloon"})
    game.inventory().Add(Configs::ID(piece), 1);
  // The pieces need a zone with this theme to stand in. Just the picnic is placed through the
  // window, but the balloon has to be visible as well.
  G::self->festival_zones->GrantThemes({Configs::ID("@festival/theme/fair")});
  const auto& picnic = G::self->conf->Get<ProtoGeoSocietyDecor>("@item/festival/picnic");
  UIGeoSocietyDecorAutoApply::Open(event, picnic, event.progress(), 0, {});
  game.Await<UIGeoSocietyDecorAutoApply>();
  game.Press("buy_btn");
  game.ComeHome();
  for (const char* piece : {"picnic", "balloon"}) EXPECT_TRUE(game.IsShown(piece)) << piece;
}

TEST(EventShops, PresentOnTheirTrackWhatAKillHasLeft) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas22)};
  // The step is claimed and its item given, but no window has shown it. The first way home must be
  // interrupted by the presentation, and the second must not.
  MeetEvent(game, EnumGvntType::Christmas22).progress().ClaimNextReward();
  game.inventory().Add(Configs::ID("@item/festival/lantern_table"), 1);
  game.Restart();
  const auto is_presented = [] { return UI::Exists<UIGeoSocietyDecorAutoApply>(); };
  EXPECT_FALSE(game.ComeHomeUnless(is_presented));
  game.ComeHome();
  EXPECT_TRUE(game.ComeHomeUnless(is_presented)) << "once";
}

TEST(EventShops, ShowTheGiftsThatComeWithAPiece) {
  const struct {
    EnumGvntType type;
    int rewards_before;
    std::function<void(PlayedGame&, GvntBase&)> take;
  } pieces[] = {
      {EnumGvntType::Pirate21, 1, BuyAt("card_02")},   {EnumGvntType::Pirate21, 4, BuyAt("card_05")},
      {EnumGvntType::DarkCastle21, 1, LetTheBoardBuy}, {EnumGvntType::DarkCastle21, 3, LetTheBoardBuy},
      {EnumGvntType::Easter21, 2, LetTheFieldPay},
  };
  for (const auto& [type, rewards_before, take] : pieces) {
    SCOPED_TRACE(std::to_string(int(type)) + " after " + std::to_string(rewards_before));
    PlayedGame game{WithEvent(type)};
    GvntBase& event = MeetEvent(game, type);
    for (int i = 1; i <= rewards_before; ++i) {
      // Earlier steps are given and marked as seen, so that they don't open windows of their own
      // before the one under test. The marks count from 1, like the number of rewards claimed.
      game.inventory().Add(*event.progress().ClaimNextReward());
      event.progress().SetItemSeen(i, true);
    }
    // The reward has to be read before take, which claims it and moves the progress on.
    const std::vector<ItemAmount> reward = *event.progress().GetNextReward();
    take(game, event);
    const auto is_shown = [] { return UI::Exists<UIFestiveMilestoneRewardBase>(); };
    const auto is_placed = [] { return UI::Exists<UIFestiveDecorAutoApply>(); };
    // Either window may come first, depending on the event. If it is the placing, a press leads on
    // to the gifts.
    game.StepUntil([&] { return is_shown() || is_placed(); }, 30);
    if (is_placed()) game.Press("buy_btn");
    const std::vector<ItemAmount> gifts = game.Await<UIFestiveMilestoneRewardBase>().other;
    // The gift is the last item of the reward. The piece itself has had its own presentation and
    // must not be listed again.
    EXPECT_TRUE(AreEqual(gifts, {reward.back()}));
    game.ComeHome();
  }
}

// What the player has chosen instead stays.
TEST(EventShops, TakeBackNothingElse) {
  PlayedGame game{WithEvent(EnumGvntType::Christmas)};
  const auto& other = G::self->conf->Get<ProtoFestiveDecor>("@item/festive/wreath_winter");
  for (const char* item : {"@item/festive/wreath_winter", "@item/festive/wreath_candles", "@item/avatar/lanterns"})
    game.inventory().Add(Configs::ID(item), 1);
  // The player wears another wreath and avatar than the shop's, so taking the shop's items back
  // has no reason to touch either choice.
  FestiveDecorState::SetSelectedDecor(other.slot, other.id, false);
  G::self->player_profile->SelectAvatar(EnumPlayerAvatar::CharacterHill);
  UIGvntHelper::ResetShop(Configs::ID("@gvnt/lanterns/shop"));
  EXPECT_EQ(Has(game, Configs::ID("@item/festive/wreath_candles")) + Has(game, Configs::ID("@item/avatar/lanterns")),
            0);
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(other.slot), &other);
  EXPECT_EQ(G::self->player_profile->avatar, EnumPlayerAvatar::CharacterHill);
}

// An event that begins takes back what its shop gives.
TEST(EventShops, HavePiecesOfTheirOwn) {
  PlayedGame game;
  std::map<std::uint32_t, std::string> shops;
  const auto note = [&](const ConfGvntDecorShop& shop) {
    const auto compare = [&](std::int32_t, std::uint32_t piece, std::uint32_t, std::int64_t) {
      // emplace keeps the first shop noted for a piece. If a second shop gives the same piece, the
      // stored name differs from its own and the check names the piece.
      EXPECT_EQ(shops.emplace(piece, shop.strid).first->second, shop.strid) << G::self->conf->StrID(piece);
      return true;
    };
    GvntExtensions::ForeachAllItems(shop, *G::self->conf, compare, 0, {&ProtoFestiveDecor::TABLE});
  };
  G::self->conf->Foreach<ConfGvntDecorShop>(note);
  // Makes sure that the walk has really found pieces, as an empty one would pass the check above.
  EXPECT_GE(shops.size(), 13u);
}

TEST(EventShops, CloseWhenTheirEventEnds) {
  for (const EnumGvntType type : {EnumGvntType::SlaggersBirthday, EnumGvntType::Christmas, EnumGvntType::FlowerFest}) {
    PlayedGame game{WithEvent(type)};
    GvntBase& event = MeetEvent(game, type);
    event.ui_actions.Shop();
    game.Step(2);
    // The calendar jumps past the end while the shop is open. The window has to give way without
    // leaving something behind that blocks the way home.
    game.MoveCalendar(3 * game.DAY);
    game.Step(5);
    game.ComeHome();
    EXPECT_TRUE(game.IsAtHome());
  }
}

}  // namespace
}  // namespace game
