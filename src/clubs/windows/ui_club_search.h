// UIClubSearch finds clubs by their names. It comes back with what it has found when the player has looked at a club
// and not joined it.
#pragma once

#include <string>
#include <vector>

#include "engine/base/task.h"
#include "engine/canvas/input_field.h"
#include "records/net/clubs.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubsHub;

class UIClubSearch final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubSearch";

  static void Open(UIClubsHub& ui_hub, std::vector<ClubInfo> last_search);

  void Start() override;
  bool OnAndroidBack() override;

 private:
  void SetupInputPanel();
  Task<void> SelectInputSoon();
  Task<void> FindClub();
  void HideItems();
  void ShowItems(const std::vector<ClubInfo>& clubs);
  void FillItem(Place item, const ClubInfo& club);
  void ShowHint(std::string text);
  void Enter(std::uint32_t club_id);
  static Task<void> ShowClub(Ref<UIClubsHub> ui_hub, std::uint32_t club_id, std::vector<ClubInfo> last_search);

  Ref<UIClubsHub> ui_hub;
  Ref<InputField> input_field;
  std::vector<Ref<SceneObject>> items;  // rows, which are used again; the template is the first
  std::vector<ClubInfo> last_search;
};

}  // namespace game
