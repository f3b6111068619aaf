/*
 * Runs the offer to pay a level's coins again, from opening to payout. Init finds the animator and
 * must come before Show, which stores the session that the later steps read and mark. A cancelled
 * or successful advertisement settles the offer and closes the popup, and success then grants and
 * animates the coins.
 */
#include "world/hud/parts/double_level_reward_popup.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/offers.h"
#include "shop/shop_windows.h"
#include "ui/motion/open_states.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {

Place DoubleLevelRewardPopup::Part(const std::string& path) const {
  return Place(Owner())["bottom_message_label_anchor/bottom_message_label_anim/plate/" + path];
}

void DoubleLevelRewardPopup::Init() {
  animator = &AsComponent<Animator>(Owner());
  Part("btn").OnPress([this] { WatchAd(); });
  Part("close_btn").OnPress([this] { OnClose(); });
}

void DoubleLevelRewardPopup::Show(M3GameSession& session) {
  // A popup that is open keeps its session, text and subscription.
  if (IsOpen(*animator)) return;
  last_game = &session;
  SetupMessage();
  animator->ResetTrigger("close");  // left by a HUD that went while the popup was closed already
  animator->SetTrigger("open");
  ad_completed = G::self->rewarded_ads->OnAdCompleted.Subscribe(
      [this](EnumAdPlacement placement) { OnAdCompletedHandler(placement); });
}

void DoubleLevelRewardPopup::SetupMessage() {
  Part("btn/image/text").Write(L::T("Посмотреть"));
  Part("top_message/text_01")
      .Write(L::T("Получите ещё /note part 1: Get 100 more coins for level X by watching an ad"));
  Part("top_message/text_02")
      .Write(L::T("за {0} уровень! /note part 2: Get 100 more coins for level X for watching an ad",
                  {last_game->level_number}));
  Part("top_message/text_counter").Write(std::to_string(last_game->displayed_money_reward));
}

void DoubleLevelRewardPopup::HandleLanguageChange() {
  if (IsVisible()) SetupMessage();
}

void DoubleLevelRewardPopup::Close() {
  // The popup counts as visible until its closing animation ends, so a completion elsewhere could
  // otherwise trigger the close again.
  ad_completed.Leave();
  animator->SetTrigger("close");
}

void DoubleLevelRewardPopup::Hide(Action when_gone) {
  if (!animator->IsIn("close") && !animator->IsIn("closed")) Close();
  // The action waits for the closed state, whoever began the closing; if the popup is closed
  // already, the loop is skipped.
  if (when_gone) StartRoutine(RunWhenGone(std::move(when_gone)));
}

Task<void> DoubleLevelRewardPopup::RunWhenGone(Action action) {
  while (IsVisible()) co_await NextFrame{};
  action();
}

void DoubleLevelRewardPopup::OnClose() {
  MarkAsDoubled();
  Close();
}

// An advertisement elsewhere may have been the last that there was.
void DoubleLevelRewardPopup::OnAdCompletedHandler(EnumAdPlacement placement) {
  // The popup's own placement is left out because OnAdImpressionComplete handles that result.
  if (IsVisible() && placement != AD_PLACEMENT && !G::self->rewarded_ads->IsReady(AD_PLACEMENT)) Close();
}

void DoubleLevelRewardPopup::WatchAd() {
  if (last_game->money_reward_was_doubled) return;  // it can still be tapped while it goes
  // The result may arrive after this component has gone, so the callback holds a Ref and tests it
  // first.
  RewardedAdsUtil::HandleAdButton(Part("btn"), *G::self->rewarded_ads, AD_PLACEMENT,
                                  [self = Ref(this)](const AdShowResult& result) {
                                    if (self) self->OnAdImpressionComplete(result);
                                  });
}

void DoubleLevelRewardPopup::OnAdImpressionComplete(const AdShowResult& result) {
  // A failure returns before the session is marked, so the popup stays open and the button can be
  // tapped again.
  if (!result.IsCancelled() && !result.IsSuccess()) return RewardedAdsUtil::HandleImpressionError(result, -1);
  MarkAsDoubled();
  Close();
  if (result.IsCancelled()) return;
  GrantAdsReward(result);
  AnimateAdsReward();
}

void DoubleLevelRewardPopup::MarkAsDoubled() {
  // Means that the offer is used up, not that coins were paid: closing the popup or cancelling the
  // advertisement sets it too.
  last_game->money_reward_was_doubled = true;
}

void DoubleLevelRewardPopup::GrantAdsReward(const AdShowResult& result) const {
  GameAnalytics::EventBegin(GameAnalytics::MakeAdEvent(result));
  // Adds only the second payment: for a displayed reward of 100 it adds 100, not 200.
  G::self->player_inventory->Add(EnumStock::MONEY, last_game->displayed_money_reward);
  GameAnalytics::EventCommit();
}

void DoubleLevelRewardPopup::AnimateAdsReward() const {
  UIIdleHudBase::Hide();
  // Show is handed over as the callback, so the HUD's return is left to ShowMoneyReward.
  ShowMoneyReward(last_game->displayed_money_reward, UIIdleHudBase::Show);
}

}  // namespace game
