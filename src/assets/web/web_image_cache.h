// WebImageCache keeps downloaded pictures by their address.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "assets/web/image_download.h"
#include "assets/web/lru_cache.h"

namespace game {

class CacheableWebImage {
 public:
  static std::string GetCurrentTime();

  CacheableWebImage() = default;
  CacheableWebImage(WebTexture data, std::string timestamp)
      : LastModified(std::move(timestamp)), _data(std::move(data)) {}

  std::string GetBytes() const;  // a PNG file
  bool Load(const std::string& bytes);
  std::int64_t SizeInBytes() const;
  const WebTexture& texture() const { return _data; }

  std::string LastModified;  // UTC

 private:
  WebTexture _data;
};

class WebImageCache final : public LRUCache<CacheableWebImage> {
 public:
  using LRUCache::LRUCache;

  void SetTextureForURL(const std::string& url, WebTexture texture);
  std::shared_ptr<CacheableWebImage> TextureResourceForURL(const std::string& url) { return ResourceForKey(url); }
};

}  // namespace game
