#include "events/dresses/ui_gvnt_dress_rewards.h"

#include <algorithm>

#include "common/g.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "records/progression/dress_dummies.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr const char* kBottomPanel = "ui_safe_area/bottom_panel_anchor/bottom_panel_anim";

}  // namespace

void UIGvntDressRewards::SafeStart() {
  gvnt_progress = &base_gvnt->progress();
  GvntWindows::ShowTimeLeft(game::GetChild(GetChild(kBottomPanel), "time_counter/text"), *base_gvnt);
  InitDresses();
  const bool is_complete =
      std::ranges::all_of(dummy_views, [](const DummyView& view) { return view.progress->IsComplete(); });
  ChildText("ui_safe_area/top_panel_anchor/top_panel_anim/text_title", base_gvnt->GetTitle());
  UIExtensions::ChildText(
      GetChild(kBottomPanel), "text_bottom",
      is_complete ? base_gvnt->texts.shop_complete_description() : base_gvnt->texts.shop_description());
  MakeButton("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn", [this] { OnExit(); });
  StartRoutine(UpdateWhenOpen());
}

void UIGvntDressRewards::InitDresses() {
  Configs& configs = *base_gvnt->hub.configs;
  const auto& mansion = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt);
  const std::vector<std::uint32_t>& dummies = dynamic_cast<const IGvntWithDressDummies&>(*base_gvnt).GetDummies();
  std::int32_t current = -1;
  UIGvntHelper::FindDummyCurrent(configs, dummies, *gvnt_progress, current);
  const std::vector<SceneObject*> places = FillPlaces(GetChild("ui_safe_area"), "character_{0:00}", dummies.size());
  for (std::size_t i = 0; i < places.size(); ++i) {
    const auto& conf = configs.Get<ConfClothesDummy>(dummies[i]);
    const auto& dress = configs.Get<ProtoDressFestive>(conf.dress);
    const ProtoDress& outdoor_dress = UIGvntHelper::GetPreviewVariant(dress, configs);
    DummyView view;
    view.root = places[i];
    view.dress_index = GvntExtensions::PlaceOfSeenMark(mansion, configs, dress.id);
    view.outdoor_dress_index = GvntExtensions::PlaceOfSeenMark(mansion, configs, outdoor_dress.id);
    view.progress = std::make_unique<DummyProgress>(conf, *base_gvnt->hub.inventory);
    view.character =
        std::make_unique<AnimatedDressedCharacter>(GetChild(Format("texture_render_{0:00}/pivot", {i + 1})), *this,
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
  SceneObject& bar = game::GetChild(*view.root, "progressbar");
  LinearSmoothProgressBar::Setup(bar).SetProgress(float(owned) / float(all), false);
  UIExtensions::ChildText(*view.root, "text_progress", Format("{0}/{1}", {owned, all}));
  game::GetChild(*view.root, "back_gradient").SetActive(is_current);

  const bool shows_progress = (!is_complete || !is_seen) && (is_current || owned != 0);
  bar.SetActive(shows_progress);
  game::GetChild(*view.root, "text_progress").SetActive(shows_progress);
  SceneObject& mark = game::GetChild(*view.root, "complete_mark");
  mark.SetActive(is_seen && is_complete);
  if (mark.IsActiveSelf() && (view.outdoor_dress_index < 0 || gvnt_progress->IsItemSeen(view.outdoor_dress_index)))
    AsComponent<Animator>(mark).SetTrigger("opened");
}

Task<void> UIGvntDressRewards::UpdateWhenOpen() {
  co_await GvntWindows::UntilOpen(*this);
  for (const DummyView& view : dummy_views) UpdateView(view);
}

void UIGvntDressRewards::UpdateView(const DummyView& view) {
  if (!view.progress->IsComplete() || gvnt_progress->IsItemSeen(view.dress_index)) return;
  for (const char* part : {"progressbar", "text_progress"}) game::GetChild(*view.root, part).SetActive(false);
  SceneObject& mark = game::GetChild(*view.root, "complete_mark");
  mark.SetActive(true);
  AsComponent<Animator>(mark).SetTrigger("open");
  gvnt_progress->SetItemSeen(view.dress_index, true);
}

void UIGvntDressRewards::OnExit() {
  CloseSelf();
  const GvntBase& gvnt = *base_gvnt;
  const bool is_over = GvntExtensions::IsFinishedOrTimedOut(gvnt);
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
  dummy_views.clear();
  UIGvntShopBase::OnClose();
}

}  // namespace game
