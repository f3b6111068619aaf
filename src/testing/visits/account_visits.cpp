/*
 * Adds to the list of visits those that concern the player's account: settings, profile, rating,
 * sign-in, transfer and deletion. Each visit is a GameState with a name, a description and a lead,
 * a function that walks a played game up to the window to be seen. Small builders fill in the
 * common state, and a step before the start prepares what must be in place by then. The leads run
 * later than this code, so whatever they capture has to outlive it.
 */
#include <utility>

#include "account/consent/ui_sign_up_dialog.h"
#include "account/deletion/account_deleting_manager.h"
#include "account/deletion/ui_account_deleting.h"
#include "account/profile/player_profile.h"
#include "account/profile/ui_edit_player_profile.h"
#include "account/profile/ui_name_entry.h"
#include "account/profile/ui_select_avatar.h"
#include "account/rating/ui_rate_game.h"
#include "account/settings/ui_change_language.h"
#include "account/settings/ui_settings.h"
#include "account/sign_in/ui_attention_restore.h"
#include "account/sign_in/ui_sign_in_pick_network.h"
#include "account/social/facebook_network_mock.h"
#include "account/social/ui_facebook_login_reward.h"
#include "account/social/ui_facebook_login_reward_presentation.h"
#include "account/transfer/ui_account_transfer_guide.h"
#include "common/settings.h"
#include "engine/device/clipboard.h"
#include "records/events/base.h"
#include "records/progression/rewards.h"
#include "records/settings/services.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/gateway/identity_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_message.h"

