/*
 * Offers a start booster for a video and warns a player who is about to lose it. Init stores the
 * environment, picks the booster that the sequence limit points to and shows the card if
 * CanShowWidget agrees. A tap starts the video, whose result comes back to OnAdImpressionComplete,
 * which hides the card, hands the booster to the callback and moves the limits on. The next
 * booster is thus picked only by the next Init. The warning bubble works apart from the card and
 * shares no state with it.
 */
#include "match3/mode/start/ui_free_booster.h"

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "match3/sim/rules/boosters.h"
#include "progression/inventory/available_items.h"
#include "records/shop/ads.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/offers.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr std::int32_t AB_FREE_BOOSTER_WIDGET__DEFAULT = -1;  // the test is not for this player
constexpr std::int32_t AB_FREE_BOOSTER_WIDGET__CONTROL_GROUP = 0;
constexpr std::int32_t AB_FREE_BOOSTER_WIDGET__GROUP1 = 1;
constexpr std::int32_t AB_FREE_BOOSTER_WIDGET__GROUP2 = 2;
constexpr std::int32_t AB_FREE_BOOSTER_WIDGET__DISABLED = 3;
constexpr EnumAdPlacement AD_PLACEMENT = EnumAdPlacement::M3StartFreeBooster;

}  // namespace

Place UIAdFreeBoosterWidget::Card(std::string_view path) const {
  return root["card_anim/card03"][path];
}

void UIAdFreeBoosterWidget::Init(SceneObject& card_root, Environment environment) {
  root = &card_root;
  env = std::move(environment);
  // Both adapters read env, so it is stored first, and GetCurrentBooster reads the sequence, so
  // the booster comes after them.
  boosters_sequence_progress.emplace(*env.limits, EnumLimit::ads_video_m3_start_free_booster_progress, env.time_getter);
  m3lives_spent_progress.emplace(*env.limits, EnumLimit::ads_video_m3_start_free_booster_m3lives_use, env.time_getter);
  booster = GetCurrentBooster();

  const Place button = Card("receive_btn");
  button["image/text"].Write(L::T("Получить"));
  button.OnPress([this] { WatchAd(); });
  root.Show(booster.proto_id != 0 && CanShowWidget());
  if (booster.proto_id != 0) InitBoosterSlot();
}

// The list may have become shorter since the player watched the last video. A booster without a slot would be lost.
ItemAmount UIAdFreeBoosterWidget::GetCurrentBooster() const {
  SettledItems boosters = SeparateAvailableItems(env.ads_conf->ads_m3_start_free_booster_reward);
  // Without has_slot, every booster that the level knows may stay.
  std::erase_if(boosters, [this](const ItemAmount& each) {
    return env.m3_boosters->Find(each.proto_id).is_none() || (env.has_slot && !env.has_slot(each.proto_id));
  });
  // A progress of 4 with three boosters left picks 4 % 3 = 1, the second. An empty list is caught
  // before the modulo, which would divide by zero.
  return boosters.empty() ? ItemAmount() : boosters[boosters_sequence_progress->GetAmount() % boosters.size()];
}

void UIAdFreeBoosterWidget::InitBoosterSlot() {
  Image& image = Card("booster_icon").As<Image>();
  UIExtensions::SetImage(image, env.m3_boosters->Find(booster.proto_id).conf->prefab);
  image.SetEnabled(true);
}

// Each condition alone can keep the card away. A group that the switch doesn't know has no
// cooldown and is let through here; just the disabled group is turned down by its number. The
// pointer to the advertisements is tested right before its use, as there may be none.
bool UIAdFreeBoosterWidget::CanShowWidget() const {
  const std::int32_t group = GetABGroupIndex();
  const EnumLimit cooldown = GetLimitFreeBoosterCooldown(group);
  return GetSumBonuses() <= env.ads_conf->max_sum_bonuses_for_widget_with_free_boosters &&
         group != AB_FREE_BOOSTER_WIDGET__DISABLED && (cooldown == EnumLimit::none || !env.limits->IsMax(cooldown)) &&
         !(env.comes_anyway && env.comes_anyway(booster.proto_id)) && env.m3_level_attempt != 0 &&
         m3lives_spent_progress->GetAmount() == 0 && env.ads && env.ads->IsReady(AD_PLACEMENT);
}

// Adds up the amounts of all the boosters on the reward list, also of those without a slot.
// Amounts of 2, 0 and 3 give 5, which a maximum of 5 still lets pass and one of 4 doesn't.
std::int64_t UIAdFreeBoosterWidget::GetSumBonuses() const {
  std::int64_t sum = 0;
  for (const ItemAmount& reward : env.ads_conf->ads_m3_start_free_booster_reward)
    sum += env.m3_boosters->Find(reward.proto_id).amount;
  return sum;
}

