// PackRewards shows what a pack holds in numbered panels, each with an "image" and a "text" somewhere below it.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "progression/inventory/item_lists.h"
#include "ui/place.h"

namespace game {

class Offer;

struct PackRewardsOptions {
  SettledItems old_rewards = {};
  SceneObject* single_panel = nullptr;
  bool replace_gold_icon = false;
};

class PackRewards {
 public:
  using Paths = std::span<const char* const>;

  // Panels that the layout lacks are skipped, those beyond the rewards hidden. A lone reward goes into the single
  // panel, if there is one. The old rewards count if they are as many.
  static void FillPackRewards(Place slot, const SettledItems& rewards, Paths paths,
                              const SettledItems& old_rewards = {}, std::string_view single_path = {});
  static void Fill(const SettledItems& rewards, const std::vector<SceneObject*>& panels,
                   const PackRewardsOptions& options = {});
  // Coins that come first keep the picture of the layout.
  static void FillReward(const SettledItems& rewards, const SettledItems& old_rewards, std::size_t i,
                         SceneObject& panel, bool replace_gold_icon);

  // DrawGoods draws a pack of the bank, or a heap of coins, as the layout "bank/goods" has it. Other goods keep the
  // picture of their place.
  static void DrawGoods(SceneObject& place, const Offer& goods);
};

}  // namespace game
