#include "ui/rewards/ui_reward_utils.h"

#include <algorithm>

#include "common/fmt.h"
#include "common/g.h"
#include "core/log.h"
#include "engine/motion/tween.h"
#include "records/events/base.h"
#include "records/events/rewards.h"
#include "records/match3/boosters.h"
#include "records/match3/elements.h"
#include "records/offers/base.h"
#include "records/progression/collections.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/progression/stock_enums.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

template <class Record>
const Record* As(const ConfBase& conf) {
  return conf.getTable().DerivesFrom(Record::TABLE) ? static_cast<const Record*>(&conf) : nullptr;
}

// HasOwnPicture is true for the avatars that a feature has made kinds of their own: an item's icon shows them.
bool HasOwnPicture(const ProtoGvntPlayerAvatar& avatar) {
  return &avatar.getTable() != &ProtoGvntPlayerAvatar::TABLE;
}

bool IsOneOfAKind(const ConfBase& conf) {
  return As<ProtoGvntPlayerAvatar>(conf) || As<M3ConfBoosterUp>(conf) || As<ProtoDecorToken>(conf) ||
         As<ProtoFestiveDecor>(conf) || As<ProtoDressFestive>(conf) || As<ProtoSpecialOfferItem>(conf);
}

// IsQuestBonus tells whether the item speeds up the daily quests.
bool IsQuestBonus(std::uint32_t id) {
  switch (static_cast<EnumStock>(id)) {
    case EnumStock::DAILY_QUEST_XP_BONUS_015:
    case EnumStock::DAILY_QUEST_XP_BONUS_030:
    case EnumStock::DAILY_QUEST_XP_BONUS_060:
    case EnumStock::DAILY_QUEST_XP_BONUS_120: return true;
    default: return false;
  }
}

IRewardsFlightTarget* FindTarget(IRewardsFlightTargetUI& window, const ConfBase& conf) {
  if (const auto* item = As<ProtoItem>(conf); item && !item->flight_target.empty())
    return GetFlightTargetCustom(window, item->flight_target, conf.id);
  if (As<M3ConfBooster>(conf)) return window.GetFlightTargetForM3Boosters(conf.id);
  if (As<ProtoTimedBoosterItem>(conf)) return window.GetFlightTargetForLives(conf.id);
  if (As<ProtoDecorToken>(conf) || As<ProtoFestiveDecor>(conf) || As<ProtoDress>(conf))
    return window.GetFlightTargetForStar();
  if (const auto* endless = As<ProtoInfinityStock>(conf))
    if (G::self->conf->Find<M3ConfBooster>(endless->infinity_stock))
      return window.GetFlightTargetForM3Boosters(endless->infinity_stock);
  if (As<ProtoMysteryBox>(conf) || As<ProtoGvntCurrency>(conf) || As<ProtoMahjongHint>(conf) ||
      As<ProtoMesaPlayerAvatar>(conf))
    return window.GetFlightTargetForM3Boosters(conf.id);
  if (IsQuestBonus(conf.id) || As<ProtoGvntPlayerAvatar>(conf)) return window.GetFlightTargetForStar();
  if (As<ProtoSpecialOfferItem>(conf)) return nullptr;                       // its offer has begun, and shows itself
  if (As<ProtoGoldenTreeCoin>(conf)) return nullptr;                         // its coins come day by day
  if (conf.id == std::uint32_t(EnumStock::COLLECTION_CARD)) return nullptr;  // a window of its own deals the cards
  Log::Error("Unsupported flying reward: " + conf.strid + ", don't know where to fly");
  return nullptr;
}

}  // namespace

const std::vector<UIRewardUtils::LayoutSpec> UIRewardUtils::layout_specs = [] {
  const auto places = [](int first, int last) {
    std::vector<std::string> names;
    for (int i = first; i <= last; ++i) names.push_back("reward_0" + std::to_string(i));
    return names;
  };
  return std::vector<LayoutSpec>{{1, "layout_05", places(3, 3)}, {2, "layout_04", places(2, 3)},
                                 {3, "layout_05", places(2, 4)}, {4, "layout_04", places(1, 4)},
                                 {5, "layout_05", places(1, 5)}, {6, "layout_06", places(1, 6)},
                                 {7, "layout_07", places(1, 7)}, {8, "layout_08", places(1, 8)}};
}();

const ConfBase* UIRewardUtils::GetConf(const ItemAmount& item) {
  return G::self->conf->Find<ConfBase>(item.proto_id);
}

std::string UIRewardUtils::GetIcon(const ItemAmount& item, bool with_infinity) {
  return GetIcon(item.proto_id, with_infinity);
}

