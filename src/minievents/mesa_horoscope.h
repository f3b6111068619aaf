// The horoscope: a run of levels, some of which can be tried only once.
#pragma once

#include <vector>

#include "minievents/mesa_manager.h"
#include "records/shared/shared.h"

namespace game {

class Configs;

class MesaGameplayM3Accumulation : public IMesaGameplayM3Attachable {  // stub: the gameplay itself
 public:
  virtual bool IsLevelDisposable() const { return false; }                    // stub: the present level has one try
  virtual bool IsLevelDisposable(const M3ConfLevel&) const { return false; }  // stub: the same of any level
};

class MesaHoroscope : public MesaBase {
 public:
  virtual std::vector<ItemAmount> GetCurrentLevelPossibleRewards(Configs&) const {
    return {};
  }  // stub: the level's rewards

  MesaGameplayM3Accumulation* m3_gameplay = nullptr;
};

}  // namespace game
