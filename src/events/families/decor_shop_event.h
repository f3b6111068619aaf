// Functions for events whose rewards are the decor of one shop: its walks, their cutscenes, and what the statistics
// hear of its rewards.
#pragma once

#include <cstdint>
#include <vector>

#include "common/settled_items.h"
#include "events/gvnt_capabilities.h"
#include "records/events/presentation.h"

namespace game {

class Configs;
class GvntBase;
struct ItemAmount;
struct ProtoBoosterBox;

namespace GvntDecorShop {

extern const ItemTypes HOUSE_ITEM_TYPES;  // decor, avatars and dresses

// Owned, reached by the progress, and not shown yet.
bool HasNewDecor(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, const ItemTypes& types);
// 0 for a shop that is gone, or has nothing in it.
std::uint32_t SpecialShopId(const GvntBase& gvnt, std::uint32_t configured);

// Boxes of boosters that the player has from the event.
const ProtoBoosterBox* FindUnopenedBox(const GvntBase& gvnt);            // none when all are open
SettledItems OpenBox(const GvntBase& gvnt, const ProtoBoosterBox& box);  // the player has what was in it
SettledItems WithBoxesOpened(Configs& configs, const SettledItems& reward);

void TrackNewReward(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, std::uint32_t reward_id);
void TrackAppliedReward(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, std::uint32_t reward_id);

}  // namespace GvntDecorShop

// The cutscenes that an event's configuration lists. Some kinds leave out one of them.
class GvntListedCutscenes : public IGvntWithCutscenes {
 public:
  explicit GvntListedCutscenes(const ConfGvntCutscenes& cutscenes) : cutscenes(cutscenes) {}

  std::uint32_t GetCutsceneIntro() const override { return cutscenes.intro; }
  std::uint32_t GetCutsceneComplete() const override { return cutscenes.complete; }
  std::uint32_t GetCutsceneOutro(std::int32_t progress) const override;
  std::uint32_t GetCutsceneDuring(std::int32_t progress, std::int32_t& order) const override;

 protected:
  ~GvntListedCutscenes() = default;

 private:
  const ConfGvntCutscenes& cutscenes;
};

// The dummies that an event dresses. An update may have removed a dummy or its dress.
class GvntListedDummies : public IGvntWithDressDummies {
 public:
  GvntListedDummies(Configs& configs, std::vector<std::uint32_t> listed, std::uint32_t for_demonstration);

  const std::vector<std::uint32_t>& GetDummies() const override { return dummies; }
  std::uint32_t GetDummyForDemonstration() const override { return for_demonstration; }

 protected:
  ~GvntListedDummies() = default;

 private:
  std::vector<std::uint32_t> dummies;
  std::uint32_t for_demonstration;
};

}  // namespace game
