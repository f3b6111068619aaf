#include "events/gvnt_hub.h"

#include <gmock/gmock.h>

#include "events/progress/gvnt_special_progress.h"
#include "progression/inventory/inventory.h"
#include "records/enum_names.h"
#include "records/events/currency_events.h"
#include "records/events/rewards.h"
#include "records/progression/items.h"
#include "testing/game/test_events.h"
#include "testing/heard_events.h"
#include "testing/stats_surroundings.h"
#include "testing/test_groups.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum EnumGvntStatus;
constexpr auto SlaggersBirthday = EnumGvntType::SlaggersBirthday, Christmas = EnumGvntType::Christmas;

constexpr std::uint32_t ELEPHANT = std::uint32_t(EnumStock::GVNT_ELEPHANT);

struct TestSchedule : IGvntSchedule {
  Task<GvntSyncStatus> Sync() override { return Answer(reply, is_late); }
  static Task<GvntSyncStatus> Answer(GvntSyncStatus reply, bool is_late) {
    if (is_late) co_await NextFrame{};
    co_return reply;
  }
  bool IsUnlocked() const override { return is_unlocked; }

  GvntSyncStatus reply{true, 0, {}};
  bool is_unlocked = true, is_late = false;
};

// A hub with a schedule that the test holds, and three kinds of events.
struct Events : StatsSurroundings {
  Events() : StatsSurroundings(AddKinds) {
    G::time_stamp_cached = NOW;
    ConfLimits once;
    once.items.resize(1);
    once.items[0].id = EnumLimit::gvnt_rewarded;
    once.items[0].max = 1;
    limits.Init(once);
    Restart();
  }

  static void AddKinds(ConfigBundle& bundle) {
    ConfGvnt catalogue;
    catalogue.ending_duration = 100;
    bundle.Add("@gvnt", catalogue);
    ConfGvntDecorShop shop;
    shop.id = 7;
    shop.gvnt_progress_class_name = "GvntProgressDecorShop";
    ProtoFestiveDecor piece;
    bundle.Add("@decor", piece);
    shop.shop_cards.resize(1);
    shop.shop_cards[0].decor_id = Configs::ID("@decor");
    bundle.Add("@shop", shop);
    ConfGvntCollectingCurrency markers;
    markers.gvnt_type = SlaggersBirthday;
    markers.rewards = 7;
    markers.collection_currency = EnumStock::GVNT_ELEPHANT;
    markers.currency_to_money_k = 0.5f;
    bundle.Add("@gvnt/markers", markers);
    markers.id = 31;
    markers.gvnt_type = EnumGvntType::Spring21;  // which has no markers
    bundle.Add("@gvnt/wrong", markers);
    ConfGvntClaimingCurrency victories;
    victories.gvnt_type = Christmas;
    victories.rewards = 7;
    bundle.Add("@gvnt/victories", victories);
    victories.id = 30;
    victories.gvnt_type = EnumGvntType::ChineseNY21;
    victories.is_individual = true;
    victories.duration = 50;
    bundle.Add("@gvnt/own", victories);
  }

  void Restart() {
    auto its_schedule = std::make_unique<TestSchedule>();
    schedule = its_schedule.get();
    hub = std::make_unique<GvntHub>(GvntServices{.configs = &configs,
                                                 .limits = &limits,
                                                 .GetTime = G::GetTimeStamp,
                                                 .inventory = &inventory,
                                                 .progress = &progress,
                                                 .special_progress = &special_progress,
                                                 .ab_testing = &groups},
                                    std::move(its_schedule),
                                    std::make_unique<GvntStoryLock>(
                                        &configs, &inventory, 21, [this] { return level; }, groups));
  }

