/*
 * Draws the win streak as it stood, then plays its change to the new value. SafeStart sets up the
 * plates, buds, bar and text from the current_ fields and starts FillProgress, which waits for the
 * opening animation, moves the bar and swaps the buds when the reward changes. As the bar moves,
 * OnFillProgress turns its position back into a streak for the text. The row, the rewards and both
 * Progress values must be set before SafeStart.
 */
#include "events/popups/ui_gvnt_win_streaks_reward.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/math_utils.h"
#include "core/text/format.h"
#include "engine/base/numbers.h"
#include "engine/drawing/particle_system.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "services/haptics.h"
#include "ui/motion/tween.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* CARD = "cards_right_layout/card_anchor/card_anim/card01/image";
constexpr float FILL_SECONDS = 0.5f, BUD_FLIGHT_SECONDS = 0.75f, COUNT_SECONDS = 1.1f;

std::string InCard(const std::string& path) {
  return std::string(CARD) + "/" + path;
}

}  // namespace

// gvnt_ws and box come first, since the plates, the ribbons and FindBud choose their parts by
// them.
void UIGvntWinStreaksReward::SafeStart() {
  gvnt_ws = &dynamic_cast<const GvntWinStreaksRewards&>(*base_gvnt);
  box = SizeOfBox(*gvnt_ws, current_reward.proto_id);
  InitAnims();
  PlayVibration();
  InitPlates();
  InitWinStreakWidget();
  Part("cards_right_layout/card_anchor/card_anim/card01").OnPress([this] { OnCardClick(); });
  Part("character_icon").Show();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), UIAvatarSpec::Rire("win", "win_reward_idle"));
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
  InitBuds();

  progressbar = &LinearSmoothProgressBar::Setup(Part(InCard("progressbar")), {}, {},
                                                [this](float value) { OnFillProgress(value); });
  text_progress = Part(InCard("text_progress"));
  UpdateProgressBar(current_progress.value, current_progress);
  UpdateProgressText(current_progress.value, current_progress);
  StartRoutine(FillProgress());
}

// The clip names end in the number of buds: 2 gives open_two and close_two. A mahjong box takes
// the clips for one, whatever its amount.
void UIGvntWinStreaksReward::InitAnims() {
  if (!anims) return;
  const std::int64_t buds = row->is_mahjong ? 1 : current_reward.amount;
  const std::string number = buds == 1 ? "one" : buds == 2 ? "two" : "three";
  anims->AnimationOpen = NameHash("open_" + number);
  anims->AnimationClose = NameHash("close_" + number);
}

void UIGvntWinStreaksReward::PlayVibration() const {
  using enum EnumVibration;
  const std::int64_t buds = current_reward.amount;
  Haptics::Vibrate(buds == 1 ? UIGvntYouWinOneItem : buds == 2 ? UIGvntYouWinTwoItems : UIGvntYouWinThreeItems);
}

// Rewards that were won

void UIGvntWinStreaksReward::InitPlates() {
  if (row->is_mahjong)
    InitCounterPlate();
  else
    InitRewardPlates();
}

// The lists follow the order of GvntBoxSize, so one part of three is shown, or none for None. The
// bud conditions add up: an amount of 2 shows the first and second bud and hides the third.
void UIGvntWinStreaksReward::InitRewardPlates() {
  const std::string text = "object_text_anchor/object_text_anim/text_you_won_0",
                    one = "object_icon_one_anchor/object_icon_one_anim/bud_0",
                    two = "object_icon_two_anchor/object_icon_two_anim/bud_second_0",
                    three = "object_icon_three_anchor/object_icon_three_anim/bud_third_0",
                    shine = "vfx_anchor/vfx_anim/vfx_shining_pivot/";
  const auto by_size = [](const std::string& path) { return std::array{path + "1", path + "2", path + "3"}; };
  for (const std::string& title : by_size(text)) Part(title).Write(base_gvnt->texts.win_streaks_reward_title());
  ShowForBox(*this, box, by_size(text));
  ShowForBox(*this, box, {shine + "gold_shining_vfx", shine + "blue_shining_vfx", shine + "pink_shining_vfx"});
  ShowForBox(*this, box, by_size(one), current_reward.amount > 0);
  ShowForBox(*this, box, by_size(two), current_reward.amount > 1);
  ShowForBox(*this, box, by_size(three), current_reward.amount > 2);
}

