// The marks over things in the world that wait for the player, all at once.
#pragma once

namespace game {

class GvntBase;

// The mark over the part of the house that a live event decorates.
struct UIGvntAreaMarker {
  static void TryShow() {}              // stub: a window with a WorldUIMarker, once events can decorate the house
  static void Hide() {}                 // stub: the same
  static void Hide(const GvntBase&) {}  // stub: the same
};

struct UIMarkersUtil {
  static void Show();
  static void Hide();  // quests' marks stay, unseen
  static void Remove();
};

}  // namespace game