  // "2 Active", for each event that the hub has.
  std::vector<std::string> Sync(std::vector<GvntInfo> infos) {
    schedule->reply.available_gvnt = std::move(infos);
    schedule->reply.stamp = G::GetTimeStamp() + server_is_ahead;
    was_synced = false;
    [](Events* test) -> Task<void> { test->was_synced = co_await test->hub->Sync(false); }(this).Forget();
    std::vector<std::string> list;
    for (const IGvnt* gvnt : hub->available)
      list.push_back(std::to_string(gvnt->Info().id) + " " +
                     std::string(ToEnumName<EnumGvntStatus>(std::int32_t(gvnt->Info().status))));
    return list;
  }

  static GvntInfo Info(std::uint32_t id, EnumGvntType type, EnumGvntStatus status, std::uint32_t ftime = NOW + 100000) {
    GvntInfo info;
    info.id = id;
    info.type = type;
    info.status = status;
    info.ftime = ftime;
    return info;
  }

  std::uint32_t level = 21, server_is_ahead = 5000;
  bool was_synced = false;
  Limits limits;
  Inventory inventory;
  TestGroups groups;
  GvntProgressTracker progress{configs, inventory};
  GvntSpecialProgressTracker special_progress{configs, progress};
  TestSchedule* schedule = nullptr;
  std::unique_ptr<GvntHub> hub;
};

TEST(GvntHub, FollowsItsSchedule) {
  Events events;
  std::vector<std::string> changes;
  const auto note = [&](const char* sign) {
    return [&changes, sign](const ICompetitiveActivity& gvnt) {
      changes.push_back(sign + std::to_string(gvnt.GetActivityId()));
    };
  };
  const Subscription added = events.hub->OnAdded.Subscribe(note("+")),
                     removed = events.hub->OnRemoved.Subscribe(note("-"));
  EXPECT_THAT(events.Sync({events.Info(1, SlaggersBirthday, Active), events.Info(2, Christmas, Incoming)}),
              ElementsAre("1 Active", "2 Incoming"));
  EXPECT_TRUE(events.hub->FindAvailable(SlaggersBirthday)->progress().HasBeenStarted());
  const IGvnt* const first = events.hub->available[0];
  EXPECT_THAT(events.Sync({events.Info(1, SlaggersBirthday, Finished)}), ElementsAre("1 Finished"));
  EXPECT_EQ(events.hub->available[0], first);

  // The first event is of another kind now, and this client doesn't know the second.
  EXPECT_THAT(events.Sync({events.Info(1, Christmas, Active), events.Info(3, EnumGvntType::Halloween, Active)}),
              ElementsAre("1 Active"));
  EXPECT_THAT(changes, ElementsAre("+1", "+2", "-2", "-1", "+1"));

  events.schedule->reply.success = false;
  EXPECT_THAT(events.Sync({}), ElementsAre("1 Active"));
  EXPECT_FALSE(events.was_synced);
  events.schedule->reply.success = true;
  events.schedule->is_unlocked = false;
  EXPECT_THAT(events.Sync({}), ElementsAre("1 Active"));
}

TEST(GvntHub, HoldsTheOtherEventsWhenOneCannotBeMade) {
  Events events;
  EXPECT_THAT(events.Sync({events.Info(1, EnumGvntType::Spring21, Active), events.Info(2, Christmas, Active)}),
              ElementsAre("2 Active"));
  EXPECT_TRUE(events.was_synced);
}

TEST(GvntHub, IsGoneWhenALateAnswerComes) {
  Events game;
  game.schedule->is_late = true;
  Task<bool> sync = game.hub->Sync(true);
  game.hub.reset();
  game.Step();
  game.Step();
  ASSERT_TRUE(sync.IsDone());
}

TEST(GvntHub, HoldsNewEventsBackUntilThePlayersLevel) {
  Events events;
  events.level = 20;
  EXPECT_THAT(events.Sync({events.Info(1, SlaggersBirthday, Active)}), IsEmpty());
  events.progress.GetProgress(TestGvnt(*events.hub, SlaggersBirthday)).RegisterStart(5);
  EXPECT_THAT(events.Sync({events.Info(1, SlaggersBirthday, Active), events.Info(2, Christmas, Active)}),
              ElementsAre("1 Active"))
      << "the player has taken part in the first";
}

