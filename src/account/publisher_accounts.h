// PublisherAccounts is what the publisher's services do for a player's account: sign-ins, the showcase of other games,
// and tickets for deletion. A desktop has none of them; a device that has puts its own here before the game starts.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace game {

struct PublisherError {
  std::int32_t Code = 0;
  std::string Description;
};

class IPublisherAuthentication {
 public:
  struct Credential {
    std::string UserIdentifier;
    std::string TokenSecret;  // of its access token
  };
  using LoginDone = std::function<void(const Credential&, const std::optional<PublisherError>&)>;

  virtual ~IPublisherAuthentication() = default;
  virtual bool IsFeatureAvailable() const = 0;
  virtual void SetDelegate(bool is_set) = 0;  // whether the game attends to it
  virtual void Login(LoginDone done) = 0;
  virtual void Logout() = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::optional<std::string> UserId() const = 0;
};

class IPublisherShowcase {
 public:
  virtual ~IPublisherShowcase() = default;
  virtual void SetDelegate(std::function<void(std::int32_t new_items)> on_new_content) = 0;
  virtual void Present(std::function<void()> on_presented) = 0;
};

class IAccountDeletionSupport {
 public:
  struct Ticket {
    std::int64_t id = 0;
    double created_at = 0, cancel_until = 0;  // Unix seconds
  };
  struct Answer {
    std::optional<Ticket> ticket;
    std::optional<PublisherError> error;
  };
  using Done = std::function<void(Answer)>;

  virtual ~IAccountDeletionSupport() = default;
  virtual void RequestAccountDeletion(Done done) = 0;
  virtual void CancelAccountDeletion(std::int64_t ticket_id, Done done) = 0;
};

// All services answer on the main thread.
struct PublisherAccounts {
  using IsReady = std::function<bool()>;  // whether the publisher's services have started

  inline static IPublisherAuthentication* apple = nullptr;
  inline static IPublisherAuthentication* pinefield = nullptr;
  inline static IPublisherShowcase* showcase = nullptr;
  inline static IAccountDeletionSupport* deletion = nullptr;
};

}  // namespace game
