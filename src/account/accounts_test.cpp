#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "account/consent/ui_sign_up_dialog.h"
#include "account/deletion/account_deleting_manager.h"
#include "account/deletion/ui_account_deleting.h"
#include "account/settings/ui_settings.h"
#include "account/showcase/pkit_showcase_delegate.h"
#include "account/sign_in/publisher_sign_in.h"
#include "account/sign_in/sign_in.h"
#include "account/sign_in/ui_attention_restore.h"
#include "account/transfer/account_transfer_codes.h"
#include "account/transfer/ui_account_transfer_guide.h"
#include "engine/device/clipboard.h"
#include "engine/input/input.h"
#include "records/net/account_calls.h"
#include "records/net/offer_calls.h"
#include "records/net/save_calls.h"
#include "records/net/service_calls.h"
#include "records/settings/services.h"
#include "services/ui_app_update.h"
#include "testing/game/played_game.h"
#include "testing/gateway/account_service.h"
#include "testing/gateway/identity_service.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_message.h"

namespace game {
namespace {

template <class T>
T Awaited(PlayedGame& game, Task<T> task) {
  std::optional<T> result;
  const auto keep = [](Task<T> awaited, std::optional<T>& into) -> Task<void> { into = co_await awaited.ToItsEnd(); };
  keep(std::move(task), result).Forget();
  game.Require(game.StepUntil([&] { return result.has_value(); }, 30), "A task does not end");
  return *result;
}

TEST(Deletion, NeedsTheWordAndStaysOpenUntilACancellationHasWorked) {
  PlayedGame game("deletion");
  auto& server = game.gateway.Get<IdentityService>();
  FindVisit("deletion").lead(game);
  game.Press("red_btn");
  Input::Get().TypeText("delet");
  game.Step(0.5f);
  EXPECT_FALSE(game.IsShown("red_btn"));
  Input::Get().TypeText("e");
  game.Press("red_btn");
  ASSERT_TRUE(game.StepUntil([&] { return game.IsShown("delete_container"); }));
  EXPECT_EQ(server.deletions.size(), 1u);
  EXPECT_EQ(game.root().account_deleting->GetRemainingDays(), 30);

  game.Step(1);
  server.support_error = PublisherError{1020, "Too late"};
  game.Press("green_btn");
  game.Await<UIMessage>();
  game.Press("green_btn");
  game.Await<UIAccountDeleting>();
  server.support_error = PublisherError{1020, "Virtual user not found"};
  game.Press("green_btn");
  game.Await<UISettings>();
  EXPECT_TRUE(server.deletions.empty());
  game.Kill();
  EXPECT_TRUE(server.deletions.empty()) << "the device must not bring the request back";
}

TEST(Deletion, ThatTheGatewayMissedIsSentAtTheNextStartAndRemindedOfOnce) {
  PlayedGame game("deletion");
  game.ExpectError("RPC_ACCOUNT_DELETING_START");
  game.gateway.Next<RPC_ACCOUNT_DELETING_START>(Mishap::Refused());
  EXPECT_FALSE(Awaited(game, game.root().account_deleting->StartDeleting()));
  game.Kill(28 * game.DAY + 12 * game.HOUR);
  game.Await<UIAccountDeletingLast>();
  EXPECT_EQ(game.gateway.Get<IdentityService>().deletions.size(), 1u);
  EXPECT_EQ(game.root().account_deleting->GetRemainingDays(), 2);
  game.ComeHome();
  EXPECT_FALSE(game.root().account_deleting->CheckFirstUI());
  game.gateway.Next<RPC_ACCOUNT_DELETING_SYNC>(Mishap::Late(0.1));
  game.root().account_deleting->Sync().Forget();
  game.Step(0.05f);
  game.gateway.Get<IdentityService>().deletions.clear();  // the next account has none
  game.root().ResetProgressAndRestart(false);
  ASSERT_TRUE(game.ReachTitleScreen());
  EXPECT_FALSE(game.root().account_deleting->HasActive()) << "or the next account would be deleted, too";
}

TEST(Deletion, StaysCancelledWhenTheListOfTheStartComesLate) {
  PlayedGame game("deletion");
  AccountDeletingManager& deleting = *game.root().account_deleting;
  EXPECT_TRUE(Awaited(game, deleting.StartDeleting()));
  game.gateway.Next<RPC_ACCOUNT_DELETING_SYNC>(Mishap::Late(1));
  deleting.Sync().Forget();
  EXPECT_TRUE(Awaited(game, deleting.CancelDeleting()));
  game.Step(2);
  EXPECT_FALSE(deleting.HasActive());
}

struct SlowSupport final : IAccountDeletionSupport {
  void RequestAccountDeletion(Done done) override { answer = std::move(done); }
  void CancelAccountDeletion(std::int64_t, Done) override {}
  Done answer;
};

TEST(Deletion, LeavesTheNextAccountAloneWhenTheSupportAnswersLate) {
  PlayedGame game("deletion");
  SlowSupport support;
  game.Set(PublisherAccounts::deletion, &support);
  game.root().account_deleting->StartDeleting().Forget();
  game.root().ResetProgressAndRestart(false);
  ASSERT_TRUE(game.ReachTitleScreen());
  support.answer({IAccountDeletionSupport::Ticket{5, double(game.now()), game.now() + 30.0 * game.DAY}, {}});
  game.Step(1);
  EXPECT_FALSE(game.root().account_deleting->HasActive());
  EXPECT_TRUE(game.gateway.Get<IdentityService>().deletions.empty());
}

// The program may die as soon as the file has the other game.
TEST(Deletion, IsForgottenBeforeAnotherGameIsInTheFile) {
  PlayedGame game("deletion");
  EXPECT_TRUE(Awaited(game, game.root().account_deleting->StartDeleting()));
  game.root().account_transfer_codes->TryRestoreByCode(IdentityService::OTHER_CODE).Forget();
  game.Await<UIAttentionRestore>();
  bool is_forgotten = false;
  const Subscription listening = ListenToLog([&](const LogEvent& event) {
    if (event.text.find("Saved to file:") != event.text.npos) is_forgotten = !game.root().account_deleting->HasActive();
  });
  game.ChooseGame(false);
  ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Connecting; }, 10));
  EXPECT_TRUE(is_forgotten);
}

