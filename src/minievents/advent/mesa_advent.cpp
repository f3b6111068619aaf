#include "minievents/advent/mesa_advent.h"

#include "common/g.h"
#include "minievents/advent/ui_mesa_advent.h"
#include "minievents/advent/ui_mesa_advent_side_windows.h"
#include "progression/inventory/limits.h"
#include "ui/ui.h"

namespace game {

MesaAdvent::MesaAdvent(const ConfMesaAdvent& conf, MesaHub& hub) : MesaBase(conf, hub) {
  WindowClass::Named(ui_conf->main.ui_class);  // without its window there is nothing to do
  m3_gameplay = MakeGameplay<MesaGameplayAdvent, ConfMesaGameplayAdvent>();
  ui = std::make_unique<MesaUIAdvent>(*this);
}

// AfterGameLoaded resets the counter of openings: the calendar's offer counts them in each run of the game.
void MesaAdvent::AfterGameLoaded() {
  G::self->limits->Remove({EnumLimit::mesa_open_ui_counter, id});
}

// The last part may be paid for and not be on the dummy yet. That part may complete the calendar.
void MesaAdvent::Finish() {
  m3_gameplay->SewPaidDress();
  if (IsWon())
    Complete();
  else
    MesaBase::Finish();
}

const WindowClass* MesaUIAdvent::GetMainUIType() const {
  return &WindowClass::Of<UIMesaAdvent>();
}

bool MesaUIAdvent::ShowMainUI() {
  if (!HasEssentials()) return false;
  if (!UI::Exists<UIMesaAdvent>()) ShowIntroUI();
  return true;
}

void MesaUIAdvent::ShowIntroUI() {
  has_shown_reminder_this_session = true;
  UIMesaAdvent::Show(mesa, mesa.ui_conf->main);
}

void MesaUIAdvent::ShowFinishConfirmation(bool success, Action done) {
  UIMesaAdventFinishConfirmation::Show(mesa, mesa.ui_conf->ending_confirmation, success, std::move(done));
}

void MesaUIAdvent::ShowGuideUI() {
  UIMesaAdventGuide::Open(mesa, mesa.ui_conf->guide);
}

void MesaUIAdvent::ShowNotEnoughCurrency(Action done) {
  UIMesaAdventNotEnoughCurrency::Open(mesa, mesa.ui_conf->not_enough_resources, std::move(done));
}

}  // namespace game
