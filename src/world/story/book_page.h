// A page of the player's book. The pages lead to each other by the tabs at the right edge; when the book is closed for
// good, the HUD comes back.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIBookPage : public UIWindowBase {
 public:
  void OnClose() override;
  bool OnAndroidBack() override;

 protected:
  static constexpr const char* TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim";

  void SetupTabs(std::string_view own_tab);                                          // and the button that leads back
  void ShowCount(const std::string& title, std::int32_t count, std::int32_t total);  // in the top panel

  void ShowQuestList();
  void ShowItemsCollection();
  void ShowCharactersDiary();
  void ShowCollections();
  void ShowPlaces();

 private:
  static void MakeBtnEnabled(Place button, std::function<void()> action, bool enabled);
  static void SetBtnEnabled(Place button, bool enabled);  // the tab of the open page is not, and stands out
  void TurnTo(void (*open_next)());
  static bool ShowNextPage();

  bool navigated_to_another_tab = false;
};

}  // namespace game
