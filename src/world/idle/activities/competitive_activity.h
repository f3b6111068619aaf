// Side activities compete for the screen between levels. This is what each tells of itself, and who goes first.
#pragma once

#include <cstdint>

#include "records/progression/conditional_rewards_enums.h"

namespace game {

class ICompetitiveActivity {
 public:
  virtual EnumActivityType GetActivityType() const = 0;
  virtual std::uint32_t GetActivityId() const = 0;
  virtual std::uint64_t GetPriority() const = 0;

 protected:
  ~ICompetitiveActivity() = default;
};

struct CompetitiveActivitiesUtils {
  // CalcPriority ranks an activity that has run out above all that run, and of those the one that ends first.
  static std::uint64_t CalcPriority(std::uint32_t seconds_left, std::uint32_t finish_stamp) {
    return std::uint64_t{seconds_left == 0} << 32 | ~finish_stamp;
  }
  // SortByPriority tells whether the first activity goes before the second.
  static bool SortByPriority(const ICompetitiveActivity* a, const ICompetitiveActivity* b) {
    return a->GetPriority() > b->GetPriority();
  }
};

}  // namespace game
