// The souvenirs of the journey: the case in which they wait, and the window that hands them out.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "assets/lent_layouts.h"
#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "minievents/mesa_ui_events.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class MesaGameplayM3Checkpoints;
class MesaSerial;

struct MesaSerialRewards {
  // Gives a stretch's souvenirs with all their windows, once. Avatars have a window of their own, after the others.
  static void HandOut(MesaSerial& serial, std::shared_ptr<MesaUIEventApplyCumulativeRewards> uie,
                      std::function<void()> done);
};

class UIMesaSerialCumulativeRewards final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIMesaSerialCumulativeRewards";
  static void Show(MesaSerial& serial, std::function<void()> done = {});

  void Start() override;
  void OnRelease() override;
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("joy", "win_reward_idle"); }

  MesaSerial* serial = nullptr;

 private:
  const MesaGameplayM3Checkpoints& gameplay() const;
  std::pair<std::int32_t, std::int32_t> ChooseSteps() const;  // the whole way, or up to the next station
  void FillSlot(Place slot, std::int32_t step);

  LentLayouts lent_layouts;
};

// UIMesaSerialApplyCumulativeRewards opens the case with any tap, or the back key, and the next one takes what is in
// it.
class UIMesaSerialApplyCumulativeRewards final : public UIWindowBase,
                                                 public UIWindowWithAvatar,
                                                 public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIMesaSerialApplyCumulativeRewards";
  static void Show(MesaSerial& serial, std::shared_ptr<MesaUIEventApplyCumulativeRewards> uie,
                   const SettledItems& rewards, std::function<void()> done);

  void Start() override;
  void Next();
  void OnPointerClick(PointerEvent&) override { Next(); }
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("win", "win_reward_idle"); }

  MesaSerial* serial = nullptr;
  std::shared_ptr<MesaUIEventApplyCumulativeRewards> uie;
  SettledItems rewards;  // what is shown

 private:
  void FillRewards();
  void Collect();

  std::vector<SceneObject*> slots;
  bool is_collected = false;
};

}  // namespace game
