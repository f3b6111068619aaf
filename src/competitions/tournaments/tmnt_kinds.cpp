#include "competitions/tournaments/tmnt_kinds.h"

#include <limits>

#include "clubs/clubs_hub.h"
#include "competitions/tournaments/tmnt_extensions.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/device/preferences.h"
#include "events/gvnt_hub.h"
#include "match3/sim/board/chip.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/sim.h"
#include "records/competitions/tournaments.h"

namespace game {
namespace {

constexpr const char* KNOWN_CLUB = "tmnt_known_club";  // the player's, as the servers last told it

}  // namespace

void TmntBugz::OnLevelStart(std::uint32_t) {
  last_score = 0;
  if (!m3) return;
  on_new_chip = m3->OnSpawnNew.Subscribe([this](M3Chip* chip, M3SourceSpawn source) {
    if (chip->type() == KindOf(M3Chips::rocket) && source == M3SourceSpawn::from_replace) ++last_score;
  });
}

void TmntBugz::OnLevelFinished(std::uint32_t) {
  on_new_chip.Leave();
  pending_displayed_score_diff += last_score;
  AddMetric(LevelId(), last_score);
}

bool TmntForClubs::RewardIsAllowed(const TmntPlace&) const {
  return !TmntExtensions::LastMetricsConflictWithClub(hub, *this);
}

std::uint32_t TmntForClubs::ClubId() const {
  if (clubs_hub.last_club) return clubs_hub.last_club->id;
  const bool is_unknown = !clubs_hub.my_last_club_has_been_checked;
  return is_unknown && hub.HasMetrics(*this) ? std::uint32_t(Preferences::Get().GetInt(KNOWN_CLUB)) : 0;
}

bool TmntForClubs::HasClubWith(std::uint32_t members) const {
  if (!clubs_hub.last_club) return ClubId() != 0;
  return clubs_hub.last_club->members >= members && !TmntExtensions::LastMetricsConflictWithClub(hub, *this);
}

// The servers learn once that the player takes part.
void TmntForClubs::OnRemoteSync(const TmntInfo&) {
  if (clubs_hub.my_last_club_has_been_checked) Preferences::Get().SetInt(KNOWN_CLUB, std::int32_t(ClubId()));
  if (!hub.HasMetrics(*this) && IsAllowed()) AddMetric(0, ClubId());
}

void TmntForClubs::OnLevelFinished(std::uint32_t) {
  if (ClubId() == 0) return;
  AddMetric(LevelId(), ClubId());
  ++pending_cup_diff;
}

bool TmntClubs::IsAllowed() const {
  return HasClubWith(hub.config().clubs.min_club_members);
}

bool TmntChest::IsAllowed() const {
  return HasClubWith(0) && (!clubs_hub.last_club || clubs_hub.last_club->member_ctime < info.srtime);
}

void TmntGvnt::OnItemCollect(std::uint32_t proto_id, std::int64_t amount) {
  for (IGvnt* gvnt : hub.gvnt_hub->available) {
    const auto* scored = dynamic_cast<IGvntWithTmnt*>(gvnt);
    if (!scored || std::uint32_t(scored->GetScoreCurrency()) != proto_id) continue;
    if (amount < 0 || amount >= std::numeric_limits<std::uint32_t>::max())
      return Log::ErrorRemote(Format("add item '{0}'", {amount})).Forget();
    AddMetric(0, std::uint32_t(amount));
    pending_cup_diff += std::uint32_t(amount);
    return;
  }
}

}  // namespace game
