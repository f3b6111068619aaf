/*
 * Takes items thrown into the bin, counts them and shows the fill as a bar and a number. PutTrash
 * changes the stored amount at once, queues the steps that the bar has yet to show, and then
 * raises OnPutTrash or OnFull. The bar stays behind until UpdateProgress or UpdateProgresses plays
 * the queue, so the handler of the event decides when the fill is seen to move. The animator and
 * the bar may both be missing, and the bin still counts without them.
 */
#include "events/merge/windows/merge_field_bin_view.h"

#include <algorithm>

#include "core/text/format.h"
#include "events/merge/merge_field_bin.h"
#include "events/merge/merge_mechanics_utils.h"
#include "events/merge/windows/merge_cell_view.h"
#include "progression/rewards/random_reward_generator.h"
#include "records/events/merge_field.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr NameHash AnimStateRecycling{"Recycling"}, AnimStateOverItem{"Startplace"}, AnimStateOutItem{"Endplace"},
    AnimStatePutItem{"Tapplace"};
constexpr int VFX_ORDER = 2;  // above the window
constexpr const char* DROP_ITEM_VFX = "effects/_events/cheese2021/cheese21_place_object_basket_vfx";

UICellDragItem* CarriedItem(const PointerEvent& event) {
  return event.dragged ? event.dragged->Get<UICellDragItem>() : nullptr;
}

// An empty cell has nothing to throw away, and a locked one keeps its item.
bool IsLoose(const MergeField::Cell& cell) {
  return cell.HasItem() && !cell.IsLocked();
}

}  // namespace

MergeFieldBinView& MergeFieldBinView::Create(SceneObject& root, MergeFieldBin& bin, Configs& configs,
                                             MergeField& merge_field) {
  MergeFieldBinView& view = root.Add<MergeFieldBinView>();
  view.bin = &bin;
  view.configs = &configs;
  view.merge_field = &merge_field;
  // Init reads the amount and the configuration of the bin, so the pointers have to be set before
  // it.
  view.Init();
  return view;
}

void MergeFieldBinView::Init() {
  drop_target = &Owner().GetOrAdd<UIDropTarget>();
  animator = Place(Owner())["image/bin"]->Get<Animator>();
  InitBar();
  ShowAmount(bin->GetTrashAmount());
  if (progress_bar) progress_bar->SetProgress(float(bin->GetTrashAmount()) / float(bin->GetMaxTrashAmount()), false);
  ListenToDrops();
}

// While the bar moves, the number beside it follows. A kind of bar that this version lacks is not drawn.
void MergeFieldBinView::InitBar() {
  const auto on_fill = [this](float value) {
    const float limit = float(bin->GetMaxTrashAmount()), start = float(shown.start_progress),
                finish = float(shown.finish_progress);
    // The bar reports a fraction of the limit, which becomes the part of the step that is done.
    // With a limit of 20 and a step from 5 to 15, a value of 0.5 is 10, half of the way, and 10 is
    // written. A step down works the same, as both differences are negative. A step of no length
    // would divide by zero, so it counts as 0.
    const float way = start == finish ? 0 : Clamp01((value * limit - start) / (finish - start));
    ShowAmount(std::uint32_t(std::clamp(start + (finish - start) * way, 0.0f, limit)));
  };
  // The running number is cut to a whole one and may end just short, so the exact amount is
  // written at the stop.
  const auto on_stop = [this] { ShowAmount(shown.finish_progress); };
  if (bin->conf.type == EnumProgressBarType::FilledImage)
    progress_bar = &CircularSmoothProgressBar::Setup(Place(Owner())["image/bin/merge/icon"], {}, on_stop, on_fill);
  else if (bin->conf.type == EnumProgressBarType::Linear)
    progress_bar = &LinearSmoothProgressBar::Setup(Place(Owner())["image/bin/progressbar"], {}, on_stop, on_fill);
}

void MergeFieldBinView::ShowAmount(std::uint32_t amount) {
  Place(Owner())["image/bin/text_progress"].Write(Format("{0}/{1}", {amount, bin->GetMaxTrashAmount()}));
}

