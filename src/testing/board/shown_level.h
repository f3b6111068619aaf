// A level on the screen for tests: drawn as text, played with the pointer, with plain rules where the scripts stand.
#pragma once

#include <map>
#include <string_view>

#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "testing/board/game_rules.h"
#include "testing/test_windows.h"

namespace game {

class ShownLevel : public TestUi {
 public:
  explicit ShownLevel(std::string_view picture);
  ~ShownLevel();

  UIM3& Open();  // change records, level and setup before
  bool StepUntilIdle(float seconds = 20);

  Vec2 ScreenPoint(M3Pos pos) const;
  void Press(M3Pos pos);
  void MoveTo(Vec2 screen);
  void Release();
  void Swap(M3Pos from, M3Pos to);  // by a drag
  using TestUi::Tap;
  void Tap(M3Pos pos);
  UIChip* ViewAt(M3Pos pos) const { return ui->FindChip(pos, true); }

  GameConf conf;
  DrawnBoard drawn;
  M3ConfLevel& level = drawn.level;
  M3LevelSetup setup;
  UIM3* ui = nullptr;
  std::map<std::string, int> calls;  // of the callbacks, by name

 private:
  void NameLayouts();
  void BindPlainRules();
};

}  // namespace game
