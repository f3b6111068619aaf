// UIClubFlag is where a club's flag is chosen.
#pragma once

#include <functional>
#include <vector>

#include "records/clubs/settings_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubFlag final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubFlag";

  static void Open(ClubFlag cur_flag, std::function<void(ClubFlag)> OnChangeFlag);

  void Start() override;
  bool OnAndroidBack() override;

 private:
  std::vector<SceneObject*> MakeSlots(std::size_t count);
  void SelectSlot(Place slot, bool selected);
  void ChangeFlag(SceneObject& slot, ClubFlag flag);
  void SaveFlag();

  // The choice so far; Open sets it, ChangeFlag replaces it, SaveFlag reports it.
  ClubFlag cur_flag = ClubFlag::None;
  std::function<void(ClubFlag)> OnChangeFlag;
  // The marked slot. It stays empty while no configured flag equals cur_flag, so ChangeFlag tests
  // it before clearing the mark.
  Ref<SceneObject> cur_slot;
};

}  // namespace game
