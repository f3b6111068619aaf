// The jigsaw: a picture that a streak of wins completes.
#pragma once

#include <algorithm>

#include "minievents/gameplay/mesa_gameplay_m3_win_streak.h"
#include "minievents/mesa_base.h"

namespace game {

class MesaJigsaw final : public MesaBase {
 public:
  MesaJigsaw(const ConfMesaJigsaw& conf, MesaHub& hub);
  void Start(std::uint32_t entry_id) override;
  // There are three looks. The gifts of a second picture have the last two again.
  static int BoxLook(int milestone) { return milestone < 3 ? milestone : std::min(milestone - 2, 2); }
  const std::string& GetM3WidgetIcon() const { return conf_jigsaw.m3_widget_icon; }

  const ConfMesaJigsaw& conf_jigsaw;
  MesaGameplayM3WinStreak* m3_gameplay;
};

}  // namespace game
