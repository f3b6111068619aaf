/*
 * Lists the states of the treasury, an offer that hands out its gifts one after another.
 * OpenTreasury stages the offer, takes as many steps as a visit asks for and opens its window at
 * home. The leads then press a plate or tap on, except for the goodbye, which opens its window
 * without any offer.
 */
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/windows/treasury/ui_treasury_6_slots.h"
#include "shop/offers/windows/treasury/ui_treasury_lockbox.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/visits/visits.h"

namespace game {

namespace {

using Lead = std::function<void(PlayedGame&)>;

void AddTreasuryVisit(Visits& visits, std::string name, std::string about, Lead lead) {
  visits.push_back(
      {.name = std::move(name), .about = std::move(about), .level = 12, .knows_everything = true, .lead = lead});
}

UITreasuryBase& OpenTreasury(PlayedGame& game, int steps_taken, const std::string& window = "UITreasury") {
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  // The class is written for each visit, the default too, so one left by another visit can't stay.
  // It has to be there before ShowUINow.
  const_cast<ConfSpecialOffer*>(treasury.conf)->window.ui_class = window;
  for (int i = 0; i < steps_taken; ++i) treasury.OnSuccessfulPurchase();
  game.ComeHome();
  treasury.ShowUINow(true);
  // Both looks of the treasury share this base, so one Await serves either class.
  return game.Await<UITreasuryBase>();
}

}  // namespace

void AddTreasuryVisits(Visits& visits) {
  AddTreasuryVisit(visits, "treasury", "a chain of gifts", [](PlayedGame& game) { OpenTreasury(game, 0); });
  AddTreasuryVisit(visits, "treasury_locked", "why a gift of the chain can't be taken yet", [](PlayedGame& game) {
    // After one step the first plate holds the gift that is due; the second is still locked, and
    // pressing it brings the explanation.
    OpenTreasury(game, 1);
    game.Press("plate_02_anchor/plate_anim/plate_anchor/btn");
  });
  AddTreasuryVisit(visits, "treasury_end", "the last gift of the chain", [](PlayedGame& game) {
    OpenTreasury(game, 5);
    game.Press("plate_01_anchor/plate_anim/plate_anchor/btn");
    // The lockbox must be there before the loop, which would otherwise end at once. The loop
    // doesn't count on a number of taps: it taps and steps until the window has gone.
    game.Await<UITreasuryLockbox>();
    while (UI::Find<UITreasuryLockbox>()) game.Tap(Vec2{400, 300}), game.Step(1);
    game.Step(6);
  });
  AddTreasuryVisit(visits, "treasury_of_six", "a chain of gifts on ribbons",
                   [](PlayedGame& game) { OpenTreasury(game, 0, "UITreasury6Slots"); });
  AddTreasuryVisit(visits, "treasury_of_six_moves", "the next gift of that chain", [](PlayedGame& game) {
    OpenTreasury(game, 0, "UITreasury6Slots");
    game.Press("plate_01_anchor/plate_anim/plate_anchor/btn");
    game.Step(8);
  });
  AddTreasuryVisit(visits, "treasury_goodbye", "after the last gift", [](PlayedGame& game) {
    game.ComeHome();
    UI::OpenAsync(WindowClass::Named("UITreasuryEnd")).Forget();
    game.Step(2);
  });
}

}  // namespace game
