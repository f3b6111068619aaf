// A jigsaw of two pictures. The ninth win completes the first one, and the window goes on to the second.
#pragma once

#include <string>
#include <vector>

#include "minievents/jigsaw/ui_mesa_jigsaw_base.h"
#include "ui/place.h"

namespace game {

class UIMesaJigsawX2 final : public UIMesaJigsawBase {
 public:
  static constexpr const char* NAME = "UIMesaJigsawX2";
  static constexpr std::int32_t STEPS = 19;  // those of a longer way share the last one's place
  struct FragmentSpec {
    std::vector<std::string> children;  // what a win adds, below the picture
  };

  void Start() override;

 private:
  // Places has the names of a milestone's place in either picture, from the last one back.
  struct Places {
    const char *first[4], *second[4];
  };

  void InitParams();
  void InitAnims();
  void SetupPicture() override;
  void RefreshProgressBar();
  std::int32_t FirstStep() const;  // of the picture that is shown
  std::int32_t LastStep() const;

  std::int32_t CountFirstMilestones() const;  // those of the first picture
  const char* PlaceOfMilestone(std::int32_t milestone, const Places& places) const;
  bool EndsFirstPicture(std::int32_t milestone) const;
  bool WaitsForFirstEnd() const;
  std::vector<SceneObject*> Fragments(std::int32_t step);
  Place Plate(std::int32_t step);
  SceneObject& Circle(std::int32_t step) override;
  SceneObject& Box(std::int32_t milestone) override;
  SceneObject& Label(std::int32_t milestone) override;
  float ProgressRel(std::int32_t progress) const override;
  void DisplayProgress(std::int32_t progress) override { DisplayProgress(progress, false); }
  void DisplayProgress(std::int32_t progress, bool need_show_transition);
  void RefreshJigsaw();
  void RefreshProgressBarCircles();
  void RefreshProgressBarMilestones(bool need_show_transition);
  void BreakFragments(std::int32_t was, std::int32_t now) override;
  Task<void> AnimateFragmentsCollected(std::int32_t was, std::int32_t now) override;
  Task<void> AnimateNextFragment(std::int32_t was, std::int32_t now) override;
  Task<void> AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie) override;
  bool SwitchPart(std::int32_t milestone);

  std::vector<FragmentSpec> fragments;
  Place progress_plates_root, progress_circles_root, progress_boxes_root, progress_labels_root;
  Ref<SceneObject> progressbar_part_01, progressbar_part_02;
  Bar first_bar, second_bar;
  bool is_first_shown = true;
};

}  // namespace game
