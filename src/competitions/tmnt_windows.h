// What tournaments show after a level.
#pragma once

#include <cstdint>

#include "ui/windows/window_class.h"

namespace game {

class GameModeIdle;
class TmntChamps;
class TmntHub;
struct M3ConfLevel;

class UITmntIndividualMedalAndScore : public UIWindowBase {
 public:
  static constexpr const char* kName = "UITmntIndividualMedalAndScore";
  static const WindowClass* SelectType(const M3ConfLevel&) { return nullptr; }  // stub: one window for each difficulty
  void Init(std::int32_t /*medal*/, std::int64_t /*score*/) {}                  // stub: the same
};

class UITmntChamps : public UIWindowBase {
 public:
  static constexpr const char* kName = "UITmntChamps";
  static void OpenFromIdleMode(GameModeIdle&, TmntHub&, TmntChamps&) {}  // stub: the champions' list and their levels
};

class UITmntClubsWinCup : public UIWindowBase {
 public:
  static constexpr const char* kName = "UITmntClubsWinCup";
  static const WindowClass* SelectType(const M3ConfLevel&) { return nullptr; }  // stub: one window for each difficulty
};

}  // namespace game
