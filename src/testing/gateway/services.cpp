#include "testing/gateway/services.h"

#include "testing/gateway/account_service.h"
#include "testing/gateway/gateway.h"

namespace game {

void AddServices(Gateway& gateway) {
  gateway.Get<AccountService>();
}

}  // namespace game
