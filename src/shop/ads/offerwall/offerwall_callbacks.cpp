/*
 * Listens to the services for earned coins and hands what they say to a listener. An event reaches
 * the handler of a subclass, which calls ReportCoins or ReportError of the base class, and these
 * fill in a result with its sender. The listener should be set before Initialize, since a report
 * without one is dropped.
 */
#include "shop/ads/offerwall/offerwall_callbacks.h"

#include <charconv>

#include "core/text/text.h"
#include "engine/base/error.h"

namespace game {
namespace {

std::int64_t ReadCredits(const std::map<std::string, std::string>& values, const std::string& key) {
  const auto found = values.find(key);
  if (found == values.end()) throw Error(key + " is missing");
  const std::string text = Trim(found->second);
  std::int64_t credits = 0;
  const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), credits);
  if (failure != std::errc() || end != text.data() + text.size()) throw Error(key + " is not a number");
  return credits;
}

}  // namespace

void OfferwallClientSideCallbacks::Dispose() {
  // A new Initialize alone doesn't bring the listener back; SetRewardListener has to be called
  // again.
  reward_listener = nullptr;
  subscriptions.clear();
}

void OfferwallClientSideCallbacks::ReportCoins(std::int64_t amount) const {
  if (reward_listener)
    reward_listener({.sender = this, .granted_reward_name = "Coins", .granted_reward_amount = amount});
}

void OfferwallClientSideCallbacks::ReportError(std::int32_t code, std::string message) const {
  if (!reward_listener) return;
  reward_listener({.sender = this,
                   .status = OfferwallSDKRewardResult::Status::Error,
                   .error_code = code,
                   .error_message = std::move(message)});
}

void IronSourceOfferwallClientSideCallbacks::Initialize() {
  if (initialized()) return;
  subscriptions.push_back(agent.OnOfferwallCredited.Subscribe([this](const auto& values) { OnCredited(values); }));
  subscriptions.push_back(agent.OnGetOfferwallCreditsFailed.Subscribe(
      [this](const IAdMediation::Failure& failure) { ReportError(failure.code, failure.description); }));
  // Switched on last, so that the subscriptions are there for whatever it sets off.
  agent.SetClientSideCallbacks(true);
}

void IronSourceOfferwallClientSideCallbacks::OnCredited(const std::map<std::string, std::string>& values) const {
  constexpr std::int32_t NOT_GRANTED = 69420;
  try {
    // Both values are read before anything is reported, so credits of 50 without a total grant
    // nothing.
    const std::int64_t credits = ReadCredits(values, "credits");
    ReadCredits(values, "totalCredits");  // a report without a total is a broken one
    ReportCoins(credits);
  } catch (const std::exception& error) {
    // Also reached when the listener throws a std::exception in ReportCoins; it then gets a second
    // report, this time an error.
    ReportError(NOT_GRANTED, std::string("Client-side callback failed to grant credits: ") + error.what());
  }
}

void TapJoyOfferwallClientSideCallbacks::Initialize() {
  if (initialized()) return;
  subscriptions.push_back(service.OnEarnedCurrency.Subscribe(
      [this](const std::string&, std::int32_t amount) { OnEarnedCurrency(amount); }));
}

void TapJoyOfferwallClientSideCallbacks::OnEarnedCurrency(std::int32_t amount) const {
  try {
    ReportCoins(amount);
  } catch (const std::exception&) {
    ReportError(0, "Client-side callback failed to grant currency\n");
  }
}

void CombinedOfferwallClientSideCallbacks::Initialize() {
  for (const auto& member : callbacks) member->Initialize();
}

void CombinedOfferwallClientSideCallbacks::Dispose() {
  for (const auto& member : callbacks) member->Dispose();
}

void CombinedOfferwallClientSideCallbacks::SetRewardListener(OfferwallSDKRewardDelegate listener) {
  // Each member gets its own copy, and the sender in a report tells which member it came from.
  for (const auto& member : callbacks) member->SetRewardListener(listener);
}

}  // namespace game
