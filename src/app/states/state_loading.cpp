#include "app/states/state_loading.h"

#include "account/deletion/account_deleting_manager.h"
#include "account/profile/player_profile.h"
#include "account/sign_in/sign_in.h"
#include "account/social/facebook_network.h"
#include "analytics/channels/devtodev_analytics.h"
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/resource_log/resources_log_reporter.h"
#include "analytics/stats_util.h"
#include "app/content/story_dlc_deps.h"
#include "app/root.h"
#include "app/states/consent_tasks.h"
#include "app/title/ui_title_screen.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "assets/files/ext_files.h"
#include "clubs/club_gifts_manager.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/settings.h"
#include "common/side_activities.h"
#include "common/survive_failure.h"
#include "core/device/main_thread_dispatcher.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/nodes/vexa_hooks.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/session/m3_tutorial.h"
#include "match3/sim/setup/creator.h"
#include "match3/sim/sim.h"
#include "net/content/dlc_dependencies.h"
#include "progression/inventory/inventory.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"
#include "records/net/remote_error.h"
#include "records/net/save_calls.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "script/modules/environment.h"
#include "services/notifications/notifications_manager.h"
#include "services/ui_app_update.h"
#include "shop/billing/billing.h"
#include "shop/offers.h"
#include "ui/dialogs/ui_message.h"
#include "ui/sound/sound_components.h"
#include "ui/ui.h"
#include "world/idle/cutscenes/idle_cutscene_manager.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

using namespace SysScript;

template <class Work>
NodePtr Once(Work work) {
  return MakeNode<DelegateExecOnce>(std::move(work));
}
template <class Test>
NodePtr WaitUntil(Test test) {
  return MakeNode<DelegateWaitUntil>(std::move(test));
}
template <class Work>
NodePtr Await(Work work) {
  return MakeNode<AwaitAsyncTask>(std::move(work));
}

// The hooks go with the story, which a restart makes anew.
void HoldTasksUntilTheirContentIsHere(QuestSystem& quests, DLCDependencies& dlc) {
  using Status = QuestPendingTaskEnvironment::Status;
  quests.task_context.CheckAssets = [&quests, &dlc](const QuestTask&, const Quest& quest) {
    const QuestPack* pack = quests.GetPackByQuestId(quest.conf->id);
    return !pack || dlc.CheckChapter(pack->id());
  };
  quests.task_context.OnUpdate.Add([&dlc](Status status, QuestTask&, Quest*) {
    if (status == Status::NotStartedAssetsMissing) dlc.PromptDownload(nullptr);
  });
}

// FencedBundles asks an entry for its bundles. An entry that fails needs none.
class FencedBundles final : public ISideActivityDLCResolver {
 public:
  FencedBundles(std::shared_ptr<SideActivity> activity, const std::shared_ptr<const GlobalDLCDeps>& deps)
      : activity(std::move(activity)) {
    this->activity->fence->Try("its bundles", [&] { resolver = this->activity->bundles(deps); });
  }
  void ResolveDependencies(BundleNames& names) const override {
    Ask(&ISideActivityDLCResolver::ResolveDependencies, names);
  }
  void ResolveDependenciesForIncoming(BundleNames& names) const override {
    Ask(&ISideActivityDLCResolver::ResolveDependenciesForIncoming, names);
  }
  void GetAllDependencies(BundleNames& names) const override {
    Ask(&ISideActivityDLCResolver::GetAllDependencies, names);
  }

 private:
  void Ask(void (ISideActivityDLCResolver::*question)(BundleNames&) const, BundleNames& names) const {
    if (resolver) activity->fence->Try("its bundles", [&] { (*resolver.*question)(names); });
  }

  const std::shared_ptr<SideActivity> activity;
  std::shared_ptr<const ISideActivityDLCResolver> resolver;
};

}  // namespace

