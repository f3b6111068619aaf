// The base of the gameplays that count match-3 levels: they follow one level at a time, and hear how it went if it
// belongs to them.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "match3/mode/game_mode_m3.h"
#include "minievents/mesa_base.h"

namespace game {

class MesaGameplayM3 : public IMesaGameplayM3Attachable {
 public:
  explicit MesaGameplayM3(MesaBase& mesa) : mesa(mesa) {}

  void AttachToM3Meta(GameModeM3& m3) override;
  void DetachFromM3Meta(GameModeM3& m3) override;
  void Dispose() override;
  bool IsInSession() const override { return m3_meta != nullptr; }
  std::int32_t CountGifts() const override { return std::int32_t(mesa.conf.milestones.size()); }

  MesaBase& mesa;

 protected:
  virtual void OnSessionStart(const M3GameSession& session) = 0;
  virtual void TrackVictory() = 0;
  virtual void TrackLoss() = 0;

  // FindSequences leaves out sequences that an update has taken away. It throws if none is left, for then there is
  // nothing to play.
  std::vector<LevelSequence*> FindSequences(const std::vector<std::uint32_t>& ids) const;
  // HasNextLevel matters to the gameplays on the story's levels: the player must have one to play, and it must count.
  bool HasNextLevel(const std::vector<LevelSequence*>& counted) const;

 private:
  void OnM3MetaEvent(const GameModeM3::EventData& event);

  GameModeM3* m3_meta = nullptr;  // while a level is played
  Subscription m3_events;
};

}  // namespace game
