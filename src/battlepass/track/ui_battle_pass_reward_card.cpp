#include "battlepass/track/ui_battle_pass_reward_card.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "records/offers/base.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/timer_view.h"

namespace game {

using engine::Animator;
using UIExtensions::SpriteFit;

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
  if (actions && Owner().Get<engine::Button>()) UI::MakeButton(Owner(), [this] { actions->Tooltip(*reward, Owner()); });
}

SceneObject* UIBattlePassRewardCard::Part(std::string_view path) const {
  return FindChild(Owner(), path);
}

void UIBattlePassRewardCard::FillIcon() {
  Configs& configs = pass->GetHub().configs;
  // A reward that was taken may not be offered any more, once the player has it.
  const bool is_taken = reward->state == EnumBattlePassRewardState::CLAIMED && !reward->items.empty();
  const ItemAmount item = is_taken ? reward->items.front() : reward->item();
  const auto* box = configs.Find<ProtoBoosterBox>(item.proto_id);
  const auto* avatar = configs.Find<ProtoBattlePassPlayerAvatar>(item.proto_id);
  const auto* dress = configs.Find<ProtoDress>(item.proto_id);
  const bool is_decor = configs.Find<ProtoBattlePassCutsceneItem>(item.proto_id) != nullptr;
  const bool is_offer = configs.Find<ProtoSpecialOfferItem>(item.proto_id) != nullptr;

  if (SceneObject* lockboxes = Part("icon_lockboxes")) {
    lockboxes->SetActive(box != nullptr);
    SetActiveAllChildren(*lockboxes, false);
    if (SceneObject* look = box ? FindChild(*lockboxes, Format("lockbox_0{0}", {box->icon})) : nullptr)
      look->SetActive(true);
  }
  if (SceneObject* count = Part("boosters_count")) {
    const bool has_amount = item.amount != 0 && !box && !dress && !is_decor && !is_offer;
    const std::string amount = avatar ? L::T("Аватар") : UIRewardUtils::GetRewardName(item, true);
    UIExtensions::SetText(count, has_amount ? amount : "");
  }
  SceneObject* icon = Part("icon");
  if (!icon) return;
  icon->SetActive(!box && item.amount != 0);
  if (!icon->IsActiveSelf()) return;
  if (avatar)
    SetPlayerAvatarImage(*icon, *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::SyncImage);
  else if (dress && !dress->icon_116x145.empty())
    UIExtensions::SetImage(*icon, dress->icon_116x145, SpriteFit::ByImage);
  else
    UIExtensions::SetImage(*icon, UIRewardUtils::GetIcon(item, true), SpriteFit::PreserveHeight);
}

void UIBattlePassRewardCard::FillConditionalReward() {
  const auto get_reward = [this] {
    return G::self->conditional_rewards->TryGetBattlePassReward(EnumBattlePassType(pass->GetProto()->id),
                                                                std::uint32_t(reward->index) + 1, reward->is_vip);
  };
  if (SceneObject* slot = Part("conditional_reward"))
    ConditionalRewardsUtils::TrySetupRewardToSlot([slot] { return slot; }, get_reward, EnumIconDisplayMode::TakeSprite,
                                                  nullptr, false);
}

void UIBattlePassRewardCard::Tag() {
  const bool is_behind_lock = ShowGoldenTicketLock(Part("progress_locked_tag"), *pass);
  if (SceneObject* earned = Part("progress_earned_tag")) earned->SetActive(reward->IsClaimed() && !is_behind_lock);
}

void UIBattlePassRewardCard::Button() {
  SceneObject* button = Part("green_btn");
  if (!button) return;
  button->SetActive(actions && CanClaim());
  UIExtensions::SetText(FindChild(*button, "image/text"), L::T("Получить"));
  UI::MakeButton(*button, [this] { OnClaim(); });
}

// A card of the golden row offers the ticket to those who have reached its step without one.
bool UIBattlePassRewardCard::CanClaim() const {
  const bool is_vip = pass->GetProgress().IsVip();
  if (reward->is_vip && !is_vip) return other_reward && !other_reward->IsLocked();
  return IsDue() && !(reward->is_auto && is_vip);
}

bool UIBattlePassRewardCard::IsDue() const {
  return pass->GetProgress().rewards.IsDue(*reward, pass->GetHub().GetTime());
}

void UIBattlePassRewardCard::Timer(bool animation) {
  SceneObject* counter = Part("time_counter");
  if (!counter || reward->is_vip) return;
  const bool waits = reward->IsUnlocked() && !IsDue();
  counter->SetActive(waits);
  if (!waits) return;
  Play(*counter, animation ? "open" : "opened");
  StartTimer(*counter);
}

void UIBattlePassRewardCard::StartTimer(SceneObject& counter) {
  auto& timer = AddComponentOnce<TimerView>(GetChild(counter, "text"));
  timer.format = TimerView::Format::Interval;
  timer.Init([this] { return reward->GetTimeLeft(pass->GetHub().GetTime()); });
  timer.SetEnabled(true);
  timer.on_time_run_out = [this, &timer] {
    timer.SetEnabled(false);
    Refresh();
  };
  if (actions && counter.Get<engine::Button>()) UI::MakeButton(counter, [this] { actions->SkipTime(reward->item()); });
}

void UIBattlePassRewardCard::OnClaim() {
  if (reward->is_vip && !pass->GetProgress().IsVip()) return actions->OpenInfoGoldenTicket();
  actions->Claim(*reward, Part("icon"));
  Refresh();
}

void UIBattlePassRewardCard::Refresh() {
  state = reward->GetState();
  Tag();
  Button();
  Timer(true);
}

// Animations start over whenever the track is shown again.
void UIBattlePassRewardCard::OnEnabled() {
  if (!reward) return;
  if (SceneObject* earned = Part("progress_earned_tag"); earned && earned->IsActiveSelf()) Play(*earned, "opened");
  SceneObject* lock = Part("progress_locked_tag");
  if (!lock) return;
  lock->SetActive(!pass->GetProgress().IsVip());
  if (lock->IsActiveSelf()) Play(*lock, "opened");
}

}  // namespace game
