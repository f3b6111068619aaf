// The loading fans open over the screen while a level or a place in the world loads, and show a hint, a quotation, or a
// progress bar with quotations in turn. The harder the level, the fiercer the fan.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "records/settings/loading.h"
#include "ui/loading/ui_loading_hud.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/windows/ui_meta.h"

namespace game {

class UILoadingFanBase : public UILoadingHud {
 public:
  static constexpr int LONG_LOADING_TIME = 5;  // seconds

  // Game holds the questions that the fans ask the game; the root answers.
  struct Game {
    std::function<bool()> is_in_level;  // or there is no level flow yet
    std::function<int()> last_location_loading_time;
    std::function<std::uint32_t()> level_number;
    std::function<bool()> is_in_theatre;
    std::function<const ConfLoadingScreenHint*()> hint;
    std::function<const ConfLoadingTexts*()> texts;
  };
  inline static Game game;

  void Start() override;
  void OnEvent(const std::string& event_name) override;
  void OnClose() override;
  void SetNextLoadingProgress();  // one step of the bar

  bool show_progress_bar = false;

 private:
  using Texts = std::vector<const ConfLoadingText*>;

  Task<void> ShowLoadingProgressBar();
  Task<void> ShowHintAnim();
  Task<void> ShowLoadingText();
  Task<void> LoadProgressBar();
  Task<void> LetRead(Ref<SceneObject> page);
  static Task<void> WaitUntilOpened(Ref<SceneObject> object);
  void ChangeQuote(const Texts& quotes);
  static void AddEligible(Texts& quotes, const std::vector<ConfLoadingText>& items);
  static const ConfLoadingText& Draw(const Texts& quotes);

  static constexpr float text_update_interval = 3;
  float next_text_update = 0;
  Place progressbar;
  float current_proress = 0;
  Ref<LinearSmoothProgressBar> bar;
};

class UILoadingFan final : public UILoadingFanBase {
 public:
  static constexpr const char* NAME = "UILoadingFan";
  static const UIMeta Meta;
};

class UILoadingFanHard final : public UILoadingFanBase {
 public:
  static constexpr const char* NAME = "UILoadingFanHard";
  static const UIMeta Meta;
};

class UILoadingFanVeryHard final : public UILoadingFanBase {
 public:
  static constexpr const char* NAME = "UILoadingFanVeryHard";
  static const UIMeta Meta;
};

}  // namespace game
