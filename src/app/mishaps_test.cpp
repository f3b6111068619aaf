// These plays show what the whole game does when its save, its files or its servers let it down.
#include <gtest/gtest.h>

#include "account/profile/player_profile.h"
#include "account/sign_in/ui_attention_restore.h"
#include "app/failures/fatal_error_ui.h"
#include "battlepass/battle_pass_hub.h"
#include "common/exception_handling.h"
#include "common/l.h"
#include "competitions/regatta/regatta_hub.h"
#include "engine/device/program.h"
#include "events/geo_society/ui_geo_society_intro.h"
#include "events/gvnt_hub.h"
#include "records/net/account_calls.h"
#include "records/net/race_calls.h"
#include "records/net/regatta_calls.h"
#include "records/net/save_calls.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "services/ui_app_update.h"
#include "testing/game/played_game.h"
#include "testing/gateway/account_service.h"
#include "testing/gateway/identity_service.h"
#include "testing/gateway/live_events_service.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "world/characters/character.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

TEST(Mishaps, AnEmergencyCopyThatLooksNewIsRestoredOnce) {
  PlayedGame game({.with_server = true});
  game.ComeHome();
  DataGame& copy = game.gateway.Get<AccountService>().emergency_save.emplace();
  game.root().game_data->FillState(copy);
  copy.player.name = "Ann";
  const std::size_t before = game.gateway.Received<RPC_EMERGENCY_GET_SAVE>().size();
  game.Restart();
  EXPECT_EQ(game.gateway.Received<RPC_EMERGENCY_GET_SAVE>().size(), before) << "nothing was lost";
  game.Terminate();
  std::filesystem::remove(game.folder / "game.dat");
  game.gateway.Next<RPC_EMERGENCY_GET_SAVE>(Mishap::LostReply());
  game.Restart();
  EXPECT_EQ(game.root().player_profile->name, "");
  game.Restart();
  EXPECT_EQ(game.gateway.Received<RPC_EMERGENCY_GET_SAVE>().size(), before + 2);
  EXPECT_EQ(game.root().player_profile->name, "Ann") << "one lost reply must not cost the game";

  copy = {};
  game.Terminate();
  std::filesystem::remove(game.folder / "game.dat");
  game.modes.clear();
  game.Restart();
  EXPECT_EQ(game.modes.find("Loading -> Connecting"), game.modes.npos) << "an empty answer is no game";
}

// The file ends behind the solved tasks and before the house that they have left.
TEST(Mishaps, ADamagedSaveGetsOnlyWhatItLacksFromTheServers) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ExpectError("");  // of the damage
  game.ComeHome();
  DataGame& copy = game.gateway.Get<AccountService>().emergency_save.emplace();
  game.root().game_data->FillState(copy);
  const std::size_t objects = copy.location_objects.size();
  copy.levels.clear();  // it is older
  copy.location_objects.clear();
  game.Terminate();
  GameData::ResetLastSuccessfulSave();  // the save came from another computer
  const auto file = game.folder / "game.dat";
  std::filesystem::resize_file(file, std::filesystem::file_size(file) / 16);
  game.Restart();
  DataGame now;
  game.root().game_data->FillState(now);
  EXPECT_EQ(now.location_objects.size(), objects);
  EXPECT_EQ(now.tutorials.size(), copy.tutorials.size());
  EXPECT_EQ(game.level(), 9);
}

TEST(Mishaps, ALateAnswerToTheFirstCallKeepsNobodyFromTheirLostGame) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.root().game_data->FillState(game.gateway.Get<AccountService>().emergency_save.emplace());
  game.Terminate();
  std::filesystem::remove(game.folder / "game.dat");
  game.gateway.Next<RPC_CHECK_CLIENT_VERSION>(Mishap::Late(5));
  game.Restart();
  EXPECT_EQ(game.level(), 9);
}

TEST(Mishaps, TheGameGoesOnAfterTheWarningOfAFullDisk) {
  PlayedGame game({.level = 3});
  game.ComeHome();
  game.root().ShowLocalSaveIssueWarning({.local_err = {PersistCode::IO_ERR_DISK_FULL}});
  game.Await<UIMaintenance>();
  EXPECT_TRUE(game.root().fatal_stop);
  game.Press("close_btn");
  game.WinLevel();
  game.ComeHome();
  game.Kill();
  EXPECT_EQ(game.level(), 4);
}

