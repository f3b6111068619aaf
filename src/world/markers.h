// The marks over things in the world that wait for the player, all at once.
#pragma once

namespace game {

struct UIMarkersUtil {
  static void Show();
  static void Hide();  // quests' marks stay, unseen
  static void Remove();

  static void RefreshQuests();
  static void VisitQuestsNextTime();  // the camera shows each as the marks appear
};

}  // namespace game
