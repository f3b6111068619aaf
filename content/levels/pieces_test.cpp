// The special pieces, on the levels that bring them.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/canvas/label.h"
#include "engine/drawing/tile_map.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/nodes/rocket_targeting.h"
#include "match3/sim/board/kinds.h"
#include "match3/view/ui_field.h"
#include "match3/view/ui_m3.h"
#include "records/progression/tutorials.h"
#include "records/shared/contextual_tutorials.h"
#include "testing/board/hint_player.h"
#include "testing/game/played_game.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr int TRAYS_LEVEL = 29;

std::set<M3Chip*> ChipsOf(const M3Sim& m3, M3Chips kind) {
  std::set<M3Chip*> chips;
  for (const M3Cell& cell : m3.field->all_cells())
    if (cell.chip && cell.chip->type() == KindOf(kind)) chips.insert(cell.chip);
  return chips;
}

TEST(Pieces, AnswerHitsByTheirRules) {
  using enum M3Chips;
  struct Case {
    const char* what;
    std::size_t level;
    M3Pos pos;
    std::string_view hits;  // r, y, g: a match of that colour on its left; B: a blast; H: a hammer
    M3Chips counted;
    int more;  // of these on the board
  };
  const Case cases[] = {
      {"a stack stands one hit", 31, {2, 2}, "r", plate, 0},
      {"and topples with the second", 31, {2, 2}, "rr", plate, 3},
      {"a match doesn't put a candle out", 32, {8, 5}, "r", candle, 0},
      {"a blast does", 32, {8, 5}, "B", candle, -1},
      {"a crystal grows again", 32, {3, 2}, "rrrrrr", crystalyzer, 0},
      {"a pillow sheds a feather a hit", 33, {2, 3}, "rr", feather, 2},
      {"a tray keeps the paint of other colours", 35, {1, 3}, "ryg", paint_tray_2x1, 0},
      {"a fan minds the colour", 36, {3, 4}, "yyy", fan_red, 0},
      {"and opens by its own", 36, {3, 4}, "rrr", fan_red, -1},
      {"a mirrored chain takes its twin along", 40, {0, 4}, "BB", chain_mirror, -2},
      {"and a hammer breaks them both", 40, {0, 4}, "H", chain_mirror, -2},
      {"birds leave in their order", 43, {2, 2}, "yrB", birds, 0},
      {"and the nest with the last", 43, {2, 2}, "ryB", birds, -1},
      {"a bow tugs at its neighbours alone", 44, {8, 3}, "r", bowknot, -2},
      {"a compass that points up ignores the left", 47, {2, 2}, "r", compass, 0},
      {"a bobbin winds its thread in", 48, {2, 4}, "rrrr", bobbin_line, -3},
      {"a bookcase stands one hit", 49, {1, 4}, "r", book, 0},
      {"and drops books with the second", 49, {1, 4}, "rr", book, 3},
      {"a shut music box ignores a match", 51, {5, 2}, "r", music_box, 0},
      {"and a blast breaks it", 51, {5, 2}, "B", music_box, -1},
  };
  PackedLevels packed;
  for (const Case& c : cases) {
    const auto m3 = packed.NewBoard(*packed.MainSequence().at(c.level - 1), 1);
    HintPlayer player(*m3, HintPlayer::Style::BestHint);
    player.Settle();
    const auto before = std::ssize(ChipsOf(*m3, c.counted));
    for (const char hit : c.hits) {
      if (hit == 'H') {
        m3->TryApplyBooster(Configs::ID("@m3/boosters/hammer"), c.pos, M3Pos::None);
      } else {
        const M3Chips source = hit == 'B' ? bbomb : hit == 'r' ? red : hit == 'y' ? yellow : green;
        m3->DamageAt(c.pos, hit == 'B' ? M3DamageType::BOMB_DIRECT : M3DamageType::COLLATERAL_MATCH, c.pos.to_left(),
                     KindOf(source));
      }
      for (int tick = 0; tick < 40; ++tick) m3->Tick();
      player.Settle();
    }
    EXPECT_EQ(std::ssize(ChipsOf(*m3, c.counted)) - before, c.more) << c.what;
  }
}

