/*
 * Adds visits to the clubs, played against a ClubsService in the test gateway. WithClubs splits a
 * visit into three stages: before_start fills the service and may put the player in a club,
 * prepare sets the name and the limits in the game according to that, and the lead walks through
 * the windows. JoinClub and MakePlayerLeader are meant for the first stage, OpenClubs and the
 * functions built on it for the last. What the service holds when the lead starts decides which
 * screens it meets.
 */
#include <utility>

#include "account/profile/player_profile.h"
#include "account/social/facebook_network_mock.h"
#include "account/social/ui_facebook_login_reward_presentation.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_about_generic.h"
#include "clubs/windows/ui_club_about_mine.h"
#include "clubs/windows/ui_club_edit.h"
#include "clubs/windows/ui_club_exit.h"
#include "clubs/windows/ui_club_flag.h"
#include "clubs/windows/ui_club_gifts.h"
#include "clubs/windows/ui_club_invitation.h"
#include "clubs/windows/ui_club_request_join_private.h"
#include "clubs/windows/ui_club_search.h"
#include "clubs/windows/ui_club_send_life.h"
#include "clubs/windows/ui_club_transfer_club_ownership.h"
#include "clubs/windows/ui_clubs_announcement.h"
#include "clubs/windows/ui_clubs_force.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "engine/input/input.h"
#include "progression/inventory/limits.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/gateway/clubs_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_message.h"

