// The window's life: opening, frames, the end of the level, going on after a loss, and closing.
#include "match3/view/ui_m3.h"

#include <algorithm>
#include <map>

#include "account/settings/settings_tray.h"
#include "analytics/game_analytics.h"
#include "analytics/measurements/perf_fps_optimizer.h"
#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "core/coding/crc32.h"
#include "core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/drawing/camera.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/nodes/vexa_hooks.h"
#include "match3/session/game_session.h"
#include "match3/session/super_rainbow_for_level.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/setup/task_manager.h"
#include "match3/view/board_layers.h"
#include "match3/view/board_picture.h"
#include "match3/view/motion/ui_shake.h"
#include "match3/view/panels/surprise_box_widget.h"
#include "match3/view/panels/ui_buying_boosters.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3_hint.h"
#include "script/modules/environment.h"
#include "script/nodes/flow_nodes.h"
#include "tutorials/tutorial.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/rewards/ui_flight_reward.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float FIRST_HINT_DELAY = 5;
constexpr float LONGEST_SKIP = 120;  // seconds of frames
constexpr float IDLE_FPS_TIMER_THRESHOLD = 2;
constexpr std::int32_t MOVES_TO_GO_ON = 5;
constexpr const char* GOALS_PANEL = "ui_safe_area/goals_panel_anchor/goals_panel_anim/goals_panel";
constexpr const char* path_level_num =
    "ui_safe_area/goals_panel_anchor/goals_panel_anim/goals_panel/level_counter_layout";
constexpr const char* path_level_num_tf = "text_level_counter_plate";
constexpr const char* path_level_bonus_tf = "bonus_level_counter_plate";

// Explosions light up dozens of cells, burst their chips and send rockets along the lines in one frame, which can't
// make all of these effects as well.
void PreloadEffects(const UIField& field) {
  std::map<std::string, std::int32_t> amounts = {{"effects/m3/cell_flash_vfx", 100},
                                                 {"effects/m3/line_rocket_left_projectile_vfx", 12},
                                                 {"effects/m3/line_rocket_right_projectile_vfx", 12}};
  for (const Ref<UIChip>& chip : field.chips)
    if (chip && chip->m3_chip) amounts[chip->m3_chip->conf->tilemap_destroy_vfx] = 32;
  amounts.erase("");
  for (const auto& [effect, amount] : amounts)
    Assets::PreloadAsync(effect, AssetType::Layout, amount, UIM3::ASSETS_M3_MARK).Forget();
}

}  // namespace

const std::uint32_t UIM3::ASSETS_M3_MARK = Crc32::Compute("ASSETS_M3_MARK");

UIM3::UIM3() : ui_hint(std::make_unique<UIM3Hint>()) {}

UIM3::~UIM3() {
  if (active == this) active = nullptr;
}

void UIM3::Init(M3LevelSetup setup) {
  configs = setup.configs;
  conf = setup.level;
  m3_session = setup.session;
  ads_surprise_box_reward = setup.ads_surprise_box_reward;
  offer_surprise_box_reward = std::move(setup.offer_surprise_box_reward);
  tutorial = setup.tutorial;
  m3_assistant = setup.start.assistant;
  vfx_simplification = setup.vfx_simplification;
  rules = configs->FindConfig<M3ConfRules>("@m3/rules");
  if (!rules) throw Error("The configuration has no @m3/rules");

  AddCamera();
  BackgroundImageLoad();
  ui_hint->Init(*this, FIRST_HINT_DELAY);
  Part("pivot/no_moves_txt").As<Label>().text = L::T("Нет ходов");
  Part("pivot/mask/reshuffle_txt").As<Label>().text = L::T("Перемешиваем");
  can_skip_anim_victory = false;
  ShowLevelNumber(setup.level_number);
  canvas = Owner().GetInChildren<Canvas>(Search::AlsoInactive);
  if (canvas) canvas->order = BoardLayers::UIM3_SORTING_ORDER;

  rand_seed = setup.rseed;
  reward = 0;
  can_give_up = game_phase = true;
  setup.start.super_rainbow = GetSuperRainbowForLevel(*configs, SideActivities::FindLentBooster().id,
                                                      setup.start.inventory.get(), IsBonusLevel());
  if (!board_scripts) board_scripts = std::make_unique<M3VexaHooks>(ScriptEnvironment::Interpreter(), ObjectRef(this));
  m3 = M3Creator::CreateM3(rand_seed, *configs, *conf, *board_scripts, setup.start);
  m3->boosters->set_can_use_burning_boosters(CanUseBurningBoosters());
  BindScripts();
  StartRecording(setup.level_number);
  if (M3ITutorial* m3_tutorial = setup.start.tutorial)
    m3_tutorial->DeclareCompleteHandler([this, m3_tutorial] {
      ApplyAllStartBoosters();
      m3_tutorial->ClearCompleteHandler();
    });
  AttachToM3(false);
  InitExtraReward();
}

