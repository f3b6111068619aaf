/*
 * Tests the merge board, the stack of waiting boxes, the bin and the level helpers.
 * DrawnMergeFields writes a small config to a bundle, loads it back and lets tests set up and read
 * a board as text. The table tests set up a board, act on it and compare the drawings, while
 * MergeGame plays random moves and checks after each one that board and inventory still add up.
 * Restart replaces the manager, so fields and cells must be fetched again after it.
 */
#include "events/merge/merge_field.h"

#include <gtest/gtest.h>

#include "core/coding/stream.h"
#include "engine/base/random.h"
#include "events/merge/items_addition_stack.h"
#include "events/merge/merge_field_bin.h"
#include "events/merge/merge_fields_manager.h"
#include "events/merge/merge_mechanics_utils.h"
#include "progression/inventory/inventory.h"
#include "records/events/merge_field.h"
#include "records/save/state.h"
#include "save/config_bundle.h"

namespace game {
namespace {

constexpr int LEVELS = 5;
constexpr std::uint32_t BOX = 77, BIG_BOX = 78;

std::uint32_t Id(const std::string& name) {
  return Configs::ID("@item/" + name);
}

// Boards in text: a letter for the chain, a digit for the level, a dot for an empty cell, brackets around locked ones.
class DrawnMergeFields {
 public:
  // The order counts: conf has to be complete before it goes into the bundle, and configs have to
  // be loaded before Restart makes a manager from them.
  explicit DrawnMergeFields(int cells, const std::string& default_items = "") {
    for (const char chain : {'a', 'b', 'c'})
      for (int level = 1; level <= LEVELS; ++level) AddItem(chain, level);
    conf.merge_rules.push_back(Rule("a4", "a1", "a5"));
    conf.merge_rules.push_back(Rule("a1", "b1", "b2"));  // of two chains: never holds
    conf.merge_rules.push_back(Rule("a5", "a5", "lost"));
    // The lost item has an id and a place among the allowed ones, but no ProtoMergeItem goes into
    // the bundle for it. It stands first, so a walk through the list meets it before the items
    // that exist.
    conf.allowed_items.insert(conf.allowed_items.begin(), Id("lost"));  // an update has removed its record alone
    conf.cells_amount = std::uint32_t(cells);
    conf.tag = EnumMergeFieldTag::GvntEaster23;
    SetDefaultItems(default_items);
    bundle.Add("@field", conf);
    configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
    Restart();
  }

  // Restart hands what the save keeps to a new manager.
  void Restart() {
    DataGame state;
    inventory.Save(state);
    // The constructor's call finds no manager to save yet. The inventory is not loaded again; the
    // new manager works with the same object.
    if (manager) manager->Save(state);
    manager = std::make_unique<MergeFieldsManager>(configs, inventory);
    manager->Load(state);
  }

  MergeField& field() { return manager->GetField(Configs::ID("@field")); }
  MergeField::Cell& cell(int index) { return field().GetCells().at(std::size_t(index)); }

  // Items go in through Add, so the inventory counts them as well. Brackets are not understood
  // here, and cells beyond the end of the picture stay empty.
  void Put(const std::string& picture) {
    field().Clear();
    int index = 0;
    for (const std::string& name : Split(picture)) {
      if (name != ".") field().Add(cell(index), Id(name));
      ++index;
    }
  }

  std::string Draw() {
    std::string picture;
    for (const MergeField::Cell& one : field().GetCells()) {
      // Only the items of the three chains have a name here, so at() throws for another one, such
      // as the lost item, and the test fails.
      const std::string name = one.HasItem() ? names.at(one.GetItemId()) : ".";
      picture += (picture.empty() ? "" : " ") + (one.IsLocked() ? "[" + name + "]" : name);
    }
    return picture;
  }

  static std::vector<std::string> Split(const std::string& picture) {
    std::istringstream words(picture);
    return {std::istream_iterator<std::string>(words), {}};
  }
  static MergeField::ItemIds Ids(const std::string& picture) {
    MergeField::ItemIds ids;
    for (const std::string& name : Split(picture)) ids.push_back(Id(name));
    return ids;
  }

  std::map<std::uint32_t, std::string> names;
  Inventory inventory;
  Configs configs;

