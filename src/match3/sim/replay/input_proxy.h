// Every move of the player reaches the board through a proxy, so that it can be written down on its way.
#pragma once

#include <cstdint>

#include "match3/sim/board/pos.h"

namespace game {

class M3Chip;
class M3Sim;

// The board's operations of the same names. False when the board refuses.
class M3IInputProxy {
 public:
  virtual ~M3IInputProxy() = default;

  virtual bool TrySwap(M3Pos pos1, M3Pos pos2) = 0;
  virtual bool TryActivateAt(M3Pos pos) = 0;
  virtual bool TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) = 0;
  virtual bool RequestControl(M3Chip& chip) = 0;
  virtual bool ReleaseControl(M3Chip& chip) = 0;
};

class M3PassthruProxy : public M3IInputProxy {
 public:
  explicit M3PassthruProxy(M3Sim& m3) : m3_(m3) {}

  bool TrySwap(M3Pos pos1, M3Pos pos2) override;
  bool TryActivateAt(M3Pos pos) override;
  bool TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) override;
  bool RequestControl(M3Chip& chip) override;
  bool ReleaseControl(M3Chip& chip) override;

  M3Sim& m3() const { return m3_; }

 private:
  M3Sim& m3_;
};

}  // namespace game
