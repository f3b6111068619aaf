#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "common/platform.h"
#include "engine/canvas/image.h"
#include "engine/canvas/raw_image.h"
#include "engine/device/program.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/texture.h"
#include "engine/input/input.h"
#include "engine/motion/animator.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/view/board_layers.h"
#include "match3/view/motion/chip_springs.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_belt.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_m3_hint.h"
#include "records/meta_data.h"
#include "script/nodes/flow_nodes.h"
#include "testing/board/shown_level.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr const char* BOARD = R"(
    r+ g+ b+ y+ c+ p+
    g  r  y  b  p  c
    r  b  r  g  y  g
    b  r  g  p  c  y)";

M3ReplayInfoData ReadReplay(const std::string& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  M3ReplayInfoData data;
  EXPECT_EQ(MetaData::LoadText(data, nullptr, text.str()), MetaIoError::NONE);
  return data;
}

TEST(UIM3, EveryChipHasItsViewInItsPlaceAfterATurn) {
  ShownLevel game(BOARD);
  UIM3& ui = game.Open();
  game.Swap({1, 2}, {1, 3});
  ASSERT_TRUE(game.StepUntilIdle());
  game.Step(1.1f);  // the last chips have come to rest
  EXPECT_EQ(ui.field->chips.size(), ui.m3->field->chips.size());
  for (const M3Chip* chip : ui.m3->field->chips) {
    const UIChip* view = ui.FindChip(chip);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Owner().transform.LocalPosition(), ui.M3ToUIPos(chip->pos()));
    EXPECT_EQ(view->sorting_offset_by_pos, 6 + 100 * chip->pos().y - chip->pos().x);
  }
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// A touch goes through the window's camera, the picture through the board's.
TEST(UIM3, TheBoardIsSeenWhereItIsTouched) {
  ShownLevel game(BOARD);
  UIM3& ui = game.Open();
  for (const auto& [width, height] : {std::pair{1334, 750}, std::pair{1000, 900}, std::pair{5120, 1440}}) {
    Screen::Get().Resize(width, height);
    game.Step(0.1f);
    const Camera& board = *ui.CameraGetRoot()->GetInChildren<Camera>();
    const Vec3 corner = ui.M3ToUIPos(M3Pos(5, 3));
    EXPECT_LT((board.WorldToViewport(corner) - UI::camera->WorldToViewport(corner)).XY().Length(), 0.001f) << width;
  }
  Screen::Get().Resize(1334, 750);
}

// However large the board and whatever the screen's shape: it fills the room between the panels, in its middle. Only a
// very small one leaves some free, or it would have huge pieces.
TEST(UIM3, TheBoardFillsItsRoom) {
  for (const auto& [columns, rows] : {std::pair{9, 7}, std::pair{9, 9}, std::pair{7, 7}, std::pair{4, 4}}) {
    std::string picture;
    for (int y = 0; y < rows; ++y)
      picture += "\n" + std::string(" r g b y c p r g b").substr(0, std::size_t(2 * columns));
    ShownLevel game(picture);
    UIM3& ui = game.Open();
    const auto& room = ui.Part("ui_safe_area/board_room").As<RectTransform>();
    for (const auto& [width, height] : {std::pair{1334, 750}, std::pair{1000, 900}, std::pair{2400, 800}}) {
      Screen::Get().Resize(width, height);
      game.Step(0.1f);
      const Vec3 low = ui.M3ToUIPos(-0.5f, float(rows) - 0.5f), high = ui.M3ToUIPos(float(columns) - 0.5f, -0.5f);
      const std::array<Vec3, 4> corners = room.WorldCorners();
      const Vec2 air = (corners[2] - high).XY();
      EXPECT_LT((air - (low - corners[0]).XY()).Length(), 0.02f) << width << ' ' << columns << ' ' << rows;
      const float least = std::min(air.x, air.y);
      EXPECT_TRUE(columns > 4 ? std::abs(least) < 0.02f : least > 0.02f) << least << ' ' << width << ' ' << columns;
    }
    ui.CloseSelfImmediately();
    EXPECT_EQ(UI::camera->GetLens(), Camera::Lens());
  }
  Screen::Get().Resize(1334, 750);
}

