/*
 * Runs a track whose cards count as done once their rewards have been shown, not when they are
 * claimed. After opening, the window looks for one unseen item, fills the bar up to its card, then
 * closes itself in favour of the reward. AfterReward says where to go from there; if that is the
 * shop again, the next unseen item gets its turn. The rest chooses between the kinds of preview
 * and the ways out.
 */
#include <algorithm>

#include "common/g.h"
#include "engine/motion/tween.h"
#include "events/decor/decor_stage.h"
#include "events/geo_society/ui_geo_society_intro.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/shop/milestone_claims.h"
#include "events/shop/ui_gvnt_reward_track.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/inventory.h"
#include "records/events/base_ops.h"
#include "records/events/merge_field.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/festival/festival_zone_registry.h"

namespace game {

std::int32_t UIGvntDecorRewards::NextCard() const {
  // The last seen progress counts cards here: 3 seen makes index 3, the fourth card, the next one.
  return std::min(progress->progress_last_seen, GetMilestonesCount());
}

bool UIGvntDecorRewards::HasPodium(const SeparatedGvntItems& final_reward) const {
  // A single piece gets no podium; it takes at least two.
  return final_reward.geo_society_decor.size() > 1;
}

// A card is done when the player has been shown its reward.
void UIGvntDecorRewards::SafeStart() {
  // The base sets up the track first; the marks and the end piece are adjusted on top of that.
  UIGvntRewardTrack::SafeStart();
  if (const Place end = FindPart("panel_anchor/panel_anim/content_end")) end.Hide();
  for (std::int32_t i = 0; i < GetMilestonesCount(); ++i) CardMark(i).SetActive(i < progress->progress_last_seen);
}

void UIGvntDecorRewards::AfterFullOpen() {
  if (tutorial_mode) return;
  // One item at a time: showing it closes the window, so further new items wait for another
  // opening.
  const NewItem found = FindNewItem();
  if (found.id != 0) StartRoutine(ShowNewReward(this, found));
}

// A step may bring a box before its decor. What comes after the track has no step.
UIGvntDecorRewards::NewItem UIGvntDecorRewards::FindNewItem() const {
  // Claimed cards are searched in track order before the whole shop, so the bar advances card by
  // card. The count is capped in case more rewards are claimed than the track has cards.
  for (std::int32_t card = 0; card < std::min(progress->rewards_claimed, GetMilestonesCount()); ++card)
    for (const SettledItem& item : GetMilestoneReward(card)) {
      // The seen mark is kept by place in the shop's walk, not by card, so the place has to be
      // looked up for the item.
      const std::int32_t place = GvntExtensions::PlaceOfSeenMark(*gvnt_dm, *base_gvnt->hub.configs, item.proto_id);
      if (IsNew(item.proto_id, place)) return {item.proto_id, place};
    }
  NewItem found;
  const auto is_known = [&](std::int32_t index, std::uint32_t id, std::uint32_t, std::int64_t) {
    const bool is_new = IsNew(id, index);
    if (is_new) found = {id, index};
    return !is_new;
  };
  GvntExtensions::ForeachAllItems(*shop, *base_gvnt->hub.configs, is_known, 0, GetItemTypes());
  return found;
}

Task<void> UIGvntDecorRewards::ShowNewReward(Ref<UIGvntDecorRewards> window, NewItem item) {
  for (std::int32_t seen = 0; seen < item.index - 1; ++seen) window->progress->SetItemSeen(seen, true);
  // An item without a card skips the animation and goes straight to its reward.
  if (const std::int32_t card = window->FindCardWith(item.id); card >= 0) {
    // Input stays locked through both waits and is released at the end of this block, before the
    // window closes.
    const InputLock lock;
    const Ref<SceneObject> mark = &window->CardMark(card);
    mark->SetActive(false);
    // Starts one card back: for card 0 the bar goes from the left end to that card's middle while
    // the counter goes from 0 to 1.
    window->progress_bar.ShowNow(window->progress_bar.PositionAtCard(card - 1), card);
    window->progress_bar.Fill(window->progress_bar.PositionAtCard(card), card + 1, 0.7f);
    // The mark starts growing after 0.4 s and takes 0.3 s, so it is full just as the bar's 0.7 s
    // are over.
    co_await Seconds(0.4f);
    mark->SetActive(true);
    // The full size must be read before the scale is set to zero, or the tween would have nothing
    // to grow to.
    const Vec3 full = mark->transform.LocalScale();
    mark->transform.SetLocalScale({});
    Tweens::Get().ScaleTo(*mark, full, 0.3f, {.easing = Easing::QuadraticEaseOut});
    co_await Seconds(0.3f);
  }
  window->SetupForceApplyRewardAnimation(item);
  window->CloseSelf();
}

// AfterReward returns to the field that the rewards come from, unless a script wants to see the track again.
std::function<void()> UIGvntDecorRewards::AfterReward() const {
  // The cast tells the kind of event by its config: null means that it has no merge field, and the
  // player returns to the shop.
  const bool has_field = dynamic_cast<const ConfGvntMergeField*>(&base_gvnt->base_config) != nullptr;
  return has_field && !reopen_shop_wnd ? GvntWindows::ReturnToMain(*base_gvnt)
                                       : GvntWindows::ReturnToShop(*base_gvnt, false);
}

void UIGvntDecorRewards::DemonstrateRewards() {
  is_demonstrating_rewards = true;
  // The window may be closed before the scroll ends, so the callback holds a Ref and tests it.
  const auto end = [window = Ref<UIGvntDecorRewards>(this)] {
    if (window) window->is_demonstrating_rewards = window->scrolling_to_last_reward = false;
  };
  // If a scroll to the last reward is already marked as running, no second one starts and both
  // flags are cleared at once.
  scrolling_to_last_reward ? end() : ScrollToEnd(3, end);
}

// The first piece of decor says what the track leads to.
bool UIGvntDecorRewards::LeadsToSquare() const {
  Configs& configs = *base_gvnt->hub.configs;
  bool is_for_square = false;
  const auto look = [&](std::int32_t, std::uint32_t id, std::uint32_t, std::int64_t) {
    is_for_square = configs.Find<ProtoGeoSocietyDecor>(id) && !DecorStage::IsFromElsewhere(id);
    // False stops the walk at the first piece. When there is none, look is not called and the
    // answer stays false.
    return false;
  };
  GvntExtensions::ForeachExchange(*shop, configs, look, 0, {&ProtoGeoSocietyDecor::TABLE, &ProtoFestiveDecor::TABLE});
  // The decor alone is not enough; the event must also come with the festival square.
  return is_for_square && GvntExtensions::WithFestivalSquare(*base_gvnt);
}

void UIGvntDecorRewards::PreviewAction() {
  SaveScrollPosition();
  CloseSelf();
  const auto back = GvntWindows::ReturnToShop(*base_gvnt, true);
  if (!LeadsToSquare())
    return base_gvnt->ui_actions.FullDecorPreview(GvntMilestones::AllFestiveDecor(*base_gvnt, *shop),
                                                  base_gvnt->hub.configs->Find<ProtoFestiveDecor>(shop->final_decor_id),
                                                  back, false);
  // The camera moves only if the square's centre is registered; the intro opens either way.
  if (GeoSocietyLocationManager* const center = G::self->festival_zones->Get(EnumFestivalZone::FestSquareCenter))
    center->FocusCameraOnCenter();
  UIGeoSocietyIntro::Open(GetSquareThemesList(base_gvnt->base_config), true, back, base_gvnt->texts.shop_description())
      .Forget();
}

void UIGvntDecorRewards::OnExit() {
  CloseSelf();
  // The order matters: an event that is over and needs confirming shows its notice even when the
  // track is incomplete. Otherwise an unfinished track leads to the main window and a finished one
  // to the idle HUD.
  if (base_gvnt->NeedConfirmEnding() && GvntExtensions::IsFinishedOrTimedOut(*base_gvnt))
    base_gvnt->ui_actions.EndingNotice();
  else if (!progress->IsProgressCompleted())
    base_gvnt->ui_actions.Main();
  else
    UIIdleHudBase::Show();
}

bool UIGvntDecorRewards::OnAndroidBack() {
  // Unlike OnExit, this goes to the idle HUD whatever the state of the event, with no ending
  // notice.
  CloseSelf();
  UIIdleHudBase::Show();
  return true;
}

}  // namespace game