// Writes the amount without the bonus; PlayBonusAnim counts on from it. applied_reward must not be
// empty, as at(0) would throw.
void UIGvntWinStreaksReward::InitCounterPlate() {
  Part("object_icon_one_anchor/text_counter").Write(Format("x{0}", {applied_reward.at(0).amount}));
  Part("object_icon_one_anchor/text_counter_shining_vfx").Hide();
  for (const char* part :
       {"object_icon_one_anchor/object_icon_one_anim/bud_01", "vfx_anchor/vfx_anim/vfx_shining_pivot/blue_shining_vfx",
        "object_text_anchor/object_text_anim/text_you_won_01"})
    Part(part).Show();
  Part("object_text_anchor/object_text_anim/text_you_won_01").Write(base_gvnt->texts.win_streaks_reward_title());
}

void UIGvntWinStreaksReward::InitWinStreakWidget() {
  const std::string card = "cards_right_layout/card_anchor/card_anim/";
  ShowForBox(*this, box, {card + "card01/plate_01", card + "card01/plate_02", card + "card01/plate_03"});
  ShowForBox(*this, box, {card + "ribbons/ribbon_01", card + "ribbons/ribbon_02", card + "ribbons/ribbon_03"});
  const std::string top = "cards_right_layout/ribbons_top/ribbon_line_top";
  // The top ribbons are optional: a layout without them is skipped.
  if (FindPart("cards_right_layout/ribbons_top")) ShowForBox(*this, box, {top, top + "_02", top + "_03"});
}

// A middle box with 2 buds in the group icons gives icons/bud_02_two. Amounts above 3 use the part
// for three, and an item that is none of the boxes uses column 1. Callers must test for null.
SceneObject* UIGvntWinStreaksReward::FindBud(const char* group, const ItemAmount& reward) {
  constexpr const char* NUMBERS[] = {"one", "two", "three"};
  if (reward.amount < 1) return nullptr;
  const GvntBoxSize size = SizeOfBox(*gvnt_ws, reward.proto_id);
  const int column = row->is_mahjong || size == GvntBoxSize::None ? 1 : int(size) + 1;
  const char* const number = NUMBERS[std::min<std::int64_t>(reward.amount, 3) - 1];
  return FindPart(InCard(Format("{0}/bud_0{1}_{2}", {group, column, number})));
}

// Finds the buds of both states but shows the current ones alone; the next ones wait for
// SwitchBuds.
void UIGvntWinStreaksReward::InitBuds() {
  SetActiveAllChildren(Part(InCard("icons")), false);
  SetActiveAllChildren(Part(InCard("rewards")), false);
  current_main_bud_icon = FindBud("icons", current_reward);
  next_main_bud_icon = FindBud("icons", new_reward);
  if (current_progress.HasNext()) current_progression_bud_icon = FindBud("rewards", current_progress.next_buds);
  if (new_progress.HasNext()) next_progression_bud_icon = FindBud("rewards", new_progress.next_buds);
  if (current_main_bud_icon) current_main_bud_icon->SetActive(true);
  if (!current_progression_bud_icon) return;
  current_progression_bud_icon->SetActive(true);
  AsComponent<Animator>(*current_progression_bud_icon).SetTrigger("opened");
}

void UIGvntWinStreaksReward::OnCardClick() {
  base_gvnt->ui_actions.WinStreaksInfo(new_progress.value, max_progress, new_reward, max_reward);
}

// The streak

float UIGvntWinStreaksReward::Ratio(std::uint32_t value, const Progress& range) const {
  if (range.reward == range.next_reward) return 0;
  // In a range of 3 to 7 a streak of 5 gives 2 / 4 = 0.5. The casts come first because unsigned
  // values would wrap for a streak below the range; as a float it is negative and becomes 0.
  return Clamp01((float(value) - float(range.reward)) / (float(range.next_reward) - float(range.reward)));
}

void UIGvntWinStreaksReward::UpdateProgressBar(std::uint32_t value, const Progress& range) {
  progressbar->SetProgress(Ratio(value, range), false);
  progressbar->Owner().SetActive(range.HasNext() && value < max_progress);
}

// The text counts from the start of the range: a streak of 5 between 3 and 7 reads 2/4.
void UIGvntWinStreaksReward::UpdateProgressText(std::uint32_t value, const Progress& range) {
  const float steps = float(range.next_reward) - float(range.reward);
  if (text_progress) text_progress.Write(Format("{0}/{1}", {Round(Ratio(value, range) * steps), Round(steps)}));
  text_progress.Show(range.HasNext() && value < max_progress);
}