 private:
  static ConfMergeFieldMergeRule Rule(const std::string& item1, const std::string& item2, const std::string& result) {
    ConfMergeFieldMergeRule rule;
    rule.item1 = Id(item1);
    rule.item2 = Id(item2);
    rule.result_item = Id(result);
    return rule;
  }
  // For b and 2 this adds the record of b2, allows it and makes the rule that b2 and b2 give b3.
  // Level 5 gets no such rule, as no level follows it.
  void AddItem(char chain, int level) {
    const auto name = [&](int of_level) { return chain + std::to_string(of_level); };
    ProtoMergeItem item;
    item.group = std::uint32_t(chain);
    bundle.Add("@item/" + name(level), item);
    names[Id(name(level))] = name(level);
    conf.allowed_items.push_back(Id(name(level)));
    if (level < LEVELS) conf.merge_rules.push_back(Rule(name(level), name(level), name(level + 1)));
  }
  // A dot uses up an index too, so ". [a5] a5" fills cells 1 and 2. From "[a5]" the two characters
  // after the bracket are the name.
  void SetDefaultItems(const std::string& picture) {
    std::int32_t index = 0;
    for (std::string name : Split(picture)) {
      ConfMergeItemSpec spec;
      spec.cell_index = index++;
      spec.is_locked = name.front() == '[';
      if (spec.is_locked) name = name.substr(1, 2);
      spec.item_proto_id = Id(name);
      if (name != ".") conf.default_items.push_back(spec);
    }
  }

  ConfigBundle bundle;
  ConfMergeField conf;
  std::unique_ptr<MergeFieldsManager> manager;
};

// Each case drags from one cell to another on a fresh board. In the second, the a1 of cell 0 goes
// onto the locked a1 of cell 4, which leaves an unlocked a2 there. The opposite drag does nothing,
// because only the target may be locked. The pair a4 and a1 has a rule in that order alone, so
// dragging cell 2 to 0 gives a5 and 0 to 2 gives nothing.
TEST(MergeField, ADragMergesMovesOrDoesNothing) {
  const struct {
    const char* why;
    int from, to;
    const char* after;
  } cases[] = {
      {"two alike", 0, 1, ". a2 a4 b1 [a1] [b2] . ."},
      {"a locked one opens", 0, 4, ". a1 a4 b1 a2 [b2] . ."},
      {"a locked one can't be dragged", 4, 0, "a1 a1 a4 b1 [a1] [b2] . ."},
      {"an empty cell", 0, 6, ". a1 a4 b1 [a1] [b2] a1 ."},
      {"a rule for this order", 2, 0, "a5 a1 . b1 [a1] [b2] . ."},
      {"but not for the other", 0, 2, "a1 a1 a4 b1 [a1] [b2] . ."},
      {"two chains", 0, 3, "a1 a1 a4 b1 [a1] [b2] . ."},
      {"from an empty cell", 6, 0, "a1 a1 a4 b1 [a1] [b2] . ."},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.why);
    DrawnMergeFields board(8, "a1 a1 a4 b1 [a1] [b2] . .");
    board.field().InitDefaultCells();
    int merged = 0, moved = 0;
    // Counts a merge only if the event names the target as its second cell, so swapped arguments
    // would fail the test as well.
    board.field().OnMerged.Add([&](auto&, auto& to) { merged += to.GetIndex() == one.to; });
    board.field().OnMoved.Add([&](auto&, auto&) { ++moved; });
    MergeField::Cell &from = board.cell(one.from), &to = board.cell(one.to);
    // Both questions are asked before anything is done. A merge empties the first cell, and asking
    // about a move after that would be about another board.
    const bool merges = board.field().CanMerge(from, to) != 0, moves = board.field().CanMove(from, to);
    if (merges) board.field().Merge(from, to);
    if (moves) board.field().Move(from, to);
    EXPECT_EQ(board.Draw(), one.after);
    // The flag counts as 0 or 1, so an allowed action must be announced exactly once and a refused
    // one not at all.
    EXPECT_EQ(merged, merges);
    EXPECT_EQ(moved, moves);
    board.Restart();
    EXPECT_EQ(board.Draw(), one.after) << "after a restart";
  }
}

// The filter is asked first and only what it lets through is added. In the second case the new a1
// makes a2 in cell 0, and the new a2 then makes a3 of it. In the third, two a1 need just the one
// free cell because they arrive there as a2, which leaves no room for a3.
TEST(MergeField, NewItemsMergeWhereTheyCan) {
  const struct {
    const char *why, *before, *items, *fitting, *after;
  } cases[] = {
      {"one with what is there, one by itself", "a1 . . .", "a1 a1 b1", "a1 a1 b1", "a2 a1 b1 ."},
      {"with what has just come of another", "a1 . . .", "a1 a2", "a1 a2", "a3 . . ."},
      {"a pair in the last cell", "b1 c1 . b2", "a1 a1 a3", "a1 a1", "b1 c1 a2 b2"},
      {"nothing has room", "b1 c1 a1 b2", "a2 a3", "", "b1 c1 a1 b2"},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.why);
    DrawnMergeFields board(4);
    board.Put(one.before);
    const auto fitting = board.field().FilterOutItemsCanNotBeAppliedWithAutoMerge(board.Ids(one.items));
    EXPECT_EQ(fitting, board.Ids(one.fitting));
    board.field().AddWithAutoMerge(fitting);
    EXPECT_EQ(board.Draw(), one.after);
  }
}

