/*
 * Takes its progress from the current level of one chosen LevelSequence, which keeps the count
 * itself, and its lives from the inventory. Changes to both come in through two subscriptions and
 * go out as UI events, and a level gained also goes to the funnel and the milestones. Tick drives
 * the retries: when lives run out it sets the level back to the start and begins a cooldown, and
 * once that has passed it refills them. PurchaseLives refills them earlier for money.
 */
#include "minievents/gameplay/mesa_gameplay_m3_sequence.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "records/analytics/progress_events.h"

namespace game {

MesaGameplayM3Sequence::MesaGameplayM3Sequence(MesaBase& mesa, const ConfMesaGameplayM3Sequence& conf)
    : MesaGameplayM3(mesa), conf(conf) {
  std::vector<std::uint32_t> ids{conf.level_sequence};
  for (const ConfMesaLevelSequence& further : conf.level_sequence_by_min_level) ids.push_back(further.level_sequence);
  level_sequences = FindSequences(ids);
  inventory_events = inventory().GetEventsHandler().OnEvent.Subscribe(
      [this](const EventsSystem<InventoryEvent>::Payload& payload) { OnInventoryEvent(payload.e); });
  FollowLevelSequence();
}

void MesaGameplayM3Sequence::FollowLevelSequence() {
  // Assigning the new subscription replaces the old one, so level changes are heard from the
  // chosen sequence only. This has to run again after the index changes.
  level_changes = level_sequence().OnLevelChange.Subscribe(
      [this](std::int32_t prev, std::int32_t cur) { OnLevelChange(prev, cur); });
}

void MesaGameplayM3Sequence::SetLevelSequence(std::uint32_t id) {
  // An unknown id or a sequence without levels leaves the index as it was.
  for (std::size_t i = 0; i < level_sequences.size(); ++i)
    if (level_sequences[i]->id == id && level_sequences[i]->GetLevelsCount() > 0) level_sequence_index = i;
  FollowLevelSequence();
}

bool MesaGameplayM3Sequence::IsLevelSequenceRelevant(std::uint32_t sequence_id) const {
  return level_sequence().id == sequence_id;
}

std::int32_t MesaGameplayM3Sequence::GetProgressMax() const {
  return level_sequence().GetLevelsCount();
}
std::int32_t MesaGameplayM3Sequence::GetProgressCurrent() const {
  return level_sequence().GetCurrentLevelIndex();
}

// Levels take the lives that their own sequence names.
std::uint32_t MesaGameplayM3Sequence::GetLivesItem() const {
  return std::uint32_t(level_sequence().conf->lives_currency);
}

std::int64_t MesaGameplayM3Sequence::GetLivesCurrent() const {
  return inventory().GetTotalAmount(GetLivesItem());
}

std::uint32_t MesaGameplayM3Sequence::GetCooldownLeft() const {
  const std::uint32_t now = mesa.GetCurrentTime();
  return retry_stamp > now ? retry_stamp - now : 0;
}

ItemAmount MesaGameplayM3Sequence::GetCooldownSkipCost() const {
  return IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), conf.retry_cooldown_skip_cost);
}

void MesaGameplayM3Sequence::ResetProgress() {
  level_sequence().SetCurrentLevelIndex(0);
}

void MesaGameplayM3Sequence::RestoreMaxLives() {
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEventMesa<EventMesaReset>(mesa),
                                   [this] { inventory().SetTotalAmount(GetLivesItem(), GetLivesMax()); });
}

void MesaGameplayM3Sequence::Reset() {
  retry_stamp = 0;
  ResetProgress();
  RestoreMaxLives();
}

void MesaGameplayM3Sequence::PurchaseLives() {
  auto event = GameAnalytics::MakeEventMesa<EventMesaPurchaseResource>(mesa);
  event.resource_id = std::uint32_t(EnumStock::MONEY);
  GameAnalytics::EventBegin(event);
  // The stamp isn't touched here: the next Tick clears it when it finds lives.
  if (inventory().Spend(GetCooldownSkipCost())) inventory().SetTotalAmount(GetLivesItem(), GetLivesMax());
  GameAnalytics::EventCommit();
}

void MesaGameplayM3Sequence::Tick() {
  const std::uint32_t now = mesa.GetCurrentTime();
  if (GetLivesCurrent() > 0) {
    retry_stamp = 0;
  } else if (retry_stamp == 0) {
    retry_stamp = now + conf.retry_cooldown;
    ResetProgress();
  } else if (retry_stamp < now) {
    Reset();
  } else {
    // With a cooldown of 600 and a stamp of 10600, a clock set back to 8000 would mean a wait of
    // 2600; the stamp becomes 8600 and the wait 600 again.
    retry_stamp = std::min(retry_stamp, now + conf.retry_cooldown);  // the clock may have been set back
  }
}

void MesaGameplayM3Sequence::OnInventoryEvent(const InventoryEvent& event) {
  if (event.proto_id != GetLivesItem() || !mesa.IsActive()) return;
  const std::int64_t now = GetLivesCurrent();
  // The inventory already holds the new count, so the old one is worked out backwards: 1 spent
  // with 2 left gives 3, and 3 added to make 5 gives 2.
  const std::int64_t was = event.op == InventoryOp::Spent ? now + event.amount : now - event.amount;
  mesa.hub.ui_events.AddStacking(std::make_shared<MesaUIEventM3LivesChanged>(mesa, was, now));
}

void MesaGameplayM3Sequence::OnLevelChange(std::int32_t prev, std::int32_t cur) {
  if (!mesa.IsActive()) return;
  mesa.hub.ui_events.Add<MesaUIEventProgressChanged>(mesa, prev, cur);
  // A move back, as from ResetProgress, is shown to the player but completes no stage and reaches
  // no milestone.
  if (cur < prev) return;
  mesa.funnel.Track(EnumMesaFunnelEvent::StageComplete, cur);
  mesa.ReachMilestones(cur);
}

void MesaGameplayM3Sequence::OnSessionStart(const M3GameSession& session) {
  mesa.funnel.Track(EnumMesaFunnelEvent::StageReached, std::int32_t(session.level_number));
}

void MesaGameplayM3Sequence::Save(DataMesaState& row) const {
  row.cooldown_stamp = retry_stamp;
  // The id is kept and not the place in the list, which may shift when the settings change. The
  // current level isn't written here, as the sequence holds it.
  row.level_sequence_id = level_sequence().id;
}

void MesaGameplayM3Sequence::Load(const DataMesaState& row) {
  retry_stamp = row.cooldown_stamp;
  SetLevelSequence(row.level_sequence_id);
}

void MesaGameplayM3Sequence::Dispose() {
  inventory_events = {};
  level_changes = {};
  MesaGameplayM3::Dispose();
}

}  // namespace game
