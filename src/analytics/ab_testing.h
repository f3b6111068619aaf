// ABTesting decides which variant of each running test the player gets. A group is decided when it is first asked for,
// and remembered in the save together with the reason why the player is in or out.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/match3/sequences.h"
#include "records/save/tracking.h"
#include "save/persistent.h"

namespace game {

class Configs;
class LevelSequence;
struct ConfBillingForGeo;

class ABTesting : public IPersistent {
 public:
  // ABTest is one test. Its name is its identity: records that lie inside of others have none of their own and are
  // given one.
  struct ABTest {
    static constexpr std::int32_t GROUP_INVALID = -1;
    static constexpr std::int32_t GROUP_CALC_ERR = -2;  // can't be told now

    ABTest(std::string strid, const ConfABTest* conf);
    ABTest(std::string strid, const ConfABTest* conf, std::int32_t explicit_groups_count);

    std::uint32_t id;
    std::string strid;
    const ConfABTest* conf;
    std::int32_t groups_count;  // the distinct letters of its pattern, if it has one; none for other signs than A to Z
  };

  class IEnvironment {
   public:
    virtual ~IEnvironment() = default;
    virtual std::uint32_t GetCurrentTimeStamp() const = 0;
    virtual std::int32_t CalcGroupIndex(const ABTest& test) = 0;
    virtual bool IsReady() const = 0;  // what it doesn't know of the player by now, it won't learn
  };

  ABTesting(Configs& configs, IEnvironment& env, std::function<std::uint32_t()> GetPlayerRegistrationStamp,
            std::function<std::string()> GetPlayerRegistrationVersion);
  void SetEnvironment(IEnvironment& its_env) { env = &its_env; }

  // GetGroupIndex gives -1 when the test is not for this player. A remote switch may name any group: check before you
  // index by it.
  virtual std::int32_t GetGroupIndex(const ABTest& test) const;
  virtual std::int32_t GetGroupFromConf(std::uint32_t id) const;  // -1 without such a record, too
  virtual std::int32_t GetGroupFromConf(std::string_view strid) const;
  ABTest GetABTestFromConf(std::uint32_t id) const;  // throws without such a record

  std::uint32_t ResolveBillingTableId(const ConfBillingForGeo& entry) const;
  std::uint32_t ResolveM3LevelId(LevelSequence& sequence, std::int32_t index) const;

  // Remembered groups and statuses; these decide nothing.
  std::int32_t StorageRetrieveGroup(const ABTest& test) const;
  EnumABTestClientStatus StorageRetrieveStatus(const ABTest& test) const;
  std::int32_t TestsCount() const { return std::int32_t(storage.size()); }
  const DataABTest& GetDataAt(std::int32_t index) const { return storage.at(std::size_t(index)); }
  static bool IsValid(const DataABTest& row) { return row.id != 0 && !row.strid.empty(); }
  static bool IsInForce(const DataABTest& row);  // false while the player is kept out; the row keeps its group

  static std::string GetGroupLetter(std::int32_t group);  // A to Z, then Z1, Z2 and so on
  static std::int32_t GetGroupIndexFromLetter(char letter);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Event<const ABTest&> OnDebugTestGroupChanged;  // for developers' tools that move the player to another group

 private:
  bool CanBeStarted(const ABTest& test) const;
  bool CheckABTestAvailable(const ABTest& test) const;
  bool CheckPlayerSuitsForABTest(const ABTest& test) const;
  bool CheckABTestActive(const ABTest& test) const;
  std::optional<EnumABTestClientStatus> WhyPlayerDoesNotSuit(const ABTest& test, std::uint32_t reg_stamp) const;
  std::uint32_t PickLevel(const ConfABTestM3Level& variant, const std::string& name, std::uint32_t own_level) const;

  DataABTest* StorageFind(const ABTest& test) const;
  std::int32_t KeptGroup(const ABTest& test) const;
  void StorageRemember(const ABTest& test, std::int32_t group, EnumABTestClientStatus status) const;
  bool KeepOut(const ABTest& test, EnumABTestClientStatus reason) const;  // always false

  Configs& configs;
  IEnvironment* env;
  const std::function<std::uint32_t()> GetPlayerRegistrationStamp;
  const std::function<std::string()> GetPlayerRegistrationVersion;
  mutable std::vector<DataABTest> storage;  // to those who ask, the player has been in the group all along
};

}  // namespace game
