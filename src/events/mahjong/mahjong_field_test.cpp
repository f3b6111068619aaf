/*
 * Plays whole levels without a window, through the sequence manager, its storage and the turns
 * logic. DrawnMahjong builds the configs in memory, stands in for the window's listeners and
 * records what they hear: shuffles, refused turns and rewards. Its Field calls Update right after
 * each change, so a touch in a test has run its full course when OnSelect returns. Small drawn
 * levels check single rules with exact tiles, while random ones check that play never gets stuck
 * and that each reward is paid once.
 */
#include "events/mahjong/mahjong_field.h"

#include <gtest/gtest.h>

#include "core/coding/stream.h"
#include "engine/base/random.h"
#include "engine/device/preferences.h"
#include "events/mahjong/mahjong_level_sequence.h"
#include "events/mahjong/mahjong_level_sequence_manager.h"
#include "events/mahjong/mahjong_level_storage.h"
#include "events/mahjong/mahjong_turns.h"
#include "progression/inventory/inventory.h"
#include "records/events/mahjong_field.h"
#include "records/save/state.h"
#include "save/config_bundle.h"

namespace game {
namespace {

constexpr std::uint32_t TURN = 55;
constexpr auto TAG = EnumMahjongFieldTag::Mahjong03Winter23;

// Levels in text: one picture a layer, a sign at the upper left half tile of each tile. Letters are suits, "*" is a
// bonus, "#" a box, which is four half tiles wide, "-" a tile that is gone.
class DrawnMahjong {
 public:
  explicit DrawnMahjong(const std::vector<std::string>& layers) : DrawnMahjong() {
    ConfMahjongField level;
    // Layers are numbered from 1, and the first picture is the lowest.
    for (std::size_t layer = 0; layer < layers.size(); ++layer) AddLayer(level, std::int32_t(layer) + 1, layers[layer]);
    bundle.Add("@level", level);
    Start({"@level"}, false);
    // The suits are written before Field is first asked for, and the flag makes CreateTiles
    // restore them; otherwise the game would deal suits of its own over the drawing.
    auto& storage = manager->GetOrCreateLevelSequenceState(TAG);
    for (std::size_t i = 0; i < suits.size(); ++i) storage.SetTileSuit(std::int32_t(i), suits[i]);
    storage.current_level_has_suits = true;
  }

  // No suits are written here, so the game deals these levels itself.
  DrawnMahjong(std::vector<ConfMahjongField> levels, bool periodic) : DrawnMahjong() {
    std::vector<std::string> names;
    for (ConfMahjongField& level : levels) {
      names.push_back("@level" + std::to_string(names.size()));
      bundle.Add(names.back(), level);
    }
    Start(names, periodic);
  }

  // Restart hands what the save keeps to a new manager.
  void Restart() {
    // On the first call there is no manager yet, and the new one loads an empty state. Inventory,
    // counters and rewards belong to the game object and live on.
    DataGame state;
    if (manager) manager->Save(state);
    manager = std::make_unique<MahjongLevelSequenceManager>(configs);
    manager->Load(state);
    field = nullptr;
  }

  MahjongLevelSequence& sequence() { return manager->GetLevelSequence(Configs::ID("@sequence")); }

  // Field is the level as the window shows it: what a listener would animate is over at once.
  MahjongField& Field() {
    // The field is kept until Restart, even when its level is complete, so a test that wants the
    // next level has to restart first. This also keeps the listeners from being added twice.
    if (field) return *field;
    field = sequence().GetCurrentField();
    field->SetTurnsLogic(&turns);
    field->OnMerged.Add([this](auto&, auto&) { field->Update(); });
    const auto paid = [this](auto&, const auto& done) {
      // The reward is paid before Update, which may end the level.
      done();
      field->Update();
    };
    field->OnBox.Add(paid);
    field->OnBonus.Add([paid](auto& tile, auto&, const auto& done) { paid(tile, done); });
    // Here done is the Update made by CheckForShuffle, so it runs inside the Update that found no
    // move.
    field->OnShuffle.Add([this](const auto& done) { ++shuffles, done(); });
    field->OnShuffleRepartition.Add([this](const auto& done) { ++repartitions, done(); });
    field->OnBonusReceived.Add([this](std::int32_t reward) { rewards.push_back(reward); });
    // The 100 tells boxes from bonuses in one list: the first box is 100, the first bonus 0.
    field->OnBoxReceived.Add([this](std::int32_t reward) { rewards.push_back(100 + reward); });
    field->OnNotEnoughTurns.Add([this] { ++refusals; });
    return *field;
  }
  MahjongTile& At(std::size_t index) { return Field().GetTiles().at(index); }