TEST(Deletion, FailsAtOnceWithoutTheSupport) {
  PlayedGame game;
  EXPECT_FALSE(Awaited(game, game.root().account_deleting->StartDeleting()));
  EXPECT_FALSE(game.root().account_deleting->HasActive());
}

TEST(TransferCodes, SayWhyTheyRestoreNothing) {
  using enum AccountTransferCodes::RestoreStatus;
  PlayedGame game("transfer_guide");
  game.ExpectError("transfer code");
  game.ExpectError("RPC_ACCOUNT_TRANSFER_CODE_LOOKUP");
  const auto restore = [&](const char* code) {
    return Awaited(game, game.root().account_transfer_codes->TryRestoreByCode(code)).status;
  };
  EXPECT_EQ(restore("kv-maps-2024"), CodeInvalidFormat);
  EXPECT_EQ(restore(" KV-NONE-0000 "), CodeNotFound);
  EXPECT_EQ(restore(IdentityService::OWN_CODE), NoIdentityConflict);
  game.ExpectError("RPC_GET_IDENTITY");
  game.gateway.Next<RPC_GET_IDENTITY>(Mishap::LostRequest());
  EXPECT_EQ(restore(IdentityService::OTHER_CODE), NetworkError);
  EXPECT_TRUE(game.gateway.Get<IdentityService>().redeemed_codes.empty());
  game.gateway.Get<IdentityService>().redeemed_codes = {IdentityService::OWN_CODE, IdentityService::OTHER_CODE};
  EXPECT_EQ(restore(IdentityService::OWN_CODE), CodeAlreadyRedeemedByMe);
  EXPECT_EQ(restore(IdentityService::OTHER_CODE), CodeAlreadyRedeemed);
  game.gateway.Next<RPC_ACCOUNT_TRANSFER_CODE_LOOKUP>(Mishap::Refused());
  EXPECT_EQ(restore(IdentityService::OTHER_CODE), InternalServerError);
  game.gateway.is_away = true;
  EXPECT_EQ(restore(IdentityService::OTHER_CODE), NetworkError);
}

TEST(TransferCodes, LeadThroughTheChoiceOfAGameAndAreRedeemed) {
  for (const auto& [plate, player] : {std::pair("plate_left_anchor", AccountService::PLAYER_ID),
                                      {"plate_right_anchor", IdentityService::OTHER_PLAYER_ID}}) {
    PlayedGame game("two_saves");
    FindVisit("two_saves").lead(game);
    game.Press(plate);
    game.Press("green_btn");
    game.Await<UIAttentionRestoreConfirmation>();
    game.Press("green_btn");
    ASSERT_TRUE(game.StepUntil([&] { return !game.gateway.Get<IdentityService>().redeemed_codes.empty(); })) << plate;
    EXPECT_EQ(game.root().game_data->PLAYER_ID(), player);
  }
}

