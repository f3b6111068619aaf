// The card beside the lives window that tells how many more lives the season's ticket brings. It goes with that window.
#pragma once

#include <functional>

#include "engine/base/event.h"
#include "ui/place.h"
#include "ui/windows/entity.h"

namespace game {

class BattlePass;
struct PurchaseRequest;

class UIBattlePassMoreLivesCard final : public EntityRoot {
 public:
  static constexpr const char* BATTLE_PASS_CARD_NAME = "bp02_sport_more_lives_card";
  static constexpr const char* BATTLE_PASS_CARD_TEMP_NAME = "bp02_sport_more_lives_card_base";

  void Init(SceneObject& place_holder, BattlePass& its_battle_pass, std::function<void()> on_buy);
  void Destroy();

  void Update() override;
  void OnReuse() {}
  void OnRelease() override {}
  void OnDestroyed() override { Destroy(); }

 private:
  void TakePlaceOf(SceneObject& place_holder);
  void FillPlate(Place plate);
  void ShowGoldenTicket();
  void OnBillingPurchase(const PurchaseRequest& request);

  BattlePass* battle_pass = nullptr;
  std::function<void()> onBuy;
  Subscription purchases;
};

}  // namespace game
