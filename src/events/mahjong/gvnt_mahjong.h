// GvntMahjong is a live event with mahjong levels. Won match-3 levels give turns for them.
#pragma once

#include <cstdint>
#include <string>

#include "events/families/decor_shop_event.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/gvnt_capabilities.h"
#include "records/events/mahjong_field.h"

namespace game {

struct ConfGvntDecorShop;

// The match-3 side comes from GvntWinStreaksRewards, which is given the rewards from the config;
// the interfaces let windows and the HUD ask for levels, currency, shop, tutorial and offers
// without knowing this class. Cutscenes and dummies are served by the two Listed bases from lists
// in the config.
class GvntMahjong final : public GvntWinStreaksRewards,
                          public IActivityWithMahjongLevelSequence,
                          public IGvntWithCollectionCurrency,
                          public IGvntDecorateMansion,
                          public GvntListedCutscenes,
                          public IGvntWithTutorial,
                          public IGvntWithSpecialOffer,
                          public GvntListedDummies {
 public:
  // What OnIntroTutorialStarted adds to the inventory: 6 turns, and 3 hints if the event has a
  // hint shop.
  static constexpr std::int64_t TUTORIAL_CURRENCY_AMOUNT = 6, TUTORIAL_HINT_AMOUNT = 3;

  GvntMahjong(GvntHub& hub, const GvntInfo& info, const ConfGvntMahjongGame& config);

  // The bonus levels, if it has any, once the event has given all its rewards.
  std::uint32_t GetCurrentLevelSequenceId() const override;
  // The count is 2 even when the configs have no bonus levels, so an id from GetLevelSequenceIdAt
  // has to be looked up before its sequence is used.
  std::size_t GetLevelSequencesCount() const override { return 2; }
  // Index 0 is the main levels; any other index gives the bonus ones.
  std::uint32_t GetLevelSequenceIdAt(std::size_t index) const override {
    return index == 0 ? config.main_levels : config.bonus_levels;
  }
  std::uint32_t GetHintsShopId() const override { return config.hints_shop; }
  std::uint32_t GetHintsCurrencyId() const override;
  std::uint32_t GetCollectionCurrency() const override;  // turns

  std::uint32_t GetShopId() const override { return config.rewards; }
  std::uint32_t GetSpecialShopId() const override { return 0; }
  std::string GetLocationMarkerPath() const override { return config.location_marker_path; }
  bool HasNewDecor() const override;
  const ItemTypes& GetShopItemTypes() const override;

  bool ShouldShowIdleHudAfterIntro() const override { return false; }
  std::uint32_t GetTutorialId() const override { return config.intro_tutorial; }
  std::uint32_t GetSpecialShopTutorialId() const override { return config.special_rewards_tutorial; }

  // GetBonusItems looks for a running offer by this group together with the event's type.
  EnumSpecialOfferGroup GetSpecialOfferGroup() const override { return EnumSpecialOfferGroup::GvntMergeFieldXMultiply; }
  SpecialOffer* GetProlongSpecialOffer() const override;

  bool NeedConfirmEnding() const override { return true; }
  bool HasResourcesToSpend() const override { return false; }
  bool NeedShowUI() const override;
  void TrackNewReward(std::uint32_t reward_id) override;
  // May add the reward of a level that was cleared but not yet paid. True means that rewards holds
  // something.
  bool TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) override;

  std::string GetM3LosableRewardIcon() const override;
  std::int64_t GetM3LosableRewardAmount() const override;
  std::string GetLossWinStreaksReward(std::int64_t amount) const override;

  // Both are bound in the constructor and can't be pointed at another record later.
  const ConfGvntMahjongGame& config;
  const ConfGvntDecorShop& shop;

 protected:
  void OnIntroTutorialStarted() override;
  bool HasUseForRewards() const override;
  // The three sizes differ only in the last word of the record's name, which PackStrid puts
  // together.
  std::string GetSmallBoxStrid() const override { return PackStrid("small"); }
  std::string GetMediumBoxStrid() const override { return PackStrid("medium"); }
  std::string GetBigBoxStrid() const override { return PackStrid("big"); }
  // On return applied holds the opened content and applied_bonus the offer's extra. Both are in
  // the inventory by then, so the caller must not add them again.
  void ClaimReward(const Items& reward, Items& applied, Items& applied_bonus) override;

 private:
  enum class Opening { Open, Pick };  // for good, or to look what will be in it

  std::string PackStrid(const char* size) const;
  // Equal items come back merged. Opening::Open is for a real claim only; to show what a pack
  // would give, pass Pick.
  Items OpenPacks(const Items& reward, Opening opening) const;
  Items GetBonusItems(const Items& items) const;  // of an offer that runs; empty without one
};

}  // namespace game
