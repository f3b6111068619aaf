/*
 * Shows the goals of a level in the slots of a panel and finds their pictures. UIGoals walks the
 * simulation's summed goals and gives those it shows a UIGoalsItem, which borrows the goal and its
 * sprite and switches between a counter and a complete mark. GetGoalSprite() turns a goal's id
 * into a sprite by trying the tags first and then one kind of config after another. Items keep a
 * pointer to their goal, so the goal has to stay in place while its item is in use.
 */
#include "match3/view/panels/ui_goals.h"

#include <algorithm>
#include <map>
#include <memory>

#include "core/log.h"
#include "engine/canvas/image.h"
#include "match3/view/panels/animated_m3_turns_label.h"
#include "match3/view/ui_chip.h"
#include "records/match3/elements.h"
#include "script/natives/core_natives.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr NameHash AnimCancelTrigger = "cancel";
constexpr std::string_view MOVES_PATH = "m3_goals_moves/text_moves_counter";
constexpr std::string_view COINS_PATH =
    "ui_safe_area/goals_panel_anchor/goals_panel_anim/goals_panel/coins_counter_anchor/coins_counter_anim/txt";

enum class SpriteOf { Chip, Blocked, BombIcon };
// Gives a goal that stands for a whole tag the one element whose picture represents it. The source
// says which config the id belongs to; BombIcon takes its path from the rules and ignores the id.
struct TagSprite {
  M3GoalTags tag;
  SpriteOf source;
  std::uint32_t id;
};
constexpr TagSprite TAG_SPRITES[] = {
    {M3GoalTags::letter, SpriteOf::Blocked, 37280846}, {M3GoalTags::bomb, SpriteOf::BombIcon, 0},
    {M3GoalTags::paint, SpriteOf::Chip, 27253688},     {M3GoalTags::coil, SpriteOf::Chip, 124248265},
    {M3GoalTags::cookie, SpriteOf::Chip, 105096733},   {M3GoalTags::chain, SpriteOf::Chip, 103514130},
};

// A set owns its icon, and whoever shows a goal only borrows it. Another set takes the place of one whose picture was
// still missing.
Sprite& TileIcon(const std::string& tileset) {
  static std::map<std::pair<std::string, bool /*is_here*/>, std::shared_ptr<TileSet>> shown;
  // Whether the picture is found now is part of the key, so a set loaded without its picture isn't
  // used once the picture has arrived. The older set stays in the map, and sprites borrowed from
  // it stay valid.
  std::shared_ptr<TileSet>& set = shown[{tileset, Sprite::Find(tileset) != nullptr}];
  if (!set) set = TileSet::Load(tileset);
  return set->DefaultSprite();
}

Sprite* LayoutSprite(const std::string& path, bool for_flight = false) {
  if (const ChipInfo* info = FindChipInfo(path)) return info->GetGoalSprite(for_flight);
  Log::Error("Can't find ChipInfo component on " + path + " prefab");
  return nullptr;  // the goal can be reached without a picture
}

// A goal that requires nothing is left out, unless it is collectable and counts upwards.
bool IsShown(const M3Goals::Goal& goal) {
  return goal.required_num >= 1 || goal.is_collectable();
}

}  // namespace

UIM3::UIGoalsItem::UIGoalsItem(Place slot) : icon(slot) {
  if (const SceneObject* text = slot.Find("text_counter")) progress_tf = text->Get<Label>();
}

void UIM3::UIGoalsItem::Init(M3Goals::Goal& new_goal, Sprite* sprite) {
  goal = &new_goal;
  // A collectable goal counts as complete from the start, so IsCompleteView() never waits for it.
  is_complete_view = goal->is_collectable();
  // The search includes inactive objects because the slot is shown only further down.
  animator = icon->GetInChildren<Animator>(Search::AlsoInactive);
  if (animator) {
    // Init() also runs again for a slot in use, and the trigger breaks off what its animator was
    // playing for the earlier state.
    animator->SetTrigger(AnimCancelTrigger);
    helper = &animator->Owner().GetOrAdd<UIAnimHelper>();
  }
  icon.Show();
  // Without a sprite the slot keeps the image it has, and the goal still counts.
  if (Image* image = sprite ? GetIcon().Get<Image>() : nullptr) {
    image->sprite = sprite;
    image->SetEnabled(true);
    if (goal->is_native_size()) image->SetNativeSize();
  }
  ChangeValue(goal->reminder_num());
}

