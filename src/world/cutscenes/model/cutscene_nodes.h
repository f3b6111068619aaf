// The time nodes of a cutscene, as its player walks them. Each player has its own, made by Proto2Node; the records that
// they point to belong to the configuration. Times are frames, 30 a second, unless a name says seconds.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/curve.h"
#include "engine/scene/scene_object.h"
#include "records/world/cutscenes.h"
#include "world/cutscenes/model/vertex_path.h"

namespace engine {
class AnimationClip;
}

namespace game {

class LayoutAsset;

struct CutsceneTimeNode {
  static constexpr double FRAME = 1.0 / 30;  // seconds

  float duration() const { return finish - start; }
  double duration_in_seconds() const { return duration() * FRAME; }

  bool is_play = false;  // the player's mark that it has begun and not yet ended
  float start = 0, finish = 0;
};

struct CutsceneTimelineAnimation : CutsceneTimeNode {
  static Curve DefaultBlendIn() { return Curve::Linear(0, 0, 1, 1); }
  static Curve DefaultBlendOut() { return Curve::Linear(0, 1, 1, 0); }

  std::string clip_name;
  std::shared_ptr<const AnimationClip> clip;
  CutsceneWrapMode mode = CutsceneWrapMode::ONCE;
  float speed = 1;  // below 0: backwards
  Curve blend_in = DefaultBlendIn(), blend_out = DefaultBlendOut();
  std::string animator_state;
  float offset_from_begin = 0, offset_from_end = 0;  // cut off the clip
};

struct CutsceneTimelineTransform : CutsceneTimeNode {
  VertexPath& GetVertexPath() const;
  Vec3 GetInitialPosition() const;
  Quat GetInitialRotation() const;

  Vec3 position;  // while it turns
  const ConfCutsceneRotation* angle = nullptr;
  Curve rotatoin_easing_curve = Curve::EaseInOut();
  Curve path_easing_curve = Curve::Linear();
  CutscenePath path;
  CutsceneTransformApplyMode mode = CutsceneTransformApplyMode::ROTATION;
  bool move_back = false;
  bool update_iso_order = false;
  std::int32_t iso_order_offset = 0;
  float y_offset = 0;  // only together with update_iso_order

 private:
  mutable std::optional<VertexPath> vertex_path;
};

struct CutsceneTimelineBubble : CutsceneTimeNode {
  const CutsceneProtoTimelineBubble* proto = nullptr;
  float offset_x = -0.2f, offset_y = 1.7f;
  bool is_flip = false;
  bool is_left_out = false;  // this time: nobody would have heard it out
};

struct CutsceneTimelineActivate : CutsceneTimeNode {
  bool is_active = false;
  CutscenePostPlaybackState post_playback_state = CutscenePostPlaybackState::LEAVE_AS_IS;
  std::int32_t state = 0;        // of a location object, while the node plays
  std::int32_t post_state = -1;  // after it; below 0: it stays
};

struct CutsceneTimelineCustomization : CutsceneTimeNode {
  std::uint32_t dress_id = 0;
  std::vector<CutsceneCustomizationHand> hands;
  CutscenePostPlaybackCustomizationState post_playback_state = CutscenePostPlaybackCustomizationState::EMPTY;
  std::uint32_t shop_id = 0;  // the dress that the player chose in this shop
  std::uint32_t skin_id = 0;
  EnumDressVariant change_current_dress_variant = EnumDressVariant::None;
};

struct CutsceneCharacterFocus {
  Vec3 position;  // from the character
  bool enabled = false;
};

struct CutsceneTimelineFocus : CutsceneTimeNode {
  CutsceneCharacterFocus current, next;
  Curve curve = Curve::EaseInOut();  // the weight of the next one
};

struct CutsceneTimelineVFX : CutsceneTimeNode {
  std::shared_ptr<LayoutAsset> vfx;
  bool destroy_at_end = false;
  Vec3 position;  // from the target
  Quat rotation;
  Ref<SceneObject> spawned_vfx;
};

// CutsceneDialogCue is a line of a dialog. While it is shown, the clock loops through its range.
struct CutsceneDialogCue {
  float GetRepeatStart(float min_value, float max_value) const;
  float GetRepeatFinish(float min_value, float max_value) const;

  const CutsceneProtoDialogCue* proto = nullptr;
  CutsceneProtoDialogCueAvatar left, right;
  bool left_avatar_active = true, right_avatar_active = true;
  std::string title, text;
  float repeat_start = 0, repeat_finish = 0;
};

struct CutsceneDialog : CutsceneTimeNode {
  // These times all lie within the node.
  float GetRepeatStart() const;
  float GetRepeatFinish() const { return finish; }
  float GetCueRepeatStart(const CutsceneDialogCue& cue) const { return cue.GetRepeatStart(start, finish); }
  float GetCueRepeatFinish(const CutsceneDialogCue& cue) const {
    return cue.GetRepeatFinish(GetCueRepeatStart(cue), finish);
  }

  const CutsceneProtoDialog* proto = nullptr;
  CutsceneDialogType type = CutsceneDialogType::DIALOG;
  float repeat_start = 0;
  std::vector<CutsceneDialogCue> cues;
  const CutsceneProtoDialogFact* fact = nullptr;
  std::string text, title, signature;
  bool enable_text_background = true;
  float fade_in_percent = 0.2f, fade_out_percent = 0.2f;  // shares of its length
};

struct CutsceneSFX : CutsceneTimeNode {
  float crossfade_time_in = 3.5f, crossfade_time_out = 2.5f;  // seconds
  float crossfade_start_volume = 0.1f;
  std::string music, ambient;    // empty: it stays
  std::vector<std::string> sfx;  // those that exist
};

struct CutsceneVideoPlayback : CutsceneTimeNode {
  std::string video_clip;
  bool loop = false;
  float fade_in_sec = 0, fade_out_sec = 0;
};

// Light or weather: an object that a camera node switches on or off.
struct CameraEffect {
  void Apply();

  std::string target_path;
  Ref<SceneObject> target;
  bool is_active = false;
  bool is_set = false;
};

struct CutsceneCamera : CutsceneTimeNode {
  float start_size = 0, finish_size = 0;
  Curve curve = Curve::EaseInOut();
  std::string background_image_prefab;
  std::vector<CameraEffect> camera_effects;
  bool is_orthographic = true;
};

}  // namespace game
