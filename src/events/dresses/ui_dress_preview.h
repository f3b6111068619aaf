// Windows that show an event's dresses on their wearers before they are won.
#pragma once

#include <memory>
#include <vector>

#include "events/windows/ui_gvnt_base.h"
#include "world/characters/avatars/animated_dressed_character.h"

namespace game {

class UIDressPreview : public UIGvntBase {
 public:
  UIDressPreview() = default;
  UIDressPreview(const UIDressPreview&) = delete;

  void OnClose() override;  // the HUD comes back
  bool OnAndroidBack() override;

  std::vector<const ProtoDress*> dresses;  // set by whoever opens it

 protected:
  void ShowDress(SceneObject& pivot, const ProtoDress& dress, bool with_default_skin);

 private:
  std::vector<std::unique_ptr<AnimatedDressedCharacter>> dress_previews;
};

// The first one, and the avatar that comes with it.
class UIGvntDressWithAvatarPreview final : public UIDressPreview {
 public:
  static constexpr const char* NAME = "UIGvntDressWithAvatarPreview";

  void SafeStart() override;
};

// UIGvntDressesPreview shows as many dresses as the layout has places for.
class UIGvntDressesPreview final : public UIDressPreview {
 public:
  static constexpr const char* NAME = "UIGvntDressesPreview";

  void SafeStart() override;
};

// The event's last piece of decor, as a picture.
class UIGvntFinalDecorPreview final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntFinalDecorPreview";

  void SafeStart() override;
};

}  // namespace game
