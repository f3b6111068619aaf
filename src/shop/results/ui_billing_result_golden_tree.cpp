#include "shop/results/ui_billing_result_golden_tree.h"

#include "common/g.h"
#include "common/l.h"
#include "shop/offers/golden_tree_goods.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIBillingResultGoldenTree::Start() {
  const auto goods = GoldenTreeGoods::FindIn(rewards).value();
  const Place root = Part("pivot_anchor/pivot_anim");
  root["title/text"].Write(ResultTitle());
  root["offer_coins/plate/text"].Write(UIExtensions::FmtCoins(goods.coins));
  root["message_text_container_01/message_text_01"].Write(
      L::T("Золотое дерево дает <coin>{0} каждый день в течении {1} дней",
           {UIExtensions::FmtCoins(goods.daily_coins), goods.days}));
  root["green_btn_anchor/green_btn/image/text"].Write(L::T("Получить"));
  MakeCloseButton("pivot_anchor/pivot_anim/green_btn_anchor/green_btn");
  MakeCloseButton("pivot_anchor/pivot_anim/close_btn");
  SetupAvatar();
}

void UIBillingResultGoldenTree::OnClose() {
  if (!G::self->idle_mode->M3GameRuns()) G::self->idle_mode->TryOpenGoldenTreeRewards();
  UIBillingResultBase::OnClose();
}

}  // namespace game