// An item that is taken flies on from where it was dropped; the window ends its drag.
void MergeFieldBinView::ListenToDrops() {
  drop_target->OnEnter = [this](PointerEvent& event) {
    const UICellDragItem* const item = CarriedItem(event);
    // The bin reacts only to an item that it would take.
    if (item && IsLoose(*item->item_holder) && animator) animator->SetTrigger(AnimStateOverItem);
  };
  drop_target->OnExit = [this](PointerEvent& event) {
    if (CarriedItem(event) && animator) animator->SetTrigger(AnimStateOutItem);
  };
  drop_target->OnItemDrop = [this](PointerEvent& event) {
    UICellDragItem* const item = CarriedItem(event);
    if (!item) return;
    if (animator) animator->SetTrigger(AnimStateOutItem);
    // An item that cannot be taken is sent back here, as no event will reach the window for it.
    if (!IsLoose(*item->item_holder)) return item->EndDrag(false);
    PutTrash(*item->item_holder, Source::Drop);
  };
}

void MergeFieldBinView::PutTrash(Cell& cell, Source source) {
  const std::uint32_t before = bin->GetTrashAmount(), limit = bin->GetMaxTrashAmount();
  // The index counts from zero, so the first item of a group adds 1 and the third adds 3. The item
  // is read before the events, whose handlers take it off the field.
  bin->Add(MergeMechanicsUtils::GetIndexItemInGroup(*configs, *merge_field, *cell.GetItem()) + 1);
  if (!bin->IsFull()) {
    progress_anim_queue.push_back({before, bin->GetTrashAmount()});
    return OnPutTrash(cell, source);
  }
  // The steps are worked out after the price of the reward is taken off. With a limit of 20 and 18
  // in the bin, an item worth 3 leaves 1 over: the bar goes from 18 to 20, drops from 20 to 0 and
  // rises from 0 to 1. If nothing is left over, the last step is left out.
  bin->DecProgressForReward();
  progress_anim_queue.push_back({before, limit});
  progress_anim_queue.push_back({limit, 0});
  if (const std::uint32_t rest = bin->GetTrashAmount()) progress_anim_queue.push_back({0, rest});
  OnFull(cell, source, RandomRewardGenerator::Generate(bin->conf.reward));
}

void MergeFieldBinView::SetProgressAnimated(const ProgressAnimationSpec& step) {
  if (!progress_bar) return ShowAmount(step.finish_progress);
  // The bar's fill handler counts between the ends of this step, so it must be set before the bar
  // starts to move.
  shown = step;
  progress_bar->SetProgress(float(step.finish_progress) / float(bin->GetMaxTrashAmount()), true, TWEEN_TIME);
}

void MergeFieldBinView::UpdateProgress() {
  if (progress_anim_queue.empty()) return;
  SetProgressAnimated(progress_anim_queue.front());
  progress_anim_queue.pop_front();
}

Task<void> MergeFieldBinView::UpdateProgresses() {
  // The queue is looked at again after each wait, so steps that are added meanwhile are played,
  // too. The wait is as long as the bar's movement, which keeps one step from cutting off another.
  while (!progress_anim_queue.empty()) {
    UpdateProgress();
    co_await Seconds{TWEEN_TIME};
  }
}

Task<void> MergeFieldBinView::PlayNewRewardAnim() {
  // Without an animator there is nothing to wait for, and the task ends at once.
  if (!animator) co_return;
  animator->SetTrigger(AnimStateRecycling);
  co_await Seconds{NEW_REWARD_TIME};
}

void MergeFieldBinView::AfterItemDropped() {
  VFX& vfx = VFX::Create(DROP_ITEM_VFX);
  vfx.ttl(2);
  vfx.Owner().SetParent(&Owner(), Keep::Local);
  vfx.Placement().SetLocalScale(Vec3::One());
  vfx.Placement().SetLocalPosition({});
  vfx.DrawAbove(Owner(), VFX_ORDER);
  Sound::PlayOnceAt("sound/special_chips/soap/bubble2");
}

void MergeFieldBinView::OnItemPutByClick() {
  if (animator) animator->SetTrigger(AnimStatePutItem);
}

void MergeFieldBinView::EnableDrop(bool value) {
  drop_target->enabled_drop(value);
}

}  // namespace game
