#include "account/social/ui_facebook_login_reward_presentation.h"

#include <utility>

#include "common/g.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "shop/shop_windows.h"
#include "ui/ui_extensions.h"

namespace game {

void UIFacebookLoginRewardPresentation::Show(const std::vector<ItemAmount>& rewards, const std::string& title,
                                             const std::string& description) {
  if (rewards.empty()) return;
  UI::OpenAsync<UIFacebookLoginRewardPresentation>([=](UIFacebookLoginRewardPresentation& window) {
    window.rewards = rewards;
    window.title = title;
    window.description = description;
  }).Forget();
}

void UIFacebookLoginRewardPresentation::Start() {
  const std::string plate = "pivot_anchor/pivot_anim/";
  Part(plate + "title/text").Write(title);
  Part(plate + "text").Write(description);
  Part(plate + "offer_coins/plate/text").Write(UIExtensions::FmtCoins(rewards.front().amount));
  Part(plate + "green_btn_anchor/green_btn/image/text").Write(L::T("Забрать"));
  for (const char* button : {"green_btn_anchor/green_btn", "close_btn"})
    Part(plate + button).OnPress([this] { Collect(); });
}

bool UIFacebookLoginRewardPresentation::OnAndroidBack() {
  Collect();
  return true;
}

// The title screen has no counter of coins to show them in.
void UIFacebookLoginRewardPresentation::Collect() {
  if (std::exchange(claimed, true)) return;
  if (G::self->game_loop->current_mode() != GameMode::TitleScreen) return CloseSelf();
  FlowIntoMoneyReward(*this, rewards.front().amount, "Loading");
}

}  // namespace game
