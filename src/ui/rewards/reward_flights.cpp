// Rewards fly out of their slots as copies of the slots, which end with their flight.
#include <algorithm>
#include <memory>
#include <utility>

#include "common/g.h"
#include "core/log.h"
#include "engine/base/easing.h"
#include "engine/canvas/image.h"
#include "engine/drawing/camera.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/fades.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/rewards/flight_destination.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_flight_reward.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"

namespace game {
namespace {

// SlotFlight is a copy of a slot that waits and then flies. It goes with its node, even when that never ran.
class SlotFlight : public BehaviorTreeTerminalNode {
 public:
  // Copies the slot and hides it as soon as the node is built, long before a script may run it.
  // The copy is taken first, so the hiding does not reach it.
  SlotFlight(SceneObject& slot, float delay) : copy(&CloneTpl(slot)), delay(delay) {
    copy->SetParent(UI::flight_reward.Get());
    slot.SetActive(false);
  }
  ~SlotFlight() override { DestroyCopy(); }

  // The start is read here and not in the constructor, as the script may have waited in between.
  // Begin comes last because overrides use src_pos and may replace src_scale. It runs before the
  // delay is over.
  void init() override {
    if (!copy) return;
    timer = 0;
    src_pos = copy->transform.Position();
    src_scale = copy->transform.LocalScale();
    Begin();
  }
  BHS execute() override {
    if (!copy) return BHS::SUCCESS;
    timer += Scenes::Get().clock.delta;
    // t is negative during the delay, which keeps the copy where it is. The cap at 1 makes the
    // last Sample get exactly 1 before the node succeeds, so the flight ends on its final position
    // and scale.
    const float t = std::min((timer - delay) / UIRewardUtils::FlightTweenDuration, 1.0f);
    if (t < 0) return BHS::RUNNING;
    Sample(t);
    return t < 1 ? BHS::RUNNING : BHS::SUCCESS;
  }
  void deinit() override { DestroyCopy(); }

 protected:
  virtual void Begin() = 0;
  virtual void Sample(float t) = 0;

  Place copy;
  Vec3 src_pos, src_scale;

 private:
  // Runs from deinit and again from the destructor; emptying copy makes the second call do
  // nothing.
  void DestroyCopy() {
    if (copy) copy->Destroy();
    copy = nullptr;
  }

  float delay, timer = 0;
};

// HeldBackRewards are the rewards of a flight that counters hold back. Those that never land there are let go when the
// flight ends.
class HeldBackRewards {
 public:
  // Announces the reward to its target and remembers the pair, so that the announcement can be
  // matched by one completion, from Land or from LetGo.
  void Hold(IRewardsFlightTarget& target, const ItemAmount& reward) {
    target.OnRewardFlightStart(reward);
    held.push_back({FlightDestination(&target), reward});
  }

  // Takes out one matching entry at most. Two rewards of one id on one target are held as two
  // entries, and the first landing must leave the second in place. The target is told even if
  // nothing was held, as when the flight was built without notifying.
  void Land(const FlightDestination& target, const ItemAmount& reward) {
    const auto landed = std::ranges::find_if(held, [&](const Held& one) {
      return one.target.Get() == target.Get() && one.reward.proto_id == reward.proto_id;
    });
    if (landed != held.end()) held.erase(landed);
    target->OnRewardFlightComplete(reward);
  }

  void LetGo() {
    // The list is emptied before the targets are called, so a repeated LetGo reports nothing
    // again. Targets that have gone meanwhile are skipped.
    for (const auto& [target, reward] : std::exchange(held, {}))
      if (target) target->OnRewardFlightComplete(reward);
  }

 private:
  struct Held {
    FlightDestination target;
    ItemAmount reward;
  };

  std::vector<Held> held;
};

// Flies one reward to its target. The target comes from the flight's list by index or, if that has
// none, from the open windows when the node starts. The nodes of one flight share held_back with
// the script's end, which releases what did not land.
class RewardFlightTweenNode final : public SlotFlight {
 public:
  RewardFlightTweenNode(SceneObject& slot, const ItemAmount& reward, std::size_t index,
                        const UIRewardUtils::Flight& flight, std::shared_ptr<HeldBackRewards> held_back)
      : SlotFlight(slot, UIRewardUtils::FlightTweenDelay * static_cast<float>(index) +
                             UIRewardUtils::FlightBeforeTweenDelay + flight.additional_delay),
        reward(reward),
        target(index < flight.targets.size() ? flight.targets[index] : nullptr),
        target_scale(flight.target_scale),
        slots_offset(flight.slots_offset),
        held_back(std::move(held_back)) {}

  // The copy goes first and the target hears of the landing after that. Emptying target keeps this
  // to one report. Without a live target nothing is reported.
  void deinit() override {
    SlotFlight::deinit();
    if (const FlightDestination landed = std::exchange(target, {})) held_back->Land(landed, reward);
  }

