// Tells once of each new league that a finished tournament has brought.
#pragma once

#include "competitions/tournaments/tmnt_hub.h"
#include "engine/input/pointer_events.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UITmntNewLeagueCongrats final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UITmntNewLeagueCongrats";

  static bool ShowIfNeccessary(const TmntHub& hub);
  static void Open(EnumTmntIndividualLeague new_league, EnumTmntPromotion promotion);

  void Start() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }

  EnumTmntIndividualLeague new_league{};
  EnumTmntPromotion promotion{};

 private:
  inline static EnumTmntIndividualLeague last_congratulated_league{};  // two in a row are told of once
};

}  // namespace game
