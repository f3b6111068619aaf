// UIAppearAnimations opens and closes a window with states of its main animator and with its sounds. UI adds it.
//
// A window replaces the playbacks, or sets manual, in its own Start, which runs first.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/place.h"

namespace game {

// UISound names the sounds of a window that opens and closes; empty: none.
class UISound final : public Component {
 public:
  static constexpr const char* NAME = "ui_sound";
  static void Fields(auto& field) {
    field("open", &UISound::open);
    field("close", &UISound::close);
  }
  std::string open, close;  // sounds by their path
};

class UIAppearAnimations final : public Component {
 public:
  using Action = std::function<void()>;

  static UIAppearAnimations& Setup(Place object);

  void PlayOpenAnim();
  void ScheduleOpenAnim();
  // HideUI calls the first action when the closing begins and the second when it has ended; at once if there is nothing
  // to play.
  void HideUI(Action OnAnimStart = nullptr, Action OnAnimDone = nullptr);
  // Other windows wait until the closing has ended, or until its animation says "closed".
  void BlockOtherUIs(bool block);
  bool IsPlayingBlockingAnim() const { return is_playing_blocking_close_animation; }
  void PlayOpenSound();
  void PlayCloseSound();

  static constexpr const char* SYNC_EVENT_NAME = "closed";
  static constexpr NameHash StateOpen{"open"};
  static constexpr NameHash StateOpen02{"open_02"};
  static constexpr NameHash StateClose{"close"};
  static constexpr NameHash StateClose2{"close2"};
  static constexpr NameHash StateClose02{"close_02"};
  static constexpr NameHash StateQuestOpen{"quest_task_open"};
  static constexpr NameHash StateQuestClose{"quest_task_close"};
  static constexpr NameHash StateOpenIcon{"open_icon"};
  static constexpr NameHash StateOpenFirst{"open_first"};
  static constexpr NameHash StateOpened{"opened"};
  static constexpr NameHash StateClosed{"closed"};
  static constexpr NameHash StateClosed02{"closed_02"};
  static constexpr NameHash StateOpenedQuest{"quest_task_opened"};
  static constexpr NameHash StateShake{"shake"};

  Ref<UIAnimHelper> helper;
  UIAnimHelper::Playback AnimationOpen{StateOpen};
  UIAnimHelper::Playback AnimationClose{StateClose};
  bool manual = false;  // the window starts its opening itself
  bool can_block_other_uis = true;
  bool can_block_input = true;
  std::string UINAME;
  Ref<UISound> sound;
  bool is_playing_blocking_close_animation = false;

  void OnCreated() override;
  void Start() override;

 private:
  void OnAnimationEvent(const std::string& name);

  Subscription listening;
};

}  // namespace game
