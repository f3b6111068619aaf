// The level flow: from the choice of a level to its result.
#pragma once

#include <cstdint>

#include "engine/event.h"

namespace game {

class M3GameSession;

class GameModeM3 {
 public:
  enum class Event : std::int32_t {
    IntroShown = 0,
    IntroCancelled = 1,
    IntroConfirmed = 2,
    LoadingStarted = 3,
    LoadingComplete = 4,
    OutroFieldDestroyed = 5,
    OutroDone = 6,
    OutroLoadingComplete = 7,
    NotEnoughLives = 8,
    SessionStart = 9,
    SessionEnd = 10,
  };
  static constexpr std::uint32_t ARG_SESSION_LOST = 0;
  static constexpr std::uint32_t ARG_SESSION_WON = 1;

  struct EventData {
    Event e;
    std::uint32_t arg;
    std::uint32_t sender_id;
  };

  void Tick() {}  // stub: the level that is played

  engine::Event<const EventData&> events;  // stub: fired by the flow
  M3GameSession* current_game = nullptr;   // stub: set by the flow
  bool is_in_level = false;                // stub: the same
};

}  // namespace game
