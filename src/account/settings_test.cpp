#include "common/settings.h"

#include <gtest/gtest.h>

#include "account/profile/player_profile.h"
#include "account/profile/ui_edit_player_profile.h"
#include "account/profile/ui_name_entry.h"
#include "account/rating/rate_game_reminder.h"
#include "account/rating/ui_rate_game.h"
#include "account/settings/ui_change_language.h"
#include "account/settings/ui_settings.h"
#include "common/l.h"
#include "engine/device/clipboard.h"
#include "engine/device/preferences.h"
#include "engine/input/input.h"
#include "progression/pets.h"
#include "records/net/account_calls.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "save/user_settings.h"
#include "testing/game/played_game.h"
#include "testing/visits/content_changes.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

void TypeAndConfirm(PlayedGame& game, const std::string& text) {
  Input::Get().TypeText(text);
  game.Step(0.1f);
  game.Press("green_btn");
  game.Step(0.5f);
}

TEST(SettingsWindow, SwitchesAndLanguageTakeHoldAtOnceAndOutliveAKill) {
  PlayedGame game("settings");
  game.root().player_profile->avatar = EnumPlayerAvatar::SocialFacebook;  // from a device that was connected
  FindVisit("settings").lead(game);
  EXPECT_TRUE(game.Get("edite_profile_btn/image/mask/image").Get<Image>()->IsEnabled());
  for (const char* without_service :
       {"vibro_btn", "get_help_btn", "pinefield_btn", "top_mark_right", "red_btn", "privacy_btn", "switch_tgl"})
    EXPECT_FALSE(game.IsShown(without_service)) << without_service;
  game.Press("settings_panel_anchor/music_btn");
  EXPECT_FALSE(game.root().user_settings->IsEnabled(EnumUserSetting::EnableMusic, true));
  EXPECT_TRUE(game.root().user_settings->IsEnabled(EnumUserSetting::EnableSounds, false));
  game.Press("txt_id_btn");
  EXPECT_EQ(ClipboardText(), "1");

  game.Step(1);
  game.Press("green_btn_height65px");
  game.Await<UIChangeLanguage>();
  game.Press("language_1");
  EXPECT_EQ(game.Text("change_language_new(Clone)/plate_anchor/plate_anim/title"), "Choose a language");
  game.PressBack();
  game.Await<UISettings>();
  EXPECT_EQ(game.Text("txt_edite_profile"), "Your profile");

  game.Kill();
  EXPECT_EQ(L::language(), EnumLanguage::en);
  EXPECT_FALSE(game.root().user_settings->IsEnabled(EnumUserSetting::EnableMusic, true));
}

TEST(Language, OfTheDeviceIsTakenOnceAnUpdateHasAddedIt) {
  PlayedGame game;
  game.ComeHome();
  game.Restart();
  game.Set(Settings::GAME_I18N_DEFAULT_LANGUAGE, EnumLanguage::undefined);
  Preferences::Get().SetInt("I18N_LANGUAGES_COUNT", 0);  // all are new
  game.Restart();
  EXPECT_EQ(L::language(), L::GetSystemLanguage());
}

TEST(SettingsWindow, ShowsRussianNetworksToRussianSpeakersAlone) {
  PlayedGame game("community");
  FindVisit("community").lead(game);
  const auto rows = [&] { return game.Get("bubbles").ChildCount() - 1; };
  EXPECT_EQ(rows(), 3);
  G::self->conf->Get<ConfSocietyItems>("@society").items.back().icon = "of_a_later_version";
  L::TrySwitchLanguage(EnumLanguage::de);
  UI::HandleLanguageChange();
  game.Step();
  EXPECT_EQ(rows(), 2);
}

