#include "world/festival/decor_placeholder_with_preview.h"

#include <utility>

namespace game {

void DecorPlaceholderWithPreview::OnEnabled() {
  DecorPlaceholderBase::OnEnabled();
  Refresh(false);
  if (!selection_event_subscription) selection_event_subscription = SubscribeToSelection();
}

void DecorPlaceholderWithPreview::ClearPreview() {
  selected_preview.clear();
  pending_preview.reset();
}

void DecorPlaceholderWithPreview::ApplyPendingPreview() {
  const auto wanted = std::exchange(pending_preview, std::nullopt);
  if (!wanted || *wanted == selected_preview) return;
  selected_preview = *wanted;
  Refresh(false);
}

}  // namespace game
