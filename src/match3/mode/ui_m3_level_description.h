// The window before a level: its number, its goals, and the boosters that the player takes along. All it gives is the
// player's decision, and the boosters in the session.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "match3/mode/ui_horizontal_boosters.h"
#include "match3/mode/ui_horizontal_goals.h"
#include "match3/sim/sim.h"
#include "ui/ui_avatar_spec.h"
#include "ui/ui_window_base.h"

namespace game {

class LevelSequence;
class M3IScriptHooks;
class M3IConfRepo;
class M3GameSession;

class UIM3LevelDescription : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* kName = "UIM3LevelDescription";
  enum class LevelDecision : std::int32_t { Unknown = 0, WillPlay = 1, Rejected = 2 };
  using Callback = std::function<void()>;

  // One of the two is called. Without a session the answer is no.
  static void Open(M3GameSession* game, Callback OnPlay, Callback OnRejectPlay, bool from_prev_level);

  UIM3LevelDescription();
  ~UIM3LevelDescription() override;

  bool level_started() const { return level_decision == LevelDecision::WillPlay; }
  void OnStartLevel();
  void Close();    // asks first when that loses the player a lent booster
  void Dismiss();  // for cards that lead elsewhere
  void UpdateBoosterPanel();
  void ActivateBooster(const M3Booster& booster);
  void ActivateRainbow();
  void ActivateAllBoosters();

  void Start() override;
  void Update() override;
  void OnBackgroundClick() override { Close(); }
  void OnClose() override;
  bool OnAndroidBack() override;
  void OnRelease() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("think", "think_idle"); }

  // What the variants add.
  virtual void OnInit() {}
  virtual void SetupCharacterImage();
  virtual void SetupWidgets() {}  // stub: the cards of events and competitions

  M3GameSession* game = nullptr;
  Callback OnPlay, OnRejectPlay;
  bool from_prev_level = false;

 protected:
  void Init();
  void ShowLostLife();

  LevelDecision level_decision = LevelDecision::Unknown;
  bool has_failed_level = false;  // this is another try
  LevelSequence* level_sequence = nullptr;
  std::unique_ptr<M3IConfRepo> configs;
  std::unique_ptr<M3IScriptHooks> board_scripts;
  std::unique_ptr<M3Sim> m3;  // a board that stands still and knows the goals and boosters
  std::unique_ptr<UIHorizontalGoals> goals;
  std::unique_ptr<UIHorizontalBoosters> boosters_panel;
};

class UIM3LevelDescriptionNormal final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionNormal";
};
class UIM3LevelDescriptionHard final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionHard";
};
class UIM3LevelDescriptionVeryHard final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionVeryHard";
};
class UIM3LevelDescriptionBonus final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionBonus";
  void SetupCharacterImage() override {}
};

}  // namespace game
