// UpdateOfferImageStorage loads the pictures of update offers from the web, and keeps them in files for later starts.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "assets/web/image_download.h"
#include "records/net/offer_calls.h"

namespace game {

class UpdateOfferImageStorage {
 public:
  void Load(const std::vector<UpdateOfferResource>& resources);
  std::vector<UpdateOfferResource> Save() const;
  void Update(const std::vector<UpdateOfferInfo>& offers);  // drops the files that none of them needs

  static Task<WebTexture> Download(std::string url);  // none when it can't be had
  WebTexture FindFile(const std::string& url) const;
  void Store(const std::string& url, const Picture& picture);

 private:
  std::map<std::string, std::string> url2hash;  // the files' names without their extension
};

}  // namespace game
