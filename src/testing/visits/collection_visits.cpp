// Visits to the daily quest and to the collections.
#include "progression/collections/collections_manager.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "testing/game/played_game.h"
#include "testing/game/still_there.h"
#include "testing/game/story_player.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

using Walk = std::function<void(PlayedGame&)>;

struct Leg {
  const char* button;  // none: the window comes by itself
  const char* window;
};

// A leg without a button is only waited for. Each window has to be there before the next button is
// pressed, because that button may belong to it; a window that stays away fails the visit under
// its own name.
void WalkLegs(PlayedGame& game, const std::vector<Leg>& legs) {
  for (const Leg& leg : legs) {
    if (leg.button) game.Press(leg.button, 20);
    game.Require(game.WaitFor(leg.window), std::string(leg.window) + " does not come");
  }
}

GameState DailyQuestVisit(const char* name, const char* about, Walk lead) {
  return {.name = name,
          .about = about,
          .level = 20,
          .knows_everything = true,
          .has_daily_quests = true,
          .lead = std::move(lead)};
}

// AfterChips begins with a quest that has this many seen and unseen chips, and goes on from there.
Walk AfterChips(std::uint32_t seen, std::uint32_t unseen, std::vector<Leg> legs) {
  // The walk runs long after this function has returned, so it captures the two amounts and the
  // legs by value.
  return [=](PlayedGame& game) {
    game.Require(game.WaitFor("UIDailyQuestStartOrange"), "No quest starts");
    DailyQuestSystem& system = *G::self->daily_quests;
    // The order of these calls makes the difference between seen and unseen. The first chips are
    // collected, their rewards are marked as collected and the last amount is reset, so that only
    // the second lot counts as new. With 90 and 60, the quest holds 90 settled chips and then 60
    // fresh ones.
    system.current_quest->CollectChips(seen, false);
    system.current_quest->MarkRewardsAsCollected();
    system.current_quest->ResetLastCollectedChipsAmount();
    system.current_quest->CollectChips(unseen, false);
    system.AddXpBonus(900);
    system.OnQuestRestored();
    // The start window was required above and is closed here, so that the legs begin without it.
    game.Press("close_btn");
    WalkLegs(game, legs);
  };
}

// The first album is full but for the kitchen, of which the player holds so many cards; and the second one is full.
void GiveCards(PlayedGame& game, std::size_t of_kitchen) {
  // Cards go into the inventory one at a time, for each collection of each album, and the last
  // album is then collected as well. An empty list of albums stops the visit first, as front() and
  // back() need at least one.
  CollectionsManager& collections = *G::self->collections;
  game.Require(!collections.groups.empty(), "There are no albums");
  for (CollectionGroup& group : collections.groups)
    for (const Collection& collection : group.collections) {
      // Albums are told apart by address, so the loop must go over references: a copy would never
      // equal the front one.
      const bool is_kitchen = &group == &collections.groups.front() && collection.index_in_group == 1;
      // The number for the kitchen is used as an index without a check, so it may not exceed the
      // cards of that collection. With 3, the cards 0, 1 and 2 are given.
      for (std::size_t i = 0; i < (is_kitchen ? of_kitchen : collection.conf.cards.size()); ++i)
        game.inventory().Add(collection.conf.cards[i], 1);
    }
  for (Collection& collection : collections.groups.back().collections) collections.CollectCollection(collection);
}

GameState AlbumVisit(const char* name, const char* about, int level, std::optional<std::size_t> of_kitchen,
                     std::vector<Leg> legs) {
  // An empty of_kitchen, written {} by the callers, means that no cards are given at all, whereas
  // 0 would still fill the other collections.
  return {.name = name,
          .about = about,
          .level = level,
          .stock = {{EnumStock::JOKER, 2}, {EnumStock::JOKER_TOKENS, 6}},
          .knows_everything = true,
          .lead = [=](PlayedGame& game) {
            // The cards are given before the book opens, and the albums are opened before the
            // legs, so a leg can name a button inside UICollections straight away.
            if (of_kitchen) GiveCards(game, *of_kitchen);
            StoryPlayer(game).OpenBook();
            WalkLegs(game, {{"collection_btn", "UICollections"}});
            WalkLegs(game, legs);
          }};
}

void PlayUntilMarker(PlayedGame& game) {
  game.OpenLevel();
  // The count of chips is looked at before each move, and again during the steps after it, so play
  // stops soon after the first chip. Ten moves without one end the loop too, and the visit goes on
  // without an error.
  for (int move = 0; move < 10 && G::self->daily_quests->GetM3SessionCollectedChips() == 0; ++move) {
    game.MakeMove();
    game.StepUntil([] { return G::self->daily_quests->GetM3SessionCollectedChips() > 0; }, 4);
  }
  game.Step(0.1f);
}

