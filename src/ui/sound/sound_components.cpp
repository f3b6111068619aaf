/*
 * Gives layouts their sounds: clicks go through one shared source that outlives scenes, and sounds
 * on enable go through Sound. InitSource makes that source and hooks AnswerClick into the input,
 * so buttons without a ClickSound answer as well. The loading mute checks its condition anew in
 * each update.
 */
#include "ui/sound/sound_components.h"

#include <utility>

#include "common/g.h"
#include "common/game_loop.h"
#include "common/object_tree.h"
#include "engine/canvas/button.h"
#include "engine/input/clicks.h"
#include "engine/scene/scene.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

void Click(const std::string& path) {
  if (AudioClip* clip = path.empty() ? nullptr : AudioClip::Find(path)) ClickSound::aus->PlayOneShot(*clip);
}

// AnswerClick lets every button click, so that no layout can forget it. One that does not give way under the finger is
// a background that takes taps.
void AnswerClick(const SceneObject& clicked) {
  const auto* button = clicked.Get<Selectable>();
  if (!button || !button->IsEnabled() || !button->IsInteractable() || button->pressed_scale == 1) return;
  // A button with a ClickSound is left to it, even if its paths are empty.
  if (ClickSound::aus && !clicked.Get<ClickSound>()) Click("ui/button_click");
}

}  // namespace

void ClickSound::InitSource() {
  if (aus) return;
  engine::before_click = AnswerClick;
  SceneObject& object = SceneObject::Create("ClickSoundAudioSource");
  Scenes::Get().SurviveSceneLoads(object);
  aus = &object.Add<AudioSource>();
}

void ClickSound::OnPointerDown(PointerEvent&) {
  Click(down);
}
void ClickSound::OnPointerUp(PointerEvent&) {
  Click(up);
}

void PlaySoundOnEnable::Update() {
  // However often the object was enabled since the last update, the flag gives one sound.
  if (!std::exchange(is_due, false)) return;
  if (AudioClip* clip = sound.empty() ? nullptr : AudioClip::Find(sound)) Sound::PlayOnceAt(*clip, {});
}

void AudioSourceLoadingMute::Start() {
  source = &AsComponent<AudioSource>(Owner());
}

void AudioSourceLoadingMute::Update() {
  const bool on_title_screen =
      G::self && G::self->game_loop && G::self->game_loop->current_mode() == GameMode::TitleScreen;
  // While no world has set the function, only the title screen mutes.
  source->is_muted = on_title_screen || (is_world_loading && is_world_loading());
}

}  // namespace game
