// Opening boxes in the merge window: their items lie on the field at once, and then are seen to fly there.
#include <algorithm>
#include <cmath>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/collections.h"
#include "core/time/time_utils.h"
#include "events/families/decor_shop_event.h"
#include "events/fields/flying_picture.h"
#include "events/merge/items_addition_stack.h"
#include "events/merge/windows/exchange_panel_view.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/item_lists.h"
#include "progression/record_names.h"
#include "progression/rewards/mystery_box_controller.h"
#include "records/analytics/live_event_events.h"
#include "records/events/merge_field.h"
#include "records/offers/multipliers.h"
#include "records/progression/items.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"
#include "tutorials/tutorial.h"
#include "ui/motion/tween.h"
#include "ui/motion/vfx.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// With flights of 0.5 seconds, each starts 0.1 seconds after the one before.
constexpr float STAGGER = 0.2f;  // between the flights of one group, as a share of a flight
constexpr float START_SCALE = 0.5f;
TimeIntervalFlag field_full_event_rate_limit{30};

}  // namespace

// The result of TryOpenMysteryBox means that the press was dealt with, not that a box was opened:
// it is also true when a tutorial has started instead.
void UIGvntMergeField::OpenCurrentMysteryBox() {
  if (is_bin_paying) return;
  if (items_addition_stack->Count() == 0) return OnNotEnoughMysteryBoxes();
  if (!TryOpenMysteryBox()) OnNotEnoughSlots();
}

// OntoField leaves out what the field doesn't take: something else, or an item that an update has taken off it.
MergeField::ItemIds UIGvntMergeField::OntoField(const Items& content) const {
  MergeField::ItemIds items = ToIds(content);
  std::erase_if(items, [this](std::uint32_t item) { return !merge_field->Allowed(item); });
  return items;
}

// Every item needs a cell of its own, whatever it might merge with.
bool UIGvntMergeField::CurrentMysteryBoxRewardCanBeApplied() {
  // Peek is dereferenced, so the stack must not be empty; OpenCurrentMysteryBox checks that first.
  // The box stays on the stack here, and the slot count that CanAdd writes is not used.
  const auto& box = configs->Get<ProtoMysteryBox>(items_addition_stack->Peek()->proto_id);
  std::uint32_t required_slots = 0;
  return merge_field->CanAdd(OntoField(MysteryBoxController::Pick(box, *hub->limits, hub->GetTime)), required_slots);
}

// Changes the field, the stack and the inventory at once, and only then starts the animation,
// which replays the recorded additions, merges and bonus. Nothing in the animation decides what
// the player gets.
bool UIGvntMergeField::TryOpenMysteryBox() {
  if (!CurrentMysteryBoxRewardCanBeApplied()) return false;
  // Comes before Pop, so the box is still on the stack when the tutorial takes over this press.
  if (TryRunAutoMergeTutorial()) return true;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntMysteryBoxOpen>(*base_gvnt);
  // Read while the box is still on top; after Pop, Peek would give another one or none.
  event.proto_id = items_addition_stack->Peek()->proto_id;
  GameAnalytics::EventBegin(event);
  const auto& box = configs->Get<ProtoMysteryBox>(items_addition_stack->Pop().proto_id);
  const Items content = MysteryBoxController::Open(box, *hub->limits, hub->GetTime);
  const MergeField::ItemIds items = OntoField(content);
  const MergeField::Additions additions = merge_field->Add(items);
  // What OntoField left out isn't lost: it goes to the inventory, with any boxes among it opened.
  SettledItems others;
  for (const SettledItem& item : content)
    if (!merge_field->Allowed(item.proto_id)) others.push_back(item);
  inventory->Add(GvntDecorShop::WithBoxesOpened(*configs, others));
  GameAnalytics::EventCommit();
  for (const std::uint32_t item : items)
    UIGvntHelper::AnalyticsLogAction(*base_gvnt, "earn_item/" + ShortAlias(configs->Find<ConfBase>(item)));
  // The box's own items are added and merged before the bonus comes, so the bonus meets the field
  // as those merges left it. PlayAddition shows the three steps in the same order.
  const auto merges = AutoMergeCellsIfNecessary(additions);
  const auto bonus = AddBonusItemsIfNecessary(items);
  merge_field_view->BeforeAddition();
  Play(PlayAddition(box, additions, merges, bonus));
  return true;
}