// Chooses what the slot shows. A collectable goal shows the number collected and ignores
// goals_left. Any other shows goals_left until it is complete and goals_left isn't below
// reminder_num(), and then gets the mark. Init() passes reminder_num() itself, so a goal that is
// already complete is marked at once.
void UIM3::UIGoalsItem::ChangeValue(std::int32_t goals_left) {
  if (goal->is_collectable()) return UpdateCounter(goal->collected_num);
  // Once the mark is up, further calls for a complete goal change nothing, so its animation
  // doesn't start again.
  if (is_complete_view && goal->is_complete()) return;
  is_complete_view = false;  // there may be new pieces to remove
  if (goal->is_complete() && goals_left >= goal->reminder_num())
    SetCompleteMark();
  else
    UpdateCounter(goals_left);
}

void UIM3::UIGoalsItem::UpdateCounter(std::int32_t value) {
  if (animator) {
    // A counter animation that is still playing is cancelled first, so that quick changes each
    // restart it.
    if (helper && helper->IsPlaying(AnimIncrementCounter)) animator->SetTrigger(AnimCancelTrigger);
    animator->SetTrigger(AnimIncrementTrigger);
  }
  if (progress_tf) UIExtensions::SetNumIfChanged(*progress_tf, value);
}

void UIM3::UIGoalsItem::SetCompleteMark() {
  is_complete_view = true;
  if (progress_tf) progress_tf->text.clear();
  if (animator) animator->SetTrigger(AnimCompleteTrigger);
}

SceneObject& UIM3::UIGoalsItem::GetIcon() const {
  return icon["goal_icon"];
}

UIM3::UIGoals::UIGoals(Place goals_panel, M3Sim& m3_sim, const M3IConfRepo& conf)
    : conf(conf), m3_sim(m3_sim), goals_panel(goals_panel) {
  goals_panel[MOVES_PATH]->GetOrAdd<AnimatedM3TurnsLabel>().m3 = &m3_sim;
  // Init() comes last, as it reads the panel and the simulation through the members set above.
  Init();
}

void UIM3::UIGoals::Init() {
  for (M3Goals::Goal& goal : m3_sim.goals.summed_goals)
    if (IsShown(goal)) ShowGoal(goal);
  HideFreeSlots();
}

// A goal that already has an item keeps its slot and is set up anew, while a new one takes the
// next free slot. Items are not removed here.
void UIM3::UIGoals::Update() {
  for (M3Goals::Goal& goal : m3_sim.goals.summed_goals) {
    if (!IsShown(goal)) continue;
    if (UIGoalsItem* item = FindGoal(goal))
      item->Init(goal, GetGoalSprite(goal.id, conf, false));
    else
      ShowGoal(goal);
  }
  HideFreeSlots();
}

// Goals beyond the last slot count without being shown.
void UIM3::UIGoals::ShowGoal(M3Goals::Goal& goal) {
  if (goals.size() >= MAX_GOALS_COUNT) return;
  // Slots are numbered from 1, and the argument is built before the list grows: with two goals
  // shown, size() is still 2 and the new one gets goal_slot_03.
  auto& item = goals.emplace_back(std::make_unique<UIGoalsItem>(GetGoalObject(static_cast<int>(goals.size()) + 1)));
  item->Init(goal, GetGoalSprite(goal.id, conf, false));
}

void UIM3::UIGoals::HideFreeSlots() const {
  // With two goals shown, this hides the slots from the third up to MAX_GOALS_COUNT.
  for (int slot = static_cast<int>(goals.size()) + 1; slot <= MAX_GOALS_COUNT; ++slot)
    GetGoalObject(slot).SetActive(false);
}

UIM3::UIGoalsItem* UIM3::UIGoals::FindGoal(M3GoalType type, std::uint32_t id) const {
  for (const auto& item : goals)
    if (item->goal->type == type && item->goal->id == id) return item.get();
  return nullptr;
}

SceneObject& UIM3::UIGoals::GetGoalObject(int slot) const {
  return goals_panel["goals_list/goal_slot_0" + std::to_string(slot)];
}

