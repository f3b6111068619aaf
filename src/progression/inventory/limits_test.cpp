/*
 * Runs Limits and its adapters against a small configuration with one kind for each way an entry
 * can end. Stamps are small numbers given by hand, so the tests can stand just before, on and just
 * after the end of a lifetime. One test instead uses a whole played game, because it needs a save
 * and a restart under a changed clock.
 */
#include "progression/inventory/limits.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/time/date_time.h"
#include "engine/base/error.h"
#include "records/events/rewards_enums.h"
#include "records/save/state.h"
#include "testing/game/played_game.h"

namespace game {
namespace {

constexpr EnumLimit TOTAL = EnumLimit::ads_video_daily_total, FLAG = EnumLimit::game_rated,
                    LASTING = EnumLimit::gvnt_welcomed;

// The kinds cover a lifetime with and without automatic removal, one without end and one of 0
// seconds. The tests use derby_shown as a kind that is not configured, so it must not be added
// here.
ConfLimits Kinds() {
  ConfLimits conf;
  for (const auto& [id, max, ttl, removed] : {std::tuple{TOTAL, 3u, 100, true},
                                              {FLAG, 9u, 100, false},
                                              {LASTING, 1000u, -1, true},
                                              {EnumLimit::sessions_counter, 99u, -1, true},
                                              {EnumLimit::reminder_pause, 5u, 0, true}}) {
    ConfLimit& item = conf.items.emplace_back();
    item.id = id;
    item.max = max;
    item.ttl = ttl;
    item.auto_removed = removed;
  }
  return conf;
}

TEST(Limits, StayWithinTheirBounds) {
  Limits limits(Kinds());
  // Going below zero still makes an entry, with value 0 and time 10. The later addition at 20
  // changes the value but not that time.
  EXPECT_EQ(limits.Add(TOTAL, -5, 10), 0u);
  EXPECT_TRUE(limits.HasAnyRelated(TOTAL));
  EXPECT_EQ(limits.Add(TOTAL, 7, 20), 3u);
  EXPECT_EQ(limits.GetCreationTime(TOTAL), 10u);
  EXPECT_FALSE(limits.IncIfNotMax(TOTAL, 20));
  EXPECT_EQ(limits.Set(TOTAL, 1, 20), 1u);
  EXPECT_TRUE(limits.IncIfNotMax({TOTAL, 5}, 20));  // another argument, another entry
  EXPECT_EQ(limits.TryGetValue(TOTAL), 1u);
  // The entry from 10 is 190 seconds old here and its lifetime is 100, so 2 must be set from
  // nothing.
  EXPECT_EQ(limits.Set(TOTAL, 2, 200), 2u);  // also when the old entry has just run out
  try {
    limits.IsMax({EnumLimit::derby_shown, 4});
    FAIL();
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(), "Bad conf: derby_shown, arg:4");
  }
}

TEST(Limits, PassWithTime) {
  struct Case {
    EnumLimit kind;
    std::uint32_t age;
    bool active, expired, kept;
    std::uint32_t seconds;
  };
  // The ages 99, 100 and 101 lie around the lifetime of 100. At exactly 100 the entry is neither
  // active nor expired but still kept. The flag shows that an expired entry stays when its kind is
  // not removed automatically.
  for (const Case& c : {Case{TOTAL, 99, true, false, true, 1},
                        {TOTAL, 100, false, false, true, 0},
                        {TOTAL, 101, false, true, false, 0},
                        {FLAG, 101, false, true, true, 0},
                        {LASTING, 5000, true, false, true, 0},
                        {EnumLimit::reminder_pause, 5000, false, false, true, 0}}) {
    Limits limits(Kinds());
    limits.Inc(c.kind, 1000);
    const std::uint32_t now = 1000 + c.age;
    EXPECT_EQ(limits.GetAllActiveRelated(c.kind, now).Count(), c.active) << int(c.kind) << " " << c.age;
    EXPECT_EQ(limits.GetAllExpiredRelated(c.kind, now, false).Count(), c.expired) << int(c.kind) << " " << c.age;
    // This call sweeps out expired entries, so it has to come after both counts and before the
    // check of what is kept.
    EXPECT_EQ(limits.GetSecondsBeforeExpired(c.kind, now), c.seconds);
    EXPECT_EQ(limits.HasAnyRelated(c.kind), c.kept) << int(c.kind) << " " << c.age;
  }
}

TEST(Limits, AreFoundAsFarAsTheyAreKnown) {
  Limits limits(Kinds());
  // The highest argument shows that it fills the upper half of the packed id without touching the
  // kind.
  limits.Add({FLAG, 0xFFFFFFFF}, 2, 10);
  DataGame state;
  limits.Save(state);
  // The row of an unconfigured kind is put in by hand, since Add would throw for it.
  state.limits.emplace_back().packed_id = LimitId(EnumLimit::derby_shown).Pack();
  limits.Add(EnumLimit::none, 3, 10);
  // This addition sweeps the list, and the entry without a kind has to survive that.
  limits.Add(FLAG, 1, 10);
  EXPECT_EQ(limits.TryGetValue(EnumLimit::none), 3u) << "of a record that names no kind";
  Limits later(Kinds());
  later.Load(state);
  Limit limit;
  EXPECT_TRUE(later.TryGetLimit({FLAG, 0xFFFFFFFF}, limit));
  EXPECT_EQ(limit.value, 2u);
  EXPECT_EQ(limit.mtime, 10u);
  EXPECT_FALSE(later.HasAnyRelated(EnumLimit::derby_shown));
  later.Save(state);
  EXPECT_EQ(std::ranges::count(state.limits, LimitId(EnumLimit::derby_shown).Pack(), &DataLimit::packed_id), 1)
      << "a later version may know it";
}

TEST(Limits, AreListedWithTheNewestFirstAlsoWhenTheServersHaveSortedThem) {
  Limits limits(Kinds());
  limits.Inc({TOTAL, 7}, 10);
  limits.Inc({TOTAL, 5}, 20);
  DataGame state;
  limits.Save(state);
  // The argument is the upper half of the packed id, so the sorting puts the newer entry, 5,
  // first. Load must order the rows by time again, or the walk from the end would begin with 7.
  std::ranges::sort(state.limits, {}, &DataLimit::packed_id);
  limits.Load(state);
  EXPECT_EQ(limits.GetAllActiveRelated(TOTAL, 30)[0].id.arg, 5u);
}

TEST(Limits, FollowAClockThatWasAheadBack) {
  PlayedGame game({.level = 23, .knows_everything = true});
  game.Restart(300 * game.DAY);
  G::self->limits->Inc(EnumLimit::ads_video_chest_cooldown, G::GetTimeStamp());
  game.Restart(-300 * game.DAY);
  // If Load kept the stamp from the future, about 300 days would be left instead of at most 300
  // seconds.
  EXPECT_LE(G::self->limits->GetSecondsBeforeExpired(EnumLimit::ads_video_chest_cooldown, G::GetTimeStamp()), 300u);
}

TEST(Limits, ServeAsSwitches) {
  Limits limits(Kinds());
  std::uint32_t now = 10;
  LimitBitSwitchAdapter bits(limits, LASTING, [&] { return now; });
  bits.Set(3);
  now = 20;
  // Only the lowest five bits of the number count, so 32 is switch 0. Together with switch 3 the
  // mask is 1 + 8 = 9, and the entry now carries the time 20.
  bits.Set(32);
  EXPECT_EQ(limits.TryGetValue(LASTING), 9u);
  EXPECT_EQ(limits.GetCreationTime(LASTING), 20u);
  bits.Reset(3);
  EXPECT_TRUE(bits.IsOn(0));
  EXPECT_FALSE(bits.IsOn(3));
}

TEST(Limits, MayBeAsHighAsTheirNumbersGo) {
  for (const std::uint32_t max : {0xFFFFFFFFu, 0x7FFFFFFFu}) {
    ConfLimits conf;
    conf.items.emplace_back().id = EnumLimit::tmnt_milestone_seen_mask;
    conf.items[0].max = max;
    Limits limits(conf);
    // A maximum above the signed range must not turn negative in the clamp, which would lose this
    // first 1.
    EXPECT_EQ(limits.Inc(EnumLimit::tmnt_milestone_seen_mask, 1), 1u);
    LimitBitSwitchAdapter bits(limits, {EnumLimit::tmnt_milestone_seen_mask, 7});
    bits.Set(3);
    bits.Set(31);
    // With all 32 bits allowed both switches stay on. With 0x7FFFFFFF there is no room for switch
    // 31, and only 8 remains.
    EXPECT_EQ(limits.TryGetValue({EnumLimit::tmnt_milestone_seen_mask, 7}), max & (1u << 31 | 8));
  }
}

TEST(SessionsCounter, CountsWithinOneDayOfThePlayer) {
  Limits limits(Kinds());
  auto now = std::uint32_t(ToStamp(DateTime(2026, 5, 4, 23, 50, 0, DateKind::Local)));
  SessionsCounter sessions(EnumTimeUnit::Day, limits, [&] { return now; });
  for (std::uint32_t i = 1; i <= 3; ++i) EXPECT_EQ(sessions.Inc(), i);
  // From 23:50:00 this leads to 23:59:59, the last second of the same day. One second later the
  // date changes, and the count starts again at 1.
  now += 599;
  EXPECT_EQ(sessions.Get(), 3u);
  ++now;
  EXPECT_EQ(sessions.Inc(), 1u);
}

}  // namespace
}  // namespace game