// Three a1 lie in cells 1, 3 and 6, and the result lands in cell 1 both times. If the one in 3 has
// arrived, it gives its item and 6 keeps its own; if the one in 1 has arrived, 6 gives its item
// and 3 stays. One a1 is left over, so there is a single merge.
TEST(MergeField, ItemsThatArriveMergeOnceWithTheLastOfTheirKind) {
  const struct {
    int arrived;
    const char* after;
  } cases[] = {{3, ". a2 . . . . a1"}, {1, ". a2 . a1 . . ."}};
  for (const auto& one : cases) {
    DrawnMergeFields board(7);
    board.Put(". a1 . a1 . . a1");
    const auto merges = board.field().TryAutoMergeCells({&board.cell(one.arrived)});
    ASSERT_EQ(merges.size(), 1u);
    EXPECT_EQ(merges[0].cell2->GetIndex(), 1);
    EXPECT_EQ(board.Draw(), one.after);
  }
}

TEST(MergeField, AddsIntoTheFirstEmptyCellsOrNotAtAll) {
  DrawnMergeFields board(5);
  // The board is filled before the handler is added, so these items aren't among those announced.
  board.Put("a1 . b1 . .");
  std::size_t announced = 0;
  board.field().OnAdded.Add([&](const auto& cells) { announced += cells.size(); });
  std::uint32_t required = 0;
  EXPECT_FALSE(board.field().Allowed(12345));
  EXPECT_FALSE(board.field().CanAdd(board.Ids("c1 c1 c1 c1 c1"), required));
  // Five items for three empty cells lack two. The count is of missing cells, not of all that the
  // items need.
  EXPECT_EQ(required, 2u);
  // Four items don't fit into three cells, and none of them may be placed. The drawing and the
  // count of two below would show it if some had been.
  EXPECT_THROW(board.field().Add(board.Ids("c1 c1 c1 c1")), Error);
  board.field().Add(board.Ids("c1 c2"));
  EXPECT_EQ(board.Draw(), "a1 c1 b1 c2 .");
  EXPECT_EQ(announced, 2u);
}

