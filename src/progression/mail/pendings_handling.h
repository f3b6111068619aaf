// PendingsHandling carries out the pendings that are no letters: what the support does to a player's game.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/data.h"
#include "engine/base/engine_ns.h"
#include "records/save/player.h"
#include "records/shared/shared.h"

namespace game {

struct ProtoQuest;

class PendingsHandling {
 public:
  using Logger = std::function<void(const std::string&)>;

  static bool ReceiveAutomatic();  // at most one group; whether there was one that could be carried out
  static bool ReceiveFirst(EnumPendingPurpose purpose);
  static void GrantPendingReward(const std::vector<ItemAmount>& rewards);
  static void SetLogger(Logger new_logger) { logger = std::move(new_logger); }

 private:
  // A pending is judged first and carried out once its status is set, so that no save has the one without the other.
  struct Verdict {
    EnumPendingStatus status = EnumPendingStatus::RejectedPayload;
    std::function<void()> act;      // before the save
    std::function<void()> restart;  // after it
  };

  static Verdict HandlePending(const DataPending& pending);
  static Verdict RestorePaymentBySKU(const DataPending& pending, const Data& payload);
  static Verdict RewindStoryToQuest(const DataPending& pending, const Data& payload);
  static Verdict RewindM3MainSequence(const DataPending& pending, const Data& payload);
  static Verdict ForceSpecialOffer(const DataPending& pending, const Data& payload);
  static Verdict ForceApplyMigration(const DataPending& pending, const Data& payload);

  static std::optional<Data> ExtractPayload(const DataPending& pending);
  static const ProtoQuest* FindQuest(const DataPending& pending, const Data& payload);
  static Verdict Reject(const DataPending& pending, const std::string& message);
  static void LogError(const DataPending& pending, const std::string& message);

  inline static Logger logger;
};

}  // namespace game
