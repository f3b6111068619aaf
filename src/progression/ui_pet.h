// UIPet asks the player what to call the pet.
#pragma once

#include <cstdint>
#include <string>

#include "engine/canvas/input_field.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIPet final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIPet";

  void OnPressedButton();  // nothing without a name
  void OnPressedClose();

  void Start() override;
  void OnBackgroundClick() override { OnPressedClose(); }
  bool OnAndroidBack() override;

 private:
  std::string CurrentName() const;
  void ReplaceShownName(const std::string& shown, const std::string& text);

  std::uint32_t pet_proto_id = 0;
  Ref<InputField> input_field;
};

}  // namespace game