TEST(MergeField, ComesBackAsFarAsItStillFits) {
  DrawnMergeFields board(3, "[a1] b1 .");
  const auto row = [](std::int32_t index, std::uint32_t item) {
    DataMergeFieldCell cell;
    cell.id = CellId{index, EnumMergeFieldTag::GvntEaster23}.Pack();
    cell.item_proto_id = item;
    cell.is_locked = 1;
    return cell;
  };
  DataGame state;
  // Four rows that no longer fit in some way: an item without a record, a lock where the layout
  // has none, an item that the inventory doesn't hold, and a cell beyond the three of this board.
  // All are saved as locked, though the layout locks only cell 0.
  state.merge_field_cells = {row(0, 999), row(1, Id("b2")), row(2, Id("a3")), row(40, Id("a1"))};
  MergeFieldsManager manager(board.configs, board.inventory);
  manager.Load(state);
  MergeField& field = manager.GetField(Configs::ID("@field"));
  EXPECT_FALSE(field.GetCells()[0].HasItem()) << "its item is no more";
  EXPECT_FALSE(field.GetCells()[1].IsLocked()) << "only the layout can lock it";
  EXPECT_EQ(field.GetCells()[2].GetItemId(), Id("a3"));
  // One a3 on the board against none in the inventory must give 0 and not wrap around to a huge
  // unsigned number.
  EXPECT_EQ(field.GetItemsAmount(Id("a3")), 0u) << "the inventory has lost it";
  board.inventory.Add(Id("a1"), 1);
  // The inventory's one a1 is matched by the one saved for cell 40, so nothing is left over that
  // could have been handed in.
  EXPECT_EQ(field.GetItemsAmount(Id("a1")), 0u) << "its cell is no more, but no goal has it";
  manager.Save(state);
  EXPECT_EQ(state.merge_field_cells.size(), 4u) << "what doesn't fit today may fit again";
  // The new item takes over the row of the one without a record. After the reload the cell is
  // open, although the layout would allow a lock there.
  field.Add(field.GetCells()[0], Id("a2"));
  manager.Save(state);
  manager.Load(state);
  EXPECT_FALSE(manager.GetField(Configs::ID("@field")).GetCells()[0].IsLocked()) << "the lost item's lock is lost, too";
}

// The rows hold a1, a3, a3 and a4 for cells 0, 4, 5 and 6 of a board of three. Both a3 move to the
// free cells 1 and 2 and don't merge on the way. The a4 finds no room but must still be saved,
// which makes four rows.
TEST(MergeField, TakesItemsOfCellsThatAreNoMoreOntoFreeOnes) {
  DrawnMergeFields board(3);
  DataGame state;
  for (const std::int32_t index : {0, 4, 5, 6}) {
    DataMergeFieldCell& row = state.merge_field_cells.emplace_back();
    row.id = CellId{index, EnumMergeFieldTag::GvntEaster23}.Pack();
    row.item_proto_id = Id("a" + std::to_string(index / 2 + 1));
  }
  MergeFieldsManager manager(board.configs, board.inventory);
  manager.Load(state);
  std::vector<std::uint32_t> items;
  for (const MergeField::Cell& cell : manager.GetField(Configs::ID("@field")).GetCells())
    items.push_back(cell.GetItemId());
  EXPECT_EQ(items, board.Ids("a1 a3 a3"));
  manager.Save(state);
  EXPECT_EQ(state.merge_field_cells.size(), 4u) << "one still waits for room";
}

TEST(MergeField, GoesOnWithoutAnItemWhoseRecordIsGone) {
  DrawnMergeFields board(3, ". [a5] a5");
  board.field().InitDefaultCells();
  // The locked cell is the second of the pair, which is permitted, so the 0 comes from the missing
  // record of the result and not from the lock.
  EXPECT_EQ(board.field().CanMerge(board.cell(2), board.cell(1)), 0u);
  EXPECT_FALSE(board.field().Allowed(Id("lost"))) << "a box would be lost with it";
  EXPECT_TRUE(board.field().FilterOutItemsCanNotBeAppliedWithAutoMerge({Id("lost")}).empty());
}

TEST(MergeMechanicsUtils, KnowLevelsAndPredecessors) {
  DrawnMergeFields board(7);
  const auto& item = board.configs.Get<ProtoMergeItem>(Id("b3"));
  // Levels count from 0 here, so b3 has index 2. Its predecessors b1 and b2 come lowest first.
  EXPECT_EQ(MergeMechanicsUtils::GetIndexItemInGroup(board.configs, board.field(), item), 2);
  const auto lower = MergeMechanicsUtils::GetItemPredecessorsInGroup(board.configs, board.field(), item);
  ASSERT_EQ(lower.size(), 2u);
  EXPECT_EQ(lower[1]->id, Id("b2"));
  // Of seven cells, the middle one with index 3 still belongs to the first half.
  EXPECT_TRUE(MergeMechanicsUtils::IsCellInFirstHalf(board.field(), board.cell(3)));
  EXPECT_FALSE(MergeMechanicsUtils::IsCellInFirstHalf(board.field(), board.cell(4)));
}

