/*
 * Shows how far a win streak has come and at which streaks the reward grows. The caller sets row,
 * current_reward, current_progress and max_progress before SafeStart, and the rest is derived from
 * them. FindStreakFor tells which streak earns an amount; GetX turns a streak into a position, and
 * since circles and rewards both use it, they line up along the bar.
 */
#include "events/popups/ui_gvnt_win_streaks_info.h"

#include <algorithm>
#include <array>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/mystery_box_controller.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

const std::string BAR = "object_pivot/progressbar_anim/";
// Up to this many circles are all shown; beyond it they are thinned out.
constexpr std::size_t MOST_CIRCLES = 10;

}  // namespace

void UIGvntWinStreaksInfo::SafeStart() {
  Part("object_pivot/object_anim/title/text").Write(base_gvnt->GetTitle());
  Part("object_pivot/object_anim/bottom_message_container/text_enter").Write(GetText());
  Part("object_pivot/object_anim/close_btn").OnPress([this] { CloseSelf(); });
  Part("object_pivot/object_anim/green_btn/image/text").Write(L::T("Играть"));
  Part("object_pivot/object_anim/green_btn").OnPress([this] { CloseSelf(); });
  // Mahjong rows skip the box pictures; SetupRewards writes an amount on their rewards instead.
  if (!row->is_mahjong) InitIcons();
  SetupProgress();
  SetupRewards();
}

std::string UIGvntWinStreaksInfo::GetText() const {
  // The event's own text wins, and the general one is used when it is empty.
  const std::string own = base_gvnt->texts.win_streaks_info_text();
  if (!own.empty()) return own;
  return L::T("Проходите уровни подряд без проигрышей и получайте больше {0} за каждый из них",
              {base_gvnt->texts.resource_in_genitive_case()});
}

void UIGvntWinStreaksInfo::InitIcons() {
  const GvntBoxSize box = SizeOfBox(dynamic_cast<const GvntWinStreaksRewards&>(*base_gvnt), current_reward.proto_id);
  // The box size as a number is matched with 0 to 2, so the order of GvntBoxSize must follow the
  // images. For a box of value 1, image_02 is shown in each reward and the other two are hidden.
  // Images that the layout lacks are skipped.
  for (int reward = 1; reward <= 3; ++reward)
    for (int size = 0; size < 3; ++size)
      if (const Place image = FindPart(BAR + Format("rewards/reward_0{0}/image/image_0{1}", {reward, size + 1})))
        image.Show(int(box) == size);
}

// The circles stand for the streaks up to the best one. On a long way only those that earn more have one.
void UIGvntWinStreaksInfo::SetupProgress() {
  auto& bar = LinearSmoothProgressBar::Setup(Part(BAR + "progressbar"));
  // A best streak of 0 would divide by zero, so the bar is left empty then.
  bar.SetProgress(max_progress == 0 ? 0 : float(current_progress) / float(max_progress), false);
  // Streak 0 has a circle too, hence the one extra: a max_progress of 5 gives six circles, 0 to 5.
  const std::vector<SceneObject*> circles =
      FillPlaces(Part(BAR + "plate_circles"), "progress_circle_0{0}", max_progress + 1, true);
  for (std::uint32_t streak = 0; streak < circles.size(); ++streak) {
    const Place circle = circles[streak];
    // A max_progress of 9 makes ten circles, all shown. With 10 there are eleven, and just those
    // where the reward grows stay.
    circle.Show(circles.size() <= MOST_CIRCLES || EarnsMore(streak));
    circle["text"].Write(std::to_string(streak));
    circle.As<RectTransform>().SetAnchoredPosition({GetX(streak), 0});
    // Reached circles open, including the one for 0.
    if (streak <= current_progress) circle.As<Animator>().SetTrigger("open");
  }
}

// True if the streak is the one found for 1, 2 or 3 boxes. An amount without a streak yields an
// empty optional, which equals no number.
bool UIGvntWinStreaksInfo::EarnsMore(std::uint32_t streak) const {
  const auto& event = dynamic_cast<const GvntWinStreaksRewards&>(*base_gvnt);
  return std::ranges::any_of(std::array{1, 2, 3}, [&](int amount) {
    return event.FindStreakFor(amount, current_reward, current_progress) == streak;
  });
}

// Positions are measured from the middle of the plate. With a width of 400 and a max_progress of
// 4, streak 0 lies at -200, 1 at -100, 2 at 0 and 4 at 200.
float UIGvntWinStreaksInfo::GetX(std::uint32_t streak) {
  const float width = Part(BAR + "plate_circles").As<RectTransform>().Size().x;
  return max_progress == 0 ? 0 : (float(streak) / float(max_progress) - 0.5f) * width;
}

// Each reward hangs over the first streak that earns it.
void UIGvntWinStreaksInfo::SetupRewards() {
  const auto& event = dynamic_cast<const GvntWinStreaksRewards&>(*base_gvnt);
  const Place rewards = Part(BAR + "rewards");
  // The layout decides how many amounts are offered. Its children must be named reward_01 onwards
  // without a gap, the number being the amount.
  for (int i = 0; i < rewards->ChildCount(); ++i) {
    const Place reward = rewards[Format("reward_0{0}", {i + 1})];
    const auto streak = event.FindStreakFor(i + 1, current_reward, current_progress);
    // An amount that no streak earns hides its reward, and the rest of the setup is skipped.
    reward.Show(streak.has_value());
    if (!streak) continue;
    auto& rect = reward.As<RectTransform>();
    // Just x moves; the height set in the layout is kept.
    rect.SetAnchoredPosition({GetX(*streak), rect.AnchoredPosition().y});
    // The reward for the amount held now gets the effects: with an amount of 2, that is reward_02.
    reward.As<Animator>().SetTrigger(current_reward.amount == i + 1 ? "open_with_vfx" : "open");
    if (row->is_mahjong) reward["image/text"].Write(Format("x{0}", {GetCurrentRewardAmount(i + 1)}));
  }
}

// GetCurrentRewardAmount returns as much as so many boxes hold; none of them is opened.
std::int64_t UIGvntWinStreaksInfo::GetCurrentRewardAmount(int slot_number) const {
  const G& g = *G::self;
  const auto* box = g.conf->Find<ProtoMysteryBox>(current_reward.proto_id);
  // A reward that is not a mystery box counts as itself, so slot 2 reads x2.
  if (!box) return slot_number;
  std::int64_t amount = 0;
  // The contents are picked anew for each box and the amounts added up, whatever the items are:
  // picks worth 3 and 5 make 8 for slot 2.
  for (int i = 0; i < slot_number; ++i)
    for (const ItemAmount& item : MysteryBoxController::Pick(*box, *g.limits, G::GetTimeStamp)) amount += item.amount;
  return amount;
}

}  // namespace game
