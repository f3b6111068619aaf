#include "minievents/nestling/ui_mesa_nestling.h"

#include <algorithm>
#include <array>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/scroll_view.h"
#include "minievents/nestling/mesa_nestling_behaviour.h"
#include "minievents/nestling/ui_mesa_nestling_side_windows.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/window_end.h"

namespace game {
namespace {

constexpr const char* CONTENT = "scroll_anchor/scroll_view/viewport/content/";
constexpr std::array progress_path{
    "background_part01/level_01", "background_part01/level_02", "background_part01/level_03",
    "background_part02/level_04", "background_part02/level_05", "background_part02/level_06",
    "background_part02/level_07", "background_part02/level_08", "background_part02/level_09"};
constexpr std::array reward_path{"background_part01/gift_01", "background_part02/gift_02", "background_part03/gift_03"};
constexpr std::array levels_before_gifts{3, 6};  // the last one lies beside the nest
constexpr std::array reward_path_scroll{0.3014128f, 0.6990043f, 1.f};
constexpr const char *OpenWithoutHud = "open_02", *OpenHud = "open_hud", *LIVES_PLATE = "life_counter/plate_bottom";

std::size_t GiftPlace(std::int32_t milestone) {
  return std::min(std::size_t(milestone), reward_path.size() - 1);
}

const UIMesaReplayWindow::Types handled_events{EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::M3LivesChanged,
                                               EnumMesaUIEvent::MilestoneReached, EnumMesaUIEvent::Finished,
                                               EnumMesaUIEvent::M3RewardsIntroMain};

}  // namespace

void UIMesaNestling::Show(MesaNestling& bird) {
  SetUIMesaMode(bird);
  if (UI::Find<UILoadingFanBase>())
    UI::OpenSync<UIMesaNestling>().nestling = &bird;
  else
    UI::OpenAsync<UIMesaNestling>({.init = [&bird](UIMesaNestling& window) { window.nestling = &bird; }}).Forget();
}

const UIMesaSequenceScreen::Parts& UIMesaNestling::GetParts() const {
  static const Parts parts{.coins = "coins_counter/plate",
                           .timer = "timer_counter/plate/text_counter",
                           .help = "help_btn_anchor/help_btn",
                           .lives = "life_counter/counter",
                           .life_off = "life_off",
                           .guide = "UIMesaNestlingGuide"};
  return parts;
}

void UIMesaNestling::Start() {
  if (!nestling->IsTutored() && anims) anims->AnimationOpen = NameHash(OpenWithoutHud);
  mnb = &game::GetChild<MesaNestlingBehaviour>(Owner());
  scroll = &Part("scroll_anchor/scroll_view").As<ScrollView>();
  tooltip.Init(Part("tooltip"));
  SetupScreen();
  SetupReplay(*nestling, handled_events);
  DisplayProgress(displayed_progress, DisplayProgressMode::ONLY_MARK);
  SetupMilestoneIcons();
  mnb->nestling_current_path = GetNestlingProgress(displayed_progress);
  if (nestling->IsTutored()) mnb->Focus();
}

// OnLivesShown shows, when there are no feathers left, a plate that says when they come back.
void UIMesaNestling::OnLivesShown() {
  const Place plate = Part(SAFE_AREA + std::string("top_panel_anchor/top_panel_anim/") + LIVES_PLATE);
  plate.Show(displayed_lives == 0 && nestling->m3_gameplay->LivesComeBackInTime());
  const Place text = plate["text_timer"];
  if (!text->Get<TimerView>())
    text->Add<TimerView>().Init([gameplay = nestling->m3_gameplay] { return gameplay->GetCooldownLeft(); });
}

void UIMesaNestling::DisplayProgress(std::int32_t progress, DisplayProgressMode mode) {
  for (std::int32_t i = 0; i < std::ssize(progress_path); ++i) {
    const Place mark = Part(std::string(CONTENT) + progress_path[std::size_t(i)]);
    const bool is_used = i < nestling->gameplay->GetProgressMax();
    mark["level_anim"].Show(is_used);  // the leaf stays for the bird
    if (!is_used) continue;
    mark["level_anim/plate/counter/text_counter"].Write(std::to_string(i + 1));
    if (i < progress) {
      SetTrigger(mark, "mark");
    } else if (mode == DisplayProgressMode::REOPEN) {
      SetTrigger(mark, "reopen");
    } else if (mode == DisplayProgressMode::RESET) {
      mark.As<Animator>().ResetTrigger("mark");
      PlayState(mark, "opened");
    }
  }
  displayed_progress = progress;
  SetupPlayButton();
}

void UIMesaNestling::SetupMilestoneIcons() {
  const std::int32_t count = std::int32_t(nestling->conf.milestones.size());
  for (std::int32_t i = 0; i < std::ssize(reward_path); ++i) Gift(i).Show(i < count);
  for (std::int32_t i = 0; i < count; ++i) ShowGift(i);
}

// Gift lets those that the tree has no place for lie with the last one.
Place UIMesaNestling::Gift(std::int32_t milestone) {
  return Part(std::string(CONTENT) + reward_path[GiftPlace(milestone)]);
}

void UIMesaNestling::ShowGift(std::int32_t milestone) {
  const Place gift = Gift(milestone);
  if (IsGiftGiven(milestone)) PlayState(gift["image"], "closed");
  if (!RewardOf(milestone).empty()) gift.OnPress([this, milestone] { StartRoutine(ShowTooltip(milestone)); });
}

Task<void> UIMesaNestling::ShowTooltip(std::int32_t milestone) {
  if (IsGiftGiven(milestone)) co_return;  // its leaf is empty
  UIExtensions::EnableUIInput(*this, false);
  co_await mnb->ScrollFocusOnProgress(reward_path_scroll[GiftPlace(milestone)], 0.5f);
  UIExtensions::EnableUIInput(*this, true);
  tooltip.Show(Gift(milestone), RewardOf(milestone));
}

bool UIMesaNestling::HasTakenGiftAt(std::int32_t progress) const {
  const std::vector<ConfMesaMilestoneReward>& gifts = nestling->conf.milestones;
  const auto gift = std::ranges::find(gifts, progress, &ConfMesaMilestoneReward::progress);
  return gift != gifts.end() && IsGiftGiven(std::int32_t(gift - gifts.begin()));
}

// GetNestlingProgress counts two leaves more than there are levels: those of the first gifts, where the bird rests.
int UIMesaNestling::GetNestlingProgress(std::int32_t progress) const {
  if (progress >= nestling->gameplay->GetProgressMax()) return mnb->Home();
  int flights = progress + (nestling->IsTutored() && displayed_lives > 0);
  for (const std::int32_t level : levels_before_gifts)
    if (progress > level || (progress == level && HasTakenGiftAt(level))) ++flights;
  return flights;
}

Task<void> UIMesaNestling::AnimateUIEvent(EventPtr uie) {
  if (auto milestone = std::dynamic_pointer_cast<MesaUIEventMilestoneReached>(uie))
    co_await AnimateMilestoneReward(milestone);
  else if (auto progress = std::dynamic_pointer_cast<MesaUIEventProgressChanged>(uie))
    co_await AnimateProgressChange(progress);
  else if (auto lives = std::dynamic_pointer_cast<MesaUIEventM3LivesChanged>(uie))
    co_await AnimateLivesChange(lives);
  else if (uie->type == EnumMesaUIEvent::M3RewardsIntroMain)
    co_await AnimateRewardIntro();
}

Task<void> UIMesaNestling::DisplayProgressLater(std::int32_t progress) {
  co_await Seconds{0.5f};
  DisplayProgress(progress, DisplayProgressMode::ONLY_MARK);
}

Task<void> UIMesaNestling::AnimateProgressChange(std::shared_ptr<MesaUIEventProgressChanged> uie) {
  const std::int32_t was = uie->progress_was(), now = uie->progress_now();
  if (now < was) co_return;
  DisplayProgress(was, DisplayProgressMode::RESET);
  mnb->nestling_current_path = GetNestlingProgress(was);
  co_await Seconds{0.5f};
  StartRoutine(DisplayProgressLater(now));
  while (mnb->nestling_current_path < GetNestlingProgress(now)) co_await mnb->Follow();
  if (mnb->nestling_current_path == mnb->Home()) co_await mnb->Hug();
}

Task<void> UIMesaNestling::AnimateLivesChange(std::shared_ptr<MesaUIEventM3LivesChanged> uie) {
  if (uie->lives_now() >= uie->lives_was()) {
    mnb->nestling_current_path = 0;
    co_await mnb->Follow();
    SetupLivesCounter(uie->lives_now());
    co_return;
  }
  DisplayProgress(ProgressBeforeReplay(), DisplayProgressMode::ONLY_MARK);
  SetupLivesCounter(uie->lives_was());
  if (uie->lives_now() < 1) {
    mnb->nestling_current_path = GetNestlingProgress(displayed_progress);
    mnb->Focus();
    co_await mnb->Fall();
    DisplayProgress(0, DisplayProgressMode::REOPEN);
  } else {
    SetTrigger(*mnb->nestling, "wait");
    co_await Seconds{2.4f};
  }
  SetupLivesCounter(uie->lives_now());
}

// The window's one way out is to take the gift.
Task<void> UIMesaNestling::AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie) {
  SetTrigger(Gift(uie->milestone_index())["image"], "close");
  const WindowEnd end = OpenMilestone(*uie);
  co_await end.Comes();
  if (mnb->nestling_current_path < GetNestlingProgress(displayed_progress)) mnb->StartRoutine(mnb->Follow());
}

