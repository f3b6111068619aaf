// The race for rainbows as a tournament: its invitation, its start, and its table.
#pragma once

#include <cstdint>
#include <functional>

#include "common/settled_items.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_race_start.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_race_table.h"
#include "competitions/tournaments/windows/ui_tmnt_welcomes.h"
#include "ui/place.h"
#include "ui/windows/show_options.h"

namespace game {

// The invitation to a race. Its button leads to the start window and not to a level, which is why
// the constructor turns leads_to_levels off.
class UITmntRainbowRushWelcome final : public UITmntWelcomeOf<UITmntRainbowRushWelcome, TmntRainbowRush,
                                                              EnumUIAttentionGroup::TMNT_RAINBOW_RUSH_WELCOME> {
 public:
  static constexpr const char* NAME = "UITmntRainbowRushWelcome";
  static constexpr bool IS_FOR_NEWBIES = false;
  // Hides the base's static method of the same name and calls it last, after the checks that
  // belong to the race.
  static bool ShowIfNeccessary();
  UITmntRainbowRushWelcome();
  void Start() override;

 private:
  void OnButton() override;
};

// Going on from here begins the race.
class UITmntRainbowRushStartEvent final : public UIRainbowRaceStart {
 public:
  static constexpr const char* NAME = "UITmntRainbowRushStartEvent";
  static void Open(TmntRainbowRush& tmnt, const ShowOptions& options = {});

  TmntRef<TmntRainbowRush> tmnt;

 private:
  SettledItems GetWelcomeReward() const override { return tmnt->GetWelcomeReward(); }
  // Passes on_close on to the table, so it is called when the table closes and not when this
  // window does.
  void OpenTable(bool wait_other_ui) override;
};

// The base asks for the race's state through the overrides below, and this class answers from the
// tournament.
class UITmntRainbowRush final : public UIRainbowRaceTable {
 public:
  static constexpr const char* NAME = "UITmntRainbowRush";
  using Tmnt = TmntRainbowRush;
  using Ratings = TmntRatingsRainbowRush;

  static void Open(TmntRainbowRush& tmnt, const ShowOptions& options = {}, const Poly<TmntRatings>& ratings = {});
  // OpenFromIdleMode opens the window in place of the HUD.
  static void OpenFromIdleMode(TmntRainbowRush& tmnt) { OpenWithPreloadedRating(tmnt, {}); }
  static void OpenWithPreloadedRating(TmntRainbowRush& tmnt, const Poly<TmntRatings>& ratings);

  void OnBackgroundClick() override { CloseSelf(); }
  bool OnAndroidBack() override;

  // Open sets it through the init callback. The overrides that read the race use it without a null
  // check, so the window must not be opened in another way.
  TmntRef<TmntRainbowRush> tmnt;
  Poly<TmntRatings> preloaded_ratings;  // none: the window loads them

 private:
  bool IsCompleted() const override { return tmnt->IsCompleted(); }
  // Places count from 0.
  bool HasWon() const override { return tmnt->my_place == 0; }
  // This is the time left for the race, a different call from the SecondsLeft that the invitation
  // counts down.
  std::uint32_t SecondsLeft() const override { return tmnt->RainbowRushSecondsLeft(); }
  SettledItems GetFirstPlaceRewards() const override { return tmnt->GetFirstPlaceRewards(); }
  // Serves as the only row when the rating is empty.
  Row GetOwnRow() const override;
  void Load() override;
  void Leave() override;
  void SetupRow(Place row, const Row& player, std::uint32_t place) override;
  const char* GuideName() const override { return "UITmntRainbowRushGuide"; }

  void ShowRating();
  // Runs after a fetch and adds the lesson to ShowRating.
  void OnLoadedNewRating();
};

}  // namespace game
