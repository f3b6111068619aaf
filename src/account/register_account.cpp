/*
 * RegisterAccount gives each window class of this area its prefab and, where needed, its sorting
 * layer and type. The windows that the game can do without are registered in RegisterPreferences,
 * under a marker that covers that function alone; those that need the player's own answer follow
 * outside it. It also supplies the pictures that UIHelper uses for accounts.
 */
#include "account/register_account.h"

#include "account/account_pictures.h"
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
#include "ui/players/ui_helper.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// The game goes on without what a player may like to change.
void RegisterPreferences() {
  // The marker works for as long as this object lives, so it needs a name: an unnamed temporary
  // would be destroyed before the first Register. Whatever is registered below it in this function
  // is covered.
  const WindowClass::BesideTheStory here;
  WindowClass::Register<UIAccountDeleting>({.prefab = "ui/delete_profile", .sorting_layer = "System"});
  WindowClass::Register<UIAccountDeletingLast>({.prefab = "ui/delete_profile_last", .sorting_layer = "System"});
  WindowClass::Register<UIAccountTransferGuide>(
      {.prefab = "ui/amazon_guide", .sorting_layer = "System", .type = UIType::DIALOG});
  WindowClass::Register<UIChangeLanguage>({.prefab = "ui/change_language_new"});
  // UIDislikeGame, UILikeGame and UIRateGame all use this prefab, so a change to it affects all
  // three. Each hides the parts that it doesn't need when it starts.
  WindowClass::Register<UIDislikeGame>({.prefab = "ui/rate_us"});
  WindowClass::Register<UIEditPlayerProfile>(
      {.prefab = "ui/edit_profile", .sorting_layer = "Settings", .type = UIType::DIALOG});
  WindowClass::Register<UIEnterName>({.prefab = "ui/enter_your_name", .sorting_layer = "Settings"});
  WindowClass::Register<UIFacebookLoginReward>({.prefab = "ui/popup_facebook"});
  WindowClass::Register<UIFacebookLoginRewardPresentation>(
      {.prefab = "ui/bank_reward", .sorting_layer = "Loading", .type = UIType::DIALOG});
  WindowClass::Register<UIIDFATracking>({.prefab = "ui/idfa_wnd", .sorting_layer = "System"});
  WindowClass::Register<UILikeGame>({.prefab = "ui/rate_us"});
  WindowClass::Register<UIRateGame>({.prefab = "ui/rate_us"});
  // UIEditPlayerProfile opens this dialog, and the two share a sorting layer.
  WindowClass::Register<UIRenaming>({.prefab = "ui/renaming", .sorting_layer = "Settings"});
  WindowClass::Register<UISelectAvatar>({.prefab = "ui/select_avatar", .sorting_layer = "Settings"});
  WindowClass::Register<UISettings>({.prefab = "ui/settings_new", .sorting_layer = "Settings"});
  WindowClass::Register<UISignInPickNetwork>(
      {.prefab = "ui/save_progress", .sorting_layer = "Loading", .type = UIType::DIALOG});
}

}  // namespace

void RegisterAccount() {
  RegisterPreferences();
  // UIHelper keeps the address after this function returns, so the object has to be static.
  static AccountPictures pictures;
  UIHelper::pictures = &pictures;
  // Each of these asks a question that the game can't answer for the player.
  WindowClass::Register<UIAskIfLoginAsGuest>({.prefab = "ui/popup_are_you_sure", .sorting_layer = "System"});
  WindowClass::Register<UIAttentionRestore>({.prefab = "ui/attention_new", .sorting_layer = "System"});
  WindowClass::Register<UIAttentionRestoreConfirmation>(
      {.prefab = "ui/confirmation_window_attention", .sorting_layer = "System"});
  // One class serves two layouts here, so each registration gives its own name, NEWBIES or OLDIES.
  WindowClass::Register<UISignUpDialog>(
      UISignUpDialog::NEWBIES, {.prefab = "ui/sign_up_dialog_mini", .sorting_layer = "System", .type = UIType::DIALOG});
  WindowClass::Register<UISignUpDialog>(
      UISignUpDialog::OLDIES, {.prefab = "ui/sign_up_dialog", .sorting_layer = "System", .type = UIType::DIALOG});
  // Both types are registered in RegisterPreferences, so removing either window means changing
  // both places.
  NeedsOpener::Add<UIFacebookLoginReward, UIFacebookLoginRewardPresentation>();
}

}  // namespace game
