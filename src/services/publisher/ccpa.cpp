#include "services/publisher/ccpa.h"

#include "analytics/channels/outside_service.h"
#include "common/platform.h"
#include "core/log.h"
#include "core/text/format.h"
#include "services/publisher/pkit_bridge.h"
#include "shop/ads/ad_services.h"

namespace game {
namespace {

void SwitchTracking(OutsideService service, const char* operation, bool enabled) {
  OutsideServices::Send(service, {operation, "", {{"enabled", std::int64_t{enabled}}}});
}

struct CCPAPartnerPKIT final : ICCPAPartner {
  void DataSharingBlock(bool block) override { PKITBridge::GetGDPR().OnUserChangedCCPAPreference(block); }
};

struct CCPAPartnerDevToDev final : ICCPAPartner {
  void DataSharingBlock(bool block) override {
    SwitchTracking(OutsideService::DevToDev, "tracking_availability", !block);
  }
};

struct CCPAPartnerEngineAnalytics final : ICCPAPartner {
  void DataSharingBlock(bool block) override { SwitchTracking(OutsideService::EngineAnalytics, "tracking", !block); }
};

struct CCPAPartnerFacebook final : ICCPAPartner {
  void DataSharingBlock(bool block) override { SetAdvertiserTrackingEnabled(!block); }

  // The sink drops what comes before the network's services are initialised.
  static void SetAdvertiserTrackingEnabled(bool enabled) {
    if (!Platform::IsStandalone()) SwitchTracking(OutsideService::Facebook, "advertiser_tracking", enabled);
  }
};

// CCPAPartnerFacebookAudienceNetwork has no switch of its own.
struct CCPAPartnerFacebookAudienceNetwork final : ICCPAPartner {
  void DataSharingBlock(bool) override {}
};

// CCPAPartnerAdServices asks for the choice, so it comes after the partner that keeps it.
struct CCPAPartnerAdServices final : ICCPAPartner {
  void DataSharingBlock(bool) override {
    if (AdServices::device) AdServices::device->SetPrivacy();
  }
};

}  // namespace

void CCPAManager::PartnersSetSharingBlocked(bool block) {
  for (const auto& partner : partners) partner->DataSharingBlock(block);
}

bool CCPAManagerPKIT::UserIsEligible() {
  return PKITBridge::GetGDPR().ShouldShowCCPAButton();
}

bool CCPAManagerPKIT::DataSharingIsBlocked() {
  return UserIsEligible() && PKITBridge::GetGDPR().PrefersNotSharing();
}

bool CCPAManagerEditable::UserIsEligible() {
  const auto forced = CCPAOverride(force_user_cali.Get());
  return forced == CCPAOverride::DoNotOverride ? impl->UserIsEligible() : forced == CCPAOverride::ForceTrue;
}

void CCPAManagerEditable::Init() {
  impl->Init();
  Log::Info(Format("[CCPA] User eligible: {0}, Sharing is blocked: {1}", {UserIsEligible(), DataSharingIsBlocked()}));
}

std::unique_ptr<ICCPAManager> CCPAUtils::Create() {
  CCPAManager::Partners partners;
  partners.push_back(std::make_unique<CCPAPartnerPKIT>());
  partners.push_back(std::make_unique<CCPAPartnerDevToDev>());
  partners.push_back(std::make_unique<CCPAPartnerEngineAnalytics>());
  partners.push_back(std::make_unique<CCPAPartnerFacebook>());
  partners.push_back(std::make_unique<CCPAPartnerFacebookAudienceNetwork>());
  partners.push_back(std::make_unique<CCPAPartnerAdServices>());
  return std::make_unique<CCPAManagerEditable>(std::make_unique<CCPAManagerPKIT>(std::move(partners)));
}

}  // namespace game
