// The foster kid: who wins all her levels in time finds her a family. She loses a smile with every level lost.
#pragma once

#include <string>

#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/sequence/mesa_ui_m3_sequence.h"

namespace game {

class MesaFosterKid final : public MesaBaseM3Sequence {
 public:
  MesaFosterKid(const ConfMesaFosterKid& conf, MesaHub& hub);

  // GetAvatarConf tells how the girl looks when so many levels are won.
  const ConfFosterKidAvatarByProgress& GetAvatarConf(std::int32_t progress) const;
  std::uint32_t GetAvatarIdForProgress(std::int32_t progress) const { return GetAvatarConf(progress).avatar; }
  const std::string& GetVFXPrefabForProgress(std::int32_t progress) const {
    return GetAvatarConf(progress).transition_vfx;
  }
  std::uint32_t GetAvatarIdForCurrentProgress() const { return GetAvatarIdForProgress(gameplay->GetProgressCurrent()); }

  const ConfMesaFosterKid& conf_foster_kid;
};

class MesaUIFosterKid final : public MesaUIM3Sequence {
 public:
  explicit MesaUIFosterKid(MesaFosterKid& foster_kid);

  bool ShowMainUI() override;
  void ShowMilestoneUI(std::int32_t milestone_index, std::optional<Vec3> src, Action and_then) override;
  const WindowClass* GetMainUIType() const override;

 private:
  void Remind() override;

  MesaFosterKid& foster_kid;
};

}  // namespace game
