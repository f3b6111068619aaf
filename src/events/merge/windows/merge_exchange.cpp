// Goals of the merge window: items that they want leave the field by themselves, and when all are there, the player
// exchanges them for the next reward.
#include "common/g.h"
#include "events/fields/flying_picture.h"
#include "events/location/ui_gvnt_location.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/merge/windows/exchange_panel_view.h"
#include "events/merge/windows/merge_burning_card.h"
#include "events/merge/windows/merge_rewards_panel.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/find_item.h"
#include "records/events/merge_field.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/motion/tween.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr float GOAL_FLIGHT_SECONDS = 0.75f;

}  // namespace

void UIGvntMergeField::OnItemsAdded(const std::vector<Cell*>& cells) {
  const auto& known = merge_field->conf.allowed_items;
  for (const Cell* cell : cells)
    if (const auto found = std::ranges::find(known, cell->GetItemId()); found != known.end())
      progress->SetResourceSeen(std::int32_t(found - known.begin()));
}

void UIGvntMergeField::OnItemsMerged(Cell& cell) {
  OnItemsAdded({&cell});
  TryApplyItemToGoals(cell);
}

// TryApplyItemsToGoals skips items that are still on their way to their cells.
void UIGvntMergeField::TryApplyItemsToGoals() {
  for (Cell& cell : merge_field->GetCells()) {
    const MergeCellView* const view = merge_field_view->FindCellView(cell);
    if (!cell.IsLocked() && !(view && view->IsInAnimation())) TryApplyItemToGoals(cell);
  }
}

bool UIGvntMergeField::TryApplyItemToGoals(Cell& cell) {
  if (!cell.HasItem() || !hints->ItemIsAim(cell.GetItemId())) return false;
  const std::uint32_t item = cell.GetItemId();
  merge_field->ExchangeItem(cell, nullptr);
  if (MergeCellView* const view = merge_field_view->FindCellView(cell)) {
    merge_field_view->BeforeExchange(*view);
    Play(PlayFlyToGoal(*view, item));
    merge_field_view->AfterExchange();
  }
  return true;
}

Task<void> UIGvntMergeField::PlayFlyToGoal(MergeCellView& view, std::uint32_t item) {
  const MergeGoal* const goal = exchange_panel_view->GetGoalForItem(item);
  view.SetInAnimation(true);
  view.SetIcon(IconOf(item));  // it is seen where it came from, for a moment
  co_await Seconds{GOAL_FLIGHT_SECONDS};
  {
    const FlyingPicture copy(MakeFlyingCopy(view.disappearance_icon, IconOf(item), view.root.transform.Position()));
    const float scale = AsComponent<RectTransform>(goal->icon()).Size().x / AsComponent<RectTransform>(*copy).Size().x;
    view.SetIcon("");
    co_await Tween::PickupChip(
        &*copy, goal->icon().transform.Position(), [] { return false; }, GOAL_FLIGHT_SECONDS, scale, 2);
  }
  view.SetInAnimation(false);
  view.Update(false);
  exchange_panel_view->UpdateGoals();
  TryApplyItemsToGoals();  // another one may lie there by now
}

// The reward is the player's before anything is shown of it.
void UIGvntMergeField::OnExchange() {
  LeaveRemoveMode();
  if (burning_card) burning_card->BeforeExchange();
  const auto price = *progress->GetNextRewardPrice();
  const Items reward = ClaimNextReward(price);
  exchange_panel_view->BeforeExchange();
  if (ShowsInLocation() && FindItem<ProtoGvntLocationDecor>(reward, *configs)) new_location_decor = reward;
  Play(PlayExchange(reward));
  if (burning_card) burning_card->AfterExchange();
  G::self->SaveStateAsync().Forget();
}

Task<void> UIGvntMergeField::PlayExchange(Items reward) {
  {
    const InputLock lock;
    exchange_panel_view->AfterExchange();
    co_await Seconds{1.5f};
  }
  co_await PlayNewReward(reward);
}

// PlayNewReward shows each kind of reward in its own way. Most kinds have windows of their own, after which this one
// opens again.
Task<void> UIGvntMergeField::PlayNewReward(Items reward) {
  const auto* const clothes = FindItem<ProtoClothesItem>(reward, *configs);
  const bool has_dress = FindItem<ProtoDressFestive>(reward, *configs) != nullptr;
  if (clothes) co_await ShowClothesItem(*clothes);
  if (burning_card) co_await burning_card->ShowPostponedReward();
  co_await PlayRewardsPanel();
  if (clothes && has_dress) co_return ShowDress(reward);
  if (!clothes &&
      (has_dress || FindItem<ProtoFestiveDecor>(reward, *configs) || FindItem<ProtoGeoSocietyDecor>(reward, *configs) ||
       FindItem<ProtoGvntLocationDecor>(reward, *configs))) {
    new_location_decor.clear();
    co_return OpenNext([this, &reward] { PresentNewDecor(reward); });
  }
  progress->progress_last_seen = progress->rewards_claimed;
  if (const auto* const box = FindItem<ProtoBoosterBox>(reward, *configs); box && !clothes)
    co_return ShowBoosterBox(*box);
  co_await ShowConditionalReward();
  ShowNextGoals();
}

std::function<void()> UIGvntMergeField::Reopening() const {
  return row->is_bonus ? GvntWindows::ReturnToSpecialShop(*base_gvnt) : UIGvntFieldBase::Reopening();
}

void UIGvntMergeField::ShowNextGoals() {
  exchange_panel_view->ShowNextReward();
  UpdateOpenButton();  // the reward may have been a box
  for (MergeCellView* view : merge_field_view->GetOccupiedCellViews(false)) view->Update(false);
  TryApplyItemsToGoals();
  merge_field_view->AfterExchange();
  if (burning_card) burning_card->Update();
}

Task<void> UIGvntMergeField::PlayRewardsPanel() {
  if (!rewards_panel->HasProgress()) co_return;
  const InputLock lock;
  rewards_panel->UpdateProgress();
  co_await Seconds{0.5f};
}

// PresentNewDecor shows the decor in the event's own place, where the player stays, or else in its shop or in the
// house.
void UIGvntMergeField::PresentNewDecor(const Items& reward) {
  if (!ShowsInLocation())
    return base_gvnt->ui_actions.NewRewardSeq(reward, {.on_close = Reopening(), .via_shop = true});
  UIGvntLocationHud::Show(*base_gvnt, true);
  UIGvntLocation::TryShowNewDecor(reward);
  Sound::PlayOnceAt("sound/cutscene/big_decor_placing");
}

}  // namespace game
