/*
 * Plays the scene in which a victory's coins fly into a golden box, then closes the window. Start
 * works out the amounts, and Update, a tap or the back button leads to Claim. The timer is shared
 * by them all: it counts up from 0, and -1 means that the claim has been made, so the flight runs
 * only once.
 */
#include "shop/offers/windows/packs/ui_golden_box_claim.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/scene/scene.h"
#include "progression/inventory/inventory.h"
#include "services/haptics.h"
#include "shop/offers/kinds/golden_box.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

constexpr const char *REWARD = "plate/present_counter/plate/text_counter",
                     *IN_BOX = "plate/coin_counter_anchor/coin_counter_anim/plate/text_counter",
                     *COINS = "plate/coin_counter_anchor/coin_counter_anim/plate/coin_icon";

// The window may be gone when the wait ends, so the reference is tested before use.
Task<void> CloseAfter(Ref<UIWindowBase> window, float seconds) {
  co_await Seconds{seconds};
  if (window) window->CloseSelf();
}

}  // namespace

void UIGoldenBoxClaim::Start() {
  Haptics::Vibrate(EnumVibration::UISpecialOfferGoldBoxOpen);
  in_full = OfferAs<IGoldenBox>().points_max();
  // The player's total already includes the reward, so it is taken off again: 1200 with a reward
  // of 200 means that the box held 1000 before.
  in_box = G::self->player_inventory->GetTotalAmount(special_offer->conf->points_stock) - displayed_money_reward;
  Sound::PlayOnceAt("sound/ui/buy");
  Part(REWARD).Write(UIExtensions::FmtCoins(displayed_money_reward));
  Part(IN_BOX).Write(UIExtensions::FmtCoins(in_box));
}

void UIGoldenBoxClaim::Update() {
  if (timer < 0) return;
  timer += Scenes::Get().clock.delta;
  if (timer >= SHOW_TIME) Claim();
}

bool UIGoldenBoxClaim::OnAndroidBack() {
  Claim();
  return true;
}

void UIGoldenBoxClaim::Claim() {
  if (timer < 0) return;
  timer = -1;
  Haptics::Vibrate(EnumVibration::UISpecialOfferGoldBoxReward);
  auto& coins = Part(COINS).As<CoinsFlightAnimation>();
  // The delay spans the launch of all the coins: 10 coins 0.1 s apart give 1 s, and a flight of
  // 0.8 s closes the window after 1.8 s.
  const float delay = coins.DelayBetweenCoinsSec * float(coins.CoinsAmount), flight = coins.FlightDurationSec;
  StartRoutine(CloseAfter(this, flight + delay));

  const auto count = [this](const char* path, std::int64_t from, std::int64_t to, float seconds, float after) {
    UIExtensions::AnimateNumber(
        *this, seconds, float(from), float(to),
        [this, path](float value) { Part(path).Write(UIExtensions::FmtCoins(ToInt64(value))); }, after);
  };
  count(REWARD, displayed_money_reward, 0, flight, 0);
  // The count stops at the box's limit: 900 plus 200 in a box for 1000 ends at 1000.
  count(IN_BOX, in_box, std::min(in_full, in_box + displayed_money_reward), flight, delay);
  coins.FireAndForget();
  Sound::PlayOnceAt("sound/ui/win_reward_fly");
}

}  // namespace game