// A file takes the place of the folder.
TEST(Mishaps, WhatCouldNotBeWrittenIsWrittenOnceItCan) {
  PlayedGame game({.level = 3});
  game.ComeHome();
  const std::filesystem::path elsewhere = game.folder.string() + ".elsewhere";
  std::filesystem::rename(game.folder, elsewhere);
  WriteFile(game.folder, "");
  game.inventory().Add(EnumStock::MONEY, 5);
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.Step(1);
  std::filesystem::remove(game.folder);
  std::filesystem::rename(elsewhere, game.folder);
  game.Step(1);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

// A link to itself, which nobody can open, takes the save's place.
TEST(Mishaps, ASaveThatCantBeOpenedNowIsLeftAloneUntilItCan) {
  PlayedGame game({.level = 9});
  game.ExpectError("Can't open file for read");
  game.ComeHome();
  game.Quit();
  const auto save = game.folder / "game.dat", elsewhere = game.folder / "elsewhere";
  std::filesystem::rename(save, elsewhere);
  std::filesystem::create_symlink(save, save);
  game.Launch();
  game.Await<UIMessage>();
  game.Press("green_btn");
  game.Step(1);
  game.Await<UIMessage>();
  std::filesystem::rename(elsewhere, save);
  game.Press("green_btn");
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_EQ(game.level(), 9);
}

TEST(Mishaps, AnUnreadableSaveIsKeptAndThePlayerToldWhere) {
  PlayedGame game({.level = 9});
  game.Quit();
  WriteFile(game.folder / "game.dat", "no save at all..");
  game.ExpectError("TYPE_DONT_MATCH");
  game.Launch();
  const std::string kept = game.folder / "game.dat.old";
  EXPECT_NE(game.Await<UIMessage>().message.find(kept), std::string::npos);
  EXPECT_EQ(ReadFile(kept), "no save at all..");
  game.Press("green_btn");
  EXPECT_TRUE(game.ReachTitleScreen());
}

// Each answer is sound in its form. The player may ask as often as they like: their game stays until the right one
// comes.
TEST(Mishaps, AnswersThatHoldAnotherGameThanTheOneAskedForReplaceNone) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ExpectError("Restore remote error");
  game.ComeHome();
  auto& identities = game.gateway.Get<IdentityService>();
  identities.identities_of_other.insert("other");
  const DataGame right = identities.game_of_other;
  DataGame stranger = right;
  stranger.player.id = 99;
  identities.game_of_other = {};
  game.gateway.On<RPC_GET_IDENTITY>([](auto& call) {
    call.rsp.player_id = IdentityService::OTHER_PLAYER_ID;
    call.rsp.is_forced = true;
  });
  game.root().game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, "other", true, nullptr, nullptr).Forget();
  for (const DataGame& next : {stranger, right}) {
    game.Step(1);
    game.Await<UIMessage>();
    EXPECT_EQ(game.level(), 9);
    identities.game_of_other = next;
    game.Press("green_btn");
  }
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_EQ(game.level(), 1);
  EXPECT_TRUE(std::filesystem::exists(game.folder / "game.dat.old"));
}

// A level whose last move has been made is won under the question.
TEST(Mishaps, WhatComesUnderTheQuestionBetweenTwoGamesStays) {
  PlayedGame game({.level = 20, .with_server = true});
  game.ComeHome();
  game.gateway.Get<IdentityService>().identities_of_other.insert("other");
  game.root().game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, "other", true, nullptr, nullptr).Forget();
  game.Await<UIAttentionRestore>();
  game.inventory().Add(EnumStock::M3_STAR, 7);
  game.ChooseGame(true);
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 7);
}

TEST(Mishaps, NobodyIsAskedBetweenTwoGamesInTheMiddleOfALevel) {
  PlayedGame game({.level = 20, .with_server = true});
  game.ComeHome();
  game.OpenLevel();
  game.gateway.Get<IdentityService>().identities_of_other.insert("other");
  game.root().game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, "other", true, nullptr, nullptr).Forget();
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIAttentionRestore>());
  game.WinOnBoard();
  game.Press("continue_btn");
  game.Await<UIAttentionRestore>();
  game.Kill();
  EXPECT_EQ(game.level(), 21);
}

