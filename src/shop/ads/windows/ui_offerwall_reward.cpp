#include "shop/ads/windows/ui_offerwall_reward.h"

#include <utility>

#include "common/l.h"
#include "shop/ui_money_reward.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIOfferwallReward::Show(std::int64_t amount, std::string title, std::string description,
                             std::function<void()> on_complete) {
  const auto init = [=](UIOfferwallReward& window) {
    window.reward_amount = amount;
    window.title = title;
    window.description = description;
  };
  UI::OpenAsync<UIOfferwallReward>({.init = init, .and_then = std::move(on_complete)}).Forget();
}

void UIOfferwallReward::Start() {
  const Place panel = Part("pivot_anchor/pivot_anim");
  panel["title/text"].Write(title);
  panel["text"].Write(description);
  panel["offer_coins/plate/text"].Write(UIExtensions::FmtCoins(reward_amount));
  panel["green_btn_anchor/green_btn/image/text"].Write(L::T("Забрать"));
  for (const char* button : {"green_btn_anchor/green_btn", "close_btn"})
    panel[button].OnPress([this] { ClaimReward(); });
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UIOfferwallReward::ClaimReward() {
  if (std::exchange(claimed, true)) return;
  UIExtensions::FlowInto<UIMoneyReward>(*this,
                                        [amount = reward_amount](UIMoneyReward& coins) { coins.Init(amount, {}); });
}

bool UIOfferwallReward::OnAndroidBack() {
  ClaimReward();
  return true;
}

}  // namespace game
