#include "testing/game/test_ads.h"

#include "analytics/ab_testing.h"
#include "records/shop/ads.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "ui/dialogs/ui_message.h"
#include "ui/place.h"

namespace game {

ConfRewardedAdsSettings& AdsSettings() {
  return const_cast<ConfRewardedAdsSettings&>(G::self->conf->Get<ConfRewardedAdsSettings>("@marketing/ads_settings"));
}

void OpenVideos(EnumAdPlacement placement) {
  for (ConfRewardedAdBehaviour& behaviour : AdsSettings().placements)
    if (behaviour.placement == placement) behaviour.spec.unlock_condition = {};
  ABTesting& tests = *G::self->ab_testing;
  tests.OnDebugTestGroupChanged(tests.GetABTestFromConf(Configs::ID("@ab_tests/ad_monetization")));
}

void EndVideo(PlayedGame& game, bool watched) {
  const Place plate = game.Await<UIMessage>().Part("plate_anchor/plate_anim");
  game.Tap(game.ScreenPoint(plate[watched ? "green_btn_anchor/green_btn" : "close_btn"]));
  game.Require(game.StepUntil([] { return !UI::Exists<UIMessage>(); }, 5), "The video does not end");
}

}  // namespace game
