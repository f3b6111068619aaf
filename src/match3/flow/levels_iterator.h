// Iterators that say which entry of a sequence stands at which place.
#pragma once

#include <cstdint>

#include "records/match3/sequences.h"

namespace game {

class ILevelsIterator {
 public:
  virtual ~ILevelsIterator() = default;
  virtual void Init(const ProtoLevelSequence& conf) = 0;
  virtual std::int32_t GetCount() = 0;
  virtual const ConfM3LevelSequenceEntry& GetAt(std::int32_t index) = 0;
};

// IEditableLevelsIterator has a length that the maker can change while the game runs.
class IEditableLevelsIterator {
 public:
  virtual void SetCount(std::int32_t count) = 0;

 protected:
  ~IEditableLevelsIterator() = default;
};

// The entries in their order, as far as the sequence's script has unlocked them.
class DefaultLevelsIterator final : public ILevelsIterator {
 public:
  void Init(const ProtoLevelSequence& sequence) override { conf = &sequence; }
  std::int32_t GetCount() override;                                    // asks the script once a frame
  const ConfM3LevelSequenceEntry& GetAt(std::int32_t index) override;  // past the end: the last

 private:
  const ProtoLevelSequence* conf = nullptr;
  std::int32_t last_known_count = -1;
  std::int32_t last_known_count_frame = -1;
};

}  // namespace game
