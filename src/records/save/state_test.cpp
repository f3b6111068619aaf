/*
 * Saves the tables of a game state and loads them again, whole or by dirty mask, and checks the
 * exact bytes where the layout matters. BytesOf and read wrap the two directions. In the
 * MessagePack bytes, 9n opens an array of n entries and C0 is nil.
 */
#include "records/save/state.h"

#include <gtest/gtest.h>

#include "records/autogen_bundle.h"
#include "records/meta_data.h"
#include "testing/test_bytes.h"

namespace game {
namespace {

constexpr MetaSyncContextOpts USE_MASK = MetaSyncContextOpts::USE_MASK;

std::string BytesOf(RecordView record, MetaSyncContextOpts opts = MetaSyncContextOpts::NONE) {
  std::string bytes;
  EXPECT_EQ(MetaData::Save(record, bytes, opts), MetaIoError::NONE);
  return bytes;
}

MetaIoError read(RecordRef record, const std::string& bytes, MetaSyncContextOpts opts = MetaSyncContextOpts::NONE) {
  return MetaData::Load(record, AutogenBundle::createById, bytes, opts);
}

DataGame Played() {
  DataGame game;
  game.ext_id = "abc";
  game.player.name = "Ann";
  game.m3_assistant.step = 2;
  game.items.resize(2);
  game.items[1].amount = -5;
  game.collections.resize(1);
  game.collections[0].c3 = EnumCollectionStatus::received;
  return game;
}

TEST(DataGame, TravelsWholeOrAsWhatChanged) {
  DataGame game = Played();
  DataGame back;
  EXPECT_EQ(read(back, BytesOf(game)), MetaIoError::NONE);
  EXPECT_TRUE(back == game);

  // Plain assignments to fields mark nothing, so what is written is a nil and a mask of two zero
  // bytes, with no field behind them.
  EXPECT_EQ(Hex(BytesOf(game, USE_MASK)), "92 C0 92 00 00");
  game.SetDirtyMaskDeep();
  back.reset();
  EXPECT_EQ(read(back, BytesOf(game, USE_MASK), USE_MASK), MetaIoError::NONE);
  EXPECT_TRUE(back == game);
}

TEST(DataGame, NeedsItsFirstTablesOnly) {
  DataGame game = Played();
  // The three entries are the text "x" and two empty arrays. The record still holds a collection
  // from Played, so the load must also clear what the bytes leave out.
  EXPECT_EQ(read(game, FromHex("93 A1 78 90 90")), MetaIoError::NONE);  // an account id, a player and no items
  EXPECT_EQ(game.ext_id, "x");
  EXPECT_TRUE(game.collections.empty());
  EXPECT_EQ(read(game, FromHex("92 A1 78 90")), MetaIoError::DATA_MISSING);
}

// The rows whose key does not lie in the usual two fields.
TEST(SaveRows, AChangedRowCarriesItsKey) {
  const auto keys = [](auto row) {
    row.SetPrimaryFieldsChanged();
    return Hex(BytesOf(row, USE_MASK));
  };
  EXPECT_EQ(keys(DataPlayer()), "93 C0 91 01 00");
  EXPECT_EQ(keys(DataM3Assistant()), "93 C0 91 01 00");
  EXPECT_EQ(keys(DataUserSetting()), "94 C0 91 05 00 00");
  EXPECT_EQ(keys(DataStoryEvent()), "94 C0 91 06 00 00");
  // Bit i of the mask stands for field i: hex 21 is bits 0 and 5, so the key lies in those two
  // fields. The leading 94 counts the nil, the mask and the two fields.
  EXPECT_EQ(keys(DataBattlePassReward()), "94 C0 91 21 00 00");
  EXPECT_EQ(keys(DataItem()), "94 C0 91 03 00 00");
}

TEST(SaveRows, OnlyTheAssistantNeedsAllItsFields) {
  DataM3Assistant assistant;
  // The same two values are too few for the assistant but enough for an item, whose second field
  // is the player's id.
  EXPECT_EQ(read(assistant, FromHex("92 01 02")), MetaIoError::DATA_MISSING);
  DataItem item;
  EXPECT_EQ(read(item, FromHex("92 01 02")), MetaIoError::NONE);
  EXPECT_EQ(item.player_id, 2u);
}

}  // namespace
}  // namespace game
