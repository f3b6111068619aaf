// AnimationPlayer drives the clips of a character or of a cutscene's decor. A cutscene tells it in every tick which of
// its nodes are due, and it sets the clips' times and weights by them. After the last node it goes on by itself: a clip
// that loops stays, any other fades into the idle one. Who has none, like most things, stays in the last pose.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/curve.h"
#include "engine/base/engine_ns.h"
#include "engine/motion/clip_player.h"
#include "records/world/cutscenes_enums.h"

namespace game {

struct CutsceneTimelineAnimation;

// RequestClip finds a clip by its path below the animations. It gives none for one that is missing, and the log tells.
std::shared_ptr<const AnimationClip> RequestClip(const std::string& path);
void EnsureClip(ClipPlayer& player, const std::string& path);  // adds the clip under its path, unless it is there

class AnimationPlayer final : public Component {
 public:
  using Clip = std::shared_ptr<const AnimationClip>;
  static constexpr float TO_IDLE_BLEND_TIME = 0.25f;

  struct AnimationClipState {
    static AnimationClipState FromClip(Clip clip);
    void Follow(const CutsceneTimelineAnimation& node, float time);  // in every frame, so it allocates nothing

    bool is_null = true;
    Clip clip;
    std::string clip_name;
    float time = 0;               // seconds, from the offset on
    float length = 0;             // seconds
    float start = 0, finish = 0;  // frames of the timeline
    Curve blend_in, blend_out;
    ClipState* clip_state = nullptr;
    CutsceneWrapMode mode = CutsceneWrapMode::LOOP;
    float offset = 0;  // seconds that are cut from the clip's start
  };

  struct AnimationBlendState {
    bool IsValid() const { return !playing_clip_name.empty(); }

    std::string playing_clip_name;  // the one that fades out
    ClipState* playing_clip_state = nullptr;
    Curve blend_in, blend_out;
    float blend_length = 0, new_clip_start = 0, current_time = 0;  // seconds
  };

  void Initialize();
  void AddClip(Clip clip, const std::string& name);
  void AddIdle(const std::string& path);
  void Restart();  // forgets what it played and stands idle

  // A cutscene's tick: prepare, play each node that is due in the timeline's order, sample.
  void PrepareForSample(bool force);
  void Play(const CutsceneTimelineAnimation& node, float time);
  void Sample();

  void Idle();
  void StandAfter(const CutsceneTimelineAnimation& last);  // as at the end of a cutscene, with this as its last node

  // The clip player's own
  void Play() { simple_animation->Play(); }
  bool Play(std::string_view name) { return simple_animation->Play(name); }
  void Stop() { simple_animation->Stop(); }
  void Stop(std::string_view name) { simple_animation->Stop(name); }
  bool IsPlaying(std::string_view name) const { return simple_animation->IsPlaying(name); }
  ClipState* GetState(std::string_view name) const { return simple_animation->Find(name); }
  void Blend(std::string_view name, float weight, float seconds) { simple_animation->Blend(name, weight, seconds); }

  // The curve spans the whole blend, whatever its own times are.
  static float GetWeight(float time, float start, const Curve& curve, double length);

  void OnCreated() override { Initialize(); }
  void Update() override;

 private:
  void SetupBlend(float time);
  ClipState* PlayAnimation(const AnimationClipState& state);
  void PlayIdle();
  void BlendToIdle();

  Ref<ClipPlayer> simple_animation;
  AnimationBlendState blend;
  AnimationClipState current, previous, idle;
  float to_idle_time = 0;  // seconds since the fade into the idle clip began
  bool update = true;      // no cutscene drives it
};

}  // namespace game
