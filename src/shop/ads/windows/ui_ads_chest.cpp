/*
 * Shows the progress of the video chest, the prizes it promises and one of three controls: a
 * button to watch, a locked button or a timer. Start binds the parts of the window and then lets
 * UpdateState fill in what changes. A press goes through ShowAd to OnAdComplete; a success is
 * handed to the chest together with the inventory, and the rewards come back to ShowResult, which
 * closes this window and opens the one that presents them. The progress itself lives in the chest
 * object, not here.
 */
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
#include "progression/inventory/item_lists.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"

namespace game {

// Paths are relative to the animated panel: "title/text" is looked up under
// "pivot_anchor/pivot_anim". Parts outside it, such as the avatar's, go through Part directly.
Place UIAdsChest::PanelPart(std::string_view path) {
  return Part("pivot_anchor/pivot_anim")[path];
}

void UIAdsChest::Start() {
  const int group = G::self->ab_testing->GetGroupFromConf("@marketing/ads/ab_tests/ad_video_chest_icon_visibility");
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent("ad_chest", group));
  // The setup methods below read the chest through this pointer, so it has to be set before them.
  // UpdateState comes last, because it needs the buttons and the timer panel that they bind.
  ads_video_chest_reward = G::self->idle_mode->ads_video_chest_reward.get();

  PanelPart("title/text").Write(L::T("Рекламный ларец"));
  constexpr const char* TASK = "Посмотрите {0} рекламных роликов - получите особую награду";
  PanelPart("text_top").Write(L::P(TASK, TASK, ads_video_chest_reward->GetTotalAmount()));
  // The text promises a special prize for the last video, so it is hidden when the chest has none
  // to give.
  PanelPart("text_top").Show(!ads_video_chest_reward->GetLastRewards().empty());
  timer_panel = PanelPart("time_counter_container/plate");
  timer_panel["text_bottom"].Write(L::T("Доступно через: "));
  SetupTimer();
  SetupTooltip();
  SetupButtons();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  UpdateState();
}

bool UIAdsChest::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIAdsChest::SetupButtons() {
  PanelPart("close_btn").OnPress([this] { CloseSelf(); });
  PanelPart("chest_btn").OnPress([this] { ShowTooltip(true); });
  show_btn = PanelPart("green_btn_anchor");
  show_btn["green_btn"].OnPress([this] { ShowAd(); });
  show_btn["green_btn/image/text"].Write(L::T("Посмотреть"));
  lock_show_btn = PanelPart("btn_lock");
  lock_show_btn["image/txt1"].Write(L::T("Посмотреть"));
}

void UIAdsChest::SetupTooltip() {
  tooltip_anim = &PanelPart("gift_message_bonus").As<Animator>();
  tooltip_bg_tap = PanelPart("gift_message_bonus/gifts_message_anim/background_tap");
  // The tap area belongs to the open tooltip and is shown and hidden with it in ShowTooltip, so it
  // starts hidden.
  tooltip_bg_tap.Hide();
  tooltip_bg_tap.OnPress([this] { ShowTooltip(false); });

  const Place plate = PanelPart("gift_message_bonus/gifts_message_anim/plate_01");
  const auto fill = [&plate](const char* slot, const ItemAmount& item, bool is_certain) {
    plate[slot]["text"].Write(UIRewardUtils::GetRewardName(item, false));
    if (is_certain) plate[slot]["placeholder_60x60"].Draw(UIRewardUtils::GetIcon(item, true), SpriteFit::FitInto);
  };
  const AdsVideoChestReward& chest = *ads_video_chest_reward;
  const SettledItems prizes = chest.GetLastRewards();
  plate["text"].Write(L::T("Монеты и бустеры /note ads chest description"));
  plate["text"].Show(!prizes.empty());
  // Impressions count from 0, so the last of 5 videos has index 4. This slot shows the usual
  // reward of that video, and the next slot its extra prize.
  fill("bonus_01", chest.GetImpressionReward(chest.GetTotalAmount() - 1), true);
  plate["bonus_02"].Show(!prizes.empty());
  // With several candidates the slot names the first and draws no icon.
  if (!prizes.empty()) fill("bonus_02", prizes.front(), prizes.size() == 1);  // chance chooses one of several
}

