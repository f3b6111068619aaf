// Levels played in the window by the sample game's own scripts.
#include "match3/nodes/window/window_natives.h"

#include <gtest/gtest.h>

#include "app/script_bindings.h"
#include "content/scripts/scripts.h"
#include "core/coding/stream.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/tile_map.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/panels/ui_booster_hint.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_cell_objects.h"
#include "records/match3/boosters.h"
#include "save/configs.h"
#include "script/binding/auto_bindings.h"
#include "script/modules/environment.h"
#include "testing/board/shown_level.h"
#include "testing/save_files.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/motion/vfx.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

// Only one swap is allowed, and not even that before the bubble was tapped.
vexa::Module GuidedMove() {
  using namespace vexa;
  const Var ui("ui"), bubble("bubble"), from("from"), to("to");
  // The swipe limit and the focus are set before the guide waits, so they already hold while the
  // bubble is open. After the click the guide goes on waiting for the new turn, and that keeps its
  // task, and with it the limit, alive until the swap was made.
  return Module("test/tutorial")
      .Function("guide", {},
                {Set(ui, Call("TutorialGetUIM3")), Set(from, Call("M3NewPos", 1, 2)), Set(to, Call("M3NewPos", 1, 3)),
                 Set(bubble, Call("TutorialShowBubble", "")), Call("TutorialM3SetForceSwipeTemp", ui, from, to),
                 Call("TutorialM3MakeTilemapFocusTemp", ui, List({from, to})),
                 Call("TutorialM3Hint", ui, from, M3HintDirection::BOTTOM, List({from, to})),
                 Call("TutorialWaitBubbleClick", ui, bubble), Call("TutorialWaitEvent", M3Event::NewTurn)});
}

// In "count" the board waits for the counter, rather than its window. In "overtake" what lies nearer arrives first.
vexa::Module GoalCounts() {
  using namespace vexa;
  const Var m3("m3"), ui("ui"), item("item"), pos("pos"), anim("anim"), obj("obj");
  // In "overtake" the delay shrinks by 0.3 for each column: chips collected in columns 0, 1 and 2
  // wait 1, 0.7 and 0.4, so the rightmost counts first. The 5 in "count" is long enough for a test
  // to close the window meanwhile.
  return Module("test/goals")
      .Function("count", {m3, ui, item, pos, anim, obj},
                {CallOn(m3, "M3Sim.AddTask", Lambda({}, {Call("M3UIGoalsCounterUpdateAfter", item, 5)}))})
      .Function(
          "overtake", {m3, ui, item, pos, anim, obj},
          {Call("M3UIAddTask", ui,
                Lambda({}, {Call("M3UIGoalsCounterUpdateAfter", item, Expr(1) - Member(pos, "M3Pos.x") * 0.3)}))});
}

// A level whose rules run the sample game's scripts. Whatever a test changes in conf or level has
// to be changed between the constructor and Open, which hands the setup to the window.
// TemporaryFolder is the first base, so it is there before ShownLevel is built and goes after it.
class ScriptedWindow : private TemporaryFolder, public ShownLevel {
 public:
  explicit ScriptedWindow(std::string_view picture) : ShownLevel(picture) {
    PrepareScripts();
    const auto script = [](const char* name) { return content::ScriptReference(name); };
    M3ConfRules& r = conf.rules;
    r.swap_script = script("m3/rules:swap");
    r.move_chip_on_belt_script = script("m3/rules:move_chip_on_belt");
    r.damage_chip_script = script("m3/rules:damage_chip");
    r.damage_cover_script = script("m3/rules:damage_cover");
    r.damage_blocker_script = script("m3/rules:damage_blocker");
    r.replace_chips_script = script("m3/rules:replace_chips");
    r.spawn_mat_script = script("m3/rules:spawn_mat");
    r.spawn_blocker_script = script("m3/rules:spawn_blocker");
    r.change_goal_script = script("m3/rules:change_goal");
    r.change_barrier_goal_script = script("m3/rules:change_barrier_goal");
    r.bomb_wave_script = script("m3/rules:bomb_wave");
    r.highlight_cell_script = script("m3/rules:highlight_cell");
    // Neither a script after field changes nor combos take part, so what the tests see comes from
    // the scripts set here.
    r.complete_field_change_script = {};
    r.combos.clear();
    M3ConfPortal& entrance = conf.FindAs<M3ConfPortal>(M3Portals::entrance);
    entrance.sink_script = script("m3/portals:pass");
    entrance.accepted_chip = ~0u;
    conf.FindAs<M3ConfBlocker>(M3ChipsBlocker::honey).new_turn_script = script("m3/honey:new_turn");
    conf.FindAs<M3ConfBelt>(M3Belts::generic).before_new_turn_script = script("m3/belts:move");
    conf.Chip(M3Chips::hbomb).bomb_script = script("m3/bombs:hbomb");
    conf.Chip(M3Chips::vbomb).bomb_script = script("m3/bombs:vbomb");
    conf.Chip(M3Chips::rocket).bomb_script = script("m3/bombs:rocket");
  }

