// The horoscope: a run of levels whose rewards gather in a box. The levels that can be tried only once lead to an
// avatar.
#pragma once

#include "common/settled_items.h"
#include "match3/mode/result/result_ui_hook.h"
#include "minievents/gameplay/mesa_gameplay_m3_accumulation.h"
#include "minievents/mesa_base.h"
#include "ui/place.h"

namespace game {

class MesaHoroscope final : public MesaBase {
 public:
  MesaHoroscope(const ConfMesaHoroscope& conf, MesaHub& hub);
  void Start(std::uint32_t entry_id) override;
  void Finish() override;
  void Complete() override;
  bool EndingIsActual() const override;

  bool IsFirstStart() const;                            // of the player's first one
  SettledItems GetPossibleFinalReward() const;          // none once a level with one try was lost
  SettledItems GetCurrentLevelPossibleRewards() const;  // of a level with one try
  bool LeadsToAvatar() const;                           // as long as each level with one try was won

  const ConfMesaHoroscope& conf_horoscope;
  MesaGameplayM3Accumulation* m3_gameplay;
};

class MesaUIHoroscope final : public MesaUIBase, public IM3ResultUIHook {
 public:
  explicit MesaUIHoroscope(MesaHoroscope& horoscope) : MesaUIBase(horoscope), horoscope(horoscope) {}

  bool ShowMainUI() override;
  void ShowIntroUI() override;
  void ShowStartUI(Action done) override;
  void ShowMilestoneUI(std::int32_t, std::optional<Vec3>, Action) override {}
  SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                   const OnPullablePrefabUsed& on_prefab_used) override;
  void ShowFinishConfirmation(bool success, Action done) override;
  void ShowPlayReminder(Action done) override;
  const WindowClass* GetMainUIType() const override;
  bool ShouldShowCutsceneIntro() const override { return horoscope.IsFirstStart(); }
  bool ShouldShowTutorial() const override { return horoscope.IsFirstStart(); }

  void EnqueueUIM3Victory(UIQueue&, M3GameSession&) override { TellOfLevel(); }
  void EnqueueUIM3Loss(UIQueue&, M3GameSession&) override { TellOfLevel(); }

 private:
  SceneObject* MakeOwnFailedBubble(SceneObject& root) override;
  std::string FailedBubbleText() const;
  void DrawRewards(Place place) const;
  void TellOfLevel() const;
  SettledItems CollectRewards() const;
  void GrantRewards(const SettledItems& rewards) const;
  static void ReturnToIdleHud();

  MesaHoroscope& horoscope;
};

}  // namespace game
