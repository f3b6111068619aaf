/*
 * Keeps a list of all running sounds and moves it on once a frame. Each start borrows an object
 * with an audio source from Assets and adds an entry; Tick fades the entries and stops those whose
 * time is over, which gives the object back. Switching a track marks the old entry for its fade
 * and starts the new one with a delay of the same length. Times are compared with the game time of
 * the last Tick, so starts between two ticks share one time.
 */
#include "ui/sound/sound.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "assets/assets.h"
#include "engine/base/log.h"
#include "engine/device/speakers.h"
#include "engine/scene/scene.h"
#include "ui/sound/solo_sound.h"
#include "ui/sound/sound_takes.h"

namespace game {
namespace {

constexpr float MUSIC_BEHIND_A_SOLO = 0.35f;
constexpr float FADE_OF_A_SOLO = 1;  // in its last second the music comes back
float music_volume = 1;
float solo_end = 0;  // until then the music steps back

void LowerMusic() {
  // A step backwards in time counts as none, because std::clamp needs its lower bound not to
  // exceed the upper one.
  const float wanted = Sound::curr_time < solo_end ? MUSIC_BEHIND_A_SOLO : 1, step = std::max(Sound::tick_delta, 0.0f);
  // Music gives way four times as fast as it returns: from 1 to 0.35 takes about 0.16 seconds, the
  // way back 0.65.
  music_volume += std::clamp(wanted - music_volume, -4 * step, step);
  engine::Speakers::SetBackgroundVolume(music_volume);
}

std::string NextTake(const AudioClipLink& link) {
  static std::map<std::string, int> starts;
  const auto* takes = link.Owner().Get<SoundTakes>();
  // With a count of 3 the starts give "box", "box_2", "box_3" and "box" again. The counter belongs
  // to the clip's path, so all links to that clip share it. A count below 1 is taken as 1 to keep
  // the modulo valid.
  const int take = takes ? starts[link.clip]++ % std::max(takes->count, 1) : 0;
  return take == 0 ? link.clip : link.clip + "_" + std::to_string(take + 1);
}

}  // namespace

void Sound::ActiveSound::SetVolume(float v) {
  aus->SetVolume(Clamp01(v) * max_volume);
}

void Sound::Init() {
  Scenes& scenes = Scenes::Get();
  std::vector<GlobalAudioListenerGuard*> guards;
  scenes.Collect(guards);
  // A guard from an earlier call is used again, so calling Init twice makes no second listener.
  SceneObject* object = guards.empty() ? nullptr : &guards.front()->Owner();
  if (!object) {
    object = &SceneObject::Create("AudioListenerGuard");
    scenes.SurviveSceneLoads(*object);
    object->Add<GlobalAudioListenerGuard>();
  }
  AudioListener& hears = AddComponentOnce<AudioListener>(*object);
  hears.SetEnabled(true);
  std::vector<AudioListener*> listeners;
  scenes.Collect(listeners);
  for (AudioListener* listener : listeners)
    if (listener != &hears) listener->SetEnabled(false);
}

void Sound::FullMute(bool mute) {
  AudioListener::SetPaused(mute);
}

void Sound::ApplySettings(bool music, bool sfx) {
  enable_music = music;
  enable_sfx = sfx;
  // This volume does not govern music, since Play makes its sources ignore it.
  AudioListener::SetVolume(sfx ? 1 : 0);
  // A listener may remove further sounds while one stops, so the index is cut to what is left. If
  // it empties a list of three, left becomes min(2, 0) and the loop ends.
  for (std::size_t left = active_sounds.size(); left > 0; left = std::min(left - 1, active_sounds.size()))
    if (!(active_sounds[left - 1].kind == Kind::Music ? music : sfx)) StopSoundAt(int(left) - 1);
  if (music) return;
  // A name that stayed here would make SwitchTrack take the stopped track for a playing one and
  // return early.
  background_music.clear();
  ambient_music.clear();
}

void Sound::Tick(float time) {
  tick_delta = time - curr_time;
  curr_time = time;
  LowerMusic();
  // Listeners that are told of a stop may stop other sounds.
  for (std::size_t left = active_sounds.size(); left > 0; left = std::min(left - 1, active_sounds.size())) {
    ActiveSound& sound = active_sounds[left - 1];
    // An entry whose source is gone is removed, too. A stamp of 0 means no end, which is how
    // looping music goes on until StopFadeOut sets one.
    if (!sound.aus || (sound.release_stamp > 0 && time > sound.release_stamp))
      StopSoundAt(int(left) - 1);
    else
      Fade(sound);
  }
}

// Fade changes the volume by what this tick is of the time that was left, so that it arrives when that is over.
void Sound::Fade(ActiveSound& sound) {
  AudioSource& source = *sound.aus;
  // The divisor is the time that was left before this tick. A fade of 1 second in ticks of 0.25
  // gets shares of 1/4, 1/3, 1/2 and 1, which makes equal steps. The lower limit avoids a division
  // by zero.
  const auto share = [](float end) { return Clamp01(tick_delta / std::max(end - curr_time + tick_delta, 0.001f)); };
  // Comparing the time before the tick lets the tick that passes the end still run and bring the
  // volume all the way.
  const float before = curr_time - tick_delta;
  if (before < sound.fade_in_time)
    source.SetVolume(source.Volume() + (sound.max_volume - source.Volume()) * share(sound.fade_in_time));
  if (before < sound.fade_out_time) source.SetVolume(source.Volume() * (1 - share(sound.fade_out_time)));
}

void Sound::PlayOnceAt(const std::string& prefab, Vec3 position) {
  if (is_muted) return;
  SceneObject* asset = Assets::Request(prefab, {.can_be_null = true});
  if (!asset) return ReportOnce(LogKind::Warning, "Could not load prefab: " + prefab);
  if (const auto* link = asset->Get<AudioClipLink>())
    PlayOnceAt(*link, position, prefab);
  else
    ReportOnce(LogKind::Warning, "No clip link component: " + prefab);
  // The layout was needed only for its link; the clip itself plays on an object of its own.
  Assets::Release(asset);
}

void Sound::PlayOnceAt(const AudioClipLink& link, Vec3 position, const std::string& prefab) {
  const std::string take = NextTake(link);
  AudioClip* clip = AudioClip::Find(take);
  if (!clip) return ReportOnce(LogKind::Warning, "No sound: " + take);
  PlayOnceAt(*clip, position, prefab);
  // The music stays low until a second before the clip ends: for a clip of 2 seconds that is 1
  // second from now. A clip of a second or less does not lower it.
  if (enable_sfx && link.Owner().Get<SoloSound>()) solo_end = curr_time + clip->Length() - FADE_OF_A_SOLO;
}

void Sound::PlayOnceAt(AudioClip& clip, Vec3 position, const std::string& prefab) {
  if (is_muted || !enable_sfx || CountStarts(clip, prefab) > 1) return;
  SceneObject& object = *Assets::Request("sound/temp_audio");
  object.transform.SetPosition(position);
  AudioSource& source = AddComponentOnce<AudioSource>(object);
  source.SetClip(&clip);
  ActiveSound sound;
  sound.aus = &source;
  sound.release_stamp = curr_time + clip.Length();
  sound.prefab = prefab;
  sound.max_volume = source.Volume();
  active_sounds.push_back(std::move(sound));
  source.Play();
}

int Sound::CountStarts(const AudioClip& clip, const std::string& prefab) {
  return int(std::ranges::count_if(active_sounds, [&](const ActiveSound& sound) {
    const AudioClip* other = sound.aus ? sound.aus->Clip() : nullptr;
    const bool is_same = other == &clip || (!prefab.empty() && sound.prefab == prefab);
    // The stamp less the clip's length is the time of the start. A clip of 0.5 seconds started at
    // 2.0 has the stamp 2.5 and counts until 2.15. Takes of one prefab count together, though
    // their clips differ.
    return other && is_same && sound.release_stamp - other->Length() > curr_time - 0.15f;
  }));
}

bool Sound::Play(const std::string& prefab, bool is_loop, float start_vol, float fade_time, float delay, Kind kind) {
  if (is_muted || !(kind == Kind::Music ? enable_music : enable_sfx)) return false;
  SceneObject* object = Assets::Request(prefab, {.can_be_null = true});
  auto* const found = object ? object->Get<AudioSource>() : nullptr;
  if (!found) {
    if (object) Assets::Release(object);
    ReportOnce(LogKind::Warning, "No music to play: " + prefab);
    return false;
  }
  AudioSource& source = *found;
  ActiveSound sound;
  sound.kind = kind;
  sound.aus = &source;
  sound.prefab = prefab;
  sound.fade_in_time = curr_time + fade_time;
  // This must be read before the start volume is set below: the fade rises to it, and StopSoundAt
  // restores it.
  sound.max_volume = source.Volume();
  active_sounds.push_back(std::move(sound));
  source.loops = is_loop;
  source.plays_on_awake = false;
  source.ignores_listener_volume = true;
  source.priority = 100;
  // Without a fade the start volume is ignored and the layout's own volume holds.
  if (fade_time != 0) source.SetVolume(start_vol);
  source.Play(std::max(delay, 0.0f));
  return true;
}

void Sound::SwitchBackgroundMusic(const std::string& prefab, float time_in, float time_out, float start_volume,
                                  bool loop) {
  SwitchTrack(background_music, prefab, time_in, time_out, start_volume, loop);
}

void Sound::SwitchAmbientMusic(const std::string& prefab, float time_in, float time_out, float start_volume,
                               bool loop) {
  SwitchTrack(ambient_music, prefab, time_in, time_out, start_volume, loop);
}

// The new track begins when the old one has faded out.
void Sound::SwitchTrack(std::string& track, const std::string& prefab, float time_in, float time_out,
                        float start_volume, bool loop_track) {
  if (track == prefab) return;
  // time_out is both the fade of the old track and the delay of the new one, so with nothing to
  // fade out the new one starts at once.
  if (track.empty())
    time_out = 0;
  else
    StopFadeOut(track, time_out);
  // A failed start leaves the name empty, so a later call can start any track, even the one just
  // faded out.
  track = PlayMusic(prefab, loop_track, start_volume, time_in, time_out) ? prefab : "";
}

void Sound::StopAmbientMusic(float crossfade_time_out) {
  if (!ambient_music.empty()) StopFadeOut(std::exchange(ambient_music, {}), crossfade_time_out);
}

void Sound::StopFadeOut(const std::string& prefab, float fade_time) {
  // Both stamps are the same, so the sound falls silent just when Tick may stop it. This covers
  // every entry of that prefab.
  for (ActiveSound& sound : active_sounds)
    if (sound.prefab == prefab) sound.fade_out_time = sound.release_stamp = curr_time + fade_time;
}

// The newest entry wins, and entries found without a source are removed on the way. The pointer
// leads into active_sounds and holds only until that list changes.
Sound::ActiveSound* Sound::GetActiveSound(const std::string& prefab) {
  for (int i = int(active_sounds.size()) - 1; i >= 0; --i) {
    ActiveSound& sound = active_sounds[std::size_t(i)];
    if (sound.prefab != prefab) continue;
    if (sound.aus) return &sound;
    StopSoundAt(i);
  }
  return nullptr;
}

void Sound::StopSoundAt(int index) {
  // The entry leaves the list before its listener is called, so the listener may start or stop
  // sounds itself.
  const ActiveSound sound = std::move(active_sounds.at(std::size_t(index)));
  active_sounds.erase(active_sounds.begin() + index);
  if (sound.aus) {
    AudioSource& source = *sound.aus;
    source.Stop();
    // The object may be handed out again, so what was changed while playing is set back before the
    // release.
    source.pitch = 1;
    source.SetVolume(sound.max_volume);
    source.loops = false;
    Assets::Release(&source.Owner());
  }
  if (sound.on_stop) sound.on_stop();
}

// Taking the last entry anew each time also covers sounds that listeners stop or start meanwhile.
void Sound::StopAll() {
  while (!active_sounds.empty()) StopSoundAt(int(active_sounds.size()) - 1);
  background_music.clear();
  ambient_music.clear();
  solo_end = 0;
}

}  // namespace game
