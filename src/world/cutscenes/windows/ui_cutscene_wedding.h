// The windows of a wedding: a card behind two pink flashes, one that only plays its opening, and the bride's wardrobe.
#pragma once

#include <functional>

#include "engine/motion/animation.h"
#include "world/cutscenes/simple_window.h"
#include "world/cutscenes/windows/ui_cutscene_paged_note.h"
#include "world/cutscenes/windows/ui_cutscene_text_card.h"

namespace game {

// The card comes and goes at the moments when the pink layer covers everything.
class UICutsceneWeddingText final : public UICutsceneSmartWindowBase {
 public:
  static constexpr const char* NAME = "UICutsceneWeddingText";

  void Start() override;
  void SmartUpdate(const CutsceneDialog& dialog, double current_time) override;
};

class UICutsceneWeddingAnimation final : public UICutsceneSimpleWindow {
 public:
  static constexpr const char* NAME = "UICutsceneWeddingAnimation";

  bool OnAndroidBack() override { return false; }

 private:
  bool AllowAutoSkip() const override { return false; }
  void OnStart() override;
  Task<void> CloseWhenOpened();
};

enum class WeddingDressPart { VEIL, SHOES, EARINGS, DIADEM, NECKLACE, DRESS, GLOVES, PELERINE, OTTOMAN, BOUQUET };

struct WeddingDressState {
  // Parse reads a text such as {"open": [5, 0], "opened": [1, 2]}. It leaves out numbers that are no part, and gives
  // nothing for any other text.
  static WeddingDressState Parse(const std::string& text);

  std::vector<WeddingDressPart> open;    // appear now
  std::vector<WeddingDressPart> opened;  // are there already
};

// UICutsceneWeddingDress shows the parts that its text names.
class UICutsceneWeddingDress final : public UICutscenePagedNote, public AnimationListener {
 public:
  static constexpr const char* NAME = "UICutsceneWeddingDress";

  void Start() override;
  void OnAnimationEvent(const std::string& name) override;

  std::function<void()> OnProceed;

 private:
  void Play(const std::vector<WeddingDressPart>& parts, NameHash animation);

  WeddingDressState state;
};

}  // namespace game
