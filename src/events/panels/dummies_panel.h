// DummiesPanel shows the dummy that is being dressed, with the pieces that the player has. A new dress is introduced
// once.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "events/dresses/dummy_progress.h"
#include "ui/place.h"

namespace game {

class Configs;
class GvntProgress;
class IGvntDecorateMansion;
class LinearSmoothProgressBar;
class SmoothProgressText;
class UITutorialBubble;
struct ConfClothesDummy;
struct ProtoClothesItem;

class DummiesPanel {
 public:
  DummiesPanel(SceneObject& root, const std::vector<std::uint32_t>& dummy_ids, Configs& configs,
               const IGvntDecorateMansion& event, GvntProgress& gvnt_progress, IInventory& inventory);
  DummiesPanel(const DummiesPanel&) = delete;

  void UpdateProgress(bool with_tween);
  void AfterFullOpen();   // of its window
  void BeforeExchange();  // a dress that the player has is introduced again
  void DestroyDummy() { dummy_progress.reset(); }
  void Dispose() { DestroyDummy(); }

  bool HasProgressbar() const { return bool(progress_bar); }
  SceneObject* GetClothesItem(const ProtoClothesItem& item) const;  // its place on the dummy; may be none
  void UnlockItem(const ProtoClothesItem& item);

  engine::Event<> OnShowNewDressMessage, OnHideNewDressMessage;

 private:
  void SetupDummy(std::int32_t number);
  void IntroduceDress(UITutorialBubble& bubble);
  std::int32_t DressIndex() const;

  Place root;
  Configs& configs;
  const IGvntDecorateMansion& event;
  GvntProgress& gvnt_progress;
  IInventory& inventory;
  const ConfClothesDummy* conf = nullptr;  // none: nothing to dress
  std::unique_ptr<DummyProgress> dummy_progress;
  std::map<std::uint32_t, Ref<SceneObject>> item_id_2_view_map;
  Ref<LinearSmoothProgressBar> progress_bar;
  Ref<SmoothProgressText> text_progress;
  const std::shared_ptr<const bool> alive = std::make_shared<const bool>();  // for a bubble that opens late
};

}  // namespace game
