#include "minievents/mesa_ui.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "minievents/mesa_base.h"
#include "net/content/dlc_dependencies.h"
#include "ui/motion/open_states.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

constexpr std::uint32_t LAST_CALL_SECONDS = 6;  // no reminder any more when less is left

}  // namespace

MesaUIBase::MesaUIBase(MesaBase& mesa) : play_reminder_limit(EnumLimit::mesa_hud_icon_remind, mesa.id), mesa(mesa) {}

bool MesaUIBase::HasEssentials() const {
  return G::self->dlc_dependencies->CheckEssentialsWithUI(DLCDependencies::Activity::Mesa);
}

bool MesaUIBase::IsContentHere() const {
  return G::self->dlc_dependencies->CheckMesaDependencies(mesa.id);
}

bool MesaUIBase::CanRemindAgain() const {
  return !G::self->limits->IsMax(play_reminder_limit);
}

void MesaUIBase::CountReminder() const {
  G::self->limits->Inc(play_reminder_limit, mesa.GetCurrentTime());
}

bool MesaUIBase::ShouldShowPlayReminder() const {
  return !has_shown_reminder_this_session && mesa.GetTimeLeft() >= LAST_CALL_SECONDS && IsContentHere() &&
         CanRemindAgain();
}

// ShowPlayReminder always calls `done`, also where there is nothing to point at: its caller waits for the answer.
void MesaUIBase::ShowPlayReminder(Action done) {
  if (UIHudElements::HomeIsOpen()) {
    has_shown_reminder_this_session = true;
    Remind();
    CountReminder();
  }
  done();
}

void MesaUIBase::ShowRestartReminder(Action done) {
  mesa.Start(mesa.schedule_entry_id);
  done();
}

bool MesaUIBase::TryShowFailedBubble(SceneObject& root) {
  if (root.IsActiveSelf()) return false;
  root.SetActive(true);
  SceneObject* const bubble = MakeOwnFailedBubble(root);
  if (!bubble) {
    root.SetActive(false);
    return false;
  }
  if (auto* animator = bubble->Get<Animator>()) OpenOnce(*animator);
  return true;
}

// The bubble of several features has one text for all, above the places of their icons.
void MesaUIBase::SetGiveUpText(SceneObject& root, std::string text) const {
  Place(*root.Parent()->Parent()->Parent())["text"].Write(std::move(text));
}

}  // namespace game
