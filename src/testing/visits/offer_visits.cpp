#include "common/g.h"
#include "common/settings.h"
#include "engine/device/files.h"
#include "engine/drawing/png.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/view/ui_m3.h"
#include "minievents/mesa_base.h"
#include "minievents/mesa_manager.h"
#include "records/offers/packs.h"
#include "save/configs.h"
#include "shop/billing/billing.h"
#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "shop/offers/special_offer_window.h"
#include "shop/offers/update/ui_update_offer.h"
#include "shop/offers/windows/packs/ui_golden_box_claim.h"
#include "shop/offers/windows/packs/ui_golden_tree_daily.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/still_there.h"
#include "testing/game/test_features.h"
#include "testing/gateway/update_offers_service.h"
#include "testing/visits/visits.h"

namespace game {

namespace {

void AddIconsVisit(Visits& visits, std::string name, std::vector<std::string> offers) {
  visits.push_back({.name = std::move(name),
                    .about = "the icons of special offers in the HUD",
                    .level = 12,
                    .knows_everything = true,
                    .lead = [offers = std::move(offers)](PlayedGame& game) {
                      for (const std::string& offer : offers) StagedOffers::Run(offer);
                      game.ComeHome();
                      game.Step(2);
                    }});
}

struct OfferWindow {
  const char *visit, *offer, *about;
  const char* window = "";  // another one than its record names
};

constexpr OfferWindow WINDOWS[] = {
    {"offer_starter_pack", "starter_pack", "a first pack with six boosters"},
    {"offer_three_boosters", "personal/check_up", "a pack with three boosters", "UIStarterPack"},
    {"offer_two_packs", "two_packs", "two packs side by side"},
    {"offer_sofa", "sofa", "packs whose boosters explain themselves at a tap"},
    {"offer_sofa_beside_her", "sofa", "the same beside a character", "UISofa"},
    {"offer_golden_tree", "golden_tree", "coins at once and every day"},
    {"offer_check_up", "personal/check_up", "a pack for who has paid a little"},
    {"offer_three_steps", "personal/three_steps", "two packs and a good, which bring a gift"},
    {"offer_gifts_for_pay", "personal/gifts_for_pay", "packs to be bought one by one"},
    {"offer_super_whale", "personal/super_whale", "two packs from where the player last paid"},
    {"offer_decreasing_bonus", "decreasing_bonus", "a bonus that melts"},
    {"offer_easter", "easter", "two packs of a season"},
    {"offer_fashion", "hats", "two packs of a season"},
    {"offer_birthday", "birthday", "two packs of a season"},
    {"offer_christmas", "christmas", "two packs of a season"},
    {"offer_bright_friday", "bright_friday", "two packs of a season"},
    {"offer_dress", "dress_sale", "a dress on its wearer"},
    {"offer_dress_in_a_bag", "dress_sale", "a dress in a bag", "UIDressSalePapamanHunter"},
    {"offer_gift_sale", "gift_sale", "the bank gives boosters with its packs"},
    {"offer_winter_sale", "winter_sale", "the same in winter"},
    {"offer_dress_gift", "dress_gift", "the bank gives a dress with its packs"},
    {"offer_ladder", "ladder", "packs and presents, one after the other"},
    {"offer_ladder_announce", "ladder_announce", "they are coming"},
    {"offer_gift_for_payment", "gift_for_payment", "packs with and without their gift"},
    {"offer_starfall", "starfall", "stars count double"},
    {"offer_double_coins", "double_coins", "coins of the bank count double"},
};

void OpenOffer(PlayedGame& game, const OfferWindow& row) {
  SpecialOffer& offer = StagedOffers::Run(row.offer);
  if (*row.window) G::self->conf->Get<ConfSpecialOffer>(offer.conf->strid).window.ui_class = row.window;
  game.ComeHome();
  offer.OnHUDIconClick(true);
  game.Await<UISpecialOfferWindow>();
  game.Step(1);
}

void AddEventVisit(Visits& visits, const OfferWindow& row, EnumGvntType event = EnumGvntType::Easter21) {
  GameState state = WithEvent(event, row.visit, row.about);
  state.lead = [=](PlayedGame& game) {
    MeetEvent(game, event);
    OpenOffer(game, row);
  };
  visits.push_back(std::move(state));
}

void AddGoldenBoxVisit(Visits& visits, std::string name, std::int64_t coins, std::int64_t shown) {
  visits.push_back({.name = std::move(name),
                    .about = "a box that fills with each victory",
                    .level = 12,
                    .knows_everything = true,
                    .lead = [=](PlayedGame& game) {
                      SpecialOffer& offer = StagedOffers::Run("golden_box");
                      game.inventory().SetTotalAmount(offer.conf->points_stock, coins);
                      dynamic_cast<IGoldenBox&>(offer).SetShownPoints(shown);
                      game.ComeHome();
                      offer.OnHUDIconClick(true);
                      game.Await<UISpecialOfferWindow>();
                      game.Step(2);
                    }});
}

// The servers have a new event, which only the next version of the game knows. The house stands for its picture.
void OfferUpdate(PlayedGame& game) {
  game.ComeHome();
  const std::string file = (game.folder / "house.png").string();
  game.SavePicture(file);
  const std::string house = ReadFile(file).value_or("");
  const std::string icon = engine::EncodePng(engine::Picture::Decode(house).value().Resized(78, 44));
  for (const auto& [path, picture] : {std::pair{"/pictures/house", house}, {"/pictures/icon", icon}})
    game.gateway.OnWeb(path, [picture](const engine::HttpRequest&) -> engine::HttpResponse {
      return {.status = 200, .body = picture};
    });
  game.Set(Settings::HTTP_RESOURCES_ROOT, Gateway::Url("/pictures"));
  UpdateOfferInfo& offer = game.gateway.Get<UpdateOffersService>().offers.emplace_back();
  offer.stime = std::uint32_t(game.gateway.now()) - 10;
  offer.ftime = offer.stime + 3 * std::uint32_t(PlayedGame::DAY);
  offer.icon_url = "/icon";
  offer.image_url = "/house";
  offer.title = "Звездопад";
  offer.type = 2;  // for everybody
  SwitchOn(EnumFeature::UPDATE_OFFER);
  game.Press("update_offer_anchor/game_update/box_icon", 70);
  game.Await<UIUpdateOffer>();
}

// AddOfferMomentsVisits show what offers bring besides their window.
void AddOfferMomentsVisits(Visits& visits) {
  const auto add = [&](const char* name, const char* about, void (*lead)(PlayedGame&), bool has_season = false) {
    visits.push_back({.name = name,
                      .about = about,
                      .level = 26,
                      .knows_everything = true,
                      .has_battle_pass = has_season,
                      .lead = lead});
  };
  add("offer_golden_present", "what a victory puts into the golden box", [](PlayedGame& game) {
    StagedOffers::Run("golden_box");
    game.ComeHome();
    game.OpenLevel();
    game.WinOnBoard();
    for (int taps = 0; taps < 20 && !UI::Exists<UIGoldenBoxClaim>(); ++taps) game.TapAnything();
    game.Await<UIGoldenBoxClaim>();
  });
  add("offer_golden_tree_daily", "the first coins of a golden tree", [](PlayedGame& game) {
    StagedOffers::Run("golden_tree");
    game.ComeHome();
    G::self->billing->Purchase(*StagedOffers::Pack("golden_tree"));
    game.Await<UIBillingResultBase>();
    game.Press("green_btn");
    game.Await<UIGoldenTreeDaily>();
  });
  add("offer_calendar_currency", "just what a calendar still asks for", [](PlayedGame& game) {
    game.ComeHome();
    StillThere(G::self->mesa_manager->FindById(std::uint32_t(EnumMesaType::Advent01Christmas23))).Start(0);
    StagedOffers::Run("advent_currency").ShowOfferWindow({});
    game.Await<UISpecialOfferWindow>();
    game.Step(2);
  });
  add("offer_three_steps_gift", "what all three steps bring", [](PlayedGame& game) {
    game.ComeHome();
    SpecialOffer& offer = StagedOffers::Run("personal/three_steps");
    for (const char* pack : {"three_steps_1", "three_steps_2"}) {
      G::self->billing->Purchase(*StagedOffers::Pack(pack));
      game.ComeHome();
    }
    game.inventory().Add(EnumStock::MONEY, 1000);
    offer.OnHUDIconClick(true);
    game.Press("plate_01_anchor/plate_anim/btn");
    game.WaitFor("UI3StepReward");
    game.Step(2);
  });
  add("offer_two_dresses", "two packs with a dress", [](PlayedGame& game) {
    auto& conf = G::self->conf->Get<ConfSpecialOfferDressSale>("@marketing/offer/dress_sale");
    conf.pack_ref.resize(2, conf.pack_ref.front());
    conf.pack_ref.back().index = 1;
    conf.window.ui_class = "UIDressSaleTwo";
    game.ComeHome();
    StagedOffers::Run("dress_sale").OnHUDIconClick(true);
    game.Await<UISpecialOfferWindow>();
  });
  add(
      "offer_double_medals", "medals are going to count double",
      [](PlayedGame& game) {
        game.ComeHome();
        StagedOffers::Run("golden_ticket");
        StagedOffers::Run("double_medals_announce").OnHUDIconClick(true);
        game.Await<UISpecialOfferWindow>();
      },
      true);
}

}  // namespace

void AddOfferVisits(Visits& visits) {
  AddOfferMomentsVisits(visits);
  visits.push_back({.name = "offer_update",
                    .about = "a new event comes with an update of the game",
                    .level = 12,
                    .knows_everything = true,
                    .with_server = true,
                    .lead = OfferUpdate});
  visits.push_back(
      {.name = "offer_to_who_fails",
       .about = "the last word to who gives a level up again and again",
       .level = 12,
       .knows_everything = true,
       .lead = [](PlayedGame& game) {
         game.ComeHome();
         dynamic_cast<SpecialOfferProtractedFail&>(StagedOffers::Run("protracted_fail")).ShowConfirmationWindow();
         game.Await<UISpecialOfferWindow>();
       }});
  visits.push_back({.name = "offer_at_a_loss",
                    .about = "a level is lost while the bank has more coins for the same price",
                    .level = 24,
                    .stock = {{EnumStock::MONEY, 2500}},
                    .knows_everything = true,
                    .lead = [](PlayedGame& game) {
                      game.ComeHome();
                      StagedOffers::Run("protracted_fail");
                      game.OpenLevel();
                      game.MakeMove();
                      game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
                      UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
                      game.Await<UIM3LossBuyMoves>();
                    }});
  for (const OfferWindow& row : WINDOWS)
    visits.push_back({.name = row.visit,
                      .about = row.about,
                      .level = 12,
                      .stock = {{EnumStock::MONEY, 2500}},
                      .knows_everything = true,
                      .lead = [&row](PlayedGame& game) { OpenOffer(game, row); }});
  AddEventVisit(visits, {"offer_prolong", "gvnt/easter21/prolong", "more time for a live event"});
  AddEventVisit(visits, {"offer_prolong_outfits", "gvnt/easter21/prolong", "the same for an event with outfits",
                         "UIGvntProlongWithOutfits"});
  AddEventVisit(visits, {"offer_more_rewards", "gvnt/easter21/double", "a live event gives more"});
  AddEventVisit(visits, {"offer_more_tiles", "gvnt/mahjong_boat_club22/double", "the same for tiles"},
                EnumGvntType::MahjongBoatClub22);
  AddEventVisit(visits, {"offer_more_in_the_garden", "gvnt/easter21/double", "the same for plants",
                         "UIGvntXMultiplyGrowingPlants"});
  AddGoldenBoxVisit(visits, "offer_golden_box", 3000, 1200);
  AddGoldenBoxVisit(visits, "offer_golden_box_full", 6000, 6000);
  AddIconsVisit(visits, "offers", {"starter_pack", "two_packs", "sofa", "golden_tree", "golden_box"});
  AddIconsVisit(visits, "more_offers", {"dress_sale", "treasury", "starfall", "double_coins", "gift_sale"});
  AddIconsVisit(visits, "offers_with_steps",
                {"gift_for_payment", "ladder_announce", "ladder", "double_medals_announce", "double_medals"});
  AddIconsVisit(visits, "offers_of_events", {"prolong", "gvnt/easter21/double", "winter_sale", "dress_gift"});
  AddIconsVisit(visits, "a_personal_offer", {"decreasing_bonus"});
}

}  // namespace game
