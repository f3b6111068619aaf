/*
 * Passes the player's privacy choices to the mediation and to the network that is told separately,
 * reading them anew at each call.
 */
#include "shop/ads/ad_services.h"

#include "common/g.h"
#include "services/publisher/ccpa.h"
#include "services/publisher/pkit_bridge.h"

namespace game {

void AdServices::SetPrivacy() const {
  const PKITBridge& pkit = *G::self->pkit;
  // Consent to advertising without consent to personalizing it counts as none.
  const bool consent = pkit.HasAcceptedAdvertisingTCF() && pkit.HasAcceptedPersonalizedAdvertisingTCF();
  const bool do_not_sell = G::self->ccpa->DataSharingIsBlocked();
  mediation.SetConsent(consent);
  mediation.SetMetaData("is_child_directed", "False");
  mediation.SetMetaData("do_not_sell", do_not_sell ? "True" : "False");
  network_privacy.SetHasUserConsent(consent);
  network_privacy.SetIsAgeRestrictedUser(false);
  network_privacy.SetDoNotSell(do_not_sell);
}

}  // namespace game
