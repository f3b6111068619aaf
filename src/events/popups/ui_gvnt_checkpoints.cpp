/*
 * Lists an event's checkpoints as bubbles, then plays the mark of those passed since the last
 * visit. InitCheckpoints fills checkpoint_views in the order of GetCheckpoints, and that index
 * also names the seen flag in the progress. AnimateUnseenCheckpoints relies on the same index, so
 * it has to start after the bubbles exist.
 */
#include "events/popups/ui_gvnt_checkpoints.h"

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/scroll_view.h"
#include "engine/motion/animator.h"
#include "events/boards/board_helpers.h"
#include "events/gvnt_base.h"
#include "events/gvnt_capabilities.h"
#include "events/gvnt_extensions.h"
#include "events/progress/gvnt_progress.h"
#include "records/events/merge_field.h"
#include "ui/motion/ui_routines.h"
#include "ui/place.h"
#include "ui/ui_extensions.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr float SCROLL_SECONDS = 0.25f;

}  // namespace

void UIGvntCheckpoints::SafeStart() {
  Part("close_btn").OnPress([this] { CloseSelf(); });
  Part("pivot/anim/btn_container/green_btn").OnPress([this] { CloseSelf(); });
  Part("pivot/anim/title/text").Write(base_gvnt->GetTitle());
  InitCheckpoints();
  StartRoutine(AnimateUnseenCheckpoints());
}

void UIGvntCheckpoints::InitCheckpoints() {
  const Place bubbles = Part("pivot/anim/list_scroll_view/viewport/bubbles");
  const GvntProgress& progress = base_gvnt->progress();
  for (const ConfGvntCheckpoint& checkpoint : dynamic_cast<const IGvntWithCheckpoints&>(*base_gvnt).GetCheckpoints()) {
    // The size before the insertion is this checkpoint's zero-based index, while the names count
    // from one: index 0 is bubble_01, index 9 is bubble_10.
    const auto number = std::int32_t(checkpoint_views.size());
    const std::string name = Format("bubble_{0:00}", {number + 1});
    Place bubble = bubbles->Find(name);
    // Bubbles that the layout already has are reused. Further ones are cloned from bubble_01,
    // which therefore must exist.
    if (!bubble) bubble = &CloneTpl(bubbles["bubble_01"]);
    bubble->SetName(name);
    bubble.Show();
    checkpoint_views.emplace_back(bubble);
    bubble["plate/text"].Write(checkpoint.title());
    // Marks already seen go straight to their opened state. A passed but unseen one is left as it
    // is for the routine to animate.
    if (GvntExtensions::IsPassed(checkpoint, progress) && progress.IsCheckpointSeen(number))
      bubble["plate/plate_mark"].As<Animator>().SetTrigger("opened");
  }
}

// A checkpoint counts as seen when its mark has appeared.
Task<void> UIGvntCheckpoints::AnimateUnseenCheckpoints() {
  const auto is_open = [this] { return GvntBoard::IsFullyOpen(*this); };
  co_await NextFrame{};
  // Scrolling and marks wait for the window to be fully open.
  co_await Until(is_open);
  const auto& checkpoints = dynamic_cast<const IGvntWithCheckpoints&>(*base_gvnt).GetCheckpoints();
  GvntProgress& progress = base_gvnt->progress();
  for (std::size_t i = 0; i < checkpoints.size(); ++i) {
    // With checkpoints 0 to 2 passed and only 0 seen, the loop animates 1 and then 2.
    if (!GvntExtensions::IsPassed(checkpoints[i], progress) || progress.IsCheckpointSeen(std::int32_t(i))) continue;
    // The lock lives for one pass of the loop, so it holds through both the scroll and the
    // animation and is released before the next checkpoint.
    const InputLock lock;
    const Place bubble = *checkpoint_views[i];
    co_await UIExtensions::DoScrollTo(&Part("pivot/anim/list_scroll_view").As<ScrollView>(),
                                      &bubble.As<RectTransform>(), UIExtensions::Axis::Vertical, SCROLL_SECONDS);
    co_await UIRoutines::WaitAnimation(&bubble["plate/plate_mark"].As<Animator>(), "open");
    progress.SetCheckpointSeen(std::int32_t(i), true);
  }
}

}  // namespace game
