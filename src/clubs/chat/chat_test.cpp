#include <gtest/gtest.h>

#include "clubs/chat/chat_tab.h"
#include "clubs/clubs_hub.h"
#include "clubs/clubs_test.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "engine/canvas/label.h"
#include "engine/input/input.h"
#include "progression/inventory/limits.h"
#include "records/net/social_calls.h"
#include "testing/game/played_game.h"
#include "testing/gateway/clubs_service.h"
#include "testing/gateway/tournaments_service.h"

namespace game {
namespace {

// Unheard is a message of a later version.
struct Unheard final : ClubRoomMessageText {
  const RecordTable& getTable() const override {
    static const RecordTable table = [] {
      RecordTable changed = ClubRoomMessageText::TABLE;
      changed.class_id = 4711;
      changed.create = []() -> BaseMetaStruct* { return new Unheard; };
      return changed;
    }();
    return table;
  }
};

TEST_F(InAClub, IsShownWhatOthersWriteJustAsTheyWroteIt) {
  const std::size_t before = Chat().size();
  servers.Say(201, "<size=900>Ой</size><sprite=0>");
  servers.Say(201, std::string("\xC3\x28 \xFF\xFE", 5));
  servers.Say(201, std::string(100'000, 'w'));
  servers.Post(*servers.FindByName(CLUB), ClubRoomMessage{});
  SocialPlayer no_message;
  game.gateway.Push(no_message);
  game.Step(1);
  const std::vector<std::string> chat = Chat();
  ASSERT_EQ(chat.size(), before + 3);
  EXPECT_EQ(chat[before], Label::Literal("<size=900>Ой</size><sprite=0>"));

  servers.Post(*servers.FindByName(CLUB), Unheard{}, 201);
  for (const char* tab : {"marks_tgl/mark_02", "marks_tgl/mark_01"}) {
    game.Press(tab);
    game.Step(1);
  }
  EXPECT_EQ(Chat(), chat);
}

TEST_F(InAClub, SeesHowOldMessagesAreWhileNobodyWritesMore) {
  game.MoveCalendar(2 * game.HOUR);
  game.Step(1);
  const SceneObject* const bubble = window().Owner().FindDeep("bubble_03(Clone)");
  EXPECT_EQ(bubble->FindDeep("time_text")->Get<Label>()->text, "2\u00A0ч");
}

TEST_F(InAClub, KeepsReadingAfterABreakAndWhenTheServersSayThingsTwice) {
  const std::vector<std::string> before = Chat();
  const ClubRoomMessageText said = servers.Say(202, "раз");
  game.Step(0.5f);
  ClubRoomMessageText again = said;
  game.gateway.Push(again);
  game.gateway.DropSockets();
  servers.Say(202, "два");  // while nobody is connected
  game.StepUntil([&] { return Chat().size() == before.size() + 2; }, 12);
  std::vector<std::string> expected = before;
  expected.insert(expected.end(), {"раз", "два"});
  EXPECT_EQ(Chat(), expected);

  // The game's own suggestions have no id by which a repeated one could be recognised.
  game.root().limits->Inc({EnumLimit::club_force_change_available, window().my_club->id}, G::GetTimeStamp());
  for (int i = 0; i < 2; ++i) {
    game.gateway.DropSockets();
    game.Step(7);
  }
  EXPECT_EQ(CountBubbles("bubble_club_change"), 1);
}

TEST_F(InAClub, IsInvitedToATournamentThatStartsWhileTheyChat) {
  game.gateway.Get<TournamentsService>().Announce(EnumTmntType::Clubs);
  ClubRoomMessageNewTmnt start;
  start.tmnt_id = 1;
  start.tmnt_type = EnumTmntType::Clubs;
  servers.Post(*servers.FindByName(CLUB), start);
  game.Step(2);
  EXPECT_EQ(CountBubbles("bubble_club_tournament"), 1);
}

TEST_F(InAClub, IsInvitedToATournamentThatHasStartedBeforeTheHouseKnowsOfIt) {
  window().CloseSelf();
  game.ComeHome();
  game.gateway.Get<TournamentsService>().Announce(EnumTmntType::Clubs);
  ClubRoomMessageNewTmnt start;
  start.tmnt_id = 1;
  start.tmnt_type = EnumTmntType::Clubs;
  servers.Post(*servers.FindByName(CLUB), start);
  OpenClubs();
  game.Step(1);
  EXPECT_EQ(CountBubbles("bubble_club_tournament"), 1);
}

TEST_F(InAClub, IsSentToNoLevelForATournamentThatHasEndedWhileTheyChat) {
  game.gateway.Get<TournamentsService>().Announce(EnumTmntType::Clubs, 60).is_counted_at_once = false;
  ClubRoomMessageNewTmnt start;
  start.tmnt_id = 1;
  start.tmnt_type = EnumTmntType::Clubs;
  servers.Post(*servers.FindByName(CLUB), start);
  game.Step(65);
  game.Press("bubble_club_tournament(Clone)/bubble_plate/green_btn");
  game.Step(1);
  EXPECT_EQ(game.Text("club_dialog_pivot/dialog_anim/text"), "Конкурс завершен");
  game.Press("marks_tgl/mark_02");
  game.Press("marks_tgl/mark_01");
  game.Step(1);
  EXPECT_EQ(CountBubbles("bubble_club_tournament"), 0);
}

TEST_F(InAClub, KeepsTheChatWhenTheirClubIsLookedUpTwiceAtOnce) {
  const std::vector<std::string> chat = Chat();
  for (int i = 0; i < 2; ++i) window().RefreshMembershipStatus().Forget();
  game.Step(3);
  EXPECT_EQ(Chat(), chat);
}

// The chat suggests another club, too. Only the device knows of that, and its clock was ahead.
TEST_F(InAClub, IsOnlyToldOfNewsThatTheyHaveNotRead) {
  const ClubsHub& hub = *game.root().clubs_hub;
  game.root().limits->Inc({EnumLimit::club_force_change_available, hub.last_club->id}, G::GetTimeStamp() + 3600);
  const auto is_told = [&hub] { return hub.HasNewMessages(); };
  window().CloseSelf();
  game.ComeHome();
  servers.Say(201, "Ау!");
  ASSERT_TRUE(game.StepUntil(is_told, 40));

  OpenClubs();
  game.Step(3);
  servers.Say(202, "Я здесь");
  game.Step(3);
  window().CloseSelf();
  game.ComeHome();
  EXPECT_FALSE(game.StepUntil(is_told, 40));
  servers.Say(201, "Уже ушла?");
  EXPECT_TRUE(game.StepUntil(is_told, 40));
}

TEST_F(InAClub, SendsWhatIsTypedWithEnterAndNotWithTheBackKey) {
  game.Press("btn_write");
  game.Step(0.3f);
  Input::Get().TypeText("Забудьте");
  game.Step(0.2f);
  Input::Get().PressKey(Key::Back);
  game.Step(1);
  EXPECT_TRUE(game.gateway.Received<RPC_CLUB_ROOM_SAY>().empty());
  Write("Привет");
  ASSERT_EQ(game.gateway.Received<RPC_CLUB_ROOM_SAY>().size(), 1u);
  EXPECT_EQ(Chat().back(), "Привет");
  EXPECT_TRUE(UI::Find<UIClubsHub>());
}

// What is shown of a room's past

struct Past {
  const char* what;
  std::vector<Poly<ClubRoomMessage>> history;  // the newest first, as the servers send it
  std::vector<std::uint32_t> shown;            // by their ids
};

template <class Message>
Poly<ClubRoomMessage> At(std::uint32_t id, std::uint32_t user_id, std::uint32_t counter = 0) {
  Message message;
  message.id = id;
  message.user_id = user_id;
  if constexpr (requires { message.counter; }) message.counter = counter;
  return message;
}

TEST_F(InAClub, ShowsOfOldRequestsOnlyThoseThatAreOpen) {
  using Ask = ClubRoomMessageAskLife;
  using Text = ClubRoomMessageText;
  constexpr std::uint32_t FIRST = 1000, ME = 7, STRANGER = 999;
  const Past pasts[] = {
      {"requests follow the texts", {At<Text>(FIRST + 2, 201), At<Ask>(FIRST + 1, 202)}, {FIRST + 2, FIRST + 1}},
      {"the player's newest alone, full or not", {At<Ask>(FIRST + 2, ME, 5), At<Ask>(FIRST + 1, ME)}, {FIRST + 2}},
      {"a member's newest, if it is open",
       {At<Ask>(FIRST + 4, 201, 5), At<Ask>(FIRST + 3, 201), At<Ask>(FIRST + 2, 201)},
       {FIRST + 3}},
      {"the oldest three of members",
       {At<Ask>(FIRST + 5, 205), At<Ask>(FIRST + 4, 204), At<Ask>(FIRST + 3, 203), At<Ask>(FIRST + 2, 202),
        At<Ask>(FIRST + 1, STRANGER)},
       {FIRST + 2, FIRST + 3, FIRST + 4}},
      {"nothing older than what is shown", {At<Text>(FIRST, 201), At<Text>(1, 201)}, {FIRST}},
  };
  UIClubsHub::ChatTab& chat = window().FindTab<UIClubsHub::ChatTab>();
  for (const Past& past : pasts) {
    auto history = past.history;
    chat.ProcessHistory(history);
    std::vector<std::uint32_t> ids;
    for (const auto& message : history) ids.push_back(message->id);
    EXPECT_EQ(ids, past.shown) << past.what;
  }
}

// What a later version says is read as the bare message.
TEST_F(InAClub, SeesWhatWasSaidHoweverManyHaveComeAndGoneSince) {
  const std::vector<std::string> chat = Chat();
  for (int i = 0; i < 40; ++i) {
    servers.Post(*servers.FindByName(CLUB), ClubRoomMessageEntered{}, 201);
    servers.Post(*servers.FindByName(CLUB), ClubRoomMessage{});
  }
  for (const char* tab : {"marks_tgl/mark_02", "marks_tgl/mark_01"}) {
    game.Press(tab);
    game.Step(1);
  }
  EXPECT_EQ(Chat(), chat);
}

}  // namespace
}  // namespace game
