#include <gtest/gtest.h>

#include <functional>

#include "match3/session/super_rainbow_for_level.h"
#include "match3/sim/rules/fake_boosters_inventory.h"
#include "match3/sim/setup/conf_repo.h"
#include "records/match3/boosters.h"
#include "testing/game/test_season.h"

namespace game {
namespace {

constexpr std::uint32_t RAINBOW = 1, USES = 2, SAMPLER = 3, SAMPLER_USES = 4;

struct Season : TestSeason, M3IConfRepo {
  Season() : TestSeason(R"({"podium": {"main_reward": 1}})") {
    rainbow.id = RAINBOW;
    rainbow.use_id = USES;
    sampler.id = SAMPLER;
    sampler.use_id = SAMPLER_USES;
    boosters.AddVictorious(RAINBOW, 1);
    boosters.AddVictorious(USES, 1);
  }
  int Count() const override { return 0; }
  std::uint32_t ClassAt(int) const override { return 0; }
  const ConfBase* At(int) const override { return nullptr; }
  const ConfBase* Find(std::uint32_t id) const override {
    return id == RAINBOW ? &rainbow : id == SAMPLER ? &sampler : nullptr;
  }
  const ConfBase* Find(std::string_view) const override { return nullptr; }

  bool is_bonus_level = false;
  M3ConfAccumulativeBooster rainbow, sampler;
  M3FakeBoostersInventory boosters{0};
};

TEST(SuperRainbowForLevel, ComesWithTheSeasonsMainReward) {
  struct Case {
    const char* what;
    std::function<void(Season&)> change;
    std::uint32_t booster;
  };
  for (const Case& c : {
           Case{"owned", [](Season&) {}, RAINBOW},
           Case{"a bonus level", [](Season& s) { s.is_bonus_level = true; }, 0},
           Case{"the season is over", [](Season& s) { s.End(1); }, 0},
           Case{"the intro was not seen", [](Season& s) { s.player().SetSeenIntro(false); }, 0},
           Case{"no uses left", [](Season& s) { s.boosters.ResetVictorious(USES); }, 0},
           Case{"a sampler that is not owned", [](Season& s) { s.rainbow.sampler = SAMPLER; }, RAINBOW},
           Case{"a sampler without uses",
                [](Season& s) {
                  s.rainbow.sampler = SAMPLER;
                  s.boosters.AddVictorious(SAMPLER, 1);
                },
                0},
           Case{"a sampler",
                [](Season& s) {
                  s.rainbow.sampler = SAMPLER;
                  s.boosters.AddVictorious(SAMPLER, 1);
                  s.boosters.AddVictorious(SAMPLER_USES, 1);
                },
                SAMPLER},
       }) {
    Season season;
    c.change(season);
    EXPECT_EQ(GetSuperRainbowForLevel(season, season.hub.FindMainReward(), &season.boosters, season.is_bonus_level),
              c.booster)
        << c.what;
  }
  Season season;
  EXPECT_EQ(GetSuperRainbowForLevel(season, 0, &season.boosters, false), 0u);
  EXPECT_EQ(GetSuperRainbowForLevel(season, season.hub.FindMainReward(), nullptr, false), 0u);
}

}  // namespace
}  // namespace game
