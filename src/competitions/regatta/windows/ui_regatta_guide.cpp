#include "competitions/regatta/windows/ui_regatta_guide.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/regatta/regatta_hub.h"
#include "core/text/format.h"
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

// A stage fills its part of the bar when it has been won.
void UIRegattaGuide::SetupProgress() {
  const Regatta* const regatta = G::self->regatta_hub->FindActualInRound();
  if (!regatta) return;
  const std::uint32_t current = regatta->GetCurrentStage().id, first = regatta->GetFirstStage().id,
                      last = regatta->GetLastStage().id;
  const bool has_won_last = current == last && regatta->Data().stage_wins != 0;
  const Place root = Part("progressbar_anchor/progressbar_anim/progressbar");
  const float progress = last == 0 ? 0 : std::min(1.0f, float(current - !has_won_last) / float(last));
  LinearSmoothProgressBar::Setup(root["progressbar"]).SetProgress(progress);
  for (std::uint32_t stage = first; stage <= last; ++stage)
    if (const Place icon = root.Find(Format("icon_{0:00}", {stage})))
      icon["top"].Show(stage > current || (stage == current && !has_won_last));
}

}  // namespace game
