// The windows of tournaments, for those who open them.
#pragma once

#include <functional>
#include <string>

#include "competitions/tournaments/windows/ui_tmnt_incoming_announcement.h"
#include "competitions/tournaments/windows/ui_tmnt_individual.h"
#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"
#include "competitions/tournaments/windows/ui_tmnt_new_league_congrats.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"

namespace game {

// Gives code that opens tournament windows a typed set of calls whose bodies do nothing: no window
// appears, no callback runs, and queries answer false or null. Two templates hold the shared
// signatures, and most window types only bind a tournament type, and for tables a ratings type, by
// deriving from one of them. The functions are static and keep no state, so calls may come in any
// order.
struct M3ConfLevel;

// stub: each of these windows; their tables derive from UITmntTableOf
template <class T, class TR>
struct UITmntTableStub {
  using Tmnt = T;
  using Ratings = TR;
  // Ratings arrive as the polymorphic base, while the alias above names the concrete type. With
  // the defaults a caller may pass the tournament alone.
  static void Open(T&, const Poly<TmntRatings>& = {}, const std::function<void()>& = {}, bool = true) {}
  static void OpenFromIdleMode(T&) {}
  static void OpenWithPreloadedRating(T&, const Poly<TmntRatings>&) {}
};
template <class T>
struct UITmntWelcomeStub {
  static void Open(T&) {}
  // False tells the caller that no welcome window came up.
  static bool ShowIfNeccessary() { return false; }
};

struct UITmntChest : UITmntTableStub<TmntChest, TmntRatingsChest> {};
struct UITmntClubs : UITmntTableStub<TmntClubs, TmntRatingsClubs> {};
struct UITmntChamps : UITmntTableStub<TmntChamps, TmntRatingsChamps> {};
struct UITmntBugz : UITmntTableStub<TmntBugz, TmntRatingsIndividual> {};
struct UITmntRainbowRush : UITmntTableStub<TmntRainbowRush, TmntRatingsRainbowRush> {};
struct UITmntBakeryMarathon : UITmntTableStub<TmntBakeryMarathon, TmntRatingsBakeryMarathon> {};

struct UITmntChestWelcome : UITmntWelcomeStub<TmntChest> {};
struct UITmntClubsWelcome : UITmntWelcomeStub<TmntClubs> {};
struct UITmntChampsWelcome : UITmntWelcomeStub<TmntChamps> {};
struct UITmntBakeryMarathonWelcome : UITmntWelcomeStub<TmntBakeryMarathon> {};
struct UITmntRainbowRushWelcome : UITmntWelcomeStub<TmntRainbowRush> {};
struct UITmntBugzWelcome : UITmntWelcomeStub<TmntBugz> {
  // The values start at 1, so a zero-initialised Mode equals neither of them.
  enum class Mode : std::int32_t { WELCOME = 1, INFO = 2 };
  // This overload hides the inherited Open(T&), so calls through this type must name a mode.
  static void Open(TmntBugz&, Mode) {}
};

// Over the level window it does not wait for other windows.
struct UITmntRainbowRushStartEvent {
  static void Open(TmntRainbowRush&, const std::function<void()>& /*on_close*/, bool /*wait_other_ui*/) {}
};
struct UITmntChestCongrats {
  static void Open(std::string, std::vector<ItemAmount>, const std::function<void()>& /*on_close*/) {}
};
struct UITmntClubsWinCup {
  // Null stands for no window class, so callers must check the result before they open anything
  // with it.
  static const WindowClass* SelectType(const M3ConfLevel&) { return nullptr; }
};

}  // namespace game
