// SpecialOffer is one offer of the configuration: when it runs, what it sells or improves, its icon and its window.
//
// Offers live until the save is loaded anew, and all windows close before that. So windows, icons and callbacks keep a
// plain pointer to theirs, also when it ends meanwhile, and ask it whether it still runs.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/g.h"
#include "progression/inventory/item_lists.h"
#include "records/offers/base.h"
#include "records/save/shop_enums.h"
#include "shop/billing/offer.h"

namespace game {

class EntityRoot;
class Limiter;
class M3GameSession;
class OfferScheduler;
class SpecialOfferReminder;
class UIQueue;
class UISpecialOfferWindow;
struct DataSpecialOffer;
struct EventSpecialOfferPurchase;
struct EventSpecialOfferStart;
struct PurchaseRequest;
struct SpecialOffersShared;

class SpecialOffer {
 public:
  explicit SpecialOffer(const ConfSpecialOffer& conf) : conf(&conf) {}
  SpecialOffer(const SpecialOffer&) = delete;
  virtual ~SpecialOffer() = default;

  // Lifecycle
  void Start(SpecialOfferReminder* its_reminder);
  void Prolong();  // while it runs: it gets its whole time again
  void Finish() { SetState(EnumSpecialOfferState::FinishedIgnored); }
  void Incoming(std::uint32_t stamp);
  void ScheduleFinish(std::uint32_t stamp) { finish_stamp = stamp; }
  void SetState(EnumSpecialOfferState new_state);  // and saves
  void ApplyState(EnumSpecialOfferState new_state);
  void Reset() { state = EnumSpecialOfferState::None; }
  // MakeScheduler makes the scheduler of its own that an offer needs; none: it shares that of all others.
  virtual std::shared_ptr<OfferScheduler> MakeScheduler() const { return nullptr; }
  virtual bool CanBeStarted() const;
  virtual void TryOverrideConf() {}  // by what a remote offer says; asked again and again
  virtual bool IsRunning() const { return state == EnumSpecialOfferState::Running; }
  bool IsFinished() const;
  virtual EnumSpecialOfferState GetFinishedState() const { return EnumSpecialOfferState::FinishedIgnored; }
  virtual std::uint32_t GetOfferTimeLeft() const;  // seconds
  bool HasEnd() const;                             // a purchase alone may end it
  std::uint32_t GetCalendarFinishStamp() const { return start_stamp + conf->duration; }
  virtual std::int32_t GetGroup() const;  // the player's, in the offer's test; -1 without one
  virtual std::int32_t GetRemoteOfferType() const { return 0; }
  virtual std::vector<std::string> GetRequireBundles() const { return conf->require_bundles; }
  DataSpecialOffer Save() const;
  void Load(const DataSpecialOffer& row);

  // Packs that the offer sells or improves
  virtual OfferList GetPackOffers() const { return {}; }        // without those that the store lacks
  virtual OfferPtr GetBillingOffer() const { return nullptr; }  // what the bank's widget sells
  virtual bool PurchaseIsRelevant(const Offer&) const { return false; }
  virtual OfferPtr GetSoldOffer(const OfferPtr& pack) const { return pack; }  // what a payment for it buys
  virtual bool CanHonour() const { return true; }  // a payment that comes now is of use still
  virtual std::optional<ItemList> TryGetRewardsForPurchase(const Offer& pack) const;  // the extras; none: not its pack
  virtual bool HasSteps() const { return false; }                     // which are taken one after the other
  virtual OfferPtr GetNextPack() const { return GetBillingOffer(); }  // of the present step; none: it is free
  virtual void OnSuccessfulPurchase() {}                              // of a step; the result is about to be shown
  bool IsPaidInThisRun(const std::string& sku) const;                 // no late payment from one before
  static ItemList GetRewardsDelta(const ItemList& base, const ItemList& result);

  // MakeBankPlate makes a plate below the anchor for an offer that has one of its own in the bank; none: it has none
  // now.
  using BuyInBank = std::function<void(const OfferPtr&, bool from_widget)>;
  virtual EntityRoot* MakeBankPlate(SceneObject& /*anchor*/, const BuyInBank&) const { return nullptr; }

