#include "events/garden/ui_gvnt_growing_plants.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/place_view.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/garden/add_pie_to_tmnt.h"
#include "events/garden/garden_popups.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/windows/gvnt_windows.h"
#include "save/configs.h"
#include "shop/ads/ad_results.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/stock_counter.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"
#include "world/idle/game_mode_idle.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char* SHELF = "flower_fest_garden_anchor/flower_fest_garden_anim/shelf_container";
constexpr const char* TOP_LAYOUT = "ui_safe_area/top_panel_anchor/top_panel_anim/top_panel_layout";
constexpr const char* FLOWERS = "ui_safe_area/top_panel_anchor/top_panel_anim/flower_counter_anchor/flower_counter";
constexpr const char* TOURNAMENT = "flower_fest_garden_anchor/tournament_plate_copy";
constexpr const char* POT_PARTS[] = {"plus_btn_container/plus_btn", "btn_bottom/green_btn",
                                     "btn_bottom/orange_btn",       "time_counter",
                                     "coins_counter/text_counter",  "coins_counter/coin_icon_container/coin_icon"};

const char* ColourOf(EnumGvntFlower flower) {
  switch (flower) {
    case EnumGvntFlower::Orange: return "orange";
    case EnumGvntFlower::Blue: return "blue";
    case EnumGvntFlower::Pink: return "pink";
    case EnumGvntFlower::Violet: return "violet";
  }
  return nullptr;
}

// PlacePots lets more pots than the layout has stand closer together on its two boards.
std::vector<SceneObject*> PlacePots(Place shelf, std::size_t count) {
  constexpr const char* name = "flower_container_0{0}_btn";
  const std::size_t own_columns = (FillPlaces(shelf, name, count).size() + 1) / 2;
  const std::vector<SceneObject*> pots = FillPlaces(shelf, name, count, true);
  if (own_columns < 2 || pots.size() <= 2 * own_columns) return pots;
  const auto rect_of = [&](std::size_t i) -> RectTransform& { return AsComponent<RectTransform>(*pots[i]); };
  const Vec2 boards[] = {rect_of(0).AnchoredPosition(), rect_of(own_columns).AnchoredPosition()};
  const std::size_t columns = (pots.size() + 1) / 2;
  const float scale = float(own_columns) / float(columns), width = rect_of(1).AnchoredPosition().x - boards[0].x;
  for (std::size_t i = 0; i < pots.size(); ++i) {
    const Vec2 board = boards[i / columns];
    const float x = board.x + width * (scale - 1) / 2 + width * scale * float(i % columns);
    rect_of(i).SetAnchoredPosition({x, board.y - rect_of(i).Size().y / 2 * (1 - scale)});
    pots[i]->transform.SetLocalScale(Vec3::One() * scale);
  }
  return pots;
}

void ShowBank() {
  G::self->idle_mode->ShowBank();
}

}  // namespace

void UIGvntGrowingPlants::SafeStart() {
  gvnt = &dynamic_cast<GvntGrowingPlantsBase&>(*base_gvnt);
  gvnt->progress().UpdateLastPotsCheckTime();
  SetupShelf();
  SetupDecorButton();
  SetupPlayButton();
  SetupCounters();
  boost_popup.Setup(*this, Part("fast_growth_message_copy"));
  on_pot_status_changed = gvnt->OnPotStatusChanged.Subscribe([this](PotId id) { OnPotStatusChanged(id); });
  SetupPots();
  if (row->has_tmnt) SetupTmntPlate();
  GvntExtensions::PostponeReminder(*gvnt);
  StartRoutine(ShakeDecorButton());
}

void UIGvntGrowingPlants::SetupShelf() {
  const Place shelf = Part(SHELF);
  shelf["title/text"].Write(gvnt->GetTitle());
  shelf["close_btn"].OnPress([this] { Exit(); });
  shelf["info_btn"].OnPress([this] { gvnt->ui_actions.Info(); });
  GvntWindows::ShowTimeLeft(shelf["time_counter/plate/text"], *gvnt, [this] { OnTimeRunOut(); });
}

// Levels bring no more seeds then, and there is no time left that would be worth another pot.
void UIGvntGrowingPlants::OnTimeRunOut() {
  Part("table_right_btn_copy").Hide();
  UI::Close<UIGvntGrowingPlantsNewPot>();
  for (const GardenPot& pot : pots)
    if (!gvnt->PotExists(pot.id)) DrawPot(pot);
}

