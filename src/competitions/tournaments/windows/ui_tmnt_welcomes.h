// The invitations to tournaments, and what explains the clubs' and the champions'.
#pragma once

#include <cstdint>
#include <string>

#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_ref.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/dialogs/ui_notice.h"
#include "ui/ui.h"

namespace game {

// An invitation. Its button leads to the next level, if a tournament has nothing better.
class UITmntWelcome : public UINotice {
 public:
  void Start() override;

  TmntRef<> tournament;

 protected:
  void OnButton() override;
  void TellOfTheEnd();

  bool leads_to_levels = true;  // false: into the tournament, and nowhere once that is over
};

template <class Window, class T, EnumUIAttentionGroup attention>
class UITmntWelcomeOf : public UITmntWelcome {
 public:
  static constexpr bool IS_FOR_NEWBIES = true;  // who knows this kind of tournaments may do without

  static void Open(T& tmnt) {
    OpenWith(tmnt, [](Window&) {});
  }
  static bool ShowIfNeccessary() {
    return UITmntHelper::TryWelcome<T>(Window::Open, Window::IS_FOR_NEWBIES, attention);
  }

 protected:
  template <class Init>
  static void OpenWith(T& tmnt, Init init) {
    if (Window::IS_FOR_NEWBIES) {
      TmntExtensions::MarkWelcomed(tmnt, tmnt.Hub());
      TmntExtensions::MarkWelcomedForNewbie(tmnt, tmnt.Hub());
      TmntExtensions::MarkRemind(tmnt, tmnt.Hub(), false);
    }
    UI::OpenAsync<Window>({.init = [init, held = TmntRef<>(tmnt)](Window& window) {
      window.tournament = held;
      init(window);
    }}).Forget();
  }
  T& tmnt() const { return dynamic_cast<T&>(*this->tournament); }
};

class UITmntChestWelcome final
    : public UITmntWelcomeOf<UITmntChestWelcome, TmntChest, EnumUIAttentionGroup::TMNT_CHEST_WELCOME> {
 public:
  static constexpr const char* NAME = "UITmntChestWelcome";
  UITmntChestWelcome();
  void Start() override;
};

class UITmntClubsWelcome final
    : public UITmntWelcomeOf<UITmntClubsWelcome, TmntClubs, EnumUIAttentionGroup::TMNT_CLUBS_WELCOME> {
 public:
  static constexpr const char* NAME = "UITmntClubsWelcome";
  UITmntClubsWelcome();
  void Start() override;
};

class UITmntChampsWelcome final
    : public UITmntWelcomeOf<UITmntChampsWelcome, TmntChamps, EnumUIAttentionGroup::TMNT_CHAMPS_WELCOME> {
 public:
  static constexpr const char* NAME = "UITmntChampsWelcome";
  static constexpr bool IS_FOR_NEWBIES = false;
  UITmntChampsWelcome();
  void Start() override;

 private:
  void OnButton() override;
};

class UITmntBakeryMarathonWelcome final : public UITmntWelcomeOf<UITmntBakeryMarathonWelcome, TmntBakeryMarathon,
                                                                 EnumUIAttentionGroup::TMNT_BAKERY_MARATHON_WELCOME> {
 public:
  static constexpr const char* NAME = "UITmntBakeryMarathonWelcome";
  UITmntBakeryMarathonWelcome();
  void Start() override;

 private:
  void OnButton() override;
};

class UITmntBugzWelcome final
    : public UITmntWelcomeOf<UITmntBugzWelcome, TmntBugz, EnumUIAttentionGroup::TMNT_BUGZ_WELCOME> {
 public:
  static constexpr const char* NAME = "UITmntBugzWelcome";
  enum class Mode : std::int32_t { WELCOME = 1, INFO = 2 };  // the second one only explains
  using UITmntWelcomeOf::Open;
  static void Open(TmntBugz& tmnt, Mode mode);
  UITmntBugzWelcome();
  void Start() override;

  Mode mode = Mode::WELCOME;

 private:
  void OnButton() override;
};

// The rules, in pictures. Clubs' tournaments have their own: the row names that of the second step.
class UITmntInfo final : public UIGuide {
 public:
  struct Row : UIGuide::Row {
    std::string club_picture;
  };
  static void RegisterRows();

  void Start() override;
};

}  // namespace game
