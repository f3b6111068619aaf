// Offers bonus levels between the main ones.
#pragma once

#include <cstdint>

#include "core/owned.h"
#include "match3/sim/board/attachment.h"

namespace game {

class ABTesting;
class Configs;
class LevelSequence;
class M3IRandom;
struct DataGame;

class BonusLevels : public IM3MetaAttachment {
 public:
  BonusLevels(Configs&, Owned<M3IRandom> random, ABTesting&) : random(std::move(random)) {}

  void AttachToM3Meta(GameModeM3&) override {}    // stub: follows level results
  void DetachFromM3Meta(GameModeM3&) override {}  // stub: the same

  bool HasBonusOnLevel(std::uint32_t /*main level number*/) const { return false; }         // stub: when one is due
  std::uint32_t GetBonusOnLevel(std::uint32_t /*main level number*/) const { return 0; }    // stub: which one
  void ActivateBonusLevel(std::uint32_t /*bonus*/, std::uint32_t /*main level number*/) {}  // stub: the one to play
  void Load(const DataGame&) {}  // stub: those already played
  void Save(DataGame&) const {}  // stub: the same

  LevelSequence* sequence = nullptr;  // stub: of the bonus levels

 private:
  Owned<M3IRandom> random;
};

}  // namespace game
