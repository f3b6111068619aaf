// UITreasuryBase is a chain of gifts: a row of plates, of which only the first can be taken. Taking it lets its rewards
// fly to the player, and the row moves on; after the last one the window says goodbye.
//
// While it is open nothing else comes unasked.
#pragma once

#include <functional>
#include <span>
#include <string>

#include "engine/motion/animator.h"
#include "script/runtime/behavior_tree.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/special_offer_window.h"
#include "shop/offers/windows/treasury/treasury_plate.h"
#include "ui/place.h"

namespace game {

class UITreasuryBase : public UISpecialOfferWindow {
 public:
  using Steps = std::span<const ConfSPecialOfferTreasuryReward>;

  void Start() override;
  void OnSuccessfulPurchase() override;

 protected:
  // Contents of the treasury
  virtual std::string GetTitle() const { return {}; }
  virtual std::string GetSubTitle() const { return {}; }
  virtual std::uint32_t GetLimitValue() const { return 0; }  // steps that are taken
  virtual bool CheckPurchases() const { return false; }      // all of them
  virtual Steps GetRewards() const { return {}; }            // those that are left
  virtual bool ClaimReward() { return false; }               // the present one; false: it isn't free

  // Layout of the plates
  virtual void Init() {}  // before the row is filled
  virtual std::string PlatesRoot() const { return "offer_treasury_anchor/offer_treasury_anim/plate_group_start"; }
  virtual int PlatesAmount() const { return 3; }
  virtual void SetupPlate(Place plate, int index, Steps steps);
  virtual void FillCurrentRewards(Place row);
  virtual void Show();
  virtual Task<void> DoFlightIcons();
  virtual Task<void> DoFlightLockbox(FlightRewards& box);
  virtual Task<void> DoChangePlate();

  void FillPlate(Place plate, const ConfSPecialOfferTreasuryReward& step);
  void SetupButton(Place plate, int index);
  void Hide();
  Task<void> DoShow(float seconds);
  Task<void> LetIconsFly(FlightRewards& icons, std::function<NodePtr()> make_flight);
  Task<void> OpenLockbox(FlightRewards& box, std::function<void()> at_take_off, std::function<void()> at_the_end);
  static Task<void> WaitAnimatorEvent(Ref<Animator> animator, std::string event);
  static Animator& AnimatorOf(Place object, std::string_view path = {});

  Place first;                  // the plate of the present step
  Place second_btn;             // of the next one
  Ref<SceneObject> locked_tag;  // on it
  Ref<SceneObject> last;        // waits behind the row
  bool is_changed = false;      // the row moves, or has ended

 private:
  void OnClaim();
  void OnAttention(Place button, int index);
  void ShowBoxTooltip(SceneObject& button);
  Task<void> Collapse();
  Task<void> UnlockLockedTag();
  void ShowTheEnd();
};

// UITreasuryOf is the treasury of an offer which gives these steps.
template <class Treasury>
class UITreasuryOf : public UITreasuryBase {
 protected:
  Treasury& treasury() const { return OfferAs<Treasury>(); }
  std::string GetTitle() const override { return treasury().sale_conf().title(); }
  std::string GetSubTitle() const override { return treasury().sale_conf().sub_title(); }
  std::uint32_t GetLimitValue() const override { return treasury().GetLimitValue(); }
  bool CheckPurchases() const override { return treasury().CheckPurchases(); }
  Steps GetRewards() const override { return treasury().GetRewards(); }
  bool ClaimReward() override { return treasury().ClaimReward(); }
};

using UITreasuryMain = UITreasuryOf<SpecialOfferTreasury>;

class UITreasury final : public UITreasuryMain {
 public:
  static constexpr const char* NAME = "UITreasury";
};

class UITreasuryForYou final : public UITreasuryOf<SpecialOfferForYouTreasury> {
 public:
  static constexpr const char* NAME = "UITreasuryForYou";
};

// Congratulates who has taken every step.
class UITreasuryEnd final : public UIWindowBase {
 public:
  struct Row {
    const char* title;
  };
  void Start() override;

  const Row* row = nullptr;
};

}  // namespace game
