/*
 * Plays a pretend video as a message window and turns the player's choice into a result: the
 * button gives Success, closing gives Cancelled. DisplayAd answers at once with an error when
 * Generic is simulated, and otherwise hands the callback to Play, which keeps it in pending.
 * Dispose stops a running Play and drops that callback, so a message still on screen has nobody
 * left to tell.
 */
#include "shop/ads/video/mock_video_ads_sdk.h"

#include <utility>

#include "common/l.h"
#include "engine/scene/scene.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_long_loading_indicator.h"

namespace game {

bool MockVideoAdsSDK::IsAdAvailable(const std::string&) {
  return ad_available() && (fill_delay == 0 || Scenes::Get().clock.real_time > fill_time);
}

void MockVideoAdsSDK::DisplayAd(const std::string&, AdSDKImpressionDelegate on_end) {
  if (throw_error != SimulatedError::Generic) return plays.Run(Play(std::move(on_end)));
  on_end({.status = AdSDKResult::Status::Error,
          .error_code = 1,
          .error_message = "[" + tag + "] fake error: pretending that there was an internal SDK failure"});
}

Task<void> MockVideoAdsSDK::Play(AdSDKImpressionDelegate on_end) {
  // FBAdInvalidated is used up here and delays one video by three seconds; Generic stays set,
  // because DisplayAd returns before Play.
  if (std::exchange(throw_error, SimulatedError::None) == SimulatedError::FBAdInvalidated) co_await Seconds{3};
  pending = std::make_shared<AdSDKImpressionDelegate>(std::move(on_end));
  // Pressing the button may be followed by a close, so the callback is emptied as it is called and
  // the second report finds nothing.
  const auto end = [waiting = std::weak_ptr(pending)](AdSDKResult::Status status) {
    const auto report = waiting.lock();
    if (report && *report) std::exchange(*report, nullptr)({.status = status});
  };
  const auto claim = [end] {
    end(AdSDKResult::Status::Success);
    return true;
  };
  const auto cancel = [end] { end(AdSDKResult::Status::Cancelled); };
  UIMessage& video = UIMessage::Show(L::T("TA-DA!"), L::T("Consider this a <b>" + tag + "</b>!"), L::T("Claim reward"),
                                     {.on_button = claim, .on_close = cancel});
  video.AddCloseCb(cancel);         // another message may take its place
  UILongLoadingIndicator::Close();  // it would take the back key
}

void MockVideoAdsSDK::Dispose() {
  plays.CancelAll();
  pending = nullptr;
}

}  // namespace game
