/*
 * Surrounds the showing of an ad and the claiming of an offerwall reward with what the player and
 * the game need: checks, the indicator, sound, analytics, saving and dialogs for failures. A show
 * ends in the caller's on_complete, whatever its result. A claim takes the oldest reward from the
 * storage, adds it to the inventory and then opens either the reward window or an error dialog.
 * The services are reached through G::self, which has to be set by then.
 */
#include "shop/ads/rewarded_ads_util.h"

#include <utility>

#include "analytics/analytics_extensions.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/reward_events.h"
#include "services/publisher/pkit_bridge.h"
#include "services/tech_support.h"
#include "shop/ads/ad_impression_log.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"
#include "shop/ads/windows/ui_offerwall_reward.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// Stays open while the player writes to the support.
UIMaintenance& ShowAdsProblem(std::string message, std::function<void()> contact_support) {
  const auto on_button = [contact_support = std::move(contact_support)] {
    contact_support();
    return false;
  };
  return UIMaintenance::Show(L::T("Проблема с рекламой"), std::move(message), L::T("Ой! Кажется что-то сломалось!"),
                             on_button, L::T("Написать в поддержку"), true);
}

}  // namespace

void RewardedAdsUtil::HandleAdButton(SceneObject& button, BaseDisplayAdsProvider& ads, EnumAdPlacement placement,
                                     AdCompleteDelegate on_complete) {
  if (ads.IsShowing()) return;  // a second tap: the indicator takes a moment to cover the button
  if (Platform::InternetIsTurnedOff()) return UIExtensions::ShowInfoFText(button, L::T("Нет подключения к интернету"));
  // Without consent the tap only opens the preferences, and the player has to tap again for an ad.
  if (!G::self->pkit->HasAcceptedAdvertisingTCF()) return G::self->pkit->ShowTCFPreferences();

  // The indicator and the mute are undone only in the callback below, so ShowAd has to run it
  // after a failure as well, or the game stays covered and silent.
  UILongLoadingIndicator::Show(true).Forget();
  Sound::FullMute(true);
  ads.ShowAd(placement, [on_complete = std::move(on_complete)](const AdShowResult& result) {
    // Sound and screen are restored before on_complete, so that a window it opens is neither muted
    // nor covered.
    Sound::FullMute(false);
    UILongLoadingIndicator::Close();
    on_complete(result);
    G::self->ads_impression_log->AddEntry(result);  // with the progress that the reward has made
    // Saved after on_complete, so that the save includes what it has granted.
    if (result.IsSuccess()) G::self->SaveStateAsync().Forget();
  });
}

void RewardedAdsUtil::HandleImpressionError(const AdShowResult& result, std::int32_t ab_group_index) {
  EventRewardedAdImpression event = GameAnalytics::MakeAdEvent(result);
  event.ab_group_index = ab_group_index;
  GameAnalytics::Event(event);

  // The player is told to wait, to try later or to write to the support. A lack of ads is known
  // either by the status or by the SDK's own message, which is compared word for word: with any
  // other wording the support dialog would open instead.
  if (result.status == EnumAdPlacementStatus::SysBusy)
    UIMessage::Show(L::T("Терпение, дорогая!"), L::T("Похоже, уже загружается другой рекламный ролик"),
                    L::T("Закрыть"));
  else if (result.status == EnumAdPlacementStatus::SysSDKNoFill ||
           result.sdk_error == "showRewardedVideo error: show called while no ads are available")
    ShowTryLaterUI();
  else
    ShowContactSupportUI(result);
}

void RewardedAdsUtil::ShowTryLaterUI() {
  // Returning true lets the button close the dialog, unlike the one in ShowAdsProblem.
  const auto close = [] { return true; };
  UIMaintenance::Show(L::T("Нет доступной рекламы"), L::T("Новые рекламные ролики появятся через пару часов"),
                      L::T("Попробуй позже, дорогая!"), close, L::T("Закрыть"), true);
}

void RewardedAdsUtil::ShowContactSupportUI(const AdShowResult& result) {
  // The result is captured by value, because the button is pressed after this function has
  // returned.
  ShowAdsProblem(L::T("Не удалось показать рекламный ролик"), [result] { ContactSupport(result); });
}

void RewardedAdsUtil::ContactSupport(const AdShowResult& result) {
  G::self->tech_support->Contact(EnumTechSupportPlacement::AdsErrorDialog,
                                 {{"Ad Placement Name", StatsName(result.placement)},
                                  {"Ad Placement Status", StatsName(result.status)},
                                  {"Ad Placement SDK Error", result.sdk_error}});
}

void RewardedAdsUtil::HandleOfferwallDisplayError(const AdShowResult& result) {
  GameAnalytics::Event(GameAnalytics::MakeAdEvent(result));
  ShowAdsProblem(L::T("Не удалось загрузить список дополнительных заданий"), [result] { ContactSupport(result); });
}

void RewardedAdsUtil::ClaimOfferwallReward(Action on_complete) {
  const OfferwallRewardResult result = G::self->offerwall_rewards->ClaimPendingReward();
  auto event = GameAnalytics::MakeEvent<EventOfferwallReward>();
  event.status = std::int32_t(result.status);
  event.error_msg = result.sdk_error;
  event.sdk_placement = result.sdk_placement;
  GameAnalytics::EventBegin(event);
  // Added while the event is open, between its begin and its commit. This also comes before the
  // check for success, so a failed result must carry nothing to grant.
  G::self->player_inventory->Add(result.granted_reward);
  GameAnalytics::EventCommit();

  if (!result.IsSuccess()) return HandleOfferwallRewardError(result, std::move(on_complete));
  G::self->SaveStateLocal();  // the storage has already forgotten it
  GrantOfferwallReward(result, std::move(on_complete));
}

// Expects at least one item in granted_reward. The window shows the amount of the first one,
// although the whole reward has gone into the inventory.
void RewardedAdsUtil::GrantOfferwallReward(const OfferwallRewardResult& result, Action on_complete) {
  UIOfferwallReward::Show(result.granted_reward.at(0).amount, L::T("Награда"),
                          L::T("Поздравляем! Вы выполнили дополнительное задание!"), std::move(on_complete));
}

void RewardedAdsUtil::HandleOfferwallRewardError(const OfferwallRewardResult& result, Action on_complete) {
  UIMaintenance& dialog =
      ShowAdsProblem(L::T("Не удалось загрузить награду за задание"), [result] { ContactSupportOfferwall(result); });
  // The caller goes on when the dialog closes, not when the support button is pressed, since that
  // button leaves it open.
  dialog.AddCloseCb(std::move(on_complete));
}

// A reward that failed is reported under the offerwall's own support placement and labels, while a
// wall that failed to open goes through ContactSupport like a video.
void RewardedAdsUtil::ContactSupportOfferwall(const OfferwallRewardResult& result) {
  G::self->tech_support->Contact(EnumTechSupportPlacement::OfferwallErrorDialog,
                                 {{"Offerwall Placement Name", StatsName(result.placement)},
                                  {"Offerwall Placement Status", StatsName(result.status)},
                                  {"Offerwall Placement SDK Error", result.sdk_error}});
}

}  // namespace game
