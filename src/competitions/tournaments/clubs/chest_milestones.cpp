/*
 * Draws a club's progress through the chest milestones as a bar with presents, and replays the
 * milestones the player has not seen. Init must come first, since it binds the bar, the text and
 * the tournament id; ShowSeen then stores the ratings and draws the last seen state, and PlayNew
 * goes on from there. Both decide through IsNew, which compares the stored ratings with the saved
 * marks. The bar's full length stands for one milestone at a time, so earlier presents slide along
 * it when the next becomes the goal.
 */
#include "competitions/tournaments/clubs/chest_milestones.h"

#include <algorithm>
#include <cmath>

#include "common/g.h"
#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "ui/motion/open_states.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"

namespace game {
namespace {

constexpr const char* PRESENT = "gift_icon{0:00}_btn";
// STEP and BEFORE_STEP are seconds; HIDDEN_SIZE is the fraction of its size a present has shrunk
// to when it vanishes.
constexpr float STEP = 1, BEFORE_STEP = 0.5f, HIDDEN_SIZE = 0.1f;

Animator& Look(Place present) {
  return present["image"].As<Animator>();
}

// A total of zero counts as full, which avoids the division. Surplus is cut off: 30 of 20 gives 1.
float Share(std::uint32_t part, std::uint32_t all) {
  return all == 0 ? 1 : Clamp01(float(part) / float(all));
}

}  // namespace

const std::vector<ConfTmntChestMilestone>& ChestMilestones::All() {
  return G::self->tmnt_hub->config().chest.milestones;
}

const ConfTmntChestMilestone* ChestMilestones::Find(std::uint32_t id) {
  const auto found = std::ranges::find(All(), id, &Milestone::id);
  return found == All().end() ? nullptr : &*found;
}

// The comparison relies on ids rising along the list. With milestone 3 reached and 1 and 2 marked
// as shown, only 3 is new.
bool ChestMilestones::IsNew(const Milestone& milestone) const {
  return milestone.id <= ratings.milestone.id && !UITmntHelper::MilestoneAlreadyShown(tmnt_id, milestone.id);
}

// The presents

void ChestMilestones::Init(std::uint32_t its_tmnt_id) {
  tmnt_id = its_tmnt_id;
  bar = &LinearSmoothProgressBar::Setup(Place(Owner())["progressbar"]);
  text = &SmoothProgressText::Setup(Place(Owner())["counter_txt"]);
  // The last milestone needs no numbered place, hence one fewer. The check for an empty list keeps
  // the unsigned size from wrapping round.
  if (!All().empty()) FillPlaces(Owner(), PRESENT, All().size() - 1, true);
  // Stays inactive until UpdateProgress has something to draw.
  Owner().SetActive(false);
}

// The last milestone has a present that the layout keeps for it.
SceneObject& ChestMilestones::Present(const Milestone& milestone) {
  // With three milestones, indexes 0 and 1 get the numbered names for 1 and 2, and index 2 gets
  // gift_icon_btn. An unknown id yields the list's size as index and so ends at gift_icon_btn as
  // well.
  const auto index = std::ranges::find(All(), milestone.id, &Milestone::id) - All().begin();  // the servers send copies
  return Place(Owner())[index + 1 < std::ssize(All()) ? Format(PRESENT, {index + 1}) : "gift_icon_btn"];
}

// SetupPresent leaves presents closed that were handed out.
void ChestMilestones::SetupPresent(const Milestone& milestone) {
  const Place present = Present(milestone);
  present.Hide();
  if (UITmntHelper::MilestoneCongratsAlreadyShown(tmnt_id, milestone.id)) return;
  const auto items = UITmntHelper::TryAddConditionalRewards(EnumTmntType::Chest, milestone.rewards, milestone.id);
  // The items are settled once and kept for later taps. on_tap is read only at the tap, so it may
  // be assigned after Init.
  present.OnPress([this, items, present] { on_tap(*present, items); });
}

// The bar

void ChestMilestones::ShowSeen(const TmntRatingsChest& its_ratings) {
  // Stored first, because IsNew and UpdateProgress read the member.
  ratings = its_ratings;
  for (const Milestone& milestone : All()) SetupPresent(milestone);
  const auto first_new = std::ranges::find_if(All(), [this](const Milestone& milestone) { return IsNew(milestone); });
  // With nothing new the bar rests at the current milestone. Its present appears only if the
  // config knows that id.
  if (first_new == All().end()) return ShowAtRest(ratings.milestone, Find(ratings.milestone.id) != nullptr);
  const bool is_first = first_new == All().begin();
  // Rests one milestone before the first new one, with that present open, so PlayNew can move on
  // from it. If the very first is new, the bar already aims at it and no present is shown.
  ShowAtRest(is_first ? *first_new : *(first_new - 1), !is_first);
}

void ChestMilestones::ShowAtRest(const Milestone& milestone, bool with_present) {
  UpdateProgress(milestone, 0);
  // Every present is placed against this milestone's cups: on a bar of 100, one at 50 sits in the
  // middle and one at 200 is held at the end.
  for (const Milestone& each : All()) SetMilestonePos(each, milestone.cups_required, 0);
  if (!with_present) return;
  SceneObject& present = Present(milestone);
  present.SetActive(true);
  Look(present).SetTrigger("opened");
}

void ChestMilestones::UpdateProgress(const Milestone& milestone, float seconds) {
  Owner().SetActive(true);
  // An older milestone shows a full bar, since Share clamps: 150 cups of 100 fill it, while the
  // text below still receives 150 and 100.
  bar->SetProgress(Share(ratings.cups_collected, milestone.cups_required), seconds > 0, seconds);
  text->SetProgress(float(ratings.cups_collected), float(milestone.cups_required), seconds > 0, seconds);
}

void ChestMilestones::SetMilestonePos(const Milestone& milestone, std::uint32_t cups_of_bar, float seconds) {
  SceneObject& present = Present(milestone);
  const Rect room = AsComponent<RectTransform>(bar->Owner()).LocalRect();
  // The bar's position plus the left edge of its rectangle gives the start, and the share of the
  // width is added. At position 0, with a left edge of -200 and a width of 400, a half share lands
  // on 0.
  const float x = UIExtensions::GetX(bar->Owner()) + room.x + room.width * Share(milestone.cups_required, cups_of_bar);
  if (seconds == 0) return UIExtensions::SetX(present, x);
  // The slide starts from where the present is now and is not awaited, so a caller that needs it
  // finished must wait itself.
  UIExtensions::AnimateNumber(*this, seconds, UIExtensions::GetX(present), x,
                              [present = Ref(&present)](float now) { UIExtensions::SetX(*present, now); });
}

// New milestones

Task<void> ChestMilestones::PlayNew() {
  // The loop variable must stay a reference into the config's vector, because the address
  // comparison and the step back to the previous milestone depend on it.
  for (const Milestone& milestone : All()) {
    if (!IsNew(milestone)) continue;
    // The first milestone has no predecessor to move aside, and ShowSeen has already aimed the bar
    // at it.
    if (&milestone != &All().front()) {
      co_await Seconds{BEFORE_STEP};
      UpdateProgress(milestone, STEP);
      co_await LeaveBehind(*(&milestone - 1), milestone.cups_required);
    }
    SceneObject& present = Present(milestone);
    present.SetActive(true);
    Animator& look = Look(present);
    look.SetTrigger("open");
    // One frame passes before the first check, so the trigger can take effect before the state is
    // read.
    do co_await NextFrame{};
    while (IsOpen(look));
    // Marked only after the present has opened. If the routine is stopped earlier, the milestone
    // stays new and plays again next time.
    UITmntHelper::SetMilestoneShown(tmnt_id, milestone.id);
  }
}

Task<void> ChestMilestones::LeaveBehind(const Milestone& reached, std::uint32_t cups_of_bar) {
  SetMilestonePos(reached, cups_of_bar, STEP);
  // The slide takes one second of these two, so the present rests for another before it shrinks.
  // With the half second before it and one second of shrinking, 3.5 seconds pass before the next
  // present opens.
  co_await Seconds{2 * STEP};
  co_await HideMilestone(&Present(reached));
}

Task<void> ChestMilestones::HideMilestone(Ref<SceneObject> present) {
  const Vec3 size = present->transform.LocalScale();
  auto* const group = GetFirstComponent<CanvasGroup>(*present);
  const auto shrink = [=](float left) {
    // Halfway through, left is 0.5 and the share 0.25, so the scale is 0.325 and the alpha 0.25.
    const float share = left * left;  // slower towards the end
    const float scale = std::lerp(HIDDEN_SIZE, 1.0f, share);
    present->transform.SetLocalScale({size.x * scale, size.y * scale, size.z});
    if (group) group->alpha = share;
  };
  co_await UIExtensions::DoAnimateNumber(STEP, 1, 0, shrink);
  present->SetActive(false);
  // Size and alpha are restored only once the object is inactive, so it does not flash up, yet is
  // ready to be shown again.
  present->transform.SetLocalScale(size);
  if (group) group->alpha = 1;
}

}  // namespace game
