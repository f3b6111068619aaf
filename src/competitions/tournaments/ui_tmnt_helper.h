// When tournaments show themselves in the house, and which levels they go with.
#pragma once

#include "competitions/tournaments/tmnt_hub.h"

namespace game {

class LevelSequence;
class LevelSequenceManager;

struct UITmntHelper {
  // What the player would play next: a bonus level that is due, the main levels, or after them the champions'.
  static LevelSequence* GetMainOrChampsSequence(const TmntHub& hub, LevelSequenceManager& levels);
  static bool CongratsAlreadyShown(const ITmnt&) { return false; }  // stub: kept in the save
  static bool CheckFullscreenDialog() { return false; }             // stub: welcomes, reminders and results

  inline static bool hold_check_fullscreen_dialog = false;
};

}  // namespace game
