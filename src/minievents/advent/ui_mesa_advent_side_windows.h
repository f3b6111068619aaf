// The advent calendar's rules, its end, and what to do without its currency.
#pragma once

#include <functional>
#include <memory>

#include "ui/dialogs/ui_guide.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AnimatedDressedCharacter;
class MesaAdvent;

class UIMesaAdventGuide final : public UIGuide {
 public:
  static constexpr const char* NAME = "UIMesaAdventGuide";
  UIMesaAdventGuide();
  ~UIMesaAdventGuide() override;
  static void Open(MesaAdvent& mesa, const ConfUI& conf);

  void Start() override;
  void OnClose() override;

  MesaAdvent* mesa = nullptr;

 private:
  std::unique_ptr<AnimatedDressedCharacter> character;
};

class UIMesaAdventFinishConfirmation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaAdventFinishConfirmation";
  static void Show(MesaAdvent& mesa, const ConfUI& conf, bool success, std::function<void()> done);

  void Start() override;
  bool OnAndroidBack() override;

  MesaAdvent* mesa = nullptr;
  bool success = false;
};

class UIMesaAdventNotEnoughCurrency final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaAdventNotEnoughCurrency";
  static void Open(MesaAdvent& mesa, const ConfUI& conf, std::function<void()> on_play);

  void Start() override;
  bool OnAndroidBack() override;
  void Play();

  MesaAdvent* mesa = nullptr;
  std::function<void()> on_play;  // leaves the calendar
};

}  // namespace game
