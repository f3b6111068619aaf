// Every attempt to buy ends in a window of this family. They only show: the goods are granted and saved before.
#pragma once

#include <string_view>

#include "common/settled_items.h"
#include "shop/billing/purchase_request.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIBillingResultBase : public UIWindowBase, public UIWindowWithAvatar {
 public:
  // Hides the bank and opens the windows that suit the purchase and its special offers; result_dispatch.cpp.
  static void Show(const PurchaseRequest& request);

  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("parcel"); }
  void OnClose() override;  // closes the bank, and lets who opened that go on
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  PurchaseRequest request;
  SettledItems rewards;  // what it lists
  bool double_coins_active = false;

 protected:
  static UIAvatarSpec HappyVeraz() { return UIAvatarSpec::Veraz("veraz_happy_pose"); }
  std::string ResultTitle() const;
  void SetupAvatar(std::string_view character_icon_path = "character_icon",
                   std::string_view texture_render_path = "texture_render");
  void MakeCloseButton(std::string_view path);
};

// UIAdditionalBillingResult is the second window of a purchase that came with a gift. Callers that wait for the
// purchase wait for this window, too.
class UIAdditionalBillingResult : public UIWindowBase {
 public:
  PurchaseRequest request;
  SettledItems rewards;  // the gift
};

}  // namespace game