class WaitingBoxes : public testing::Test {
 protected:
  WaitingBoxes() {
    stack().SetFilter([](std::uint32_t item) { return item == BOX || item == BIG_BOX; });
  }
  ItemsAdditionStack& stack() { return manager.GetStack(EnumItemAdditionStackTag::GvntEaster23); }

  // The inventory is declared before the manager that is given it, so it is built first and
  // destroyed last.
  Inventory inventory;
  ItemsAdditionStackManager manager{inventory};
};

// A push makes one row whatever its amount, so two rows hold three boxes. The item 5 is turned
// away by the filter but still reaches the inventory. A box added to the inventory directly can be
// popped as well.
TEST_F(WaitingBoxes, ComeOutLastInFirstOut) {
  stack().Push(IInventory::MakeItem(BOX, 2));
  stack().Push(IInventory::MakeItem(BIG_BOX, 1));
  stack().Push(IInventory::MakeItem(5, 1));  // no box
  DataGame state;
  manager.Save(state);
  ASSERT_EQ(state.items_addition_stack.size(), 2u);
  manager.Load(state);
  EXPECT_EQ(stack().Count(), 3);
  for (const std::uint32_t box : {BIG_BOX, BOX, BOX}) {
    ASSERT_TRUE(stack().Peek());
    EXPECT_EQ(stack().Pop().proto_id, box);
  }
  EXPECT_FALSE(stack().Peek());
  EXPECT_EQ(inventory.GetTotalAmount(5), 1);
  inventory.Add(BOX, 1);  // from elsewhere
  EXPECT_EQ(stack().Pop().proto_id, BOX);
  EXPECT_THROW(stack().Pop(), Error);
  stack().Push(IInventory::MakeItem(BOX, 1));
  manager.Save(state);
  // Counted from 0, the first two pushes, the box from elsewhere and this push have the ids 0 to
  // 3, so a stack that ran empty doesn't begin anew.
  EXPECT_EQ(ItemsAdditionStack::ItemId::Unpack(state.items_addition_stack.at(0).packed_id).id, 3u);
}

TEST_F(WaitingBoxes, VanishWithTheEventOrWhenSpentElsewhere) {
  stack().Push(IInventory::MakeItem(BOX, 1));
  stack().Push(IInventory::MakeItem(BIG_BOX, 1));
  // The top box is spent behind the stack's back, so Peek has to pass over it to the one below.
  inventory.Spend(BIG_BOX, 1);
  EXPECT_EQ(stack().Peek()->proto_id, BOX);
  stack().Clear();
  EXPECT_EQ(stack().Count(), 0);
  // Clearing the stack takes its boxes out of the inventory too.
  EXPECT_EQ(inventory.GetTotalAmount(BOX), 0);
}

TEST(MergeFieldBin, PaysWhenItIsFullAndKeepsTheRest) {
  ConfLimits limits_conf;
  limits_conf.items.emplace_back().id = EnumLimit::merge_field_bin_progress;
  // The limit's own maximum lies far above the bin's 10, so the fill can go past full: 8 and 4
  // make 12, and 2 remain after the reward.
  limits_conf.items.back().max = 1000;
  Limits limits(limits_conf);
  ConfMergeFieldBinSpec conf;
  conf.limit = 10;
  MergeFieldBin bin(EnumMergeFieldTag::GvntEaster23, conf, limits, [] { return 1u; });
  bin.Add(8);
  EXPECT_FALSE(bin.IsFull());
  bin.Add(4);
  EXPECT_TRUE(bin.IsFull());
  bin.DecProgressForReward();
  EXPECT_EQ(bin.GetTrashAmount(), 2u);
  bin.Reset();
  EXPECT_EQ(bin.GetTrashAmount(), 0u);
}

// Games by any moves there are. An item of level n is worth 2^(n-1) of the first level, so nothing may appear or
// vanish.
class MergeGame {
 public:
  explicit MergeGame(int seed) : random(seed) {
    board.field().InitDefaultCells();
    worth_given = WorthOnBoard();
  }

