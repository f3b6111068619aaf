// A live event and a win streak add these parts to the victory window.
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "engine/canvas/canvas.h"
#include "events/gvnt_hub.h"
#include "match3/mode/result/ui_m3_victory.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/motion/open_states.h"
#include "ui/motion/vfx.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr const char *SEEDS = "ui_safe_area/top_panel_anchor/top_panel_anim/pivot/seed_counter_container",
                     *WON_SEEDS = "counters_conteiner/seed_counter_anchor", *CARD = "card_anchor/card_anim/card01";
constexpr int NEW_STEP_ORDER = 10;  // above the window

// ShowOneOf shows one of three pictures, chosen by the level's difficulty.
void ShowOneOf(Place parent, const std::string& name, M3LevelOfDifficulty difficulty) {
  const int shown = difficulty == M3LevelOfDifficulty::VeryHard ? 3 : difficulty == M3LevelOfDifficulty::Hard ? 2 : 1;
  for (int i = 1; i <= 3; ++i) parent[name + std::to_string(i)].Show(i == shown);
}

}  // namespace

void UIM3SimpleVictorySummary::SetupGvntCurrency() {
  const Place container = FindPart(SEEDS);
  if (!container) return;
  const Place plate = container["seed_counter/plate"], won = Part(WON_SEEDS);
  seeds_flight_animation = plate->Get<CoinsFlightAnimation>();
  const Place second = plate["seedx2"];
  seeds2_flight_animation = second->Get<CoinsFlightAnimation>();
  const auto* collecting = dynamic_cast<IGvntCollectingCurrency*>(gvnt);
  plate.Show(collecting != nullptr);
  container.Show(collecting != nullptr);
  won.Hide();
  if (!collecting) return;

  const std::uint32_t currency = collecting->GetCollectionCurrency();
  const std::string icon = UIRewardUtils::GetIcon(IInventory::MakeItem(currency, 1), true);
  const auto show_icon = [&](Place object) { object.Draw(icon, SpriteFit::PreserveHeight); };
  show_icon(plate["seed_icon"]);
  show_icon(second);
  earned_seeds = collecting->GetClaimedCurrencyAmount();
  seeds = &UIExtensions::MakeStockCounter(plate["text_counter"], currency);
  seeds->offset = -earned_seeds;
  seeds->RefreshValue();
  if (GvntExtensions::HasSpecialOfferGroupXMyltiply(*collecting))
    gvnt_x_multiply_active_offer =
        dynamic_cast<SpecialOfferGvntXMultiply*>(GetSpecialOffer(collecting->GetSpecialOfferGroupXMultiply()));
  if (earned_seeds > 0) {
    show_icon(won["seed_counter_anim/seed_counter"]);
    show_icon(won["seed_counter_anim/seedx2"]);
    won.Show();
    seeds_counter = &won["seed_counter_anim/text_counter"]->GetOrAdd<AnimatedCounterLabel>();
    seeds_counter->SetValueNow(0);
    seeds_counter->SetValue(double(earned_seeds));
  }
  for (const Ref<CoinsFlightAnimation>& flight : {seeds_flight_animation, seeds2_flight_animation})
    if (flight) flight->CoinPrefab = CoinsFlightAnimation::GetVfxByStockItem(currency);
}

// The second burst stands for what an offer adds.
void UIM3SimpleVictorySummary::FlyOtherRewards() {
  if (earned_seeds <= 0) return;
  if (seeds_flight_animation) seeds_flight_animation->FireAndForget();
  if (!gvnt_x_multiply_active_offer) return;
  StartRoutine([](Ref<CoinsFlightAnimation> flight) -> Task<void> {
    co_await Seconds{0.1f};
    if (flight) flight->FireAndForget();
  }(seeds2_flight_animation));
}

