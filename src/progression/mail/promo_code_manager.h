// UAPromoCodeManager keeps every promo code that the player has followed a link with, and redeems them one at a time. A
// code's reward comes as a letter; the player hears nothing of a refused code.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "progression/mail/promo_code_api.h"
#include "records/save/shop.h"
#include "save/persistent.h"

namespace game {

class UAPromoCodeManager final : public IPersistent {
 public:
  static constexpr std::uint32_t retry_timeout_sec = 60;

  UAPromoCodeManager(std::unique_ptr<IUAPromoCodeAPI> promo_code_api, std::function<std::uint32_t()> GetTimeStamp);

  void ProcessPromocode(const std::string& code);  // queues it, whatever has become of it before
  const std::vector<std::string>& Unanswered() const { return unanswered; }  // of those queued in this run
  void Tick();
  bool IsRewardWaiting(const std::string& code) const;
  void MarkRewardClaimed(const std::string& code);

  std::size_t HistoryGetCount() const { return codes.size(); }
  DataPromoCode HistoryGetAt(std::size_t index) const { return codes.at(index); }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Event<> OnRedeemed;  // the servers say so only once, so it is time to save

 private:
  std::optional<std::string> FindFirstPendingCode() const;
  void OnCodeRedeemed(const DataPromoCodeResponse& response);
  DataPromoCode* FindExisting(const std::string& code);
  DataPromoCode& CreateNew(const std::string& code);
  DataPromoCode& LookupOrCreate(const std::string& code);

  const std::unique_ptr<IUAPromoCodeAPI> promo_code_api;
  const std::function<std::uint32_t()> GetTimeStamp;
  std::vector<DataPromoCode> codes;
  std::vector<std::string> unanswered;
  std::optional<std::string> code_being_redeemed;
};

struct SideActivity MakeSideActivity(UAPromoCodeManager& codes);  // side_activity.cpp

}  // namespace game
