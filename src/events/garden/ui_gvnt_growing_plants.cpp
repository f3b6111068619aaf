#include "events/garden/ui_gvnt_growing_plants.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/place_view.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/text/format.h"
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

constexpr const char* kShelf = "flower_fest_garden_anchor/flower_fest_garden_anim/shelf_container";
constexpr const char* kTopLayout = "ui_safe_area/top_panel_anchor/top_panel_anim/top_panel_layout";
constexpr const char* kFlowers = "ui_safe_area/top_panel_anchor/top_panel_anim/flower_counter_anchor/flower_counter";
constexpr const char* kTournament = "flower_fest_garden_anchor/tournament_plate_copy";
constexpr const char* kPotParts[] = {"plus_btn_container/plus_btn", "btn_bottom/green_btn",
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
  boost_popup.Setup(*this, GetChild("fast_growth_message_copy"));
  on_pot_status_changed = gvnt->OnPotStatusChanged.Subscribe([this](PotId id) { OnPotStatusChanged(id); });
  SetupPots();
  if (row->has_tmnt) SetupTmntPlate();
  GvntExtensions::PostponeReminder(*gvnt);
  StartRoutine(ShakeDecorButton());
}

void UIGvntGrowingPlants::SetupShelf() {
  SceneObject& shelf = GetChild(kShelf);
  UIExtensions::ChildText(shelf, "title/text", gvnt->GetTitle());
  MakeButton(game::GetChild(shelf, "close_btn"), [this] { Exit(); });
  MakeButton(game::GetChild(shelf, "info_btn"), [this] { gvnt->ui_actions.Info(); });
  GvntWindows::ShowTimeLeft(game::GetChild(shelf, "time_counter/plate/text"), *gvnt);
}

void UIGvntGrowingPlants::SetupDecorButton() {
  SceneObject& button = GetChild("table_left_btn_copy");
  MakeButton(button, [this] {
    CloseSelf();
    gvnt->ui_actions.Shop();
  });
  new_indicator = &game::GetChild(button, "container/plate/image/club_icon_mark");
  RefreshNewIndicator();
  RefreshDecorProgress();
}

void UIGvntGrowingPlants::RefreshNewIndicator() {
  new_indicator->SetActive(gvnt->HasNewDecor());
  if (new_indicator->IsActiveSelf()) AsComponent<Animator>(*new_indicator).Play("open");
}

void UIGvntGrowingPlants::RefreshDecorProgress() {
  const GvntProgress& progress = gvnt->progress();
  ChildText("table_left_btn_copy/container/plate/image/text",
            L::T("Декор {0}/{1}", {progress.GetCurrentProgress(), progress.GetMaxProgress()}));
}

// While there is new decor the button shakes from time to time.
Task<void> UIGvntGrowingPlants::ShakeDecorButton() {
  const Ref<Animator> button = &GetChild<Animator>("table_left_btn_copy/container");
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
  SceneObject& button = GetChild("table_right_btn_copy");
  UIExtensions::ChildText(button, "container/plate/image/text", L::T("Играть"));
  MakeButton(button, [this] {
    CloseSelf();
    UIM3Helper::PlayNextLevel(true);
  });
  button.SetActive(!GvntExtensions::IsFinishedOrTimedOut(*gvnt));
}

void UIGvntGrowingPlants::SetupCounters() {
  SceneObject& top = GetChild(kTopLayout);
  UIExtensions::SetupMoneyCounter(game::GetChild(top, "coins_counter/plate"), ShowBank);
  const auto setup = [this](SceneObject& plate, EnumStock resource) {
    MakeButton(plate, [this] { gvnt->ui_actions.Info(); });
    return &UIExtensions::MakeStockCounter(game::GetChild(plate, "image/text_counter"), resource);
  };
  setup(game::GetChild(top, "seed_counter"), gvnt->GetSeedResource());
  flowers_counter = setup(GetChild(kFlowers), gvnt->GetPlantResource());
}

