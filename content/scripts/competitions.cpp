#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// One win streak after the other: the bee's, then those of the sheep, whose boosters are better.
Module CompetitionScripts() {
  Module competitions("competitions");
  const Expr level = Call("PlayerInfoGetCurrentM3Level");
  competitions.Function("bee_flies", {}, {Return(level >= 11 && level < 26)});
  competitions.Function("sheep_walks", {}, {Return(level >= 26 && level < 46)});
  competitions.Function("bee_walks", {}, {Return(level >= 46)});
  competitions.Function(
      "regatta_intro", {},
      Remark("На реке — Королевская регата!\nКто первым выиграет уровни подряд, получит сундук.", "UIIdleHud"));
  return competitions;
}

}  // namespace game::content
