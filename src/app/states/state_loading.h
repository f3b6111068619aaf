// The loading mode turns the started program into a playable game: the local save is read, then one tree of tasks logs
// in on one side and loads content and world on the other.
#pragma once

#include <cstdint>

#include "app/title/ui_splash_screen.h"
#include "common/game_loop.h"
#include "script/nodes/flow_nodes.h"

namespace game {

class GameLoop::StateLoading final : public GameLoop::State {
 public:
  enum class RemoteLoginDecision : std::int32_t { Pending = 0, MayProceed = 1, ShouldAbort = 2 };

  explicit StateLoading(bool allow_emergency_restore) : allow_emergency_restore(allow_emergency_restore) {}

  GameMode GetMode() const override { return GameMode::Loading; }
  void Enter() override;
  void Update() override;
  void Leave() override;

  float GetLoadingProgress() const;
  bool ServerLoginAllowsToProceed() const { return remote_login_decision == RemoteLoginDecision::MayProceed; }
  void AllowEmergencyRestore(bool allow) { allow_emergency_restore = allow; }
  // IsStranded tells that login has stopped the loading, and that what should have taken over has come to nothing: only
  // a restart helps.
  bool IsStranded() const;

 private:
  class TaskLoadWorldInitial;
  class ConsentTask;
  class TaskRequestCOPPAConsent;
  class TaskRequestGDPRConsent;
  class TaskRequestTCFConsent;
  class TaskRequestIDFAConsent;

  NodePtr LoadingTree();
  NodePtr ServerSide();
  NodePtr ContentSide();

  static Task<void> ServerLogin(StateLoading* state);
  static Task<bool> ServerLoginOrRestore(StateLoading* state);
  static Task<bool> CheckFBConflict();
  static Task<bool> TryEmergencyRestore(StateLoading* state);
  bool EligibleForEmergencyRestore() const;
  bool CanUseDeviceIdForRestores() const;
  void RegisterIdentityForEmergencyRestore();

  static void InitServerDependentEntities();
  static void UpdateAnalyticsProfile();
  static Task<void> UpdateProfile();
  static void SetupDLCDeps();
  static Task<void> RefreshDLCManifest();
  static Task<void> SyncAllSideActivities();
  static Task<void> WarmupTitleScreen();
  static void WarmupM3Scripts();
  static void BuildCurrentLevel();
  void Proceed();
  void OfferRestart();

  inline static bool consent_dialogs_complete = false;
  RemoteLoginDecision remote_login_decision = RemoteLoginDecision::Pending;
  std::unique_ptr<ScriptTaskManager> loader_tasks;
  Ref<UISplashScreen> splash_screen;
  bool allow_emergency_restore;
  bool may_get_lost_game = false;          // at the next start, if this game has no account by then
  bool has_restored_in_emergency = false;  // once in a run: the copy may look new, too
  bool is_restart_offered = false;
};

}  // namespace game