void UIM3::AddCamera() {
  AssetParams below_window_camera;
  below_window_camera.parent = &UI::camera->Owner();
  camera_root_go = Assets::Request("m3/camera_m3_root", below_window_camera);
  camera_root_go->transform.SetLocalPosition({});
}

void UIM3::BackgroundImageLoad() {
  std::int32_t index = conf->bg_image_index;
  if ((conf->difficulty == M3LevelOfDifficulty::Hard && rules->hard_lvl_bg_image_index >= 0) ||
      conf->difficulty == M3LevelOfDifficulty::VeryHard)
    index = rules->hard_lvl_bg_image_index;
  if (rules->background_images.empty()) return;
  index = std::clamp(index, 0, static_cast<std::int32_t>(rules->background_images.size()) - 1);

  const Place background = Part("background");
  if (auto* own = background->Get<Image>()) own->SetEnabled(false);
  AssetParams only_to_read;
  only_to_read.activate = false;
  only_to_read.can_be_null = true;
  SceneObject* pictures = Assets::Request(rules->background_images[static_cast<std::size_t>(index)], only_to_read);
  if (!pictures) return;
  for (int i = 0; i < std::min(background->ChildCount(), pictures->ChildCount()); ++i) {
    auto* shown = background->Child(i).Get<Image>();
    const auto* picture = pictures->Child(i).Get<Image>();
    if (!shown || !picture) continue;
    shown->sprite = picture->sprite;
    shown->SetEnabled(true);
  }
  Assets::Release(pictures);
}

void UIM3::ShowLevelNumber(std::uint32_t level_number) {
  const Place number = Part(path_level_num);
  const Place plate = number[path_level_num_tf];
  plate.Show(!IsBonusLevel());
  number[path_level_bonus_tf].Show(IsBonusLevel());
  plate["text_level_counter"].As<Label>().text = Format("{0:N0}", {level_number});
}

void UIM3::StartRecording(std::uint32_t level_number) {
  m3_recorder = std::make_unique<M3SmartRecorder>(*m3, LAST_REPLAY_FILE());
  m3_recorder->level_number = level_number;
  if (!Platform::IsEditor())
    m3_recorder->OnCriticalError = [](const std::string&) {
      GameAnalytics::DiagnosticMessage("m3_replay_save_failed");
    };
}

void UIM3::Start() {
  Assets::PushMark(ASSETS_M3_MARK);
  active = this;
  time_step = std::make_shared<TimeStep>(M3Creator::DT);
  time_step->Subscribe(*this);
  InitWidget();
  SceneObject& holder = SceneObject::Create("m3_items_holder");
  holder.transform.SetPosition(holder.transform.Position() + BoardLayers::UIM3_HUD_OFFSET);
  items_holder = &holder;

  SyncAndBegin();
  can_update = true;
  const UIField& last = *fields.back();
  Transform& eye = UI::camera->Placement();
  eye.SetPosition(last.GetCameraPosition(*last.m3_field->zones.back(), eye.Position().z));

  InitSettingsTray();
  if (anims) anims->AnimationOpen = {};
  StartRoutine(WaitForOpened(this));
  ShowPicture();
}

void UIM3::ShowPicture() {
  const Place plate = Part("m3_rt_plate/m3_render_texture");
  shaker = &plate->GetOrAdd<UIShake>();
  picture = &plate->GetOrAdd<BoardPicture>();
  Vec2 cells;  // all fields are seen at one scale
  for (const auto& view : fields) {
    const Vec2 seen = view->LargestView();
    cells = {std::max(cells.x, seen.x), std::max(cells.y, seen.y)};
  }
  const Place room = Part("ui_safe_area/board_room");
  picture->Show(Place(camera_root_go.Get())["camera_m3"].As<Camera>(), *UI::camera, room.As<RectTransform>(),
                room["below_speech"].As<RectTransform>(), cells);
}

void UIM3::SyncAndBegin() {
  HardSyncWithM3();
  PreloadEffects(*field);
  goals = std::make_unique<UIGoals>(Part(GOALS_PANEL), *m3, *configs);
  rules = configs->FindConfig<M3ConfRules>("@m3/rules");
  boosters_panel = std::make_unique<UIInstantBoosters>(*m3, *this, Part("ui_safe_area/helper_panel"));
  boosters_panel->ShowBoosters(rules->instant_boosters);
}

