// Script functions about the player and the time. Tools run scripts without a game; most questions answer 0 there.
#include <algorithm>

#include "account/profile/player_profile.h"
#include "analytics/natives/analytics_natives.h"
#include "analytics/stats_util.h"
#include "core/text/version_utils.h"
#include "core/time/time_utils.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "progression/collections/collections_manager.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/limits.h"
#include "save/game_data.h"
#include "script/binding/native.h"
#include "shop/billing/payments_history.h"
#include "shop/billing/user_rfm.h"

namespace game {
namespace {

std::uint32_t Script_PlayerInfoGetCurrentM3Level() {
  return G::InGame() ? StatsUtil::GetMainPlaythroughM3LevelNumber() : 0;
}

std::uint32_t Script_PlayerInfoRegistrationStamp() {
  return StatsUtil::GetRegTime();
}

std::uint32_t Script_PlayerInfoGetTimeSinceRegistration() {
  if (!G::InGame()) return 0;
  // The subtraction is unsigned, so min keeps a registration stamp ahead of the clock from
  // wrapping: registered at 5000 with the clock at 4990 gives 4990 - 4990 = 0.
  return G::time_stamp() - std::min(StatsUtil::GetRegTime(), G::time_stamp());
}

std::int32_t Script_PlayerInfoRegistrationVersionCode() {
  const bool has_profile = G::InGame() && G::self->player_profile;
  // Without a profile the code is 0, so a script condition such as "below 100" is met then too.
  return has_profile ? VersionUtils::GetCode(G::self->player_profile->client_reg_version) : 0;
}

std::uint32_t Script_PlayerInfoGetTimeSinceLastPayment() {
  return G::InGame() ? G::self->billing_history->GetTimeSinceLastPayment() : 0;
}

EnumPlayerRFMCategory Script_PlayerInfoGetRFM() {
  // A plain cast without a range check, so the numbers of GetRFMCategory and the values of the
  // enum must stay in step.
  return EnumPlayerRFMCategory(StatsUtil::GetRFMCategory());
}

std::int32_t Script_PlayerInfoGetPaymentsCount() {
  return G::InGame() ? G::self->billing_history->GetPaymentsCount() : 0;
}

std::uint32_t Script_PlayerInfoGetPaymentsSum() {
  return G::InGame() ? G::self->billing_history->GetGrossPaymentsSum() : 0;
}

std::uint32_t Script_PlayerInfoGetLatestPaymentsSum(std::uint32_t duration) {
  const std::uint32_t now = G::time_stamp();
  // The window ends now and begins duration seconds earlier: with now at 1000000 and a duration of
  // 86400 it begins at 913600. A duration longer than now would wrap below zero, so min lets the
  // window begin at 0 and take in everything.
  return G::InGame() ? G::self->billing_history->GetLatestPaymentsSum(now - std::min(duration, now), now) : 0;
}

bool Script_IsQAUser() {
  return StatsUtil::IsQAUser();
}

std::string Script_GetCountryCode() {
  return G::self->game_data->COUNTRY_CODE();
}

std::uint32_t Script_GetCurrentLevelAttempt() {
  const M3GameSession* const session = StatsUtil::GetActiveM3Session();
  // A session may have no level sequence; that gives 0, just as having no session does.
  return session && session->level_sequence ? session->level_sequence->GetCurrentLevelAttempt() : 0;
}

std::uint32_t Script_CostOfBuyingMoves() {
  const M3GameSession* const session = StatsUtil::GetActiveM3Session();
  // The price is that of the continue offer at the moment of the call. Without a session it is 0,
  // which a script can't tell from a free offer.
  return session ? std::uint32_t(session->GetCurrentContinueOffer().cost.amount) : 0;
}

void Script_AddInfinityStock(std::uint32_t proto_id, std::uint32_t seconds) {
  // The seconds are handed on as a signed number, so they keep their value up to 2147483647.
  G::self->infinity_stock->Add(proto_id, std::int32_t(seconds));
}

void Script_AddInfinityBoosterAtCurrentLevel(std::uint32_t proto_id) {
  // Without a main sequence nothing is given, and the script gets no sign of it. The level is the
  // one that is current at the moment of the call.
  if (LevelSequence* const main = G::self->m3_levels->GetMainSequence())
    G::self->infinity_stock->SetForLevel(proto_id, main->GetCurrentLevelId());
}

bool Script_LimitIsMax(EnumLimit id, std::uint32_t arg) {
  // Here a missing game or missing limits mean true: what is limited counts as used up, so a
  // script that asks before it gives something holds back.
  return !G::InGame() || !G::self->limits || G::self->limits->IsMax({id, arg});
}

bool Script_CollectionsIsEnabled() {
  return G::self->collections->IsEnabled();
}

// Scripts may name a moment before the beginning of time.
std::int64_t Now() {
  // The 64-bit signed result keeps comparisons with the scripts' signed numbers signed. Against an
  // unsigned 32-bit stamp, a from of -1 would turn into 4294967295 and the period would seem not
  // to have begun.
  return G::time_stamp();
}

bool Script_IsInPeriod(std::int32_t from, std::int32_t to) {
  // Both ends belong to the period. If from is later than to, the answer is false at any time.
  return G::InGame() && from <= Now() && Now() <= to;
}

bool Script_TimeUntil(std::int32_t until) {
  // This end is included while TimeAfter leaves it out, so in a game the two split time without
  // overlap: for 500, TimeUntil holds at 500 and TimeAfter from 501 on. Without a game both are
  // false.
  return G::InGame() && Now() <= until;
}

bool Script_TimeAfter(std::int32_t after) {
  return G::InGame() && Now() > after;
}

// LocalTimeInRange goes by the device's own clock. The range doesn't go over midnight.
bool Script_LocalTimeInRange(std::int32_t since_h, std::int32_t until_h) {
  const DateTime now = DateTime::Now();
  // Hours since local midnight: at 13:00 sharp it is 46800 / 3600 = 13.
  const double hours = now.SecondsSince(TimeUtils::BeginOfDay(now)) / 3600;
  // Both ends are included, so 10 to 13 and 13 to 15 both hold at 13:00 sharp. A night from 22 to
  // 6 has to be asked as two ranges, 22 to 24 and 0 to 6.
  return since_h <= hours && hours <= until_h;
}

}  // namespace

const NativeList& PlayerInfoNatives() {
  // Built on the first call and shared by later ones. Scripts know the functions by the quoted
  // names, so renaming a C++ function leaves scripts alone while changing a string doesn't.
  static const NativeList natives{
      Fn("PlayerInfoGetCurrentM3Level", Script_PlayerInfoGetCurrentM3Level),
      Fn("PlayerInfoRegistrationStamp", Script_PlayerInfoRegistrationStamp),
      Fn("PlayerInfoGetTimeSinceRegistration", Script_PlayerInfoGetTimeSinceRegistration),
      Fn("PlayerInfoRegistrationVersionCode", Script_PlayerInfoRegistrationVersionCode),
      Fn("PlayerInfoGetTimeSinceLastPayment", Script_PlayerInfoGetTimeSinceLastPayment),
      Fn("PlayerInfoGetRFM", Script_PlayerInfoGetRFM),
      Fn("PlayerInfoGetPaymentsCount", Script_PlayerInfoGetPaymentsCount),
      Fn("PlayerInfoGetPaymentsSum", Script_PlayerInfoGetPaymentsSum),
      Fn("PlayerInfoGetLatestPaymentsSum", Script_PlayerInfoGetLatestPaymentsSum, {"duration"}),
      Fn("IsQAUser", Script_IsQAUser),
      Fn("GetCountryCode", Script_GetCountryCode),
      Fn("GetCurrentLevelAttempt", Script_GetCurrentLevelAttempt),
      Fn("CostOfBuyingMoves", Script_CostOfBuyingMoves),
      Fn("AddInfinityStock", Script_AddInfinityStock, {"proto_id", "seconds"}),
      Fn("AddInfinityBoosterAtCurrentLevel", Script_AddInfinityBoosterAtCurrentLevel, {"proto_id"}),
      Fn("LimitIsMax", Script_LimitIsMax, {"id", "arg"}, 0u),
      Fn("CollectionsIsEnabled", Script_CollectionsIsEnabled),
      Fn("IsInPeriod", Script_IsInPeriod, {"from", "to"}),
      Fn("TimeUntil", Script_TimeUntil, {"until"}),
      Fn("TimeAfter", Script_TimeAfter, {"after"}),
      Fn("LocalTimeInRange", Script_LocalTimeInRange, {"since_h", "until_h"}),
  };
  return natives;
}

}  // namespace game
