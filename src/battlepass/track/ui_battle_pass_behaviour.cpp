#include "battlepass/track/ui_battle_pass_behaviour.h"

#include <algorithm>

#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/track/ui_battle_pass_podium.h"
#include "battlepass/track/ui_battle_pass_reward_cards.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "script/nodes/flow_nodes.h"
#include "shop/billing/billing_game_callbacks.h"
#include "tutorials/tutorial.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"
#include "ui/widgets/timer_view.h"

namespace game {

using engine::Ref;
using engine::Seconds;
using engine::Task;
using State = EnumBattlePassRewardState;

namespace {

constexpr const char* UI_MEDAL = "@item/battle_pass/ui_medal";
constexpr const char* PANEL = "panel_anchor/panel_anim";

}  // namespace

Place UIBattlePassBehaviour::Part(std::string_view path) const {
  return Place(Owner())[std::string(PANEL) + "/" + std::string(path)];
}

BattlePassPartRewards& UIBattlePassBehaviour::track() const {
  return pass->GetProgress().rewards;
}

void UIBattlePassBehaviour::Init(BattlePass& of, ScriptTaskManager& queue, Actions on_tap,
                                 UIBattlePassRewardSuperBox* box, bool fills_without_ticket) {
  pass = &of;
  script = &queue;
  actions = std::move(on_tap);
  super_box = box;
  fills_box_without_ticket = fills_without_ticket;
  progressbar = &LinearSmoothProgressBar::Setup(Part("panel_left/progressbar/progressbar"));
  progressbar_text = &SmoothProgressText::Setup(Part("panel_left/text_progress_counter"));

  const ProtoBattlePass& season = *pass->GetProto();
  Part("window/title/text").Write(season.name());
  Part("close_btn").OnPress(actions.Close);
  Part("info_btn").Show(!season.guide_general.ui_class.empty());
  Part("info_btn").OnPress(actions.Info);
  if (!season.guide_earn_medals.ui_class.empty()) Part("panel_left").OnPress(actions.EarnMedalsInfo);
  Part("panel_right/buy_queen_card/green_btn").OnQuietPress(actions.OpenInfoGoldenTicket);
  Part("panel_right/bought_queen_card/green_btn").OnQuietPress(actions.OpenInfoGoldenTicket);
  UpdateVipCard();
  purchases = BillingGameCallbacks::OnPurchase.Subscribe([this](const PurchaseRequest& request) {
    if (!BattlePassExtensions::HasBoughtTicket(*pass, request)) return;
    UpdateVipCard();
    actions.OnTicket();
    CheckNewRewards();
  });

  podium = &AddComponentOnce<UIBattlePassPodium>(Place(Owner())["podium_anchor/podium"]);
  podium->Init(*pass, Place(Owner()).Find("podium_anchor/podium/texture_render/pivot"));
  FillProgress(GetUIMedalAmount(), false);
  UpdateColorIndex(GetUnlockProgress());
  InitTimer();
  CheckNewRewards();
  CheckLessons();
}

void UIBattlePassBehaviour::InitTimer() {
  auto& timer = AddComponentOnce<TimerView>(Part("time_counter/text"));
  timer.format = TimerView::Format::Interval;
  timer.end_time_text = L::T("Закончен");
  timer.Init([this] { return pass->SecondsLeft(); });
}

void UIBattlePassBehaviour::UpdateVipCard() {
  const bool is_vip = track().IsVip();
  const Place offered = Part("panel_right/buy_queen_card"), owned = Part("panel_right/bought_queen_card");
  offered.Show(!is_vip && BattlePassExtensions::SellsTicket(*pass));
  owned.Show(is_vip);
  owned["green_btn"].Show(BattlePassExtensions::ExplainsTicket(*pass));
  offered["text"].Write(L::T("Королевская карта"));
  offered["green_btn/image/text"].Write(L::T("Активировать"));
  owned["text"].Write(L::T("Королевская карта"));
}

// Lessons, for a player who has nothing else to see here

void UIBattlePassBehaviour::AddLesson(std::function<void()> run) {
  using namespace SysScript;
  script->Add(Script::Seq(MakeNode<DelegateWaitUntil>([] { return UI::input_enabled(); }),
                          MakeNode<DelegateExecOnce>(std::move(run)),
                          MakeNode<DelegateWaitWhile>([] { return G::self->tutorial->IsBusy(); })));
}

void UIBattlePassBehaviour::CheckLessons() {
  if (HasRewardsReadyToUnlock()) return;
  if (pass->IsTutorialComplete() && pass->NeedTutorialLite() && BattlePassExtensions::ExplainsTicket(*pass))
    AddLesson([pass = pass] { pass->RunTutorialLite(false); });
  const std::uint32_t about_box = pass->GetProto()->tutorial_super_box_id;
  if (about_box != 0 && track().IsVip() && track().IsSuperBoxReady() &&
      G::self->tutorial->GetTutorialState(about_box) == EnumTutorialState::Inactive)
    AddLesson([about_box] { G::self->tutorial->RunTutorial(about_box); });
}

// The bar

std::uint32_t UIBattlePassBehaviour::GetUnlockProgress() const {
  return track().GetUnlockProgress(0, true);
}

bool UIBattlePassBehaviour::HasRewardsReadyToUnlock() const {
  return track().HasRewardsReadyToUnlock(track().GetMedalAmount(), pass->GetHub().GetTime());
}

float UIBattlePassBehaviour::GetPriceToNextReward() const {
  const auto& regular = track().regular_rewards;
  const auto next = std::ranges::find_if(regular, &BattlePassReward::IsLocked);
  if (next != regular.end()) return float(next->price.amount);
  return float((track().NeedsMedalsBeyondTheEnd() ? track().vip_rewards.back() : regular.back()).price.amount);
}

bool UIBattlePassBehaviour::IsMaxProgress() const {
  return track().IsMaxProgress() && !track().NeedsMedalsBeyondTheEnd();
}

void UIBattlePassBehaviour::SetBar(float progress, float medals, float price, bool smooth) {
  progressbar->SetProgress(progress, smooth);
  progressbar_text->SetProgress(medals, price, smooth);
  const Place icon = Place(Owner()).Find("panel_anchor/panel_anim/panel_left/icon");
  if (auto* animator = icon ? icon->Get<engine::Animator>() : nullptr) animator->Play("pulse");
}

bool UIBattlePassBehaviour::FillsSuperBox() const {
  return fills_box_without_ticket ? track().IsMaxProgress() : track().IsSuperBoxReady();
}

void UIBattlePassBehaviour::FillProgress(std::int64_t medals, bool smooth) {
  if (track().regular_rewards.empty()) return;
  const float price = GetPriceToNextReward();
  if (IsMaxProgress())
    SetBar(1, price, price, smooth);
  else
    SetBar(price > 0 ? float(medals) / price : 0, float(medals), price, smooth);
  if (super_box) super_box->FillProgress(FillsSuperBox() ? medals : 0, smooth);
}

void UIBattlePassBehaviour::FillProgressFull(bool smooth) {
  const float price = GetPriceToNextReward();
  SetBar(1, price, price, smooth);
  if (super_box) super_box->FillProgress(FillsSuperBox() ? super_box->GetMaxAmount() : 0, smooth);
}

// The plate names the next step, or the last one. Layouts may have one plate more, for a track that is won.
void UIBattlePassBehaviour::UpdateColorIndex(std::uint32_t index) {
  const Place plates = Part("panel_left/icon_number");
  std::size_t color = track().GetColorIndex(std::int32_t(index));
  if (track().IsMaxProgress() && std::size_t(plates->ChildCount()) > track().GetColorCount())
    color = std::size_t(plates->ChildCount()) - 1;
  ShowStepNumber(plates, color, std::min<std::size_t>(index, track().vip_rewards.size() - 1));
}

// Medals

std::int64_t UIBattlePassBehaviour::GetUIMedalAmount() const {
  const IInventory& inventory = pass->GetHub().progress->inventory;
  if (inventory.GetTotalAmount(Configs::ID(UI_MEDAL)) > track().GetMedalAmount()) SetUIMedalAmount();
  return inventory.GetTotalAmount(Configs::ID(UI_MEDAL));
}

void UIBattlePassBehaviour::SetUIMedalAmount() const {
  pass->GetHub().progress->inventory.SetTotalAmount(Configs::ID(UI_MEDAL), track().GetMedalAmount());
}

void UIBattlePassBehaviour::ReportOpenReward(std::uint32_t index) const {
  auto event = MakeEventBattlePass<EventBattlePassRewardEvent>(*pass);
  event.open_reward = std::int32_t(index);
  GameAnalytics::Event(event);
  if (!track().IsVip()) return;
  event.is_vip = 1;
  GameAnalytics::Event(event);
}

// Rewards that the player has earned

void UIBattlePassBehaviour::CheckNewRewards() {
  podium->UpdatePodium();
  const bool opens = HasRewardsReadyToUnlock();
  if (!opens && GetUIMedalAmount() == track().GetMedalAmount()) return;
  script->Add(MakeNode<SysScript::PerformCoroutineTask>([this] { return DoUpdateProgressRoutine(); }, this));
  if (opens) script->Add(MakeNode<SysScript::DelegateExecOnce>(actions.OnNewRewards));
}

Task<void> UIBattlePassBehaviour::UpdateProgressRoutine() {
  return DoUpdateProgressRoutine();
}

Task<void> UIBattlePassBehaviour::DoUpdateProgressRoutine() {
  if (HasRewardsReadyToUnlock()) {
    std::uint32_t index = GetUnlockProgress();
    track().PendingState(track().GetMedalAmount());
    bool is_first = true;
    for (std::size_t i = 0; i < track().regular_rewards.size(); ++i) {
      const BattlePassReward& reward = track().regular_rewards[i];
      if (!reward.IsLocked()) continue;
      if (reward.pending_state == State::LOCKED) break;
      FillProgressFull(true);
      co_await Seconds{is_first ? 0.5f : 0.1f};
      is_first = false;
      UpdateColorIndex(++index);
      ReportOpenReward(index);
    }
    co_await OpenSuperChest();
    UnlockReached();
    co_await Seconds{0.25f};
    UpdateColorIndex(GetUnlockProgress());
  }
  FillProgress(track().GetMedalAmount(), true);
  SetUIMedalAmount();
  podium->UpdatePodium();
}

void UIBattlePassBehaviour::UnlockReached() {
  pass->SpendMedals(track().UpdateRewardsStates(track().GetMedalAmount(), pass->GetHub().GetTime()));
  pass->ClaimAdditions();
}

Task<void> UIBattlePassBehaviour::OpenSuperChest() {
  const auto& golden = track().vip_rewards;
  if (golden.size() < 2) co_return;
  const LimitId once{EnumLimit::battle_pass_send_super_box_stats, pass->Info.id};
  const BattlePassReward& before = golden.end()[-2];
  const bool is_reached = !before.IsLocked() || before.pending_state == State::UNLOCKED;  // its lock opens next
  if (is_reached && G::self->limits->IncIfNotMax(once, G::GetTimeStamp()))
    ReportBattlePassAction(*pass, "superchest_avaliable");
  if (!track().IsVip() || !golden.back().reopen || golden.back().pending_state != State::UNLOCKED) co_return;
  FillProgressFull(true);
  co_await Seconds{0.5f};
  ReportBattlePassAction(*pass, "superchest_open");
}

}  // namespace game
