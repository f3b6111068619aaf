// GvntCollectingM3MarkerBase: chips on the board carry markers, and those that a won level has collected are the
// event's currency. It buys decor.
#pragma once

#include <optional>

#include "common/settled_items.h"
#include "events/families/decor_shop_event.h"
#include "events/families/m3_markers.h"
#include "events/gvnt_base.h"
#include "events/gvnt_capabilities.h"

namespace game {

// The state of a level lives in on_board, and the currency won in two counters for display.
// Markers become currency only in OnLevelFinished, so a lost or abandoned level leaves the
// inventory as it was.
class GvntCollectingM3MarkerBase : public GvntBase,
                                   public IGvntCollectingCurrency,
                                   public IGvntDecorateMansion,
                                   public GvntListedCutscenes,
                                   public IGvntWithTutorial,
                                   public IGvntWithTmnt {
 public:
  // The configuration is held by reference, here and in GvntListedCutscenes, and must outlive the
  // event.
  GvntCollectingM3MarkerBase(GvntHub& hub, const GvntInfo& info, const ConfGvntCollectingCurrency& config)
      : GvntBase(hub, info, config), GvntListedCutscenes(config.cutscenes), config(config) {}

  M3MarkerType GetM3MarkerType() const { return config.m3_marker_type; }
  // Affects only what is displayed; the currency stays in the inventory, and markers on a running
  // board stay collected.
  void ResetClaimedCurrencyAmount() { claimed_seeds_num = last_seeds = 0; }

  std::uint32_t GetCollectionCurrency() const override { return std::uint32_t(config.collection_currency); }
  std::int64_t GetPotentialCurrencyAmount() const override;
  std::int64_t GetClaimedCurrencyAmount() const override { return last_seeds; }
  std::int64_t ClaimPendingDisplayedScore() override;
  std::string GetPotentialCurrencyLossText() const override { return texts.potential_currency_loss_text(); }
  // The yield depends on the markers collected in play, so no amount is promised beforehand.
  std::int64_t GetGuaranteedCurrencyAmount(const M3GameSession&) const override { return 0; }
  EnumSpecialOfferGroup GetSpecialOfferGroupXMultiply() const override { return config.special_offer_group_x_multiply; }
  // The same currency as GetCollectionCurrency returns, but typed as EnumStock.
  EnumStock GetScoreCurrency() const override { return config.collection_currency; }

  std::uint32_t GetShopId() const override { return config.rewards; }
  std::uint32_t GetSpecialShopId() const override { return 0; }
  std::string GetLocationMarkerPath() const override { return config.location_marker_path; }
  bool HasNewDecor() const override;
  bool HasPendingReward() const override;
  const ItemTypes& GetShopItemTypes() const override;

  // Reports that no cutscene is due, with order -1, whatever the progress.
  std::uint32_t GetCutsceneDuring(std::int32_t, std::int32_t& order) const override { return order = -1, 0; }
  bool ShouldShowIdleHudAfterIntro() const override { return true; }
  std::uint32_t GetTutorialId() const override { return config.intro_tutorial; }

  // Ending needs a confirmation only while the player could still buy a piece of decor.
  bool NeedConfirmEnding() const override { return HasResourcesToSpend(); }
  bool HasResourcesToSpend() const override;
  bool TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) override;
  void TrackNewReward(std::uint32_t reward_id) override;
  void TrackAppliedReward(std::uint32_t reward_id) override;
  void DetachFromM3(M3Sim* board) override;

  const ConfGvntCollectingCurrency& config;

 protected:
  void OnLevelStart() override;
  void OnLevelFinished() override;
  // Drops the collected markers without claiming them.
  void OnLevelLoss() override { LeaveBoard(); }

 private:
  // Groups all that is bound to one board, so that a single reset ends it together.
  struct OnBoard {
    GvntM3MarkerGenerator generator;
    GvntM3MarkerCollector collector;
    // Must stay the last member: members are destroyed in reverse order, so the subscriptions go
    // before the generator and the collector that their callbacks use.
    std::vector<Subscription> handlers;
  };

  bool TryClaimCollectedCurrency();
  void LeaveBoard() { on_board.reset(); }

  std::optional<OnBoard> on_board;      // while a level runs
  // OnLevelStart doesn't clear this, so an amount not yet displayed survives into the next level.
  std::uint32_t claimed_seeds_num = 0;  // won since the HUD last showed it
  // Zeroed when a level starts, so it stays 0 until that level is won with markers.
  std::uint32_t last_seeds = 0;         // by the last level
};

}  // namespace game
