// A participant of a round, as the regatta's window shows them: their name and picture, a boat that sails towards the
// finish with every level won, and what waits there for the first.
//
// Layouts put these components together; the window fills them.
#pragma once

#include <cstdint>
#include <functional>

#include "competitions/regatta/regatta_rating.h"
#include "engine/base/math.h"
#include "engine/base/task.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_text.h"

namespace game {

// Shows one of the pictures "stage_01", "stage_02" and so on below an object: that of the stage.
class UIRegattaStageVariants final : public Component {
 public:
  static constexpr const char* NAME = "regatta_stages";
  static constexpr const char* WHOLE_FIELD = "parent";
  static void Fields(auto& field) { field("parent", &UIRegattaStageVariants::parent); }
  void Rebind(const CloneMap& copy) override { parent = copy(parent); }

  static void SetAllBelow(SceneObject& object, std::uint32_t stage_id);

  Place parent;
};

class UIRegattaBoatBehaviour final : public Component {
 public:
  static constexpr const char* NAME = "regatta_boat";
  static void Fields(auto& field) {
    field("score", &UIRegattaBoatBehaviour::score_txt);
    field("score_plate", &UIRegattaBoatBehaviour::score_animator);
    field("no_internet", &UIRegattaBoatBehaviour::no_internet_icon);
    field("progress", &UIRegattaBoatBehaviour::progress_vfx);
    field("regress", &UIRegattaBoatBehaviour::regress_vfx);
  }
  void Rebind(const CloneMap& copy) override;

  void SetScore(float score, std::uint32_t score_max);
  void ShowScorePlate(bool show);

  Ref<SceneObject> no_internet_icon, progress_vfx, regress_vfx;  // the effects play when they are switched on

 private:
  Ref<Label> score_txt;
  Ref<Animator> score_animator;
};

class UIRegattaRewardBubble final : public Component {
 public:
  static constexpr const char* NAME = "regatta_reward";
  static void Fields(auto& field) {
    field("box", &UIRegattaRewardBubble::reward_box);
    field("gift_btn", &UIRegattaRewardBubble::gift_btn);
    field("flag", &UIRegattaRewardBubble::first_place_flag_animator);
    field("effect", &UIRegattaRewardBubble::reward_vfx);
    field("claim", &UIRegattaRewardBubble::reward_claim_animator);
    field("claim_btn", &UIRegattaRewardBubble::reward_claim_btn);
  }
  void Rebind(const CloneMap& copy) override;

  void SetClickHandler(std::function<void(Vec3 top_center)> action);
  Vec3 GetTopCenter() const;  // of the box, in the world
  void PlayWinVfx();

  Ref<SceneObject> reward_box, reward_vfx;
  Ref<Button> gift_btn;
  Ref<Animator> first_place_flag_animator;
  Ref<Animator> reward_claim_animator;  // on the player's own alone, with its button
  Place reward_claim_btn;
};

class UIRegattaPlayerWidget final : public Component {
 public:
  static constexpr const char* NAME = "regatta_player";
  static void Fields(auto& field) {
    field("bubble", &UIRegattaPlayerWidget::player_bubble);
    field("boat", &UIRegattaPlayerWidget::boat_behaviour);
    field("reward", &UIRegattaPlayerWidget::reward_bubble);
    field("finish", &UIRegattaPlayerWidget::finish_point);
    field("win", &UIRegattaPlayerWidget::win_point);
  }
  void Rebind(const CloneMap& copy) override;

  static constexpr float UNIT_DURATION = 3, MOVEMENT_DELAY = 0.5f, VANISHING_TIME = 1.5f;

  void Show(bool show);
  void UpdatePlayerInfo(const RegattaRatingItem& new_item, bool me);
  void SetScore(std::uint32_t score, std::uint32_t score_max);

  // Animations for the window's routines to await
  Task<void> PlayScoreChangedAnim(std::uint32_t score, std::uint32_t score_max);
  Task<void> PlayWinAnim(std::uint32_t score, std::uint32_t score_max);
  Task<void> UpdateFirstPlaceFlag(bool force_hide);

  // State that is shown
  RegattaRatingItem item;
  bool is_me = false;
  std::uint32_t last_seen_score = 0;
  std::int32_t last_seen_place = 0;

  Ref<UIRegattaBoatBehaviour> boat_behaviour;
  Ref<UIRegattaRewardBubble> reward_bubble;

 private:
  // A Course turns a share of the time into a share of the way.
  using Course = float (*)(float);
  Task<void> Sail(float target_x, float seconds, float delay, Course course);
  Task<void> CountScore(std::uint32_t score, std::uint32_t score_max, float seconds, float delay, Course course);
  Task<void> PlayWinVfxDelayed(float delay);
  float XOf(std::uint32_t score, std::uint32_t score_max);
  Vec3 StartPosition();

  Place player_bubble, finish_point, win_point;
  bool has_avatar = false;
  bool knows_start = false;
  Vec3 initial_pos;
};

}  // namespace game
