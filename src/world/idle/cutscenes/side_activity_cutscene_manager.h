// SideActivityCutsceneManager plays the cutscenes of side activities in the world, each scene behind a loading window,
// and then brings the house back as it was, but for what the feature may keep.
//
//   (waiting) -> loading -> playing -> ... -> busy with the way back -> idle
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/world/locations_enums.h"

namespace game {

class CutscenePlayer;
class GameModeIdle;
struct ProtoLocation;

class SideActivityCutsceneManager {
 public:
  using Action = std::function<void()>;

  // Mode tells what stays in the house after the cutscene.
  enum class Mode : std::int32_t {
    None,
    Event,   // the objects of the location that are marked for it
    Season,  // those, and the decor and characters that players have won (lasting_props.h)
    Preview  // nothing
  };

  explicit SideActivityCutsceneManager(GameModeIdle& owner) : owner(owner) {}
  ~SideActivityCutsceneManager() { work.Stop(); }

  // Play takes the id of a scene or of a compound cutscene. The HUD comes back at the end if there is no action for it.
  // A cutscene is refused while another is under way, and its action never runs.
  void Play(std::uint32_t spec_id, Mode mode, Action on_complete);
  // WaitAndPlay holds special offers back, from the call to the end of the cutscene.
  void WaitAndPlay(std::function<bool()> condition, std::uint32_t spec_id, Mode mode, Action on_complete);
  void Tick();
  void ForceStop();  // one that plays; its action never runs
  bool IsAlreadyInAnotherCutscene() const { return is_playing || is_loading || is_waiting; }

  bool is_waiting = false;
  bool is_loading = false;
  bool is_playing = false;
  bool is_busy = false;

 private:
  struct Clip {
    std::uint32_t scene_id = 0;
    const ProtoLocation* target_location = nullptr;  // where the player was when it was asked for
    const ProtoLocation* source_location = nullptr;  // and when it began to load
  };

  bool Refuses(std::string_view request, std::uint32_t spec_id, Mode mode) const;
  Task<void> WaitThenBegin(std::function<bool()> condition, std::uint32_t spec_id, Mode mode, Action on_complete);
  void Begin(std::uint32_t spec_id, Mode mode, Action on_complete);
  void ResetPlayback(Mode mode, Action on_complete);
  void FillScenes(std::uint32_t spec_id);
  void AddScene(std::uint32_t scene_id);
  void LoadNextScene();
  Task<void> StartLoadingScene();
  void PlayLoadedScene();
  void SetupDecorOfOtherLocation() const;
  void OnCutsceneEnd();
  void SaveWhatStays() const;
  void CompletePlayback();
  void DisposePlayer(CutscenePlayer& player) const;
  std::uint32_t GetIdleSceneId() const;
  void ResetWorldAfterCutscenes();
  const Clip& CurrentClip() const { return playback.at(std::size_t(playback_current_index)); }
  bool KeepsCamera() const { return playback_current_mode == Mode::Event || playback_current_mode == Mode::Preview; }
  bool KeepsItsDecor() const { return playback_current_mode == Mode::Season; }
  CutscenePoint PointFor(CutscenePoint of_preview) const {
    return playback_current_mode == Mode::Event ? of_preview : CutscenePoint::BATTLE_PASS;
  }

  GameModeIdle& owner;
  std::vector<Clip> playback;
  std::int32_t playback_current_index = -1;
  Mode playback_current_mode = Mode::None;
  Action playback_complete_handler;
  std::shared_ptr<CutscenePlayer> cutscene_player;
  Routine work;  // the wait, or the load
};

}  // namespace game
