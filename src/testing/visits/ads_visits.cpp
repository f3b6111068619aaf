/*
 * Adds visits that show what ads give the player: the video chest, the surprise box and the
 * offerwall's coins. AddAdsVisits hands each name, text and lead to AddAdsVisit, which fixes the
 * level and the coins and puts the trip home in front of the lead. The leads run later, on a
 * running game; they change the shared state under G::self, then open or await a window.
 */
#include "progression/inventory/limits.h"
#include "records/match3/sequences.h"
#include "save/configs.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"
#include "shop/ads/rewards/ads_surprise_box_reward.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "shop/ads/windows/ui_ads_chest.h"
#include "shop/ads/windows/ui_ads_surprise_box_reward.h"
#include "shop/ads/windows/ui_chest_reward.h"
#include "shop/ads/windows/ui_offerwall_reward.h"
#include "testing/game/played_game.h"
#include "testing/game/test_ads.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_message.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

void AddAdsVisit(Visits& visits, std::string name, std::string about, std::function<void(PlayedGame&)> lead) {
  // The lead is moved into the closure because it runs long after this call. ComeHome goes first,
  // so a lead may use idle_mode at once.
  const auto from_home = [lead = std::move(lead)](PlayedGame& game) {
    game.ComeHome();
    lead(game);
  };
  visits.push_back({.name = std::move(name),
                    .about = std::move(about),
                    .level = 26,
                    .stock = {{EnumStock::MONEY, 1800}},
                    .knows_everything = true,
                    .lead = from_home});
}

// The videos are added to the chest's progress before the window opens. With 4, the next video is
// the fifth and fills the chest; with 0 nothing is added.
void OpenAdsChest(PlayedGame& game, std::uint32_t videos_watched) {
  G::self->idle_mode->ads_video_chest_reward->IncProgress(videos_watched);
  UI::OpenSync<UIAdsChest>();
  game.Await<UIAdsChest>();
}

void BringAFullBoxHome(PlayedGame& game) {
  AdsSurpriseBoxReward& box = *G::self->idle_mode->ads_surprise_box_reward;
  box.IncProgress(box.GetTotalAmount());
  // The init holds references to the box and the game. Await below keeps this call going until the
  // window is there.
  UI::OpenAsync<UIAdsSurpriseBoxReward>({.init = [&](auto& window) { window.Init(box, game.inventory()); }}).Forget();
  game.Await<UIAdsSurpriseBoxReward>();
}

void JoinTheGroupWithTheChestIcon(PlayedGame& game) {
  auto& test = const_cast<ConfABTest&>(G::self->conf->Get<ConfABTest>("@ab_tests/ad_monetization"));
  test.grouping_pattern = "ABC";
  test.force_group_index = 2;
  // The HUD that is already open was made before the group was forced, so it is closed and opened
  // anew.
  UI::Close<UIIdleHud>({.immediately = true});
  G::self->idle_mode->OpenHud();
  game.ComeHome();
}

}  // namespace

void AddAdsVisits(Visits& visits) {
  AddAdsVisit(visits, "ads_chest", "the chest that five videos fill", [](PlayedGame& game) { OpenAdsChest(game, 2); });
  AddAdsVisit(visits, "ads_chest_waits", "the chest between two videos, and what it holds", [](PlayedGame& game) {
    // The cooldown starts now and is counted for the chest's placement alone. It must be set
    // before the chest opens.
    G::self->limits->Inc({EnumLimit::ads_video_chest_cooldown, std::uint32_t(EnumAdPlacement::AdChest)},
                         G::GetTimeStamp());
    OpenAdsChest(game, 4);
    game.Press("chest_btn");
    game.Step(1);
  });
  AddAdsVisit(visits, "ads_chest_icon", "the chest's button, which one test group has", JoinTheGroupWithTheChestIcon);
  // EndVideo is left out here, so the message stays on the screen.
  AddAdsVisit(visits, "video", "what stands in for a video", [](PlayedGame& game) {
    OpenAdsChest(game, 0);
    game.Press("green_btn");
    game.Await<UIMessage>();
  });
  AddAdsVisit(visits, "ads_chest_coins", "what one video of the chest pays", [](PlayedGame& game) {
    OpenAdsChest(game, 0);
    game.Press("green_btn");
    EndVideo(game, true);
    game.Step(0.5f);
  });
  AddAdsVisit(visits, "ads_chest_full", "the chest opens after its fifth video", [](PlayedGame& game) {
    OpenAdsChest(game, 4);
    game.Press("green_btn");
    EndVideo(game, true);
    game.Await<UIOpenChest>();
  });
  AddAdsVisit(visits, "surprise_box_fills", "the box in the corner of the board", [](PlayedGame& game) {
    AdsSurpriseBoxReward& box = *G::self->idle_mode->ads_surprise_box_reward;
    // The box's own tutorial is marked complete before there is progress, so that it does not
    // cover the board.
    G::self->tutorial->SetNewTutorialState(*box.tutorial_conf, EnumTutorialState::Complete);
    box.IncProgress(12);
    game.OpenLevel();
  });
  AddAdsVisit(visits, "surprise_box", "a box that bombs have filled", BringAFullBoxHome);
  AddAdsVisit(visits, "surprise_box_open", "the same after its video", [](PlayedGame& game) {
    BringAFullBoxHome(game);
    game.Press("open_btn");
    EndVideo(game, true);
    game.Step(1.5f);
  });
  AddAdsVisit(visits, "offerwall_reward", "coins for a task of the offerwall", [](PlayedGame& game) {
    // No window is opened by hand: storing the reward is enough to bring it.
    G::self->offerwall_rewards->Store({.granted_reward_amount = 12500});
    game.Await<UIOfferwallReward>();
  });
}

}  // namespace game