// A narrow field comes before that of the golden chains.
TEST(Pieces, HaveTheirTwinsInLaterFields) {
  constexpr std::size_t CHAINS_LEVEL = 40;
  PackedLevels packed;
  M3ConfLevel level = *packed.MainSequence().at(CHAINS_LEVEL - 1);
  M3ConfLevelField first = packed.MainSequence().front()->fields[0];
  ASSERT_NE(first.width, level.fields[0].width);
  first.goals.resize(1);
  level.fields.insert(level.fields.begin(), first);
  const auto m3 = packed.NewBoard(level, 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  for (int i = 0; i < first.goals[0].amount; ++i)
    m3->GoalEvent(first.goals[0].type, first.goals[0].id, {0, 0}, M3GoalAnimType::SIMPLE, nullptr);
  player.Settle();
  const auto chains = ChipsOf(*m3, M3Chips::chain_mirror).size();
  ASSERT_GT(chains, 0u);
  m3->TryApplyBooster(Configs::ID("@m3/boosters/hammer"), {0, 4}, M3Pos::None);
  player.Settle();
  EXPECT_EQ(ChipsOf(*m3, M3Chips::chain_mirror).size(), chains - 2);
}

TEST(Pieces, LeaveNoThreadWithoutASpool) {
  constexpr std::size_t BOBBINS_LEVEL = 48;
  PackedLevels packed;
  M3ConfLevel level = *packed.MainSequence().at(BOBBINS_LEVEL - 1);
  for (M3ConfLevelCell& cell : level.fields[0].cells) cell.chip_health = 1;
  const auto m3 = packed.NewBoard(level, 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  for (const M3Chip* const spool : ChipsOf(*m3, M3Chips::bobbin)) {
    m3->DamageAt(spool->pos(), M3DamageType::BOMB_DIRECT);
    player.Settle();
  }
  EXPECT_TRUE(m3->is_win);
  for (const M3Chips kind : {M3Chips::bobbin, M3Chips::bobbin_line}) EXPECT_TRUE(ChipsOf(*m3, kind).empty());
}

// An umbrella that has just come out of its box can't be hit yet.
TEST(Pieces, ShootOnceTheyHaveComeToRest) {
  constexpr std::size_t UMBRELLAS_LEVEL = 45;
  PackedLevels packed;
  const auto m3 = packed.NewBoard(*packed.MainSequence().at(UMBRELLAS_LEVEL - 1), 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  M3Chip* const umbrella = *ChipsOf(*m3, M3Chips::umbrella_blue).begin();
  umbrella->spawn_sequence_ticks = 10;
  for (int chips = 0; chips < 20; ++chips)
    m3->GoalEvent(M3GoalType::REMOVE, KindOf(M3Chips::blue), {3, 3}, M3GoalAnimType::SIMPLE, nullptr);
  player.Settle();
  EXPECT_TRUE(ChipsOf(*m3, M3Chips::umbrella_blue).empty());
}

TEST(Pieces, AreHitByAHammerAlsoWithoutAWindow) {
  PackedLevels packed;
  const auto m3 = packed.NewBoard(*packed.MainSequence().at(TRAYS_LEVEL - 1), 1);
  HintPlayer(*m3, HintPlayer::Style::BestHint).Settle();
  const M3Chip* tray = *ChipsOf(*m3, M3Chips::tray).begin();
  EXPECT_TRUE(m3->TryApplyBooster(Configs::ID("@m3/boosters/hammer"), tray->pos(), M3Pos::None));
  EXPECT_EQ(tray->life, 0);
}

TEST(Pieces, DontBurstInAGlove) {
  PackedLevels packed;
  const auto m3 = packed.NewBoard(*packed.MainSequence().front(), 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  const M3Pos pos(3, 3), beside(4, 3);
  M3Chip *const first = m3->field->cells.At(pos)->chip, *const second = m3->field->cells.At(beside)->chip;
  ASSERT_TRUE(m3->TryApplyBooster(Configs::ID("@m3/boosters/glove"), pos, beside));
  for (int tick = 0; tick < 2; ++tick) m3->Tick();
  for (const M3Pos hit : {pos, beside}) m3->DamageAt(hit, M3DamageType::BOMB_DIRECT);
  for (int tick = 0; tick < 5; ++tick) m3->Tick();
  EXPECT_EQ(first->pos(), beside);
  EXPECT_EQ(second->pos(), pos);
}

TEST(Pieces, StayWholeBesideAChipThatAHammerCantHit) {
  constexpr std::size_t ZONES_LEVEL = 34;
  PackedLevels packed;
  const auto m3 = packed.NewBoard(*packed.MainSequence().at(ZONES_LEVEL - 1), 1);
  HintPlayer(*m3, HintPlayer::Style::BestHint).Settle();
  const M3Chip* box = m3->field->cells.At({5, 5})->chip;
  const M3Pos next_zone = box->pos().to_right();
  EXPECT_FALSE(m3->TryApplyBooster(Configs::ID("@m3/boosters/hammer"), next_zone, M3Pos::None));
  EXPECT_EQ(box->life, 1);
}

// A level may say how many bombs its gifts have together.
TEST(Pieces, BurstAlsoWhenNothingIsLeftToRelease) {
  constexpr std::size_t GIFTS_LEVEL = 25;
  PackedLevels packed;
  M3ConfLevel level = *packed.MainSequence().at(GIFTS_LEVEL - 1);
  for (M3ConfLevelSpawnChance& chance : level.spawn_chances) chance.max_to_spawn = chance.spawner_id == 1 ? 0 : 1;
  const auto m3 = packed.NewBoard(level, 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  while (!ChipsOf(*m3, M3Chips::gift).empty()) {
    const M3Chip* const gift = *ChipsOf(*m3, M3Chips::gift).begin();
    ASSERT_TRUE(m3->TryApplyBooster(Configs::ID("@m3/boosters/hammer"), gift->pos(), M3Pos::None));
    player.Settle();
  }
}

// Books come in threes, and the level asks for all of them.
TEST(Pieces, LandAlsoWhereASledgehammerIsUsedMeanwhile) {
  constexpr std::size_t BOOKCASES_LEVEL = 49;
  PackedLevels packed;
  const auto m3 = packed.NewBoard(*packed.MainSequence().at(BOOKCASES_LEVEL - 1), 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  const M3Chip* const bookcase = *ChipsOf(*m3, M3Chips::bookcase).begin();
  for (int hit = 0; hit < 2; ++hit) {
    player.Settle();
    m3->DamageAt(bookcase->pos(), M3DamageType::BOMB_DIRECT);
  }
  m3->Tick();
  const auto target = std::ranges::find_if(m3->field->chips, [](const M3Chip* chip) { return chip->block > 0; });
  ASSERT_NE(target, m3->field->chips.end());
  const M3Pos landing = (*target)->pos(), end_of_row(landing.x < 4 ? 7 : 0, landing.y);
  EXPECT_TRUE(m3->TryApplyBooster(Configs::ID("@m3/boosters/sledgehammer"), end_of_row, M3Pos::None));
  player.Settle();
  const int collected = m3->goals.Find(M3GoalType::REMOVE, KindOf(M3Chips::book))->collected_num;
  EXPECT_EQ((std::ssize(ChipsOf(*m3, M3Chips::book)) + collected) % 3, 0);
}

TEST(Pieces, AreNotAskedForWhatTheyHoldInAZoneThatIsDone) {
  PackedLevels packed;
  M3ConfLevel level = *packed.MainSequence().at(TRAYS_LEVEL - 1);
  M3ConfLevelField& field = level.fields[0];
  M3ConfLevelFieldZone left = field.zones[0], right = left;
  left.width = right.pos.x = field.width / 2;
  right.width = field.width - left.width;
  M3ConfLevelGoal& red = left.goals.emplace_back();
  red.id = KindOf(M3Chips::red);
  red.amount = 1;
  field.zones = {left, right};
  const auto m3 = packed.NewBoard(level, 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  m3->GoalEvent(M3GoalType::REMOVE, red.id, {0, 0}, M3GoalAnimType::SIMPLE, nullptr);
  player.Settle();
  ASSERT_EQ(m3->field->curr_zone_idx, 1);
  int held = 0;
  for (const M3Chip* const tray : ChipsOf(*m3, M3Chips::tray)) held += m3->IsInActiveZone(tray->pos()) ? tray->life : 0;
  EXPECT_EQ(m3->goals.Find(M3GoalType::REMOVE_ALL, KindOf(M3GoalTags::coil))->reminder_num(), held);
}

TEST(Pieces, AskForNoMoreThanTheyCanGive) {
  PackedLevels packed;
  const struct {
    std::size_t level;
    M3GoalTags goal;
    int held, asked_for;
  } cases[] = {{35, M3GoalTags::paint, 8, 3 + 3 + 5 + 5}, {46, M3GoalTags::cookie, 8, 2 + 2}};
  for (const auto& c : cases) {
    M3ConfLevel level = *packed.MainSequence().at(c.level - 1);
    for (M3ConfLevelSpecifics& piece : level.specifics) {
      if (piece.type == M3LevelSpecificsType::SetSettingsPaintTray) piece.sparams.resize(3 + c.held, piece.sparams[3]);
      if (piece.type == M3LevelSpecificsType::SetSettingsCookiesJar) piece.sparams[3] = c.held;
    }
    EXPECT_EQ(packed.NewBoard(level, 1)->goals.Find(M3GoalType::REMOVE_ALL, KindOf(c.goal))->required_num, c.asked_for);
  }
}

// A disarmed ice bomb may have had many turns left.
TEST(Pieces, CountForGoalsOfEveryKindHoweverManyLivesTheyHad) {
  constexpr std::size_t ICE_BOMBS_LEVEL = 50;
  PackedLevels packed;
  const auto m3 = packed.NewBoard(*packed.MainSequence().at(ICE_BOMBS_LEVEL - 1), 1);
  HintPlayer(*m3, HintPlayer::Style::BestHint).Settle();
  std::map<M3GoalType, int> counted;
  m3->DeclareOnEventGoalHandler([&](M3GoalType type, std::uint32_t kind, M3Pos, M3GoalAnimType, M3ICellObject*) {
    if (kind == KindOf(M3Chips::icebomb1_red)) ++counted[type];
  });
  M3Chip& bomb = **ChipsOf(*m3, M3Chips::icebomb1_red).begin();
  ASSERT_GT(bomb.life, 1);
  m3->DamageAt(bomb.pos(), M3DamageType::BOMB_DIRECT);
  m3->Tick();
  EXPECT_EQ(counted[M3GoalType::REMOVE], 1);
  EXPECT_EQ(counted[M3GoalType::REMOVE_ALL], 1);
}

TEST(Pieces, WaitForWhatIsStillBehindBoards) {
  constexpr std::size_t CAT_LEVEL = 39;
  PackedLevels packed;
  M3ConfLevel level = *packed.MainSequence().at(CAT_LEVEL - 1);
  M3ConfLevelBarrier& boards = level.fields[0].barriers.emplace_back();
  boards.type = M3Barriers::barrier;
  boards.pos = (*ChipsOf(*packed.NewBoard(level, 1), M3Chips::cat_end).begin())->pos();
  boards.width = boards.height = 1;
  boards.goal_id = KindOf(M3Chips::red);
  boards.goal_amount = 99;
  const auto m3 = packed.NewBoard(level, 1);
  HintPlayer player(*m3, HintPlayer::Style::BestHint);
  player.Settle();
  ASSERT_EQ(m3->field->cells.At(boards.pos)->chip->type(), KindOf(M3Chips::cat_end));
  for (int paws = 0; paws < 40; ++paws)
    m3->GoalEvent(M3GoalType::REMOVE, KindOf(M3Chips::cat_red), {0, 0}, M3GoalAnimType::SIMPLE, nullptr);
  player.Settle();
  EXPECT_EQ(ChipsOf(*m3, M3Chips::cat).size(), 1u) << "the cat is gone, and its basket can't be reached any more";
}

TEST(Pieces, DrawOneRocketHoweverLargeTheyAre) {
  PackedLevels packed;
  for (std::int32_t seed = 1; seed <= 10; ++seed) {
    const auto m3 = packed.NewBoard(*packed.MainSequence().at(TRAYS_LEVEL - 1), seed);
    HintPlayer(*m3, HintPlayer::Style::BestHint).Settle();
    std::set<M3Chip*> targets;
    for (const std::uint32_t mark : {1u, 2u}) {
      M3Cell& cell = *M3RocketTargeting(*m3, {0, 0}, false).FindTarget();
      cell.AddMark(mark);
      targets.insert(cell.chip);
    }
    EXPECT_EQ(targets, ChipsOf(*m3, M3Chips::tray));
  }
}

// Only their scripts know how many coils the trays hold.
TEST(Pieces, AreCountedForTheWindowBeforeTheLevel) {
  PlayedGame game({.level = TRAYS_LEVEL, .knows_everything = true});
  game.ComeHome();
  game.Press("play_btn");
  const Place goals = game.Await<UIM3LevelDescription>().Part("pivot/goals_horizontal_panel");
  ASSERT_TRUE(goals->GetInChildren<Label>());
  EXPECT_EQ(goals->GetInChildren<Label>()->text, "12");
}

bool IsBright(M3Pos pos) {
  UIField& field = *UIM3::active->field;
  const UIField::TilemapLink& mask = *field.FindTilemapLink(M3Tilemap::tutorial);
  const M3Pos tile = field.M3ToTilePos(pos, mask);
  return mask.tilemap->HasTile(tile.x, tile.y);
}

TEST(Pieces, AreExplainedOnTheLevelThatBringsThem) {
  constexpr int FIRST = 22;
  PlayedGame game({.level = FIRST});
  game.SkipBonusLevels();
  LevelSequence& levels = *G::self->m3_levels->FindMainSequence();
  for (const auto& lesson : G::self->conf->Get<ConfContextualTutorials>("@tutorial/contextual").m3_tutorials) {
    if (lesson.tutorial_id == G::self->conf->Get<ProtoTutorial>("@tutorials/letters").id) break;
    G::self->tutorial->SetTutorialState(lesson.tutorial_id, EnumTutorialState::Complete);  // from the earlier levels
  }
  std::set<std::string> heard;
  for (int level = FIRST; level <= game.LevelsCount(); ++level) {
    levels.SetLevel(level - 1);
    game.OpenLevel();
    const auto says_something_new = [&] {
      const auto* bubble = UI::Find<UITutorialBubble>();
      if (!bubble) return false;
      if (heard.insert(bubble->text).second) return true;
      game.Tap("goals_list");  // a lesson that was left is told again
      return false;
    };
    EXPECT_TRUE(game.StepUntil(says_something_new, 10)) << "level " << level;
    for (const M3Cell& cell : UIM3::active->m3->field->all_cells())
      EXPECT_FALSE(cell.barrier && IsBright(cell.pos)) << "level " << level << " points at what nobody sees";
    UIM3::active->UserGiveUp();
  }
}

}  // namespace
}  // namespace game
