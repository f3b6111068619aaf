// SpecialOfferMock previews gifts for payments: placed in a scene beside their panel, it fills it with an offer that
// runs for nobody else.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "shop/offers/core/special_offers_shared.h"

namespace game {

class SpecialOfferGiftForPayment;
struct ConfSpecialOfferGiftForPayment;

class SpecialOfferMock final : public Component {
 public:
  static constexpr const char* NAME = "special_offer_mock";
  static void Fields(auto& field) {
    field("strid", &SpecialOfferMock::strid);
    field("ui", &SpecialOfferMock::ui);
    field("offset", &SpecialOfferMock::offset);
  }
  SpecialOfferMock();
  ~SpecialOfferMock() override;

  void OnCreated() override;

  std::string strid;         // of the offer's record
  Ref<SceneObject> ui;       // the panel
  std::uint32_t offset = 0;  // seconds; shows what it looks like later

 private:
  Task<void> Preview();
  void Init();
  void SetupGiftForPayment(const ConfSpecialOfferGiftForPayment& conf);
  std::uint32_t GetTimeStamp() const;

  SpecialOffersShared shared;  // nothing takes windows out of its queues
  std::unique_ptr<SpecialOfferGiftForPayment> offer;
};

}  // namespace game