void UIGvntGrowingPlants::SetupDecorButton() {
  const Place button = Part("table_left_btn_copy");
  button.OnPress([this] {
    CloseSelf();
    gvnt->ui_actions.Shop();
  });
  new_indicator = button["container/plate/image/club_icon_mark"];
  RefreshNewIndicator();
  RefreshDecorProgress();
}

void UIGvntGrowingPlants::RefreshNewIndicator() {
  new_indicator->SetActive(gvnt->HasNewDecor());
  if (new_indicator->IsActiveSelf()) AsComponent<Animator>(*new_indicator).Play("open");
}

void UIGvntGrowingPlants::RefreshDecorProgress() {
  const GvntProgress& progress = gvnt->progress();
  Part("table_left_btn_copy/container/plate/image/text")
      .Write(L::T("Декор {0}/{1}", {progress.GetCurrentProgress(), progress.GetMaxProgress()}));
}

// While there is new decor the button shakes from time to time.
Task<void> UIGvntGrowingPlants::ShakeDecorButton() {
  const Ref<Animator> button = &Part("table_left_btn_copy/container").As<Animator>();
  const Ref<SceneObject> mark = new_indicator;
  const auto is_new = [mark] { return mark->IsActiveSelf(); };
  const auto is_still = [button] { return !button->IsIn("shake"); };
  button->SetBool("Opened", true);
  while (true) {
    co_await Until(is_new);
    co_await Until(is_still);
    button->SetBool("Opened", false);
    button->SetTrigger("Shake");
    co_await Seconds(5);
    button->SetBool("Opened", true);
  }
}

void UIGvntGrowingPlants::SetupPlayButton() {
  const Place button = Part("table_right_btn_copy");
  button["container/plate/image/text"].Write(L::T("Играть"));
  button.OnPress([this] {
    CloseSelf();
    UIM3Helper::PlayNextLevel(true);
  });
  button.Show(!GvntExtensions::IsFinishedOrTimedOut(*gvnt));
}

void UIGvntGrowingPlants::SetupCounters() {
  const Place top = Part(TOP_LAYOUT);
  UIExtensions::SetupMoneyCounter(top["coins_counter/plate"], ShowBank);
  const auto setup = [this](Place plate, EnumStock resource) {
    plate.OnPress([this] { gvnt->ui_actions.Info(); });
    return &UIExtensions::MakeStockCounter(plate["image/text_counter"], resource);
  };
  setup(top["seed_counter"], gvnt->GetSeedResource());
  flowers_counter = setup(Part(FLOWERS), gvnt->GetPlantResource());
}

void UIGvntGrowingPlants::SetupPots() {
  const Place shelf = Part(SHELF);
  for (const Place button : PlacePots(shelf, gvnt->config.max_pots)) {
    const PotId id = gvnt->GetPotIdByIndex(std::int32_t(std::ssize(pots)));
    if (const Place place = shelf.Find("flower_container_0" + std::to_string(id.idx + 1))) place.Hide();
    pots.push_back({id, button, button["image"]->Child(0)});
    DrawPot(pots.back());
  }
}

void UIGvntGrowingPlants::OnPotStatusChanged(PotId id) {
  if (gvnt->GetPotStatus(id) == EnumGvntPotStatus::Flower) boost_popup.HideFor(id);
  const auto pot =
      std::ranges::find_if(pots, [id](const GardenPot& one) { return std::uint32_t(one.id) == std::uint32_t(id); });
  if (pot != pots.end()) DrawPot(*pot);
}

void UIGvntGrowingPlants::DrawPot(const GardenPot& pot) {
  if (!pot.go) return;
  const Place go = *pot.go;
  for (const char* part : POT_PARTS) go[part].Hide();
  for (const char* plant : {"flower_pot/bud", "flower_pot/flower"}) SetActiveAllChildren(go[plant], false);
  pot.root.OnPress([this, pot] { OnPot(pot); });
  pot.root->Get<Button>()->interactable = true;
  if (!gvnt->PotExists(pot.id)) return DrawForSale(pot);

  auto& animator = go.As<Animator>();
  const Place green = go["btn_bottom/green_btn"];
  const EnumGvntPotStatus status = gvnt->GetPotStatus(pot.id);
  if (status == EnumGvntPotStatus::Planted || status == EnumGvntPotStatus::Bud) return DrawGrowing(pot, status);
  green.Show();
  if (status == EnumGvntPotStatus::Empty) {
    go["seeds_counrer/seeds_counter_plate/text_counter"].Write(std::to_string(gvnt->config.plant_seed_cost));
    green["image/text"].Write(L::T("Посадить"));
    green.Show(!gvnt->config.plants.empty());  // an update may have left nothing to plant
    animator.Play("plant");
    return;
  }
  green["image/text"].Write(L::T("Собрать"));
  const Place time = go["time_counter"];
  time.Show();
  if (auto* const timer = time["plate/text"]->Get<TimerView>()) timer->SetEnabled(false);
  time["plate/text"].Write(L::T("Созрел"));
  time["plate/mark"].Show();
  ShowFlower(pot, "flower_pot/flower/flower_");
  animator.Play("growth_03");
}

