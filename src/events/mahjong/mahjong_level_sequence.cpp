/*
 * Plays the configured levels in turn and keeps all progress in the storage, so that a field can
 * be rebuilt from the saved index. The constructor, GetCurrentField and OnLevelComplete all lead
 * to CreateCurrentField, which does nothing while a field exists or once the sequence is over.
 * When a field reports that it is complete, the index moves on first and the field is swapped
 * after that, because the new field is chosen by the index.
 */
#include "events/mahjong/mahjong_level_sequence.h"

#include "common/l.h"
#include "core/collections.h"
#include "core/log.h"
#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/mahjong_level_storage.h"
#include "progression/inventory/available_items.h"
#include "records/events/mahjong_field.h"
#include "save/configs.h"

namespace game {

MahjongLevelSequence::MahjongLevelSequence(const ConfMahjongFieldSequence& config, Configs& conf,
                                           MahjongLevelSequenceStorage& state)
    : config(config), conf(conf), sequence_state(state) {
  for (const ConfMahjongFieldSequenceLevelSpec& level : config.levels) {
    const auto* const layout = conf.Find<ConfMahjongField>(level.id);
    // The index counts only the levels kept here: if the second of three has no layout, index 1
    // means the third, and its title says 2.
    if (layout && !layout->slots.empty()) levels.push_back(&level);
  }
  // With 3 levels left, a saved index of 5 sends a periodic sequence back to 0, while any other
  // simply counts as complete.
  if (IsPeriodic() && IsComplete()) Clear();  // an update has shortened it
  CreateCurrentField();
}

bool MahjongLevelSequence::IsComplete() const {
  return sequence_state.current_level_index >= levels.size();
}

bool MahjongLevelSequence::IsPeriodic() const {
  return config.periodic;
}

// Makes the field again after Clear, which leaves none. The reference is to the member, which
// changes with the level, so whoever wants to hold on to a level copies the pointer.
const std::shared_ptr<MahjongField>& MahjongLevelSequence::GetCurrentField() {
  CreateCurrentField();
  return current_field;
}

// Must not be called on a complete sequence: at() throws for an index past the end.
const ConfMahjongFieldSequenceLevelSpec& MahjongLevelSequence::GetCurrentFieldSpec() const {
  return *levels.at(sequence_state.current_level_index);
}

std::string MahjongLevelSequence::GetLevelTitle() const {
  if (IsPeriodic()) return L::T("Бонусный уровень");
  return L::T("Уровень {0}", {sequence_state.current_level_index + 1});
}

// The seed is drawn anew for a restored level, too: its tiles stay, but it will be shuffled in another way.
void MahjongLevelSequence::CreateCurrentField() {
  if (current_field || IsComplete()) return;
  const ConfMahjongFieldSequenceLevelSpec& spec = GetCurrentFieldSpec();
  const auto& layout = conf.Get<ConfMahjongField>(spec.id);
  current_field = std::make_shared<MahjongField>(conf, layout, sequence_state, GetLevelTitle(), spec.reward);
  current_field->is_bonus_level = IsPeriodic();
  sequence_state.current_level_rseed = RandomValue(layout.rseeds);
  current_field->CreateTiles();
  completion = current_field->OnLevelComplete.Subscribe([this](bool) { OnLevelComplete(); });
}

void MahjongLevelSequence::OnLevelComplete() {
  sequence_state.current_level_has_suits = false;
  ++sequence_state.current_level_index;
  if (IsComplete()) sequence_state.current_level_index = IsPeriodic() ? 0 : std::uint32_t(levels.size());
  // The old field has to go first, as CreateCurrentField returns early while there is one.
  DestroyCurrentField();
  CreateCurrentField();
}

void MahjongLevelSequence::DestroyCurrentField() {
  if (!current_field) return;
  completion.Leave();
  current_field->ResetTiles();
  current_field.reset();
}

void MahjongLevelSequence::Clear() {
  sequence_state.current_level_has_suits = false;
  sequence_state.current_level_index = sequence_state.current_level_rseed = 0;
  DestroyCurrentField();
}

SettledItems MahjongLevelSequence::GetTileReward(std::int32_t position) const {
  if (position >= 0 && std::size_t(position) < config.tile_rewards.size())
    return SeparateAvailableItems(config.tile_rewards[std::size_t(position)].reward);
  Log::Error("No bonus reward in ConfMahjongFieldSequence: " + std::to_string(config.id) +
             " index: " + std::to_string(position));
  return {};
}

}  // namespace game