TEST(GvntHub, CountsTheTimeByTheServersClock) {
  Events events;
  events.Sync({});
  const struct {
    EnumGvntStatus status;
    std::int32_t later;  // than the sync
    std::uint32_t left;
  } rows[] = {{Active, 0, 300}, {Active, 299, 1}, {Active, 301, 0},
              {Incoming, 0, 0}, {Finished, 0, 0}, {Active, -7200, 300}};  // the clock was put back
  for (const auto& row : rows) {
    const GvntInfo info = events.Info(1, SlaggersBirthday, row.status, events.NOW + events.server_is_ahead + 300);
    EXPECT_EQ(events.hub->SecondsLeft(info, events.NOW + std::uint32_t(row.later)), row.left) << row.later;
  }
}

TEST(GvntHub, LetsAnIndividualEventRunAlone) {
  Events events;
  events.configs.Get<ConfGvnt>("@gvnt").individual = {30};
  const GvntInfo other = events.Info(1, SlaggersBirthday, Active);
  EXPECT_THAT(events.Sync({other}), ElementsAre("30 Active", "1 Incoming"));
  EXPECT_FALSE(events.hub->HasFinishIndividual());
  EXPECT_THAT(events.hub->GetDataToSave().available, testing::SizeIs(1));
  G::time_stamp_cached += 50;
  EXPECT_THAT(events.Sync({other}), ElementsAre("30 Finished", "1 Active"));
  EXPECT_TRUE(events.hub->HasFinishIndividual());
}

TEST(GvntHub, LetsAnIndividualEventThatThePlayerHasBegunComeToItsEnd) {
  Events events;
  auto& listed = events.configs.Get<ConfGvnt>("@gvnt").individual;
  listed = {30};
  events.Sync({});
  listed.clear();
  events.Restart();
  events.schedule->is_unlocked = false;
  EXPECT_THAT(events.Sync({}), ElementsAre("30 Active")) << "an update syncs only higher levels";
  events.schedule->is_unlocked = true;
  EXPECT_THAT(events.Sync({}), ElementsAre("30 Active"));
  events.hub->available[0]->Finish();
  EXPECT_FALSE(GvntExtensions::IsActive(*events.hub->available[0])) << "also before the next answer";
  events.Restart();
  EXPECT_THAT(events.Sync({}), IsEmpty());
}

TEST(GvntHub, EndsNothingForGoodWhileTheDevicesClockIsAhead) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  const IGvnt& gvnt = *events.hub->available[0];
  for (const bool is_ahead : {false, true, false}) {
    G::time_stamp_cached = Events::NOW + (is_ahead ? 200000 : 0);
    events.hub->Tick();
    EXPECT_EQ(GvntExtensions::IsActive(gvnt), !is_ahead);
  }
}

TEST(GvntHub, HandsOutWhatIsLeftOfAnEventOnce) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  events.inventory.Add(ELEPHANT, 25);
  IGvnt& gvnt = *events.hub->available[0];
  SettledItems rewards, converted;
  EXPECT_FALSE(events.hub->TryGetFinalRewards(gvnt, rewards, converted)) << "it runs still";
  events.Sync({events.Info(1, SlaggersBirthday, Finished)});
  ASSERT_TRUE(events.hub->TryGetFinalRewards(gvnt, rewards, converted));
  EXPECT_EQ(rewards.at(0).proto_id, events.MONEY);
  EXPECT_EQ(rewards.at(0).amount, 12);
  EXPECT_EQ(converted.at(0).amount, 25);
  EXPECT_FALSE(events.hub->TryGetFinalRewards(gvnt, rewards, converted));
  EXPECT_THAT(rewards, IsEmpty());
}

