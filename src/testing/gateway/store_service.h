// A phone's store with the servers that check its receipts. It keeps what was paid until the game has consumed it, and
// delivers that again at every start.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "shop/billing/stores/pkit_bank.h"

namespace game {

class Gateway;
class RunningGame;

class StoreService final : public IPKITBank {
 public:
  enum class Outcome { Paid, PaidUnheard, Pending, Cancelled, Refused };

  StoreService() = default;
  explicit StoreService(Gateway&) {}

  void Install(RunningGame& game);  // before the start, in place of the simulated store
  void DeliverReceipts();
  void AnswerProducts();  // to the latest request

  void SetDelegate(IPKITBankDelegate* its_delegate) override { delegate = its_delegate; }
  void EnableAutomaticRestoring() override { DeliverReceipts(); }
  void CheckAvailability(std::function<void(bool)> answer) override { answer(is_available); }
  void RequestConsumableProducts(const std::vector<std::string>& identifiers) override;
  void Purchase(const std::string& identifier, const std::string& developer_payload) override;
  void NotifyConsumed(const std::string& identifier, const std::string& order_id) override;
  std::optional<std::string> PendingPromotionProduct() const override { return promotion; }
  void ProceedWithPromotion(const std::string& developer_payload) override;

  bool is_available = true;
  bool holds_products_back = false;
  bool hears_of_consumption = true;
  std::string currency = "EUR";
  Outcome outcome = Outcome::Paid;
  PKITError refusal;
  std::optional<std::string> promotion;  // what the player has chosen in the store itself

  IPKITBankDelegate* delegate = nullptr;
  std::vector<std::vector<std::string>> product_requests;
  std::vector<PKITPurchase> receipts;  // paid, and not consumed
  int orders = 0;
};

}  // namespace game
