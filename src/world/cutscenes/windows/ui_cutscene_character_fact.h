// The cards that tell a fact about a character. Showing one records the fact as learned.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class Configs;
struct ProtoCharacter;

class UICutsceneCharacterFactBase : public UIWindowBase, public PointerClickHandler {
 public:
  using OnOpen = std::function<void(UICutsceneCharacterFactBase&)>;
  static constexpr std::uint32_t NO_NEW_FACT = 0xFFFFFFFF;

  void Init(Configs& store, std::uint32_t character_id, std::uint32_t number, const OnOpen& on_open);
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;

  bool auto_skip = false;

 protected:
  void SetupPlayground();
  void Learn() const;
  void CloseLaterIfAutomatic();
  std::string WithPetNames(std::string text) const;
  Place Card() { return Part("ui_safe_area/pivot2_anchor/pivot2_anim"); }

  const ProtoCharacter* character = nullptr;
  std::uint32_t fact_number = NO_NEW_FACT;
  Configs* configs = nullptr;

 private:
  Task<void> AutoClose();
};

// The compact card of a character's first fact.
class UICutsceneCharacterFactFirst final : public UICutsceneCharacterFactBase {
 public:
  static constexpr const char* NAME = "UICutsceneCharacterFactFirst";

  static void Show(Configs& configs, std::uint32_t character_id, std::uint32_t fact_number, const OnOpen& on_open = {});
  void Start() override;
};

// The full card: the new fact, or else the newest, above the others and empty lines for those still unknown.
class UICutsceneCharacterFact final : public UICutsceneCharacterFactBase {
 public:
  static constexpr const char* NAME = "UICutsceneCharacterFact";
  static constexpr std::size_t MIN_FACTS_COUNT = 5;

  static void Show(Configs& configs, std::uint32_t character_id, std::uint32_t fact_number, OnOpen on_open,
                   bool sync_open);
  void Start() override;

 private:
  bool have_new_fact() const { return fact_number != NO_NEW_FACT; }
  std::size_t SlotCount() const;
  std::vector<std::string> CollectFacts();  // the one for the label is the last
  void ShowCounter(std::size_t learned);
  void FillFacts(std::vector<std::string> facts);
  Task<void> RebuildList();
};

}  // namespace game
