#include "battlepass/track/ui_battle_pass_reward_card.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "records/offers/base.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "ui/place.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/timer_view.h"

namespace game {

using engine::Animator;

namespace {

void Play(SceneObject& object, const char* state) {
  if (auto* animator = object.Get<Animator>()) animator->Play(state);
}

}  // namespace

bool ShowGoldenTicketLock(SceneObject* lock, const BattlePass& pass) {
  if (!lock) return false;
  const bool is_vip = pass.GetProgress().IsVip();
  const bool opens_now =
      is_vip && !G::self->limits->TryGetValue({EnumLimit::battle_pass_vip_unlock_animation, pass.Info.id});
  lock->SetActive(!is_vip || opens_now);
  auto* animator = lock->Get<Animator>();
  if (opens_now && animator) animator->SetTrigger("unlock");
  return lock->IsActiveSelf();
}

void UIBattlePassRewardCard::Init(BattlePass& of, BattlePassReward& shown, const BattlePassReward* other,
                                  const BattlePassCardActions* on_tap) {
  pass = &of;
  reward = &shown;
  other_reward = other;
  actions = on_tap;
  state = reward->GetState();
  FillIcon();
  FillConditionalReward();
  Tag();
  Button();
  Timer(false);
  if (actions && Owner().Get<engine::Button>()) Place(Owner()).OnPress([this] { actions->Tooltip(*reward, Owner()); });
}

Place UIBattlePassRewardCard::Part(std::string_view path) const {
  return Place(Owner()).Find(path);
}

void UIBattlePassRewardCard::FillIcon() {
  Configs& configs = pass->GetHub().configs;
  const ItemAmount item = pass->GetProgress().rewards.GetShownItem(*reward);
  const auto* box = configs.Find<ProtoBoosterBox>(item.proto_id);
  const auto* avatar = configs.Find<ProtoBattlePassPlayerAvatar>(item.proto_id);
  const auto* dress = configs.Find<ProtoDress>(item.proto_id);
  const bool is_decor = configs.Find<ProtoBattlePassCutsceneItem>(item.proto_id) != nullptr;
  const bool is_offer = configs.Find<ProtoSpecialOfferItem>(item.proto_id) != nullptr;

  if (const Place lockboxes = Part("icon_lockboxes")) {
    lockboxes.Show(box != nullptr);
    SetActiveAllChildren(lockboxes, false);
    if (box) UIBattlePassHelper::ShowLockbox(lockboxes, *box);
  }
  if (const Place count = Part("boosters_count")) {
    const bool has_amount = item.amount != 0 && !box && !dress && !is_decor && !is_offer;
    const std::string amount = avatar ? L::T("Аватар") : UIRewardUtils::GetRewardName(item, true);
    count.Write(has_amount ? amount : "");
  }
  const Place icon = Part("icon");
  if (!icon) return;
  icon.Show(!box && item.amount != 0);
  if (!icon->IsActiveSelf()) return;
  if (avatar)
    SetPlayerAvatarImage(icon, *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::SyncImage);
  else if (dress && !dress->icon_116x145.empty())
    icon.Draw(dress->icon_116x145, SpriteFit::ByImage);
  else
    icon.Draw(UIRewardUtils::GetIcon(item, true), SpriteFit::PreserveHeight);
}

// A step that was claimed before a campaign began gets nothing from it.
void UIBattlePassRewardCard::FillConditionalReward() {
  const auto get_reward = [this]() -> ConditionalRewards::Result {
    if (reward->IsClaimed()) return {};
    return G::self->conditional_rewards->TryGetActivityReward(EnumActivityType::BattlePass,
                                                              std::int32_t(pass->GetProto()->id),
                                                              std::uint32_t(reward->index) + 1, reward->is_vip);
  };
  if (const Place slot = Part("conditional_reward"))
    ConditionalRewardsUtils::TrySetupRewardToSlot([slot] { return slot; }, get_reward, EnumIconDisplayMode::TakeSprite,
                                                  nullptr, false);
}

void UIBattlePassRewardCard::Tag() {
  const bool is_behind_lock = ShowGoldenTicketLock(Part("progress_locked_tag"), *pass);
  if (const Place earned = Part("progress_earned_tag")) earned.Show(reward->IsClaimed() && !is_behind_lock);
}

void UIBattlePassRewardCard::Button() {
  const Place button = Part("green_btn");
  if (!button) return;
  button.Show(actions && CanClaim());
  attention.Stop();
  const bool offers_ticket = reward->is_vip && !pass->GetProgress().IsVip();
  // When the track is shown again, this comes before the button itself is active.
  if (Owner().IsActive() && button->IsActiveSelf() && !offers_ticket) attention = StartRoutine(CallForAttention());
  if (const Place label = button.Find("image/text")) label.Write(L::T("Получить"));
  button.OnPress([this] { OnClaim(); });
}

// The button pulses again and again. Chance sees to it that those of a track don't do so all at once.
engine::Task<void> UIBattlePassRewardCard::CallForAttention() {
  const engine::Ref<Animator> animator = Part("green_btn")->Get<Animator>();
  for (float rest = 0.2f; animator; rest = 2.2f) {
    co_await engine::Seconds{rest + engine::Random::Shared().Value()};
    if (animator && animator->Owner().IsActive()) animator->SetTrigger("Attraction");
  }
}

// A card of the golden row offers the ticket to those who have reached its step without one.
bool UIBattlePassRewardCard::CanClaim() const {
  const bool is_vip = pass->GetProgress().IsVip();
  if (reward->is_vip && !is_vip)
    return other_reward && !other_reward->IsLocked() && BattlePassExtensions::SellsTicket(*pass);
  return IsDue() && !(reward->is_auto && is_vip);
}

bool UIBattlePassRewardCard::IsDue() const {
  return pass->GetProgress().rewards.IsDue(*reward, pass->GetHub().GetTime());
}

void UIBattlePassRewardCard::Timer(bool animation) {
  const Place counter = Part("time_counter");
  if (!counter || reward->is_vip) return;
  const bool waits = reward->IsUnlocked() && !IsDue();
  counter.Show(waits);
  if (!waits) return;
  Play(counter, animation ? "open" : "opened");
  StartTimer(counter);
}

void UIBattlePassRewardCard::StartTimer(Place counter) {
  auto& timer = AddComponentOnce<TimerView>(counter["text"]);
  timer.format = TimerView::Format::Interval;
  timer.Init([this] { return reward->GetTimeLeft(pass->GetHub().GetTime()); });
  timer.SetEnabled(true);
  timer.on_time_run_out = [this, &timer] {
    timer.SetEnabled(false);
    Refresh();
  };
  if (actions && counter->Get<engine::Button>()) counter.OnPress([this] { actions->SkipTime(reward->item()); });
}

void UIBattlePassRewardCard::OnClaim() {
  if (reward->is_vip && !pass->GetProgress().IsVip()) return actions->OpenInfoGoldenTicket();
  actions->Claim(*reward, Part("icon"));
  Refresh();
}

void UIBattlePassRewardCard::ShowWhatIsLeft() {
  if (!reward->IsClaimed()) FillIcon();
}

void UIBattlePassRewardCard::Refresh() {
  state = reward->GetState();
  FillConditionalReward();
  Tag();
  Button();
  Timer(true);
}

// Animations start over whenever the track is shown again.
void UIBattlePassRewardCard::OnEnabled() {
  if (!reward) return;
  Button();
  if (const Place earned = Part("progress_earned_tag"); earned && earned->IsActiveSelf()) Play(earned, "opened");
  const Place lock = Part("progress_locked_tag");
  if (!lock) return;
  lock.Show(!pass->GetProgress().IsVip());
  if (lock->IsActiveSelf()) Play(lock, "opened");
}

}  // namespace game
