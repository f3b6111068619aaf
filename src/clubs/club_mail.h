// The player's club mail: gifts from other players, and invitations to their clubs. The servers send it again and
// again, so what was claimed is kept until they say so, too.
#pragma once

#include <cstdint>
#include <vector>

#include "core/hlist.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/save/clubs.h"
#include "save/persistent.h"

namespace game {

class ClubGifts final : public IPersistent {
 public:
  using Rows = HList<DataClubGift>;

  // Walks over the unclaimed ones.
  struct Iterator {
    bool Next();

    const std::vector<DataClubGift>& all;
    std::int32_t idx = 0;
    const DataClubGift* gift = nullptr;
  };
  Iterator GetIterator() const { return {gifts}; }

  std::int32_t Count() const;  // of the unclaimed ones
  bool HasUnclaimedLifes() const;
  Rows GetAll(EnumClubGiftType type, std::uint32_t sender_id) const;
  Rows Claim(const Rows& rows, EnumClubGiftType type);  // those that are claimed now
  bool ClaimOne(const DataClubGift& row);
  static std::int32_t FindByIdx(const std::vector<DataClubGift>& list, std::uint32_t id);  // -1: none

  void SyncWithRemote(const std::vector<DataClubGift>& server_rows);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Event<std::int32_t> OnReceived;  // so many at once
  std::vector<DataClubGift> gifts;
};

class ClubInvites final : public IPersistent {
 public:
  struct Iterator {
    bool Next();

    const std::vector<DataClubInvite>& all;
    std::int32_t idx = 0;
    const DataClubInvite* invite = nullptr;
  };
  Iterator GetIterator() const { return {invites}; }

  std::int32_t Count() const;
  bool Claim(const DataClubInvite& row);
  void ClaimAllTo(std::uint32_t club_id);  // the player is in that club
  static std::int32_t FindByIdx(const std::vector<DataClubInvite>& list, std::uint32_t id);

  // An invitation that comes before clubs are unlocked is never shown.
  void SyncWithRemote(bool clubs_unlocked, const std::vector<DataClubInvite>& server_rows);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  std::vector<DataClubInvite> invites;
};

}  // namespace game