// Starts from the cells that have just received something. The merges are made between EventBegin
// and EventCommit, so that they fall within the event marked as automatic.
std::vector<MergeField::MergeInfo> UIGvntMergeField::AutoMergeCellsIfNecessary(const MergeField::Additions& additions) {
  if (!merge_field->IsAutoMergeEnabled()) return {};
  std::vector<Cell*> cells;
  for (const auto& added : additions) cells.push_back(MergeField::CellOf(added));
  auto event = GameAnalytics::MakeMergeFieldEvent<EventMergeFieldItemMerged>(merge_field->tag());
  event.auto_ = true;
  GameAnalytics::EventBegin(event);
  auto merges = merge_field->TryAutoMergeCells(cells);
  GameAnalytics::EventCommit();
  return merges;
}

// While the offer runs, some of what was in the box comes again.
MergeField::Additions UIGvntMergeField::AddBonusItemsIfNecessary(const MergeField::ItemIds& items) {
  if (!double_offer) return {};
  // The multiplier is a share of the items, rounded to the nearest whole number: 0.5 of 3 items is
  // 1.5 and gives 2. The clamp keeps the copy within the list, so a multiplier above 1 repeats
  // each item at most once.
  const auto count = std::lrint(double(double_offer->multiplier) * double(items.size()));
  MergeField::ItemIds bonus(items.begin(), items.begin() + std::clamp<std::ptrdiff_t>(count, 0, std::ssize(items)));
  for (const std::uint32_t item : bonus)
    UIGvntHelper::AnalyticsLogAction(*base_gvnt, "earn_item_bonus/" + ShortAlias(configs->Find<ConfBase>(item)));
  // Unlike the box itself, the bonus needn't fit as a whole: what finds no place even by merging
  // is left out.
  bonus = merge_field->FilterOutItemsCanNotBeAppliedWithAutoMerge(bonus);
  if (bonus.empty()) return {};
  GameAnalytics::EventBegin(GameAnalytics::MakeMergeFieldEvent<EventMergeFieldBonusItemsApplied>(merge_field->tag()));
  auto additions = merge_field->AddWithAutoMerge(bonus);
  GameAnalytics::EventCommit();
  return additions;
}

void UIGvntMergeField::OnNotEnoughMysteryBoxes() {
  if (!progress->GetNextReward()) return Tell(*open_btn, L::T("Все награды собраны!"));
  SendToLevels(*open_btn, [this] { base_gvnt->ui_actions.NotEnoughResources(0, Reopening()); });
}

void UIGvntMergeField::OnNotEnoughSlots() {
  // Only the analytics entry is limited; the message and the help come on each press.
  if (field_full_event_rate_limit.Passed(hub->GetTime()))
    UIGvntHelper::AnalyticsLogAction(*base_gvnt, "merge_field_full");
  Tell(*open_btn, L::T("Не хватает места на поле"));
  if (!TryRunRemoveTutorial()) remove_helper.Help();
}

bool UIGvntMergeField::TryRunAutoMergeTutorial() {
  const std::uint32_t id = merge_field->GetAutoMergeTutorial();
  Tutorial& tutorial = *G::self->tutorial;
  // An id of 0 means that the board has no such tutorial. One in any state but Inactive isn't
  // started again.
  if (id == 0 || tutorial.IsBusy() || tutorial.GetTutorialState(id) != EnumTutorialState::Inactive) return false;
  const auto* const proto = configs->Find<ProtoTutorial>(id);
  // The window may be gone when the tutorial ends, so the callback holds a Ref and tests it
  // instead of using a bare this.
  const auto end = [window = Ref(this)] {
    if (window) window->merge_field_view->OnTutorialComplete();
  };
  // RunTutorial stands last because it has an effect: it must run only when the record exists and
  // its condition holds.
  if (!proto || !CheckVEXACondition(proto->start_condition) || !tutorial.RunTutorial(*proto, {.on_complete = end}))
    return false;
  open_helper.Reset();
  remove_helper.Reset();
  merge_field_view->OnTutorialStarted();
  return true;
}

