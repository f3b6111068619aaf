/*
 * Hides what stands under the counters, brings back the coin counter and gives each kind of side
 * activity that has won something a numbered slot.
 */
#include "match3/mode/result/win_rewards.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "common/side_activities.h"
#include "core/text/format.h"

namespace game {

void WinRewards::Show(Place counters, const M3GameSession& game) {
  SetActiveAllChildren(counters, false);
  counters["coin_counter_anchor"].Show();
  int number = 0;
  using Kind = WinCounter::Kind;
  for (Kind kind = Kind::Race; kind <= Kind::Tournament; kind = Kind(int(kind) + 1)) {
    const WinCounter::Item item = G::self->side_activities->FirstWon(kind, game);
    if (item.is_empty()) continue;
    // The number grows only for a kind with a win, so no gaps appear: wins of the first and third
    // kinds take counter_anchor_01 and counter_anchor_02.
    const Place slot = counters[Format("counter_anchor_0{0}", {++number})];
    slot.Show();
    slot["counter_anim/text_counter"].Write(std::to_string(item.amount));
    slot["counter_anim/counter"].Draw(item.icon, SpriteFit::PreserveHeight);
  }
}

}  // namespace game
