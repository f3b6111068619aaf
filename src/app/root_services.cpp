// Small services that the root does for the features: the social network, and what follows from news, gifts and items.
#include "account/accounts.h"
#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/remote_switch.h"
#include "app/root.h"
#include "core/log.h"
#include "match3/sim/smart_recorder.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory.h"
#include "records/analytics/reward_events.h"
#include "records/net/service_calls.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "services/publisher.h"
#include "ui/ui_maintenance.h"
#include "world/world_scene_context.h"

namespace game {

bool Root::FacebookIsConnected() const {
  const FacebookNetwork* const network = socnet ? socnet->GetFacebook() : nullptr;
  return network && network->IsLoggedIn();
}

void Root::FacebookLogout() {
  if (FacebookNetwork* const network = socnet ? socnet->GetFacebook() : nullptr) network->LogOut();
}

void Root::FacebookLogin(std::function<void(SignInStatus)> done) {
  FacebookNetwork* const network = socnet ? socnet->GetFacebook() : nullptr;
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
  const auto result = co_await root.CheckIdentityConflict(EnumClientIdentity::FB, root.socnet->GetFacebook()->GetId(), on_continue);
  if (!result.IsOk()) {
    if (!result.IsConflict()) root.FacebookLogout();
    if (result.rpc_error) UIMaintenance::ShowNetworkError();
    done(RequestStatus::Error);
    co_return;
  }
  done(RequestStatus::Success);
  if (*goes_on && root.facebook_login_reward) root.facebook_login_reward->TryClaimReward();
}

void Root::OnSocnetEvent(FacebookNetwork&, LoginEvent event) {
  if (event == LoginEvent::NetworkInitialized && deeplink_retriever) deeplink_retriever->FetchFacebookDeeplink();
}

// stub: the mobile backend, with its switches and push messages. Without it every switch has its default.
void Root::FirebaseInit() {
  ab_testing_env->remote_switch = remote_switch.Get();
  remote_switch->Sync();
}

// Some items do something when the player gets them.
void Root::HandleBoosters(const EventsSystem<InventoryEvent>::Payload& event) {
  if (event.e.op != InventoryOp::Added) return;
  const auto* const item = conf->Find<ProtoScriptedItem>(event.e.proto_id);
  if (!item) return;
  for (std::int64_t i = 0; i < event.e.amount; ++i) script_tasks->Add(item->on_pickup);
}

void Root::GrantNewsletterReward(const std::vector<ItemAmount>& items) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEvent<EventNewsletterReward>());
  static_cast<IInventory&>(*player_inventory).Add(items);
  GameAnalytics::EventCommit();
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

bool Root::IsInLocation() const { return location_context && location_context->IsInLocation(); }
bool Root::IsInTheatre() const { return IsInLocation() && location_context->IsInTheatre(); }

}  // namespace game
