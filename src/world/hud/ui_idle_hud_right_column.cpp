// The right column: letters, the reward for signing in, mini-events and special offers.
#include <algorithm>

#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "match3/flow/level_sequence_manager.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/foster_kid/mesa_foster_kid.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_extensions.h"
#include "minievents/nestling/mesa_nestling.h"
#include "minievents/serial/mesa_serial.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/mail/letters_manager.h"
#include "progression/mail/news.h"
#include "progression/mail/pendings.h"
#include "progression/record_names.h"
#include "records/minievents/mini_events.h"
#include "records/offers/base.h"
#include "shop/offers.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/special_offer_icon.h"
#include "shop/offers/update/update_offer_button.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/mail/icon_mail.h"
#include "world/hud/parts/icon_facebook.h"
#include "world/hud/ui_idle_hud.h"

namespace game {
namespace {

constexpr float MESA_TOOLTIP_SECONDS = 5;
const std::string FEATURE_ICONS = "ui/idle_screen_icons/feature/";
const std::string EVENT_ICONS = "ui/idle_screen_icons/event/";

void SetupIconTimer(SceneObject& label, TimerView::GetTimeFunc seconds_left) {
  auto& timer = AddComponentOnce<TimerView>(label);
  timer.format = TimerView::Format::Interval;
  timer.end_time_text = L::T("Закончен");
  timer.Init(std::move(seconds_left));
}

std::function<bool()> HasIcon(const SpecialOffer& offer) {
  return [&offer] { return offer.HaveIcon() && offer.IconExtraCondition(); };
}

void ShowOfferTime(Place body, const SpecialOffer& offer) {
  const std::string path = offer.GetTimerRelativePath();
  if (path.empty()) return;
  const Place label = body[path];
  SetupIconTimer(label, [&offer] { return offer.GetOfferTimeLeft(); });
  if (!offer.HasEnd() || dynamic_cast<const SpecialOfferBlackFriday21Announce*>(&offer))
    label->Parent()->SetActive(false);
  else if (dynamic_cast<const SpecialOfferBlackFriday21*>(&offer))
    label->Parent()->SetActive(true);
}

void ShowOfferPoints(Place body, const SpecialOffer& offer) {
  const std::string path = offer.GetPointsRelativePath();
  if (path.empty()) return;
  const std::int64_t points = G::self->player_inventory->GetTotalAmount(offer.conf->points_stock);
  body[path].Write(Format("{0:N0}", {std::min(points, offer.conf->points_max)}));
}

}  // namespace

Place UIIdleHud::RightPanel() {
  return Part("ui_safe_area/right_panel_anchor/right_panel_anim");
}

void UIIdleHud::InitRightPanel() {
  cont_right_icon_tmp = RightPanel()["icon_anchor_01"];
  cont_right_icon_tmp->SetActive(false);
  mail_button = &InitMail<IconMail>("post");
  mail_button_for_vip = &InitMail<IconMailForVip>("post_vip");
  InitFacebookIcon();
  if (!InitMesaIcons())
    AddRightIcon<UpdateOfferButton>({.name = "update_offer", .priority = IconReminder::Priority::UPDATE_OFFER})
        .Init(*G::self->update_offer_hub, EnumIconPlace::RIGHT);
  RefreshSpecialOffers();
  offers_refreshed = special_offers->SubscribeToRefresh([this] { RefreshSpecialOffers(); });
  if (RecalcRightIconsAmount()) CheckHudRightIconsLimitReached();
}

SceneObject& UIIdleHud::RightContainer(const std::string& asset, const std::string& name) {
  const Place container = RightPanel().Find(name + "_anchor");
  return container ? container : Place(CreateRightIcon(asset, name));
}

template <class Icon>
IconMail& UIIdleHud::InitMail(const std::string& name) {
  const Place container = RightContainer(FEATURE_ICONS + name, name);
  IconMail& icon = AddComponentOnce<Icon>(container);
  icon.Init(*G::self->letters_manager, *G::self->pendings, name);
  IconReminder::Setup(container, IconReminder::Priority::MAIL, icon_reminders,
                      {.icon = container[name + "_anim/post_icon/image"]});
  return icon;
}

// The reward for signing in

void UIIdleHud::InitFacebookIcon() {
  fb_button = std::make_unique<IconFacebook>(RightContainer(FEATURE_ICONS + "fb", "fb"),
                                             *G::self->facebook_login_reward, CanShowFacebook, icon_reminders);
}

// CanShowFacebook gives way to whatever else wants the column.
bool UIIdleHud::CanShowFacebook() {
  const G& g = *G::self;
  return g.m3_levels->GetCurrentLevelNumber() <= FB_ICON_LOCK_LEVEL && !HasUnreadNews() &&
         g.facebook()->IsAvailable() && !g.FacebookIsConnected() && g.mesa_manager->CountActive() == 0 &&
         !HasDressSale();
}

bool UIIdleHud::HasUnreadNews() {
  return G::self->news->CountUnreadNews() > 0 || G::self->pendings->CountPendings() > 0;
}

bool UIIdleHud::HasDressSale() {
  return G::self->special_offers->OfferByGroupCheckState(EnumSpecialOfferGroup::DressSale,
                                                         EnumSpecialOfferState::Running);
}

// Mini-events

bool UIIdleHud::InitMesaIcons() {
  struct Row {
    MesaBase* mesa;
    std::string name, button;
  };
  const MesaManager& manager = *G::self->mesa_manager;
  const Row rows[] = {
      {manager.Get<MesaFosterKid>(), "event_baby", "event_baby_anim/event_baby_btn"},
      {manager.Get<MesaNestling>(), "nestling21", "nestling21_anim/event_btn"},
      {manager.Get<MesaHoroscope>(), "horoscope", "horoscope_anim/event_btn"},
      {manager.Get<MesaSerial>(), "train_ride", "train_ride_anim/box_icon"},
  };
  bool shows_any = false;
  for (const Row& row : rows)
    TryIcon(row.name, [&] { shows_any |= InitMesaButtons(row.mesa, EVENT_ICONS + row.name, row.name, row.button); });
  TryIcon("advent", [&] { shows_any |= InitMesaAdvent(); });
  return shows_any;
}

// An advent need not say where its button is; then it has none here.
bool UIIdleHud::InitMesaAdvent() {
  MesaAdvent* const advent = G::self->mesa_manager->Get<MesaAdvent>();
  if (!advent || advent->paths->hud_icon_name.empty()) return false;
  const ConfMesaPaths& paths = *advent->paths;
  return InitMesaButtons(advent, paths.hud_icon_prefab, paths.hud_icon_name, paths.hud_icon_btn_path);
}

bool UIIdleHud::InitMesaButtons(MesaBase* mesa, const std::string& asset, const std::string& name,
                                const std::string& button_path) {
  if (!mesa) return false;
  const Place container = RightContainer(asset, name);
  container.Show(mesa->IsActive());
  const Place button = container[button_path];
  button.OnPress([mesa] {
    if (mesa->IsTutored() || MesaExtensions::IsTutorialActive(*mesa)) mesa->ui->ShowMainUI();
  });
  const Place image = button["image"];
  SetupIconTimer(image["time_counter/image/text_counter"], [mesa] { return mesa->GetTimeLeft(); });
  IconReminder::Setup(container, IconReminder::Priority::MESA, icon_reminders,
                      {.icon = image, .HaveIcon = [mesa] { return mesa->IsActive(); }});
  mesa_icons.push_back(container);
  return mesa->IsActive();
}

void UIIdleHud::ShowMesaTooltipFosterKid() {
  const Place container = RightPanel().Find("event_baby_anchor");
  if (!container) return;
  const Place tooltip = container["event_baby_anim/event_baby_btn/tooltip_text"];
  mesa_tooltip_layout = tooltip;
  tooltip.Show();
  const Place plate = tooltip["gifts_message_anim/plate_01"];
  plate.OnPress([] {
    if (const auto* kid = G::self->mesa_manager->Get<MesaFosterKid>()) kid->ui->ShowMainUI();
  });
  plate["text"].Write(L::T("Малышке нужна ваша забота!"));
  tooltip.As<Animator>().SetTrigger("open");
  tooltip["gifts_message_anim/background_tap"].Hide();
  StartRoutine(CloseMesaTooltipLater());
}

Task<void> UIIdleHud::CloseMesaTooltipLater() {
  co_await Seconds{MESA_TOOLTIP_SECONDS};
  if (!mesa_tooltip_layout) co_return;
  if (auto& animator = AsComponent<Animator>(*mesa_tooltip_layout); !animator.IsIn("closed"))
    animator.SetTrigger("close");
}

// Special offers. The HUD doesn't visit an offer that has ended: the offer's reminder takes the icon away.

void UIIdleHud::RefreshSpecialOffers() {
  special_offer_icons_count = 0;
  for (SpecialOffer* offer : special_offers->GetActiveOffers()) {
    TryIcon(GetSceneName(*offer->conf), [&] {
      RefreshSpecialOffer(*offer);
      RefreshSpecialOfferGoldCounterIcons(*offer);
    });
  }
}

bool UIIdleHud::RefreshSpecialOffer(SpecialOffer& offer) {
  const std::string asset = offer.GetIcon();
  if (asset.empty()) return false;
  const std::string name = GetSceneName(*offer.conf);
  if (!offer.IsInteractive()) {
    if (const Place container = RightPanel().Find(name + "_anchor")) container.Hide();
    return false;
  }
  const Place container = RightContainer(asset, name);
  container.Show();
  ++special_offer_icons_count;

  const Place body = container[name + "_anim"];
  const Place button = body[offer.GetIconRelativePath()];
  IconReminder::Setup(
      body, IconReminder::Priority::OFFERS, icon_reminders,
      {.icon = button["image"], .HaveIcon = HasIcon(offer), .layout = &AddComponentOnce<LayoutElement>(container)});
  button.OnPress([this, &offer] { ClickSpecialOffer(offer); });
  ShowOfferTime(body, offer);
  ShowOfferPoints(body, offer);
  return true;
}

bool UIIdleHud::RefreshSpecialOfferGoldCounterIcons(SpecialOffer& offer) {
  const std::string& asset = offer.conf->golden_counter_icon;
  const Place holder = TopPanel().Find("coins_counter/plate/coin_icon/offer_extra_icons");
  if (asset.empty() || !holder) return false;
  const std::string name = GetSceneName(*offer.conf);
  const bool interactive = offer.IsInteractive();
  if (interactive && !holder.Find(name + "_anim")) CreateActivityIcon(asset, holder, name);
  const Place body = holder.Find(name + "_anim");
  if (body) body.Show(interactive);
  if (!interactive) return false;

  IconReminder::Setup(body, IconReminder::Priority::OFFERS, icon_reminders,
                      {.icon = body["image"],
                       .HaveIcon = HasIcon(offer),
                       .layout = &AddComponentOnce<LayoutElement>(body),
                       .shake = false});
  body.OnPress(ShowBillingUI);
  if (auto* icon = body->Get<UISpecialOfferIcon>()) icon->Init(offer);
  return true;
}

void UIIdleHud::ClickSpecialOffer(SpecialOffer& offer) {
  if (offer.IsInteractive()) return offer.OnHUDIconClick(true);
  GameAnalytics::DiagnosticMessage("special_offer_unavailable_" + ShortAlias(offer.conf));
  RefreshSpecialOffers();
}

// Room in the column

bool UIIdleHud::HasRightIcons() {
  return RightPanel().As<LayoutGroup>().PreferredSize().y > 0;
}

// More icons than there is room for get smaller, so that the play button stays free.
void UIIdleHud::FitRightPanel() {
  const Place panel = RightPanel();
  const float wanted = panel.As<LayoutGroup>().PreferredSize().y;
  const float room = AsComponent<RectTransform>(*panel->Parent()).Size().y;
  panel->transform.SetLocalScale(Vec3::One() * (wanted > room ? room / wanted : 1));
}

std::uint32_t UIIdleHud::CalcRightIconsAmount() const {
  const auto mesa =
      std::ranges::count_if(mesa_icons, [](const Ref<SceneObject>& icon) { return icon->IsActiveSelf(); });
  const int mail = mail_button->Owner().IsActiveSelf() + mail_button_for_vip->Owner().IsActiveSelf();
  const int offers = std::max(special_offer_icons_count, 0);
  return std::uint32_t(offers + mail + fb_button->IsActive() + mesa + right_icons.Count());
}

bool UIIdleHud::RecalcRightIconsAmount() {
  const std::uint32_t amount = CalcRightIconsAmount();
  return std::exchange(right_icons_count, amount) != amount;
}

void UIIdleHud::RecalcRightIconsAmountIfNecessary() {
  if (!IsTenthFrame()) return;
  FitRightPanel();
  if (RecalcRightIconsAmount()) CheckHudRightIconsLimitReached();
}

void UIIdleHud::CheckHudRightIconsLimitReached() {
  if (right_icons_count > RIGHT_ICONS_LIMIT) TrySendHudRightIconsLimitReachedStats();
}

void UIIdleHud::TrySendHudRightIconsLimitReachedStats() {
  const std::uint32_t last = G::self->limits->TryGetValue(EnumLimit::hud_right_icons_limit_reached);
  const std::uint32_t now = G::GetTimeStamp();
  if (last != 0 && TimeUtils::IsSameDay(ToDateTime(last), ToDateTime(now))) return;
  SendHudRightIconsLimitReachedStats(now, right_icons_count);
}

void UIIdleHud::SendHudRightIconsLimitReachedStats(std::uint32_t stamp, std::uint32_t amount) {
  auto event = GameAnalytics::MakeEvent<EventHudIconsLimitReached>();
  event.amount = amount;
  GameAnalytics::Event(event);
  G::self->limits->Set(EnumLimit::hud_right_icons_limit_reached, std::int32_t(stamp), stamp);
}

}  // namespace game
