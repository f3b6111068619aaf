/*
 * Runs the game between levels: it builds the helpers around the house, restores the scene the
 * player left, enters the location, ticks, and takes it all down for a restart. Enter asks for the
 * scene, and StartTracking, called back after loading, makes the subscriptions that Leave drops.
 * Events from m3_mode arrive in OnM3ModeUpdate, which clears the HUD on the way into a level,
 * switches the game loop both ways and hands the screen back afterwards. Load, Save and Enter
 * share env_cutscene_id, while ui_mode decides whether a finished level leads to the HUD or to a
 * side activity. Reset sets quests to null, and Update does nothing until they are set again.
 */
#include "world/idle/game_mode_idle.h"

#include <algorithm>

#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "common/side_activities.h"
#include "engine/scene/scene.h"
#include "events/gvnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "minievents/mesa_idle_ui_helper.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/mail/pendings_handling.h"
#include "records/match3/rules.h"
#include "records/offers/base.h"
#include "records/save/state.h"
#include "records/world/cutscenes.h"
#include "records/world/locations_enums.h"
#include "save/configs.h"
#include "services/tech_support.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/ads/rewards/ads_surprise_box_reward.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "shop/offer_surprise_box_reward.h"
#include "shop/offers.h"
#include "ui/loading/loading_tasks.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/camera/idle_camera_control.h"
#include "world/decor/decor_replacement_monitor.h"
#include "world/festival/festival_square_monitor.h"
#include "world/festival/festive_replacement_monitor.h"
#include "world/idle/activities/script_game_activity.h"
#include "world/idle/cutscenes/idle_cutscene_manager.h"
#include "world/idle/cutscenes/side_activity_cutscene_manager.h"
#include "world/idle/cutscenes/window_cutscene_manager.h"
#include "world/idle/location_textures_manager.h"
#include "world/idle/tasks/hud_tasks.h"
#include "world/idle/tasks/shop_tasks.h"
#include "world/locations/location.h"
#include "world/markers.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"
#include "world/wardrobe/clothing_replacement_monitor.h"

