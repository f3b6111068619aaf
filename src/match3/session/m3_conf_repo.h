// Gives the board the game's configuration store.
#pragma once

#include "match3/sim/setup/conf_repo.h"
#include "save/configs.h"

namespace game {

class M3ConfRepo : public M3IConfRepo {
 public:
  explicit M3ConfRepo(Configs& configs) : configs(configs) {}

  int Count() const override { return configs.Count(); }
  std::uint32_t ClassAt(int index) const override { return configs.Item(index).class_id; }
  // At throws for a record that this version can't read: a board without it would play by other rules.
  const ConfBase* At(int index) const override { return &configs.Get<ConfBase>(configs.Item(index).id); }

 protected:
  const ConfBase* Find(std::uint32_t id) const override { return configs.FindByID<ConfBase>(id); }
  const ConfBase* Find(std::string_view strid) const override { return configs.FindByStrID<ConfBase>(strid); }

 private:
  Configs& configs;
};

}  // namespace game