TEST(Profile, KeepsANameThatWasConfirmedAsItStandsAndTheAvatar) {
  PlayedGame game("profile");
  FindVisit("profile").lead(game);
  game.Press("icon_container_05");
  EXPECT_TRUE(game.IsShown("icon_container_05/image/mark"));
  EXPECT_FALSE(game.IsShown("icon_container_01/image/mark"));

  game.Press("your_name_plate/panel");
  game.Await<UIRenaming>();
  TypeAndConfirm(game, "Damn <Ann>");
  EXPECT_FALSE(game.root().player_profile->HasName()) << "what was changed must be confirmed again";
  TypeAndConfirm(game, "");
  EXPECT_EQ(game.Text("your_name_plate/panel/text"), "Ann");

  game.Press("name_of_pet/pencil_btn");
  game.Await<UIRenaming>();
  TypeAndConfirm(game, "Tom");
  game.Press("your_name_plate/pencil_btn");
  game.Await<UIRenaming>();
  Input::Get().TypeText("ie");
  game.Press("close_btn");
  game.Step(0.5f);
  game.PressBack();
  game.Await<UISettings>();

  Release({"@characters/ferret removed"}, game.folder);
  game.Kill();
  EXPECT_EQ(game.root().player_profile->name, "Ann");
  EXPECT_EQ(game.root().player_profile->avatar, EnumPlayerAvatar::CharacterFerret);
  EXPECT_TRUE(game.root().pets->GetName(Configs::ID("@characters/ferret")).ends_with("Tom"));
  FindVisit("profile").lead(game);
  EXPECT_FALSE(game.IsShown("name_of_pet"));
}

TEST(Profile, OffersTheAvatarsThatWereWonFirst) {
  PlayedGame game("profile");
  std::uint32_t item = 0;
  EnumPlayerAvatar won{};
  game.root().conf->Foreach<ProtoGvntPlayerAvatar>([&](const ProtoGvntPlayerAvatar& avatar) {
    item = avatar.id;
    won = avatar.avatar.id;
  });
  const auto choose_first = [&game] {
    FindVisit("profile").lead(game);
    game.Press("icon_container_01");
    game.PressBack();
    game.ComeHome();
  };
  choose_first();
  EXPECT_NE(game.root().player_profile->avatar, won);
  game.inventory().Add(item, 1);
  choose_first();
  game.Kill();
  EXPECT_EQ(game.root().player_profile->avatar, won);
}

TEST(Profile, RemembersTheFirstVersionAndTheRoleThatTheServersName) {
  PlayedGame game({.with_server = true});
  game.gateway.On<RPC_CHECK_QA_USER>([](auto& call) { call.rsp.qa_role = EnumQAUserRole::QATester; });
  game.Restart();
  EXPECT_EQ(PlayerProfile::QARoleGetCached(), EnumQAUserRole::QATester);

  PlayerProfile& profile = *game.root().player_profile;
  DataGame state;
  state.player.client_version = "0.9";
  state.player.client_update_time = 5;
  profile.Load(state);
  EXPECT_EQ(profile.client_reg_version, "0.9");
  EXPECT_EQ(profile.client_update_stamp, G::GetTimeStamp());
  profile.Save(state);
  state.player.client_version = Settings::VERSION();
  state.player.client_update_time = 5;
  profile.Load(state);
  EXPECT_EQ(profile.client_reg_version, "0.9");
  EXPECT_EQ(profile.client_update_stamp, 5u);
}

TEST(Profile, SanitisesNames) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  const std::pair<std::string, std::string> cases[] = {
      {"", ""},
      {std::string(100'000, 'a'), "aaaaaaaaaa"},
      {"Александрина", "Александри"},
      {"  Ann  ", "Ann"},
      {"ДУРАКИ Аня", "Аня"},
      {"Scrappy", "Scrappy"},
      {"idiotic", ""},
      {"A*n*n", "Ann"},
      {"\\u0041nn", "Ann"},
      {"A\\q", "???"},
      {"A\xFF", "A\uFFFD"},
  };
  for (const auto& [raw, safe] : cases)
    EXPECT_EQ(game.root().player_profile->SanitizeName(raw), safe) << raw.substr(0, 20);
}

TEST(Rating, IsAskedForInStagesUntilThePlayerAnswers) {
  PlayedGame game("rating");
  FindVisit("rating").lead(game);
  game.PressBack();
  game.ComeHome();
  RateGameReminder& reminder = *game.root().rate_game_reminder;
  const auto is_ready_after = [&](int days) {
    game.MoveCalendar(days * game.DAY + 60);
    game.Step(0.1f);
    return reminder.IsReady();
  };
  for (const int pause : {14, 14, 14, 30, 30}) {
    EXPECT_FALSE(is_ready_after(pause - 1));
    EXPECT_TRUE(is_ready_after(1));
    reminder.ConsiderRemind();
  }
  EXPECT_FALSE(reminder.IsGameRated());

  game.ComeHome();
  UIRateGame::Show(reminder, [] {});
  game.Press("like_btn");
  game.Await<UILikeGame>();
  EXPECT_TRUE(reminder.IsGameRated());
}

}  // namespace

}  // namespace game
