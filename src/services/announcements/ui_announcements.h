// These windows announce what runs, what begins later, and what the story still holds back.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/task.h"
#include "services/announcements/announcement.h"
#include "ui/windows/ui_window_base.h"

namespace engine {
class Sprite;
}

namespace game {

struct UIAnnouncementHelper {
  // TryShow opens the feature itself if the player may enter it, else the window that fits the date, else nothing.
  static void TryShow(const Announcement& announcement);
};

class UIAnnouncementBase : public UIWindowBase {
 public:
  void Start() final;

 protected:
  virtual void OnStart() = 0;
  virtual void SetupPlannedStartConditions();

  static Task<Sprite*> LoadIllustration(ConfAnnouncementIllustration conf);  // may be none
  static bool HudIsThere();
  template <class Window>
  static Window& OpenWith(Announcement announcement, Sprite* illustration);

  Place PanelPart(std::string_view path) { return root[path]; }
  void ReportOpening() const;
  void CountDownTo(std::uint32_t end_stamp);  // and closes then

  Place root;
  std::optional<Announcement> announcement;

 private:
  Task<void> SetupIllustration();
  Task<void> CloseWhenStill();

  Ref<Sprite> illustration;
};

class UIAnnouncementWithTimer final : public UIAnnouncementBase {
 public:
  static constexpr const char* NAME = "UIAnnouncementWithTimer";

  // `seconds_left` counts when the announcement's own end is past.
  static void Show(Announcement announcement, std::uint32_t seconds_left);

 private:
  static Task<void> ShowAsync(Announcement announcement, std::uint32_t seconds_left);
  void OnStart() override;

  std::uint32_t seconds_left = 0;
};

class UIAnnouncementWithStartDate final : public UIAnnouncementBase {
 public:
  static constexpr const char* NAME = "UIAnnouncementWithStartDate";

  static void Show(Announcement announcement);

 private:
  static Task<void> ShowAsync(Announcement announcement);
  void OnStart() override;
};

class UIAnnouncementAboutStoryLock final : public UIAnnouncementBase {
 public:
  static constexpr const char* NAME = "UIAnnouncementAboutStoryLock";

  // `Show` does nothing while another such window is open or on its way. With `check_ui_attention` it waits for a quiet
  // moment that it can pay for.
  static void Show(Announcement announcement, std::uint32_t timer_end_stamp, bool check_ui_attention);

  void OnDestroyed() override;

 private:
  static Task<void> ShowAsync(Announcement announcement, std::uint32_t timer_end_stamp, bool check_ui_attention);
  static bool MayTakeTheScreen();
  void SetupPlannedStartConditions() override;
  void OnStart() override;

  std::uint32_t timer_end_stamp = 0;
};

}  // namespace game
