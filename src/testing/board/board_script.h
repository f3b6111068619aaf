// ScriptedBoard gives tests a drawn board and scripts that act on it.
#pragma once

#include <string>
#include <vector>

#include "match3/nodes/board_natives.h"
#include "match3/sim/board/kinds.h"
#include "script/natives/core_natives.h"
#include "testing/board/drawn_board.h"
#include "testing/test_scripts.h"

namespace game {

class ScriptedBoard {
 public:
  static inline const vexa::Var m3{"m3"};

  explicit ScriptedBoard(std::string_view picture) : board(picture) {}

  // Runs within one tick.
  ScriptValue Run(vexa::Body body) {
    const std::string module = "board" + std::to_string(++runs);
    scripts.Add({vexa::Module(module).Function("main", {m3}, std::move(body))});
    return scripts.Call(module, "main", {DynVal::NewObj(board.m3.get())});
  }
  double Number(const vexa::Expr& value) { return Run({vexa::Return(value)})->num(); }
  // Runs on in the board's ticks, from the next one.
  void Task(vexa::Body body) { Run({CallOn(m3, "M3Sim.AddTask", vexa::Lambda({}, std::move(body)))}); }

  TestScripts scripts{&BoardNatives(), &DiagnosticNatives()};
  DrawnBoard board;
  int runs = 0;
};

inline vexa::Expr Pos(int x, int y) {
  return vexa::Call("M3NewPos", x, y);
}
inline vexa::Expr Id(M3Chips kind) {
  return double(KindOf(kind));
}

// Makes a chip a special piece with these settings.
inline void Describe(M3Chip& piece, M3LevelSpecificsType type, const std::vector<std::int32_t>& settings) {
  M3ConfLevelSpecifics record;
  record.type = type;
  record.sparams = {0, piece.pos().x, piece.pos().y};
  record.sparams.insert(record.sparams.end(), settings.begin(), settings.end());
  piece.AddSpecifics(record);
}

}  // namespace game
