/*
 * Keeps one of prefab_options on show and follows DecorState. Select settles the index, then
 * Refresh runs the base class's Display, which comes back to GetSelectedDecorPrefab for the path.
 */
#include "world/decor/decor_placeholder.h"

#include <exception>

#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "world/decor/decor_state.h"

namespace game {

void DecorPlaceholder::WakeUp() {
  Select(GetSavedItemId(), false);
  // Waking again selects the saved option anew but does not subscribe twice.
  if (selection_event_subscription) return;
  selection_event_subscription =
      DecorState::OnSelectionChanged.Subscribe(std::bind_front(&DecorPlaceholder::OnStateChanged, this));
}

std::int32_t DecorPlaceholder::GetSavedItemId() const {
  return DecorState::GetSelectedItemId(id);
}

void DecorPlaceholder::OnStateChanged(std::uint32_t affected_id, std::int32_t new_option_id, bool animated) {
  if (affected_id == id && !IsGone()) Select(new_option_id, animated);
}

void DecorPlaceholder::Select(std::int32_t decor_id, bool animated) {
  // With three options, 3 and -1 both become 0.
  if (decor_id < 0 || decor_id >= std::ssize(prefab_options)) decor_id = 0;
  // The option already chosen is displayed again only for its animation, or when nothing but the
  // dummy stands there.
  if (decor_id == attached_decor_id && !IsEmpty(runtime_displayed_go.Get()) && !animated) return;
  attached_decor_id = decor_id;
  try {
    Refresh(animated);
  } catch (const std::exception& error) {
    std::throw_with_nested(
        Error(Format("Exception when tried to display 'placeholder {0}': {1}", {Owner().Path(), error.what()})));
  }
}

std::string DecorPlaceholder::GetSelectedDecorPrefab() {
  // A background load can ask before Select has run; it gets the first option.
  if (!HasSelectedDecor()) attached_decor_id = 0;
  ValidatePrefabPaths();
  const std::string& prefab = prefab_options.at(std::size_t(attached_decor_id));
  return prefab.empty() ? FALLBACK_PREFAB : prefab;
}

void DecorPlaceholder::ValidatePrefabPaths() const {
  for (std::size_t i = 0; i < prefab_options.size(); ++i)
    if (prefab_options[i].empty()) Log::Error(BadPrefabMessage(i));
}

}  // namespace game