// With no goals shown this is true, as all_of() is for an empty list.
bool UIM3::UIGoals::IsCompleteView() const {
  return std::all_of(goals.begin(), goals.end(), [](const auto& item) { return item->is_complete_view; });
}

const UIM3::UIGoalIcon UIM3::UIGoalIcon::empty_icon(0, nullptr, false);

// Each icon built here draws a fresh id, so two icons for the same goal can be told apart.
UIM3::UIGoalIcon::UIGoalIcon(std::uint32_t goal_id, Ref<SceneObject> transform, bool use)
    : id(Script_NextId::Gen()), goal_id(goal_id), transform(transform), use(use) {}

void UIM3::SaveReward(std::int32_t value) {
  reward = value;
  // The label is looked up until it is found and then kept. The reward is stored even if there is
  // no label to show it.
  if (!reward_tf) reward_tf = Part(COINS_PATH)->Get<Label>();
  if (reward_tf) UIExtensions::SetNumIfChanged(*reward_tf, value);
}

void UIM3::UpdateStateGoalsPanel() {
  if (auto* animator = Owner().Get<Animator>()) animator->SetTrigger("change");
}

// The order decides which config wins for an id. A rider, mat, chip or cover ends the search even
// if its prefab yields no picture, while a blocked element or a blocker without ChipInfo lets it
// go on. Only chips pass for_flight along.
Sprite* UIM3::GetGoalSprite(std::uint32_t goal_id, const M3IConfRepo& configs, bool for_flight) {
  if (Sprite* sprite = GetTagGoalSprite(goal_id, configs)) return sprite;
  if (const auto* rider = configs.FindConfig<M3ConfRider>(goal_id)) return LayoutSprite(rider->prefab);
  if (const auto* mat = configs.FindConfig<M3ConfMat>(goal_id)) return LayoutSprite(mat->goal_icon);
  if (const auto* chip = configs.FindConfig<M3ConfChip>(goal_id)) return LayoutSprite(chip->prefab, for_flight);
  const auto* blocked = configs.FindConfig<M3ConfBlocked>(goal_id);
  // Takes the first of the element's sprites, and gives null for an empty list without trying the
  // configs below.
  if (const ChipInfo* info = blocked ? FindChipInfo(blocked->prefab) : nullptr)
    return info->sprites.empty() ? nullptr : info->sprites.front().Get();
  if (const auto* cover = configs.FindConfig<M3ConfCover>(goal_id)) return LayoutSprite(cover->prefab);
  if (const auto* blocker = configs.FindConfig<M3ConfBlocker>(goal_id)) {
    if (const ChipInfo* info = FindChipInfo(blocker->prefab)) return info->GetGoalSprite(false);
    // A blocker drawn from a tileset has no ChipInfo to ask, so the set's default sprite stands in
    // for it.
    if (!blocker->tileset.empty()) return &TileIcon(blocker->tileset);
  }
  Log::Error("Can't find m3_conf_chip for this goal:" + std::to_string(goal_id));
  return nullptr;
}

// A null result means either that the id is no tag or that its picture is missing. GetGoalSprite()
// can't tell these apart and goes on to search the configs with the same id.
Sprite* UIM3::GetTagGoalSprite(std::uint32_t goal_id, const M3IConfRepo& configs) {
  for (const TagSprite& entry : TAG_SPRITES) {
    if (static_cast<std::uint32_t>(entry.tag) != goal_id) continue;
    if (entry.source == SpriteOf::Chip) return GetChipGoalSprite(configs, entry.id);
    if (entry.source == SpriteOf::Blocked) return GetBlockedGoalSprite(configs, entry.id);
    const auto* rules = configs.FindConfig<M3ConfRules>("@m3/rules");
    return rules ? LayoutSprite(rules->goal_icon_bomb) : nullptr;
  }
  return nullptr;
}

Sprite* UIM3::GetChipGoalSprite(const M3IConfRepo& configs, std::uint32_t id) {
  const auto* conf = configs.FindConfig<M3ConfChip>(id);
  return conf ? LayoutSprite(conf->prefab) : nullptr;
}

Sprite* UIM3::GetBlockedGoalSprite(const M3IConfRepo& configs, std::uint32_t id) {
  const auto* conf = configs.FindConfig<M3ConfBlocked>(id);
  return conf ? LayoutSprite(conf->prefab) : nullptr;
}

}  // namespace game
