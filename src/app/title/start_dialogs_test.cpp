// These plays answer the questions around the start of the game: between two saves, for consent, and when servers or
// the disk fail.
#include <gtest/gtest.h>

#include "account/sign_in/ui_ask_if_login_as_guest.h"
#include "account/sign_in/ui_attention_restore.h"
#include "account/sign_in/ui_sign_in_pick_network.h"
#include "account/transfer/account_transfer_codes.h"
#include "app/states/loading_hints.h"
#include "app/title/cats_minigame.h"
#include "app/title/ui_cats_reward.h"
#include "app/title/ui_title_screen.h"
#include "engine/base/task.h"
#include "engine/device/program.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/picture.h"
#include "engine/input/input.h"
#include "progression/inventory/inventory.h"
#include "records/match3/levels.h"
#include "records/net/account_calls.h"
#include "records/net/remote_error.h"
#include "save/user_settings.h"
#include "services/publisher/pkit_bridge.h"
#include "services/tech_support.h"
#include "services/ui_app_update.h"
#include "testing/game/played_game.h"
#include "testing/game/running_game.h"
#include "testing/game/story_progress.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/loading/loading_tasks.h"
#include "ui/loading/ui_loading_fan.h"
#include "world/cutscenes/windows/ui_cutscene_intro_location_pan.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// HOUSE_PICTURES names a folder in which to keep what the windows look like.
void Look(Harness& game, const std::string& name) {
  // Without the variable nothing is written, so the pictures never decide whether a play passes.
  if (const char* folder = std::getenv("HOUSE_PICTURES")) game.SavePicture(std::string(folder) + "/" + name + ".png");
}

// Each case picks the plate that was not preselected, declines the confirmation once, then accepts
// it. The callbacks may run only after the second answer.
TEST(RestoreChoice, PreselectsTheStrongerGameAndAsksTwice) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  const std::string plate = "attention_new(Clone)/plate_anchor/plate_anim/", group = plate + "tgl_group/";
  const std::string answer = "confirmation_window_attention(Clone)/plate_anchor/plate_anim/green_and_red_btn_anchor/";
  const struct {
    UIAttentionRestore::Progress mine, other;
    // The first number decides: 12 beats 11 even against 9000. If it is equal, the second does, so
    // 200 beats 100. A full tie keeps the player's own game preselected.
    bool prefers_other;
  } cases[] = {{{12, 100, 0}, {11, 9000, 0}, false}, {{11, 100, 0}, {11, 200, 0}, true}, {{5, 5, 0}, {5, 5, 0}, false}};
  for (const auto& each : cases) {
    std::string choice;
    UIAttentionRestore::Show(
        each.mine, each.other, [&] { choice += "load;"; }, [&] { choice += "keep;"; });
    game.Step(0.5f);
    EXPECT_EQ(game.IsShown(group + "plate_right_anchor/image_on"), each.prefers_other);
    // Back must not get the player around the choice: the taps below need the window to be still
    // there.
    game.PressBack();
    game.Step(0.5f);
    game.Tap(group + (each.prefers_other ? "plate_left_anchor" : "plate_right_anchor"));
    Look(game, "restore");
    game.Tap(plate + "green_btn");
    game.Step(0.8f);
    Look(game, "restore_confirmation");
    game.Tap(answer + "red_btn");
    game.Step(0.8f);
    // The red button only leads back to the choice, so neither callback may have run yet.
    EXPECT_EQ(choice, "");
    EXPECT_EQ(game.IsShown(group + "plate_right_anchor/image_on"), !each.prefers_other) << "it comes back as it was";
    game.Tap(plate + "green_btn");
    game.Step(0.8f);
    game.Tap(answer + "green_btn");
    game.Step(0.8f);
    // The tap went against the preselection, so where the other game was preferred the player's
    // own is kept, and the reverse.
    EXPECT_EQ(choice, each.prefers_other ? "keep;" : "load;");
    EXPECT_FALSE(UI::Exists<UIAttentionRestore>());
  }
}

