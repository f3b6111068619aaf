// Proto2Node makes the nodes that a player walks from a cutscene's records, which must outlive them.
#pragma once

#include "world/cutscenes/model/cutscene_nodes.h"

namespace game::Proto2Node {

CutsceneTimelineTransform ToNode(const CutsceneProtoTimelineTransform& proto);
CutsceneTimelineAnimation ToNode(const CutsceneProtoTimelineAnimation& proto);  // in the game, a missing clip throws
CutsceneTimelineBubble ToNode(const CutsceneProtoTimelineBubble& proto);
CutsceneDialog ToNode(const CutsceneProtoDialog& proto);
CutsceneTimelineActivate ToNode(const CutsceneProtoTimelineActivate& proto);
CutsceneTimelineCustomization ToNode(const CutsceneProtoTimelineCustomization& proto);
CutsceneTimelineFocus ToNode(const CutsceneProtoTimelineFocus& proto);
CutsceneTimelineVFX ToNode(const CutsceneProtoTimelineVFX& proto);
CutsceneSFX ToNode(const CutsceneProtoSFX& proto);
CutsceneVideoPlayback ToNode(const CutsceneProtoVideoPlayback& proto);
CutsceneCamera ToNode(const CutsceneProtoCamera& proto);

inline Vec3 ToVector3(const ConfVector3& p) {
  return {p.x, p.y, p.z};
}

}  // namespace game::Proto2Node
