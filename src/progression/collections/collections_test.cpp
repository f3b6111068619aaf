/*
 * The tests run a played game: they give items, press the buttons of the real windows and then
 * read the inventory and the albums. Where they need other content, they set game.update to a
 * function that changes the configuration and restart, or they change the running configuration in
 * place. The first page of the first album serves many of them as the example.
 */
#include <gtest/gtest.h>

#include "core/text/format.h"
#include "progression/collections/collections_manager.h"
#include "progression/collections/windows/ui_collection_completed.h"
#include "progression/collections/windows/ui_collection_dialog.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "progression/collections/windows/ui_collection_reward.h"
#include "progression/daily_quests/daily_quest.h"
#include "progression/inventory/available_items.h"
#include "records/progression/items.h"
#include "records/progression/story_extras.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "testing/game/story_player.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"

namespace game {
namespace {

// The manager is looked up at each call and not kept, so the helpers can also be used after a
// restart.
CollectionsManager& TheCollections() {
  return *G::self->collections;
}

Collection& HallCollection() {
  return TheCollections().groups.front().collections.front();
}

ItemAmount GiveUnopenedCards(PlayedGame& game, int amount) {
  const SettledItem cards = IInventory::MakeItem(std::uint32_t(EnumStock::COLLECTION_CARD), amount);
  game.inventory().Add(cards);
  return cards;
}

TEST(CardExchange, DrawsFromOpenCollectionsAndPaysForEverySpareCard) {
  PlayedGame game({.level = 19, .knows_everything = true});
  ItemAmount reward = GiveUnopenedCards(game, 300);
  // The reward claims 500 cards while the inventory has 300. The draw must go by the inventory,
  // which is why 300 are expected below.
  reward.amount = 500;
  std::int64_t cards = 0;
  // The cards are counted before the draw, on the pages that are not locked. With 300 draws each
  // of them is expected to turn up, once as new and afterwards as a spare.
  for (const CollectionGroup& group : TheCollections().groups)
    for (const Collection& one : group.collections) cards += one.IsLocked() ? 0 : one.GetCardsCount();
  const auto drawn = TheCollections().ReplaceFakeCardsToRealCards(reward);
  ASSERT_EQ(drawn.size(), 300u);
  float tokens = 0;
  for (const GeneratedCollectionCard& one : drawn) tokens += one.is_duplicate ? one.points : 0;
  EXPECT_EQ(std::ranges::count(drawn, false, &GeneratedCollectionCard::is_duplicate), cards);
  EXPECT_EQ(TheCollections().GetCardsClaimed(), cards);
  // The points are fractions that are added up first and cut to a whole number at the end, so the
  // order of adding and rounding matters here.
  EXPECT_EQ(game.Has(EnumStock::JOKER_TOKENS), std::int64_t(tokens));
  // The spare copies have been exchanged, and one copy of the card stays.
  EXPECT_EQ(game.inventory().GetTotalAmount(HallCollection().conf.cards.front()), 1);
  EXPECT_TRUE(HallCollection().IsCollected());

  // A joker takes 10 tokens, so 25 of them make 2 jokers and leave 5.
  game.inventory().SetTotalAmount(EnumStock::JOKER_TOKENS, 25);
  EXPECT_EQ(TheCollections().ReplaceJokerTokensToJokers(), 2);
  EXPECT_EQ(game.Has(EnumStock::JOKER_TOKENS), 5);
  // The whole page is asked for, but the two jokers limit the answer to two cards.
  EXPECT_EQ(TheCollections().ReplaceJokerToCards(TheCollections().groups.front().collections[2].conf.cards).size(), 2u);
  EXPECT_EQ(game.Has(EnumStock::JOKER), 0);
}

TEST(CardExchange, EndsTheDrawWhenNoCardHasAWeight) {
  PlayedGame game({.level = 19, .knows_everything = true});
  auto& conf = G::self->conf->Get<ConfCollections>("@collection/collections");
  // Without drop probabilities and with modifiers of 0, no card can win a draw. The draw must
  // still end and answer for each of the 3 cards: none is claimed, and each brings 2 tokens, 6 in
  // all.
  conf.drop_probability.clear();
  for (ConfCollectionProbModifiers& range : conf.probability_modifiers) range.modifier = 0;
  EXPECT_EQ(TheCollections().ReplaceFakeCardsToRealCards(GiveUnopenedCards(game, 3)).size(), 3u);
  EXPECT_EQ(TheCollections().GetCardsClaimed(), 0);
  EXPECT_EQ(game.Has(EnumStock::JOKER_TOKENS), 3 * 2);
}

TEST(Collections, OpenCardsInWindowsOfEightAndThoseLeftOverAtTheNextStart) {
  PlayedGame game({.level = 19, .knows_everything = true});
  game.ComeHome();
  int continuations = 0;
  // Eleven cards fill one window of eight and one of three.
  UICollectionGainCards::Open(GiveUnopenedCards(game, 11), nullptr, [&] { ++continuations; });
  for (const char* table : {"x8", "x3"}) {
    // This is checked before each window is closed, so the continuation may not come between the
    // two. After the last one it must have come exactly once.
    EXPECT_EQ(continuations, 0);
    ASSERT_TRUE(game.StepUntil([&] { return game.IsShown(std::string("card_conteiner/") + table); }));
    game.Press("continue_btn");
  }
  game.ComeHome();
  EXPECT_EQ(continuations, 1);

  // A card that is opened adds either one claimed card or its tokens to this sum. Two cards now
  // and two after the restart must therefore raise it by at least 4, whichever are drawn.
  const std::int64_t before = TheCollections().GetCardsClaimed() + game.Has(EnumStock::JOKER_TOKENS);
  GiveUnopenedCards(game, 2);
  game.Await<UICollectionGainCards>();  // the house is quiet
  game.ComeHome();
  EXPECT_TRUE(game.IsAtHome());
  GiveUnopenedCards(game, 2);
  // These two cards are still unopened when the game restarts. The first tick opens them without a
  // window, so the player is home with none left.
  game.Restart();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::COLLECTION_CARD), 0);
  EXPECT_GE(TheCollections().GetCardsClaimed() + game.Has(EnumStock::JOKER_TOKENS), before + 4);
}