std::int32_t UIAdFreeBoosterWidget::GetABGroupIndex() const {
  return env.ab_testing ? env.ab_testing->GetGroupFromConf("@ab_tests/free_booster_widget")
                        : AB_FREE_BOOSTER_WIDGET__CONTROL_GROUP;
}

EnumLimit UIAdFreeBoosterWidget::GetLimitFreeBoosterCooldown(std::int32_t group) {
  switch (group) {
    case AB_FREE_BOOSTER_WIDGET__DEFAULT:
    case AB_FREE_BOOSTER_WIDGET__CONTROL_GROUP: return EnumLimit::ads_video_m3_start_free_booster_cooldown_ABCG;
    case AB_FREE_BOOSTER_WIDGET__GROUP1: return EnumLimit::ads_video_m3_start_free_booster_cooldown_AB1;
    case AB_FREE_BOOSTER_WIDGET__GROUP2: return EnumLimit::ads_video_m3_start_free_booster_cooldown_AB2;
    default: return EnumLimit::none;
  }
}

void UIAdFreeBoosterWidget::WatchAd() {
  RewardedAdsUtil::HandleAdButton(Card("receive_btn"), *env.ads, AD_PLACEMENT,
                                  [this, shown = root](const AdShowResult& result) {
                                    // The video may outlast the card, so the lambda asks its own
                                    // copy of root before it touches this.
                                    if (shown) OnAdImpressionComplete(result);
                                  });
}

// A failed video goes to the error handler and leaves the card and the limits as they are, so the
// player can try again. One that was cancelled hides the card and counts like a watched one, but
// pays nothing.
void UIAdFreeBoosterWidget::OnAdImpressionComplete(const AdShowResult& result) {
  if (!root || booster.proto_id == 0) return;
  if (!result.IsCancelled() && !result.IsSuccess()) return RewardedAdsUtil::HandleImpressionError(result, -1);
  if (result.IsSuccess()) SendImpressionCompleteAnalyticsEvent(result);
  root.Hide();
  if (result.IsSuccess() && env.on_ad_impression_success) env.on_ad_impression_success(booster, Card("booster_icon"));
  IncProgress();
}

void UIAdFreeBoosterWidget::SendImpressionCompleteAnalyticsEvent(const AdShowResult& result) const {
  EventRewardedAdImpression event = GameAnalytics::MakeAdEvent(result);
  AnalyticsResource& received = event.res_received.emplace_back();
  received.id = booster.proto_id;
  received.amount = booster.amount;
  GameAnalytics::Event(event);
}

// The first booster comes again after the last.
void UIAdFreeBoosterWidget::IncProgress() {
  // With a total of 2, the progress runs 0, 1, 2 and then starts over.
  if (boosters_sequence_progress->GetAmount() < boosters_sequence_progress->GetTotalAmount())
    boosters_sequence_progress->Inc(1);
  else
    boosters_sequence_progress->Reset();
  const EnumLimit cooldown = GetLimitFreeBoosterCooldown(GetABGroupIndex());
  if (cooldown != EnumLimit::none) env.limits->Add(cooldown, 1, env.time_getter());
}

UIRejectFreeBoosterPopup::UIRejectFreeBoosterPopup(SceneObject& popup_root, const M3Booster& booster,
                                                   std::function<void()> on_close)
    : root(&popup_root) {
  root.OnPress([bubble = root, on_close] { OnBackClick(*bubble, on_close); });
  // FadeOut switches this off, so a bubble that is shown again needs it back on.
  root->GetOrAdd<CanvasGroup>().blocks_pointer = true;
  root["bubble/text"].Write(
      L::T("Бесплатный бустер за рекламный ролик можно использовать только сейчас. Если выйти, он сгорит."));
  const Place container = root["bubble/booster_container"];
  container.Show();
  container["image"].Draw(booster.conf->showcase_icon, SpriteFit::PreserveHeight);
  root.Show();
  if (auto* animator = root->Get<Animator>()) animator->SetTrigger("open");
}

// Closing from code doesn't call on_close; a tap on the bubble does.
void UIRejectFreeBoosterPopup::Close() {
  if (root) FadeOut(*root);
}

// The bubble still lies over the window when it can't be seen any more, so it must let taps through.
void UIRejectFreeBoosterPopup::FadeOut(SceneObject& bubble) {
  bubble.GetOrAdd<CanvasGroup>().blocks_pointer = false;
  if (auto* animator = bubble.Get<Animator>())
    animator->SetTrigger("close");
  else
    bubble.SetActive(false);
}

void UIRejectFreeBoosterPopup::OnBackClick(SceneObject& bubble, const std::function<void()>& on_close) {
  FadeOut(bubble);
  if (on_close) on_close();
}

}  // namespace game
