/*
 * Saves a picture of the game when a screen at rest shows something new. A component in the scene
 * calls Look at each update, and every sixth call gathers the texts and controls of the active
 * windows. When these stay alike for long enough, entries missing from the known ones lead to a
 * picture and a note of the texts. The component and the game's update hook point to the Album, so
 * it must outlive their calls.
 */
#include "testing/game/album.h"

#include <fstream>
#include <regex>

#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "testing/game/played_game.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

constexpr int FRAMES_BETWEEN_LOOKS = 6;
constexpr int LOOKS_AT_REST = 10;

// Level 12 and Level 13 both become Level #, so a mere change of number is nothing new.
std::string WithoutNumbers(const std::string& text) {
  static const std::regex NUMBER("[0-9]+");
  return std::regex_replace(text, NUMBER, "#");
}

std::set<std::string> WhatIsShown(std::string& texts) {
  std::set<std::string> shown;
  for (const auto& window : UI::windows) {
    if (!window->go || !window->go->IsActive()) continue;
    const std::string name(window->type.Name());
    std::vector<Label*> labels;
    window->go->CollectInChildren(labels, Search::ActiveOnly);
    for (const Label* label : labels) {
      shown.insert(name + " says " + WithoutNumbers(label->text));
      texts += label->text + " | ";
    }
    std::vector<Selectable*> controls;
    window->go->CollectInChildren(controls, Search::ActiveOnly);
    for (const Selectable* control : controls) shown.insert(name + " has " + WithoutNumbers(control->Owner().Path()));
  }
  return shown;
}

}  // namespace

class Album::Eye final : public Component {
 public:
  void Update() override { album->Look(); }

  Album* album = nullptr;
};

Album::Album(PlayedGame& game, std::string prefix) : game(game), prefix(std::move(prefix)) {
  const auto watch = [this] { SceneObject::Create("album").Add<Eye>().album = this; };
  game.update = [watch](Configs&) { watch(); };  // at every further start
  watch();
  game.patience = 2;  // else hardly anything would come to rest
}

void Album::Look() {
  if (++frames % FRAMES_BETWEEN_LOOKS != 0) return;
  std::string texts;
  std::set<std::string> shown = WhatIsShown(texts);
  looks_alike = shown == last && !UI::in_animation() ? looks_alike + 1 : 0;
  last = std::move(shown);
  // The test is for equality, so a screen is handled once per rest and not again at the eleventh
  // look. Ten like looks, six frames apart, make 60 frames.
  if (looks_alike != LOOKS_AT_REST) return;
  const std::size_t before = known.size();
  known.insert(last.begin(), last.end());
  if (known.size() == before) return;
  // Something new was found, so there is at least one window and back() is valid.
  const std::string name =
      Format("{0}-{1:0000}-{2}", {prefix, ++pictures, std::string(UI::windows.back()->type.Name())});
  game.SavePicture(name + ".png");
  std::ofstream(prefix + ".txt", std::ios::app) << name << "\n  " << texts << "\n";
}

}  // namespace game
