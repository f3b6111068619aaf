// Questions that windows, the HUD and the hub ask of a tournament of whatever kind.
#pragma once

#include <cstdint>
#include <vector>

#include "competitions/tournaments/tmnt.h"
#include "records/competitions/tournaments.h"

namespace game {

struct TmntExtensions {
  static std::uint32_t GetId(const ITmnt& tmnt) { return tmnt.Info().id; }
  // A rainbow rush goes by the player's own race once that has begun.
  static bool IsActive(const ITmnt& tmnt);
  static bool IsFinished(const ITmnt& tmnt);
  static bool IsBeingCounted(const ITmnt& tmnt);  // time is up, and the results are still to come
  static bool IsIncoming(const ITmnt& tmnt) { return tmnt.Info().status == EnumTmntStatus::Incoming; }
  static bool IsForClubs(EnumTmntType type) {
    return type == EnumTmntType::Chest || type == EnumTmntType::Clubs || type == EnumTmntType::BakeryMarathon;
  }
  // FindCounting returns the tournament of a kind in which the player's level counts: one that has followed the level,
  // and hasn't ended since it began.
  template <class T>
  static T* FindCounting(const auto& session) {
    T* const tmnt = session.template FindLastAttachedTmnt<T>();
    return tmnt && IsActive(*tmnt) ? tmnt : nullptr;
  }
  static bool IsFinishedAndHasPlace(const ITmnt& tmnt, const TmntHub& hub);

  // Windows that the player has seen of the tournament
  static bool HasWelcomed(const ITmnt& tmnt, const TmntHub& hub);
  static bool HasWelcomedForNewbie(const ITmnt& tmnt, const TmntHub& hub);  // of this kind of tournaments
  static void MarkWelcomed(const ITmnt& tmnt, TmntHub& hub);
  static void MarkWelcomedForNewbie(const ITmnt& tmnt, TmntHub& hub);
  static void MarkRemind(const ITmnt& tmnt, TmntHub& hub, bool ignore_feature_list);
  static void StatsTrackJoined(const ITmnt& tmnt, TmntHub& hub);  // once for each

  static std::uint32_t GetMedalScore(const std::vector<ConfTmntMedalScore>& scores, EnumTmntMedal medal);
  // The player has won for another club than the present one.
  static bool LastMetricsConflictWithClub(const TmntHub& hub, const ITmnt& tmnt);
  static bool IsEmpty(const TmntRatings* ratings);

  // The Find functions return the reward for a place; null when it has none.
  static const std::vector<ItemAmount>* FindPlaceReward(EnumTmntType type, const TmntPlace& place,
                                                        const ConfTmnt& config);
  static const std::vector<ItemAmount>* FindIndividualPlaceReward(EnumTmntIndividualLeague league,
                                                                  std::uint32_t place_idx,
                                                                  const std::vector<ConfTmntIndividualReward>& rewards);
  static const std::vector<ItemAmount>* FindPlaceReward(std::uint32_t place_idx,
                                                        const std::vector<ConfTmntPlaceReward>& rewards);
  static bool PlaceIdxMatchesSpec(std::uint32_t place_idx, const std::vector<std::int32_t>& places);
};

}  // namespace game
