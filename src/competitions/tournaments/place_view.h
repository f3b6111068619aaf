// PlaceView writes the player's place in a tournament into the label beside it, and asks the servers once a minute.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "records/competitions/tournaments_enums.h"

namespace game {

class TmntHub;

class PlaceView final : public Component {
 public:
  static constexpr float SYNC_DELAY = 60;

  void Start() override;
  void Update() override;
  void SyncTmntPlace();

  inline static std::int64_t current_place_idx = -1;  // all of them show the same; -1: none
  TmntHub* tmnt_hub = nullptr;                        // both are set by who adds it
  EnumTmntType tmnt_type = EnumTmntType::Gvnt;

 private:
  void Tick();
  Task<void> Sync();

  float sync_timer = 0;
  Routine syncing;
};

}  // namespace game
