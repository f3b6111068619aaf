// SurpriseBoxWidgetBase is what the widgets in the corner of the board share: a round bar that fills as sparks fly to
// it from the chips that count, and a lesson about it, once.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/motion/animator.h"
#include "match3/view/panels/surprise_box_widget.h"
#include "script/runtime/task_manager.h"
#include "ui/place.h"

namespace game {

class CircularSmoothProgressBar;
struct ProtoTutorial;

class SurpriseBoxWidgetBase : public UIM3::ISurpriseBoxWidget {
 public:
  static constexpr NameHash AnimStateBoxIconSpawn{"spawn"};

  SurpriseBoxWidgetBase(Place root, UIM3& ui_m3, Tutorial* tutorial);

  void Update();  // to what the reward says now; the maker of a widget calls it first

  bool IsVisible() const override { return root->IsActiveSelf(); }
  bool NeedShowTutorial() const override { return need_show_tutorial; }
  void CheckTutorial() override {}
  void Show() override;
  void Hide() override;
  void Destroy() override { script.Stop(); }
  void Tick() override { script.Tick(); }
  void ConsiderNewChip(M3Chip& chip, M3SourceSpawn source) override;
  void OnDamageChip(M3Chip& chip, M3DamageType damage_type, std::uint32_t source_type) override;
  void OnComboChips(M3Chip& chip1, M3Chip& chip2) override;

 protected:
  virtual const ProtoTutorial* GetTutorial() const = 0;
  virtual float GetProgress() const = 0;
  virtual bool IsAvailable() const = 0;
  virtual bool IsUnlocked() const = 0;
  virtual bool ProgressIsReached() const = 0;
  // The Try functions count what they accept.
  virtual bool TryConsiderNewChip(M3Chip&, M3SourceSpawn) { return false; }
  virtual bool TryDamageChip(M3Chip&, M3DamageType, std::uint32_t /*source_type*/) { return false; }
  virtual bool TryComboChips(M3Chip&, M3Chip&) { return false; }
  virtual bool CanShowInfoFText() const { return true; }
  virtual bool Use() { return true; }  // when it is full; false: it can't be used before the next turn
  // Pushes the chip's place, its type, and whether it lies in the upper half.
  virtual std::function<void()> MakeTutorialArguments(const M3Chip& chip) const;

  // Holds the player's input back until the board is at rest, and then teaches.
  void StartTutorial(std::function<void()> push_arguments);
  NodePtr MakeShowingAnimation();

  Tutorial* const tutorial;
  const Place root;
  UIM3& ui_m3;
  const ProtoTutorial* tutorial_proto = nullptr;
  ScriptTaskManager script;
  bool need_show_tutorial = false;
  bool tutorial_is_running = false;

 private:
  bool IsCounting() const { return IsUnlocked() && !ProgressIsReached(); }
  void MakeNewProgressSequence(const M3Chip& chip);
  NodePtr MakeFlightAnimation(M3Pos from);
  NodePtr MakeUseWhenFull();
  NodePtr MakeWaitForIdleBoard() const;
  SceneObject& ShowVFX(const std::string& path, M3Pos pos);
  void ShowProgressMessage();
  void HoldInput(bool hold);

  Ref<SceneObject> text_pos, box_icon;
  Ref<Animator> animator;
  Ref<CircularSmoothProgressBar> progress_bar;
  float old_progress = 0;                                         // as the last message told it
  std::uint32_t running_sequences = 0;                            // that have not come to their message yet
  const std::shared_ptr<void> alive_ = std::make_shared<bool>();  // a lesson may outlast the board
};

}  // namespace game