namespace game {
namespace {

// KnownScene returns the scene in which the player left the house. If an update has taken that away, any other scene of
// the house will do.
std::uint32_t KnownScene(std::uint32_t id) {
  Configs& configs = *G::self->conf;
  if (configs.Find<CutsceneProtoScene>(id)) return id;
  std::uint32_t other = 0;
  configs.Foreach<CutsceneProtoScene>([&](const CutsceneProtoScene& scene) {
    if (std::ranges::count(scene.locations, std::uint32_t(EnumLocation::mansion)) > 0) other = scene.id;
    // The result is true only while nothing has been found. If no scene lists the mansion, other
    // stays 0, and the caller gets 0 for its scene.
    return other == 0;
  });
  return other;
}

// G's pointers are dereferenced on the spot, so conf, limits, rewarded_ads and ab_testing must be
// set before Init and AfterGameDataLoadedActions call this.
AdsProgressiveReward::Environment AdsEnvironment() {
  const G& g = *G::self;
  return {*g.conf, *g.limits, *g.rewarded_ads, G::GetTimeStamp, *g.ab_testing};
}

}  // namespace

// Defined away from the header, which only forward declares the classes behind many of the
// unique_ptr members. Destroying such a pointer needs the full type.
GameModeIdle::GameModeIdle() = default;
GameModeIdle::~GameModeIdle() = default;

WorldSceneContext& GameModeIdle::world_env() {
  return *G::self->location_context;
}

SeamlessTransitionPreloading& GameModeIdle::scene_preloading() {
  return G::self->story_manager()->shared_context->preloading;
}

// Goes before Load, which uses m3_mode without a check. The three cutscene managers made in it are
// dropped by Reset, so it has to run again before anything plays after a restart.
void GameModeIdle::Init() {
  cycle = 0;
  InitM3Mode();
  camera_control = &IdleCameraControl::AddOnce(Owner());
  // The camera stays off until Update sees quests and CameraShouldFollowPlayer agrees.
  camera_control->SetEnabled(false);
  InitReplacementMonitors();
  // The reward is only created at this point. Its own Init waits for AfterGameDataLoadedActions,
  // when the saved state is there.
  ads_video_chest_reward = AdsVideoChestReward::Create(AdsEnvironment());
  mesa_ui_helper = std::make_unique<MesaIdleUIHelper>();
  side_cutscenes = std::make_unique<SideActivityCutsceneManager>(*this);
  idle_cutscenes = std::make_unique<IdleCutsceneManager>(*G::self->conf);
  window_cutscenes = std::make_unique<WindowCutsceneManager>();
}

void GameModeIdle::InitM3Mode() {
  const G& g = *G::self;
  GameModeM3::Environment env;
  env.rules = &g.conf->Get<M3ConfRules>("@m3/rules");
  env.inventory = g.player_inventory.Get();
  env.loader = g.loader.Get();
  env.player_lives = g.player_lives.Get();
  env.limits = g.limits.Get();
  env.time_getter = G::GetTimeStamp;
  env.loc_assets = world_env().loc_assets.get();
  // Asked anew on each call, unlike the pointers above, which are read once: if G gets another
  // remote_switch, the level sees the new one.
  env.remote_switch = [] { return G::self->remote_switch.Get(); };
  m3_mode = &Owner().GetOrAdd<GameModeM3>();
  m3_mode->Init(std::move(env));
}

void GameModeIdle::Load(DataGame& state) {
  const std::uint32_t last_scene = state.idle_mode.empty() ? 0 : state.idle_mode.front().last_scene_id;
  // A 0 means that the player has no scene yet and must stay 0, since KnownScene would put any
  // scene of the house in its place. InitAfterGameLoad decides about that case once the story is
  // known.
  env_cutscene_id = last_scene == 0 ? 0 : KnownScene(last_scene);
  m3_mode->ProcessLeftoverSessions(*G::self->m3_levels, state.m3_session);
}

void GameModeIdle::Save(DataGame& state) {
  DataIdleMode row;
  row.id = 1;
  row.last_scene_id = env_cutscene_id;
  // The list is replaced and not appended to, so it holds one row and Load can take the front. A
  // scene id of 0 is written as it is and read back as "no scene yet".
  state.idle_mode = {row};
  m3_mode->SaveLeftoverSessions(state.m3_session);
}

// A player who has not been home yet has no scene, but needs one if an update has removed what they were to see first.
void GameModeIdle::InitAfterGameLoad() {
  bool is_at_home = false;
  G::self->main_story->manager->ResolveCurrentScene(is_at_home);
  // An id that the configs still have comes back unchanged, so this changes something only for a
  // player at home whose scene is 0 or gone.
  if (is_at_home) env_cutscene_id = KnownScene(env_cutscene_id);
  AddActivities();
  side_monitors = SideActivities::AllAnswers(&SideActivity::decor_monitor, "the house",
                                             [this] { ShowHudAfterDelayWithQuestAndGvntMarkers(); });
  gvnt_removed = G::self->gvnt_hub->OnRemoved.Subscribe([this](const ICompetitiveActivity& event) {
    // ui_gvnt is a bare pointer to an event owned elsewhere, and would dangle after the removal.
    // ui_mode may stay at Gvnt meanwhile: OnM3OutroLoadingComplete tests the pointer too and then
    // falls back to the default mode. Being kept outside of tracking, this subscription also holds
    // during a level and after Leave.
    if (&event == ui_gvnt) ui_gvnt = nullptr;
  });
}

void GameModeIdle::AfterGameDataLoadedActions() {
  const G& g = *G::self;
  ads_surprise_box_reward = AdsSurpriseBoxReward::Create(AdsEnvironment());
  // m3_mode only borrows the reward boxes, and this class owns them. Whoever replaces or drops
  // them must clear the pointers in m3_mode as well, as Reset does.
  m3_mode->ads_surprise_box_reward = ads_surprise_box_reward.get();
  for (const std::uint32_t id : g.special_offers->plan.surprise_boxes) {
    const auto* box = g.conf->Find<ConfSpecialOffersSurpriseBox>(id);
    // The plan may name a box that the configs don't have. It is skipped, and the others are still
    // made.
    if (!box) continue;
    offer_surprise_box_reward.push_back(
        OfferSurpriseBoxReward::Create(*g.conf, *g.limits, G::GetTimeStamp, *box, *g.special_offers));
    // The borrowed pointer stays good when the owning vector grows, since growth moves the
    // unique_ptrs and not the boxes they point to.
    m3_mode->offer_surprise_box_reward.push_back(offer_surprise_box_reward.back().get());
  }
  ads_video_chest_reward->Init();
}

// Only puts the request together. The flag entered is set by StartTracking and not by this method,
// so fullscreen activities and idle cutscenes wait until the scene is loaded.
void GameModeIdle::Enter(const ConfQuestStoryNode* node, EnumSceneTransitionMode transition, bool auto_show_idle_hud) {
  current_story_node = node;
  WorldSceneContext::SwitchRequest request;
  request.cutscene_id = env_cutscene_id;
  request.do_in_background_after_loading = [this] { StartTracking(); };
  request.transition = transition;
  request.idle_setup = IdleSceneSetupMethod::Standard;
  // Without the flag no HUD comes from here, and the caller has to see to it.
  if (auto_show_idle_hud) request.on_loading_complete = [this] { OpenHud(); };
  G::self->remote_switch->Sync();
  world_env().SwitchToScene(std::move(request));
}

void GameModeIdle::StartTracking() {
  // Entering twice without Leave must not leave two sets of handlers, or each quest update and
  // level event would be handled twice.
  tracking.clear();
  tracking.push_back(quests->task_context.OnUpdate.Subscribe(
      [this](TaskStatus status, QuestTask& task, Quest* quest) { OnQuestTaskUpdate(status, task, quest); }));
  tracking.push_back(
      m3_mode->events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) { OnM3ModeUpdate(event); }));
  world_env().EnableLocationRendering(true);
  AttachCamera();
  G::self->tech_support->CheckUnreadResponses();
  ReplacementMonitorAttachToLocation();
  reornament->RefreshOwnedDecorStats(false);
  tracking.push_back(
      FestiveDecorState::OnSelectionChanged.Subscribe([this](auto...) { reornament->RefreshOwnedDecorStats(true); }));
  // A window that has failed can't call the HUD back itself.
  tracking.push_back(UI::on_window_failed.Subscribe([this] {
    // With another window still open the player is not stuck, so the HUD stays away.
    if (UI::HaveOpenWindowOrDialog()) return;
    AScreenReplacesHud() ? ReturnToHouse() : UIIdleHudBase::Show();
  }));
  mesa_ui_helper->Enable(true);
  competitive_activities.Init(*G::self);
  // Set last, when all that Leave undoes has been set up.
  entered = true;
}

