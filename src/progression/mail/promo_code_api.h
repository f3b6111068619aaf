// The way to the servers for a promo code.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class ServerAPI;
struct DataPromoCodeResponse;

class IUAPromoCodeAPI {
 public:
  using Callback = std::function<void(const DataPromoCodeResponse&)>;

  virtual ~IUAPromoCodeAPI() = default;
  virtual void Redeem(std::string code, Callback callback) = 0;  // calls back once, unless this is gone by then
};

class UAPromoCodeAPIServer final : public IUAPromoCodeAPI {
 public:
  explicit UAPromoCodeAPIServer(ServerAPI& server) : server(server) {}

  void Redeem(std::string code, Callback callback) override;

 private:
  Task<void> DoRedeem(std::string code, Callback callback);

  ServerAPI& server;
  const std::shared_ptr<bool> lifetime = std::make_shared<bool>();
};

}  // namespace game
