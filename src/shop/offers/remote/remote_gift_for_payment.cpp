#include "shop/offers/remote/remote_gift_for_payment.h"

#include <algorithm>
#include <limits>

#include "assets/asset.h"
#include "assets/assets.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"
#include "shop/offers/remote/loom_log.h"
#include "ui/place.h"

namespace game {

namespace {

struct NotUsable {};  // thrown for what the whole remote offer is refused for

constexpr std::size_t LONGEST_LIST = 100;

const std::vector<Data>& ListOf(const Data& data) {
  if (data.Items().size() > LONGEST_LIST) throw NotUsable();
  return data.Items();
}

// Paths of assets stay below the content.
void Take(const Data& value, std::string& field) {
  if (value.Text().empty()) return;
  if (value.Text().find("..") != std::string::npos || value.Text().starts_with('/')) throw NotUsable();
  field = value.Text();
}

template <class Number>
void Take(const Data& value, Number& field) {
  const auto number = loom::ToInteger(value);
  if (number && std::in_range<Number>(*number)) field = Number(*number);
}

// ToEnum also takes a value by its number.
template <class Enum>
Enum ToEnum(const Data& value) {
  const EnumItem* const item = TableOf(Enum()).find(value.Text());
  return Enum(item ? item->value : std::int32_t(loom::ToUInt(value).value_or(0)));
}

ItemAmount ToItem(const Data& data) {
  const auto* const item = G::self->conf->FindByStrID<ConfBase>(data["proto_id"].Text());
  const auto amount = loom::ToInteger(data["amount"]);
  if (!item || !amount || *amount <= 0 || *amount > std::numeric_limits<std::int32_t>::max()) throw NotUsable();
  return IInventory::MakeItem(item->id, *amount);
}

ConfSpecialOfferBlackFridayGrade2Reward ToGradeReward(const Data& data) {
  ConfSpecialOfferBlackFridayGrade2Reward reward;
  reward.billing_grade = ToEnum<EnumBillingTableGrade>(data["billing_grade"]);
  for (const Data& item : ListOf(data["items"])) reward.items.push_back(ToItem(item));
  return reward;
}

ConfSpecialOfferBlackFridayBillingItemRef ToPackRef(const Data& data) {
  ConfSpecialOfferBlackFridayBillingItemRef ref;
  ref.pack_ref.group_id = ToEnum<EnumBillingGoodsGroup>(data["pack_ref"]["group_id"]);
  Take(data["pack_ref"]["index"], ref.pack_ref.index);
  for (const Data& reward : ListOf(data["rewards"])) ref.rewards.push_back(ToGradeReward(reward));
  Take(data["icon"], ref.icon);
  ref.promote = data["promote"].Bool();
  return ref;
}

ConfSpecialOfferGiftForPaymentLPS2PackRefs ToPackGroup(const Data& data) {
  ConfSpecialOfferGiftForPaymentLPS2PackRefs group;
  const Data& sum = data["latest_payments_sum"];
  Take(sum["last_hours"], group.latest_payments_sum.last_hours);
  Take(sum["include_min"], group.latest_payments_sum.include_min);
  Take(sum["include_max"], group.latest_payments_sum.include_max);
  for (const Data& ref : ListOf(data["pack_refs"])) group.pack_refs.push_back(ToPackRef(ref));
  return group;
}

void ApplyLists(const loom::RemoteOffer& remote, ConfSpecialOfferGiftForPayment& conf) {
  if (const auto& groups = ListOf(remote.GetSpec("pack_refs")); !groups.empty()) {
    conf.pack_refs.clear();
    for (const Data& group : groups) conf.pack_refs.push_back(ToPackGroup(group));
  }
  if (const auto& bundles = ListOf(remote.GetSpec("require_bundles")); !bundles.empty()) {
    conf.require_bundles.clear();
    for (const Data& bundle : bundles) Take(bundle, conf.require_bundles.emplace_back());
  }
}

bool IsThere(const std::string& layout) {
  return layout.empty() || Assets::LoadRawAsset<LayoutAsset>(layout);
}

bool FitsTheHud(const ConfSpecialOfferGiftForPayment& looks) {
  const Place icon = Assets::Request(looks.panel_icon, {.activate = false});
  const std::string& timer = looks.timer_relative_path;
  const bool fits = icon.Find(looks.icon_relative_path) && (timer.empty() || icon.Find(timer));
  Assets::Release(icon);
  return fits;
}

bool CanBeShown(const ConfSpecialOfferGiftForPayment& looks) {
  try {
    return std::ranges::all_of(
               std::initializer_list<std::string>{looks.window.prefab, looks.tooltip_prefab, looks.panel_icon,
                                                  looks.golden_counter_icon, looks.bank_extra_icon,
                                                  looks.failed_screen_extra_icon},
               IsThere) &&
           (looks.panel_icon.empty() || FitsTheHud(looks));
  } catch (const std::exception&) {  // their files are still to come
    return false;
  }
}

// The game's own stay unless all are there: without one the HUD or a window would fail.
void ApplyLooks(const loom::RemoteOffer& remote, ConfSpecialOfferGiftForPayment& conf) {
  ConfSpecialOfferGiftForPayment looks = conf;
  Take(remote.GetSpec("tooltip_prefab"), looks.tooltip_prefab);
  Take(remote.GetSpec("window"), looks.window.prefab);
  Take(remote.GetSpec("panel_icon"), looks.panel_icon);
  Take(remote.GetSpec("icon_relative_path"), looks.icon_relative_path);
  Take(remote.GetSpec("timer_relative_path"), looks.timer_relative_path);
  Take(remote.GetSpec("golden_counter_icon"), looks.golden_counter_icon);
  Take(remote.GetSpec("bank_extra_icon"), looks.bank_extra_icon);
  Take(remote.GetSpec("failed_screen_extra_icon"), looks.failed_screen_extra_icon);
  if (CanBeShown(looks)) conf = std::move(looks);
}

}  // namespace

std::optional<ConfSpecialOfferGiftForPayment> RemoteGiftForPayment::Apply(const loom::RemoteOffer& remote,
                                                                          ConfSpecialOfferGiftForPayment conf) {
  try {
    Take(remote.GetSpec("duration"), conf.duration);
    Take(remote.GetSpec("highlite_offer_index_for_non_payer"), conf.highlite_offer_index_for_non_payer);
    Take(remote.GetSpec("uid"), conf.uid);
    ApplyLooks(remote, conf);
    ApplyLists(remote, conf);
    return conf;
  } catch (const NotUsable&) {
    loom::Log::Debug("Refused offer " + std::to_string(remote.id));
    return std::nullopt;
  }
}

bool RemoteGiftForPayment::IsSane(const loom::RemoteOffer& remote) {
  return Apply(remote, {}).has_value();
}

}  // namespace game
