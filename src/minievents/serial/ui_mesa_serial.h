// The serial's window: a map on which the train goes from station to station. It is the way into a level as well, and
// comes after one to show what has become of the journey.
//
// ui_mesa_serial.cpp has the window, ui_mesa_serial_map.cpp the map, ui_mesa_serial_replay.cpp what happens on it.
#pragma once

#include <memory>
#include <vector>

#include "assets/lent_layouts.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/serial/serial_map_scroll.h"
#include "minievents/serial/serial_step.h"
#include "minievents/serial/serial_train.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "shop/stock_counter.h"
#include "ui/place.h"
#include "ui/rewards/rewards_flight_target.h"

namespace game {

class BtnPlayNextLevel;
class BonusLevels;
class LivesCounterView;

class UIMesaSerial final : public UIMesaFullscreenBase, public IRewardsFlightTargetUI {
 public:
  static constexpr const char* NAME = "UIMesaSerial";
  enum class Mode : std::int32_t { Hud = 0, Intro = 1, M3 = 2, M3Preview = 3 };

  UIMesaSerial();
  ~UIMesaSerial() override;
  static void Show(MesaSerial& serial, Mode mode);

  void Start() override;
  void Update() override;
  void OnRelease() override;
  void ReturnToIdle(bool open_hud) override;

  // Functions for lessons
  void ShowIntro();
  void ShowFinalRewardPreview();
  void HideFinalRewardPreview();
  void ShowGuide();
  std::vector<SceneObject*> GetRewardTargets() const;
  std::string GetTutorialText01() const;
  std::string GetTutorialText02() const;

  IRewardsFlightTarget* GetFlightTargetForCoins() override;
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t) override;
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t) override;
  IRewardsFlightTarget* GetFlightTargetForStar() override { return GetFlightTargetForM3Boosters(0); }
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t) override { return nullptr; }
  bool IsReadyForRewardTargetFlight() override;
  std::uint32_t Priority() const override { return 0; }

  MesaSerial* serial = nullptr;
  Mode mode = Mode::Hud;

 private:
  // The travel case, into which the souvenirs go.
  class CaseRewardsFlightTarget final : public IRewardsFlightTarget {
   public:
    CaseRewardsFlightTarget(UIMesaSerial& owner_window, Place image);
    SceneObject* GetRewardTransform() override { return flight_target.Get(); }
    void OnRewardFlightStart(const ItemAmount&) override;
    void OnRewardFlightComplete(const ItemAmount&, SceneObject* flight_icon, std::function<void()> on_done) override;

   private:
    Task<void> PickupRoutine(Ref<SceneObject> flight_icon, std::function<void()> on_done);

    UIMesaSerial& owner_window;
    Ref<SceneObject> image, flight_target, pickup_point;
  };

  const MesaGameplayM3Checkpoints& gameplay() const { return *serial->m3_gameplay; }
  void SetupPlayButton();
  void SetupTopPanel();
  void SetupM3LivesCounter(Place object);
  void InitTimer(Place text);
  void SetupMode();
  void SetM3UIHookMode();
  void SetupLivesCounter(std::int64_t amount);
  std::int64_t GetInitialLivesAmount() const;
  void OnPlay(LevelSequence* sequence, BonusLevels* bonus_levels);
  void OnM3LivesIndicatorClick();
  void ShowBillingUI();
  void HideThen(std::function<void()> action);
  std::function<void()> ShowAgain();
  Task<void> AwaitHandleEvent();
  Task<void> AfterFullOpen();

  // The map
  void InitBackground();
  void InitSteps();
  SceneObject& PlaceOf(std::int32_t progress) const;
  SceneObject* AddFlag(std::int32_t station, const SceneObject& place);
  void InitScroll();
  Task<void> InitScrollWhenDrawn();
  std::int32_t GetInitialProgress() const;        // as the player has last seen it
  std::int32_t GetInitialScrollProgress() const;  // the further of where it was and where it is
  bool IsStillToBeShown(std::int32_t step) const;
  const SerialStep& StepAt(std::int32_t progress) const { return steps.at(std::size_t(progress)); }

  // Replay of the events since the last look
  Task<void> HandleMesaFinished(EventPtr uie) override;
  Task<void> AnimateUIEvent(EventPtr uie) override;
  Task<void> AnimateProgressChange(std::int32_t was, std::int32_t now);
  Task<void> AnimateStepProgress(std::int32_t was, std::int32_t now, float duration);
  Task<void> AnimateMilestoneReward(std::int32_t progress_was);
  Task<void> AnimateLivesChange(std::int64_t was, std::int64_t now);
  Task<void> AnimateApplyCumulativeRewards(std::shared_ptr<MesaUIEventApplyCumulativeRewards> uie);

  static constexpr const char* TRAIN_GREETINGS_SOUND = "sound/ui/train_travel23/train_passby";

  std::unique_ptr<BtnPlayNextLevel> play_button;
  std::unique_ptr<CaseRewardsFlightTarget> rewrds_flight_target;
  Ref<AnimatedStockCounterLabel> money_counter;
  Ref<LivesCounterView> m3_lives_counter;
  Place content_train, continue_btn_layout, lives_counter_layout, case_btn;
  std::vector<SerialStep> steps;  // the start, then one for each reward
  std::vector<Ref<SceneObject>> steps_placeholders;
  SerialTrain train;
  SerialMapScroll map_scroll;
  LentLayouts lent_layouts;
};

}  // namespace game
