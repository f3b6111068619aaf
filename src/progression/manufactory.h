// Manufactory keeps the machines of features that produce something over time. Each feature decides what a status or a
// result means. An unknown machine answers 0 and takes no change.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/event.h"
#include "records/save/stocks.h"
#include "save/persistent.h"

namespace game {

class Manufactory final : public IPersistent {
 public:
  void RegisterMachine(std::uint32_t id);
  bool MachineRegistered(std::uint32_t id) const;
  void UnregisterMachine(std::uint32_t id);

  std::uint8_t GetStatus(std::uint32_t id) const { return Read(id).status; }  // 0: idle
  std::uint32_t GetStartTime(std::uint32_t id) const { return Read(id).ctime; }
  std::uint32_t GetResultType(std::uint32_t id) const { return Read(id).result_type; }
  void SetStatus(std::uint32_t id, std::uint8_t status, std::uint32_t time_stamp);
  void SetResultType(std::uint32_t id, std::uint32_t result_type);
  void BoostProductionTime(std::uint32_t id, std::uint32_t seconds);  // as if it had started so much earlier

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;  // all but the idle ones

  Event<std::uint32_t> OnMachineStatusChanged;

 private:
  DataProductionMachine Read(std::uint32_t id) const;
  DataProductionMachine* Find(std::uint32_t id);

  std::vector<DataProductionMachine> machines;
};

}  // namespace game
