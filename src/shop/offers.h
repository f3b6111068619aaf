// Special offers, remote and local.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "records/offers/base_enums.h"
#include "records/save/shop_enums.h"
#include "records/shared/shared.h"

namespace game {

class Limiter;
class Offer;
struct PurchaseRequest;
struct ConfSpecialOffersPlan;
class M3GameSession;
class UIQueue;
struct ConfSpecialOffer;

class SpecialOfferReminder {
 public:
  bool CheckReminds() { return false; }  // stub: reminds of offers that run
};
class SpecialOffer {
 public:
  virtual ~SpecialOffer() = default;
  virtual bool IsRunning() const { return false; }               // stub: between its start and its end
  virtual std::int32_t GetRemoteOfferType() const { return 0; }  // stub: 0 unless the remote service plans it
  virtual std::vector<std::string> GetRequireBundles() const { return {}; }  // stub: what its windows need
  virtual bool IsInteractive() const { return false; }                       // stub: runs, and its window may open
  virtual std::uint32_t GetOfferTimeLeft() const { return 0; }               // stub: seconds
  virtual void OnHUDIconClick(bool /*wait_other_ui*/) {}                     // stub: its window

  virtual bool CanBeStarted() const { return false; }                  // stub: its conditions
  virtual void ShowOfferWindow(std::function<void()> /*and_then*/) {}  // stub: the same

  // stub: the packs that it sells or improves
  virtual bool PurchaseIsRelevant(const Offer&) const { return false; }
  virtual bool OfferIsRelevantForReplace(const Offer&) const { return false; }
  virtual std::shared_ptr<const Offer> GetBillingOffer() const { return nullptr; }
  virtual void OnSuccessfulPurchase() {}

  // stub: its analytics events
  void MonitoringTrackImpression() {}
  void MonitoringTrackClickAction(const std::string& /*detail*/) {}
  void AnalyticsPurchaseEvent(const PurchaseRequest&, std::uint32_t /*coins*/) {}

  // stub: its icon in the HUD, and the paths below it
  virtual bool HaveIcon() const { return false; }
  virtual bool IconExtraCondition() const { return true; }
  virtual std::string GetIcon() const { return {}; }
  virtual std::string GetIconRelativePath() const { return {}; }
  virtual std::string GetTimerRelativePath() const { return {}; }
  virtual std::string GetPointsRelativePath() const { return {}; }

  const ConfSpecialOffer* conf = nullptr;
  EnumSpecialOfferState state = EnumSpecialOfferState::None;
  std::uint32_t finish_stamp = 0;
  std::uint32_t current_attempt = 0;
};

// Multiplies what levels give of an event's currency.
class SpecialOfferGvntXMultiply : public SpecialOffer {  // stub: the offer itself
 public:
  virtual std::int64_t GetBonusAmount(std::int64_t amount) const = 0;  // on top of it
};

// Doubles the stars of levels until it has given enough.
class SpecialOfferStarfall : public SpecialOffer {  // stub: the offer itself
 public:
  virtual std::int64_t GetBonusStarsCount(std::int64_t stars) const = 0;
  virtual void AddStars(std::int64_t stars) = 0;
};

// Helps on when a level is lost again and again.
class SpecialOfferProtractedFail : public SpecialOffer {  // stub: the offer itself
 public:
  virtual bool ShowConfirmationWindow() = 0;  // false when there is none, or it was shown often enough
  virtual std::uint32_t GetBonus(const Offer&) const { return 0; }  // stub: in percent, by the table's grade
};
class SpecialOfferBlackFriday21Announce : public SpecialOffer {};  // stub: tells of a sale
class SpecialOfferBlackFriday21 : public SpecialOffer {};          // stub: the sale

class SpecialOffersSubManagerRegular {
 public:
  void ForceStart(SpecialOffer&) {}   // stub: whatever its schedule says
  void ForceFinish(SpecialOffer&) {}  // stub: the same
};

class SpecialOffersSubManagerForYou {
 public:
  EnumPlayerRFMCategory player_rfm = EnumPlayerRFMCategory::Uncategorized;  // stub: by the chain of personal offers
};

class SpecialOffersManager {
 public:
  enum class EnumTickResult : std::int32_t { NONE = 0, START_OFFER = 1, SHOW_OFFER_UI = 2 };

