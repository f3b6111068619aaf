// UIRegattaSyncSpinner comes after a level, while the regatta is still asking how the others are doing: only then it is
// known whether the round is over. The player can tap nothing, and sees the spinner if it takes a while.
#pragma once

#include <functional>
#include <optional>

#include "engine/base/event.h"
#include "ui/loading/ui_spinner.h"
#include "ui/windows/input_lock.h"

namespace game {

class Regatta;

class UIRegattaSyncSpinner final : public UISpinnerBase {
 public:
  static constexpr const char* NAME = "UIRegattaSyncSpinner";

  void Init(Regatta& regatta, std::function<void()> on_synced);
  void OnClose() override;

 private:
  void OnRatingUpdated(bool success);

  std::function<void()> on_synced;
  std::optional<InputLock> lock;
  Subscription waiting;
};

}  // namespace game
