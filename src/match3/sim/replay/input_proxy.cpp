/*
 * Hands each input straight to the board and returns the board's answer unchanged, keeping no
 * record. The chip operations take a reference, so the board always gets an address.
 */
#include "match3/sim/replay/input_proxy.h"

#include "match3/sim/sim.h"

namespace game {

bool M3PassthruProxy::TrySwap(M3Pos pos1, M3Pos pos2) {
  return m3_.TrySwap(pos1, pos2);
}
bool M3PassthruProxy::TryActivateAt(M3Pos pos) {
  return m3_.TryActivateAt(pos);
}
bool M3PassthruProxy::TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) {
  return m3_.TryApplyBooster(id, pos1, pos2);
}
bool M3PassthruProxy::RequestControl(M3Chip& chip) {
  return m3_.RequestControl(&chip);
}
bool M3PassthruProxy::ReleaseControl(M3Chip& chip) {
  return m3_.ReleaseControl(&chip);
}

}  // namespace game