namespace game {
namespace {

using Steps = std::function<void(PlayedGame&)>;

// The common start is level 12 with everything known. Without a before_start the game begins with
// nothing further prepared.
GameState WithAccount(std::string name, std::string about, Steps lead, Steps before_start = nullptr) {
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 12,
          .knows_everything = true,
          .before_start = std::move(before_start),
          .lead = std::move(lead)};
}

// Has the shape of a Steps function so that it can be passed as before_start, which puts the three
// pretended friends in place before the game begins.
void UseSocialMock(PlayedGame&) {
  FacebookNetworkMock::fake_friends_amount().Update(3);
}

// For visits that need the server side of accounts. The deletion button is switched on and the
// deletion service pointed at the gateway's own identity service before the start; the gateway
// keeps ownership of that service.
GameState WithAccountServers(std::string name, std::string about, Steps lead) {
  GameState state = WithAccount(std::move(name), std::move(about), std::move(lead), [](PlayedGame& game) {
    game.Set(Settings::ACCOUNT_DELETING_BUTTON_ENABLED, true);
    game.Set(PublisherAccounts::deletion, &game.gateway.Get<IdentityService>());
  });
  state.with_server = true;
  return state;
}

void OpenSettings(PlayedGame& game) {
  game.ComeHome();
  game.Press("tuning_btn");
  game.Await<UISettings>();
}

// Builds a lead that opens the settings, presses one button and waits for the given window. Only
// the pointer to the button's name is captured, so pass a string literal, not the c_str() of a
// temporary.
template <class Window>
Steps FromSettings(const char* button) {
  return [button](PlayedGame& game) {
    OpenSettings(game);
    game.Press(button);
    game.Await<Window>();
  };
}

void OpenCommunity(PlayedGame& game) {
  // The links are rewritten in the loaded config before the page opens, each made from the icon's
  // name so that they differ wherever the icons do.
  for (ConfSocietyItem& page : game.root().conf->Get<ConfSocietyItems>("@society").items)
    page.link = "https://brellwick.example/" + page.icon;
  // Waits for the settings window itself, so this lead names no further window to wait for.
  FromSettings<UISettings>("top_mark_right")(game);
}

void OpenSignIn(PlayedGame& game) {
  FromSettings<UISignInPickNetwork>("save_progress_apple_btn_anchor/green_btn")(game);
}

void OpenLoginAdvert(PlayedGame& game) {
  game.ComeHome();
  game.Press("fb_icon");
  game.Await<UIFacebookLoginReward>();
}

void AddSettingsVisits(Visits& visits) {
  visits.push_back(WithAccount("settings", "sound, music, language and help", OpenSettings));
  visits.push_back(
      WithAccount("settings_sign_in", "the same while progress can be saved", OpenSettings, UseSocialMock));
  visits.push_back(
      WithAccount("language", "the eight languages", FromSettings<UIChangeLanguage>("green_btn_height65px")));
  visits.push_back(WithAccount("community", "the game's pages on the web", OpenCommunity));
  visits.push_back(
      WithAccount("profile", "a name and an avatar", FromSettings<UIEditPlayerProfile>("edite_profile_btn")));
  visits.push_back(WithAccount(
      "renaming", "another name",
      [](PlayedGame& game) {
        // FromSettings returns a function, called at once here to reach the profile window before
        // the lead goes on to the pencil button.
        FromSettings<UIEditPlayerProfile>("edite_profile_btn")(game);
        game.Press("your_name_plate/pencil_btn");
        game.Await<UIRenaming>();
      },
      UseSocialMock));
  visits.push_back(WithAccount("first_name", "a club's new member says who they are", [](PlayedGame& game) {
    game.ComeHome();
    // The lead stops at the name window. The callback, which stores the name and then opens the
    // choice of avatar, is for whoever goes on from there.
    UIEnterName::Show("Marta", [](const std::string& name) {
      G::self->player_profile->SetName(name);
      UISelectAvatar::Show(name, nullptr);
    });
    game.Await<UIEnterName>();
  }));
  visits.push_back(WithAccount("first_avatar", "a club's new member chooses a face", [](PlayedGame& game) {
    game.ComeHome();
    UISelectAvatar::Show("Marta", nullptr);
    game.Await<UISelectAvatar>();
  }));
  visits.push_back(WithAccount("rating", "the question after a victory", [](PlayedGame& game) {
    // The question may come at level 1, so early that no other reminder takes its turn.
    game.root().conf->Get<ConfRateGameReminder>("@rate_game_reminder").min_level = 1;
    game.WinLevel();
    game.Await<UIRateGame>();
  }));
  visits.push_back(WithAccount("disliked", "thanks for a poor rating", [](PlayedGame& game) {
    game.ComeHome();
    // Opens the rating window directly, with no victory before it, and passes a callback that does
    // nothing.
    UIRateGame::Show(*game.root().rate_game_reminder, [] {});
    game.Press("dislike_btn");
    game.Await<UIDislikeGame>();
  }));
}

void AddSignInVisits(Visits& visits) {
  visits.push_back(WithAccount("terms", "the terms of service", [](PlayedGame& game) {
    game.ComeHome();
    UISignUpDialog::Show(game.root().conf->Get<ConfGDPRSettings>("@global/gdpr"), nullptr, nullptr,
                         UISignUpDialogType::newbies);
    game.Await<UISignUpDialog>();
  }));
  // Both this visit and the next need the mock in place before the start, unlike the terms above.
  visits.push_back(WithAccount("save_progress", "the networks to sign in to", OpenSignIn, UseSocialMock));
  visits.push_back(WithAccount("login_advert", "what the social network brings", OpenLoginAdvert, UseSocialMock));
  visits.push_back(WithAccount(
      "login_reward", "coins for connecting to it",
      [](PlayedGame& game) {
        // Three windows in a row: the advert, a message to confirm and then the reward. Each Await
        // must succeed before the next press, for the button belongs to the window just opened.
        OpenLoginAdvert(game);
        game.Press("blue_btn");
        game.Await<UIMessage>();
        game.Press("green_btn");
        game.Await<UIFacebookLoginRewardPresentation>();
      },
      UseSocialMock));
  visits.push_back(WithAccountServers("two_saves", "a transfer code leads to another game", [](PlayedGame& game) {
    game.Set(Settings::ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS, true);
    // The clipboard holds the other account's code while the sign-in window opens and is emptied
    // before the button is pressed, so the code doesn't stay behind for later steps.
    SetClipboardText(IdentityService::OTHER_CODE);
    OpenSignIn(game);
    SetClipboardText("");
    game.Press("amazon/green_btn");
    game.Await<UIAttentionRestore>();
  }));
  visits.push_back(WithAccountServers("transfer_guide", "the code for another installation", [](PlayedGame& game) {
    game.ComeHome();
    // Show is started without waiting for its end; the next line waits only for the window to
    // appear.
    UIAccountTransferGuide::Show().Forget();
    game.Await<UIAccountTransferGuide>();
  }));
  visits.push_back(WithAccountServers("deletion", "deleting the profile", FromSettings<UIAccountDeleting>("red_btn")));
  visits.push_back(
      WithAccountServers("deletion_pending", "the settings while a deletion is under way", [](PlayedGame& game) {
        // Started before the settings open, so that they are built with the deletion already
        // requested.
        game.root().account_deleting->StartDeleting().Forget();
        OpenSettings(game);
      }));
  visits.push_back(WithAccountServers("deletion_word", "the word that confirms it", [](PlayedGame& game) {
    FromSettings<UIAccountDeleting>("red_btn")(game);
    // The first red button, in the settings, led to the deletion window; this press is on that
    // window. No new window class is awaited, so the lead steps the game on instead.
    game.Press("red_btn");
    game.Step(1);
  }));
  visits.push_back(WithAccountServers("deletion_reminder", "the next start after it", [](PlayedGame& game) {
    // The request is made in the first run and the window awaited in the second, so the deletion
    // has to outlast the restart.
    game.root().account_deleting->StartDeleting().Forget();
    game.Restart(game.DAY);
    game.Await<UIAccountDeletingLast>();
  }));
}

}  // namespace

// The one entry point from outside. It appends to the list, the settings visits before the sign-in
// ones, and leaves visits already there in place.
void AddAccountVisits(Visits& visits) {
  AddSettingsVisits(visits);
  AddSignInVisits(visits);
}

}  // namespace game
