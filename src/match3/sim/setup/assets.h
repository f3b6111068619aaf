// Owns a level's fields and makes every object that stands on them from its configuration record.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "match3/sim/board/field.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/sim/spawning/random.h"
#include "match3/sim/spawning/spawn_spec.h"

namespace game {

// Keeps each object at its place until the board goes: views and scripts may hold a chip long after it died.
template <class T>
class M3ObjectPool {
 public:
  template <class... Args>
  T* New(Args&&... args) {
    if (slabs.empty() || slabs.back().size() == slabs.back().capacity()) slabs.emplace_back().reserve(SLAB);
    return &slabs.back().emplace_back(std::forward<Args>(args)...);
  }

 private:
  static constexpr std::size_t SLAB = 256;
  std::vector<std::vector<T>> slabs;
};

// M3CellObjectSpecification says which objects to count: kind 0 and tag none stand for any.
struct M3CellObjectSpecification {
  bool Matches(const M3ICellObject& obj) const;

  std::uint32_t type = 0;
  M3GoalTags tag = M3GoalTags::none;
  bool marked = false;  // skip cells that carry a mark
  bool alive = false;   // only living objects
};

class M3Assets {
 public:
  M3Assets(const M3IConfRepo& conf_repo, const M3ConfLevel& conf_level, std::shared_ptr<M3IRandom> rand);

  const M3ConfChip& GetConfChip(std::uint32_t type) const { return Conf<M3ConfChip>(type); }

  M3Chip* NewChip(std::uint32_t type, std::int32_t life);
  M3Chip* NewChip(const M3SpawnSpec& spec);
  M3Curtain* NewCurtain(std::uint32_t type, std::int32_t life);
  M3Blocker* NewBlocker(std::uint32_t type, std::int32_t life);  // life 0: the record's own
  M3Cover* NewCover(std::uint32_t type);
  M3Blocked* NewBlocked(std::uint32_t type);
  M3Mat* NewMat(std::uint32_t type);
  M3Rider* NewRider(std::uint32_t type);
  M3Portal* NewPortal(std::uint32_t type);
  M3Wall* NewWall(std::uint32_t type);
  M3Barrier* NewBarrier(std::uint32_t type);
  M3Belt* NewBelt(std::uint32_t type, M3Pos next_pos);

  std::string ToString() const;  // the current field as a picture of text

  const M3IConfRepo& conf_repo;
  M3ConfLevel conf_level;  // the board's own copy: its cells are ordered, and cells refer to their records
  M3Fields fields;
  std::shared_ptr<M3IRandom> rand;

 private:
  template <class Record>
  const Record& Conf(std::uint32_t type) const;

  M3ObjectPool<M3Chip> chips;
  M3ObjectPool<M3Curtain> curtains;
  M3ObjectPool<M3Blocker> blockers;
  M3ObjectPool<M3Cover> covers;
  M3ObjectPool<M3Blocked> blocked;
  M3ObjectPool<M3Mat> mats;
  M3ObjectPool<M3Rider> riders;
  M3ObjectPool<M3Portal> portals;
  M3ObjectPool<M3Wall> walls;
  M3ObjectPool<M3Barrier> barriers;
  M3ObjectPool<M3Belt> belts;
};

}  // namespace game
