// Actor writes the timeline of one thing in a scene (a character, a prop, an object, the camera's focus) and knows
// where the steps so far have left it. Times are whole frames.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"

namespace game {

// The stretch of a step that takes no time. What holds from the start lasts until the first step begins.
constexpr int FIRST_STEP_FRAME = 2;
constexpr int EndOfInstant(int frame) {
  return frame == 0 ? FIRST_STEP_FRAME : frame + 1;
}

template <class Node>
Node& AddTimeNode(std::vector<Node>& nodes, int start, int finish) {
  Node& node = nodes.emplace_back();
  node.start = float(start);
  node.finish = float(finish);
  return node;
}

ConfVector3 ToConfVector(Vec3 vector);

class Actor {
 public:
  struct Stance {
    Vec3 position;
    float heading = 0;  // degrees about the up axis
  };
  static constexpr int BLEND_FRAMES = 5;  // by which a clip reaches into the next one

  const Stance& Here() const;  // throws if no step has said
  float HeadingTo(Vec3 place) const;

  void Put(int frame, Stance stance);
  void Turn(int start, int finish, float heading);
  CutsceneProtoTimelineTransform& Move(int start, int finish, const std::vector<Vec3>& places, bool backwards);
  void Show(int frame, bool shown, std::int32_t state = 0);
  // Without a finish: until its next clip.
  CutsceneProtoTimelineAnimation& Play(int start, std::optional<int> finish, std::string clip, CutsceneWrapMode mode);
  int BusyUntil() const;  // with clips
  void Look(int start, int finish, std::optional<Vec3> place);
  void Hold(int frame, std::vector<CutsceneCustomizationHand> hands);  // in place of what it holds
  CutsceneProtoTimelineCustomization& Wear(int frame);

  int Rest(int frame);   // drops what it holds and looks ahead; answers when it is done
  void Finish(int end);  // idles between its clips, and lets each blend into the next

  std::string name;  // as the screenplay calls it
  const ProtoCharacter* character = nullptr;
  const ProtoCutsceneDecor* prop = nullptr;
  bool is_saved = false;  // an object whose state the save keeps
  std::optional<Stance> stance;
  bool is_shown = false;
  CutsceneProtoObjectTimeline timeline;

 private:
  CutsceneProtoTimelineTransform& AddTransform(int start, int finish);

  ConfCharacterFocus focus;
  std::vector<CutsceneCustomizationHand> held_;
};

}  // namespace game
