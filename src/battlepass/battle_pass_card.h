// UIBattlePassCard offers the season's golden ticket to players who have lost a level. It goes when they buy it, and
// listens for that as long as it lives.
#pragma once

#include <functional>

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class BattlePass;
struct ProtoTicket;
struct PurchaseRequest;

class UIBattlePassCard {
 public:
  UIBattlePassCard(engine::SceneObject& root, BattlePass* battle_pass, std::function<void()> onBuy);

 private:
  void Fill(const ProtoTicket& ticket);
  static void OpenUIGoldenTicket(BattlePass& battle_pass);
  void OnBillingPurchase(const PurchaseRequest& request);

  Place root;
  BattlePass* const battle_pass;  // none outside of a season
  const std::function<void()> onBuy;
  Subscription purchases;
};

}  // namespace game
