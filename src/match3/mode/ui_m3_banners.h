// The banners that cross the board: the goals at the start of a level, and whether they were reached at its end.
#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/pointer_events.h"
#include "match3/mode/ui_horizontal_goals.h"
#include "ui/ui_window_base.h"

namespace game {

// Declared only, so classes that own one through unique_ptr must have their destructor where the
// full type is known.
class M3ConfRepo;
class M3GameSession;

// Goes by itself, or with a tap.
class UIM3Banner : public UIWindowBase, public PointerClickHandler {
 public:
  // Derived banners choose their time here: 2 seconds for start and win, 10 for loss.
  explicit UIM3Banner(float show_time) : SHOW_TIME(show_time) {}

  void Update() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;

  // Being const, it is fixed at construction and makes banners impossible to assign.
  const float SHOW_TIME;  // seconds

 private:
  // Time shown so far, added up by Update until it reaches SHOW_TIME.
  float timer = 0;
};

// Lists the goals before play. Open fills summed_goals and game before Start reads them.
class UIM3Start : public UIM3Banner {
 public:
  static constexpr const char* kName = "UIM3Start";
  static void Open(const M3ConfLevel& level, M3GameSession* game, const std::deque<M3Goals::Goal>& summed_goals);

  UIM3Start();
  ~UIM3Start() override;
  void Start() override;
  void OnRelease() override;

 private:
  // Without a session the answer is no.
  bool IsBonusLevel() const;

  std::deque<M3Goals::Goal> summed_goals;
  M3GameSession* game = nullptr;  // none in the editor
  // Declared before goals and so destroyed after it, as goals is built on these configs.
  std::unique_ptr<M3ConfRepo> configs;
  std::unique_ptr<UIHorizontalGoals> goals;
};

// "We did it!"
class UIM3Win : public UIM3Banner {
 public:
  static constexpr const char* kName = "UIM3Win";
  static void Open(M3GameSession* game, const M3ConfLevel& level);

  UIM3Win() : UIM3Banner(2) {}
  void Start() override;
};

// Says that the goals were not reached, and stays longer than the other banners unless tapped
// away.
class UIM3Loss : public UIM3Banner {
 public:
  static constexpr const char* kName = "UIM3Loss";
  static void Open(M3GameSession* game, const M3ConfLevel& level);

  UIM3Loss() : UIM3Banner(10) {}
  void Start() override;
};

// The variants below add no behaviour. Each exists as a type of its own for the choice by
// difficulty, and its kName hides the one inherited from the base.
class UIM3StartNormal final : public UIM3Start {
 public:
  static constexpr const char* kName = "UIM3StartNormal";
};
class UIM3StartHard final : public UIM3Start {
 public:
  static constexpr const char* kName = "UIM3StartHard";
};
class UIM3StartVeryHard final : public UIM3Start {
 public:
  static constexpr const char* kName = "UIM3StartVeryHard";
};
class UIM3WinNormal final : public UIM3Win {
 public:
  static constexpr const char* kName = "UIM3WinNormal";
};
class UIM3WinHard final : public UIM3Win {
 public:
  static constexpr const char* kName = "UIM3WinHard";
};
class UIM3WinVeryHard final : public UIM3Win {
 public:
  static constexpr const char* kName = "UIM3WinVeryHard";
};
class UIM3LossNormal final : public UIM3Loss {
 public:
  static constexpr const char* kName = "UIM3LossNormal";
};
class UIM3LossHard final : public UIM3Loss {
 public:
  static constexpr const char* kName = "UIM3LossHard";
};
class UIM3LossVeryHard final : public UIM3Loss {
 public:
  static constexpr const char* kName = "UIM3LossVeryHard";
};

}  // namespace game
