/*
 * Plays the clubs' servers in memory: handlers registered on the gateway and tests both work on
 * the same maps and lists. Membership changes go through Add, LetIn and Leave, which keep the
 * totals in a club's info in step with its members. Whatever happens in a room goes through Post,
 * which stores the message and pushes it to the game if the player is in that club. Handlers find
 * the player's club with OwnClub, which refuses the call when there is none, while methods for
 * tests mostly expect the club or member to exist.
 */
#include "testing/gateway/clubs_service.h"

#include <algorithm>
#include <utility>

#include "records/net/club_calls.h"
#include "testing/gateway/account_service.h"
#include "testing/gateway/identity_service.h"

namespace game {
namespace {

bool Contains(const std::string& name, const std::string& part) {
  return name.find(part) != std::string::npos;
}

}  // namespace

ClubsService::ClubsService(Gateway& gateway) : player_id(AccountService::PLAYER_ID), gateway(gateway) {
  ServeClubs();
  ServeMembership();
  ServeRooms();
  ServeLives();
  ServeMail();
  ServeRatings();
}

// Clubs

void ClubsService::Populate() {
  const auto people = [](std::uint32_t first_id, std::initializer_list<const char*> names) {
    std::vector<ClubMember> members;
    for (const char* name : names) {
      const auto place = std::uint32_t(members.size());
      // Levels spread over 30 to 119 but are the same in each run: Irma, 201 at place 0, gets 30 +
      // 201 % 90 = 51, and Otto, at place 1, gets 30 + 238 % 90 = 88.
      members.push_back(Member(first_id + place, name, 30 + (first_id + place * 37) % 90));
    }
    return members;
  };
  // The reference outlives the later calls of Add, since a std::map doesn't move its elements.
  Club& garden =
      Add("The Gardeners", ClubType::Open, people(201, {"Irma", "Otto", "Gleb", "Renata", "Luca", "Fay", "Vera"}));
  garden.info.description = "We water at dawn and play at dusk";
  Add("The Tea Rose", ClubType::Open, people(221, {"Eliza", "Peter", "Mira"})).info.description =
      "Tea, biscuits and cupcakes";
  Add("The Night Owls", ClubType::Private, people(241, {"Mark", "Sonia", "Jan", "Clara", "Hugo"})).info.description =
      "We don't sleep, and nor will you";
  Add("The Ship's Cat", ClubType::Open, people(261, {"Cabin Boy", "Bosun"}));
}

void ClubsService::Join(const std::string& name, const std::string& player_name) {
  // The club must exist already, so Populate or Add comes first. Neither its type nor its size is
  // checked here.
  Club& club = *FindByName(name);
  LetIn(club, Member(player_id, player_name, 31));
}

ClubMember ClubsService::Member(std::uint32_t id, std::string name, std::uint32_t level) {
  ClubMember member;
  member.player_id = id;
  member.name = std::move(name);
  member.level = level;
  member.avatar = id % 2 ? EnumPlayerAvatar::GenericMale : EnumPlayerAvatar::GenericFemale;
  return member;
}

ClubsService::Club& ClubsService::Add(const std::string& name, ClubType type, std::vector<ClubMember> members) {
  // The counter starts at 100 and is raised first, so the first club is 101.
  Club& club = clubs[++last_club_id];
  club.info.id = last_club_id;
  club.info.name = name;
  club.info.type = type;
  // Flags go round from 1 to 12: club 101 gets 101 % 12 + 1 = 6.
  club.info.flag = ClubFlag(last_club_id % 12 + 1);
  club.info.ctime = gateway.now();
  // The owner has to be read before members is moved away.
  club.info.owner_id = members.empty() ? 0 : members.front().player_id;
  club.members = std::move(members);
  club.info.min_level = 30;
  for (ClubMember& member : club.members) {
    member.last_online = gateway.now();
    Introduce(member);
  }
  Describe(club);
  return club;
}

// Other services show them as well.
void ClubsService::Introduce(const ClubMember& member) {
  SocialPlayer& player = gateway.Get<IdentityService>().players[member.player_id];
  player.id = member.player_id;
  player.name = member.name;
  player.avatar = member.avatar;
}

// Describe counts anew what a club says of its members.
void ClubsService::Describe(Club& club) {
  // These numbers are not kept up by themselves, so each change to members must be followed by a
  // call. The level is the sum of the members' levels: 31 and 40 make 71.
  club.info.members = club.info.active_member_amount = std::uint8_t(club.members.size());
  club.info.level = 0;
  for (const ClubMember& member : club.members) club.info.level += member.level;
}

ClubsService::Club* ClubsService::ClubOf(std::uint32_t id) {
  // Clubs are searched in the order of their ids. The pointer stays good until that club is
  // erased.
  for (auto& [club_id, club] : clubs)
    if (std::ranges::find(club.members, id, &ClubMember::player_id) != club.members.end()) return &club;
  return nullptr;
}

ClubsService::Club* ClubsService::FindByName(const std::string& name) {
  const auto found = std::ranges::find_if(clubs, [&](const auto& entry) { return entry.second.info.name == name; });
  return found == clubs.end() ? nullptr : &found->second;
}

ClubsService::Club& ClubsService::OwnClub() {
  if (Club* club = ClubOf(player_id)) return *club;
  // The exception leaves the handler that called, so code after OwnClub can count on a club that
  // has the player in it.
  throw Gateway::Refusal{};
}

// Whether there is room and whether the member is in another club is for the caller to check.
void ClubsService::LetIn(Club& club, ClubMember member) {
  member.ctime = member.last_online = gateway.now();
  if (member.player_id == player_id) club.info.member_ctime = gateway.now();
  // The member goes in before the message is posted: Post pushes only to the player's own club, so
  // a player who joins gets the news of it, too.
  club.members.push_back(member);
  Introduce(member);
  Describe(club);
  ClubRoomMessageNewMember message;
  message.member = member;
  Post(club, message, member.player_id);
}

void ClubsService::Leave(std::uint32_t id, bool is_expelled) {
  Club* const club = ClubOf(id);
  if (!club) return;
  // The message goes out while the member is still in the list. Afterwards a leaving player would
  // have no club, and Post would push nothing to them.
  if (is_expelled)
    Post(*club, ClubRoomMessageExpelled{}, id);
  else
    Post(*club, ClubRoomMessageLeftMember{}, id);
  std::erase_if(club->members, [id](const ClubMember& member) { return member.player_id == id; });
  // The last member takes the club and its room along. The pointer is dead after the erase, hence
  // the return.
  if (club->members.empty()) {
    clubs.erase(club->info.id);
    return;
  }
  // New members are added at the end, so the club passes to the one who has been in it longest. It
  // is the same member that RPC_CLUB_LEAVE names to a leaving owner.
  if (club->info.owner_id == id) club->info.owner_id = club->members.front().player_id;
  Describe(*club);
}

void ClubsService::ServeClubs() {
  gateway.On<RPC_CLUB_MAKE>([this](auto& call) {
    if (ClubOf(player_id)) throw Gateway::Refusal{};
    // The player's own record is the only member, which makes them the owner. Add sets a flag and
    // a least level of its own, so the requested ones are written after it.
    Club& club = Add(call.req.info.name, call.req.info.type, {call.req.owner});
    club.info.description = call.req.info.description;
    club.info.flag = call.req.info.flag;
    club.info.min_level = call.req.info.min_level;
    call.rsp.info = club.info;
  });
  gateway.On<RPC_CLUB_CHANGE_INFO>([this](auto& call) {
    ClubInfo& info = OwnClub().info;
    // Only the owner may change a club, and the name is not among what changes.
    if (info.owner_id != player_id) throw Gateway::Refusal{};
    info.type = call.req.info.type;
    info.description = call.req.info.description;
    info.flag = call.req.info.flag;
    info.min_level = call.req.info.min_level;
  });
  gateway.On<RPC_CLUB_GET_INFO>([this](auto& call) {
    const auto found = clubs.find(call.req.club_id);
    call.rsp.ok = found != clubs.end();
    if (call.rsp.ok) call.rsp.club = found->second.info;
  });
  gateway.On<RPC_CLUB_LIST>([this](auto& call) {
    // A club that asks for level 30 is listed for a request of 30 or more, but not for 29.
    for (const auto& [id, club] : clubs)
      if (club.info.min_level <= call.req.min_level) call.rsp.clubs.push_back(club.info);
  });
  gateway.On<RPC_CLUB_SEARCH>([this](auto& call) {
    // The search minds upper and lower case, and an empty title finds every club.
    for (const auto& [id, club] : clubs)
      if (Contains(club.info.name, call.req.title)) call.rsp.clubs.push_back(club.info);
  });
}

void ClubsService::ServeMembership() {
  gateway.On<RPC_CLUB_GET_MEMBERSHIP>([this](auto& call) {
    if (const Club* club = ClubOf(player_id)) call.rsp.clubs.push_back(club->info);
  });
  gateway.On<RPC_CLUB_GET_MEMBERS>([this](auto& call) {
    if (const auto found = clubs.find(call.req.club_id); found != clubs.end()) call.rsp.members = found->second.members;
  });
  gateway.On<RPC_CLUB_JOIN>([this](auto& call) {
    const auto found = clubs.find(call.req.club_id);
    // The first reason that holds is the one reported, so a player with a club hears
    // ALREADY_MEMBER even if the other club doesn't exist.
    if (ClubOf(player_id))
      call.rsp.error = Error_CLUB_JOIN::ALREADY_MEMBER;
    else if (found == clubs.end())
      call.rsp.error = Error_CLUB_JOIN::NO_CLUB;
    else if (found->second.info.type == ClubType::Private)
      call.rsp.error = Error_CLUB_JOIN::PRIVATE_ONLY;
    else if (found->second.members.size() >= MAX_MEMBERS)
      call.rsp.error = Error_CLUB_JOIN::NO_FREE_SLOT;
    else
      LetIn(found->second, call.req.member);
  });
  gateway.On<RPC_CLUB_JOIN_PRIV>([this](auto& call) {
    if (ClubOf(player_id))
      call.rsp.error = Error_CLUB_JOIN_PRIV::ALREADY_MEMBER;
    else if (!clubs.contains(call.req.club_id))
      call.rsp.error = Error_CLUB_JOIN_PRIV::NO_CLUB;
  });
  gateway.On<RPC_CLUB_JOIN_PRIV_APPROVE>([this](auto& call) {
    Club& club = OwnClub();
    for (const auto& message : club.room) {
      const auto* request = message.template as<ClubRoomMessageJoinPrivate>();
      // When the request isn't approved, no message passes this line and the call ends without a
      // change.
      if (!request || request->candidate.player_id != call.req.user_id || !call.req.approve) continue;
      // The candidate may have found a club, or this one may have filled up, since the request was
      // posted.
      if (ClubOf(call.req.user_id))
        call.rsp.error = Error_CLUB_JOIN::ALREADY_MEMBER;
      else if (club.members.size() >= MAX_MEMBERS)
        call.rsp.error = Error_CLUB_JOIN::NO_FREE_SLOT;
      else
        LetIn(club, ClubMember(request->candidate));
      // LetIn has posted to the room that this loop walks, which may have moved its elements, so
      // the loop must not go on.
      return;
    }
  });
  gateway.On<RPC_CLUB_LEAVE>([this](auto& call) {
    const Club& club = OwnClub();
    const auto answer = [&](auto confirm) {
      confirm.club_id = club.info.id;
      call.rsp.confirm = confirm;
    };
    if (club.members.size() == 1) return answer(ClubLeaveConfirm_WillClose{});
    if (club.info.owner_id != player_id) return answer(ClubLeaveConfirm_OK{});
    ClubLeaveConfirm_TransferOwnership transfer;
    // There are at least two members by now, so another one is always found.
    const auto next =
        std::ranges::find_if(club.members, [this](const auto& one) { return one.player_id != player_id; });
    transfer.next_name = next->name;
    transfer.next_owner_id = next->player_id;
    answer(transfer);
  });
  gateway.On<RPC_CLUB_LEAVE_CONFIRM>([this](auto& call) {
    // Nobody leaves at RPC_CLUB_LEAVE, which only says what would happen; the member goes here,
    // once that is confirmed.
    if (!call.req.confirm) throw Gateway::Refusal{};
    Leave(player_id);
  });
  gateway.On<RPC_CLUB_EXPEL>([this](auto& call) {
    if (OwnClub().info.owner_id != player_id) throw Gateway::Refusal{};
    Leave(call.req.user_id, true);
  });
}

// Rooms

ClubRoomMessageText& ClubsService::Say(std::uint32_t user_id, std::string text) {
  ClubRoomMessageText message;
  message.text = std::move(text);
  // The sender must be in a club, as the result of ClubOf is dereferenced. The reference returned
  // is to the message stored in the room.
  return Post(*ClubOf(user_id), message, user_id);
}

ClubRoomMessageAskLife& ClubsService::AskLife(std::uint32_t user_id) {
  return Post(*ClubOf(user_id), ClubRoomMessageAskLife{}, user_id);
}

void ClubsService::ServeRooms() {
  gateway.On<RPC_CLUB_ENTER_ROOM>([this](auto& call) {
    const Club& club = OwnClub();
    call.rsp.members = club.members;
    // The room keeps the oldest message first, while the history is sent with the newest first.
    call.rsp.history.assign(club.room.rbegin(), club.room.rend());
  });
  // OwnClub refuses a player without a club before Say would dereference ClubOf. A club it returns
  // has the player in it, so the sender is player_id.
  gateway.On<RPC_CLUB_ROOM_SAY>([this](auto& call) { Say(OwnClub().members.empty() ? 0 : player_id, call.req.text); });
  gateway.On<RPC_CLUB_ROOM_POST>([this](auto& call) {
    // Other kinds of messages are ignored. With no user_id given, Post leaves the one that came
    // with the reward.
    if (const auto* reward = call.req.message.template as<ClubRoomMessageBattlePassReward>())
      Post(OwnClub(), ClubRoomMessageBattlePassReward(*reward));
  });
  gateway.On<RPC_CLUB_GET_LAST_MSG>([this](auto& call) {
    const Club* club = ClubOf(player_id);
    call.rsp.ok = club && !club->room.empty();
    if (call.rsp.ok) call.rsp.last_msg = club->room.back();
  });
  gateway.On<RPC_CLUB_COMPLAIN>([](auto&) {});
}

// Lives

void ClubsService::GotHelp(Club& club, std::uint32_t message_id, std::uint32_t helper_id) {
  // The first helper takes a request's counter from 0 to 1, the same helper again leaves it at 1,
  // and another makes it 2. An id that no request in the room has is refused.
  for (const auto& message : club.room) {
    auto* const ask = message.as<ClubRoomMessageAskLife>();
    if (!ask || ask->id != message_id) continue;
    std::vector<std::uint32_t>& known = helpers[message_id];
    if (std::ranges::find(known, helper_id) != known.end()) return;  // a second reply to the first help
    known.push_back(helper_id);
    ClubRoomMessageGotHelp help;
    help.msg_id = message_id;
    // The counter is raised in the stored request, so a history fetched later shows it as well.
    help.new_counter = ++ask->counter;
    const std::uint32_t asker = ask->user_id;
    Post(club, help, asker);
    // Post has added to the room being walked, so the loop has to end here.
    return;
  }
  throw Gateway::Refusal{};
}

void ClubsService::HelpPlayer(std::uint32_t user_id) {
  Club& club = OwnClub();
  // Going from the newest message back finds the player's last request. Without one, nothing is
  // sent.
  for (auto message = club.room.rbegin(); message != club.room.rend(); ++message) {
    const auto* ask = message->as<ClubRoomMessageAskLife>();
    if (!ask || ask->user_id != player_id) continue;
    // The helper must be a member of the player's club, as the result is used unchecked.
    const auto helper = std::ranges::find(club.members, user_id, &ClubMember::player_id);
    SendLife(user_id, helper->name);
    return GotHelp(club, ask->id, user_id);
  }
}

void ClubsService::ServeLives() {
  gateway.On<RPC_CLUB_LIFE_ASK>([this](auto&) {
    // Called for its refusal alone, because AskLife dereferences the club.
    OwnClub();
    AskLife(player_id);
  });
  gateway.On<RPC_CLUB_LIFE_HELP>([this](auto& call) { GotHelp(OwnClub(), call.req.message_id, player_id); });
}

// Mail

DataClubGift& ClubsService::SendLife(std::uint32_t sender_id, const std::string& sender_name, bool from_friend) {
  // The reference is good only until the next gift, which may move the whole vector.
  DataClubGift& gift = gifts.emplace_back();
  // Gifts and invites draw on one counter, so no two pieces of mail share an id.
  gift.id = ++last_mail_id;
  gift.player_id = player_id;
  gift.sender_id = sender_id;
  gift.sender_name = sender_name;
  gift.from_friend = from_friend;
  gift.ctime = gateway.now();
  gift.items_count = 1;
  return gift;
}

void ClubsService::Invite(const Club& club, std::uint32_t sender_id, const std::string& sender_name) {
  DataClubInvite& invite = invites.emplace_back();
  invite.id = ++last_mail_id;
  invite.player_id = player_id;
  invite.sender_id = sender_id;
  invite.sender_name = sender_name;
  invite.club_id = club.info.id;
  invite.club_name = club.info.name;
  invite.ctime = gateway.now();
}

void ClubsService::ServeMail() {
  gateway.On<RPC_CLUB_GET_MAIL>([this](auto& call) {
    // Reading doesn't empty the lists: the same mail comes with the next call until a test takes
    // it out.
    call.rsp.gifts = gifts;
    call.rsp.invites = invites;
  });
  gateway.On<RPC_CLUB_GIFT>([](auto&) {});
  gateway.On<RPC_CLUB_FRIEND_INVITE>([this](auto&) { OwnClub(); });
}

// Ratings

ClubRatingMember ClubsService::Rate(const Club& club, const ClubMember& member) const {
  ClubRatingMember rated;
  rated.player_id = member.player_id;
  rated.name = member.name;
  rated.level = member.level;
  // Cups follow from the level, so a member at level 51 has 153 and the order of the ratings is
  // known beforehand.
  rated.cups = member.level * 3;
  rated.club_id = club.info.id;
  rated.club_name = club.info.name;
  rated.club_flag = club.info.flag;
  rated.club_owner = member.player_id == club.info.owner_id;
  return rated;
}

void ClubsService::ServeRatings() {
  gateway.On<RPC_CLUB_GET_RATINGS>([this](auto& call) {
    for (const auto& [id, club] : clubs) {
      ClubRatingEntry& entry = call.rsp.clubs_global.emplace_back();
      entry.club_id = id;
      entry.flag = club.info.flag;
      entry.name = club.info.name;
      entry.members = club.info.members;
      entry.score = club.info.level * 10;
      for (const ClubMember& member : club.members) call.rsp.members_global.push_back(Rate(club, member));
    }
    std::ranges::sort(call.rsp.clubs_global, std::greater{}, &ClubRatingEntry::score);
    std::ranges::sort(call.rsp.members_global, std::greater{}, &ClubRatingMember::cups);
    // The region gets the better half of the sorted clubs, rounded down: 2 of 4, 1 of 3, none of
    // 1. It has to be cut after the sort.
    call.rsp.clubs_region.assign(call.rsp.clubs_global.begin(),
                                 call.rsp.clubs_global.begin() + std::ptrdiff_t(call.rsp.clubs_global.size() / 2));
  });
  gateway.On<RPC_CLUB_GET_MEMBERS_BY_IDS>([this](auto& call) {
    // The answer has one entry for each id, in the order asked. For someone without a club only
    // player_id is filled in.
    for (const std::uint32_t id : call.req.ids) {
      ClubRatingMember found;
      found.player_id = id;
      if (const Club* club = ClubOf(id))
        found = Rate(*club, *std::ranges::find(club->members, id, &ClubMember::player_id));
      call.rsp.members.push_back(found);
    }
  });
}

}  // namespace game
