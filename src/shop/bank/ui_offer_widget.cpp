/*
 * Fills the bank's advertising slot with the plate of one special offer. Update clears the slot,
 * walks the configured list for payers or non-payers and stops at the first candidate that TryShow
 * accepts; OnUpdatePosition is called even if none was. The widget component is created anew each
 * time, while loaded prefab objects stay under the slot and are used again. Build gives the widget
 * a callback to Update, so the widget can ask for a new choice.
 */
#include "shop/bank/ui_offer_widget.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "records/analytics/shop_events.h"
#include "records/offers/base.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "shop/bank/offer_in_bank.h"
#include "shop/billing/payments_history.h"
#include "ui/ui_extensions.h"

namespace game {

UIOfferWidget::UIOfferWidget(SceneObject& slot, UIOfferWidgetBase::OnBuyPackCb OnBuyPack,
                             std::function<void()> OnUpdatePosition)
    : OnBuyPack(std::move(OnBuyPack)),
      OnUpdatePosition(std::move(OnUpdatePosition)),
      slot(&slot),
      conf(SettingsOf<ConfUIBankWidgets>(*G::self->conf, "@ui_bank_widgets")) {}

void UIOfferWidget::Update() {
  UpdateContent();
  OnUpdatePosition();
}

void UIOfferWidget::Clear() {
  if (widget) widget->Owner().Remove(*widget);
  widget = {};
  // Hides the prefabs of earlier choices, which would otherwise show beside the next one.
  SetActiveAllChildren(*slot, false);
  slot.Hide();
}

void UIOfferWidget::UpdateContent() {
  Clear();
  if (!IsAvailableOfferWidgets()) return;
  const bool has_paid = G::self->billing_history->GetPaymentsCount() > 0;
  for (const ConfUIBankWidgetItem& candidate : has_paid ? conf.offers_to_payer : conf.offers_to_non_payer)
    if (TryShow(candidate)) return;
}

bool UIOfferWidget::TryShow(const ConfUIBankWidgetItem& candidate) {
  const SpecialOffer* const special_offer = G::self->special_offers->ActiveOfferById(candidate.offer);
  const bool is_for_sale = special_offer && special_offer->IsInteractive();  // its event may be gone
  const OfferPtr offer = is_for_sale ? special_offer->GetBillingOffer() : nullptr;
  // A non-null offer implies a non-null special_offer, so the time is read only when there is
  // something to ask.
  if (!offer || special_offer->GetOfferTimeLeft() == 0) return false;
  const std::string& own_path = special_offer->conf->bank_widget_prefab;
  const std::string path = own_path.empty() ? FindPrefabOfferWidget(candidate.type) : own_path;
  if (path.empty()) return false;

  // A false result makes Clear undo whatever Build had begun, and the next candidate gets its
  // turn.
  if (!TryForOffer(*special_offer, [&] { Build(candidate.type, path, *special_offer, offer); })) Clear();
  if (!widget) return false;
  slot.Show();
  SendStats(UIBankWidgetAction::Show);
  return true;
}

void UIOfferWidget::Build(UIBankWidgetType type, const std::string& path, const SpecialOffer& special_offer,
                          const OfferPtr& offer) {
  SceneObject& object = FindOrLoad(path);
  widget = UIOfferWidgetBase::CreateUIOfferWidget(type, object);
  // A type that the factory does not know leaves widget empty, so the loaded object is hidden and
  // TryShow returns false.
  object.SetActive(IsActive());
  if (widget) widget->Init(special_offer, offer, OnBuyPack, [this] { Update(); });
}

bool UIOfferWidget::IsAvailableOfferWidgets() const {
  // With ab_test at 0 no group is asked for; otherwise group 0 gets no widgets and group 1 or
  // higher does.
  return conf.enabled && (conf.ab_test == 0 || G::self->ab_testing->GetGroupFromConf(conf.ab_test) >= 1);
}

std::string UIOfferWidget::FindPrefabOfferWidget(UIBankWidgetType type) const {
  const auto found = std::ranges::find(conf.widgets, type, &ConfUIBankWidget::type);
  return found != conf.widgets.end() ? found->prefab : "";
}

SceneObject& UIOfferWidget::FindOrLoad(const std::string& path) {
  // "a/b/plate" gives "plate". Without a slash, npos + 1 wraps to 0 and the whole path is the
  // name. Prefabs with the same last part would share one child, so these names must differ.
  const std::string name = path.substr(path.rfind('/') + 1);
  if (!slot.Find(name)) UIExtensions::InstanceChild(*slot, path, name);
  return slot[name];
}

void UIOfferWidget::SendStats(UIBankWidgetAction action) {
  // Show and Click read the current widget, so one must be set. Purchase reads only the stored
  // pair, so a Click must come before it.
  if (action == UIBankWidgetAction::Click) clicked = {widget->special_offer, widget->offer};
  const Advert advert = action == UIBankWidgetAction::Purchase ? clicked : Advert{widget->special_offer, widget->offer};
  auto event = GameAnalytics::MakeEvent<EventBankWidget>();
  event.offer_proto_id = advert.special_offer->conf->id;
  event.sku = advert.offer->sku;
  event.action = std::uint8_t(action);
  event.reg_time = StatsUtil::GetRegTime();
  event.rfm = StatsUtil::GetRFMCategory();
  GameAnalytics::Event(std::move(event));
}

}  // namespace game
