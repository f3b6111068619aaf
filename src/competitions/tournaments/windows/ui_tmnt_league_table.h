// UITmntLeagueTable is a league's table in three parts: who moves up, who stays, and who moves down.
#pragma once

#include <cstdint>
#include <string>

#include "competitions/tournaments/windows/ui_tmnt_table.h"
#include "ui/place.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UITmntLeagueTable : public UITmntTable, public UIWindowWithAvatar {
 public:
  // Mode is what the window has to tell when it opens.
  enum class Mode : std::int32_t {
    BEING_INITED = 1,  // the player has no opponents yet
    SHOW_RATINGS = 2,
    BEING_FINALIZED = 3  // time is up, and the scores are counted
  };

  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("event_window"); }

 protected:
  void SetupLeague(const std::string& panel_path, const std::string& title);  // all but the table
  void ShowLeague(const TmntRatingsIndividual& ratings);
  Place Panel() { return *panel; }

  Mode mode = Mode::SHOW_RATINGS;

 private:
  Mode FindMode() const;
  void SetupGreetings();
  void SetupZones();
  Place Zones();
  SceneObject& TemplateFor(const TmntRatingsCommonItem& item);
  void UpdateLeague(EnumTmntIndividualLeague league);
  void RenderItems(const std::vector<TmntRatingsCommonItem>& items);

  Place panel;
};

}  // namespace game
