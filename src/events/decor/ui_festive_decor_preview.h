// Windows that show festive decor in the house before it is won: UIFestiveDecorFullPreview all of an event's,
// UIFestiveSingleDecorPreview one piece.
#pragma once

#include <functional>
#include <vector>

#include "engine/input/pointer_events.h"
#include "events/decor/decor_stage.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

struct ProtoFestiveDecor;

class UIFestiveDecorFullPreview final : public UIGvntCompetitiveWithMarkers, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIFestiveDecorFullPreview";

  void DoAwake() override { stage.BlockTaps(); }
  void DoStart() override;
  void OnClose() override;
  bool OnAndroidBack() override;
  void OnPointerClick(PointerEvent&) override;

  // Whoever opens the window sets what follows.
  std::vector<const ProtoFestiveDecor*> decor_protos;
  const ProtoFestiveDecor* focus_decor_proto = nullptr;
  bool continue_mode = false;  // a tap anywhere goes on

 private:
  bool PlacePreviews();

  std::vector<Ref<DecorPlaceholderFestive>> placeholders;
  Ref<DecorPlaceholderFestive> focus_placeholder;
  DecorStage stage;
};

class UIFestiveSingleDecorPreview final : public UIGvntCompetitiveWithMarkers {
 public:
  static constexpr const char* NAME = "UIFestiveSingleDecorPreview";

  void DontReturnToShop() { return_to_shop = nullptr; }

  void DoStart() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  const ProtoFestiveDecor* decor_proto = nullptr;
  std::function<void()> return_to_shop;

 private:
  Ref<DecorPlaceholderFestive> placeholder;
  DecorStage stage;
};

}  // namespace game
