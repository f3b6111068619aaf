// UIAttention rations the windows that the game opens unasked. Each group of them costs points of a budget that refills
// with time and is set anew after every level. A feature asks Allow, and if it shows its window says Paid.
//
// The first group that is refused reserves the budget for as long as it keeps asking.
#pragma once

#include <cstddef>
#include <functional>
#include <vector>

#include "records/settings/attention.h"

namespace game {

class UIAttention {
 public:
  static constexpr float BLOCK_LIFE_TIME_SEC = 0.5f;

  // The cycle counts the player's returns from a level.
  void Init(const ConfGameActivitiesSettings& conf, std::function<int()> idle_cycle);
  bool IsDisable() const;  // then all is allowed
  const ConfUIAttentionCost& Get(EnumUIAttentionGroup group) const;

  bool Allow(EnumUIAttentionGroup group, bool check_only = false);  // a mere check reserves nothing
  void Paid(EnumUIAttentionGroup group);
  void Tick();   // in frames in which the idle mode is ready for an activity
  void Regen();  // on each return from a level

  void AddToBlock(EnumUIAttentionGroup group, int cost);
  void RemoveFromBlock(EnumUIAttentionGroup group);  // for who gives up a window that it had asked for
  bool BlockIt(EnumUIAttentionGroup group) const { return !block_list.empty() && block_list.front().ui != group; }

  int attention = 0;

 private:
  struct UIAttentionBlock {
    EnumUIAttentionGroup ui;
    float wait;  // since it was last refused
    int cost;
  };

  void TickBlocks(float delta);
  void TickRegen(float delta);

  int return_attention = 0, max_attention = 0;
  std::vector<ConfUIAttentionCost> ui_list;
  std::vector<ConfUIAttentionRegen> regen_attention_list;
  std::size_t current_regen_attention = 0;
  float time = 0;  // towards the next refill
  std::function<int()> cycle;
  std::vector<UIAttentionBlock> block_list;  // in the order in which they were first refused
};

}  // namespace game
