// An OfferScheduler decides for one offer when it begins and ends, and knows how much time it has left. Several offers
// may share one scheduler.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace game {

class DLCDependencies;
class MesaAdvent;
class MesaManager;
class SpecialOffer;
class SpecialOfferReminder;

class OfferScheduler {
 public:
  virtual ~OfferScheduler() = default;
  virtual bool ShouldStartOffer(const SpecialOffer& offer) = 0;
  virtual bool ShouldEndOffer(const SpecialOffer& offer) { return GetOfferTimeLeft(offer) == 0; }
  virtual std::uint32_t GetOfferTimeLeft(const SpecialOffer& offer) const;  // seconds; by its duration
  virtual void Start(SpecialOffer& offer, SpecialOfferReminder* reminder);

 protected:
  static bool MayStartAgain(const SpecialOffer& offer);  // whatever has become of it before
};

// FollowTheClockBack is for a player whose clock was ahead when the offer began or ended: else it would run, or rest,
// until the clock is there again.
void FollowTheClockBack(SpecialOffer& offer);

// OfferSchedulerRunOnce starts only an offer that has never run.
class OfferSchedulerRunOnce : public OfferScheduler {
 public:
  bool ShouldStartOffer(const SpecialOffer& offer) override;
};

// OfferSchedulerRelaunch starts an offer whenever its conditions hold. An offer without a duration never ends by time.
class OfferSchedulerRelaunch : public OfferScheduler {
 public:
  bool ShouldStartOffer(const SpecialOffer& offer) override { return MayStartAgain(offer); }
  std::uint32_t GetOfferTimeLeft(const SpecialOffer& offer) const override;
};

// OfferSchedulerRepeat starts an offer again after a pause.
class OfferSchedulerRepeat final : public OfferSchedulerRelaunch {
 public:
  explicit OfferSchedulerRepeat(std::uint32_t repeat) : repeat(repeat) {}
  static std::shared_ptr<OfferScheduler> After(std::uint32_t repeat);  // none for 0: the offer runs once
  bool ShouldStartOffer(const SpecialOffer& offer) override;

 private:
  const std::uint32_t repeat;  // seconds
};

// OfferSchedulerDress sells dresses only while the player lacks one of them: a season may give them, too.
class OfferSchedulerDress final : public OfferSchedulerRunOnce {
 public:
  bool ShouldStartOffer(const SpecialOffer& offer) override;
  bool ShouldEndOffer(const SpecialOffer& offer) override;
};

// OfferSchedulerAdvent runs as long as an advent calendar lasts in which something is left to buy.
class OfferSchedulerAdvent final : public OfferScheduler {
 public:
  OfferSchedulerAdvent(std::uint32_t advent_id, const MesaManager& mini_events);

  bool ShouldStartOffer(const SpecialOffer& offer) override;
  bool ShouldEndOffer(const SpecialOffer& offer) override;
  std::uint32_t GetOfferTimeLeft(const SpecialOffer& offer) const override;
  void Start(SpecialOffer& offer, SpecialOfferReminder* reminder) override;

 private:
  bool IsWanted() const;

  const MesaAdvent* const advent;  // none: there is no such calendar
};

// Time never ends it.
class OfferSchedulerWithoutEnd final : public OfferScheduler {
 public:
  bool ShouldStartOffer(const SpecialOffer& offer) override { return MayStartAgain(offer); }
  bool ShouldEndOffer(const SpecialOffer&) override { return false; }
};

// Personal offers come again; their sub-manager sees to the order.
class OfferSchedulerForYou final : public OfferSchedulerRunOnce {
 public:
  bool ShouldStartOffer(const SpecialOffer& offer) override { return MayStartAgain(offer); }
};

// Begins and ends offers when the servers say so, each time once. Otherwise the scheduler decides whose place it takes.
class OfferSchedulerDebug final : public OfferScheduler {
 public:
  explicit OfferSchedulerDebug(std::shared_ptr<OfferScheduler> origin_scheduler)
      : origin_scheduler(std::move(origin_scheduler)) {}

  bool ShouldStartOffer(const SpecialOffer& offer) override;
  bool ShouldEndOffer(const SpecialOffer& offer) override;
  std::uint32_t GetOfferTimeLeft(const SpecialOffer& offer) const override;
  void Start(SpecialOffer& offer, SpecialOfferReminder* reminder) override;

  std::vector<std::uint32_t> ids_to_force_start, ids_to_force_finish;

 private:
  const std::shared_ptr<OfferScheduler> origin_scheduler;
};

// Holds an offer back until its files are on the device.
class SchedulerDecoratorDLCCheck final : public OfferScheduler {
 public:
  SchedulerDecoratorDLCCheck(std::shared_ptr<OfferScheduler> original, DLCDependencies& dlcs)
      : original(std::move(original)), dlcs(dlcs) {}

  bool ShouldStartOffer(const SpecialOffer& offer) override;
  bool ShouldEndOffer(const SpecialOffer& offer) override { return original->ShouldEndOffer(offer); }
  std::uint32_t GetOfferTimeLeft(const SpecialOffer& offer) const override { return original->GetOfferTimeLeft(offer); }
  void Start(SpecialOffer& offer, SpecialOfferReminder* reminder) override { original->Start(offer, reminder); }

 private:
  const std::shared_ptr<OfferScheduler> original;
  DLCDependencies& dlcs;
};

}  // namespace game
