// BackgroundMusicManager plays the music that fits what the player does. Each mode has a playlist in
// "sound/music/playlist", and each time its music starts anew, the next track plays.
#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <vector>

#include "ui/sound/sound_components.h"

namespace game {

class BackgroundMusicManager {
 public:
  using Mode = BackgroundMusicPlaylist::Mode;

  // Jukebox starts at a random track.
  class Jukebox {
   public:
    explicit Jukebox(std::vector<std::string> themes);

    const std::string& GetCurrentTheme() const { return themes[current_index]; }
    void UpdateIndex() { current_index = (current_index + 1) % themes.size(); }
    const std::string& GetNextTheme();

   private:
    std::vector<std::string> themes;
    std::size_t current_index;
  };

  BackgroundMusicManager();

  void SetMode(Mode mode) { current_mode = mode; }  // without playing anything
  void ChangeMode(Mode mode);
  void PlayRelevantMusic() { PlayMusicForMode(current_mode); }
  void PlayMusicForMode(Mode mode);
  void ResumeMusicForMode(Mode mode);  // the same track, after other music was played
  bool IsPlaying() const;

 private:
  inline static Ref<SceneObject> library;  // later managers use it as well

  std::map<Mode, Jukebox> themes;
  Mode current_mode = Mode::Idle;
};

}  // namespace game
