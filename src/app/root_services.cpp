// The root does small services for the features here: the social network, and what follows from news, gifts and items.
#include <algorithm>

#include "account/covered_screen.h"
#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network.h"
#include "account/social/ui_facebook_login_reward_presentation.h"
#include "analytics/ab/environments.h"
#include "analytics/game_analytics.h"
#include "analytics/mobile_backend.h"
#include "analytics/remote_switch.h"
#include "app/root.h"
#include "common/exception_handling.h"
#include "common/l.h"
#include "common/platform.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/log.h"
#include "engine/base/log.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/view/ui_m3.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/inventory_hooks.h"
#include "records/analytics/reward_events.h"
#include "records/analytics/social_events.h"
#include "records/net/service_calls.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "services/deeplinks/deeplink_retriever.h"
#include "services/notifications/notifications_utility.h"
#include "shop/billing/billing.h"
#include "ui/dialogs/ui_maintenance.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene_context.h"

namespace game {

bool Root::FacebookIsConnected() const {
  const FacebookNetwork* const network = facebook();
  return network && network->IsLoggedIn();
}

void Root::FacebookLogout() {
  if (FacebookNetwork* const network = facebook()) network->LogOut();
}

void Root::FacebookLogin(std::function<void(SignInStatus)> done) {
  FacebookNetwork* const network = facebook();
  if (!network) return done(RequestStatus::Error);
  network->Login([done = std::move(done)](RequestStatus status) {
    if (status == RequestStatus::Success) return FinishFacebookLogin(done).Forget();
    if (status == RequestStatus::Error) UIMaintenance::ShowNetworkError();
    done(status);
  });
}

// The reward is for players who go on with their own game.
Task<void> Root::FinishFacebookLogin(std::function<void(SignInStatus)> done) {
  Root& root = Get();
  const auto goes_on = std::make_shared<bool>(false);
  const std::function<void()> on_continue = [goes_on] { *goes_on = true; };
  CoveredScreen::Cover();  // the button that led here would log out again
  const auto result =
      co_await root.CheckIdentityConflict(EnumClientIdentity::FB, root.facebook()->GetId(), on_continue);
  CoveredScreen::Uncover();
  if (!result.IsOk()) {
    if (!result.IsConflict()) root.FacebookLogout();
    if (result.rpc_error) UIMaintenance::ShowNetworkError();
    done(RequestStatus::Error);
    co_return;
  }
  done(RequestStatus::Success);
  if (*goes_on && root.facebook_login_reward) root.facebook_login_reward->TryClaimReward();
}

void Root::OnSocnetEvent(INetwork&, LoginEvent event) {
  if (event == LoginEvent::NetworkInitialized && deeplink_retriever) deeplink_retriever->FetchFacebookDeeplink();
}

// The save is written at once: only a login pays the reward, and a player whose game is killed now stays logged in.
void Root::OnFacebookLoginRewardClaimed(const SettledItems& items) {
  Get().SaveStateLocal();
  UIFacebookLoginRewardPresentation::Show(items, L::T("Твоя награда"), L::T("Монеты за подключение аккаунта Facebook"));
}

void Root::FirebaseInit() {
  if (!Platform::UsesFirebase() || !MobileBackend::sdk) return UseRemoteSwitch(std::make_unique<MockRemoteSwitch>());
  Log::InfoSafe("Setting up the mobile backend");
  firebase_messaging_init_completed = false;
  MobileBackend::sdk->CheckAndFixDependencies([this](const std::string& missing) {
    main_thread_dispatcher->Add([this, missing] {
      try {
        OnFirebaseChecked(missing);
      } catch (const std::exception& error) {
        Report(LogKind::Exception, "FirebaseInit: '" + std::string(error.what()) + "'");
      }
    });
  });
}

void Root::OnFirebaseChecked(const std::string& missing) {
  if (!missing.empty()) {
    Log::ErrorSafe("The mobile backend can't be used: " + missing);
    return UseRemoteSwitch(std::make_unique<MockRemoteSwitch>());
  }
  Log::InfoSafe("The mobile backend is ready");
  firebase = MobileBackend::sdk.get();
  if (!Platform::IsiOS() || NotificationsUtility::IsIOSNotificationsConsentGranted()) FirebaseMessagingInit();
  ExceptionHandling::UpdateCrashReportingMetadata();
  UseRemoteSwitch(std::make_unique<CloudRemoteSwitchFirebase>(firebase->RemoteConfig()));
}

void Root::FirebaseMessagingInit() {
  if (firebase_messaging_init_completed) return;
  Log::InfoSafe("Setting up push messages");
  messaging_handlers.clear();
  messaging_handlers.push_back(
      firebase->OnTokenReceived.Subscribe([this](const std::string& token) { OnFirebaseDeviceTokenReceived(token); }));
  messaging_handlers.push_back(firebase->OnMessageReceived.Subscribe(OnFirebaseMessageReceived));
  firebase_messaging_init_completed = true;
}

void Root::OnFirebaseDeviceTokenReceived(const std::string& token) {
  device_push_token = token;
  NotificationsUtility::RegisterDevicePushTokenWhenPossible(token);
}

// The old switch goes last, when nobody asks it any more.
void Root::UseRemoteSwitch(std::unique_ptr<IRemoteSwitch> remote) {
  ab_testing_env->SetSwitch(*remote);
  m3_levels->SetSwitch(*remote);
  remote_switch = std::move(remote);
  remote_switch->Sync();
}

void Root::LogErrorRemoteWithStack(const std::string& message) {
  Log::ErrorRemoteWithStack(message);
}

// Some items do something when the player gets them. What was saved with the item lacks that, so it is saved anew.
void Root::HandleBoosters(const EventsSystem<InventoryEvent>::Payload& event) {
  if (event.e.op != InventoryOp::Added) return;
  const auto* const item = conf->Find<ProtoScriptedItem>(event.e.proto_id);
  if (!item) return;
  constexpr std::int64_t MOST = 10'000;  // the servers may name any number
  for (std::int64_t i = 0; i < std::min(event.e.amount, MOST); ++i) script_tasks->Add(item->on_pickup);
  script_tasks->Add(MakeNode<SysScript::DelegateExecOnce>([this] { SaveStateLocal(); }));
}

void Root::GrantNewsletterReward(const std::vector<ItemAmount>& items) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEvent<EventNewsletterReward>());
  player_inventory->Add(Inventory::OpenBoosterBoxIfExists(items, *conf));
  GameAnalytics::EventCommit();
}

