// Boosters that the player brings onto the board, their panel, and the plate of extra rewards.

#include "common/g.h"
#include "common/l.h"
#include "common/side_activities.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/result/ui_m3_banners.h"
#include "match3/nodes/searches.h"
#include "match3/session/game_session.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_m3.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {
namespace {

constexpr const char* EXTRA_REWARD_PLATE =
    "ui_safe_area/goals_panel_anchor/goals_panel_anim/goals_panel/extra_reward_plate";
constexpr float TOOLTIP_TIME = 3;

// FindHoroscope gives the horoscope whose gift the level promises. A level promises a gift only if the player has a
// single try at it.
const MesaHoroscope* FindHoroscope(const M3GameSession& session) {
  const auto* horoscope = session.FindRelatedMesa<MesaHoroscope>();
  return horoscope && horoscope->m3_gameplay && horoscope->m3_gameplay->IsLevelDisposable() ? horoscope : nullptr;
}

// MissingBonus counts the burning copies that are still to be given. They burn from the first move on: who has left a
// level before it has them already.
std::int64_t MissingBonus(const M3Boosters& boosters, std::uint32_t id) {
  std::int64_t missing = -boosters.GetAmountBurning(id);
  for (const ItemAmount& bonus : *boosters.bonuses)
    if (bonus.proto_id == id) missing += bonus.amount;
  return missing;
}

}  // namespace

IRewardsFlightTarget* UIM3::GetFlightTargetForM3Boosters(std::uint32_t proto_id) {
  return boosters_panel ? boosters_panel->GetFlightTargetForM3Boosters(proto_id) : nullptr;
}

bool UIM3::CanUseBurningBoosters() const {
  const LevelSequence* sequence = m3_session ? m3_session->GetLevelSequence() : nullptr;
  return !sequence || sequence->CanUseBurningBoosters();
}

bool UIM3::CanUseStartingBoosters() const {
  const LevelSequence* sequence = m3_session ? m3_session->GetLevelSequence() : nullptr;
  return !sequence || sequence->CanUseStartingBoosters();
}

void UIM3::UpdateBoosterPanel() {
  m3->boosters->Update();
  if (boosters_panel) boosters_panel->Update();
}

void UIM3::UpdateBoosterItem(std::uint32_t id, bool can_show_burning) {
  m3->boosters->Update();
  if (boosters_panel) boosters_panel->UpdateBoosterItem(id, can_show_burning);
}

void UIM3::ApplyAllStartBoosters() {
  if (!CanUseStartingBoosters()) return ScriptApplyBoosters({});
  int free_slots = static_cast<int>(GetCandidatesForReplacement(*m3, 0, true).size());
  std::vector<ItemAmount> candidates = GetStartBonuses();
  for (const ItemAmount& burning : GetBurningBoosters()) candidates.push_back(burning);
  for (std::uint32_t id : *m3->boosters->start_boosters) candidates.push_back(Inventory::MakeItem(id, 0));

  std::vector<ItemAmount> applied;
  for (const ItemAmount& booster : candidates) {
    const int needed = M3Boosters::GetNeedAmountSlots(*m3, booster.proto_id);
    if (needed > free_slots) continue;
    free_slots -= needed;
    applied.push_back(booster);
  }
  ScriptApplyBoosters(applied);
}

// Bonuses become stock of this level. Extra moves are used at once.
std::vector<ItemAmount> UIM3::GetStartBonuses() {
  std::vector<ItemAmount> starting;
  for (const ItemAmount& bonus : std::vector<ItemAmount>(*m3->boosters->bonuses)) {
    const M3Booster booster = m3->boosters->Find(bonus.proto_id);
    if (booster.is_none() || (booster.is_burning && !CanUseBurningBoosters())) continue;
    if (booster.is_winstreak)
      m3->boosters->AddWinstreak(bonus.proto_id, bonus.amount);
    else if (!booster.is_burning)
      m3->boosters->AddBurning(bonus.proto_id, bonus.amount);
    else if (const std::int64_t missing = MissingBonus(*m3->boosters, bonus.proto_id); missing > 0)
      m3->boosters->AddBurning(bonus.proto_id, missing);
    if (booster.is_additional_moves()) {
      for (std::int64_t i = 0; i < bonus.amount; ++i)
        m3_recorder->TryApplyBooster(bonus.proto_id, M3Pos::None, M3Pos::None);
    } else if (booster.is_starting() && booster.is_winstreak) {
      starting.push_back(Inventory::MakeItem(bonus.proto_id, 0));
    }
  }
  m3->boosters->SpendPendingList(conf->id);  // or who leaves before the first move would keep the moves
  UpdateBoosterPanel();
  return starting;
}

// The level's own take the place of the player's, whose amounts are negative.
std::vector<ItemAmount> UIM3::GetBurningBoosters() {
  std::vector<ItemAmount> burning;
  std::vector<std::uint32_t> defaults;  // the copies of the panel's boosters
  for (std::uint32_t id : rules->instant_boosters)
    if (const M3Booster booster = m3->boosters->Find(id); !booster.is_none() && booster.conf->burning != 0)
      defaults.push_back(booster.conf->burning);
  for (const M3ConfLevelSpecifics& specific : conf->specifics) {
    if (specific.type != M3LevelSpecificsType::AddBurningBoosters || specific.sparams.size() < 2) continue;
    const auto id = static_cast<std::uint32_t>(specific.sparams[0]);
    burning.push_back(Inventory::MakeItem(id, specific.sparams[1]));
    std::erase(defaults, id);
  }
  m3->boosters->Update();
  for (std::uint32_t id : defaults) {
    const M3Booster booster = m3->boosters->Find(id);
    if (booster.is_none() || booster.amount == 0 || (boosters_panel && boosters_panel->WasShowedBurning(id))) continue;
    burning.push_back(Inventory::MakeItem(id, -static_cast<std::int32_t>(booster.amount)));
  }
  return burning;
}

