// The corner of the board window in which a reward fills up while the player plays.
#pragma once

#include <cstdint>

#include "match3/view/ui_m3.h"

namespace game {

class UIM3::ISurpriseBoxWidget {
 public:
  virtual ~ISurpriseBoxWidget() = default;

  virtual bool IsVisible() const = 0;
  virtual bool NeedShowTutorial() const = 0;
  virtual void CheckTutorial() = 0;
  virtual void Show() = 0;
  virtual void Destroy() = 0;
  virtual void Tick() = 0;
  virtual void ConsiderNewChip(M3Chip& chip, M3SourceSpawn source) = 0;
  virtual void OnDamageChip(M3Chip& chip, M3DamageType damage_type, std::uint32_t source_type) = 0;
  virtual void OnComboChips(M3Chip& chip1, M3Chip& chip2) = 0;
  virtual void Hide() = 0;
};

}  // namespace game
