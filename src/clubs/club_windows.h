// The windows of the clubs that other features open.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/analytics/event_bases_enums.h"
#include "records/clubs/settings_enums.h"

namespace game {

class UIWindowBase;
enum class EnumPendingPurpose : std::int32_t;
struct ConfClubs;
struct DataClubInvite;

void OpenClubs(bool wait_other_ui);
void OpenClubsIfOnline(bool wait_other_ui);
void TellClubsNeedConnection();
void AnnounceClubs(bool wait_other_ui);  // to a player who is not there yet
void OpenClubGifts();
// TryOpenFreeLives leads a player who has a life left, and lacks others, to those that wait in the clubs' inbox.
bool TryOpenFreeLives();
void OpenClubPage(UIWindowBase& opener, std::uint32_t club_id);

// A player without a club is asked to join one, a member of a sleepy club to change it.
void UrgeToJoinClub(std::function<void()> and_then);
void UrgeToChangeClub(EnumJoinClubFunnelOpenUI opened_from, std::function<void()> and_then);

// Letters
void ShowClubInvitation(const DataClubInvite& invite, std::function<void()> on_close);
void ShowClubTransfer(EnumPendingPurpose purpose, std::function<void()> on_close);

// ShowPlayersClub fills a row of a table, below the player's name. The name stands in the middle if there is no club.
void ShowPlayersClub(SceneObject& row, const ConfClubs& conf, bool has_club, const std::string& name, ClubFlag flag);
void ShowPlayersClub(SceneObject& row, const ConfClubs& conf, const auto& player) {
  ShowPlayersClub(row, conf, player.club_id != 0, player.club_name, player.club_flag);
}

}  // namespace game