TEST(Collections, OpenWaitingCardsOnceThereAreAlbums) {
  PlayedGame game({.level = 18, .knows_everything = true});
  GiveUnopenedCards(game, 3);
  game.Step(0.1f);
  // At level 18 the albums can't start yet, so the cards stay unopened.
  EXPECT_EQ(game.Has(EnumStock::COLLECTION_CARD), 3);
  auto& conf = G::self->conf->Get<ConfCollections>("@collection/collections");
  // The running configuration is changed, without a restart, so it is the next Tick that must
  // notice the start and open the cards. The lowered level gives the draw an open page.
  conf.start_condition = {};
  G::self->conf->Get<ConfCollectionGroup>(conf.all.front()).collections.front().min_level = 1;
  game.Step(0.1f);
  EXPECT_GT(TheCollections().GetCardsClaimed(), 0);
  EXPECT_EQ(game.Has(EnumStock::COLLECTION_CARD), 0);
}

TEST(Collections, PayOnceAlsoWhenTheirAlbumIsTakenOffTheList) {
  PlayedGame game({.level = 19, .knows_everything = true});
  game.ComeHome();
  // The id is kept because HallCollection names the first album of the list, which is another one
  // once this album has been erased.
  const std::uint32_t album = HallCollection().group_id;
  // The last of these cards makes the page collected, but its reward is left for after the update.
  for (const ConfCollectionItem* card : HallCollection().cards) game.inventory().Add(card->id, 1);
  game.update = [](Configs& configs) {
    auto& albums = configs.Get<ConfCollections>("@collection/collections").all;
    albums.erase(albums.begin());
  };
  game.Restart();
  ASSERT_TRUE(TheCollections().GetGroup(album)) << "it owes a reward";
  // The news of a page is not saved. Loading sets it again for a page that is collected and not
  // received.
  EXPECT_TRUE(TheCollections().GetGroup(album)->collections.front().NeedToShowMark());
  TheCollections().CollectCollection(TheCollections().GetGroup(album)->collections.front());
  // Once paid, the album owes nothing and is gone after this restart. Its row is still saved, so
  // when the album returns to the list below, the page is received and can't pay again.
  game.Restart();
  EXPECT_FALSE(TheCollections().GetGroup(album));
  game.update = nullptr;
  game.Restart();
  EXPECT_TRUE(HallCollection().IsReceived());
}