Task<void> UIMesaNestling::ShineGift(std::int32_t milestone) {
  const Place image = Gift(milestone)["image"];
  SetTrigger(image, "shine");
  co_await Seconds{2.5f};
  SetTrigger(image, "close_shine");
}

// The lesson opens the guide; this begins once the player has read it.
Task<void> UIMesaNestling::AnimateRewardIntro() {
  is_in_reward_intro_anim = true;
  const WindowClass& guide = WindowClass::Named(GetParts().guide);
  while (!nestling->IsTutored() && !UI::FindActiveWindow(guide, UI::Any)) co_await NextFrame{};
  while (UI::FindActiveWindow(guide, UI::Any)) co_await NextFrame{};
  UIExtensions::EnableUIInput(*this, false);
  SetTrigger(*mnb->veraz_nestling, "worry");
  StartRoutine(ShineGift(2));
  co_await mnb->ScrollFocusOnProgress(1, 1);
  co_await Seconds{0.5f};
  for (const std::int32_t gift : {1, 0}) {
    StartRoutine(ShineGift(gift));
    co_await mnb->ScrollFocusOnProgress(reward_path_scroll[GiftPlace(gift)], 1);
    co_await Seconds{0.25f};
  }
  co_await mnb->ScrollFocusOnProgress(0, 1);
  co_await Seconds{0.25f};
  if (mnb->nestling_current_path < GetNestlingProgress(displayed_progress)) co_await mnb->Follow();
  if (anims) {
    anims->AnimationOpen = NameHash(OpenHud);
    anims->PlayOpenAnim();
  }
  co_await Seconds{0.25f};
  is_in_reward_intro_anim = false;
}

}  // namespace game