 private:
  void Begin() override {
    if (!target.IsSet()) target = FlightDestination(UIRewardUtils::GetUIFlightTarget(reward));
    const Place icon = copy.Find("icon_placeholder");
    scaled = icon ? icon : copy;
    // The base class stored the scale of the whole copy. If the icon is what gets scaled, its own
    // scale must replace that, or the icon would jump in size at take-off.
    src_scale = scaled->transform.LocalScale();
    dst_scale = src_scale * target_scale;
    if (target) {
      // A target that can calculate a scale for this copy has it multiplied in; for others
      // target_scale alone applies.
      if (auto* scalable = dynamic_cast<IRewardsFlightTargetScalable*>(target.Get()))
        dst_scale = Scaled(src_scale, scalable->CalculateScale(*copy) * target_scale);
      dst_pos = LandingPoint(target.Place());
    } else if (UI::camera) {
      dst_pos = UI::camera->ViewportToWorld(UIRewardUtils::GetDefaultPosition(reward));
    }
    if (auto* animator = copy->Get<Animator>(); animator && animator->HasParameter("flight"))
      animator->SetTrigger("flight");
    Sound::PlayOnceAt("sound/ui/win_reward_fly");
  }

  // The offset is taken off in the local space of the target's parent, so it follows the parent's
  // scale: under a parent scaled by 2, an offset of 10 in x moves the point 20 to the left in the
  // world.
  Vec3 LandingPoint(const SceneObject& place) const {
    const Vec3 point = place.transform.Position();
    const SceneObject* parent = place.Parent();
    if (slots_offset == Vec3() || !parent) return point;
    return parent->transform.PointToWorld(parent->transform.PointToLocal(point) - slots_offset);
  }

  // The way leads mostly up or down at first, mostly sideways in the end.
  void Sample(float t) override {
    // Halfway in time, at t = 0.5, x has covered a quarter of its way and y three quarters, which
    // bends the path.
    copy->transform.SetPosition({Lerp(src_pos.x, dst_pos.x, Ease(Easing::QuadraticEaseIn, t)),
                                 Lerp(src_pos.y, dst_pos.y, Ease(Easing::QuadraticEaseOut, t)),
                                 FlightDestination::DEPTH});
    scaled->transform.SetLocalScale(Lerp(src_scale, dst_scale, t));
  }

  ItemAmount reward;
  FlightDestination target;
  float target_scale;
  Vec3 slots_offset, dst_pos, dst_scale;
  Place scaled;  // its icon, or else the whole slot
  std::shared_ptr<HeldBackRewards> held_back;
};

// RewardFlightToAlphaTweenNode lets the slot jump up; at the top it is gone.
class RewardFlightToAlphaTweenNode final : public SlotFlight {
 public:
  RewardFlightToAlphaTweenNode(SceneObject& slot, float delay, float fly_distance)
      : SlotFlight(slot, delay), fly_distance(fly_distance) {}

  // The effect hangs under the copy, so it is removed while its parent still exists.
  void deinit() override {
    VFX::Remove(vfx);
    SlotFlight::deinit();
  }

 private:
  void Begin() override {
    const Place pictured = copy->Get<Image>() ? copy : copy["image"];
    // A picture that already has a fade keeps it with its own times. Otherwise one is added that
    // is through after 0.455 + 0.195 = 0.65 seconds.
    if (pictured->Get<Image>() && !pictured->Get<UIFadeOut>()) {
      auto& fade = pictured->Add<UIFadeOut>();
      fade.delay = 0.455f;
      fade.fade_out_time = 0.195f;
    }
    vfx = &VFX::Create("ui/jump_reward_vfx");
    vfx->manual = true;
    vfx->Owner().SetParent(copy.Get());
    vfx->pos(src_pos);
  }

  // Up to t = 0.2 the copy grows to 1.8, up to 0.6 it bounces back to its first scale, and then it
  // keeps that while it rises on. The 1.8 is absolute, not a factor: a copy of scale 1 is at 1.4
  // when t = 0.1.
  void Sample(float t) override {
    const Vec3 large = Vec3::One() * 1.8f;
    const float way = Ease(Easing::QuadraticEaseInOut, t);
    copy->transform.SetPosition({src_pos.x, src_pos.y + fly_distance * Clamp01(way), FlightDestination::DEPTH});
    Vec3 scale = src_scale;
    if (t < 0.2f)
      scale = Lerp(src_scale, large, Ease(Easing::QuadraticEaseInOut, t, 0.2f));
    else if (t < 0.6f)
      scale = Lerp(large, src_scale, Ease(Easing::BounceEaseOut, t - 0.2f, 0.4f));
    copy->transform.SetLocalScale(scale);
  }

