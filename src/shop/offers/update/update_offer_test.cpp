// An offer to update the game, from the servers to its window.
#include <gtest/gtest.h>

#include "engine/drawing/picture.h"
#include "engine/drawing/png.h"
#include "records/settings/features_enums.h"
#include "records/settings/kinds_enums.h"
#include "shop/offers/update/ui_update_offer.h"
#include "shop/offers/update/update_offer_hub.h"
#include "testing/game/played_game.h"
#include "testing/game/test_features.h"
#include "testing/gateway/update_offers_service.h"

namespace game {
namespace {

UpdateOfferInfo OfferFor(PlayedGame& game, const std::string& picture) {
  UpdateOfferInfo offer;
  offer.stime = std::uint32_t(game.gateway.now()) - 10;
  offer.ftime = offer.stime + std::uint32_t(10 * game.DAY);
  offer.icon_url = offer.image_url = "/" + picture;
  offer.title = "Звездопад";
  offer.type = 2;  // for everybody
  return offer;
}

GameState WithUpdateOffers() {
  return {.level = 12, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
            game.Set(Settings::HTTP_RESOURCES_ROOT, Gateway::Url("/pictures"));
            game.gateway.OnWeb("/pictures/good", [](const engine::HttpRequest&) -> engine::HttpResponse {
              return {.status = 200, .body = EncodePng(Picture(8, 8, 0xFF2040FF))};
            });
            game.gateway.Get<UpdateOffersService>().offers = {OfferFor(game, "good")};
          }};
}

TEST(UpdateOffers, ComeWithTheirPicturesAndStayWithoutAServer) {
  PlayedGame game(WithUpdateOffers());
  SwitchOn(EnumFeature::UPDATE_OFFER);
  game.ComeHome();
  game.Step(35);
  game.Press("update_offer_anchor/game_update/box_icon");
  EXPECT_EQ(game.Await<UIUpdateOffer>().update_offer.info.title, "Звездопад");
  game.ComeHome();

  game.gateway.Next<RPC_UPDATE_OFFER_SYNC>(Mishap::LostReply(), 100);
  game.gateway.OnWeb("/pictures/good", [](const HttpRequest&) -> HttpResponse { return {.status = 404}; });
  game.Restart();
  EXPECT_TRUE(G::self->update_offer_hub->GetActive(G::GetTimeStamp()).has_value()) << "its picture is on the disk";
}

TEST(UpdateOffers, GoWhenThePlayerHasUpdatedTheGame) {
  PlayedGame game(WithUpdateOffers());
  SwitchOn(EnumFeature::UPDATE_OFFER);
  game.ComeHome();
  game.Step(35);
  game.gateway.Get<UpdateOffersService>().offers.clear();
  game.gateway.Next<RPC_UPDATE_OFFER_SYNC>(Mishap::Late(6));
  game.Restart();
  SwitchOn(EnumFeature::UPDATE_OFFER);
  game.ComeHome();
  game.Step(40);
  EXPECT_FALSE(game.IsShown("update_offer_anchor/game_update/box_icon"));
}

TEST(UpdateOffers, StandEachInItsOwnColumn) {
  PlayedGame game(WithUpdateOffers());
  SwitchOn(EnumFeature::UPDATE_OFFER);
  auto& offers = game.gateway.Get<UpdateOffersService>().offers;
  offers.push_back(offers.front());
  offers.back().icon_place = std::uint32_t(EnumIconPlace::RIGHT);
  game.ComeHome();
  game.Step(35);
  for (const char* column : {"left_panel_anim", "right_panel_anim"})
    EXPECT_TRUE(game.IsShown(column + std::string("/update_offer_anchor/game_update"))) << column;
}

TEST(UpdateOffers, WaitForTheFirstOfThemAndAskSeldomForAPictureThatIsNotThere) {
  PlayedGame game(WithUpdateOffers());
  SwitchOn(EnumFeature::UPDATE_OFFER);
  int asked = 0;
  game.gateway.OnWeb("/pictures/absent", [&](const engine::HttpRequest&) -> engine::HttpResponse {
    ++asked;
    return {.status = 404};
  });
  game.gateway.Get<UpdateOffersService>().offers = {OfferFor(game, "absent"), OfferFor(game, "good")};
  game.ComeHome();
  game.Step(70);
  EXPECT_FALSE(G::self->update_offer_hub->GetActive(G::GetTimeStamp()).has_value());
  EXPECT_GE(asked, 2);
  EXPECT_LE(asked, 6);
}

}  // namespace
}  // namespace game
