// The panel of a gift-for-payment offer: each pack as two plates, without and with its gift, in a row that opens at the
// pack that suits the player.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "shop/billing/offer.h"
#include "ui/place.h"

namespace game {

class SpecialOfferGiftForPayment;

// UIGiftForPaymentPlate is one side of a pack. Its "rows" hold rows of reward panels; "icon", "btn" and "gift_text" may
// be missing.
class UIGiftForPaymentPlate final {
 public:
  using Buy = std::function<void(const OfferPtr&)>;

  UIGiftForPaymentPlate(SceneObject& plate, SpecialOfferGiftForPayment& special_offer, OfferPtr offer)
      : plate(plate), special_offer(special_offer), offer(std::move(offer)) {}

  void Init(const Buy& on_buy, const std::vector<ItemAmount>& rewards);

 private:
  void InitRewardSlots(const std::vector<ItemAmount>& goods);
  void InitBuyBtn(const Buy& on_buy);
  void InitPackIcon();

  Place plate;
  SpecialOfferGiftForPayment& special_offer;
  const OfferPtr offer;
};

class UIGiftForPaymentBehaviour final : public Component {
 public:
  static constexpr const char* NAME = "gift_for_payment";
  static void Fields(auto& field) {
    field("close_btn", &UIGiftForPaymentBehaviour::close_btn);
    field("title", &UIGiftForPaymentBehaviour::title);
    field("timer", &UIGiftForPaymentBehaviour::timer);
    field("border_template", &UIGiftForPaymentBehaviour::border_template);
    field("group_template", &UIGiftForPaymentBehaviour::group_template);
    field("scroll_rect", &UIGiftForPaymentBehaviour::scroll_rect);
  }

  static constexpr std::uint32_t MEDIAN_PERIOD = 180 * 86400;

  void Init(SpecialOfferGiftForPayment& offer, UIGiftForPaymentPlate::Buy buy, std::function<void()> close);
  void Rebind(const CloneMap& map) override;

  Place close_btn, title, timer, border_template, group_template, scroll_rect;

 private:
  void InitTimer();
  void InitContent();
  void InitGroup(Place group, const OfferPtr& pack);
  std::optional<std::size_t> FindGroupToShow() const;
  Task<void> ScrollToTarget();

  SpecialOfferGiftForPayment* special_offer = nullptr;
  std::vector<Ref<SceneObject>> groups;
  UIGiftForPaymentPlate::Buy on_buy;
};

}  // namespace game
