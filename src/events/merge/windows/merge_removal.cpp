// Removing items in the merge window: with scissors, or through a bin that pays when it is full.
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "events/fields/flying_picture.h"
#include "events/merge/items_addition_stack.h"
#include "events/merge/merge_field_bin.h"
#include "events/merge/merge_mechanics_utils.h"
#include "events/merge/windows/exchange_panel_view.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "events/merge/windows/ui_remove_merge_field_item.h"
#include "events/ui/gvnt_helper.h"
#include "progression/record_names.h"
#include "records/analytics/live_event_events.h"
#include "records/events/merge_field.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "script/binding/native_types.h"
#include "script/modules/environment.h"
#include "script/runtime/interpreter.h"
#include "tutorials/tutorial.h"
#include "ui/motion/tween.h"
#include "ui/motion/vfx.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

using Source = MergeFieldBinView::Source;

constexpr float NEW_BOX_SECONDS = 0.5f, SMALL = 0.5f;

}  // namespace

void UIGvntMergeField::InitRemoveButton() {
  remove_btn = Part(std::string(CENTER) + "/scissors_btn");
  if (bin) {
    // From here on bin_view tells whether the button is a bin; without one it stays null and the
    // button works as scissors.
    bin_view = &MergeFieldBinView::Create(*remove_btn, *bin, *configs, *merge_field);
    handlers.push_back(bin_view->OnPutTrash.Subscribe([this](Cell& cell, Source source) {
      MergeCellView& view = *merge_field_view->FindCellView(cell);
      // Read while the item is still in the cell, because the flight that starts after TakeIntoBin
      // needs the picture.
      const std::string icon = IconOf(cell.GetItemId());
      TakeIntoBin(cell, source);
      // The field has changed by now; the animation only shows what has already happened.
      Play(PlayPutInBin(view, icon, source));
    }));
    handlers.push_back(bin_view->OnFull.Subscribe(
        [this](Cell& cell, Source source, const Items& reward) { OnBinFull(cell, source, reward); }));
  }
  remove_btn.OnPress([this] { bin ? OnBinClick() : SwitchRemoveMode(); });
  remove_helper = AttentionHelper(*remove_btn, "Attraction_new");
  remove_btn.Show(GvntExtensions::IsAdditionalTutorialComplete(*base_gvnt));

  handlers.push_back(merge_field_view->OnItemRemoved.Subscribe([this](auto& view) { OnCellItemRemoved(view); }));
  handlers.push_back(merge_field_view->OnPutTrashToBin.Subscribe(
      [this](MergeCellView& view) { bin_view->PutTrash(view.cell, Source::BinMode); }));
  // The value of the answer makes no difference here, as the mode is toggled either way.
  handlers.push_back(merge_field_view->OnRejectRemove.Subscribe([this](bool) { SwitchRemoveMode(); }));
  if (!bin_view) return;
  // A drag that ends over the bin must not count as a click on it too, so clicks are off from the
  // start of a drag to its end.
  handlers.push_back(merge_field_view->OnStartItemDrag.Subscribe([this] { bin_view->EnableClick(false); }));
  handlers.push_back(merge_field_view->OnEndItemDrag.Subscribe([this] { bin_view->EnableClick(true); }));
}

// While a lesson shows it, there is no prompt.
void UIGvntMergeField::SwitchRemoveMode() {
  const bool is_lesson = GvntExtensions::IsAdditionalTutorialActive(*base_gvnt);
  // Flipped before the prompt is touched: if closing the prompt calls the callback below, it finds
  // the mode off and does not switch it on again.
  remove_mode = !remove_mode;
  if (!is_lesson && UI::input_enabled()) {
    if (remove_mode)
      base_gvnt->ui_actions.RemoveMergeFieldItem(bin.get(), [window = Ref(this)] {
        if (window && window->remove_mode) window->SwitchRemoveMode();
      });
    else
      CloseRemovePrompt();
  }
  // Once the mode is on, the player has found the button, so neither button needs to draw
  // attention.
  if (remove_mode) {
    open_helper.Reset();
    remove_helper.Reset();
  }
  if (bin)
    merge_field_view->SetBinMode(remove_mode, !is_lesson);
  else
    merge_field_view->SetRemoveMode(remove_mode, !is_lesson);
}

void UIGvntMergeField::LeaveRemoveMode() {
  // SwitchRemoveMode is a toggle, so without this test a call outside the mode would enter it.
  if (remove_mode) SwitchRemoveMode();
}

void UIGvntMergeField::OnInfo() {
  LeaveRemoveMode();
  UIGvntFieldBase::OnInfo();
}

