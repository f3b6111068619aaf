// The codec against msgpack-cxx, which knows its structs when it is compiled.
#include <msgpack.hpp>

#include "records/autogen_bundle.h"
#include "records/match3/levels.h"
#include "records/meta_data.h"
#include "records/msgpack.h"
#include "records/save/competitions.h"
#include "tools/bench/bench.h"

namespace {

using namespace game;

// The macro packs and unpacks the fields as an array in the order listed, so this order has to
// match the record's. Two swapped fields of one type would still decode, but into the wrong
// members.
struct Score {
  std::uint32_t player_id, id, rush_id, race_id, ctime, score;
  std::uint8_t seen_finish;
  MSGPACK_DEFINE_ARRAY(player_id, id, rush_id, race_id, ctime, score, seen_finish)
};

struct Pos {
  std::int32_t x, y;
  MSGPACK_DEFINE_ARRAY(x, y)
};

struct Cell {
  Pos pos;
  std::int32_t gravity;
  std::uint32_t spawner;
  std::int32_t chip_cover;
  std::uint32_t chip_cover_health;
  std::int32_t chip;
  std::uint32_t chip_health;
  std::int32_t chip_layer0, chip_layer1, chip_mat;
  std::uint32_t chip_layer0_health;
  std::int32_t chip_blocker;
  std::uint32_t chip_blocker_health;
  std::int32_t chip_blocked, chip_belt;
  Pos chip_belt_next;
  bool protected_from_starting_boosters;
  std::int32_t chip_marker;
  MSGPACK_DEFINE_ARRAY(pos, gravity, spawner, chip_cover, chip_cover_health, chip, chip_health, chip_layer0,
                       chip_layer1, chip_mat, chip_layer0_health, chip_blocker, chip_blocker_health, chip_blocked,
                       chip_belt, chip_belt_next, protected_from_starting_boosters, chip_marker)
};

// MakeLevel fills only cells among these lists. The others stay empty, so their element type Pos
// is never decoded; a list that gets items needs the true layout of its elements.
struct Field {
  std::int32_t width, height;
  std::vector<Pos> zones;
  std::int32_t next_transition;
  std::vector<Cell> cells;
  std::vector<Pos> walls, portals, barriers, goals, curtains;
  MSGPACK_DEFINE_ARRAY(width, height, zones, next_transition, cells, walls, portals, barriers, goals, curtains)
};

struct Level {
  std::uint32_t id;
  std::string strid;
  std::int32_t turns_limit;
  std::vector<Pos> spawn_chances;
  std::string tileset_back;
  std::vector<std::int32_t> rseeds;
  std::vector<Pos> specifics;
  std::vector<Field> fields;
  std::vector<Pos> tutorial;
  std::int32_t difficulty;
  std::string comment;
  std::uint32_t revision;
  std::int32_t bg_image_index;
  std::uint32_t simplification_lvl;
  MSGPACK_DEFINE_ARRAY(id, strid, turns_limit, spawn_chances, tileset_back, rseeds, specifics, fields, tutorial,
                       difficulty, comment, revision, bg_image_index, simplification_lvl)
};

// Comparison measures one value both ways; Theirs has the same layout.
template <class Theirs, class Ours>
class Comparison {
 public:
  // make is called inside the functions, so a value is built when a bench runs one of them, and
  // the two benches share none.
  Comparison(const std::string& name, Ours (*make)())
      : write_("write " + name, [=](Bench& bench) { write(bench, make()); }),
        read_("read " + name, [=](Bench& bench) { read(bench, make()); }) {}

 private:
  static std::string BytesOf(Ours& value) {
    MsgPackDataWriter writer;
    Meta::Sync(MetaSyncContext::NewForWrite(writer), value);
    return std::string(writer.bytes());
  }

  static void write(Bench& bench, Ours value) {
    const std::string bytes = BytesOf(value);
    // The other side's value is decoded from the codec's own bytes, so both sides write the same
    // content, and a type that doesn't fit throws here, before either function is handed to the
    // bench.
    const auto same = msgpack::unpack(bytes.data(), bytes.size()).get().template as<Theirs>();
    // Captures are const in a lambda that isn't mutable. Behind shared pointers the writer can
    // still be reset on each run and the value passed on as non-const.
    bench.ours([value = std::make_shared<Ours>(value), writer = std::make_shared<MsgPackDataWriter>()] {
      writer->reset();
      Meta::Sync(MetaSyncContext::NewForWrite(*writer), *value);
      keep(writer->bytes());
    });
    bench.against("msgpack-cxx", [same, buffer = std::make_shared<msgpack::sbuffer>()] {
      buffer->clear();
      msgpack::pack(*buffer, same);
      keep(*buffer);
    });
  }

  static void read(Bench& bench, Ours value) {
    const std::string bytes = BytesOf(value);
    // The local bytes are gone when read returns, so the lambda captures a copy. Each run starts
    // with a new reader and a new record.
    bench.ours([=] {
      MsgPackDataReader reader(bytes);
      Ours copy;
      Meta::Sync(MetaSyncContext::NewForRead(AutogenBundle::createById, reader), copy);
      keep(copy);
    });
    bench.against("msgpack-cxx", [=] {
      Theirs copy;
      msgpack::unpack(bytes.data(), bytes.size()).get().convert(copy);
      keep(copy);
    });
  }

  Bench write_, read_;
};

// Twenty rows share a race, and small numbers mix with large ones, which take more bytes in
// MessagePack. Row 9,999 gets race 499, ctime 1,769,769,023, which still fits 32 bits, score 99
// and seen_finish 1.
std::vector<DataRushScore> MakeScores() {
  std::vector<DataRushScore> rows(10000);
  for (std::uint32_t i = 0; i < rows.size(); ++i)
    rows[i] = {.player_id = 27182818,
               .id = i,
               .rush_id = 31,
               .race_id = i / 20,
               .ctime = 1760000000 + i * 977,
               .score = i % 900,
               .seen_finish = std::uint8_t(i % 2)};
  return rows;
}

M3ConfLevel MakeLevel() {
  M3ConfLevel level;
  level.id = 187083537;
  level.strid = "@m3/levels/level_0815";
  level.tileset_back = "tilesets/spring/back";
  level.comment = "Rockets first, then the honey in the lower corner.";
  level.rseeds = {1, 70000, 20, 40000};
  level.fields.resize(6);
  for (M3ConfLevelField& field : level.fields) {
    field.width = field.height = 9;
    // Cells run row by row: cell 21 is at x 3, y 2, is random because 21 % 3 is 0, and has ice
    // because 21 % 7 is 0. Only the nine cells of row 0 have spawner set to 1.
    for (int i = 0; i < 81; ++i) {
      M3ConfLevelCell& cell = field.cells.emplace_back();
      cell.pos = {i % 9, i / 9};
      cell.spawner = i < 9;
      cell.chip = i % 3 ? M3Chips::red : M3Chips::random;
      if (i % 7 == 0) cell.chip_layer0 = M3ChipsLayered::ice;
    }
  }
  return level;
}

Comparison<std::vector<Score>, std::vector<DataRushScore>> rows("10,000 save rows", MakeScores);
Comparison<Level, M3ConfLevel> levels("a level's configuration", MakeLevel);

}  // namespace
