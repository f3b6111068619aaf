// UITreasury6Slots lays its steps out as six cards on ribbons. The card that was taken goes to the end of the row, and
// comes back with the next step.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "shop/offers/windows/treasury/ribbons_conveyor.h"
#include "shop/offers/windows/treasury/ui_treasury_base.h"
#include "ui/place.h"

namespace game {

class UITreasury6Slots final : public UITreasuryMain {
 public:
  static constexpr const char* NAME = "UITreasury6Slots";

 private:
  void Init() override;
  int PlatesAmount() const override { return RibbonsConveyor::PLACES; }
  void SetupPlate(Place card, int index, Steps steps) override;
  void FillCurrentRewards(Place row) override;
  void Show() override;
  Task<void> DoFlightIcons() override;
  Task<void> DoFlightLockbox(FlightRewards& box) override;
  Task<void> DoChangePlate() override;

  void FillRewards(Steps steps);
  int GetActiveCardsAmount() const;
  Place Row();
  Vec3 CentredRow() const;
  void OnIdleEvent(const std::string& name);  // a card breathes

  // The cards' way along the row
  Task<void> MoveCards();
  Task<void> MoveCard(Ref<SceneObject> card, Vec3 to);
  Task<void> TrackSlotRibbonsControllerEvents(int place);
  Task<void> FirstSlotDisappearanceAnim(Ref<SceneObject> card);
  Task<void> SecondSlotUnlockAnim(Ref<SceneObject> card, Ref<SceneObject> first_card);
  Task<void> LastCardAppearanceAnim(Ref<SceneObject> card);
  Task<void> LetCardsBreatheAgain();

  std::vector<Ref<SceneObject>> cards;  // that of the present step first
  std::vector<Vec3> cards_pos;          // the places in the row
  Vec3 row_pos;                         // with all cards in it
  Steps current_rewards;                // as the cards were filled
  std::unique_ptr<RibbonsConveyor> ribbons_conveyor;
  Subscription idle_events;
  int steps_under_way = 0;  // The cards breathe again when the last of them has settled.
};

}  // namespace game
