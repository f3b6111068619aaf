/*
 * Runs a table of small changes to a season in which the main reward is owned and has uses, and
 * compares the booster id that comes out with the expected one. Season plays the battle pass hub,
 * the progress and the config repository in one object, and holds the inventory, so a case can
 * change whatever it needs in one place.
 */
#include "match3/session/super_rainbow_for_level.h"

#include <gtest/gtest.h>

#include <functional>

#include "battlepass/battle_pass_hub.h"
#include "match3/sim/rules/fake_boosters_inventory.h"
#include "match3/sim/setup/conf_repo.h"
#include "records/battlepass/battle_pass.h"
#include "records/match3/boosters.h"

namespace game {
namespace {

constexpr std::uint32_t RAINBOW = 1, USES = 2, SAMPLER = 3, SAMPLER_USES = 4;

// A pass that is active and allowed at all times. Only its end and its proto can be changed, and
// attaching does nothing.
class Pass : public IBattlePass {
 public:
  bool IsActive() const override { return true; }
  bool IsAllowed() const override { return true; }
  bool IsFinishedOrTimedOut() const override { return over; }
  const ProtoBattlePass* GetProto() const override { return &proto; }
  void AttachToM3(M3Sim*) override {}
  void DetachFromM3(M3Sim*) override {}
  void AttachToM3Meta(GameModeM3&) override {}
  void DetachFromM3Meta(GameModeM3&) override {}

  ProtoBattlePass proto;
  bool over = false;
};

struct Season : BattlePassHub, BattlePassProgressTracker, BattlePassProgress, M3IConfRepo {
  Season() {
    // The pointer leads back to this same object, so a copied season would still refer to the one
    // it was copied from.
    progress = this;
    pass.proto.podium.main_reward = RAINBOW;
    rainbow.id = RAINBOW;
    rainbow.use_id = USES;
    sampler.id = SAMPLER;
    sampler.use_id = SAMPLER_USES;
    // The booster and its uses are separate entries, and both are needed. With one of each, an
    // unchanged season is the case that yields RAINBOW.
    inventory.AddVictorious(RAINBOW, 1);
    inventory.AddVictorious(USES, 1);
  }
  // The method is const but must hand out a pass that can be changed. The seasons in this test are
  // not const objects themselves.
  IBattlePass* FindActive() const override { return const_cast<Pass*>(&pass); }
  const BattlePassProgress* GetProgress(const IBattlePass&) const override { return this; }
  bool HasSeenIntro() const override { return seen_intro; }
  int Count() const override { return 0; }
  std::uint32_t ClassAt(int) const override { return 0; }
  const ConfBase* At(int) const override { return nullptr; }
  const ConfBase* Find(std::uint32_t id) const override {
    // Only the two boosters have configs. The ids of their uses exist in the inventory alone.
    return id == RAINBOW ? &rainbow : id == SAMPLER ? &sampler : nullptr;
  }
  const ConfBase* Find(std::string_view) const override { return nullptr; }

  Pass pass;
  bool seen_intro = true;
  bool is_bonus_level = false;
  M3ConfAccumulativeBooster rainbow, sampler;
  M3FakeBoostersInventory inventory{0};
};

TEST(SuperRainbowForLevel, ComesWithTheSeasonsMainReward) {
  // Here change is applied to a fresh season, booster is the id expected afterwards, and what
  // names the case when it fails.
  struct Case {
    const char* what;
    std::function<void(Season&)> change;
    std::uint32_t booster;
  };
  for (const Case& c : {
           Case{"owned", [](Season&) {}, RAINBOW},
           Case{"a bonus level", [](Season& s) { s.is_bonus_level = true; }, 0},
           Case{"the season is over", [](Season& s) { s.pass.over = true; }, 0},
           Case{"the intro was not seen", [](Season& s) { s.seen_intro = false; }, 0},
           Case{"no uses left", [](Season& s) { s.inventory.ResetVictorious(USES); }, 0},
           Case{"a sampler that is not owned", [](Season& s) { s.rainbow.sampler = SAMPLER; }, RAINBOW},
           Case{"a sampler without uses",
                [](Season& s) {
                  // The rainbow and its uses are still owned here, yet 0 is expected: an owned
                  // sampler without uses does not fall back to the main booster.
                  s.rainbow.sampler = SAMPLER;
                  s.inventory.AddVictorious(SAMPLER, 1);
                },
                0},
           Case{"a sampler",
                [](Season& s) {
                  // Both boosters are complete in this case, and the sampler goes first.
                  s.rainbow.sampler = SAMPLER;
                  s.inventory.AddVictorious(SAMPLER, 1);
                  s.inventory.AddVictorious(SAMPLER_USES, 1);
                },
                SAMPLER},
       }) {
    // Built anew for each case, so that amounts and flags changed by one do not reach the next.
    Season season;
    c.change(season);
    EXPECT_EQ(GetSuperRainbowForLevel(season, &season, &season.inventory, season.is_bonus_level), c.booster) << c.what;
  }
  Season season;
  EXPECT_EQ(GetSuperRainbowForLevel(season, nullptr, &season.inventory, false), 0u);
  EXPECT_EQ(GetSuperRainbowForLevel(season, &season, nullptr, false), 0u);
}

}  // namespace
}  // namespace game
