// Windows that put festive decor in its place, with the camera on it: UIFestiveDecorBuy sells a piece or lets the
// player choose one that he has, UIFestiveDecorAutoApply places one that was just won.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "common/settled_items.h"
#include "events/decor/decor_stage.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

class GvntProgress;
struct ProtoFestiveDecor;

class UIFestiveDecorPlacement : public UIGvntCompetitiveWithMarkers {
 public:
  using Action = std::function<void()>;

  void DoStart() override;
  void OnClose() override;

  const ProtoFestiveDecor* decor_proto = nullptr;
  GvntProgress* progress = nullptr;
  std::int32_t progress_index = 0;  // its place in the event's shop

 protected:
  virtual void SetUp() = 0;
  virtual bool NeedsPlace() const { return true; }  // closes in a house that has none for it
  virtual void OnPlaced() {}                        // or not, as confirmed says; its place shows the choice now

  void SetupButton(const std::string& caption);
  void FillCard();
  virtual void Apply() = 0;                   // the button
  void Confirm();                             // it is what the player wants here
  void CloseAfterEffect(float then_seconds);  // of the piece that appears

  bool already_owned = false;
  bool confirmed = false;
  Ref<DecorPlaceholderFestive> placeholder;
  DecorStage stage;
};

class UIFestiveDecorBuy final : public UIFestiveDecorPlacement {
 public:
  static constexpr const char* NAME = "UIFestiveDecorBuy";

  static void Open(GvntBase& gvnt, const ProtoFestiveDecor& decor, std::uint32_t price_stock_id, std::int64_t price,
                   GvntProgress& progress, std::int32_t index, Action return_to_shop, Action not_enough_resources);
  void DontReturnToShop() { return_to_shop = nullptr; }

  bool OnAndroidBack() override;

  std::uint32_t price_stock_id = 0;
  std::int64_t price = 0;
  Action return_to_shop, not_enough_resources_action;

 private:
  void SetUp() override;
  bool NeedsPlace() const override { return false; }  // the player may be in the other house
  void Apply() override;
  void OnPlaced() override;
  bool Pay();
  void ShowPrice();

  std::optional<SettledItems> extra;  // what a campaign adds to the purchase
};

class UIFestiveDecorAutoApply final : public UIFestiveDecorPlacement {
 public:
  static constexpr const char* NAME = "UIFestiveDecorAutoApply";

  static void Open(GvntBase& gvnt, const ProtoFestiveDecor& decor, GvntProgress& progress, std::int32_t index,
                   Action return_action);

  bool OnAndroidBack() override;

  Action return_action;

 private:
  void SetUp() override;
  void Apply() override;
  void OnPlaced() override;
};

}  // namespace game