  std::string FreeTiles() {
    std::string free;
    for (const MahjongTile& tile : Field().GetTiles())
      if (tile.IsActive() && Field().IsFree(tile, MahjongState::Active)) free += std::to_string(tile.index) + " ";
    return free;
  }

  Inventory inventory;
  // Built from inventory, so it has to be declared after it.
  MahjongFieldTurnsLogic turns{inventory, TURN};
  int shuffles = 0, repartitions = 0, refusals = 0;
  std::vector<std::int32_t> rewards;
  Configs configs;

 private:
  DrawnMahjong() {
    ConfMahjong common;
    // Ids 1 to 6 are the letters a to f; a later letter is a suit that the game does not know.
    for (std::int32_t id = 1; id <= 6; ++id) common.common_suits.emplace_back().id = id;
    auto& bonus = common.common_suits.emplace_back();
    bonus.id = MahjongField::BONUS_SUID_IT;
    bonus.is_bonus = true;
    auto& box = common.common_suits.emplace_back();
    box.id = MahjongField::BOX_SUID_IT;
    box.is_box = true;
    bundle.Add("@gvnt/mahjong", common);
    inventory.Add(TURN, 1000);
    Preferences::Get().DeleteAll();  // a hint may be lit there
  }
  void AddLayer(ConfMahjongField& level, std::int32_t layer, const std::string& picture) {
    std::int32_t x = 0, y = 0;
    for (const char sign : picture) {
      if (sign == '\n') {
        x = 0;
        ++y;
        continue;
      }
      if (sign != '.') {
        ConfMahjongSlot& slot = level.slots.emplace_back();
        slot.layer = layer;
        slot.x = x;
        slot.y = y;
        slot.bonus = sign == '*';
        slot.box = sign == '#';
        // Suits are pushed in step with the slots, through all layers, so that their places match
        // the tiles' indexes. The letter c becomes 3, and 0 makes the tile a merged one.
        suits.push_back(std::uint16_t(slot.bonus    ? MahjongField::BONUS_SUID_IT
                                      : slot.box    ? MahjongField::BOX_SUID_IT
                                      : sign == '-' ? 0
                                                    : sign - 'a' + 1));
      }
      ++x;
    }
    // Each reward equals its own position, so the list of rewards shows which positions were paid.
    level.tile_bonuses = {0, 1, 2};
    level.tile_boxes = {0, 1, 2};
    level.rseeds = {7};
  }
  void Start(const std::vector<std::string>& levels, bool periodic) {
    ConfMahjongFieldSequence conf;
    conf.tag = TAG;
    conf.periodic = periodic;
    for (const std::string& level : levels) conf.levels.emplace_back().id = Configs::ID(level);
    // The bundle must be complete before it is written out and loaded, and the manager that
    // Restart makes needs the loaded configs.
    bundle.Add("@sequence", conf);
    configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
    Restart();
  }

