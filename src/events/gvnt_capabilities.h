// Capabilities that a live event may have besides its rules. Callers that need one ask the event by dynamic_cast.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/offers/base_enums.h"

namespace game {

class ItemsAdditionStack;
class M3GameSession;
struct RecordTable;
class SpecialOffer;
enum class EnumStock : std::int32_t;
struct ConfContextualTutorial;
struct ConfGvntCheckpoint;

using ItemTypes = std::vector<const RecordTable*>;  // classes of item records; empty for all

// Tutorials are 0 where there is none.
class IGvntWithTutorial {
 public:
  virtual std::uint32_t GetTutorialId() const = 0;
  virtual std::uint32_t GetSpecialShopTutorialId() const { return 0; }
  virtual std::uint32_t GetAdditionalTutorialId() const { return 0; }

 protected:
  ~IGvntWithTutorial() = default;
};

// Cutscenes are 0 where there is none.
class IGvntWithCutscenes {
 public:
  virtual std::uint32_t GetCutsceneIntro() const = 0;
  virtual std::uint32_t GetCutsceneComplete() const = 0;
  virtual std::uint32_t GetCutsceneOutro(std::int32_t progress) const = 0;
  virtual std::uint32_t GetCutsceneDuring(std::int32_t progress, std::int32_t& order) const = 0;  // order -1: none
  virtual bool ShouldShowIdleHudAfterIntro() const = 0;

 protected:
  ~IGvntWithCutscenes() = default;
};

// IGvntDecorateMansion is an event whose shop gives decor for the house.
class IGvntDecorateMansion {
 public:
  virtual std::uint32_t GetShopId() const = 0;
  virtual std::uint32_t GetSpecialShopId() const = 0;  // 0: none, also when an update has emptied it
  virtual std::string GetLocationMarkerPath() const = 0;
  virtual bool HasNewDecor() const = 0;
  virtual bool HasPendingReward() const { return false; }
  virtual bool HasPendingSpecialReward() const { return false; }
  virtual const ItemTypes& GetShopItemTypes() const = 0;

 protected:
  ~IGvntDecorateMansion() = default;
};

// IGvntDecorateFestivalSquare is an event whose themes decorate the festival square.
class IGvntDecorateFestivalSquare {
 public:
  virtual const std::vector<std::uint32_t>& GetThemesList() = 0;

 protected:
  ~IGvntDecorateFestivalSquare() = default;
};

// IGvntWithDressDummies is an event that dresses dummies.
class IGvntWithDressDummies {
 public:
  virtual const std::vector<std::uint32_t>& GetDummies() const = 0;
  virtual std::uint32_t GetDummyForDemonstration() const = 0;

 protected:
  ~IGvntWithDressDummies() = default;
};

class IGvntWithCheckpoints {
 public:
  virtual const std::vector<ConfGvntCheckpoint>& GetCheckpoints() const = 0;

 protected:
  ~IGvntWithCheckpoints() = default;
};

// IGvntWithContextualTutorials is an event with tutorials that start when their moment has come.
class IGvntWithContextualTutorials {
 public:
  virtual const std::vector<ConfContextualTutorial>& GetContextualTutorials() const = 0;

 protected:
  ~IGvntWithContextualTutorials() = default;
};

// IGvntWithLocation is an event with a place of its own, which takes the screen over.
class IGvntWithLocation {
 public:
  virtual void SetUIGvntMode() = 0;
  virtual void ReturnToIdle() = 0;
  virtual std::string GetSmallIcon() const = 0;
  virtual std::uint32_t GetWindowCutsceneDuring(std::int32_t progress, std::int32_t& order) const = 0;
  virtual std::uint32_t GetWindowCutsceneReturn() const = 0;
  virtual std::uint32_t GetFindLocCardTutorialId() const = 0;
  virtual std::vector<std::string> GetGiftPaths() const = 0;

 protected:
  ~IGvntWithLocation() = default;
};

// IGvntWithSpecialOffer is an event that sells more time when it ends.
class IGvntWithSpecialOffer {
 public:
  virtual EnumSpecialOfferGroup GetSpecialOfferGroup() const = 0;
  virtual SpecialOffer* GetProlongSpecialOffer() const = 0;  // may be none

 protected:
  ~IGvntWithSpecialOffer() = default;
};

class IGvntWithCollectionCurrency {
 public:
  virtual std::uint32_t GetCollectionCurrency() const = 0;  // an item

 protected:
  ~IGvntWithCollectionCurrency() = default;
};

// IGvntCollectingCurrency is an event whose currency is won in levels.
class IGvntCollectingCurrency : public IGvntWithCollectionCurrency {
 public:
  virtual std::int64_t GetPotentialCurrencyAmount() const = 0;  // what giving up the running level costs
  virtual std::int64_t GetClaimedCurrencyAmount() const = 0;    // for the level that was just won
  virtual std::int64_t ClaimPendingDisplayedScore() = 0;        // since the HUD last showed it, which it does now
  virtual std::string GetPotentialCurrencyLossText() const = 0;
  virtual std::int64_t GetGuaranteedCurrencyAmount(const M3GameSession& session) const = 0;  // for winning it
  virtual EnumSpecialOfferGroup GetSpecialOfferGroupXMultiply() const = 0;  // of the offer that multiplies it

 protected:
  ~IGvntCollectingCurrency() = default;
};

// A tournament counts one of its resources.
class IGvntWithTmnt {
 public:
  virtual EnumStock GetScoreCurrency() const = 0;

 protected:
  ~IGvntWithTmnt() = default;
};

// Boxes wait to be put on its field.
class IActivityWithItemsAdditionStack {
 public:
  virtual ItemsAdditionStack& GetRewardQueue() const = 0;

 protected:
  ~IActivityWithItemsAdditionStack() = default;
};

class IActivityWithMergeField {
 public:
  virtual std::uint32_t GetFieldId() const = 0;

 protected:
  ~IActivityWithMergeField() = default;
};

class IActivityWithMahjongLevelSequence {
 public:
  virtual std::uint32_t GetCurrentLevelSequenceId() const = 0;
  virtual std::size_t GetLevelSequencesCount() const = 0;
  virtual std::uint32_t GetLevelSequenceIdAt(std::size_t index) const = 0;
  virtual std::uint32_t GetHintsShopId() const = 0;
  virtual std::uint32_t GetHintsCurrencyId() const = 0;  // an item

 protected:
  ~IActivityWithMahjongLevelSequence() = default;
};

// Giving up a level costs one of its rewards.
class IActivityWithM3LosableReward {
 public:
  virtual bool HasM3LosableReward() const = 0;
  virtual std::string GetM3LosableRewardIcon() const = 0;
  virtual std::int64_t GetM3LosableRewardAmount() const = 0;

 protected:
  ~IActivityWithM3LosableReward() = default;
};

}  // namespace game
