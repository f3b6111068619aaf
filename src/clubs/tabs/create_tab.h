// CreateTab founds a club. Its price is waived for the first club of a player who can't pay.
#pragma once

#include <string>

#include "clubs/windows/ui_clubs_hub.h"

namespace game {

class ClubSettingsPanel;

class UIClubsHub::CreateTab final : public UIClubsHub::Tab {
 public:
  explicit CreateTab(UIClubsHub& ui);

  std::string GetName() const override;
  void Activate(bool on) override;

 private:
  void SetupCreateBtn(const char* path);
  void SubmitClubName(const std::string& name);
  void UpdateCreateBtn();
  void HideCreateBtn();
  void ShowMessage();
  Task<void> Create();
  static bool CanPay();
  static void PayForClub(bool can_pay);

  Ref<ClubSettingsPanel> settings;
  std::string club_name;
};

}  // namespace game