  virtual ~SpecialOffersManager() = default;
  virtual EnumTickResult Tick(bool /*can_start_offers*/) { return EnumTickResult::NONE; }  // stub: once a second
  virtual bool CheckCompleteUI() { return false; }  // stub: the window of an offer that has ended
  virtual void OnEnterIdle() {}                     // stub: offers that wait for the player's return
  void SetUIShowingLimiter(Limiter&) {}             // stub: its reminders count there
  virtual SpecialOffer* ActiveOfferById(std::uint32_t) const { return nullptr; }  // stub: the offers of the plan
  template <class SubManager>
  SubManager* GetSubManager() const {
    return nullptr;  // stub: one for each kind of offer
  }
  [[nodiscard]] Subscription SubscribeToRefresh(std::function<void()> listener) {
    return OnRefresh.Subscribe(std::move(listener));
  }
  virtual void OnM3Win(UIQueue&, M3GameSession&) {}  // stub: windows of offers that a victory moves on
  virtual void Check(bool /*may_start*/) {}          // stub: ends and begins offers
  virtual SpecialOffer* ActiveOfferFromGroup(EnumSpecialOfferGroup) const {
    return nullptr;
  }                                                                          // stub: the offers of the plan
  virtual std::vector<SpecialOffer*> GetActiveOffers() const { return {}; }  // stub: the same
  void Destroy() {}                                                          // stub: the offers of the plan
  std::vector<SpecialOffer*> GetOffers() const { return {}; }                // stub: the same
  SpecialOffer* ActiveOfferForYou() const { return nullptr; }  // stub: the active offer of the personal sub-manager
  bool OfferByIDCheckState(std::uint32_t, EnumSpecialOfferState) const {
    return false;
  }                                                                              // stub: the offers of the plan
  virtual SpecialOffer* OfferByProtoId(std::uint32_t) const { return nullptr; }  // stub: the same
  void ResetOffer(std::uint32_t) {}                                              // stub: as if it had never run
  bool OfferByGroupCheckState(EnumSpecialOfferGroup, EnumSpecialOfferState) const { return false; }  // stub: the same

  // stub: what running offers do to a purchase
  using PurchaseRewards = std::vector<std::pair<std::uint32_t, std::vector<ItemAmount>>>;  // by the offers' ids
  virtual PurchaseRewards GetRewardsForPurchase(const Offer&) const { return {}; }
  virtual std::shared_ptr<const Offer> ReplaceOffer(const std::shared_ptr<const Offer>& pack) const { return pack; }
  void MonitoringClickAutoTrackingDisable() {}
  void MonitoringClickAutoTrackingEnable() {}

  const ConfSpecialOffersPlan* plan = nullptr;  // stub: from the configuration
  Event<> OnRefresh;                            // stub: raised when offers begin and end
};

struct RemoteOffer {  // stub: what the remote offers service plans
  std::uint32_t id = 0;
};
class RemoteOffersBridge {
 public:
  // stub: the service's timetable
  const RemoteOffer* GetOfferByType(std::int32_t /*type*/, std::uint32_t /*uid*/) const { return nullptr; }
  const RemoteOffer* GetActiveOfferByType(std::int32_t /*type*/, std::uint32_t /*uid*/) const { return nullptr; }
  bool CheckOfferLimit(std::uint32_t /*remote_id*/, std::uint32_t /*uid*/) const { return false; }
  void Sync() {}  // stub: the remote offers service
};

class UpdateOfferHub {
 public:
  void Tick() {}           // stub: offers to players who update the game
  void Sync() {}           // stub: the same
  void LoadFromLocal() {}  // stub: the same
  void SaveToLocal() {}    // stub: the same
};

}  // namespace game
