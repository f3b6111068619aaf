// The warning before a lost level: the lit lamps of the present stage, which would all go out.
#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "engine/motion/animator.h"
#include "match3/mode/result/failed_bubble.h"
#include "records/match3/failed_bubble.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

// AtStake copies what the bubble shows; the regatta may be gone by then.
struct AtStake {
  std::uint32_t stage, points, required;
};

// The plates mark the inner borders of the bar, hence required - 1: with 5 required there are 4
// plates, and the end of the bar has none. With 2 points, circles 1 and 2 stand at the ends of the
// first two parts. The count is unsigned, so required must be at least 1.
std::vector<Animator*> SetupCircles(Place root, const AtStake& stake) {
  const Place bar = root["progressbar"];
  UIRegattaHelper::FillBar(bar, root["plate_off"], "{0}", stake.required - 1, stake.required);
  std::vector<Animator*> lit;
  for (SceneObject* circle :
       UIRegattaHelper::FillBar(bar, root["plate_circles"], "progress_circle_{0:00}", stake.points, stake.required))
    lit.push_back(&AsComponent<Animator>(*circle));
  return lit;
}

// SetupProgressbar lets the bar and the circles pulse together.
void SetupProgressbar(Place root, const AtStake& stake, const std::vector<Animator*>& circles) {
  // 2 points of 5 fill 0.4 of the bar; more points than required stop at 1.
  const float fill = std::min(1.0f, float(stake.points) / float(stake.required));
  for (const char* bar : {"progressbar/progressbar_blue", "progressbar/progressbar_red"})
    LinearSmoothProgressBar::Setup(root[bar]).SetProgress(fill, false);
  auto& animator = root["progressbar"].As<Animator>();
  animator.Play("loss");
  // Each circle starts at the bar's present time in "loss" instead of at zero, which keeps them in
  // phase.
  for (Animator* circle : circles) circle->Play("loss", 0, animator.NormalizedTime());
}

// The arguments are taken by value because the routine resumes a frame later, when the bubble may
// be gone. The window's own text is preferred if it still exists, else the bubble's. Without a
// picture for the stage or a lower one, the warning stays as text alone.
Task<void> ShowFailedBubbleRegress(AtStake stake, Place bubble, Ref<SceneObject> text) {
  co_await NextFrame{};
  if (!bubble) co_return;
  const Place label = text ? Place(*text) : bubble["bubble/text"];
  label.Show();
  if (label) label.Write(L::T("Ой! Если сдашься сейчас, потеряешь прогресс в Королевской регате!"));
  SceneObject* const progress = UIRegattaHelper::ShowStagePicture(bubble, "progressbar_{0:00}", stake.stage);
  if (!progress) co_return;
  SetupProgressbar(*progress, stake, SetupCircles(*progress, stake));
  UIRegattaHelper::ShowStagePicture(Place(*progress)["lockboxes"], "lockbox_{0:00}", stake.stage);
}

}  // namespace

// Without a joined round or a score there is nothing to lose. UpdateRating must precede the
// activity and winner tests, so that they judge the newer standings. The bubble is returned still
// unfilled, while the routine started here completes it.
SceneObject* UIRegattaHelper::TryShowFailedBubbleRegatta(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                         Regatta* regatta) {
  if (!regatta || !regatta->IsJoinedRound() || regatta->Data().last_score == 0) return nullptr;
  regatta->UpdateRating();  // the others have sailed on since the level began
  if (!regatta->IsActive() || SomeoneTookFirstPlace(*regatta)) return nullptr;  // the race is over
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, conf.bubble_s10.icon, "failed_bubble_royal_regatta");
  const ConfRoyalRegattaStage& stage = regatta->GetCurrentStage();
  const AtStake stake{stage.id, regatta->Data().last_score, stage.required_score};
  const Place text = Place(*root.Parent()->Parent()->Parent()).Find("text");
  G::self->StartRoutine(ShowFailedBubbleRegress(stake, &bubble, text));
  return &bubble;
}

}  // namespace game