// TaskLoadWorldInitial loads the scene that the story is at, and again when what was saved had to be brought up to
// date.
class GameLoop::StateLoading::TaskLoadWorldInitial final : public BehaviorTreeTerminalNode {
 public:
  void init() override {
    complete = false;
    LoadWorld();
  }
  BHS execute() override { return complete ? BHS::SUCCESS : BHS::RUNNING; }

 private:
  void LoadWorld() {
    Root& root = Root::Get();
    WorldSceneContext::SwitchRequest request;
    bool is_idle_mode = false;
    request.cutscene_id = root.main_story->manager->ResolveCurrentScene(is_idle_mode);
    request.transition = EnumSceneTransitionMode::SplashScreen;
    request.idle_setup = is_idle_mode ? IdleSceneSetupMethod::Instant : IdleSceneSetupMethod::None;
    request.force = true;
    request.do_in_background_after_loading = [] { Root::Get().location_context->EnableLocationRendering(false); };
    request.on_loading_complete = [this] { CompleteInitialLocationLoading(); };
    root.location_context->SwitchToScene(std::move(request));
  }
  void CompleteInitialLocationLoading() {
    Root& root = Root::Get();
    root.idle_mode->idle_cutscenes->Refresh();
    const bool has_changed_story = root.main_story->EnsureMigration();
    const bool has_changed_prizes = SideActivities::Restore(RestoreWorld::AfterUpdate);
    if (has_changed_story || has_changed_prizes) {
      WorldScene::PrepareLocationObjects(root.location_context->world->locations);
      LoadWorld();
      return;
    }
    Assets::loader().NotifyGameplayAssetRequirementsChanged();
    complete = true;
  }

  bool complete = false;
};

void GameLoop::StateLoading::Enter() {
  Root& root = Root::Get();
  consent_dialogs_complete = false;
  is_restart_offered = false;
  remote_login_decision = RemoteLoginDecision::Pending;
  loader_tasks = std::make_unique<GameScriptTaskManager>(root, true);
  splash_screen = UI::Find<UISplashScreen>(UI::Any);
  root.game_data->ForbidSaves();

  root.InitMetaGameplayEntities();
  root.resource_log->login_mode = true;
  root.LoadState();
  root.idle_mode->AfterGameDataLoadedActions();
  root.resource_log->login_mode = false;

  if (!G::mock && splash_screen)
    splash_screen->PickBackgroundImage(std::int32_t(root.m3_levels->GetCurrentLevelNumber()));
  root.club_gifts_manager->Init();
  StatsUtil::SetScreen(EnumScreenFunnel::LoadingPreSignUp);
  ClickSound::InitSource();
  loader_tasks->Add(LoadingTree());
}

void GameLoop::StateLoading::Update() {
  loader_tasks->Tick();
  if (splash_screen) splash_screen->SetProgress(GetLoadingProgress());
  if (IsStranded() && !is_restart_offered) OfferRestart();
}

void GameLoop::StateLoading::Leave() {
  Root& root = Root::Get();
  root.game_data->AllowSaves();
  allow_emergency_restore = true;
  if (root.location_context->IsInLocation()) root.SaveStateAsync().Forget();
}

float GameLoop::StateLoading::GetLoadingProgress() const {
  const float login = remote_login_decision == RemoteLoginDecision::Pending ? 0 : 0.1f;
  return login + 0.9f * Root::Get().location_context->GetLoadingProgress();
}

NodePtr GameLoop::StateLoading::LoadingTree() {
  return Script::Seq(Script::ParalAll(ServerSide(), ContentSide()), Once([this] { Proceed(); }));
}

NodePtr GameLoop::StateLoading::ServerSide() {
  return Script::Seq(
      Await([this] { return ServerLogin(this); }),
      MakeNode<DelegateCheckOnce>([this] { return ServerLoginAllowsToProceed(); }), Once(InitServerDependentEntities),
      MakeNode<TaskRequestCOPPAConsent>(), MakeNode<TaskRequestGDPRConsent>(), MakeNode<TaskRequestTCFConsent>(),
      MakeNode<TaskRequestIDFAConsent>(), Once([] { StatsUtil::SetScreen(EnumScreenFunnel::LoadingPostSignUp); }),
      MakeNode<WaitForSec>(0.5f), Once([] { consent_dialogs_complete = true; }), Once(UpdateAnalyticsProfile));
}

