#include "app/special_offer_mock.h"

#include <gtest/gtest.h>

#include "engine/canvas/label.h"
#include "testing/game/played_game.h"
#include "ui/ui_extensions.h"
#include "world/hud/ui_idle_hud.h"

namespace game {
namespace {

TEST(SpecialOfferMock, ShowsGiftsForPaymentsAsTheyWillBe) {
  PlayedGame game;
  game.ComeHome();
  const Place window = UI::Find<UIIdleHud>()->Owner();
  const auto timer_of = [&](const std::string& strid, std::uint32_t offset) {
    UIExtensions::InstanceChild(window, "bank/gift_for_payment_panel", strid);
    const Place panel = window[strid];
    auto& mock = panel->Add<SpecialOfferMock>();
    mock.strid = "@marketing/offer/" + strid;
    mock.ui = panel;
    mock.offset = offset;
    game.Step(0.5f);
    std::string shown = panel["timer/text"].As<Label>().text;
    panel->Destroy();
    return shown;
  };
  const std::string untouched = timer_of("sofa", 0), fresh = timer_of("gift_for_payment", 0);
  EXPECT_NE(fresh, untouched);
  EXPECT_NE(timer_of("gift_for_payment", 3600), untouched);
}

}  // namespace
}  // namespace game