  ConfigBundle bundle;
  std::vector<std::uint16_t> suits;
  std::unique_ptr<MahjongLevelSequenceManager> manager;
  std::shared_ptr<MahjongField> field;
};

// In the third case the upper tile lies at x 1 and covers the halves 1 and 2, so it closes both a
// and b. Of the rest c has neighbours on both sides, and d is open on the right.
TEST(MahjongField, ATileIsFreeWithASideAndItsTopOpen) {
  const struct {
    const char* why;
    std::vector<std::string> layers;
    const char* free;
  } cases[] = {
      {"a row has two ends", {"a.b.c"}, "0 2 "},
      {"a gap opens it", {"a.b...c.d.e"}, "0 1 2 4 "},
      {"half a tile on top is enough", {"a.b.c.d", ".a"}, "3 4 "},
      {"half a neighbour on each side", {"a\n..b.c\n\n..d"}, "0 2 3 "},
      {"one side blocked above, the other below", {"a\n..b.\n....c"}, "0 2 "},
      {"a box covers sixteen half tiles", {"a.b.c.d\n\na.b.c.d", "..#"}, "0 3 4 7 8 "},
  };
  for (const auto& one : cases) EXPECT_EQ(DrawnMahjong(one.layers).FreeTiles(), one.free) << one.why;
}

TEST(MahjongField, APairCostsATurnAndAMistakeNothing) {
  DrawnMahjong game({"a.b.a\n\nb.c.c"});
  // A single turn, so that the second pair is refused.
  game.inventory.SetTotalAmount(TURN, 1);
  std::string heard;
  for (MahjongTile& tile : game.Field().GetTiles()) {
    tile.OnSelect.Add([&](bool is_on) { heard += std::to_string(tile.index) + (is_on ? "+" : "-"); });
    tile.OnMistake.Add([&] { heard += std::to_string(tile.index) + "!"; });
  }
  const auto tap = [&](std::size_t index) {
    heard.clear();
    game.Field().OnSelect(game.At(index));
    return heard;
  };
  EXPECT_EQ(tap(0), "0+");
  EXPECT_EQ(tap(0), "0-");
  EXPECT_EQ(tap(0), "0+");
  // The order matters: the old tile is let go, the new one is selected, and only then does the old
  // one show the mistake.
  EXPECT_EQ(tap(3), "0-3+0!");
  EXPECT_EQ(tap(2), "3-2+3!");
  // Tile 2 was selected, so this makes the pair. Only the second tile is heard, as the first is
  // not deselected.
  EXPECT_EQ(tap(0), "0+");
  EXPECT_EQ(game.inventory.GetTotalAmount(TURN), 0);
  EXPECT_EQ(game.FreeTiles(), "1 3 5 ");
  tap(1);
  EXPECT_EQ(tap(3), "1-") << "no turn is left";
  EXPECT_EQ(game.refusals, 1);
  game.Field().SetTutorialMode(true);
  tap(1);
  EXPECT_EQ(tap(1), "") << "a lesson's tile stays selected";
}

TEST(MahjongField, HintsAtBoxesThenBonusesThenTheFirstSuit) {
  DrawnMahjong game({"b...b...a...a\n\n*...*...#"});
  std::string heard;
  for (MahjongTile& tile : game.Field().GetTiles())
    tile.OnHint.Add([&](bool is_on) { heard += std::to_string(tile.index) + (is_on ? "+" : "-"); });
  const auto hint = [&] {
    heard.clear();
    EXPECT_TRUE(game.Field().CanActivateHint());
    game.Field().ActivateNewHint();
    EXPECT_FALSE(game.Field().CanActivateHint());
    return heard;
  };
  const auto take = [&](std::initializer_list<std::size_t> indexes) {
    for (const std::size_t index : indexes) game.Field().OnSelect(game.At(index));
  };
  // A box is both tiles of its hint, so it is lit twice.
  EXPECT_EQ(hint(), "6+6+");
  take({6});
  EXPECT_EQ(hint(), "4+5+");
  take({0, 1});
  EXPECT_FALSE(game.Field().CanActivateHint()) << "another pair leaves the hint";
  heard.clear();
  // A selected tile puts out its own hint light, while its partner stays lit.
  take({4});
  EXPECT_EQ(heard, "4-");
  take({5});
  EXPECT_EQ(hint(), "2+3+");
  EXPECT_EQ(game.rewards, (std::vector<std::int32_t>{100, 0}));
}

TEST(MahjongField, ABoxLeavesTheHintAsItWas) {
  DrawnMahjong game({"a...a...b...#", "............b"});
  std::string lit = ".....";
  for (MahjongTile& tile : game.Field().GetTiles())
    tile.OnHint.Add([&](bool is_on) { lit[std::size_t(tile.index)] = is_on ? '+' : '.'; });
  game.Field().ActivateNewHint();
  // Tiles 2 and 4 go first because 4 lies on the box. Then 0 is selected, which puts out its
  // light, and opening the box takes the selection away, so the light has to come back.
  for (const std::size_t index : {2, 4, 0, 3}) game.Field().OnSelect(game.At(index));
  EXPECT_EQ(lit, "++...");
}

TEST(MahjongField, AHintThatWasPaidForOutlivesARestart) {
  DrawnMahjong game({"a...b...b...a\n\nc...c"});
  game.Field().ActivateNewHint();
  game.Restart();
  EXPECT_FALSE(game.Field().CanActivateHint());
  // Taking the hinted pair writes 0 to the preferences, so the next restart lights nothing.
  for (const std::size_t index : {0, 3}) game.Field().OnSelect(game.At(index));
  game.Restart();
  EXPECT_TRUE(game.Field().CanActivateHint()) << "it has served";
}

TEST(MahjongField, EveryBonusPairPaysOnceWhateverHappensBetween) {
  const std::vector<std::string> layers = {"a...a...b...b\n\n*...*...*...*...*...*"};
  DrawnMahjong game(layers);
  const auto take = [&](std::size_t one, std::size_t other) {
    game.Field().OnSelect(game.At(one));
    game.Field().OnSelect(game.At(other));
  };
  // Of 6 bonuses 4 are left, so 2 / 2 - 1 = 0 is paid. The restarts make the merged tiles forget
  // that they were bonuses, and the count must still go on to 1 and 2.
  take(4, 5);
  game.Restart();
  take(6, 7);
  game.Restart();
  take(8, 9);
  EXPECT_EQ(game.rewards, (std::vector<std::int32_t>{0, 1, 2}));
}

TEST(MahjongField, FindsAWayOnAtADeadEnd) {
  const struct {
    const char* why;
    std::vector<std::string> layers;
    int shuffles, repartitions;
  } cases[] = {
      {"other places help", {"a.b.a.b"}, 1, 0},
      {"one on top of the other", {"a...-", "a"}, 0, 1},
      {"two bonuses in a tower", {"*...b", "*...b"}, 0, 1},
      {"a tile that has lost its partner", {"a...b...b"}, 0, 0},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.why);
    DrawnMahjong game(one.layers);
    // A drawn level is restored as it is, so it takes an Update to notice the dead end.
    game.Field().Update();
    EXPECT_EQ(game.shuffles, one.shuffles);
    EXPECT_EQ(game.repartitions, one.repartitions);
    for (int moves = 0; moves < 10 && !game.Field().IsLevelComplete(); ++moves) {
      ASSERT_FALSE(game.Field().NoMovies());
      // Copied, because opening a box rebuilds available_hints before the move is looked at again.
      const MahjongHint move = game.Field().available_hints.front();
      game.Field().OnSelect(*move.tile_1);
      if (!move.tile_1->is_box) game.Field().OnSelect(*move.tile_2);
    }
    EXPECT_TRUE(game.Field().IsLevelComplete());
  }
}

TEST(MahjongField, IsDealtAnewWhenItsSuitsAreNoMore) {
  // The letter z gives 26, which no suit has, so RestoreSuits fails and the level is dealt.
  DrawnMahjong game({"a...z...z...a"});
  EXPECT_TRUE(game.Field().is_first_start_level);
  EXPECT_FALSE(game.Field().NoMovies());
}

// A pyramid with bonuses, some of its tiles half a tile off, and with boxes on its top or below it.
ConfMahjongField RandomLevel(Random& random) {
  ConfMahjongField level;
  const auto add = [&](std::int32_t layer, std::int32_t x, std::int32_t y) -> ConfMahjongSlot& {
    ConfMahjongSlot& slot = level.slots.emplace_back();
    slot.layer = layer;
    slot.x = x;
    slot.y = y;
    return slot;
  };
  const std::int32_t width = random.Range(3, 8), height = random.Range(3, 7), layers = random.Range(1, 5);
  // Each layer starts one tile further in and may end earlier: with height 6, layer 3 has the rows
  // 2 to 4.
  for (std::int32_t layer = 1; layer <= layers; ++layer)
    for (std::int32_t y = layer - 1; y < height - layer / 2; ++y)
      for (std::int32_t x = layer - 1; x < width - layer / 2; ++x)
        if (random.Range(0, 6) > 0) add(layer, 2 * x + (y % 2 && layer > 1 ? 1 : 0), 2 * y);
  for (std::int32_t i = 2 * random.Range(0, 3); i > 0; --i)
    level.slots[std::size_t(random.Range(0, std::int32_t(level.slots.size())))].bonus = true;
  // Either 0, below the pyramid, or one layer above its top.
  const std::int32_t boxes = random.Range(0, 2) * (layers + 1);
  for (std::int32_t i = random.Range(0, 3); i > 0; --i) add(boxes, 4 * i, 2 * random.Range(0, 3)).box = true;
  // The same slot may have been picked twice, which can leave an odd number of bonuses; one is
  // then taken back.
  if (std::ranges::count(level.slots, true, &ConfMahjongSlot::bonus) % 2 != 0)
    std::ranges::find(level.slots, true, &ConfMahjongSlot::bonus)->bonus = false;
  // Tiles other than boxes go in pairs, so their number must be even. With 20 slots and 3 boxes 17
  // remain, and one more is added to the right of the pyramid.
  if (level.slots.size() % 2 != std::size_t(std::ranges::count(level.slots, true, &ConfMahjongSlot::box)) % 2)
    add(1, 2 * width + 2, 0);
  level.rseeds = {std::uint32_t(random.Range(0, 1000000))};
  level.suits_rate = {random.Range(3, 7)};
  level.tile_bonuses = {0, 1, 2, 3};
  level.tile_boxes = {0, 1, 2, 3};
  return level;
}

TEST(MahjongField, HasAWayOnAndPaysEveryRewardInThousandsOfGames) {
  int repartitions = 0;
  for (int seed = 1; seed <= 3000 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Random random(seed);
    const ConfMahjongField level = RandomLevel(random);
    // Every reward is due exactly once: one for each pair of bonuses and one for each box.
    std::vector<std::int32_t> expected;
    for (std::int32_t i = 0; i < std::ranges::count(level.slots, true, &ConfMahjongSlot::bonus) / 2; ++i)
      expected.push_back(i);
    for (std::int32_t i = 0; i < std::ranges::count(level.slots, true, &ConfMahjongSlot::box); ++i)
      expected.push_back(100 + i);
    DrawnMahjong game({level}, false);
    game.Field().Update();
    std::int64_t pairs = 0;
    while (!game.sequence().IsComplete()) {
      const auto& hints = game.Field().available_hints;
      ASSERT_FALSE(hints.empty()) << "no way on";
      const MahjongHint move = hints[std::size_t(random.Range(0, std::int32_t(hints.size())))];
      pairs += !move.tile_1->is_box;
      game.Field().OnSelect(*move.tile_1);
      if (move.tile_1 != move.tile_2) game.Field().OnSelect(*move.tile_2);
      // Now and then the game is left and loaded again in the middle of a level, which must change
      // neither the rewards nor the turns.
      if (game.sequence().IsComplete() || random.Range(0, 10) > 0) continue;
      game.Restart();
      game.Field().Update();
    }
    // Each pair costs one turn and a box none.
    EXPECT_EQ(game.inventory.GetTotalAmount(TURN), 1000 - pairs);
    // With 20 slots and 2 boxes there must be 9 pairs, so no tile was lost or added on the way.
    EXPECT_EQ(pairs,
              std::int64_t(
                  level.slots.size() -
                  (expected.empty() ? 0 : std::ranges::count_if(expected, [](int reward) { return reward >= 100; }))) /
                  2);
    // Moves are picked at random, so the rewards come in any order.
    std::ranges::sort(game.rewards);
    EXPECT_EQ(game.rewards, expected);
    repartitions += game.repartitions;
  }
  // Makes sure that the games did reach a repartition, or they would prove nothing about it.
  EXPECT_GT(repartitions, 0);
}

TEST(MahjongLevelSequence, GoesOnAndComesBackWhereItWas) {
  for (const bool periodic : {false, true}) {
    SCOPED_TRACE(periodic);
    Random random(5);
    DrawnMahjong game({RandomLevel(random), RandomLevel(random)}, periodic);
    std::vector<std::string> titles;
    // Three rounds for two levels: a periodic sequence begins again, the other is complete after
    // the second.
    for (int level = 0; level < 3 && !game.sequence().IsComplete(); ++level) {
      game.Restart();
      titles.push_back(game.Field().level_title);
      EXPECT_EQ(game.Field().is_bonus_level, periodic);
      std::vector<std::uint16_t> suits, restored;
      for (const MahjongTile& tile : game.Field().GetTiles()) suits.push_back(tile.GetSuitId());
      // The first Field may have dealt the level; the second has to read the same suits from the
      // save.
      game.Restart();
      for (const MahjongTile& tile : game.Field().GetTiles()) restored.push_back(tile.GetSuitId());
      EXPECT_EQ(suits, restored);
      game.Field().Update();
      while (!game.Field().IsLevelComplete()) {
        const MahjongHint move = game.Field().available_hints.at(0);
        game.Field().OnSelect(*move.tile_1);
        if (move.tile_1 != move.tile_2) game.Field().OnSelect(*move.tile_2);
      }
    }
    EXPECT_EQ(game.sequence().IsComplete(), !periodic);
    EXPECT_EQ(titles.size(), periodic ? 3u : 2u);
    // Clear has to lead back to the first level, from a finished sequence as well as from one that
    // goes round.
    game.sequence().Clear();
    EXPECT_EQ(game.sequence().GetCurrentField()->conf.id, Configs::ID("@level0"));
  }
}

}  // namespace
}  // namespace game