TEST(Collections, PickACardOnEachPageThatHasIt) {
  PlayedGame game({.level = 22, .stock = {{EnumStock::JOKER, 1}}, .knows_everything = true});
  game.update = [](Configs& configs) {
    const std::uint32_t first = configs.Get<ConfCollections>("@collection/collections").all.front();
    auto& pages = configs.Get<ConfCollectionGroup>(first).collections;
    // The first card of the first page now also stands first on the second. Picking it once in the
    // joker's window must mark it on both pages.
    pages[1].cards.front() = pages[0].cards.front();
  };
  game.Restart();
  game.ComeHome();
  StoryPlayer(game).OpenBook();
  for (const char* button : {"collection_btn", "joker_icon_anchor", "slot_01"}) {
    game.Press(button);
    game.Step(1);
  }
  for (const char* page : {"collection_{0}_0", "collection_{0}_1"})
    EXPECT_TRUE(game.IsShown(Format(page, {HallCollection().group_id}) + "/card_container/slot_01/card_place/"
                                                                         "collection_card/green_mark"));
}

TEST(Collections, TakeNoJokerForAPageThatHasPaid) {
  PlayedGame game({.level = 20, .stock = {{EnumStock::JOKER, 1}}, .knows_everything = true});
  for (const ConfCollectionItem* card : HallCollection().cards) game.inventory().Add(card->id, 1);
  // The page is received before the update adds a card that the player doesn't have. That card
  // comes last, in slot_07, and no joker may be offered for it, since the page has nothing left to
  // pay.
  TheCollections().CollectCollection(HallCollection());
  game.update = [](Configs& configs) {
    const std::uint32_t first = configs.Get<ConfCollections>("@collection/collections").all.front();
    auto& pages = configs.Get<ConfCollectionGroup>(first).collections;
    pages[0].cards.push_back(pages[1].cards.front());
  };
  game.Restart();
  game.ComeHome();
  StoryPlayer(game).OpenBook();
  for (const char* button : {"collection_btn", "card_01/collections_part_00", "slot_07"}) {
    game.Press(button);
    game.Step(1);
  }
  EXPECT_FALSE(game.IsShown("use_btn"));
}

