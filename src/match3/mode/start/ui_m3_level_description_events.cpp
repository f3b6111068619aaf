// Running events, offers and competitions add these cards to the start window.
#include <algorithm>
#include <cmath>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/side_activities.h"
#include "competitions/derby/race_cards.h"
#include "competitions/rainbow_rush/rush_cards.h"
#include "competitions/regatta/regatta_cards.h"
#include "competitions/river_rumble/river_rumble_card.h"
#include "competitions/tournaments/rainbow_rush_cards.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "events/gvnt_hub.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/start/event_cards.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/offers/multipliers.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr const char *LEFT_CARD = "pivot/card_anchor_left", *STREAK = "pivot/goals_horizontal_panel_sheep",
                     *STREAK_PARTS = "3hs_backplate/progressbar_anchor/progressbar_anim/progressbar/";

SpecialOfferGvntXMultiply* FindXMultiplyOffer(const IGvntCollectingCurrency& event) {
  const SpecialOffersManager* offers = G::self->special_offers.Get();
  if (!offers || !GvntExtensions::HasSpecialOfferGroupXMyltiply(event)) return nullptr;
  return dynamic_cast<SpecialOfferGvntXMultiply*>(offers->ActiveOfferFromGroup(event.GetSpecialOfferGroupXMultiply()));
}

SceneObject* FindBasket(Place baskets, std::int64_t index) {
  const Place basket = baskets.Find(Format("basket_{0:00}", {index}));
  return basket && basket->Get<Animator>() ? basket : nullptr;
}

}  // namespace

