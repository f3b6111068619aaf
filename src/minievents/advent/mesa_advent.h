// The advent calendar: a gift each day for what is won in levels.
#pragma once

#include "minievents/gameplay/mesa_gameplay_advent.h"
#include "minievents/mesa_base.h"

namespace game {

class SpecialOffer;

class MesaAdvent final : public MesaBase {
 public:
  MesaAdvent(const ConfMesaAdvent& conf, MesaHub& hub);
  void AfterGameLoaded() override;
  void Finish() override;
  bool ShouldCheckStoryLock() const override { return false; }

  // Comes from MakeGameplay in the constructor and isn't deleted by this class.
  MesaGameplayAdvent* m3_gameplay;
};

class MesaUIAdvent final : public MesaUIBase {
 public:
  explicit MesaUIAdvent(MesaAdvent& mesa) : MesaUIBase(mesa), mesa(mesa) {}

  bool ShowMainUI() override;
  void ShowIntroUI() override;
  // A milestone has no window of its own here, so the calendar's window opens and the arguments go
  // unused.
  void ShowMilestoneUI(std::int32_t, std::optional<Vec3>, Action) override { ShowIntroUI(); }
  void ShowFinishConfirmation(bool success, Action done) override;
  const WindowClass* GetMainUIType() const override;
  void ShowGuideUI() override;
  void ShowNotEnoughCurrency(Action done) override;

 private:
  // The same object that the base is given, kept by its own type because the windows are opened
  // with a MesaAdvent.
  MesaAdvent& mesa;
};

}  // namespace game
