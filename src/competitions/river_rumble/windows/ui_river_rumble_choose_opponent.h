// UIRiverRumbleChooseOpponent shows who takes part in the contest that was just joined: the player alone at first, then
// more and more.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/competitions/river_rumble.h"
#include "ui/windows/show_options.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class RiverRumble;

class UIRiverRumbleChooseOpponent final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIRiverRumbleChooseOpponent";
  static constexpr float ANIM_TIME = 4, DAMP_MULT = 0.08f;

  static void Show(RiverRumble& rumble, std::vector<RiverRumbleParticipant> players, ShowOptions options);

  void Start() override;
  bool OnAndroidBack() override {
    CloseSelf();
    return true;
  }

  RiverRumble* rr = nullptr;
  std::vector<RiverRumbleParticipant> players;  // the others

 private:
  void SetAvatars();
  void PlayAvatars();
  Task<void> CountPlayers();
  void SetChooseOpponentAmount(std::uint32_t amount);

  std::uint32_t target_players = 0;
  Subscription animation_events;
};

}  // namespace game
