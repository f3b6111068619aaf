/*
 * Fills three windows that surround a horoscope, from its opening rules to its closing summary,
 * and registers them along with the main one. The two early windows only write texts and show the
 * avatar. The closing one lights a star for each level won, then takes two taps: one opens the
 * box, the next sends the rewards flying and closes the window. Its slots and rewards are parallel
 * lists and must grow together.
 */
#include "minievents/horoscope/ui_mesa_horoscope_side_windows.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "minievents/horoscope/ui_mesa_horoscope.h"
#include "minievents/register_minievents.h"
#include "progression/inventory/item_lists.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"
#include "ui/widgets/numbered_places.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// Odd counts borrow places from the row of five and even counts from the row of six, so a short
// row stays centred: three rewards take places 02 to 04 of layout_05, two take 03 and 04 of
// layout_06. The last entry must stay the longest, since SetupSlots falls back on it.
const std::vector<UIRewardUtils::LayoutSpec> layout_specs{
    {1, "layout_05", {"reward_03"}},
    {2, "layout_06", {"reward_03", "reward_04"}},
    {3, "layout_05", {"reward_02", "reward_03", "reward_04"}},
    {4, "layout_06", {"reward_02", "reward_03", "reward_04", "reward_05"}},
    {5, "layout_05", {"reward_01", "reward_02", "reward_03", "reward_04", "reward_05"}},
    {6, "layout_06", {"reward_01", "reward_02", "reward_03", "reward_04", "reward_05", "reward_06"}}};

// Level 4 gives (4 - 1) / 4 + 1 = 1, so layout_01/reward_04, and level 5 gives
// layout_02/reward_05: the reward's number runs on across the rows. Levels count from 1.
std::string StarPath(std::int32_t level) {  // in rows of four
  return Format("content/stars_layouts/layout_{0:00}/reward_{1:00}", {(level - 1) / 4 + 1, level});
}

}  // namespace

void UIMesaHoroscopeIntro::Start() {
  UIGuide::Start();
  Part("title/text").Write(L::T("Гороскоп"));
  SetPlateText(1, L::T("Проходите уровни и собирайте награды"));
  SetPlateText(2, L::T("Чем больше уровней пройдёте, тем больше наград"));
  const HoroscopeAvatar avatar(*horoscope->m3_gameplay);
  for (const char* part : {"arrow_02", "plate_03_anchor"}) Part(part).Show(horoscope->LeadsToAvatar());
  SetPlateText(3, avatar.WayToIt());
  avatar.Show(Part("plate_03_anchor/plate_03_anim/image"), true);
}

void UIMesaHoroscopeStart::Start() {
  paths.panel = "pivot/object_anim";
  paths.message = "bottom_message_container/text_enter";
  seconds_left = [shown = horoscope] { return shown->GetTimeLeft(); };
  UINotice::Start();
  SetTexts(L::T("Гороскоп"),
           HoroscopeAvatar(*horoscope->m3_gameplay).exists()
               ? L::T("Событие началось! Проходите особые уровни и копите награды. \nПройдите все уровни - получите "
                      "уникальный аватар! \nВнимание! Некоторые уровни можно пройти только с одной попытки!")
               : L::T("Проходите уровни и собирайте награды"),
           L::T("Играть"));
}

void UIMesaHoroscopeFinish::Start() {
  const MesaGameplayM3Accumulation& gameplay = *horoscope->m3_gameplay;
  Part("title/text").Write(L::T("Гороскоп"));
  Part("content/text_counter")
      .Write(Format("{0}/{1}", {gameplay.GetCollectedRewardsAmount(), gameplay.GetProgressMax()}));
  // Hides the stars beyond the last level. The search ends at the first path that finds nothing,
  // so the prefab's stars must be numbered without gaps: with 10 levels it tries 11, 12 and so on.
  for (std::int32_t beyond = gameplay.GetProgressMax() + 1; const Place star = FindPart(StarPath(beyond)); ++beyond)
    star.Hide();
  tap_to_continue = Part("continue_btn_anchor/continue_btn");
  MakeContinueButton(tap_to_continue, [this] { Next(); });
  tap_to_continue.Hide();
  // The split comes before SetupSlots, which lays out whatever is left in rewards; an avatar still
  // among them would take a place in the row.
  std::tie(avatars, rewards) = SeparateAvatarItem(rewards, horoscope->hub.configs);
  SetupSlots();
  slot_avatar = Part("content/avatar_container");
  // What the player has by now may be promised to others alone.
  const bool is_won = !avatars.empty();
  HoroscopeAvatar(gameplay, is_won ? avatars.front() : gameplay.GetFirstFinalReward()).Show(*slot_avatar, is_won);
  StartRoutine(LightUpStars());
}

