// Windows that announce a live event before the player may take part. The early ones say what is still missing.
#pragma once

#include <cstdint>
#include <string>

#include "progression/inventory/limits.h"
#include "ui/windows/ui_window_base.h"
#include "world/quests/gvnt_story_lock.h"

namespace game {

class UIGvntEarlyAnnouncement : public UIWindowBase, public IUIEarlyAnnouncement {
 public:
  void Init(std::int32_t levels_needed, std::int32_t tasks_needed, std::uint32_t feature_id) override;

 protected:
  std::string ResolvePromptText() const;
  void Play();  // leads to the next step on the way

  std::int32_t required_m3_levels = 0;
  std::int32_t required_story_tasks = 0;
  std::uint32_t gvnt_proto_id = 0;  // 0: not given
};

class UIGvntCheese21Announcement final : public UIGvntEarlyAnnouncement {
 public:
  static constexpr const char* NAME = "UIGvntCheese21Announcement";

  void Start() override;
};

// UIGvntVideoAnnouncement shows a film, which the first times must be seen to its end; later only its last picture. The
// film is the animation of the object "video": the state "play", and "last_frame" after it.
class UIGvntVideoAnnouncement final : public UIGvntEarlyAnnouncement {
 public:
  static constexpr const char* NAME = "UIGvntVideoAnnouncement";
  enum class Mode : std::int32_t { Unknown = 0, FullPlayback = 1, StaticImage = 2 };

  static void ShowDebug(bool already_seen);
  bool VideoPlaybackIsDone() const { return playback_done; }

  void Start() override;
  void OnBackgroundClick() override;
  bool OnAndroidBack() override;

 private:
  LimitId ResolvePlaybackLimitId() const;
  void ResolvePlaybackMode();
  void SetupOpening();
  void StartVideo();
  void MarkVideoPlaybackDone();

  Mode mode = Mode::Unknown;
  bool playback_done = false;
};

// UIGvntComingSoon says "Soon" and the event's name.
class UIGvntComingSoon final : public UIWindowBase {
 public:
  struct Row {
    std::string title;  // a source text
  };

  void Start() override;
  bool OnAndroidBack() override;

  const Row* row = nullptr;
};

}  // namespace game
