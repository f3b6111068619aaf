/*
 * Turns a mode of the game into a track and leaves the fading to Sound. The constructor makes a
 * jukebox of each playlist that has tracks. Starting a mode's music moves its jukebox on first,
 * while resuming takes the track where it stands, so the two differ only in that step.
 */
#include "ui/sound/background_music.h"

#include "assets/assets.h"
#include "engine/base/random.h"
#include "ui/sound/sound.h"

namespace game {

BackgroundMusicManager::Jukebox::Jukebox(std::vector<std::string> list)
    : themes(std::move(list)), current_index(std::size_t(Random::Shared().Range(0, int(themes.size())))) {}

const std::string& BackgroundMusicManager::Jukebox::GetNextTheme() {
  UpdateIndex();
  return GetCurrentTheme();
}

// A mode without tracks stays silent.
BackgroundMusicManager::BackgroundMusicManager() {
  if (!library) library = Assets::Request("sound/music/playlist", {.can_be_null = true});
  if (!library) return;
  std::vector<BackgroundMusicPlaylist*> lists;
  library->CollectInChildren(lists);
  // An empty list must stay out, since a jukebox takes its index modulo the number of tracks. A
  // later list for the same mode replaces the earlier one.
  for (const BackgroundMusicPlaylist* list : lists)
    if (!list->GetPrefabs().empty()) themes.insert_or_assign(list->Purpose, Jukebox(list->GetPrefabs()));
}

void BackgroundMusicManager::ChangeMode(Mode mode) {
  if (mode == current_mode) return;
  current_mode = mode;
  PlayRelevantMusic();
}

void BackgroundMusicManager::PlayMusicForMode(Mode mode) {
  if (const auto found = themes.find(mode); found != themes.end())
    Sound::SwitchBackgroundMusic(found->second.GetNextTheme(), 3.5f, 2.5f, 0.1f, true);
}

void BackgroundMusicManager::ResumeMusicForMode(Mode mode) {
  if (const auto found = themes.find(mode); found != themes.end())
    Sound::QuickSwitchBackgroundMusic(found->second.GetCurrentTheme());
}

bool BackgroundMusicManager::IsPlaying() const {
  return !Sound::current_background_music().empty();
}

}  // namespace game
