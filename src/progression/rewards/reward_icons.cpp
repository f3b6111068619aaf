/*
 * Finds the child of the layout that is drawn for an item, hides all children and turns that one
 * on. An item is first looked up in the configs as one of the special kinds; only then is its id
 * read as a stock.
 */
#include "progression/rewards/reward_icons.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "records/progression/items.h"
#include "records/progression/stock.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game::RewardIcons {
namespace {

// The names are those of children in the layout and do not follow the stock's: the hammer shows
// reward_booster_seal. A nullptr leads Show to the placeholder.
const char* ChildOfStock(EnumStock stock) {
  switch (stock) {
    case EnumStock::M3_BOOSTER_GLOVE: return "reward_booster_glove";
    case EnumStock::M3_BOOSTER_RAINBOW: return "reward_booster_rainbow";
    case EnumStock::M3_BOOSTER_DOUBLE_ROCKET: return "reward_booster_rocket";
    case EnumStock::M3_BOOSTER_HBBOMB: return "reward_booster_bomb";
    case EnumStock::M3_BOOSTER_SLEDGEHAMMER: return "reward_booster_feather";
    case EnumStock::M3_BOOSTER_HAMMER: return "reward_booster_seal";
    case EnumStock::M3_BOOSTER_BONUS_MOVES: return "reward_additional_moves";
    case EnumStock::M3_STAR: return "reward_star";
    case EnumStock::MONEY: return "reward_coin";
    default: return nullptr;
  }
}

const char* ChildOfEndlessStock(EnumStock stock) {
  switch (stock) {
    case EnumStock::M3_BOOSTER_RAINBOW: return "reward_booster_endless_rainbow";
    case EnumStock::M3_BOOSTER_HBBOMB: return "reward_booster_endless_bomb";
    case EnumStock::M3_BOOSTER_DOUBLE_ROCKET: return "reward_booster_endless_rocket";
    default: return nullptr;
  }
}

const char* ChildOfItem(std::uint32_t id) {
  Configs& configs = *G::self->conf;
  // An endless item ends here even without a picture of its own; it then gets the placeholder.
  if (const auto* endless = configs.Find<ProtoInfinityStock>(id))
    return ChildOfEndlessStock(EnumStock(endless->infinity_stock));
  if (configs.Find<ProtoTimedBonusItem>(id)) return "reward_x2_goals";
  if (configs.Find<ProtoTimedBoosterItem>(id)) return "reward_heart_infinite";
  return ChildOfStock(EnumStock(id));
}

}  // namespace

SceneObject& Show(Place reward_icons, const ItemAmount& reward) {
  // A layout used before may still show the child of the last reward.
  SetActiveAllChildren(reward_icons, false);
  const char* const own = ChildOfItem(reward.proto_id);
  const Place shown = reward_icons[own ? own : "icon_placeholder"];
  if (!own) shown.Draw(UIRewardUtils::GetIcon(reward, true));
  shown.Show();
  return shown;
}

}  // namespace game::RewardIcons
