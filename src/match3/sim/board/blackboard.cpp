/*
 * Keeps shared notes about a running board up to date and clears them at its end. Two
 * subscriptions, made on construction, drive it: damage takes rocket targets away, and a new turn
 * forgets passages through portals. The rest is set and asked for by callers, with ring settings
 * searched by field and zone and animations counted by booster id.
 */
#include "match3/sim/board/blackboard.h"

#include <algorithm>

#include "match3/sim/sim.h"

namespace game {

M3Blackboard::M3Blackboard(M3Sim& m3) : m3(&m3) {
  // The handlers hold this, so the object must stay where it is while it is subscribed.
  on_event = m3.OnEvent.Subscribe([this](M3Event event) { OnEvent(event); });
  on_damage = m3.OnDamage.Subscribe([this](M3Chip* chip, M3DamageType, std::uint32_t) { OnDamageChip(chip); });
}

void M3Blackboard::Destroy() {
  // A second call finds m3 null and leaves no subscription twice. The resets below simply run
  // again.
  if (m3) {
    on_event.Leave();
    on_damage.Leave();
    m3 = nullptr;
  }
  ResetHistoryOfPassageThroughPortals();
  ResetDefaultRocketTargets();
  ResetDefaultFoamTarget();
  ResetDefaultHoneyTarget();
  ResetListFieldsWithRandomRingInBox();
  last_turns_num_with_haptics_block_damage = -1;
}

void M3Blackboard::OnDamageChip(const M3Chip* chip) {
  // Targets are matched by position, so damage to whichever chip stands there now removes the
  // target.
  if (chip) def_rocket_targets.Remove(chip->pos());
}

void M3Blackboard::OnEvent(M3Event event) {
  if (event == M3Event::NewTurn) ResetHistoryOfPassageThroughPortals();
}

void M3Blackboard::SetDefaultRocketTargets(const M3ConfLevelSpecifics& s) {
  // Numbers are read in pairs, and an odd one at the end is dropped. Writing i + 1 < size rather
  // than size - 1 keeps an empty list from wrapping around.
  for (std::size_t i = 0; i + 1 < s.sparams.size(); i += 2)
    def_rocket_targets.push_back({s.sparams[i], s.sparams[i + 1]});
}

void M3Blackboard::SetRandomRingInBox(const M3ConfLevelSpecifics& s) {
  if (s.sparams.size() < 4) return;
  // Only 1 in the third place allows rings; other values forbid them.
  fields_with_random_ring_in_box.push_back({s.sparams[0], s.sparams[1], s.sparams[2] == 1, s.sparams[3]});
}

M3RandomRingInBox M3Blackboard::FindRandomRingInBox(std::int32_t field_index, std::int32_t zone_index) const {
  // The first match wins, so a later record for the same field and zone has no effect.
  for (const M3RandomRingInBox& setting : fields_with_random_ring_in_box)
    if (setting.field_index == field_index && setting.zone_index == zone_index) return setting;
  // The default allows rings with amount 0, which is what a zone without a record gets.
  return {};
}

bool M3Blackboard::CanSetRandomRingInBox(std::int32_t field_index, std::int32_t zone_index) const {
  const M3RandomRingInBox setting = FindRandomRingInBox(field_index, zone_index);
  // An amount of 0 still passes; a negative one forbids rings.
  return setting.can_set_random_ring && setting.amount_random_ring >= 0;
}

std::int32_t M3Blackboard::GetAmountRandomRingInBox(std::int32_t field_index, std::int32_t zone_index) const {
  const M3RandomRingInBox setting = FindRandomRingInBox(field_index, zone_index);
  return setting.can_set_random_ring ? setting.amount_random_ring : -1;
}

void M3Blackboard::ConcurrentlyAnimatedBoostersAdd(std::uint32_t booster_id) {
  ++concurrently_animated_boosters[booster_id];
}

void M3Blackboard::ConcurrentlyAnimatedBoostersRemove(std::uint32_t booster_id) {
  const auto running = concurrently_animated_boosters.find(booster_id);
  // A removal without a matching add is ignored, so counts do not go below zero and cannot distort
  // the total.
  if (running != concurrently_animated_boosters.end() && running->second > 0) --running->second;
}

std::int32_t M3Blackboard::ConcurrentlyAnimatedBoostersGetCount(std::uint32_t booster_id) const {
  const auto running = concurrently_animated_boosters.find(booster_id);
  return running != concurrently_animated_boosters.end() ? running->second : 0;
}

std::int32_t M3Blackboard::ConcurrentlyAnimatedBoostersGetTotalCount() const {
  std::int32_t total = 0;
  for (const auto& [id, count] : concurrently_animated_boosters) total += count;
  return total;
}

}  // namespace game
