// GameModeIdle is the game between levels: the player looks at the house, follows the story's tasks, and is offered the
// HUD, rewards and the windows of side activities, one at a time. It owns the way through a level and reacts to each
// step of it. docs/idle.md tells how a feature takes part.
//
// game_mode_idle.cpp has its life and its frame, game_mode_idle_hud.cpp the sequences around the HUD,
// game_mode_idle_requests.cpp the windows and levels that others ask for, game_mode_idle_attention.cpp who gets the
// screen unasked, and game_mode_idle_locations.cpp the camera and what can be changed in the location.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "match3/mode/game_mode_m3.h"
#include "records/progression/stories_enums.h"
#include "save/persistent.h"
#include "script/runtime/task_manager.h"
#include "world/idle/activities/competitive_activities_observer.h"
#include "world/idle/activities/game_activities.h"
#include "world/quests/quest_pending_task_environment.h"

namespace game {

class AdsVideoChestReward;
class Character;
class ClothingReplacementMonitor;
class DecorReplacementMonitor;
class FestivalSquareReplacementMonitor;
class FestiveReplacementMonitor;
class GvntBase;
class ILetter;
class IReplacementMonitor;
class IdleCameraControl;
class IdleCutsceneManager;
class Location;
class MesaBase;
class MesaIdleUIHelper;
class MesaSerial;
class Offer;
class QuestPack;
class RiverRumble;
class SeamlessTransitionPreloading;
class SideActivityCutsceneManager;
class UIIdleHud;
class WindowCutsceneManager;
class WorldSceneContext;
struct ConfQuestStoryNode;
struct CutsceneProtoScene;

class GameModeIdle final : public Component, public IPersistent {
 public:
  using Action = std::function<void()>;
  using Condition = std::function<bool()>;
  using OnPurchase = std::function<void(const SettledItems& rewards)>;
  using PriorityOffers = std::optional<std::vector<std::shared_ptr<const Offer>>>;

  // IdleUIMode tells who owns the screen.
  enum class IdleUIMode : std::int32_t { Default = 0, Mesa = 1, Gvnt = 2, RiverRumble = 3 };

  GameModeIdle();
  ~GameModeIdle() override;
  GameModeIdle(const GameModeIdle&) = delete;

  // The mode's life, in this order
  void Init();  // with the meta gameplay entities
  void Load(DataGame& state) override;
  void SetQuests(QuestSystem* story_quests) { quests = story_quests; }
  void InitAfterGameLoad();
  void AfterGameDataLoadedActions();
  void SetupForCutscene(std::uint32_t cutscene_id) { env_cutscene_id = cutscene_id; }
  void Enter(const ConfQuestStoryNode* node, EnumSceneTransitionMode transition, bool auto_show_idle_hud);
  void Update() override;
  void Pause(bool pause);
  void Save(DataGame& state) override;
  void Leave();
  void Reset();

  // The owner of the screen
  void SetUIModeDefault() { ui_mode = IdleUIMode::Default; }
  void SetUIModeMesa(MesaBase& mesa) { ui_mode = IdleUIMode::Mesa, ui_mesa = &mesa; }
  void SetUIModeGvnt(GvntBase& gvnt) { ui_mode = IdleUIMode::Gvnt, ui_gvnt = &gvnt; }
  void SetUIModeRiverRumble(RiverRumble& rumble) { ui_mode = IdleUIMode::RiverRumble, ui_river_rumble = &rumble; }
  void ReturnToHouse(bool with_hud = true);  // from a screen that has replaced it
  bool IsUIModeDefault() const { return ui_mode == IdleUIMode::Default; }
  bool IsUIModeGvnt() const { return ui_mode == IdleUIMode::Gvnt; }
  // AScreenReplacesHud is true while a screen of its own stands in the HUD's place: it goes when the location changes,
  // and a level that is called off leads back to the HUD.
  bool AScreenReplacesHud() const { return ui_mode == IdleUIMode::RiverRumble; }

  // The HUD
  void OpenHud();  // with all that greets the player, in place of any sequence that runs
  void CloseHud();
  void OpenHudForCurLocation();  // a hidden one just comes back
  void IdleHudShowOrOpen();      // the HUD alone
  void OpenIdleHud(Action on_open = {});
  void OpenHudAfterDelay(Action on_ready = {});
  void ShowHudAfterDelayWithQuestAndGvntMarkers();
  void ReturnIdleHud(Action otherwise);
  static bool IdleHUDExists();                                                    // also one that still loads
  void ScheduleUIScript(NodePtr script) { ui_scripting.Add(std::move(script)); }  // after those before it
  bool UIScriptIsRunning() const { return ui_scripting.IsBusy(); }

