/*
 * Keeps a list of machines by id, each with a status, a start stamp and a result type. A feature
 * registers its machine before setting anything on it: the setters go through Find, which does not
 * create one. Idle machines are left out of the save, so after a load they have to be registered
 * again.
 */
#include "progression/manufactory.h"

#include <algorithm>
#include <utility>

#include "records/save/state.h"

namespace game {

void Manufactory::RegisterMachine(std::uint32_t id) {
  // Keeps ids unique, and a repeated call leaves a running machine as it is.
  if (!MachineRegistered(id)) machines.emplace_back().id = id;
}

bool Manufactory::MachineRegistered(std::uint32_t id) const {
  return std::ranges::find(machines, id, &DataProductionMachine::id) != machines.end();
}

void Manufactory::UnregisterMachine(std::uint32_t id) {
  std::erase_if(machines, [id](const DataProductionMachine& machine) { return machine.id == id; });
}

void Manufactory::SetStatus(std::uint32_t id, std::uint8_t status, std::uint32_t time_stamp) {
  DataProductionMachine* const machine = Find(id);
  if (!machine) return;
  // The stamp is renewed even if the status stays the same, but the event fires only on a real
  // change, once both values are in place.
  machine->ctime = time_stamp;
  if (std::exchange(machine->status, status) != status) OnMachineStatusChanged(id);
}

void Manufactory::SetResultType(std::uint32_t id, std::uint32_t result_type) {
  if (DataProductionMachine* const machine = Find(id)) machine->result_type = result_type;
}

void Manufactory::BoostProductionTime(std::uint32_t id, std::uint32_t seconds) {
  // Capped so that the unsigned stamp cannot wrap: 1000 less 300 gives 700, while 100 less 300
  // gives 0.
  if (DataProductionMachine* const machine = Find(id)) machine->ctime -= std::min(machine->ctime, seconds);
}

void Manufactory::Load(DataGame& state) {
  machines = state.production;
}

void Manufactory::Save(DataGame& state) {
  state.production = machines;
  std::erase_if(state.production, [](const DataProductionMachine& machine) { return machine.status == 0; });
}

DataProductionMachine Manufactory::Read(std::uint32_t id) const {
  const auto machine = std::ranges::find(machines, id, &DataProductionMachine::id);
  return machine == machines.end() ? DataProductionMachine() : *machine;
}

DataProductionMachine* Manufactory::Find(std::uint32_t id) {
  const auto machine = std::ranges::find(machines, id, &DataProductionMachine::id);
  return machine == machines.end() ? nullptr : &*machine;
}

}  // namespace game
