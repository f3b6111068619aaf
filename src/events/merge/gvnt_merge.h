// GvntMerge is a live event with a merge field. Won levels give boxes, whose items merge into what the event's rewards
// cost. It differs from GvntMergeAttemptRewards in what a won level gives; GvntMergeWithLocation has a place of its
// own.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "events/families/decor_shop_event.h"
#include "events/families/gvnt_attempts_rewards.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/gvnt_capabilities.h"
#include "records/events/merge_field.h"

namespace game {

// The base decides how won levels turn into rewards, and this class puts them into boxes for a
// merge field. The interfaces are the sides that the rest of the game asks for: field, queue,
// shop, tutorials, offers, cutscenes. Short answers come straight from the config; the methods
// with logic are defined in gvnt_merge.cpp, which limits the template to the two families
// instantiated there.
template <class LevelRewardsFamily>
class GvntWithMergeField : public LevelRewardsFamily,
                           public IActivityWithMergeField,
                           public IActivityWithItemsAdditionStack,
                           public IGvntDecorateMansion,
                           public GvntListedCutscenes,
                           public IGvntWithTutorial,
                           public IGvntWithSpecialOffer,
                           public IGvntDecorateFestivalSquare,
                           public GvntListedDummies,
                           public IGvntWithCheckpoints {
 public:
  using Items = SettledItems;

  GvntWithMergeField(GvntHub& hub, const GvntInfo& info, const ConfGvntMergeField& config);

  bool CanExchangeCurrentReward() const;  // the goals have all that it costs

  std::uint32_t GetFieldId() const override { return config.merge_field; }
  // The queue can be changed through this even on a const event, since the member is a reference.
  ItemsAdditionStack& GetRewardQueue() const override { return reward_queue; }

  // The id of the event's rewards doubles as the shop's id.
  std::uint32_t GetShopId() const override { return config.rewards; }
  std::uint32_t GetSpecialShopId() const override {
    return GvntDecorShop::SpecialShopId(*this, config.special_rewards);
  }
  std::string GetLocationMarkerPath() const override { return config.location_marker_path; }
  bool HasNewDecor() const override;
  bool HasPendingReward() const override;
  bool HasPendingSpecialReward() const override;
  const ItemTypes& GetShopItemTypes() const override;

  bool ShouldShowIdleHudAfterIntro() const override { return false; }

  std::uint32_t GetTutorialId() const override { return config.intro_tutorial; }
  std::uint32_t GetSpecialShopTutorialId() const override { return config.special_rewards_tutorial; }
  std::uint32_t GetAdditionalTutorialId() const override;

  EnumSpecialOfferGroup GetSpecialOfferGroup() const override { return EnumSpecialOfferGroup::GvntMergeFieldXMultiply; }
  SpecialOffer* GetProlongSpecialOffer() const override;

  const std::vector<std::uint32_t>& GetThemesList() override;
  const std::vector<ConfGvntCheckpoint>& GetCheckpoints() const override { return config.checkpoints; }

  bool HasResourcesToSpend() const override { return false; }
  bool NeedShowUI() const override;
  // From here until new_resources_was_earned is set again NeedShowUI stays false.
  void SetUISeen() override { this->new_resources_was_earned = false; }
  void TrackNewReward(std::uint32_t reward_id) override;
  void TrackAppliedReward(std::uint32_t reward_id) override;

  // Held by reference, so the config must outlive the event.
  const ConfGvntMergeField& config;

 protected:
  void OnIntroTutorialStarted() override;
  bool HasUseForRewards() const override;
  std::string GetSmallBoxStrid() const override { return BoxStrid("01"); }
  std::string GetMediumBoxStrid() const override { return BoxStrid("02"); }
  std::string GetBigBoxStrid() const override { return BoxStrid("03"); }
  void ClaimReward(const Items& reward, Items& applied, Items& applied_bonus) override;

 private:
  std::string BoxStrid(const char* number) const;
  bool IsRelevantMysteryBox(std::uint32_t item) const;

  // Owned by the hub's stack manager. Events whose configs name the same tag share one queue, and
  // the last of them to be constructed sets its filter.
  ItemsAdditionStack& reward_queue;  // its boxes
};

// Other files link to the instantiations in gvnt_merge.cpp. A further family needs a line here and
// one there.
extern template class GvntWithMergeField<GvntWinStreaksRewards>;
extern template class GvntWithMergeField<GvntAttemptsRewards>;

// Built on the other family and otherwise the same code, so it has no GetLossWinStreaksReward of
// its own.
class GvntMergeAttemptRewards final : public GvntWithMergeField<GvntAttemptsRewards> {
 public:
  using GvntWithMergeField::GvntWithMergeField;
};

class GvntMerge : public GvntWithMergeField<GvntWinStreaksRewards> {
 public:
  using GvntWithMergeField::GvntWithMergeField;
  // `amount` is the number of boxes that the player would lose by giving up.
  std::string GetLossWinStreaksReward(std::int64_t amount) const override;
};

class GvntMergeWithLocation final : public GvntMerge, public IGvntWithLocation {
 public:
  // The same config serves twice: as the merge field's `config` and, with its additional fields,
  // as `location_config`.
  GvntMergeWithLocation(GvntHub& hub, const GvntInfo& info, const ConfGvntWithLocation& config)
      : GvntMerge(hub, info, config), location_config(config) {}

  void SetUIGvntMode() override;
  void ReturnToIdle() override;
  std::string GetSmallIcon() const override { return location_config.location_icon; }
  // `order` is passed on by reference, so GetCutsceneDuring can set it for the caller.
  std::uint32_t GetWindowCutsceneDuring(std::int32_t progress, std::int32_t& order) const override {
    return GetCutsceneDuring(progress, order);
  }
  std::uint32_t GetWindowCutsceneReturn() const override { return config.cutscenes.returned; }
  std::uint32_t GetFindLocCardTutorialId() const override { return location_config.find_loc_card_tutorial; }
  std::vector<std::string> GetGiftPaths() const override;

  // Replaces the shop list of the base by one with the place's decor and avatars, without clothes
  // and geo society decor.
  const ItemTypes& GetShopItemTypes() const override;
  bool ShouldRemind() const override { return false; }

  const ConfGvntWithLocation& location_config;
};

}  // namespace game
