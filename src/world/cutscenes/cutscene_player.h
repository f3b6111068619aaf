// CutscenePlayer plays one cutscene on the loaded world. Its clock never passes a frame without applying it: to the
// objects' timelines (player/timelines.cpp), the dialogs (player/dialogs.cpp), sound, camera and
// video (player/tracks.cpp). CutsceneLoader makes it; docs/cutscenes.md tells how cutscenes are written.
//
// It is shared: the world's context holds the current one, and whoever plays it may still close it after the context
// has gone on to the next.
#pragma once

#include <functional>
#include <memory>

#include "engine/base/event.h"
#include "ui/place.h"
#include "world/cutscenes/model/cutscene_scene.h"

namespace game {

class Bubble;
class Configs;
class Dialog;
class LocationBackgroundImage;
class LocationObject;
class UIWindowBase;
class VideoPlayer;
class WindowClass;
struct StoryWindow;

class CutscenePlayer : public std::enable_shared_from_this<CutscenePlayer> {
 public:
  static constexpr double FRAME = CutsceneTimeNode::FRAME;

  // The size that the camera nodes want. A seamless change of scene puts one in its place that blends towards it.
  class CameraSize {
   public:
    explicit CameraSize(const Camera& camera);
    virtual ~CameraSize() = default;

    virtual float GetSize() const { return target; }
    void SetOrthographic(bool state) { is_orthographic = state; }
    void SetTarget(float target_size) { target = target_size; }
    void UpdateCamera(Camera* camera) const;

    float target;
    bool is_orthographic = true;
  };

  CutscenePlayer(SceneObject& ui_root, Configs& configs, bool is_mini_cutscene);
  ~CutscenePlayer();
  void Init(std::function<void()> on_end, bool save_target_states);  // the loader's last step: shows the first frame

  // The clock. While it stands at the end, every update calls the end handler.
  void Update(double real_dt) { Advance(real_dt, speed * hide_speed, false); }
  void Tick(bool frame_skip);  // applies the current time; with frame_skip no dialogs, bubbles, sounds or video
  void SetEndHandler(std::function<void()> handler) { on_end = std::move(handler); }
  void SetPoint(CutscenePoint point);  // plays at this point of the location from now on
  void SetTransformOffset(Vec3 offset) { transform_offset = offset; }  // the same, so far from where it was written
  float current_frame() const { return float(current_time / FRAME); }
  void current_frame(float frame) { current_time = frame * FRAME; }
  bool IsRepeat() const { return repeat_start != repeat_finish; }
  bool IsTimeInPlayRange(const CutsceneTimeNode& node) const;

  // A rewind replays the timelines from the start, without dialogs, sounds and effects.
  void Rewind(double rewind_time, const std::function<void()>& before_first_tick = {});
  void RewindToEnd();  // with the music that the cutscene leaves behind
  void End();          // leaves the world as the cutscene leaves it, from wherever the clock stands
  void FinishTick();   // applies the nodes that are next on each track as if they all played now
  void Close(bool with_unload);

  // The dialog panel calls these: for a tap, and for the button that skips all lines.
  void SkipDialog();
  void SkipAllDialog();
  void HideDialogForce();

  // The Save functions hand over what the cutscene has changed, for the saved tables.
  template <class T>
  using SaveMethod = std::function<void(T&, const CutsceneScene&, const CutsceneObjectTimeline&)>;
  void SaveDecorStates(const SaveMethod<CutsceneDecor>& save_method) const;
  void SaveCharacterStates(const SaveMethod<Character>& save_method) const;
  void SaveLocationChanges(const std::function<void(LocationObject&)>& save_method) const;

  // Snapshots of the targets, for cutscenes that leave no trace.
  void SaveTimelineStates() const;
  void ResetTimelineStates(bool force) const;
  void RemoveSaveStatesFromDecor() const;
  void RemoveCutsceneDecor(const std::function<bool(const CutsceneDecor&)>& predicate) const;

  // The Apply functions put a target where a node leaves it; also for callers who take the pose that a cutscene gave.
  // The time is 0 to 1.
  static void ApplyTransform(SceneObject& target, const CutsceneTimelineTransform& node, float time, Vec3 offset);
  static void ApplyCustomization(Character& character, const CutsceneTimelineCustomization& node);

  CutsceneScene scene;
  const Place ui_root;
  const bool is_mini_cutscene;  // the objects' timelines alone
  std::unique_ptr<CameraSize> camera_size;
  double current_time = 0, full_time = 0;  // seconds
  float speed = 1;
  bool auto_skip = false;    // dialogs and windows go on by themselves
  bool lets_finish = false;  // no bubble comes that could not be read to its end
  bool is_ended = false;
  bool is_closed = false;

 private:
  // The clock
  double CalculateFullTime();
  double GetStep(double dt) const;
  void CheckRepeatTime();
  bool IsPlayTime(const CutsceneTimeNode& node) const { return all_time_is_play_time || IsTimeInPlayRange(node); }
  bool IsFuture(const CutsceneTimeNode& node) const { return node.start > current_frame(); }
  float Time01(const CutsceneTimeNode& node) const;

  void Advance(double real_dt, double at_speed, bool frame_skip);