NodePtr GameLoop::StateLoading::ContentSide() {
  auto timer = std::make_shared<std::unique_ptr<ProfilingTimer>>();
  const auto start_timer = [timer] {
    *timer = std::make_unique<ProfilingTimer>("DLC SyncEssential on game start",
                                              LoadingTimeMeasurement(EnumGameLoadingInterval::SyncDLCOnGameStart));
  };
  return Script::Seq(
      Once(SetupDLCDeps), Await(RefreshDLCManifest), WaitUntil([this] { return ServerLoginAllowsToProceed(); }),
      Await(SyncAllSideActivities), Once(start_timer),
      Script::Prio(
          MakeNode<DelegateCheckOnce>([] { return Root::Get().dlc_dependencies->CheckEssentialsAtGameStart(); }),
          Await([] { return Root::Get().dlc_dependencies->SyncEssential(); })),
      Once([timer] { timer->reset(); }), Once(Root::WarmupDLCFonts), WaitUntil([] { return consent_dialogs_complete; }),
      Script::ParalAll(MakeNode<TaskLoadWorldInitial>(), Await(WarmupTitleScreen)), Once(WarmupM3Scripts),
      Once(Root::UpdateCameraBoundsAccordingToDLCState));
}

Task<void> GameLoop::StateLoading::ServerLogin(StateLoading* state) {
  const bool needs_update = co_await Root::Get().CheckNeedUpdateClient();
  const bool may_proceed = !needs_update && co_await ServerLoginOrRestore(state);
  state->remote_login_decision = may_proceed ? RemoteLoginDecision::MayProceed : RemoteLoginDecision::ShouldAbort;
}

// Every conflict found here has already begun to restore another game.
Task<bool> GameLoop::StateLoading::ServerLoginOrRestore(StateLoading* state) {
  Root& root = Root::Get();
  // A silent network would have the player wait for each of these calls. The next save asks for a session again, but
  // only the start looks for a lost game or makes an account.
  if (root.server_api->client().is_silent && root.game_data->IsAttachedToServer()) co_return true;
  if (co_await TryEmergencyRestore(state)) co_return false;
  const std::string ticket = co_await root.server_api->TryGetSessionTicket(!state->may_get_lost_game);
  if (ticket.empty()) co_return true;  // on with the local save
  if (co_await CheckFBConflict()) co_return false;
  if (root.apple_sign_in->IsSignedIn()) {
    const auto result = co_await AppleSignInUtil::CheckIdentityConflict(root.apple_sign_in->GetId());
    if (result.IsConflict()) co_return false;
  }
  if (root.pinefield_sign_in->IsSignedIn()) {
    const auto result = co_await PinefieldSignInUtil::CheckIdentityConflict(root.pinefield_sign_in->GetId());
    if (result.IsConflict()) co_return false;
  }
  if (co_await root.OfferRemovedGame()) co_return false;
  const auto save = co_await root.CheckSaveConflict();
  if (save.IsConflict()) co_return false;
  state->RegisterIdentityForEmergencyRestore();
  co_return true;
}

Task<bool> GameLoop::StateLoading::CheckFBConflict() {
  FacebookNetwork* const network = Root::Get().facebook();
  if (!network || !network->IsLoggedIn()) co_return false;
  const std::string id = network->GetId();
  if (id.empty()) {
    network->LogOut();
    co_return false;
  }
  const auto result = co_await Root::Get().CheckIdentityConflict(EnumClientIdentity::FB, id, nullptr);
  co_return result.IsConflict();
}

