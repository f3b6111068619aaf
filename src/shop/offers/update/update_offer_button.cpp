#include "shop/offers/update/update_offer_button.h"

#include <algorithm>

#include "common/feature_list.h"
#include "common/g.h"
#include "common/l.h"
#include "common/side_activities.h"
#include "shop/offers/update/ui_update_offer.h"
#include "shop/offers/update/update_offer_hub.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

void UpdateOfferButton::Init(const UpdateOfferHub& hub, EnumIconPlace place) {
  update_offer_hub = &hub;
  icon_place = place;
}

bool UpdateOfferButton::IsOfferActive() const {
  return update_offer && update_offer->IsActive(G::GetTimeStamp());
}

bool UpdateOfferButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  if (!update_offer) CheckUpdateOffer();
  is_active = IsOfferActive();
  start_time = update_offer ? update_offer->info.stime : 0;
  return false;
}

void UpdateOfferButton::Check() {
  CheckUpdateOffer();
  TryShow(true);
}

// The servers withdraw an offer from who has followed it.
void UpdateOfferButton::CheckUpdateOffer() {
  if (!G::self->feature_list->IsEnable(EnumFeature::UPDATE_OFFER)) return;
  if (IsOfferActive()) {
    const auto is_it = [id = update_offer->info.id](const UpdateOfferInfo& info) { return info.id == id; };
    if (update_offer_hub->GetActive(G::GetTimeStamp(), is_it)) return;
    TryShow(false);
    update_offer.reset();
  }
  auto offer = update_offer_hub->GetActive(G::GetTimeStamp(), [this](const UpdateOfferInfo& info) {
    return info.icon_place == std::uint32_t(icon_place) && IsAllowed(info);
  });
  if (!offer) return;
  update_offer = std::move(offer);
  SetActiveAllChildren(Owner(), false);
  Owner().SetActive(false);
  BuildIcon();
}

bool UpdateOfferButton::IsAllowed(const UpdateOfferInfo& info) {
  return std::ranges::all_of(SideActivities::OfGame(), [&info](const auto& activity) {
    const bool is_its_own = activity->waits_for_update && activity->update_offer_type == std::int32_t(info.type);
    return !is_its_own || activity->waits_for_update();
  });
}

void UpdateOfferButton::BuildIcon() {
  if (!icon) {
    const char* const name = "game_update";
    UIExtensions::InstanceChild(Owner(), "ui/idle_screen_icons/event/game_update", name);
    icon = Place(Owner())[name];
  }
  icon.Show();
  IconReminder::Setup(icon["box_icon/image"], IconReminder::Priority::UPDATE_OFFER, *icon_reminders);
  icon["box_icon/image/image"].Draw(*update_offer->icon_sprite, SpriteFit::ByImage);
  timer = &AddComponentOnce<TimerView>(icon["box_icon/image/time_counter/image_01/time_counter"]);
  timer->format = TimerView::Format::Interval;
  timer->end_time_text = L::T("Закончен");
  icon["box_icon"].OnQuietPress([this] { OnIconClick(); });
}

void UpdateOfferButton::TryShow(bool show) {
  if (!update_offer || IsVisible() == show) return;
  if (show) timer->Init([offer = *update_offer] { return offer.SecondsLeft(G::GetTimeStamp()); });
  const bool is_shown = show && IsOfferActive();
  Owner().SetActive(is_shown);
  SetActiveAllChildren(Owner(), is_shown);
}

void UpdateOfferButton::OnIconClick() {
  if (!IsOfferActive()) return;
  UI::OpenAsync<UIUpdateOffer>({.pre_init = [offer = *update_offer](UIUpdateOffer& window) {
    window.update_offer = offer;
  }}).Forget();
}

}  // namespace game
