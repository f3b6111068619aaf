// What a live event and a win streak add to the victory window.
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

// One of three, by the level's difficulty.
void ShowOneOf(SceneObject& parent, const std::string& name, M3LevelOfDifficulty difficulty) {
  const int shown = difficulty == M3LevelOfDifficulty::VeryHard ? 3 : difficulty == M3LevelOfDifficulty::Hard ? 2 : 1;
  for (int i = 1; i <= 3; ++i) GetChild(parent, name + std::to_string(i)).SetActive(i == shown);
}

}  // namespace

void UIM3SimpleVictorySummary::SetupGvntCurrency() {
  SceneObject* container = FindChild(SEEDS);
  if (!container) return;
  SceneObject &plate = game::GetChild(*container, "seed_counter/plate"), &won = GetChild(WON_SEEDS);
  seeds_flight_animation = plate.Get<CoinsFlightAnimation>();
  SceneObject& second = game::GetChild(plate, "seedx2");
  seeds2_flight_animation = second.Get<CoinsFlightAnimation>();
  const auto* collecting = dynamic_cast<IGvntCollectingCurrency*>(gvnt);
  plate.SetActive(collecting != nullptr);
  container->SetActive(collecting != nullptr);
  won.SetActive(false);
  if (!collecting) return;

  const std::uint32_t currency = collecting->GetCollectionCurrency();
  const std::string icon = UIRewardUtils::GetIcon(IInventory::MakeItem(currency, 1), true);
  const auto show_icon = [&](SceneObject& object) {
    UIExtensions::SetImage(object, icon, UIExtensions::SpriteFit::PreserveHeight);
  };
  show_icon(game::GetChild(plate, "seed_icon"));
  show_icon(second);
  earned_seeds = collecting->GetClaimedCurrencyAmount();
  seeds = &UIExtensions::MakeStockCounter(game::GetChild(plate, "text_counter"), currency);
  seeds->offset = -earned_seeds;
  seeds->RefreshValue();
  if (GvntExtensions::HasSpecialOfferGroupXMyltiply(*collecting))
    gvnt_x_multiply_active_offer =
        dynamic_cast<SpecialOfferGvntXMultiply*>(GetSpecialOffer(collecting->GetSpecialOfferGroupXMultiply()));
  if (earned_seeds > 0) {
    show_icon(game::GetChild(won, "seed_counter_anim/seed_counter"));
    show_icon(game::GetChild(won, "seed_counter_anim/seedx2"));
    won.SetActive(true);
    seeds_counter = &game::GetChild(won, "seed_counter_anim/text_counter").GetOrAdd<AnimatedCounterLabel>();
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
  SceneObject& card = GetChild("card_layout");
  card.SetActive(false);
  auto* streak = game->FindAttachableWinStreak<WinStreakExt>();
  if (!streak) return;
  const std::int64_t wins = streak->GetAmountWins();
  const std::int32_t new_step = streak->GetStep(wins), old_step = streak->GetStep(wins - 1);
  card.SetActive(true);
  if (auto* animator = card.Get<Animator>()) OpenOnce(*animator);
  DecorateWinStreakCard(card);
  SceneObject& face = game::GetChild(card, CARD);
  SceneObject& image = game::GetChild(face, "image");
  DrawWinStreakIcon(game::GetChild(image, "event_icon"), *streak, old_step);
  SetupWinStreakTimer(image, *streak);
  if (new_step != old_step) StartRoutine(ShowNewStep(this, streak, new_step));
  MakeButton(face, [streak] { streak->TryShowWinStreakMainUI(false); });
}

void UIM3SimpleVictorySummary::DecorateWinStreakCard(SceneObject& card) {
  const M3LevelOfDifficulty difficulty = game->GetDifficulty();
  ShowOneOf(game::GetChild(card, "ribbons_top"), "ribbon_line_top_0", difficulty);
  ShowOneOf(game::GetChild(card, "card_anchor/card_anim/ribbons"), "ribbon_0", difficulty);
  ShowOneOf(game::GetChild(card, CARD), "plate_0", difficulty);
}

void UIM3SimpleVictorySummary::SetupWinStreakTimer(SceneObject& image, const WinStreakExt& streak) {
  const bool is_bee = streak.IsBee(), is_infinite = WinStreakExtensions::IsInfinite(&streak);
  SceneObject &bee = game::GetChild(image, "time_counter_ws"), &sheep = game::GetChild(image, "time_counter_ws_sheep");
  bee.SetActive(is_bee && !is_infinite);
  sheep.SetActive(!is_bee && !is_infinite);
  SceneObject* text = is_bee ? &game::GetChild(bee, "text") : nullptr;
  if (!is_bee) {
    ShowOneOf(sheep, "plate_0", game->GetDifficulty());
    for (int i = 1; i <= 3; ++i)
      if (SceneObject& plate = game::GetChild(sheep, "plate_0" + std::to_string(i)); plate.IsActiveSelf())
        text = &game::GetChild(plate, "text_timer");
  }
  if (is_infinite) return text->Parent()->SetActive(false);
  auto& timer = text->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = [](std::uint32_t seconds) { return fmt::FmtInterval(float(seconds), true); };
  timer.Init([&streak] { return streak.SecondsLeft(G::GetTimeStamp()); });
  timer.end_time_text = L::T("Закончен");
  timer.on_time_run_out = [&timer] { timer.SetEnabled(false); };
}

void UIM3SimpleVictorySummary::DrawWinStreakIcon(SceneObject& icon, const WinStreakExt& streak, std::int32_t step) {
  Image& image = AsComponent<Image>(icon);
  image.SetEnabled(streak.IsBee());
  if (streak.IsBee()) {
    UIExtensions::SetImage(image, streak.GetIcon(step), UIExtensions::SpriteFit::PreserveHeight);
    return image.SetNativeSize();
  }
  if (SceneObject* previous = game::FindChild(icon, "sheep_icon")) Assets::Release(previous);
  SceneObject& sheep = *Assets::Request(streak.GetIcon(step), {.parent = &icon, .world_position_stays = false});
  sheep.transform.SetLocalScale(Vec3::One());
  sheep.transform.SetLocalPosition({0, -10, 0});
  sheep.SetName("sheep_icon");
}

Task<void> UIM3SimpleVictorySummary::ShowNewStep(Ref<UIM3SimpleVictorySummary> window, WinStreakExt* streak,
                                                 std::int32_t step) {
  co_await Seconds{1.8f};
  if (!window) co_return;
  SceneObject& card = window->GetChild("card_layout");
  if (const std::string path = streak->GetNewStepVfx(step); !path.empty()) {
    VFX& vfx = VFX::Create(path);
    vfx.Owner().SetParent(card.Parent(), Keep::Local);
    vfx.Placement().SetLocalPosition(card.transform.LocalPosition());
    vfx.Placement().SetLocalScale(Vec3::One() * (streak->IsBee() ? 1.0f : 70.0f));
    const Canvas& canvas = *window->Owner().Get<Canvas>();
    SetRendererSortingOrderRecursive(vfx.Owner(), canvas.order + NEW_STEP_ORDER, &canvas.sorting_layer);
  }
  DrawWinStreakIcon(game::GetChild(card, CARD + std::string("/image/event_icon")), *streak, step);
}

}  // namespace game