// Animations of the arrival

Task<void> UIGvntMergeField::PlayAddition(const ProtoMysteryBox& box, MergeField::Additions additions,
                                          std::vector<MergeField::MergeInfo> merges, MergeField::Additions bonus) {
  // The field already holds the final result, so the touched cells are frozen first and then led
  // through the steps that brought it about: arrivals, merges, bonus. At the end they are updated
  // from the field.
  CellViews cells;
  const auto take = [&](Cell* cell) {
    // Called even for a cell that has no view, so the count of what was added doesn't depend on
    // what is drawn.
    OnItemsAdded({cell});  // also what has merged by itself
    if (MergeCellView* const view = merge_field_view->FindCellView(*cell)) AddUnique(cells, view);
  };
  for (const auto* list : {&additions, &bonus})
    for (const auto& added : *list) take(MergeField::CellOf(added));
  // Both ends of a merge are frozen, also the cell that loses its item. AddUnique lists a cell
  // once even if it received an item and then merged.
  for (const MergeField::MergeInfo& merge : merges) take(merge.cell1), take(merge.cell2);
  merge_field_view->EnableCells(cells, false);
  for (MergeCellView* cell : cells) cell->SetInAnimation(true);

  if (!box.open_vfx.empty()) {
    VFX& vfx = VFX::Create(box.open_vfx);
    vfx.ttl(2);
    vfx.Owner().SetParent(box_icon_place_holder->Parent(), Keep::Local);
    vfx.Placement().SetLocalPosition(box_icon_place_holder->transform.LocalPosition());
    vfx.DrawAbove(*box_icon_place_holder, 2);
  }
  co_await Seconds{0.1f};
  UpdateOpenButton();
  co_await PlayArrivals(additions, false);
  if (!merges.empty()) {
    co_await Seconds{merge_mechanics->automerge_delay};
    // All merges are started first, each with a longer delay: the third waits 2 * STAGGER of
    // automerge_duration. Awaiting them one after another then lasts only as long as the slowest.
    std::vector<Routine> flights;
    for (const MergeField::MergeInfo& merge : merges)
      flights.push_back(
          Play(PlayAutoMerge(merge, float(flights.size()) * STAGGER * merge_mechanics->automerge_duration)));
    for (const Routine& flight : flights) co_await flight;
  }
  // Without the bubble there is nowhere to fly from; the bonus then simply appears with the update
  // of the cells below.
  if (!bonus.empty() && double_bubble) co_await PlayArrivals(bonus, true);

  // The cells leave the animated state before Update, and the goals are refreshed after it.
  // TryApplyItemsToGoals comes last, when the cells are enabled again.
  for (MergeCellView* cell : cells) {
    cell->SetInAnimation(false);
    cell->Update(false);
  }
  merge_field_view->EnableCells(cells, true);
  exchange_panel_view->UpdateGoals();
  merge_field_view->AfterAddition();
  TryApplyItemsToGoals();
}