  // Two sums must hold after every move. The worth on the board and the worth taken off make up
  // the worth given, and the inventory holds of each item those on the board plus those handed in.
  void Play() {
    for (int move = 0; move < 60; ++move) {
      MakeMove();
      // A restart now and then shows that the accounts also hold for a board that was loaded from
      // its save.
      if (random.Range(0, 8) == 0) board.Restart();
      ASSERT_EQ(WorthOnBoard() + worth_taken, worth_given) << board.Draw();
      for (const auto& [id, name] : board.names) {
        const auto on_board = std::int64_t(board.field().GetCellsWithItem(id).size());
        ASSERT_EQ(board.inventory.GetTotalAmount(id), on_board + handed_in[id]) << name << ": " << board.Draw();
        ASSERT_EQ(board.field().GetItemsAmount(id), handed_in[id]);
      }
    }
  }

 private:
  // Level 1 is worth 1 and level 3 is worth 4. Two equal items are worth exactly one of the next
  // level, so a plain merge keeps the sum.
  static int Worth(const std::string& name) { return 1 << (name[1] - '1'); }
  int WorthOnBoard() {
    int worth = 0;
    for (const auto& cell : board.field().GetCells())
      if (cell.HasItem()) worth += Worth(board.names.at(cell.GetItemId()));
    return worth;
  }
  // The upper end of Range has to be exclusive: nine cells have the indexes 0 to 8, and at()
  // throws for 9.
  MergeField::Cell& AnyCell() { return board.cell(random.Range(0, 9)); }
  void MakeMove() {
    MergeField& field = board.field();
    MergeField::Cell &from = AnyCell(), &to = AnyCell();
    const bool is_loose = from.HasItem() && !from.IsLocked();
    // The name is copied out now, since the moves below empty the cell. It is empty for an empty
    // cell, so the cases that read its level check is_loose first.
    const std::string name = from.HasItem() ? board.names.at(from.GetItemId()) : "";
    switch (random.Range(0, 7)) {
      case 0: return OpenBox();
      case 1:
        // Removing is made rarer than the other moves. A removed item leaves the inventory as
        // well, so it counts as taken but not as handed in.
        if (!is_loose || random.Range(0, 4) > 0) return;
        worth_taken += Worth(name);
        return field.Remove(from);
      case 2:
        if (!is_loose || name[1] < '3') return;
        worth_taken += Worth(name);
        // Handing in empties the cell but leaves the item in the inventory, so it is counted on
        // both accounts. The id must be read before the exchange.
        ++handed_in[from.GetItemId()];
        return field.ExchangeItem(from, nullptr);
      default:
        if (&from == &to) return;
        if (name == "a4" && to.HasItem() && board.names.at(to.GetItemId()) == "a1") return;  // worth more than it was
        if (field.CanMerge(from, to) != 0)
          field.Merge(from, to);
        else if (field.CanMove(from, to))
          field.Move(from, to);
    }
  }
  void OpenBox() {
    MergeField::ItemIds items;
    for (int i = random.Range(1, 4); i > 0; --i) items.push_back(Id(std::string(1, "bc"[random.Range(0, 2)]) + "1"));
    std::uint32_t required = 0;
    if (!board.field().CanAdd(items, required)) {
      // With three items and one empty cell, two cells are required.
      ASSERT_EQ(int(required), int(items.size()) - board.field().CountEmptyCellsAmount());
      return;
    }
    // Everything from a box is of level 1, so the number of items is also their worth.
    worth_given += int(items.size());
    std::vector<MergeField::Cell*> cells;
    for (const auto& added : board.field().Add(items))
      cells.push_back(std::get<MergeField::SingleItemAdditionInfo>(added).cell);
    if (random.Range(0, 2) == 0) board.field().TryAutoMergeCells(cells);
  }

  // The start is worth 2 + 1 + 1 + 4 = 8, with three of the four items locked.
  DrawnMergeFields board{9, "[b2] b1 . . [c1] . . . [c3]"};
  Random random;
  int worth_given = 0, worth_taken = 0;
  std::map<std::uint32_t, std::int64_t> handed_in;
};

TEST(MergeField, KeepsAccountOfEveryItemInThousandsOfGames) {
  // The loop ends at the first seed that fails, and the trace names it, so that game can be played
  // again alone.
  for (int seed = 1; seed <= 2000 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    MergeGame(seed).Play();
  }
}

}  // namespace
}  // namespace game
