// CrossPromoShowcaseIndicator shows its mark while the publisher's showcase has something new.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace game {

class CrossPromoShowcaseIndicator final : public Component {
 public:
  void Start() override;
  void OnDestroyed() override;

 private:
  void UpdateMark();

  Subscription new_content, shown;
};

}  // namespace game
