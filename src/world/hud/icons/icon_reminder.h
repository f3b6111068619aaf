// IconReminder shows a mark of the HUD while there is something behind it, and lets it shake when its turn has come.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/layout_group.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class IconReminder;
using IconReminders = std::vector<Ref<IconReminder>>;  // of one HUD

class IconReminder final : public Component {
 public:
  // The order in which marks shake.
  enum class Priority : std::int32_t {
    LIVES = 1,
    BANK,
    MAIL,
    OFFERS,
    TMNT,
    GVNT,
    ADS_CHEST,
    MESA,
    BATTLE_PASS,
    UPDATE_OFFER
  };

  struct Mark {
    SceneObject* icon = nullptr;          // none: the reminder's own object
    std::function<bool()> HaveIcon = {};  // none: always
    LayoutElement* layout = nullptr;      // takes no room while the mark is away
    bool shake = true;
  };

  // Adds one to the object unless it has one, and binds it anew.
  static IconReminder& Setup(Place object, Priority priority, IconReminders& icon_reminders, Mark mark);
  static IconReminder& Setup(Place mark, Priority priority, IconReminders& icon_reminders);

  void Init(Priority priority, IconReminders& icon_reminders, Mark mark);
  bool Shake();  // only a mark that rests
  void Update() override;

  static constexpr NameHash StateOpen{"open"};
  static constexpr NameHash StateOpened{"opened"};
  static constexpr NameHash StateShake{"shake"};

  Priority priority = Priority::LIVES;

 private:
  bool IsWanted() const { return !HaveIcon || HaveIcon(); }
  void IconUpdateActive();
  Task<void> OpenPlay();

  static constexpr float wait_before_open = 0.5f;

  std::function<bool()> HaveIcon;
  Ref<SceneObject> icon;
  Ref<Animator> animator;
  Ref<LayoutElement> layout;
  Routine open_play;
  bool shake = false;
};

}  // namespace game
