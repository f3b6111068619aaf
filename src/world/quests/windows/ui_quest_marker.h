// The mark over the thing that a quest's task is about; a tap opens the task. There is one for each active quest, and
// the camera can fly from one to the next as they appear.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "script/runtime/behavior_tree.h"
#include "ui/windows/ui_window_base.h"

namespace engine {
class Animator;
}

namespace game {

class Quest;
struct ConfQuestTask;
struct ProtoQuest;

class UIQuestMarker final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIQuestMarker";

  static void ShowAll(std::function<void()> on_done);  // when the player is back in the house
  static void Refresh();
  static void SetAllVisible(bool visible);
  static void RemoveAll();
  static UIQuestMarker* FindFor(const Quest& quest);  // of its current task
  static void Create(Quest& quest);
  static SceneObject* FindObjectToInteract(const ConfQuestTask& task, const ProtoQuest& quest);

  void SetVisible(bool visible);
  void ShowQuestObjective() const;
  Animator& ButtonAnimator();

  void OnRelease() override;
  bool OnAndroidBack() override { return false; }

  inline static bool need_camera_flight = false;             // at the next ShowAll
  inline static std::vector<std::uint32_t> focus_quest_ids;  // where it goes; none: to the newest quest

 private:
  class DelegateFocusCameraOn;

  static void CloseAllNotActive();
  static NodePtr ScriptShowAllQuestMarkers(std::function<void()> on_done, const std::vector<std::uint32_t>& quest_ids);
  static NodePtr ScriptVisitEach(const std::vector<std::uint32_t>& quest_ids);
  void Init(Quest& its_quest);
  void Remove();

  inline static std::vector<UIQuestMarker*> all;  // but those that are closing
  Quest* quest = nullptr;
  std::int32_t task_idx = 0;
};

}  // namespace game
