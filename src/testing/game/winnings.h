// Winnings are what a player has won, paid for or reached, as the save tells it: numbers that only grow for as long as
// what they are about lasts.
//
//   const Winnings before;
//   game.Kill();
//   EXPECT_EQ(Winnings().LostSince(before), "");
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace game {

struct DataGame;

class Winnings {
 public:
  enum class Kept { ForEver, UntilSpent, WhileItLasts, WhileServersSaySo, NoLonger };

  Winnings();                         // of the running game
  explicit Winnings(DataGame state);  // of another one of this player, as the running game judges it

  // LostSince says what there was more of before: of all, or without the contests, or only of what outlasts events and
  // seasons, too, or only of what the player can't even spend.
  std::string LostSince(const Winnings& before, Kept kept = Kept::WhileServersSaySo) const;

 private:
  struct Number {
    Kept kept;
    std::string name;  // "DataItem @item/stock/money amount"
    std::int64_t value;
  };
  std::map<std::string, Number> numbers;  // by names that no release changes: "DataItem 140136229 amount"
};

}  // namespace game
