// The gateways' part in accounts: who owns which identity, transfer codes, social ids, and requests for deletion, for
// which it also plays the publisher's support.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "account/publisher_accounts.h"
#include "records/net/social_calls.h"
#include "records/save/services.h"
#include "records/save/state.h"

namespace game {

class Gateway;

class IdentityService final : public IAccountDeletionSupport {
 public:
  static constexpr std::uint32_t OTHER_PLAYER_ID = 8;
  static constexpr const char* OWN_CODE = "KV-MAPS-2024";
  static constexpr const char* OTHER_CODE = "KV-BEES-0808";
  static constexpr const char* REFRESH_TOKEN = "refresh-7";
  static constexpr std::uint32_t DAYS_TO_CANCEL = 30;

  explicit IdentityService(Gateway& gateway);

  void RequestAccountDeletion(Done done) override;
  void CancelAccountDeletion(std::int64_t ticket_id, Done done) override;

  std::set<std::string> identities_of_other{OTHER_CODE};
  DataGame game_of_other;
  std::set<std::string> redeemed_codes;
  std::map<std::uint32_t, SocialPlayer> players;
  std::vector<DataAccountDeleting> deletions;  // that are pending
  std::optional<PublisherError> support_error;

 private:
  void ServeIdentities();
  void ServeTransferCodes();
  void ServeSocialPlayers();
  void ServeDeletions();

  Gateway& gateway;
};

}  // namespace game
