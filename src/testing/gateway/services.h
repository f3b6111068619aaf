// The services of the tests' gateway. A service is a class that is made from the gateway, gives it the handlers of one
// feature and remembers what that feature's server would. Tests reach it with gateway.Get<AccountService>().
#pragma once

namespace game {

class Gateway;

// Makes every service, so that each call of the game finds its handler.
void AddServices(Gateway& gateway);

}  // namespace game