void GameModeIdle::Leave() {
  // A second call, or one before StartTracking has run, does nothing. That matters after Reset as
  // well: it clears the flag and drops side_cutscenes, which the lines below would use.
  if (!std::exchange(entered, false)) return;
  tracking.clear();
  side_cutscenes->ForceStop();
  ReplacementMonitorEnable(false);
  UIMarkersUtil::Remove();
  ui_scripting.Stop();
  mesa_ui_helper->Enable(false);
  competitive_activities.Reset();
  game_activities.Reset();
}

// This component outlives a restart, and all that it knows of the game does not.
void GameModeIdle::Reset() {
  entered = false;
  // With quests gone Update returns at once, so it never reaches the cutscene managers that are
  // dropped further down.
  quests = nullptr;
  current_story_node = nullptr;
  env_cutscene_id = 0;
  tracking.clear();
  ui_scripting.Stop();
  // Replaced by an empty object, while Leave just calls Reset on it. InitAfterGameLoad adds the
  // activities again, and any left from the last player would then be there twice.
  game_activities = {};
  RemindNoLives::Disarm();
  side_cutscenes.reset();
  idle_cutscenes.reset();
  window_cutscenes.reset();
  // Replaced and not dropped, since IsFreeAtHome and NewSpecialOffersAreAllowed read its busy flag
  // without a null check.
  mesa_ui_helper = std::make_unique<MesaIdleUIHelper>();

  m3_mode->Reset();
  m3_mode->events.OnEvent.Clear();  // what a lesson has promised for a level was promised to the last player
  // The borrowed pointers go before their owners release the boxes, so m3_mode at no time points
  // to a destroyed one.
  m3_mode->ads_surprise_box_reward = nullptr;
  m3_mode->offer_surprise_box_reward.clear();
  offer_surprise_box_reward.clear();
  ads_surprise_box_reward.reset();

  // Sets only the mode. The pointers to the last player's activities have to be cleared one by one
  // below.
  SetUIModeDefault();
  ui_mesa = nullptr;
  ui_gvnt = nullptr;
  ui_river_rumble = nullptr;
  HoldSpecialOffers(false);
  camera_control->SetEnabled(false);
  camera_is_interactive = true;
  initial_camera_position_is_set = false;
}

void GameModeIdle::Update() {
  if (!quests || G::self->fatal_stop) return;
  camera_control->SetEnabled(CameraShouldFollowPlayer());
  side_cutscenes->Tick();
  idle_cutscenes->Tick(IdleCutscenesAreAllowed());
  window_cutscenes->Tick();
  // Looking for windows to show once in ten frames is enough: at 60 frames a second, that is six
  // times a second. The countdown of has_new_quest_progress_counter runs at this pace too.
  if (entered && Scenes::Get().clock.frame % 10 == 0) TickFullscreenActivities();
  ui_scripting.Tick();
  BringBackForgottenHud();
  if (IdleReadyForActivity::Success()) G::self->ui_attention->Tick();
}