void UIGvntMergeField::CloseRemovePrompt() {
  UI::Close<UIRemoveMergeFieldItem>();
}

// A click has two meanings. With an item selected and the mode off, that item goes into the bin at
// once; otherwise the click switches the mode on or off.
void UIGvntMergeField::OnBinClick() {
  if (!bin_view->IsClickEnabled()) return;
  MergeCellView* const selected = merge_field_view->GetSelected();
  if (remove_mode || !selected) return SwitchRemoveMode();
  bin_view->PutTrash(selected->cell, Source::Selection);
}

// Scissors

void UIGvntMergeField::OnCellItemRemoved(MergeCellView& view) {
  Play(PlayRemoval(view));
  UIGvntHelper::AnalyticsLogAction(*base_gvnt, "merge_remove_tile");
}

Task<void> UIGvntMergeField::PlayRemoval(MergeCellView& view) {
  view.ShowVFX(merge_field_view->vfx->remove_vfx);
  // The mode ends before the wait, so one press of the scissors removes one item. The tile is
  // redrawn and the goals are counted half a second later, when the effect has had time to play.
  LeaveRemoveMode();
  co_await Seconds{0.5f};
  view.Update(false);
  exchange_panel_view->UpdateGoals();
}

// The bin

void UIGvntMergeField::TakeIntoBin(Cell& cell, Source source) {
  auto event = GameAnalytics::MakeMergeFieldEvent<EventMergeFieldItemRemoved>(merge_field->tag());
  // The id goes into the event before PutInBin takes the item from the cell.
  event.item_proto_id = cell.GetItemId();
  GameAnalytics::EventBegin(event);
  merge_field->PutInBin(cell);
  GameAnalytics::EventCommit();
  // A put made in the bin mode ends that mode. Drops and puts of a selected item leave it as it
  // is.
  if (source == Source::BinMode && remove_mode) SwitchRemoveMode();
}

// A full bin pays with the first item of the reward, as a rule a box. Nothing else in the reward counts.
void UIGvntMergeField::OnBinFull(Cell& cell, Source source, const Items& reward) {
  Items paid = reward;
  if (paid.size() > 1) paid.resize(1);
  // An empty reward pays nothing, yet the item still goes into the bin and the animation still
  // runs.
  for (const SettledItem& box : paid) {
    auto event = GameAnalytics::MakeEventGvnt<EventGvntInitialCurrencyClaimed>(*base_gvnt);
    event.currency_name = ShortAlias(configs->Find<ConfBase>(box.proto_id));
    GameAnalytics::EventBegin(event);
    // The box is in the stack from here on. The flights that follow only show it.
    items_addition_stack->Push(box, true);
    GameAnalytics::EventCommit();
    UIGvntHelper::AnalyticsLogAction(*base_gvnt, "recycled_reward_box/" + event.currency_name);
  }
  MergeCellView& view = *merge_field_view->FindCellView(cell);
  const std::string icon = IconOf(cell.GetItemId());
  TakeIntoBin(cell, source);
  Play(PlayBinComplete(view, icon, source, paid));
}

Task<void> UIGvntMergeField::PlayBinTap(Source source) {
  // A drop needs no answer from the button, since the player carried the item there. For the two
  // other sources the bin reacts after 0.4 seconds.
  if (source == Source::Drop) co_return;
  co_await Seconds{0.4f};
  bin_view->OnItemPutByClick();
}

Task<void> UIGvntMergeField::PlayPutInBin(MergeCellView& view, std::string icon, Source source) {
  // Not awaited, so the reaction of the bin runs beside the flight and not before it.
  Play(PlayBinTap(source));
  co_await PlayTrashFlight(view, icon, source);
  TryApplyItemsToGoals();
}

// The icon and the paid items are taken by value because this coroutine goes on after OnBinFull
// has returned and its locals are gone.
Task<void> UIGvntMergeField::PlayBinComplete(MergeCellView& view, std::string icon, Source source, Items paid) {
  // No other item may be put in by click or drop until the box has landed and the progress is
  // shown anew. The three switches are undone together near the end, before the goals are tried.
  bin_view->EnableDrop(false);
  bin_view->EnableClick(false);
  is_bin_paying = true;
  Play(PlayBinTap(source));
  co_await PlayTrashFlight(view, icon, source);
  co_await Seconds{0.5f};
  co_await bin_view->PlayNewRewardAnim();
  for (const SettledItem& box : paid) co_await PlayNewBoxFlight(box);
  co_await bin_view->UpdateProgresses();
  is_bin_paying = false;
  bin_view->EnableClick(true);
  bin_view->EnableDrop(true);
  TryApplyItemsToGoals();
}