void UIM3::InitExtraReward() {
  const Place plate = FindPart(EXTRA_REWARD_PLATE);
  if (!plate) return;
  plate.Hide();
  if (!m3_session) return;
  SideActivities::Show("seasons", [&] { ShowLevelPay(plate); });
  SideActivities::Show("mini-events", [&] { ShowHoroscopeReward(plate); });
}

void UIM3::ShowLevelPay(Place plate) {
  const auto* const pay = m3_session->FindLastAttached<ILevelPay>();
  const std::int64_t amount = pay ? pay->GetCurrencyAmount(m3_session->GetLevelSequence()) : 0;
  if (amount == 0) return;
  const Place reward_plate = plate["plate"];
  reward_plate.Show();
  reward_plate["reward_icon"].Draw(pay->GetCurrencyIcon(), SpriteFit::PreserveHeight);
  const int shown_times = pay->IsCurrencyDoubled() ? 2 : 1;  // by the mark "×2", which comes later
  reward_plate["text_counter"].Write(Format("{0:N0}", {amount / shown_times}));
  plate.Show();
  plate["double_scores"].Hide();
  extra_reward_tooltip =
      &UITooltip::Setup(plate["tooltip_text"], L::T("Пройдите уровень с первого раза - получите больше очков"));
}

void UIM3::ShowHoroscopeReward(Place plate) {
  const MesaHoroscope* horoscope = FindHoroscope(*m3_session);
  if (!horoscope) return;
  plate["plate"].Hide();
  plate.Show();
  const Place card = plate["plate_02"];
  card.Show();
  card["image"].Draw("icons/events/horoscope/m3_heart_card", SpriteFit::PreserveHeight);
  const Place bubble = plate["tooltip_text_pink"];
  UITooltip& tooltip = UITooltip::Setup(
      bubble, horoscope->LeadsToAvatar()
                  ? L::T("Пройдите уровень с первого раза - получите награду и уникальный аватар в конце")
                  : L::T("Уровень можно пройти только с одной попытки!"));
  tooltip.rewards = bubble["gifts_message_anim/plate_01/reward"];
  tooltip.Rewards(horoscope->GetCurrentLevelPossibleRewards());
  mesa_horoscope_tooltip = &tooltip;
  card.OnPress([this] { ShowTooltip(mesa_horoscope_tooltip, 0.1f); });
}

void UIM3::ShowExtraRewardIfNecessary() {
  const Place plate = FindPart(EXTRA_REWARD_PLATE);
  const auto* const pay = plate && m3_session ? m3_session->FindLastAttached<ILevelPay>() : nullptr;
  const LevelSequence* sequence = m3_session ? m3_session->GetLevelSequence() : nullptr;
  if (!pay || !plate["plate"]->IsActive()) return;  // the horoscope's card may have its place
  // The tooltip lies where a third goal would be.
  const bool has_room = goals->goals.size() < UIGoals::MAX_GOALS_COUNT;
  Routine tooltip;
  if (has_room && sequence && sequence->GetCurrentLevelAttempt() == 0) tooltip = ShowTooltip(extra_reward_tooltip, 2);
  if (pay->IsCurrencyDoubled()) StartRoutine(ShowDoubleScore(tooltip, plate["double_scores"]));
}

void UIM3::ShowMesaHoroscopeIfNecessary() {
  if (!FindPart(EXTRA_REWARD_PLATE) || !m3_session || !FindHoroscope(*m3_session) || !mesa_horoscope_tooltip) return;
  Transform& place = mesa_horoscope_tooltip->Placement();
  const Vec3 position = place.LocalPosition();
  place.SetLocalPosition({202, position.y, position.z});
  ShowTooltip(mesa_horoscope_tooltip, 0.5f);
}

Routine UIM3::ShowTooltip(const Ref<UITooltip>& tooltip, float delay) {
  return StartRoutine(ShowTooltipLater(this, tooltip, delay));
}

Task<void> UIM3::ShowTooltipLater(Ref<UIM3> window, Ref<UITooltip> tooltip, float delay) {
  const auto is_busy = [&window] {
    return !UI::input_enabled() || window->IsInTutorial() || window->IsTutorialMode() || window->IsBoosterMode();
  };
  while (is_busy()) co_await engine::EndOfFrame{};
  while (UI::Find<UIM3Start>()) co_await NextFrame{};
  co_await Seconds{delay};
  while (is_busy()) co_await engine::EndOfFrame{};  // what explains a booster covers the plate
  if (!tooltip) co_return;
  tooltip->Show(nullptr);
  tooltip->AutoHide(TOOLTIP_TIME);
}

Task<void> UIM3::ShowDoubleScore(Routine tooltip, Ref<SceneObject> double_scores) {
  if (tooltip.IsRunning()) {
    co_await tooltip;
    co_await Seconds{1};
  }
  if (!double_scores) co_return;
  double_scores->SetActive(true);
  if (auto* animator = double_scores->Get<Animator>()) animator->SetTrigger("open");
}

}  // namespace game