bool GameLoop::StateLoading::EligibleForEmergencyRestore() const {
  const Root& root = Root::Get();
  if (root.game_data->IsAttachedToServer()) return root.game_data->LacksTables();
  return root.m3_levels->GetCurrentLevelNumber() < 2;
}

bool GameLoop::StateLoading::CanUseDeviceIdForRestores() const {
  return !Settings::GAME_DEBUG_SKIP_EMERGENCY_RESTORE && allow_emergency_restore && Platform::IsMobile();
}

// A game that looks new may be an old one whose save was lost; the servers may have a copy. One that has an account was
// not lost, and their copy could take back what the player did since: it only fills the gaps of a damaged save.
Task<bool> GameLoop::StateLoading::TryEmergencyRestore(StateLoading* state) {
  Root& root = Root::Get();
  state->may_get_lost_game = false;
  if (state->has_restored_in_emergency || !state->EligibleForEmergencyRestore()) co_return false;
  if (!root.server_api->use_server) co_return false;
  GameData& game = *root.game_data;
  const bool has_account = game.IsAttachedToServer();
  RPC_EMERGENCY_GET_SAVE call;
  call.req.ext_id = has_account ? game.EXT_ID() : GameData::GetLastSuccessfulSaveExtId();
  if (!has_account && state->CanUseDeviceIdForRestores()) call.req.device_id = GameData::GetDeviceIdForIdentity();
  if (call.req.ext_id.empty() && call.req.device_id.empty()) co_return false;
  const bool has_answer = co_await root.server_api->Call(call, 3);
  if (!has_answer) {
    const bool was_refused = RemoteErrorOf(call)->serr != EnumServerError::NONE;
    state->may_get_lost_game = !was_refused && !call.req.ext_id.empty();
    co_return false;
  }
  if (call.rsp.data.ext_id.empty()) co_return false;  // they know of no game

  Log::Info("Got emergency save data, restoring...");
  Task<PersistError> restoring = has_account ? game.FillGaps(call.rsp.data) : game.Restore(false, call.rsp.data);
  const PersistError error = co_await std::move(restoring);
  if (!error.IsOk()) {
    Log::Error("Could not restore game data");
    state->may_get_lost_game = true;
    co_return false;
  }
  state->has_restored_in_emergency = true;
  root.RestartGame();
  co_return true;
}

void GameLoop::StateLoading::RegisterIdentityForEmergencyRestore() {
  if (CanUseDeviceIdForRestores())
    Root::Get()
        .server_api->TryAddIdentity(EnumClientIdentity::DEVICE, GameData::GetDeviceIdForIdentity(), false)
        .Forget();
}

void GameLoop::StateLoading::InitServerDependentEntities() {
  Root& root = Root::Get();
  root.account_deleting->Sync().Forget();
  root.player_profile->UpdateRegStamp(root.game_data->REG_STAMP());
  root.billing->RefreshOffers();
  root.notifications->Initialize();
}

void GameLoop::StateLoading::UpdateAnalyticsProfile() {
  UpdateProfile().Forget();
}

Task<void> GameLoop::StateLoading::UpdateProfile() {
  co_await Root::Get().player_profile->UpdateQARole();
  if (const auto& devtodev = Root::Get().devtodev) devtodev->UpdateUserProfile();
}

void GameLoop::StateLoading::SetupDLCDeps() {
  if (!Settings::USE_DLC) return;
  Root& root = Root::Get();
  const auto deps = std::make_shared<GlobalDLCDeps>(GlobalDLCDeps::LoadConf());
  DLCDependencies::Context context{.global_registry = deps,
                                   .story_deps = std::make_shared<StoryDLCDeps>(*deps, *root.main_story)};
  for (const auto& activity : root.side_activities->Entries())
    if (activity->bundles)
      context.activities[std::size_t(activity->bundles_of)] = std::make_shared<FencedBundles>(activity, deps);
  root.dlc_dependencies->ProvideContext(std::move(context));
  HoldTasksUntilTheirContentIsHere(*root.quests(), *root.dlc_dependencies);
  root.dlc_dependencies->ProvideHotfixConfig(SettingsOf<ConfDLCHotfix>(*root.conf, "@dev/dlc_hotfix"));
}

