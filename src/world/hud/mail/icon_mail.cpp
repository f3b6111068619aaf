#include "world/hud/mail/icon_mail.h"

#include "common/g.h"
#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "progression/mail/letter.h"
#include "progression/mail/letters_manager.h"
#include "progression/mail/pendings.h"
#include "ui/motion/open_states.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {

void IconMail::Init(LettersManager& letters, Pendings& pendings, const std::string& name) {
  letters_manager = &letters;
  pendings_changed = pendings.OnChangedPending.Subscribe([this] {
    if (!IsGone()) CheckNew();
  });
  icon = Place(Owner())[name + "_anim/post_icon"];
  icon.OnPress([this] { OnShow(); });
}

void IconMail::UpdateAmount(std::uint32_t amount) {
  Owner().SetActive(amount != 0);
  if (amount == 0) return;
  const Place counter = icon["image/post_counter_container/post_counter"];
  UIExtensions::SetNumIfChanged(counter["text_counter"].As<Label>(), std::int32_t(amount));
  if (auto& animator = counter.As<Animator>(); !IsOpen(animator)) animator.Play("open");
}

// A letter with a window of its own ends the round, and the letters before it have hidden the markers.
void IconMail::OnShow() {
  const std::shared_ptr<ILetter> letter = FindLetter();
  if (!letter) return;
  const bool last_letter = CountLetters() == 1;
  const auto show_markers = [] {
    if (G::self->idle_mode->entered) UIMarkersUtil::Show();
  };
  if (!letter->CustomShow(last_letter, show_markers)) {
    const auto show_next = [self = Ref(this), last_letter] {
      if (self) self->ShowNext(last_letter);
    };
    G::self->idle_mode->ShowMail(letter, show_next, last_letter);
  }
  G::self->SaveStateAsync().Forget();
}

// ShowNext does nothing after the last letter: the HUD is on its way back, and what has come meanwhile waits for the
// next tap. The HUD also comes back when the others have expired.
void IconMail::ShowNext(bool was_last) {
  GameModeIdle& idle = *G::self->idle_mode;
  if (!idle.entered || was_last) return;
  CountLetters() != 0 ? OnShow() : idle.ShowHudAfterDelayWithQuestAndGvntMarkers();
}

std::uint32_t IconMail::CountLetters() const {
  return letters_manager->GetLettersCount();
}

std::shared_ptr<ILetter> IconMail::FindLetter() const {
  return letters_manager->FindFirstLetter();
}

std::uint32_t IconMailForVip::CountLetters() const {
  return letters_manager->GetLettersForVipCount();
}

std::shared_ptr<ILetter> IconMailForVip::FindLetter() const {
  return letters_manager->FindFirstLetterForVip();
}

}  // namespace game
