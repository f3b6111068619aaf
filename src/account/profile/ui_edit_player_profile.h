// UIEditPlayerProfile lets the player choose an avatar, and rename themselves and their pet.
#pragma once

#include <string>
#include <vector>

#include "account/profile/avatar_slots.h"
#include "engine/base/event.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIEditPlayerProfile final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIEditPlayerProfile";

  void Start() override;
  void OnRelease() override;
  bool OnAndroidBack() override;

 private:
  // This holds all that differs between the two plates. The functions are plain pointers, so their
  // lambdas can't capture and must reach the game through globals.
  struct NamePanel {
    const char* path;
    const char* label;
    const char* prompt;
    std::string (*name)();
    void (*submit)(const std::string&);
  };
  static const NamePanel PLAYER_NAME, PET_NAME;

  void PrepareSlots();
  void RefreshAvatars();
  void SetupNameInputPanel(const NamePanel& panel);
  void ShowName(const NamePanel& panel);

  // This is null until PrepareSlots sets it during Start.
  Ref<AvatarSlots> pictures;
  // `sn_avatar_slot` is not among `slots`, so RefreshAvatars fills it separately.
  Place fb_btn, sn_avatar_slot;
  std::vector<Ref<SceneObject>> slots;
  std::vector<AvatarChoice> all_avatars;  // one for each slot
  Subscription avatar_change, name_change;
};

}  // namespace game