// The player may go on with the other device for days, while this game is minimised on a desktop.
TEST(Mishaps, TheQuestionBetweenTwoGamesTellsHowTheyAreWhenThePlayerIsBack) {
  PlayedGame game({.level = 20, .with_server = true});
  game.ComeHome();
  game.Step(5);
  game.gateway.Get<IdentityService>().identities_of_other.insert("other");
  game.gateway.ForgetReceived();
  Scenes::Get().Pause(true);
  game.root().game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, "other", true, nullptr, nullptr).Forget();
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIAttentionRestore>());
  EXPECT_TRUE(game.gateway.Received<RPC_SAVE_GAME>().empty()) << "they would refuse one after the other, for days";
  game.gateway.ForgetReceived();
  Scenes::Get().Pause(false);
  game.Await<UIAttentionRestore>();
  EXPECT_FALSE(game.gateway.Received<RPC_GET_IDENTITY>().empty());
}

TEST(Mishaps, AKeptGameGoesWholeToTheServersThoughTheirAnswerGetsLost) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.ExpectError("Restore remote error");
  game.gateway.Get<IdentityService>().identities_of_other.insert("other");
  game.gateway.Next<RPC_RESTORE_GAME>(Mishap::LostReply());
  game.root().game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, "other", true, nullptr, nullptr).Forget();
  game.ChooseGame(true);
  game.Await<UIMessage>();
  game.gateway.ForgetReceived();
  game.Kill();
  game.ComeHome();
  const auto saves = game.gateway.Received<RPC_SAVE_GAME>();
  ASSERT_FALSE(saves.empty());
  EXPECT_FALSE(saves.front()->req.delta_save) << "it would be mixed with the other game";
}

// A device that was not used for long may have its story moved to a new beginning as it asks which game goes on.
TEST(Mishaps, ANewBeginningOfTheStoryIsNotForTheGameOfAnotherDevice) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.gateway.Get<IdentityService>().identities_of_other.insert("other");
  game.root().game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, "other", true, nullptr, nullptr).Forget();
  StoryRewindUtil::selected_rewind_option(StoryNodeFragment());
  game.ChooseGame(false);
  ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Connecting; }, 10));
  EXPECT_FALSE(StoryRewindUtil::selected_rewind_option());
}

TEST(Mishaps, AnUpdateThatTheOtherGameNeedsIsNotHiddenByAMessage) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.ExpectError("Restore remote error");
  game.gateway.Get<IdentityService>().identities_of_other.insert("other");
  game.gateway.Next<RPC_RESTORE_GAME>(Mishap::Refused(EnumServerError::UPDATE_CLIENT));
  game.root().game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, "other", true, nullptr, nullptr).Forget();
  game.ChooseGame(false);
  game.Await<UIAppUpdate>();
  EXPECT_FALSE(UI::Exists<UIMessage>(UI::Any));
  game.scenes.Pause(true);  // in the store
  game.scenes.Pause(false);
  EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Connecting; }, 10));
}

TEST(Mishaps, TheServersHearLaterOfWhatWasDoneWithoutThem) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.gateway.is_away = true;
  game.inventory().Add(EnumStock::MONEY, 77);
  game.Step(15);
  game.gateway.is_away = false;
  game.gateway.ForgetReceived();
  game.Step(70);
  const auto saves = game.gateway.Received<RPC_SAVE_GAME>();
  ASSERT_EQ(saves.size(), 1u);
  EXPECT_GT(saves[0]->req.data.player.game_stop_time, game.now() - 70) << "or it is an absence on another device";
}

// A purchase, for example, is in the file before the next look for news.
TEST(Mishaps, TheServersHearOfWhatWasSavedAtOnce) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.Step(5);
  game.gateway.ForgetReceived();
  game.inventory().Add(EnumStock::MONEY, 77);
  game.root().SaveStateLocal();
  game.Step(5);
  EXPECT_EQ(game.gateway.Received<RPC_SAVE_GAME>().size(), 1u);
}

