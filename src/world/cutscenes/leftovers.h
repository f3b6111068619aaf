// Guards for restoring what an old scene has left behind, which is taken from its record at every start. An update may
// have removed a dress, a clip or an item that it names; the game then starts with the rest.
#pragma once

#include <exception>

#include "core/log.h"
#include "records/world/cutscenes.h"

namespace game {

template <class Work>
void TryLeftover(const CutsceneProtoScene& scene, const Work& apply) {
  try {
    apply();
  } catch (const std::exception& error) {
    Log::Error("What " + scene.strid + " has left behind is incomplete: " + error.what());
  }
}

}  // namespace game
