// The serial: a journey by train. Won levels take it from step to step, stations keep what was reached, and tickets are
// its lives.
#pragma once

#include <optional>

#include "match3/mode/result/result_ui_hook.h"
#include "minievents/gameplay/mesa_gameplay_m3_checkpoints.h"
#include "minievents/mesa_base.h"
#include "ui/place.h"

namespace game {

class MesaSerial final : public MesaBase {
 public:
  MesaSerial(const ConfMesaSerial& conf, MesaHub& hub);
  std::uint32_t GetDuration() const override;
  void Finish() override;
  void Complete() override;
  bool IsFirstStart() const;  // the player has never finished one
  // FindMainReward returns the avatar that waits at the end, or else the first thing there, if there is any.
  std::optional<ItemAmount> FindMainReward() const;
  bool LeadsToAvatar() const;

  const ConfMesaSerial& conf_mesa_serial;
  MesaGameplayM3Checkpoints* m3_gameplay;

 private:
  bool GivesAt(std::int32_t progress) const override { return m3_gameplay->HandsOutAt(progress); }
  void CountFinish() const;
};

class MesaUISerial final : public MesaUIBase, public IMesaUIM3, public IM3ResultUIHook {
 public:
  explicit MesaUISerial(MesaSerial& serial) : MesaUIBase(serial), serial(serial) {}
  static MesaSerial* FindShown();  // whose map is open, or none

  void ShowLivesRestored() override;
  bool ShowMainUI() override;
  void ShowIntroUI() override;
  void ShowStartUI(Action done) override;
  void ShowMilestoneUI(std::int32_t, std::optional<Vec3>, Action) override;
  SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                   const OnPullablePrefabUsed& on_prefab_used) override;
  void ShowFinishConfirmation(bool success, Action done) override;
  const WindowClass* GetMainUIType() const override;
  bool ShouldShowCutsceneIntro() const override { return serial.IsFirstStart(); }
  bool ShouldShowTutorial() const override { return serial.IsFirstStart(); }

  void EnqueueUIM3Victory(UIQueue& queue, M3GameSession&) override { TryEnqueueProgressUI(queue); }
  void EnqueueUIM3Loss(UIQueue& queue, M3GameSession&) override { TryEnqueueProgressUI(queue); }

 private:
  SceneObject* MakeOwnFailedBubble(SceneObject& root) override;
  void Remind() override;
  void TryEnqueueProgressUI(UIQueue& queue) const;
  SceneObject& MakeBubble(SceneObject& root, const char* layout, const std::string& text) const;
  void ShowTicket(Place bubble, bool with_amount) const;
  void ShowSouvenir(Place place, const OnPullablePrefabUsed& on_prefab_used) const;
  void ShowRegress(Place bubble) const;
  void SetStationVariant(Place icon, std::int32_t checkpoint) const;

  MesaSerial& serial;
};

}  // namespace game
