// The publisher's services for tests: they write down what they are asked, and answer as the test has said.
//
//   TestPublisher publisher;  // before the game, so that it outlives it
//   PlayedGame game;
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "services/publisher/publisher_sdk.h"

namespace game {

class TestPublisher final : public PKITService,
                            public PKITUsers,
                            public PKITGDPR,
                            public PKITDidomi,
                            public PKITSupport {
 public:
  TestPublisher() {
    const std::shared_ptr<TestPublisher> borrowed(this, [](TestPublisher*) {});
    PublisherSDK::service = borrowed;
    PublisherSDK::users = borrowed;
    PublisherSDK::gdpr = borrowed;
    PublisherSDK::didomi = borrowed;
    PublisherSDK::support = borrowed;
  }
  ~TestPublisher() override {
    PublisherSDK::service = std::make_shared<PKITService>();
    PublisherSDK::users = std::make_shared<PKITUsers>();
    PublisherSDK::gdpr = std::make_shared<PKITGDPR>();
    PublisherSDK::didomi = std::make_shared<PKITDidomi>();
    PublisherSDK::support = std::make_shared<PKITSupport>();
  }

  void Start(const Params& params, const std::vector<ExternalModule>&, IPKITServerDataDelegate& delegate) override {
    starts.push_back(params);
    server = &delegate;
  }
  void ConfirmBonus(const std::string& id) override { confirmed_bonuses.push_back(id); }

  void SetUserId(const std::string& id) override {
    if (refuses_users) throw Error("no users today");
    user_id = id;
  }
  std::string CurrentUserId() const override { return user_id; }

  void ShouldShow(const std::function<void(ShowReason)>& answer) override { answer(show_reason); }
  void OnAgreementAccepted(bool) override { show_reason = ShowReason::None; }
  bool HasAcceptedAgreement() const override { return show_reason == ShowReason::None; }
  bool ShouldShowCCPAButton() const override { return is_in_california; }
  bool PrefersNotSharing() const override { return prefers_not_sharing; }
  void OnUserChangedCCPAPreference(bool not_sharing) override { prefers_not_sharing = not_sharing; }

  void ShowNotice() override {}  // until the test answers it
  void AnswerNotice(bool accepted) {
    accepts_advertising = accepted;
    PKITDidomi::ShowNotice();
  }
  bool IsConsentRequired() const override { return true; }
  bool HasAcceptedAdvertising() const override { return accepts_advertising; }

  void CheckTickets() override { ++ticket_checks; }
  void ShowWidget() override { ++widgets_shown; }

  ShowReason show_reason = ShowReason::None;
  bool refuses_users = false, is_in_california = false, prefers_not_sharing = false, accepts_advertising = false;

  std::vector<Params> starts;
  IPKITServerDataDelegate* server = nullptr;
  std::vector<std::string> confirmed_bonuses;
  std::string user_id;
  int ticket_checks = 0, widgets_shown = 0;
};

}  // namespace game
