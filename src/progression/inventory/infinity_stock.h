// Items that the player may use without end for a while, or on one level.
#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>
#include <vector>

#include "records/save/stocks.h"
#include "save/persistent.h"

namespace game {

class InfinityStock : public IPersistent {
 public:
  explicit InfinityStock(std::function<std::uint32_t()> GetTimeStamp) : GetTimeStamp(std::move(GetTimeStamp)) {}

  bool IsInfinity(std::uint32_t proto_id) const;
  std::uint32_t GetTimeLeft(std::uint32_t proto_id) const;  // seconds
  void Add(std::uint32_t proto_id, std::int32_t seconds);   // prolongs what is still running

  // SetForLevel makes an item endless on one level until that is won. This is not saved: it holds only while the game
  // runs.
  void SetForLevel(std::uint32_t proto_id, std::uint32_t level) { proto_id2level.try_emplace(proto_id, level); }
  bool IsInfinityAtLevel(std::uint32_t proto_id, std::uint32_t level) const;
  void DelForLevel(std::uint32_t level);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  static DataInfinityStock Make(std::uint32_t proto_id, std::uint32_t timestamp);
  const DataInfinityStock* Find(std::uint32_t proto_id) const;

  std::unordered_map<std::uint32_t, std::size_t> proto_id2index;
  std::unordered_map<std::uint32_t, std::uint32_t> proto_id2level;  // 0: none
  std::vector<DataInfinityStock> infinity_stock;                    // also those whose time is over
  const std::function<std::uint32_t()> GetTimeStamp;
};

}  // namespace game
