/*
 * Turns each kind of cutscene record into the node that a player walks, with one ToNode overload
 * for each kind. They all start from BaseInit, which copies the time range, then copy plain values
 * and convert vectors and curves to engine types. Some also request clips, load layouts or look up
 * scene objects, so making a node can cost more than a copy. Several nodes keep pointers into
 * their record.
 */
#include "world/cutscenes/model/proto2node.h"

#include "assets/assets.h"
#include "engine/motion/animation.h"
#include "world/characters/animation_player.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/cutscenes/model/animation_curve_extension.h"

namespace game::Proto2Node {
namespace {

using AnimationCurveExtension::ToAnimationCurve;

template <class Node>
Node BaseInit(const CutsceneProtoTimeNode& proto) {
  // What no record sets, such as is_play or a spawned effect, keeps the default from the node's
  // declaration.
  Node node;
  node.start = proto.start;
  node.finish = proto.finish;
  return node;
}

std::string Without(std::string text, std::string_view part) {
  // Cuts the part out wherever it stands, not only at the end. The search goes on from the same
  // index, because the rest of the text has moved up to it. The part must not be empty: it would
  // be found again and again without end.
  for (auto at = text.find(part); at != text.npos; at = text.find(part, at)) text.erase(at, part.size());
  return text;
}

CutsceneDialogCue ToCue(const CutsceneProtoDialogCue& proto) {
  return {.proto = &proto,
          .left = proto.left,
          .right = proto.right,
          .left_avatar_active = proto.left_avatar_active,
          .right_avatar_active = proto.right_avatar_active,
          .title = proto.title(),
          .text = proto.text(),
          .repeat_start = proto.repeat_start,
          .repeat_finish = proto.repeat_finish};
}

}  // namespace

CutsceneTimelineTransform ToNode(const CutsceneProtoTimelineTransform& proto) {
  auto node = BaseInit<CutsceneTimelineTransform>(proto);
  node.position = ToVector3(proto.position);
  // This points into the record. GetInitialRotation reads it without a check, so a node built by
  // hand needs it set before it turns.
  node.angle = &proto.angle;
  node.rotatoin_easing_curve = ToAnimationCurve(proto.angle.curve, Curve::EaseInOut());
  // The fallbacks differ on purpose of use: a turn eases in and out, while a path is followed
  // linearly. Both match the defaults in the node's declaration.
  node.path_easing_curve = ToAnimationCurve(proto.path_curve, Curve::Linear());
  // Only the curves are stored here; GetVertexPath cuts them into segments when first asked.
  node.path = CutscenePath(proto.path);
  node.mode = proto.mode;
  // The record holds a number, and whatever is not 0 counts as true.
  node.move_back = proto.move_back != 0;
  node.update_iso_order = proto.update_iso_order;
  node.iso_order_offset = proto.iso_order_offset;
  node.y_offset = proto.y_offset;
  return node;
}

CutsceneTimelineAnimation ToNode(const CutsceneProtoTimelineAnimation& proto) {
  auto node = BaseInit<CutsceneTimelineAnimation>(proto);
  node.clip_name = Without(Without(proto.clip, ".anim"), ".fbx");
  // A node without a clip name requests nothing and keeps a null clip, so code that uses clip must
  // allow for that.
  if (!node.clip_name.empty()) node.clip = RequestClip(node.clip_name);
  node.mode = proto.mode;
  node.speed = proto.speed;
  node.blend_in = ToAnimationCurve(proto.blend_in, CutsceneTimelineAnimation::DefaultBlendIn());
  node.blend_out = ToAnimationCurve(proto.blend_out, CutsceneTimelineAnimation::DefaultBlendOut());
  node.animator_state = proto.animator_state;
  node.offset_from_begin = proto.offset.from_begin;
  node.offset_from_end = proto.offset.from_end;
  return node;
}

CutsceneTimelineBubble ToNode(const CutsceneProtoTimelineBubble& proto) {
  auto node = BaseInit<CutsceneTimelineBubble>(proto);
  node.proto = &proto;
  node.offset_x = proto.offset_x;
  node.offset_y = proto.offset_y;
  node.is_flip = proto.is_flip;
  return node;
}

CutsceneDialog ToNode(const CutsceneProtoDialog& proto) {
  auto node = BaseInit<CutsceneDialog>(proto);
  node.proto = &proto;
  node.type = proto.type;
  node.repeat_start = proto.repeat_start;
  node.text = proto.text();
  node.title = proto.title();
  node.signature = proto.signature();
  // The loop must take each cue by reference: ToCue stores the address of its argument, and the
  // address of a loop copy would dangle.
  for (const CutsceneProtoDialogCue& cue : proto.cues) node.cues.push_back(ToCue(cue));
  node.enable_text_background = proto.enable_text_background;
  node.fade_in_percent = proto.fade_in_percent;
  node.fade_out_percent = proto.fade_out_percent;
  // The record holds a list but the node has room for one fact: the last entry is taken, and an
  // empty list leaves the pointer null.
  if (!proto.fact.empty()) node.fact = &proto.fact.back();
  return node;
}

// CutsceneScene::GetLastStateForActivate also calls this, for a temporary node that it drops at
// once, so keep it a plain copy without effects on the world.
CutsceneTimelineActivate ToNode(const CutsceneProtoTimelineActivate& proto) {
  auto node = BaseInit<CutsceneTimelineActivate>(proto);
  node.is_active = proto.is_active;
  node.post_playback_state = proto.post_playback_state;
  node.state = proto.state;
  node.post_state = proto.post_state;
  return node;
}

CutsceneTimelineCustomization ToNode(const CutsceneProtoTimelineCustomization& proto) {
  auto node = BaseInit<CutsceneTimelineCustomization>(proto);
  node.dress_id = proto.new_dress;
  node.hands = proto.hands;
  node.post_playback_state = proto.post_playback_state;
  node.shop_id = proto.shop_id;
  node.skin_id = proto.skin_id;
  node.change_current_dress_variant = proto.change_current_dress_variant;
  return node;
}

CutsceneTimelineFocus ToNode(const CutsceneProtoTimelineFocus& proto) {
  auto node = BaseInit<CutsceneTimelineFocus>(proto);
  node.current = {ToVector3(proto.current.position), proto.current.enabled};
  node.next = {ToVector3(proto.next.position), proto.next.enabled};
  node.curve = ToAnimationCurve(proto.curve, Curve::EaseInOut());
  return node;
}

CutsceneTimelineVFX ToNode(const CutsceneProtoTimelineVFX& proto) {
  auto node = BaseInit<CutsceneTimelineVFX>(proto);
  if (!proto.vfx.empty()) node.vfx = Assets::LoadRawAsset<LayoutAsset>(proto.vfx);
  node.position = ToVector3(proto.position);
  node.rotation = Quat::FromEuler(ToVector3(proto.euler_rotation));
  node.destroy_at_end = proto.destroy_at_end;
  return node;
}

CutsceneSFX ToNode(const CutsceneProtoSFX& proto) {
  auto node = BaseInit<CutsceneSFX>(proto);
  node.music = proto.music;
  node.ambient = proto.ambient;
  node.crossfade_time_in = proto.crossfade_time_in;
  node.crossfade_time_out = proto.crossfade_time_out;
  node.crossfade_start_volume = proto.crossfade_start_volume;
  // The layout is loaded only to learn whether it exists; the node keeps the name. Empty and
  // missing sounds are dropped, so indices in node.sfx may differ from those in the record.
  for (const std::string& sound : proto.sfx)
    if (!sound.empty() && Assets::LoadRawAsset<LayoutAsset>(sound)) node.sfx.push_back(sound);
  return node;
}

CutsceneVideoPlayback ToNode(const CutsceneProtoVideoPlayback& proto) {
  auto node = BaseInit<CutsceneVideoPlayback>(proto);
  node.video_clip = proto.video_clip;
  node.fade_in_sec = proto.fade_in_sec;
  node.fade_out_sec = proto.fade_out_sec;
  node.loop = proto.loop;
  return node;
}

CutsceneCamera ToNode(const CutsceneProtoCamera& proto) {
  auto node = BaseInit<CutsceneCamera>(proto);
  node.start_size = proto.start_size;
  node.finish_size = proto.finish_size;
  node.curve = ToAnimationCurve(proto.curve, Curve::EaseInOut());
  node.background_image_prefab = proto.background_image;
  node.is_orthographic = proto.is_orthographic;
  // The target is looked up now, but target_path is kept too, so that Apply can search again if
  // nothing was found. Apply ignores an effect unless is_set is true.
  for (const CameraProtoEffect& effect : proto.camera_effects)
    node.camera_effects.push_back({.target_path = effect.target,
                                   .target = CutsceneUtils::FindGameObject(effect.target),
                                   .is_active = effect.is_active,
                                   .is_set = true});
  return node;
}

}  // namespace game::Proto2Node
