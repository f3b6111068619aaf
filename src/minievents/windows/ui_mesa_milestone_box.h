// A gift box on a mini-event's way. The greatest of them looks different.
#pragma once

#include "ui/rewards/ui_gift_box.h"

namespace game {

class UIMesaMilestoneBox : public UIGiftBox {
 protected:
  void ShowLook(const std::string& title, bool has_pink_title, bool has_blue_light);
};

}  // namespace game
