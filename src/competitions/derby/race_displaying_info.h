// RaceDisplayingInfo is a race as the player sees it. Opponents advance little by little from the moment at which the
// player has joined, whatever they have in truth; places and the outcome follow from what is shown.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "competitions/derby/race_participant_scores.h"
#include "records/net/race_calls.h"

namespace game {

class Derby;
class DerbyHub;
class Race;

enum class EnumRaceDisplayingStatus : std::int32_t { none = 0, running = 1, won = 2, loose = 3, ended = 4 };

struct RaceDisplayingInfoParticipant {
  bool IsValid() const { return participant_id != 0 && score.IsValid(); }
  SettledItems GetRewardsAsItemsAmount() const;

  std::uint32_t participant_id = 0;  // 0: an empty row
  std::string name;
  EnumPlayerAvatar avatar = EnumPlayerAvatar::GenericFemale;
  EnumPlayerAvatarFrame frame = EnumPlayerAvatarFrame::Default;
  std::uint32_t place = 0;  // from 1
  RaceParticipantScore score;
  std::vector<RaceReward> rewards;  // of the place
  std::uint32_t join_time = 0;
};

class RaceDisplayingInfo {
 public:
  static constexpr std::size_t WIN_PLACES = 3;  // at least
  using Participant = RaceDisplayingInfoParticipant;

  explicit RaceDisplayingInfo(std::uint32_t player_id = 0) : PLAYER_ID(player_id) {}
  void Fill(const DerbyHub& hub, const Race& race);

  bool IsValid() const { return race_id != 0; }
  bool IsPlayer(std::uint32_t participant_id) const { return participant_id == PLAYER_ID; }
  Participant FindParticipantInfo(std::uint32_t participant_id) const;  // an empty row without one
  Participant FindPlayerInfo() const { return FindParticipantInfo(PLAYER_ID); }
  void UpdateParticipant(const Participant& participant);
  std::array<Participant, 2> GetTinyTinyDisplayingInfo() const;  // the first, and the player or whoever follows them

  std::uint32_t PLAYER_ID;
  std::uint32_t race_id = 0;  // 0: there is no race
  EnumRaceDisplayingStatus status = EnumRaceDisplayingStatus::none;
  std::uint32_t target_score = 0;
  std::vector<Participant> participants;  // the player first

 private:
  Participant ResolveParticipant(const RaceTop& entry, const DerbyHub& hub, const Race& race) const;
  std::uint32_t ResolveScoreToShow(const RaceParticipantScore& score, const Race& race) const;
  std::uint32_t ResolvePlaceToShow(const Participant& participant, const RaceInfo& race) const;
  EnumRaceDisplayingStatus ResolveStatus(const Derby* derby, const Race* race) const;
  void DropRewardsThatWontCome();

  std::uint32_t now = 0;  // at the servers
};

struct RaceDisplayingInfoHelper {
  static RaceDisplayingInfo GetRaceDisplayingInfo(std::uint32_t player_id, const Derby* derby);
  static std::uint32_t GetPlayerPlace(const Derby* derby);  // 0: unknown, or there is no network
};

}  // namespace game
