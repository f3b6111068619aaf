// UIGvntGrowingPlants is the garden of a growing-plants event: a shelf of pots in which the player plants, speeds up
// and picks. The pots are drawn as the event reports them; taps only ask the event.
#pragma once

#include <vector>

#include "events/garden/pot_boost_popup.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

class AnimatedStockCounterLabel;

class UIGvntGrowingPlants final : public UIGvntBase {
 public:
  struct Row {
    bool has_tmnt = false;  // a plate leads to the event's tournament
  };

  void SafeStart() override;
  void SafeUpdate() override { gvnt->Tick(); }  // when the event is over, nobody else does
  void OnClose() override;
  void OnBackgroundClick() override { Exit(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 private:
  // The window
  void SetupShelf();
  void SetupDecorButton();
  void SetupPlayButton();
  void SetupCounters();
  void SetupTmntPlate();
  void OnTmnt();
  void RefreshNewIndicator();
  void RefreshDecorProgress();
  Task<void> ShakeDecorButton();
  void OnTimeRunOut();
  void Exit();

  // The pots
  void SetupPots();
  void OnPotStatusChanged(PotId id);
  void DrawPot(const GardenPot& pot);
  void DrawForSale(const GardenPot& pot);
  void DrawGrowing(const GardenPot& pot, EnumGvntPotStatus status);
  void ShowFlower(const GardenPot& pot, const char* stage);

  // Taps
  void OnPot(const GardenPot& pot);
  void Plant(const GardenPot& pot);
  void Buy(PotId id);
  void OfferBoost(const GardenPot& pot);
  void AdBoost(const GardenPot& pot);
  void GrowInstantly(PotId id);
  void Pick(const GardenPot& pot);
  bool IsNewDecor(std::uint32_t decor_id) const;

  GvntGrowingPlantsBase* gvnt = nullptr;
  std::vector<GardenPot> pots;
  PotBoostPopup boost_popup;
  Ref<AnimatedStockCounterLabel> flowers_counter;
  Ref<SceneObject> new_indicator;
  Subscription on_pot_status_changed;
};

}  // namespace game
