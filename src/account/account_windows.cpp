#include "account/account_windows.h"

#include <utility>

#include "account/consent/ui_sign_up_dialog.h"
#include "account/profile/ui_name_entry.h"
#include "account/profile/ui_select_avatar.h"
#include "account/rating/ui_rate_game.h"
#include "account/social/ui_facebook_login_reward.h"
#include "common/g.h"
#include "ui/ui.h"

namespace game {

void AskPlayersName(const std::string& present_name, std::function<void(const std::string&)> on_confirmed) {
  UIEnterName::Show(present_name, std::move(on_confirmed));
}

void AskPlayersAvatar(const std::string& name, std::function<void()> on_close) {
  UISelectAvatar::Show(name, std::move(on_close));
}

void InviteToFacebook(std::function<void()> on_close) {
  const auto init = [](UIFacebookLoginReward& window) {
    window.facebook_login_reward = G::self->facebook_login_reward.Get();
  };
  UI::OpenAsync<UIFacebookLoginReward>({.init = init, .and_then = std::move(on_close)}).Forget();
}

void AskForRating(const std::function<void()>& on_close) {
  UIRateGame::Show(*G::self->rate_game_reminder, on_close);
}

void AskForConsent(const ConfGDPRSettings& terms, bool is_new_player, std::function<void()> on_agreed,
                   std::function<void()> on_dismissed) {
  UISignUpDialog::Show(terms, std::move(on_agreed), std::move(on_dismissed),
                       is_new_player ? UISignUpDialogType::newbies : UISignUpDialogType::oldies);
}

}  // namespace game
