// GvntInstructions cleans up what an event leaves in the player's state, at four moments of its life. Each event takes
// part with what it has.
#pragma once

namespace game {

class GvntBase;

struct GvntInstructions {
  static void ProcessPrepare(GvntBase& gvnt);             // it will be shown to the player
  static void ProcessStart(GvntBase& gvnt);               // it starts for the player
  static void ProcessFinish(GvntBase& gvnt);              // it is over for the player
  static void ProcessIntroTutorialStart(GvntBase& gvnt);  // its lesson takes it back to its start

  // Takes back what an earlier event of the kind has given, so that it can be won again. What the player keeps is no
  // news.
  static void ResetShop(const GvntBase& gvnt);
};

}  // namespace game
