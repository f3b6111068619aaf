// UIFestiveDecorSelection offers the festive decor that the player has won for a slot, and shows it in its place.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/object.h"
#include "records/progression/items_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class DecorPlaceholderFestive;
struct ProtoFestiveDecor;

// The pieces for one slot that the player has.
struct OwnedFestiveDecor {
  EnumFestiveDecorSlot slot;
  std::vector<const ProtoFestiveDecor*> decor;
};

class UIFestiveDecorSelection : public UIWindowBase {
 public:
  static void Open(const std::shared_ptr<OwnedFestiveDecor>&, DecorPlaceholderFestive&,
                   const std::function<void()>& on_done) {
    on_done();  // stub: the window
  }
  void Refresh() {}  // stub: shows what it has been given anew

  Ref<DecorPlaceholderFestive> placeholder;
  std::shared_ptr<OwnedFestiveDecor> owned_decor;
};

}  // namespace game
