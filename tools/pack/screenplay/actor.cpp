/*
 * Appends nodes to the tracks of one timeline and keeps the state that the next step starts from:
 * stance, focus, what is held and whether it is shown. Put, Turn and Move write the transform
 * track and update the stance along with it. Hold and Wear share the customization track, where an
 * open hold is closed before anything follows it. After the steps, Rest closes what is still open,
 * and Finish, given the last frame of the scene, sorts, trims and fills in the clips.
 */
#include "actor.h"

#include <algorithm>
#include <numbers>

#include "engine/base/error.h"

namespace game {
namespace {

// Marks a clip that plays until the next one. Finish puts a real frame in its place.
constexpr float OPEN_END = -1;
constexpr int LOOK_BACK_FRAMES = 8;
constexpr float EYE_HEIGHT = 1.2f;

// Zero is along +z and the angle grows towards +x: (1, 0, 0) gives 90.
float HeadingOf(Vec3 direction) {
  return std::atan2(direction.x, direction.z) * 180 / std::numbers::pi_v<float>;
}

}  // namespace

ConfVector3 ToConfVector(Vec3 vector) {
  ConfVector3 conf;
  conf.x = vector.x;
  conf.y = vector.y;
  conf.z = vector.z;
  return conf;
}

const Actor::Stance& Actor::Here() const {
  if (!stance) throw Error(name + " is nowhere yet: say \"" + name + " at ...\" first");
  return *stance;
}

float Actor::HeadingTo(Vec3 place) const {
  return HeadingOf(place - Here().position);
}

CutsceneProtoTimelineTransform& Actor::AddTransform(int start, int finish) {
  auto& node = AddTimeNode(timeline.transform, start, finish);
  node.update_iso_order = character || prop;
  return node;
}

void Actor::Put(int frame, Stance new_stance) {
  if (frame == 0) timeline.transform.clear();  // in place of where an earlier scene left it
  stance = new_stance;
  // A turn by nothing: the stance already has the new heading, so rotate_on comes out as 0.
  Turn(frame, EndOfInstant(frame), new_stance.heading);
}

void Actor::Turn(int start, int finish, float heading) {
  const Stance from = Here();
  auto& node = AddTransform(start, finish);
  node.position = ToConfVector(from.position);
  node.angle.start_angle = from.heading;
  // The shorter way round: from 315 to 45 the difference is -270, which becomes 90.
  node.angle.rotate_on = std::remainder(heading - from.heading, 360.0f);
  stance->heading = heading;
}

CutsceneProtoTimelineTransform& Actor::Move(int start, int finish, const std::vector<Vec3>& places, bool backwards) {
  Vec3 from = Here().position;
  auto& node = AddTransform(start, finish);
  node.mode = CutsceneTransformApplyMode::PATH;
  node.move_back = backwards;
  for (const Vec3 to : places) {
    ConfCutscenePathCurve& line = node.path.emplace_back();
    // Control points at the thirds make the curve a straight line covered at an even pace.
    line.p0 = ToConfVector(from);
    line.p1 = ToConfVector(Lerp(from, to, 1 / 3.0f));
    line.p2 = ToConfVector(Lerp(from, to, 2 / 3.0f));
    line.p3 = ToConfVector(to);
    // A place equal to the one before gives no direction, so the heading stays.
    if (to != from) stance = {to, HeadingOf(backwards ? from - to : to - from)};
    from = to;
  }
  return node;
}

void Actor::Show(int frame, bool shown, std::int32_t state) {
  auto& node = AddTimeNode(timeline.activate, frame, EndOfInstant(frame));
  node.is_active = is_shown = shown;
  node.state = state;
}

CutsceneProtoTimelineAnimation& Actor::Play(int start, std::optional<int> finish, std::string clip,
                                            CutsceneWrapMode mode) {
  auto& node = AddTimeNode(timeline.animation, start, start);
  node.finish = finish ? float(*finish) : OPEN_END;
  node.clip = std::move(clip);
  node.mode = mode;
  return node;
}

int Actor::BusyUntil() const {
  return timeline.animation.empty() ? 0 : int(timeline.animation.back().finish);
}

void Actor::Look(int start, int finish, std::optional<Vec3> place) {
  auto& node = AddTimeNode(timeline.focus, start, finish);
  node.current = focus;
  node.next.enabled = place.has_value();
  // An offset from where the actor stands, so this needs a stance. Looking ahead needs none.
  if (place) node.next.position = ToConfVector(*place - Here().position + Vec3{0, EYE_HEIGHT, 0});
  focus = node.next;
}

void Actor::Hold(int frame, std::vector<CutsceneCustomizationHand> hands) {
  // While held_ isn't empty, the last customization node is the open hold. A node added after it
  // without closing it would get this finish instead.
  if (!held_.empty()) timeline.customization.back().finish = float(frame);
  held_ = std::move(hands);
  if (held_.empty()) return;
  auto& node = AddTimeNode(timeline.customization, frame, frame);
  node.hands = held_;
  node.post_playback_state = CutscenePostPlaybackCustomizationState::EMPTY;
}

// The player looks at one node of a track at a time, so what is held is put down for the change.
CutsceneProtoTimelineCustomization& Actor::Wear(int frame) {
  const auto hands = held_;
  Hold(frame, {});
  // An index, because the Hold below may grow the vector and move its nodes. At frame 30 the old
  // hold ends, the change takes 30 to 31 and the hold goes on from 31.
  const std::size_t change = timeline.customization.size();
  AddTimeNode(timeline.customization, frame, EndOfInstant(frame));
  Hold(EndOfInstant(frame), hands);
  return timeline.customization[change];
}

int Actor::Rest(int frame) {
  Hold(frame, {});
  if (!focus.enabled) return frame;
  Look(frame, frame + LOOK_BACK_FRAMES, std::nullopt);
  return frame + LOOK_BACK_FRAMES;
}

void Actor::Finish(int end) {
  auto clips = std::exchange(timeline.animation, {});
  std::ranges::stable_sort(clips, {}, &CutsceneProtoTimeNode::start);
  int frame = 0;
  const auto idle_until = [&](int next) {
    if (character && !character->idle_animation.empty() && next > frame)
      Play(frame, next, character->idle_animation, CutsceneWrapMode::LOOP);
  };
  for (std::size_t i = 0; i < clips.size(); ++i) {
    const float next = i + 1 < clips.size() ? clips[i + 1].start : float(end);
    // Of the clips that start on one frame the last one written stays, which relies on the stable
    // sort.
    if (next == clips[i].start) continue;
    idle_until(int(clips[i].start));
    clips[i].finish = clips[i].finish == OPEN_END ? next : std::min(clips[i].finish, next);
    frame = int(clips[i].finish);
    timeline.animation.push_back(clips[i]);
  }
  idle_until(end);
  // With an open clip from 10, another over 40 to 60 and an end of 100, the track is now idle
  // 0-10, 10-40, 40-60, idle 60-100. Blending makes the finishes 15, 45, 65 and 100. No clip
  // outlasts the next one.
  for (std::size_t i = 0; i + 1 < timeline.animation.size(); ++i)
    timeline.animation[i].finish =
        std::min(timeline.animation[i].finish + BLEND_FRAMES, timeline.animation[i + 1].finish);
}

}  // namespace game