  // Events that the sub-managers report while the offer runs
  void TrackM3Win(UIQueue& uis, M3GameSession& game) { OnM3Win(uis, game); }
  void TrackEnterIdle() { OnEnterIdle(); }
  void TrackPurchase(const PurchaseRequest& request);
  void TrackPurchaseIntention(const Offer& pack);

  // Icon in the HUD, with the paths below it
  virtual bool HaveIcon() const { return have_icon && IsRunning(); }
  virtual bool IconExtraCondition() const;
  virtual std::string GetIcon() const { return conf->panel_icon; }
  virtual std::string GetIconRelativePath() const { return conf->icon_relative_path; }
  virtual std::string GetTimerRelativePath() const { return conf->timer_relative_path; }
  virtual std::string GetPointsRelativePath() const { return conf->points_relative_path; }
  virtual void OnHUDIconClick(bool wait_other_ui);

  // Window of the offer
  virtual bool IsInteractive() const { return true; }
  virtual void ShowOfferWindow(std::function<void()> /*and_then*/) {}  // the kinds say whether they call back
  void TryShowUINow();                                                 // unasked
  void ShowUINow(bool wait_other_ui);
  virtual void ShowCompleteDialog() {}
  virtual void MakeReminder(SpecialOfferReminder* its_reminder);

  // Analytics
  void MonitoringTrackImpression() const;
  void MonitoringTrackClickAction(const std::string& detail) const;
  void AnalyticsPurchaseEvent(const PurchaseRequest& request, std::uint32_t coins) const;

  const ConfSpecialOffer* conf;
  EnumSpecialOfferState state = EnumSpecialOfferState::None;
  std::uint32_t start_stamp = 0;   // while it is incoming: when it may start
  std::uint32_t finish_stamp = 0;  // while it runs: a finish that is fixed already
  std::uint32_t current_attempt = 0;
  std::uint32_t remote_offer_id = 0;
  std::function<std::uint32_t()> GetTimeStamp = G::GetTimeStamp;
  std::shared_ptr<OfferScheduler> scheduler;
  SpecialOffersShared* shared = nullptr;

 protected:
  // Hooks for the kinds of offers
  virtual void OnFirstRun() {}  // each time that it begins to run
  virtual void OnFinish() { CloseWindow(); }
  virtual void OnEnterIdle() {}
  virtual void OnM3Win(UIQueue&, M3GameSession&) {}
  virtual void OnPurchase(const PurchaseRequest&) {}
  virtual void OnPurchaseIntention(const Offer&) { MonitoringTrackClickAction(""); }
  virtual bool CheckShouldShowUI() { return true; }
  virtual void ShowWindowImpl(bool wait_other_ui) { OpenWindow(wait_other_ui); }
  virtual void ShowStartUI();  // its window, in its turn
  virtual void AnalyticsStartEventFill(EventSpecialOfferStart&) const {}
  virtual bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase&, const Offer*) const {
    return true;
  }  // to be sent

  void ShowStartUIIfInteractive();
  void ShowAtOnce();  // but after a level that is played
  void ShowCompleteUI();
  bool CanRemindInThisSession() const;
  void MakePauseOnSession() const;  // the reminder leaves it alone until the next start of the game
  virtual const ConfUI& GetWindow() const { return conf->window; }
  bool HasWindow() const { return !GetWindow().ui_class.empty(); }
  bool IsShown() const;  // its window is open or on its way
  // OpenWindow does nothing while the window is there already.
  void OpenWindow(bool wait_other_ui, bool is_first_open = false, std::function<void()> on_close = {});
  void Adopt(UISpecialOfferWindow& window);  // which has loaded; it goes again if the offer has ended meanwhile
  void CloseWindow() const;
  void ShowIcon() { have_icon = true; }

  bool have_icon = true;
  SpecialOfferReminder* reminder = nullptr;  // none: it is never reminded of

 private:
  void AnalyticsStartEvent() const;
};

// An offer whose record is of this class.
template <class Conf, class Base = SpecialOffer>
class SpecialOfferOf : public Base {
 public:
  using Record = Conf;

  explicit SpecialOfferOf(const Conf& conf) : Base(conf) {}
  const Conf& sale_conf() const { return static_cast<const Conf&>(*this->conf); }
};

}  // namespace game
