// The foster kid's windows that no other mini-event has.
#pragma once

#include "minievents/windows/ui_mesa_milestone_box.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class MesaBase;

// UIMesaFosterKidMilestone shows a gift on the way. The caller grants it.
class UIMesaFosterKidMilestone final : public UIMesaMilestoneBox, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIMesaFosterKidMilestone";
  enum class Box { FIRST, FURTHER, LAST };  // as they lie on the way

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Veraz("dreamy"); }

  Box box = Box::FIRST;
};

// Offers to begin anew.
class UIMesaFosterKidRestart final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaFosterKidRestart";
  static void Show(MesaBase& mesa, std::function<void()> OnClose);

  void Start() override;
  void OnBackgroundClick() override {}
  void OnClose() override;

  bool accepted_restart = false;
  MesaBase* foster_kid = nullptr;
};

}  // namespace game
