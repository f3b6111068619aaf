// Album keeps a picture of whatever a player of chance meets for the first time, and the texts in it: a window with a
// text or button that it has not had before, numbers aside.
#pragma once

#include <set>
#include <string>

namespace game {

class PlayedGame;

class Album {
 public:
  Album(PlayedGame& game, std::string prefix);  // of its files
  Album(const Album&) = delete;

 private:
  class Eye;

  void Look();

  PlayedGame& game;
  const std::string prefix;
  std::set<std::string> known, last;
  int frames = 0, looks_alike = 0, pictures = 0;
};

}  // namespace game
