/*
 * Drives the mail through a played game with a staged server: a test posts gifts, orders or codes
 * to the gateway, fetches them, presses the mail icon or calls the automatic handling, and then
 * checks the balance or what still waits. Restarting or killing the game and fetching the same
 * rows again shows whether an outcome was kept in the save, because the gateway goes on listing
 * what was posted. A few tests build Pendings or News alone and hand them rows directly, which
 * works because those rows need no running game to be judged.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/canvas/canvas.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/inventory/inventory.h"
#include "progression/mail/letters_manager.h"
#include "progression/mail/news.h"
#include "progression/mail/pendings.h"
#include "progression/mail/pendings_handling.h"
#include "progression/mail/promo_code_manager.h"
#include "progression/mail/ui_mail.h"
#include "records/net/service_calls.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "shop/billing/billing.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/updates.h"
#include "testing/gateway/mail_service.h"
#include "testing/heard_events.h"
#include "ui/ui.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_marker.h"

namespace game {
namespace {

// The balance starts at zero, so a test can compare it with exactly the sum that was paid, and a
// second payment of the same thing would show.
const GameState ONLINE{.level = 6, .stock = {{EnumStock::MONEY, 0}}, .knows_everything = true, .with_server = true};

// Runs one Sync to its end by stepping the game. The task stays in a local until it is done, and a
// fetch that doesn't finish fails here instead of in a later expectation.
void FetchPendings(PlayedGame& game) {
  const Task<void> sync = game.root().pendings->Sync(*game.root().server_api);
  game.Require(game.StepUntil([&] { return sync.IsDone(); }), "The pendings do not come");
}

// Waits for the window before going home, so that the letter has really been opened when the
// caller looks at the balance.
void ReadMail(PlayedGame& game) {
  game.Press("post_anim/post_icon");
  game.Await<UIMail>();
  game.ComeHome();
}

// Rows 0 to 3 share tag 9, and rows 4 and 5 have none, so three groups wait at first. The first
// round takes three tagged rows, and the fourth then leads its group, which keeps the count at 3.
// After that the two untagged rows go one by one.
TEST(Pendings, GroupsHoldThreeAndHandledRowsHideNothing) {
  std::vector<DataPending> rows(6);
  for (std::uint32_t i = 0; i < rows.size(); ++i) {
    rows[i].id = i;
    rows[i].tag = i < 4 ? 9 : 0;
  }
  Pendings pendings;
  pendings.Update(rows);
  std::string story;
  // Ends when no group is found. Each round must settle what it has found, or the same group would
  // be returned again for ever. The count is written down before the group is settled.
  for (std::vector<DataPending> group; pendings.TryFindFirstPendings(EnumPendingPurpose::RewardLetter, group);) {
    story += std::to_string(pendings.CountPendings()) + ":" + std::to_string(group.size()) + " ";
    pendings.ReceivePendings(group, EnumPendingStatus::Complete);
  }
  EXPECT_EQ(story, "3:3 3:1 2:1 1:1 ");
}

// Both rows carry tag 9, but a group needs the same purpose as well. If the tag alone decided, the
// waiting order at index 0 would make the gift behind it look like a follower, and the count would
// be 0.
TEST(Pendings, AnOrderThatWaitsHidesNoGiftWithItsTag) {
  std::vector<DataPending> rows(2);
  for (std::uint32_t i = 0; i < rows.size(); ++i) rows[i].id = i, rows[i].tag = 9;
  rows[0].purpose = EnumPendingPurpose::RestorePaymentBySKU;
  Pendings pendings;
  pendings.Update(rows);
  EXPECT_EQ(pendings.CountPendings(EnumPendingPurpose::RewardLetter), 1u);
}

TEST(Pendings, WhatTheServerSendsAgainPaysOnce) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  auto& mail = game.gateway.Get<MailService>();
  // An unknown text holds back a link but not a gift, so this one still has to be shown and paid.
  mail.PostGift(EnumStock::MONEY, 500).text_config = "@of/a/later/version";
  // The same row twice in one answer has the same id and player, and Update must merge the copies
  // into one. Otherwise the balance would be 1030 in place of 530.
  mail.pendings.push_back(mail.pendings[0]);
  mail.PostGift(EnumStock::MONEY, 30).purpose = EnumPendingPurpose::RewardForVip;
  FetchPendings(game);
  EXPECT_EQ(game.root().letters_manager->GetLettersCount(), 1u);
  ReadMail(game);
  game.Press("post_vip_anim/post_icon");
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), 530);

  // The gateway still lists the rows as pending after the restart. The count stays 0 because the
  // settled status from the save wins over the server's.
  game.Restart();
  FetchPendings(game);
  game.ComeHome();
  EXPECT_EQ(game.root().pendings->CountPendings(), 0u);
  EXPECT_EQ(game.Has(EnumStock::MONEY), 530);
}

// One press pays three gifts. The cards must not remain in the stock as an amount, and the two
// boxes must turn into two hammers without being left in the inventory themselves.
TEST(Pendings, CardsAndBoxesAreOpened) {
  PlayedGame game({.level = 25, .knows_everything = true, .with_server = true});
  game.ComeHome();
  const std::uint32_t box = Configs::ID("@season/box/small");
  const std::int64_t hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  auto& mail = game.gateway.Get<MailService>();
  mail.PostGift(EnumStock::COLLECTION_CARD, 2, 1);
  mail.PostGift(EnumStock::COLLECTION_CARD, 1, 1);
  mail.PostGift(EnumStock(box), 2, 1);
  FetchPendings(game);
  game.Press("post_anim/post_icon");
  game.Await<UIMail>();
  game.Press("green_btn");
  game.Await<UICollectionGainCards>();
  EXPECT_EQ(game.Has(EnumStock::COLLECTION_CARD), 0);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 2);
  EXPECT_EQ(game.inventory().GetTotalAmount(box), 0);
  game.ComeHome();
}

// At this level the cards are kept in the stock unopened. They must still be there after a
// restart, both of them, instead of being lost for want of an album.
TEST(Pendings, CardsWaitUntilThePlayerHasAlbums) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  game.gateway.Get<MailService>().PostGift(EnumStock::COLLECTION_CARD, 2);
  FetchPendings(game);
  ReadMail(game);
  game.Restart();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::COLLECTION_CARD), 2);
}

TEST(Pendings, OrdersThatCannotBeCarriedOutAreRejectedAndDoNotStopOthers) {
  using enum EnumPendingPurpose;
  // The complaint is a part of the expected log line, not the whole. Level number 0 becomes index
  // -1. The number 1e30 fits no field of 32 bits, is read as 0 and ends in the same complaint
  // instead of an overflowing cast.
  const struct {
    EnumPendingPurpose purpose;
    const char *payload, *complaint;
  } cases[] = {
      {ForceApplyMigration, "[", "ForceApplyMigration: Invalid JSON payload (payload: [)"},
      {RewindM3MainSequence, R"({"level_number": 0})", "invalid level index -1"},
      {RewindM3MainSequence, R"({"level_number": 1e30})", "invalid level index"},
      {RestorePaymentBySKU, R"({"sku": "none"})", "failed to find an offer for SKU none"},
      {RestorePaymentBySKU, R"({"sku": "games.oakhollow.brellwick.prolong"})", "nothing is sold any more for SKU"},
      {ForceSpecialOffer, R"({"action": "pause"})", "unsupported action pause"},
      {RewindStoryToQuest, "{}", "neither quest id nor quest strid"},
      {RewindStoryToQuest, R"({"quest_id": 5})", "Failed to retrieve quest by id 5"},
      {RewindStoryToQuest, R"({"quest_strid": "@quest/to_be_continued"})", "doesn't seem to belong to the story"},
  };
  PlayedGame game(ONLINE);
  game.ComeHome();
  auto& mail = game.gateway.Get<MailService>();
  std::string log;
  // The logger keeps just the last line, so a case is compared with its own complaint and not with
  // that of an earlier one.
  PendingsHandling::SetLogger([&](const std::string& line) { log = line; });
  for (const auto& one : cases) {
    mail.Post(one.purpose, one.payload);
    // Rows are handed over without a fetch, so the game takes no step in which it could handle the
    // order before the call below. Rows from earlier cases are in the list again, but their
    // rejection stands.
    game.root().pendings->Update(mail.pendings);
    EXPECT_FALSE(PendingsHandling::ReceiveAutomatic());
    EXPECT_NE(log.find(one.complaint), log.npos) << log;
  }
  // The logger refers to a local of this test and must not outlive it. Without a logger the
  // handling keeps quiet.
  PendingsHandling::SetLogger(nullptr);

  // The offer isn't running yet, so the order is completed without being passed to the scheduler.
  // If it were stored there, it would end the run that is staged next.
  mail.Post(ForceSpecialOffer, R"({"action": "finish", "strid": "@marketing/offer/sofa"})");
  game.root().pendings->Update(mail.pendings);
  EXPECT_TRUE(PendingsHandling::ReceiveAutomatic());
  const SpecialOffer& sofa = StagedOffers::Run("sofa");
  game.Step(3);
  EXPECT_TRUE(sofa.IsRunning()) << "it was the last run that had to end";

  // Nothing calls the automatic handling here. Stepping the game has to pick the orders up by
  // itself, bring the player to level 3 and leave nothing waiting.
  mail.Post(ForceApplyMigration, "");
  mail.Post(RewindM3MainSequence, R"({"level_number": 3})");
  EXPECT_TRUE(game.StepUntil([&] { return game.level() == 3; }, 45));
  EXPECT_EQ(game.root().pendings->CountPendings(), 0u);
}

// The order is saved as completed before the restart it asks for. If it weren't, the second fetch
// would find it waiting again, and the game would restart without end.
TEST(Pendings, AForcedMigrationRestartsTheGameOnce) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  game.gateway.Get<MailService>().Post(EnumPendingPurpose::ForceApplyMigration, "{}");
  FetchPendings(game);
  EXPECT_TRUE(PendingsHandling::ReceiveAutomatic());
  ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::TitleScreen; }, 60));
  FetchPendings(game);
  EXPECT_EQ(game.root().pendings->CountPendings(), 0u);
}

// The two payments share tag 9, as rows of one group would, yet they stand for different goods.
// Settling them together by the verdict on the first would lose the second pack.
TEST(Pendings, RestoredPaymentsWaitForTheStoreAndEachPaysOnce) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  std::int64_t paid_for = 0;
  for (const int i : {0, 1}) {
    const OfferPtr pack = game.root().billing->offers->AllOffers().at(std::size_t(i));
    auto& mail = game.gateway.Get<MailService>();
    mail.Post(EnumPendingPurpose::RestorePaymentBySKU, R"({"sku": ")" + pack->sku + R"("})").tag = 9;
    paid_for += pack->GetHardCurrencyAmount();
  }
  FetchPendings(game);
  // With the offers withdrawn a product can't be found. The call must leave both rows waiting,
  // since a rejection would be final even after the offers are back.
  game.root().billing->WithdrawOffers();
  EXPECT_FALSE(PendingsHandling::ReceiveAutomatic());
  game.root().billing->RefreshOffers();
  for (int payment = 0; payment < 2; ++payment) EXPECT_TRUE(PendingsHandling::ReceiveAutomatic());
  // A kill leaves just what has been saved so far. Both payments must be in that save along with
  // their goods, so the same rows bring nothing the second time.
  game.Kill();
  FetchPendings(game);
  game.ComeHome();
  EXPECT_FALSE(PendingsHandling::ReceiveAutomatic());
  EXPECT_EQ(game.Has(EnumStock::MONEY), paid_for);
}

// Looks for a save that marks the payment as done before the goods are there. Such a save would
// make the next start skip the row, and the player would be left without the pack.
TEST(Pendings, ARestoredPaymentIsNotSavedAsDoneWithoutItsGoods) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  const OfferPtr pack = game.root().billing->offers->AllOffers().at(0);
  game.gateway.Get<MailService>().Post(EnumPendingPurpose::RestorePaymentBySKU, R"({"sku": ")" + pack->sku + R"("})");
  FetchPendings(game);
  {
    // Saves are forbidden at the moment the goods reach the inventory, so the last save that can
    // survive the kill is one from before that. The block ends the subscription before the game is
    // killed.
    const Subscription death = game.inventory().GetEventsHandler().OnEvent.Subscribe(
        [&](const auto&) { game.root().game_data->ForbidSaves(); });
    EXPECT_TRUE(PendingsHandling::ReceiveAutomatic());
  }
  game.Kill();
  FetchPendings(game);
  game.ComeHome();
  // The result isn't checked, because the game may have handled the order by itself on the way
  // home. What counts is that the pack is paid once in total.
  PendingsHandling::ReceiveAutomatic();
  EXPECT_EQ(game.Has(EnumStock::MONEY), pack->GetHardCurrencyAmount());
}

// The place to go back to is taken from another game that starts at level 3. That game is
// destroyed at the end of the lambda, before the one under test is made.
TEST(Pendings, TheStoryIsRewoundOnce) {
  const std::uint32_t earlier_quest = [] {
    PlayedGame game({.level = 3, .knows_everything = true});
    return game.root().quests()->GetActiveAt(0).conf->id;
  }();
  PlayedGame game(ONLINE);
  game.ComeHome();
  game.gateway.Get<MailService>().Post(EnumPendingPurpose::RewindStoryToQuest,
                                       R"({"quest_id": )" + std::to_string(earlier_quest) + "}");
  FetchPendings(game);
  EXPECT_TRUE(PendingsHandling::ReceiveAutomatic());
  // The restart has merely been queued, and no step follows it. The rewind must therefore take
  // effect at the next start from what was already stored.
  game.Kill();
  FetchPendings(game);
  EXPECT_EQ(game.root().pendings->CountPendings(), 0u);
  EXPECT_EQ(game.root().quests()->GetActiveAt(0).conf->id, earlier_quest);
}

TEST(PromoCodes, AreRetriedAfterAMinuteAndAnErrorLeavesTheRewardWaiting) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  game.gateway.Get<MailService>().IssueCode("PARCEL", Configs::ID("@item/box/promo"), 3);
  game.gateway.Next<RPC_PROMO_CODE_REDEEM>(Mishap::LostRequest());
  UAPromoCodeManager& codes = *game.root().promo_codes;
  // Moves the clock first and then steps, so that a retry that has become due can be sent and
  // answered before the status is read.
  const auto status_after = [&](std::int64_t seconds) {
    game.MoveCalendar(seconds);
    game.Step(2);
    return codes.HistoryGetAt(0).status;
  };
  codes.ProcessPromocode("PARCEL");
  EXPECT_EQ(status_after(0), EnumPromoCodeStatus::ERR_SYSTEM);
  // After 50 seconds the code still rests. Ten more make the full minute, and the repeated request
  // goes through.
  EXPECT_EQ(status_after(50), EnumPromoCodeStatus::ERR_SYSTEM);
  EXPECT_EQ(status_after(10), EnumPromoCodeStatus::OK_REDEEMED);
  codes.ProcessPromocode("PARCEL");
  EXPECT_EQ(status_after(0), EnumPromoCodeStatus::ERR_ALREADY_REDEEMED_YOU);
  game.gateway.Next<RPC_PROMO_CODE_REDEEM>(Mishap::LostRequest());
  codes.ProcessPromocode("PARCEL");
  EXPECT_EQ(status_after(0), EnumPromoCodeStatus::ERR_SYSTEM);
  // The clock goes back by half an hour. A wait measured against the old time would last about 31
  // minutes, so the retry must not depend on the clock moving forward.
  EXPECT_EQ(status_after(-30 * 60), EnumPromoCodeStatus::ERR_ALREADY_REDEEMED_YOU) << "the clock was ahead";

  game.Restart();
  game.ComeHome();
  // The three boxes are worth 300 coins together. The failed attempts after the first success must
  // neither take that reward away nor add a second one.
  EXPECT_EQ(game.Has(EnumStock::MONEY), 300);
  EXPECT_EQ(game.root().letters_manager->GetLettersCount(), 0u);
}

TEST(PromoCodes, ThatTheServersHaveAcceptedOutliveAKill) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  game.gateway.Get<MailService>().IssueCode("COINS", std::uint32_t(EnumStock::MONEY), 40);
  UAPromoCodeManager& codes = *game.root().promo_codes;
  codes.ProcessPromocode("COINS");
  // The kill has to fall between the server's acceptance and the payment, so the test waits for
  // exactly that state.
  ASSERT_TRUE(game.StepUntil([&] { return codes.IsRewardWaiting("COINS"); }));
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), 40);

  // The code is issued anew, so the server accepts it a second time. Two requests are received,
  // but the reward for this code has been paid already and the balance stays at 40.
  game.gateway.Get<MailService>().IssueCode("COINS", std::uint32_t(EnumStock::MONEY), 40);
  game.root().promo_codes->ProcessPromocode("COINS");
  game.Step(5);
  game.Restart();
  game.ComeHome();
  EXPECT_EQ(game.gateway.Received<RPC_PROMO_CODE_REDEEM>().size(), 2u);
  EXPECT_EQ(game.Has(EnumStock::MONEY), 40) << "they have accepted it twice";
}

TEST(Letters, WithGiftsOrLinksOfALaterVersionWaitForIt) {
  PlayedGame game(ONLINE);
  // Stands in for an older configuration: the booster boxes are taken out of it, and the restart
  // makes the game load it that way.
  game.update = TakeAway<ProtoBoosterBox>;
  game.Restart();
  game.ComeHome();
  const std::uint32_t box = Configs::ID("@item/box/promo");
  auto& mail = game.gateway.Get<MailService>();
  mail.PostGift(EnumStock(box), 1);
  // No configuration has this text, so the link waits in both halves of the test.
  mail.Post(EnumPendingPurpose::FollowingLink).text_config = "@pendings/later";
  mail.IssueCode("LATER", box, 1);
  game.root().promo_codes->ProcessPromocode("LATER");
  FetchPendings(game);
  EXPECT_TRUE(game.StepUntil([&] { return game.root().promo_codes->IsRewardWaiting("LATER"); }));
  game.Restart();
  EXPECT_EQ(game.root().letters_manager->GetLettersCount(), 0u);
  game.ComeHome();

  game.update = nullptr;
  mail.pendings.clear();  // the servers may list it no more
  game.Restart();
  // The box gift and the reward of the code count again once the boxes are back. The gift comes
  // from the save, as the server's list is empty by now.
  EXPECT_EQ(game.root().letters_manager->GetLettersCount(), 2u);
}

TEST(Letters, TheNewestComesFirst) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  auto& mail = game.gateway.Get<MailService>();
  mail.PostGift(EnumStock::MONEY, 1).text = "older";
  mail.Post(EnumPendingPurpose::FollowingLink).text_config = "@pendings/testers";
  // A later creation time puts the link before the gift, although the gift was posted first.
  mail.pendings.back().ctime += 1;
  FetchPendings(game);
  HeardEvents heard;
  game.Press("post_anim/post_icon");
  game.Press("refuse_btn");
  game.ComeHome();
  ASSERT_EQ(heard.Of<EventMailAnalytics>().size(), 2u);
  EXPECT_EQ(heard.Of<EventMailAnalytics>()[1].identifier + " " + heard.Of<EventMailAnalytics>()[1].action,
            "testers refuse");
  EXPECT_EQ(game.root().letters_manager->FindFirstLetter()->GetText(), "older");
}

// The gift is newer by one and is shown first, so the last window is that of a link, with other
// buttons. Markers hidden during the reading must return after this kind of letter too.
TEST(Letters, BringTheMarkersBackWhateverTheLastOneLooksLike) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  auto& mail = game.gateway.Get<MailService>();
  mail.Post(EnumPendingPurpose::FollowingLink).text_config = "@pendings/testers";
  mail.PostGift(EnumStock::MONEY, 1).ctime += 1;
  FetchPendings(game);
  game.Press("post_anim/post_icon");
  game.Await<UIMail>().CloseSelf();
  game.Press("refuse_btn");
  game.ComeHome();
  const auto markers = UI::FindAll<UIQuestMarker>();
  ASSERT_FALSE(markers.empty());
  for (UIQuestMarker* marker : markers) EXPECT_TRUE(marker->Owner().Get<Canvas>()->IsEnabled());
}

TEST(Letters, ThatCantBeShownPayAllTheSame) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  // A prefab that belongs to another window keeps the mail window from being made. The error is
  // announced as expected, and the five coins must arrive without the window.
  game.Set(UI::GetClassMeta(WindowClass::Of<UIMail>()).prefab, "ui/yes_no_dialog");
  game.ExpectError("Left out: UIMail");
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.gateway.Get<MailService>().PostGift(EnumStock::MONEY, 5);
  FetchPendings(game);
  game.Press("post_anim/post_icon");
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 5);
}

TEST(Letters, ThatComeWhileTheLastOneIsReadWaitBesideTheHud) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  auto& mail = game.gateway.Get<MailService>();
  mail.PostGift(EnumStock::MONEY, 1);
  FetchPendings(game);
  game.Press("post_anim/post_icon");
  UIMail& window = game.Await<UIMail>();
  // This letter arrives while the window of the first is still open. Closing that window must lead
  // home and not straight into another letter.
  mail.PostGift(EnumStock::MONEY, 1);
  FetchPendings(game);
  window.CloseSelf();
  game.Step(3);
  EXPECT_TRUE(game.IsAtHome());
  EXPECT_EQ(game.root().letters_manager->GetLettersCount(), 1u);
}

TEST(News, ComeToARegisteredPlayerWithTheStartAndPayOnce) {
  PlayedGame game(ONLINE);
  game.ComeHome();
  // Shifts the start to the moment when the first item begins, counted from the first day. The
  // player registered before that, and the beginning itself belongs to the item's time.
  game.Restart(game.root().news->config_news.items.at(0).start_stamp - game.FIRST_DAY);
  for (int start = 0; start < 2; ++start) {
    game.ComeHome();
    EXPECT_EQ(game.Has(EnumStock::MONEY), 150);
    game.Restart();
  }
}

TEST(News, ReachEarlierPlayersWaitTwoWeeksAndPayOnce) {
  ConfNews conf;
  ConfNewsItem& item = conf.items.emplace_back();
  item.start_stamp = 1000;
  item.end_stamp = 2000;
  item.rewards.emplace_back();
  std::uint32_t registered = 999;
  // News keeps a reference to the configuration and asks the getter for the registration time at
  // each Init, so later changes to the item and to this variable take effect without a new object.
  News news([] { return 0u; }, conf, [&] { return registered; }, false, [] { return EnumPlatform::GPLAY; },
            [] { return EnumLanguage::en; });
  const auto unread_at = [&](std::vector<DataNews> rows, std::uint32_t now) {
    news.Init(std::move(rows), now);
    return news.CountUnreadNews();
  };
  const DataNews received = NewsHelper::MakeNews(item, 1000, EnumNewsStatus::Unread);
  EXPECT_EQ(unread_at({}, 999), 0u);
  EXPECT_EQ(unread_at({}, 2000), 0u);
  // The item ends at 2000 and is stored for 1209600 seconds more. At 1211600 the unread row
  // expires, and one second earlier it still counts.
  EXPECT_EQ(unread_at({received}, 2000 + NewsHelper::STORAGE_TIME), 0u);
  EXPECT_EQ(unread_at({received}, 1999 + NewsHelper::STORAGE_TIME), 1u);
  EXPECT_EQ(unread_at({}, 1000), 1u);
  item.end_stamp = std::numeric_limits<std::uint32_t>::max();
  EXPECT_EQ(unread_at({received}, 1000), 1u) << "news that never end";
  EXPECT_EQ(unread_at({NewsHelper::MakeNews(item, 1000, EnumNewsStatus::Read)}, 1000), 0u);
  EXPECT_EQ(unread_at({NewsHelper::MakeNews(item, 1000, EnumNewsStatus::Expired)}, 1000), 1u) << "they are on again";

  int paid = 0;
  news.OnGetNewsReward.Add([&](const auto&) { ++paid; });
  // The row is read already when the second call comes, and the reward isn't announced again.
  news.ReadNews(received);
  news.ReadNews(received);
  EXPECT_EQ(paid, 1);

  // Registration must lie before the start at 1000, and the same second is too late.
  registered = 1000;
  EXPECT_EQ(unread_at({}, 1500), 0u);
  registered = 1;
  // An item for a later version does get its row, but it isn't counted as long as this version
  // can't show it.
  item.version = "999.0.0";
  EXPECT_EQ(unread_at({}, 1500), 0u);
  item.version = "";
  item.filter_language = {EnumLanguage::ru};
  EXPECT_EQ(unread_at({}, 1500), 0u);
}

}  // namespace

}  // namespace game
