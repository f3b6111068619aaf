// Boards for tests, drawn as text: the board before, what happens, the board after so many ticks.
//
//   DrawnBoard board(R"(
//     g r g
//     r g r)");
//   board.Start().TrySwap({1, 0}, {1, 1});
//   board.TickUntilIdle();
//   EXPECT_EQ(board.Picture(), Drawn(". . .\n . . ."));
//
// A cell is one letter for its chip, with a number for a life other than 1, and signs for what else lies there:
//   r g b y c p  colours      B H V O  bombs (O the rainbow)     X  a box that stays       K  a key that only falls
//   .  no chip                #  no cell
//   '  in ice    w  web    s  stone tiles    ~  carpet    +  generator    %  barrier or curtain
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "match3/sim/board/kinds.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/sim/sim.h"

namespace game {

// Records for every sign above; tests change them or add their own before the board starts.
class TestConf : public M3IConfRepo {
 public:
  TestConf();

  template <class Record, class Kind>
  Record& Add(Kind kind) {
    auto record = std::make_unique<Record>();
    record->id = std::uint32_t(kind);
    Record& added = *record;
    records[added.id] = entries.emplace_back(std::move(record)).get();
    return added;
  }
  template <class Record, class Kind>
  Record& FindAs(Kind kind) {
    return dynamic_cast<Record&>(*records.at(std::uint32_t(kind)));
  }
  M3ConfChip& Chip(M3Chips kind) { return FindAs<M3ConfChip>(kind); }

  int Count() const override { return int(entries.size()); }
  std::uint32_t ClassAt(int index) const override { return At(index)->CLASS_ID(); }
  const ConfBase* At(int index) const override { return entries.at(std::size_t(index)).get(); }

 protected:
  const ConfBase* Find(std::uint32_t id) const override;
  const ConfBase* Find(std::string_view strid) const override;

 private:
  std::vector<std::unique_ptr<ConfBase>> entries;
  std::unordered_map<std::uint32_t, ConfBase*> records;
};

// Generators release the colours of its text in turn, over and over; without text they release nothing.
class TestSpawner : public M3ISpawner {
 public:
  M3SpawnSpec MakeForSpawnAt(M3Assets& assets, M3Pos pos) override;
  M3SpawnSpec MakeForInitialSpawnAt(M3Assets&, M3Pos) override { return M3SpawnSpec::None; }
  M3SpawnSpec GetChipForCertainRandom(std::uint32_t) override { return M3SpawnSpec::None; }
  M3SpawnSpec GetChipForRandom() override { return M3SpawnSpec::None; }
  M3Spawner* FindSpawner(std::uint32_t) override { return nullptr; }

  std::string colours;

 private:
  std::size_t next = 0;
};

class DrawnBoard {
 public:
  explicit DrawnBoard(std::string_view picture);

  // Field is the drawn field. Its only goal asks for something that no drawn chip gives.
  M3ConfLevelField& Field() { return level.fields.front(); }
  // Change the records and the level before, listen to the board after. Matches are lines of three.
  M3Sim& Start();
  void Tick(int ticks = 1);
  int TickUntilIdle(int most = 1000);  // answers the ticks it took
  std::string Picture() const;
  M3Chip* At(M3Pos pos) const { return m3->field->cells.At(pos)->chip; }

  TestConf conf;
  M3ConfLevel level;
  std::string spawns;  // see TestSpawner
  std::unique_ptr<M3Matcher> matcher = std::make_unique<M3Matcher>(true);
  std::function<std::unique_ptr<M3IShuffler>(M3IMatcher&, M3IRandom&)> make_shuffler;
  std::unique_ptr<M3Sim> m3;
};

// A picture as Picture gives it, whatever the spaces around its rows.
std::string Drawn(std::string_view picture);

}  // namespace game
