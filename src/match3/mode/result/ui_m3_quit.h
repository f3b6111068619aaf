// Asks whether the player really wants to leave the level, and says what it costs.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "assets/lent_layouts.h"
#include "match3/mode/result/failed_bubble.h"
#include "match3/mode/start/ui_horizontal_goals.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class M3ConfRepo;
class M3GameSession;
class M3Sim;

// Base of the variants below, which differ in name, avatar and warning while sharing the whole
// flow. Init has to run before Start, because Start reads the session.
class UIM3Quit : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIM3Quit";
  using Complete = std::function<void(bool quit)>;

  static void Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers);

  UIM3Quit();
  // Defined in the .cpp, where M3ConfRepo is complete and its unique_ptr can be destroyed.
  ~UIM3Quit() override;
  void Init(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers);

  void TryQuit();  // warns first of what would be lost

  void Start() override;
  void OnClose() override;
  void OnRelease() override;
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("sad01"); }

 protected:
  // Called from Start, when the object is fully built, so the override of the variant is the one
  // that answers.
  virtual std::string GetWarning() const;  // what is lost with the level

  // Borrowed, and null until Init.
  M3GameSession* game = nullptr;

 private:
  bool IsBonusLevel() const;
  void ShowGoals();

  const M3Sim* m3 = nullptr;
  // Emptied by OnClose when the answer is given.
  Complete OnComplete;
  // Becomes true when TryQuit gets past the bubble; any other way of closing leaves it false.
  bool quit = false;
  // Declared before goals, which is given a reference to it, and therefore destroyed after it.
  std::unique_ptr<M3ConfRepo> configs;
  std::unique_ptr<UIHorizontalGoals> goals;
  UIM3FailedBubble::Features active;
  std::unique_ptr<UIM3FailedBubble> failed_bubble;
  // Filled through the adder that the bubble receives, and given back in OnRelease.
  LentLayouts lent_layouts;
};

class UIM3QuitNormal final : public UIM3Quit {
 public:
  static constexpr const char* NAME = "UIM3QuitNormal";
};
class UIM3QuitHard final : public UIM3Quit {
 public:
  static constexpr const char* NAME = "UIM3QuitHard";
};
class UIM3QuitVeryHard final : public UIM3Quit {
 public:
  static constexpr const char* NAME = "UIM3QuitVeryHard";
};
// Warns of a lost smile instead of a life.
class UIM3QuitFosterKid final : public UIM3Quit {
 public:
  static constexpr const char* NAME = "UIM3QuitFosterKid";
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Veraz("disturbed"); }

 protected:
  std::string GetWarning() const override;
};
// Warns of a lost feather instead of a life.
class UIM3QuitNestling final : public UIM3Quit {
 public:
  static constexpr const char* NAME = "UIM3QuitNestling";
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::RireWithBird("bird_lose"); }

 protected:
  std::string GetWarning() const override;
};
// Changes the warning for disposable levels and otherwise keeps that of the base class.
class UIM3QuitHoroscope final : public UIM3Quit {
 public:
  static constexpr const char* NAME = "UIM3QuitHoroscope";
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("lose", "lose_idle"); }

 protected:
  std::string GetWarning() const override;
};

}  // namespace game
