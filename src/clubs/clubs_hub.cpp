/*
 * Answers questions about the player's club from what is held in memory, and refreshes that from
 * the servers. The calls are coroutines that change the hub only after a reply has come, so a
 * question asked meanwhile gets the older answer. CheckMyLastClub has to succeed once before a
 * missing club counts as having none. News is a comparison of two stamps: the last message that
 * counted, and the last one seen, which is kept as a preference.
 */
#include "clubs/clubs_hub.h"

#include <algorithm>
#include <utility>

#include "analytics/stats_util.h"
#include "clubs/club_presents.h"
#include "common/settings.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "records/net/club_room_calls.h"
#include "save/configs.h"

namespace game {

static constexpr const char* CONFIG = "@clubs";

ClubsHub::ClubsHub(Configs& configs, ServerAPI& server_api, HttpClientWS::Clock get_time, bool use_server)
    : api(server_api, std::move(get_time), use_server), configs(configs) {
  auto* const conf = configs.Find<ConfClubs>(CONFIG);
  // Raises the minimum in the shared configuration itself, so whoever reads it there sees the same
  // level. A configured 20 with a setting of 30 becomes 30, and a configured 40 stays.
  if (conf) conf->default_min_level = std::max(conf->default_min_level, Settings::GAME_CLUB_MIN_LEVEL);
}

bool ClubsHub::HasClubs() const {
  return configs.Find<ConfClubs>(CONFIG) != nullptr;
}

bool ClubsHub::HasClubsToJoin() const {
  return Settings::USE_SERVER && HasClubs();
}

const ConfClubs& ClubsHub::config() const {
  // A static object, because the function returns a reference that has to outlive the call.
  static const ConfClubs none;
  const auto* const found = configs.Find<ConfClubs>(CONFIG);
  return found ? *found : none;
}

// Questions

bool ClubsHub::AreClubsUnlocked(LevelSequenceManager& levels) const {
  return HasClubs() && std::int64_t{levels.GetCurrentLevelNumber()} >= config().default_min_level;
}

bool ClubsHub::WasAtClubAnywhere(const Limits& limits) {
  return limits.IsMax(EnumLimit::club_first_time_join);
}

bool ClubsHub::HasNewMessages() const {
  // The preference holds a signed number, so it is turned back before the comparison. A stamp of
  // 3000000000 is stored as -1294967296 and becomes 3000000000 again here.
  return last_server_msg_stamp != UNDEFINED_MSG_STAMP &&
         std::uint32_t(last_notified_msg_stamp.Get()) < last_server_msg_stamp;
}

bool ClubsHub::HasJoinedPrivateClub(const Limits& limits) const {
  return last_club && last_club->type == ClubType::Private &&
         limits.IsMax({EnumLimit::club_priv_club_join_request, last_club->id});
}

bool ClubsHub::BecameAvailable(LevelSequenceManager& levels, const Limits& limits, std::uint32_t now) const {
  // An empty last_club also means that nobody has asked yet, hence the check of the flag. A
  // request that a private club may still answer holds this back too.
  return AreClubsUnlocked(levels) && !last_club && my_last_club_has_been_checked &&
         limits.GetAllActiveRelated(EnumLimit::club_priv_club_join_request, now).empty();
}

bool ClubsHub::IsAvailableTmntIncAnnotation(LevelSequenceManager& levels) const {
  return !last_club && my_last_club_has_been_checked && AreClubsUnlocked(levels);
}

bool ClubsHub::IsOwnerClub(std::uint32_t player_id) const {
  return last_club && last_club->owner_id == player_id;
}

bool ClubsHub::ForceChangeClubAvailable(LevelSequenceManager& levels, std::uint32_t player_id,
                                        std::uint32_t now) const {
  // An owner is left out, and so is a member of a club that is new and may still fill up. The test
  // of last_club has to come before those that read the club.
  return AreClubsUnlocked(levels) && last_club && !IsOwnerClub(player_id) && !IsActiveClubByMembers() &&
         !IsNewestClub(now);
}

bool ClubsHub::IsActiveClubByMembers() const {
  return last_club && last_club->active_member_amount >= GetMinActiveMembers();
}

bool ClubsHub::IsNewestClub(std::uint32_t now) const {
  // The border counts: at time 1000 with a duration of 300, a club made at 700 is still new, one
  // made at 699 isn't.
  return last_club && last_club->ctime >= now - config().newest_duration;
}

std::int32_t ClubsHub::GetMinActiveMembers() const {
  const std::vector<ConfCheckActiveClub>& bands = config().check_active_clubs;
  // No bands means a minimum of 0, which doesn't need last_club. Otherwise the club must be set,
  // as IsActiveClubByMembers sees to before it calls.
  if (bands.empty()) return 0;
  const auto fits = [members = last_club->members](const ConfCheckActiveClub& band) {
    return band.min_mebmers <= members && members <= band.max_mebmers;
  };
  // Both ends of a band belong to it, and the first that fits wins. With bands 1 to 10 and 11 to
  // 30, a club of 11 takes the second, and one of 31 fits neither and takes the first.
  const auto found = std::ranges::find_if(bands, fits);
  return (found == bands.end() ? bands.front() : *found).min_active;
}

// What the player has seen

void ClubsHub::ConfirmBecameAvailable(std::uint32_t now, Limits& limits) {
  limits.Inc(EnumLimit::club_ui_opened_first_time, now);
}

// The stamp never goes back: what the chat has shown is newer than what the servers told of before it opened.
void ClubsHub::SetLastReadMessageStamp(std::uint32_t stamp) {
  if (stamp > std::uint32_t(last_notified_msg_stamp.Get())) last_notified_msg_stamp.Update(std::int32_t(stamp));
}

void ClubsHub::ResetLastMessageNotification() {
  if (last_server_msg_stamp != UNDEFINED_MSG_STAMP) SetLastReadMessageStamp(last_server_msg_stamp);
}

// The servers. A call fails when this hub goes while it is under way, so nothing is touched then.

void ClubsHub::CheckNewMail(LevelSequenceManager& levels) {
  // Whether clubs are unlocked is settled now and passed as a value, so the reply is judged by the
  // level at the time of asking.
  SyncMail(true, AreClubsUnlocked(levels)).Forget();
}

Task<void> ClubsHub::CheckNewGifts() {
  return SyncMail(false, false);
}

Task<void> ClubsHub::SyncMail(bool with_invites, bool clubs_unlocked) {
  RPC_CLUB_GET_MAIL call;
  if (!co_await api.Call(call)) co_return;
  gifts.SyncWithRemote(call.rsp.gifts);
  if (with_invites) invites.SyncWithRemote(clubs_unlocked, call.rsp.invites);
}

void ClubsHub::CheckNewMessages(std::uint32_t my_id, const Limits& limits) {
  // Nobody waits for the task, yet it reads the limits after the reply, so they have to outlive
  // the call.
  SyncMessages(my_id, limits).Forget();
}

Task<void> ClubsHub::SyncMessages(std::uint32_t my_id, const Limits& limits) {
  RPC_CLUB_GET_LAST_MSG call;
  if (!co_await api.Call(call)) co_return;
  // A reply that isn't ok clears the news. One that is ok but brings no message leaves the stamp
  // as it was.
  if (!call.rsp.ok)
    last_server_msg_stamp = UNDEFINED_MSG_STAMP;
  else if (call.rsp.last_msg)
    TakeLastMessage(*call.rsp.last_msg, my_id, limits);
}

void ClubsHub::TakeLastMessage(const ClubRoomMessage& message, std::uint32_t my_id, const Limits& limits) {
  bool counts = false;
  // What a user wrote counts unless it is the player's own or comes from somebody they complained
  // about. Of the other kinds only three count; for the rest the stamp stays where it was.
  if (const auto* users = dynamic_cast<const ClubRoomUserMessage*>(&message))
    counts = users->user_id != my_id && !limits.IsMax({EnumLimit::club_complain_at_user, users->user_id});
  else
    counts = dynamic_cast<const ClubRoomMessageJoinPrivate*>(&message) ||
             dynamic_cast<const ClubRoomMessageNewTmnt*>(&message) || dynamic_cast<const PresentNews*>(&message);
  if (counts) last_server_msg_stamp = message.time_stamp;
}

Task<bool> ClubsHub::CheckMyLastClub() {
  RPC_CLUB_GET_MEMBERSHIP call;
  if (!co_await api.Call(call)) co_return false;
  // Read after the wait, since another check may have changed the club in the meantime.
  const std::uint32_t before = last_club ? last_club->id : 0;
  last_club = call.rsp.clubs.empty() ? std::nullopt : std::optional(call.rsp.clubs.front());
  // The house may not have made its suggestion yet. It was about another club, so it is dropped.
  if (last_club) {
    force_join_available = false;
    invites.ClaimAllTo(last_club->id);
  }
  // The offer of another club survives only if the club is the same: from 5 to 5 it stays, from 5
  // to 8 or to none it goes.
  if (!last_club || last_club->id != before) force_change_available = false;
  my_last_club_has_been_checked = true;
  StatsUtil::GetPlayerClubMembers();  // remembers them
  co_return true;
}

Task<std::vector<ClubMember>> ClubsHub::GetMyClubMembers() {
  if (!last_club) co_return std::vector<ClubMember>{};
  RPC_CLUB_GET_MEMBERS call;
  call.req.club_id = last_club->id;
  // A failed call and a missing club look alike to the caller: both give an empty list.
  if (!co_await api.Call(call)) co_return std::vector<ClubMember>{};
  co_return call.rsp.members;
}

}  // namespace game
