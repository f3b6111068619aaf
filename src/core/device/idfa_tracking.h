// IDFATracking asks the player whether the advertising identifier may be followed. Only one system has such a question;
// everywhere else the answer is yes at once.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace game {

class IDFATracking {
 public:
  enum class Status : std::int32_t { NotDetermined, Restricted, Denied, Authorized };
  using RequestDelegate = std::function<void(Status)>;

  class IDFAPlatform {
   public:
    virtual ~IDFAPlatform() = default;
    virtual void RequestTracking(RequestDelegate on_complete) = 0;
    virtual Status GetCurrentStatus() = 0;
  };
  class IDFAPlatformMock : public IDFAPlatform {
   public:
    void RequestTracking(RequestDelegate on_complete) override {
      if (on_complete) on_complete(Status::Authorized);
    }
    Status GetCurrentStatus() override { return Status::Authorized; }
  };

  static void RequestTracking(RequestDelegate on_complete) { impl->RequestTracking(std::move(on_complete)); }
  static Status GetCurrentStatus() { return impl->GetCurrentStatus(); }

  inline static std::unique_ptr<IDFAPlatform> impl = std::make_unique<IDFAPlatformMock>();
};

}  // namespace game
