// A mini-event with levels and lives of its own: the foster kid and the nestling.
#pragma once

#include "minievents/gameplay/mesa_gameplay_m3_sequence.h"
#include "minievents/mesa_base.h"

namespace game {

class MesaBaseM3Sequence : public MesaBase {
 public:
  MesaBaseM3Sequence(const ConfMesa& conf, MesaHub& hub);
  void Start(std::uint32_t entry_id) override;

  const ConfMesaGameplayM3Sequence& conf_gameplay;
  MesaGameplayM3Sequence* m3_gameplay;

 private:
  void ChoiseLevelSequence();
};

}  // namespace game
