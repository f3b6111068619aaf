/*
 * Shows an event's dress dummies with the progress of each and plays the opening of those newly
 * completed. SafeStart builds a DummyView per place, and SetupView gives it the state known before
 * the window opens. UpdateWhenOpen then waits for the window and lets UpdateView turn a finished,
 * unseen dummy into a marked one. Both read the same seen marks, so a dummy plays this only once.
 */
#include "events/dresses/ui_gvnt_dress_rewards.h"

#include <algorithm>

#include "common/g.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "records/progression/dress_dummies.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr const char* BOTTOM_PANEL = "ui_safe_area/bottom_panel_anchor/bottom_panel_anim";

}  // namespace

void UIGvntDressRewards::SafeStart() {
  // Must be set before InitDresses, which uses it to find the current dummy and to set up the
  // views.
  gvnt_progress = &base_gvnt->progress();
  GvntWindows::ShowTimeLeft(Part(BOTTOM_PANEL)["time_counter/text"], *base_gvnt);
  InitDresses();
  // Needs the views from InitDresses; with no dummies at all, all_of gives true and the complete
  // text is shown.
  const bool is_complete =
      std::ranges::all_of(dummy_views, [](const DummyView& view) { return view.progress->IsComplete(); });
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/text_title").Write(base_gvnt->GetTitle());
  Part(BOTTOM_PANEL)["text_bottom"].Write(is_complete ? base_gvnt->texts.shop_complete_description()
                                                      : base_gvnt->texts.shop_description());
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").OnPress([this] { OnExit(); });
  StartRoutine(UpdateWhenOpen());
}

void UIGvntDressRewards::InitDresses() {
  Configs& configs = *base_gvnt->hub.configs;
  // A cast to a reference throws if it fails, so this window can only be opened for events that
  // have both interfaces.
  const auto& mansion = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt);
  const std::vector<std::uint32_t>& dummies = dynamic_cast<const IGvntWithDressDummies&>(*base_gvnt).GetDummies();
  // Matches no index, so no dummy is highlighted unless FindDummyCurrent sets it.
  std::int32_t current = -1;
  UIGvntHelper::FindDummyCurrent(configs, dummies, *gvnt_progress, current);
  FillRow(Owner(), {"texture_render_{0:00}"}, dummies.size());
  const std::vector<SceneObject*> places = FillRow(Part("ui_safe_area"), {"character_{0:00}"}, dummies.size());
  for (std::size_t i = 0; i < places.size(); ++i) {
    const auto& conf = configs.Get<ConfClothesDummy>(dummies[i]);
    const auto& dress = configs.Get<ProtoDressFestive>(conf.dress);
    const ProtoDress& outdoor_dress = UIGvntHelper::GetPreviewVariant(dress, configs);
    DummyView view;
    view.root = places[i];
    view.dress_index = GvntExtensions::PlaceOfSeenMark(mansion, configs, dress.id);
    view.outdoor_dress_index = GvntExtensions::PlaceOfSeenMark(mansion, configs, outdoor_dress.id);
    view.progress = std::make_unique<DummyProgress>(conf, *base_gvnt->hub.inventory);
    // Places in the layout count from 1: the dummy at i = 0 stands on texture_render_01.
    view.character =
        std::make_unique<AnimatedDressedCharacter>(Part(Format("texture_render_{0:00}/pivot", {i + 1})), *this,
                                                   outdoor_dress, configs, *G::self->equipment_manager);
    view.character->SetupCharacterAvatar();
    SetupView(view, std::int32_t(i) == current);
    dummy_views.push_back(std::move(view));
  }
  GvntWindows::TakeTheMiddle(*this, places.size());
}

void UIGvntDressRewards::SetupView(DummyView& view, bool is_current) {
  const std::int32_t owned = view.progress->GetCurrentProgress(), all = view.progress->GetMaxProgress();
  const bool is_seen = gvnt_progress->IsItemSeen(view.dress_index), is_complete = view.progress->IsComplete();
  const Place bar = view.root["progressbar"];
  // With 2 of 5 pieces the bar is set to 0.4 and the text reads 2/5.
  LinearSmoothProgressBar::Setup(bar).SetProgress(float(owned) / float(all), false);
  view.root["text_progress"].Write(Format("{0}/{1}", {owned, all}));
  view.root["back_gradient"].Show(is_current);

  // A dummy that is not current and has no pieces shows no progress, while the current one shows
  // it even at 0. A complete but unseen one keeps its full bar, so that UpdateView can replace it
  // with the mark before the player's eyes.
  const bool shows_progress = (!is_complete || !is_seen) && (is_current || owned != 0);
  bar.Show(shows_progress);
  view.root["text_progress"].Show(shows_progress);
  const Place mark = view.root["complete_mark"];
  mark.Show(is_seen && is_complete);
  // Goes to the opened state only when the outdoor dress has no seen mark of its own (a negative
  // index) or has been seen too.
  if (mark->IsActiveSelf() && (view.outdoor_dress_index < 0 || gvnt_progress->IsItemSeen(view.outdoor_dress_index)))
    mark.As<Animator>().SetTrigger("opened");
}

Task<void> UIGvntDressRewards::UpdateWhenOpen() {
  // The opening would be missed if it played while the window is still coming in.
  co_await GvntWindows::UntilOpen(*this);
  for (const DummyView& view : dummy_views) UpdateView(view);
}

void UIGvntDressRewards::UpdateView(const DummyView& view) {
  if (!view.progress->IsComplete() || gvnt_progress->IsItemSeen(view.dress_index)) return;
  for (const char* part : {"progressbar", "text_progress"}) view.root[part].Hide();
  const Place mark = view.root["complete_mark"];
  mark.Show();
  mark.As<Animator>().SetTrigger("open");
  // Set last, as the test at the top depends on it; from the next opening on, SetupView shows the
  // mark directly.
  gvnt_progress->SetItemSeen(view.dress_index, true);
}

void UIGvntDressRewards::OnExit() {
  CloseSelf();
  const GvntBase& gvnt = *base_gvnt;
  const bool is_over = GvntExtensions::IsFinishedOrTimedOut(gvnt);
  // The order decides: an event that is over and wants its ending confirmed goes there even if it
  // would also ask to confirm a loss. A loss also needs unfinished progress, and the shop or main
  // window comes only when neither applies.
  if (is_over && gvnt.NeedConfirmEnding())
    gvnt.ui_actions.Ending();
  else if (is_over && gvnt.NeedConfirmLose() && !gvnt_progress->IsProgressCompleted())
    gvnt.ui_actions.Lose();
  else if (GvntExtensions::IsSpecialShopMode(gvnt))
    gvnt.ui_actions.SpecialShop();
  else
    gvnt.ui_actions.Main();
}

bool UIGvntDressRewards::OnAndroidBack() {
  OnExit();
  return true;
}

void UIGvntDressRewards::OnClose() {
  // Destroys the characters and, with each DummyProgress, its inventory subscription before the
  // base class closes.
  dummy_views.clear();
  UIGvntShopBase::OnClose();
}

}  // namespace game