// The player may take another device at once.
TEST(Mishaps, TheServersHearTheLastNewsBeforeTheWindowClosesUnlessTheyAreSilent) {
  for (const Mishap& answer : {Mishap(), Mishap::Late(60)}) {
    PlayedGame game({.level = 9, .with_server = true});
    game.ComeHome();
    game.Step(5);
    game.gateway.ForgetReceived();
    game.gateway.otherwise = answer;
    game.inventory().Add(EnumStock::MONEY, 77);
    CloseWindow();
    EXPECT_TRUE(game.StepUntil([&] { return game.scenes.HasQuit(); }, 2));
    EXPECT_FALSE(game.gateway.Received<RPC_SAVE_GAME>().empty());
  }
}

TEST(Mishaps, AGameThatHasFailedWaitsForNobodyAsItCloses) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  FatalErrorUI::Show();
  CloseWindow();
  EXPECT_TRUE(game.scenes.HasQuit());
}

// On a desktop the frames go on.
TEST(Mishaps, WhoHasMinimisedTheGameIsAwayWhateverIsSavedMeanwhile) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  Scenes::Get().Pause(true);
  game.MoveCalendar(3 * game.DAY);
  game.inventory().Add(EnumStock::MONEY, 1);
  game.Step(10);
  Scenes::Get().Pause(false);
  EXPECT_LE(game.root().game_stop_time->value, game.now() - 3 * game.DAY);
}

TEST(Mishaps, TheGameGoesOnOnceItCanBeSavedAgain) {
  PlayedGame game({.level = 3});
  game.ComeHome();
  game.root().ShowLocalSaveIssueWarning({.local_err = {PersistCode::IO_ERR}});
  game.inventory().Add(EnumStock::MONEY, 5);
  game.Step(5);
  EXPECT_FALSE(game.root().fatal_stop);
  EXPECT_FALSE(UI::Exists<UIMaintenance>());
}

TEST(Mishaps, AGameThatTheServersHaveLostLeavesThePlayersOwnAlone) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ExpectError("Restore remote error");
  game.ComeHome();
  auto& identities = game.gateway.Get<IdentityService>();
  identities.identities_of_other.insert("other");
  identities.game_of_other.levels.clear();
  game.gateway.On<RPC_GET_IDENTITY>([](auto& call) {
    call.rsp.player_id = IdentityService::OTHER_PLAYER_ID;
    call.rsp.level = 24;
    call.rsp.is_forced = true;
  });
  game.gateway.On<RPC_CHECK_SAVE_CONFLICT>([](auto& call) { call.rsp.conflict_ext_id = "other"; });
  game.root().CheckSaveConflict().Forget();
  game.Step(1);
  game.Await<UIMessage>();
  game.PressBack();
  ASSERT_TRUE(game.ReachTitleScreen());
  EXPECT_EQ(game.level(), 9);
  game.ComeHome();
  EXPECT_TRUE(game.root().game_data->CanSave());
}

TEST(Mishaps, AConflictWithAnAccountThatNobodyKnowsKeepsNobodyOut) {
  for (const EnumServerError answer : {EnumServerError::NONE, EnumServerError::BAD_PLAYER}) {
    PlayedGame game({.level = 9, .with_server = true});
    game.ComeHome();
    game.Terminate();
    game.gateway.On<RPC_CHECK_SAVE_CONFLICT>([](auto& call) { call.rsp.conflict_ext_id = "nobody"; });
    game.gateway.Next<RPC_GET_IDENTITY>(Mishap::Refused(answer));
    game.Launch();
    game.Await<UIMessage>();
    game.Press("green_btn");
    EXPECT_TRUE(game.ReachTitleScreen());
    EXPECT_EQ(game.level(), 9);
  }
}

TEST(Mishaps, SilentServersHoldUpTheStartOnlyForAMoment) {
  PlayedGame game({.level = 45, .with_server = true});
  game.ComeHome();
  game.Terminate();
  game.gateway.otherwise = Mishap::Late(60);
  game.Launch();
  EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::TitleScreen; }, 12));
}

TEST(Mishaps, AnswersThatComeAfterARestartAreForNobody) {
  PlayedGame game({.level = 45, .with_server = true});
  game.ComeHome();
  game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::SlaggersBirthday, game.DAY);
  game.gateway.otherwise = Mishap::Late(0.1);
  game.root().gvnt_hub->Sync(false).Forget();
  game.root().battle_pass_hub->Sync(false).Forget();
  game.root().regatta_hub->Sync(false).Forget();
  game.root().RestartGame();
  EXPECT_TRUE(game.ReachTitleScreen());
}