Task<void> GameLoop::StateLoading::RefreshDLCManifest() {
  if (!Platform::InternetIsTurnedOff()) co_await ExtFiles::OnDemand().RefreshManifest(Root::Get().server_api->client());
}

Task<void> GameLoop::StateLoading::SyncAllSideActivities() {
  const ProfilingTimer timer("SyncAllSideActivities",
                             LoadingTimeMeasurement(EnumGameLoadingInterval::SyncAllSideActivities));
  Root& root = Root::Get();
  // Without a session each sync would try to log in, one after another: silent servers would hold up the start for
  // long.
  if (Platform::InternetIsTurnedOff() || !root.server_api->HasActiveSession()) co_return;
  std::vector<Task<void>> syncs;
  syncs.push_back(root.side_activities->SyncAtStart());
  syncs.push_back(SurviveFailure(root.CheckForChangeClub()));
  co_await All(std::move(syncs));
}

Task<void> GameLoop::StateLoading::WarmupTitleScreen() {
  co_await Assets::PreloadAsync(UITitleScreen::BOOK_PAGE_PREFAB, AssetType::Layout, 1, UITitleScreen::ASSET_MARK);
}

// WarmupM3Scripts runs the scripts of the current level once, so that entering it costs less. A level that fails must
// not keep the player out of the house as well.
void GameLoop::StateLoading::WarmupM3Scripts() {
  try {
    BuildCurrentLevel();
  } catch (const std::exception& error) {
    Log::ErrorRemote("The next level can't be built: " + std::string(error.what())).Forget();
  }
}

void GameLoop::StateLoading::BuildCurrentLevel() {
  Root& root = Root::Get();
  LevelSequence* const main = root.m3_levels->GetMainSequence();
  const M3ConfLevel* const level = main ? main->GetCurrentLevel() : nullptr;
  if (!level) return;
  const M3ConfRepo configs(*root.conf);
  M3VexaHooks scripts(ScriptEnvironment::Interpreter(), {});
  const auto m3 = M3Creator::CreateM3(2989, configs, *level, scripts, {});
  M3Tutorial::CanStart(*m3, main);
  m3->Destroy();
}

void GameLoop::StateLoading::Proceed() {
  UI::Close<UISplashScreen>({.state_mask = UI::Open});
  fsm->SwitchTo(StoryRewindUtil::selected_rewind_option() ? GameMode::RewindStory_TuneState
                : Settings::GAME_TITLE_SCREEN_SKIP        ? GameMode::StoryManaged
                                                          : GameMode::TitleScreen);
}

// A stranded loading has ended its steps, but not by going on to the next state.
bool GameLoop::StateLoading::IsStranded() const {
  const Root& root = Root::Get();
  return !loader_tasks->IsBusy() && root.game_loop->current_mode() == GameMode::Loading &&
         !root.game_loop->restore_in_progress && !UI::Exists<UIAppUpdate>() && !root.game_data->save_in_progress();
}

// When only a demanded update keeps the game from loading, it starts anew without a word as the player comes back from
// the store: the servers know whether the update is still needed.
void GameLoop::StateLoading::OfferRestart() {
  is_restart_offered = true;
  const auto restart = [] {
    Root::Get().main_thread_dispatcher->Enqueue([] { Root::Get().RestartGame(); });
    return true;
  };
  if (Root::Get().NeedUpdateClient()) {
    restart();
    return;
  }
  UI::EnableInput(true);
  UIMessage::Show(L::T("Ошибка восстановления"),
                  L::T("Не удалось загрузить игру. Проверьте подключение к интернету и попробуйте ещё раз."),
                  L::T("Попробовать еще раз"), {.on_button = restart, .show_close_button = false});
}

}  // namespace game
