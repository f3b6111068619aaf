// GvntClaimingCurrencyForVictoryBase pays for every won level, by its difficulty. When all the decor is won, levels pay
// another currency, for a special shop.
#pragma once

#include "events/families/decor_shop_event.h"
#include "events/gvnt_base.h"
#include "events/gvnt_capabilities.h"
#include "events/gvnt_extensions.h"
#include "records/events/currency_events.h"

namespace game {

// Three amounts follow a level: the potential one is set at its start, and winning turns it into
// the last and the claimed one. The inventory is already credited by then, so the latter two serve
// display only and can be cleared without taking anything from the player.
class GvntClaimingCurrencyForVictoryBase final : public GvntBase,
                                                 public IGvntCollectingCurrency,
                                                 public IGvntDecorateMansion,
                                                 public GvntListedCutscenes,
                                                 public IGvntWithTutorial {
 public:
  // Inside the initialisers config is the parameter, so the base classes can read it before the
  // member exists. The event and GvntListedCutscenes keep references into it, so the configuration
  // must outlive the event.
  GvntClaimingCurrencyForVictoryBase(GvntHub& hub, const GvntInfo& info, const ConfGvntClaimingCurrency& config)
      : GvntBase(hub, info, config), GvntListedCutscenes(config.cutscenes), config(config) {}

  // 0 for a level that doesn't count for events.
  std::uint32_t GetCurrencyAmountForDifficulty(const LevelSequence* sequence, M3LevelOfDifficulty difficulty) const;
  // Clears what a win has left for display, but not the amount set for the running level.
  void ResetClaimedCurrencyAmount() { claimed_currency_amount = last_amount = 0; }

  std::uint32_t GetCollectionCurrency() const override;
  std::int64_t GetPotentialCurrencyAmount() const override {
    // The stored amount is hidden, not erased, when there is nothing more to win.
    return GvntExtensions::HasMoreToWin(*this) ? potential_currency_amount : 0;
  }
  // Reading this changes nothing, unlike ClaimPendingDisplayedScore, which resets it.
  std::int64_t GetClaimedCurrencyAmount() const override { return last_amount; }
  std::int64_t ClaimPendingDisplayedScore() override;
  std::string GetPotentialCurrencyLossText() const override;
  std::int64_t GetGuaranteedCurrencyAmount(const M3GameSession& session) const override;
  EnumSpecialOfferGroup GetSpecialOfferGroupXMultiply() const override { return config.special_offer_group_x_multiply; }

  std::uint32_t GetShopId() const override { return config.rewards; }
  std::uint32_t GetSpecialShopId() const override {
    return GvntDecorShop::SpecialShopId(*this, config.special_rewards);
  }
  std::string GetLocationMarkerPath() const override { return config.location_marker_path; }
  bool HasNewDecor() const override;
  bool HasPendingReward() const override;
  bool HasPendingSpecialReward() const override;
  const ItemTypes& GetShopItemTypes() const override;

  // The comma operator sets order to -1 and then returns 0, the same pair that the listed search
  // gives when no cutscene is due.
  std::uint32_t GetCutsceneDuring(std::int32_t, std::int32_t& order) const override { return order = -1, 0; }
  bool ShouldShowIdleHudAfterIntro() const override { return true; }
  std::uint32_t GetTutorialId() const override { return config.intro_tutorial; }
  std::uint32_t GetSpecialShopTutorialId() const override { return config.special_rewards_tutorial; }

  bool NeedConfirmEnding() const override { return false; }
  bool HasResourcesToSpend() const override { return false; }
  void TrackNewReward(std::uint32_t reward_id) override;
  void TrackAppliedReward(std::uint32_t reward_id) override;

  const ConfGvntClaimingCurrency& config;

 private:
  // Leaves claimed_currency_amount as it is.
  void OnIntroConfirmed() override { last_amount = potential_currency_amount = 0; }
  void OnLevelStart() override { DefinePotentialCurrencyAmount(); }
  // Relies on OnLevelStart having set the amount; if that is 0, nothing is paid or tracked.
  void OnLevelFinished() override { TryClaimPotentialCurrency(); }

  void DefinePotentialCurrencyAmount();
  bool TryClaimPotentialCurrency();

  std::uint32_t potential_currency_amount = 0;  // for winning the running level
  // Differs from last_amount in that ClaimPendingDisplayedScore returns it, while the other is
  // only cleared there.
  std::uint32_t claimed_currency_amount = 0;    // by the last one, until the HUD has shown it
  std::uint32_t last_amount = 0;                // by the last one
};

}  // namespace game
