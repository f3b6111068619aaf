#include "events/gvnt_kinds.h"

#include <algorithm>

#include "events/families/gvnt_claiming_currency_for_victory.h"
#include "events/families/gvnt_collecting_m3_marker.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/mahjong/gvnt_mahjong.h"
#include "events/merge/gvnt_merge.h"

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
                QUESTS = Make<GvntWithQuestRewards, ConfGvntGeoSociety>, MERGE = Make<GvntMerge, ConfGvntMergeField>,
                MERGE_BY_ATTEMPTS = Make<GvntMergeAttemptRewards, ConfGvntMergeField>,
                MERGE_WITH_LOCATION = Make<GvntMergeWithLocation, ConfGvntWithLocation>,
                MAHJONG = Make<GvntMahjong, ConfGvntMahjongGame>;

struct Kind {
  EnumGvntType type;
  Maker make;
};
using enum EnumGvntType;
constexpr Kind KINDS[] = {
    {FlowerFest, GARDEN},
    {Halloween, GARDEN},
    {SlaggersBirthday, MARKERS},
    {Christmas, VICTORIES},
    {ChineseNY21, VICTORIES},
    {Pirate21, QUESTS},
    {DarkCastle21, QUESTS},
    {Easter21, MERGE_BY_ATTEMPTS},
    {Spring21, MERGE},
    {Cheese21, MERGE},
    {Fashion21, MERGE},
    {Bday21, MERGE},
    {Carnival21, MERGE},
    {Christmas21, MERGE},
    {Winterwalk21, MERGE},
    {ChineseNY22, MERGE},
    {SweetFest22, MERGE},
    {SpringWalk22, MERGE},
    {SunParty22, MERGE},
    {PoetryEvening22, MERGE},
    {Egypt22, MERGE},
    {Christmas22, MERGE},
    {NewbieEvent23, MERGE},
    {Easter23, MERGE},
    {CelticTales23, MERGE},
    {Marine23, MERGE},
    {Baroque23, MERGE},
    {Halloween23, MERGE},
    {Christmas23, MERGE},
    {Valentine24, MERGE},
    {Ladiesday124, MERGE},
    {Ladiesday324, MERGE},
    {HillsGreenhouse22, MERGE_WITH_LOCATION},
    {SewingShop22, MERGE_WITH_LOCATION},
    {SweetShop23, MERGE_WITH_LOCATION},
    {Fortuneteller23, MERGE_WITH_LOCATION},
    {MahjongBoatClub22, MAHJONG},
    {Mahjong02Halloween22, MAHJONG},
    {Mahjong03Winter23, MAHJONG},
    {Mahjong04FairyBall23, MAHJONG},
    {Mahjong05Expedition23, MAHJONG},
    {Mahjong06thanksgiving23, MAHJONG},
    {Mahjong07Fairytales24, MAHJONG},
    {Mahjong08Ladiesday24, MAHJONG},
};

}  // namespace

std::unique_ptr<GvntBase> MakeGvnt(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& conf) {
  const auto kind = std::ranges::find(KINDS, info.type, &Kind::type);
  return kind == std::end(KINDS) ? nullptr : kind->make(hub, info, conf);
}

}  // namespace game
