#include "world/cutscenes/cutscene_decor.h"

#include "engine/base/error.h"

namespace game {

CutsceneDecor& CutsceneDecor::Load(const ProtoCutsceneDecor&) {
  throw Error("No props yet");  // stub: needs the cutscenes
}

void CutsceneDecor::StateFromCutscene(Configs&, std::uint32_t, const WorldScene&) {}  // stub: needs the cutscenes

}  // namespace game
