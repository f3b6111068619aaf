// The clubs' championship: the league's clubs, and who has won how much for the player's own.
#pragma once

#include "competitions/tournaments/clubs/ui_tmnt_club_table.h"
#include "ui/place.h"

namespace game {

class UITmntClubs final : public UITmntTableOf<UITmntClubs, TmntClubs, TmntRatingsClubs, UITmntClubTable>,
                          public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UITmntClubs";

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::James("neutral"); }

 private:
  void ShowRatings(const TmntRatingsClubs& ratings) override;
  void SetupTab(const char* path, std::string name, void (UITmntClubs::*show)(bool));
  void ShowClubsTab(bool on);
  void ShowMembersTab(bool on);
  Place PanelPart(const char* path);

  TmntRatingsClubs last_ratings;
  bool has_clubs = false, has_members = false;  // the lists, which stay while their rows change places
};

}  // namespace game
