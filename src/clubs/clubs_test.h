// What the tests of clubs share.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "clubs/chat/chat_tab.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "engine/canvas/label.h"
#include "engine/input/input.h"
#include "testing/game/played_game.h"
#include "testing/gateway/clubs_service.h"

namespace game {

// Tests hand this name to FindByName, so the servers of a visit must have a club that is called
// exactly so.
constexpr const char* CLUB = "The Gardeners";

// A visit's player, and the servers that play all others.
class Clubs : public ::testing::Test {
 protected:
  explicit Clubs(const char* visit = "clubs") : game(visit) {}

  // Presses whichever icon last_club calls for, and accepts the announcement only if it turns up
  // within a short wait.
  void OpenClubs() {
    game.ComeHome();
    game.Press(game.root().clubs_hub->last_club ? "club_icon_opened" : "club_icon_closed");
    if (game.WaitFor("UIClubsAnnouncement", 1)) game.Press("club_join/green_btn");
    game.Await<UIClubsHub>();
  }
  void FoundClub(const char* button) {
    game.Press("marks_tgl/mark_01");
    game.Press("club_name_plate");
    game.Step(0.2f);
    Input::Get().TypeText("Улитка 7");
    game.Step(0.2f);
    game.Press(button);
  }
  // Chat returns the texts of the room, the oldest first, without those of hidden bubbles.
  std::vector<std::string> Chat() const {
    std::vector<std::string> texts;
    const SceneObject& bubbles = UI::Find<UIClubsHub>()->PanelPart("chat_scroll_view_anim/viewport/bubbles");
    // A bubble's text lies under one of two paths. Find gives null for a path that a bubble lacks,
    // so bubbles without text add nothing.
    for (int i = 0; i < bubbles.ChildCount(); ++i)
      for (const char* path : {"bubble_plate/plate/message_text", "bubble_plate/text_container/message_text"})
        if (const SceneObject* text = bubbles.Child(i).Find(path); text && bubbles.Child(i).IsActiveSelf())
          texts.push_back(text->Get<Label>()->text);
    return texts;
  }
  // The steps in between let the field open before the text is typed, and let the text arrive
  // before Enter sends it.
  void Write(const std::string& text) {
    game.Press("btn_write");
    game.Step(0.3f);
    Input::Get().TypeText(text);
    game.Step(0.1f);
    Input::Get().PressKey(Key::Enter);
    game.Step(1);
  }

  PlayedGame game;
  // Refers into game, which therefore has to be declared, and so constructed, first.
  ClubsService& servers = game.gateway.Get<ClubsService>();
};

class InAClub : public Clubs {
 protected:
  InAClub() : Clubs("club_chat") { OpenClubs(); }
  // Looks the window up anew at each call and doesn't check for null, so the hub must be open.
  UIClubsHub& window() const { return *UI::Find<UIClubsHub>(); }
  // Counts hidden bubbles too, unlike Chat, and compares whole names: "x" matches "x(Clone)" but
  // not "xy(Clone)".
  int CountBubbles(const std::string& kind) const {
    const SceneObject& bubbles = window().PanelPart("chat_scroll_view_anim/viewport/bubbles");
    int count = 0;
    for (int i = 0; i < bubbles.ChildCount(); ++i) count += bubbles.Child(i).Name() == kind + "(Clone)";
    return count;
  }
};

}  // namespace game