// The level has brought what the first step needs, and the player is about to give it up.
void GiveUpStep(PlayedGame& game) {
  game.OpenLevel();
  DailyQuest& quest = StillThere(G::self->daily_quests->current_quest.get());
  // One chip less than the reward asks for is collected: an amount of 30 gives 29. Chips matched
  // in the level can then reach the step, which WillLostReward reports, and the loop below asks it
  // before each move so as not to play on needlessly.
  quest.CollectChips(quest.GetCurrentReward().collect_amount - 1, false);
  for (int move = 0; move < 10 && !G::self->daily_quests->WillLostReward(); ++move) game.PlayToTheEnd(1);
  game.Step(4);
  game.PressBack();
  game.Press("btn2");
  game.Step(1);
  game.Press("btn2");  // past the first warning
  game.Step(1);
}

void OpenCards(PlayedGame& game) {
  game.ComeHome();
  // The same item is added to the inventory and handed to the window, so both speak of the same
  // eight cards.
  const SettledItem cards = IInventory::MakeItem(std::uint32_t(EnumStock::COLLECTION_CARD), 8);
  game.inventory().Add(cards);
  UICollectionGainCards::Open(cards, nullptr);
  game.Step(7);
}

}  // namespace

void AddCollectionVisits(Visits& visits) {
  const Leg take_hall{"card_01/collections_part_00/green_btn", "UI\u0421ollectionReward"};
  const Leg take_dress{"card_01/collections_part_02/green_btn", "UI\u0421ollectionReward"};
  visits.insert(
      visits.end(),
      {DailyQuestVisit("daily_quest", "the newcomer's daily quest begins",
                       [](PlayedGame& game) {
                         WalkLegs(game, {{nullptr, "UIDailyQuestStartOrange"}});
                       }),
       DailyQuestVisit("daily_quest_steps", "its steps, two of them earned",
                       AfterChips(60, 0, {{"daily_quests_counter", "UIDailyQuestRewards"}})),
       DailyQuestVisit("daily_quest_claim", "three steps at once",
                       AfterChips(0, 90, {{nullptr, "UIDailyQuestRewardClaim"}})),
       DailyQuestVisit("daily_quest_box", "a step that gives a box",
                       AfterChips(90, 60, {{nullptr, "UIDailyQuestReward"}})),
       DailyQuestVisit("daily_quest_marker", "its chips are matched", PlayUntilMarker),
       DailyQuestVisit("daily_quest_chips", "doubled chips on their way to its bar",
                       [](PlayedGame& game) {
                         game.ComeHome();
                         // The bonus is added before the chips are collected, so that it is
                         // running when they come in.
                         G::self->daily_quests->AddXpBonus(900);
                         StillThere(G::self->daily_quests->current_quest.get()).CollectChips(14, true);
                         // The walk waits until the curve is shown and then steps a little
                         // further, which leaves the picture in the middle of the flight.
                         game.Require(game.StepUntil([&] { return game.IsShown("daily_quests_kit/reward/curve2"); }),
                                      "Nothing flies");
                         game.Step(0.8f);
                       }),
       DailyQuestVisit("daily_quest_at_stake", "giving up a level that has reached a step", GiveUpStep),
       {.name = "cards", .about = "eight cards are opened", .level = 20, .knows_everything = true, .lead = OpenCards},
       AlbumVisit("collections", "the albums, with collections to take", 27, 3, {}),
       AlbumVisit("collection_page", "a collection, half full", 27, 3,
                  {{"card_01/collections_part_01", "UICollectionDecor"}}),
       AlbumVisit("collection_dress", "the cards of a dress", 27, {},
                  {{"card_01/collections_part_02", "UICollectionDress"}}),
       AlbumVisit("collection_reward", "a full collection pays", 27, 3, {take_hall}),
       AlbumVisit("collection_furniture", "and brings furniture", 27, 3,
                  {take_hall, {"continue_btn", "UI\u0421ollectionReward"}}),
       AlbumVisit("collection_completed", "and gives a dress", 27, 3,
                  {take_dress, {"continue_btn", "UI\u0421ollection\u0421ompletedDress"}}),
       AlbumVisit("collection_bonus", "the bonus of a whole album", 31, 3,
                  {{"bonus_02", "UICollectionsGroupBonusDress"}}),
       AlbumVisit("jokers", "parcels buy missing cards", 31, {}, {{"joker_icon_anchor", "UICollectionUseJoker"}}),
       AlbumVisit("collections_guide", "what collections are", 20, {}, {{"info_btn", "UICollectionsGeneralGuide"}}),
       AlbumVisit("jokers_guide", "what stamps are", 20, {}, {{"progressbar_anchor", "UICollectionsJokerGuide"}})});
}

}  // namespace game
