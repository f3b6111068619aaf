// The gateways of the features, each a client of its own: calls to different ones don't wait for each other.
#pragma once

#include "common/settings.h"
#include "net/simple_server_api.h"

namespace game {

template <std::string& gateway_url, int timeout = 3>
class FeatureAPI : public SimpleServerAPI {
 public:
  FeatureAPI(ServerAPI& server_api, HttpClient::Clock get_time, bool use_server)
      : SimpleServerAPI(gateway_url, server_api, std::move(get_time), use_server, timeout) {}
};

class MesaAPI : public FeatureAPI<Settings::MESA_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class TmntAPI : public FeatureAPI<Settings::TMNT_GATEWAY, 8> {
  using FeatureAPI::FeatureAPI;
};
class RainbowRushAPI : public FeatureAPI<Settings::RUSH_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class RegattaAPI : public FeatureAPI<Settings::REGATTA_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class M3LevelTestingSystemAPI : public FeatureAPI<Settings::LEVEL_TESTING_SYSTEM_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class PushAPI : public FeatureAPI<Settings::PUSH_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class GvntAPI : public FeatureAPI<Settings::GVNT_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class DailyQuestsAPI : public FeatureAPI<Settings::DAILY_QUESTS_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class AccountDeletingAPI : public FeatureAPI<Settings::ACCOUNT_DELETING_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
class AppleSignInManagementAPI : public FeatureAPI<Settings::SIWA_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};

using IBattlePassAPI = ISimpleServerAPI;
class BattlePassAPI : public FeatureAPI<Settings::BATTLE_PASS_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
using IUpdateOfferServerAPI = ISimpleServerAPI;
class UpdateOfferServerAPI : public FeatureAPI<Settings::UPDATE_OFFER_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};
using IDerbyAPI = ISimpleServerAPI;
class DerbyAPI : public FeatureAPI<Settings::RACE_GATEWAY> {
  using FeatureAPI::FeatureAPI;
};

}  // namespace game