// The first pot that the player lacks has a price; the pots behind it wait.
void UIGvntGrowingPlants::DrawForSale(const GardenPot& pot) {
  pot.go.As<Animator>().Play("closed");
  const bool is_next = gvnt->IsPotForSale(pot.id);
  pot.root->Get<Button>()->interactable = is_next;
  if (!is_next) return;
  for (const char* part :
       {"plus_btn_container/plus_btn", "coins_counter/text_counter", "coins_counter/coin_icon_container/coin_icon"})
    pot.go[part].Show();
  pot.go["coins_counter/text_counter"].Write(std::to_string(gvnt->GetPotMoneyCost(pot.id)));
}

void UIGvntGrowingPlants::DrawGrowing(const GardenPot& pot, EnumGvntPotStatus status) {
  const Place orange = pot.go["btn_bottom/orange_btn"];
  orange.Show();
  orange["image/text"].Write(L::T("Ускорить"));
  const Place time = pot.go["time_counter"];
  time.Show();
  time["plate/mark"].Hide();
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(time["plate/text"]);
  timer.SetEnabled(true);
  timer.Init([gvnt = gvnt, id = pot.id] { return gvnt->GetPotGrowLeftSeconds(id); });
  if (status == EnumGvntPotStatus::Bud) ShowFlower(pot, "flower_pot/bud/bud_");
  pot.go.As<Animator>().Play(status == EnumGvntPotStatus::Bud ? "growth_02" : "growth_01");
}

void UIGvntGrowingPlants::ShowFlower(const GardenPot& pot, const char* stage) {
  if (const char* const colour = ColourOf(gvnt->GetPotFlower(pot.id))) pot.go[std::string(stage) + colour].Show();
}

void UIGvntGrowingPlants::OnPot(const GardenPot& pot) {
  if (gvnt->PotExists(pot.id)) {
    switch (gvnt->GetPotStatus(pot.id)) {
      case EnumGvntPotStatus::Empty: return Plant(pot);
      case EnumGvntPotStatus::Planted:
      case EnumGvntPotStatus::Bud: return OfferBoost(pot);
      case EnumGvntPotStatus::Flower: return Pick(pot);
    }
  } else if (gvnt->IsPotForSale(pot.id)) {
    const auto buy = [garden = Ref<UIGvntGrowingPlants>(this), id = pot.id] {
      if (garden) garden->Buy(id);
    };
    gvnt->ui_actions.GrowingPlantsNewPot(gvnt->GetPotMoneyCost(pot.id), buy);
  }
}

// When the event is over, levels bring no more seeds.
void UIGvntGrowingPlants::Plant(const GardenPot& pot) {
  const PlantError error = gvnt->PlantSeed(pot.id);
  if (error == PlantError::NotEnoughSeeds)
    GvntExtensions::IsFinishedOrTimedOut(*gvnt) ? Exit() : gvnt->ui_actions.NotEnoughResources(0);
  if (error == PlantError::None) pot.go["seed"].As<CoinsFlightAnimation>().FireAndForget();
}

// The next pot is for sale then.
void UIGvntGrowingPlants::Buy(PotId id) {
  if (!gvnt->IsPotForSale(id)) return;
  const PotAddError error = gvnt->PotAdd(id);
  if (error == PotAddError::NotEnoughMoney) ShowBank();
  if (error == PotAddError::None) OnPotStatusChanged(gvnt->GetPotIdByIndex(id.idx + 1));
}

void UIGvntGrowingPlants::OfferBoost(const GardenPot& pot) {
  boost_popup.Show(
      *gvnt, pot, [this, pot] { AdBoost(pot); }, [this, id = pot.id] { GrowInstantly(id); });
}

