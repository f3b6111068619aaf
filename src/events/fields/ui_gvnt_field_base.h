// UIGvntFieldBase is what the main windows of merge and mahjong events share: the frame around the field, how a reward
// of the event is claimed and shown, and the ways out.
//
// What takes several frames is a routine that Play starts. It ends with the window, and gives back the input.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "common/settled_items.h"
#include "events/fields/sequences.h"
#include "events/gvnt_hub.h"
#include "events/panels/dummies_panel.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/events/rewards.h"

namespace game {

class SpecialOffer;
struct ConfSpecialOfferGvntXMultiply;
struct ProtoClothesItem;

class UIGvntFieldBase : public UIGvntBase {
 public:
  using Items = SettledItems;

  void SafeStart() override;
  void OnClose() override;
  bool OnAndroidBack() override;
  void OnBackgroundClick() override { OnExit(); }

 protected:
  static constexpr std::string_view CENTER = "center_panel_anchor/center_panel_anim";

  virtual void InitField() = 0;
  virtual void AfterFullOpen() = 0;  // it has appeared
  virtual void OnExit();
  virtual void OnInfo();
  void OpenNext(const std::function<void()>& open);  // in its place
  void SendToLevels(SceneObject& button, const std::function<void()>& open);
  static void Tell(SceneObject& button, const std::string& text);  // above it
  virtual std::function<void()> Reopening() const;                 // for what has taken its place

  Routine Play(Task<void> steps) { return sequences.Play(std::move(steps)); }

  // The next reward of the event's track, granted with all that hangs on it. Empty when there is none.
  Items ClaimNextReward(const std::vector<ItemAmount>& price);
  Task<void> ShowClothesItem(const ProtoClothesItem& item);  // which flies to its dummy
  Task<void> ShowConditionalReward();
  void ShowDress(const Items& reward);  // these two close the window, and open it again
  void ShowBoosterBox(const ProtoBoosterBox& box);

  // Dummies on the podium. Their messages stop the game.
  void InitDummiesPanel(SceneObject& root);
  virtual void OnDummyMessage(bool is_shown) = 0;

  // An offer that gives more of what the event pays, in a bubble that leads to it.
  struct OfferBubble {
    std::string_view path, button, text, timer;  // the others below the first
    bool is_for_levels = false;                  // it adds to what they bring, not to what the field gives
  };
  void InitSpecialOffers(const OfferBubble& bubble);

  GvntHub* hub = nullptr;
  Configs* configs = nullptr;
  IInventory* inventory = nullptr;
  GvntProgress* progress = nullptr;
  const IGvntDecorateMansion* mansion = nullptr;
  const ConfGvntDecorShop* shop = nullptr;
  std::unique_ptr<DummiesPanel> dummies_panel;                  // may be none
  const ConfSpecialOfferGvntXMultiply* double_offer = nullptr;  // while it runs

 private:
  Task<void> WaitForFullOpen();
  void TrackNewReward(const Items& reward);

  Sequences sequences{*this};
  std::vector<Subscription> dummy_messages;
};

}  // namespace game