bool GameModeIdle::IdleCutscenesAreAllowed() const {
  const QuestPendingTaskEnvironment& task = G::self->quests()->task_context;
  // current_task is read only after InProgress has said that there is one.
  if (task.InProgress() && task.current_task->conf->action.kind == EnumQuestActionKind::Decorate)
    return false;  // nobody is to be seen
  if (UI::FindActiveWindow(WindowClass::Named("UIGvntLocation"), UI::Any))
    return false;  // it hides the house, and not what is said there
  // A side cutscene that still waits for its condition is left out on purpose of this test: until
  // it starts to load, the characters in the house may go on talking.
  const bool has_other_scene = side_cutscenes->is_loading || side_cutscenes->is_playing || side_cutscenes->is_busy;
  return entered && world_env().IsInLocation() && !world_env().IsLoading() && !has_other_scene &&
         !G::self->story_manager()->PointIsInProgress();
}

// Acts on the return to the game only. Pending purchases are dealt with wherever the player is,
// but the rest may open windows and so needs a player who is free at home.
void GameModeIdle::Pause(bool pause) {
  if (pause) return;
  HandlePendingPromotedIAP::OnGameResumed();
  if (!IsFreeAtHome()) return;
  G::self->tech_support->CheckUnreadResponses();
  TryOpenAllDailyRewards();
  PendingsHandling::ReceiveAutomatic();
}

bool GameModeIdle::IsFreeAtHome() const {
  if (!HudMayOpen() || G::self->game_loop->current_mode() != GameMode::StoryManaged) return false;
  if (G::self->loader->IsBusy() || mesa_ui_helper->busy) return false;
  if (UI::FindActiveWindow(WindowClass::Named("UITransitionMansionTheater"), UI::Any)) return false;  // on a visit
  const Location* const location = world_env().current_location();
  // There may be no current location, so the pointer is tested before IsMain.
  return location && location->IsMain() && !IsUIModeGvnt() && !UI::RequiresUserInteraction();
}

// Counts real seconds from the last OnEnterIdle. If the clock stood at 500 then and shows 530 now,
// the result is 30. Before the first return from a level the start is 0, and the result is the
// clock itself.
double GameModeIdle::since_startup_cycle() const {
  return Scenes::Get().clock.real_time - cycle_start_time;
}

// The way through a level

// SaveOnceAllHaveHeard waits a frame, since others who follow the level count it after this.
static Task<void> SaveOnceAllHaveHeard() {
  co_await NextFrame{};
  co_await G::self->SaveStateAsync().ToItsEnd();
}

void GameModeIdle::OnM3ModeUpdate(const GameModeM3::EventData& event) {
  using Event = GameModeM3::Event;
  switch (event.e) {
    case Event::IntroShown: return CloseHudForCurLocation();
    case Event::IntroCancelled:
      // In the Mesa and Gvnt modes nothing is opened from here, as the HUD is not what the player
      // came from.
      if (IsUIModeDefault() || AScreenReplacesHud()) OpenHudForCurLocation();
      return;
    case Event::IntroConfirmed:
      CloseHudForCurLocation();
      // A sequence meant for the house must not go on while the level loads. OnM3OutroDone starts
      // a new one through OpenHud and attaches the replacement monitors again.
      ui_scripting.Stop();
      ReplacementMonitorEnable(false);
      return StatsUtil::SetScreen(EnumScreenFunnel::M3LoadingEnterLevel);
    case Event::LoadingStarted: return;
    case Event::LoadingComplete: G::self->game_loop->TrySwitchTo(GameMode::M3); return;
    case Event::OutroFieldDestroyed: return OnM3OutroFieldDestroyed();
    case Event::OutroLoadingComplete: return OnM3OutroLoadingComplete();
    case Event::OutroDone: return OnM3OutroDone(event.arg);
    case Event::NotEnoughLives:
      if (!m3_mode->is_in_level) ShowMoreLives();  // from there the way leads home, to the reminder
      return;
    case Event::SessionStart:
    // The save runs on by itself and nobody waits for it. It uses G and not this object.
    case Event::SessionEnd: return SaveOnceAllHaveHeard().Forget();
  }
}

