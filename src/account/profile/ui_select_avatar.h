// UISelectAvatar greets a new member of a club, and has them choose an avatar. Its button is the only way out.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "account/profile/avatar_slots.h"
#include "engine/base/event.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UISelectAvatar final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UISelectAvatar";

  static void Show(const std::string& username, std::function<void()> on_close);

  void Start() override;
  void OnRelease() override;
  void OnBackgroundClick() override {}

 private:
  void RefreshAvatars();

  std::string username;
  Ref<AvatarSlots> pictures;
  std::vector<Ref<SceneObject>> slots;
  std::vector<AvatarChoice> all_avatars;  // one for each slot
  Subscription avatar_change;
};

}  // namespace game
