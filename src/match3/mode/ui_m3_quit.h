// Asks whether the player really wants to leave the level, and says what it costs.
#pragma once

#include <functional>
#include <memory>

#include "match3/mode/ui_horizontal_goals.h"
#include "ui/ui_avatar_spec.h"
#include "ui/ui_window_base.h"

namespace game {

class M3ConfRepo;
class M3GameSession;
class M3Sim;
class SpecialOffersManager;

class UIM3Quit : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* kName = "UIM3Quit";
  using Complete = std::function<void(bool quit)>;

  static void Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers);

  // Both are defined in the .cpp, where M3ConfRepo is a complete type; the unique_ptr to it could
  // not be destroyed with the forward declaration alone.
  UIM3Quit();
  ~UIM3Quit() override;

  void TryQuit();

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("sad01"); }

 private:
  void ShowGoals();

  // Borrowed like the session and the offers manager: set by Open, not owned here.
  const M3Sim* m3 = nullptr;
  M3GameSession* game = nullptr;
  Complete OnComplete;
  // Stays false for the continue button and the back key alike.
  bool quit = false;
  SpecialOffersManager* special_offers = nullptr;
  // Declared before the goals, which are built with a reference to it, so it is destroyed after
  // them.
  std::unique_ptr<M3ConfRepo> configs;
  std::unique_ptr<UIHorizontalGoals> goals;
};

// The variants differ only in class and name, by which Open chooses the window.
class UIM3QuitNormal final : public UIM3Quit {
 public:
  static constexpr const char* kName = "UIM3QuitNormal";
};
class UIM3QuitHard final : public UIM3Quit {
 public:
  static constexpr const char* kName = "UIM3QuitHard";
};
class UIM3QuitVeryHard final : public UIM3Quit {
 public:
  static constexpr const char* kName = "UIM3QuitVeryHard";
};

}  // namespace game
