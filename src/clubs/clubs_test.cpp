/*
 * Plays the clubs as a player would, by pressing buttons and stepping time, against a ClubsService
 * that stands for the servers and the other players. The fixtures build on each other: Clubs holds
 * a game, InAClub starts with the clubs' window open, and ClubEvening repeats one evening under
 * several network troubles. Tests act on the service directly to make others write, help or expel,
 * then step the game until the window shows it. Mishaps are set before the call they are to hit.
 * Many tests compare both sides, since the window and the servers have to agree in the end.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "battlepass/battle_pass_extensions.h"
#include "clubs/chat/chat_tab.h"
#include "clubs/club_gifts_manager.h"
#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_about_generic.h"
#include "clubs/windows/ui_club_about_mine.h"
#include "clubs/windows/ui_club_request_join_private.h"
#include "engine/canvas/label.h"
#include "engine/input/input.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/clubs/settings.h"
#include "records/net/account_calls.h"
#include "save/game_data.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/billing/purchase_request.h"
#include "shop/ui_money_reward.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/gateway/clubs_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_maintenance.h"

namespace game {
namespace {

constexpr const char* kClub = "Садовники";

// A visit's player, and the servers that play all others.
class Clubs : public ::testing::Test {
 protected:
  explicit Clubs(const char* visit = "clubs") : game(visit) {}

  // Can be called from wherever the game is, since it goes home first. The icon depends on the
  // club that the hub knows of, and the announcement is passed only if it appears. Inside the
  // fixtures this hides the free function of the same name.
  void OpenClubs() {
    game.ComeHome();
    game.Press(game.root().clubs_hub->last_club ? "club_icon_opened" : "club_icon_closed");
    if (game.WaitFor("UIClubsAnnouncement", 1)) game.Press("club_join/green_btn");
    game.Await<UIClubsHub>();
  }
  // The texts of the room, the oldest first. Those of hidden bubbles don't count.
  std::vector<std::string> Chat() const {
    std::vector<std::string> texts;
    const SceneObject& bubbles = UI::Find<UIClubsHub>()->Part("chat_scroll_view_anim/viewport/bubbles");
    // A bubble keeps its text at one of two paths, so both are tried. A bubble that has neither
    // adds nothing to the result.
    for (int i = 0; i < bubbles.ChildCount(); ++i)
      for (const char* path : {"bubble_plate/plate/message_text", "bubble_plate/text_container/message_text"})
        if (const SceneObject* text = bubbles.Child(i).Find(path); text && bubbles.Child(i).IsActiveSelf())
          texts.push_back(text->Get<Label>()->text);
    return texts;
  }
  // The pauses let the field open before the text is typed, and take the text in before Enter
  // sends it.
  void Write(const std::string& text) {
    game.Press("btn_write");
    game.Step(0.3f);
    Input::Get().TypeText(text);
    game.Step(0.1f);
    Input::Get().PressKey(Key::Enter);
    game.Step(1);
  }

  PlayedGame game;
  // Refers to a service inside the game's gateway, so it has to be declared after the game.
  ClubsService& servers = game.gateway.Get<ClubsService>();
};

// What befalls the first call of each kind.
struct Trouble {
  const char* name;
  Mishap mishap;
  bool drops_sockets = false;  // before each step
};

// The fold calls Next once for each type in the list: Spoil with two types makes two calls, each
// with the same mishap.
template <class... Calls>
void Spoil(Gateway& gateway, Mishap mishap) {
  (gateway.Next<Calls>(mishap), ...);
}
// Quiet is the measure for the others: an evening on which nothing goes wrong. DroppedSockets
// leaves the calls alone and only cuts the connections.
const Trouble kTroubles[] = {
    {"Quiet"},
    {"DroppedSockets", {}, true},
    {"LostRequests", Mishap::LostRequest()},
    {"LostReplies", Mishap::LostReply()},
    {"LateReplies", Mishap::Late(3)},
    {"RepeatedReplies", Mishap::Repeated()},
};

class ClubEvening : public Clubs, public ::testing::WithParamInterface<Trouble> {
 protected:
  // Comes back and tries again, as a player would, until it is done.
  void Do(const std::string& what, const std::function<void()>& step, const std::function<bool()>& is_done) {
    if (GetParam().drops_sockets) game.gateway.DropSockets();
    // Four attempts at most, each with its own wait. The sockets are dropped once, before the
    // first of them, so the retries meet a connection that is left in peace.
    for (int attempt = 0; attempt < 4 && !is_done(); ++attempt) {
      if (attempt > 0) OpenClubs();
      // Asked again after the clubs were reopened: if only the reply was lost, the servers have
      // done the work and the fresh window shows it. Repeating the step would then do it twice.
      if (!is_done()) step();
      game.StepUntil(is_done, 12);
    }
    EXPECT_TRUE(is_done()) << what << "; windows: " << game.OpenWindows();
  }
  // Exactly one: none would be a lost message, two a doubled one.
  bool Shows(const std::string& text) const { return std::ranges::count(Chat(), text) == 1; }
};

TEST_P(ClubEvening, DoublesNothingAndLosesNothing) {
  constexpr std::uint32_t kIda = 301;
  const Limits& limits = *game.root().limits;
  // Starting from nothing makes the money at the end the plain sum of the rewards that were paid.
  game.inventory().SetTotalAmount(EnumStock::MONEY, 0);
  // Each call of the evening that changes something on the servers meets the trouble once.
  Spoil<RPC_CLUB_MAKE, RPC_CLUB_ROOM_SAY, RPC_CLUB_LIFE_ASK, RPC_CLUB_LIFE_HELP, RPC_CLUB_LEAVE,
        RPC_CLUB_LEAVE_CONFIRM>(game.gateway, GetParam().mishap);
  OpenClubs();

  const auto found = [&] {
    game.Press("marks_tgl/mark_01");
    game.Press("club_name_plate");
    game.Step(0.2f);
    Input::Get().TypeText("Улитка 7");
    game.Step(0.2f);
    game.Press("btn_create_free");
  };
  Do("found", found, [&] { return UI::Find<UIClubsHub>() && UI::Find<UIClubsHub>()->my_club; });
  ASSERT_TRUE(servers.FindByName("Улитка 7"));
  // The reward for joining has its own window, which has to be gone before the chat's buttons are
  // pressed.
  game.StepUntil([] { return !UI::Exists<UIMoneyReward>(); });
  // The name holds markup on purpose, as does the greeting below.
  servers.LetIn(*servers.FindByName("Улитка 7"), ClubsService::Member(kIda, "<b>Ида</b>", 40));

  // The bubble shows the markup as plain characters, so the expected text is passed through
  // Literal like the shown one.
  const std::string greeting = Label::Literal("Привет <size=90>всем");
  Do(
      "write", [&] { Write("Привет <size=90>всем"); }, [&] { return Shows(greeting); });
  Do(
      "ask", [&] { game.Press("btn_ask"); }, [&] { return limits.IsMax(EnumLimit::club_ask_help); });
  // Both happen on the servers without the player: Ida answers the player's request, then makes
  // one of her own that the next step answers.
  servers.HelpPlayer(kIda);
  servers.AskLife(kIda);
  Do(
      "help", [&] { game.Press("bubble_plate/btn"); },
      [&] {
        return limits.IsMax({EnumLimit::club_respond_help_msg, kIda});
      });
  servers.Say(kIda, "До завтра!");
  EXPECT_TRUE(game.StepUntil([&] { return Shows("До завтра!"); }));
  // Checked again at the end, since a later repeat or reload of the history could have doubled the
  // greeting.
  EXPECT_TRUE(Shows(greeting));

  const auto leave = [&] {
    game.Press("club_screen_anim/flag");
    game.Press("btn_container/red_btn");
    // The confirmation is waited for and not demanded, as the attempt may end before it opens. Do
    // then tries again.
    if (game.WaitFor("UIClubExit", 3)) game.Press("green_and_red_btn_anchor/green_btn");
  };
  Do("leave", leave, [&] { return UI::Find<UIClubsHub>() && !UI::Find<UIClubsHub>()->my_club; });
  EXPECT_FALSE(servers.ClubOf(servers.player_id));
  const ConfClubs& conf = *game.root().clubs_hub->config();
  // One reward for the first club and one for the help. A retry that was paid twice would make the
  // sum too high, and a reward that was lost too low.
  EXPECT_EQ(game.Has(EnumStock::MONEY), conf.first_time_join_reward.amount + conf.help_reward.amount);
}

// The names of the troubles become part of the tests' names, for which gtest takes only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(Troubles, ClubEvening, ::testing::ValuesIn(kTroubles),
                         [](const auto& trouble) { return std::string(trouble.param.name); });

// A member's evening

// A message of a later version.
struct Unheard final : ClubRoomMessageText {
  const RecordTable& getTable() const override {
    // A copy of the text message's table in which only the class number and the creator differ, so
    // the fields can be read but the class is strange to the game. It is static because a
    // reference to it is returned.
    static const RecordTable table = [] {
      RecordTable changed = ClubRoomMessageText::TABLE;
      changed.class_id = 4711;
      changed.create = []() -> BaseMetaStruct* { return new Unheard; };
      return changed;
    }();
    return table;
  }
};

class InAClub : public Clubs {
 protected:
  // The window is opened in the constructor, so each test body starts in the club.
  InAClub() : Clubs("club_chat") { OpenClubs(); }
  // Looked up on each use, since tests close and reopen the window. It must be open when this is
  // called.
  UIClubsHub& window() const { return *UI::Find<UIClubsHub>(); }
};

TEST_F(InAClub, IsShownWhatOthersWriteJustAsTheyWroteIt) {
  const std::size_t before = Chat().size();
  servers.Say(201, "<size=900>Ой</size><sprite=0>");
  // Not valid UTF-8: C3 announces a second byte that 28 can't be, and FF and FE never occur in it.
  // The length of 5 covers all the bytes.
  servers.Say(201, std::string("\xC3\x28 \xFF\xFE", 5));
  servers.Say(201, std::string(100'000, 'w'));
  // A bare message without a kind, and then a record that is no message at all. Neither may add a
  // bubble or stop those that follow.
  servers.Post(*servers.FindByName(kClub), ClubRoomMessage{});
  SocialPlayer no_message;
  game.gateway.Push(no_message);
  game.Step(1);
  const std::vector<std::string> chat = Chat();
  // Three lines were said, and all three are shown, even the broken and the very long one.
  ASSERT_EQ(chat.size(), before + 3);
  EXPECT_EQ(chat[before], Label::Literal("<size=900>Ой</size><sprite=0>"));

  servers.Post(*servers.FindByName(kClub), Unheard{}, 201);
  // Leaving the chat and coming back makes it read the history again, which now holds the unknown
  // message too.
  for (const char* tab : {"marks_tgl/mark_02", "marks_tgl/mark_01"}) {
    game.Press(tab);
    game.Step(1);
  }
  EXPECT_EQ(Chat(), chat);
}

TEST_F(InAClub, KeepsReadingAfterABreakAndWhenTheServersSayThingsTwice) {
  const std::vector<std::string> before = Chat();
  const ClubRoomMessageText said = servers.Say(202, "раз");
  game.Step(0.5f);
  // The same message, with the same id, is sent a second time.
  ClubRoomMessageText again = said;
  game.gateway.Push(again);
  game.gateway.DropSockets();
  servers.Say(202, "два");  // while nobody is connected
  // Two more lines and not three: the repeated one is dropped by its id, and the one said during
  // the break is fetched after the return.
  game.StepUntil([&] { return Chat().size() == before.size() + 2; }, 12);
  std::vector<std::string> expected = before;
  expected.insert(expected.end(), {"раз", "два"});
  EXPECT_EQ(Chat(), expected);

  // What the game itself suggests has no number to be known by.
  game.root().limits->Inc({EnumLimit::club_force_change_available, window().my_club->id}, G::GetTimeStamp());
  // Each return to the room could add the suggestion anew. After two breaks there still has to be
  // one.
  for (int i = 0; i < 2; ++i) {
    game.gateway.DropSockets();
    game.Step(7);
  }
  int suggestions = 0;
  const SceneObject& bubbles = window().Part("chat_scroll_view_anim/viewport/bubbles");
  for (int i = 0; i < bubbles.ChildCount(); ++i) suggestions += bubbles.Child(i).Name() == "bubble_club_change(Clone)";
  EXPECT_EQ(suggestions, 1);
}

TEST_F(InAClub, CanStillLeaveWhileTheServersBreakOffEveryCall) {
  // Applies to every call that has no mishap of its own, until it is set back below.
  game.gateway.otherwise = Mishap::LostRequest();
  int calls = 0;
  // Declared after the counter that it refers to, so it is destroyed before it.
  const Subscription counts = window().clubs_api->OnCallStart.Subscribe([&calls](IRpc&) { ++calls; });
  game.Press("btn_ask");
  game.Step(20);
  // The game may try again while it gets no answer, but not without pause: fewer than 12 calls in
  // all this time.
  EXPECT_LT(calls, 12);
  EXPECT_TRUE(game.StepUntil([] { return UI::input_enabled(); }, 5));
  game.ComeHome();

  game.gateway.otherwise = {};
  OpenClubs();
  EXPECT_FALSE(Chat().empty());
}

TEST_F(InAClub, FindsOtherClubsWhenExpelledAndLosesNoCoinsForHelpUnderWay) {
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  // The reply comes at 2 and the expulsion at 0.5, so the player is out of the club before the
  // help is confirmed.
  game.gateway.Next<RPC_CLUB_LIFE_HELP>(Mishap::Late(2));
  game.Press("bubble_plate/btn");
  game.Step(0.5f);
  servers.Leave(servers.player_id, true);
  EXPECT_TRUE(game.StepUntil([&] { return !window().my_club && window().Part("clubs_list_scroll_view").IsActive(); }));
  // Stops at the first change of the coins. The exact sum below then shows that the reward was
  // paid, and paid once.
  game.StepUntil([&] { return game.Has(EnumStock::MONEY) != coins; }, 4);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + game.root().clubs_hub->config()->help_reward.amount);
}

TEST_F(InAClub, FindsOtherClubsWhenExpelledBehindTheirBack) {
  game.Press("marks_tgl/mark_02");
  game.Step(1);
  servers.Leave(servers.player_id, true);
  // No step is made between the expulsion and the press, so the window still believes in the club
  // when the button is used.
  game.Press("btn_about_club");
  EXPECT_TRUE(game.StepUntil([&] { return !window().my_club && window().Part("clubs_list_scroll_view").IsActive(); }));
}

TEST_F(InAClub, FindsOtherClubsWhenTheyWantToLeaveTheOneThatHasExpelledThem) {
  game.Press("club_screen_anim/flag");
  game.Await<UIClubAboutMine>();
  servers.Leave(servers.player_id, true);
  game.Press("btn_container/red_btn");
  // The servers refuse to let go somebody who isn't a member. The player is told so first, and
  // then sees the list.
  game.Await<UIMaintenance>();
  EXPECT_TRUE(game.StepUntil([&] { return !window().my_club && window().Part("clubs_list_scroll_view").IsActive(); }));
}

TEST_F(InAClub, FindsOtherClubsWhenExpelledWhileNobodyIsConnected) {
  game.gateway.DropSockets();
  // Happens while the sockets are down, so the window has to learn it when it connects again.
  servers.Leave(servers.player_id, true);
  const auto sees_others = [&] { return !window().my_club && window().Part("clubs_list_scroll_view").IsActive(); };
  EXPECT_TRUE(game.StepUntil(sees_others, 15));
}

TEST_F(InAClub, ComesBackToTheChatFromTheGiftsAndNotToAnotherWindow) {
  game.Press("marks_tgl/mark_03");
  game.Step(1);
  UIClubGifts::Open();
  game.Await<UIClubGifts>().JoinClub();
  game.Step(2);
  // The third tab was open before, yet the way back from the gifts leads to the chat.
  EXPECT_TRUE(window().Part("chat_scroll_view_anim").IsActive());
  window().CloseSelf();
  game.Step(3);
  // Closing once has to be enough. If the gifts had opened a second window, it would still be
  // here.
  EXPECT_FALSE(UI::Exists<UIClubsHub>());
}

TEST_F(InAClub, IsOfferedNoFirstClubOnceTheyAreInOne) {
  ClubsHub& hub = *game.root().clubs_hub;
  // Both offers are set although the player has a club. The check of the membership drops the
  // first one only, because the club is still the same.
  hub.force_join_available = hub.force_change_available = true;
  window().RefreshMembershipStatus().Forget();
  game.Step(1);
  EXPECT_FALSE(hub.force_join_available);
  EXPECT_TRUE(hub.force_change_available);
}

TEST_F(InAClub, KeepsTheChatWhenTheirClubIsLookedUpTwiceAtOnce) {
  const std::vector<std::string> chat = Chat();
  // Two checks run side by side, and the second to finish may not empty or double the chat.
  for (int i = 0; i < 2; ++i) window().RefreshMembershipStatus().Forget();
  game.Step(3);
  EXPECT_EQ(Chat(), chat);
}

TEST_F(InAClub, IsOnlyToldOfNewsThatTheyHaveNotRead) {
  const ClubsHub& hub = *game.root().clubs_hub;
  const auto is_told = [&hub] { return hub.HasNewMessages(); };
  window().CloseSelf();
  game.ComeHome();
  servers.Say(201, "Ау!");
  // Also shows that 40 is long enough for news to arrive, which gives the same wait at the end its
  // meaning.
  ASSERT_TRUE(game.StepUntil(is_told, 40));

  OpenClubs();
  game.Step(3);
  // Arrives while the chat is open, so it counts as read without any press.
  servers.Say(202, "Я здесь");
  game.Step(3);
  window().CloseSelf();
  game.ComeHome();
  EXPECT_FALSE(game.StepUntil(is_told, 40));
}

TEST_F(InAClub, SeesAtOnceWhatBecomesOfRequestsForLives) {
  game.Press("btn_ask");
  game.Step(1);
  // The help comes from the servers while the window is open, and the way to the gifts has to
  // appear without reopening it.
  servers.HelpPlayer(201);
  game.Step(1);
  game.Press("question_btn");
  game.Press("gifts_message_anim/pick_up_btn");
  game.Await<UIClubGifts>();
}

TEST_F(InAClub, CanHelpWhoAsksWhileTheyHelpAnother) {
  // Keeps the first help under way while another member asks.
  game.gateway.Next<RPC_CLUB_LIFE_HELP>(Mishap::Late(2));
  game.Press("bubble_plate/btn");
  game.Step(0.5f);
  const std::uint32_t request = servers.AskLife(206).id;
  game.Step(5);
  const auto* const shown = window().FindTab<UIClubsHub::ChatTab>().FindMessage(request);
  ASSERT_TRUE(shown);
  // The first help has ended by now, and what it did to the buttons may not have hit the new
  // request.
  EXPECT_TRUE(shown->Owner().Find("bubble_plate/btn")->IsActive());
}

TEST_F(InAClub, SendsWhatIsTypedWithEnterAndNotWithTheBackKey) {
  game.Press("btn_write");
  game.Step(0.3f);
  Input::Get().TypeText("Забудьте");
  game.Step(0.2f);
  Input::Get().PressKey(Key::Back);
  game.Step(1);
  // The back key discards the text, and nothing reaches the servers.
  EXPECT_TRUE(game.gateway.Received<RPC_CLUB_ROOM_SAY>().empty());
  Write("Привет");
  ASSERT_EQ(game.gateway.Received<RPC_CLUB_ROOM_SAY>().size(), 1u);
  EXPECT_EQ(Chat().back(), "Привет");
  // The back key has closed the input only, not the window around it.
  EXPECT_TRUE(UI::Find<UIClubsHub>());
}

TEST_F(InAClub, GetsEveryLifeOnceHoweverTheGameEnds) {
  for (const std::uint32_t friend_id : {201u, 202u, 203u}) servers.SendLife(friend_id, "Кто-то");
  window().CloseSelf();
  game.ComeHome();
  // Four fewer lives leave room for the three that were sent.
  game.root().player_lives->Add(-4);
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE);
  UIClubGifts::Open();
  game.Await<UIClubGifts>();
  game.Press("plate/save_btn");
  game.Step(1);
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives + 3);
  // Ends the game abruptly after the claim. The lives have to be kept already, and the gifts
  // mustn't be offered again.
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives + 3);
  EXPECT_EQ(game.root().clubs_hub->gifts.Count(), 0);
}

// What is shown of a room's past

struct Past {
  const char* what;
  std::vector<Poly<ClubRoomMessage>> history;  // the newest first, as the servers send it
  std::vector<std::uint32_t> shown;            // by their ids
};

// Builds a message of a given kind. The counter is set only in kinds that have one, so the same
// helper serves texts and requests.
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
  constexpr std::uint32_t kFirst = 1000, kMe = 7, kStranger = 999;
  // A counter of 5 is a full request. In the third case the newest of 201 is full, so the open one
  // before it is shown and the third is not. In the fourth, the request of 999 goes because that
  // is no member, and of the other four the oldest three stay, the oldest first.
  const Past pasts[] = {
      {"requests follow the texts", {At<Text>(kFirst + 2, 201), At<Ask>(kFirst + 1, 202)}, {kFirst + 2, kFirst + 1}},
      {"the player's newest alone, full or not", {At<Ask>(kFirst + 2, kMe, 5), At<Ask>(kFirst + 1, kMe)}, {kFirst + 2}},
      {"a member's newest, if it is open",
       {At<Ask>(kFirst + 4, 201, 5), At<Ask>(kFirst + 3, 201), At<Ask>(kFirst + 2, 201)},
       {kFirst + 3}},
      {"the oldest three of members",
       {At<Ask>(kFirst + 5, 205), At<Ask>(kFirst + 4, 204), At<Ask>(kFirst + 3, 203), At<Ask>(kFirst + 2, 202),
        At<Ask>(kFirst + 1, kStranger)},
       {kFirst + 2, kFirst + 3, kFirst + 4}},
      {"nothing older than what is shown", {At<Text>(kFirst, 201), At<Text>(1, 201)}, {kFirst}},
  };
  UIClubsHub::ChatTab& chat = window().FindTab<UIClubsHub::ChatTab>();
  for (const Past& past : pasts) {
    // Copied, because ProcessHistory changes the list that it is given.
    auto history = past.history;
    chat.ProcessHistory(history);
    std::vector<std::uint32_t> ids;
    for (const auto& message : history) ids.push_back(message->id);
    EXPECT_EQ(ids, past.shown) << past.what;
  }
}

TEST_F(InAClub, StartsAnewInTheMidstOfAnything) {
  // Each case starts a call of a different kind, whose reply is then on its way when the game
  // restarts.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"entering the room", [&] { game.Press("marks_tgl/mark_01"); }},
      {"asking", [&] { game.Press("btn_ask"); }},
      {"reading of members", [&] { game.Press("marks_tgl/mark_02"); }},
      {"ratings", [&] { game.Press("marks_tgl/mark_03"); }},
      {"opening", [&] { window().RefreshMembershipStatus().Forget(); }},
  };
  Gateway& gateway = game.gateway;
  for (const auto& [what, begin] : cases) {
    // The case before ended at home with its window gone.
    if (!UI::Find<UIClubsHub>()) OpenClubs();
    Spoil<RPC_CLUB_ENTER_ROOM, RPC_CLUB_LIFE_ASK, RPC_CLUB_GET_MEMBERS, RPC_CLUB_GET_RATINGS, RPC_CLUB_GET_MEMBERSHIP>(
        gateway, Mishap::Late(4));
    begin();
    // The restart comes at 0.3 and the reply only at 4, so it finds nobody left who asked.
    game.Step(0.3f);
    game.root().RestartGame();
    EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::TitleScreen; }, 60)) << what;
    // Long enough for the late reply to come in, which may open nothing over the title screen.
    game.Step(5);
    EXPECT_EQ(game.OpenWindows(), "UITitleScreen") << what;
    game.Press(PlayedGame::kPlay);
    game.ComeHome();
  }
}

TEST(ClubsWithoutServers, AreAnnouncedAndSayThatTheyNeedAConnection) {
  PlayedGame game({.level = 31, .knows_everything = true});
  game.ComeHome();
  game.Press("club_icon_closed");
  game.Await<UIClubsAnnouncement>();
  game.Press("club_join/green_btn");
  EXPECT_EQ(game.Await<UIMaintenance>().message,
            "Нет доступа к клубам. Пожалуйста, проверьте подключение к интернету.");
  // Input is given back after the message, so the player isn't stuck behind it.
  EXPECT_TRUE(UI::input_enabled());
}

// Other ways into a club

struct Way {
  const char* visit;
  const char* row;  // of the club that is chosen
};

class WayIntoAClub : public ::testing::TestWithParam<Way> {};

TEST_P(WayIntoAClub, EndsInItsChat) {
  PlayedGame game(GetParam().visit);
  FindVisit(GetParam().visit).lead(game);
  auto& servers = game.gateway.Get<ClubsService>();
  // 0 for a player who has no club yet, which no club they join will have.
  const std::uint32_t before = servers.ClubOf(servers.player_id) ? servers.ClubOf(servers.player_id)->info.id : 0;

  // Who looks and doesn't join comes back to where they were.
  game.Press(GetParam().row);
  // Looks at the club and closes it without joining. The same row must be there to press again
  // afterwards.
  game.Await<UIClubAboutGeneric>().CloseSelf();
  game.Step(2);
  game.Press(GetParam().row);
  game.Await<UIClubAboutGeneric>();
  game.Press("green_btn");
  const auto is_there = [&] {
    const auto* window = UI::Find<UIClubsHub>();
    // Being in a club isn't enough: a player who changes clubs has one from the start, so it has
    // to be another.
    return window && window->my_club && window->my_club->id != before;
  };
  EXPECT_TRUE(game.StepUntil(is_there, 15)) << game.OpenWindows();
  game.Step(3);
  // The windows that urged the player to join or change must be gone as well.
  EXPECT_EQ(game.OpenWindows().find("UIClubsForce"), std::string::npos);
  EXPECT_EQ(servers.ClubOf(servers.player_id)->info.id, UI::Find<UIClubsHub>()->my_club->id);
}

INSTANTIATE_TEST_SUITE_P(
    Clubs, WayIntoAClub,
    ::testing::Values(Way{"clubs", "clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn"},
                      Way{"club_search", "clubs_list_scroll_view/viewport/bubbles/bubble/plate/btn"},
                      Way{"first_club", "clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn"},
                      Way{"better_club", "clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn"}),
    [](const auto& way) { return std::string(way.param.visit); });

TEST(BetterClub, IsJoinedAtTheSecondAttemptThoughTheOldOneIsLeftAtTheFirst) {
  PlayedGame game("better_club");
  FindVisit("better_club").lead(game);
  // The old club has been left when this request gets lost, so the player is in neither of the
  // two.
  game.gateway.Next<RPC_CLUB_JOIN>(Mishap::LostRequest());
  game.Press("clubs_list_scroll_view/viewport/bubbles/bubble(Clone)/image/btn");
  game.Await<UIClubAboutGeneric>();
  game.Press("green_btn");
  game.Await<UIMaintenance>().CloseSelf();
  game.Step(1);
  // The second attempt starts from the same window and must not fail for want of a club to leave.
  game.Press("green_btn");
  EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIClubsHub>() && UI::Find<UIClubsHub>()->my_club; }, 15))
      << game.OpenWindows();
}

TEST_F(Clubs, ThatHaveLetThePlayerInMeanwhileAreFoundWhenAnotherRefuses) {
  OpenClubs();
  UI::Find<UIClubsHub>()->OpenInfo(servers.FindByName(kClub)->info.id);
  game.Await<UIClubAboutGeneric>();
  // Another club takes the player in while they look at this one, so the join is refused. The
  // window then has to show the club that they are really in.
  servers.LetIn(*servers.FindByName("Ночные совы"), ClubsService::Member(servers.player_id, "Марта", 31));
  game.Press("green_btn");
  EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIClubsHub>()->my_club.has_value(); }));
}

// Private clubs

TEST_F(Clubs, APrivateClubAnswersARequestWhileThePlayerIsAway) {
  ClubsService::Club& owls = *servers.FindByName("Ночные совы");
  const LimitId request{EnumLimit::club_priv_club_join_request, owls.info.id};
  OpenClubs();
  UI::Find<UIClubsHub>()->OpenInfo(owls.info.id);
  game.Await<UIClubAboutGeneric>();
  game.Press("green_btn");
  // The request is remembered as a limit that carries the club's id.
  EXPECT_TRUE(game.StepUntil([&] { return game.root().limits->IsMax(request); }));

  servers.LetIn(owls, ClubsService::Member(servers.player_id, "Марта", 31));
  // The answer came while the game was running, and is noticed only after an hour away.
  game.Restart(game.HOUR);
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  OpenClubs();
  // Once the club has let the player in, the request is settled and the reward for a first club is
  // paid.
  EXPECT_FALSE(game.root().limits->HasAnyRelated(request));
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + game.root().clubs_hub->config()->first_time_join_reward.amount);
  UI::Find<UIClubsHub>()->CloseSelf();
  game.Await<UIClubRequestJoinPrivate>();
}

TEST_F(Clubs, ClubsThatDoNotAnswerInADayHaveRefused) {
  const LimitId request{EnumLimit::club_priv_club_join_request, servers.FindByName("Ночные совы")->info.id};
  // Set on the player's side alone: the servers know of no request, so no answer can come.
  game.root().limits->Inc(request, G::GetTimeStamp());
  OpenClubs();
  EXPECT_EQ(game.Await<UIClubRequestJoinPrivate>().window_class->Name(), UIClubRequestJoinPrivate::ACTIVE);
  game.MoveCalendar(game.DAY);
  const auto is_told = [] { return UI::Find(*WindowClass::Find(UIClubRequestJoinPrivate::REJECT)) != nullptr; };
  EXPECT_TRUE(game.StepUntil(is_told));
  EXPECT_FALSE(game.root().limits->HasAnyRelated(request));
  // The refusal is told once. After another start there may be no window about it.
  game.Restart(game.HOUR);
  OpenClubs();
  game.Step(2);
  EXPECT_FALSE(UI::Find<UIClubRequestJoinPrivate>());
}

// Gifts to the whole club

TEST_F(InAClub, HandsOutAPresentOnceThoughTheGameEndsBeforeItIsSent) {
  ClubGiftsManager& gifts = *game.root().club_gifts_manager;
  gifts.ScheduleClubGift(servers.player_id, "Марта", EnumClubGiftType::LIFE, std::uint32_t(EnumStock::M3_LIFE), 1);
  // The scheduled gift has to be in the save before the game is killed, or it would be gone with
  // it.
  game.root().SaveStateLocal();
  game.gateway.Next<RPC_CLUB_GIFT>(Mishap::LostRequest());
  game.Kill();
  game.ComeHome();
  // The manager is asked for anew, since the reference from before belongs to the game that was
  // killed.
  EXPECT_TRUE(game.StepUntil([&] { return game.root().club_gifts_manager->HistoryGetCount() == 0; }, 150));
  const auto sent = game.gateway.Received<RPC_CLUB_GIFT>();
  // The request that got lost doesn't count as received, so one arrival means that the gift was
  // sent again and not doubled.
  ASSERT_EQ(sent.size(), 1u);
  // Everybody in the club except the player who gives.
  EXPECT_EQ(sent.front()->req.player_ids, (std::vector<std::uint32_t>{201, 202, 203, 204, 205, 206, 207}));
}

// A present of somebody who has bought the season's ticket

TEST_F(InAClub, GetsAPresentThatComesWhileTheyChatOnce) {
  BattlePass& season = RunSeason();
  const std::uint32_t item = Configs::ID("@m3/boosters/rocket");
  const std::int64_t rockets = game.inventory().GetTotalAmount(item);
  for (const std::uint32_t amount : {2u, 1u}) {  // the second is left from the season before
    // The service's own row is changed in place: a life is turned into a present of the season.
    DataClubGift& present = servers.SendLife(203, "Глеб");
    present.gift_type = EnumClubGiftType::GOLDEN_CARD_REWARD;
    present.item_proto_id = item;
    present.items_count = amount;
  }
  ClubRoomMessageBattlePassReward message;
  message.battle_pass_id = season.GetProto()->id;
  message.sender_id = 203;
  message.sender_name = "Глеб";
  servers.Post(*servers.FindByName(kClub), message);
  game.Step(1);
  game.Press("bubble_club_battle_pass(Clone)/bubble_plate/green_btn");
  game.Step(0.2f);
  // One press takes both presents of that sender, 2 and 1, so there are three rockets more.
  EXPECT_EQ(game.inventory().GetTotalAmount(item), rockets + 3);
  game.Kill();
  OpenClubs();
  // After the restart the same mail must not pay out a second time.
  EXPECT_EQ(game.inventory().GetTotalAmount(item), rockets + 3);
  EXPECT_EQ(game.root().clubs_hub->gifts.Count(), 0);
}

TEST_F(InAClub, TreatsEverybodyWhenTheyBuyTheSeasonsTicket) {
  BattlePass& season = RunSeason();
  PurchaseRequest bought;
  const std::vector<ItemAmount> ticket{IInventory::MakeItem(BattlePassExtensions::GetVipProtoId(season), 1)};
  bought.offer = std::make_shared<Offer>("ticket", 5, 0, "5 $", ticket, false);
  window().CloseSelf();
  game.ComeHome();
  BillingGameCallbacks::OnPurchase(bought);
  // The reply to the chat message is late, which tempts the game to post it again.
  game.gateway.Next<RPC_CLUB_ROOM_POST>(Mishap::Late(3));
  EXPECT_TRUE(game.StepUntil([&] { return !game.gateway.Received<RPC_CLUB_ROOM_POST>().empty(); }, 90));
  // Time enough for a second gift or message to go out, if there were one to come.
  game.Step(70);
  ASSERT_EQ(game.gateway.Received<RPC_CLUB_GIFT>().size(), 1u);
  EXPECT_EQ(game.gateway.Received<RPC_CLUB_GIFT>().front()->req.items_count, 1u);
  ASSERT_EQ(game.gateway.Received<RPC_CLUB_ROOM_POST>().size(), 1u);
  const auto* told =
      game.gateway.Received<RPC_CLUB_ROOM_POST>().front()->req.message.as<ClubRoomMessageBattlePassReward>();
  ASSERT_TRUE(told);
  EXPECT_EQ(told->battle_pass_id, season.GetProto()->id);
}

TEST_F(InAClub, LeavesTheServersAloneWhenThereIsNoClubToTellOfAPresent) {
  RunSeason();
  window().CloseSelf();
  game.ComeHome();
  ClubGiftsManager& gifts = *game.root().club_gifts_manager;
  gifts.ScheduleClubGift(servers.player_id, "Марта", EnumClubGiftType::GOLDEN_CARD_REWARD, 1, 1);
  // The gift itself goes through and only the news of it is lost, so something is left to be told
  // when the player leaves the club.
  game.gateway.Next<RPC_CLUB_ROOM_POST>(Mishap::LostRequest());
  ASSERT_TRUE(game.StepUntil([&] { return gifts.HistoryGetCount() == 0; }, 90));
  servers.Leave(servers.player_id);
  const std::size_t before = game.gateway.Received<RPC_CLUB_GET_MEMBERSHIP>().size();
  game.Step(50);
  // With no club to tell, the game may look for one now and then, but fewer than 8 times in this
  // span.
  EXPECT_LT(game.gateway.Received<RPC_CLUB_GET_MEMBERSHIP>().size(), before + 8);
}

// Mail

TEST(ClubGifts, KeepsAClaimedGiftUntilTheServersKnowAndTellsOfNewOnesOnce) {
  const auto gift = [](std::uint32_t id, bool claimed) {
    DataClubGift row;
    row.id = id;
    row.claimed = claimed;
    return row;
  };
  ClubGifts gifts;
  std::vector<std::int32_t> told;
  gifts.OnReceived.Add([&](std::int32_t amount) { told.push_back(amount); });
  gifts.SyncWithRemote({gift(1, false), gift(2, false), gift(3, true)});
  EXPECT_TRUE(gifts.ClaimOne(gift(1, false)));
  // The second claim of the same gift yields nothing, which is what keeps a double press from
  // paying twice.
  EXPECT_FALSE(gifts.ClaimOne(gift(1, false)));
  // The servers still call gift 1 unclaimed, as they do when they haven't heard of the claim. It
  // must not become claimable again.
  gifts.SyncWithRemote({gift(1, false), gift(2, true), gift(3, true)});
  EXPECT_EQ(gifts.Count(), 1);
  EXPECT_EQ(gifts.gifts.size(), 2u);
  gifts.SyncWithRemote({gift(1, true)});
  EXPECT_EQ(gifts.gifts.size(), 1u);
  // Only the first sync told of anything: two gifts, since the third came claimed. The later ones
  // brought nothing new.
  EXPECT_EQ(told, std::vector{2});
}

}  // namespace
}  // namespace game
