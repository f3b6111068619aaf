/*
 * Runs the window that sells a booster, and the sale behind it. Open() requests the window, Init()
 * gives it a Sale, and Start() fills the panel from that. The sale pointer also tells whether the
 * player has yet to decide: OnBuy() and GiveBack() take it out before they act, so later presses
 * find nothing to do. When a purchase fails, the Sale goes on into the bank without its window.
 */
#include "match3/view/panels/ui_buying_boosters.h"

#include "common/l.h"
#include "core/text/format.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/sim.h"
#include "match3/view/ui_m3.h"
#include "records/shop/shop.h"
#include "shop/shop_windows.h"
#include "shop/stock_counter.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

// Sale outlives the window while the player is in the bank.
class UIBuyingBoosters::Sale : public std::enable_shared_from_this<Sale> {
 public:
  Sale(const M3Booster& booster, M3Boosters& boosters, OnPurchase on_buy, std::function<void()> on_close)
      : booster(booster),
        boosters(&boosters),
        offer(boosters.GetOffer(booster.conf->id)),
        on_buy(std::move(on_buy)),
        on_close(std::move(on_close)) {}

  bool TryBuyBooster() {
    // False covers a booster without an offer, a board that is gone and a purchase that the
    // boosters refuse. The callbacks run only after success.
    if (!offer || !boosters || !boosters->TryBuy(*offer)) return false;
    OnBuyBooster();
    return true;
  }

  void OnBuyBooster() {
    purchases = SpendMoney(purchases, offer->price);
    if (on_close) on_close();
    if (on_buy) on_buy(purchases);
  }

  void OpenBank() {
    // Both callbacks hold a shared pointer, which keeps the Sale alive after the window has let go
    // of it. One completes the purchase, the other brings the player back to an offer window.
    game::OpenBank([sale = shared_from_this()](const SettledItems& bought) { sale->CompleteBoosterPurchase(bought); },
                   [sale = shared_from_this()] { sale->ShowBuyBoostersUI(); });
  }

  void CompleteBoosterPurchase(const SettledItems& bought) {
    purchases.insert(purchases.end(), bought.begin(), bought.end());
    // What was bought may still not cover the price, and then the player sees the offer again.
    if (!TryBuyBooster()) ShowBuyBoostersUI();
  }

  void ShowBuyBoostersUI() const {
    if (boosters) Open(booster, *boosters, on_buy, on_close);
  }

  const M3Booster booster;
  const Ref<M3Boosters> boosters;
  const ConfShopItemBooster* const offer;  // none for a booster that is not sold
  const OnPurchase on_buy;
  const std::function<void()> on_close;
  SettledItems purchases;
};

void UIBuyingBoosters::Open(const M3Booster& booster, M3Boosters& boosters, OnPurchase on_buy,
                            std::function<void()> on_close) {
  // The window opens later, so the lambda holds the board's boosters by Ref and checks them again.
  // If they are gone, Init() is skipped and Start() finds no sale.
  UI::OpenAsync<UIBuyingBoosters>({.init = [=, boosters = Ref(&boosters)](UIBuyingBoosters& window) {
    if (boosters) window.Init(booster, *boosters, on_buy, on_close);
  }}).Forget();
}

void UIBuyingBoosters::Init(const M3Booster& booster, M3Boosters& boosters, OnPurchase on_buy,
                            std::function<void()> on_close) {
  sale = std::make_shared<Sale>(booster, boosters, std::move(on_buy), std::move(on_close));
}

void UIBuyingBoosters::Start() {
  if (!sale) return CloseSelf();  // the board went while it was opening
  const bool is_won = UIM3::active && UIM3::active->m3 && UIM3::active->m3->is_win;
  // A booster for use during the level has no use after a win, so the window closes without an
  // offer.
  if (is_won && sale->booster.is_instant()) return CloseSelf();  // while the player was in the bank
  const M3ConfBooster& conf = *sale->booster.conf;
  const Place panel = Part("pivot_anchor/pivot_anim");
  panel["close_btn"].OnPress([this] { Close(); });
  panel["title/text"].Write(Format(L::T("Бустер {0}"), {conf.name()}));
  panel["text"].Write(conf.description());
  const Place buy = panel["green_btn_anchor/green_btn"];
  buy.OnPress([this] { OnBuy(); });
  // Without an offer the player can still read about the booster, but there is no button, price or
  // amount.
  buy.Show(sale->offer != nullptr);
  if (sale->offer) {
    buy["image/text"].Write(Format("{0}", {sale->offer->price}));
    panel["plate/text_counter"].Write(UIExtensions::FmtAmount(sale->offer->item));
  }
  ShowPicture(panel, sale->booster);
  const Place coins = Part("ui_safe_area/coins_counter_anchor/coins_counter_anim/coins_counter/plate");
  UIExtensions::SetupMoneyCounter(coins);
  coins["plus"].Hide();
}

// Boosters that are used during a level have the larger pictures.
void UIBuyingBoosters::ShowPicture(Place panel, const M3Booster& booster) {
  Image &large = panel["plate/placeholder_162x162"].As<Image>(),
        &small = panel["plate/placeholder_110x110"].As<Image>();
  // The two pictures share one plate, so the one not in use is emptied and disabled. An instant
  // booster fills the 162x162 picture and clears the 110x110 one.
  Image &shown = booster.is_instant() ? large : small, &other = booster.is_instant() ? small : large;
  UIExtensions::SetImage(shown, booster.conf->prefab, SpriteFit::None);
  shown.SetEnabled(true);
  other.sprite = nullptr;
  other.SetEnabled(false);
}

void UIBuyingBoosters::OnBuy() {
  // Taking the sale out first makes a second press harmless and keeps GiveBack() from calling
  // on_close when the window closes. The local pointer keeps the Sale alive until the end of this
  // method.
  const std::shared_ptr<Sale> sold = std::exchange(sale, nullptr);
  if (!sold) return;
  if (!sold->TryBuyBooster()) sold->OpenBank();
  CloseSelf();
}

void UIBuyingBoosters::Close() {
  if (!sale) return;
  GiveBack();
  CloseSelf();
}

void UIBuyingBoosters::GiveBack() {
  // The pointer is emptied before the callback runs, so Close() followed by OnClose() calls
  // on_close only once.
  if (const auto left = std::exchange(sale, nullptr); left && left->on_close) left->on_close();
}

void UIBuyingBoosters::OnClose() {
  GiveBack();  // unless a button has done so
  UIWindowBase::OnClose();
}

bool UIBuyingBoosters::OnAndroidBack() {
  Close();
  return true;
}

}  // namespace game