  // Windows that others ask for
  void ShowQuestList();
  void ShowQuestReward(QuestPack& pack);
  void ShowMoreLives();
  void ShowBank(OnPurchase on_success = {}, Action on_cancel = {}, PriorityOffers priority_offers = {});
  void ShowBankWithoutRemindAboutActiveSpecialOffer(OnPurchase on_success = {}, Action on_cancel = {},
                                                    PriorityOffers priority_offers = {});
  void ShowMail(std::shared_ptr<ILetter> letter, Action on_close, bool last_letter);
  void ShowUIOpenAdsChest(std::int64_t money, const std::optional<ItemAmount>& booster);
  void OpenUIGvnt(GvntBase& gvnt);
  void TryOpenGoldenTreeRewards();

  // Levels
  void PlayM3(LevelSequence& sequence, Action on_cancel = {});
  void PlayM3MainSequence();
  void PlayM3Bonus(BonusLevels& levels, Action on_cancel = {});
  void ForcePlayM3(LevelSequence& sequence);  // without the window before it
  bool M3GameRuns() const { return m3_mode->current_game != nullptr; }

  // Windows that come unasked
  void HoldSpecialOffers(bool hold) { new_special_offers_are_allowed = !hold; }
  bool NewSpecialOffersAreAllowed() const;
  bool MesaUITicksAllowed() const;
  bool has_new_quest_progress() const { return has_new_quest_progress_counter > 0; }
  void MarkNewQuestProgress();  // for about one round of the activities
  double since_startup_cycle() const;

  // Cutscenes outside of the story. Those of side activities begin at once, or when a condition holds.
  void PlayIdleCutscene(Character& target, std::uint32_t default_idle_cutscene);
  void PlayWindowCutscene(SceneObject& target, const CutsceneProtoScene& cutscene, Action on_complete);
  void LoadEventCutscene(std::uint32_t cutscene_id, Action on_complete);
  void LoadPreviewCutscene(std::uint32_t cutscene_id, Action on_complete);
  void WaitAndLoadEventCutscene(Condition wait_until, std::uint32_t cutscene_id, Action on_complete);
  void WaitAndLoadPreviewCutscene(Condition wait_until, std::uint32_t cutscene_id, Action on_complete);
  void ForceStopEventCutscene();
  bool IsInEventCutscene() const;
  bool IsEventCutsceneLoading() const;
  bool IsWaitingEventCutscene() const;
  bool IsEventCutsceneActive() const;  // any of the three

  // The location
  void ReplacementMonitorEnable(bool enable);
  void LocationSetupVisuals();
  void LocationSwitchCloseHUD();
  void LocationGoToMansion();      // from the theatre
  void LocationGoBackToTheatre();  // and back
  static std::uint32_t GetGoToMansionCutscene();
  static bool IsGoToMansion(std::uint32_t cutscene_id);
  static bool IsGoToMansionCutsceneDialog(std::uint32_t cutscene_id);
  Task<void> LocationSwitch(std::uint32_t scene_id, Action before_loading);  // then one of the two that complete it
  void LocationSwitchCompleteMain();
  void LocationSwitchCompleteBase();
  bool LocationIsSwitching() const { return is_loc_switching; }
  static WorldSceneContext& world_env();

  bool entered = false;
  std::int32_t cycle = 0;             // how often the player has come back from a level
  std::uint32_t env_cutscene_id = 0;  // the house is as this cutscene has left it
  const ConfQuestStoryNode* current_story_node = nullptr;
  QuestSystem* quests = nullptr;  // there from the load on
  Ref<UIIdleHud> ui;              // the last that was opened
  Ref<GameModeM3> m3_mode;
  Ref<IdleCameraControl> camera_control;
  bool camera_is_interactive = true;  // off while a feature moves the camera itself
  GameActivities game_activities;

