/*
 * Puts a drawn board into the match window and plays it with a simulated pointer. The constructor
 * prepares records, level and setup; Open makes the window from them and binds callbacks in place
 * of its scripts. These callbacks pass moves to the recorder, show damage and removal on the
 * views, and count some of the calls. Press, MoveTo and Release each step the game, so the window
 * handles every pointer change before the next one comes.
 */
#include "testing/board/shown_level.h"

#include <unistd.h>

#include <filesystem>

#include "engine/device/files.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/register_m3_view.h"
#include "match3/view/ui_cell_objects.h"
#include "script/nodes/flow_nodes.h"
#include "ui/register_ui.h"

namespace game {
namespace {

constexpr float BURST_TIME = 0.22f;  // of the chips' animation

template <class View>
void KillLater(UIM3& ui, View& view) {
  // The view can go by another way during the wait, so the task holds it by a Ref and asks again
  // before the kill.
  ui.AddTask(Script::Seq(MakeNode<SysScript::WaitForSec>(BURST_TIME),
                         MakeNode<SysScript::DelegateExecOnce>([view = Ref<View>(&view)] {
                           if (view) view->Kill();
                         })));
}

}  // namespace

ShownLevel::ShownLevel(std::string_view picture) : drawn(picture) {
  // The process number in the name keeps tests that run side by side out of each other's data; the
  // destructor removes the folder.
  GameFolders().data = std::filesystem::temp_directory_path() / ("shown_level." + std::to_string(getpid()));
  std::filesystem::create_directories(GameFolders().data);
  RegisterUI();
  RegisterM3View();
  NameLayouts();
  level.tileset_back = "m3/field";
  // All six colours get the same chance, so none is favoured when chips are spawned.
  for (M3Chips colour : {M3Chips::red, M3Chips::green, M3Chips::blue, M3Chips::yellow, M3Chips::cyan, M3Chips::pink}) {
    M3ConfLevelSpawnChance& chance = level.spawn_chances.emplace_back();
    chance.obj.chip = KindOf(colour);
    chance.chance = 1;
  }
  level.fields[0].goals[0].id = KindOf(M3Chips::red);
  level.fields[0].goals[0].amount = 99;
  setup.configs = &conf;
  setup.level = &level;
  // With a fixed seed, the same picture and the same moves can be expected to give the same new
  // chips in every run.
  setup.rseed = 7;
  setup.level_number = 1234;
}

ShownLevel::~ShownLevel() {
  std::filesystem::remove_all(GameFolders().data);
}

// Only chips that have a record get a prefab, named after their entry in the enum's table: the
// name red gives m3/chips/red. The other kinds are looked up one by one and need their record in
// conf.
void ShownLevel::NameLayouts() {
  for (const EnumItem& item : TableOf(M3Chips::clear))
    if (item.value != 0 && conf.FindConfig<M3ConfChip>(std::uint32_t(item.value)))
      conf.Chip(static_cast<M3Chips>(item.value)).prefab = "m3/chips/" + std::string(item.name);
  conf.FindAs<M3ConfCover>(M3Covers::web).prefab = "m3/chips/web";
  conf.FindAs<M3ConfBlocker>(M3ChipsBlocker::stone_tiles).prefab = "m3/chips/stone_tiles";
  conf.FindAs<M3ConfMat>(M3Mats::carpet).tileset = "m3/carpet";
  conf.FindAs<M3ConfWall>(M3Walls::generic).prefab = "m3/wall";
  conf.FindAs<M3ConfBarrier>(M3Barriers::barrier).prefab = "m3/barrier";
  conf.FindAs<M3ConfCurtain>(M3Curtains::curtain).prefab = "m3/curtain";
  conf.FindAs<M3ConfBelt>(M3Belts::generic).prefab = "m3/belt";
  conf.FindAs<M3ConfPortal>(M3Portals::entrance).prefab = "m3/portal_entrance";
  conf.FindAs<M3ConfPortal>(M3Portals::exit).prefab = "m3/portal_exit";
}

// The callbacks are bound after Init and before the first Step, so the first frame already finds
// them, while nothing that happens within Init is counted.
UIM3& ShownLevel::Open() {
  ui = &UI::OpenSync<UIM3>();
  ui->board_scripts = std::make_unique<GameRules>();
  ui->Init(setup);
  BindPlainRules();
  Step();
  Step();
  return *ui;
}

void ShownLevel::BindPlainRules() {
  UIM3& w = *ui;
  // The counter takes any arguments, so it fits callbacks of every signature. A name that is new
  // to the map starts at zero. Only the pointer to the name is kept, which is why it should be a
  // literal.
  const auto count = [this](const char* name) { return [this, name](auto&&...) { ++calls[name]; }; };
  // Refused swaps are counted too, but only allowed ones reach the recorder: one of each gives a
  // count of 2 and one move.
  w.ScriptSwap = [this, &w](const M3Action& action, bool is_allowed) {
    ++calls["swap"];
    if (is_allowed) w.m3_recorder->TrySwap(action.pos, action.pos2);
  };
  // The chip must still have its view here. Its death comes as a flag, whereas covers and blockers
  // are judged by their life: at 1 the view stays, at 0 it goes after the burst.
  w.ScriptDamageChip = [this, &w](M3Chip* chip, M3DamageType, bool is_going_to_die) {
    ++calls["damage_chip"];
    UIChip* view = w.FindChip(chip);
    view->Damage();
    if (is_going_to_die) KillLater(w, *view);
  };
  w.ScriptDamageCover = [&w](M3Cover* cover) {
    w.FindCover(cover)->Damage();
    if (cover->life < 1) KillLater(w, *w.FindCover(cover));
  };
  w.ScriptDamageBlocker = [&w](M3Blocker* blocker) {
    w.FindBlocker(blocker)->Damage();
    if (blocker->life < 1) KillLater(w, *w.FindBlocker(blocker));
  };
  w.ScriptDamageCurtain = [&w](M3Curtain* curtain) { w.FindCurtain(curtain)->Damage(); };
  w.ScriptDestroyWall = [&w](UIWall* wall, M3HintDirection) { KillLater(w, *wall); };
  w.ScriptOnSpawnMat = [&w](M3Mat* mat, std::int32_t field) { w.AddUIMat(*mat, field); };
  w.ScriptOnSpawnBlocker = [this, &w](M3Blocker* blocker, std::int32_t field, M3HintDirection) {
    ++calls["spawn_blocker"];
    w.AddUIBlocker(*blocker, field);
  };
  w.ScriptOnSpawnChip = [&w](M3Chip* chip, M3SourceSpawn source) {
    // Chips that the level itself places appear at once; the others play their spawn animation.
    if (source != M3SourceSpawn::from_conf) w.FindChip(chip)->ShowAnim("spawn");
  };
  w.ScriptOnChangeGoal = [](UIM3::UIGoalsItem* item, M3Pos, M3GoalAnimType, M3ICellObject*) {
    item->ChangeValue(item->goal->reminder_num());
  };
  w.ScriptOnChangeBarrierGoal = [](UIBarrier* barrier, M3Pos, M3GoalAnimType, M3ICellObject*) {
    barrier->ChangeValue(barrier->m3_barrier->goal->reminder_num(), true);
    if (barrier->is_complete_view) barrier->Kill();
  };
  w.ScriptSelectChip = [this](M3Pos, bool selected) { ++calls[selected ? "select" : "deselect"]; };
  w.ScriptForbiddenMove = count("forbidden");
  w.ScriptTouchChip = count("touch");
  w.ScriptBeforeWin = count("before_win");
  w.ScriptNewField = count("new_field");
  w.ScriptShowNextField = count("show_next_field");
}

// The simulation can be at rest while the window is still busy showing what happened, so both are
// asked.
bool ShownLevel::StepUntilIdle(float seconds) {
  return StepUntil([this] { return ui->m3->IsIdle({.check_marks = true, .check_tasks = true}) && !ui->IsBusy(); },
                   seconds);
}

// Needs the window, so it works only after Open.
Vec2 ShownLevel::ScreenPoint(M3Pos pos) const {
  return UI::camera->WorldToScreen(ui->M3ToUIPos(pos)).XY();
}

// The pointer gets a frame at the cell before the button goes down, so the press begins there and
// not at the pointer's last place.
void ShownLevel::Press(M3Pos pos) {
  MoveTo(ScreenPoint(pos));
  Input::Get().PressButton();
  Step();
}

void ShownLevel::MoveTo(Vec2 screen) {
  Input::Get().MovePointer(screen);
  Step();
}

void ShownLevel::Release() {
  Input::Get().ReleaseButton();
  Step();
}

// The button stays down for 0.12 seconds on the first cell, and the pointer then gets a frame on
// the second before the release. Without that frame the window might see no drag.
void ShownLevel::Swap(M3Pos from, M3Pos to) {
  Press(from);
  Step(0.12f);
  MoveTo(ScreenPoint(to));
  Release();
}

void ShownLevel::Tap(M3Pos pos) {
  Press(pos);
  Release();
}

}  // namespace game
