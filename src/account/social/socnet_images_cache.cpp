/*
 * Gets pictures by address, from a cache in memory and files or else by download.
 * RetrieveAvatarTexture first finds a person's address, by asking the network when logged in and
 * by FallbackAvatarURL when not, and then joins RetrieveImageTexture. There CacheURL makes the
 * key, and only a miss leads to a download.
 */
#include "account/social/socnet_images_cache.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "account/social/social_extensions.h"
#include "account/social/social_sdk.h"
#include "account/social/socnet.h"
#include "assets/web/web_image_cache.h"
#include "engine/base/url_encoding.h"

namespace game {

struct SocnetImagesCache::Store {
  CacheStorageHybrid<CacheableWebImage> storage_{TMP_DIR, FILE_TTL};
  // Stands after storage_ because it is built on it: members are made in this order and destroyed
  // in reverse.
  WebImageCache cache_{MEM_LIMIT_BYTES, storage_};
};

SocnetImagesCache::Store& SocnetImagesCache::store() {
  if (!store_) store_ = std::make_unique<Store>();
  return *store_;
}

void SocnetImagesCache::RetrieveAvatarTexture(INetwork& network, const std::string& social_id, OnTexture callback) {
  if (!network.IsLoggedIn()) return RetrieveImageTexture(FallbackAvatarURL(&network, social_id), callback).Forget();
  // The profile may arrive after this object has gone; the callback is then dropped.
  SocialExtensions::FetchSingleProfile(network, social_id, [self = Ref(this), callback](const SocNetPerson& person) {
    if (self) self->RetrieveImageTexture(person.avatar_url, callback).Forget();
  });
}

// The address comes from outside: only the web is asked.
Task<void> SocnetImagesCache::RetrieveImageTexture(std::string url, OnTexture callback) {
  if (!url.starts_with("https://") && !url.starts_with("http://")) co_return callback(nullptr);
  const std::string key = CacheURL(url);
  if (const auto kept = store().cache_.TextureResourceForURL(key)) co_return callback(kept->texture());
  const Ref self(this);
  const WebTexture texture = co_await ImageDownload::LoadTexture(url);
  // Only a picture that came is kept, so a failed download is tried again next time. The caller
  // hears of the outcome even if the cache has gone meanwhile.
  if (self && texture) store().cache_.SetTextureForURL(key, texture);
  callback(texture);
}

void SocnetImagesCache::TrimMemory() {
  if (store_) store_->storage_.TrimRAM();
}

std::string SocnetImagesCache::FallbackAvatarURL(const INetwork* network, const std::string& social_id) {
  if (!dynamic_cast<const FacebookNetwork*>(network) || !SocialSdk::device) return DEFAULT_EMPTY_AVATAR;
  return SocialSdk::device->GraphAddress() + UrlEncode(social_id) +
         "/picture?height=" + std::to_string(Socnet::PreferredAvatarResolution);
}

std::string SocnetImagesCache::CacheURL(const std::string& url) {
  const std::size_t mark = url.find('?');
  std::string key = url.substr(0, mark);
  char separator = '?';
  // Without a '?' mark is npos, the key is the whole address and the loop doesn't run.
  // "/face?hash=1&id=5" loses its hash and gives "/face?id=5", as does "/face?id=5&ext=2". The
  // order of the remaining parameters still counts.
  for (std::size_t at = mark; at < url.size();) {
    const std::size_t end = std::min(url.find('&', at + 1), url.size());
    const std::string parameter = url.substr(at + 1, end - at - 1);
    const std::string name = parameter.substr(0, parameter.find('='));
    // The first parameter kept gets the '?', even if others before it were dropped; later ones get
    // '&'.
    if (name != "ext" && name != "hash") key += std::exchange(separator, '&') + parameter;
    at = end;
  }
  return key;
}

}  // namespace game
