// UIGeoSocietyIntro shows what a zone of the festival square can look like, and takes the player back afterwards.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIGeoSocietyIntro final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIGeoSocietyIntro";

  // Travels there first.
  static Task<void> Open(std::uint32_t theme_or_preview_spec_id, bool rollback_preview_on_close,
                         std::function<void()> on_close, std::string description);
  static Task<void> ShowPreviewTheme(std::uint32_t theme_or_preview_spec_id);

  void Start() override;
  void OnRelease() override { GoToBack(); }

  bool rollback_preview_on_close = false;
  std::string description;

 private:
  void GoToBack();
};

}  // namespace game