std::string UIRewardUtils::GetIcon(std::uint32_t stock, bool with_infinity) {
  const ConfBase* conf = G::self->conf->Find<ConfBase>(stock);
  return conf ? GetIcon(*conf, with_infinity) : "";
}

// Some of these classes are kinds of others: the order decides.
std::string UIRewardUtils::GetIcon(const ConfBase& conf, bool with_infinity) {
  if (const auto* booster = As<M3ConfBooster>(conf)) return booster->showcase_icon;
  if (const auto* endless = As<ProtoInfinityStock>(conf); endless && !with_infinity)
    return GetIcon(endless->infinity_stock, true);
  if (const auto* decor = As<ProtoFestiveDecor>(conf)) return decor->showcase_icon;
  if (const auto* chip = As<M3ConfChip>(conf)) return chip->prefab;
  if (const auto* avatar = As<ProtoGvntPlayerAvatar>(conf))
    if (!HasOwnPicture(*avatar)) return avatar->avatar.image;
  if (const auto* item = As<ProtoItem>(conf)) return item->icon;
  if (const auto* card = As<ConfCollectionItem>(conf))  // one of an album shows what is on it
    return card->icon.empty() ? GetIcon(card->decor != 0 ? card->decor : card->clothes_item, true) : card->icon;
  Log::Error(conf.strid);
  return "";
}

std::string UIRewardUtils::GetRewardName(const ItemAmount& item, bool short_time) {
  return GetRewardName(GetConf(item), item, short_time);
}

std::string UIRewardUtils::GetRewardName(const ConfBase* conf, const ItemAmount& item, bool short_time) {
  if (!conf) return UIExtensions::FmtCoins(item.amount);
  if (IsOneOfAKind(*conf)) return "";
  if (const auto seconds = GetDuration(*conf, item))
    return fmt::FmtIntervalHuman(*seconds, {.with_days = false, .short_time = short_time});
  if (As<M3ConfBooster>(*conf) || As<ConfCollectionItem>(*conf)) return UIExtensions::FmtAmount(item);
  return UIExtensions::FmtCoins(item.amount);
}

std::optional<std::uint32_t> UIRewardUtils::GetDuration(const ConfBase& conf, const ItemAmount& item) {
  const auto amount = std::uint32_t(item.amount);
  if (const auto* timed = As<ProtoTimedBoosterItem>(conf)) return timed->displayed_duration * amount;
  if (const auto* endless = As<ProtoInfinityStock>(conf)) return endless->displayed_duration * amount;
  return std::nullopt;
}

IRewardsFlightTarget* UIRewardUtils::GetUIFlightTarget(const ItemAmount& item) {
  const auto windows = UI::FindAll<IRewardsFlightTargetUI>();
  const auto first = std::ranges::max_element(windows, {}, &IRewardsFlightTargetUI::Priority);
  if (first == windows.end()) return nullptr;
  IRewardsFlightTargetUI& window = **first;
  switch (static_cast<EnumStock>(item.proto_id)) {
    case EnumStock::MONEY:
    case EnumStock::MONEY_PAID:
    case EnumStock::OFFER_GOLD_X_MULTIPLY:
    case EnumStock::OFFER_GOLD_X_MULTIPLY_ALL: return window.GetFlightTargetForCoins();
    case EnumStock::M3_LIFE:
    case EnumStock::M3_LIFE_MAX: return window.GetFlightTargetForLives(item.proto_id);
    case EnumStock::M3_STAR: return window.GetFlightTargetForStar();
    default: break;
  }
  const ConfBase* conf = GetConf(item);
  if (conf) return FindTarget(window, *conf);
  return IsQuestBonus(item.proto_id) ? window.GetFlightTargetForStar() : nullptr;
}

Vec3 UIRewardUtils::GetDefaultPosition(const ItemAmount& item) {
  static constexpr float DISTANCE = 100;
  const auto stock = static_cast<EnumStock>(item.proto_id);
  if (stock == EnumStock::MONEY || stock == EnumStock::MONEY_PAID) return {0.2f, 0.9f, DISTANCE};
  const ConfBase* conf = GetConf(item);
  if (conf && (As<ProtoTimedBoosterItem>(*conf) || As<ProtoInfinityStock>(*conf))) return {0.1f, 0.9f, DISTANCE};
  if (conf && As<ConfCollectionItem>(*conf)) return {0.5f, 0.1f, DISTANCE};
  return {0.9f, 0.1f, DISTANCE};
}

void UIRewardUtils::Bounce(SceneObject& object, float scale_mult) {
  if (Tweens::Get().IsAnyOn(object)) return;
  Tweens::Get().ScaleTo(object, {scale_mult, scale_mult, scale_mult}, 0.25f, {.round_trips = 1});
}

}  // namespace game