// More rewards than the longest row has places make these smaller.
void UIMesaHoroscopeFinish::SetupSlots() {
  const Place layouts = Part("content/reward_layouts");
  SetActiveAllChildren(layouts, false);
  if (rewards.empty()) return;
  const auto found = std::ranges::find(layout_specs, std::int32_t(rewards.size()), &UIRewardUtils::LayoutSpec::rewards);
  const UIRewardUtils::LayoutSpec& spec = found == layout_specs.end() ? layout_specs.back() : *found;
  const Place layout = layouts[spec.name];
  layout.Show();
  SetActiveAllChildren(layout, false);
  std::vector<SceneObject*> holders;
  if (found == layout_specs.end())
    holders = FillRow(layout, {"reward_{0:00}"}, rewards.size());
  else
    for (const auto& name : spec.children) holders.push_back(layout[name]);
  for (const Place holder : holders) {
    holder.Show();
    // slots.size() is the index of the reward being placed, because the slot is pushed only after
    // it is filled. This keeps slots[i] matched with rewards[i] for the flight.
    RewardSlots::Fill(holder["reward_01"], rewards[slots.size()]);
    slots.push_back(holder["reward_01"]);
  }
}

Task<void> UIMesaHoroscopeFinish::LightUpStars() {
  const MesaGameplayM3Accumulation& gameplay = *horoscope->m3_gameplay;
  for (std::int32_t level = 1; level <= gameplay.GetProgressCurrent(); ++level) {
    // A lost level is skipped without a pause. Each won level takes 0.35 seconds, so four wins
    // hold back the button for 1.4 seconds.
    if (!gameplay.IsLevelWon(level)) continue;
    Part(StarPath(level)).As<Animator>().Play("open");
    co_await Seconds{0.35f};
  }
  tap_to_continue.Show();
}

// A tap counts only in the two states named here; in any other state it does nothing. Clicks on
// the window or its background and the Back button also end up here, even before the continue
// button is shown.
void UIMesaHoroscopeFinish::Next() {
  if (!anims) return CloseSelf();
  Animator& animator = *anims->helper->animator;
  if (animator.IsIn("opened")) {
    animator.SetTrigger("reward");
  } else if (animator.IsIn("opened_reward")) {
    if (!avatars.empty()) {  // it flies with the others
      tap_to_continue.Hide();
      slots.push_back(slot_avatar.Get());
      rewards.push_back(avatars.front());
    } else {
      animator.Play("close_reward");
    }
    CollectRewards();
  }
}

bool UIMesaHoroscopeFinish::OnAndroidBack() {
  Next();
  return true;
}

void UIMesaHoroscopeFinish::CollectRewards() {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 5;
  // The flight takes the place of the closing animation, so it has to be set before CloseSelf.
  anims->AnimationClose =
      UIAnimHelper::Playback(RunnableNode(UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {})));
  CloseSelf();
}

void RegisterHoroscope() {
  WindowClass::Register<UIMesaHoroscope>({.prefab = "ui/event/horoscope/horoscope_main_screen"});
  WindowClass::Register<UIMesaHoroscopeFinish>({.prefab = "ui/event/horoscope/horoscope_lockbox_screen"});
  WindowClass::Register<UIMesaHoroscopeIntro>(
      {.prefab = "ui/event/horoscope/horoscope_guide_general", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaHoroscopeStart>({.prefab = "ui/event/horoscope/horoscope_welcome"});
}

}  // namespace game