TEST(Mishaps, ARestartedGameDoesNotStandStillForWhatNobodySaysAnyMore) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  game.root().ShowLocalSaveIssueWarning({.local_err = {PersistCode::IO_ERR}});
  game.root().RestartGame();
  EXPECT_TRUE(game.ReachTitleScreen());
}

TEST(Mishaps, APreviewOfTheSquareIsNotForTheGameThatHasBegunAnew) {
  PlayedGame game({.level = 50, .knows_everything = true});
  game.ComeHome();
  std::uint32_t theme = 0;
  G::self->conf->Foreach<ProtoGeoSocietyLocationTheme>([&](const auto& any) { theme = any.id; });
  UIGeoSocietyIntro::Open(theme, true, {}, "").Forget();
  game.root().RestartGame();
  EXPECT_TRUE(game.ReachTitleScreen());
}

// Whoever has just appeared asks for something to do a frame later.
TEST(Mishaps, SomebodyMayAppearInTheFrameInWhichTheGameBeginsAnew) {
  PlayedGame game({.level = 9});
  game.ComeHome();
  Configs& configs = *game.root().conf;
  const auto& cat = configs.Get<ProtoCharacter>("@characters/cat");
  Character::Load(cat, configs, cat.prefab).Init(cat, configs, false, false);
  game.root().RestartGame();
  EXPECT_TRUE(game.ReachTitleScreen());
}

TEST(Mishaps, APlayerWhomTheServersHaveRemovedIsToldOnceAndBeginsAnew) {
  PlayedGame game({.level = 45, .with_server = true});
  game.ComeHome();
  game.Terminate();
  game.gateway.otherwise = Mishap::Refused(EnumServerError::PLAYER_REMOVED);
  game.Launch();
  game.Await<UIMessage>();
  game.Step(5);
  EXPECT_EQ(UI::FindAll<UIMessage>(UI::Any).size(), 1u);
  game.gateway.otherwise = {};
  game.gateway.Next<RPC_LOGIN>(Mishap::Refused(EnumServerError::PLAYER_REMOVED));  // they are asked once more
  game.Press("green_btn");
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_EQ(game.level(), 1);
}

TEST(Mishaps, ServersThatMissAPlayerOnceCostNoGame) {
  PlayedGame game({.level = 45, .with_server = true});
  game.ComeHome();
  for (const Mishap& second_answer : {Mishap(), Mishap::LostReply()}) {
    game.gateway.Next<RPC_CHECK_SAVE_CONFLICT>(Mishap::Refused(EnumServerError::BAD_PLAYER));
    game.root().server_api->CheckSaveConflict().Forget();
    game.Await<UIMessage>();
    game.gateway.Next<RPC_LOGIN>(second_answer);
    game.Press("green_btn");
    game.Step(5);
    EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
    EXPECT_EQ(game.level(), 45);
  }
}

// While their data are restored, servers miss every player, also one who has begun anew.
TEST(Mishaps, ServersThatKnowAPlayerAgainGiveTheGameBackWheneverTheProgramDies) {
  for (const bool dies : {false, true}) {
    PlayedGame game({.level = 45, .with_server = true});
    const auto die = [&] {
      if (!dies) return;
      game.Terminate();
      game.Launch();
    };
    game.ComeHome();
    auto& identities = game.gateway.Get<IdentityService>();
    game.root().game_data->FillState(identities.game_of_other);
    identities.game_of_other.player.id = IdentityService::OTHER_PLAYER_ID;
    game.gateway.On<RPC_CREATE_PLAYER>([](auto& call) { call.rsp.ext_id = "new"; });
    game.Terminate();
    game.gateway.otherwise = Mishap::Refused(EnumServerError::BAD_PLAYER);
    game.Launch();
    game.Await<UIMessage>();
    game.Press("green_btn");
    ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Connecting; }, 10));
    die();
    ASSERT_TRUE(game.ReachTitleScreen());
    EXPECT_EQ(game.level(), 1);

    game.gateway.otherwise = {};
    identities.identities_of_other.insert(AccountService::EXT_ID);
    game.Terminate();
    game.Launch();
    game.Await<UIAttentionRestore>();
    die();
    game.Await<UIAttentionRestore>();
    game.Press("plate_anim/green_btn");  // the stronger game is chosen already
    game.Step(1);
    game.Press("green_and_red_btn_anchor/green_btn");
    ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Connecting; }, 10));
    if (dies) Preferences::Get().SetString(Root::REMOVED_ACCOUNT, AccountService::EXT_ID);  // before that was noted
    Preferences::Get().Flush();
    die();
    EXPECT_TRUE(game.ReachTitleScreen());
    EXPECT_EQ(game.level(), 45);
  }
}

