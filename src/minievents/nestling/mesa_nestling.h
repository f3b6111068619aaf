// The nestling: who wins all its levels in time brings it home. It loses a feather with every level lost.
#pragma once

#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/sequence/mesa_ui_m3_sequence.h"

namespace game {

class MesaNestling final : public MesaBaseM3Sequence {
 public:
  MesaNestling(const ConfMesaNestling& conf, MesaHub& hub);
};

class MesaUINestling final : public MesaUIM3Sequence {
 public:
  explicit MesaUINestling(MesaNestling& nestling);

  bool ShowMainUI() override;
  void ShowMilestoneUI(std::int32_t milestone_index, std::optional<Vec3> src, Action and_then) override;
  const WindowClass* GetMainUIType() const override;

 private:
  void Remind() override;

  MesaNestling& nestling;
};

}  // namespace game
