#include "shop/offers/update/update_offer_image_storage.h"

#include <algorithm>
#include <filesystem>

#include "assets/files/hash.h"
#include "common/settings.h"
#include "engine/device/files.h"
#include "engine/drawing/png.h"

namespace game {

namespace {

std::filesystem::path FileOf(const std::string& hash) {
  return Below(GameFolders().data, hash + ".png").value_or("");
}

}  // namespace

void UpdateOfferImageStorage::Load(const std::vector<UpdateOfferResource>& resources) {
  url2hash.clear();
  for (const UpdateOfferResource& resource : resources) url2hash[resource.url] = resource.hash;
}

std::vector<UpdateOfferResource> UpdateOfferImageStorage::Save() const {
  std::vector<UpdateOfferResource> resources;
  for (const auto& [url, hash] : url2hash) {
    resources.emplace_back().url = url;
    resources.back().hash = hash;
  }
  return resources;
}

void UpdateOfferImageStorage::Update(const std::vector<UpdateOfferInfo>& offers) {
  for (const auto& [url, hash] : url2hash) {
    const bool is_needed = std::ranges::any_of(
        offers, [&](const UpdateOfferInfo& offer) { return offer.icon_url == url || offer.image_url == url; });
    std::error_code already_gone;
    if (!is_needed) std::filesystem::remove(FileOf(hash), already_gone);
  }
}

Task<WebTexture> UpdateOfferImageStorage::Download(std::string url) {
  if (url.empty()) co_return nullptr;
  co_return co_await ImageDownload::LoadTexture(Settings::HTTP_RESOURCES_ROOT + url).ToItsEnd();
}

WebTexture UpdateOfferImageStorage::FindFile(const std::string& url) const {
  const auto known = url2hash.find(url);
  if (known == url2hash.end()) return nullptr;
  return ImageDownload::Decode(ReadFile(FileOf(known->second), ImageDownload::LARGEST_FILE).value_or(""));
}

// A picture that can't be written is asked for again after the next start.
void UpdateOfferImageStorage::Store(const std::string& url, const Picture& picture) {
  const std::string hash = std::to_string(Hash::CRC32(url));
  url2hash[url] = hash;
  WriteFile(FileOf(hash), EncodePng(picture));
}

}  // namespace game
