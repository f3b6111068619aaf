// GvntBase is what all live events share: their place in the schedule, their windows and texts, how they follow levels,
// begin and end. The event's family decides how it is played (events/families).
#pragma once

#include <cstdint>
#include <string>

#include "common/settled_items.h"
#include "engine/base/event.h"
#include "events/gvnt_ui_actions.h"
#include "events/i_gvnt.h"
#include "match3/mode/game_mode_m3.h"
#include "records/events/base.h"
#include "records/events/presentation.h"
#include "records/net/gvnt_info.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class GvntHub;
class GvntProgress;
class LevelSequence;
class M3Sim;

class GvntBase : public IGvnt, public ICompetitiveActivity {
 public:
  GvntBase(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& base_config);

  // Lifecycle
  const GvntInfo& Info() const final { return info; }
  void SyncWithRemote(const GvntInfo& its_info) final;
  void OnRemoteRemoved() final;
  void Start() final;  // for this player
  void Finish();
  std::uint32_t SecondsLeft() const final;
  bool CanBeStarted() const override;
  bool IsIndividual() const override { return base_config.is_individual; }
  bool IsAllowed() const override { return true; }
  void Tick() override {}

  // End of the event
  virtual bool NeedConfirmLose() const;
  virtual bool NeedConfirmEnding() const;
  virtual bool EndingIsActual() const;  // it is worth showing still
  virtual bool HasResourcesToSpend() const = 0;
  bool TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) override;
  void TrackNewReward(std::uint32_t) override {}
  void TrackAppliedReward(std::uint32_t) override {}

  // Windows of the event
  virtual bool NeedShowUI() const { return false; }  // it has something new
  virtual void SetUISeen() {}
  virtual bool ShouldRemind() const;
  std::string GetTitle() const { return texts.title(); }
  GvntProgress& progress() const;

  // Levels
  void AttachToM3(M3Sim* board) override { m3 = board; }
  void DetachFromM3(M3Sim*) override { m3 = nullptr; }
  void AttachToM3Meta(GameModeM3& mode) override;
  void DetachFromM3Meta(GameModeM3& mode) override;
  bool CountsLevels() const;
  bool IsApplicableLevelSequence() const;
  static bool IsApplicableLevelSequence(const LevelSequence* sequence);

  EnumActivityType GetActivityType() const final { return EnumActivityType::Gvnt; }
  std::uint32_t GetActivityId() const final { return info.id; }
  std::uint64_t GetPriority() const final;

  GvntHub& hub;
  GvntInfo info;
  const ConfGvntBase& base_config;
  const ConfGvntUIAvatarPresets& ui_avatar_presets;
  const ConfGvntUIPaths& ui_paths;
  const ConfGvntTexts& texts;
  const ConfGvntUIActions& ui_actions_conf;
  const GvntUIActions ui_actions;
  bool is_story_lock = false;  // it is announced, and the story holds it back

 protected:
  virtual void OnStart() {}
  virtual void OnFinish() {}
  virtual void OnIntroTutorialStarted() {}
  virtual void OnRemoteSync(const GvntInfo& /*new_info*/) {}
  virtual void DoRemoteRemove() {}
  void TakeNextReward(SettledItems& rewards);  // unseen, when the event is over

  // These calls come only for levels that count for the event, while it runs and the player knows how it goes.
  virtual void OnIntroConfirmed() {}
  virtual void OnLevelStart() {}
  virtual void OnLevelFinished() {}  // won
  virtual void OnLevelLoss() {}

  M3Sim* m3 = nullptr;            // while a level runs
  GameModeM3* m3_meta = nullptr;  // the same

 private:
  void CheckTutorialStarted(std::uint32_t tutorial_proto_id);
  void IntroTutorialStart();
  void OnM3MetaGameEvent(const GameModeM3::EventData& payload);

  Subscription on_in_game_event, on_m3_meta_event;
};

}  // namespace game
