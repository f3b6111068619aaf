#include "shop/offers/kinds/golden_box.h"

#include <algorithm>
#include <utility>

#include "engine/base/numbers.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "records/save/shop.h"
#include "shop/offers/core/special_offers_shared.h"
#include "shop/offers/kinds/store_packs.h"
#include "shop/offers/windows/packs/ui_golden_box_claim.h"
#include "ui/windows/ui_queue.h"

namespace game {

namespace {

ConfUI WindowNamed(const char* name) {
  ConfUI window;
  window.ui_class = name;
  return window;
}

std::int64_t AmountOf(std::uint32_t item) {
  return G::self->player_inventory->GetTotalAmount(item);
}

}  // namespace

template <class Conf, class Base>
std::int64_t GoldenBoxOf<Conf, Base>::total_points() const {
  return std::min(this->conf->points_max, AmountOf(this->conf->points_stock));
}

template <class Conf, class Base>
std::int64_t GoldenBoxOf<Conf, Base>::shown_points() const {
  return AmountOf(this->sale_conf().window_stock);
}

template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::SetShownPoints(std::int64_t points) {
  G::self->player_inventory->SetTotalAmount(this->sale_conf().window_stock, points);
}

template <class Conf, class Base>
std::int64_t GoldenBoxOf<Conf, Base>::GetPointsFor(const M3GameSession& game) const {
  return game.displayed_money_reward * ToInt64(this->sale_conf().reward_multiplier);
}

template <class Conf, class Base>
OfferPtr GoldenBoxOf<Conf, Base>::pack_offer() const {
  const OfferPtr pack = StorePacks::Resolve(this->sale_conf().pack_ref);
  if (!pack) return nullptr;
  const auto copy = StorePacks::Copy(*pack);
  copy->rewards = {IInventory::MakeItem(this->sale_conf().reward_stock, total_points())};
  return copy;
}

template <class Conf, class Base>
OfferList GoldenBoxOf<Conf, Base>::GetPackOffers() const {
  const OfferPtr pack = pack_offer();
  return pack ? OfferList{pack} : OfferList();
}

template <class Conf, class Base>
OfferPtr GoldenBoxOf<Conf, Base>::GetBillingOffer() const {
  return total_points() < unlock_points() ? nullptr : pack_offer();
}

template <class Conf, class Base>
OfferPtr GoldenBoxOf<Conf, Base>::GetSoldOffer(const OfferPtr& pack) const {
  const OfferPtr own = GetBillingOffer();
  return own && own->sku == pack->sku ? StorePacks::Add(own, pack, this->sale_conf().pack_ref) : pack;
}

template <class Conf, class Base>
bool GoldenBoxOf<Conf, Base>::PurchaseIsRelevant(const Offer& pack) const {
  const OfferPtr own = GetBillingOffer();
  return own && own->sku == pack.sku;
}

template <class Conf, class Base>
bool GoldenBoxOf<Conf, Base>::IsInteractive() const {
  return AmountOf(this->conf->points_stock) > 0 && pack_offer();
}

// OnFirstRun leaves what a payment that is still under way has bought. A store never tells of one that was given up, so
// an old one doesn't count: it would fill every further box.
template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::OnFirstRun() {
  constexpr std::uint32_t LONGEST_PAYMENT = 7 * 24 * 3600;
  const auto is_under_way = [this](const DataSpecialOfferPayment& payment) {
    return payment.offer_id == this->conf->id && payment.stamp + LONGEST_PAYMENT > this->GetTimeStamp();
  };
  if (std::ranges::any_of(this->shared->GetPromises(), is_under_way)) return;
  for (const std::uint32_t stock : {this->conf->points_stock, this->sale_conf().window_stock})
    G::self->player_inventory->SetTotalAmount(stock, 0);
}

template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::Fill(const M3GameSession& game) {
  if (AmountOf(this->conf->points_stock) >= this->conf->points_max) return;
  if (this->GetOfferTimeLeft() == 0) return;           // its time ran out on the board, and it ends at home
  if (StorePacks::IsReady() && !pack_offer()) return;  // nobody could open the box
  unseen_points = GetPointsFor(game);
  if (unseen_points != 0) G::self->player_inventory->Add(IInventory::MakeItem(this->conf->points_stock, unseen_points));
}

template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::OnM3Win(UIQueue& uis, M3GameSession&) {
  const std::int64_t points = std::exchange(unseen_points, 0);
  if (points == 0) return;
  uis.Add(WindowNamed(GetWindows().claim), UI::Untyped<UIGoldenBoxClaim>([this, points](UIGoldenBoxClaim& window) {
            window.special_offer = this;
            window.displayed_money_reward = points;
          }));
}

template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::OnEnterIdle() {
  if (AmountOf(this->conf->points_stock) <= 0) this->have_icon = false;
  if (!IsInteractive()) return;
  if (shown_points() == total_points() && once_remind) return;
  this->MakePauseOnSession();
  this->ShowStartUI();
  if (this->reminder && !this->CanRemindInThisSession()) this->ShowIcon();  // its window comes by itself no more
}

template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::OnHUDIconClick(bool wait_other_ui) {
  if (IsInteractive()) this->ShowUINow(wait_other_ui);
}

template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::ShowWindowImpl(bool wait_other_ui) {
  this->MakePauseOnSession();
  once_remind = true;
  const std::int64_t most = this->conf->points_max;
  const bool was_seen_full = std::min(shown_points(), AmountOf(this->conf->points_stock)) >= most;
  const char* const name = was_seen_full ? GetWindows().full : GetWindows().usual;
  if (UI::FindActiveWindow(WindowClass::Named(name), UI::Loading | UI::Open)) return;
  const auto init = UI::Untyped<UISpecialOfferWindow>([this](UISpecialOfferWindow& window) { this->Adopt(window); });
  UI::OpenAsync(WindowNamed(name), {.pre_init = init, .wait_other_ui = wait_other_ui}).Forget();
}

template <class Conf, class Base>
void GoldenBoxOf<Conf, Base>::OnFinish() {
  for (const char* window : {GetWindows().usual, GetWindows().full})
    UISpecialOfferWindow::CloseOf(*this, WindowNamed(window));
}

template class GoldenBoxOf<ConfSpecialOfferGoldenBox, SpecialOffer>;
template class GoldenBoxOf<ConfSpecialOfferForYouGoldenBox, SpecialOfferForYou>;

}  // namespace game
