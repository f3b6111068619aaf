// Running events, offers and competitions add these cards to the start window.
#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/side_activities.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/win_streak/win_streak_strip.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/families/currency_offers.h"
#include "events/gvnt_hub.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/start/event_cards.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/match3/sequences.h"
#include "records/offers/multipliers.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char* LEFT_CARD = "pivot/card_anchor_left";

}  // namespace

void UIM3LevelDescription::SetupWidgets() {
  SideActivities::Show("live events", [this] { EventCards(*this).Setup(); });
  G::self->side_activities->ShowCards(*this);
  if (const Place crown = FindPart("pivot/green_btn_anchor/green_btn/image/crown_icon"))
    crown.Show(game->FindAttachableTmnt<TmntChamps>() != nullptr);
}

// Levels of the champions' tournament have a frame of their own.
void UIM3LevelDescription::SetupChampionsFrame() {
  const Place champions = FindPart("pivot/frame_high_society"), common = FindPart("pivot/frame");
  if (!champions) return;
  const auto* tmnt = game->FindAttachableTmnt<TmntChamps>();
  const bool is_champions = tmnt && tmnt->GetLevelSequenceId() == level_sequence->id;
  champions.Show(is_champions);
  if (common) common.Show(!is_champions);
}

// The champions' levels are of no use but to their tournament.
bool UIM3LevelDescription::IsOutdated() const {
  return dynamic_cast<const ProtoLevelSequenceChamps*>(level_sequence->conf) && !UIM3Helper::IsActiveTmntChamps();
}

// The newest event whose currency this level can bring.
GvntBase* UIM3LevelDescription::FindCollectingEvent() const {
  const GvntHub* hub = G::self->gvnt_hub.Get();
  if (!hub) return nullptr;
  const auto found = std::find_if(hub->available.rbegin(), hub->available.rend(), [](GvntBase* event) {
    return event->IsAllowed() && GvntExtensions::IsActive(*event) && GvntExtensions::IsReadyForM3(*event) &&
           dynamic_cast<IGvntCollectingCurrency*>(event);
  });
  return found == hub->available.rend() ? nullptr : *found;
}

// An offer that multiplies the event's currency. Its window opens now and then, too.
void UIM3LevelDescription::ShowGvntOffer(GvntBase& event) {
  SpecialOfferGvntXMultiply* offer = FindCurrencyOffer(dynamic_cast<IGvntCollectingCurrency&>(event));
  const auto* conf = offer ? dynamic_cast<const ConfSpecialOfferGvntXMultiply*>(offer->conf) : nullptr;
  if (!conf || !G::self->gvnt_hub->FindAllowed(conf->gvnt_type)) return;
  MarkGvntOffer(event, *conf, true);
  on_offers_refreshed = G::self->special_offers->SubscribeToRefresh([this, conf] {  // it may end meanwhile
    if (!collecting_event) return;
    const auto& collecting = dynamic_cast<const IGvntCollectingCurrency&>(*collecting_event);
    MarkGvntOffer(*collecting_event, *conf, FindCurrencyOffer(collecting) != nullptr);
    WriteGvntAmount(collecting);
  });
  const LimitId pause(EnumLimit::special_offer_day_pause, std::uint32_t(conf->group));
  if (G::self->limits->IncIfNotMax(pause, G::GetTimeStamp())) offer->OnHUDIconClick(false);
}

void UIM3LevelDescription::MarkGvntOffer(const GvntBase& event, const ConfSpecialOfferGvntXMultiply& conf,
                                         bool is_running) {
  if (conf.group == EnumSpecialOfferGroup::GvntXMultiply ||
      conf.group == EnumSpecialOfferGroup::SlaggerBirthdayXMultiply) {
    // Not every kind of level has a place for the badge.
    if (const Place badge = conf.icon_path.empty() ? nullptr : FindPart(conf.icon_path)) {
      badge.Show(is_running);
      if (const Place text = badge.Find("text"))
        text.Write(Format(conf.double_text(), {event.texts.resource_in_genitive_case()}));
    }
  } else {
    const Place card = Part(LEFT_CARD + std::string("/card_anim/card"));
    card["plate"].Show(!is_running);
    card["plate_offer"].Show(is_running);
    card["icon_layout/text_offer"].Show(is_running);
    card["icon_layout/text_offer"].Write(L::T("Акция х2!"));
  }
}

void UIM3LevelDescription::ShowGvntCurrency(GvntBase* event) {
  const auto* collecting = dynamic_cast<IGvntCollectingCurrency*>(event);
  const bool brings_some = collecting && collecting->GetGuaranteedCurrencyAmount(*game) != 0;
  const Place anchor = Part(LEFT_CARD);
  anchor.Show(brings_some);
  if (!brings_some) return;
  collecting_event = event;
  const Place layout = anchor["card_anim/card/icon_layout"];
  layout.Show();
  if (const Place other = layout.Find("icon_group/icon_chinese")) other.Hide();
  const Place icon = layout["icon_group/icon"];
  icon.Show();
  icon.Draw(UIRewardUtils::GetIcon(IInventory::MakeItem(collecting->GetCollectionCurrency(), 1), false),
            SpriteFit::PreserveHeight);
  layout["icon_group/text_counter"].Show();
  WriteGvntAmount(*collecting);
  if (auto* animator = anchor->Get<Animator>()) animator->SetTrigger("open");
}

void UIM3LevelDescription::WriteGvntAmount(const IGvntCollectingCurrency& collecting) {
  const std::int64_t amount = collecting.GetGuaranteedCurrencyAmount(*game);
  Part(LEFT_CARD)["card_anim/card/icon_layout/icon_group/text_counter"].Write(
      std::to_string(FindCurrencyOffer(collecting) ? 2 * amount : amount));
}

void UIM3LevelDescription::HideGvntCurrencyAtEnd() {
  if (!collecting_event || GvntExtensions::IsActive(*collecting_event)) return;
  collecting_event = nullptr;
  Part(LEFT_CARD).Hide();
}

// ShowOtherOffer tells of the season's double medals, unless an event has taken the place.
void UIM3LevelDescription::ShowOtherOffer() {
  if (!level_sequence->CanBeUsedInBattlePass()) return;
  const Place anchor = FindPart(LEFT_CARD);
  if (anchor && !anchor->IsActiveSelf())
    other_offer = SideActivities::ShowOffer({.window = OfferSpot::Window::LevelStart, .object = anchor});
}

void UIM3LevelDescription::ShowGoals() {
  goals->Init(m3->goals.summed_goals);
  goals_beside_streak->Init(m3->goals.summed_goals);
  goals->SetActive(!WinStreakStrip::Show(*this));
}

}  // namespace game
