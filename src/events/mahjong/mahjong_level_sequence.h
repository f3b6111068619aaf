// MahjongLevelSequence walks the levels of a mahjong event. The next level is dealt as soon as one is complete, so the
// save never holds a level that is over.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/event.h"

namespace game {

class Configs;
class MahjongField;
class MahjongLevelSequenceStorage;
struct ConfMahjongFieldSequence;
struct ConfMahjongFieldSequenceLevelSpec;

class MahjongLevelSequence {
 public:
  MahjongLevelSequence(const ConfMahjongFieldSequence& config, Configs& conf, MahjongLevelSequenceStorage& state);

  // GetCurrentField returns null when all levels are done. Windows that show a level share it: the sequence lets it go
  // when it is complete.
  const std::shared_ptr<MahjongField>& GetCurrentField();
  bool IsComplete() const;
  bool IsPeriodic() const;
  SettledItems GetTileReward(std::int32_t position) const;
  void Clear();  // begins again at the first level

 private:
  const ConfMahjongFieldSequenceLevelSpec& GetCurrentFieldSpec() const;
  std::string GetLevelTitle() const;
  void CreateCurrentField();
  void DestroyCurrentField();
  void OnLevelComplete();

  const ConfMahjongFieldSequence& config;
  std::vector<const ConfMahjongFieldSequenceLevelSpec*> levels;  // without those that are gone or have no tiles
  Configs& conf;
  MahjongLevelSequenceStorage& sequence_state;
  std::shared_ptr<MahjongField> current_field;
  Subscription completion;
};

}  // namespace game
