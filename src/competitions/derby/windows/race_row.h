// The parts of a participant's row in the race window: who it is, a horse on its track, and what the place is worth. A
// row stays hidden until it shows somebody.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "competitions/derby/race_avatar_retriever.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "ui/place.h"

namespace engine {
class Animator;
}

namespace game {

class UIRaceComponentTopEntry : public Component {
 public:
  void SetState(bool is_shown);  // of all below it

  bool Enabled = true;
};

class UIRaceParticipantCredentialsView final : public UIRaceComponentTopEntry {
 public:
  static constexpr const char* NAME = "race_credentials";
  static void Fields(auto& field) { field("nickname_lenght", &UIRaceParticipantCredentialsView::nickname_lenght); }

  void SetupName(std::string name);
  void SetupAvatar(const RaceAvatarRetriever::AvatarInfo& info);

  std::int32_t nickname_lenght = 0;  // the longest that shows whole; 0: any
};

// The horse and its plate with the points, which move along the track together.
class UIRaceParticipantProgressView final : public UIRaceComponentTopEntry {
 public:
  static constexpr const char* NAME = "race_progress";
  static void Fields(auto& field) {
    field("track_width", &UIRaceParticipantProgressView::track_width);
    field("point_animation_time", &UIRaceParticipantProgressView::point_animation_time);
    field("max_animation_time", &UIRaceParticipantProgressView::max_animation_time);
  }

  void SetupProgress(std::uint32_t score, std::uint32_t max);
  void SetScorePlateConnected(bool is_connected);  // or a mark in place of the points
  void AnimateScorePlateUnlocked();
  void AnimateScorePlateLocked();
  void AnimateProgress(std::uint32_t initial, std::uint32_t current, std::uint32_t max);
  // The first point takes longest, the last one next to nothing.
  static float ResolveAnimationTime(float point_time, float max_time, std::uint32_t points);

  Place ScorePlate() const;

  std::function<void(std::uint32_t score)> OnProgressShown;
  float track_width = 0;
  float point_animation_time = 1, max_animation_time = 5;  // seconds

 private:
  static Task<void> Move(Ref<UIRaceParticipantProgressView> row, std::uint32_t initial, std::uint32_t current,
                         std::uint32_t max);
  void SetHorsePosition(float score, std::uint32_t max);
  void SetScorePlateValue(std::uint32_t score);
  Animator& Horse() const;

  Routine moving;
};

class UIRaceParticipantResultView final : public UIRaceComponentTopEntry {
 public:
  static constexpr const char* NAME = "race_result";
  static void Fields(auto&) {}

  void Init(std::function<void()> OnGiftBtn, std::function<void()> OnClaimBtn);
  void SetupPlace(std::uint32_t place, bool is_paid);  // its medal and its chest; none from the fourth on
  void ShowHorse(bool is_shown);                       // at the finish, when the one on the track has gone
  void AnimateRewardUnlocked();
  void AnimateRewardLocked();
  void AnimateRewardNew();

  SceneObject& Gift() const;

 private:
  SceneObject* FindClaimButton() const;  // the player's row has one
};

}  // namespace game