  // Returns two frames after Init; the tests look up views and start swaps right away.
  UIM3& Open() {
    ui = &UI::OpenSync<UIM3>();
    ui->Init(setup);
    Step();
    Step();
    return *ui;
  }

 private:
  // Runs its body once for the whole process, since the bindings and the bundle are static and
  // serve all later tests. A module that a test refers to must therefore be added here, before the
  // bundle is packed.
  static void PrepareScripts() {
    if (ScriptEnvironment::bindings && ScriptEnvironment::open_file) return;
    ScriptEnvironment::bindings = std::make_unique<VEXA_Bindings>();
    // The same symbol table serves Register and Pack, so the packed scripts refer to natives by
    // the symbols under which they were registered.
    const auto symbols = SymbolTable::CreateBuiltins();
    ScriptEnvironment::bindings->Register(*symbols);
    std::vector<vexa::Module> modules = content::Scripts();
    modules.push_back(GuidedMove());
    modules.push_back(GoalCounts());
    // Whatever file is asked for, the answer is a new stream over the one bundle, which the lambda
    // owns and so keeps alive.
    ScriptEnvironment::open_file = [bundle = vexa::Pack(std::move(modules), *symbols)](const std::string&) {
      return std::make_unique<MemoryStream>(bundle);
    };
  }
};

// Many chips, none of which match.
constexpr std::string_view CALM_BOARD = R"(
    r+ g+ b+ y+ c+ p+
    g  r  y  b  p  c
    r  b  r  g  y  g
    b  r  g  p  c  y)";

