/*
 * Keeps the list of pending rows and decides which of them wait, how they are grouped and what
 * they pay. Rows from the server and from the save both go through Update, which matches them by
 * id and player and lets a settled status win. Callers take a group from TryFindFirstPendings and
 * hand it back to ReceivePendings, which settles the rows and announces their items in one event.
 * Rows stay in the list after that, since they are what stops a repeated row from paying again.
 */
#include "progression/mail/pendings.h"

#include <algorithm>

#include "common/g.h"
#include "common/settings.h"
#include "net/server_api.h"
#include "progression/inventory/inventory.h"
#include "records/net/account_calls.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {
namespace {

constexpr double PENDINGS_TIMEOUT = 3;

// A gift or a link that this version of the game doesn't know waits for one that does. The link is in the texts.
bool StillWaits(const DataPending& row) {
  if (row.status != EnumPendingStatus::Pending) return false;
  if (row.purpose == EnumPendingPurpose::FollowingLink && !row.text_config.empty() &&
      !G::self->conf->FindByStrID<ConfPending>(row.text_config))
    return false;
  // A row that fails here isn't dropped. It stays in the list as pending and counts as soon as the
  // configuration has its item.
  return row.proto_id == 0 || G::self->conf->Find<ConfBase>(row.proto_id);
}

}  // namespace

Task<void> Pendings::Sync(ServerAPI& server) {
  // The weak pointer lives in the coroutine, not in the object, so it can still be asked after the
  // await when this object may be gone. Update must not run before that check.
  const std::weak_ptr<bool> alive = lifetime;
  const LoadPendingResult result = co_await CheckLoadPending(server);
  if (result.IsOk() && !alive.expired()) Update(*result.list);
}

Task<Pendings::LoadPendingResult> Pendings::CheckLoadPending(ServerAPI& server) {
  LoadPendingResult result;
  // Neither a list nor an error is set, so IsOk is false and Sync changes nothing.
  if (!Settings::USE_SERVER) co_return result;
  RPC_GET_PENDINGS call;
  if (co_await server.Call(call, PENDINGS_TIMEOUT))
    result.list = std::move(call.rsp.pendings);
  else if (const RemoteError* const error = RemoteErrorOf(call))
    result.rpc_error = *error;
  co_return result;
}

void Pendings::Update(const std::vector<DataPending>& rows) {
  const std::uint32_t count_before = CountPendings();
  // The row is a copy, because its status may be altered and it is then moved into the list.
  for (DataPending row : rows) {
    const auto known = std::ranges::find_if(list, [&](const DataPending& own) { return IsEqual(own, row); });
    if (known == list.end()) {
      list.push_back(std::move(row));
      continue;
    }
    // The other fields still take the newer values, just the settled status is carried over.
    if (known->status != EnumPendingStatus::Pending) row.status = known->status;
    *known = std::move(row);
  }
  // Compares groups and not rows: one more row for a group that waits already raises no event.
  if (CountPendings() != count_before) OnChangedPending();
}

std::uint32_t Pendings::CountPendings() const {
  const auto leads = [this](const DataPending& row) { return StillWaits(row) && IsFirstPending(row); };
  return std::uint32_t(std::ranges::count_if(list, leads));
}

std::uint32_t Pendings::CountPendings(EnumPendingPurpose purpose) const {
  const auto leads = [&](const DataPending& row) {
    return StillWaits(row) && row.purpose == purpose && IsFirstPending(row);
  };
  return std::uint32_t(std::ranges::count_if(list, leads));
}

bool Pendings::IsFirstPending(const DataPending& row) const {
  for (const DataPending& earlier : list) {
    // The search stops at the row itself, so only rows before it can take the lead. Settled ones
    // don't, and the next waiting row moves up.
    if (IsEqual(earlier, row)) break;
    const bool is_same_group = earlier.tag != 0 && earlier.tag == row.tag && earlier.purpose == row.purpose;
    if (StillWaits(earlier) && is_same_group) return false;
  }
  return true;
}

bool Pendings::TryFindFirstPendings(EnumPendingPurpose purpose, std::vector<DataPending>& group) const {
  group.clear();
  for (const DataPending& row : list) {
    if (!StillWaits(row) || row.purpose != purpose) continue;
    // The first match sets the tag. An untagged row stays alone, as tag 0 makes no group.
    if (group.empty() || (row.tag != 0 && row.tag == group.front().tag)) group.push_back(row);
    if (group.size() == MAX_GROUP_SIZE) break;
  }
  return !group.empty();
}

void Pendings::ReceivePendings(const std::vector<DataPending>& group, EnumPendingStatus status) {
  std::vector<ItemAmount> rewards;
  for (const DataPending& row : group) CompletePending(row, rewards, status);
  // By now the rows are settled, so a handler that looks at the list no longer finds them waiting.
  if (!rewards.empty()) OnGetPendingReward(rewards);
}

void Pendings::CompletePending(const DataPending& row, std::vector<ItemAmount>& rewards, EnumPendingStatus status) {
  for (DataPending& own : list) {
    // A row that was settled before is passed over, which makes a second call with the same group
    // harmless. Item and amount come from the stored row, not from the caller's copy.
    if (!StillWaits(own) || !IsEqual(own, row)) continue;
    own.status = status;
    if (status == EnumPendingStatus::Complete && own.proto_id != 0 && own.amount != 0)
      rewards.push_back(IInventory::MakeItem(own.proto_id, own.amount));
  }
}

void Pendings::Load(DataGame& state) {
  // Merges instead of replacing, so a row that is settled in either place ends up settled.
  Update(state.pendings);
}

void Pendings::Save(DataGame& state) {
  state.pendings = list;
}

}  // namespace game
