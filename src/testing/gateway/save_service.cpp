/*
 * Keeps the save of each player for several devices. A save either replaces the stored game or is
 * merged into it, and a restore moves the game to a new account, hands it back to the caller's, or
 * gives the identity to the caller's player. A merge needs to know which fields were sent, so the
 * masks are read from the raw bytes of the call, after the codec has read the values.
 */
#include "testing/gateway/save_service.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

#include "core/text/format.h"
#include "engine/base/error.h"
#include "records/msgpack.h"
#include "records/net/account_calls.h"
#include "records/progression/stock_enums.h"
#include "save/configs.h"
#include "save/save_diff.h"
#include "testing/gateway/account_service.h"
#include "testing/gateway/gateway.h"

namespace game {
namespace {

// Declared ahead, since it and ReadMasksOfTables call each other.
void ReadMasks(MsgPackDataReader& reader, RecordRef record);

// Goes through the fields in table order, which is also the order of the mask bits, and reads only
// those that came. Each must be read or passed over in turn, or the masks after it would come from
// the wrong bytes.
void ReadMasksOfTables(MsgPackDataReader& reader, RecordRef game) {
  int index = 0;
  for (const Field& field : *game.table) {
    if (!MaskOf(game).IsDirty(index++)) continue;
    void* const at = field.in(game.at);
    if (field.list) {
      const ListOps::Span rows = field.list->span(at);
      reader.BeginContainer();
      // Rows are matched by position, so the codec must have filled this list from the same bytes.
      for (std::size_t i = 0; i < rows.count; ++i)
        ReadMasks(reader, {*field.record, const_cast<char*>(rows.first) + i * field.list->stride});
      reader.EndContainer();
    } else if (field.kind == FieldKind::RECORD) {
      ReadMasks(reader, {*field.record, at});
    } else {
      // Any other field is read as a string and dropped, just to move past it.
      std::string text;
      reader.ReadString(text);
    }
  }
}

// The number of the player comes first, so that PlayerWith can read it back: player 1001 has
// 1001-1, then 1001-2.
std::string Account(std::uint32_t player, int number) {
  return Format("{0}-{1}", {player, number});
}

// ReadMasks says which fields came. The codec leaves the masks of what it has read clean.
void ReadMasks(MsgPackDataReader& reader, RecordRef record) {
  FieldsMask& mask = MaskOf(record);
  std::int32_t words = 0;
  reader.BeginContainer();
  reader.ReadNil();
  reader.BeginContainer();
  reader.GetContainerSize(words);
  for (int i = 0; i < words; ++i) reader.ReadU64(mask.items[i]);
  reader.EndContainer();
  // For a row only the mask is read; its values are left to EndContainer.
  if (record.table == &DataGame::TABLE) ReadMasksOfTables(reader, record);
  reader.EndContainer();
}

// Opens the call down to the game, past the code and the ticket, and stops after the masks. The
// bytes must be those that sent was read from.
DataGame& WithMasks(DataGame& sent, std::string_view bytes_of_call) {
  MsgPackDataReader reader(bytes_of_call);
  std::int32_t code = 0;
  std::string ticket;
  reader.BeginContainer();
  reader.ReadI32(code);
  reader.BeginContainer();
  reader.ReadString(ticket);
  ReadMasks(reader, sent);
  return sent;
}

// Both records must have the same table, as bit n of the mask stands for field n. Fields with a
// clean bit keep their value.
void CopyDirtyFields(RecordRef to, RecordRef from) {
  int index = 0;
  for (const Field& field : *to.table)
    if (MaskOf(from).IsDirty(index++)) CopyField(field, field.in(to.at), field.in(from.at));
}

// Removes rows without knowing their type: order gets the indexes that stay in front, reorder
// follows it, and resize cuts the tail. With ids 5, 6, 7 and 6 to go, order becomes 0, 2, 1 and
// two rows are left. The partition is stable, so these keep their order.
void RemoveRows(const Field& table, void* rows, const std::vector<std::uint64_t>& ids) {
  const ListOps::Span span = table.list->span(rows);
  std::vector<std::size_t> order(span.count);  // those that go are the last
  std::iota(order.begin(), order.end(), std::size_t{0});
  const auto stays = [&](std::size_t i) {
    return std::ranges::count(ids, PrimaryIdOf({*table.record, span.first + i * table.list->stride})) == 0;
  };
  const auto gone = std::ranges::stable_partition(order, stays);
  table.list->reorder(rows, order.data());
  table.list->resize(rows, span.count - gone.size());
}

void ChangeRows(const Field& table, void* rows, const void* changed) {
  const std::size_t stride = table.list->stride;
  const ListOps::Span changes = table.list->span(changed);
  for (std::size_t i = 0; i < changes.count; ++i) {
    const RecordRef change(*table.record, const_cast<char*>(changes.first) + i * stride);
    // Taken anew for each change, because the resize below may have added a row.
    const ListOps::Span known = table.list->span(rows);
    std::size_t place = 0;
    while (place < known.count && PrimaryIdOf({*table.record, known.first + place * stride}) != PrimaryIdOf(change))
      ++place;
    // An unknown id ends the search at the count, so 3 rows become 4 and the change fills the new
    // one. A known id leaves the size alone.
    char* const first = table.list->resize(rows, std::max(known.count, place + 1));
    CopyDirtyFields({*table.record, first + place * stride}, change);
  }
}

// Change is the other half of GetDiff.
void Change(DataGame& game, DataGame& changed, std::vector<DataClassIds>& removed) {
  int index = 0;
  for (const Field& field : DataGame::TABLE) {
    void* const to = field.in(&game);
    void* const from = field.in(&changed);
    // The index must move on for lists too, so the bit is read ahead of the branches.
    const bool is_dirty = changed.fields_mask.IsDirty(index++);
    if (field.list) {
      // Removal goes first, so that a row both removed and sent again under its id stays, with
      // what was sent.
      RemoveRows(field, to, GetClassRemovedIds(removed, field.record->class_id));
      ChangeRows(field, to, from);
    } else if (is_dirty && field.kind == FieldKind::RECORD) {
      CopyDirtyFields({*field.record, to}, {*field.record, from});
    } else if (is_dirty) {
      CopyField(field, to, from);
    }
  }
}

// The index counts from 0 and levels from 1: index 11 is level 12. A game with no row for the main
// sequence is at level 1.
std::uint32_t LevelIn(const DataGame& game) {
  for (const DataLevelState& row : game.levels)
    if (row.level_sequence_proto_id == Configs::ID("@m3/sequences/main")) return row.current_level_index + 1;
  return 1;
}

std::int64_t CoinsIn(const DataGame& game) {
  std::int64_t coins = 0;
  for (const DataItem& row : game.items)
    if (row.proto_id == std::uint32_t(EnumStock::MONEY)) coins += row.amount;
  return coins;
}

}  // namespace

SaveService::SaveService(Gateway& gateway) : gateway(gateway) {
  // Made first, so that the handlers set below can take the place of its own.
  gateway.Get<AccountService>();
  ServeAccounts();
  gateway.On<RPC_CHECK_SAVE_CONFLICT>([this](auto& call) { call.rsp.conflict_ext_id = ConflictOf(call.req.ticket); });
  gateway.On<RPC_SAVE_GAME>([this](auto& call) { Save(call); });
  gateway.On<RPC_RESTORE_GAME>([this](auto& call) { Restore(call); });
}

// An account serves as its own ticket.
void SaveService::ServeAccounts() {
  gateway.On<RPC_CREATE_PLAYER>([this](auto& call) {
    // Players are never erased, so the count gives an unused id.
    const std::uint32_t id = AccountService::PLAYER_ID + std::uint32_t(players.size());
    players[id] = {.id = id, .account = Account(id, 1)};
    call.rsp.player_id = id;
    call.rsp.ext_id = players[id].account;
    call.rsp.stamp = gateway.now();
  });
  gateway.On<RPC_LOGIN>([](auto& call) { call.rsp.ticket = call.req.ext_id; });
  gateway.On<RPC_GET_IDENTITY>([this](auto& call) {
    const Player* const player = Find(call.req.id_type, call.req.id_value);
    if (!player) return;
    call.rsp.player_id = player->id;
    call.rsp.level = LevelIn(player->game);
    call.rsp.coins = CoinsIn(player->game);
    call.rsp.last_online = player->last_online;
  });
  gateway.On<RPC_TRY_ADD_IDENTITY>([this](auto& call) {
    const std::uint32_t me = PlayerWith(call.req.ticket).id;
    // Whoever came first keeps the identity: try_emplace leaves an owner in place, and adding
    // one's own again is no error.
    const std::uint32_t owner = identities.try_emplace(call.req.id_value, me).first->second;
    if (owner == me) return;
    call.rsp.error = RpcErrorAddIdentity::EXISTS;
    call.rsp.conflict_player_id = owner;
  });
}

// Only the number ahead of the dash counts, so 1001-1 and 1001-3 both find player 1001. Whether
// the account still holds the save is for ConflictOf to say.
SaveService::Player& SaveService::PlayerWith(const std::string& account) {
  const auto player = players.find(std::uint32_t(std::atoi(account.c_str())));
  if (player == players.end()) throw Gateway::Refusal{EnumServerError::BAD_PLAYER};
  return player->second;
}

// An account of no known player is refused, while another unknown identity gives null.
SaveService::Player* SaveService::Find(EnumClientIdentity type, const std::string& value) {
  if (type == EnumClientIdentity::EXT_ID) return &PlayerWith(value);
  const auto owner = identities.find(value);
  return owner == identities.end() ? nullptr : &players.at(owner->second);
}

std::string SaveService::ConflictOf(const std::string& account) {
  const Player& player = PlayerWith(account);
  // Until the first save there is nothing to fight over, so any account of the player may go on.
  if (player.game.ext_id.empty() || player.account == account) return "";
  // The number is not used up here: asking again gives the same account, the one that the next
  // restore will make.
  return Account(player.id, player.accounts + 1);
}

void SaveService::Save(RPC_SAVE_GAME& call) {
  // Checked before anything is written, so a device that lost the save cannot overwrite it.
  call.rsp.conflict_ext_id = ConflictOf(call.req.ticket);
  if (!call.rsp.conflict_ext_id.empty()) {
    call.rsp.error = RpcErrorSaveGame::CONFLICT;
    return;
  }
  Player& player = PlayerWith(call.req.ticket);
  if (!call.req.delta_save)
    player.game = call.req.data;
  else if (player.game.ext_id.empty())
    throw Error("A save says what has changed in a game that the servers never got");
  else
    Change(player.game, WithMasks(call.req.data, gateway.bytes_of_call), call.req.removed_ids);
  player.last_online = gateway.now();
}

void SaveService::Restore(RPC_RESTORE_GAME& call) {
  Player* const player = Find(call.req.id_type, call.req.id_value);
  Player& mine = PlayerWith(call.req.ticket);
  if (!player) {
    call.rsp.error = RpcErrorRestoreGame::NOT_FOUND;
  } else if (!call.req.keep_my_data) {
    // The new account goes to both the player and the game, so the device with the old one meets a
    // conflict at its next save.
    player->game.ext_id = player->account = Account(player->id, ++player->accounts);
    call.rsp.restored = player->game;
  } else if (player == &mine) {
    // The device keeps its own data and holds the save again; from now on the conflict is for the
    // others.
    mine.account = call.req.ticket;
  } else {
    // The identity now leads to the caller's player, and the other player's game stays as it was.
    identities[call.req.id_value] = mine.id;
  }
}

}  // namespace game
