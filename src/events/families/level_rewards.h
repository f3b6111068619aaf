// LevelRewards is what an event gives for won levels: mystery boxes mostly, which come in three sizes.
#pragma once

#include <cstdint>
#include <string>

#include "common/settled_items.h"
#include "records/events/base.h"

namespace game {

class GvntBase;
struct ProtoMysteryBox;

class LevelRewards {
 public:
  using Items = SettledItems;
  enum Size { Small, Middle, Big };

  LevelRewards(const GvntBase& gvnt, std::uint32_t conf_id);

  // 0 until there is such a box.
  std::uint32_t GetBoxProtoId(Size size, const std::string& strid) const;
  bool IsTutorialBox(std::uint32_t proto_id) const;

  // Remember keeps what was granted until the HUD has shown it.
  void Remember(const Items& applied, const Items& bonus);
  std::uint32_t GetAmount() const;
  void Reset() { last_granted_reward.clear(); }

  static Items SplitReward(Items list, std::int64_t max_amount_per_batch);  // 250 by 100: 100, 100, 50; by 0: 250

  const ConfGvntM3ExtraReward& conf;
  Items last_granted_reward;

 private:
  const GvntBase& gvnt;
  mutable const ProtoMysteryBox* boxes[3] = {};
};

}  // namespace game