void UIGvntGrowingPlants::SetupPots() {
  SceneObject& shelf = GetChild(kShelf);
  for (SceneObject* const button : FillPlaces(shelf, "flower_container_0{0}_btn", gvnt->config.max_pots)) {
    const PotId id = gvnt->GetPotIdByIndex(std::int32_t(std::ssize(pots)));
    const std::string name = "flower_container_0" + std::to_string(id.idx + 1);
    if (SceneObject* const place = game::FindChild(shelf, name)) place->SetActive(false);
    pots.push_back({id, button, &game::GetChild(*button, "image/" + name)});
    DrawPot(pots.back());
  }
}

void UIGvntGrowingPlants::OnPotStatusChanged(PotId id) {
  const auto pot =
      std::ranges::find_if(pots, [id](const GardenPot& one) { return std::uint32_t(one.id) == std::uint32_t(id); });
  if (pot != pots.end()) DrawPot(*pot);
}

void UIGvntGrowingPlants::DrawPot(const GardenPot& pot) {
  if (!pot.go) return;
  SceneObject& go = *pot.go;
  for (const char* part : kPotParts) game::GetChild(go, part).SetActive(false);
  for (const char* plant : {"flower_pot/bud", "flower_pot/flower"})
    SetActiveAllChildren(game::GetChild(go, plant), false);
  MakeButton(*pot.root, [this, pot] { OnPot(pot); });
  pot.root->Get<Button>()->interactable = true;
  if (!gvnt->PotExists(pot.id)) return DrawForSale(pot);

  auto& animator = AsComponent<Animator>(go);
  SceneObject& green = game::GetChild(go, "btn_bottom/green_btn");
  const EnumGvntPotStatus status = gvnt->GetPotStatus(pot.id);
  if (status == EnumGvntPotStatus::Planted || status == EnumGvntPotStatus::Bud) return DrawGrowing(pot, status);
  green.SetActive(true);
  if (status == EnumGvntPotStatus::Empty) {
    UIExtensions::ChildText(go, "seeds_counrer/seeds_counter_plate/text_counter",
                            std::to_string(gvnt->config.plant_seed_cost));
    UIExtensions::ChildText(green, "image/text", L::T("Посадить"));
    animator.Play("plant");
    return;
  }
  UIExtensions::ChildText(green, "image/text", L::T("Собрать"));
  SceneObject& time = game::GetChild(go, "time_counter");
  time.SetActive(true);
  if (auto* const timer = game::GetChild(time, "plate/text").Get<TimerView>()) timer->SetEnabled(false);
  UIExtensions::ChildText(time, "plate/text", L::T("Созрел"));
  game::GetChild(time, "plate/mark").SetActive(true);
  ShowFlower(pot, "flower_pot/flower/flower_");
  animator.Play("growth_03");
}

// The first one that the player lacks has a price; those behind it wait.
void UIGvntGrowingPlants::DrawForSale(const GardenPot& pot) {
  AsComponent<Animator>(*pot.go).Play("closed");
  const bool is_next = gvnt->PreviousPotExists(pot.id);
  pot.root->Get<Button>()->interactable = is_next;
  if (!is_next) return;
  for (const char* part :
       {"plus_btn_container/plus_btn", "coins_counter/text_counter", "coins_counter/coin_icon_container/coin_icon"})
    game::GetChild(*pot.go, part).SetActive(true);
  UIExtensions::ChildText(*pot.go, "coins_counter/text_counter", std::to_string(gvnt->GetPotMoneyCost(pot.id)));
}

