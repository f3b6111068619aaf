/*
 * Fills in the guide's texts and its bar of stages. The progress is worked out once, when the
 * window starts, from the regatta whose round the player is in; without one the bar stays as the
 * layout has it.
 */
#include "competitions/regatta/windows/ui_regatta_guide.h"

#include <cstddef>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

void UIRegattaGuide::Start() {
  UIGuide::Start();
  Part("title/text").Write(L::T("Королевская регата"));
  SetPlateText(1, L::T("Проходите уровни с первой попытки!"));
  SetPlateText(2, L::T("Будьте быстрее ваших соперников!"));
  SetPlateText(3, L::T("Получите награду и перейдите в следующий этап!"));
  Part("progressbar_anchor/progressbar_anim/text").Write(L::T("Победите в этом этапе, чтобы перейти в следующий!"));
  SetupProgress();
}

// A stage fills its part of the bar, and opens its box, when it has been won.
void UIRegattaGuide::SetupProgress() {
  const Regatta* const regatta = G::self->regatta_hub->FindActualInRound();
  if (!regatta) return;
  // The text promises a next stage, so it is hidden on the last one and when the regatta is no
  // longer active.
  const bool has_next_stage = regatta->IsActive() && regatta->GetCurrentStage().id != regatta->GetLastStage().id;
  Part("progressbar_anchor/progressbar_anim/text").Show(has_next_stage);
  const auto& stages = regatta->Hub().props.stages();
  // The pointer difference gives the stage's index, so GetCurrentStage has to return an element of
  // this same list and not a copy. On the second of three stages, won is 1 and the bar stands at
  // 1/3; with stage_wins set it is 2.
  const std::size_t won = std::size_t(&regatta->GetCurrentStage() - stages.data()) + (regatta->Data().stage_wins != 0);
  const Place root = Part("progressbar_anchor/progressbar_anim/progressbar");
  LinearSmoothProgressBar::Setup(root["progressbar"]).SetProgress(float(won) / float(stages.size()));
  const auto boxes = UIRegattaHelper::FillBar(root, root, "icon_{0:00}", stages.size(), stages.size());
  for (std::size_t i = 0; i < boxes.size(); ++i) Place(*boxes[i])["top"].Show(i >= won);
}

}  // namespace game
