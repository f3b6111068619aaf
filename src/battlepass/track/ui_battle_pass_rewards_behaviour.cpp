#include "battlepass/track/ui_battle_pass_rewards_behaviour.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/offers/base.h"
#include "records/progression/rewards.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/tween.h"
#include "ui/motion/vfx.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/enabled_watcher.h"
#include "ui/widgets/ui_tooltip.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/layer.h"

namespace game {

using engine::Animator;
using engine::NextFrame;
using engine::Ref;
using engine::ScrollView;
using engine::Seconds;
using engine::Task;
using engine::Until;
using UIExtensions::Axis;

namespace {

constexpr const char* CONTENT = "panel_anchor/panel_anim/content";
constexpr const char* ROW = "panel_anchor/panel_anim/content/scroll_view/viewport/content";
constexpr const char* TRAIL = "effects/m3/rocket_trail_vfx";
constexpr const char* LOCK_SOUND = "sound/ui/events_ui/items_lock_replace";
constexpr float FLIGHT_TIME = 0.5f;

}  // namespace

Place UIBattlePassRewardsBehaviour::Part(std::string_view path) const {
  return Place(Owner())[path];
}

void UIBattlePassRewardsBehaviour::Init(BattlePass& of, ScriptTaskManager& queue, Actions on_tap,
                                        std::optional<float> init_scroll_position) {
  pass = &of;
  script = &queue;
  actions = std::move(on_tap);
  actions.Tooltip = [this](const BattlePassReward& reward, SceneObject& card) { OnTooltip(reward, card); };
  const Place content = Part(CONTENT);
  scroll = &content["scroll_view"].As<ScrollView>();

  const Place ticket_card = Part(ROW)["ticket_card"];
  ticket_card["btn_queen_card/image/text"].Write(L::T("Королевская карта"));
  ticket_card["plate_free/text"].Write(L::T("Бесплатно"));
  ticket_card["btn_queen_card"].OnQuietPress(actions.OpenInfoGoldenTicket);
  ticket_card["btn_queen_card"].Show(BattlePassExtensions::ExplainsTicket(*pass));

  FillRewards();
  AddComponentOnce<EnabledWatcher>(content).Init([this] { UpdateContent(); });
  if (!content->IsActive()) return SetVipUnlockAnimationState();
  if (init_scroll_position) {
    engine::Canvas::ForceUpdate();  // the row takes the width of its columns
    scroll->SetHorizontalPosition(*init_scroll_position);
  } else {
    StartRoutine(UpdateScrollPosition(0));
  }
  SetVipUnlockAnimationState();
}

void UIBattlePassRewardsBehaviour::FillRewards() {
  BattlePassPartRewards& track = pass->GetProgress().rewards;
  track.PendingState(track.GetMedalAmount());
  const Place row = Part(ROW);
  for (int i = 0; i < row->ChildCount(); ++i)
    if (row->Child(i).Name() != "ticket_card") row->Child(i).SetActive(false);

  std::size_t decor_counter = 0;
  for (std::size_t i = 0; i < track.regular_rewards.size(); ++i) {
    if (!lock_line && track.regular_rewards[i].IsLocked()) {
      lock_line = &CloneTpl(row["lock_line"]);
      lock_line.Show();
      lock_line.As<Animator>().Play("opened");
    }
    SceneObject& card = MakeClone(track.vip_rewards.at(i), decor_counter);
    card.SetName(Format("card_{0}", {i}));
    rewards.push_back(&AddComponentOnce<UIBattlePassRewardCards>(card));
    rewards.back()->Init(*pass, i, actions);
  }
  if (track.vip_rewards.size() <= track.regular_rewards.size()) return;
  SceneObject& card = CloneTpl(row["card_final"]);
  card.SetActive(true);
  super_box = &AddComponentOnce<UIBattlePassRewardSuperBox>(card);
  super_box->Init(*pass, track.vip_rewards.size() - 1, actions);
  rewards.push_back(super_box);
}

// MakeClone chooses the look of a column by its golden reward. Decors have a look each, as far as there are any.
SceneObject& UIBattlePassRewardsBehaviour::MakeClone(const BattlePassReward& vip, std::size_t& decor_counter) const {
  Configs& configs = pass->GetHub().configs;
  const Place row = Part(ROW);
  const ItemAmount item = vip.shown_item();
  SceneObject* look = nullptr;
  if (configs.Find<ProtoBattlePassCutsceneItem>(item.proto_id)) {
    look = row.Find(Format("card_decor_0{0}", {decor_counter + 1}));
    if (look)
      ++decor_counter;
    else
      look = row.Find("card_decor_01");
  } else if (item.amount == 0) {
    look = row.Find("card_01");
  } else if (configs.Find<ProtoSpecialOfferItem>(item.proto_id)) {
    look = row.Find("card_action");
  }
  SceneObject& card = CloneTpl(look ? Place(*look) : row["card_02"]);
  card.SetActive(true);
  return card;
}

void UIBattlePassRewardsBehaviour::UpdateContent() {
  if (lock_line) lock_line.As<Animator>().Play("opened");
  CheckNewRewardsAfterOpen();
  if (!current_focus) StartRoutine(UpdateScrollPosition(0));
}

// SetVipUnlockAnimationState remembers that the golden row's locks have opened before the player's eyes: they don't do
// so again.
void UIBattlePassRewardsBehaviour::SetVipUnlockAnimationState() {
  if (pass->GetProgress().IsVip())
    G::self->limits->IncIfNotMax({EnumLimit::battle_pass_vip_unlock_animation, pass->Info.id}, G::GetTimeStamp());
}

void UIBattlePassRewardsBehaviour::OpenGoldenRow() {
  for (UIBattlePassRewardCardsBase* column : rewards) column->Refresh();
  SetVipUnlockAnimationState();
}

void UIBattlePassRewardsBehaviour::ScrollTo(std::size_t index, float time) {
  if (index >= rewards.size()) return;  // the season's record may have no track
  UIExtensions::ScrollTo(*scroll, this, AsComponent<engine::RectTransform>(rewards[index]->Owner()), Axis::Horizontal,
                         time);
}

// Scrolling of the track

UIBattlePassRewardCardsBase* UIBattlePassRewardsBehaviour::FindFocus() const {
  const auto found = std::ranges::find_if(rewards, [this](const UIBattlePassRewardCardsBase* column) {
    return column->NeedFocus() &&
           std::ranges::none_of(column->GetAuto(), [this](const auto* reward) { return IsHeldBack(*reward); });
  });
  return found == rewards.end() ? nullptr : *found;
}

Task<void> UIBattlePassRewardsBehaviour::UpdateScrollPosition(float time) {
  co_await NextFrame{};
  if (!Part(CONTENT)->IsActive()) co_return;
  UIBattlePassRewardCardsBase* column = FindFocus();
  if (!column) co_return;
  const bool comes_first = column != current_focus && (column->index >= INDEX_ALLOW_FOCUS ||
                                                       (current_focus && column->index < current_focus->index));
  if (!comes_first && !column->HaveAuto()) co_return;
  current_focus = column;
  const Ref target = &AsComponent<engine::RectTransform>(column->Owner());
  co_await UIExtensions::DoScrollTo(scroll, target, Axis::Horizontal, time);
}

// An offer that a step starts waits until nothing but offers is to be claimed.
bool UIBattlePassRewardsBehaviour::IsHeldBack(const BattlePassReward& reward) const {
  const auto is_offer = [&configs = pass->GetHub().configs](const BattlePassReward& one) {
    return configs.Find<ProtoSpecialOfferItem>(one.item().proto_id) != nullptr;
  };
  if (!is_offer(reward)) return false;
  const auto waits = [&](const BattlePassReward* other) { return IsDue(*other) && !is_offer(*other); };
  return std::ranges::any_of(rewards,
                             [&](const auto* column) { return std::ranges::any_of(column->GetAuto(), waits); });
}

// Claims without a tap

bool UIBattlePassRewardsBehaviour::HasChange() const {
  return std::ranges::any_of(rewards, &UIBattlePassRewardCardsBase::HaveChange);
}

void UIBattlePassRewardsBehaviour::PrepareClaimAuto(float time) {
  if (wait_claim_auto || HasChange()) return;
  wait_claim_auto = true;
  const auto claim = [this, time]() -> Task<void> { return ClaimAutoAfter(time); };
  script->Add(MakeNode<SysScript::PerformCoroutineTask>(claim, this));
}

Task<void> UIBattlePassRewardsBehaviour::ClaimAutoAfter(float time) {
  co_await UpdateScrollPosition(time);
  wait_claim_auto = false;
  ClaimAuto();
}

// The scene of a decor begins from this window. ClaimAuto claims nothing while the window closes, or while it leads to
// such a scene: the rest is claimed when the window opens anew.
void UIBattlePassRewardsBehaviour::ClaimAuto() {
  if (HasChange() || !pass->IsMainUIOpened() || pass->GetProgress().block_ending_with_rewards) return;
  for (UIBattlePassRewardCardsBase* column : rewards) {
    for (BattlePassReward* reward : column->GetAuto()) {
      if (!IsDue(*reward) || IsHeldBack(*reward)) continue;
      actions.Claim(*reward, nullptr);
      return column->Refresh();
    }
  }
}

bool UIBattlePassRewardsBehaviour::IsDue(const BattlePassReward& reward) const {
  return pass->GetProgress().rewards.IsDue(reward, pass->GetHub().GetTime());
}

// New steps

void UIBattlePassRewardsBehaviour::CheckNewRewardsAfterOpen() {
  if (wait_claim_auto || !Part(CONTENT)->IsActiveSelf()) return;
  if (HasChange())
    CheckNewRewards();
  else
    PrepareClaimAuto();
}

void UIBattlePassRewardsBehaviour::CheckNewRewards() {
  if (!HasChange()) return;
  wait_claim_auto = true;
  script->Add(MakeNode<SysScript::PerformCoroutineTask>([this] { return OpenNewRewards(); }, this));
}

Task<void> UIBattlePassRewardsBehaviour::OpenNewRewards() {
  if (const Place tab = Place(Owner()).Find("panel_anchor/panel_anim/tabs/rewards")) tab.As<engine::Toggle>().Set(true);
  const Ref content = Part(CONTENT);
  const auto is_shown = [content] { return !content || content->IsActive(); };
  co_await Until{is_shown};
  {
    const InputLock lock;
    current_focus = nullptr;
    co_await UpdateScrollPosition(0.25f);
    // A ticket that was bought meanwhile has changed columns before the lock, too.
    const auto passed = int(std::ranges::count_if(rewards, &UIBattlePassRewardCardsBase::HaveNewChange));
    const bool has_moved = passed > 0;
    if (has_moved) {
      co_await RemoveLockLine();
    }
    co_await Seconds{0.5f};
    if (has_moved) ScrollToLastOpen(0.1f);
    bool is_first = true;
    for (UIBattlePassRewardCardsBase* column : std::vector(rewards)) {
      if (!column->HaveChange()) continue;
      if (has_moved && !std::exchange(is_first, false)) co_await Seconds{0.1f};
      co_await column->Animation();
      column->Refresh();
    }
    if (super_box) super_box->Refresh();  // its text says whether steps are left
    if (has_moved) {
      ShowNewLockLine(passed);
      co_await Seconds{0.5f};
    }
    co_await UpdateScrollPosition(0.5f);
    wait_claim_auto = false;
  }
  ClaimAuto();
}

void UIBattlePassRewardsBehaviour::ScrollToLastOpen(float time_per_column) {
  const auto is_changed = [](const auto* column) { return column->HaveChange(); };
  const auto count = std::ranges::count_if(rewards, is_changed);
  if (!current_focus || count == 0) return;
  const auto last = std::find_if(rewards.rbegin(), rewards.rend(), is_changed);
  ScrollTo(std::size_t(rewards.rend() - last - 1), float(count) * time_per_column);
}

// A spark flies from the counter to the lock and breaks it.
Task<void> UIBattlePassRewardsBehaviour::RemoveLockLine() {
  if (!lock_line) co_return;
  const Ref trail = &VFX::Create(TRAIL);
  SceneObject& effect = trail->Owner();
  effect.SetActive(true);
  effect.SetParent(&Owner(), engine::Keep::Local);
  const engine::SortingLayer hud("HUD");
  SetRendererSortingOrderRecursive(effect, 30000, &hud);
  SetLayerRecursive(effect, Layer::ui);
  effect.transform.SetLocalScale(Vec3::One());
  effect.transform.SetPosition(Part("panel_anchor/panel_anim/panel_left/icon_number")->transform.Position());
  if (auto* animator = effect.Get<Animator>()) animator->SetInteger("life", 1);

  Vec3 target = lock_line["icon_lock"]->transform.Position();
  target.z = effect.transform.Position().z;
  Tween::LinearFlight(effect, target, FLIGHT_TIME);
  co_await Seconds{FLIGHT_TIME};
  if (trail) VFX::Remove(trail);
  if (!lock_line) co_return;
  Sound::PlayOnceAt(LOCK_SOUND, Vec3::One());
  lock_line.As<Animator>().Play("close");
}

void UIBattlePassRewardsBehaviour::ShowNewLockLine(int move_to) {
  if (!lock_line) return;
  if (pass->GetProgress().rewards.IsAllRewardsUnlocked(0, true)) return lock_line.Hide();
  lock_line->SetSiblingIndex(lock_line->SiblingIndex() + move_to);
  lock_line.As<Animator>().Play("open");
}

// Bubbles

void UIBattlePassRewardsBehaviour::OnTooltip(const BattlePassReward& reward, SceneObject& card) {
  Configs& configs = pass->GetHub().configs;
  const bool needs_ticket = reward.is_vip && !pass->GetProgress().IsVip();
  if (needs_ticket && !BattlePassExtensions::SellsTicket(*pass)) return;
  const std::string text =
      needs_ticket         ? L::T("Купите <b>Королевскую карту</b> и откройте этот этап, чтобы получить награду!")
      : !reward.IsLocked() ? L::T("Ваша награда!")
      : pass->IsFinishedOrTimedOut()
          ? L::T("Сезон завершен")
          : L::T("Зарабатывайте очки сезона за победы на уровнях, чтобы открыть доступ и получить награды!");
  const ItemAmount item = reward.shown_item();
  const auto show = [&](const char* path, const std::string& message, const SettledItems& items,
                        std::function<void()> on_button, const std::string& caption) {
    auto& tooltip = Place(Owner())[path].As<UITooltip>();
    tooltip.Text(message);
    tooltip.Rewards(items);
    tooltip.Button(std::move(on_button), caption);
    tooltip.Show(&card);
  };
  if (configs.Find<ProtoBoosterBox>(item.proto_id)) {
    show(reward.is_vip ? "toolltip_paid_golden_ticke_reward" : "tooltip_free_reward", text,
         Inventory::OpenBoosterBoxIfExists({SettledItem(item.proto_id, item.amount)}, configs), {}, {});
  } else if (const auto* decor = configs.Find<ProtoBattlePassCutsceneItem>(item.proto_id)) {
    std::function<void()> preview;
    if (configs.Find<ConfBase>(decor->preview_cutscene_id)) preview = [this, &reward] { actions.Preview(reward); };
    if (!reward.IsClaimed())
      show("tooltip_golden_ticket", text, {}, std::move(preview), L::T("Посмотреть"));
    else if (configs.Find<ConfBase>(decor->cutscene_id))
      show(
          "tooltip_watch_episode", L::T("Посмотреть эпизод"), {}, [this, &reward] { actions.Replay(reward); },
          L::T("Посмотреть"));
  } else if (needs_ticket || (reward.is_vip && reward.IsLocked())) {
    show("tooltip_golden_ticket", text, {}, {}, {});
  } else if (reward.IsLocked()) {
    show("tooltip_free_reward", text, {}, {}, {});
  } else if (actions.WaitingCard && reward.IsUnlocked() && !IsDue(reward)) {
    actions.WaitingCard(reward.item());
  }
}

}  // namespace game
