/*
 * Takes a player to a second device and restores their account there by a transfer code, with the
 * tests' gateway as the server.
 */
#include "testing/game/other_device.h"

#include <utility>

#include "account/sign_in/ui_attention_restore.h"
#include "account/transfer/account_transfer_codes.h"
#include "testing/game/played_game.h"
#include "testing/gateway/identity_service.h"
#include "testing/gateway/save_service.h"

namespace game {

GameState WithOtherDevice(GameState state) {
  state.with_server = true;
  state.before_start = [before = std::move(state.before_start)](PlayedGame& game) {
    // The save service is fetched first, so the caller's own preparation can already count on it.
    game.gateway.Get<SaveService>();
    if (before) before(game);
  };
  return state;
}

void JoinOnOtherDevice(PlayedGame& game) {
  // Until the end of the move the game answers that it does not keep its own progress; the former
  // answer is then put back.
  const auto asked_before = std::exchange(game.keeps_own_game, [] { return false; });
  game.ComeHome();
  game.root().account_transfer_codes->RequestCode().Forget();
  game.Step(1);
  game.Quit();
  game.TakeOtherDevice();
  Preferences::Get().SetString("GvntScheduleDemo_CurrentBP", "{}");  // no live events but the servers'
  game.Restart();
  game.ComeHome();
  game.root().account_transfer_codes->TryRestoreByCode(IdentityService::OWN_CODE).Forget();
  game.Await<UIAttentionRestore>();
  game.ComeHome();
  game.keeps_own_game = asked_before;
}

}  // namespace game
