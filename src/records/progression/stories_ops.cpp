/*
 * Supplies the starting cost of a quest task: one M3_STAR, in ItemAmount's default amount.
 */
#include "records/progression/stock.h"
#include "records/progression/stories.h"

namespace game {

std::vector<ItemAmount> ConfQuestTask::start_cost() {
  ItemAmount star;
  star.proto_id = std::uint32_t(EnumStock::M3_STAR);
  return {star};
}

}  // namespace game
