// UIYesNoDialog is a question with two answers.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "ui/windows/ui_meta.h"
#include "ui/windows/ui_window_base.h"

namespace game {

// Holds the logic of a question with two answers, and leaves texts and layout to the derived
// dialog through Init. Yes, no and closing unanswered all lead to Answer, which runs the chosen
// action and then closes the window.
class UIYesNoDialogBase : public UIWindowBase {
 public:
  enum class CloseIs : std::int32_t { NO = 0, YES = 1 };

  // A derived dialog wires its buttons in Init, so its fields must be filled before Start.
  void Start() override { Init(); }
  virtual void Init() {}
  void OnPressedYes() { Answer(on_yes); }
  void OnPressedNo() { Answer(on_no); }
  // Closing counts as one of the answers: with close_is at NO it runs on_no, just as the no button
  // does.
  void OnPressedClose() { Answer(close_is == CloseIs::YES ? on_yes : on_no); }
  void OnBackgroundClick() override { OnPressedClose(); }
  bool OnAndroidBack() override;

  std::function<void()> on_yes, on_no;
  CloseIs close_is = CloseIs::NO;  // what it means to close it unanswered

 private:
  void Answer(const std::function<void()>& answer);
};

class UIYesNoDialog final : public UIYesNoDialogBase {
 public:
  static constexpr const char* NAME = "UIYesNoDialog";
  static const UIMeta Meta;

  static void Show(std::string title, std::string message, std::string yes_text, std::string no_text,
                   std::function<void()> on_yes, std::function<void()> on_no, CloseIs close_is = CloseIs::NO);
  static void ShowQuit();  // whether to leave the game
  static void QuitGame();

  void Init() override;

  std::string title, message, yes_text, no_text;
};

}  // namespace game
