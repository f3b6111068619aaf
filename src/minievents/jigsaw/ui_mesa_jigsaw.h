// A jigsaw of one picture, with a part for each win.
#pragma once

#include "minievents/jigsaw/ui_mesa_jigsaw_base.h"
#include "ui/place.h"

namespace game {

// Supplies the picture for the window that UIMesaJigsawBase drives. The base finds circles, boxes
// and labels through these overrides, turns a count into a place on the bar through ProgressRel,
// and calls the display, break and collect hooks while it replays progress.
class UIMesaJigsaw final : public UIMesaJigsawBase {
 public:
  static constexpr const char* NAME = "UIMesaJigsaw";

 private:
  void SetupPicture() override;
  SceneObject& Fragment(std::int32_t step);
  SceneObject& Circle(std::int32_t step) override;
  SceneObject& Box(std::int32_t milestone) override;
  SceneObject& Label(std::int32_t milestone) override;
  float ProgressRel(std::int32_t progress) const override;
  // Both hooks end in the two-argument overload and differ in the flag alone: the count from
  // before a change is drawn with with_glow off.
  void DisplayProgress(std::int32_t progress) override { DisplayProgress(progress, true); }
  void DisplayOldProgress(std::int32_t progress) override { DisplayProgress(progress, false); }
  void DisplayProgress(std::int32_t progress, bool with_glow);
  void RefreshJigsaw(bool with_glow);
  void HighlightPath(SceneObject& fragment);
  static Task<void> HighlightWhenOpen(Ref<UIMesaJigsaw> window, Ref<SceneObject> fragment);
  void BreakFragments(std::int32_t was, std::int32_t now) override;
  Task<void> AnimateFragmentsCollected(std::int32_t was, std::int32_t now) override;
  Task<void> AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie) override;

  Place progress_circles_root, progress_boxes_root, progress_labels_root;
};

}  // namespace game
