// UIDailyQuestProgress is a daily quest's bar: the chip, how far the next step is, its reward and the time left. In
// the HUD it also plays what the last levels have brought, and hands out the rewards.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "progression/daily_quests/quest_progress_data.h"
#include "ui/place.h"

namespace game {

class DailyQuestHandOut;
class LinearSmoothProgressBar;

class UIDailyQuestProgress final : public Component {
 public:
  using Action = std::function<void()>;

  static constexpr const char* NAME = "daily_quest_progress";
  static void Fields(auto& field) {
    field("reward_fly_animation_duration", &UIDailyQuestProgress::reward_fly_animation_duration);
    field("reward_fly_animation_offset", &UIDailyQuestProgress::reward_fly_animation_offset);
    field("progress_animation_time", &UIDailyQuestProgress::progress_animation_time);
    field("x2_reward_flight_animation_duration", &UIDailyQuestProgress::x2_reward_flight_animation_duration);
    field("x2_flight_animation_duration", &UIDailyQuestProgress::x2_flight_animation_duration);
    field("x2_flight_animation_offset", &UIDailyQuestProgress::x2_flight_animation_offset);
  }

  void Init();                                                   // once the host has set what is its to set
  void PlayProgress(Action on_complete, const Action& on_fail);  // fails without the HUD
  bool in_animation() const { return playing.IsRunning(); }

  void Update() override;

  // Set by the host.
  std::unique_ptr<QuestProgressDataBase> data;
  bool show_timer = true;
  bool clickable = true;

  float reward_fly_animation_duration = 0.7f, reward_fly_animation_offset = 1;
  float progress_animation_time = 0.5f;
  float x2_reward_flight_animation_duration = 0.5f;
  float x2_flight_animation_duration = 0.5f, x2_flight_animation_offset = 1;

 private:
  void OnQuestStart();
  void FillState();
  void SetProgressValue(std::uint32_t current, std::uint32_t needed);
  void FillReward(const ConfDailyQuestReward& reward, bool with_icon);
  void FillBooster();
  void UpdateTime();

  Task<void> Play(Ref<SceneObject> kit, Action on_complete);
  Task<void> PlaySteps(Ref<SceneObject> kit, DailyQuestHandOut& hand_out);
  Task<void> FlyLevelReward(Place kit, std::uint32_t count);
  Task<void> AnimateCounter(std::uint32_t start, std::uint32_t end, std::uint32_t needed);
  Task<void> MoveOnToNextStep();
  void ShowNewReward();

  DailyQuest& quest() const { return *data->GetQuest(); }
  Place Part(std::string_view path) const;

  Ref<LinearSmoothProgressBar> progress;
  bool show_booster = true;  // at the last look
  Subscription language_changes, quest_starts;
  Routine playing;
};

}  // namespace game