TEST(Mishaps, AGameThatTheServersHaveLostForGoodIsForgotten) {
  PlayedGame game({.level = 12, .with_server = true});
  game.root().player_profile->reg_stamp = G::GetTimeStamp();
  Preferences::Get().SetString(Root::REMOVED_ACCOUNT, "lost");
  for (const bool is_remembered : {true, false}) {
    game.Restart(20 * game.DAY);
    EXPECT_EQ(Preferences::Get().Has(Root::REMOVED_ACCOUNT), is_remembered);
  }
}

TEST(Mishaps, RacesForATestOfALaterVersionAreNotForThePlayer) {
  PlayedGame game({.level = 45, .with_server = true});
  game.gateway.On<RPC_REGATTA_SYNC>([](auto& call) { call.rsp.regattas.emplace_back().ab_test_id = 12345; });
  game.gateway.On<RPC_RACE_SYNC>([](auto& call) { call.rsp.derbies.emplace_back().ab_test_id = 12345; });
  game.Kill();
  game.ComeHome();
  EXPECT_FALSE(game.gateway.Received<RPC_REGATTA_SYNC>().empty() || game.gateway.Received<RPC_RACE_SYNC>().empty());
}

TEST(Mishaps, AnEndlessReplyIsCutOff) {
  PlayedGame game("online");
  game.gateway.On<RPC_CHECK_SAVE_CONFLICT>([](auto& call) { call.rsp.conflict_ext_id.assign(5 << 20, 'x'); });
  RPC_CHECK_SAVE_CONFLICT call;
  const Task<bool> calling = game.root().server_api->Call(call);
  ASSERT_TRUE(game.StepUntil([&] { return calling.IsDone(); }));
  EXPECT_TRUE(call.isFailed());
}

TEST(Mishaps, WithoutServersTheMachinesNetworkDoesNotMatter) {
  const RunningGame on_a_train;
  EXPECT_FALSE(Platform::InternetIsTurnedOff());
}

TEST(Mishaps, AnErrorReportNamesThePlayer) {
  ExceptionHandling::JsonError error;
  error.game_id = 123'456'789;
  EXPECT_NE(error.ToJson().find("\"game_id\": 123456789"), std::string::npos) << error.ToJson();
}

// Damage gives the next start a copy of the packed content in which one file is nonsense.
void Damage(RunningGame& game, const std::string& file) {
  const std::filesystem::path copy = game.folder / "packed";
  game.Quit();
  std::filesystem::copy(GameFolders().packed, copy, std::filesystem::copy_options::recursive);
  game.Set(GameFolders().packed, copy);
  ASSERT_FALSE(WriteFile(copy / "ext_files/ext_config" / file, "nonsense of some length"));
  game.Set(Settings::GAME_I18N_DEFAULT_LANGUAGE, EnumLanguage::en);
  Preferences::Get().DeleteAll();
}

TEST(Mishaps, ADamagedDictionaryIsLikeAMissingOne) {
  RunningGame game;
  Damage(game, "dict.en.bytes");
  game.Launch();
  EXPECT_TRUE(game.ReachTitleScreen());
}

TEST(Mishaps, ADamagedBundleIsToldInThePlayersLanguage) {
  RunningGame game;
  game.Set(Settings::GAME_I18N_DEFAULT_LANGUAGE, EnumLanguage::ru);
  Preferences::Get().DeleteAll();
  Root::LoadLanguage();
  L::IN_GAME = false;  // as in a new process
  Damage(game, "configs/packed_bundle.bytes");
  game.Launch();
  game.Step(1);
  EXPECT_TRUE(FatalErrorUI::shown);
  EXPECT_EQ(game.Text("panel/second"), "Leave");
}

}  // namespace
}  // namespace game