void UIAdsChest::ShowTooltip(bool show) {
  tooltip_anim->SetTrigger(show ? "open" : "close");
  tooltip_bg_tap.Show(show);
}

void UIAdsChest::UpdateState() {
  // Exactly one control is visible: the watch button when available, the locked button when
  // unlocked but not available, the timer when neither.
  const bool available = ads_video_chest_reward->IsAvailable(), unlocked = ads_video_chest_reward->IsUnlocked();
  timer_panel.Show(!available && !unlocked);
  lock_show_btn.Show(unlocked && !available);
  show_btn.Show(available);
  UpdateProgress();
  UpdateNextReward();
}

// A limit lasts through its last second, so the timer must not run out in that one.
void UIAdsChest::SetupTimer() {
  auto& timer = timer_panel["time_counter"]->Add<TimerView>();
  timer.format = TimerView::Format::Interval;
  timer.Init([chest = ads_video_chest_reward] {
    // If 0 seconds remain while the limit still holds, the timer is given 1. It gets 0 once the
    // limits let go, and the run-out then calls UpdateState to replace the timer.
    return chest->IsUnlockedByLimits() ? 0 : std::max(chest->GetRemainingLimitsTime(), 1u);
  });
  timer.on_time_run_out = [this] { UpdateState(); };
}

void UIAdsChest::UpdateProgress() {
  const std::uint32_t amount = ads_video_chest_reward->GetAmount();
  auto& bar = PanelPart("scrollbar").As<ScrollBar>();
  // The bar fills by the size of its handle, not by its position.
  bar.SetSize(ads_video_chest_reward->GetProgress());
  PanelPart("scrolling_steps_counter").Write(Format("{0}/{1}", {amount, ads_video_chest_reward->GetTotalAmount()}));
}

// There is no next one when the last was for players who lacked it.
void UIAdsChest::UpdateNextReward() {
  const AdsVideoChestReward& chest = *ads_video_chest_reward;
  // With no reward to announce, the line keeps what it showed before.
  if (!chest.HasReward()) return;
  // With 5 videos, amounts 0 to 3 announce the usual reward and 4 announces the chest. If the
  // chest has no last rewards, 4 announces the usual reward too.
  const bool is_usual = chest.GetAmount() < chest.GetTotalAmount() - 1 || chest.GetLastRewards().empty();
  const ItemAmount reward = chest.GetImpressionReward();
  const Place line = PanelPart("text_bottom_container");
  line["text_counter"].Write(UIRewardUtils::GetRewardName(reward, false));
  line["text_counter"].Show(is_usual);
  line["coin_icon_container/coin_icon"].Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::FitInto);
  line["coin_icon_container/coin_icon"].Show(is_usual);
  line["text_bottom"].Write(is_usual ? L::T("За каждый просмотр вы получите {0}", {""})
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
  // A cancelled video changes nothing: the window stays open and the player can press again.
  if (result.IsCancelled()) return;
  // The surprise box passes its test group in this place; the chest passes -1.
  if (!result.IsSuccess()) return RewardedAdsUtil::HandleImpressionError(result, -1);
  AdsVideoChestReward::HandleImpressionSuccess(result, *ads_video_chest_reward, *G::self->player_inventory,
                                               [this](const SettledItems& rewards) { ShowResult(rewards); });
}

void UIAdsChest::ShowResult(const SettledItems& rewards) {
  UpdateState();
  CloseSelf();
  // The check for emptiness comes first, because front() needs at least one item.
  const bool begins_with_coins = !rewards.empty() && IsMoney(rewards.front().proto_id);
  // The other windows show coins and one prize.
  if (!begins_with_coins || rewards.size() > 2) return UIConditionalReward::Open(rewards, nullptr);
  // Coins alone go on without a prize, and coins with one booster pass that booster along. A list
  // of three items, or one that starts with something other than coins, has already gone to
  // UIConditionalReward.
  const auto prize = rewards.size() == 2 ? std::optional(rewards.back()) : std::nullopt;
  G::self->idle_mode->ShowUIOpenAdsChest(rewards.front().amount, prize);
}

}  // namespace game
