// DecorPlaceholderWithPreview is a place for decor that is won. Windows may show something else in it for a while; what
// they ask for within a frame is applied together at its end.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "world/decor/decor_placeholder_base.h"

namespace game {

class DecorPlaceholderWithPreview : public DecorPlaceholderBase {
 public:
  static void Fields(auto& field) {
    DecorPlaceholderBase::Fields(field);
    field("objects_to_hide", &DecorPlaceholderWithPreview::objects_to_hide);
  }

  void SelectPreview(const std::string& prefab) { pending_preview = prefab; }  // empty: what the player has chosen
  void ClearPreview();                                                         // seen at the next refresh
  bool HasPreview() const { return !selected_preview.empty(); }
  void ForceDecommission() override { selection_event_subscription.Leave(); }

  void OnEnabled() override;
  void LateUpdate() override { ApplyPendingPreview(); }

  std::vector<Ref<SceneObject>> objects_to_hide;  // shown only while nothing stands here

 protected:
  virtual Subscription SubscribeToSelection() = 0;  // to what the player chooses for this slot

  std::string selected_preview;

 private:
  void ApplyPendingPreview();

  std::optional<std::string> pending_preview;
  Subscription selection_event_subscription;
};

}  // namespace game
