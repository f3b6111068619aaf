#include "ui/ui_reward_utils.h"

#include "common/g.h"
#include "core/log.h"
#include "engine/tween.h"
#include "records/battlepass/battle_pass.h"
#include "records/match3/boosters.h"
#include "records/match3/elements.h"
#include "records/progression/collections.h"
#include "records/progression/items.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"

namespace game {
namespace {

template <class Record>
const Record* As(const ConfBase& conf) {
  return conf.getTable().derivesFrom(Record::TABLE) ? static_cast<const Record*>(&conf) : nullptr;
}

}  // namespace

const ConfBase* UIRewardUtils::GetConf(const ItemAmount& item) { return G::self->conf->Find<ConfBase>(item.proto_id); }

std::string UIRewardUtils::GetIcon(const ItemAmount& item, bool with_infinity) {
  const ConfBase* conf = GetConf(item);
  return conf ? GetIcon(*conf, with_infinity) : "";
}

// Some of these classes are kinds of others: the order decides.
std::string UIRewardUtils::GetIcon(const ConfBase& conf, bool with_infinity) {
  if (const auto* booster = As<M3ConfBooster>(conf)) return booster->showcase_icon;
  if (const auto* endless = As<ProtoInfinityStock>(conf); endless && !with_infinity) {
    ItemAmount stock;
    stock.proto_id = endless->infinity_stock;
    return GetIcon(stock, true);
  }
  if (const auto* decor = As<ProtoFestiveDecor>(conf)) return decor->showcase_icon;
  if (const auto* chip = As<M3ConfChip>(conf)) return chip->prefab;
  if (const auto* avatar = As<ProtoGvntPlayerAvatar>(conf))
    if (!As<ProtoBattlePassPlayerAvatar>(conf) && !As<ProtoMesaPlayerAvatar>(conf)) return avatar->avatar.image;
  if (const auto* item = As<ProtoItem>(conf)) return item->icon;
  if (const auto* card = As<ConfCollectionItem>(conf)) return card->icon;
  Log::Error(conf.strid);
  return "";
}

void UIRewardUtils::Bounce(SceneObject& object, float scale_mult) {
  if (Tweens::Get().IsAnyOn(object)) return;
  Tweens::Get().ScaleTo(object, {scale_mult, scale_mult, scale_mult}, 0.25f, {.round_trips = 1});
}

}  // namespace game