namespace game {
namespace {

using Steps = std::function<void(PlayedGame&)>;
constexpr const char* CLUB = "The Gardeners";
constexpr const char* PLAYER = "Marta";

ClubsService& Clubs(PlayedGame& game) {
  return game.gateway.Get<ClubsService>();
}

// Without before_start steps the player has no club, though the service still has clubs to offer.
GameState WithClubs(std::string name, std::string about, Steps lead, Steps before_start = nullptr) {
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 31,
          .knows_everything = true,
          .with_server = true,
          .before_start =
              [before_start](PlayedGame& game) {
                // The clubs are made first, because the steps after this look them up by name. An
                // empty function counts as false and is skipped.
                Clubs(game).Populate();
                if (before_start) before_start(game);
              },
          .prepare =
              [](PlayedGame& game) {
                G::self->player_profile->SetName(PLAYER);
                // A player who has a club is marked as having joined before; for one without, the
                // limit stays untouched.
                if (Clubs(game).ClubOf(Clubs(game).player_id))
                  G::self->limits->Inc(EnumLimit::club_first_time_join, G::GetTimeStamp());
                // The game has suggested a club already, so it stays silent: the visits go there by themselves.
                G::self->limits->Inc(EnumLimit::club_join_ui_opened_first_time, G::GetTimeStamp());
              },
          .lead = std::move(lead)};
}

// The numbers are the ids of the members who write. The calls are made in the order in which the
// chat is to be filled.
void JoinClub(PlayedGame& game) {
  Clubs(game).Join(CLUB, PLAYER);
  Clubs(game).Say(201, "Good morning! Who's playing today?");
  Clubs(game).Say(204, "Me! I'm stuck on level 47: nothing but boxes again, and not one rocket. Any advice?");
  Clubs(game).Say(202, "Hammer first, then the corner");
  Clubs(game).AskLife(205);
}

void OpenClubs(PlayedGame& game) {
  game.ComeHome();
  // The icon has another name when the game knows of a club, so the choice is made from the hub
  // and not from the visit.
  game.Press(game.root().clubs_hub->last_club ? "club_icon_opened" : "club_icon_closed");
  // The announcement may come or not. The wait is short, and if nothing appears the steps simply
  // go on.
  if (game.WaitFor("UIClubsAnnouncement", 1)) game.Press("club_join/green_btn");
  game.Await<UIClubsHub>();
}

// Makes a step that opens the hub and then a tab: mark_02 presses marks_tgl/mark_02. The closure
// keeps the bare pointer, so pass a string literal.
Steps OnTab(const char* mark) {
  return [mark](PlayedGame& game) {
    OpenClubs(game);
    game.Press(std::string("marks_tgl/") + mark);
    game.Step(1.5f);
  };
}

// The flag is on the club's screen, so the player needs a club; the visits that come here use
// MakePlayerLeader.
void OpenMyClub(PlayedGame& game) {
  OpenClubs(game);
  game.Press("club_screen_anim/flag");
  game.Await<UIClubAboutMine>();
}

void MakePlayerLeader(PlayedGame& game) {
  JoinClub(game);
  // The owner is changed in the service's record after joining. This happens before the game
  // starts, so the game sees the player as leader from the beginning.
  Clubs(game).FindByName(CLUB)->info.owner_id = Clubs(game).player_id;
}

void ConnectToFriends(PlayedGame& game) {
  // The number of friends and the mock are set before the tab opens, since the button there
  // connects to the network.
  FacebookNetworkMock::fake_friends_amount().Update(5);
  FacebookNetworkMock::CreateMock();
  OnTab("mark_04")(game);
  game.Press("btn_connect");
  game.Await<UIMessage>().OnPressedButton();  // input is locked, but for this button
  game.Await<UIFacebookLoginRewardPresentation>();
  game.Press("green_btn");
  game.Step(6);
}

void AddClubTabVisits(Visits& visits) {
  // OpenClubs leads this visit to the list of clubs and club_chat to the chat; JoinClub makes the
  // difference.
  visits.push_back(WithClubs("clubs", "clubs to join", OpenClubs));
  visits.push_back(WithClubs("club_creation", "founding a club", OnTab("mark_01")));
  visits.push_back(WithClubs("club_chat", "the chat of the player's club", OpenClubs, JoinClub));
  visits.push_back(WithClubs("club_evening", "what a leader finds in the chat", OpenClubs, [](PlayedGame& game) {
    MakePlayerLeader(game);
    Clubs(game).Say(Clubs(game).player_id, "Hello, everybody! Are we baking today?");
    // The candidate is not a member yet, so the request is posted to the club as a message of its
    // own.
    ClubRoomMessageJoinPrivate request;
    request.candidate = ClubsService::Member(311, "Theodore", 44);
    Clubs(game).Post(*Clubs(game).FindByName(CLUB), request);
    // The player asks for a life first, as the help of member 202 answers that request.
    Clubs(game).AskLife(Clubs(game).player_id);
    Clubs(game).HelpPlayer(202);
  }));
  visits.push_back(WithClubs(
      "club_present", "a member has bought the season's ticket",
      [](PlayedGame& game) {
        // The message names the battle pass of the season started here. It is posted after the hub
        // has opened, so it arrives while the chat is on the screen.
        ClubRoomMessageBattlePassReward message;
        message.battle_pass_id = RunSeason().GetProto()->id;
        message.sender_id = 203;
        message.sender_name = "Gleb";
        OpenClubs(game);
        // An ordinary life is sent, and the reference to it is then used to turn it into a card's
        // reward with a rocket.
        DataClubGift& present = Clubs(game).SendLife(203, "Gleb");
        present.gift_type = EnumClubGiftType::GOLDEN_CARD_REWARD;
        present.item_proto_id = Configs::ID("@m3/boosters/rocket");
        Clubs(game).Post(*Clubs(game).FindByName(CLUB), message);
        game.Step(1);
      },
      JoinClub));
  visits.push_back(WithClubs("club_members", "who is in the club", OnTab("mark_02"), JoinClub));
  visits.push_back(WithClubs("club_ratings", "the best clubs", OnTab("mark_03"), JoinClub));
  visits.push_back(WithClubs("club_friends", "friends of a social network", ConnectToFriends, JoinClub));
}

void AddClubPageVisits(Visits& visits) {
  visits.push_back(WithClubs("club_page", "a club that one may join", [](PlayedGame& game) {
    OpenClubs(game);
    game.Press("clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn");
    game.Await<UIClubAboutGeneric>();
  }));
  visits.push_back(WithClubs("club_search", "finding a club by its name", [](PlayedGame& game) {
    OpenClubs(game);
    game.Press("btn_club_search");
    game.Await<UIClubSearch>();
    game.Step(1);
    // The text goes to the input and not to a field, so the search window needs the second before
    // this to be ready. The short step after it lets the text arrive before the search starts.
    Input::Get().TypeText("hip");
    game.Step(0.2f);
    game.Press("search_btn");
    game.Step(1);
  }));
  visits.push_back(WithClubs("my_club", "the page of the player's club", OpenMyClub, MakePlayerLeader));
  visits.push_back(WithClubs(
      "club_settings", "its leader changes it",
      [](PlayedGame& game) {
        OpenMyClub(game);
        game.Press("btn_container/green_btn");
        game.Await<UIClubEdit>();
      },
      MakePlayerLeader));
  visits.push_back(WithClubs("club_flag", "choosing a flag", [](PlayedGame& game) {
    // OnTab only makes the step; the second pair of brackets runs it at once.
    OnTab("mark_01")(game);
    game.Press("club_flag_plate/btn");
    game.Await<UIClubFlag>();
  }));
  visits.push_back(WithClubs(
      "leaving_club", "the question before leaving",
      [](PlayedGame& game) {
        OpenMyClub(game);
        // The red button of the club's page leads out of the club, the green one in club_settings
        // to its editing.
        game.Press("btn_container/red_btn");
        game.Await<UIClubExit>();
      },
      MakePlayerLeader));
}

void AddClubMailVisits(Visits& visits) {
  visits.push_back(WithClubs(
      "club_gifts", "lives from members and friends",
      [](PlayedGame& game) {
        game.ComeHome();
        UIClubGifts::Open();
        game.Await<UIClubGifts>();
        game.Step(1);
      },
      [](PlayedGame& game) {
        // The gifts are sent before the game starts, so they are waiting when the window opens.
        JoinClub(game);
        for (const auto& [id, name] : {std::pair{201, "Irma"}, {202, "Otto"}, {203, "Gleb"}})
          Clubs(game).SendLife(id, name);
        Clubs(game).SendLife(261, "Cabin Boy", true);
      }));
  // There is no JoinClub here: lives can be sent to friends by a player without a club.
  visits.push_back(WithClubs("send_lives", "lives for friends", [](PlayedGame& game) {
    ConnectToFriends(game);
    game.Press("btn_send_message");
    game.Await<UIClubSendLife>();
  }));
  visits.push_back(WithClubs("club_invitation", "a friend's letter", [](PlayedGame& game) {
    game.ComeHome();
    Clubs(game).Invite(*Clubs(game).FindByName(CLUB), 201, "Irma");
    // The letter needs time to get from the service to the game. The icon is pressed once the hub
    // has counted it, and the wait is limited to 60.
    game.StepUntil([&] { return game.root().clubs_hub->invites.Count() > 0; }, 60);
    game.Press("post_icon");
    game.Await<UIClubInvitation>();
  }));
  visits.push_back(WithClubs("club_leader", "the club has a new leader", [](PlayedGame& game) {
    game.ComeHome();
    // The window is opened directly, and the leader in the service does not change.
    UIClubTransferClubOwnership::Open(EnumPendingPurpose::TransferClubOwnershipReceived, nullptr);
    game.Await<UIClubTransferClubOwnership>();
  }));
}

void AddSuggestionVisits(Visits& visits) {
  // WithClubs is not used, so the service is not populated, no limits are set, and the level is 12
  // instead of 31.
  visits.push_back({.name = "clubs_announcement",
                    .about = "what clubs are, before they open",
                    .level = 12,
                    .knows_everything = true,
                    .with_server = true,
                    .lead = [](PlayedGame& game) {
                      game.ComeHome();
                      game.Press("club_icon_closed");
                      game.Await<UIClubsAnnouncement>();
                    }});
  visits.push_back(WithClubs("first_club", "clubs for who has none", [](PlayedGame& game) {
    game.ComeHome();
    UIClubsForceJoin::Open(nullptr);
    game.Await<UIClubsForce>();
  }));
  // JoinClub is needed because this window suggests a change of club; first_club above goes
  // without it.
  visits.push_back(WithClubs(
      "better_club", "clubs for a member of a sleepy one",
      [](PlayedGame& game) {
        game.ComeHome();
        UIClubsForceChange::Open(EnumJoinClubFunnelOpenUI::ForceChange, nullptr);
        game.Await<UIClubsForce>();
      },
      JoinClub));
  visits.push_back(WithClubs("club_refusal", "two private clubs have not answered", [](PlayedGame& game) {
    for (const char* name : {"The Night Owls", "The Tea Rose"}) {
      // The club's id is part of the limit's key, so the two requests are kept apart.
      const LimitId request{EnumLimit::club_priv_club_join_request, Clubs(game).FindByName(name)->info.id};
      // The requests are dated two days back. With a time of 1000000 and a DAY of 86400 the stamp
      // would be 827200.
      G::self->limits->Inc(request, G::GetTimeStamp() - 2 * std::uint32_t(game.DAY));
    }
    game.ComeHome();
    game.Press("club_icon_closed");
    game.Await<UIClubRequestJoinPrivate>();
  }));
  visits.push_back(WithClubs("club_request", "a private club thinks about it", [](PlayedGame& game) {
    const std::uint32_t club = Clubs(game).FindByName("The Night Owls")->info.id;
    // The same limit is dated now, so this request is still fresh. As above, it is set before the
    // icon is pressed.
    G::self->limits->Inc({EnumLimit::club_priv_club_join_request, club}, G::GetTimeStamp());
    game.ComeHome();
    game.Press("club_icon_closed");
    game.Await<UIClubRequestJoinPrivate>();
  }));
}

}  // namespace

void AddClubVisits(Visits& visits) {
  AddClubTabVisits(visits);
  AddClubPageVisits(visits);
  AddClubMailVisits(visits);
  AddSuggestionVisits(visits);
}

}  // namespace game
