#include "account/social/ui_facebook_login_reward_presentation.h"

#include <algorithm>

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

void UIFacebookLoginRewardPresentation::Show(const SettledItems& rewards, const std::string& title,
                                             const std::string& description) {
  if (rewards.empty()) return;
  const UI::UIWindowInitializer<UIFacebookLoginRewardPresentation> init = [=](auto& window) {
    window.rewards = rewards;
    std::ranges::stable_partition(window.rewards, [](const ItemAmount& gift) { return !IsCoins(gift); });
    window.title = title;
    window.description = description;
  };
  UI::OpenAsync<UIFacebookLoginRewardPresentation>({.init = init, .wait_other_ui = false})
      .Forget();  // over the profile
}

void UIFacebookLoginRewardPresentation::Start() {
  const std::string plate = "pivot_anchor/pivot_anim/";
  Part(plate + "title/text").Write(title);
  Part(plate + "green_btn_anchor/green_btn/image/text").Write(L::T("Забрать"));
  for (const char* button : {"green_btn_anchor/green_btn", "close_btn"})
    Part(plate + button).OnPress([this] { Collect(); });
  ShowGift();
}

// The gifts come one after the other, coins last: they may flow on into a window of their own.
void UIFacebookLoginRewardPresentation::ShowGift() {
  const ItemAmount& gift = rewards[shown];
  const Place panel = Part("pivot_anchor/pivot_anim");
  panel["text"].Write(IsCoins(gift) ? description : "");  // it speaks of coins
  for (const char* coin : {"coin_01", "coin_02"}) panel["offer_coins"][coin].Show(IsCoins(gift));
  panel["offer_coins/coin_03"].Draw(UIRewardUtils::GetIcon(gift, true), SpriteFit::FitInto);
  const std::string amount = UIRewardUtils::GetRewardName(gift, false);
  panel["offer_coins/plate"].Show(!amount.empty());  // there is but one of a dress or an avatar
  panel["offer_coins/plate/text"].Write(amount);
}

bool UIFacebookLoginRewardPresentation::OnAndroidBack() {
  Collect();
  return true;
}

// The title screen has no counter of coins to show them in.
void UIFacebookLoginRewardPresentation::Collect() {
  if (claimed) return;
  if (++shown < rewards.size()) return ShowGift();
  claimed = true;
  const bool has_counter = G::self->game_loop->current_mode() != GameMode::TitleScreen;
  if (has_counter || !IsCoins(rewards.back())) return CloseSelf();
  FlowIntoMoneyReward(*this, rewards.back().amount, "Loading");
}

}  // namespace game
