// Plays the story on the rig by taps alone: tasks at their marks or in the book, their choices, cutscenes and chests.
#pragma once

#include <functional>
#include <string>

namespace game {

class PlayedGame;
class Quest;

class StoryPlayer {
 public:
  explicit StoryPlayer(PlayedGame& game) : game(game) {}

  void OpenBook();
  // StartInBook and StartAtMark start the task of the oldest quest.
  void StartInBook();
  void StartAtMark();
  void FinishTask();  // takes the second of whatever it offers; ends as the task is done, before its cutscene
  void DoTaskUntil(const std::string& window);             // from the book, and on until that window shows
  void WatchUntil(const std::function<bool()>& is_there);  // taps through what the story shows
  void WatchToTheEnd();                                    // until the house is quiet again

  static Quest& NextQuest();

 private:
  void TapOn();

  PlayedGame& game;
};

}  // namespace game
