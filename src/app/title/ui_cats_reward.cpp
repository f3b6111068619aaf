/*
 * Hands a coin amount to a window that displays it, while Pay adds the coins from the and_then
 * callback, before on_close runs.
 */
#include "app/title/ui_cats_reward.h"

#include <utility>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/scene/scene_object.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/analytics/reward_events.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"

namespace game {

// Start reads reward_amount, so init has to set it before then. An empty on_close is skipped.
void UICatsReward::Show(std::uint32_t reward_amount, std::function<void()> on_close) {
  const auto init = [reward_amount](UICatsReward& window) { window.reward_amount = reward_amount; };
  const auto and_then = [reward_amount, on_close = std::move(on_close)] {
    Pay(reward_amount);  // also when the window could not open
    if (on_close) on_close();
  };
  UI::OpenAsync<UICatsReward>({.init = init, .and_then = and_then}).Forget();
}

// The item is added between EventBegin and EventCommit, so it falls within the minigame's event.
// SaveStateLocal stays last, as an earlier save would miss whatever changes after it.
void UICatsReward::Pay(std::uint32_t coins) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEvent<EventCatsMinigameFinish>());
  G::self->player_inventory->Add(IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), coins));
  GameAnalytics::EventCommit();
  G::self->limits->Inc(EnumLimit::cats_minigame_finished, G::GetTimeStamp());  // in one save with the coins
  G::self->SaveStateLocal();
}

void UICatsReward::Start() {
  const Place icons = Part("reward_icons");
  Part("bottom_text").Hide();
  Part("title").Write(L::T("Ваша награда!"));
  Part("text_counter_gold").Show();
  Part("text_counter_gold").Write(Format("{0:N0}", {reward_amount}));
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
  // Of the icons in the layout only reward_coin stays on; the other children are switched off.
  for (int i = 0; i < icons->ChildCount(); ++i) icons->Child(i).SetActive(icons->Child(i).Name() == "reward_coin");
}

}  // namespace game
