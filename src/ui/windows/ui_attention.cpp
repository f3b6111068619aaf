/*
 * Weighs the cost of a group of windows against a budget of points. Allow compares the two, Paid
 * takes the points, and Tick refills them and ages the queue of refused groups. The front of that
 * queue holds back other groups that cost something. Until Init has filled the lists, everything
 * is allowed.
 */
#include "ui/windows/ui_attention.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene.h"
#include "ui/ui.h"

namespace game {
namespace {

// Some groups come only before the first level of a run, and some only after one.
bool MayComeNow(const ConfUIAttentionCost& conf, const std::function<int()>& cycle) {
  const bool is_first_cycle = !cycle || cycle() == 0;
  return is_first_cycle ? conf.after_start : conf.after_return;
}

}  // namespace

void UIAttention::Init(const ConfGameActivitiesSettings& conf, std::function<int()> idle_cycle) {
  *this = {};
  ui_list = conf.ui_list;
  attention = conf.start_attention;
  return_attention = conf.return_attention;
  max_attention = conf.max_attention;
  regen_attention_list = conf.regen_attention;
  cycle = std::move(idle_cycle);
}

bool UIAttention::IsDisable() const {
  return !UI::FEATURE_ATTENTION || regen_attention_list.empty() || ui_list.empty();
}

// The last of a group's rows counts; the very last row serves groups that have none.
const ConfUIAttentionCost& UIAttention::Get(EnumUIAttentionGroup group) const {
  // An empty table makes at() throw, so the methods below ask IsDisable before they come here.
  const auto found = std::ranges::find(ui_list.rbegin(), ui_list.rend(), group, &ConfUIAttentionCost::ui);
  return found == ui_list.rend() ? ui_list.at(ui_list.size() - 1) : *found;
}

bool UIAttention::Allow(EnumUIAttentionGroup group, bool check_only) {
  if (IsDisable()) return true;
  const ConfUIAttentionCost& conf = Get(group);
  if (!MayComeNow(conf, cycle)) return false;

  // Groups that cost nothing pass a reservation, since they take nothing from what is being saved.
  const bool is_reserved = BlockIt(group) && conf.attention_cost > 0;
  const bool is_allowed = attention >= conf.attention_cost && !is_reserved;
  if (check_only) return is_allowed;
  // Regen may set the budget above max_attention, so the greater of the two counts. With both at
  // 2, a cost of 3 is refused without being queued.
  const bool has_hope = conf.attention_cost <= std::max(max_attention, return_attention);
  if (is_allowed)
    RemoveFromBlock(group);
  else if (has_hope)  // or else nobody would ever get the budget
    AddToBlock(group, conf.attention_cost);
  return is_allowed;
}

void UIAttention::Paid(EnumUIAttentionGroup group) {
  if (!IsDisable()) attention = std::max(attention - Get(group).attention_cost, 0);
}

void UIAttention::Regen() {
  if (IsDisable()) return;
  attention = return_attention;
  current_regen_attention = 0;
}

void UIAttention::AddToBlock(EnumUIAttentionGroup group, int cost) {
  // A repeated request keeps its place and its first cost; only its wait starts over.
  const auto waiting = std::ranges::find(block_list, group, &UIAttentionBlock::ui);
  if (waiting == block_list.end())
    block_list.push_back({group, 0, cost});
  else
    waiting->wait = 0;
}

void UIAttention::RemoveFromBlock(EnumUIAttentionGroup group) {
  std::erase_if(block_list, [group](const UIAttentionBlock& block) { return block.ui == group; });
}

void UIAttention::Tick() {
  if (IsDisable()) return;
  const float delta = Scenes::Get().clock.delta;
  TickBlocks(delta);
  TickRegen(delta);
}

void UIAttention::TickBlocks(float delta) {
  if (block_list.empty()) return;
  UIAttentionBlock& first = block_list.front();
  // Only the front ages. While the budget is short of its cost it stays, even if it has stopped
  // asking, unless the cycle rules it out.
  const bool has_stopped_asking = first.wait > BLOCK_LIFE_TIME_SEC && attention >= first.cost;
  if (has_stopped_asking || !MayComeNow(Get(first.ui), cycle))
    block_list.erase(block_list.begin());
  else
    first.wait += delta;
}

// The steps are used in order, and the last one repeats.
void UIAttention::TickRegen(float delta) {
  // A full budget stops the clock, too.
  if (attention >= max_attention) return;
  time += delta;
  const ConfUIAttentionRegen& step = regen_attention_list[current_regen_attention];
  if (time < float(step.time_sec)) return;
  // The surplus counts towards the next step. Steps of 4 and 2 seconds bring points after 4, 6, 8
  // seconds and so on.
  time -= float(step.time_sec);
  attention = std::min(attention + step.attention_add, max_attention);
  current_regen_attention = std::min(current_regen_attention + 1, regen_attention_list.size() - 1);
}

}  // namespace game
