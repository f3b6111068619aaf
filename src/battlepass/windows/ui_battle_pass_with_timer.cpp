/*
 * Hides the idle HUD for as long as the window is open, and shows a card with a countdown while an
 * offer of the BattlePassXMultiply group is running.
 */
#include "battlepass/windows/ui_battle_pass_with_timer.h"

#include "common/g.h"
#include "core/text/format.h"
#include "shop/offers.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {

void UIBattlePassWithTimer::OnClose() {
  // Brings back what FillMore has hidden.
  UIIdleHudBase::Show();
  UIBattlePassMainBase::OnClose();
}

void UIBattlePassWithTimer::FillMore() {
  UIIdleHudBase::Hide();
  const Place card = Part("panel_anchor/panel_anim/panel_left/action_card");
  const SpecialOffer* offer = G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiply);
  card.Show(offer && offer->IsRunning());
  // The card is active only if the offer exists and runs, so offer is not null below.
  if (!card->IsActiveSelf()) return;
  card["text"].Write(Format("x{0}", {2}));
  auto& timer = AddComponentOnce<TimerView>(card["time_counter/text"]);
  timer.format = TimerView::Format::Interval;
  timer.Init([offer] { return offer->GetOfferTimeLeft(); });
  timer.on_time_run_out = [badge = card] {
    if (badge) badge->SetActive(false);
  };
}

}  // namespace game
