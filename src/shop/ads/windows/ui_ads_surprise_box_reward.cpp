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

void UIAdsSurpriseBoxReward::Init(AdsSurpriseBoxReward& box, IInventory& its_inventory) {
  ads_surprise_box_reward = &box;
  inventory = &its_inventory;
}

void UIAdsSurpriseBoxReward::Start() {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 1.5f;
  SceneObject& top_panel = GetChild("ui_safe_area/top_panel_anchor/top_panel_anim");
  UIExtensions::ChildText(top_panel, "title_pink_txt", L::T("Коробка с сюрпризом!"));
  MakeButton(game::GetChild(top_panel, "close_btn_container/close_btn"), [this] { Close(); });

  burning_booster_root = &GetChild("fire_booster");
  ChildText("fire_booster/title_txt", L::T("Горящий бустер!"));
  ChildText("fire_booster/bottom_message", L::T("Пройдите следующий уровень с бесплатным бустером"));

  watch_btn = &GetChild("open_btn_anchor/open_btn");
  UIExtensions::ChildText(*watch_btn, "image/text", L::T("Открыть"));
  MakeButton(*watch_btn, [this] { WatchAd(); });
  continue_btn = &GetChild("continue_btn_anchor/continue_btn");
  MakeContinueButton(*this, *continue_btn, [this] { CollectRewards(); });

  fly_lockbox = &GetChild("curve/fly_lockbox");
  lockbox = &GetChild("curve/lockbox");
  lockbox->SetActive(false);
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  PlayBoxAnimation();
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent("surprise_box", ads_surprise_box_reward->GetABGroupIndex()));
}

Task<void> UIAdsSurpriseBoxReward::FlyBoxIn() {
  game::GetChild<Animator>(*fly_lockbox, "lockbox").SetTrigger(AnimStateBoxIconSpawn);
  co_await GetChild<FlightAnimation>("curve").DoFlight();
  lockbox->SetActive(true);
  fly_lockbox->SetActive(false);
}

void UIAdsSurpriseBoxReward::WatchAd() {
  const AdsSurpriseBoxReward& box = *ads_surprise_box_reward;
  if (!box.IsAvailable() || !box.ProgressIsReached()) return;
  const auto on_complete = [window = Ref(this)](const AdShowResult& result) {
    if (window) window->OnAdComplete(result);
  };
  RewardedAdsUtil::HandleAdButton(*watch_btn, box.GetAdsProvider(), box.GetAdsPlacement(), on_complete);
}

void UIAdsSurpriseBoxReward::OnAdComplete(const AdShowResult& result) {
  if (result.IsCancelled()) return Close();
  if (!result.IsSuccess())
    return RewardedAdsUtil::HandleImpressionError(result, ads_surprise_box_reward->GetABGroupIndex());
  GrantRewards(result);
  ShowRewards();
}

void UIAdsSurpriseBoxReward::GrantRewards(const AdShowResult& result) {
  if (!ads_surprise_box_reward->TryTakeReward(rewards)) return;
  EventRewardedAdImpression event = GameAnalytics::MakeAdEvent(result);
  event.ab_group_index = ads_surprise_box_reward->GetABGroupIndex();
  GameAnalytics::EventBegin(event);
  inventory->Add(rewards);
  GameAnalytics::EventCommit();
}

void UIAdsSurpriseBoxReward::ShowRewards() {
  slots = RewardSlots::Show(GetChild("curve/reward_layouts"), rewards);
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const bool is_burning = IsBurningBooster(rewards[i], *G::self->conf);
    game::GetChild(*slots[i], "free_mark").SetActive(is_burning);
    burning_booster_root->SetActive(is_burning);  // the last one decides
  }
  watch_btn->SetActive(false);
  continue_btn->SetActive(true);
  Sound::PlayOnceAt("sound/ui/getting_extra_moves");
  EnsureComponent<Animator>().SetTrigger(AnimStateReward);
}

// The window and its tint fade while the rewards fly.
void UIAdsSurpriseBoxReward::CollectRewards() {
  continue_btn->SetActive(false);
  UIAnimHelper::Clip fade(UIAppearAnimations::StateClose);
  fade.fire_and_forget = fade.returns_tint = true;
  const RunnableNode flight(UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {}));
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight});
  anims->can_block_other_uis = false;
  CloseSelf();
}

void UIAdsSurpriseBoxReward::Discard() {
  ads_surprise_box_reward->ResetProgress();
}

void UIAdsSurpriseBoxReward::Close() {
  Discard();
  CloseSelf();
}

}  // namespace game
