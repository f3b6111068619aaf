#include "shop/offers/offer_window.h"

#include "analytics/game_analytics.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "engine/canvas/label.h"
#include "shop/bank/ui_base_bank.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_configuration.h"
#include "shop/offers.h"
#include "shop/offers/offer_prices.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/characters/avatars/avatars.h"
#include "world/hud/hud_elements.h"
#include "world/idle/game_mode_idle.h"

namespace game {

UIAvatarSpec UIOfferWindow::GetAvatarSpec() const {
  return UIAvatarSpec::ForMarketingOffer(special_offer ? special_offer->conf : nullptr);
}

bool UIOfferWindow::OnAndroidBack() {
  CloseSelf();
  return true;
}

std::string UIOfferWindow::ForTint(const std::string& text) {
  return ReplaceAll(text, "#a9070a", "#ff9c00");
}

std::string UIOfferWindow::OnTopPanel(std::string_view part) {
  return "ui_safe_area/top_panel_anchor/top_panel_anim/" + std::string(part);
}

void UIOfferWindow::MakeCloseButton(std::string_view path) {
  Part(path).OnPress([this] { CloseSelf(); });
}

void UIOfferWindow::SetupAvatar(std::string_view pivot) {
  UIExtensions::SetAvatar(Part(pivot), GetAvatarSpec());
}

void UIOfferWindow::SetupTimer(SceneObject& label, const std::string& sentence, Minutes minutes) {
  auto& timer = AddComponentOnce<TimerView>(label);
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = [sentence, always = minutes == Minutes::Always](std::uint32_t seconds) {
    return Format(sentence, {fmt::FmtInterval(float(seconds), always)});
  };
  timer.Init([offer = special_offer] { return offer->GetOfferTimeLeft(); });
}

void UIOfferWindow::Buy(const OfferPtr& pack) {
  special_offer->IsRunning() ? G::self->billing->Purchase(*pack) : CloseSelf();
}

void UIOfferWindow::BuyIfStoreAnswers(const OfferPtr& pack) {
  const BillingAvailability status = BillingConfiguration::CheckAvailability(*G::self->billing);
  if (status == BillingAvailability::Available) return Buy(pack);
  UIBaseBank::HandleUnavailableBilling(status, &Owner(), [window = Ref(this)] {
    if (window) window->CloseSelfImmediately();  // hidden, it could not play its closing
  });
}

void UIOfferWindow::ToBank(std::optional<OfferList> priority_offers) {
  CloseSelf();
  if (UI::Exists<UIBaseBank>() || !UIHudElements::HomeIsOpen()) return;
  ReportClick();
  G::self->idle_mode->ShowBankWithoutRemindAboutActiveSpecialOffer({}, {}, std::move(priority_offers));
}

void UIOfferWindow::ReportClick() const {
  special_offer->MonitoringTrackClickAction("");
}

void UIOfferWindow::ReportOpening(std::string_view window) {
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent(window, -1));
}

void UIOfferWindow::ReportButton(const std::string& button) {
  GameAnalytics::Event(GameAnalytics::MakeButtonPressedEvent(button, -1));
}

// Packs

void UIPackWindow::Start() {
  packs = special_offer->GetPackOffers();
  if (packs.empty()) return CloseSelf();
  Fill();
}

void UIPackWindow::FillPlate(Place plate, const OfferPtr& pack, const PlateParts& parts,
                             std::function<void()> on_click) {
  PackRewards::FillPackRewards(plate, pack->GetGoods(), parts.rewards);
  SetupBuyButton(plate[parts.button], *pack, std::move(on_click));
  if (parts.old_price) ShowOldPrice(plate[parts.old_price], *pack);
}

void UIPackWindow::SetupBuyButton(Place button, const Offer& pack, std::function<void()> on_click) {
  const Label* const label = GetFirstComponent<Label>(button);  // a stand-in has none yet
  (label ? Place(label->Owner()) : button["text"]).Write(UIMarketingHelper::GetButtonTextFromOffer(pack));
  button.OnQuietPress(std::move(on_click));
}

void UIPackWindow::ShowOldPrice(Place label, const Offer& pack) {
  const std::string price = UIMarketingHelper::ResolveOldPrice(pack);
  label.Write(price);
  label.Show(price != pack.local_price);
}

void UIPackWindow::ShowDiscount(Place mark, const Offer& pack, const char* number, const char* word) {
  mark.Show(pack.discount_percent > 0);
  mark[number].Write(UIExtensions::FmtDiscount(pack.discount_percent));
  mark[word].Write(L::T("скидка"));
}

}  // namespace game
