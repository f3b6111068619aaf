/*
 * Hands over the daily coins of a golden tree. Show opens the window only when something is
 * unlocked, and otherwise goes straight on to the caller's next step. The button, the background
 * and the back button all end in Claim, which runs that next step, starts the coins' flight, marks
 * the rewards as claimed and closes the window.
 */
#include "shop/offers/windows/packs/ui_golden_tree_daily.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "progression/daily_rewards/daily_rewards.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

namespace {

// GrownCoins adds up the grown coins into one reward; it is empty when there are none.
SettledItem GrownCoins() {
  const SettledItems days = G::self->daily_rewards->GetAllUnlocked<GoldenTreeRewards>();
  // The sum takes its item id from the first day, so it relies on all days giving the same item.
  // Days of 50, 50 and 70 become one reward of 170; with no days both id and amount are 0.
  SettledItem sum(days.empty() ? 0 : days.front().proto_id, 0);
  for (const ItemAmount& day : days) sum.amount += day.amount;
  return sum;
}

}  // namespace

// An empty and_then is allowed on both paths: it is tested here, and again in Claim before the
// call.
void UIGoldenTreeDaily::Show(std::function<void()> and_then) {
  if (G::self->daily_rewards->HaveUnlockedRewards<GoldenTreeRewards>(G::GetTimeStamp()))
    UI::OpenAsync<UIGoldenTreeDaily>({.init = [and_then](UIGoldenTreeDaily& window) {
      window.on_claim = and_then;
    }}).Forget();
  else if (and_then)
    and_then();
}

void UIGoldenTreeDaily::Start() {
  const Place panel = Part("pivot_anchor/pivot_anim");
  panel["close_btn"].Hide();
  panel["title/text"].Write(L::T("Золотое дерево"));
  panel["top_text"].Write(L::T("Получай монеты каждый день!"));
  panel["text"].Write(L::T("Монеты за пропущенные дни не выдаются.\nОсталось дней: {0}",
                           {G::self->daily_rewards->Get<GoldenTreeRewards>().GetDaysLeft()}));
  panel["offer_coins/plate/text"].Write(UIExtensions::FmtCoins(GrownCoins().amount));
  panel["green_btn_anchor/green_btn/image/text"].Write(L::T("Получить"));
  panel["green_btn_anchor/green_btn"].OnQuietPress([this] { Claim(); });
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

bool UIGoldenTreeDaily::OnAndroidBack() {
  Claim();
  return true;
}

void UIGoldenTreeDaily::Claim() {
  // The exchange returns the old value, so the first call passes and any later one stops here,
  // before it could run the callback again.
  if (std::exchange(is_claimed, true)) return;
  anims->can_block_other_uis = false;
  if (on_claim) on_claim();
  PickCoins();
  CloseSelf();
}

void UIGoldenTreeDaily::PickCoins() {
  // The sum is taken before ClaimAll, while the rewards still count as unlocked. A sum of 0 starts
  // no flight, but the claim is made all the same.
  const SettledItem coins = GrownCoins();
  const Place coin = Part("pivot_anchor/pivot_anim/offer_coins/plate/image");
  if (coins.amount != 0) G::self->script_tasks->Add(UIRewardUtils::BuildRewardsFlightScript({coin}, {coins}, {}));
  G::self->daily_rewards->ClaimAll<GoldenTreeRewards>(G::GetTimeStamp());
}

}  // namespace game