// Hands the root a call that already carries the error, as if a server had refused it, then gives
// the windows half a second to react.
template <class Call>
void Fail(RunningGame& game, EnumServerError code) {
  Call call;
  call.setError(std::make_unique<RemoteError>(code, ""));
  game.root().OnServerError(call);
  game.Step(0.5f);
}

TEST(ServerErrors, TellThePlayerWhatTheyMean) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  Fail<RPC_LOGIN>(game, EnumServerError::MAINTENANCE);
  Look(game, "maintenance");
  // Maintenance is only announced. Unlike a demanded update, it does not stop the game.
  EXPECT_FALSE(game.root().fatal_stop);
  game.Tap("technical_maintenance(Clone)/plate_anchor/plate_anim/close_btn");
  game.Step(0.5f);
  Fail<RPC_LOGIN>(game, EnumServerError::MAINTENANCE);
  EXPECT_FALSE(UI::Exists<UIMaintenance>()) << "once is enough";
  Fail<RPC_CREATE_PLAYER>(game, EnumServerError::MAINTENANCE);
  EXPECT_TRUE(UI::Exists<UIMaintenance>()) << "but for calls that the player waits for";
  // Clears the maintenance window away, so that the checks below see only what the update error
  // brings.
  UI::CloseAllExcept({});
  game.Step(0.5f);

  Fail<RPC_LOGIN>(game, EnumServerError::UPDATE_CLIENT);
  Look(game, "update");
  EXPECT_TRUE(UI::Exists<UIAppUpdate>());
  EXPECT_TRUE(game.root().fatal_stop);
  EXPECT_TRUE(game.root().NeedUpdateClient());
  // With a stored number one below the running version, the demand no longer holds. The window and
  // the stop stay until ResetShowNeedUpdateClient takes them back.
  game.root().user_settings->Set(EnumUserSetting::UpdateClient, std::int32_t(Settings::VERSION_CODE()) - 1);
  EXPECT_FALSE(game.root().NeedUpdateClient()) << "the demand was made to an older version";
  game.root().ResetShowNeedUpdateClient();
  game.Step(0.5f);
  EXPECT_FALSE(UI::Exists<UIAppUpdate>());
  EXPECT_FALSE(game.root().fatal_stop);
}

TEST(ServerErrors, LetARemovedPlayerBeginAnew) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  Fail<RPC_LOGIN>(game, EnumServerError::PLAYER_REMOVED);
  // Pausing and resuming stands for leaving the program and coming back, which must not lift the
  // stop.
  game.scenes.Pause(true);
  game.scenes.Pause(false);
  EXPECT_TRUE(game.root().fatal_stop) << "also after a visit to another program";
  // Emptied just before the tap, so that the log starts with the change of mode that the button
  // causes.
  game.modes.clear();
  game.Tap("message_screen(Clone)/plate_anchor/plate_anim/green_btn_anchor/green_btn");
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_TRUE(game.modes.starts_with("TitleScreen -> Connecting; ")) << game.modes;
}

TEST(Saving, TellsThePlayerOnceWhenTheGameCantBeWritten) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  game.Step(1);
  const auto file = game.root().game_data->DATA_FILE;
  std::filesystem::remove(file);
  // A folder now has the data file's name, so it can't be opened for writing as a file. The entry
  // inside keeps it from being replaced like an empty folder.
  std::filesystem::create_directories(file / "in the way");
  const auto save = [](Root* root, bool* went_well) -> Task<void> { *went_well = co_await root->SaveStateAsync(); };
  // Starts as true, so that only the answer of the save itself can turn it to false.
  bool went_well = true;
  const auto saving = save(&game.root(), &went_well);
  ASSERT_TRUE(game.StepUntil([&] { return saving.IsDone(); }));
  EXPECT_FALSE(went_well);
  game.Step(0.5f);
  Look(game, "save_problem");
  // Counts the windows instead of asking whether there is one, because a second message on top
  // would otherwise go unnoticed.
  EXPECT_EQ(UI::FindAll<UIMaintenance>(UI::Any).size(), 1u);
  EXPECT_TRUE(game.root().fatal_stop);
  game.Tap("technical_maintenance(Clone)/plate_anchor/plate_anim/bottom_container/green_btn_anchor/green_btn");
  game.Step(0.5f);
  EXPECT_TRUE(UI::Exists<UIMaintenance>()) << "there is no way on";
}

