#include "progression/register_progression.h"

#include "progression/lives/ui_add_lives.h"
#include "progression/lives/ui_lives_reward.h"
#include "progression/mail/ui_mail.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterLivesAndLetters() {
  const WindowClass::BesideTheStory here;  // servers write the letters, and lives come back by themselves
  WindowClass::Register<UIAddLives>({.prefab = "ui/more_lives"});
  WindowClass::Register<UILivesReward>({.prefab = "ui/life_loading_effect"});
  WindowClass::Register<UIMail>({.prefab = "ui/letter_user_screen", .has_tint = false});
  NeedsOpener::Add<UIMail>();
}

}  // namespace game