void UIM3SimpleVictorySummary::SetupWinStreakCard() {
  const Place card = Part("card_layout");
  card.Hide();
  auto* streak = game->FindAttachableWinStreak<WinStreakExt>();
  if (!streak) return;
  const std::int64_t wins = streak->GetAmountWins();
  const std::int32_t new_step = streak->GetStep(wins), old_step = streak->GetStep(wins - 1);
  card.Show();
  if (auto* animator = card->Get<Animator>()) OpenOnce(*animator);
  DecorateWinStreakCard(card);
  const Place face = card[CARD];
  const Place image = face["image"];
  DrawWinStreakIcon(image["event_icon"], *streak, old_step);
  SetupWinStreakTimer(image, *streak);
  if (new_step != old_step) StartRoutine(ShowNewStep(this, streak, new_step));
  face.OnPress([streak] { streak->TryShowWinStreakMainUI(false); });
}

void UIM3SimpleVictorySummary::DecorateWinStreakCard(Place card) {
  const M3LevelOfDifficulty difficulty = game->GetDifficulty();
  ShowOneOf(card["ribbons_top"], "ribbon_line_top_0", difficulty);
  ShowOneOf(card["card_anchor/card_anim/ribbons"], "ribbon_0", difficulty);
  ShowOneOf(card[CARD], "plate_0", difficulty);
}

void UIM3SimpleVictorySummary::SetupWinStreakTimer(Place image, const WinStreakExt& streak) {
  const bool is_bee = streak.IsBee(), is_infinite = WinStreakExtensions::IsInfinite(&streak);
  const Place bee = image["time_counter_ws"], sheep = image["time_counter_ws_sheep"];
  bee.Show(is_bee && !is_infinite);
  sheep.Show(!is_bee && !is_infinite);
  SceneObject* text = is_bee ? bee["text"] : nullptr;
  if (!is_bee) {
    ShowOneOf(sheep, "plate_0", game->GetDifficulty());
    for (int i = 1; i <= 3; ++i)
      if (const Place plate = sheep["plate_0" + std::to_string(i)]; plate->IsActiveSelf()) text = plate["text_timer"];
  }
  if (is_infinite) return text->Parent()->SetActive(false);
  auto& timer = text->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = [](std::uint32_t seconds) { return fmt::FmtInterval(float(seconds), true); };
  timer.Init([&streak] { return streak.SecondsLeft(G::GetTimeStamp()); });
  timer.end_time_text = L::T("Закончен");
  timer.on_time_run_out = [&timer] { timer.SetEnabled(false); };
}

void UIM3SimpleVictorySummary::DrawWinStreakIcon(Place icon, const WinStreakExt& streak, std::int32_t step) {
  Image& image = icon.As<Image>();
  image.SetEnabled(streak.IsBee());
  if (streak.IsBee()) {
    UIExtensions::SetImage(image, streak.GetIcon(step), SpriteFit::PreserveHeight);
    return image.SetNativeSize();
  }
  if (const Place previous = icon.Find("sheep_icon")) Assets::Release(previous);
  SceneObject& sheep = *Assets::Request(streak.GetIcon(step), {.parent = icon, .world_position_stays = false});
  sheep.transform.SetLocalScale(Vec3::One());
  sheep.transform.SetLocalPosition({0, -10, 0});
  sheep.SetName("sheep_icon");
}

Task<void> UIM3SimpleVictorySummary::ShowNewStep(Ref<UIM3SimpleVictorySummary> window, WinStreakExt* streak,
                                                 std::int32_t step) {
  co_await Seconds{1.8f};
  if (!window) co_return;
  const Place card = window->Part("card_layout");
  if (const std::string path = streak->GetNewStepVfx(step); !path.empty()) {
    VFX& vfx = VFX::Create(path);
    vfx.Owner().SetParent(card->Parent(), Keep::Local);
    vfx.Placement().SetLocalPosition(card->transform.LocalPosition());
    vfx.Placement().SetLocalScale(Vec3::One() * (streak->IsBee() ? 1.0f : 70.0f));
    const Canvas& canvas = *window->Owner().Get<Canvas>();
    SetRendererSortingOrderRecursive(vfx.Owner(), canvas.order + NEW_STEP_ORDER, &canvas.sorting_layer);
  }
  DrawWinStreakIcon(card[CARD + std::string("/image/event_icon")], *streak, step);
}

}  // namespace game
