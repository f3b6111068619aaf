// UIM3 is the window that shows one running level: it steps the board, keeps a view of everything on it, and hands the
// player's moves to it.
//
// The board decides and the window follows. All other looks of a moment are up to the rules' scripts, which the
// Script... callbacks run.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/scene_object.h"
#include "match3/sim/extensions.h"
#include "match3/sim/setup/creator.h"
#include "match3/sim/sim.h"
#include "match3/view/motion/spring_list.h"
#include "match3/view/motion/time_step.h"
#include "match3/view/ui_field.h"
#include "script/runtime/task_manager.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/windows/ui_window_base.h"

namespace engine {
class Canvas;
class Label;
}  // namespace engine

namespace game {

class AdsSurpriseBoxReward;
class BoardPicture;
class M3GameSession;
class M3Replay;
class M3SmartRecorder;
class M3VFXSimplification;
class OfferSurpriseBoxReward;
class Tutorial;
class UIM3Hint;
class UISettingsTray;
class UIShake;
class UITooltip;

// M3LevelSetup describes a level to be played. Everything that it points to outlives the window.
struct M3LevelSetup {
  const M3IConfRepo* configs = nullptr;
  const M3ConfLevel* level = nullptr;
  std::int32_t rseed = 0;
  M3LevelStart start;  // the window adds the super rainbow
  std::uint32_t level_number = 0;
  M3GameSession* session = nullptr;
  AdsSurpriseBoxReward* ads_surprise_box_reward = nullptr;
  std::vector<OfferSurpriseBoxReward*> offer_surprise_box_reward;
  Tutorial* tutorial = nullptr;
  M3VFXSimplification* vfx_simplification = nullptr;
};

struct M3Ending {
  bool is_win = false;
  bool can_buy_moves = false;  // after a loss
};

class UIM3 : public UIWindowBase, public ITimestepListener, public IRewardsFlightTargetUI, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIM3";

  class ISurpriseBoxWidget;
  class UIGoals;
  class UIGoalsItem;
  class UIInstantBoosterItem;
  class UIInstantBoosters;

  // An icon that goal flights use again.
  struct UIGoalIcon {
    static const UIGoalIcon empty_icon;

    UIGoalIcon(std::uint32_t goal_id, Ref<SceneObject> transform, bool use);

    std::uint32_t id;
    std::uint32_t goal_id;
    Ref<SceneObject> transform;
    bool use;
  };

  enum class HintError : std::int32_t { Ok, InputDisabled, InvalidHint, CantSwap, CantActivate, CantApplyBooster };

  // is_win, reward, can_buy_moves
  using OnEndGameCb = std::function<void(bool, std::int32_t, bool)>;

  UIM3();
  ~UIM3() override;

  // The level's life, in the order of its events
  void Init(M3LevelSetup setup);  // right after the window was opened, before its first frame
  void Pause();
  void Resume();
  void UserGiveUp();
  void OnPlayAnimVictory() { can_skip_anim_victory = true; }
  void EndGame(M3Ending ending);
  void PlayOn(std::int32_t extra_moves);
  void PlayOn(std::vector<std::int32_t> boosters);
  void FakeClose();
  void StopReplay();
  void AddTask(const ScriptNodeWrapper& node) { tasks.Add(node); }
  bool IsBusy() const { return tasks.IsBusy(); }
  bool IsAtRest() const;  // for so long that fewer frames will do
  static std::string LAST_REPLAY_FILE();
  void DebugWin() {}
  void DebugNextField() {}
  void DebugNextZone(std::int32_t) {}

  // The Find functions return null if there is no such view.
  UIChip* FindChip(const M3Chip* chip) const;
  UIChip* FindChip(M3Pos pos, bool last = false) const;
  UICover* FindCover(const M3Cover* cover) const;
  UIBlocker* FindBlocker(const M3Blocker* blocker) const;
  UIPortal* FindPortal(const M3Portal* portal) const;
  UICurtain* FindCurtain(const M3Curtain* curtain) const;
  UIBlocked* FindBlocked(M3Pos pos) const;
  UIBelt* FindBelt(M3Pos pos) const;
  UICell* FindCell(M3Pos pos) const;
  std::shared_ptr<UIField> FindField(const M3Field& m3_field) const;
  Vec3 M3ToUIPos(M3Pos pos) const { return M3ToUIPos(static_cast<float>(pos.x), static_cast<float>(pos.y)); }
  Vec3 M3ToUIPos(float x, float y) const { return field->M3ToUIPos(x, y); }
  Vec3 GetSyncPos(FVec2 pos, std::int32_t width, std::int32_t height) const {
    return field->GetSyncPos(pos, width, height);
  }
  bool CanSyncPos() const { return !m3->is_stopped(); }
  M3Pos GetClosestPosForDirection(const UIChip& view, Vec2 direction, Vec2& normalized_dir) const;
  SceneObject* CameraGetRoot() const { return camera_root_go.Get(); }

