// GvntProgressTracker keeps the player's progress in every live event that ever came, also of those that are over.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "events/progress/gvnt_progress.h"
#include "save/persistent.h"

namespace game {

class IGvnt;

class GvntProgressTracker final : public IPersistent {
 public:
  GvntProgressTracker(Configs& configs, IInventory& inventory) : configs(configs), inventory(inventory) {}

  GvntProgress& GetProgress(const IGvnt& gvnt);         // made when there is none
  GvntProgress* GetProgress(std::uint32_t id);          // may be none
  std::vector<const GvntProgress*> GetUnended() const;  // of each kind the last event, if the player is not through it
  std::int32_t GetAmountUsedGvnt() const;               // how many events the player took part in
  // CreateConf returns null when an update has taken away what the kind's progress stands on: its record, its shop, or
  // the shop's class of progress.
  std::unique_ptr<IGvntProgressConf> CreateConf(EnumGvntType type) const;

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  Configs& configs;
  IInventory& inventory;
  std::deque<GvntProgress> progresses;          // they stay where they are
  std::vector<DataGvntProgression> unreadable;  // kept for the update that brings back what they stand on
};

}  // namespace game
