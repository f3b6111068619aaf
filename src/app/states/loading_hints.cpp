#include "app/states/loading_hints.h"

#include <algorithm>

#include "records/match3/levels.h"

namespace game {

const ConfLoadingScreenHint* LoadingScreenHintsManager::GetRelevantHint(const M3ConfLevel* level) {
  RefreshHints(level);
  if (available_hints.empty()) return nullptr;
  if (current_index >= available_hints.size()) current_index = 0;
  return available_hints[current_index++];
}

void LoadingScreenHintsManager::RefreshHints(const M3ConfLevel* level) {
  const auto add = [this](const auto& may_show) {
    for (const ConfLoadingScreenHint& hint : conf.hints)
      if (may_show(hint)) available_hints.push_back(&hint);
  };
  available_hints.clear();
  if (level)
    add([level](const ConfLoadingScreenHint& hint) {
      return std::ranges::any_of(level->tutorial,
                                 [&](const auto& preset) { return preset.proto_id == hint.related_tutorial; });
    });
  if (available_hints.empty()) add([this](const ConfLoadingScreenHint& hint) { return IsUnlocked(hint); });
}

bool LoadingScreenHintsManager::IsUnlocked(const ConfLoadingScreenHint& hint) const {
  return hint.related_tutorial == 0 || hint.allow_before_tutorial || is_tutorial_complete(hint.related_tutorial);
}

}  // namespace game
