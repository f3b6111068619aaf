#include "clubs/club_mail.h"

#include <algorithm>
#include <utility>

#include "common/g.h"
#include "records/save/state.h"
#include "save/claimed_rows.h"
#include "save/configs.h"

namespace game {
namespace {

template <class Iterator, class Row>
bool NextUnclaimed(Iterator& at, const Row*& found) {
  while (at.idx < std::int32_t(at.all.size())) {
    const Row& row = at.all[std::size_t(at.idx++)];
    if (row.claimed) continue;
    found = &row;
    return true;
  }
  return false;
}

template <class Row>
std::int32_t CountUnclaimed(const std::vector<Row>& rows) {
  return std::int32_t(std::ranges::count(rows, 0, &Row::claimed));
}

template <class Row>
std::int32_t IndexOf(const std::vector<Row>& rows, std::uint32_t id) {
  const auto found = std::ranges::find(rows, id, &Row::id);
  return found == rows.end() ? -1 : std::int32_t(found - rows.begin());
}

// A damaged save may hold several rows of one id. A row that stayed unclaimed would come again without end.
template <class Row>
bool MarkClaimed(std::vector<Row>& rows, std::uint32_t id) {
  bool is_news = false;
  for (Row& row : rows)
    if (row.id == id && !std::exchange(row.claimed, 1)) is_news = true;
  return is_news;
}

}  // namespace

// Gifts

bool ClubGifts::Iterator::Next() {
  return NextUnclaimed(*this, gift);
}

std::int32_t ClubGifts::Count() const {
  return CountUnclaimed(gifts);
}

bool ClubGifts::HasUnclaimedLifes() const {
  return std::ranges::any_of(
      gifts, [](const DataClubGift& gift) { return !gift.claimed && gift.gift_type == EnumClubGiftType::LIFE; });
}

// GetAll leaves out items that this version doesn't know: they wait in the mail for one that does.
ClubGifts::Rows ClubGifts::GetAll(EnumClubGiftType type, std::uint32_t sender_id) const {
  Rows found;
  for (Iterator at = GetIterator(); at.Next();)
    if (at.gift->gift_type == type && at.gift->sender_id == sender_id &&
        G::self->conf->Find<ConfBase>(at.gift->item_proto_id))
      found.Add(*at.gift);
  return found;
}

ClubGifts::Rows ClubGifts::Claim(const Rows& rows, EnumClubGiftType type) {
  Rows claimed;
  for (const DataClubGift& row : rows)
    if (row.gift_type == type && ClaimOne(row)) claimed.Add(row);
  return claimed;
}

bool ClubGifts::ClaimOne(const DataClubGift& row) {
  return MarkClaimed(gifts, row.id);
}

std::int32_t ClubGifts::FindByIdx(const std::vector<DataClubGift>& list, std::uint32_t id) {
  return IndexOf(list, id);
}

void ClubGifts::SyncWithRemote(const std::vector<DataClubGift>& server_rows) {
  std::int32_t received = 0;
  MergeClaimedRows(gifts, server_rows, [&](const DataClubGift& gift) { received += gift.claimed ? 0 : 1; });
  if (received > 0) OnReceived(received);
}

void ClubGifts::Load(DataGame& state) {
  gifts = state.club_gifts;
}

void ClubGifts::Save(DataGame& state) {
  state.club_gifts = gifts;
}

// Invites

bool ClubInvites::Iterator::Next() {
  return NextUnclaimed(*this, invite);
}

std::int32_t ClubInvites::Count() const {
  return CountUnclaimed(invites);
}

bool ClubInvites::Claim(const DataClubInvite& row) {
  return MarkClaimed(invites, row.id);
}

void ClubInvites::ClaimAllTo(std::uint32_t club_id) {
  for (DataClubInvite& invite : invites)
    if (invite.club_id == club_id) invite.claimed = 1;
}

std::int32_t ClubInvites::FindByIdx(const std::vector<DataClubInvite>& list, std::uint32_t id) {
  return IndexOf(list, id);
}

void ClubInvites::SyncWithRemote(bool clubs_unlocked, const std::vector<DataClubInvite>& server_rows) {
  MergeClaimedRows(invites, server_rows, [&](DataClubInvite& invite) {
    if (!clubs_unlocked) invite.claimed = 1;
  });
}

void ClubInvites::Load(DataGame& state) {
  invites = state.club_invites;
}

void ClubInvites::Save(DataGame& state) {
  state.club_invites = invites;
}

}  // namespace game
