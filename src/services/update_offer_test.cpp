/*
 * Checks that the update button inside an offer opens the store link and also tells the offer's
 * window. The window gives out its click handler by injection, and a list of addresses takes the
 * place of the browser.
 */
#include <gtest/gtest.h>

#include "common/settings.h"
#include "engine/canvas/button.h"
#include "services/browser.h"
#include "shop/offers/update/ui_update_offer_components.h"
#include "testing/game/running_game.h"

namespace game {
namespace {

TEST(UpdateOffer, LeadsToTheStoreAndTellsItsWindow) {
  struct Offer final : UIComponentsWindow {
    void FillInjector(UIInjector& injector) override { injector.Set(on_click); }
    int clicks = 0;
    UIUpdateAppButtonComponent::OnClick on_click = [this](UIUpdateAppButtonComponent&) { ++clicks; };
  };
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  std::vector<std::string> pages;
  game.Set(Browser::system, [&](const std::string& url) { return pages.push_back(url), true; });
  // The address brings an attempt of its own, 70, which has to give way to the game's count, while
  // shop=1 must survive.
  game.Set(Settings::STORE_URL, std::string("https://store.test/brellwick?attempt=70&shop=1"));

  auto& offer = SceneObject::Create("offer").Add<Offer>();
  SceneObject& button = SceneObject::Create("button", &offer.Owner());
  button.Add<Button>();
  button.Add<UIUpdateAppButtonComponent>().text = &button.Add<Label>();
  offer.Resolve();
  for (int i = 0; i < 2; ++i) button.Get<Button>()->Click();
  EXPECT_EQ(offer.clicks, 2);
  ASSERT_EQ(pages.size(), 2u);
  // Only the beginning is compared, since the player's id and the time follow. The second click
  // gives attempt=2, not 71.
  EXPECT_TRUE(pages[1].starts_with("https://store.test/brellwick?shop=1&attempt=2&pid=")) << pages[1];
}

}  // namespace
}  // namespace game
