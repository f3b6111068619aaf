// Events whose content the maker has changed since the player last saw them.
#include <gtest/gtest.h>

#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_shop_walks.h"
#include "records/events/currency_events.h"
#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"
#include "records/events/presentation.h"
#include "records/events/rewards.h"
#include "records/progression/global_quests.h"
#include "records/progression/stock_enums.h"
#include "save/configs.h"
#include "testing/game/event_at_home.h"

namespace game {
namespace {

ConfGvntDecorShop& Shop(Configs& configs, const char* event) {
  return configs.Get<ConfGvntDecorShop>(std::string("@gvnt/") + event + "/shop");
}

void ClaimAll(GvntBase& event, int rewards) {
  for (int i = 0; i < rewards; ++i) event.hub.inventory->Add(*event.progress().ClaimNextReward());
  for (int place = 0; place < 20; ++place) event.progress().SetItemSeen(place, true);
}

struct ContentUpdate {
  const char* why;
  EnumGvntType type;
  int claimed;
  void (*update)(Configs&);
  std::vector<std::string> errors;
};

const ContentUpdate UPDATES[] = {
    {"its shop is gone",
     EnumGvntType::Christmas,
     1,
     [](Configs& configs) { configs.Get<ConfGvntBase>("@gvnt/lanterns").rewards = 0; },
     {"can't create progress conf", "Skipping progress loading", "can't be held"}},
    {"its track is shorter than the player's way, and nothing follows",
     EnumGvntType::Christmas,
     3,
     [](Configs& configs) {
       Shop(configs, "lanterns").milestones.resize(2);
       configs.Get<ConfGvntDecorShop>("@gvnt/lanterns/special_shop").milestones.clear();
     },
     {}},
    {"a chain has lost its first task, and a step gives coins alone",
     EnumGvntType::Pirate21,
     1,
     [](Configs& configs) {
       auto& chips = configs.Get<ConfGlobalQuestSequence>("@gvnt/pirate21/quests/chips").quests;
       chips.erase(chips.begin());
       Shop(configs, "pirate21").exchange_sequence[1].reward = {IInventory::MakeItem(int(EnumStock::MONEY), 150)};
     },
     {}},
    {"one task and one reward are left",
     EnumGvntType::Pirate21,
     1,
     [](Configs& configs) {
       configs.Get<ConfGvntGeoSociety>("@gvnt/pirate21").quest_task_slots.resize(1);
       Shop(configs, "pirate21").exchange_sequence.resize(1);
       configs.Get<ConfGvntGeoSociety>("@gvnt/pirate21").special_rewards = 0;
     },
     {}},
    {"it has more gifts and pots than its windows have places",
     EnumGvntType::FlowerFest,
     0,
     [](Configs& configs) {
       auto& event = configs.Get<ConfGvntGrowingPlants>("@gvnt/flowers");
       event.max_pots = 9;
       auto& milestones = Shop(configs, "flowers").milestones;
       while (milestones.size() < 6) milestones.push_back(ConfGvntDecorMilestone(milestones.back()));
     },
     {}},
    {"its levels give coins, and the first win nothing",
     EnumGvntType::Christmas22,
     1,
     [](Configs& configs) {
       for (auto& entry : configs.Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards").rewards) {
         entry.reward = {IInventory::MakeItem(int(EnumStock::MONEY), 5)};
         if (entry.min_win_streaks <= 0) entry.reward.clear();
       }
     },
     {}},
    {"it has more outfits than their window has places, one of them is gone, and no bonus levels",
     EnumGvntType::MahjongBoatClub22,
     1,
     [](Configs& configs) {
       auto& event = configs.Get<ConfGvntMahjongGame>("@gvnt/mahjong_boat_club22");
       event.dummies.resize(6, event.dummies.front());
       event.dummies.front() = 1;
       event.bonus_levels = 0;
     },
     {}},
    {"its shop is a track now, and has no gifts",
     EnumGvntType::SlaggersBirthday,
     0,
     [](Configs& configs) {
       Shop(configs, "birthday").milestones.clear();
       configs.Get<ConfGvntUIActions>("@gvnt/birthday/windows").shop.ui_class = "UIGvntDecorMilestones";
     },
     {"has no rewards"}},
    {"it has lost most of its windows",
     EnumGvntType::Christmas22,
     1,
     [](Configs& configs) {
       auto& windows = configs.Get<ConfGvntUIActions>("@gvnt/christmas22/ui_actions");
       windows.checkpoints = windows.ending = windows.ending_notice = windows.special_shop = {};
     },
     {}},
};

class UpdatedEvents : public testing::TestWithParam<ContentUpdate> {};

// Each event is played on after its update: its windows, a level, and its end.
TEST_P(UpdatedEvents, GoOnOrGo) {
  const ContentUpdate& one = GetParam();
  SCOPED_TRACE(one.why);
  PlayedGame game(WithEvent(one.type));
  ClaimAll(MeetEvent(game, one.type), one.claimed);
  for (const std::string& error : one.errors) game.ExpectError(error);
  game.update = one.update;
  game.Restart();
  game.ComeHome();
  for (int i = 0; i < 2; ++i) {
    game.WinLevel();
    game.ComeHome();
  }
  if (GvntBase* const event = G::self->gvnt_hub->FindAllowed(one.type)) {
    const std::function<void()> windows[] = {[&] { OpenEvent(*event); }, [&] { event->ui_actions.Shop(); },
                                             [&] { event->ui_actions.SpecialShop(); }};
    for (const auto& open : windows) {
      open();
      game.Step(5);
      game.ComeHome();
    }
  }
  game.Restart(5 * game.DAY);
  game.ComeHome();
  EXPECT_TRUE(game.IsAtHome());
}

INSTANTIATE_TEST_SUITE_P(, UpdatedEvents, testing::ValuesIn(UPDATES));

}  // namespace
}  // namespace game