void UIGvntGrowingPlants::DrawGrowing(const GardenPot& pot, EnumGvntPotStatus status) {
  SceneObject& orange = game::GetChild(*pot.go, "btn_bottom/orange_btn");
  orange.SetActive(true);
  UIExtensions::ChildText(orange, "image/text", L::T("Ускорить"));
  SceneObject& time = game::GetChild(*pot.go, "time_counter");
  time.SetActive(true);
  game::GetChild(time, "plate/mark").SetActive(false);
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(game::GetChild(time, "plate/text"));
  timer.SetEnabled(true);
  timer.Init([gvnt = gvnt, id = pot.id] { return gvnt->GetPotGrowLeftSeconds(id); });
  timer.on_time_run_out = [timer = &timer] {
    timer->SetEnabled(false);
    UIExtensions::SetText(&timer->Owner(), L::T("Созрел"));
  };
  if (status == EnumGvntPotStatus::Bud) ShowFlower(pot, "flower_pot/bud/bud_");
  AsComponent<Animator>(*pot.go).Play(status == EnumGvntPotStatus::Bud ? "growth_02" : "growth_01");
}

void UIGvntGrowingPlants::ShowFlower(const GardenPot& pot, const char* stage) {
  if (const char* const colour = ColourOf(gvnt->GetPotFlower(pot.id)))
    game::GetChild(*pot.go, std::string(stage) + colour).SetActive(true);
}

void UIGvntGrowingPlants::OnPot(const GardenPot& pot) {
  if (gvnt->PotExists(pot.id)) {
    switch (gvnt->GetPotStatus(pot.id)) {
      case EnumGvntPotStatus::Empty: return Plant(pot);
      case EnumGvntPotStatus::Planted:
      case EnumGvntPotStatus::Bud: return OfferBoost(pot);
      case EnumGvntPotStatus::Flower: return Pick(pot);
    }
  } else if (gvnt->PreviousPotExists(pot.id)) {
    const auto buy = [garden = Ref<UIGvntGrowingPlants>(this), id = pot.id] {
      if (garden) garden->Buy(id);
    };
    gvnt->ui_actions.GrowingPlantsNewPot(gvnt->GetPotMoneyCost(pot.id), buy);
  }
}

void UIGvntGrowingPlants::Plant(const GardenPot& pot) {
  const PlantError error = gvnt->PlantSeed(pot.id);
  if (error == PlantError::NotEnoughSeeds) gvnt->ui_actions.NotEnoughResources(0);
  if (error == PlantError::None) game::GetChild<CoinsFlightAnimation>(*pot.go, "seed").FireAndForget();
}

// The next pot is for sale then.
void UIGvntGrowingPlants::Buy(PotId id) {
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
  RewardedAdsUtil::HandleAdButton(game::GetChild(*pot.go, "btn_bottom/orange_btn"), *G::self->rewarded_ads,
                                  AD_PLACEMENT, on_complete);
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
  SceneObject& plate = GetChild(kTournament);
  const bool exists = G::self->tmnt_hub->FindAllowed<TmntGvnt>() != nullptr;
  const LimitId welcomed{EnumLimit::tmnt_gvnt_welcomed, gvnt->info.id};
  plate.SetActive(exists && gvnt->hub.limits->IsMax(welcomed));
  if (exists) gvnt->hub.limits->IncIfNotMax(welcomed, gvnt->hub.GetTime());
  if (!plate.IsActiveSelf()) return;
  UIExtensions::ChildText(plate, "plate_container/image/plate/text", L::T("Кулинарный турнир"));
  AsComponent<Animator>(plate).Play("flare");
  SceneObject& bubble = GetChild("added_object");
  bubble.SetActive(true);
  AddComponentOnce<AddPieToTmnt>(bubble).gvnt = gvnt;
  auto& place = AddComponentOnce<PlaceView>(game::GetChild(plate, "plate_container/base_plate/text_counter"));
  place.tmnt_hub = G::self->tmnt_hub.Get();
  place.tmnt_type = EnumTmntType::Gvnt;
  MakeButton(game::GetChild(plate, "plate_container"), [this] { OnTmnt(); });
}

void UIGvntGrowingPlants::OnTmnt() {
  auto* const tmnt = G::self->tmnt_hub->FindAllowed<TmntGvnt>();
  if (!tmnt) return GetChild(kTournament).SetActive(false);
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