  // Rewinding and ending
  void RewindWithUpdate(double rewind_time, const std::function<void()>& before_first_tick);
  void ResetIsPlay();
  void ResetCharacterFocus() const;
  void TryRewindToEnd();
  void FinishCutsene();
  void MoveLastIndexToEnd();
  void ForceActivateState() const;

  // The updates of camera, sound and video return whether the next scan may start at this node.
  bool UpdateCamera(CutsceneCamera& node);
  void ResetCamera();
  void ApplyCameraEffects();
  bool UpdateSFX(CutsceneSFX& node);
  bool UpdateVideo(CutsceneVideoPlayback& node);
  void VideoPlaybackUpdate(const CutsceneVideoPlayback& cv);
  void VideoPlaybackEnsurePrepared(const CutsceneVideoPlayback& cv);
  void VideoPlaybackStop();
  void VideoPlaybackOnError();

  // The objects' timelines
  template <class Node, class Visit>
  void Scan(std::vector<Node>& nodes, std::size_t& last_index, Visit visit);
  void UpdateTimeline(CutsceneObjectTimeline& timeline, bool frame_skip);
  void UpdateTimelineTransform(CutsceneObjectTimeline& timeline);
  void UpdateTimelineCustomization(CutsceneObjectTimeline& timeline);
  void UpdateTimelineActivation(CutsceneObjectTimeline& timeline);
  void UpdateTimelineActivationWithAnimator(SceneObject& target, const CutsceneTimelineActivate& node) const;
  void UpdateTimelineAnimation(CutsceneObjectTimeline& timeline);
  void FindAnimationForPlay(CutsceneObjectTimeline& timeline);
  void UpdateTimelineFocus(CutsceneObjectTimeline& timeline);
  void UpdateTimelineVFX(CutsceneObjectTimeline& timeline);
  void UpdateTimelineBubble(CutsceneObjectTimeline& timeline);
  bool CanBeHeardOut(const CutsceneTimelineBubble& node, const SceneObject& speaker) const;
  Bubble& GetBubble();
  void LoadClipsToCharacters() const;
  void RemoveCustomization() const;
  void RemoveVFXs();

  // Dialogs and windows
  void InitUI();
  bool UpdateDialog(const CutsceneDialog& node);
  void UpdateDialogWithCue(const CutsceneDialog& node);
  void UpdateDialogWithFact(const CutsceneDialog& node);
  void UpdateDialogWithText(const CutsceneDialog& node, const WindowClass& type);
  void UpdateSmartDialogUI(const CutsceneDialog& node, const WindowClass& type);
  void UpdateSimpleDialog(const CutsceneDialog& node, const WindowClass& type, const std::string& prefab = {});
  void UpdatePage(const CutsceneDialog& node, const StoryWindow& kind);
  void UpdateSimplePagedNote(const CutsceneDialog& node, const WindowClass& type);
  void UpdateCasket(const CutsceneDialog& node, const WindowClass& type);
  void UpdateLetter(const CutsceneDialog& node, const WindowClass& type);
  void UpdateGvntIntroText(const CutsceneDialog& node, const WindowClass& type);
  void UpdateSkip(const CutsceneDialog& node, const WindowClass& type);
  void UpdateLocationPan(const CutsceneDialog& node, const WindowClass& type);
  bool CanOpen(const WindowClass& type) const;
  // Open returns null if it is not this node's turn.
  template <class Window>
  Window* Open(const CutsceneDialog& node, const WindowClass& type, const std::string& prefab = {});
  void Adopt(const CutsceneDialog& node, UIWindowBase& opened);
  void PauseFor(const CutsceneDialog& node);
  std::function<void()> WhileCurrent(void (CutscenePlayer::*handler)());  // for a window to call, perhaps too late
  void CheckCurrentDialog();
  void ShowDialog();
  void HideDialog();
  void CloseWindow();
  void SetRepeatTime(const CutsceneDialog& node, const CutsceneDialogCue* current_cue);
  void UpdateRepeatTime();
  void ResetCurrentDialog();
  void RestartPlaybackAfterDialog();

  Configs& configs;
  std::function<void()> on_end;
  Vec3 transform_offset;

  double pending_current_time = 0;  // where the next update jumps to
  double accum_dt = 0;
  double repeat_start = 0, repeat_finish = 0;  // frames through which the clock loops; equal: none
  float hide_speed = 1;                        // 0 while a window stops the clock
  bool is_rewind = false;
  bool all_time_is_play_time = false;

  Ref<SceneObject> dialog_root_ui;
  const CutsceneDialog* current_cutscene_dialog = nullptr;  // until its time is over, also when it was dismissed
  std::unique_ptr<Dialog> dialog;                           // its lines, and which is shown
  Ref<UIWindowBase> window;
  std::unique_ptr<LocationBackgroundImage> background_image;

  std::vector<Ref<Bubble>> bubbles;
  std::size_t first_free_bubble_index = 0;  // in this tick
  std::vector<const CutsceneTimelineAnimation*> animation_for_play;

  Ref<VideoPlayer> video_player;
  const CutsceneVideoPlayback* current_video = nullptr;
  Subscription video_errors;
  bool video_playback_is_preparing = false;
};

}  // namespace game