TEST(TransferCodes, ArePastedWithBlanksAroundThem) {
  PlayedGame game("save_progress");
  game.Set(Settings::ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS, true);
  FindVisit("save_progress").lead(game);
  game.Press("amazon/panel");
  Input::Get().TypeText(" kv-bees-0808\n");
  game.Step(0.1f);
  EXPECT_EQ(game.Text("amazon/panel/text_area/label"), IdentityService::OTHER_CODE);
}

TEST(TransferCodes, AreTakenFromTheClipboardWhereAGameBegins) {
  PlayedGame game("two_saves");
  game.Set(Settings::ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS, true);
  game.root().ResetProgressAndRestart(false);
  ASSERT_TRUE(game.ReachTitleScreen());
  SetClipboardText(IdentityService::OTHER_CODE);
  game.gateway.otherwise = Mishap::Late(2.5);
  for (int taps = 0; taps < 2; ++taps) game.Press("green_btn_anchor/green_btn");  // players are impatient
  SetClipboardText("");
  game.Await<UIAttentionRestore>();
  EXPECT_THAT(game.modes, testing::HasSubstr("TitleScreen -> Restoring"));
  EXPECT_THAT(game.Text("plate_left_anchor/image_off/bottom_text"), testing::HasSubstr("02.06.2025"));
}

TEST(TransferCodes, LeaveThePlayerTheGameThatTheySee) {
  PlayedGame game("two_saves");
  game.ComeHome();
  game.Step(1);
  game.inventory().Add(EnumStock::MONEY, 77);
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.root().account_transfer_codes->TryRestoreByCode(IdentityService::OTHER_CODE).Forget();
  game.Await<UIAttentionRestore>();
  game.Press("plate_left_anchor");
  game.Press("green_btn");
  game.Await<UIAttentionRestoreConfirmation>();
  game.Press("green_btn");
  ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Loading; }));
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

TEST(TransferCodes, TryAgainAlsoWhenAnotherMessageHasTakenThePlaceOfTheQuestion) {
  PlayedGame game("two_saves");
  FindVisit("two_saves").lead(game);
  game.ExpectError("Restore remote error");
  game.gateway.Next<RPC_RESTORE_GAME>(Mishap::Refused());
  game.Press("green_btn");
  game.Await<UIAttentionRestoreConfirmation>();
  game.Press("green_btn");
  game.Await<UIMessage>();
  UIMessage::Show("", "", "");
  EXPECT_TRUE(game.StepUntil([&] { return !game.gateway.Get<IdentityService>().redeemed_codes.empty(); }));
}

TEST(TransferGuide, CopiesItsCodeAndStays) {
  PlayedGame game("transfer_guide");
  FindVisit("transfer_guide").lead(game);
  game.Press("plate_04_anchor");
  EXPECT_EQ(ClipboardText(), IdentityService::OWN_CODE);
  SetClipboardText("");
  game.Step(1);
  game.PressBack();
  game.Tap(Vec2{8, 8});
  game.Await<UIAccountTransferGuide>();
}

TEST(TransferGuide, GivesWayToThePlainUpdateWithoutACode) {
  PlayedGame game("transfer_guide");
  game.ComeHome();
  game.ExpectError("RPC_ACCOUNT_TRANSFER_CODE_REQUEST");
  game.ExpectError("Failed to get an account transfer code");
  game.gateway.Next<RPC_ACCOUNT_TRANSFER_CODE_REQUEST>(Mishap::Refused());
  UIAccountTransferGuide::Show().Forget();
  game.Await<UIAppUpdate>();
  EXPECT_FALSE(UI::Exists<UIAccountTransferGuide>());
}

class TestAuthentication final : public IPublisherAuthentication {
 public:
  bool IsFeatureAvailable() const override { return true; }
  void SetDelegate(bool) override {}
  void Login(LoginDone done) override {
    is_logged_in = !error;
    done({"user", "auth code"}, error);
  }
  void Logout() override { is_logged_in = false; }
  bool IsLoggedIn() const override { return is_logged_in; }
  std::optional<std::string> UserId() const override { return "user"; }

  std::optional<PublisherError> error;
  bool is_logged_in = false;
};

