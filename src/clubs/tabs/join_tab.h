// Clubs for a player who has none.
#pragma once

#include <string>
#include <vector>

#include "clubs/windows/ui_clubs_hub.h"

namespace game {

class ClubEntry;

class UIClubsHub::JoinTab final : public UIClubsHub::Tab {
 public:
  explicit JoinTab(UIClubsHub& ui);

  std::string GetName() const override;
  void Activate(bool on) override;

 private:
  Task<void> ListClubs();
  void AddClubEntry(const ClubInfo& club);
  void ClearClubs();

  Ref<SceneObject> club_info_tpl;
  std::vector<Ref<ClubEntry>> clubs;
  std::int32_t listings = 0;  // only the last one counts
};

}  // namespace game