// Swapping b at (1, 2) with r at (1, 3) makes the third row begin with r r r, so the swap counts
// as a turn.
TEST(WindowScripts, ShowATurn) {
  ScriptedWindow game(CALM_BOARD);
  UIM3& ui = game.Open();
  game.Swap({1, 2}, {1, 3});
  EXPECT_EQ(ui.m3->turns_num(), 0) << "the board hears of the swap after its animation";
  ASSERT_TRUE(game.StepUntilIdle());
  EXPECT_EQ(ui.m3->turns_num(), 1);
  game.Step(1.1f);
  // Equal sizes rule out views left over from burst chips; the loop then finds a view for each
  // chip and expects it exactly on its cell.
  EXPECT_EQ(ui.field->chips.size(), ui.m3->field->chips.size());
  for (const M3Chip* chip : ui.m3->field->chips) {
    const UIChip* view = ui.FindChip(chip);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Owner().transform.LocalPosition(), ui.M3ToUIPos(chip->pos()));
  }
  // The message is evaluated when the check fails, so front() is not called on an empty log.
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// Runs the guide three times: stopped before its bubble appears, stopped while the bubble waits,
// and played to its end.
TEST(WindowScripts, GuideAMove) {
  ScriptedWindow game(CALM_BOARD);
  UIM3& ui = game.Open();
  // The tutorial's tilemap has its own coordinates, so the board's position is converted before
  // the tile is looked up.
  const auto is_bright = [&](M3Pos pos) {
    const auto* link = ui.field->FindTilemapLink(M3Tilemap::tutorial);
    const M3Pos tile = ui.field->M3ToTilePos(pos, *link);
    return link->tilemap->HasTile(tile.x, tile.y);
  };
  // This manager is separate from the window's tasks: the guide advances when the test calls Tick,
  // not when the game steps.
  ScriptTaskManager tasks;
  tasks.Add(vexa::Reference("test/tutorial", "guide"));
  tasks.Tick();
  // Stopped after one tick, the guide has asked for its bubble but not yet got it. Two seconds
  // later none may have turned up.
  tasks.Stop();
  game.Step(2);
  EXPECT_FALSE(UI::Find<UITutorialBubble>(UI::Any)) << "it came when nobody waited for it any more";
  const auto guide = [&] {
    tasks.Add(vexa::Reference("test/tutorial", "guide"));
    // The comma operator ticks the guide in each frame before the condition is looked at. Without
    // that tick the guide would stand still and the five seconds would run out.
    game.StepUntil([&] { return tasks.Tick(), UI::Find<UITutorialBubble>() && !ui.m3->IsInteractive(); }, 5);
  };
  guide();
  EXPECT_TRUE(ui.IsRestrictedInput() && is_bright({1, 2}) && is_bright({1, 3}) && !is_bright({2, 2}));
  // Stopping the task must undo what the guide set up: the board reacts again, any swap is allowed
  // and the focus is gone.
  tasks.Stop();
  EXPECT_TRUE(ui.m3->IsInteractive());
  EXPECT_FALSE(ui.IsRestrictedInput() || is_bright({1, 2}));

  guide();
  UI::Find<UITutorialBubble>()->OnClick();
  // One tick takes the guide past the click. The board is interactive again while the guide still
  // waits for a turn.
  tasks.Tick();
  EXPECT_TRUE(ui.m3->IsInteractive());
  game.Step(1);  // the bubble has opened
  game.Swap({2, 2}, {2, 1});
  ASSERT_TRUE(game.StepUntilIdle());
  EXPECT_EQ(ui.m3->turns_num(), 0);
  // The swap that the guide asks for makes r r r in the third row. The new turn ends the last
  // wait, and with the task goes the restriction.
  game.Swap({1, 2}, {1, 3});
  EXPECT_TRUE(game.StepUntil([&] { return tasks.Tick(), !tasks.IsBusy(); }, 5));
  EXPECT_EQ(ui.m3->turns_num(), 1);
  EXPECT_FALSE(ui.IsRestrictedInput());
}

// After the swap the rows read g r b and g b r, which has no three in a line, so the chips must
// return without costing a turn.
TEST(WindowScripts, TakeBackASwapThatBringsNothing) {
  ScriptedWindow game(R"(
    r g b
    g b r)");
  UIM3& ui = game.Open();
  UIChip* view = game.ViewAt({0, 0});
  const Vec3 place = view->Owner().transform.LocalPosition();
  game.Swap({0, 0}, {1, 0});
  // Looks in the middle of the animation: a view that never left its place would pass the later
  // comparison too.
  game.Step(0.15f);
  EXPECT_NE(view->Owner().transform.LocalPosition(), place);
  ASSERT_TRUE(game.StepUntilIdle());
  EXPECT_EQ(view->Owner().transform.LocalPosition(), place);
  EXPECT_EQ(ui.m3->turns_num(), 0);
}

// A bomb takes the place of a chip that is on its way, and another chip gets its view.
TEST(WindowScripts, LetGoOfASwappedChipThatIsReplaced) {
  ScriptedWindow game(CALM_BOARD);
  UIM3& ui = game.Open();
  // Read before the swap, because the chip at (1, 2) is about to be replaced. The chip placed
  // later at (5, 3) has the same kind, so that it can take over the view that was let go.
  const std::uint32_t kind = ui.m3->field->cells.At({1, 2})->chip->type();
  const auto place = [&](M3Pos pos, std::uint32_t other) {
    EXPECT_TRUE(ui.m3->ReplaceAt(pos, ui.m3->assets->NewChip(other, 1)));
  };
  game.Swap({1, 2}, {1, 3});
  place({1, 2}, KindOf(M3Chips::hbomb));
  // Short enough for the swap's animation to be still under way when the view finds its new chip.
  game.Step(0.05f);
  place({5, 3}, kind);
  EXPECT_TRUE(game.StepUntilIdle());
}

