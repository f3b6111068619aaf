#include "shop/offers/remote/remote_offers_bridge.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/platform.h"
#include "common/settings.h"
#include "progression/inventory/limits.h"
#include "shop/billing/payments_history.h"
#include "shop/offers/core/special_offers_manager.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "shop/offers/remote/loom_log.h"
#include "shop/offers/remote/remote_gift_for_payment.h"

namespace game {

using loom::EnumFilterType;
using loom::FilterValue;
using loom::RemoteOffer;

RemoteOffersBridge::RemoteOffersBridge(Http& http, EnumRemoteOfferState mode) {
  if (!IsUsed(mode)) return;
  loom::Log::is_on = Platform::IsAndroidBuiltForUpload();
  sdk = std::make_unique<loom::Sdk>(http, MakeConfig());
  last_sync_offers = sdk->GetCachedOffers();
}

// The token would be read on the way to an address without encryption.
bool RemoteOffersBridge::IsUsed(EnumRemoteOfferState mode) {
  const bool is_on = mode == EnumRemoteOfferState::ON || (mode == EnumRemoteOfferState::QA && StatsUtil::IsQAUser());
  return is_on && Settings::SOUK_WEB_HOST.starts_with("https://");
}

loom::SdkConfig RemoteOffersBridge::MakeConfig() {
  loom::SdkConfig config;
  config.api = {.url = Settings::SOUK_WEB_HOST, .token = Settings::SOUK_TOKEN, .timeout = Settings::SOUK_TIMEOUT};
  config.client_id = StatsUtil::GetInGamePlayerId;
  config.is_sane = [](const RemoteOffer& offer) { return RemoteGiftForPayment::IsSane(offer); };
  const auto number = [](auto value) -> FilterValue { return std::int64_t(value); };
  config.filters = {
      {EnumFilterType::ltv, [=] { return number(G::self->billing_history->GetGrossPaymentsSum()); }},
      {EnumFilterType::level, [=] { return number(StatsUtil::GetMainPlaythroughM3LevelNumber()); }},
      {EnumFilterType::country, []() -> FilterValue { return StatsUtil::GetCountryCode(); }},
      {EnumFilterType::billing_table,
       []() -> FilterValue { return StatsUtil::GetBillingTableName(StatsUtil::billing_table_id); }},
      {EnumFilterType::for_qa, [=] { return number(StatsUtil::IsQAUser()); }},
      {EnumFilterType::version, [=] { return number(Settings::VERSION_CODE()); }},
  };
  return config;
}

// The timetable

void RemoteOffersBridge::Sync() {
  if (sdk && IsReady()) syncing = DoSync();
}

Task<void> RemoteOffersBridge::DoSync() {
  co_await sdk->Sync().ToItsEnd();
  OnSyncComplete(sdk->GetCachedOffers());
}

void RemoteOffersBridge::OnSyncComplete(const std::vector<RemoteOffer>& offers) {
  const bool is_same = std::ranges::equal(offers, last_sync_offers, {}, &RemoteOffer::id, &RemoteOffer::id);
  last_sync_offers = offers;
  if (is_same) return;
  G::self->special_offers->GetSubManager<SpecialOffersSubManagerRegular>()->RefreshActiveList();
  std::ranges::for_each(offers, ReportOnce);
}

void RemoteOffersBridge::ReportOnce(const RemoteOffer& offer) {
  if (G::self->limits->IncIfNotMax({EnumLimit::remote_offer_sync, offer.id}, G::GetTimeStamp()))
    GameAnalytics::Event(GameAnalytics::MakeEventRemoteOfferDebug(offer.id, "sync"));
}

const RemoteOffer* RemoteOffersBridge::GetActiveOfferByType(EnumRemoteOfferType type, std::uint32_t uid) const {
  for (const RemoteOffer& offer : last_sync_offers)
    if (offer.type == type && offer.IsActive() && !CheckOfferLimit(offer.id, uid)) return &offer;
  return nullptr;
}

const RemoteOffer* RemoteOffersBridge::GetOfferByType(EnumRemoteOfferType type, std::uint32_t uid) const {
  for (const RemoteOffer& offer : last_sync_offers)
    if (offer.type == type && !CheckOfferLimit(offer.id, uid)) return &offer;
  return nullptr;
}

const RemoteOffer* RemoteOffersBridge::GetOfferById(std::uint32_t remote_offer_id) const {
  const auto found = std::ranges::find(last_sync_offers, remote_offer_id, &RemoteOffer::id);
  return found != last_sync_offers.end() ? &*found : nullptr;
}

bool RemoteOffersBridge::CheckOfferLimit(std::uint32_t remote_offer_id, std::uint32_t uid) const {
  const Limits& limits = *G::self->limits;
  return limits.IsMax({limit, remote_offer_id}) || (uid != 0 && limits.IsMax({limit_uid, uid}));
}

void RemoteOffersBridge::IncOfferLimit(std::uint32_t remote_offer_id) {
  G::self->limits->Inc({limit, remote_offer_id}, G::GetTimeStamp());
  GameAnalytics::Event(GameAnalytics::MakeEventRemoteOfferDebug(remote_offer_id, "start"));
}

void RemoteOffersBridge::SendStats(std::uint32_t remote_offer_id, loom::StatsEventType type, std::int64_t gross) {
  if (sdk) sdk->SendStats({.offer_id = remote_offer_id, .type = type, .gross = gross});
}

}  // namespace game
