// Windows of the individual tournament beside its table: its welcome, the leagues, and the medal for a won level.
#pragma once

#include <cstdint>

#include "competitions/tournaments/tmnt_ref.h"
#include "engine/input/pointer_events.h"
#include "ui/windows/window_class.h"

namespace game {

struct M3ConfLevel;

class UITmntIndividualWelcome final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UITmntIndividualWelcome";
  enum class Mode : std::int32_t { WELCOME = 1, INFO = 2 };  // the second one only explains

  static void Open(TmntIndividual& tmnt, Mode mode);
  static bool ShowIfNeccessary();

  void Start() override;
  bool OnAndroidBack() override;

  TmntRef<TmntIndividual> tmnt;
  Mode mode = Mode::WELCOME;
};

class UITmntIndividualLeagues final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UITmntIndividualLeagues";

  static void Open(EnumTmntIndividualLeague league);

  void Start() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;

  EnumTmntIndividualLeague league_focus{};  // the player's
};

// Goes by itself. It is registered as a row for each difficulty.
class UITmntIndividualMedalAndScore final : public UIWindowBase {
 public:
  static const WindowClass* SelectType(const M3ConfLevel& level);
  void Init(EnumTmntMedal its_medal, std::uint32_t its_score);  // before it starts

  void Start() override;

 private:
  Task<void> CloseSoon();

  EnumTmntMedal medal{};
  std::uint32_t score = 0;
};

}  // namespace game
