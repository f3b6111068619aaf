// The gameplay of a mini-event: what its progress means, and what a won or lost level does to it.
#pragma once

#include <cstdint>

#include "match3/sim/board/attachment.h"

namespace game {

struct DataMesaState;

class IMesaGameplay {
 public:
  virtual ~IMesaGameplay() = default;

  virtual std::int32_t GetProgressMax() const = 0;
  virtual std::int32_t GetProgressCurrent() const = 0;
  virtual std::int32_t CountGifts() const = 0;  // on the way; queued events name them by their index
  virtual void Reset() = 0;                     // at every start of the mini-event
  virtual void PurchaseLives() {}
  virtual void Save(DataMesaState& row) const = 0;  // into the mini-event's row
  virtual void Load(const DataMesaState& row) = 0;
  virtual void Tick() {}
  virtual void Dispose() {}
  virtual bool IsInSession() const { return false; }  // one of its levels is being played
  virtual bool IsAvailable() const { return true; }   // has something to play
  virtual void OnTutorialStart() {}
};

// A gameplay that counts match-3 levels.
class IMesaGameplayM3Attachable : public IMesaGameplay, public IM3MetaAttachment {
 public:
  virtual bool IsLevelSequenceRelevant(std::uint32_t sequence_id) const = 0;
};

}  // namespace game
