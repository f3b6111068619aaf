/*
 * Builds the gameplay of a jigsaw and then its windows, in this order because the constructor of
 * MesaUIJigsaw reads GetProgressMax to find its theme.
 */
#include "minievents/jigsaw/mesa_jigsaw.h"

#include "minievents/jigsaw/mesa_ui_jigsaw.h"

namespace game {

MesaJigsaw::MesaJigsaw(const ConfMesaJigsaw& conf, MesaHub& hub) : MesaBase(conf, hub), conf_jigsaw(conf) {
  m3_gameplay = MakeGameplay<MesaGameplayM3WinStreak, ConfMesaGameplayM3WinStreak>();
  ui = std::make_unique<MesaUIJigsaw>(*this);
}

void MesaJigsaw::Start(std::uint32_t entry_id) {
  MesaBase::Start(entry_id);
  hub.ui_events.Add<MesaUIEventM3RewardIntroMain>(*this);
}

}  // namespace game
