// CutsceneDecor is a prop that a cutscene brought into the world and that stays as the cutscene left it.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class Configs;
class WorldScene;
struct CutsceneProtoScene;
struct ProtoCutsceneDecor;

class CutsceneDecor final : public Component {
 public:
  // A root object under the record's scene name; none while its bundle is missing.
  static CutsceneDecor* Load(const ProtoCutsceneDecor& proto);
  void Destruct();

  void StateFromCutscene(Configs& configs, std::uint32_t cutscene_id, const WorldScene& scene);  // 0: hidden
  // Puts any object where the cutscene leaves it, shown or hidden.
  static void SetupFromCutscene(SceneObject& target, const CutsceneProtoScene& proto_cutscene, const WorldScene& scene,
                                bool warn_missing_timelines);

  void OnEnabled() override;

  const ProtoCutsceneDecor* proto = nullptr;
};

}  // namespace game