TEST(TitleScreen, AsksGuestsWhetherTheyAreSure) {
  RunningGame game(true);  // with servers that can't be reached
  ASSERT_TRUE(game.ReachTitleScreen());
  std::string choice;
  UIAskIfLoginAsGuest::Show([&] { choice += "guest;"; }, [&] { choice += "account;"; });
  game.Step(0.5f);
  Look(game, "guest");
  const std::string plate = "popup_are_you_sure(Clone)/plate_anchor/plate_anim/";
  // Back may not count as an answer either: the choice is still empty after this and the tap on
  // the blue button.
  game.PressBack();
  game.Tap(plate + "blue_btn_anchor/blue_btn");
  game.Step(2);
  // The account button leaves the question open when there is no network, so the guest button
  // below can still be tapped.
  EXPECT_EQ(choice, "") << "there is no network to sign in";
  game.Tap(plate + "green_btn_mini_anchor/green_btn");
  game.Step(1);
  EXPECT_EQ(choice, "guest;");
  EXPECT_FALSE(UI::Exists<UIAskIfLoginAsGuest>());
}

TEST(SignIn, TiesAnAccountToThePlayerAndLetsItGoAgain) {
  RunningGame game;
  // These settings are static and outlive the game of this play, so they are set back at its end
  // for the plays that follow.
  Settings::IOS_USE_SIGN_IN_WITH_APPLE = Settings::ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS = true;
  ASSERT_TRUE(game.ReachTitleScreen());
  // Signing in needs a network, so the platform is made to report one.
  Platform::reachability = [] { return Platform::Reachability::ViaLocalNetwork; };
  int changes = 0;
  const std::string button = "save_progress(Clone)/plate_anchor/plate_anim/green_btn";
  const std::string answer = "message_screen(Clone)/plate_anchor/plate_anim/green_btn_anchor/green_btn";
  // Opens the window anew each time. Its callback counts the changes, so the expected numbers
  // below add up over the whole play: 1 for signing in, 2 for letting go, 3 for signing in again.
  const auto open = [&] {
    UISignInPickNetwork::Show(nullptr, [&] { ++changes; });
    game.Step(0.6f);
  };
  open();
  Look(game, "sign_in");
  game.Tap(button);
  game.Step(0.6f);
  game.Tap(answer);
  game.Step(0.6f);
  EXPECT_TRUE(game.root().apple_sign_in->IsSignedIn());
  EXPECT_FALSE(UI::Exists<UISignInPickNetwork>());
  EXPECT_EQ(changes, 1);
  open();
  // The chain icon marks an account that is tied to the player; tapping the same button now unties
  // it.
  EXPECT_TRUE(game.IsShown(button + "/chain_icon_02"));
  game.Tap(button);
  game.Step(0.6f);
  EXPECT_FALSE(game.root().apple_sign_in->IsSignedIn());
  EXPECT_FALSE(game.IsShown(button + "/chain_icon_02"));
  EXPECT_EQ(changes, 2);

  open();
  game.Tap(button);
  game.Step(0.6f);
  // The window goes while the message still waits for its answer. The sign-in must nevertheless
  // finish and report the change.
  UI::Close<UISignInPickNetwork>();
  game.Step(0.6f);
  game.Tap(answer);
  game.Step(0.6f);
  EXPECT_EQ(changes, 3) << "the window has been closed meanwhile";
  Settings::IOS_USE_SIGN_IN_WITH_APPLE = Settings::ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS = false;
}

TEST(TitleScreen, FoldsItsSettingsOut) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  const std::string tray =
      "entrance_screen(Clone)/ui_safe_area/entrance_screen_anchor/entrance_screen_anim/tuning_btn_anchor/";
  game.Tap(tray + "tuning_btn");
  game.Step(1);
  Look(game, "settings");
  game.Tap(tray + "plate_anchor/plate_anim/pivot/music_btn_anim/music_btn");
  EXPECT_FALSE(game.root().user_settings->IsEnabled(EnumUserSetting::EnableMusic, true));
}