TEST(Collections, ShowTheRewardThatTheyGive) {
  PlayedGame game({.level = 19, .knows_everything = true});
  game.update = [](Configs& configs) {
    const std::uint32_t first = configs.Get<ConfCollections>("@collection/collections").all.front();
    configs.Get<ConfCollectionGroup>(first).rewards = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 500)};
    auto& rewards = configs.Get<ConfCollectionGroup>(first).collections.front().rewards;
    // The list mixes an item with id 0, a reward whose condition can't be met, plain coins and a
    // box. The player must get the 70 coins and what is in the box. The hammers show it: they rise
    // by 1, not by the 7 of the conditional reward.
    rewards = {IInventory::MakeItem(0, 1), IInventory::MakeItem(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), 7),
               IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 70),
               IInventory::MakeItem(Configs::ID("@season/box/small"), 1)};
    rewards[1].condition = vexa::Reference("offers", "mail_is_over");  // which is not there
  };
  game.Restart();
  game.ComeHome();
  for (const ConfCollectionItem* card : HallCollection().cards) {
    EXPECT_NE(UIRewardUtils::GetIcon(*card, true), "") << "a card may be a reward, too";
    game.inventory().Add(card->id, 1);
  }
  // Both amounts are read after the cards are added and before the reward is taken, so the
  // differences below come from the reward alone.
  const std::int64_t coins = game.Has(EnumStock::MONEY), hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  StoryPlayer(game).OpenBook();
  game.Press("collection_btn");
  game.Press("bonus_01");
  EXPECT_EQ(game.Text("icon_container_other_01"), "500");
  game.Press("tooltip_decor/background_tap");
  game.Step(1);
  game.Press("card_01/collections_part_00/green_btn");
  game.Await<UICollectionReward>();
  EXPECT_EQ(game.Text("text_counter_gold"), "70");
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 70);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 1) << "from the box";
}

TEST(Collections, DealCardsAndCountParcelsThatTheyPay) {
  PlayedGame game({.level = 19, .knows_everything = true});
  game.update = [](Configs& configs) {
    const std::uint32_t first = configs.Get<ConfCollections>("@collection/collections").all.front();
    auto& rewards = configs.Get<ConfCollectionGroup>(first).collections.front().rewards;
    // The last reward becomes a joker and two unopened cards follow it. Taking the reward must
    // lead on to the window that opens those cards, and the book's counter must show the new joker
    // without being opened again.
    rewards.back() = IInventory::MakeItem(std::uint32_t(EnumStock::JOKER), 1);
    rewards.push_back(IInventory::MakeItem(std::uint32_t(EnumStock::COLLECTION_CARD), 2));
  };
  game.Restart();
  game.ComeHome();
  for (const ConfCollectionItem* card : HallCollection().cards) game.inventory().Add(card->id, 1);
  StoryPlayer(game).OpenBook();
  const char* const next = "continue_btn";
  for (const char* button : {"collection_btn", "card_01/collections_part_00/green_btn", next, next, next}) {
    game.Press(button);
    game.Step(1);
  }
  game.Await<UICollectionGainCards>();
  for (const char* button : {next, "bottom_btn"}) {
    game.Press(button);
    game.Step(1);
  }
  EXPECT_EQ(game.Has(EnumStock::COLLECTION_CARD), 0);
  EXPECT_EQ(game.Text("joker_icon_anchor/counter/text_counter"), "1");
}

// Cards may stand for a festive piece, and rewards may be pieces of the festival square.
TEST(Collections, FindAPlaceForEveryPieceThatTheyBring) {
  PlayedGame game({.level = 19, .knows_everything = true});
  game.ComeHome();
  const auto& portrait = G::self->conf->Get<ProtoFestiveDecor>("@item/festive_decor/portrait");
  // The configuration is constant to the collections, so the test casts that away to give the
  // first card a piece of decor and the page another reward.
  const_cast<ConfCollectionItem*>(HallCollection().cards.front())->decor = portrait.id;
  const std::uint32_t of_square = Configs::ID("@item/festive_decor/backyard_bench_2");
  const_cast<ConfCollection&>(HallCollection().conf).rewards.push_back(IInventory::MakeItem(of_square, 1));
  for (const ConfCollectionItem* card : HallCollection().cards) game.inventory().Add(card->id, 1);
  TheCollections().CollectCollection(HallCollection());
  // The portrait comes through the card and the bench through the page's rewards. The first must
  // stand in its slot of the house, the second must add to the themes of the square.
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(portrait.slot), &portrait);
  const GeoSocietyLocationManager& square = *G::self->festival_zones->Get(EnumFestivalZone::FestSquareCenter);
  EXPECT_EQ(square.GetAvailableThemes().size(), 3u);
}