  std::unique_ptr<SideActivityCutsceneManager> side_cutscenes;
  std::unique_ptr<IdleCutsceneManager> idle_cutscenes;
  std::unique_ptr<DecorReplacementMonitor> redecorate;
  std::unique_ptr<ClothingReplacementMonitor> reclothing;
  std::unique_ptr<FestiveReplacementMonitor> reornament;
  std::unique_ptr<FestivalSquareReplacementMonitor> resquare;
  std::vector<std::unique_ptr<IReplacementMonitor>> side_monitors;  // of what runs beside the story
  std::unique_ptr<AdsSurpriseBoxReward> ads_surprise_box_reward;
  std::unique_ptr<AdsVideoChestReward> ads_video_chest_reward;
  std::vector<std::unique_ptr<OfferSurpriseBoxReward>> offer_surprise_box_reward;
  std::unique_ptr<MesaIdleUIHelper> mesa_ui_helper;

 private:
  using TaskStatus = QuestPendingTaskEnvironment::Status;

  // The mode's life, and what it hears of a level, in game_mode_idle.cpp
  static SeamlessTransitionPreloading& scene_preloading();
  void InitM3Mode();
  void StartTracking();  // once the world is there
  bool IdleCutscenesAreAllowed() const;
  bool IsFreeAtHome() const;
  void OnM3ModeUpdate(const GameModeM3::EventData& event);
  void OnM3OutroFieldDestroyed();
  void OnEnterIdle();
  void OnM3OutroLoadingComplete();
  void OnM3OutroDone(std::uint32_t arg);

  // The sequences around the HUD: game_mode_idle_hud.cpp
  bool HudMayOpen() const;
  void BringBackForgottenHud();
  NodePtr AutoQuestSequence();
  NodePtr StandardSequence();
  NodePtr RefreshOrOpenHudSequence();
  NodePtr NewHudSequence();
  bool TryAutoStartQuest();
  Task<void> PresentIdleHudUI();
  Task<void> PresentIdleHudThen(Action on_open);
  void CloseHudForCurLocation();
  static bool IdleHudIsReady();
  void TryOpenAllDailyRewards();
  static Task<void> PreloadQuestIcons();
  static void PreloadNextCutsceneAssets();
  void TrySyncDLCInBackground();

  // Quests, lives and the bank: game_mode_idle_requests.cpp
  void OnQuestTaskUpdate(TaskStatus status, QuestTask& task, Quest* quest);
  void PrepareQuestTask(const QuestTask& task);
  void CancelQuestTask(const QuestTask& task);
  static void UpdateCharacters(TaskStatus status, const QuestTask& task);
  void ShowNotEnoughStars();
  void HideQuestPopup();
  bool TryShowMoreLivesMesa();
  void ShowMoreLivesRegular();
  void ShowMoreLivesGvnt();
  void ShowMoreLivesSerial(MesaSerial& serial);
  void ShowMoreLivesRiverRumble();
  void ShowBank(bool remind_about_offer, OnPurchase on_success, Action on_cancel, PriorityOffers priority_offers);

  // Dialogs that take the screen unasked, in game_mode_idle_attention.cpp
  void AddActivities();
  void TickFullscreenActivities();
  bool SomethingElseHasTheScreen() const;
  bool StoryLetsOthersSpeak() const;
  bool TickOfferwallRewards(bool marketing_allowed);
  static bool CheckPendingAnnouncements();
  bool CheckShowCompetitiveActivityDialogs();  // until one has shown something

  // The camera and the location: game_mode_idle_locations.cpp
  void AttachCamera();
  bool CameraShouldFollowPlayer() const;
  void InitReplacementMonitors();
  std::vector<IReplacementMonitor*> ReplacementMonitors() const;
  void ReplacementMonitorAttachToLocation();
  static std::uint32_t GetGoToMansionCutsceneDialog();  // told on this visit; 0: none

  ScriptTaskManager ui_scripting{true};
  std::unique_ptr<WindowCutsceneManager> window_cutscenes;
  CompetitiveActivitiesObserver competitive_activities;
  std::vector<Subscription> tracking;  // while it is entered
  Subscription gvnt_removed;
  Task<void> hud_opening, dlc_sync;

  IdleUIMode ui_mode = IdleUIMode::Default;
  MesaBase* ui_mesa = nullptr;
  GvntBase* ui_gvnt = nullptr;
  RiverRumble* ui_river_rumble = nullptr;
  double cycle_start_time = 0;    // real time
  float seconds_without_hud = 0;  // and nothing else there
  std::int32_t has_new_quest_progress_counter = 0;
  bool initial_camera_position_is_set = false;
  bool new_special_offers_are_allowed = true;
  bool is_loc_switching = false;
};

}  // namespace game