TEST(TitleScreen, ShowsNoRoomsBeforeTheStoryOpens) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  game.Tap(RunningGame::PLAY);
  bool are_shown_before = false;
  // Runs again and again until the story's picture exists, and notes on the way whether the
  // world's camera was ever on before it. One such moment is enough to fail the play.
  const auto has_begun = [&] {
    const auto* picture = UI::Find<UICutsceneIntroLocationPan>();
    if (!picture) are_shown_before |= game.root().location_context->world->camera_component->IsEnabled();
    return picture != nullptr;
  };
  ASSERT_TRUE(game.StepUntil(has_begun, 10));
  EXPECT_FALSE(are_shown_before);
  game.Step(1);
  // The camera has to come on after all, or a world that is never shown would pass.
  EXPECT_TRUE(game.root().location_context->world->camera_component->IsEnabled());
}

// Difference is how far two pictures are apart on average, of 255.
float Difference(const Picture& one, const Picture& other) {
  // Both pictures need the same size, as the loop follows the first. At 32 x 18 the sum is at most
  // 576 * 3 * 255 = 440640, which fits an int. The highest byte of a pixel is left out.
  int sum = 0;
  for (std::size_t i = 0; i < one.pixels.size(); ++i)
    for (int shift = 0; shift < 24; shift += 8)
      sum += std::abs(int(one.pixels[i] >> shift & 255) - int(other.pixels[i] >> shift & 255));
  return float(sum) / float(3 * one.pixels.size());
}

// A frame lasts 1/60 s, and up to 0.05 s where the one before took long.
TEST(TitleScreen, LeadsIntoTheStoryWithoutACutAtAnyPace) {
  for (const float frame : {Harness::FRAME, 0.05f}) {
    RunningGame game;
    ASSERT_TRUE(game.ReachTitleScreen());
    game.Tap(RunningGame::PLAY);
    game.Step(1);
    game.Tap(Vec2{5, 5});  // the book's page has been read
    const auto look = [] { return DrawPicture().Resized(32, 18); };
    Picture before = look();
    for (float time = 0; time < 2; time += frame) {
      // The frames are stepped by hand here, because the play sets their length itself and has to
      // look at the screen after each one.
      FinishWorkers();
      Input::Get().NextFrame();
      game.scenes.Step(frame);
      Picture now = look();
      // A jump from black to an even grey of 80 gives 80 and fails. The same change spread over
      // four frames gives about 20 each and passes.
      EXPECT_LT(Difference(before, now), 60) << "after " << time << " s, in frames of " << frame << " s";
      before = std::move(now);
    }
    // A screen that stands still would pass all comparisons, so the story must also have been
    // reached.
    EXPECT_TRUE(UI::Exists<UICutsceneIntroLocationPan>());
  }
}

