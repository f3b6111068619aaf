// StatsUtil tells what reports say about the player and the device. Events come before the game's managers do, so every
// question has an answer at any time: the last known one, which the preferences keep, or else 0 or an empty text.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "analytics/user_metrics.h"
#include "common/g.h"
#include "core/pref.h"
#include "engine/base/error.h"
#include "progression/conf_type_check.h"
#include "records/analytics/level_events.h"
#include "records/analytics/settings.h"
#include "records/analytics/window_kinds_enums.h"
#include "records/save/tracking_enums.h"
#include "save/configs.h"

namespace game {

class Billing;
class M3GameSession;
class UserDossier;
struct EventQuestCompleteTask;

class StatsUtil {
 public:
  // Metrics
  static void ProvideMetrics(UserMetrics metrics, UserSegmentation segmentation);
  static void WithdrawMetrics();  // before the levels go that they read
  static bool MetricsAreReady() { return metrics && segmentation; }
  static std::int32_t GetMetric(EnumAnalyticsUserMetric metric);  // -1: never known
  static std::uint32_t GetMetricUint(EnumAnalyticsUserMetric metric);
  static std::string GetCohortLabel(EnumAnalyticsUserMetric metric);
  static std::string GetCohortLabel(EnumAnalyticsUserMetric metric, double value);

  // The player and the device
  static std::uint32_t GetTimeStamp() { return G::time_stamp(); }
  static std::uint32_t GetInGamePlayerId();
  static const std::string& GetUserId();
  static std::string GetExecutableInfo() { return {}; }
  static std::uint32_t GetRegTime();
  static std::uint32_t GetDailySessionsCount();
  static std::uint32_t GetGameStartTime();
  static std::uint32_t GetGameStopTime();
  static std::int32_t GetSessionNumber();
  static std::int32_t GetCurrentScreen();
  static void SetScreen(EnumScreenFunnel screen);
  static EnumQAUserRole GetQARole();
  static bool IsQAUser() { return GetQARole() == EnumQAUserRole::QATester; }
  static std::int32_t GetM3ABTestAudienceTag();
  static std::int32_t PlayerInClub();
  static std::int32_t GetPlayerClubMembers();
  static std::string GetPlayerAdSegment();
  static EnumRaceMarker GetPlayerDerbyRaceMarker();
  static std::int32_t GetPlayerCohort();  // by whether, and how lately, the player paid or began
  static EnumUserAcquisitionCohort GetUserAcquisitionCohort();
  static EnumUserAcquisitionKind GetUserAcquisitionKind();
  static std::string GetUserAcquisitionCampaign();

  // Billing
  static void SetBilling(const Billing* its_billing) { billing = its_billing; }
  static void SetBillingUser(const UserDossier* user) { billing_user = user; }
  static std::string GetCurrencyCode();  // both of at most 16 letters
  static std::string GetCountryCode();
  static std::uint8_t GetRFMCategory();
  static std::uint32_t GetBillingTableGrade();
  static std::uint32_t GetPaidCurrencyAmount();
  static std::uint32_t GetBonusCurrencyAmount();
  static bool IsMoneyCurrency(const std::vector<AnalyticsResource>& resources);

  // Levels and records
  static const ConfBase* ConfFind(std::uint32_t id) { return configs ? configs->Find<ConfBase>(id) : nullptr; }
  static const ConfBase& Conf(std::uint32_t id);  // throws where ConfFind has none
  static std::string GetResourceName(const ConfBase* record);
  static std::string GetResourceName(std::uint32_t id) { return GetResourceName(ConfFind(id)); }
  static std::string GetBillingTableName(std::uint32_t table_id);
  static std::string GetM3SequenceName(std::uint32_t sequence_id);
  static std::uint32_t GetMainPlaythroughM3LevelNumber();
  static std::uint32_t GetM3MainSequenceId();
  static M3GameSession* GetActiveM3Session();       // none between levels
  static AnalyticsM3Level GetCurrentM3LevelInfo();  // of the level that is played, or would be next
  static bool IsBonusLevel();
  static std::string GetLastQuestTaskName();
  static std::uint32_t GetStartingBoostersAmount();
  static std::uint32_t GetInstantBoostersAmount();
  static ConfTypeCheck TypeNameListToTypeCheck(const std::vector<std::string>& names);  // unknown ones are left out

  // Events
  static void UpdateOffer(EnumUpdateOfferAction action);
  static void UI(std::string_view window, const std::string& layout, std::int32_t ab_group);

  // ToAdOptimizationEvent gives the names under which advertisers are told of a few milestones.
  static std::optional<std::string> ToAdOptimizationEvent(const EventM3LevelFinished& event);
  static std::optional<std::string> ToAdOptimizationEvent(const EventQuestCompleteTask& event);

  // Hooks for developers' builds.
  static void Msg(std::string_view /*text*/) {}
  static void ValidateEventSpecialOfferPurchase(const AnalyticsEvent& /*event*/) {}

  static void Clear();  // forgets all that it has borrowed from the root

  inline static Configs* configs = nullptr;
  inline static std::uint32_t billing_table_id = 0;  // the one that was built last
  inline static PrefString advertising_id{"StatsUtil_AdvertisingId"};
  inline static PrefString conf_bundle_version{"StatsUtil_ConfBundleVersion"};

 private:
  static LevelSequence* MainPlaythrough() { return metrics ? metrics->main_playthrough() : nullptr; }

  inline static std::optional<UserMetrics> metrics;
  inline static std::optional<UserSegmentation> segmentation;
  inline static const Billing* billing = nullptr;
  inline static const UserDossier* billing_user = nullptr;
};

}  // namespace game
