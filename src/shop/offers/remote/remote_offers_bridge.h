// RemoteOffersBridge connects the game with the remote offers service: it says who the player is, asks for the
// timetable, and answers what the service holds for an offer of the game.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "records/offers/base_enums.h"
#include "records/shared/limits_enums.h"
#include "shop/offers/remote/remote_offers_sdk.h"

namespace game {

class RemoteOffersBridge {
 public:
  using EnumRemoteOfferType = loom::EnumRemoteOfferType;

  static constexpr EnumLimit limit = EnumLimit::remote_offer;          // how often each was shown, by its id
  static constexpr EnumLimit limit_uid = EnumLimit::remote_offer_uid;  // the same by the uid of the game's offer

  // The plan's switch decides for as long as the bridge lives, and so does a missing address.
  RemoteOffersBridge(Http& http, EnumRemoteOfferState mode);
  ~RemoteOffersBridge() { syncing.Cancel(); }

  bool IsEnabled() const { return sdk != nullptr; }
  bool IsReady() const { return syncing.IsDone(); }
  void Sync();  // not while another sync is under way
  void SendStats(std::uint32_t remote_offer_id, loom::StatsEventType type, std::int64_t gross = 0);

  // The Get functions return null unless the service is used. The functions that search by type leave out offers that
  // were shown often enough.
  const loom::RemoteOffer* GetActiveOfferByType(EnumRemoteOfferType type, std::uint32_t uid) const;
  const loom::RemoteOffer* GetOfferByType(EnumRemoteOfferType type, std::uint32_t uid) const;
  const loom::RemoteOffer* GetOfferById(std::uint32_t remote_offer_id) const;
  bool CheckOfferLimit(std::uint32_t remote_offer_id, std::uint32_t uid) const;  // whether it is reached
  void IncOfferLimit(std::uint32_t remote_offer_id);

 private:
  static bool IsUsed(EnumRemoteOfferState mode);
  static loom::SdkConfig MakeConfig();
  Task<void> DoSync();
  void OnSyncComplete(const std::vector<loom::RemoteOffer>& offers);
  static void ReportOnce(const loom::RemoteOffer& offer);

  std::unique_ptr<loom::Sdk> sdk;                   // none: the service isn't used
  std::vector<loom::RemoteOffer> last_sync_offers;  // by their ids
  Task<void> syncing;
};

struct SideActivity MakeSideActivity(RemoteOffersBridge& bridge);  // side_activity.cpp

}  // namespace game
