#include "shop/offer_surprise_box_reward.h"

#include <algorithm>

#include "match3/sim/sim.h"
#include "records/offers/base.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"
#include "shop/offers.h"

namespace game {

std::unique_ptr<OfferSurpriseBoxReward> OfferSurpriseBoxReward::Create(
    Configs& conf, Limits& limits, std::function<std::uint32_t()> time_getter,
    const ConfSpecialOffersSurpriseBox& surprise_conf, SpecialOffersManager& offer_manager) {
  LimitProgressAdapter progress(limits, surprise_conf.progress_limit, std::move(time_getter));
  return std::unique_ptr<OfferSurpriseBoxReward>(
      new OfferSurpriseBoxReward(conf, progress, surprise_conf, offer_manager));
}

OfferSurpriseBoxReward::OfferSurpriseBoxReward(Configs& conf, LimitProgressAdapter progress,
                                               const ConfSpecialOffersSurpriseBox& surprise_conf,
                                               SpecialOffersManager& offer_manager)
    : tutorial_conf(conf.Find<ProtoTutorial>(surprise_conf.tutorial)),
      surprise_conf(surprise_conf),
      conf(conf),
      progress(std::move(progress)),
      offer_manager(offer_manager) {}

bool OfferSurpriseBoxReward::IsChipMatch(const M3Chip& chip) const {
  return std::ranges::count(surprise_conf.allowed_m3_chips, M3BombChips(chip.type())) != 0;
}

bool OfferSurpriseBoxReward::IsSpawnSourceMatch(M3SourceSpawn source) {
  return source == M3SourceSpawn::from_replace;
}

bool OfferSurpriseBoxReward::TryConsiderNewChip(const M3Chip& chip, M3SourceSpawn source) {
  if (!IsChipMatch(chip) || !IsSpawnSourceMatch(source)) return false;
  IncProgress(1);
  return true;
}

bool OfferSurpriseBoxReward::IsEnd() const {
  const SpecialOffer* offer = offer_manager.OfferByProtoId(surprise_conf.offer);
  return !offer || offer->state == EnumSpecialOfferState::FinishedPurchased ||
         offer->state == EnumSpecialOfferState::FinishedIgnored;
}

bool OfferSurpriseBoxReward::IsAvailable() const {
  return CheckVEXACondition(surprise_conf.available_condition) && !IsEnd();
}

const ConfSpecialOffer& OfferSurpriseBoxReward::GetOffer() const {
  return conf.Get<ConfSpecialOffer>(surprise_conf.offer);
}

const std::string& OfferSurpriseBoxReward::GetWidgetPath() const {
  return surprise_conf.widget_path;
}

}  // namespace game
