// The banners that cross the board: the goals at the start of a level, and whether they were reached at its end.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "assets/lent_layouts.h"
#include "engine/motion/animator.h"
#include "match3/mode/start/ui_horizontal_goals.h"
#include "match3/session/level_pay.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class GvntAttemptsRewards;
class GvntWithQuestRewards;
class M3ConfRepo;
class M3GameSession;
class MesaGameplayM3Checkpoints;

// A banner goes when its time is up, or at the first touch, which may already begin the player's first move.
class UIM3Banner : public UIWindowBase {
 public:
  explicit UIM3Banner(float show_time) : SHOW_TIME(show_time) {}

  void Update() override;

  const float SHOW_TIME;  // seconds, at least

 protected:
  float reading_time = 0;

 private:
  float timer = 0;
};

class UIM3Start : public UIM3Banner {
 public:
  static constexpr const char* NAME = "UIM3Start";
  static constexpr NameHash AnimStateOpenTmnt{"open_assembly"};
  static constexpr NameHash AnimStateCloseTmnt{"close_assembly"};
  static void Open(const M3ConfLevel& level, M3GameSession* game, const std::deque<M3Goals::Goal>& summed_goals);

  UIM3Start();
  ~UIM3Start() override;
  void Init(const std::deque<M3Goals::Goal>& summed_goals, M3GameSession* game);
  void Start() override;
  void OnRelease() override;

 private:
  bool IsBonusLevel() const;

  // ShowHint tells what the level may win in events and competitions. A hint returns the text for the top plate, which
  // is empty when it has filled another one.
  void ShowHint();
  std::optional<std::string> ChooseHint(MesaGameplayM3Checkpoints* checkpoint, GvntWithQuestRewards* multiplier,
                                        const std::optional<ILevelPay::FirstTryBonus>& bonus);
  std::optional<std::string> HintOfCheckpoint(const MesaGameplayM3Checkpoints& gameplay);
  std::optional<std::string> HintOfMultiplier(const std::string& text, float multiplier, const std::string& icon);
  std::optional<std::string> HintOfAttempt(const GvntAttemptsRewards& event);

  std::deque<M3Goals::Goal> summed_goals;
  M3GameSession* game = nullptr;  // none in the editor
  std::unique_ptr<M3ConfRepo> configs;
  std::unique_ptr<UIHorizontalGoals> goals;
  LentLayouts lent_layouts;
};

// Says it in a few words.
class UIM3ResultBanner : public UIM3Banner {
 public:
  using UIM3Banner::UIM3Banner;
  void Init(M3GameSession* session, const M3ConfLevel& conf) { game = session, level = &conf; }
  void OnRelease() override;

 protected:
  void ShowText(std::string text, bool celebrates);

 private:
  M3GameSession* game = nullptr;
  const M3ConfLevel* level = nullptr;
  Ref<Label> tf;
};

class UIM3Win : public UIM3ResultBanner {
 public:
  static constexpr const char* NAME = "UIM3Win";
  static void Open(M3GameSession* game, const M3ConfLevel& level);

  UIM3Win() : UIM3ResultBanner(2) {}
  void Start() override;
};

class UIM3Loss : public UIM3ResultBanner {
 public:
  static constexpr const char* NAME = "UIM3Loss";
  static void Open(M3GameSession* game, const M3ConfLevel& level);

  UIM3Loss() : UIM3ResultBanner(10) {}
  void Start() override;
  bool OnAndroidBack() override;
};

class UIM3StartNormal final : public UIM3Start {
 public:
  static constexpr const char* NAME = "UIM3StartNormal";
};
class UIM3StartHard final : public UIM3Start {
 public:
  static constexpr const char* NAME = "UIM3StartHard";
};
class UIM3StartVeryHard final : public UIM3Start {
 public:
  static constexpr const char* NAME = "UIM3StartVeryHard";
};
class UIM3WinNormal final : public UIM3Win {
 public:
  static constexpr const char* NAME = "UIM3WinNormal";
};
class UIM3WinHard final : public UIM3Win {
 public:
  static constexpr const char* NAME = "UIM3WinHard";
};
class UIM3WinVeryHard final : public UIM3Win {
 public:
  static constexpr const char* NAME = "UIM3WinVeryHard";
};
class UIM3LossNormal final : public UIM3Loss {
 public:
  static constexpr const char* NAME = "UIM3LossNormal";
};
class UIM3LossHard final : public UIM3Loss {
 public:
  static constexpr const char* NAME = "UIM3LossHard";
};
class UIM3LossVeryHard final : public UIM3Loss {
 public:
  static constexpr const char* NAME = "UIM3LossVeryHard";
};

}  // namespace game
