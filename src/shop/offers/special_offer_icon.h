// UISpecialOfferIcon counts an offer's time down on its small icon, and hides the icon when it is over.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class SpecialOffer;

class UISpecialOfferIcon final : public Component {
 public:
  static constexpr const char* NAME = "special_offer_icon";
  static void Fields(auto& field) { field("timer", &UISpecialOfferIcon::timer); }

  void Init(const SpecialOffer& offer);
  void Rebind(const CloneMap& map) override { timer = map(timer); }

  Place timer;

 private:
  void InitTimer();
  void OnTimeRunOut();

  const SpecialOffer* special_offer = nullptr;
};

}  // namespace game
