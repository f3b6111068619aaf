// The clubs' servers: a few clubs with their members and chat rooms, and the player's club mail. Tests speak and act
// for the other members.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "records/net/club_room_calls.h"
#include "records/net/clubs.h"
#include "records/save/clubs.h"
#include "testing/gateway/gateway.h"

namespace game {

class ClubsService {
 public:
  static constexpr std::size_t MAX_MEMBERS = 30;

  struct Club {
    ClubInfo info;
    std::vector<ClubMember> members;
    std::vector<Poly<ClubRoomMessage>> room;  // the oldest first
  };

  explicit ClubsService(Gateway& gateway);

  void Populate();  // with some clubs, of which the player is in none
  void Join(const std::string& club, const std::string& player_name);  // before the game starts

  // Clubs. The first member owns the new one.
  Club& Add(const std::string& name, ClubType type, std::vector<ClubMember> members);
  static ClubMember Member(std::uint32_t id, std::string name, std::uint32_t level);
  Club* ClubOf(std::uint32_t player_id);
  Club* FindByName(const std::string& name);
  void LetIn(Club& club, ClubMember member);
  void Leave(std::uint32_t player_id, bool is_expelled = false);

  // What other members do in the club's room
  template <class Message>
  Message& Post(Club& club, Message message, std::uint32_t user_id = 0) {
    message.id = ++last_message_id;
    message.time_stamp = gateway.now();
    message.room_id = club.info.id;
    if constexpr (requires { message.user_id; })
      if (user_id != 0) message.user_id = user_id;
    Message& posted = *static_cast<Message*>(club.room.emplace_back(message).get());
    if (ClubOf(player_id) == &club) gateway.Push(posted);
    return posted;
  }
  ClubRoomMessageText& Say(std::uint32_t user_id, std::string text);
  ClubRoomMessageAskLife& AskLife(std::uint32_t user_id);
  void HelpPlayer(std::uint32_t user_id);  // with a life, for their last request

  // The player's mail
  DataClubGift& SendLife(std::uint32_t sender_id, const std::string& sender_name, bool from_friend = false);
  void Invite(const Club& club, std::uint32_t sender_id, const std::string& sender_name);

  const std::uint32_t player_id;
  std::map<std::uint32_t, Club> clubs;  // by id
  std::vector<DataClubGift> gifts;
  std::vector<DataClubInvite> invites;

 private:
  void ServeClubs();
  void ServeMembership();
  void ServeRooms();
  void ServeLives();
  void ServeMail();
  void ServeRatings();
  void Introduce(const ClubMember& member);
  static void Describe(Club& club);
  ClubRatingMember Rate(const Club& club, const ClubMember& member) const;
  void GotHelp(Club& club, std::uint32_t message_id, std::uint32_t helper_id);
  Club& OwnClub();  // refuses where there is none

  Gateway& gateway;
  std::uint32_t last_club_id = 100, last_message_id = 0, last_mail_id = 0;
  std::map<std::uint32_t, std::vector<std::uint32_t>> helpers;  // by the request's message
};

}  // namespace game
