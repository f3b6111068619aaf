// ReplacementMonitorPredefined is a replacement monitor whose offers are the configuration's records of the kind T.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "save/configs.h"
#include "world/decor/replacement_monitor.h"
#include "world/decor/ui_exchange_base.h"

namespace game {

template <class T>
class ReplacementMonitorPredefined : public ReplacementMonitor<const T*> {
 public:
  ReplacementMonitorPredefined(Configs& configs, std::function<void()> on_done)
      : ReplacementMonitor<const T*>(std::move(on_done)) {
    configs.Foreach<T>([this](const T& shop) { shops.push_back(&shop); });
  }

 protected:
  bool CheckExistingUI(const T* const&) override { return !UI::FindAll<UIShopBase<T>>().empty(); }

  std::vector<const T*> shops;
};

}  // namespace game
