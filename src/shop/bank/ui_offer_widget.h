// UIOfferWidget chooses the one running special offer that the bank advertises in a pack's place.
#pragma once

#include <functional>
#include <string>

#include "records/analytics/window_kinds_enums.h"
#include "records/shop/bank.h"
#include "shop/bank/ui_offer_widget_base.h"
#include "ui/place.h"

namespace game {

class UIOfferWidget {
 public:
  UIOfferWidget(SceneObject& slot, UIOfferWidgetBase::OnBuyPackCb OnBuyPack, std::function<void()> OnUpdatePosition);

  void Update();
  bool IsActive() const { return bool(widget); }
  void UpdatePosition(Vec3 position) { slot->transform.SetLocalPosition(position); }
  void SendStats(UIBankWidgetAction action);

 private:
  struct Advert {
    const SpecialOffer* special_offer = nullptr;
    OfferPtr offer;
  };

  void Clear();
  void UpdateContent();
  bool TryShow(const ConfUIBankWidgetItem& candidate);
  void Build(UIBankWidgetType type, const std::string& path, const SpecialOffer& special_offer, const OfferPtr& offer);
  bool IsAvailableOfferWidgets() const;
  std::string FindPrefabOfferWidget(UIBankWidgetType type) const;
  SceneObject& FindOrLoad(const std::string& path);

  const UIOfferWidgetBase::OnBuyPackCb OnBuyPack;
  const std::function<void()> OnUpdatePosition;
  const Place slot;
  const ConfUIBankWidgets& conf;
  Ref<UIOfferWidgetBase> widget;
  Advert clicked;  // it may be over, and another be shown, before the store answers
};

}  // namespace game
