// ClipPlayer plays clips under names, several at once by their weights: characters fade from one into the
// next.
//
// Whoever wants full control sets a state's speed to 0, writes its time and weight, and calls Sample.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/animation.h"
#include "engine/scene/component.h"

namespace engine {

struct ClipState {
  std::string name;
  std::shared_ptr<const AnimationClip> clip;
  float time = 0;  // seconds
  float weight = 0;
  float speed = 1;
  bool loops = false;
  bool plays = false;

 private:
  friend class ClipPlayer;
  float target_weight = 1, fade_left = 0;
  bool stops_after_fade = false;
  float passed = -1;
  std::vector<int> places;
};

enum class QueueMode { Now, AfterOthers };

class ClipPlayer : public Component {
 public:
  static constexpr const char* NAME = "clip_player";
  static constexpr const char* SHORT_FIELD = "clip";
  static void Fields(auto& field) {
    field("clip", &ClipPlayer::DefaultClip, &ClipPlayer::SetDefaultClip);
    field("plays", &ClipPlayer::plays_automatically);
  }

  ClipPlayer() = default;
  ClipPlayer(const ClipPlayer& other);

  // The same clip may stand under several names; a name that is taken keeps its clip.
  ClipState& AddClip(std::shared_ptr<const AnimationClip> clip, std::string name);
  ClipState* Find(std::string_view name) const;  // none for unknown names, here and below: nothing happens then
  const std::vector<std::unique_ptr<ClipState>>& States() const { return states_; }

  void Play();                       // the first clip that was added
  bool Play(std::string_view name);  // in place of all others, from the start unless it plays already
  void Queue(std::string_view name, QueueMode mode = QueueMode::AfterOthers);
  void CrossFade(std::string_view name, float seconds = 0.3f);  // the others fade out meanwhile
  void Blend(std::string_view name, float weight, float seconds = 0.3f);
  void Stop();
  void Stop(std::string_view name);
  bool IsPlaying() const;
  bool IsPlaying(std::string_view name) const;
  void Sample();  // writes the pose as the states are now

  std::string DefaultClip() const { return default_clip_; }
  void SetDefaultClip(std::string path);

  bool plays_automatically = true;

  void OnEnabled() override;
  void Animate() override;
  void Rebind(const CloneMap& map) override { pose_.Rebind(map); }

 private:
  void Begin(ClipState& state, float weight, float fade);
  void Move(ClipState& state, float delta);
  void Halt(ClipState& state);

  std::vector<std::unique_ptr<ClipState>> states_;
  std::vector<std::string> queue_;
  std::string default_clip_;
  Pose pose_;
};

}  // namespace engine