TEST(GvntHub, LeavesTheNextEventOfAKindWhatItHas) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  events.Sync({events.Info(1, SlaggersBirthday, Finished), events.Info(2, SlaggersBirthday, Active)});
  events.inventory.Add(ELEPHANT, 25);
  events.hub->available[0]->Finish();
  EXPECT_EQ(events.inventory.GetTotalAmount(ELEPHANT), 25);
  events.hub->available[1]->Finish();
  EXPECT_EQ(events.inventory.GetTotalAmount(ELEPHANT), 0);
}

TEST(GvntHub, LeavesAnEventWhatItHasWhileTheNextOfItsKindIsOnlyAnnounced) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  events.inventory.Add(ELEPHANT, 25);
  events.Sync({events.Info(1, SlaggersBirthday, Active), events.Info(2, SlaggersBirthday, Incoming)});
  EXPECT_EQ(events.inventory.GetTotalAmount(ELEPHANT), 25);
  EXPECT_EQ(events.hub->FindAllowed(SlaggersBirthday), events.hub->available[0]);
  events.Sync({events.Info(1, SlaggersBirthday, Finished), events.Info(2, SlaggersBirthday, Active)});
  EXPECT_EQ(events.inventory.GetTotalAmount(events.MONEY), 12);
  EXPECT_TRUE(events.hub->available[1]->progress().HasBeenStarted());
}

TEST(GvntHub, KeepsAnEventThatEndedWhileAnIndividualOneHeldItBack) {
  Events events;
  const GvntInfo begun = events.Info(1, SlaggersBirthday, Active, events.NOW + events.server_is_ahead + 40);
  events.Sync({begun});
  events.configs.Get<ConfGvnt>("@gvnt").individual = {30};
  EXPECT_THAT(events.Sync({begun}), ElementsAre("1 Incoming", "30 Active"));
  G::time_stamp_cached += 45;
  EXPECT_THAT(events.Sync({}), ElementsAre("1 Finished", "30 Active")) << "what is left of it is still to be paid";
}

TEST(GvntHub, KeepsAnEventForWhomItLastsLonger) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  events.hub->available[0]->progress().SetAutoProlongTime(5000);
  EXPECT_THAT(events.Sync({}), ElementsAre("1 Active"));
  EXPECT_EQ(events.hub->available[0]->SecondsLeft(), 5000u);
  G::time_stamp_cached += 5000;
  EXPECT_THAT(events.Sync({}), ElementsAre("1 Finished")) << "what is left of it is still to be paid";
}

TEST(GvntHub, PaysOnAnotherDeviceWhatTheServersHaveDropped) {
  constexpr std::uint32_t MINUTE = 60, SHORTEST = 7 * 86'400;
  const struct {
    const char* what;
    std::uint32_t played_for, bought, waits;
    const char* then;
  } rows[] = {{"it may be over", SHORTEST, 0, ServerList::LIKELY_AFTER, "1 Finished"},
              {"it can't be over yet", 0, 0, ServerList::CERTAIN_AFTER, "1 Finished"},
              {"there is more time", 0, 3600, 0, "1 Active"},
              {"that is over, too", 3600, 3600, 0, "1 Finished"}};
  for (const auto& row : rows) {
    SCOPED_TRACE(row.what);
    Events events;
    events.Sync({events.Info(1, SlaggersBirthday, Active)});
    GvntProgress& progress = events.hub->available[0]->progress();
    progress.SetSeenIntro(true);
    if (row.bought != 0) progress.SetProlongTime(row.bought);
    G::time_stamp_cached += row.played_for;
    events.Restart();  // without what the first device has kept
    std::uint32_t waited = 0;
    for (; events.Sync({}).empty() && waited < SHORTEST; waited += MINUTE) G::time_stamp_cached += MINUTE;
    EXPECT_EQ(waited, row.waits);
    EXPECT_THAT(events.Sync({}), ElementsAre(row.then));
    events.hub->available[0]->Finish();
    EXPECT_THAT(events.Sync({}), IsEmpty());
  }
}

