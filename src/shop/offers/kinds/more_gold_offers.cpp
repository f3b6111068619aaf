#include "shop/offers/kinds/more_gold_offers.h"

#include <algorithm>
#include <vector>

#include "match3/mode/game_mode_m3.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/record_names.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/kinds/store_packs.h"
#include "shop/offers/special_offer_window.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"
#include "world/idle/game_mode_idle.h"

namespace game {

// More gold for everybody

std::shared_ptr<OfferScheduler> SpecialOfferGoldXMultiply::MakeScheduler() const {
  return std::make_shared<OfferSchedulerRelaunch>();
}

ItemList SpecialOfferGoldXMultiply::ApplyXBonus(const ConfSpecialOfferGoldXMultiplyBillingItemRef& ref,
                                                ItemList rewards) {
  for (ItemAmount& item : rewards) {
    if (item.proto_id != std::uint32_t(EnumStock::MONEY_PAID)) continue;
    if (ref.x_bonus != 0) item.amount *= ref.x_bonus;
    item.amount += item.amount * ref.p_bonus / 100;
  }
  return rewards;
}

OfferPtr SpecialOfferGoldXMultiply::MultiplyGold(const ConfSpecialOfferGoldXMultiplyBillingItemRef& ref) {
  const OfferPtr pack = StorePacks::Resolve(ref.pack_ref);
  if (!pack) return nullptr;
  const auto copy = StorePacks::Copy(*pack);
  copy->rewards = ApplyXBonus(ref, pack->rewards);
  return copy;
}

OfferList SpecialOfferGoldXMultiply::GetPackOffers() const {
  OfferList packs;
  for (const auto& ref : sale_conf().pack_refs)
    if (OfferPtr copy = MultiplyGold(ref)) packs.push_back(std::move(copy));
  return packs;
}

bool SpecialOfferGoldXMultiply::IsInteractive() const {
  return StorePacks::IsReady();
}

void SpecialOfferGoldXMultiply::ShowOfferWindow(std::function<void()> and_then) {
  ui_close_pending_cb = std::move(and_then);
  ShowUINow(true);
}

void SpecialOfferGoldXMultiply::ShowWindowImpl(bool wait_other_ui) {
  OpenWindow(wait_other_ui, false, [and_then = std::exchange(ui_close_pending_cb, nullptr)] {
    if (and_then) and_then();
    CheckBankMarketingActions();
  });
}

void SpecialOfferGoldXMultiply::OnPurchase(const PurchaseRequest& request) {
  ResetItem();
  BankPacksOffer::OnPurchase(request);
}

void SpecialOfferGoldXMultiply::OnFinish() {
  CloseWindow();
  CheckBankMarketingActions();
}

void SpecialOfferGoldXMultiply::ResetItem() const {
  if (const std::uint32_t item = sale_conf().item_id) G::self->player_inventory->SetTotalAmount(item, 0);
}

void SpecialOfferGoldXMultiply::CheckBankMarketingActions() {
  if (auto* const hud = UI::Find<UIHudElements>()) hud->CheckBankMarketingActions(true);
}

// More gold for players who fail

std::shared_ptr<OfferScheduler> SpecialOfferProtractedFail::MakeScheduler() const {
  return std::make_shared<OfferSchedulerWithoutEnd>();
}

SpecialOfferProtractedFail::PackRefs SpecialOfferProtractedFail::GetPackRefs() const {
  PackRefs refs;
  for (const ConfSpecialOfferBillingTable& table : sale_conf().tables)
    if (table.grade == StorePacks::GetTableGrade())
      refs.insert(refs.end(), table.pack_refs.begin(), table.pack_refs.end());
  return refs;
}

OfferList SpecialOfferProtractedFail::GetPackOffers() const {
  OfferList packs;
  for (const auto& ref : GetPackRefs()) {
    const OfferPtr improved = SpecialOfferGoldXMultiply::MultiplyGold(ref);
    if (!improved) continue;
    const auto copy = StorePacks::Copy(*improved);
    copy->special_offer_proto_id = conf->id;
    packs.push_back(copy);
  }
  return packs;
}

std::uint32_t SpecialOfferProtractedFail::GetBonus(const Offer& pack) const {
  for (const auto& ref : GetPackRefs())
    if (const OfferPtr own = StorePacks::Resolve(ref.pack_ref); own && own->sku == pack.sku)
      return std::max(ref.x_bonus, 1u) * (100 + ref.p_bonus) - 100;
  return 0;
}

bool SpecialOfferProtractedFail::CanBeStarted() const {
  return BankPacksOffer::CanBeStarted() && !GetPackOffers().empty();
}

bool SpecialOfferProtractedFail::IsInteractive() const {
  return StorePacks::IsReady();
}

void SpecialOfferProtractedFail::ShowOfferWindow(std::function<void()> and_then) {
  if (and_then) and_then();
}

bool SpecialOfferProtractedFail::ShowConfirmationWindow() {
  const ConfUI& window = sale_conf().confirmation_window;
  if (!IsValid(&window)) return false;
  Limits& limits = *G::self->limits;
  std::vector<LimitId> counters{{sale_conf().limit, conf->id},
                                {sale_conf().glob_limit, conf->id}};  // of a run, and ever
  std::erase_if(counters, &LimitId::IsEmpty);
  if (std::ranges::any_of(counters, [&](LimitId counter) { return limits.IsMax(counter); })) return false;
  for (const LimitId counter : counters) limits.Inc(counter, GetTimeStamp());
  const auto init =
      UI::Untyped<UISpecialOfferWindow>([this](UISpecialOfferWindow& opened) { opened.special_offer = this; });
  UI::OpenAsync(window, {.pre_init = init}).Forget();
  return true;
}

void SpecialOfferProtractedFail::OnFirstRun() {
  G::self->limits->Remove({sale_conf().limit, conf->id});
  level_events = G::self->idle_mode->m3_mode->events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionEnd) EndWithLevel();
  });
}

void SpecialOfferProtractedFail::EndWithLevel() {
  if (IsRunning()) Finish();
}

}  // namespace game
