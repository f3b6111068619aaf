// Windows that tell how a horoscope begins, what its rules are, and what it has brought.
#pragma once

#include <vector>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/dialogs/ui_notice.h"
#include "ui/place.h"

namespace game {

class MesaHoroscope;

class UIMesaHoroscopeIntro final : public UIGuide {
 public:
  static constexpr const char* NAME = "UIMesaHoroscopeIntro";
  void Start() override;

  MesaHoroscope* horoscope = nullptr;
};

class UIMesaHoroscopeStart final : public UINotice {
 public:
  static constexpr const char* NAME = "UIMesaHoroscopeStart";
  void Start() override;

  MesaHoroscope* horoscope = nullptr;
};

// A star for each level won, and the box with all that has gathered. The player has it already.
class UIMesaHoroscopeFinish final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIMesaHoroscopeFinish";

  void Start() override;
  void Next();  // opens the box, or collects
  void OnPointerClick(PointerEvent&) override { Next(); }
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override;

  MesaHoroscope* horoscope = nullptr;
  SettledItems rewards;

 private:
  void SetupSlots();
  void CollectRewards();
  Task<void> LightUpStars();

  SettledItems avatars;  // apart from the others
  std::vector<SceneObject*> slots;
  Place tap_to_continue, slot_avatar;
};

}  // namespace game
