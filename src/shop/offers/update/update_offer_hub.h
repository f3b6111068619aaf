// UpdateOfferHub has the offers to update the game, as the servers announce them. An offer can be shown once its
// pictures are there. They are kept for starts without a network.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/task.h"
#include "net/feature_gateways.h"
#include "records/local/update_offer_hub.h"
#include "save/local_persistent.h"
#include "shop/offers/update/update_offer_data.h"
#include "shop/offers/update/update_offer_image_storage.h"

namespace game {

using IUpdateOfferServerAPI = ISimpleServerAPI;
using UpdateOfferServerAPI = FeatureAPI<Settings::UPDATE_OFFER_GATEWAY>;

class UpdateOfferHub final : public ILocalPersistent<UpdateOfferHubLocalData> {
 public:
  static constexpr const char* LOCAL_STORAGE_KEY = "update_offer_hub";
  static constexpr std::uint32_t RETRY_PAUSE = 30;  // seconds after a picture could not be had

  explicit UpdateOfferHub(std::unique_ptr<IUpdateOfferServerAPI> api) : api(std::move(api)) {}

  void Tick();  // loads pictures that are missing
  void Sync() { DoSync().Forget(); }
  // The first offer that fits and whose time it is, with its pictures; none also while they load.
  using Test = std::function<bool(const UpdateOfferInfo&)>;
  std::optional<UpdateOfferData> GetActive(std::uint32_t stamp, const Test& fits = nullptr) const;

  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  UpdateOfferHubLocalData GetDataToSave() override;
  void OnLoad(UpdateOfferHubLocalData& data) override;

 private:
  Task<void> DoSync();
  void TryLoad(const std::string& url);
  Task<void> Load(std::string url);
  void Keep(const std::string& url, const Picture& picture);
  Sprite* FindSprite(const std::string& url) const;

  const std::unique_ptr<IUpdateOfferServerAPI> api;
  std::vector<UpdateOfferInfo> available;
  UpdateOfferImageStorage image_storage;
  std::map<std::string, std::unique_ptr<Sprite>> url2sprite;
  std::set<std::string> loading;
  std::map<std::string, std::uint32_t> failures;  // when each picture could not be had
  bool in_sync = false;
  const std::shared_ptr<const bool> alive = std::make_shared<const bool>();  // for answers that come late
};

struct SideActivity MakeSideActivity(UpdateOfferHub& hub);  // side_activity.cpp

}  // namespace game
