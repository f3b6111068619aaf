/*
 * Decides whether leaving a level calls for a warning and builds the bubble that gives it. The old
 * design asks its rows in turn and stops at the first that shows something. The new design owns
 * two bubbles that share one root and call back into it for icons and for the attempt number,
 * which sets where their list of kinds starts. ShowIfNecessary reports true just when a warning
 * has newly appeared, so asking again while it stands yields false or the second bubble.
 */
#include "match3/mode/result/failed_bubble_designs.h"

#include <algorithm>

#include "common/object_tree.h"
#include "common/side_activities.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "records/match3/elements_enums.h"
#include "records/match3/failed_bubble.h"
#include "ui/place.h"

namespace game {
namespace {

// The trigger doubles as the name of the state it leads to. A bubble already opening or opened is
// therefore left alone, and no spare trigger stays pending to replay the animation later. Without
// an animator nothing happens.
void TriggerUnlessThere(SceneObject& bubble, const char* trigger, const char* final_state) {
  auto* animator = bubble.Get<Animator>();
  if (animator && !animator->IsIn(trigger) && !animator->IsIn(final_state)) animator->SetTrigger(trigger);
}

void HideAllChildren(SceneObject& parent) {
  for (int i = 0; i < parent.ChildCount(); ++i) parent.Child(i).SetActive(false);
}

}  // namespace

// A bubble that is shown stays in sight while the window closes.
bool UIM3OldFailedBubble::ShowIfNecessary() {
  // An active root means the warning was already given, so the next attempt to leave gets false.
  if (root.IsActiveSelf()) return false;
  const auto shows = [this](const UIM3FailedBubble::BubbleRow& row) {
    // Cleared before every row, so that nothing an earlier row left visible appears beside the
    // bubble of the row that succeeds.
    HideAllChildren(root);
    return SideActivities::Ask(row.entry, [&] { return row.show(stakes, root); });
  };
  // none_of stops at the first row that returns true, so later rows are not asked and cannot add a
  // second bubble.
  if (std::ranges::none_of(rows, shows)) return false;
  last_id = 1;
  return true;
}

// The bubble itself is animated, not its place.
void UIM3OldFailedBubble::HideIfNecessary() {
  // The root stays active afterwards, which keeps ShowIfNecessary from warning again.
  for (int i = 0; root.IsActiveSelf() && i < root.ChildCount(); ++i)
    if (root.Child(i).IsActiveSelf()) TriggerUnlessThere(root.Child(i), "close", "closed");
}

UIM3BaseFailedBubble::UIM3BaseFailedBubble(SceneObject& root, Look look, IconFinder find_icon,
                                           std::function<std::uint32_t()> get_attempt)
    : FindEventIcon(std::move(find_icon)),
      GetCurrentLevelAttempt(std::move(get_attempt)),
      root(root),
      look(std::move(look)) {}

bool UIM3BaseFailedBubble::ShowIfNecessary() {
  if (showed_bubble) return false;
  // The bubble has to exist before Reset, because the icon spots are looked up inside it.
  bubble_go = &UIM3FailedBubble::CreateBubble(root, look.prefab, look.bubble_name);
  Reset();
  // With no icon there is nothing to warn of. The flag stays false, so a later call tries again.
  if (CollectIcons() == 0) {
    bubble_go.Hide();
    return false;
  }
  showed_bubble = true;
  TriggerUnlessThere(*bubble_go, "open", "opened");
  return true;
}

void UIM3BaseFailedBubble::HideIfNecessary() {
  if (!showed_bubble || !bubble_go) return;
  TriggerUnlessThere(*bubble_go, "close", "closed");
  // Clearing the flag lets this bubble be shown again. UIM3NewFailedBubble has to allow for that
  // when it hides the first bubble in favour of the second.
  showed_bubble = false;
}

SceneObject* UIM3BaseFailedBubble::FindIconSpot(std::size_t index) const {
  return index < max_icons() ? bubble_go.Find(look.bubble_conts[index] + "/icon_spot") : nullptr;
}

// The bubble is found again by name and may still hold icons from an earlier showing, so spots and
// their containers are hidden before new ones are chosen.
void UIM3BaseFailedBubble::Reset() {
  for (std::size_t i = 0; i < max_icons(); ++i)
    if (SceneObject* spot = FindIconSpot(i)) {
      HideAllChildren(*spot);
      spot->Parent()->SetActive(false);
    }
  DoInitBubble();
}

// Walks the kinds once in a circle from the attempt number: with 5 kinds and attempt 3 the order
// is 3, 4, 0, 1, 2. It ends when the spots are full or the kinds run out. An empty list skips the
// loop, so the modulo never divides by zero.
std::size_t UIM3BaseFailedBubble::CollectIcons() {
  const std::size_t kinds = look.events.size(), start = GetCurrentLevelAttempt();
  std::size_t icons = 0;
  for (std::size_t i = 0; i < kinds; ++i) {
    SceneObject* spot = FindIconSpot(icons);
    if (!spot) break;
    // A rejected kind leaves the index unchanged, so the next one reuses this spot and the refused
    // icon must go first.
    HideAllChildren(*spot);
    if (!FindEventIcon(*spot, look.events[(start + i) % kinds]) || !CheckIcons()) continue;
    spot->Parent()->SetActive(true);
    ++icons;
  }
  return icons;
}

UIM3FirstFailedBubble::UIM3FirstFailedBubble(SceneObject& root, const ConfUIM3FailedBubble& conf, IconFinder find_icon,
                                             std::function<std::uint32_t()> get_attempt)
    : UIM3BaseFailedBubble(root,
                           {"first_bubble",
                            conf.first_bubble.prefab,
                            {"bubble/reward/icon_01", "bubble/reward/icon_02"},
                            conf.first_bubble.events},
                           std::move(find_icon), std::move(get_attempt)),
      conf(conf) {}

void UIM3FirstFailedBubble::DoInitBubble() {
  bubble_go["bubble/text"].Write(conf.first_bubble.first_bubble_txt());
}

// The rocket and the bug look too much alike to stand side by side.
bool UIM3FirstFailedBubble::CheckIcons() const {
  // The icon's name ends in the numeric value of the chip, so it has to match the name the daily
  // quest icon is given.
  const std::string rocket = "daily_quest_target_" + std::to_string(std::uint32_t(M3Chips::rocket));
  const std::string bug = "failed_bubble_bug";
  return !(Shows(0, rocket) && Shows(1, bug)) && !(Shows(0, bug) && Shows(1, rocket));
}

bool UIM3FirstFailedBubble::Shows(std::size_t index, const std::string& icon) const {
  const Place spot = FindIconSpot(index);
  const SceneObject* found = spot ? spot.Find(icon) : nullptr;
  // Looks at the icon's own flag, since its container is still hidden while CheckIcons runs.
  return found && found->IsActiveSelf();
}

UIM3SecondFailedBubble::UIM3SecondFailedBubble(SceneObject& root, const ConfUIM3FailedBubble& conf,
                                               IconFinder find_icon, std::function<std::uint32_t()> get_attempt)
    : UIM3BaseFailedBubble(
          root, {"second_bubble", conf.second_bubble.prefab, {"bubble/reward/icon_01"}, conf.second_bubble.events},
          std::move(find_icon), std::move(get_attempt)) {}

// The bubbles read *stakes.conf, so conf must not be null here. Their callbacks hold this, so the
// object must stay at its address.
UIM3NewFailedBubble::UIM3NewFailedBubble(SceneObject& root, UIM3FailedBubble::Stakes its_stakes,
                                         std::span<const UIM3FailedBubble::IconRow> rows)
    : root(root),
      stakes(std::move(its_stakes)),
      rows(rows),
      first_bubble(root, *stakes.conf, std::bind_front(&UIM3NewFailedBubble::FindEventIcon, this),
                   std::bind_front(&UIM3NewFailedBubble::GetCurrentLevelAttempt, this)),
      second_bubble(root, *stakes.conf, std::bind_front(&UIM3NewFailedBubble::FindEventIcon, this),
                    std::bind_front(&UIM3NewFailedBubble::GetCurrentLevelAttempt, this)) {}

bool UIM3NewFailedBubble::ShowIfNecessary() {
  // Hiding the first bubble clears its flag, so without this test a third attempt would show it
  // again. If the first has no icon, the second is tried in the same call.
  if (!second_bubble.showed_bubble && first_bubble.ShowIfNecessary()) {
    last_id = 1;
  } else if (second_bubble.ShowIfNecessary()) {
    last_id = 2;
    first_bubble.HideIfNecessary();
  } else {
    return false;
  }
  root.SetActive(true);
  return true;
}

void UIM3NewFailedBubble::HideIfNecessary() {
  first_bubble.HideIfNecessary();
  second_bubble.HideIfNecessary();
}

// Asks the rows of this kind in table order and returns the first icon built. Null, also given
// when there is no level sequence, makes the caller try its next kind.
SceneObject* UIM3NewFailedBubble::FindEventIcon(SceneObject& spot, UIM3FailedBubbleItemType kind) const {
  const LevelSequence* sequence = stakes.session.GetLevelSequence();
  if (!sequence) return nullptr;
  for (const UIM3FailedBubble::IconRow& row : rows)
    if (row.kind == kind && (!row.counts || (sequence->*row.counts)()))
      if (SceneObject* icon = SideActivities::Ask(row.entry, [&] { return row.build(stakes, spot); })) return icon;
  return nullptr;
}

std::uint32_t UIM3NewFailedBubble::GetCurrentLevelAttempt() const {
  const LevelSequence* sequence = stakes.session.GetLevelSequence();
  return sequence ? sequence->GetCurrentLevelAttempt() : 0;
}

}  // namespace game