TEST(CatsMinigame, PaysForEveryCatAndLeadsOnIntoTheGame) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  StoryProgress::Skip(0, 0);
  const std::int64_t money = game.root().player_inventory->GetTotalAmount(EnumStock::MONEY);
  auto* const title = UI::Find<UITitleScreen>();
  // The play button is not tapped here, since Start is called directly, so the title is told by
  // hand that the game is to start.
  title->start_game_pressed = true;
  CatsMinigame::Start();
  // The first cat is due after 1 s and stays for 1.5 s, so at 1.3 s the picture has one in sight.
  game.Step(1.3f);
  EXPECT_FALSE(game.IsShown("entrance_screen(Clone)"));
  // While the mini-game runs, the hidden title must not react to the back button with its
  // question.
  game.PressBack();
  EXPECT_FALSE(UI::Exists<UIYesNoDialog>());
  Look(game, "cats");
  int caught = 0;
  // Plays and watches at once: it taps cats until three are caught, lets the others go, and
  // reports when the reward is open.
  const auto catch_one = [&] {
    for (const char* place : {"left_1", "left_2", "middle", "attic", "right_1", "right_2"}) {
      const std::string cat = std::string("cats(Clone)/board/places/") + place + "/cat";
      if (caught < 3 && game.IsShown(cat)) game.Tap(cat), ++caught;
    }
    return UI::Exists<UICatsReward>(UI::Open);
  };
  // If no turn is lost, the 15th cat comes at 1 + 14 * 0.9 = 13.6 s and has left by about 15.1 s.
  // The rest of the 40 s is for turns that fall on a taken window.
  ASSERT_TRUE(game.StepUntil(catch_one, 40));
  game.Step(1);
  Look(game, "cats_reward");
  EXPECT_EQ(caught, 3);
  EXPECT_EQ(game.game_mode(), GameMode::TitleScreen) << "the story would begin behind it";
  game.Tap("bp07_halloween21_reward_screen(Clone)/continue_btn_anchor/continue_btn_anim/continue_btn");
  game.Step(1);
  // Three cats at 10 coins each.
  EXPECT_EQ(game.root().player_inventory->GetTotalAmount(EnumStock::MONEY), money + 30);
  EXPECT_FALSE(UI::Exists<UICatsReward>());
  EXPECT_EQ(game.game_mode(), GameMode::StoryManaged);
}

TEST(LoadingFan, TeachesWhileItHidesTheScreen) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  UI::OpenAsync<UILoadingFan>().Forget();
  ASSERT_TRUE(game.StepUntil([] {
    const auto* fan = UI::Find<UILoadingFan>();
    return fan && fan->is_fully_opened;
  }));
  Look(game, "fan");
  EXPECT_TRUE(game.IsShown("loading_screen(Clone)/pattern/fan/placeholder/hints/hint_bomb"));
}

// It would only flash. In other languages than the layout's its text comes late.
TEST(LoadingFan, KeepsAHintThatThePlayerKnowsForLongLoadings) {
  PlayedGame game({.level = 5, .language = EnumLanguage::en});
  game.ComeHome();
  const std::string hints[] = {"hint_bomb", "hint_rocket", "hint_big_bomb", "hint_rainbow", "hint_bomb"};
  for (int loading = 0; loading < 5; ++loading) {
    UI::OpenAsync<UILoadingFan>().Forget();
    ASSERT_TRUE(game.StepUntil([] { return UI::Exists<UILoadingFan>(); }));
    game.Step(0.5f);
    // The fifth loading comes round to the first hint again. The player has seen it by then, so
    // after half a second it must not be there yet.
    EXPECT_EQ(game.IsShown("loading_screen(Clone)/pattern/fan/placeholder/hints/" + hints[loading]), loading < 4)
        << loading;
    // Each loading opens fully before it is closed, so that its hint has really been shown before
    // the next one begins.
    ASSERT_TRUE(game.StepUntil([] { return UI::Find<UILoadingFan>()->is_fully_opened; }));
    UI::Close<UILoadingFan>();
    game.Step(1);
  }
}

// The first one still folds up when the second is asked for.
TEST(LoadingFan, HidesEachOfTwoLoadingsInARow) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  int hidden = 0;
  // Counts a piece of work only if the fan exists at that moment, so 2 means that both ran behind
  // it.
  const auto work = [&] { hidden += UI::Find<UILoadingFan>() != nullptr; };
  for (int i = 0; i < 2; ++i)
    game.root().loader->Submit(
        std::make_shared<LoadingTaskWithUIAsync>(WindowClass::Of<UILoadingFan>(), work, [] { return false; }));
  ASSERT_TRUE(game.StepUntil([&] { return !game.root().loader->IsBusy(); }, 30));
  EXPECT_EQ(hidden, 2);
}

// SlowBridge answers when the test says so.
struct SlowBridge final : PKITBridge {
  SlowBridge() : PKITBridge([] { return EnumBillingAPI::PKIT; }) {}
  // Only the error callback is kept, so the test can answer this question just by letting it fail.
  void RequestCOPPAConsent(const Action&, const Action& error) override { coppa_error = error; }
  void RequestTCFConsent(const Action& status_known, const std::function<void(const std::string&)>&) override {
    tcf = status_known;
  }
  Action coppa_error, tcf;
};

