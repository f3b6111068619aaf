#include "match3/sim/rules/damage_channel.h"

#include <algorithm>

#include "engine/motion/tween.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/specifics/specifics.h"
#include "match3/view/motion/chip_springs.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "services/haptics.h"
#include "ui/motion/vfx.h"

namespace game {
namespace {

// Replays on the window what an explosion did on the board.
class DamageReplay {
 public:
  DamageReplay(UIM3& ui, bool allowed_haptics) : ui(ui), allowed_haptics(allowed_haptics) {}

  bool ApplyEvent(const M3DamageEvent& e);  // false for one that another script waits for

 private:
  struct Springs {
    const SpringParams& left;
    const SpringParams& right;
  };
  void ReactionChipFromExplosion(M3Pos pos, M3Pos source);
  void ReactionChipFromExplosionNext(M3Pos pos, M3Pos source);
  void Push(UIChip& chip, M3Pos pos, M3Pos source, Springs springs);
  VFX& ShowVFX(const std::string& path, M3Pos pos);
  void CreateWave(const M3DamageEvent& e);
  void StopWave(const M3DamageEvent& e);

  UIM3& ui;
  const bool allowed_haptics;
  std::uint32_t damaged_chips = 0;
};

bool DamageReplay::ApplyEvent(const M3DamageEvent& e) {
  const M3Pos p = e.pos;
  switch (e.type) {
    case M3EventType::HorizontalDamage:
      ReactionChipFromExplosion(p, e.source_pos);
      ReactionChipFromExplosionNext(p.to_above(), p);
      ReactionChipFromExplosionNext(p.to_below(), p);
      return true;
    case M3EventType::VerticalDamage:
      ReactionChipFromExplosion(p, e.source_pos);
      ReactionChipFromExplosionNext(p.to_left(), p);
      ReactionChipFromExplosionNext(p.to_right(), p);
      return true;
    case M3EventType::Damage: ReactionChipFromExplosion(p, e.source_pos); return true;
    case M3EventType::BlastWave: ReactionChipFromExplosionNext(p, e.source_pos); return true;
    case M3EventType::HighlightCell: ui.HighlightCell(p); return true;
    case M3EventType::CreateWave: CreateWave(e); return true;
    case M3EventType::StopWave: StopWave(e); return true;
    case M3EventType::ShowVFX: ShowVFX(e.param_str, p); return true;
    default: return false;
  }
}

void DamageReplay::ReactionChipFromExplosion(M3Pos pos, M3Pos source) {
  UIChip* chip = pos == source ? nullptr : ui.FindChip(pos);
  if (!chip || !chip->m3_chip) return;
  if (++damaged_chips % 3 == 0 && allowed_haptics && ui.attached_to_model)
    Haptics::Vibrate(EnumVibration::M3ChipDamage);
  if (!chip->m3_chip->conf->is_still)
    Push(*chip, pos, source, {ChipSprings::spring_explosion__left, ChipSprings::spring_explosion__right});
}

void DamageReplay::ReactionChipFromExplosionNext(M3Pos pos, M3Pos source) {
  UIChip* chip = ui.FindChip(pos);
  if (chip && chip->m3_chip && chip->m3_chip->is_idle() && !chip->m3_chip->conf->is_still)
    Push(*chip, pos, source, {ChipSprings::spring_explosion_next__left, ChipSprings::spring_explosion_next__right});
}

// Push moves the chip away from the source. The springs' y grows upwards, the board's downwards.
void DamageReplay::Push(UIChip& chip, M3Pos pos, M3Pos source, Springs springs) {
  if (pos.x != source.x) ui.springs.AddUniqueOffsetX(chip.Owner(), pos.x < source.x ? springs.left : springs.right);
  if (pos.y != source.y) ui.springs.AddUniqueOffsetY(chip.Owner(), pos.y > source.y ? springs.left : springs.right);
}

VFX& DamageReplay::ShowVFX(const std::string& path, M3Pos pos) {
  VFX& vfx = VFX::Create(path);
  SceneObject& object = vfx.Owner();
  object.SetActive(true);
  object.SetParent(ui.items_holder.Get());
  object.transform.SetLocalScale(Vec3::One());
  object.transform.SetLocalPosition(ui.M3ToUIPos(pos));
  return vfx;
}

void DamageReplay::CreateWave(const M3DamageEvent& e) {
  constexpr float LENGTH = 25;  // cells, well beyond the board
  if (e.pos == e.source_pos) return;
  const bool is_left = e.pos.x < e.source_pos.x || e.pos.y < e.source_pos.y;
  const bool is_umbrella = e.m3_chip && M3Specifics::IsUmbrella(e.m3_chip->type());
  VFX& vfx = ShowVFX(is_umbrella ? "effects/m3/umbrellas_vfx/" + KindName(e.m3_chip->type()) + "_projectile_vfx"
                     : is_left   ? "effects/m3/line_rocket_left_projectile_vfx"
                                 : "effects/m3/line_rocket_right_projectile_vfx",
                     e.source_pos);
  Transform& place = vfx.Owner().transform;
  if (is_umbrella && !is_left) {
    const Vec3 scale = place.LocalScale();
    place.SetLocalScale({-scale.x, scale.y, scale.z});
  }
  vfx.tag_id = e.mark;
  const M3Pos step = e.pos - e.source_pos;
  const Vec3 target = ui.M3ToUIPos(float(e.pos.x) + LENGTH * float(step.x), float(e.pos.y) + LENGTH * float(step.y));
  Tweens::Get().MoveLocalTo(vfx.Owner(), target, LENGTH * e.speed, {.easing = Easing::Linear});
  if (step.y != 0) place.SetLocalEuler({0, 0, -90});
  if (vfx.anim) vfx.anim->SetInteger("life", 1);
}

void DamageReplay::StopWave(const M3DamageEvent& e) {
  VFX* vfx = VFX::FindAnyByTag(e.mark);
  if (!vfx) return;
  Tweens::Get().StopAllOn(vfx->Owner());
  if (vfx->anim) vfx->anim->SetTrigger("damage");
  ShowVFX("effects/m3/hvbomb_projectile_explode_vfx", e.pos);
}

// M3UISyncDamageChan replays in every frame what the board's ticks wrote.
Wait<> Script_M3UISyncDamageChan(UIM3& ui, M3DamageChannel& chan, bool allowed_haptics) {
  DamageReplay replay(ui, allowed_haptics);
  for (;; co_await NextTick{})
    while (!chan.empty()) {
      const M3DamageEvent event = chan.front();
      const bool is_end = event.type == M3EventType::DestroyChannel;
      if (!is_end && !replay.ApplyEvent(event)) break;
      chan.erase(chan.begin());
      if (is_end) co_return;
    }
}

Wait<M3DamageEvent> Script_M3UIWaitChanEvent(M3EventType type, M3DamageChannel& chan) {
  for (;; co_await NextTick{}) {
    const auto found =
        std::find_if(chan.begin(), chan.end(), [&](const M3DamageEvent& event) { return event.type == type; });
    if (found == chan.end()) continue;
    M3DamageEvent event = std::move(*found);
    chan.erase(found);
    co_return event;
  }
}

}  // namespace

const NativeList& DamageChannelNatives() {
  static const NativeList natives{
      Fn("M3UIWaitChanEvent", Script_M3UIWaitChanEvent, {"type", "chan"}),
      Fn("M3UISyncDamageChan", Script_M3UISyncDamageChan, {"ui", "chan", "allowed_haptics"}, false),
  };
  return natives;
}

}  // namespace game
