// Offers that sell nothing: while they run, another feature gives more, and asks them how much.
#pragma once

#include <algorithm>
#include <cstdint>

#include "records/offers/multipliers.h"
#include "records/offers/packs.h"
#include "shop/offers/core/special_offer.h"

namespace game {

template <class Conf>
class BonusOffer : public SpecialOfferOf<Conf> {
 public:
  using SpecialOfferOf<Conf>::SpecialOfferOf;
  void MakeReminder(SpecialOfferReminder*) override {}  // it doesn't press itself on anybody
};

// SpecialOfferGvntXMultiply adds to the currency that levels give for a live event.
class SpecialOfferGvntXMultiply final : public BonusOffer<ConfSpecialOfferGvntXMultiply> {
 public:
  using BonusOffer::BonusOffer;
  // FindRunning looks for the event's own: several events may have theirs at once.
  static SpecialOfferGvntXMultiply* FindRunning(EnumSpecialOfferGroup group, EnumGvntType type);

  std::int64_t GetBonusAmount(std::int64_t base) const;           // on top of it
  void ShowOfferWindow(std::function<void()> and_then) override;  // unless the player goes elsewhere from there
  bool IconExtraCondition() const override;                       // its event has something left to win

 private:
  void OnFirstRun() override {
    if (sale_conf().show_ui_on_first_run) ShowStartUI();
  }
};

// SpecialOfferStarfall adds to the stars of levels, until it has given enough.
class SpecialOfferStarfall final : public BonusOffer<ConfSpecialOfferStarfall> {
 public:
  explicit SpecialOfferStarfall(const ConfSpecialOfferStarfall& conf);

  std::uint32_t available_stars() const { return sale_conf().max_stars - std::min(total_stars, sale_conf().max_stars); }
  std::int64_t GetBonusStarsCount(std::int64_t base) const;  // for a level that has earned these
  void AddStars(std::int64_t count);                         // that were earned, with the bonus

 private:
  void OnFirstRun() override;

  std::uint32_t total_stars;  // counted so far; the inventory keeps the same number
};

}  // namespace game