// The H bomb sits in the middle of the second of three rows. It clears the five chips of its row,
// itself included, and no new ones come: 15 - 5 = 10 views.
TEST(WindowScripts, ShowBombs) {
  ScriptedWindow game(R"(
    r g b r g
    g b H g b
    r g b r g)");
  UIM3& ui = game.Open();
  game.Tap(M3Pos(2, 1));
  game.Tap(M3Pos(2, 1));
  ASSERT_TRUE(game.StepUntilIdle());
  game.Step(1);
  EXPECT_EQ(ui.field->chips.size(), 10u);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// The goal's counter waits for the pieces that fly to it.
TEST(WindowScripts, LetWhatWasCollectedFlyToItsGoal) {
  ScriptedWindow game(R"(
    r g b r g
    g r r g b
    r g b y g)");
  UIM3& ui = game.Open();
  // Brings r down into the second row, which then starts with r r r: three red chips for the goal.
  game.Swap({0, 0}, {0, 1});
  UIM3::UIGoalsItem& red = *ui.goals->goals[0];
  ASSERT_TRUE(game.StepUntil([&] { return red.goal->collected_num == 3; }));
  game.Step(0.1f);
  // The board has already counted three, but the text stays at 99 while the icons are on their
  // way.
  EXPECT_EQ(red.progress_tf->text, "99");
  // An ASSERT, because front() below needs at least one effect.
  ASSERT_FALSE(VFX::vfxs.empty());
  const Ref<VFX> icon(VFX::vfxs.front());
  const Vec3 start = icon->pos();
  game.Step(0.5f);
  // Measured in the plane of the board, so a change of depth alone does not pass for flight.
  EXPECT_GT((icon->pos() - start).XY().Length(), 0.3f);
  game.Step(1.5f);
  // All three have landed: 99 - 3 = 96, and no effect is left behind.
  EXPECT_EQ(red.progress_tf->text, "96");
  EXPECT_TRUE(VFX::vfxs.empty());
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(WindowScripts, CountAGoalDownWhateverArrivesFirst) {
  ScriptedWindow game(R"(
    r g b r g
    g r r g b
    r g b y g)");
  // Must precede Open. With "overtake" the three chips report in the reverse order of their
  // columns.
  game.conf.rules.change_goal_script = vexa::Reference("test/goals", "overtake");
  UIM3& ui = game.Open();
  game.Swap({0, 0}, {0, 1});
  const UIM3::UIGoalsItem& red = *ui.goals->goals[0];
  // Each value has to be seen in its turn: a counter that jumped from 99 to 96, or showed the
  // numbers out of order, would run into the three seconds.
  for (const char* left : {"98", "97", "96"})
    ASSERT_TRUE(game.StepUntil([&] { return red.progress_tf->text != "99" && red.progress_tf->text == left; }, 3));
  // Refreshing the panel from the goals must give the same number, with nothing still held back.
  ui.goals->Update();
  EXPECT_EQ(red.progress_tf->text, "96") << "another goal may come in the middle of a level";
}

TEST(WindowScripts, CloseWhileTheBoardHoldsAGoalsCounterBack) {
  ScriptedWindow game(R"(
    r g b r g
    g r r g b
    r g b y g)");
  game.conf.rules.change_goal_script = vexa::Reference("test/goals", "count");
  UIM3& ui = game.Open();
  game.Swap({0, 0}, {0, 1});
  const UIM3::UIGoalsItem& red = *ui.goals->goals[0];
  ASSERT_TRUE(game.StepUntil([&] { return red.goal->collected_num == 3; }));
  // The wait in "count" lasts far longer than this, so the window closes while the board's task is
  // still waiting to update a counter that belongs to the window.
  game.Step(0.1f);
  ui.CloseSelfImmediately();
  game.Step();
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(WindowScripts, OpenABarrierWithItsSound) {
  ScriptedWindow game(R"(
    r g b r g
    g r y g b
    r g b y g)");
  // The barrier covers columns 3 and 4 of the upper two rows, away from the swap. It opens after
  // three red chips, just what one match brings.
  M3ConfLevelBarrier& barrier = game.level.fields[0].barriers.emplace_back();
  barrier.type = M3Barriers::barrier;
  barrier.pos = {3, 0};
  barrier.width = barrier.height = 2;
  barrier.goal_id = KindOf(M3Chips::red);
  barrier.goal_amount = 3;
  game.conf.FindAs<M3ConfBarrier>(M3Barriers::barrier).on_destroy_sound = "sound/chips/stone";
  UIM3& ui = game.Open();
  // A switch shared by all tests; the end of this one stops the sounds and turns it off again.
  Sound::enable_sfx = true;
  // Moves r from (1, 1) to (0, 1), which completes r r r down the first column.
  game.Swap({0, 1}, {1, 1});
  EXPECT_TRUE(game.StepUntil([] { return Sound::GetActiveSound("sound/chips/stone") != nullptr; }, 5));
  game.Step();
  EXPECT_TRUE(ui.field->barriers.empty());
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
  Sound::StopAll();
  Sound::enable_sfx = false;
}

// The chip grows out of the exit, and is not seen to shoot across the board.
TEST(WindowScripts, TakeAChipThroughAPortal) {
  ScriptedWindow game(R"(
    r # # . # r y r
    . # # . # y r y
    # # # g # # # #)");
  for (M3ConfLevelCell& cell : game.level.fields[0].cells)
    if (cell.chip == M3Chips::clear) cell.chip = M3Chips::empty;
  // The entrance is at the lower side of (0, 1) and leads to the upper side of (3, 0). The chip
  // starts at (0, 0), falls one cell, passes through and comes to rest at (3, 1), on top of the g.
  M3ConfLevelPortal& entrance = game.level.fields[0].portals.emplace_back();
  entrance.type = M3Portals::entrance;
  entrance.pos.y = 1;
  entrance.side = M3Dir::DOWN;
  entrance.link.resize(1);
  entrance.link[0].pos.x = 3;
  entrance.link[0].side = M3Dir::UP;
  M3ConfLevelPortal exit;
  exit.type = M3Portals::exit;
  exit.pos.x = 3;
  exit.side = M3Dir::UP;
  // Added after the last use of the entrance reference, since growing the list may move its
  // elements.
  game.level.fields[0].portals.push_back(exit);
  UIM3& ui = game.Open();
  const UIChip& view = *ui.FindChip(M3Pos(0, 0));
  // Checks each of 90 frames, as a flight across the board might last just a few. The view's x
  // must match column 0 or column 3, with nothing in between.
  for (int frame = 0; frame < 90; ++frame) {
    const float x = view.Owner().transform.LocalPosition().x;
    const bool is_on_a_cell =
        std::abs(x - ui.M3ToUIPos(M3Pos(0, 0)).x) < 0.01f || std::abs(x - ui.M3ToUIPos(M3Pos(3, 0)).x) < 0.01f;
    EXPECT_TRUE(is_on_a_cell) << "in frame " << frame;
    game.Step();
  }
  EXPECT_EQ(view.m3_chip->pos(), M3Pos(3, 1));
  // Growing out of the exit changes the scale, which must end at exactly one.
  EXPECT_EQ(view.Owner().transform.LocalScale(), Vec3::One());
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// A chip jumps from the last piece of a belt to its first one. The parts that slide out and in show only over the belt.
TEST(WindowScripts, CutAChipThatJumpsAlongABelt) {
  ScriptedWindow game(R"(
    r g b r g
    g b g b g
    r r y r b)");
  // Makes a ring of the three middle cells of the second row: 1 leads to 2, 2 to 3, and 3 back to
  // 1.
  for (M3ConfLevelCell& cell : game.level.fields[0].cells)
    if (cell.pos.y == 1 && cell.pos.x >= 1 && cell.pos.x <= 3) {
      cell.chip_belt = M3Belts::generic;
      cell.chip_belt_next.x = cell.pos.x == 3 ? 1 : cell.pos.x + 1;
      cell.chip_belt_next.y = 1;
    }
  UIM3& ui = game.Open();
  const M3Chip* jumping = ui.FindChip(M3Pos(3, 1))->m3_chip;
  // Finds the active views of the jumping chip. There are two during the jump, one sliding out at
  // the end of the belt and one sliding in at its start.
  const auto views = [&] {
    std::vector<UIChip*> found;
    ui.items_holder->CollectInChildren(found, Search::ActiveOnly);
    std::erase_if(found, [&](const UIChip* view) { return view->m3_chip != jumping; });
    return found;
  };
  // Gives r r r in columns 0 to 2 of the bottom row. Column 3 is left alone, so the watched chip
  // stays on the last piece until the belt moves.
  game.Swap({2, 2}, {3, 2});
  ASSERT_TRUE(game.StepUntil([&] { return views().size() == 2; }, 5));
  std::vector<SpriteMask*> masks;
  ui.items_holder->CollectInChildren(masks, Search::ActiveOnly);
  ASSERT_EQ(masks.size(), 2u);
  for (const UIChip* view : views()) {
    const auto& sprite = *view->Owner().GetInChildren<SpriteRenderer>();
    // A sprite drawn outside masks disappears where a mask lies over it. That works only if the
    // masks cover its layer and order, hence the check of both masks against both views.
    EXPECT_EQ(sprite.mask, MaskUse::OutsideMasks);
    for (const SpriteMask* mask : masks) EXPECT_TRUE(mask->Covers(sprite.sorting_layer, sprite.order));
    // The chip is cut off, not shrunk.
    EXPECT_EQ(sprite.Owner().transform.LocalScale(), Vec3::One());
  }
  game.Step(1);
  // After the jump one view remains, and it must no longer react to masks, or a later jump nearby
  // would cut it as well.
  ASSERT_EQ(views().size(), 1u);
  EXPECT_EQ(views()[0]->Owner().GetInChildren<SpriteRenderer>()->mask, MaskUse::None);
  EXPECT_EQ(jumping->pos(), M3Pos(1, 1));
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(WindowScripts, MoveAChipInFromWhereTheBoardHasNoCell) {
  ScriptedWindow game(R"(
    r g b r g
    # b g b g
    r r y r b)");
  UIM3& ui = game.Open();
  const UIChip& chip = *ui.FindChip(M3Pos(1, 1));
  // Calls the window directly, without a belt on the board. The chip already belongs to (1, 1);
  // just the start of its way, (0, 1), has no cell.
  ui.ScriptMoveChipOnBelt(chip.m3_chip, {0, 1}, {1, 1});
  game.Step(1);
  EXPECT_EQ(chip.Owner().transform.LocalPosition(), ui.M3ToUIPos(M3Pos(1, 1)));
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(WindowScripts, LetThePlayerAimAHammer) {
  ScriptedWindow game(R"(
    r g b r g
    g b X g b
    r g b r g)");
  const std::uint32_t id = Configs::ID("@m3/boosters/hammer");
  // All of this has to be in place before Open. As the one instant booster, the hammer gets the
  // first slot, whose button the test taps.
  auto& hammer = game.conf.Add<M3ConfBooster>(id);
  game.conf.Chip(M3Chips::box).damage_sounds.emplace_back().sounds = {"sound/chips/box"};
  hammer.type = M3BoosterType::Hammer;
  hammer.use_type = M3BoosterUseType::Instant;
  hammer.activation_script = content::ScriptReference("m3/rules:aim_hammer");
  hammer.using_script = content::ScriptReference("m3/boosters:hammer");
  game.conf.rules.instant_boosters = {id};
  // The box must react to the kind of damage that the hammer deals, or the hit would leave it
  // standing.
  game.conf.Chip(M3Chips::box).handled_damage.front().type = M3DamageType::DESTROY_DIRECT;
  UIM3& ui = game.Open();
  // Three taps on the button switch aiming on, off and on again.
  for (const bool aims : {true, false, true}) {
    game.Tap("helper_slot_01/image");
    EXPECT_EQ(ui.IsBoosterMode(), aims) << "its own button also puts it back";
    game.Step(0.2f);
  }
  game.Step(1);
  EXPECT_TRUE(UI::Find<UIBoosterHint>());
  // The back button ends the aiming and leaves the window open, as the next taps show.
  UI::HandleAndroidBackButton();
  game.Step(0.2f);
  EXPECT_FALSE(ui.IsBoosterMode());
  game.Tap("helper_slot_01/image");
  game.Step(0.2f);
  EXPECT_TRUE(ui.IsBoosterMode());
  // The hammer destroys the box at (2, 1), and the blue chip from (2, 0) falls into the gap. A
  // booster costs no turn.
  game.Tap(M3Pos(2, 1));
  ASSERT_TRUE(game.StepUntilIdle());
  EXPECT_FALSE(ui.IsBoosterMode());
  EXPECT_FALSE(UI::Find<UIBoosterHint>());
  EXPECT_EQ(ui.m3->turns_num(), 0);
  EXPECT_EQ(ui.FindChip(M3Pos(2, 1)) ? ui.FindChip(M3Pos(2, 1))->m3_chip->type() : 0, KindOf(M3Chips::blue))
      << "the chip above has fallen into the box's place";
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// Makes the glove the one instant booster, so its button is in the first slot. Call it before
// Open; the returned id serves to apply the glove without aiming.
std::uint32_t AddGlove(ScriptedWindow& game) {
  const std::uint32_t id = Configs::ID("@m3/boosters/glove");
  auto& glove = game.conf.Add<M3ConfBooster>(id);
  glove.use_type = M3BoosterUseType::Instant;
  glove.activation_script = content::ScriptReference("m3/rules:aim_glove");
  glove.using_script = content::ScriptReference("m3/boosters:glove");
  game.conf.rules.instant_boosters = {id};
  return id;
}

TEST(WindowScripts, AimAGloveAnewWhenItsChipHasBurst) {
  ScriptedWindow game(R"(
    r g b y c p
    g r y b p c
    r b r g y g
    b r g p c y)");
  AddGlove(game);
  UIM3& ui = game.Open();
  game.Tap("helper_slot_01/image");
  game.Step(0.2f);
  game.Tap(M3Pos(5, 0));
  // Bursts the chip that was picked first, while the glove still waits for its second one.
  ASSERT_NE(ui.m3->DamageAt({5, 0}, M3DamageType::BOMB_DIRECT), M3DamageResponse::NONE);
  game.Step(0.6f);
  // With the first chip gone this tap picks a new first chip, so the glove stays in hand. The tap
  // on the neighbour (5, 1) then completes the pair.
  game.Tap(M3Pos(4, 1));
  EXPECT_TRUE(ui.IsBoosterMode());
  // Remembered before the exchange. It makes no match, so the same chip must be found at (5, 1)
  // afterwards.
  const M3Chip* taken = ui.m3->field->cells.At({4, 1})->chip;
  game.Tap(M3Pos(5, 1));
  game.Step(0.5f);
  EXPECT_FALSE(ui.IsBoosterMode());
  EXPECT_EQ(ui.m3->field->cells.At({5, 1})->chip, taken);
}

TEST(WindowScripts, CloseInTheMiddleOfASwap) {
  ScriptedWindow game(CALM_BOARD);
  UIM3& ui = game.Open();
  game.Swap({1, 2}, {1, 3});
  // Proves that the swap's animation holds the chip at this moment, so the window really closes in
  // the middle of it.
  ASSERT_EQ(ui.FindChip(M3Pos(1, 2))->m3_chip->external_control, 1);
  ui.CloseSelfImmediately();
  game.Step();
  EXPECT_FALSE(UIM3::active);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(WindowScripts, LetAGloveExchangeChipsBeforeTheBoardSwapsThem) {
  ScriptedWindow game(CALM_BOARD);
  const std::uint32_t id = AddGlove(game);
  UIM3& ui = game.Open();
  const M3Pos from(4, 1), to(5, 1);
  const UIChip& red = *ui.FindChip(from);
  // Applies the glove through the recorder, without the aiming. The exchange of p and c lines up
  // no three, and it must last all the same.
  ASSERT_TRUE(ui.m3_recorder->TryApplyBooster(id, from, to));
  game.Step(0.15f);
  // The view is already on its way to the right while the board still has the chip in its old
  // cell.
  EXPECT_GT(red.Owner().transform.LocalPosition().x, ui.M3ToUIPos(from).x + 0.1f);
  EXPECT_EQ(red.m3_chip->pos(), from);
  ASSERT_TRUE(game.StepUntilIdle());
  EXPECT_EQ(red.m3_chip->pos(), to);
  EXPECT_EQ(red.Owner().transform.LocalPosition(), ui.M3ToUIPos(to));
  EXPECT_EQ(ui.m3->turns_num(), 0);
}

}  // namespace
}  // namespace game
