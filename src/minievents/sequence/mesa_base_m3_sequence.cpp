#include "minievents/sequence/mesa_base_m3_sequence.h"

#include "match3/flow/level_sequence_manager.h"

namespace game {

MesaBaseM3Sequence::MesaBaseM3Sequence(const ConfMesa& conf, MesaHub& hub)
    : MesaBase(conf, hub), conf_gameplay(GameplayConf<ConfMesaGameplayM3Sequence>()) {
  m3_gameplay = MakeGameplay<MesaGameplayM3Sequence, ConfMesaGameplayM3Sequence>();
}

// Start lets the mini-event's windows first show where the gifts are.
void MesaBaseM3Sequence::Start(std::uint32_t entry_id) {
  ChoiseLevelSequence();
  MesaBase::Start(entry_id);
  hub.ui_events.Add<MesaUIEventM3RewardIntroMain>(*this);
  hub.ui_events.Add<MesaUIEventM3RewardIntroLevelDesc>(*this);
}

// The hardest that the player is far enough for.
void MesaBaseM3Sequence::ChoiseLevelSequence() {
  const std::uint32_t level = hub.levels.GetCurrentLevelNumber();
  const ConfMesaLevelSequence* choice = nullptr;
  for (const ConfMesaLevelSequence& further : conf_gameplay.level_sequence_by_min_level)
    if (further.min_level > (choice ? choice->min_level : 0) && further.min_level < level) choice = &further;
  m3_gameplay->SetLevelSequence(choice ? choice->level_sequence : 0);
}

}  // namespace game
