// SocnetImagesCache fetches people's pictures from a social network, and keeps them in memory and in files.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "account/social/network.h"
#include "assets/web/image_download.h"
#include "core/owned.h"
#include "engine/base/task.h"

namespace game {

class SocnetImagesCache final : public Object {
 public:
  using OnTexture = std::function<void(WebTexture)>;  // none where there is no picture

  static constexpr std::int64_t MEM_LIMIT_BYTES = 8 << 20;
  static constexpr const char* TMP_DIR = "avatar_cache";
  static constexpr std::int64_t FILE_TTL = 604'800;
  inline static std::string DEFAULT_EMPTY_AVATAR;  // a deployment's

  void RetrieveAvatarTexture(INetwork& network, const std::string& social_id, OnTexture callback);
  Task<void> RetrieveImageTexture(std::string url, OnTexture callback);
  void TrimMemory();  // the files stay

  static std::string FallbackAvatarURL(const INetwork* network, const std::string& social_id);
  static std::string CacheURL(const std::string& url);  // without what changes from request to request

 private:
  struct Store;
  Store& store();

  Owned<Store> store_;  // made when it is first needed
};

}  // namespace game
