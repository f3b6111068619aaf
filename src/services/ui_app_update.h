// UIAppUpdate asks the player to get the new version of the game: there is no way around it, or it is only a
// suggestion.
#pragma once

#include <string>

#include "core/pref.h"
#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIAppUpdate final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIAppUpdate";

  static void Show();  // stays until the game is closed
  static void ShowIfNotExists();
  static Task<void> SuggestUpdateSoft();  // ends when the player has closed it

  static void VisitStore();
  static std::string BuildUpdateURL();                                     // each one counts as an attempt
  static std::string BuildStoreURL(PrefInt& attempts, std::int64_t time);  // empty without a store

  void Start() override;
  void OnPressedClose();
  void OnBackgroundClick() override { OnPressedClose(); }

  std::string title, message, bubble_message, button_text;
  bool show_close_button = false;

 private:
  void FillCommonTexts();

  inline static PrefInt click_counter{"UIAppUpdate_click_counter"};
};

}  // namespace game
