#include "shop/offers/update/update_offer_hub.h"

#include <algorithm>

#include "common/g.h"
#include "records/net/offer_calls.h"

namespace game {

void UpdateOfferHub::Tick() {
  for (const UpdateOfferInfo& offer : available) {
    TryLoad(offer.image_url);
    TryLoad(offer.icon_url);
  }
}

// The list stays as it was when the servers don't answer.
Task<void> UpdateOfferHub::DoSync() {
  if (std::exchange(in_sync, true)) co_return;
  const std::weak_ptr still_there = alive;
  RPC_UPDATE_OFFER_SYNC call;
  const bool has_answer = co_await api->Call(call);
  if (still_there.expired()) co_return;
  in_sync = false;
  if (!has_answer) co_return;
  available = std::move(call.rsp.available);
  image_storage.Update(available);
}

std::optional<UpdateOfferData> UpdateOfferHub::GetActive(std::uint32_t stamp, const Test& fits) const {
  const auto offer = std::ranges::find_if(available, [&](const UpdateOfferInfo& info) {
    return info.stime <= stamp && stamp <= info.ftime && (!fits || fits(info));
  });
  if (offer == available.end()) return std::nullopt;
  Sprite *const icon = FindSprite(offer->icon_url), *const image = FindSprite(offer->image_url);
  if (!icon || !image) return std::nullopt;
  return UpdateOfferData{*offer, icon, image};
}

// Pictures

void UpdateOfferHub::TryLoad(const std::string& url) {
  if (FindSprite(url) || loading.contains(url)) return;
  const auto failed = failures.find(url);
  if (failed != failures.end() && G::GetTimeStamp() < failed->second + RETRY_PAUSE) return;
  if (const WebTexture stored = image_storage.FindFile(url)) return Keep(url, *stored);
  loading.insert(url);
  Load(url).Forget();
}

Task<void> UpdateOfferHub::Load(std::string url) {
  const std::weak_ptr still_there = alive;
  const WebTexture picture = co_await UpdateOfferImageStorage::Download(url).ToItsEnd();
  if (still_there.expired()) co_return;
  loading.erase(url);
  if (!picture) {
    failures[url] = G::GetTimeStamp();
    co_return;
  }
  image_storage.Store(url, *picture);
  Keep(url, *picture);
}

void UpdateOfferHub::Keep(const std::string& url, const Picture& picture) {
  url2sprite[url] = Sprite::Make(url, picture);
}

Sprite* UpdateOfferHub::FindSprite(const std::string& url) const {
  const auto found = url2sprite.find(url);
  return found == url2sprite.end() ? nullptr : found->second.get();
}

// Data on this device

UpdateOfferHubLocalData UpdateOfferHub::GetDataToSave() {
  UpdateOfferHubLocalData data;
  data.available = available;
  data.url2hash = image_storage.Save();
  return data;
}

void UpdateOfferHub::OnLoad(UpdateOfferHubLocalData& data) {
  available = std::move(data.available);
  image_storage.Load(data.url2hash);
  Tick();
}

}  // namespace game
