// SocialSdk is the social network's own library on a device. A desktop has none; a device that has puts it into
// `device` before the game starts. It answers on the main thread.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/data.h"
#include "engine/base/engine_ns.h"

namespace game {

class SocialSdk {
 public:
  struct AccessToken {
    std::string user_id;
    std::vector<std::string> permissions;
    std::int64_t expiry = 0;  // Unix seconds
  };
  struct Result {
    std::string error;
    bool cancelled = false;
    Data dictionary;  // of a graph request
  };
  using Done = std::function<void(const Result&)>;

  virtual ~SocialSdk() = default;
  virtual std::vector<std::string> AppIds() const = 0;
  virtual void SelectApp(std::size_t index) = 0;
  virtual void Init(std::function<void()> done) = 0;
  virtual void LogInWithReadPermissions(const std::vector<std::string>& permissions, Done done) = 0;
  virtual void LogOut() = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::optional<AccessToken> CurrentAccessToken() const = 0;
  virtual void RefreshCurrentAccessToken(Done done) = 0;
  virtual std::string GraphAddress() const = 0;  // it ends in "/"
  virtual void GraphGet(const std::string& query, Done done) = 0;

  inline static SocialSdk* device = nullptr;
};

}  // namespace game
