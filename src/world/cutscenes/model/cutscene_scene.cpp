#include "world/cutscenes/model/cutscene_scene.h"

#include "world/cutscenes/model/proto2node.h"

namespace game {

bool CutsceneScene::GetLastStateForActivate(const CutsceneTimelineActivate& activate) {
  switch (activate.post_playback_state) {
    case CutscenePostPlaybackState::ACTIVATE: return true;
    case CutscenePostPlaybackState::INACTIVATE: return false;
    case CutscenePostPlaybackState::REVERT: return !activate.is_active;
    default: return activate.is_active;
  }
}

bool CutsceneScene::GetLastStateForActivate(const CutsceneProtoTimelineActivate& activate) {
  return GetLastStateForActivate(Proto2Node::ToNode(activate));
}

}  // namespace game