void UIM3::InitSettingsTray() {
  const Place anchor = Part("ui_safe_area/m3_settings_btn_anchor");
  settings_tray = &anchor->GetOrAdd<UISettingsTray>();
  settings_tray->btn_path = "m3_settings_button";
  const Place menu = anchor["plate_anchor/plate_anim/pivot"];
  menu["volume_btn_anim/volume_btn"]->GetOrAdd<UISettingBtn>().setting = EnumUserSetting::EnableSounds;
  menu["music_btn_anim/music_btn"]->GetOrAdd<UISettingBtn>().setting = EnumUserSetting::EnableMusic;
  menu["vibro_btn_anim/vibro_btn"]->GetOrAdd<UIHapticBtn>();
  menu["exit_btn_anim/exit_btn"].OnPress([this] { UserGiveUp(); });
}

Task<void> UIM3::WaitForOpened(Ref<UIM3> window) {
  const Ref<Animator> animator = window->Owner().Get<Animator>();
  while (window && animator && !animator->IsIn("opened")) co_await NextFrame{};
  if (window) window->AfterOpened();
}

void UIM3::AfterOpened() {
  if (!surprise_box_widget || !surprise_box_widget->IsVisible()) return;
  if (surprise_box_widget->NeedShowTutorial())
    surprise_box_widget->CheckTutorial();
  else
    surprise_box_widget->Show();
}

void UIM3::Update() {
  CheckPerformance();
  if (!can_update) return;
  const float dt = Scenes::Get().clock.delta;
  time_step->Update(dt);
  springs.Tick(dt);
  tasks.Tick();
  if (!m3) return;  // the end of the level has closed the window
  ui_hint->Tick();
  boosters_panel->Tick();
  if (surprise_box_widget && surprise_box_widget->IsVisible()) surprise_box_widget->Tick();
  CheckSync();
  InputUpdate();
  if (m3) UpdateVisibleChipsUnderBarriers();
}

void UIM3::OnTimeStepEvent(TimeStep&, TimeStepEvent event) {
  if (event != TimeStepEvent::ON_TICK || !m3) return;
  if (!m3_replay) m3->Tick();
  if (!m3) return;
  for (std::size_t i = 0; i < field->chips.size(); ++i)
    if (UIChip* view = field->chips[i].Get()) view->FixedTick(*this);
}

void UIM3::CheckPerformance() {
  if (!m3) return;
  if (!can_update || m3->is_stopped() || !m3->IsIdle() || UI::windows_count() != 1) {
    fps_idle_timer = 0;
    return PerfFPSOptimizer::HintHigh();
  }
  fps_idle_timer += Scenes::Get().clock.delta;
  if (IsAtRest()) PerfFPSOptimizer::HintIdle();
}

bool UIM3::IsAtRest() const {
  return fps_idle_timer > IDLE_FPS_TIMER_THRESHOLD;
}

void UIM3::Pause() {
  can_update = false;
  m3->Pause();
}

void UIM3::Resume() {
  can_update = true;
  m3->Resume();
}

void UIM3::UserGiveUp() {
  if (!can_give_up || m3->IsGameOver(false)) return;  // it may be won while pieces still fall
  if (settings_tray) settings_tray->ShowSettingsMenu(false);
  if (OnGiveUp) OnGiveUp();
}

bool UIM3::OnAndroidBack() {
  if (settings_tray && settings_tray->IsOpen())
    settings_tray->ShowSettingsMenu(false);
  else
    UserGiveUp();
  return true;
}

void UIM3::ReportWin() {
  m3->boosters->DelInfinityAtLevel(conf->id);
  ui_hint->Clear(true);
  CancelTouchBegin();
  UI::Close<UIBuyingBoosters>();  // there is nothing left to use one for
  ScriptBeforeWin();
  can_give_up = game_phase = false;
  if (OnGoalsComplete) OnGoalsComplete();
}

void UIM3::EndGame(M3Ending ending) {
  can_give_up = can_skip_anim_victory = false;
  ui_hint->Clear(true);
  CancelTouchBegin();
  UI::Close<UIBuyingBoosters>();  // pieces that can't be shuffled any more may lose the level behind it
  m3->Pause();
  purchases.clear();
  if (const OnEndGameCb told = OnEndGame) told(ending.is_win, reward, ending.can_buy_moves);
  OnEndGame = nullptr;
}

// SkipM3Rewarding spares the views what is skipped. Whoever follows the level hears of it: the bombs count in
// competitions.
void UIM3::SkipM3Rewarding() {
  tasks.Stop();
  VFX::RemoveAll();
  DetachFromM3();
  if (m3_session) m3_session->AttachToM3KeepHistory(m3.get());
  float skipped = 0;
  while (!m3->IsIdle({.check_tasks = true})) {
    m3->Tick();
    skipped += Scenes::Get().clock.delta;
    if (skipped <= LONGEST_SKIP) continue;
    Log::Error("Error! m3 isn't idle!");
    break;
  }
  if (m3_session) m3_session->DetachFromM3(m3.get());
  VFX::RemoveAll();  // the points that competitions have shown
  AttachToM3(true);
  tasks.Add(Script::Seq(MakeNode<SysScript::WaitForTicks>(10),
                        MakeNode<SysScript::DelegateExecOnce>([this] { DestroyFields(); }),
                        MakeNode<SysScript::WaitForTicks>(3)));
}

