#include "shop/offers/core/special_offer.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "progression/inventory/available_items.h"
#include "records/analytics/shop_events.h"
#include "records/save/shop.h"
#include "script/runtime/conditions.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/core/special_offers_shared.h"
#include "shop/offers/special_offer_window.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"
#include "world/idle/game_mode_idle.h"

namespace game {

// Lifecycle

// Some offers show their window as they start, before there is a reminder to hear of it.
void SpecialOffer::Start(SpecialOfferReminder* its_reminder) {
  SetState(EnumSpecialOfferState::Running);
  MakeReminder(its_reminder);
  if (reminder && IsShown()) MakePauseOnSession();
}

// Prolong moves payments that are under way to the new start: those that began before it don't count.
void SpecialOffer::Prolong() {
  for (DataSpecialOfferPayment& payment : shared->payments)
    if (payment.offer_id == conf->id && payment.stamp >= start_stamp) payment.stamp = GetTimeStamp();
  start_stamp = GetTimeStamp();
  finish_stamp = 0;
  SetState(state);
}

void SpecialOffer::Incoming(std::uint32_t stamp) {
  start_stamp = stamp;
  SetState(EnumSpecialOfferState::Incoming);
}

void SpecialOffer::SetState(EnumSpecialOfferState new_state) {
  ApplyState(new_state);
  if (G::InGame()) G::self->SaveStateAsync().Forget();
}

void SpecialOffer::ApplyState(EnumSpecialOfferState new_state) {
  const EnumSpecialOfferState old_state = std::exchange(state, new_state);
  if (new_state == EnumSpecialOfferState::Running && old_state != new_state) {
    start_stamp = GetTimeStamp();
    finish_stamp = 0;
    ++current_attempt;
    OnFirstRun();
    AnalyticsStartEvent();
  } else if (IsFinished()) {
    finish_stamp = finish_stamp == 0 ? GetTimeStamp() : std::min(finish_stamp, GetTimeStamp());
    OnFinish();
  }
}

bool SpecialOffer::IsFinished() const {
  return state == EnumSpecialOfferState::FinishedPurchased || state == EnumSpecialOfferState::FinishedIgnored;
}

bool SpecialOffer::CanBeStarted() const {
  return CheckVEXACondition(conf->start_condition);
}

std::uint32_t SpecialOffer::GetOfferTimeLeft() const {
  return scheduler->GetOfferTimeLeft(*this);
}

bool SpecialOffer::HasEnd() const {
  return GetOfferTimeLeft() != TimerView::NO_TIME;
}

std::int32_t SpecialOffer::GetGroup() const {
  return conf->ab_test == 0 ? -1 : G::self->ab_testing->GetGroupFromConf(conf->ab_test);
}

DataSpecialOffer SpecialOffer::Save() const {
  DataSpecialOffer row;
  row.proto_id = conf->id;
  row.state = state;
  row.start_stamp = start_stamp;
  row.finish_stamp = finish_stamp;
  row.remote_offer_id = remote_offer_id;
  row.current_attempt = current_attempt;
  return row;
}

void SpecialOffer::Load(const DataSpecialOffer& row) {
  state = row.state;
  start_stamp = row.start_stamp;
  finish_stamp = row.finish_stamp;
  remote_offer_id = row.remote_offer_id;
  current_attempt = row.current_attempt;
}

// Packs and extras

std::optional<ItemList> SpecialOffer::TryGetRewardsForPurchase(const Offer& pack) const {
  const OfferList packs = GetPackOffers();
  const auto own = std::ranges::find(packs, pack.sku, &Offer::sku);
  if (own == packs.end()) return std::nullopt;
  return GetRewardsDelta(pack.rewards, (*own)->rewards);
}

ItemList SpecialOffer::GetRewardsDelta(const ItemList& base, const ItemList& result) {
  const SettledItems known = MergeAvailableItems(base);
  ItemList delta;
  for (SettledItem item : MergeAvailableItems(result)) {
    const auto same = std::ranges::find(known, item.proto_id, &ItemAmount::proto_id);
    if (same != known.end()) item.amount -= same->amount;
    if (item.amount >= 1) delta.push_back(std::move(item));
  }
  return delta;
}

void SpecialOffer::TrackPurchase(const PurchaseRequest& request) {
  if (!request.offer || !PurchaseIsRelevant(*request.offer)) return;
  AnalyticsPurchaseEvent(request, 0);
  OnPurchase(request);
}

void SpecialOffer::TrackPurchaseIntention(const Offer& pack) {
  if (PurchaseIsRelevant(pack)) OnPurchaseIntention(pack);
}

// Icon and window

bool SpecialOffer::IconExtraCondition() const {
  return CheckVEXACondition(conf->icon_extra_condition);
}

void SpecialOffer::OnHUDIconClick(bool wait_other_ui) {
  if (HasWindow() && IsInteractive()) ShowUINow(wait_other_ui);
}

void SpecialOffer::MakeReminder(SpecialOfferReminder* its_reminder) {
  reminder = its_reminder;
  if (reminder) reminder->AddRemind(*this, false);
}

void SpecialOffer::ShowStartUI() {
  shared->Enqueue(shared->start_ui_queue, *this);
}

void SpecialOffer::ShowStartUIIfInteractive() {
  if (IsInteractive()) ShowStartUI();
}

void SpecialOffer::ShowAtOnce() {
  if (G::self->idle_mode->M3GameRuns()) return ShowStartUI();
  shared->CountUnaskedWindow();
  ShowUINow(true);
}

void SpecialOffer::ShowCompleteUI() {
  shared->Enqueue(shared->complete_ui_queue, *this);
}

void SpecialOffer::TryShowUINow() {
  if (reminder && !CanRemindInThisSession()) return;
  shared->CountUnaskedWindow();
  if (!G::self->tutorial->IsBusy() && CheckShouldShowUI()) ShowUINow(true);
}

void SpecialOffer::ShowUINow(bool wait_other_ui) {
  MonitoringTrackImpression();
  ShowWindowImpl(wait_other_ui);
}

bool SpecialOffer::CanRemindInThisSession() const {
  return reminder && reminder->CheckPauseOnSession(conf->id);
}

void SpecialOffer::MakePauseOnSession() const {
  if (reminder) reminder->MakePauseOnSession(conf->id);
}

bool SpecialOffer::IsShown() const {
  return shared->IsWindowOnItsWay(*this) || (HasWindow() && UISpecialOfferWindow::FindOf(*this, GetWindow()));
}

void SpecialOffer::OpenWindow(bool wait_other_ui, bool is_first_open, std::function<void()> on_close) {
  if (IsShown()) return;
  MakePauseOnSession();
  const auto init = UI::Untyped<UISpecialOfferWindow>([=, this, sent = shared->SendWindowOf(*this)](auto& window) {
    window.is_first_open = is_first_open;
    window.is_opened_by_offer = true;
    Adopt(window);
  });
  if (HasWindow())
    UI::OpenAsync(GetWindow(), {.pre_init = init, .and_then = std::move(on_close), .wait_other_ui = wait_other_ui})
        .Forget();
  else if (on_close)
    on_close();
}

void SpecialOffer::Adopt(UISpecialOfferWindow& window) {
  window.special_offer = this;
  window.AddCloseCb([this] { ShowIcon(); });
  if (!IsRunning()) window.CloseSelfImmediately();
}

void SpecialOffer::CloseWindow() const {
  if (HasWindow()) UISpecialOfferWindow::CloseOf(*this, GetWindow());
}

// Analytics

namespace {

template <class Event>
void TrackOffer(const SpecialOffer& offer) {
  auto event = GameAnalytics::MakeEvent<Event>();
  event.offer_proto_id = offer.conf->id;
  event.reg_time = StatsUtil::GetRegTime();
  event.rfm = StatsUtil::GetRFMCategory();
  event.remote_offer_id = offer.remote_offer_id;
  GameAnalytics::Event(std::move(event));
}

}  // namespace

void SpecialOffer::MonitoringTrackImpression() const {
  TrackOffer<EventSpecialOfferImpression>(*this);
}

void SpecialOffer::MonitoringTrackClickAction(const std::string&) const {
  TrackOffer<EventSpecialOfferClickAction>(*this);
}

void SpecialOffer::AnalyticsStartEvent() const {
  auto event = GameAnalytics::MakeEvent<EventSpecialOfferStart>();
  event.offer_proto_id = conf->id;
  event.reg_time = StatsUtil::GetRegTime();
  event.rfm = StatsUtil::GetRFMCategory();
  event.remote_offer_id = remote_offer_id;
  event.current_attempt = current_attempt;
  if (conf->ab_test != 0) event.ab_group_index = GetGroup();
  AnalyticsStartEventFill(event);
  GameAnalytics::Event(std::move(event));
}

void SpecialOffer::AnalyticsPurchaseEvent(const PurchaseRequest& request, std::uint32_t coins) const {
  const Offer* const pack = request.offer.get();
  auto event = GameAnalytics::MakeSpecialOfferPurchaseEvent(conf->id, pack ? pack->sku : "", request.transaction_id);
  event.offer_coins_purchase = coins;
  if (pack) event.offer_usd_purchase = pack->usd_price;
  if (conf->ab_test != 0) event.ab_group_index = GetGroup();
  event.remote_offer_id = remote_offer_id;
  event.current_attempt = current_attempt;
  if (AnalyticsPurchaseEventFill(event, pack)) GameAnalytics::Event(std::move(event));
}

bool SpecialOffer::IsPaidInThisRun(const std::string& sku) const {
  const DataSpecialOfferPayment* const payment = shared->FindPayment(*this, sku);
  return !payment || payment->stamp >= start_stamp;
}

}  // namespace game
