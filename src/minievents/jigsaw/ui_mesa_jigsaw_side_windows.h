// The small windows around a jigsaw.
#pragma once

#include "engine/base/task.h"
#include "events/decor/decor_stage.h"
#include "minievents/jigsaw/jigsaw_themes.h"
#include "minievents/windows/ui_mesa_milestone_box.h"
#include "ui/dialogs/ui_notice.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class MesaJigsaw;
struct ProtoFestiveDecor;

// UIMesaJigsawMilestone shows a gift on the way. The caller grants it.
class UIMesaJigsawMilestone final : public UIMesaMilestoneBox {
 public:
  static constexpr const char* NAME = "UIMesaJigsawMilestone";
  using Row = MesaJigsawTheme;

  void Start() override;

  const Row* row = nullptr;
  std::int32_t milestone_index = 0;
  MesaJigsaw* jigsaw = nullptr;

 private:
  bool IsLast() const;
  bool EndsFirstPicture() const;  // of two
  std::string GetCongratsText() const;
};

// The time is over.
class UIMesaJigsawLossConfirmation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaJigsawLossConfirmation";
  using Row = MesaJigsawTheme;

  void Start() override;
  bool OnAndroidBack() override;

  const Row* row = nullptr;
};

// The finished work stands in the house, and the camera looks at it.
class UIMesaJigsawVictoryConfirmation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaJigsawVictoryConfirmation";

  void Start() override;
  void OnClose() override;

  MesaJigsaw* jigsaw = nullptr;

 private:
  void ShowLocationObject();

  DecorStage stage;
};

// Tells of the finished work, and may give a festive decoration for the house.
class UIMesaJigsawLocation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaJigsawLocation";
  using Row = MesaJigsawTheme;

  void Start() override;
  void OnClose() override;

  const Row* row = nullptr;
  std::uint32_t location_reward_proto_id = 0;  // of the decoration; 0: none

 private:
  static Task<void> PlaceDecor(const ProtoFestiveDecor& decor);

  DecorStage stage;
  const ProtoFestiveDecor* decor_to_place = nullptr;
};

// UIMesaJigsawIntro tells how a jigsaw begins.
class UIMesaJigsawIntro final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaJigsawIntro";
  using Row = MesaJigsawTheme;

  void Start() override;

  const Row* row = nullptr;
};

}  // namespace game
