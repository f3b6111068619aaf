#include "minievents/foster_kid/ui_mesa_foster_kid.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/scroll_view.h"
#include "engine/motion/clip_player.h"
#include "minievents/foster_kid/ui_mesa_foster_kid_side_windows.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/motion/vfx.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/windows/window_end.h"
#include "world/characters/animation_player.h"
#include "world/characters/avatars/avatars.h"
#include "world/characters/avatars/texture_render.h"

namespace game {
namespace {

constexpr const char *CONTENT = "scroll_anchor/scroll_view/viewport/content", *KID = "character_icon/image",
                     *FINAL_BOX = "btn/image/lockbox_final";
constexpr float MOOD_SECONDS = 6.4f, KID_VFX_SECONDS = 5, CLIP_FADE = 0.2f;
constexpr int KID_VFX_ORDER = 10;  // above her picture
constexpr std::array nice_looking_progress_scroll_lut{0.f, 0.1f, 0.3f, 0.52f, 0.74f, 0.95f, 1.f, 1.f};

const UIMesaReplayWindow::Types handled_events{EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::M3LivesChanged,
                                               EnumMesaUIEvent::MilestoneReached, EnumMesaUIEvent::Finished,
                                               EnumMesaUIEvent::M3RewardsIntroMain};

}  // namespace

void UIMesaFosterKid::Show(MesaFosterKid& kid) {
  SetUIMesaMode(kid);
  preferred_avatar = kid.GetAvatarIdForCurrentProgress();
  if (UI::Find<UILoadingFanBase>())
    UI::OpenSync<UIMesaFosterKid>().foster_kid = &kid;
  else
    UI::OpenAsync<UIMesaFosterKid>({.pre_init = [&kid](UIMesaFosterKid& window) {
      window.foster_kid = &kid;
    }}).Forget();
}

const UIMesaSequenceScreen::Parts& UIMesaFosterKid::GetParts() const {
  static const Parts parts{.coins = "top_panel_layout/coins_counter/plate",
                           .timer = "top_panel_layout/timer_counter/plate/text_counter",
                           .help = "help_btn_anchor/help_btn",
                           .lives = "top_panel_layout/life_counter",
                           .life_off = "baby_life_off",
                           .guide = "UIMesaFosterKidGuide"};
  return parts;
}

void UIMesaFosterKid::Start() {
  scroll = &Part("scroll_anchor/scroll_view").As<ScrollView>();
  tooltip.Init(Part("gift_message_bonus_bank"));
  SetupScreen();
  SetupCards();
  SetupMilestoneIcons();
  RefreshAvatar();
  Part(KID).OnPress([this] { StartRoutine(PlayReactionAnimation()); });
  SetupReplay(*foster_kid, handled_events);
  FillRewardsContent();
  RefreshMilestoneIcons();
}

// The track

// SetupCards gives copies of the last card numbers of their own, and hides the final box that came with them.
void UIMesaFosterKid::SetupCards() {
  std::int32_t level = 0;
  for (const Place card : FillPlaces(Part(CONTENT), "card_0{0}", std::size_t(foster_kid->gameplay->GetProgressMax()))) {
    ++level;
    if (const Place number = card.Find("btn/image/number")) number.Write(std::to_string(level));
    if (const Place box = card.Find(FINAL_BOX)) box.Hide();
  }
}

Place UIMesaFosterKid::Card(std::int32_t level) {
  return Part(std::string(CONTENT) + Format("/card_0{0}", {level}));
}

// The table is for a way of seven levels, and is stretched to fit others.
float UIMesaFosterKid::ScrollTargetPositionForProgress(std::int32_t progress) const {
  const auto& lut = nice_looking_progress_scroll_lut;
  const auto last = float(lut.size() - 1);
  const float at =
      std::clamp(float(progress) * last / float(std::max(foster_kid->gameplay->GetProgressMax(), 1)), 0.f, last);
  const auto before = std::size_t(at);
  return Lerp(lut[before], lut[std::min(before + 1, lut.size() - 1)], at - float(before));
}

void UIMesaFosterKid::SetHighlightActive(SceneObject& highlight, bool active) {
  if (!IsIn(highlight, active ? "opened" : "closed")) PlayState(highlight, active ? "open" : "close");
}

void UIMesaFosterKid::DisplayProgress(std::int32_t progress) {
  displayed_progress = progress;
  RefreshRewardsScroll();
  RefreshAvatar();
}

void UIMesaFosterKid::RefreshRewardsScroll() {
  SetupPlayButton();
  FillRewardsContent();
}

void UIMesaFosterKid::FillRewardsContent() {
  scroll->SetVerticalPosition(ScrollTargetPositionForProgress(displayed_progress));
  for (std::int32_t level = 0; level < foster_kid->gameplay->GetProgressMax(); ++level) {
    const Place card = Card(level + 1);
    const bool is_done = level < displayed_progress, is_current = level == displayed_progress;
    card["btn/image/icon"].Show(is_done || is_current);
    card["btn/image/text_question_mark"].Show(!is_done && !is_current);
    const Place tag = card["btn/image/progress_tag/progress_earned_tag"];
    tag.Show(is_done);
    if (is_done) PlayState(tag, "opened");
    card["btn"].OnPress([this, is_current] {
      if (is_current)
        OnPlay();
      else
        StartRoutine(ScrollFocusOnProgress(displayed_progress));
    });
    SetHighlightActive(card["highlight_vfx"], is_current);
  }
}

// The last box is the greatest, on a card that has one. Gifts from beyond the ends of the way hang on its first and
// last card.
void UIMesaFosterKid::SetupMilestoneIcons() {
  const auto& milestones = foster_kid->conf.milestones;
  const std::int32_t last_card = foster_kid->gameplay->GetProgressMax();
  for (std::int32_t i = 0; i < std::ssize(milestones); ++i) {
    const ConfMesaMilestoneReward& milestone = milestones[std::size_t(i)];
    const Place card = Card(std::max(1, std::min(milestone.progress, last_card)));
    SceneObject* const final_box = i + 1 == std::ssize(milestones) ? card.Find(FINAL_BOX) : nullptr;
    const Place box = final_box ? Place(*final_box) : card["lockbox_container"];
    PlayState(box, "opened");
    milestone_icons.push_back(box);
    if (final_box) {
      tooltip.Bind(box, foster_kid->RewardOfMilestone(i));
      continue;
    }
    const Place tag = box["tag_rope_anim/lockbox_tag"];
    tag["lockbox_icons/lockbox_icon_01"].Show(i == 0);
    tag["lockbox_icons/lockbox_icon_02"].Show(i != 0);
    tooltip.Bind(tag, foster_kid->RewardOfMilestone(i));
  }
}

void UIMesaFosterKid::RefreshMilestoneIcons() {
  for (std::size_t i = 0; i < milestone_icons.size(); ++i) milestone_icons[i]->SetActive(!IsGiftGiven(std::int32_t(i)));
}

// The kid

void UIMesaFosterKid::RefreshAvatar() {
  preferred_avatar = foster_kid->GetAvatarIdForProgress(displayed_progress);
  current_avatar = &UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UIMesaFosterKid::ReplaceAvatarAnimation(const std::string& name) {
  const bool has_toy = GetAvatarSpec().clip_name.find("_toy") != std::string::npos;
  ReplaceAvatarAnimationFullname("baby/baby@baby_" + name + (has_toy ? "_toy" : ""));
}

void UIMesaFosterKid::ReplaceAvatarAnimationFullname(const std::string& clip) {
  auto& clips = AsComponent<ClipPlayer>(current_avatar->Owner());
  EnsureClip(clips, clip);
  clips.CrossFade(clip, CLIP_FADE);
}

Task<void> UIMesaFosterKid::PlayReactionAnimation() {
  const Place image = Part(KID);
  image->Get<Graphic>()->takes_pointer = false;
  ReplaceAvatarAnimationFullname(GetAvatarSpec().reaction_clip_name);
  co_await Seconds{1.5f};
  ReplaceAvatarAnimationFullname(GetAvatarSpec().clip_name);
  image->Get<Graphic>()->takes_pointer = true;
}

void UIMesaFosterKid::ShowKidVFX(const std::string& effect) {
  if (effect.empty()) return;
  VFX& vfx = VFX::Create(effect);
  vfx.ttl(KID_VFX_SECONDS);
  const Place spot = Part(KID)["vfx_spot"];
  vfx.pos(spot->transform.Position());
  vfx.DrawAbove(spot, KID_VFX_ORDER);
}

// Replay of the events since the last look

Task<void> UIMesaFosterKid::HandleMesaFinished(EventPtr uie) {
  if (std::dynamic_pointer_cast<MesaUIEventFinished>(uie)->success()) {
    const WindowEnd end;
    UI::OpenAsync(WindowClass::Named("UIMesaFosterKidComplete"), {.and_then = end}).Forget();
    co_await end.Comes();
  }
  ReturnToIdle(false);
}

Task<void> UIMesaFosterKid::AnimateUIEvent(EventPtr uie) {
  if (auto progress = std::dynamic_pointer_cast<MesaUIEventProgressChanged>(uie))
    co_await AnimateProgressChange(progress);
  else if (auto milestone = std::dynamic_pointer_cast<MesaUIEventMilestoneReached>(uie))
    co_await AnimateMilestoneReward(milestone);
  else if (auto lives = std::dynamic_pointer_cast<MesaUIEventM3LivesChanged>(uie))
    co_await AnimateLivesChange(lives);
  else if (uie->type == EnumMesaUIEvent::M3RewardsIntroMain)
    co_await AnimateRewardIntro();
}

Task<void> UIMesaFosterKid::AnimateProgressChange(std::shared_ptr<MesaUIEventProgressChanged> uie) {
  const std::int32_t was = uie->progress_was(), now = uie->progress_now();
  DisplayProgress(was);
  RefreshMilestoneIcons();
  if (now > 0) {
    const Place tag = Card(now)["btn/image/progress_tag/progress_earned_tag"];
    tag.Show();
    PlayState(tag, "open");
    co_await Seconds{1};
  }
  ShowKidVFX(foster_kid->GetVFXPrefabForProgress(now));
  co_await Seconds{1.5f};
  displayed_progress = now;
  RefreshAvatar();
  if (was < now) {
    ReplaceAvatarAnimation("happy");
    Sound::PlayOnceAt("sound/ui/orphan_baby/win_laugh");
  }
  co_await Seconds{MOOD_SECONDS};
  RefreshAvatar();
  co_await ScrollFocusOnProgress(now);
  StartRoutine(RefreshRewardsHighlightWhenPossible());
}

Task<void> UIMesaFosterKid::ScrollFocusOnProgress(std::int32_t progress) {
  co_await AnimateScroll(scroll, scroll->VerticalPosition(), ScrollTargetPositionForProgress(progress), 0.5f);
}

Task<void> UIMesaFosterKid::RefreshRewardsHighlightWhenPossible() {
  while (IsReplaying()) co_await NextFrame{};
  RefreshRewardsScroll();
}

Task<void> UIMesaFosterKid::AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie) {
  SceneObject& icon = *milestone_icons.at(std::size_t(uie->milestone_index()));
  icon.SetActive(true);
  PlayState(icon, "close");
  co_await Seconds{0.25f};
  const WindowEnd end = OpenMilestone(*uie, icon.transform.Position());
  co_await end.Comes();
}

Task<void> UIMesaFosterKid::AnimateLivesChange(std::shared_ptr<MesaUIEventM3LivesChanged> uie) {
  if (uie->lives_now() >= uie->lives_was()) {
    ShowKidVFX("effects/_events/baby/baby_universal_positive_vfx");
    SetupLivesCounter(uie->lives_now());
    co_return;
  }
  DisplayProgress(ProgressBeforeReplay());
  SetupLivesCounter(uie->lives_was());
  ReplaceAvatarAnimation("crying");
  Sound::PlayOnceAt("sound/ui/orphan_baby/fail_cry");
  co_await Seconds{MOOD_SECONDS};
  SetupLivesCounter(uie->lives_now());
  RefreshAvatar();
}

Task<void> UIMesaFosterKid::AnimateRewardIntro() {
  is_in_reward_intro_anim = true;
  co_await Seconds{0.5f};
  while (UI::FindActiveWindow(WindowClass::Named("UIMesaFosterKidGuide"), UI::Any)) co_await NextFrame{};
  for (const Ref<SceneObject>& icon : milestone_icons) icon->SetActive(false);
  UIExtensions::EnableUIInput(*this, false);
  float at = 0;
  for (std::size_t i = 0; i < milestone_icons.size(); ++i) {
    if (foster_kid->milestones.IsComplete(std::int32_t(i))) continue;
    const float to = ScrollTargetPositionForProgress(foster_kid->conf.milestones[i].progress);
    if (to != at) co_await AnimateScroll(scroll, at, to, std::abs(to - at) * 2, false);
    at = to;
    milestone_icons[i]->SetActive(true);
    PlayState(*milestone_icons[i], "open");
    co_await Seconds{1};
  }
  co_await Seconds{0.5f};
  co_await AnimateScroll(scroll, at, 0, 1);
  is_in_reward_intro_anim = false;
}

}  // namespace game