TEST(PublisherSignIn, TellsCancelsFromErrorsAndKeepsItsTokenUntilItIsRevoked) {
  PlayedGame game({.with_server = true});
  game.ExpectError("RPC_SIWA");
  game.ExpectError("3 attempts failed");
  TestAuthentication sdk;
  AppleSignInIOSViaPKIT apple(
      sdk, [] { return true; },
      std::make_shared<AppleSignInManagementAPI>(*game.root().server_api, G::GetEngineTime, true));
  for (const auto& [code, expected] : {std::pair{999, SignInStatus::Error},
                                       {1000, SignInStatus::Cancelled},
                                       {1001, SignInStatus::Cancelled},
                                       {1002, SignInStatus::Error}}) {
    sdk.error = PublisherError{code, "no"};
    SignInStatus status = SignInStatus::Success;
    apple.SignIn([&](const SignInNetwork::Result& result) { status = result.status; });
    EXPECT_EQ(status, expected) << code;
  }

  sdk.error.reset();
  game.gateway.Next<RPC_SIWA_GET_REFRESH_TOKEN>(Mishap::Refused(), 2);
  apple.SignIn(nullptr);
  game.Step(2);
  game.gateway.Next<RPC_SIWA_REVOKE_ACCESS>(Mishap::Refused(), 3);
  EXPECT_FALSE(Awaited(game, apple.RevokeAppleIDAccess()));
  EXPECT_FALSE(apple.IsSignedIn());
  EXPECT_TRUE(Awaited(game, apple.RevokeAppleIDAccess()));
  EXPECT_EQ(game.gateway.Received<RPC_SIWA_REVOKE_ACCESS>().back()->req.siwa_refresh_token,
            IdentityService::REFRESH_TOKEN);
  EXPECT_FALSE(Awaited(game, apple.RevokeAppleIDAccess())) << "the token is gone";
}

TEST(PublisherSignIn, EndsWhenThePlayerStartsFromScratch) {
  TestAuthentication sdk;
  sdk.is_logged_in = true;
  PlayedGame game({.before_start = [&](PlayedGame& game) { game.Set(PublisherAccounts::pinefield, &sdk); }});
  game.root().ResetProgressAndRestart(false);
  EXPECT_FALSE(sdk.IsLoggedIn());
}

TEST(SignInFake, IsDeclinedWhenAnotherMessageTakesThePlaceOfItsQuestion) {
  PlayedGame game;
  game.ComeHome();
  AppleSignInFake apple;
  std::vector<SignInStatus> answers;
  const auto tell = [&](const SignInNetwork::Result& result) { answers.push_back(result.status); };
  apple.SignIn(tell);
  UIMessage::Show("", "", "OK");
  game.Step(2);
  EXPECT_EQ(answers, std::vector{SignInStatus::Error});
  game.ComeHome();
  apple.SignIn(tell);
  game.Step(1);
  game.Press("green_btn");
  game.Step(2);
  EXPECT_EQ(answers, (std::vector{SignInStatus::Error, SignInStatus::Success}));
}

TEST(Showcase, CountsWhatIsNewUntilItIsPresented) {
  struct TestShowcase final : IPublisherShowcase {
    void SetDelegate(std::function<void(std::int32_t)> given) override { report = std::move(given); }
    void Present(std::function<void()> on_presented) override { on_presented(); }
    std::function<void(std::int32_t)> report;
  } sdk;
  PlayedGame game;
  game.Set(PublisherAccounts::showcase, &sdk);
  bool is_ready = false;
  PKITShowcaseDelegate showcase([&] { return is_ready; }, *game.root().limits, G::GetTimeStamp);
  showcase.Show([] { ADD_FAILURE() << "it is not ready"; });
  is_ready = true;
  game.Step(0.1f);
  sdk.report(3);
  sdk.report(2);
  EXPECT_EQ(showcase.GetNewContentAmount(), 5u);
  showcase.Show(nullptr);
  EXPECT_EQ(showcase.GetNewContentAmount(), 0u);
}

TEST(Terms, AreAcceptedByTheButtonAlone) {
  PlayedGame game({.knows_everything = true});
  game.ComeHome();
  std::string answers;
  const auto show = [&](UISignUpDialogType type) -> UISignUpDialog& {
    UISignUpDialog::Show(
        {}, [&] { answers += "yes;"; }, [&] { answers += "no;"; }, type);
    return game.Await<UISignUpDialog>();
  };
  show(UISignUpDialogType::oldies).CloseSelf();
  game.Step(1);
  show(UISignUpDialogType::newbies);
  game.Tap(Vec2{8, 8});
  game.Press("green_btn");
  game.Step(1);
  EXPECT_EQ(answers, "no;yes;");
}

}  // namespace

}  // namespace game