void GameModeIdle::OnM3OutroFieldDestroyed() {
  G::self->game_loop->SwitchTo(GameMode::StoryManaged);
  G::self->uis_showing_limiter->Reset();
  // Coming home from a level starts a new round, so what was limited to once per stay may show
  // again.
  game_activities.ResetIdleLimit();
  OnEnterIdle();
}

void GameModeIdle::OnEnterIdle() {
  ++cycle;
  cycle_start_time = Scenes::Get().clock.real_time;
  G::self->ui_attention->Regen();
}

// The side activity that led into the level gets the screen back, unless it has ended meanwhile or can't be shown.
void GameModeIdle::OnM3OutroLoadingComplete() {
  // A mesa activity keeps the screen only if it goes on and ShowMainUI succeeds. All else ends in
  // the default mode, River Rumble included, as it has no branch of its own. OnM3OutroDone then
  // opens the HUD in that mode alone.
  const bool mesa_goes_on = ui_mode == IdleUIMode::Mesa && ui_mesa && ui_mesa->state != EnumMesaState::FinishedIgnored;
  if (IsUIModeGvnt() && ui_gvnt && GvntExtensions::IsActive(*ui_gvnt)) {
    OpenUIGvnt(*ui_gvnt);
    ui_gvnt->SetUISeen();
  } else if (!mesa_goes_on || !ui_mesa->ui->ShowMainUI()) {
    SetUIModeDefault();
  }
}

void GameModeIdle::OnM3OutroDone(std::uint32_t arg) {
  // A level clears the lessons without a word. A task that waited for one would keep the HUD away for good.
  if (quests->task_context.InProgress()) quests->task_context.Reset(TaskStatus::Cancelled);
  G::self->tech_support->CheckUnreadResponses();
  ReplacementMonitorAttachToLocation();
  if (!IsUIModeDefault()) return;
  // Reached only when the HUD comes next, and armed before it opens. If a side activity has kept
  // the screen, no reminder is armed.
  if (arg == GameModeM3::ARG_OUTRO_NO_LIVES) RemindNoLives::Arm();
  OpenHud();
}

// Cutscenes

// A character asks for its cutscene a frame after it was made. The game may have begun to restart in between.
void GameModeIdle::PlayIdleCutscene(Character& target, std::uint32_t default_idle_cutscene) {
  if (idle_cutscenes) idle_cutscenes->Play(target, default_idle_cutscene, true);
}

void GameModeIdle::PlayWindowCutscene(SceneObject& target, const CutsceneProtoScene& cutscene, Action on_complete) {
  window_cutscenes->Play(target, cutscene, std::move(on_complete));
}

// Event and preview cutscenes differ only in the mode passed on. Both run in the one
// side_cutscenes manager, which ForceStopEventCutscene and Leave stop.
void GameModeIdle::LoadEventCutscene(std::uint32_t cutscene_id, Action on_complete) {
  side_cutscenes->Play(cutscene_id, SideActivityCutsceneManager::Mode::Event, std::move(on_complete));
}

void GameModeIdle::LoadPreviewCutscene(std::uint32_t cutscene_id, Action on_complete) {
  side_cutscenes->Play(cutscene_id, SideActivityCutsceneManager::Mode::Preview, std::move(on_complete));
}

void GameModeIdle::WaitAndLoadEventCutscene(Condition wait_until, std::uint32_t cutscene_id, Action on_complete) {
  side_cutscenes->WaitAndPlay(std::move(wait_until), cutscene_id, SideActivityCutsceneManager::Mode::Event,
                              std::move(on_complete));
}

void GameModeIdle::WaitAndLoadPreviewCutscene(Condition wait_until, std::uint32_t cutscene_id, Action on_complete) {
  side_cutscenes->WaitAndPlay(std::move(wait_until), cutscene_id, SideActivityCutsceneManager::Mode::Preview,
                              std::move(on_complete));
}

void GameModeIdle::ForceStopEventCutscene() {
  side_cutscenes->ForceStop();
}

bool GameModeIdle::IsInEventCutscene() const {
  return side_cutscenes->is_playing;
}

bool GameModeIdle::IsEventCutsceneLoading() const {
  return side_cutscenes->is_loading;
}

bool GameModeIdle::IsWaitingEventCutscene() const {
  return side_cutscenes->is_waiting;
}

// The widest of the four questions. SomethingElseHasTheScreen asks it, so windows that come
// unasked are held back while a side cutscene is under way.
bool GameModeIdle::IsEventCutsceneActive() const {
  return side_cutscenes->IsAlreadyInAnotherCutscene();
}

}  // namespace game
