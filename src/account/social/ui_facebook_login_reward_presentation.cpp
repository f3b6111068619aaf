#include "account/social/ui_facebook_login_reward_presentation.h"

#include <utility>

#include "common/g.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "records/progression/stock_enums.h"
#include "shop/shop_windows.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

bool IsCoins(const ItemAmount& reward) {
  return EnumStock(reward.proto_id) == EnumStock::MONEY;
}

}  // namespace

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
  Part(plate + "text").Write(IsCoins(rewards.front()) ? description : "");  // it speaks of coins
  const ItemAmount& reward = rewards.front();
  if (!IsCoins(reward)) {
    for (const char* coin : {"coin_01", "coin_02"}) Part(plate + "offer_coins/" + coin).Hide();
    Part(plate + "offer_coins/coin_03").Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::FitInto);
  }
  Part(plate + "offer_coins/plate/text").Write(UIRewardUtils::GetRewardName(reward, false));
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
  const bool has_counter = G::self->game_loop->current_mode() != GameMode::TitleScreen;
  if (has_counter || !IsCoins(rewards.front())) return CloseSelf();
  FlowIntoMoneyReward(*this, rewards.front().amount, "Loading");
}

}  // namespace game
