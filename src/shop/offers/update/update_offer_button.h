// UpdateOfferButton is the HUD's icon of an offer to update the game. The offer says in which column it stands.
#pragma once

#include <optional>

#include "records/settings/kinds_enums.h"
#include "shop/offers/update/update_offer_data.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/icons/activity_icon_button.h"

namespace game {

class UpdateOfferHub;

class UpdateOfferButton final : public ActivityIconButton {
 public:
  void Init(const UpdateOfferHub& hub, EnumIconPlace place);

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override;

 private:
  void CheckUpdateOffer();
  static bool IsAllowed(const UpdateOfferInfo& info);  // it waits for what the player has of their own
  void BuildIcon();
  bool IsOfferActive() const;
  void OnIconClick();

  const UpdateOfferHub* update_offer_hub = nullptr;
  EnumIconPlace icon_place{};
  std::optional<UpdateOfferData> update_offer;
  Place icon;
  Ref<TimerView> timer;
};

}  // namespace game
