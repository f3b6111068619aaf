/*
 * Gathers facts about the player from the root's managers, the billing objects and the metrics,
 * any of which may be absent when a report is made. Simple questions go through FromRoot and fall
 * back to a neutral value. Those whose answer should outlast a manager go through LastKnown, which
 * writes a known value to the preferences and reads it back when there is none. ProvideMetrics has
 * to come before cohort labels and main level questions get live answers, and WithdrawMetrics or
 * Clear returns them to the fallbacks. The events built here leave through GameAnalytics.
 */
#include "analytics/stats_util.h"

#include <algorithm>

#include "account/profile/player_profile.h"
#include "analytics/ab/audience_tagging.h"
#include "analytics/analytics_extensions.h"
#include "analytics/channels/user_acquisition.h"
#include "analytics/game_analytics.h"
#include "analytics/measurements/lifetime_tracker.h"
#include "clubs/clubs_hub.h"
#include "common/settings.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/device/device_id.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory_hooks.h"
#include "progression/record_names.h"
#include "records/match3/boosters.h"
#include "records/match3/rules.h"
#include "records/registry.h"
#include "save/game_data.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/billing/billing.h"
#include "shop/offers.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"

namespace game {
namespace {

constexpr std::int32_t DEFAULT_MAIN_SEQUENCE_ID = 216969754;
// Seven days. GetPlayerCohort counts a payment or registration of exactly this age as recent.
constexpr std::int64_t RECENT_SECONDS = 604800;

constexpr std::uint32_t ad_optimization_levels_of_interest[] = {21, 26, 30, 52, 150, 200, 300, 381, 385};
// The first text is matched with the quest's strid, the second is sent after "story_".
constexpr std::pair<std::string_view, const char*> ad_optimization_quests_of_interest[] = {
    {"@quest/01/part_03/01/03_01_000_new_chapter", "start_part_03"},
    {"@quest/01/part_04/01/04_01_000_new_chapter", "start_part_04"},
};

// FromRoot gives one of the root's managers; none outside of the game, and while it is not there.
template <class T>
T* FromRoot(Owned<T> G::*field) {
  // The result may be null even when the root exists, as the field itself can be empty, so callers
  // check it in either case.
  return G::self ? (G::self->*field).Get() : nullptr;
}

// LastKnown keeps what is known now for the times when it isn't.
std::int32_t LastKnown(std::string_view key, std::optional<std::int32_t> now, std::int32_t otherwise = 0) {
  Preferences& store = Preferences::Get();
  // Writing is skipped when the store would already answer the same. A value equal to the fallback
  // is therefore not written while the key is unset: level 1 with a fallback of 1 leaves no trace.
  // For this reason a key must be used with one and the same fallback.
  if (now && store.GetInt(key, otherwise) != *now) store.SetInt(key, *now);
  return now ? *now : store.GetInt(key, otherwise);
}

const ClubsHub* ClubsOnceChecked() {
  const ClubsHub* const hub = FromRoot(&G::clubs_hub);
  // Before the check, a missing last_club would not mean that the player has no club. Returning
  // null makes the callers use the stored answer instead of overwriting it with 0.
  return hub && hub->my_last_club_has_been_checked ? hub : nullptr;
}

// May be the champions' sequence instead of the main one, which is why the tournaments are needed
// too. Null if either is missing or there is no main sequence yet.
LevelSequence* SequenceToPlayNext() {
  LevelSequenceManager* const levels = FromRoot(&G::m3_levels);
  const TmntHub* const tournaments = FromRoot(&G::tmnt_hub);
  if (!levels || !levels->HasMainSequence() || !tournaments) return nullptr;
  return UITmntHelper::GetMainOrChampsSequence(*tournaments, *levels);
}

// The argument selects which list of the rules is summed, so starting and instant boosters share
// this code. Ids without a booster record and burning boosters add nothing.
std::uint32_t AmountOfBoosters(std::vector<std::uint32_t> M3ConfRules::*list) {
  const Inventory* const inventory = FromRoot(&G::player_inventory);
  if (!inventory || !StatsUtil::configs) return 0;
  std::int64_t sum = 0;
  for (const std::uint32_t id : StatsUtil::configs->Get<M3ConfRules>("@m3/rules").*list)
    if (const auto* booster = StatsUtil::configs->Find<M3ConfBooster>(id); booster && !booster->is_burning)
      sum += inventory->GetTotalAmount(id);
  return std::uint32_t(sum);
}

}  // namespace

void StatsUtil::ProvideMetrics(UserMetrics its_metrics, UserSegmentation its_segmentation) {
  // Both are set and reset together, since MetricsAreReady asks for both. A second call replaces
  // the earlier pair.
  metrics.emplace(its_metrics);
  segmentation.emplace(its_segmentation);
}

void StatsUtil::WithdrawMetrics() {
  metrics.reset();
  segmentation.reset();
}

// The values in the preferences stay, so questions that go through LastKnown keep their last
// answers after this.
void StatsUtil::Clear() {
  WithdrawMetrics();
  configs = nullptr;
  billing = nullptr;
  billing_user = nullptr;
  billing_table_id = 0;
}

std::int32_t StatsUtil::GetMetric(EnumAnalyticsUserMetric metric) {
  // Each metric has its own key. A metric that gives no value now, though the metrics are there,
  // also falls back to the stored one.
  return LastKnown("StatsUtil_Metric_" + StatsName(metric), metrics ? metrics->GetValue(metric) : std::nullopt, -1);
}

std::uint32_t StatsUtil::GetMetricUint(EnumAnalyticsUserMetric metric) {
  // Turns the -1 of a metric that was never known into 0; a plain cast would make it 4294967295.
  // Callers can't tell it from a real 0.
  return std::uint32_t(std::max(GetMetric(metric), 0));
}

std::string StatsUtil::GetCohortLabel(EnumAnalyticsUserMetric metric) {
  return GetCohortLabel(metric, GetMetric(metric));
}

std::string StatsUtil::GetCohortLabel(EnumAnalyticsUserMetric metric, double value) {
  return segmentation ? segmentation->GetCohortLabel(metric, value) : "default";
}

std::uint32_t StatsUtil::GetInGamePlayerId() {
  std::optional<std::int32_t> id;
  // An id of 0 counts as not known yet, so it doesn't overwrite the stored one. Ids above
  // 2147483647 are kept as negative numbers, and the cast back restores them: 3000000000 is stored
  // as -1294967296.
  if (const GameData* const save = FromRoot(&G::game_data); save && save->PLAYER_ID() != 0) id = save->PLAYER_ID();
  return std::uint32_t(LastKnown("StatsUtil_LastPlayerId", id));
}

const std::string& StatsUtil::GetUserId() {
  return DeviceId();
}

std::uint32_t StatsUtil::GetRegTime() {
  const PlayerProfile* const profile = FromRoot(&G::player_profile);
  // Without a profile this is 0, which GetPlayerCohort takes as a newcomer.
  return profile ? profile->reg_stamp : 0;
}

std::uint32_t StatsUtil::GetDailySessionsCount() {
  SessionsCounter* const counter = FromRoot(&G::daily_sessions_counter);
  return counter ? counter->Get() : 0;
}

std::uint32_t StatsUtil::GetGameStartTime() {
  return G::self ? G::self->game_start_time : 0;
}

std::uint32_t StatsUtil::GetGameStopTime() {
  return G::self && G::self->game_stop_time ? G::self->game_stop_time->value : 0;
}

std::int32_t StatsUtil::GetSessionNumber() {
  const PlayerLifetimeTracker* const lifetime = FromRoot(&G::lifetime);
  return lifetime ? lifetime->GetSessionNumber() : 0;
}

std::int32_t StatsUtil::GetCurrentScreen() {
  const PlayerLifetimeTracker* const lifetime = FromRoot(&G::lifetime);
  return lifetime ? std::int32_t(lifetime->GetCurrentScreen()) : 0;
}

void StatsUtil::SetScreen(EnumScreenFunnel screen) {
  if (PlayerLifetimeTracker* const lifetime = FromRoot(&G::lifetime)) lifetime->SetScreen(screen);
}

EnumQAUserRole StatsUtil::GetQARole() {
  const PlayerProfile* const profile = FromRoot(&G::player_profile);
  // The cached role stands in until the profile exists, so IsQAUser can answer early as well.
  return profile ? profile->qa_role : PlayerProfile::QARoleGetCached();
}

std::int32_t StatsUtil::GetM3ABTestAudienceTag() {
  std::optional<std::int32_t> tag;
  // Until the save is loaded there is nobody to ask, which doesn't mean that the player has no audience.
  if (const auto* const tagging = FromRoot(&G::ab_audience_tagging); tagging && tagging->HasSources())
    tag = std::int32_t(tagging->GetAudienceTag());
  return LastKnown("StatsUtil_M3AudienceTag", tag);
}

std::int32_t StatsUtil::PlayerInClub() {
  std::optional<std::int32_t> is_member;
  // Once the hub has checked, having no club is knowledge too: the 0 replaces a stored 1 when the
  // player has left.
  if (const ClubsHub* const hub = ClubsOnceChecked()) is_member = hub->last_club ? 1 : 0;
  return LastKnown("StatsUtil_LastPlayerClub", is_member);
}

std::int32_t StatsUtil::GetPlayerClubMembers() {
  std::optional<std::int32_t> members;
  if (const ClubsHub* const hub = ClubsOnceChecked()) members = hub->last_club ? hub->last_club->members : 0;
  return LastKnown("StatsUtil_LastPlayerClubMembers", members);
}

std::string StatsUtil::GetPlayerAdSegment() {
  const RewardedAdsProvider* const ads = FromRoot(&G::rewarded_ads);
  return ads ? ads->GetPlayerAdSegment() : "";
}

EnumRaceMarker StatsUtil::GetPlayerDerbyRaceMarker() {
  const DerbyHub* const hub = FromRoot(&G::derby_hub);
  // Undefined means that no derby is running or that the hub is absent, as distinct from a running
  // derby in which the player has no race.
  if (!hub || !hub->HasActive()) return EnumRaceMarker::Undefined;
  return hub->FindActiveRace() ? EnumRaceMarker::HasActiveRace : EnumRaceMarker::NoActiveRace;
}

std::int32_t StatsUtil::GetPlayerCohort() {
  enum : std::int32_t { Newcomer = 1, NonPayer = 3, RecentPayer = 4, FormerPayer = 6 };
  // Payments are looked at first, so a payer is not classed by registration, however new. One who
  // paid 8 days ago, 691200 seconds, is a FormerPayer (6).
  if (const UserRFM* const payments = FromRoot(&G::billing_user_stats); payments && payments->GetGrossPaymentsSum())
    return payments->GetTimeSinceMostRecentPayment() <= RECENT_SECONDS ? RecentPayer : FormerPayer;
  const std::uint32_t registered = GetRegTime();
  // The subtraction is done in 64 bits because the device's clock may lie behind the registration.
  // With 100 now and 200 registered it gives -100 and Newcomer, where unsigned arithmetic would
  // give over four billion and NonPayer.
  return registered == 0 || std::int64_t{GetTimeStamp()} - registered <= RECENT_SECONDS ? Newcomer : NonPayer;
}

EnumUserAcquisitionCohort StatsUtil::GetUserAcquisitionCohort() {
  return UACohortInfo::GetCohort();
}

EnumUserAcquisitionKind StatsUtil::GetUserAcquisitionKind() {
  return UACohortInfo::GetKind();
}

std::string StatsUtil::GetUserAcquisitionCampaign() {
  return UACohortInfo::GetCampaign();
}

std::string StatsUtil::GetCurrencyCode() {
  return billing_user ? Truncate(billing_user->currency->GetUserCurrency(), 16) : "";
}

std::string StatsUtil::GetCountryCode() {
  // The forced code wins over the billing user's country and works without a billing user.
  if (!Settings::FORCE_COUNTRY_CODE.empty()) return Settings::FORCE_COUNTRY_CODE;
  return billing_user ? Truncate(billing_user->geo->GetUserCountry(), 16) : "";
}

std::uint8_t StatsUtil::GetRFMCategory() {
  const UserRFM* const payments = FromRoot(&G::billing_user_stats);
  return payments ? std::uint8_t(payments->GetCategory()) : 0;
}

std::uint32_t StatsUtil::GetBillingTableGrade() {
  return billing ? std::uint32_t(billing->offers->GetTableGrade()) : 0;
}

std::uint32_t StatsUtil::GetPaidCurrencyAmount() {
  const InventoryPaidStockPair* const coins = FromRoot(&G::paid_coins);
  return coins ? std::uint32_t(coins->GetPaidAmount()) : 0;
}

std::uint32_t StatsUtil::GetBonusCurrencyAmount() {
  const InventoryPaidStockPair* const coins = FromRoot(&G::paid_coins);
  // The bonus part can come out below zero. It is raised to 0 before the cast, which would turn
  // -20 into 4294967276.
  return coins ? std::uint32_t(std::max<std::int64_t>(coins->GetBonusAmount(*G::self->player_inventory), 0)) : 0;
}

bool StatsUtil::IsMoneyCurrency(const std::vector<AnalyticsResource>& resources) {
  return std::ranges::any_of(resources, AnalyticsExtensions::IsMoney);
}

const ConfBase& StatsUtil::Conf(std::uint32_t id) {
  // Having no configs at all ends in the same error as an unknown id, as ConfFind gives null for
  // both.
  if (const ConfBase* record = ConfFind(id)) return *record;
  throw Error("Invalid config: " + std::to_string(id));
}

std::string StatsUtil::GetResourceName(const ConfBase* record) {
  // The name becomes one part of a path whose parts are divided by slashes, so its own are
  // replaced: "a/b" becomes "a_b" and the number of parts stays fixed.
  return record ? ReplaceAll(StatsAlias(record), "/", "_") : "???";
}

std::string StatsUtil::GetBillingTableName(std::uint32_t table_id) {
  const ConfBase* const table = ConfFind(table_id);
  // A table without a record is still told apart by its number: id 7 gives "table_7".
  return table ? StatsAliasWithout(table, "billing/table/") : Format("table_{0}", {table_id});
}

std::string StatsUtil::GetM3SequenceName(std::uint32_t sequence_id) {
  try {
    return GetResourceName(sequence_id);
  } catch (const std::exception&) {  // crash reports ask, also when the configuration is what is broken
    return Format("seq_{0}", {sequence_id});
  }
}

std::uint32_t StatsUtil::GetMainPlaythroughM3LevelNumber() {
  std::optional<std::int32_t> number;
  if (LevelSequence* const main = MainPlaythrough()) number = main->GetCurrentLevelNum();
  // The first level is the answer until a main playthrough has been seen.
  return std::uint32_t(LastKnown("StatsUtil_CurrentM3LevelNumber", number, 1));
}

std::uint32_t StatsUtil::GetM3MainSequenceId() {
  std::optional<std::int32_t> id;
  if (const LevelSequence* const main = MainPlaythrough()) id = main->id;
  // The default id answers until a main sequence has been stored. It is the fallback wherever this
  // key is read, as LastKnown needs.
  return std::uint32_t(LastKnown("StatsUtil_CurrentM3MainSequenceId", id, DEFAULT_MAIN_SEQUENCE_ID));
}

M3GameSession* StatsUtil::GetActiveM3Session() {
  // The modes hang on one another, so each link is checked before the next is followed.
  const bool has_mode = G::self && G::self->idle_mode && G::self->idle_mode->m3_mode;
  return has_mode ? G::self->idle_mode->m3_mode->current_game : nullptr;
}

AnalyticsM3Level StatsUtil::GetCurrentM3LevelInfo() {
  // Goes from the most exact source to the least: the level being played, the session's sequence,
  // the sequence to be played next, the main one. A session with neither a profile nor a sequence
  // falls through to the later ones.
  if (const M3GameSession* const session = GetActiveM3Session()) {
    if (session->active_level_profile) return *session->active_level_profile;
    if (session->level_sequence) return session->level_sequence->GetCurrentLevelProfile();
  }
  if (LevelSequence* const next = SequenceToPlayNext()) return next->GetCurrentLevelProfile();
  if (LevelSequence* const main = MainPlaythrough()) return main->GetCurrentLevelProfile();
  // With no sequence at hand, just the sequence and the number are filled in from the last known
  // values; the other fields keep their defaults.
  AnalyticsM3Level last_known;
  last_known.sequence = GetM3MainSequenceId();
  last_known.num = GetMainPlaythroughM3LevelNumber();
  return last_known;
}

bool StatsUtil::IsBonusLevel() {
  const M3GameSession* const session = GetActiveM3Session();
  return session && session->IsBonusLevel();
}

std::string StatsUtil::GetLastQuestTaskName() {
  const QuestSystem* const quests = G::self ? G::self->quests() : nullptr;
  if (!quests || quests->ActiveCount() == 0) return {};
  const Quest& quest = quests->GetActiveAt(0);
  const std::string name = StatsAliasWithout(quest.conf, "quest/");
  // The task is added when the quest has several, counted from 1: index 1 gives the name followed
  // by ":2". A quest with a single task goes by its name alone.
  return quest.GetTasksCount() > 1 ? name + ":" + std::to_string(quest.GetCurrentTaskIdx() + 1) : name;
}

std::uint32_t StatsUtil::GetStartingBoostersAmount() {
  return AmountOfBoosters(&M3ConfRules::start_boosters);
}

std::uint32_t StatsUtil::GetInstantBoostersAmount() {
  return AmountOfBoosters(&M3ConfRules::instant_boosters);
}

ConfTypeCheck StatsUtil::TypeNameListToTypeCheck(const std::vector<std::string>& names) {
  std::vector<const RecordTable*> types;
  // If no name is known, the check is made with an empty list of types.
  for (const std::string& name : names)
    if (const RecordTable* const type = FindRecord(name)) types.push_back(type);
  return ConfTypeCheck(std::move(types));
}

void StatsUtil::UpdateOffer(EnumUpdateOfferAction action) {
  auto event = GameAnalytics::MakeEvent<EventUpdateOffer>();
  event.action = action;
  GameAnalytics::Event(std::move(event));
}

void StatsUtil::UI(std::string_view window, const std::string& layout, std::int32_t ab_group) {
  auto event = GameAnalytics::MakeEvent<EventUIStats>();
  // The layout is part of the name, so one window with two layouts counts as two. The limit
  // applies to the joined text, so a long name may lose its closing bracket.
  event.ui_name = Truncate(std::string(window) + " (" + layout + ")", 128);
  event.ab_group = ab_group;
  const bool has_idle_mode = G::self && G::self->idle_mode;
  // Outside of the idle mode the cycle is -1, which tells this case from a cycle 0.
  event.cycle = has_idle_mode ? G::self->idle_mode->cycle : -1;
  event.since_startup_cycle = has_idle_mode ? G::self->idle_mode->since_startup_cycle() : 0;
  GameAnalytics::Event(std::move(event));
}

std::optional<std::string> StatsUtil::ToAdOptimizationEvent(const EventM3LevelFinished& event) {
  // The numbers count in the main sequence alone: level 21 there gives "lvl21", while level 21 of
  // another sequence, or level 22, gives nothing.
  const bool is_listed = std::ranges::count(ad_optimization_levels_of_interest, event.level_num) > 0;
  if (!is_listed || !AnalyticsExtensions::IsMainSequence(event)) return std::nullopt;
  return "lvl" + std::to_string(event.level_num);
}

std::optional<std::string> StatsUtil::ToAdOptimizationEvent(const EventQuestCompleteTask& event) {
  const ConfBase* const quest = ConfFind(event.quest_id);
  // Just the quest's first task, index 0, is a milestone, so a quest with several tasks is told
  // once for that task and not again for the later ones. A quest without a record is passed over
  // quietly.
  if (!quest || event.quest_task_index != 0) return std::nullopt;
  for (const auto& [strid, name] : ad_optimization_quests_of_interest)
    if (quest->strid == strid) return std::string("story_") + name;
  return std::nullopt;
}

}  // namespace game
