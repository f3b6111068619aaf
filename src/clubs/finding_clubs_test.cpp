/*
 * Plays the game against simulated club servers to check how a player gets into a club, notices
 * that they have lost one, and hears of answers to requests for private clubs. Many tests change
 * the servers directly, with Leave, LetIn or the clubs' own fields, so that the client's picture
 * is out of date, then press buttons or step the game until it catches up. Membership thus has two
 * sides, my_club in the hub window and ClubOf on the servers. Tests on the fixtures reach the hub
 * through OpenClubs, while those that build their own game from a visit have FindVisit lead it to
 * the right window before they press anything there.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "clubs/chat/chat_tab.h"
#include "clubs/clubs_hub.h"
#include "clubs/clubs_test.h"
#include "clubs/windows/ui_club_about_generic.h"
#include "clubs/windows/ui_club_about_mine.h"
#include "clubs/windows/ui_club_edit.h"
#include "clubs/windows/ui_club_request_join_private.h"
#include "clubs/windows/ui_clubs_announcement.h"
#include "clubs/windows/ui_clubs_force.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "engine/canvas/label.h"
#include "engine/input/input.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "testing/game/played_game.h"
#include "testing/gateway/clubs_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_maintenance.h"

namespace game {
namespace {

TEST_F(InAClub, FindsOtherClubsWhenExpelledAndLosesNoCoinsForHelpUnderWay) {
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  // Has to be set before the press, as it applies to the next help call. The delay keeps that call
  // under way when the player is expelled half a second later.
  game.gateway.Next<RPC_CLUB_LIFE_HELP>(Mishap::Late(2));
  game.Press("bubble_plate/btn");
  game.Step(0.5f);
  servers.Leave(servers.player_id, true);
  EXPECT_TRUE(
      game.StepUntil([&] { return !window().my_club && window().PanelPart("clubs_list_scroll_view")->IsActive(); }));
  // The result is ignored on purpose: whether the wait ends by a change or by running out, the
  // exact sum below decides. Waiting for any change also lets a wrong amount show up.
  game.StepUntil([&] { return game.Has(EnumStock::MONEY) != coins; }, 4);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + game.root().clubs_hub->config().help_reward.amount);
}

TEST_F(InAClub, FindsOtherClubsWhenExpelledWhileTheyWrite) {
  game.Press("btn_write");
  game.Step(0.3f);
  Input::Get().TypeText("Не на");
  game.Step(0.2f);
  servers.Leave(servers.player_id, true);
  game.Step(3);
  // Enter was never pressed, so the half-written message must not be sent when the chat gives way
  // to the list.
  EXPECT_TRUE(game.gateway.Received<RPC_CLUB_ROOM_SAY>().empty());
  // Asserted, since window() in the next line would dereference null if the hub had closed.
  ASSERT_TRUE(UI::Find<UIClubsHub>());
  EXPECT_TRUE(window().PanelPart("clubs_list_scroll_view")->IsActive());
}

TEST_F(InAClub, FindsOtherClubsWhenExpelledBehindTheirBack) {
  for (const char* way : {"btn_about_club", "club_screen_anim/flag"}) {
    game.Press("marks_tgl/mark_02");
    game.Step(1);
    // No step lies between this and the press, so the window still takes the player for a member
    // when the button is pressed.
    servers.Leave(servers.player_id, true);
    game.Press(way);
    EXPECT_TRUE(game.StepUntil([&] {
      return !window().my_club && window().PanelPart("clubs_list_scroll_view")->IsActive();
    })) << way;
    // Makes the player a member again for the second way. Otherwise my_club would already be
    // empty, and the condition above could hold without the press having done anything.
    servers.LetIn(*servers.FindByName(CLUB), ClubsService::Member(servers.player_id, "Marta", 31));
    window().RefreshMembershipStatus().Forget();
    game.Step(1);
  }
}

TEST_F(InAClub, FindsOtherClubsWhenTheyWantToLeaveTheOneThatHasExpelledThem) {
  game.Press("club_screen_anim/flag");
  game.Await<UIClubAboutMine>();
  servers.Leave(servers.player_id, true);
  game.Press("btn_container/red_btn");
  // The attempt to leave ends in this dialog, yet the hub behind it must still drop the club and
  // show the list.
  game.Await<UIMaintenance>();
  EXPECT_TRUE(
      game.StepUntil([&] { return !window().my_club && window().PanelPart("clubs_list_scroll_view")->IsActive(); }));
}

TEST_F(InAClub, FindsOtherClubsWhenTheyChangeTheOneThatTheyHaveLeftOnAnotherDevice) {
  // Ownership is set on the servers before the club's window opens, as the test needs the way from
  // there to the editing window.
  servers.FindByName(CLUB)->info.owner_id = servers.player_id;
  game.Press("club_screen_anim/flag");
  game.Press("btn_container/green_btn");
  game.Await<UIClubEdit>();
  servers.Leave(servers.player_id);
  game.Press("save_btn");
  EXPECT_TRUE(game.StepUntil([&] { return !window().my_club; }));
}

TEST_F(InAClub, FindsOtherClubsWhenExpelledWhileNobodyIsConnected) {
  // The sockets go first, so the expulsion happens while there is no connection to announce it.
  // The long wait below leaves time to find out later.
  game.gateway.DropSockets();
  servers.Leave(servers.player_id, true);
  const auto sees_others = [&] {
    return !window().my_club && window().PanelPart("clubs_list_scroll_view")->IsActive();
  };
  EXPECT_TRUE(game.StepUntil(sees_others, 15));
}

TEST_F(InAClub, IsOfferedNoFirstClubOnceTheyAreInOne) {
  ClubsHub& hub = *game.root().clubs_hub;
  // Both flags are raised so that the refresh is seen to clear just the one for a first club and
  // to leave the one for a change alone.
  hub.force_join_available = hub.force_change_available = true;
  window().RefreshMembershipStatus().Forget();
  game.Step(1);
  EXPECT_FALSE(hub.force_join_available);
  EXPECT_TRUE(hub.force_change_available);
}

TEST_F(InAClub, IsNotUrgedToJoinOneWhileTheServersAreAway) {
  game.gateway.is_away = true;
  game.Kill();
  game.ComeHome();
  // The servers still count the player as a member, but the client can't ask them. It shows the
  // icon of a player without a club, and must not add the mark to it.
  EXPECT_TRUE(game.IsShown("club_icon_closed"));
  EXPECT_FALSE(game.IsShown("club_icon_closed/club_icon_mark"));
}

TEST_F(InAClub, IsOfferedNoOtherClubOnceTheyLeadTheirs) {
  game.root().limits->Inc({EnumLimit::club_force_change_available, window().my_club->id}, G::GetTimeStamp());
  servers.FindByName(CLUB)->info.owner_id = servers.player_id;
  window().RefreshMembershipStatus().Forget();
  game.Step(2);
  // Makes sure that the refresh has brought the ownership. Without it, a count of zero bubbles
  // would prove nothing about leaders.
  ASSERT_TRUE(window().is_owner());
  EXPECT_EQ(CountBubbles("bubble_club_change"), 0);
}

TEST(ClubsWithoutServers, AreAnnouncedAndSayThatTheyNeedAConnection) {
  PlayedGame game({.level = 31, .knows_everything = true});
  game.ComeHome();
  EXPECT_FALSE(game.Find("club_icon_closed")) << "nothing is behind it";
  // Opened directly, as there is no icon to press.
  UIClubsAnnouncement::Open(true);
  game.Await<UIClubsAnnouncement>();
  game.Press("club_join/green_btn");
  EXPECT_EQ(game.Await<UIMaintenance>().message,
            "Нет доступа к клубам. Пожалуйста, проверьте подключение к интернету.");
  // The player must be able to act on the dialog, so the failed attempt may not leave input
  // switched off.
  EXPECT_TRUE(UI::input_enabled());
}

// Other ways into a club

struct Way {
  // Also becomes the name of the test, so it must be unique among the ways and hold only letters,
  // digits and underscores.
  const char* visit;
  const char* row;  // of the club that is chosen
};

// Doesn't derive from Clubs, because the game has to be built from the visit in the parameter.
class WayIntoAClub : public ::testing::TestWithParam<Way> {};

TEST_P(WayIntoAClub, EndsInItsChat) {
  PlayedGame game(GetParam().visit);
  FindVisit(GetParam().visit).lead(game);
  auto& servers = game.gateway.Get<ClubsService>();
  // Zero stands for no club. A player who starts in one must end in another, so the old id is kept
  // for comparison.
  const std::uint32_t before = servers.ClubOf(servers.player_id) ? servers.ClubOf(servers.player_id)->info.id : 0;

  // A player who looks at a club and doesn't join comes back to where they were.
  game.Press(GetParam().row);
  game.Await<UIClubAboutGeneric>().CloseSelf();
  game.Step(2);
  game.Press(GetParam().row);
  game.Await<UIClubAboutGeneric>();
  game.Press("green_btn");
  // The hub may not be open yet, hence the check for null. With before at 7, a window that still
  // shows club 7 doesn't count; with before at 0, any club with another id does.
  const auto is_there = [&] {
    const auto* window = UI::Find<UIClubsHub>();
    return window && window->my_club && window->my_club->id != before;
  };
  EXPECT_TRUE(game.StepUntil(is_there, 15)) << game.OpenWindows();
  // Gives a window that would wrongly open late the time to do so before the list of open windows
  // is searched.
  game.Step(3);
  EXPECT_EQ(game.OpenWindows().find("UIClubsForce"), std::string::npos);
  EXPECT_EQ(servers.ClubOf(servers.player_id)->info.id, UI::Find<UIClubsHub>()->my_club->id);
}

// The rows of the search have another path than those of the other visits. The lambda names the
// tests after their visits, as in Clubs/WayIntoAClub.EndsInItsChat/first_club.
INSTANTIATE_TEST_SUITE_P(
    Clubs, WayIntoAClub,
    ::testing::Values(Way{"clubs", "clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn"},
                      Way{"club_search", "clubs_list_scroll_view/viewport/bubbles/bubble/plate/btn"},
                      Way{"first_club", "clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn"},
                      Way{"better_club", "clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn"}),
    [](const auto& way) { return std::string(way.param.visit); });

TEST(BetterClub, IsNotFoundWhenThePlayersOwnIsTheOnlyOne) {
  PlayedGame game("better_club");
  auto& servers = game.gateway.Get<ClubsService>();
  // The player's club is looked up once, when the lambda is made, and told from the rest by its
  // address. The others go before the visit is led, so that the suggestion finds none of them.
  std::erase_if(servers.clubs,
                [own = servers.ClubOf(servers.player_id)](const auto& club) { return &club.second != own; });
  FindVisit("better_club").lead(game);
  game.Step(1);
  EXPECT_TRUE(UI::Find<UIClubsForce>()->Part("object_anchor/object_anim/no_clubs")->IsActive());
}

TEST(BetterClub, IsNotWorthLeavingTheOldOneForWhileItIsFull) {
  PlayedGame game("better_club");
  FindVisit("better_club").lead(game);
  auto& servers = game.gateway.Get<ClubsService>();
  const ClubsService::Club* const own = servers.ClubOf(servers.player_id);
  // Fills each club but the player's own up to MAX_MEMBERS. Club 3 gets members 300, 301 and so
  // on, so the ids made for different clubs don't overlap as long as none needs more than 100.
  for (auto& [id, club] : servers.clubs)
    for (std::uint32_t i = 0; &club != own && club.members.size() < ClubsService::MAX_MEMBERS; ++i)
      servers.LetIn(club, ClubsService::Member(100 * id + i, "Kim", 40));
  game.Press("clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn");
  game.Await<UIClubAboutGeneric>();
  game.Press("green_btn");
  game.Step(2);
  // Compares addresses: the refused attempt must leave the player in the very club they had.
  EXPECT_EQ(servers.ClubOf(servers.player_id), own);
}

TEST(BetterClub, IsJoinedAtTheSecondAttemptThoughTheOldOneIsLeftAtTheFirst) {
  // With a lost request the servers never hear of the first attempt; with a lost reply they have
  // carried it out and only the client doesn't know. The second press must lead into the club in
  // both cases.
  for (const Mishap& mishap : {Mishap::LostRequest(), Mishap::LostReply()}) {
    PlayedGame game("better_club");
    FindVisit("better_club").lead(game);
    // Spoils just the next join call, so the one after the second press goes through.
    game.gateway.Next<RPC_CLUB_JOIN>(mishap);
    game.Press("clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn");
    game.Await<UIClubAboutGeneric>();
    game.Press("green_btn");
    game.Await<UIMaintenance>().CloseSelf();
    game.Step(1);
    game.Press("green_btn");
    EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIClubsHub>() && UI::Find<UIClubsHub>()->my_club; }, 15))
        << game.OpenWindows();
  }
}

TEST(BetterClub, IsNoLongerComparedToTheOldOneThatWasLeftForIt) {
  PlayedGame game("better_club");
  FindVisit("better_club").lead(game);
  // In a private club the button sends a request instead of joining at once. The player has then
  // left the old club without being in a new one, and the title must be the one for joining, not
  // for comparing.
  for (auto& [id, club] : game.gateway.Get<ClubsService>().clubs) club.info.type = ClubType::Private;
  game.Press("clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn");
  game.Await<UIClubAboutGeneric>();
  game.Press("green_btn");
  game.Step(2);
  EXPECT_EQ(UI::Find<UIClubsForce>()->Part("object_anchor/object_anim/title/text").As<Label>().text, "Вступить в клуб");
}

TEST(OtherClubs, ThatHaveLetThePlayerInMeanwhileAreFoundWhenOneRefuses) {
  for (const ClubType type : {ClubType::Open, ClubType::Private}) {
    PlayedGame game("clubs");
    auto& servers = game.gateway.Get<ClubsService>();
    FindVisit("clubs").lead(game);
    servers.FindByName(CLUB)->info.type = type;
    UI::Find<UIClubsHub>()->OpenInfo(servers.FindByName(CLUB)->info.id);
    game.Await<UIClubAboutGeneric>();
    // Happens while the other club's window is already open, so the button acts for a player who,
    // unknown to the client, is a member elsewhere. Both types are tried, since one is joined and
    // the other asked.
    servers.LetIn(*servers.FindByName("The Night Owls"), ClubsService::Member(servers.player_id, "Marta", 31));
    game.Press("green_btn");
    EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIClubsHub>()->my_club.has_value(); }));
  }
}

TEST_F(Clubs, AreSaidToBeMissingWhereThereAreNone) {
  // Must come before OpenClubs, so that the hub finds the list empty from the start.
  servers.clubs.clear();
  OpenClubs();
  EXPECT_TRUE(UI::Find<UIClubsHub>()->connection_indicator()->IsActive());
}

// Private clubs

TEST_F(Clubs, APrivateClubAnswersARequestWhileThePlayerIsAway) {
  ClubsService::Club& owls = *servers.FindByName("The Night Owls");
  // A pending request is kept as a limit under the club's id. It is at its maximum once the
  // request has been made, and gone once the answer is known.
  const LimitId request{EnumLimit::club_priv_club_join_request, owls.info.id};
  OpenClubs();
  UI::Find<UIClubsHub>()->OpenInfo(owls.info.id);
  game.Await<UIClubAboutGeneric>();
  game.Press("green_btn");
  EXPECT_TRUE(game.StepUntil([&] { return game.root().limits->IsMax(request); }));

  servers.LetIn(owls, ClubsService::Member(servers.player_id, "Marta", 31));
  game.Restart(game.HOUR);
  // Read after the restart and before the hub opens, so that the difference below is exactly the
  // reward for joining a first club.
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  OpenClubs();
  EXPECT_FALSE(game.root().limits->HasAnyRelated(request));
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + game.root().clubs_hub->config().first_time_join_reward.amount);
  // The hub is closed before the dialog about the answer is awaited.
  UI::Find<UIClubsHub>()->CloseSelf();
  game.Await<UIClubRequestJoinPrivate>();
}

TEST_F(Clubs, APrivateClubAnswersARequestWhileThePlayerLooksAround) {
  ClubsService::Club& owls = *servers.FindByName("The Night Owls");
  OpenClubs();
  // Counts the request directly, with the hub already open. Opening the hub thus can't be what
  // reveals the answer; changing tabs has to.
  game.root().limits->Inc({EnumLimit::club_priv_club_join_request, owls.info.id}, G::GetTimeStamp());
  servers.LetIn(owls, ClubsService::Member(servers.player_id, "Marta", 31));
  for (const char* tab : {"marks_tgl/mark_03", "marks_tgl/mark_02"}) {
    game.Press(tab);
    game.Step(1);
  }
  EXPECT_TRUE(UI::Find<UIClubsHub>()->PanelPart("chat_scroll_view_anim")->IsActive());
}

TEST_F(Clubs, ClubsThatDoNotAnswerInADayHaveRefused) {
  const LimitId request{EnumLimit::club_priv_club_join_request, servers.FindByName("The Night Owls")->info.id};
  // A second request shows that each club is reported by itself and not just the first one found.
  const std::uint32_t another = servers.Add("The Larks", ClubType::Private, {servers.Member(900, "Ada", 40)}).info.id;
  game.root().limits->Inc(request, G::GetTimeStamp());
  game.root().limits->Inc({request.limit, another}, G::GetTimeStamp());
  OpenClubs();
  // Before the day is over, the dialog is in the state of a request that still waits.
  EXPECT_EQ(game.Await<UIClubRequestJoinPrivate>().window_class->Name(), UIClubRequestJoinPrivate::ACTIVE);
  game.MoveCalendar(game.DAY);
  const auto are_told = [] { return UI::FindAll<UIClubRequestJoinPrivate>().size() == 2; };  // of each
  EXPECT_TRUE(game.StepUntil(are_told));
  EXPECT_FALSE(game.root().limits->HasAnyRelated(request));
  // The refusals have been told, so neither a restart nor another visit to the hub may bring them
  // up again.
  game.Restart(game.HOUR);
  OpenClubs();
  game.Step(2);
  EXPECT_FALSE(UI::Find<UIClubRequestJoinPrivate>());
}

TEST_F(Clubs, UrgeNobodyToJoinOneWhoWaitsForAnother) {
  const LimitId request{EnumLimit::club_priv_club_join_request, servers.FindByName("The Night Owls")->info.id};
  const auto are_suggested = [] { return UI::Find<UIClubsForce>() != nullptr; };
  // Stays set throughout, so the request is all that holds the suggestion back.
  game.root().clubs_hub->force_join_available = true;
  game.root().limits->Inc(request, G::GetTimeStamp());
  game.ComeHome();
  EXPECT_FALSE(game.StepUntil(are_suggested, 3));
  game.root().limits->Remove(request);
  game.WinLevel();
  // The counterpart to the check above: once the request is gone, the suggestion does come after a
  // won level, which shows that its absence was due to the request.
  EXPECT_TRUE(game.StepUntil(are_suggested, 10)) << game.OpenWindows();
}

}  // namespace
}  // namespace game
