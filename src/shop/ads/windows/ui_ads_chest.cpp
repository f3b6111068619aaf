#include "shop/ads/windows/ui_ads_chest.h"

#include <algorithm>
#include <optional>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/scroll_view.h"
#include "progression/inventory/inventory.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"

namespace game {

SceneObject& UIAdsChest::Part(std::string_view path) {
  return game::GetChild(GetChild("pivot_anchor/pivot_anim"), path);
}

void UIAdsChest::Start() {
  const int group = G::self->ab_testing->GetGroupFromConf("@marketing/ads/ab_tests/ad_video_chest_icon_visibility");
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent("ad_chest", group));
  ads_video_chest_reward = G::self->idle_mode->ads_video_chest_reward.get();

  UIExtensions::SetText(&Part("title/text"), L::T("Рекламный ларец"));
  UIExtensions::SetText(&Part("text_top"), L::T("Посмотрите 5 рекламных роликов - получите особую награду"));
  timer_panel = &Part("time_counter_container/plate");
  UIExtensions::ChildText(*timer_panel, "text_bottom", L::T("Доступно через: "));
  SetupTimer();
  SetupTooltip();
  SetupButtons();
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  UpdateState();
}

bool UIAdsChest::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIAdsChest::SetupButtons() {
  MakeButton(Part("close_btn"), [this] { CloseSelf(); });
  MakeButton(Part("chest_btn"), [this] { ShowTooltip(true); });
  show_btn = &Part("green_btn_anchor");
  MakeButton(game::GetChild(*show_btn, "green_btn"), [this] { ShowAd(); });
  UIExtensions::ChildText(*show_btn, "green_btn/image/text", L::T("Посмотреть"));
  lock_show_btn = &Part("btn_lock");
  UIExtensions::ChildText(*lock_show_btn, "image/txt1", L::T("Посмотреть"));
}

void UIAdsChest::SetupTooltip() {
  tooltip_anim = &AsComponent<Animator>(Part("gift_message_bonus"));
  tooltip_bg_tap = &Part("gift_message_bonus/gifts_message_anim/background_tap");
  tooltip_bg_tap->SetActive(false);
  MakeButton(*tooltip_bg_tap, [this] { ShowTooltip(false); });

  SceneObject& plate = Part("gift_message_bonus/gifts_message_anim/plate_01");
  const ItemAmount& coins = ads_video_chest_reward->GetImpressionRewards().back();
  const ItemAmount& prize = ads_video_chest_reward->GetLastRewards().front();
  UIExtensions::ChildText(plate, "text", L::T("Монеты и бустеры /note ads chest description"));
  UIExtensions::ChildText(plate, "bonus_01/text", UIRewardUtils::GetRewardName(coins, false));
  UIExtensions::ChildText(plate, "bonus_02/text", UIRewardUtils::GetRewardName(prize, false));
}

void UIAdsChest::ShowTooltip(bool show) {
  tooltip_anim->SetTrigger(show ? "open" : "close");
  tooltip_bg_tap->SetActive(show);
}

void UIAdsChest::UpdateState() {
  const bool available = ads_video_chest_reward->IsAvailable(), unlocked = ads_video_chest_reward->IsUnlocked();
  timer_panel->SetActive(!available && !unlocked);
  lock_show_btn->SetActive(unlocked && !available);
  show_btn->SetActive(available);
  UpdateProgress();
  UpdateNextReward();
}

// A limit lasts through its last second, so the timer must not run out in that one.
void UIAdsChest::SetupTimer() {
  auto& timer = game::GetChild(*timer_panel, "time_counter").Add<TimerView>();
  timer.Init([chest = ads_video_chest_reward] {
    return chest->IsUnlockedByLimits() ? 0 : std::max(chest->GetRemainingLimitsTime(), 1u);
  });
  timer.on_time_run_out = [this] { UpdateState(); };
}

void UIAdsChest::UpdateProgress() {
  const std::uint32_t amount = ads_video_chest_reward->GetAmount();
  auto& bar = AsComponent<ScrollBar>(Part("scrollbar"));
  bar.SetSize(ads_video_chest_reward->GetProgress());
  bar.handle->Owner().SetActive(amount != 0);
  UIExtensions::SetText(&Part("scrolling_steps_counter"),
                        Format("{0}/{1}", {amount, ads_video_chest_reward->GetTotalAmount()}));
}

void UIAdsChest::UpdateNextReward() {
  const AdsVideoChestReward& chest = *ads_video_chest_reward;
  const bool pays_coins = chest.GetAmount() < chest.GetTotalAmount() - 1;
  SceneObject& line = Part("text_bottom_container");
  UIExtensions::ChildText(line, "text_counter", UIExtensions::FmtCoins(chest.GetImpressionReward().amount));
  game::GetChild(line, "text_counter").SetActive(pays_coins);
  game::GetChild(line, "coin_icon_container/coin_icon").SetActive(pays_coins);
  UIExtensions::ChildText(line, "text_bottom",
                          pays_coins ? L::T("За каждый просмотр вы получите {0}", {""})
                                     : L::T("Следующая награда: /note chest description") + " " + L::T("ларец!"));
}

void UIAdsChest::ShowAd() {
  RewardedAdsUtil::HandleAdButton(*show_btn, ads_video_chest_reward->GetAdsProvider(),
                                  ads_video_chest_reward->GetAdsPlacement(),
                                  [window = Ref(this)](const AdShowResult& result) {
                                    if (window) window->OnAdComplete(result);
                                  });
}

void UIAdsChest::OnAdComplete(const AdShowResult& result) {
  if (result.IsCancelled()) return;
  if (!result.IsSuccess()) return RewardedAdsUtil::HandleImpressionError(result, -1);
  AdsVideoChestReward::HandleImpressionSuccess(result, *ads_video_chest_reward, *G::self->player_inventory,
                                               [this](const std::vector<ItemAmount>& rewards) { ShowResult(rewards); });
}

void UIAdsChest::ShowResult(const std::vector<ItemAmount>& rewards) {
  UpdateState();
  CloseSelf();
  const auto prize = rewards.size() == 2 ? std::optional(rewards.back()) : std::nullopt;
  G::self->idle_mode->ShowUIOpenAdsChest(rewards.front().amount, prize);
}

}  // namespace game
