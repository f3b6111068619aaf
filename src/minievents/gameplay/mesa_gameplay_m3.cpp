#include "minievents/gameplay/mesa_gameplay_m3.h"

#include <algorithm>

#include "competitions/tournaments/tmnt_helper.h"
#include "match3/flow/level_sequence.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "records/match3/sequences.h"
#include "save/configs.h"

namespace game {

void MesaGameplayM3::AttachToM3Meta(GameModeM3& m3) {
  m3_meta = &m3;
  m3_events = m3.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) { OnM3MetaEvent(event); });
}

void MesaGameplayM3::DetachFromM3Meta(GameModeM3&) {
  MesaGameplayM3::Dispose();  // what follows more than levels goes on
}

void MesaGameplayM3::Dispose() {
  m3_events = {};
  m3_meta = nullptr;
}

void MesaGameplayM3::OnM3MetaEvent(const GameModeM3::EventData& event) {
  const M3GameSession* const session = m3_meta ? m3_meta->current_game : nullptr;
  const LevelSequence* const sequence = session ? session->GetLevelSequence() : nullptr;
  if (!sequence || !IsLevelSequenceRelevant(sequence->id)) return;
  if (event.e == GameModeM3::Event::SessionStart) OnSessionStart(*session);
  if (event.e != GameModeM3::Event::SessionEnd) return;
  if (event.arg == GameModeM3::ARG_SESSION_WON)
    TrackVictory();
  else
    TrackLoss();
}

std::vector<LevelSequence*> MesaGameplayM3::FindSequences(const std::vector<std::uint32_t>& ids) const {
  std::vector<LevelSequence*> found;
  for (const std::uint32_t id : ids)
    if (mesa.hub.configs.Find<ProtoLevelSequence>(id)) found.push_back(&mesa.hub.levels.GetSequenceById(id));
  if (found.empty()) throw Error("A mini-event has no levels: " + mesa.conf.strid);
  return found;
}

bool MesaGameplayM3::HasNextLevel(const std::vector<LevelSequence*>& counted) const {
  return UITmntHelper::GetMainOrChampsSequence(mesa.hub.tmnt_hub, mesa.hub.levels) &&
         std::ranges::any_of(counted, [](LevelSequence* sequence) { return !sequence->IsComplete(); });
}

}  // namespace game
