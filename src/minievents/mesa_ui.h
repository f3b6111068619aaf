// IMesaUI knows which windows a mini-event has and when each shows. Whoever wants one of them asks it, and never the
// window itself.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/scene_object.h"
#include "progression/inventory/limits.h"

namespace game {

class MesaBase;
class WindowClass;
struct ConfUIM3FailedBubble;

enum class MesaUIPlayReminderType : std::int32_t { BeforeIdleHUD = 0, DuringIdleHUD = 1 };

// IMesaUI is the user interface of a mini-event. Interfaces that show something after levels are an IM3ResultUIHook,
// too.
class IMesaUI {
 public:
  using Action = std::function<void()>;
  using OnPullablePrefabUsed = std::function<void(SceneObject&)>;

  virtual ~IMesaUI() = default;
  virtual bool ShowMainUI() = 0;  // false: its content is not on the device
  virtual void ShowIntroUI() {}
  virtual void ShowStartUI(Action done) { done(); }
  // The box flies from the place given.
  virtual void ShowMilestoneUI(std::int32_t milestone_index, std::optional<Vec3> src, Action and_then) = 0;
  // TryShowFailedBubble shows what a player who gives up a level would lose here: an icon for the bubble of several
  // features, or a bubble of its own. Null: nothing.
  virtual SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                           const OnPullablePrefabUsed& on_prefab_used) = 0;
  virtual bool TryShowFailedBubble(SceneObject& root) = 0;
  virtual void ShowFinishConfirmation(bool success, Action done) = 0;
  virtual void ShowPlayReminder(Action done) = 0;
  virtual MesaUIPlayReminderType GetPlayReminderType() const { return MesaUIPlayReminderType::DuringIdleHUD; }
  virtual bool ShouldShowPlayReminder() const = 0;
  virtual void ShowRestartReminder(Action done) = 0;
  virtual const WindowClass* GetMainUIType() const = 0;
  virtual bool ShouldShowCutsceneIntro() const { return true; }
  virtual bool ShouldShowTutorial() const { return true; }
  virtual void ShowGuideUI() {}
  virtual void ShowNotEnoughCurrency(Action done) { done(); }
};

// IMesaUIM3 belongs to a mini-event with lives of its own.
class IMesaUIM3 {
 public:
  virtual void ShowLivesRestored() = 0;

 protected:
  ~IMesaUIM3() = default;
};

// MesaUIBase has what all of them share: reminders, at most one in each run of the game and not too many in all, and
// restarts.
class MesaUIBase : public IMesaUI {
 public:
  explicit MesaUIBase(MesaBase& mesa);

  bool TryShowFailedBubble(SceneObject& root) override;
  void ShowPlayReminder(Action done) override;  // once the HUD stands
  bool ShouldShowPlayReminder() const override;
  void ShowRestartReminder(Action done) override;

  bool has_shown_reminder_this_session = false;
  const LimitId play_reminder_limit;

 protected:
  SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble&, SceneObject&, const OnPullablePrefabUsed&) override {
    return nullptr;
  }
  // The older bubble: made under the root, none when nothing is at stake.
  virtual SceneObject* MakeOwnFailedBubble(SceneObject& /*root*/) { return nullptr; }
  virtual void Remind() {}  // with what the HUD has for it

  bool HasEssentials() const;  // or else offers to download them
  bool IsContentHere() const;
  bool CanRemindAgain() const;
  void CountReminder() const;
  void SetGiveUpText(SceneObject& root, std::string text) const;

 private:
  MesaBase& mesa;
};

}  // namespace game