TEST(Consent, HoldsTheLoadingUntilEveryQuestionIsAnswered) {
  RunningGame game;
  Platform::reachability = [] { return Platform::Reachability::ViaLocalNetwork; };
  auto bridge = std::make_unique<SlowBridge>();
  // Moving the pointer into the root does not move the bridge itself, so this reference stays good
  // as long as the root keeps it.
  SlowBridge& answers = *bridge;
  game.root().tech_support = std::make_unique<PinefieldTechSupport>(answers);
  game.root().pkit = std::move(bridge);
  ASSERT_TRUE(game.StepUntil([&] { return answers.coppa_error != nullptr; }));
  game.Step(1);
  // A second has passed with the first question open, and the next one has not been asked.
  EXPECT_FALSE(answers.tcf) << "one after the other";
  // A failed request counts as an answer, too: the loading goes on to the next question.
  answers.coppa_error();
  ASSERT_TRUE(game.StepUntil([&] { return answers.tcf != nullptr; }));
  game.Step(1);
  EXPECT_EQ(game.game_mode(), GameMode::Loading);
  answers.tcf();
  EXPECT_TRUE(game.ReachTitleScreen());
  // A mark that is easy to recognise: if the late answer set the start time again, the 1 would be
  // gone.
  game.root().game_start_time = 1;
  answers.tcf();  // the player has changed the answer in the settings
  EXPECT_EQ(game.root().game_start_time, 1u);
}

TEST(TransferCodes, AreKnownByTheirForm) {
  // The second row shows that the second hyphen may stand elsewhere; the sixth is just as long but
  // lacks it and fails. Spaces in front, small letters, other beginnings and missing characters
  // are refused as well.
  for (const auto& [text, is_code] : std::initializer_list<std::pair<const char*, bool>>{{"KV-AB12-9Z9Z", true},
                                                                                         {"KV-AB-129Z9Z", true},
                                                                                         {" KV-AB12-9Z9Z", false},
                                                                                         {"KV-ab12-9Z9Z", false},
                                                                                         {"KV-AB12_9Z9Z", false},
                                                                                         {"KV-AB1299Z9Z", false},
                                                                                         {"KX-AB12-9Z9Z", false},
                                                                                         {"KV-AB12-9Z9", false},
                                                                                         {"", false}})
    EXPECT_EQ(AccountTransferCodes::IsLikelyTransferCode(text), is_code) << text;
}

TEST(LoadingHints, FollowTheLevelOrComeInTurn) {
  ConfLoadingScreenHints conf;
  conf.hints.resize(3);
  conf.hints[0].prefab = "a";
  conf.hints[1].prefab = "b";
  conf.hints[1].related_tutorial = 7;
  // Keeps "b" out of the turn until tutorial 7 is complete, unless the level itself has that
  // tutorial.
  conf.hints[1].allow_before_tutorial = false;
  conf.hints[2].prefab = "c";
  std::uint32_t complete = 0;
  // The check reads complete by reference, so the assignments below take effect without a new
  // manager.
  LoadingScreenHintsManager hints(conf, [&](std::uint32_t id) { return id == complete; });
  M3ConfLevel level;
  const auto next_three = [&] {
    std::string shown;
    for (int i = 0; i < 3; ++i) shown += hints.GetRelevantHint(&level)->prefab;
    return shown;
  };
  // With "b" held back, the turn goes a, c and back to a.
  EXPECT_EQ(next_three(), "aca");
  complete = 7;
  // The turn carries on after the last "a" instead of starting over, so the newly allowed "b"
  // comes first.
  EXPECT_EQ(next_three(), "bca");
  complete = 0;
  level.tutorial.resize(1);
  level.tutorial[0].proto_id = 7;
  // The level's own tutorial matches the hint's number 7, so "b" comes every time, although the
  // tutorial is not complete.
  EXPECT_EQ(next_three(), "bbb");
}

}  // namespace
}  // namespace game
