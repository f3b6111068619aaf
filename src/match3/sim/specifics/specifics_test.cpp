#include "match3/sim/specifics/specifics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "testing/board/game_rules.h"

namespace game {
namespace {

using testing::ElementsAre;

M3ConfLevelSpecifics Record(M3LevelSpecificsType type, std::initializer_list<std::int32_t> sparams) {
  M3ConfLevelSpecifics s;
  s.type = type;
  s.sparams = sparams;
  return s;
}

class ColourSpawner : public TestSpawner {
 public:
  M3SpawnSpec GetChipForCertainRandom(std::uint32_t) override { return {KindOf(M3Chips::red), 1, 0, 1}; }
  M3SpawnSpec GetChipForRandom() override { return {KindOf(M3Chips::blue), 1, 0, 1}; }
};

TEST(Specifics, ATrayGetsItsRandomColoursAndALifeForEachPot) {
  GameConf conf;
  DrawnBoard board("r");
  board.Start().spawner = std::make_unique<ColourSpawner>();
  M3Chip tray(conf.Chip(M3Chips::paint_tray_3x1));
  const auto yellow = std::int32_t(M3ChipsPaint::yellow);
  auto s = Record(M3LevelSpecificsType::SetSettingsPaintTray,
                  {0, 0, 0, std::int32_t(M3Chips::random_1), 0, std::int32_t(M3Chips::random), yellow});
  M3Specifics::paint_tray.AssignSpecifics(*board.m3, tray, s);
  EXPECT_THAT(s.sparams,
              ElementsAre(0, 0, 0, std::int32_t(M3ChipsPaint::red), 0, std::int32_t(M3ChipsPaint::blue), yellow));
  EXPECT_EQ(tray.life, 3);
  tray.AddSpecifics(Record(s.type, {0, 0, 0, yellow, 0, yellow}));
  EXPECT_THAT(M3Specifics::paint_tray.GetActiveColorChips(&tray), ElementsAre(M3Chips::yellow, M3Chips::cat_yellow));
}

TEST(Specifics, AThreadLeadsFromItsHeadToItsEnd) {
  GameConf conf;
  DrawnBoard board("r r r\nr r r");
  M3Field& field = *board.Start().field;
  const struct {
    M3Chips kind;
    M3Pos pos, next;
    int end;
  } pieces[] = {{M3Chips::bobbin, {0, 0}, {1, 0}, 0},
                {M3Chips::bobbin_line, {1, 0}, {2, 0}, 0},
                {M3Chips::bobbin_turn_l, {2, 0}, {2, 1}, 1}};
  M3ChipList thread;
  for (const auto& piece : pieces) {
    M3Chip* chip = thread.emplace_back(field.cells.At(piece.pos)->chip);
    chip->conf = &conf.Chip(piece.kind);
    chip->AddSpecifics(
        Record(M3LevelSpecificsType::BobbinLink, {0, piece.pos.x, piece.pos.y, piece.next.x, piece.next.y, piece.end}));
  }
  const M3SpecificBobbin& bobbin = M3Specifics::bobbin;
  EXPECT_EQ(bobbin.GetBodyChipsByStart(field, thread[0]), thread);
  EXPECT_EQ(bobbin.GetStartChipFor(field, thread[2]), thread[0]);
  EXPECT_TRUE(bobbin.IsPreEnd(field, *bobbin.FindSpecifics(thread[1])));
  EXPECT_FALSE(bobbin.IsPreEnd(field, *bobbin.FindSpecifics(thread[0])));

  // Records that point in a circle have no head and must not be followed for ever.
  thread[0]->conf = &conf.Chip(M3Chips::bobbin_line);
  bobbin.FindSpecifics(thread[1])->sparams = {0, 1, 0, 0, 0, 0};
  EXPECT_EQ(bobbin.GetStartChipFor(field, thread[1]), nullptr);
  EXPECT_EQ(bobbin.GetBodyChipsByStart(field, thread[0]).size(), 2u);
}

TEST(Specifics, APieceWithoutARecordGetsOneOnFirstUse) {
  GameConf conf;
  M3Chip compass(conf.Chip(M3Chips::compass)), jar(conf.Chip(M3Chips::cookies_jar_1x2));
  std::vector<int> dirs;
  for (int i = 0; i < 4; ++i) {
    M3Specifics::compass.ChangeDir(&compass);
    dirs.push_back(M3Specifics::compass.GetDir(&compass, 1));
  }
  EXPECT_THAT(dirs, ElementsAre(2, 3, 4, 1));
  EXPECT_EQ(M3Specifics::cookies.GetCookieAmount(&jar, 0), 3);
  EXPECT_EQ(M3Specifics::umbrella.GetCharge(&compass), 0);
}

TEST(Specifics, RingsAreCountedInTheBoxesInsideOfOthers) {
  GameConf conf;
  DrawnBoard board("r r'\nr r");
  M3Field& field = *board.Start().field;
  M3Chip* boxes[] = {field.cells.At({0, 0})->chip, field.cells.At({1, 0})->chip->child, field.cells.At({0, 1})->chip};
  for (M3Chip* box : boxes) {
    box->conf = &conf.Chip(M3Chips::box_with_ring);
    box->life = 2;
  }
  M3Specifics::ring.AddRingInBox(boxes[1], 0);
  std::int32_t rings = 0;
  EXPECT_THAT(M3Specifics::ring.GetBoxesWithRings(field, -1, rings), ElementsAre(boxes[0], boxes[2]));
  EXPECT_EQ(rings, 1);
}

TEST(Specifics, LevelRecordsOfCatsAndMarkersBelongToNoCell) {
  EXPECT_TRUE(M3Specifics::IsSpecificsForCell(M3LevelSpecificsType::SetDirCompass));
  for (auto type : {M3LevelSpecificsType::SetCatCharge, M3LevelSpecificsType::SetSettingsMarker,
                    M3LevelSpecificsType::RandomRingInBox})
    EXPECT_FALSE(M3Specifics::IsSpecificsForCell(type));
}

}  // namespace
}  // namespace game