  float fly_distance;
  Ref<VFX> vfx;
};

// Looks anew at each call, since windows may open and close between the steps of a script. Null
// means that no open window takes rewards.
IRewardsFlightTargetUI* TargetUIFind() {
  const auto windows = UI::FindAll<IRewardsFlightTargetUI>();
  return windows.empty() ? nullptr : windows.front();
}

// WaitForTargetWindow waits because a window that is open now may close before the flight begins, and open again.
NodePtr WaitForTargetWindow() {
  // This is decided when the script is built: with no window open at that time, the flight does
  // not wait for one.
  if (!TargetUIFind()) return MakeNode<builtin::nop>();
  return MakeNode<SysScript::DelegateWaitUntil>([] { return TargetUIFind() != nullptr; });
}

// Goes through the rewards and not the slots, so a reward without a slot is held back too, until
// the flight's end lets it go.
void NotifyTargets(const SettledItems& rewards, HeldBackRewards& held_back) {
  if (!TargetUIFind()) return;
  for (const ItemAmount& reward : rewards) {
    if (IRewardsFlightTarget* target = UIRewardUtils::GetUIFlightTarget(reward))
      held_back.Hold(*target, reward);
    else  // a level, for one, has no place for everything
      Log::Info("No UI reward flight target to notify, reward: " + std::to_string(reward.proto_id));
  }
}

// No window counts as ready, or a flight without one would not start.
bool TargetUIIsReady() {
  IRewardsFlightTargetUI* window = TargetUIFind();
  return !window || window->IsReadyForRewardTargetFlight();
}

void LetFly(const SettledItems& items) {
  VFX& vfx = VFX::Create("ui/booster_flight");
  vfx.manual = true;
  vfx.Owner().SetParent(UI::flight_reward.Get());
  vfx.Owner().transform.SetLocalPosition({});
  vfx.Owner().transform.SetLocalScale(Vec3::One());
  const std::vector<SceneObject*> slots = RewardSlots::Show(Place(vfx.Owner())["reward_layouts"], items);
  // The texts must be cleared before the script is built, because building it copies the slots as
  // they look then.
  for (const Place slot : slots) slot["counter_txt"].Write("");
  NodePtr flight = UIRewardUtils::BuildRewardsFlightScript(slots, items, {});
  // The layout is needed just until the copies exist. They hang under UI::flight_reward and not
  // under this effect, so it can go before they fly.
  VFX::Remove(Ref(&vfx));
  G::self->script_tasks->Add(Script::Seq(std::move(flight)));
}

}  // namespace

// Building has effects at once: the slots that will fly are copied and hidden here. The script
// then locks input, waits for the window, announces the rewards, waits until the window is ready
// and flies them in parallel.
NodePtr UIRewardUtils::BuildRewardsFlightScript(const std::vector<SceneObject*>& slots, const SettledItems& rewards,
                                                const Flight& flight) {
  // An empty sequence instead of null lets callers chain the result as usual.
  if (slots.empty()) return Script::Seq();
  const auto held_back = std::make_shared<HeldBackRewards>();
  auto flights = Script::ParalAll();
  // Slots beyond the rewards stay visible, and rewards beyond the slots get no flight.
  for (std::size_t i = 0; i < std::min(slots.size(), rewards.size()); ++i)
    flights->addChild(MakeNode<RewardFlightTweenNode>(*slots[i], rewards[i], i, flight, held_back));
  // Holds held_back by shared ownership, so the list is there whenever the script ends. The guard
  // runs this also when the script is stopped halfway; without it input would stay locked and
  // counters would keep rewards back.
  const auto end = [held_back] {
    UI::EnableInput(true);
    held_back->LetGo();
  };
  return Script::Seq(MakeNode<SysScript::DelegateExecOnce>([] { UI::EnableInput(false); }),
                     MakeNode<SysScript::DelegateGuard>(nullptr, end), WaitForTargetWindow(),
                     MakeNode<SysScript::WaitForTicks>(1),
                     MakeNode<SysScript::DelegateExecOnce>([=, notify = flight.notify_target] {
                       // The rewards are captured by value, as this runs when the caller's list
                       // may be gone.
                       if (notify) NotifyTargets(rewards, *held_back);
                     }),
                     MakeNode<SysScript::DelegateWaitUntil>(TargetUIIsReady), std::move(flights));
}

// Needs no target, so it neither locks input nor waits for a window. With a slot_delay of 0.1 and
// an additional_delay of 0.5, the third slot starts after 0.7 seconds. The slots are hidden at
// once here too.
NodePtr UIRewardUtils::BuildRewardsFlightToAlphaScript(const std::vector<SceneObject*>& slots, float additional_delay,
                                                       float slot_delay, float fly_distance) {
  auto flights = Script::ParalAll();
  for (std::size_t i = 0; i < slots.size(); ++i)
    flights->addChild(MakeNode<RewardFlightToAlphaTweenNode>(
        *slots[i], static_cast<float>(i) * slot_delay + additional_delay, fly_distance));
  return flights;
}

// A season's ticket has neither a picture nor a counter.
void UIFlightReward::Show(const SettledItems& items) {
  SettledItems seen = items;
  std::erase_if(seen,
                [](const ItemAmount& item) { return G::self->conf->Find<ProtoTicket>(item.proto_id) != nullptr; });
  if (seen.empty() || !G::self->script_tasks) return;  // games in tests may do without scripts
  // LetFly is put into a node, so the layout and the copies are made when the script runs and not
  // during this call. seen is captured by value for that reason.
  G::self->script_tasks->Add(Script::Seq(MakeNode<SysScript::DelegateExecOnce>([seen] { LetFly(seen); })));
}

}  // namespace game