void UIM3LevelDescription::SetupWidgets() {
  SideActivities::Show("live events", [this] { EventCards(*this).Setup(); });
  SideActivities::Show("derbies", [this] { RaceCards::Setup(*this); });
  SideActivities::Show("river rumbles", [this] { RiverRumbleCard::Setup(*this); });
  SideActivities::Show("regattas", [this] { RegattaCards::Setup(*this); });
  SideActivities::Show("rainbow rushes", [this] {
    if (!RainbowRushCards(*this).Setup()) RushCards::Setup(*this);  // of a tournament, or else of a rush
  });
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

// The newest event whose currency can be won in levels.
GvntBase* UIM3LevelDescription::FindCollectingEvent() const {
  const GvntHub* hub = G::self->gvnt_hub.Get();
  if (!hub) return nullptr;
  const auto found = std::find_if(hub->available.rbegin(), hub->available.rend(), [](GvntBase* event) {
    return event->IsAllowed() && GvntExtensions::IsActive(*event) && dynamic_cast<IGvntCollectingCurrency*>(event);
  });
  return found == hub->available.rend() ? nullptr : *found;
}

// An offer that multiplies the event's currency. Its window opens now and then, too.
void UIM3LevelDescription::ShowGvntOffer(GvntBase& event) {
  SpecialOfferGvntXMultiply* offer = FindXMultiplyOffer(dynamic_cast<IGvntCollectingCurrency&>(event));
  const auto* conf = offer ? dynamic_cast<const ConfSpecialOfferGvntXMultiply*>(offer->conf) : nullptr;
  if (!conf || !G::self->gvnt_hub->FindAllowed(conf->gvnt_type)) return;
  if (conf->group == EnumSpecialOfferGroup::GvntXMultiply ||
      conf->group == EnumSpecialOfferGroup::SlaggerBirthdayXMultiply) {
    if (!conf->icon_path.empty()) {
      const Place badge = Part(conf->icon_path);
      badge.Show();
      badge["text"].Write(conf->double_text());
    }
  } else {
    const Place card = Part(LEFT_CARD + std::string("/card_anim/card"));
    card["plate"].Hide();
    card["plate_offer"].Show();
    card["icon_layout/text_offer"].Show();
    card["icon_layout/text_offer"].Write(L::T("Акция х2!"));
  }
  const LimitId pause(EnumLimit::special_offer_day_pause, std::uint32_t(conf->group));
  if (G::self->limits->IncIfNotMax(pause, G::GetTimeStamp())) offer->OnHUDIconClick(true);
}

void UIM3LevelDescription::ShowGvntCurrency(GvntBase* event) {
  const auto* collecting = dynamic_cast<IGvntCollectingCurrency*>(event);
  std::int64_t amount = collecting ? collecting->GetGuaranteedCurrencyAmount(*game) : 0;
  const Place anchor = Part(LEFT_CARD);
  anchor.Show(amount != 0);
  if (amount == 0) return;
  if (FindXMultiplyOffer(*collecting)) amount *= 2;
  const Place layout = anchor["card_anim/card/icon_layout"];
  layout.Show();
  if (const Place other = layout.Find("icon_group/icon_chinese")) other.Hide();
  const Place icon = layout["icon_group/icon"], counter = layout["icon_group/text_counter"];
  icon.Show();
  icon.Draw(UIRewardUtils::GetIcon(IInventory::MakeItem(collecting->GetCollectionCurrency(), 1), false),
            SpriteFit::PreserveHeight);
  counter.Show();
  counter.Write(std::to_string(amount));
  if (auto* animator = anchor->Get<Animator>()) animator->SetTrigger("open");
}

// ShowOtherOffer fills the place with another offer, unless an event has taken it.
void UIM3LevelDescription::ShowOtherOffer() {
  const Place anchor = FindPart(LEFT_CARD);
  if (anchor && !anchor->IsActiveSelf())
    other_offer = SideActivities::ShowOffer({.window = OfferSpot::Window::LevelStart, .object = anchor});
}

// A win streak shows its progress in the place of the goals.
void UIM3LevelDescription::ShowGoalsOrWinStreak() {
  goals->Init(m3->goals.summed_goals);
  auto* streak = game->FindAttachableWinStreak<WinStreakExt>();
  Part(STREAK).Show(streak != nullptr);
  Part("pivot/help_btn").Show(streak != nullptr);
  goals->SetActive(streak == nullptr);
  if (!streak) return;
  Part("pivot/help_btn").OnPress([streak] { streak->TryShowWinStreakMainUI(false); });
  ShowWinStreak(*streak);
}

void UIM3LevelDescription::ShowWinStreak(WinStreakExt& streak) {
  const std::int64_t max = streak.GetProgressMax(), shown = std::min<std::int64_t>(streak.last_showed_win, max),
                     target = std::min<std::int64_t>(streak.GetAmountWins(), max);
  streak.last_showed_win = streak.GetAmountWins();
  const Place strip = Part(STREAK);
  const std::string parts = STREAK_PARTS;
  strip[parts + "counter_txt"].Write(Format("{0}/{1}", {shown, max}));
  LinearSmoothProgressBar::Setup(strip[parts + "progressbar"]).SetProgress(float(shown) / float(max), false);
  const Place baskets = strip[parts + "basket_anchor"];
  for (int i = 0; i < baskets->ChildCount(); ++i) {
    SceneObject* basket = FindBasket(baskets, i);
    if (!basket) continue;
    basket->SetActive(i == shown);
    if (i == shown) basket->Get<Animator>()->SetTrigger("opened");
  }
  if (shown != target) StartRoutine(MoveWinStreak(this, shown, target, max));
}

// The basket of the old step goes, broken when the streak is, and that of the new one comes.
Task<void> UIM3LevelDescription::MoveWinStreak(Ref<UIM3LevelDescription> window, std::int64_t shown,
                                               std::int64_t target, std::int64_t max) {
  const Place strip = window->Part(STREAK);
  const std::string parts = STREAK_PARTS;
  strip[parts + "progressbar"].As<LinearSmoothProgressBar>().SetProgress(float(target) / float(max), true, 1);
  const Place counter = strip[parts + "counter_txt"], baskets = strip[parts + "basket_anchor"];
  for (float time = 0; counter && time < 1; co_await NextFrame{}) {
    time = std::min(time + Scenes::Get().clock.delta, 1.0f);
    const auto now = std::lround(std::lerp(float(shown), float(target), time));
    if (counter) counter.Write(Format("{0}/{1}", {now, max}));
  }
  if (!baskets) co_return;
  if (const Ref<SceneObject> old = FindBasket(*baskets, shown)) {
    const char* const leaving = target < shown ? "destroy" : "close";
    const Ref<Animator> animator = old->Get<Animator>();
    animator->SetTrigger(leaving);
    while (animator && !animator->IsIn(leaving)) co_await NextFrame{};
    while (animator && animator->IsIn(leaving)) co_await NextFrame{};
    if (old) old->SetActive(false);
  }
  SceneObject* next = baskets ? FindBasket(*baskets, target) : nullptr;
  if (!next) co_return;
  next->SetActive(true);
  next->Get<Animator>()->SetTrigger("open");
}

}  // namespace game