TEST(UIM3, TheBoardLooksTheSameWithAndWithoutItsTexture) {
  ShownLevel game(BOARD);
  game.conf.rules.background_images = {"m3/backgrounds/garden"};
  const UIM3& ui = game.Open();
  game.Step(1);
  for (int i = 0; i < 2; ++i) DrawPicture();  // then every piece has a drawing of its size
  const auto in_place = DrawPicture().pixels;
  ui.Part("m3_rt_plate/m3_render_texture").As<RawImage>().texture->Pixels().may_wait = false;
  const auto by_texture = DrawPicture().pixels;
  int different = 0;
  for (std::size_t i = 0; i < in_place.size(); ++i) different += in_place[i] != by_texture[i];
  EXPECT_LT(different, 100) << "a few are rounded otherwise";
}

// A piece that moved away from under a finger would be swapped.
TEST(UIM3, TheBoardStepsBackBelowTheBubbleButNotUnderAFinger) {
  std::string picture;
  for (int y = 0; y < 7; ++y) picture += y % 2 ? "\n r g b y c p r g b" : "\n y c p r g b y c p";
  ShownLevel game(picture);
  const UIM3& ui = game.Open();
  game.StepUntilIdle();
  game.Step(0.5f);
  const M3Pos pos(3, 0);
  const Vec2 usual = game.ScreenPoint(pos);
  game.Press(pos);
  UITutorialBubble::ShowText("");
  game.Step(1);
  EXPECT_EQ(game.ScreenPoint(pos), usual);
  game.Release();
  game.Step(0.15f);
  EXPECT_GT(usual.y - game.ScreenPoint(pos).y, 50);
  game.MoveTo(usual);
  Input::Get().PressButton();
  game.Step(0.2f);
  ASSERT_TRUE(ui.held_chip());
  EXPECT_EQ(ui.held_chip()->m3_chip->pos(), pos) << "nobody aims as fast as the board moves";
  game.Release();
  game.Step(1);
  const auto& speech = UI::Find<UITutorialBubble>()->Part("tutorial_anchor/tutorial_anim/plate_02").As<RectTransform>();
  EXPECT_LT(game.ScreenPoint(pos).y, UI::camera->WorldToScreen(speech.WorldCorners()[0]).y);
  UI::Close<UITutorialBubble>();
  game.Step(1);
  EXPECT_GT((game.ScreenPoint(pos) - usual).Length(), 50) << "the player is about to move";
  ui.m3->OnEvent(M3Event::NewTurn);
  game.Step(1.3f);
  EXPECT_LT((game.ScreenPoint(pos) - usual).Length(), 1);
}

TEST(UIChip, TakesEveryShiftOfItsDrawOrderBack) {
  ShownLevel game(BOARD);
  UIM3& ui = game.Open();
  UIChip& view = *ui.FindChip(M3Pos(2, 3));
  const auto* sprite = view.Owner().GetInChildren<SpriteRenderer>(Search::AlsoInactive);
  const int order = sprite->order;
  EXPECT_EQ(order, 6 + 300 - 2);
  view.ToFront();
  EXPECT_EQ(sprite->order, order + BoardLayers::CHIP_SWAP_ORDER_MODIFIER);
  view.ToBack();
  EXPECT_EQ(sprite->order, order);
  view.ToFront();
  ui.field->DestroyChip(view);
  EXPECT_EQ(sprite->order, 0);
  EXPECT_FALSE(view.Owner().Parent());
}

