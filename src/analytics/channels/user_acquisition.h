// Origin of the player: by which campaign the player came to the game, paid for or not, and what the campaign was
// bought for. It is found out once and kept on the device.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/time/time_utils.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/net/states_enums.h"

namespace game {

class AppsFlyerBridge;
class ServerAPI;

namespace UserAcquisitionUtils {

EnumUserAcquisitionCohort GetCohortByAdCampaign(std::string_view campaign);
EnumUserAcquisitionKind GetGenericKind(EnumUserAcquisitionCohort cohort);
bool IsUnknown(EnumUserAcquisitionCohort cohort);

}  // namespace UserAcquisitionUtils

// UACohortInfo keeps what is known in the preferences.
struct UACohortInfo {
  static EnumUserAcquisitionCohort GetCohort();
  static void SetCohort(EnumUserAcquisitionCohort cohort);
  static EnumUserAcquisitionKind GetKind();  // that of the cohort, unless one was set
  static void SetKind(EnumUserAcquisitionKind kind);
  static std::string GetCampaign();
  static void SetCampaign(std::string_view campaign);
};

struct UACampaign {
  std::string name;
  EnumUserAcquisitionKind kind = EnumUserAcquisitionKind::Unknown;
  EnumUserAcquisitionCohort cohort = EnumUserAcquisitionCohort::UnknownPending;
};

class IUACampaignRequest {
 public:
  virtual ~IUACampaignRequest() = default;
  virtual Task<std::optional<UACampaign>> RequestUACampaign() = 0;  // none: not to be had now
};

class UAAttributionServerSide final : public IUACampaignRequest {
 public:
  explicit UAAttributionServerSide(ServerAPI& server_api) : server_api(server_api) {}
  Task<std::optional<UACampaign>> RequestUACampaign() override;

 private:
  ServerAPI& server_api;
};

// UAAttributionAppsFlyer answers with what the attribution service has told, and asks the servers as long as it has
// told nothing.
class UAAttributionAppsFlyer final : public IUACampaignRequest {
 public:
  UAAttributionAppsFlyer(AppsFlyerBridge& bridge, std::unique_ptr<IUACampaignRequest> postback_attribution);
  Task<std::optional<UACampaign>> RequestUACampaign() override;

 private:
  static void OnAppsFlyerConversionData(const std::string& json);

  const std::unique_ptr<IUACampaignRequest> postback_attribution;
  Subscription conversion_data;
};

// UAInfoProvider asks again and again until the cohort is known.
class UAInfoProvider {
 public:
  UAInfoProvider(std::unique_ptr<IUACampaignRequest> poller, std::function<std::uint32_t()> GetTimeStamp)
      : poller(std::move(poller)), GetTimeStamp(std::move(GetTimeStamp)) {}
  ~UAInfoProvider() { polling.Cancel(); }

  void Tick();

 private:
  Task<void> Poll();
  static void OnCampaignPolled(const UACampaign& campaign);

  const std::unique_ptr<IUACampaignRequest> poller;
  const std::function<std::uint32_t()> GetTimeStamp;
  TimeIntervalFlag polling_interval{30};
  Task<void> polling;
};

}  // namespace game