void UIM3::PlayOn(std::int32_t extra_moves) {
  StartRoutine(PlayPurchases(this, [this, extra_moves] { m3->AddTurns(extra_moves); }));
}

void UIM3::PlayOn(std::vector<std::int32_t> boosters) {
  StartRoutine(PlayPurchases(this, [this, boosters = std::move(boosters)] {
    m3->boosters->ResetSpentBoosters();
    m3->boosters->Update();
    bool has_moves = false;
    for (const std::int32_t id : boosters) {
      const M3Booster booster = m3->boosters->Find(static_cast<std::uint32_t>(id));
      if (!booster.is_none() && m3_recorder->TryApplyBooster(booster.conf->id, M3Pos::None, M3Pos::None))
        has_moves |= booster.is_additional_moves();
    }
    if (!has_moves) m3->AddTurns(MOVES_TO_GO_ON);  // the player has paid, whatever the boosters bring
    m3->boosters->SpendPendingList(conf->id);
  }));
}

Task<void> UIM3::PlayPurchases(Ref<UIM3> window, std::function<void()> then) {
  if (!window->purchases.empty()) {
    UIFlightReward::Show(window->purchases);
    co_await Seconds{1.5f};
  } else {
    co_await Seconds{UI::Find<UIM3LossBuyMoves>() ? 2.5f : 0.5f};
    while (UI::Exists<UIM3LossBuyMoves>()) co_await NextFrame{};  // the coins that it costs fly before it goes
  }
  then();
  window->m3->Resume();
  window->can_give_up = true;
  window->ui_hint->Pause(false);
  window->UpdateBoosterPanel();  // the bank's packs hold boosters, too
  co_await Seconds{1};
  const std::string moves = std::string(GOALS_PANEL) + "/m3_goals_moves";
  if (auto* animator = window->Part(moves)->Get<Animator>()) animator->Play("reaction");
}

void UIM3::FakeClose() {
  if (auto* animator = Owner().Get<Animator>()) animator->SetTrigger("close");
  if (surprise_box_widget && surprise_box_widget->IsVisible()) surprise_box_widget->Hide();
}

void UIM3::StopReplay() {
  m3_replay = nullptr;
  m3_recorder->is_in_replay = false;
}

void UIM3::SaveReplay() {
  if (m3_recorder) m3_recorder->Save();
  m3_recorder = nullptr;
}

void UIM3::DestroyM3() {
  M3Boosters::ResetStartBoosterTargets();
  if (!m3) return;
  SaveReplay();
  m3->Destroy();
  finished_m3 = std::move(m3);
}

void UIM3::OnRelease() {
  SaveReplay();
  can_skip_anim_victory = can_update = false;
  ui_hint->Destroy();
  DetachFromM3();
  tasks.Stop();
  if (m3) m3->tasks->Stop();  // the board's scripts hold on to views, too
  goals = nullptr;
  boosters_panel = nullptr;
  DestroyFields();
  field = nullptr;
  DestroyM3();
  if (items_holder) items_holder->Destroy();
  items_holder = nullptr;
  const bool was_started = active == this;
  if (was_started) active = nullptr;
  booster_mode = false;
  reward = 0;
  if (surprise_box_widget) surprise_box_widget->Destroy();
  surprise_box_widget = nullptr;
  Assets::Release(camera_root_go.Get());
  camera_root_go = nullptr;
  if (was_started) Assets::PopMark();
  Assets::UnloadUnused(ASSETS_M3_MARK, AssetUnloadMode::Everything);
  PerfFPSOptimizer::HintHigh();
}

IRewardsFlightTarget* UIM3::GetFlightTargetForStar() {
  return &Part(std::string(GOALS_PANEL) + "/m3_goals_moves")->GetOrAdd<RewardsFlightTargetSimple>();
}

bool UIM3::IsBonusLevel() const {
  return m3_session && m3_session->IsBonusLevel();
}

bool UIM3::IsInTutorial() const {
  return tutorial && tutorial->IsBusy();
}

std::int32_t UIM3::GetSortingOrder() const {
  return canvas ? canvas->order : BoardLayers::UIM3_SORTING_ORDER;
}

std::string UIM3::LAST_REPLAY_FILE() {
  return Platform::GetPersistentPath("m3_last_replay.txt").string();
}

}  // namespace game
