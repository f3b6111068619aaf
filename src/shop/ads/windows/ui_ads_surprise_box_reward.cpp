/*
 * Offers a full surprise box for a video and then shows what was in it. The box flies in, WatchAd
 * asks for the video and OnAdComplete sorts the outcome: cancelling gives the box up, an error
 * leaves the window open for another try, and success grants the rewards before showing them.
 * CollectRewards is therefore pure show, a flight of items that the inventory already has. The
 * flag has_asked_for_video decides whether closing the window costs the player the box.
 */
#include "shop/ads/windows/ui_ads_surprise_box_reward.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/analytics/reward_events.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/ads/rewards/ads_surprise_box_reward.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/flight_animation.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/characters/avatars/avatars.h"

namespace game {

// Must come before Start, which already reads the box for its analytics event. Neither object is
// owned, so both have to outlive the window.
void UIAdsSurpriseBoxReward::Init(AdsSurpriseBoxReward& box, IInventory& its_inventory) {
  ads_surprise_box_reward = &box;
  inventory = &its_inventory;
}

void UIAdsSurpriseBoxReward::Start() {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 1.5f;
  const Place top_panel = Part("ui_safe_area/top_panel_anchor/top_panel_anim");
  top_panel["title_pink_txt"].Write(L::T("Коробка с сюрпризом!"));
  top_panel["close_btn_container/close_btn"].OnPress([this] { Close(); });

  burning_booster_root = Part("fire_booster");
  Part("fire_booster/title_txt").Write(L::T("Горящий бустер!"));
  Part("fire_booster/bottom_message").Write(L::T("Пройдите следующий уровень с бесплатным бустером"));

  watch_btn = Part("open_btn_anchor/open_btn");
  watch_btn["image/text"].Write(L::T("Открыть"));
  watch_btn.OnPress([this] { WatchAd(); });
  continue_btn = Part("continue_btn_anchor/continue_btn");
  MakeContinueButton(continue_btn, [this] { CollectRewards(); });

  fly_lockbox = Part("curve/fly_lockbox");
  lockbox = Part("curve/lockbox");
  // The resting box stays hidden until the flying one has landed; FlyBoxIn then swaps them, so
  // that two boxes are not seen at once.
  lockbox->SetActive(false);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  PlayBoxAnimation();
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent("surprise_box", ads_surprise_box_reward->GetABGroupIndex()));
}

Task<void> UIAdsSurpriseBoxReward::FlyBoxIn() {
  fly_lockbox["lockbox"].As<Animator>().SetTrigger(AnimStateBoxIconSpawn);
  co_await Part("curve").As<FlightAnimation>().DoFlight();
  lockbox->SetActive(true);
  fly_lockbox.Hide();
}

// WatchAd also asks for a video when none is there: the player is told why, and may try again.
void UIAdsSurpriseBoxReward::WatchAd() {
  const AdsSurpriseBoxReward& box = *ads_surprise_box_reward;
  // The box may have nothing to give by the time of the press; the window then closes without
  // asking for a video.
  if (!box.HasReward() || !box.ProgressIsReached()) return CloseSelf();
  // Set before the outcome is known, so that a failed request also lets Close keep the box.
  has_asked_for_video = true;
  const auto on_complete = [window = Ref(this)](const AdShowResult& result) {
    if (window) window->OnAdComplete(result);
  };
  RewardedAdsUtil::HandleAdButton(*watch_btn, box.GetAdsProvider(), box.GetAdsPlacement(), on_complete);
}

void UIAdsSurpriseBoxReward::OnAdComplete(const AdShowResult& result) {
  // Giving up the video counts as declining the box, so its progress is reset, unlike in Close
  // after a failed request.
  if (result.IsCancelled()) {
    Discard();
    return CloseSelf();
  }
  if (!result.IsSuccess())
    return RewardedAdsUtil::HandleImpressionError(result, ads_surprise_box_reward->GetABGroupIndex());
  GrantRewards(result);
  ShowRewards();
}

void UIAdsSurpriseBoxReward::GrantRewards(const AdShowResult& result) {
  // Taking the reward fills the rewards field, which ShowRewards and CollectRewards read later. If
  // the box refuses, nothing is added and no event is sent.
  if (!ads_surprise_box_reward->TryTakeReward(rewards)) return;
  EventRewardedAdImpression event = GameAnalytics::MakeAdEvent(result);
  event.ab_group_index = ads_surprise_box_reward->GetABGroupIndex();
  GameAnalytics::EventBegin(event);
  // The add stays between the begin and the commit, so that the change of the inventory falls
  // within the impression's event.
  inventory->Add(rewards);
  GameAnalytics::EventCommit();
}

void UIAdsSurpriseBoxReward::ShowRewards() {
  slots = RewardSlots::Show(Part("curve/reward_layouts"), rewards, FindPart("texture_render"));
  // Slots and rewards run in parallel: slot i shows reward i, so there must not be more slots than
  // rewards.
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const bool is_burning = IsBurningBooster(rewards[i], *G::self->conf);
    Place(*slots[i])["free_mark"].Show(is_burning);
    burning_booster_root->SetActive(is_burning);  // the last one decides
  }
  watch_btn.Hide();
  continue_btn.Show();
  Sound::PlayOnceAt("sound/ui/getting_extra_moves");
  EnsureComponent<Animator>().SetTrigger(AnimStateReward);
}

// The window and its tint fade while the rewards fly.
void UIAdsSurpriseBoxReward::CollectRewards() {
  continue_btn.Hide();
  UIAnimHelper::Clip fade(UIAppearAnimations::StateClose);
  fade.fire_and_forget = fade.returns_tint = true;
  const RunnableNode flight(UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {}));
  // The closing animation has to be replaced before CloseSelf, which plays it. The fade does not
  // wait for its own end, so the flight starts along with it.
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight});
  // The flight may last a while, and other windows need not wait for it.
  anims->can_block_other_uis = false;
  CloseSelf();
}

void UIAdsSurpriseBoxReward::Discard() {
  ads_surprise_box_reward->ResetProgress();
}

// Close keeps the box of a player who has asked for a video and got none.
void UIAdsSurpriseBoxReward::Close() {
  // The flag is still set after a reward was shown, so closing by a click outside then leaves the
  // box's new progress alone.
  if (!has_asked_for_video) Discard();
  CloseSelf();
}

}  // namespace game
