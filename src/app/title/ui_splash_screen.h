// The splash covers the screen from the start until the game is loaded, with a bar that only moves forward and a text
// that changes now and then.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/title/splash_screen_picker.h"
#include "ui/loading/ui_loading_hud.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/windows/ui_meta.h"

namespace game {

class UISplashScreen final : public UILoadingHud {
 public:
  static constexpr const char* NAME = "UISplashScreen";
  static const UIMeta Meta;

  enum class Mode : std::int32_t { Loading = 0, Download = 1 };

  void Start() override;
  void OnRelease() override;

  void PickBackgroundImage(std::int32_t level);
  void SetLoadingMode(bool update_stats_screen);
  void SetDownloadMode(bool update_stats_screen);
  void SetMode(Mode new_mode);
  void ResetProgress();
  void SetProgress(float new_progress);  // ignored when it is behind
  void SetDownloadProgress(float progress_percent, const std::string& current_file);

  std::optional<float> GetDownloadProgress() const;  // as the bar shows it; none while nothing is downloaded
  std::string GetLoadingText();                      // another one than last time
  std::string GetDownloadText(float new_progress);
  static std::string GetDebugText();

 private:
  Task<void> OpenAfterTwoFrames();
  bool IsTimeForText();

  static constexpr float text_update_interval = 3;
  float next_text_update = 0;
  std::int32_t last_select_text = 0;
  std::string prev_text;
  Mode mode = Mode::Loading;
  Ref<LinearSmoothProgressBar> progress;
  std::optional<SplashScreenPicker> splash_screen_picker;
  const ConfSplashScreenSelector* conf = nullptr;
};

}  // namespace game
