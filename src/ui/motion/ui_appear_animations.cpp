#include "ui/motion/ui_appear_animations.h"

#include "common/object_tree.h"
#include "engine/device/audio.h"
#include "script/nodes/flow_nodes.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"

namespace game {
namespace {

void PlaySound(const std::string& path) {
  if (AudioClip* clip = path.empty() ? nullptr : AudioClip::Find(path)) Sound::PlayOnceAt(*clip, {});
}

}  // namespace

UIAppearAnimations& UIAppearAnimations::Setup(Place object) {
  return AddComponentOnce<UIAppearAnimations>(object);
}

void UIAppearAnimations::OnCreated() {
  helper = &AddComponentOnce<UIAnimHelper>(Owner());
  if (const auto* window = Owner().Get<UIWindowBase>()) UINAME = BareName(typeid(*window));
  listening = AddComponentOnce<AnimationEventListner>(Owner()).on_event.Subscribe(
      [this](const std::string& name) { OnAnimationEvent(name); });
}

void UIAppearAnimations::Start() {
  sound = Owner().Get<UISound>();
  if (!manual) PlayOpenAnim();
}

void UIAppearAnimations::PlayOpenAnim() {
  PlayOpenSound();
  if (!IsGone() && helper) helper->Play(AnimationOpen);
}

void UIAppearAnimations::ScheduleOpenAnim() {
  UI::ConveyorSchedule(MakeNode<SysScript::DelegateExecOnce>([self = Ref(this)] {
    if (self) self->PlayOpenAnim();
  }));
}

void UIAppearAnimations::HideUI(Action OnAnimStart, Action OnAnimDone) {
  PlayCloseSound();
  if (!manual && (!helper || helper->IsPlaying(AnimationClose))) {
    if (OnAnimStart) OnAnimStart();
    if (OnAnimDone) OnAnimDone();
    UI::RollbackBackgroundTint();
    return;
  }
  const int last = AnimationClose.ClipsCount() - 1;
  UIAnimHelper::Clip clip = AnimationClose.ClipAt(last);
  clip.returns_tint = true;
  AnimationClose.ReplaceClipAt(last, std::move(clip));
  BlockOtherUIs(true);
  const Ref self(this);
  if (OnAnimStart) OnAnimStart();
  if (!self) return;  // what comes next has closed all windows at once
  const bool plays = helper->HasRequiredStates(AnimationClose);
  helper->PlayThenDo(AnimationClose, [this, plays, OnAnimDone = std::move(OnAnimDone)] {
    BlockOtherUIs(false);
    if (OnAnimDone) OnAnimDone();
    if (!plays) UI::RollbackBackgroundTint();
  });
}

void UIAppearAnimations::BlockOtherUIs(bool block) {
  is_playing_blocking_close_animation = block && can_block_other_uis;
  if (!is_playing_blocking_close_animation) return;
  UI::ConveyorSchedule(
      MakeNode<SysScript::DelegateWaitWhile>([self = Ref(this)] { return self && self->IsPlayingBlockingAnim(); }));
}

void UIAppearAnimations::OnAnimationEvent(const std::string& name) {
  if (name == SYNC_EVENT_NAME) BlockOtherUIs(false);
}

void UIAppearAnimations::PlayOpenSound() {
  if (sound) PlaySound(sound->open);
}

void UIAppearAnimations::PlayCloseSound() {
  if (sound) PlaySound(sound->close);
}

}  // namespace game