  // Changes that scripts make to the views
  void OnCloneChip(M3Chip* chip, UIChip& view);
  void AddUIMat(M3Mat& mat, std::int32_t field_index);
  void AddUIBlocker(M3Blocker& blocker, std::int32_t field_index);
  void ReleaseChild(UIChip& view);
  void BombWave(M3Pos pos);
  void HighlightCell(M3Pos pos) { ScriptHighlightCell(pos); }
  // UpdateObjectVisibleChipsUnderBarriers hides an object that lies wholly under a closed barrier or curtain.
  void UpdateObjectVisibleChipsUnderBarriers(SceneObject& object, const M3Rect& rect, bool with_curtains);
  void UpdateVisibleChipsUnderBarriers();
  // While a script or the player's finger holds a chip, the board leaves it alone. False if the board refuses.
  bool RequestControl(UIChip* view);
  void ReleaseControl(UIChip* view);

  // The player's pointer
  static bool HasTouchBegan();
  static bool HasTouchInProgress();
  static bool HasTouchEnded();
  static Vec2 GetInputPosition();  // on the board
  static UICell* GetInputCell(Vec2 point);
  std::optional<M3Pos> FindSwapDest(const UIChip& chip, Vec2 press, Vec2 point) const;  // none: it may still be a tap
  static bool CanActivateSwap(const UIChip* a, const UIChip* b);
  void ProcessSwap(const M3Action& action);
  HintError TryMakeTurnByCurrentHint();
  UIChip* held_chip() const { return input_chip.Get(); }               // by the present press
  UIChip* selected_chip() const { return previous_input_chip.Get(); }  // by the last tap
  void RestrictInput(M3Pos a, M3Pos b) { restrict_input_pos = {a, b}; }
  void UnrestrictInput() { restrict_input_pos.clear(); }
  bool IsRestrictedInput() const { return !restrict_input_pos.empty(); }
  bool IsTutorialMode() const { return IsRestrictedInput(); }
  bool IsAllowedInputPos(M3Pos cell_pos, const UIChip* chip) const;
  void SetBoosterMode(bool enable);
  bool IsBoosterMode() const { return booster_mode; }

  // Goals, reward and boosters
  static Sprite* GetGoalSprite(std::uint32_t goal_id, const M3IConfRepo& configs, bool for_flight);
  void UpdateStateGoalsPanel();
  void SaveReward(std::int32_t value);
  void ShowExtraRewardIfNecessary();
  void ShowMesaHoroscopeIfNecessary();
  void ShowSuperRainbowWidgetTooltip(const Ref<UITooltip>& tooltip) { ShowTooltip(tooltip, 2); }
  void UpdateBoosterPanel();
  void UpdateBoosterItem(std::uint32_t id, bool can_show_burning);
  void ApplyAllStartBoosters();  // those that fit on the fresh board
  std::vector<ItemAmount> GetStartBonuses();

