// Whatever the player has taken, won or bought outlives a kill a second later, though its occasion is over at the next
// start.
#include <gtest/gtest.h>

#include "competitions/tournaments/tmnt_windows.h"
#include "events/boards/ui_gvnt_quest_tasks.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/garden/ui_gvnt_growing_plants.h"
#include "events/rewards/ui_gvnt_booster_box_reward.h"
#include "events/shop/ui_gvnt_decor_shop.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/mesa_manager.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/inventory/available_items.h"
#include "progression/mail/news.h"
#include "progression/mail/pendings.h"
#include "progression/mail/ui_mail.h"
#include "records/progression/collections.h"
#include "save/configs.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_tmnt.h"
#include "testing/game/staged_offers.h"
#include "testing/gateway/mail_service.h"

namespace game {
namespace {

using Gain = std::function<std::int64_t()>;  // of what the player then has more or less

// The amount is looked up through G::self at each call, and only the item's id is kept. The same
// Gain can thus be asked before the kill and after it, when the game's objects are new ones.
Gain AmountOf(std::uint32_t item) {
  return [item] { return G::self->player_inventory->GetTotalAmount(item); };
}

Gain AmountOf(EnumStock stock) {
  return AmountOf(std::uint32_t(stock));
}

// Like the other functions of this kind, brings the game to the occasion, takes the gain through
// the windows and returns what to count. The 20 added first pay for the piece.
Gain BuyAPieceOfDecor(PlayedGame& game) {
  GvntBase& event = MeetEvent(game, EnumGvntType::SlaggersBirthday);
  game.inventory().Add(std::uint32_t(EnumStock::GVNT_ELEPHANT), 20);
  event.ui_actions.Shop();
  game.Await<UIGvntDecorShop>();
  game.Press("green_btn");
  game.Await<UIFestiveDecorBuy>();
  game.Press("buy_btn");
  return AmountOf(Configs::ID("@item/festive/wreath_party"));
}

Gain ExchangeAtABoard(PlayedGame& game) {
  GvntBase& event = MeetEvent(game, EnumGvntType::Pirate21);
  // The first reward is claimed without the window, so that the exchange concerns the one after
  // it.
  game.inventory().Add(*event.progress().ClaimNextReward());
  // The reward is noted before the button is pressed, because progress then moves on and
  // GetNextReward would speak of another.
  const std::uint32_t next = event.progress().GetNextReward()->front().proto_id;
  game.inventory().Add(SeparateAvailableItems(*event.progress().GetNextRewardPrice()));
  event.ui_actions.Shop();
  game.Await<UIGvntQuestTasks>();
  game.Press("card_02/plate/btn_green");
  return AmountOf(next);
}

Gain OpenABox(PlayedGame& game) {
  GvntBase& event = MeetEvent(game, EnumGvntType::Pirate21);
  while (event.progress().ClaimNextReward()) continue;
  // The loop before this ends when ClaimNextReward gives nothing more. Its rewards are not added
  // to the inventory, unlike in ExchangeAtABoard, so they do not mix with what the box gives.
  event.progress().SetSeenComplete(true);
  game.inventory().Add(EnumStock::GVNT_PIRATE21_CURRENCY, 12);
  event.ui_actions.SpecialShop();
  game.Await<UIGvntQuestTasks>();
  game.Press("card_01/plate/btn_green");
  game.Await<UIGvntBoosterBoxReward>();
  return AmountOf(EnumStock::MONEY);
}

Gain PickAFlower(PlayedGame& game) {
  auto& event = dynamic_cast<GvntGrowingPlantsBase&>(MeetEvent(game, EnumGvntType::FlowerFest));
  game.inventory().Add(EnumStock::GVNT_FLOWER_SEED, 3);
  event.PlantSeed(event.GetPotIdByIndex(0));
  // The flower is brought on at once, so no time has to pass before it can be picked.
  event.InstantToFlower(event.GetPotIdByIndex(0));
  event.ui_actions.Main();
  game.Await<UIGvntGrowingPlants>();
  game.Press("flower_container_01_btn");
  return AmountOf(EnumStock::GVNT_FLOWER);
}

Gain BuyTheGoodOfAnOffer(PlayedGame& game) {
  game.ComeHome();
  StagedOffers::Run("personal/three_steps").OnHUDIconClick(true);
  game.WaitFor("UIThreeSteps");
  game.Press("plate_01_anchor/plate_anim/btn");
  return AmountOf(EnumStock::MONEY);
}

Gain BuyFromTheWinterCalendar(PlayedGame& game) {
  game.ComeHome();
  MesaAdvent& advent = *G::self->mesa_manager->Get<MesaAdvent>();
  const std::uint32_t currency = advent.m3_gameplay->GetShopCurrency();
  game.inventory().Add(currency, 30);
  advent.ui->ShowMainUI();
  game.WaitFor("UIMesaAdvent");
  game.Press("buy_btn");
  // What is watched here is the price and not the gift: if the purchase were lost, the currency
  // would be back at its former amount.
  return AmountOf(currency);
}

Gain BeThankedForTakingPart(PlayedGame& game) {
  game.ComeHomeUnless([] { return UI::Exists<UITmntIndividualWelcome>(); });
  game.Press("green_btn");
  game.EnterLevel();
  game.WinOpenLevel();
  PlayedTmnt::Sync(game);
  game.Press("assembly_btn");
  game.Await<UITmntRewardCongrats>();
  return AmountOf(EnumStock::M3_BOOSTER_HAMMER);
}

Gain DrawCards(PlayedGame& game) {
  game.ComeHome();
  game.gateway.Get<MailService>().PostGift(EnumStock::COLLECTION_CARD, 3, 1);
  // The task is kept in a variable and the game is stepped until it is done, since the gift has to
  // arrive before the mail is opened.
  const Task<void> sync = G::self->pendings->Sync(*G::self->server_api);
  game.StepUntil([&] { return sync.IsDone(); });
  game.Press("post_anim/post_icon");
  game.Await<UIMail>();
  game.Press("green_btn");
  game.Await<UICollectionGainCards>();
  // Cards are told apart by weighing each amount with the card's id: two of card 7 and one of card
  // 9 give 2 * 7 + 9 = 23. A plain count would stay the same if one card were replaced by another.
  // The sum is 64 bits wide, as ids alone may fill 32.
  return [] {
    std::int64_t which = 0;
    G::self->conf->Foreach<ConfCollectionItem>(
        [&](const ConfCollectionItem& card) { which += AmountOf(card.id)() * std::int64_t{card.id}; });
    return which;
  };
}

Gain ReadNews(PlayedGame& game) {
  game.ComeHome();
  // Restart takes a span of time, so the first day is subtracted from the stamp at which the first
  // news begins.
  game.Restart(G::self->news->config_news.items.at(0).start_stamp - game.FIRST_DAY);
  game.ComeHomeUnless([] { return UI::Exists<UIMail>(); });
  game.Await<UIMail>();
  game.Press("green_btn");
  return AmountOf(EnumStock::MONEY);
}

// A game in which the winter calendar is the next mini-event: all that stand before it in the
// manager's list are marked as finished an hour ago.
GameState WithWinterCalendar() {
  const auto end_those_before = [](PlayedGame&) {
    const MesaManager& all = *G::self->mesa_manager;
    // The loop has no other end than the calendar itself, which must therefore be in the list.
    for (int i = 0; all.GetAt(i)->id != std::uint32_t(EnumMesaType::Advent01Christmas23); ++i) {
      all.GetAt(i)->state = EnumMesaState::FinishedComplete;
      all.GetAt(i)->finish_stamp = std::uint32_t(G::GetTimeStamp() - PlayedGame::HOUR);
    }
  };
  return {.level = 24, .knows_everything = true, .has_mini_events = true, .prepare = end_those_before};
}

TEST(Gains, OutliveAKillThoughTheirOccasionIsOver) {
  const GameState at_home{.level = 30, .stock = {{EnumStock::MONEY, 5000}}, .knows_everything = true};
  const GameState online{.level = 25, .knows_everything = true, .with_server = true};
  const GameState with_tournament{
      .level = 40, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
        PlayedTmnt::Announce(game, EnumTmntType::Individual);
      }};
  // Each row pairs the state to start from with the function that takes the gain in it. That state
  // has to allow the occasion: the gifts and the news, for instance, need with_server.
  const struct {
    const char* what;
    GameState state;
    Gain (*take)(PlayedGame&);
  } rows[] = {
      {"decor of an event", WithEvent(EnumGvntType::SlaggersBirthday), BuyAPieceOfDecor},
      {"a step of a board", WithEvent(EnumGvntType::Pirate21), ExchangeAtABoard},
      {"a box", WithEvent(EnumGvntType::Pirate21), OpenABox},
      {"a flower", WithEvent(EnumGvntType::FlowerFest), PickAFlower},
      {"a good for coins", at_home, BuyTheGoodOfAnOffer},
      {"a gift of the calendar", WithWinterCalendar(), BuyFromTheWinterCalendar},
      {"thanks for taking part", with_tournament, BeThankedForTakingPart},
      {"cards", online, DrawCards},
      {"news", online, ReadNews},
  };
  for (const auto& [what, state, take] : rows) {
    SCOPED_TRACE(what);
    // Every row plays a game of its own, so no gain can carry over to the next.
    PlayedGame game(state);
    const Gain gain = take(game);
    // This second is all the time the game gets to save the gain.
    game.Step(1);
    // Read after the gain, so it already includes it. The 60 days that follow the kill put the
    // occasion in the past, and the amount must neither fall back nor be granted twice.
    const std::int64_t before = gain();
    game.Kill(60 * game.DAY);
    EXPECT_EQ(gain(), before);
  }
}

}  // namespace
}  // namespace game
