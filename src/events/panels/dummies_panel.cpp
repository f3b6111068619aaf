/*
 * Shows the dress that is being collected on a dummy, with its owned parts and progress, and
 * introduces a new dress in a bubble. The constructor picks the current dummy and stops early if
 * there is none. `conf` and `dummy_progress` then stay null, so methods that read `conf` from
 * outside calls test `dummy_progress` first. The mark in GvntProgress, set by AfterFullOpen and
 * cleared by BeforeExchange, decides whether the introduction is due.
 */
#include "events/panels/dummies_panel.h"

#include <optional>
#include <utility>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/gvnt_shop_walks.h"
#include "events/progress/gvnt_progress.h"
#include "events/ui/gvnt_helper.h"
#include "records/progression/dress_dummies.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/tutorial_focus.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"
#include "ui/windows/force_keep_input_enabled.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr std::int32_t ABOVE_ALL = 150;  // sorting orders

}  // namespace

DummiesPanel::DummiesPanel(SceneObject& panel, const std::vector<std::uint32_t>& dummy_ids, Configs& configs,
                           const IGvntDecorateMansion& event, GvntProgress& gvnt_progress, IInventory& inventory)
    : root(&panel), configs(configs), event(event), gvnt_progress(gvnt_progress), inventory(inventory) {
  if (const Place bar = root.Find("progressbar")) progress_bar = &LinearSmoothProgressBar::Setup(bar);
  if (const Place text = root.Find("text_progress")) text_progress = &SmoothProgressText::Setup(text);
  std::int32_t index = -1;
  // `index` is filled in by the call and counts from zero, while the pictures are numbered from
  // one.
  conf = UIGvntHelper::FindDummyCurrent(configs, dummy_ids, gvnt_progress, index);
  if (!conf) return;
  dummy_progress = std::make_unique<DummyProgress>(*conf, inventory);
  SetupDummy(index + 1);
  UpdateProgress(false);
}

void DummiesPanel::SetupDummy(std::int32_t number) {
  const Place dummies = root["dummies"];
  SetActiveAllChildren(dummies, false);
  const Place dummy = dummies.Find(Format("character_{0:00}", {number}));
  if (!dummy) return;  // the event has got another dress, but not its picture
  dummy.Show();
  for (std::size_t i = 0; i < conf->items.size(); ++i) {
    const Place part = dummy.Find(Format("part_{0:00}", {i + 1}));
    if (!part) continue;
    // Parts not yet owned are recorded too, so that UnlockItem can find them later. A part without
    // a picture gets no entry, and GetClothesItem then returns null.
    item_id_2_view_map[conf->items[i]] = part;
    part.Show(inventory.Has(conf->items[i], 1));
    if (auto* const animator = part->Get<Animator>()) animator->SetTrigger("opened");
  }
}

void DummiesPanel::UpdateProgress(bool with_tween) {
  if (!dummy_progress) return;
  // The counts become floats so that the division keeps its fraction: 2 of 5 pieces give 0.4.
  const float owned = float(dummy_progress->GetCurrentProgress()), all = float(dummy_progress->GetMaxProgress());
  if (progress_bar) progress_bar->SetProgress(owned / all, with_tween);
  if (text_progress) text_progress->SetProgress(owned, all, with_tween);
}

// `conf` must not be null here, which callers ensure by testing `dummy_progress` first.
std::int32_t DummiesPanel::DressIndex() const {
  return GvntExtensions::PlaceOfSeenMark(event, configs, conf->dress);
}

// AfterFullOpen leaves the introduction for another time while a lesson speaks: they would share one bubble.
void DummiesPanel::AfterFullOpen() {
  if (!dummy_progress || G::self->tutorial->IsBusy() || gvnt_progress.IsItemSeen(DressIndex())) return;
  // The mark is set before the text is checked, so a dress without an introduction also counts as
  // seen.
  gvnt_progress.SetItemSeen(DressIndex(), true);
  if (conf->intro_text().empty()) return;
  OnShowNewDressMessage();
  // The callback holds a plain `this`, so it must ask `alive` before it touches the panel. If the
  // panel has gone, the bubble just closes.
  const auto introduce = [this, panel = std::weak_ptr(alive)](UITutorialBubble& bubble) {
    panel.expired() ? bubble.CloseSelf() : IntroduceDress(bubble);
  };
  UITutorialBubble::ShowText(conf->intro_text(), introduce);
}

// The player can do nothing but go on.
void DummiesPanel::IntroduceDress(UITutorialBubble& bubble) {
  const auto lock = std::make_shared<std::optional<InputLock>>(std::in_place);  // goes with the bubble at the latest
  const Place button = bubble.tap_to_continue_btn();
  AddComponentOnce<ForceKeepInputEnabled>(button);
  AsComponent<Canvas>(bubble.Owner()).order += ABOVE_ALL;
  TutorialFocus::Create(bubble, *root);
  bubble.SetTapToContinueActivate(true);
  // The lock, bubble and focus are cleared away even if the panel has gone; only the message needs
  // it.
  bubble.on_click = [panel = std::weak_ptr(alive), bubble = Ref(&bubble), lock, this] {
    lock->reset();
    bubble->CloseSelf();
    TutorialFocus::Destroy();
    if (!panel.expired()) OnHideNewDressMessage();
  };
}

// Clearing the mark lets the next AfterFullOpen pass its test for dresses already seen.
void DummiesPanel::BeforeExchange() {
  if (dummy_progress && inventory.Has(conf->dress, 1)) gvnt_progress.SetItemSeen(DressIndex(), false);
}

SceneObject* DummiesPanel::GetClothesItem(const ProtoClothesItem& item) const {
  const auto found = item_id_2_view_map.find(item.id);
  return found == item_id_2_view_map.end() ? nullptr : found->second.Get();
}

void DummiesPanel::UnlockItem(const ProtoClothesItem& item) {
  SceneObject* const part = GetClothesItem(item);
  if (!part) return;
  // SetupDummy hid the part while it was not owned, so it has to be made active before its
  // animation is triggered.
  part->SetActive(true);
  AsComponent<Animator>(*part).SetTrigger("open");
}

}  // namespace game