// For a rise from 4 to 6 between 3 and 7 the bar runs from 0.25 to 0.75; at 0.5 the share is 0.5,
// the streak 5 and the text 2/4. On a loss the target is the start of the range, and the negative
// distance still gives a share from 0 to 1.
void UIGvntWinStreaksReward::OnFillProgress(float bar_value) {
  const float from = float(current_progress.value);
  const float to = float(std::max(new_progress.value, current_progress.reward));
  const float distance = finish_progress_percent - start_progress_percent;
  const float share = distance == 0 ? 0 : Clamp01((bar_value - start_progress_percent) / distance);
  const float target = new_progress.value > current_progress.value ? to : float(current_progress.reward);
  UpdateProgressText(std::uint32_t(from + (target - from) * share), current_progress);
}

Task<void> UIGvntWinStreaksReward::FillProgress() {
  // IsPlaying is false until the clip has begun, so without this frame the wait below could end at
  // once.
  co_await NextFrame{};
  const auto has_opened = [this] { return !anims || !anims->helper->IsPlaying(anims->AnimationOpen); };
  co_await Until(has_opened);
  if (new_progress.value == current_progress.value) co_return;
  const bool is_forward = new_progress.value > current_progress.value;
  const bool is_new_reward = new_progress.reward != current_progress.reward;
  // On a loss the buds change before the bar drains. The bar and its text may have been hidden at
  // the top streak, so they are shown again.
  if (!is_forward) {
    if (is_new_reward) SwitchBuds();
    progressbar->Owner().SetActive(true);
    text_progress.Show();
  }
  // OnFillProgress reads both percents while the bar moves, so they are set before SetProgress. A
  // rise is measured in the old range: a streak of 8 in 3 to 7 fills it to 1, and the new range
  // follows.
  start_progress_percent = progressbar->GetProgress();
  finish_progress_percent = is_forward ? Ratio(new_progress.value, current_progress) : 0;
  progressbar->SetProgress(finish_progress_percent, true, FILL_SECONDS);
  co_await Seconds{FILL_SECONDS};
  if (is_forward && is_new_reward) {
    UpdateProgressBar(new_progress.value, new_progress);
    UpdateProgressText(new_progress.value, new_progress);
    co_await UpgradeBuds();
  }
  if (!applied_bonus_reward.empty()) co_await PlayBonusAnim();
}

// A copy flies, so the original can be hidden at once and keeps its place. If either bud is
// missing, they are switched without a flight.
Task<void> UIGvntWinStreaksReward::UpgradeBuds() {
  if (current_progression_bud_icon && current_main_bud_icon) {
    const Ref<SceneObject> flying = &CloneTpl(*current_progression_bud_icon);
    flying->SetParent(Part(CARD), Keep::World);
    current_progression_bud_icon->SetActive(false);
    AsComponent<Animator>(*flying).SetTrigger("opened");
    // The scale is the ratio of the widths: from 60 to 120 wide it is 2.
    const float scale = AsComponent<RectTransform>(*current_main_bud_icon).Size().x /
                        AsComponent<RectTransform>(*current_progression_bud_icon).Size().x;
    Tween::SpawnChip(*flying, current_main_bud_icon->transform.Position(), BUD_FLIGHT_SECONDS, scale, true);
    co_await Seconds{BUD_FLIGHT_SECONDS};
    if (flying) flying->Destroy();
  }
  SwitchBuds();
}

// Hiding comes before showing, since an old and a next bud can be the same part, which would
// otherwise end up hidden.
void UIGvntWinStreaksReward::SwitchBuds() {
  for (const auto* old : {&current_main_bud_icon, &current_progression_bud_icon})
    if (*old) (*old)->SetActive(false);
  if (next_main_bud_icon) next_main_bud_icon->SetActive(true);
  if (!next_progression_bud_icon) return;
  next_progression_bud_icon->SetActive(true);
  AsComponent<Animator>(*next_progression_bud_icon).SetTrigger("open");
}

// With 10 given and a bonus of 5 the counter runs from x10 to x15. The first bonus item alone
// counts; FillProgress has checked that there is one.
Task<void> UIGvntWinStreaksReward::PlayBonusAnim() {
  if (!row->is_mahjong) co_return;
  const Place shine = Part("object_icon_one_anchor/text_counter_shining_vfx");
  shine.Show();
  const float begin = float(applied_reward.at(0).amount), end = begin + float(applied_bonus_reward[0].amount);
  UIExtensions::AnimateNumber(*this, COUNT_SECONDS, begin, end, [this](float value) {
    Part("object_icon_one_anchor/text_counter").Write(Format("x{0}", {Round(value)}));
  });
  co_await Seconds{COUNT_SECONDS};
  shine.Hide();
}

void UIGvntWinStreaksReward::OnClose() {
  Haptics::Vibrate(EnumVibration::UIGvntYouWinClose);
  UIGvntBase::OnClose();
}

bool UIGvntWinStreaksReward::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