  // The window, to which lives and stars fly for more moves
  void Start() override;
  void Update() override;
  void OnRelease() override;
  bool OnAndroidBack() override;
  void OnTimeStepEvent(TimeStep& step, TimeStepEvent event) override;
  void OnPointerClick(PointerEvent&) override;
  IRewardsFlightTarget* GetFlightTargetForCoins() override { return nullptr; }
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t) override { return GetFlightTargetForStar(); }
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t proto_id) override;
  IRewardsFlightTarget* GetFlightTargetForStar() override;
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t) override { return nullptr; }
  bool IsReadyForRewardTargetFlight() override { return true; }
  std::uint32_t Priority() const override { return 0; }

  static inline UIM3* active = nullptr;
  static const std::uint32_t ASSETS_M3_MARK;  // on everything that is loaded for the level

  // The game mode hears of these moments.
  OnEndGameCb OnEndGame = [](bool, std::int32_t, bool) {};
  std::function<void()> OnGiveUp, OnGoalsComplete;

  // The Script members each run one function of the rules' scripts.
  std::function<void()> ScriptNewField;
  std::function<void(M3Pos, bool selected)> ScriptSelectChip;
  std::function<void(const M3Action&, bool is_allowed)> ScriptSwap;
  std::function<void(M3Chip*, M3Pos from, M3Pos to)> ScriptMoveChipOnBelt;
  std::function<void(M3Cover*)> ScriptFallingThroughCover;
  std::function<void(M3Pos)> ScriptBombWave;
  std::function<void(M3Chip*)> ScriptLandedChip;
  std::function<void(M3Chip*, M3DamageType, bool is_going_to_die)> ScriptDamageChip;
  std::function<void(M3Cover*)> ScriptDamageCover;
  std::function<void(M3Curtain*)> ScriptDamageCurtain;
  std::function<void(M3Blocker*)> ScriptDamageBlocker;
  std::function<void(UIWall*, M3DamageType)> ScriptDamageWall;
  std::function<void(UIWall*, M3HintDirection)> ScriptDestroyWall;
  std::function<void(const M3ChipList&, bool by_player, std::uint32_t combo_counter)> ScriptMatchChips;
  std::function<void(M3Pos, const M3ChipList&, bool by_player, std::uint32_t combo_counter)> ScriptReplaceChips;
  std::function<void(M3Chip*, M3SourceSpawn)> ScriptOnSpawnChip;
  std::function<void(M3Chip*, UIChip*)> ScriptOnCloneChip;
  std::function<void(M3Mat*, std::int32_t field_index)> ScriptOnSpawnMat;
  std::function<void(M3Blocker*, std::int32_t field_index, M3HintDirection)> ScriptOnSpawnBlocker;
  std::function<void(UIGoalsItem*, M3Pos, M3GoalAnimType, M3ICellObject*)> ScriptOnChangeGoal;
  std::function<void(UIBarrier*, M3Pos, M3GoalAnimType, M3ICellObject*)> ScriptOnChangeBarrierGoal;
  std::function<void(const M3ChipList&)> ScriptShuffleChips;
  std::function<void(M3Chip*, M3Pos)> ScriptForbiddenMove;
  std::function<void(M3Pos)> ScriptHighlightCell;
  std::function<void(UIChip*)> ScriptTouchChip;
  std::function<void(UIBlocked*)> ScriptDestroyBlocked;
  std::function<void(std::int32_t field_num, std::int32_t zone_num)> ScriptShowNextField;
  std::function<void()> ScriptBeforeWin;
  std::function<void(const std::vector<ItemAmount>&)> ScriptApplyBoosters;

  // The level
  const M3IConfRepo* configs = nullptr;
  const M3ConfLevel* conf = nullptr;
  const M3ConfRules* rules = nullptr;
  M3GameSession* m3_session = nullptr;
  Tutorial* tutorial = nullptr;
  std::unique_ptr<M3IScriptHooks> board_scripts;  // the rules' own scripts unless set before Init
  std::unique_ptr<M3Sim> m3;
  std::unique_ptr<M3SmartRecorder> m3_recorder;
  M3Replay* m3_replay = nullptr;  // drives the board in the player's place
  std::int32_t rand_seed = 0;
  std::int64_t predicted_reward = 0;  // what scripts expect the reward to become
  std::int32_t editor_resets_num = 0;
  SettledItems purchases;  // bought to go on
  bool can_give_up = true;
  bool can_skip_anim_victory = false;
  bool game_phase = false;  // until the win
  bool attached_to_model = false;

  // Parts that show the board
  std::shared_ptr<TimeStep> time_step;
  Ref<SceneObject> items_holder;  // of all views on the board
  std::vector<std::shared_ptr<UIField>> fields;
  std::shared_ptr<UIField> field;  // the current one; also after the fields were destroyed
  SpringList springs;
  Ref<BoardPicture> picture;
  Ref<UIShake> shaker;
  std::unique_ptr<UIM3Hint> ui_hint;
  std::unique_ptr<UIGoals> goals;
  std::unique_ptr<UIInstantBoosters> boosters_panel;
  std::unique_ptr<ISurpriseBoxWidget> surprise_box_widget;
  std::vector<UIGoalIcon> goal_icons;

 private:
  // From opening to closing, in ui_m3.cpp
  void AddCamera();
  void BackgroundImageLoad();
  void ShowLevelNumber(std::uint32_t level_number);
  void StartRecording(std::uint32_t level_number);
  void BindScripts();
  void ShowPicture();
  void SyncAndBegin();
  void InitSettingsTray();
  static Task<void> WaitForOpened(Ref<UIM3> window);
  void AfterOpened();
  void CheckPerformance();
  void ReportWin();
  void SkipVictory();
  void SkipM3Rewarding();
  static Task<void> PlayPurchases(Ref<UIM3> window, std::function<void()> then);
  void SaveReplay();
  void DestroyM3();
  bool IsBonusLevel() const;
  bool IsInTutorial() const;
  std::int32_t GetSortingOrder() const;

  // Views appear as the board spawns its objects: ui_m3_follow.cpp
  void AttachToM3(bool keep_history);
  void DetachFromM3();
  void HardSyncWithM3();
  void SpawnCellObjects(M3Field& m3_field, std::int32_t index);
  void CreateFields();
  void DestroyFields();
  void DestroyField(UIField& view);
  void SetCurrentField(M3Field& m3_field);
  UIField& FieldAt(std::int32_t index) const { return *fields.at(static_cast<std::size_t>(index)); }
  void ApplyTilemapMaterials(UIField& view);
  void SpawnWalls(M3Field& m3_field);
  void SpawnWall(M3Wall& wall);
  void SpawnPortals(M3Field& m3_field);
  void SpawnSpawners(M3Field& m3_field);
  void SpawnBelts(M3Field& m3_field);
  void OnSpawnNewBelt(M3Belt* belt);
  void OnSpawnNewChip(M3Chip* chip, M3SourceSpawn source);
  void OnSpawnNewRider(M3Chip* chip, M3Rider* rider);
  void OnSpawnNewCover(M3Cover* cover, std::int32_t field_index);
  void OnSpawnNewBlocked(M3Blocked* blocked);
  void OnSpawnNewCurtain(M3Curtain* curtain, std::int32_t field_index);
  void OnSpawnNewBarrier(M3Barrier* barrier, std::int32_t field_index);
  void OnSpawnNewMat(M3Mat* mat, std::int32_t field_index);
  void OnSpawnNewBlocker(M3Blocker* blocker, std::int32_t field_index, M3HintDirection dir);
  void CreateTile(M3Tilemap type, const std::string& tileset, M3Pos pos);
  void CreateTile(UIField& view, M3Tilemap type, const std::string& tileset, M3Pos pos);
  void DestroyTile(M3Tilemap type, M3Pos pos);

  // The board's moments reach scripts and widgets.
  void OnLandedChip(M3Chip* chip);
  void OnChangeGoal(M3Goals::Goal* goal, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj, M3Barrier* barrier);
  void OnMoveOnBelt(M3Chip* chip, M3Pos from, M3Pos to);
  void OnFallingThroughCover(M3Cover* cover);
  void OnBombWave(M3Pos pos);
  void OnDamageChip(M3Chip* chip, M3DamageType damage_type, std::uint32_t source_type);
  void OnDamageCover(M3Cover* cover);
  void OnDamageCurtain(M3Curtain* curtain);
  void OnDamageBlocker(M3Blocker* blocker);
  void OnDamageWall(M3Wall* wall, M3DamageType damage_type);
  void OnMatchChips(const M3ChipList& chips, bool by_player, std::uint32_t combo_counter);
  void OnReplaceChips(const M3Sim::Replacement& replacement, bool by_player, std::uint32_t combo_counter);
  void OnComboChips(M3Chip* chip1, M3Chip* chip2);
  void OnShuffleChips(const M3ChipList& chips);
  void OnEvent(M3Event event);
  void OnNextZoneSwitch(M3FieldZone* zone);
  void OnNextFieldSwitchStart(M3Field* m3_field);
  void OnNextFieldSwitchFinish(M3Field* m3_field);
  void OnComboEnd(std::uint32_t combo_counter);
  bool IsSurpriseBoxWatching() const;

  // Views whose object is gone leave once their own ending has played: ui_m3_views.cpp
  void CheckSync();
  void CheckDestroyChips();
  void CheckDestroyWalls();
  void CheckDestroyCurtains();
  void CheckDestroyBarriers();
  void CheckDestroyCovers();
  void CheckDestroyBlockers();
  void CheckDestroyBlockeds();
  void OnDestroyChip(M3Chip* chip, bool release_child, bool force);
  void OnDestroyWall(M3Wall* wall, M3HintDirection dir);
  void OnDestroyBarrier(M3Barrier* barrier, bool force);
  void OnDestroyCurtain(M3Curtain* curtain, bool force);
  void OnDestroyCover(M3Cover* cover, bool force);
  void OnDestroyBlocker(M3Blocker* blocker, bool force);
  void OnDestroyBlocked(M3Blocked* blocked);
  void TryUnpinBarriers();
  void OnMarkerAdded(M3Chip* chip, M3MarkerType marker_type, M3Chips chip_type, bool default_state);
  void OnMarkerRemoved(M3Chip* chip, M3MarkerType marker_type, const std::string& extra_text);
  static Task<void> CollectMarker(Place marker, Ref<SceneObject> holder, M3MarkerType type);
  void CleanMarkers(UIChip& view);
  UIBarrier* FindBarrier(const M3Barrier* barrier) const;
  UIWall* FindWall(const M3Wall* wall) const;
  UIBlocked* FindBlocked(const M3Blocked* blocked) const;
  UICell* FindCell(const UIChip& view) const;
  bool IsEqualPos(M3Pos a, M3Pos b) const { return a == b; }
  bool IsEqualPos(const UIChip& view, M3Pos pos) const;

  // Taps, drags and swaps by two taps: ui_m3_input.cpp
  void InputUpdate();
  void HandleInputDelayBegin(Vec2 point);
  bool CheckInputDelay(Vec2 point);
  void HandleInputDelay(float delay);
  bool HandleTouchBegin(Vec2 point);
  void RefuseMoveTowards(Vec2 point);
  void HandleTouchProgress(Vec2 point);
  void HandleTouchEnd(Vec2 point);
  void HandleDoubleTouch(UIChip& chip);
  M3Pos GetSwapDestRelativeToInput(const UIChip& chip, Vec2 start, Vec2 point) const;
  bool MovementInsideCellWithSourceChip(const UIChip& chip, Vec2 point) const;
  void CancelTouchBegin();
  void CheckInputChip();
  void HideChipSelection();
  static bool IsNeighboringPositions(M3Pos a, M3Pos b);

  // Boosters, and the plates for what the level gives: ui_m3_boosters.cpp
  bool CanUseBurningBoosters() const;
  bool CanUseStartingBoosters() const;
  std::vector<ItemAmount> GetBurningBoosters();
  void InitWidget();
  void InitExtraReward();  // the plate that promises what the level gives beside its coins
  void ShowLevelPay(Place plate);
  void ShowHoroscopeReward(Place plate);
  static Task<void> ShowDoubleScore(Routine tooltip, Ref<SceneObject> double_scores);
  Routine ShowTooltip(const Ref<UITooltip>& tooltip, float delay);  // once the player has time for it
  static Task<void> ShowTooltipLater(Ref<UIM3> window, Ref<UITooltip> tooltip, float delay);
  static Sprite* GetTagGoalSprite(std::uint32_t goal_id, const M3IConfRepo& configs);
  static Sprite* GetChipGoalSprite(const M3IConfRepo& configs, std::uint32_t id);
  static Sprite* GetBlockedGoalSprite(const M3IConfRepo& configs, std::uint32_t id);

  M3VFXSimplification* vfx_simplification = nullptr;
  std::shared_ptr<M3ISpawnAssistant> m3_assistant;
  AdsSurpriseBoxReward* ads_surprise_box_reward = nullptr;
  std::vector<OfferSurpriseBoxReward*> offer_surprise_box_reward;
  std::int32_t reward = 0;  // coins
  bool can_update = false;
  float fps_idle_timer = 0;
  ScriptTaskManager tasks;
  Ref<Canvas> canvas;
  Ref<SceneObject> camera_root_go;
  Ref<UITooltip> extra_reward_tooltip, mesa_horoscope_tooltip;
  Ref<UISettingsTray> settings_tray;
  Ref<Label> reward_tf;

  // The pointer's state
  Vec2 input_start_pos;
  Ref<UIChip> input_chip;
  std::vector<Vec2> input_delay_buffer;  // a press that waits to be understood
  float input_start_time = 0;
  Ref<UIChip> previous_input_chip;
  float previous_input_chip_time = 0;
  std::vector<M3Pos> restrict_input_pos;  // none or two, by tutorials
  bool booster_mode = false;              // a booster is being aimed
  bool booster_had_input = false;         // in the last frame

  std::vector<Subscription> following;
  std::unique_ptr<M3Sim> finished_m3;  // it may be what closes the window, in the middle of a tick
};

}  // namespace game
