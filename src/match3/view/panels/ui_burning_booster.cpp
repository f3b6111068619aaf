/*
 * Picks the picture inside a given effect, waits half a second and moves the effect to the target
 * that takes the reward. Open() prepares the effect and starts the FlyBurningBooster() coroutine,
 * which queues a script in G::self->script_tasks: the tween node, then hiding, the landing burst
 * and the removal. The effect may go at any point, so each stage holds it by Ref and looks again
 * before touching it.
 */
#include "match3/view/panels/ui_burning_booster.h"

#include <algorithm>
#include <cmath>

#include "assets/resource_sprites.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "progression/inventory/inventory.h"
#include "records/match3/boosters.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

// Ties a child of the effect's container to the two ids, plain and burning, that share its
// picture.
struct BurningArt {
  const char* child;
  EnumStock booster, burning;
};
constexpr BurningArt BURNING_ART[] = {
    {"seal", EnumStock::M3_BOOSTER_HAMMER, EnumStock::M3_BOOSTER_BURNING_HAMMER},
    {"pen", EnumStock::M3_BOOSTER_SLEDGEHAMMER, EnumStock::M3_BOOSTER_BURNING_SLEDGEHAMMER},
    {"glove", EnumStock::M3_BOOSTER_GLOVE, EnumStock::M3_BOOSTER_BURNING_GLOVE},
};

// ShowIcon is for a booster without art of its own. The effect is used again, so its art is left as it is.
void ShowIcon(Place container, const std::string& icon) {
  constexpr const char* OTHER = "other";
  Place other = container.Find(OTHER);
  // The extra child is cloned from the first art once, and later calls find it by name. An empty
  // icon hides it, which matters when a used effect now shows a booster with its own art.
  if (!other) {
    other = container[BURNING_ART[0].child]->Clone(container);
    other->SetName(OTHER);
  }
  other.Show(!icon.empty());
  if (!icon.empty()) other.As<SpriteRenderer>().sprite = FindSpriteFromResource(icon);
}

void ShowLandingOf(SceneObject& flown) {
  VFX& burst = VFX::Create("effects/m3/boosters/burning_booster_landing_explode_vfx");
  // The burst becomes a sibling of the flown effect, so the local position means the same for
  // both, and removing the effect doesn't take the burst along.
  burst.Owner().SetParent(flown.Parent(), Keep::Local);
  burst.Placement().SetLocalPosition(flown.transform.LocalPosition());
}

// The board may close at any moment of it, and takes the effect along.
Task<void> FlyBurningBooster(Ref<VFX> vfx, std::uint32_t booster_id) {
  co_await Seconds{0.5f};
  if (!vfx || vfx->dead) co_return;
  // Wraps an action so that it runs once and only if the effect is still alive by then. The check
  // is repeated in each step because the script runs over many frames.
  const auto step = [vfx](void (*act)(VFX&)) {
    return std::make_unique<SysScript::DelegateExecOnce>([vfx, act] {
      if (vfx && !vfx->dead) act(*vfx);
    });
  };
  // The order matters: the burst reads its parent and position from the effect, so the effect is
  // only hidden at first and removed last.
  G::self->script_tasks->Add(Script::Seq(std::make_unique<BurningBoosterTweenNode>(vfx->Owner(), booster_id),
                                         step([](VFX& show) { show.Owner().SetActive(false); }),
                                         step([](VFX& show) { ShowLandingOf(show.Owner()); }),
                                         step([](VFX& show) { VFX::Remove(&show); })));
}

}  // namespace

void UIBurningBooster::Open(VFX& vfx, const M3ConfBooster& conf, std::uint32_t /*amount*/) {
  vfx.Owner().SetActive(true);
  const Place container = Place(vfx.Owner())["booster_container"];
  const auto id = EnumStock(conf.id);
  const auto is_shown = [id](const BurningArt& art) { return id == art.booster || id == art.burning; };
  for (const BurningArt& art : BURNING_ART) container[art.child].Show(is_shown(art));
  ShowIcon(container, std::ranges::any_of(BURNING_ART, is_shown) ? "" : conf.showcase_icon);
  FlyBurningBooster(&vfx, conf.id).Forget();
}

BurningBoosterTweenNode::BurningBoosterTweenNode(SceneObject& slot, std::uint32_t booster_id)
    : slot(&slot), reward(IInventory::MakeItem(booster_id, 1)) {}

void BurningBoosterTweenNode::init() {
  timer = 0;
  IRewardsFlightTarget* target = slot ? UIRewardUtils::GetUIFlightTarget(reward) : nullptr;
  if (!target) {
    // Clearing slot is the signal for execute() to succeed at once, so the steps after the flight
    // still run and remove the effect.
    slot = nullptr;
    return;
  }
  src_pos = slot->transform.Position();
  dst_pos = target->GetRewardTransform()->transform.Position();
  Sound::PlayOnceAt("sound/ui/win_reward_fly");
}

BHS BurningBoosterTweenNode::execute() {
  if (!slot) return BHS::SUCCESS;
  timer += Scenes::Get().clock.delta;
  // The cube makes the flight start slowly and speed up: after 0.35 of 0.7 seconds t is 0.5 and
  // eased is 0.125, an eighth of the way. The min() caps t at 1, so a long frame can't carry the
  // effect past its target.
  const float t = std::min(timer / FlightTweenDuration, 1.0f), eased = t * t * t;
  slot->transform.SetPosition({std::lerp(src_pos.x, dst_pos.x, eased), std::lerp(src_pos.y, dst_pos.y, eased), 0});
  return t < 1 ? BHS::RUNNING : BHS::SUCCESS;
}

}  // namespace game
