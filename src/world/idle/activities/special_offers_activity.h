// SpecialOffersActivity lets offers end, begin and remind of themselves while the screen is free, with a pause between
// any two windows of theirs.
#pragma once

#include "world/idle/activities/script_game_activity.h"

namespace game {

struct ConfSpecialOffersActivity;

class SpecialOffersActivity final : public ScriptGameActivity {
 public:
  explicit SpecialOffersActivity(const ConfSpecialOffersActivity& settings);

 private:
  class ActivityRoutine;
};

}  // namespace game