void UIGvntGrowingPlants::AdBoost(const GardenPot& pot) {
  constexpr EnumAdPlacement AD_PLACEMENT = EnumAdPlacement::GvntFlowerFestBoostPot;
  if (!G::self->rewarded_ads->IsReady(AD_PLACEMENT)) return;
  const auto on_complete = [type = gvnt->info.type, pot](const AdShowResult& result) {
    if (result.IsCancelled()) return;
    if (!result.IsSuccess()) return RewardedAdsUtil::HandleImpressionError(result, -1);
    auto* const garden = dynamic_cast<GvntGrowingPlantsBase*>(G::self->gvnt_hub->FindAvailable(type));
    if (!garden) return;
    garden->AdTimeBoost(pot.id);
    GameAnalytics::Event(GameAnalytics::MakeAdEvent(result));
    UIGvntGrowingPlantsPotTimeBoost::Open(pot.go.Get(), garden->config.ad_seconds_boost);
  };
  RewardedAdsUtil::HandleAdButton(pot.go["btn_bottom/orange_btn"], *G::self->rewarded_ads, AD_PLACEMENT, on_complete);
}

void UIGvntGrowingPlants::GrowInstantly(PotId id) {
  if (gvnt->InstantToFlower(id) == InstantToFlowerError::NotEnoughMoney) ShowBank();
}

// The counter keeps back what the congratulations show.
void UIGvntGrowingPlants::Pick(const GardenPot& pot) {
  const EnumGvntFlower flower = gvnt->GetPotFlower(pot.id);
  const PickResult result = gvnt->PickFlower(pot.id);
  if (result.err != PickError::None) return;
  if (result.reward) {
    flowers_counter->offset = -std::int64_t(result.reward->total_flowers);
    const auto show_all = [counter = flowers_counter] {
      if (counter) counter->offset = 0;
    };
    gvnt->ui_actions.GrowingPlantsGrownCongrats(flower, result.reward->card, result.reward->total_flowers,
                                                IsNewDecor(result.reward->card.decor_id), show_all);
  }
  RefreshNewIndicator();
  RefreshDecorProgress();
}

bool UIGvntGrowingPlants::IsNewDecor(std::uint32_t decor_id) const {
  const std::int32_t index = GvntExtensions::PlaceOfSeenMark(*gvnt, *gvnt->hub.configs, decor_id);
  return index >= 0 && !gvnt->progress().IsItemSeen(index);
}

void UIGvntGrowingPlants::SetupTmntPlate() {
  const Place plate = Part(TOURNAMENT);
  const bool exists =
      gvnt->ui_actions.Has(gvnt->ui_actions.conf.tmnt) && G::self->tmnt_hub->FindAllowed<TmntGvnt>() != nullptr;
  const LimitId welcomed{EnumLimit::tmnt_gvnt_welcomed, gvnt->info.id};
  plate.Show(exists && gvnt->hub.limits->IsMax(welcomed));
  if (exists) gvnt->hub.limits->IncIfNotMax(welcomed, gvnt->hub.GetTime());
  if (!plate->IsActiveSelf()) return;
  plate["plate_container/image/plate/text"].Write(L::T("Кулинарный турнир"));
  plate.As<Animator>().Play("flare");
  const Place bubble = Part("added_object");
  bubble.Show();
  AddComponentOnce<AddPieToTmnt>(bubble).gvnt = gvnt;
  auto& place = AddComponentOnce<PlaceView>(plate["plate_container/base_plate/text_counter"]);
  place.tmnt_hub = G::self->tmnt_hub.Get();
  place.tmnt_type = EnumTmntType::Gvnt;
  plate["plate_container"].OnPress([this] { OnTmnt(); });
}

void UIGvntGrowingPlants::OnTmnt() {
  auto* const tmnt = G::self->tmnt_hub->FindAllowed<TmntGvnt>();
  if (!tmnt) return Part(TOURNAMENT).Hide();
  if (!G::self->tmnt_hub->HasMetrics(*tmnt)) return gvnt->ui_actions.TmntInfo();
  gvnt->ui_actions.Tmnt(*tmnt, GvntWindows::ReturnToMain(*gvnt), [this] { CloseSelf(); });
}

void UIGvntGrowingPlants::Exit() {
  CloseSelf();
  GvntWindows::GoHome(*gvnt);
}

bool UIGvntGrowingPlants::OnAndroidBack() {
  Exit();
  return true;
}

void UIGvntGrowingPlants::OnClose() {
  on_pot_status_changed.Leave();
  if (gvnt) gvnt->progress().UpdateLastPotsCheckTime();
  UIGvntBase::OnClose();
}

}  // namespace game
