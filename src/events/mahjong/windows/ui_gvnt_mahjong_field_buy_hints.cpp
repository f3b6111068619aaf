/*
 * Runs a window that offers one pack of hints and sees the purchase through. Open checks that the
 * deal still makes sense and gives the window its own copy; the button then tries to buy, and a
 * failed try leads to the bank, from where the same deal is tried or offered again. The offer is
 * looked up anew in the window and at the purchase, since buying something may change which one is
 * available.
 */
#include "events/mahjong/windows/ui_gvnt_mahjong_field_buy_hints.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/collections.h"
#include "core/text/format.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/analytics/live_event_events.h"
#include "records/shop/shop.h"
#include "shop/shop_windows.h"
#include "shop/stock_counter.h"
#include "ui/ui_extensions.h"

namespace game {

const ConfShopOffer* UIGvntMahjongFieldBuyHints::FindOffer(const ConfShopMahjongHint& shop) {
  // The first available offer in the order of the shop's list wins. The pointer leads into that
  // list, so it is good for as long as the shop's config.
  const auto found = std::ranges::find_if(shop.items, IsAvailableByCondition, &ConfShopOffer::item);
  return found == shop.items.end() ? nullptr : &*found;
}

void UIGvntMahjongFieldBuyHints::Open(Deal deal) {
  if (!deal.is_of_use() || !FindOffer(*deal.shop)) return;
  UI::OpenAsync<UIGvntMahjongFieldBuyHints>({.init = [deal](UIGvntMahjongFieldBuyHints& window) {
    window.deal = deal;
  }}).Forget();
}

void UIGvntMahjongFieldBuyHints::SafeStart() {
  const ConfShopOffer& offer = *FindOffer(*deal.shop);
  const Place panel = Part("pivot_anchor/pivot_anim");
  UIExtensions::SetupDefaultMoneyCounter(
      *this, Part("ui_safe_area/coins_counter_anchor/coins_counter_anim/coins_counter/plate"));
  panel["title/text"].Write(L::T("Бустер\nПодсказка"));
  panel["text"].Write(L::T("Подсвечивает фишки, которые можно убрать"));
  panel["plate/text_counter"].Write(Format("x{0}", {offer.item.amount}));
  const Place buy = panel["green_btn_anchor/green_btn"];
  buy["image/text"].Write(UIExtensions::FmtCoins(offer.price));
  buy.OnPress([this] {
    // OpenBank copies the deal into its callbacks, so they go on working after this window has
    // closed.
    if (!TryBuy(deal, {})) OpenBank(deal);
    CloseSelf();
  });
  panel["close_btn"].OnPress([this] { CloseSelf(); });
}

void UIGvntMahjongFieldBuyHints::SafeUpdate() {
  if (!deal.is_of_use()) CloseSelf();
}

bool UIGvntMahjongFieldBuyHints::OnAndroidBack() {
  CloseSelf();
  return true;
}

bool UIGvntMahjongFieldBuyHints::TryBuy(const Deal& deal, Purchases purchases) {
  const ConfShopOffer* const offer = FindOffer(*deal.shop);  // none: what was bought in the bank has taken its place
  IInventory& inventory = *G::self->player_inventory;
  if (!offer || !deal.is_of_use() || !inventory.Has(EnumStock::MONEY, offer->price)) return false;
  GameAnalytics::EventBegin(GameAnalytics::MakeMahjongFieldEvent<EventMahjongFieldBuyHintsPack>(deal.field));
  inventory.Exchange(*offer);
  GameAnalytics::EventCommit();
  // Straight from the button `purchases` is empty; after the bank it holds what was bought there.
  deal.on_buy(SpendMoney(purchases, offer->price));
  return true;
}

// Back from there without enough, the player is offered the hints again.
void UIGvntMahjongFieldBuyHints::OpenBank(const Deal& deal) {
  // Without `game::` the name would mean this method itself.
  game::OpenBank(
      [deal](const Purchases& bought) {
        if (!TryBuy(deal, bought)) Open(deal);
      },
      [deal] { Open(deal); });
}

}  // namespace game
