/*
 * Ties the nestling mini-event to its windows. The event's constructor builds its UI object, which
 * hands the window names, texts and icons in FEATHERS to the shared level-sequence UI. It then
 * overrides what is particular to this event: the main window, the milestone window and the
 * reminder.
 */
#include "minievents/nestling/mesa_nestling.h"

#include "minievents/nestling/ui_mesa_nestling.h"
#include "minievents/nestling/ui_mesa_nestling_side_windows.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

const MesaUIM3Sequence::Row FEATHERS{
    .add_lives = "UIMesaNestlingAddLives",
    .lives_restored = "UIMesaNestlingLivesRestored",
    .finish = "UIMesaNestlingFinishConfirmation",
    .last_life_text = "Ой! Если сдашься сейчас, <b>потеряешь последнее перо</b>. Придется начинать сначала!",
    .life_text = "Если сдашься сейчас, то потеряешь одно перо!",
    .bubble_name = "failed_bubble_nestling21",
    .bubble_layout = "ui/m3_failed_bubble/failed_bubble_nestling21",
    .icons = "event_container",
    .last_icon = "last_icon",
    .icon = "icon",
    .own_icons = "bubble/event_container"};

}  // namespace

MesaNestling::MesaNestling(const ConfMesaNestling& conf, MesaHub& hub) : MesaBaseM3Sequence(conf, hub) {
  // The UI object keeps a reference to this event, so it must not be used once the event is gone.
  ui = std::make_unique<MesaUINestling>(*this);
}

MesaUINestling::MesaUINestling(MesaNestling& nestling) : MesaUIM3Sequence(nestling, FEATHERS), nestling(nestling) {}

bool MesaUINestling::ShowMainUI() {
  // A failed check returns before the flag is set, so an attempt that opened nothing does not
  // count as this session's reminder.
  if (!HasEssentials()) return false;
  has_shown_reminder_this_session = true;
  UIMesaNestling::Show(nestling);
  return true;
}

void MesaUINestling::ShowMilestoneUI(std::int32_t milestone_index, std::optional<Vec3>, Action and_then) {
  UIMesaNestlingMilestone::Open(nestling.RewardOfMilestone(milestone_index), std::move(and_then));
}

const WindowClass* MesaUINestling::GetMainUIType() const {
  return &WindowClass::Of<UIMesaNestling>();
}

void MesaUINestling::Remind() {
  UI::Find<UIHudElements>()->ShowMesaTooltipNestling();
}

}  // namespace game
