// A golden tree: coins at once, and then some every day.
#pragma once

#include <string>

#include "shop/offers/offer_window.h"

namespace game {

class UIGoldenTreeBase : public UIPackWindow {
 protected:
  virtual std::string GetTitle() const = 0;
  virtual std::string GetSubTitle() const = 0;

 private:
  void Fill() override;
  void FillGoods(const Offer& pack);
  std::string DescribeRewards() const;
};

template <class Kind>
class UIGoldenTreeOf : public UIGoldenTreeBase {
  std::string GetTitle() const override { return OfferAs<Kind>().sale_conf().title(); }
  std::string GetSubTitle() const override { return OfferAs<Kind>().sale_conf().sub_title(); }
};

void RegisterGoldenTree();

}  // namespace game
