#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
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

}  // namespace

void AddOfferVisits(Visits& visits) {
  AddIconsVisit(visits, "offers", {"starter_pack", "two_packs", "sofa", "golden_tree", "golden_box"});
  AddIconsVisit(visits, "more_offers", {"dress_sale", "treasury", "starfall", "double_coins", "gift_sale"});
  AddIconsVisit(visits, "offers_with_steps",
                {"gift_for_payment", "ladder_announce", "ladder", "double_medals_announce", "double_medals"});
  AddIconsVisit(visits, "offers_of_events", {"prolong", "gvnt/easter21/double", "winter_sale", "dress_gift"});
  AddIconsVisit(visits, "a_personal_offer", {"decreasing_bonus"});
}

}  // namespace game
