/*
 * Drives a cutscene's camera, sound and video nodes from its clock. UpdateCamera, UpdateSFX and
 * UpdateVideo each take one node and compare its time range with the present moment, while is_play
 * on the node remembers whether it was playing. At most one video is current: current_video says
 * whose it is, and the preparing flag and the repeat range hold the clock while it loads. A video
 * error ends the playback and moves the clock to the node's finish.
 */
#include <cmath>

#include "common/g.h"
#include "engine/drawing/camera.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/model/animation_curve_extension.h"
#include "world/cutscenes/player/video_player.h"

namespace game {
namespace {

// The fades are cubic, so one second into a two-second fade-in gives 0.5 * 0.5 * 0.5 = 0.125. A
// fade length of zero skips its branch, which also avoids a division by zero. Where the two fades
// overlap, the fade-in wins.
float VideoAlpha(const CutsceneVideoPlayback& cv, double seconds_played) {
  const double seconds_left = cv.duration_in_seconds() - seconds_played;
  if (cv.fade_in_sec > 0 && seconds_played <= cv.fade_in_sec)
    return float(std::pow(seconds_played / cv.fade_in_sec, 3));
  if (cv.fade_out_sec > 0 && seconds_left <= cv.fade_out_sec) return float(std::pow(seconds_left / cv.fade_out_sec, 3));
  return 1;
}

}  // namespace

CutscenePlayer::CameraSize::CameraSize(const Camera& camera) : target(camera.Size()) {}

// The engine's cameras have no perspective, so a field of view changes nothing.
void CutscenePlayer::CameraSize::UpdateCamera(Camera* camera) const {
  if (camera && is_orthographic) camera->SetSize(GetSize());
}

// Answers whether the node has begun, so a finished one answers true as well.
bool CutscenePlayer::UpdateCamera(CutsceneCamera& node) {
  if (IsFuture(node)) return false;
  if (IsPlayTime(node)) {
    for (CameraEffect& effect : node.camera_effects) effect.Apply();
    node.is_play = true;
    const float progress = AnimationCurveExtension::Evaluate01(node.curve, Time01(node));
    camera_size->SetOrthographic(node.is_orthographic);
    camera_size->SetTarget(Lerp(node.start_size, node.finish_size, progress));
  } else if (std::exchange(node.is_play, false)) {
    // The last update inside the range rarely falls on its very end, so the first one after it
    // sets finish_size exactly. Clearing is_play makes that happen once, and a finished node
    // doesn't fight a later one over the target.
    camera_size->SetOrthographic(node.is_orthographic);
    camera_size->SetTarget(node.finish_size);
  }
  return true;
}

void CutscenePlayer::ResetCamera() {
  if (scene.cutscene_camera.empty()) return;
  camera_size->SetTarget(scene.cutscene_camera.front().start_size);
  camera_size->SetOrthographic(scene.cutscene_camera.front().is_orthographic);
}

void CutscenePlayer::ApplyCameraEffects() {
  if (is_mini_cutscene) return;
  for (CutsceneCamera& node : scene.cutscene_camera)
    for (CameraEffect& effect : node.camera_effects) effect.Apply();
}

bool CutscenePlayer::UpdateSFX(CutsceneSFX& node) {
  // Leaving the range rearms the node, so its sounds start again if the clock comes back to it.
  // Within the range is_play keeps them from restarting on each update.
  if (!IsPlayTime(node)) return node.is_play = false;
  if (IsFuture(node) || node.is_play) return false;
  node.is_play = true;
  if (!node.music.empty())
    Sound::SwitchBackgroundMusic(node.music, node.crossfade_time_in, node.crossfade_time_out,
                                 node.crossfade_start_volume);
  if (!node.ambient.empty()) Sound::SwitchAmbientMusic(node.ambient, 3.5f, 2.5f, 0.1f);
  for (const std::string& sound : node.sfx) Sound::PlayOnceAt(sound);
  return true;
}

bool CutscenePlayer::UpdateVideo(CutsceneVideoPlayback& node) {
  node.is_play = IsTimeInPlayRange(node);
  if (node.is_play && !node.video_clip.empty()) VideoPlaybackUpdate(node);
  // Only the node that owns the current video stops it, or an idle node would end another's
  // playback.
  if (!node.is_play && current_video == &node) VideoPlaybackStop();
  return node.is_play;
}

void CutscenePlayer::VideoPlaybackUpdate(const CutsceneVideoPlayback& cv) {
  if (current_video != &cv) {
    current_video = &cv;
    // A flag left over from the last clip would keep Prepare from being called for this one.
    video_playback_is_preparing = false;
    video_player = &VideoPlayer::On(*ui_root);
    video_player->SetEnabled(true);
    video_player->Load(cv.video_clip, *UI::camera);
    video_errors = video_player->OnError.Subscribe([this] { VideoPlaybackOnError(); });
  }
  const double seconds_played = (current_frame() - cv.start) * FRAME;
  video_player->loops = cv.loop;
  video_player->speed = speed * G::time_scale();
  video_player->alpha = VideoAlpha(cv, seconds_played);
  VideoPlaybackEnsurePrepared(cv);
  if (is_rewind) video_player->Seek(seconds_played);
}

// The clock waits at the video's first frame until it can be played.
void CutscenePlayer::VideoPlaybackEnsurePrepared(const CutsceneVideoPlayback& cv) {
  if (video_player->IsPrepared()) {
    // The repeat range is cleared only if this wait had set it.
    if (std::exchange(video_playback_is_preparing, false)) repeat_start = repeat_finish = 0;
  } else if (!std::exchange(video_playback_is_preparing, true)) {
    video_player->Prepare();
    repeat_start = cv.start;
    repeat_finish = cv.start + 0.01;
  }
}

void CutscenePlayer::VideoPlaybackStop() {
  if (!std::exchange(current_video, nullptr)) return;
  video_errors.Leave();
  if (video_player) video_player->SetEnabled(false);
}

void CutscenePlayer::VideoPlaybackOnError() {
  // Read before the stop, which sets current_video to null.
  const double end = current_video->finish * FRAME;
  VideoPlaybackStop();
  Rewind(end);
}

}  // namespace game
