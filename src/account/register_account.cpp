#include "account/register_account.h"

#include "account/consent/ui_idfa_tracking.h"
#include "account/consent/ui_sign_up_dialog.h"
#include "account/deletion/ui_account_deleting.h"
#include "account/profile/ui_edit_player_profile.h"
#include "account/profile/ui_name_entry.h"
#include "account/profile/ui_select_avatar.h"
#include "account/rating/ui_rate_game.h"
#include "account/settings/ui_change_language.h"
#include "account/settings/ui_settings.h"
#include "account/sign_in/ui_ask_if_login_as_guest.h"
#include "account/sign_in/ui_attention_restore.h"
#include "account/sign_in/ui_sign_in_pick_network.h"
#include "account/social/ui_facebook_login_reward.h"
#include "account/social/ui_facebook_login_reward_presentation.h"
#include "account/transfer/ui_account_transfer_guide.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterAccount() {
  WindowClass::Register<UIAccountDeleting>();
  WindowClass::Register<UIAccountDeletingLast>();
  WindowClass::Register<UIAccountTransferGuide>();
  WindowClass::Register<UIAskIfLoginAsGuest>();
  WindowClass::Register<UIAttentionRestore>();
  WindowClass::Register<UIAttentionRestoreConfirmation>();
  WindowClass::Register<UIChangeLanguage>();
  WindowClass::Register<UIDislikeGame>();
  WindowClass::Register<UIEditPlayerProfile>();
  WindowClass::Register<UIEnterName>();
  WindowClass::Register<UIFacebookLoginReward>();
  WindowClass::Register<UIFacebookLoginRewardPresentation>();
  WindowClass::Register<UIIDFATracking>();
  WindowClass::Register<UILikeGame>();
  WindowClass::Register<UIRateGame>();
  WindowClass::Register<UIRenaming>();
  WindowClass::Register<UISelectAvatar>();
  WindowClass::Register<UISettings>();
  WindowClass::Register<UISignInPickNetwork>();
  WindowClass::Register<UISignUpDialog>(UISignUpDialog::NEWBIES);
  WindowClass::Register<UISignUpDialog>(UISignUpDialog::OLDIES);
  NeedsOpener::Add<UIFacebookLoginReward, UIFacebookLoginRewardPresentation>();
}

}  // namespace game