TEST(Collections, ShowTheDressThatThisPlayerGets) {
  PlayedGame game({.level = 22, .knows_everything = true});
  const std::uint32_t dress = Configs::ID("@item/dress/rire/meadow");
  game.update = [dress](Configs& configs) {
    const std::uint32_t first = configs.Get<ConfCollections>("@collection/collections").all.front();
    auto& rewards = configs.Get<ConfCollectionGroup>(first).collections[2].rewards;
    // The reward that was last can no longer be had, so the dress added behind it is the one to
    // show. Both the page's dialog before completion and the window after it must name that dress.
    rewards.back().condition = vexa::Reference("offers", "mail_is_over");  // which is not there
    rewards.push_back(IInventory::MakeItem(dress, 1));
  };
  game.Restart();
  game.ComeHome();
  Collection& page = TheCollections().groups.front().collections[2];
  UICollectionHelper::ShowUICollection(page, nullptr);
  EXPECT_EQ(game.Await<UICollectionDialog>().dress_id, dress);
  game.ComeHome();
  for (const ConfCollectionItem* card : page.cards) game.inventory().Add(card->id, 1);
  StoryPlayer(game).OpenBook();
  for (const char* button : {"collection_btn", "card_01/collections_part_02/green_btn", "continue_btn"}) {
    game.Press(button);
    game.Step(1);
  }
  EXPECT_EQ(game.Await<UICollectionCompletedBase>().dress_id, dress);
}

TEST(Collections, ShowMoreCardsThanTheLayoutHasPlaces) {
  PlayedGame game({.level = 19, .knows_everything = true});
  game.update = [](Configs& configs) {
    auto& pages = configs.Get<ConfCollectionGroup>(configs.Get<ConfCollections>("@collection/collections").all.front());
    // The four added cards bring the page up to slot_10.
    for (int i = 0; i < 4; ++i) pages.collections[0].cards.push_back(pages.collections[1].cards[std::size_t(i)]);
    pages.collections[0].type = {};  // it may be left out
  };
  game.Restart();
  game.ComeHome();
  UICollectionHelper::ShowUICollection(HallCollection(), nullptr);
  ASSERT_TRUE(game.StepUntil([&] { return game.IsShown("collection_container/slot_10"); }));
  EXPECT_LT(game.ScreenPoint("slot_10").x, game.ScreenPoint("text_progress_counter").x) << "they leave the text free";
}

TEST(Collections, ScrollAlsoWhereTheFingerBeginsOnABar) {
  PlayedGame game({.level = 19, .knows_everything = true});
  game.update = [](Configs& configs) {
    auto& albums = configs.Get<ConfCollections>("@collection/collections").all;
    // Listing the first album twice makes the list longer, so that there is something to scroll.
    albums.push_back(albums.front());
  };
  game.Restart();
  game.ComeHome();
  StoryPlayer(game).OpenBook();
  game.Press("collection_btn");
  game.Step(1);
  const Vec2 bar = game.ScreenPoint("card_container_00/card_01/collections_part_00/progressbar");
  game.Drag(bar, bar + Vec2{0, 200});
  // The finger moves by 200, and the bar must follow it by more than half of that.
  EXPECT_GT(game.ScreenPoint("card_container_00/card_01/collections_part_00/progressbar").y, bar.y + 100);
}