Task<void> UIGvntMergeField::PlayTrashFlight(MergeCellView& view, std::string icon, Source source) {
  const bool was_dropped = source == Source::Drop;
  view.SetInAnimation(true);
  {
    // The start is read before EndDrag below, which may move the dragged picture.
    const Vec3 from = was_dropped ? view.drag_item->Placement().Position() : view.root.transform.Position();
    // The copy lives until the end of this block, so it is gone before the tile is redrawn.
    const FlyingPicture copy(MakeFlyingCopy(view.disappearance_icon, icon, from));
    if (was_dropped) view.drag_item->EndDrag(true);
    view.SetIcon("");
    const Vec3 to = remove_btn->transform.Position();
    if (was_dropped)
      Tween::LinearFlight(*copy, to, merge_mechanics->items_remove_duration, SMALL);
    else
      Tween::KillChip(*copy, to, merge_mechanics->items_remove_duration, SMALL);
    co_await Seconds{merge_mechanics->items_remove_duration};
  }
  view.SetInAnimation(false);
  view.Update(false);
  bin_view->AfterItemDropped();
  bin_view->UpdateProgress();
  merge_field_view->AfterAddition();
  exchange_panel_view->UpdateGoals();
}

Task<void> UIGvntMergeField::PlayNewBoxFlight(ItemAmount box) {
  SceneObject& picture = *Assets::Request(UIRewardUtils::GetIcon(box, true));
  // Serves as a guard that gives the picture back however the function ends. The Ref covers the
  // case that the picture was destroyed earlier, for example with its parent.
  const Subscription give_back([picture = Ref(&picture)] {
    if (picture) Assets::Release(&*picture);
  });
  picture.SetParent(flight_root, Keep::Local);
  picture.SetActive(true);
  picture.transform.SetPosition(remove_btn->transform.Position());
  picture.transform.SetLocalScale(Vec3::One() * SMALL);
  Sound::PlayOnceAt("sound/special_chips/color_tray/damage");
  Tween::PickupReward(picture, box_icon_place_holder->transform.Position(), 2, NEW_BOX_SECONDS);
  co_await Seconds{NEW_BOX_SECONDS};
  // The stack has held the box since OnBinFull, but the counter follows here, when the picture
  // arrives.
  UpdateOpenButton();
}

// The first box for which there is no room brings the lesson about the button. Its script is told which cell it may
// empty, and whether that is in the first half of the field.
bool UIGvntMergeField::TryRunRemoveTutorial() {
  // The answer is true while the lesson runs, whether it was begun now or earlier. It is false
  // when the lesson is done, when another one is busy, or when no cell can be offered; in these
  // cases nothing has been changed.
  if (GvntExtensions::IsAdditionalTutorialComplete(*base_gvnt)) return false;
  if (GvntExtensions::IsAdditionalTutorialActive(*base_gvnt)) return true;
  if (G::self->tutorial->IsBusy()) return false;
  MergeCellView* const useless = hints->FindTheMostUselessCell(*merge_field_view);
  if (!useless) return false;
  // InitRemoveButton keeps the button hidden until the lesson is complete, so it has to appear
  // here.
  remove_btn.Show();
  open_helper.Reset();
  merge_field_view->OnTutorialStarted();
  // The half is worked out now, but the arguments are pushed when the lesson asks for them. The
  // cell is held by Ref, since its object may be gone by then.
  const auto push_arguments = [cell = Ref(&useless->root),
                               is_in_first_half = MergeMechanicsUtils::IsCellInFirstHalf(*merge_field, useless->cell)] {
    Interpreter& interpreter = ScriptEnvironment::Interpreter();
    DynVal* const object = DynVal::New();
    ScriptType<Ref<SceneObject>>::Write(*object, cell);
    // The cell goes first and the flag second, and the script has to take its parameters in that
    // order.
    interpreter.PushValue(object);
    interpreter.PushValue(DynVal::NewBool(is_in_first_half));
  };
  // The lesson can end after the window has closed, or with the mode still on, so both are checked
  // before the field is given back to the player.
  const auto end = [window = Ref(this)] {
    if (!window) return;
    if (window->remove_mode) window->SwitchRemoveMode();
    window->merge_field_view->OnTutorialComplete();
  };
  GvntExtensions::RunAdditionalTutorial(*base_gvnt, end, push_arguments);
  remove_helper.Help();  // so that the player sees which button is meant
  return true;
}

}  // namespace game