TEST(GvntHub, SellsTimeByThePlayersClock) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  events.hub->available[0]->progress().SetProlongTime(3600);
  events.hub->SaveToLocal();
  events.Restart();
  events.hub->LoadFromLocal();
  EXPECT_EQ(events.hub->available.at(0)->SecondsLeft(), 3600u);
}

TEST(GvntHub, PaysWhatIsLeftOfAnEventBeforeTheNextOfItsKindBegins) {
  for (const auto& [is_forgotten, is_other_device] : {std::pair{false, false}, {true, false}, {true, true}}) {
    Events events;
    events.Sync({events.Info(1, SlaggersBirthday, Active)});
    events.hub->available[0]->progress().SetSeenIntro(true);
    events.inventory.Add(ELEPHANT, 25);
    if (is_other_device) events.Restart();
    std::vector<GvntInfo> listed{events.Info(1, SlaggersBirthday, Finished), events.Info(2, SlaggersBirthday, Active)};
    if (is_forgotten) listed.erase(listed.begin());
    events.Sync(listed);
    EXPECT_EQ(events.inventory.GetTotalAmount(ELEPHANT), 0) << is_forgotten << is_other_device;
    EXPECT_EQ(events.inventory.GetTotalAmount(events.MONEY), 12) << is_forgotten << is_other_device;
  }
}

TEST(GvntHub, LetsTheNextEventOfAKindWaitWhileThePlayerHasMoreTime) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  events.inventory.Add(ELEPHANT, 25);
  events.hub->available[0]->progress().SetProlongTime(5000);
  const GvntInfo next = events.Info(2, SlaggersBirthday, Active);
  EXPECT_THAT(events.Sync({next}), ElementsAre("1 Active", "2 Incoming"));
  EXPECT_EQ(events.inventory.GetTotalAmount(ELEPHANT), 25);
  G::time_stamp_cached += 5000;
  EXPECT_THAT(events.Sync({next}), ElementsAre("1 Finished", "2 Active"));
  EXPECT_EQ(events.inventory.GetTotalAmount(events.MONEY), 12);
}

TEST(GvntHub, BeginsTheNextEventOfAKindThoughTheLastOneFails) {
  struct Spoilt : TestGvnt {
    using TestGvnt::TestGvnt;
    bool TryGetFinalRewards(SettledItems&, SettledItems&) override { throw Error("The prizes are spoilt"); }
  };
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  Spoilt last(*events.hub, SlaggersBirthday);
  events.hub->available = {&last};
  EXPECT_THAT(events.Sync({events.Info(1, SlaggersBirthday, Finished), events.Info(2, SlaggersBirthday, Active)}),
              ElementsAre("2 Active"));
}

TEST(GvntHub, FollowsABegunEventThoughNewOnesNeedAHigherLevel) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active)});
  events.level = 20;
  EXPECT_THAT(events.Sync({events.Info(1, SlaggersBirthday, Finished)}), ElementsAre("1 Finished"));
}

TEST(GvntHub, RemembersItsListOnTheDevice) {
  Events events;
  events.Sync({events.Info(1, SlaggersBirthday, Active, events.NOW + events.server_is_ahead + 60)});
  events.hub->SaveToLocal();
  events.Restart();
  events.hub->LoadFromLocal();
  ASSERT_THAT(events.hub->available, testing::SizeIs(1));
  EXPECT_EQ(events.hub->available[0]->SecondsLeft(), 60u);
  Preferences::Get().SetString("gvnt_hub", "broken");
  events.Restart();
  events.hub->LoadFromLocal();
  EXPECT_THAT(events.hub->available, IsEmpty());
}

}  // namespace
}  // namespace game
