// The members of the player's club, those of the highest level first. Its leader may expel the others.
#pragma once

#include <string>
#include <vector>

#include "clubs/windows/ui_clubs_hub.h"

namespace game {

class UIClubsHub::MembersTab final : public UIClubsHub::Tab {
 public:
  explicit MembersTab(UIClubsHub& ui);

  std::string GetName() const override;
  void Activate(bool on) override;

 private:
  Task<bool> RefreshMembersAndClub();
  Task<bool> RefreshMembers();
  void AddClubMember(std::size_t place, const ClubMember& member);
  void ClearMembers();
  void ShowExpelPopup(SceneObject& row, const ClubMember& member);
  Task<void> ExpelMember(std::uint32_t player_id);
  Task<void> OnAbout();

  Ref<SceneObject> plr_tpl, me_tpl;
  std::vector<Ref<SceneObject>> members;
  std::int32_t visits = 0;  // what comes after the last one has ended is dropped
};

}  // namespace game
