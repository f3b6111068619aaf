#include "battlepass/tickets/ticket_offers.h"

#include "battlepass/battle_pass_card.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_more_lives_card.h"
#include "battlepass/tickets/ticket_contents.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "match3/mode/start/level_start_window.h"
#include "records/battlepass/battle_pass.h"
#include "shop/offers.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

// The window where the card stands owns it. The answer only says that it is there.
std::shared_ptr<void> OwnedByItsWindow(Component& shown) {
  return {&shown, [](Component*) {}};
}

// GetActiveBattlePass gives the season whose ticket is worth offering to players who lack lives.
BattlePass* GetActiveBattlePass(const BattlePassHub& hub) {
  BattlePass* const battle_pass = hub.FindActive();
  if (!battle_pass || !battle_pass->GetProgress().HasSeenIntro() || UIBattlePassHelper::HasVip(*battle_pass))
    return nullptr;
  const ProtoBattlePass& season = *battle_pass->GetProto();
  const auto [usual, with_ticket] = TicketContents::GetLives(season);
  const bool has_card =
      with_ticket > usual && BattlePassExtensions::SellsTicket(*battle_pass) && !season.card_for_more_lives_wnd.empty();
  return has_card ? battle_pass : nullptr;
}

std::shared_ptr<void> OfferMoreLives(const OfferSpot& spot, const BattlePassHub& hub) {
  BattlePass* const battle_pass = GetActiveBattlePass(hub);
  if (!battle_pass) return nullptr;
  auto& card = Entity::Reuse<UIBattlePassMoreLivesCard>(battle_pass->GetProto()->card_for_more_lives_wnd);
  card.Init(spot.object, *battle_pass, spot.on_bought);
  return OwnedByItsWindow(card);
}

std::shared_ptr<void> OfferAfterLoss(const OfferSpot& spot) {
  BattlePass* const battle_pass = spot.session ? FindLastAttachedBattlePass(*spot.session) : nullptr;
  const auto card = std::make_shared<UIBattlePassCard>(spot.object, battle_pass, spot.on_bought);
  return spot.object.IsActiveSelf() ? card : nullptr;  // the place is free for others if there is no ticket to offer
}

// TellOfDoubleMedals shows for how long the season's medals are doubled.
std::shared_ptr<void> TellOfDoubleMedals(Place anchor, const BattlePassHub& hub) {
  const BattlePass* const pass = hub.FindActive();
  SpecialOffer* const offer =
      G::self->special_offers
          ? G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiply)
          : nullptr;
  if (!pass || !offer || !offer->IsRunning()) return nullptr;
  const Place card = anchor["card_anim/card"], plate = card["plate_action"];
  // No card is shown without its picture, whose bundle may be missing.
  LevelStartWindow::CreateRewardPrefab(pass->GetProto()->action_icon_path, plate["icon_action_spot"]);
  anchor.Show();
  if (auto* animator = anchor->Get<Animator>()) animator->SetTrigger("open");
  SetActiveAllChildren(card, false);
  plate.Show();
  auto& timer = plate["counter_action/text_counter"]->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Interval;
  timer.Init([offer] { return offer->GetOfferTimeLeft(); });
  timer.on_time_run_out = [anchor] { anchor.Hide(); };
  return OwnedByItsWindow(timer);
}

}  // namespace

std::shared_ptr<void> OfferTicketIn(const OfferSpot& spot, const BattlePassHub& hub) {
  switch (spot.window) {
    case OfferSpot::Window::MoreLives: return OfferMoreLives(spot, hub);
    case OfferSpot::Window::LostLevel: return OfferAfterLoss(spot);
    case OfferSpot::Window::LevelStart: return TellOfDoubleMedals(Place(spot.object), hub);
  }
  return nullptr;
}

}  // namespace game