void Root::TrackReceivedGifts(std::int32_t amount) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEvent<EventClubReceiveGift>());
  player_inventory->Add(EnumStock::CLUB_GIFT, amount);
  GameAnalytics::EventCommit();
}

// Mini-events take part in what may ask for the player's attention.
void Root::OnMesaStarted(MesaBase&, bool) {
  if (competitive_activities_starting_limiter) competitive_activities_starting_limiter->Consider(*mesa_manager);
}

void Root::OnMesaFinished(MesaBase&) {
  if (competitive_activities_starting_limiter) competitive_activities_starting_limiter->Consider(*mesa_manager);
}

Task<void> Root::SendM3ReplayToServer(UIM3& ui, bool is_win) {
  const auto replay = ui.m3_recorder ? ui.m3_recorder->GetReplayInfo() : std::nullopt;
  if (!replay) co_return;
  RPC_SEND_M3_REPLAY call;
  call.req.is_win = is_win;
  call.req.replay = replay->GetData();
  call.req.level_id = ui.m3->conf_level.id;
  co_await server_api->Call(call, 3);
}

bool Root::IsInLocation() const {
  return location_context && location_context->IsInLocation();
}
bool Root::IsInTheatre() const {
  return IsInLocation() && location_context->current_location()->IsTheatre();
}

}  // namespace game
