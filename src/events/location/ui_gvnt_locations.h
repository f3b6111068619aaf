// UIGvntLocations is the page of the player's book with the places that can be visited again: those that events have
// left complete, and the mansion while the story is elsewhere. One layout is for a few of them, the other scrolls.
#pragma once

#include <vector>

#include "ui/place.h"
#include "world/story/book_page.h"

namespace game {

class GvntBase;
class GvntHub;

class UIGvntLocations final : public UIBookPage {
 public:
  struct Row {
    const char* content_path;
  };

  static void Open();
  static std::vector<GvntBase*> GetList(const GvntHub& hub);

  void Start() override;

  const Row* row = nullptr;

  // Whoever opens the window sets what follows.
  std::vector<GvntBase*> list;
  bool is_in_theatre = false;

 private:
  SceneObject& AddMansion(Place content);
  SceneObject& AddLocation(Place content, GvntBase& gvnt);
  static SceneObject& AddNextRoom(Place content);
  void OnClickRoom(GvntBase& gvnt);
};

}  // namespace game
