#include "battlepass/track/ui_battle_pass_reward_cards.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "ui/motion/ui_routines.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"

namespace game {

using engine::Animator;

void ShowStepNumber(Place plates, std::size_t color, std::size_t number) {
  SetActiveAllChildren(plates, false);
  const std::size_t number_of_plate = std::min(color + 1, std::size_t(plates->ChildCount()));
  const Place plate = plates[Format("progress_level_plate_0{0}", {number_of_plate})];
  plate.Show();
  if (const Place label = plate.Find("text")) label.Write(Format("{0:N0}", {number}));
}

void UIBattlePassRewardCards::Init(BattlePass& of, std::size_t at, const BattlePassCardActions& actions) {
  pass = &of;
  index = at;
  BattlePassPartRewards& track = pass->GetProgress().rewards;
  regular = &track.regular_rewards[index];
  vip = &track.vip_rewards[index];
  ShowStepNumber(Place(Owner())["icon_number"], track.GetColorIndex(regular->index), index);
  regular_card = &AddComponentOnce<UIBattlePassRewardCard>(Place(Owner())["plate_free"]);
  vip_card = &AddComponentOnce<UIBattlePassRewardCard>(Place(Owner())["plate_paid"]);
  regular_card->Init(*pass, *regular, nullptr, &actions);
  vip_card->Init(*pass, *vip, regular, &actions);
}

std::vector<BattlePassReward*> UIBattlePassRewardCards::GetAuto() const {
  std::vector<BattlePassReward*> found;
  if (regular->is_auto) found.push_back(regular);
  if (vip->is_auto) found.push_back(vip);
  return found;
}

bool UIBattlePassRewardCards::HaveAuto() const {
  const auto is_due = [this](const BattlePassReward* reward) {
    return pass->GetProgress().rewards.IsDue(*reward, pass->GetHub().GetTime());
  };
  return std::ranges::any_of(GetAuto(), is_due);
}

bool UIBattlePassRewardCards::NeedFocus() const {
  return (regular->is_auto && regular_card->IsUnlocked()) ||
         (vip->is_auto && vip_card->IsUnlocked() && pass->GetProgress().IsVip()) || regular_card->IsLocked();
}

void UIBattlePassRewardCards::Refresh() {
  regular_card->Refresh();
  vip_card->Refresh();
}

void UIBattlePassRewardCards::ShowWhatIsLeft() {
  regular_card->ShowWhatIsLeft();
  vip_card->ShowWhatIsLeft();
}

void UIBattlePassRewardSuperBox::Init(BattlePass& of, std::size_t at, const BattlePassCardActions&) {
  pass = &of;
  index = at;
  super_box = &pass->GetProgress().rewards.vip_rewards[index];
  Place(Owner())["plate_paid/text_title"].Write(L::T("Супер-приз!"));
  const Place progress = Place(Owner())["plate_paid/plate/progress"];
  progress.Show(super_box->reopen);
  bar = &LinearSmoothProgressBar::Setup(progress["progressbar"]);
  bar_text = &SmoothProgressText::Setup(progress["text_progress"]);
  FillProgress(amount, smooth);
  Refresh();
}

void UIBattlePassRewardSuperBox::FillProgress(std::int64_t medals, bool is_smooth) {
  amount = medals;
  smooth = is_smooth;
  if (super_box) DoFillProgress(super_box->IsUnlocked() ? GetMaxAmount() : amount, smooth);
}

void UIBattlePassRewardSuperBox::DoFillProgress(std::int64_t medals, bool is_smooth) {
  const auto price = float(GetMaxAmount());
  bar->SetProgress(price > 0 ? float(medals) / price : 0, is_smooth);
  bar_text->SetProgress(float(medals), price, is_smooth);
}

std::string UIBattlePassRewardSuperBox::GetDescription() const {
  const BattlePassPartRewards& track = pass->GetProgress().rewards;
  if (!track.IsVip() && !BattlePassExtensions::SellsTicket(*pass)) return {};
  if (!super_box->reopen && !track.IsVip())
    return L::T("Купите Королевкую карту и пройдите все этапы, чтобы получить подарки до конца сезона!");
  if (!track.regular_rewards.empty() && track.regular_rewards.back().IsLocked()) {
    return track.IsVip() ? L::T("Пройдите все этапы, чтобы получать бонусы до конца сезона!")
                         : L::T(
                               "Купите <b>Королевскую карту</b> и пройдите все этапы, чтобы получать бонусы до конца "
                               "сезона!");
  }
  if (!super_box->reopen) return {};
  constexpr const char* EVERY = "Получайте бонусы за каждые {0} очков до конца сезона!";
  return track.IsVip() ? L::P(EVERY, EVERY, GetMaxAmount())
                       : L::T("Купите <b>королевскую карту</b>, чтобы получать бонусы до конца сезона!");
}

void UIBattlePassRewardSuperBox::Refresh() {
  state = super_box->GetState();
  Place(Owner())["plate_paid/text_description"].Write(GetDescription());
  Place(Owner())["plate_paid/progress_earned_tag"].Show(super_box->IsClaimed());
  ShowGoldenTicketLock(Place(Owner()).Find("plate_paid/progress_locked_tag"), *pass);
}

// The lock's animation starts over whenever the track is shown again.
void UIBattlePassRewardSuperBox::OnEnabled() {
  if (super_box) ShowGoldenTicketLock(Place(Owner()).Find("plate_paid/progress_locked_tag"), *pass);
}

// Update closes the box again once it has been won, for the next time.
void UIBattlePassRewardSuperBox::Update() {
  if (!super_box || !super_box->IsLocked() || !HaveChange()) return;
  Place(Owner())["plate_paid/lockbox_icon"].As<Animator>().Play("opened");
  Refresh();
}

engine::Task<void> UIBattlePassRewardSuperBox::Animation() {
  const engine::Ref<Animator> box = &Place(Owner())["plate_paid/lockbox_icon"].As<Animator>();
  DoFillProgress(GetMaxAmount(), true);
  co_await UIRoutines::WaitAnimation(box, "unlock");
  DoFillProgress(amount, smooth);
}

}  // namespace game