TEST(Collections, GiveWayToCoinsAmongRewardsOnceAllAreFull) {
  PlayedGame game({.level = 31, .knows_everything = true});
  const ConfDailyQuestReward& step = G::self->conf->Get<ConfDailyQuest>("@daily_quests/lemons").rewards.at(4);
  // Both rewards are functions, since what is available has to be worked out again after each
  // album.
  const auto reward = [&] { return EnumStock(DailyQuestConfExtensions::GetAvailableReward(step).proto_id); };
  const auto& chapter = G::self->conf->Get<ConfStoryChapterRewards>("@story/03/letters/rewards");
  const auto chest = [&] { return EnumStock(SeparateAvailableItems(chapter.complete).back().proto_id); };
  for (CollectionGroup& album : TheCollections().groups) {
    EXPECT_EQ(reward(), EnumStock::COLLECTION_CARD);
    EXPECT_EQ(chest(), EnumStock::COLLECTION_CARD);
    for (Collection& page : album.collections) {
      // Adding the last card makes the page collected through the inventory's event. Without that,
      // CollectCollection would return nothing and the album could never be received.
      for (const ConfCollectionItem* card : page.cards) game.inventory().Add(card->id, 1);
      TheCollections().CollectCollection(page);
    }
    TheCollections().CollectCollectionsGroup(album);
  }
  // Cards were still offered before the last album was paid. Now that all are received, the quest
  // gives coins and the chest no longer ends with cards.
  EXPECT_EQ(reward(), EnumStock::MONEY);
  EXPECT_NE(chest(), EnumStock::COLLECTION_CARD);
}

TEST(Collections, AreCompletedWithAJokerAndPayOnce) {
  PlayedGame game({.level = 22, .stock = {{EnumStock::JOKER_TOKENS, 13}}, .knows_everything = true});
  for (const Collection& collection : TheCollections().groups.front().collections)
    for (const std::uint32_t card : collection.conf.cards)
      if (card != HallCollection().conf.cards.front()) game.inventory().Add(card, 1);
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  StoryPlayer(game).OpenBook();
  for (const char* button :
       {"collection_btn", "card_01/collections_part_00", "slot_01", "use_btn", "bottom_btn", "continue_btn"}) {
    game.Press(button);
    game.Step(0.6f);
  }
  ASSERT_TRUE(game.WaitFor("UICollections"));
  // Of the 13 tokens, 10 became the joker that bought the missing card, and 3 are left.
  EXPECT_EQ(game.Has(EnumStock::JOKER), 0);
  EXPECT_EQ(game.Has(EnumStock::JOKER_TOKENS), 3);

  // Each complete collection shows its reward, new furniture, and whatever else it brings.
  const std::string plate = "card_01/collections_part_", take = "continue_btn", end = "bottom_btn";
  for (const std::string& button : {plate + "00/green_btn", take, take, end, plate + "01/green_btn", take, take, end,
                                    plate + "02/green_btn", take, end}) {
    game.Press(button);
    game.Step(1);
  }
  game.Press("bonus_01");
  ASSERT_TRUE(game.WaitFor("UICollectionsGroupBonusDecor"));
  game.ComeHome();
  // The restart shows that the received statuses were saved. Both calls below then find nothing to
  // pay, so the coins have grown by 300 in all and each item is there once.
  game.Restart();
  CollectionGroup& group = TheCollections().groups.front();
  TheCollections().CollectCollection(HallCollection());
  TheCollections().CollectCollectionsGroup(group);
  EXPECT_TRUE(group.IsReceived());
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 300);
  for (const char* item : {"@item/dress/rire/moonlight", "@item/festive_decor/hall_rug_2", "@item/festive_decor/globe"})
    EXPECT_EQ(game.inventory().GetTotalAmount(Configs::ID(item)), 1) << item;

  const auto& globe = G::self->conf->Get<ProtoFestiveDecor>("@item/festive_decor/globe");
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(globe.slot), &globe) << "it stands in the hall";

  // The cards' decor stands on the square, in the set that came last.
  const GeoSocietyLocationManager& square = *G::self->festival_zones->Get(EnumFestivalZone::FestSquareCenter);
  EXPECT_EQ(square.GetAvailableThemes().size(), 4u);
  ASSERT_TRUE(square.GetCurrentTheme());
  EXPECT_TRUE(square.HasAnyDecorForTheme(*square.GetCurrentTheme()));
}

}  // namespace
}  // namespace game
