// The chest tournament's window: what the members of the player's club have won together for their tea party.
#pragma once

#include "competitions/tournaments/clubs/ui_tmnt_club_table.h"
#include "ui/place.h"

namespace game {

class ChestMilestones;

class UITmntChest final : public UITmntTableOf<UITmntChest, TmntChest, TmntRatingsChest, UITmntClubTable>,
                          public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UITmntChest";
  static constexpr bool MARKS_WELCOMED = false;

  void Start() override;
  void OnClose() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::James("neutral"); }

 private:
  void ShowRatings(const TmntRatingsChest& ratings) override;
  void ShowMessage();
  void ShowClub();
  bool IsOver() const;  // the party is being held
  Task<void> PlayMilestones();
  Place PanelPart(const char* path);
  ChestMilestones& Milestones();

  TmntRatingsChest last_ratings;
  Routine presentation;
};

}  // namespace game
