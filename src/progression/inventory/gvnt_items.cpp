/*
 * Splits rewards into groups by looking up which kind of record each id has, keeping the order of
 * the rewards within each group.
 */
#include "progression/inventory/gvnt_items.h"

#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {

GvntItems GvntExtensions::SeparateGvntItems(const SettledItems& rewards, Configs& configs) {
  GvntItems items;
  for (const SettledItem& reward : rewards) {
    const std::uint32_t id = reward.proto_id;
    // The first kind that matches wins, so a reward lands in one group at most. Clothes are tested
    // last, and a match there drops the reward.
    if (configs.Find<ProtoFestiveDecor>(id) || configs.Find<ProtoGeoSocietyDecor>(id))
      items.decor.push_back(reward);
    else if (configs.Find<ProtoDressFestive>(id))
      items.dresses.push_back(reward);
    else if (configs.Find<ProtoGvntPlayerAvatar>(id))
      items.avatars.push_back(reward);
    else if (!configs.Find<ProtoClothesItem>(id))
      items.other.push_back(reward);
  }
  return items;
}

}  // namespace game
