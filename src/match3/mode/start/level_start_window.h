// LevelStartWindow is the window before a level, as the features see it that put their cards there or wait for it to
// go.
#pragma once

#include <string>

#include "assets/lent_layouts.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class M3GameSession;

class LevelStartWindow : public UIWindowBase {
 public:
  virtual bool IsRetry() const = 0;
  virtual void Dismiss() = 0;  // for cards that lead elsewhere

  // Layouts that these functions borrow from the asset pool go back when a start window is released.
  static SceneObject& CreateRewardPrefab(const std::string& path, SceneObject& parent);
  // A mystery box has a layout for its amount, another item its icon.
  static SceneObject& CreateRewardPicture(const ItemAmount& reward, bool small, SceneObject& parent);
  static void OnPullablePrefabUsed(SceneObject& instance) { lent_layouts.Add(instance); }

  M3GameSession* game = nullptr;

 protected:
  static inline LentLayouts lent_layouts;
};

}  // namespace game