// A view's pictures lie as deep as their own orders and all the views that hold them say, and come out of it as they
// were.
TEST(UIChip, TakesAllThatItHoldsAlongInTheDrawOrder) {
  ShownLevel game(BOARD);
  const std::uint32_t stamp = game.conf.Add<M3ConfRider>(M3MarkerType::Elephant).id;
  game.conf.FindAs<M3ConfRider>(M3MarkerType::Elephant).prefab = "m3/pieces/stamp";
  UIM3& ui = game.Open();
  M3Chip* outer = ui.m3->assets->NewChip(KindOf(M3Chips::ice), 1);
  outer->child = ui.m3->assets->NewChip(KindOf(M3Chips::chain), 1);
  outer->child->child = ui.m3->assets->NewChip(KindOf(M3Chips::red), 1);
  ASSERT_TRUE(ui.m3->ReplaceAt({2, 3}, outer));
  ui.m3->SpawnRider(outer, ui.m3->assets->NewRider(stamp));

  UIChip& view = *ui.FindChip(outer);
  const auto order_of = [](const EntityRoot& part) {
    return part.Owner().GetInChildren<SpriteRenderer>(Search::AlsoInactive)->order;
  };
  const UIChip& inner = *view.child->child;
  const UIRider& rider = *view.rider;
  const int place = 6 + 300 - 2, inner_order = order_of(inner), rider_order = order_of(rider);
  EXPECT_EQ(inner_order, place + 2 * BoardLayers::CHILD_SORT_ORDER);
  ui.field->DestroyChip(view);
  EXPECT_EQ(order_of(inner), 0);
  EXPECT_EQ(order_of(rider), rider_order - place);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// No chip jumps: a fall is a quarter of a cell a frame at most.
TEST(UIM3, ChipsFallSmoothly) {
  ShownLevel game(BOARD);
  UIM3& ui = game.Open();
  game.Swap({1, 2}, {1, 3});
  std::map<const M3Chip*, Vec3> last;
  for (int frame = 0; frame < 120; ++frame) {
    game.Step();
    std::map<const M3Chip*, Vec3> now;
    for (const auto& view : ui.field->chips) now[view->m3_chip] = view->Owner().transform.LocalPosition();
    if (frame > 12)  // the swap itself is the script's
      for (const auto& [chip, place] : now)
        if (last.contains(chip)) {
          EXPECT_LT((place - last[chip]).Length(), 0.45f) << chip->ToString();
        }
    last = std::move(now);
  }
}

TEST(UIM3, EndsOnceWhenTheMovesRunOutAndGoesOnWithMore) {
  ShownLevel game(BOARD);
  game.level.turns_limit = 1;
  UIM3& ui = game.Open();
  int ends = 0;
  ui.OnEndGame = [&](bool is_win, std::int32_t reward, bool can_buy_moves) {
    ++ends;
    EXPECT_FALSE(is_win);
    EXPECT_EQ(reward, 5);
    EXPECT_TRUE(can_buy_moves);
  };
  ui.SaveReward(5);
  game.Swap({1, 2}, {1, 3});
  ASSERT_TRUE(game.StepUntil([&] { return ends > 0; }));
  EXPECT_TRUE(ui.m3->is_stopped());
  EXPECT_FALSE(ui.can_give_up);
  ui.EndGame({.is_win = false, .can_buy_moves = true});
  EXPECT_EQ(ends, 1);

  ui.PlayOn(5);
  game.Step(0.4f);
  EXPECT_TRUE(ui.m3->is_stopped());
  game.Step(0.2f);
  EXPECT_FALSE(ui.m3->is_stopped());
  EXPECT_TRUE(ui.can_give_up);
  EXPECT_EQ(ui.m3->turns_left(), 5);
}

TEST(UIM3, GoesOnWithMovesAlsoWhenTheBoostersBringNone) {
  ShownLevel game(BOARD);
  game.level.turns_limit = 1;
  UIM3& ui = game.Open();
  game.Swap({1, 2}, {1, 3});
  ASSERT_TRUE(game.StepUntil([&] { return ui.m3->is_stopped(); }));
  ui.PlayOn(std::vector<std::int32_t>{12345});
  game.Step(0.6f);
  EXPECT_EQ(ui.m3->turns_left(), 5);
  EXPECT_TRUE(ui.m3->IsInteractive() && ui.can_give_up);
}

TEST(UIM3, MayBeClosedByTheEndOfItsLevel) {
  ShownLevel game(BOARD);
  game.level.turns_limit = 1;
  UIM3& ui = game.Open();
  ui.OnEndGame = [&](bool, std::int32_t, bool) { ui.CloseSelfImmediately(); };
  game.Swap({1, 2}, {1, 3});
  ASSERT_TRUE(game.StepUntil([] { return !UIM3::active; }));
  game.Step(0.1f);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(UIM3, ATapSkipsTheVictoryOnceThatIsAllowed) {
  ShownLevel game(BOARD);
  game.level.fields[0].goals[0].amount = 3;
  UIM3& ui = game.Open();
  bool won = false;
  int complete = 0;
  ui.OnEndGame = [&](bool is_win, std::int32_t, bool) { won = is_win; };
  ui.OnGoalsComplete = [&] { ++complete; };
  game.Swap({1, 2}, {1, 3});
  ASSERT_TRUE(game.StepUntil([&] { return complete > 0; }));
  EXPECT_EQ(game.calls["before_win"], 1);
  EXPECT_FALSE(ui.game_phase);
  EXPECT_TRUE(ui.goals->IsCompleteView());
  game.Tap(M3Pos(0, 0));
  EXPECT_FALSE(won);
  ui.OnPlayAnimVictory();
  game.Tap(M3Pos(0, 0));
  EXPECT_TRUE(won);
  game.Step(0.5f);
  EXPECT_TRUE(ui.fields.empty());
}

// Ice bombs bring new ice after the last of it is gone.
TEST(UIM3, AGoalThatGrowsAgainLosesItsMark) {
  ShownLevel game(BOARD);
  UIM3::UIGoalsItem& item = *game.Open().goals->goals.front();
  item.goal->collected_num = item.goal->required_num;
  item.ChangeValue(0);
  EXPECT_TRUE(item.is_complete_view);
  item.goal->required_num += 2;
  item.ChangeValue(2);
  EXPECT_FALSE(item.is_complete_view);
  EXPECT_EQ(item.progress_tf->text, "2");
}

TEST(UIM3, FieldsLieWhereTheirTransitionsLeadAndTheLastZoneIsShownFirst) {
  ShownLevel game("r g b\n g b r");
  game.level.fields[0].next_transition = M3Dir::RIGHT;
  game.level.fields.push_back(game.level.fields[0]);
  game.level.fields[1].next_transition = M3Dir::DOWN;
  game.level.fields.push_back(game.level.fields[0]);
  M3ConfLevelFieldZone& left = game.level.fields[2].zones[0];
  left.width = 1;
  M3ConfLevelFieldZone right = left;
  right.pos.x = 1;
  right.width = 2;
  game.level.fields[2].zones.push_back(right);
  UIM3& ui = game.Open();
  EXPECT_EQ(ui.fields[1]->pos_offset, Vec3(24, 0, 100));
  EXPECT_EQ(ui.fields[2]->pos_offset, Vec3(24, -24, 100));
  EXPECT_EQ(UI::camera->Placement().Position().XY(), (Vec2{24 + 0.5f, -24}));
  EXPECT_EQ(ui.field, ui.fields[0]);
}

// Icons of another zone would lie under the panels.
TEST(UIM3, GeneratorsHaveTheirIconsInTheZoneThatIsPlayed) {
  ShownLevel game("r+ g+ b+");
  game.level.spawn_chances[0].icon = M3SpawnIcon::plate;
  M3ConfSpawnIcon& look = game.conf.rules.spawn_icons.emplace_back();
  look.type = M3SpawnIcon::plate;
  look.prefab = "m3/chutes/plate";
  auto& zones = game.level.fields[0].zones;
  zones.push_back(zones[0]);
  zones[0].width = 1;
  zones[1].pos.x = 1;
  zones[1].width = 2;
  const UIM3& ui = game.Open();
  const auto count_icons = [&] {
    return std::ranges::count_if(ui.field->spawners, [](const auto& icon) { return icon->Owner().IsActive(); });
  };
  EXPECT_EQ(count_icons(), 1);
  ui.m3->OnNextZoneSwitch(ui.m3->field->zones[1].get());
  EXPECT_EQ(count_icons(), 2);
}

TEST(UIM3, BarriersAndCurtainsHideWhatLiesWhollyBelow) {
  ShownLevel game(R"(
    r g b y c p
    g r y b p c
    r b g g y g)");
  M3ConfLevelBarrier& barrier = game.level.fields[0].barriers.emplace_back();
  barrier.type = M3Barriers::barrier;
  barrier.width = barrier.height = 2;
  barrier.goal_id = KindOf(M3Chips::red);
  barrier.goal_amount = 1;
  UIM3& ui = game.Open();
  const auto layer_at = [&](M3Pos pos) { return RenderLayerName(ui.FindChip(pos)->Owner().Layer()); };
  EXPECT_EQ(layer_at({1, 1}), "m3_hidden");
  EXPECT_EQ(layer_at({2, 1}), "m3");
  EXPECT_EQ(RenderLayerName(ui.FindChip(M3Pos(1, 1))->Owner().Child(0).Layer()), "m3_hidden");

  ui.FindChip(M3Pos(2, 1))->Owner().SetLayer(RenderLayer("UI"));  // as a script may do
  ui.m3->field->barriers[0]->goal->force_complete = true;
  game.Step();
  EXPECT_EQ(layer_at({1, 1}), "m3");
  EXPECT_EQ(layer_at({2, 1}), "UI");
}

TEST(UIM3, ShowsGoalsThatHaveNoPicture) {
  ShownLevel game("r g b\n g b r");
  game.conf.Add<M3ConfRider>(4712);  // riders need no layout
  game.level.fields[0].goals[0].id = 4712;
  M3ConfLevelBarrier& barrier = game.level.fields[0].barriers.emplace_back();
  barrier.type = M3Barriers::barrier;
  barrier.width = barrier.height = 1;
  barrier.goal_id = 4711;
  barrier.goal_amount = 1;
  EXPECT_EQ(game.Open().fields[0]->barriers.size(), 1u);
  EXPECT_EQ(game.ui->goals->goals.size(), 1u);
}

TEST(UIM3, AGoalOfTilesAloneShowsOne) {
  ShownLevel game("r g b");
  auto& look = game.conf.FindAs<M3ConfBlocker>(M3ChipsBlocker::stone_tiles);
  look.prefab.clear();
  look.tileset = "m3/honey";
  const Ref<Sprite> icon = UIM3::GetGoalSprite(look.id, game.conf, false);
  EXPECT_TRUE(icon);
}

TEST(UIM3, ShowsTheNextFieldByWhatLiesOnIt) {
  ShownLevel game("r g b\n g b r");
  game.level.fields.push_back(game.level.fields[0]);
  for (std::size_t i = 0; i < 2; ++i) {
    M3ConfLevelBarrier& barrier = game.level.fields[i].barriers.emplace_back();
    barrier.type = M3Barriers::barrier;
    barrier.pos.x = std::int32_t(i);
    barrier.width = barrier.height = 1;
    barrier.goal_id = KindOf(M3Chips::red);
    barrier.goal_amount = 1;
    barrier.goal_priority = std::int32_t(i) + 1;
  }
  UIM3& ui = game.Open();
  for (const Ref<UIChip>& view : ui.fields[1]->chips)
    EXPECT_EQ(RenderLayerName(view->Owner().Layer()) == "m3_hidden", view->m3_chip->pos() == M3Pos(1, 0));
  EXPECT_FALSE(ui.fields[1]->barriers[0]->animator->GetBool("initial_pin")) << "it is the first one there";
}

TEST(UIM3, PraisesATurnByTheHighestStepThatItsMatchesReach) {
  ShownLevel game("r g b");
  for (const std::uint32_t matches : {3, 5, 8}) {
    M3ConfComboFinalAccord& step = game.conf.rules.combo_final_accords.emplace_back();
    step.required_combo_value = matches;
    step.text.emplace_back()._t = std::to_string(matches);
  }
  const UIM3& ui = game.Open();
  const SceneObject& praise = Place(ui.Owner())["pivot/congratulation_txt"];
  for (const auto& [matches, said] : {std::pair{2, ""}, {6, "5"}, {2, "5"}, {9, "8"}}) {
    ui.m3->OnComboEnd(matches);
    game.Step();
    EXPECT_EQ(praise.Get<Label>()->text, said) << matches;
  }
  EXPECT_TRUE(praise.IsActiveSelf());
}

TEST(UIM3, ShowsCoversBlockersMatsAndWallsAndTakesThemAway) {
  ShownLevel game(R"(
    r+ gw b+  y  c+  p+
    g  r  ys  b~ p~  c
    r  b  rs' g  y~  g
    b  r  g   p  c   y)");
  UIM3& ui = game.Open();
  game.Step(0.5f);
  EXPECT_EQ(game.calls["spawn_blocker"], 2);
  EXPECT_EQ(ui.field->covers.size(), 1u);
  EXPECT_EQ(ui.field->blockers.size(), 2u);
  EXPECT_TRUE(ui.field->FindTilemapLink(M3Tilemap::mat)->tilemap->HasTile(3, 2));
  EXPECT_TRUE(ui.FindChip(M3Pos(2, 2))->child);
  game.Swap({1, 2}, {1, 3});
  ASSERT_TRUE(game.StepUntilIdle());
  EXPECT_EQ(ui.field->blockers.size(), ui.m3->field->cells.At({2, 1})->blocker ? 2u : 1u);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(UIM3, KeepsTheTileOfABlockerThatReplacesAnother) {
  ShownLevel game("r gs b");
  auto& look = game.conf.FindAs<M3ConfBlocker>(M3ChipsBlocker::stone_tiles);
  look.tilemap = M3Tilemap::honey;
  look.tileset = "m3/honey";
  UIM3& ui = game.Open();
  game.Step(0.5f);
  UIField::TilemapLink& link = *ui.field->FindTilemapLink(M3Tilemap::honey);
  const auto has_tile = [&] {
    const M3Pos tile = ui.field->M3ToTilePos({1, 0}, link);
    return link.tilemap->HasTile(tile.x + 1, tile.y - 1);
  };
  EXPECT_TRUE(has_tile());
  ui.m3->ReplaceBlockerAt({1, 0}, ui.m3->assets->NewBlocker(KindOf(M3ChipsBlocker::stone_tiles), 3),
                          M3HintDirection::LEFT);
  game.Step(0.5f);
  EXPECT_TRUE(has_tile());
}

TEST(UIM3, DrawsEachPieceWithItsOwnTiles) {
  ShownLevel game("r g r");
  for (const auto& [kind, tiles] : {std::pair{M3Chips::red, "m3/honey"}, {M3Chips::green, "m3/carpet"}}) {
    game.conf.Chip(kind).tilemap = M3Tilemap::jelly;
    game.conf.Chip(kind).tileset = tiles;
  }
  UIM3& ui = game.Open();
  const TileLayer& layer = *ui.field->FindTilemapLink(M3Tilemap::jelly)->tilemap;
  for (const auto& [x, tiles] : {std::pair{0, "honey"}, {1, "carpet"}, {2, "honey"}})
    EXPECT_EQ(layer.TileAt(x, 0)->Name(), tiles);
}

TEST(UIM3, HintsAfterFiveIdleSecondsAndStopsWithTheNextTouch) {
  ShownLevel game(BOARD);
  UIM3& ui = game.Open();
  game.Step(4.9f);
  EXPECT_FALSE(ui.ui_hint->IsShown());
  for (const auto& view : ui.field->chips)
    ui.springs.AddUniqueOffsetX(view->Owner(), ChipSprings::spring_gravity_move_chip__next);
  ASSERT_TRUE(game.StepUntil([&] { return ui.ui_hint->IsShown(); }, 0.5f));
  EXPECT_TRUE(ui.ui_hint->CanMatch());
  const M3ChipList hinted = ui.ui_hint->hint.chips;
  ASSERT_GE(hinted.size(), 3u);
  game.Step(0.3f);
  for (const M3Chip* chip : hinted) EXPECT_LT(ui.FindChip(chip)->Owner().transform.LocalScale().x, 0.95f);
  game.Tap(M3Pos(5, 0));
  game.Step(0.1f);
  EXPECT_FALSE(ui.ui_hint->IsShown());
  for (const M3Chip* chip : hinted) EXPECT_FLOAT_EQ(ui.FindChip(chip)->Owner().transform.LocalScale().x, 1);

  ui.ui_hint->ForcePlay({0, 0}, M3HintDirection::RIGHT, {ui.FindChip(M3Pos(0, 0))->m3_chip}, 0, false);
  game.Step();
  EXPECT_TRUE(ui.ui_hint->IsShown());
  ui.ui_hint->Clear(true);
  game.Step(6);
  EXPECT_FALSE(ui.ui_hint->IsShown());
}

TEST(UIM3, ABoardWhoseScriptsOnlyWaitCountsAsIdle) {
  ShownLevel game(BOARD);
  UIM3& ui = game.Open();
  ui.m3->AddTask(Script::Seq(MakeNode<SysScript::DelegateWaitWhile>([] { return true; })));
  game.Step(2.5f);
  EXPECT_TRUE(ui.IsAtRest());
}

TEST(UIM3, BeltsDrawTheirCornersAndRunTogether) {
  ShownLevel game("r g b\n g b r\n b r g");
  const M3Pos way[] = {{0, 0}, {1, 0}, {2, 0}, {2, 1}, {2, 2}, {1, 2}, {0, 2}, {0, 1}};
  for (std::size_t i = 0; i < std::size(way); ++i)
    for (M3ConfLevelCell& cell : game.level.fields[0].cells)
      if (M3Pos(cell.pos) == way[i]) {
        cell.chip_belt = M3Belts::generic;
        cell.chip_belt_next = way[(i + 1) % std::size(way)];
      }
  game.level.fields.push_back(game.level.fields[0]);
  UIM3& ui = game.Open();
  game.Step(0.5f);
  ASSERT_EQ(ui.field->belts.size(), 8u);
  const auto corner = [&](M3Pos pos) { return ui.FindBelt(pos)->corner; };
  EXPECT_EQ(corner({0, 0}), UIBelt::Corner::Regular);  // up, then right
  EXPECT_EQ(ui.FindBelt({2, 0})->corner_angle, 270);   // right, then down
  EXPECT_EQ(corner({1, 0}), UIBelt::Corner::None);
  for (const auto& field : ui.fields) {
    ui.field = field;
    ui.FindBelt({1, 0})->AnimateMovement();
    game.Step();
    game.Step();
    for (const auto& belt : field->belts) EXPECT_GT(belt->animation_timer, 0.7f);
  }
}

TEST(UIM3, KeepsTheLastGameInAFile) {
  ShownLevel game(BOARD);
  UIM3& ui = game.Open();
  game.Swap({1, 2}, {1, 3});
  const auto tick = ui.m3->tick_num();
  ui.CloseSelfImmediately();
  game.Step();
  game.Step();
  EXPECT_FALSE(UIM3::active);
  const M3ReplayInfoData replay = ReadReplay(UIM3::LAST_REPLAY_FILE());
  EXPECT_EQ(replay.max_tick_num, tick + 100);
  EXPECT_EQ(replay.level_number, 1234u);
}

int CountObjects(const SceneObject& object) {
  int count = 1;
  for (int i = 0; i < object.ChildCount(); ++i) count += CountObjects(object.Child(i));
  return count;
}

TEST(UIM3, ManyLevelsInARowLeaveNothingBehind) {
  ShownLevel game(BOARD);
  int after_first = 0;
  for (int level = 0; level < 12; ++level) {
    game.Open();
    game.Swap({1, 2}, {1, 3});
    game.Step(0.3f);
    game.ui->CloseSelfImmediately();
    game.Step(0.1f);
    int count = 0;
    for (const auto& scene : game.scenes.All())
      for (const auto& root : scene->Roots()) count += CountObjects(*root);
    if (level == 1) after_first = count;
    if (level > 1) {
      ASSERT_LE(count, after_first) << "after level " << level;
    }
  }
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(UIM3, MarksRideOnChipsAndAreCollected) {
  ShownLevel game(BOARD);
  game.conf.Add<M3ConfChip>(M3MarkerType::Elephant).prefab = "m3/chips/plate";
  UIM3& ui = game.Open();
  M3Chip& chip = *ui.FindChip(M3Pos(2, 2))->m3_chip;
  ui.m3->AddMarkerToChip(chip, M3MarkerType::Elephant, M3Chips::clear, true);
  SceneObject* marker = ui.FindChip(&chip)->Owner().Find("markers_container/Elephant");
  ASSERT_TRUE(marker);
  EXPECT_TRUE(marker->IsActive());
  ui.m3->RemoveMarkerFromChip(chip, M3MarkerType::Elephant, "");
  EXPECT_EQ(marker->Parent(), ui.items_holder.Get());
  const float height = marker->transform.Position().y;
  game.Step(0.6f);
  EXPECT_GT(marker->transform.Position().y, height + 0.3f);
  game.Step(0.3f);
  EXPECT_FALSE(marker->IsActive());
}

TEST(UIM3, AChipThatWasLeftWithAMarkComesBackWithout) {
  ShownLevel game(BOARD);
  game.conf.Add<M3ConfChip>(M3MarkerType::Elephant).prefab = "m3/chips/plate";
  UIM3& ui = game.Open();
  UIChip& view = *ui.FindChip(M3Pos(2, 2));
  ui.m3->AddMarkerToChip(*view.m3_chip, M3MarkerType::Elephant, M3Chips::clear, true);
  ui.field->DestroyChip(view);
  game.Step();
  const SceneObject& marks = *view.Owner().Find("markers_container");
  EXPECT_FALSE(marks.IsActiveSelf());
  EXPECT_EQ(marks.ChildCount(), 0);
}

// The mark that rose before lies in the pool.
TEST(UIM3, AQuestsMarkShowsItsOwnKindAlone) {
  ShownLevel game(BOARD);
  game.conf.Add<M3ConfChip>(M3MarkerType::DailyQuest).prefab = "m3/chips/daily_quest_marker";
  UIM3& ui = game.Open();
  M3Chip& chip = *ui.FindChip(M3Pos(2, 2))->m3_chip;
  for (const M3Chips kind : {M3Chips::blue, M3Chips::rocket, M3Chips::hbomb}) {  // the last has no picture there
    ui.m3->AddMarkerToChip(chip, M3MarkerType::DailyQuest, kind, true);
    const SceneObject& marker = *ui.FindChip(&chip)->Owner().Find("markers_container/DailyQuest");
    for (const M3Chips shown : {M3Chips::blue, M3Chips::rocket})
      EXPECT_EQ(marker.Find(KindName(KindOf(shown)))->IsActiveSelf(), shown == kind);
    ui.m3->RemoveMarkerFromChip(chip, M3MarkerType::DailyQuest, "+1");
    game.Step(1);
  }
}

// Honey reaches half a cell grid's tiles around each cell; neighbours share the outer ones.
TEST(UIField, ClearsHoneyBetweenTwoNeighbours) {
  ShownLevel game("r g b");
  UIM3& ui = game.Open();
  UIField::TilemapLink& honey = *ui.field->FindTilemapLink(M3Tilemap::honey);
  honey.rule_tile = TileSet::Load("m3/carpet");
  for (int x = 0; x < 3; ++x) honey.SetTile(ui.field->M3ToTilePos({x, 0}, honey));
  honey.DeleteTile(ui.field->M3ToTilePos({1, 0}, honey));
  const auto row = [&](int y) {
    std::string tiles;
    for (int x = 0; x <= 6; ++x) tiles += honey.tilemap->HasTile(x, y) ? '#' : '.';
    return tiles;
  };
  for (int y : {1, 0, -1}) EXPECT_EQ(row(y), "###.###");
}

}  // namespace
}  // namespace game
