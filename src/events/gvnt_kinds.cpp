#include "events/gvnt_kinds.h"

#include <algorithm>

#include "events/families/gvnt_claiming_currency_for_victory.h"
#include "events/families/gvnt_collecting_m3_marker.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/families/gvnt_with_quest_rewards.h"

namespace game {
namespace {

using Maker = std::unique_ptr<GvntBase> (*)(GvntHub&, const GvntInfo&, const ConfGvntBase&);

template <class Family, class Conf>
std::unique_ptr<GvntBase> Make(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& conf) {
  return std::make_unique<Family>(hub, info, dynamic_cast<const Conf&>(conf));
}

constexpr Maker GARDEN = Make<GvntGrowingPlantsBase, ConfGvntGrowingPlants>,
                MARKERS = Make<GvntCollectingM3MarkerBase, ConfGvntCollectingCurrency>,
                VICTORIES = Make<GvntClaimingCurrencyForVictoryBase, ConfGvntClaimingCurrency>,
                QUESTS = Make<GvntWithQuestRewards, ConfGvntGeoSociety>;

struct Kind {
  EnumGvntType type;
  Maker make;
};
using enum EnumGvntType;
constexpr Kind KINDS[] = {
    {FlowerFest, GARDEN},     {Halloween, GARDEN}, {SlaggersBirthday, MARKERS}, {Christmas, VICTORIES},
    {ChineseNY21, VICTORIES}, {Pirate21, QUESTS},  {DarkCastle21, QUESTS},
    // stub: the events with a merge field or a mahjong field
};

}  // namespace

std::unique_ptr<GvntBase> MakeGvnt(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& conf) {
  const auto kind = std::ranges::find(KINDS, info.type, &Kind::type);
  return kind == std::end(KINDS) ? nullptr : kind->make(hub, info, conf);
}

}  // namespace game