// PlayArrivals lets the second of two new items that have merged follow the first.
Task<void> UIGvntMergeField::PlayArrivals(MergeField::Additions additions, bool is_bonus) {
  Flights first, second;
  for (const auto& added : additions) {
    MergeCellView* const cell = merge_field_view->FindCellView(*MergeField::CellOf(added));
    if (!cell) continue;
    // Each flight carries two items: the one seen flying and the one that the cell shows after
    // landing. They differ only where the arrival completes a merge.
    if (const auto* const single = std::get_if<MergeField::SingleItemAdditionInfo>(&added))
      first.push_back({cell, single->new_item, single->new_item, false});
    if (const auto* const merged = std::get_if<MergeField::AutoMergeItemAdditionInfo>(&added))
      second.push_back({cell, merged->new_item, merged->result_item, true});
    // Both new items fly to one cell: the first shows itself there, the second turns it into the
    // result. They are put in separate groups so that the second can't land before there is
    // something to merge with.
    if (const auto* const pair = std::get_if<MergeField::AutoMergeItemsPairAdditionInfo>(&added)) {
      first.push_back({cell, pair->new_item1, pair->new_item1, false});
      second.push_back({cell, pair->new_item2, pair->result_item, true});
    }
  }
  const ConfMergeMechanics& times = *merge_mechanics;
  const Vec3 from = (is_bonus ? double_bubble : box_icon_place_holder)->transform.Position();
  // is_bonus requires double_bubble, which PlayAddition has checked. The animator on its parent is
  // optional.
  Animator* const bubble = is_bonus ? double_bubble->Parent()->Get<Animator>() : nullptr;
  co_await Seconds{is_bonus ? times.bonus_items_flight_delay : times.items_flight_delay};
  if (bubble) bubble->SetTrigger("shake");
  const float duration = is_bonus ? times.bonus_items_flight_duration : times.items_flight_duration;
  co_await PlayGroup(first, from, duration);
  co_await PlayGroup(second, from, duration);
  if (bubble) bubble->SetTrigger("normal");
}

// Flights start in the order of the cell indexes, whatever order the additions came in. The group
// ends when its last flight has landed, which is what lets the second group wait for the first.
Task<void> UIGvntMergeField::PlayGroup(Flights flights, Vec3 from, float duration) {
  std::ranges::sort(flights, {}, [](const FlightItemInfo& flight) { return flight.cell->cell.GetIndex(); });
  std::vector<Routine> running;
  for (const FlightItemInfo& flight : flights)
    running.push_back(Play(PlayArrival(flight, from, int(running.size()), duration)));
  for (const Routine& flight : running) co_await flight;
}

Task<void> UIGvntMergeField::PlayArrival(FlightItemInfo flight, Vec3 from, int number, float duration) {
  if (number > 0) co_await Seconds{float(number) * STAGGER * duration};
  const FlyingPicture copy(MakeFlyingCopy(flight.cell->appearance_icon, IconOf(flight.flight_item), from));
  copy->transform.SetLocalScale(Vec3::One() * START_SCALE);
  // number is the place within the group: it sets the delay above, and its parity alternates the
  // last argument from one flight to the next.
  Tween::SpawnChip(*copy, flight.cell->root.transform.Position(), duration, 1, number % 2 != 0);
  co_await Seconds{duration};
  // The icon changes on landing, not before, or the item would be seen in the cell while its copy
  // is still in the air.
  flight.cell->SetIcon(IconOf(flight.result_item));
  if (flight.merges)
    flight.cell->AfterMerge();
  else
    flight.cell->AfterSpawn();
}

Task<void> UIGvntMergeField::PlayAutoMerge(MergeField::MergeInfo merge, float delay) {
  MergeCellView *const from = merge_field_view->FindCellView(*merge.cell1), *const to = merge_field_view->FindCellView(
                                                                                *merge.cell2);
  // Without both views there is nothing to animate; the merge itself is already in the field.
  if (!from || !to) co_return;
  if (delay > 0) co_await Seconds{delay};
  const FlyingPicture copy(MakeFlyingCopy(to->appearance_icon, IconOf(merge.item1), from->root.transform.Position()));
  // The source cell is emptied as its copy takes off, so that the item isn't seen twice. The
  // target keeps its old icon until the copy lands.
  from->SetIcon("");
  from->UpdateLock(false);
  Tween::LinearFlight(*copy, to->root.transform.Position(), merge_mechanics->automerge_duration);
  co_await Seconds{merge_mechanics->automerge_duration};
  to->SetIcon(IconOf(merge.result_item));
  to->UpdateLock(false);
  to->AfterMerge();
}

}  // namespace game
