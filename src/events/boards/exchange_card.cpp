/*
 * Draws one step of a reward track and keeps its look in line with the track's progress. The
 * constructor writes the price and the reward once; Update then picks the mark, the button or the
 * price by comparing the progress with the step. A press only calls on_buy, and whoever made the
 * card does the exchange and then awaits PlayCompleteAnim, which ends with Update. The card refers
 * to the track and to the step's record, so both must outlive it.
 */
#include "events/boards/exchange_card.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/collections.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "events/boards/board_helpers.h"
#include "events/boards/bonus_tooltip.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

constexpr auto CARD_FIT = SpriteFit::PreserveHeight;

}  // namespace

RewardLook LookOfReward(const SettledItems& reward, Configs& configs) {
  if (reward.empty()) return {};
  const SeparatedGvntItems sorted = GvntExtensions::SeparateAllGvntItems(reward, configs);
  const ItemAmount* shown = nullptr;
  // The lists are tried in this order and the first that isn't empty gives its front item, so
  // decor wins over a box wherever it stands in the reward.
  for (const auto* items : {&sorted.geo_society_decor, &sorted.festive_decor, &sorted.boxes})
    if (!shown && !items->empty()) shown = &items->front();
  RewardLook look;
  if (shown) {
    const auto* const item = configs.Find<ProtoItem>(shown->proto_id);
    const auto* const decor = configs.Find<ProtoFestiveDecor>(shown->proto_id);
    // The icon may stay empty here. SetReward of the panel and InitRewardIcons both check for that
    // and draw something else.
    look.icon = decor ? decor->showcase_icon : item ? item->icon : "";
  } else {
    shown = &reward.front();
    look.icon = UIRewardUtils::GetIcon(*shown, true);
    look.name = UIRewardUtils::GetRewardName(*shown, true);  // the picture says what it is, but not how much
  }
  const auto* const entry = configs.Find<ProtoEntry>(shown->proto_id);
  if (entry && look.name.empty()) look.name = entry->name();
  // The rest is told apart by proto_id. Decor with 70 coins leaves the coins in more, while a
  // second entry of the shown item would be left out.
  std::ranges::copy_if(reward, std::back_inserter(look.more),
                       [shown](const ItemAmount& item) { return item.proto_id != shown->proto_id; });
  return look;
}

ItemAmount PriceOf(const ConfGvntExchangeSpec& step, const ConfGvntDecorShop& shop) {
  // A free step yields the shop's currency with amount 0, so that the card still has an icon and a
  // number to show. Of a longer price only the first entry is shown.
  return step.price.empty() ? IInventory::MakeItem(std::uint32_t(shop.currency), 0) : step.price.front();
}

ExchangeCard::ExchangeCard(const RewardTrack& track, std::int32_t step, SceneObject& root, BonusTooltip& tooltip,
                           std::function<void()> on_buy)
    : root(&root),
      track(track),
      step(step),
      conf(track.shop.exchange_sequence.at(std::size_t(step))),
      animator(root.Get<Animator>()) {
  const ItemAmount price = PriceOf(conf, track.shop);
  for (const char* icon : {"counter/icon", "btn_green/image/icon"})
    Plate(icon).Draw(UIRewardUtils::GetIcon(price, false), CARD_FIT);
  for (const char* text : {"counter/txt", "btn_green/image/txt"}) Plate(text).Write(std::to_string(price.amount));
  // IsCurrent is asked at the press and not when the card is made, so a card whose step isn't the
  // next one ignores it.
  Plate("btn_green").OnPress([this, on_buy] {
    if (IsCurrent()) on_buy();
  });
  // The layout decides: a card with a numbered icon shows its reward by kinds, one without it
  // shows a single picture and a gift.
  if (root.Find("plate/icon_01"))
    InitRewardIcons(tooltip);
  else
    InitRewards(tooltip);
  Update();
}

Place ExchangeCard::Plate(const char* path) const {
  return root[std::string("plate/") + path];
}

SceneObject& ExchangeCard::PriceIcon() const {
  return Plate(IsCurrent() ? "btn_green/image/icon" : "counter/icon");
}

void ExchangeCard::InitRewards(BonusTooltip& tooltip) const {
  const RewardLook look = LookOfReward(track.GetRewardAt(step), *track.gvnt.hub.configs);
  Plate("text_title").Write(look.name);
  Plate("icon").Draw(look.icon, CARD_FIT);
  const Place gift = Plate("icon_gift");
  gift.Show(!look.more.empty());
  GvntBoard::ShowGift(gift, track.shop, *track.gvnt.hub.configs, step);
  // The items are copied into the handler because look ends with this method. The tooltip is held
  // by reference and has to outlive the button.
  gift.OnPress([&tooltip, gift, items = look.more] { tooltip.ShowAbove(gift, items); });
}

// InitRewardIcons puts what has no icon of its own to the last one.
void ExchangeCard::InitRewardIcons(BonusTooltip& tooltip) const {
  Configs& configs = *track.gvnt.hub.configs;
  // Places count from 0 and names from 01, so place 1 is plate/icon_02. The result is empty where
  // the layout has no such icon.
  const auto icon_at = [this](std::size_t place) {
    return Place(root->Find(Format("plate/icon_{0:00}", {std::int32_t(place) + 1})));
  };
  std::vector<SettledItems> groups;
  for (const auto& [type, items] : SeparateItems(track.GetRewardAt(step), configs)) {
    // A group is opened only while there is an icon for it. With two icons and three kinds, the
    // second group takes the second and the third kind. The constructor comes here only if icon_01
    // exists, so back has a group from the first round on.
    if (icon_at(groups.size())) groups.emplace_back();
    AddRange(groups.back(), items);
  }
  for (std::size_t i = 0; i < groups.size(); ++i) {
    const SettledItems& items = groups[i];
    const RewardLook look = LookOfReward(items, configs);
    if (i == 0) Plate("text_title").Write(look.name);
    const Place icon = icon_at(i);
    icon.Show();
    // An icon with a button keeps the picture of its layout and opens the tooltip; one without a
    // button is drawn from its group.
    if (icon->Get<Button>())
      icon.OnPress([&tooltip, icon, items] { tooltip.ShowAbove(icon, items); });
    else
      icon.Draw(look.icon.empty() ? UIRewardUtils::GetIcon(items[0], true) : look.icon, CARD_FIT);
  }
}

void ExchangeCard::Update() {
  const bool is_bought = IsExchanged(), is_current = IsCurrent();
  Plate("done_mark").Show(is_bought);
  Plate("btn_green").Show(is_current);
  Plate("counter").Show(!is_bought && !is_current);
  // With an animator the whole card is marked by a trigger. Without one, the mark and the price
  // are put straight into their states.
  if (animator) {
    if (is_bought) animator->SetTrigger("marked");
  } else {
    Plate("done_mark").As<Animator>().Play(is_bought ? "opened" : "closed");
    Plate("counter").As<Animator>().Play("opened");
  }
  // This chooses only how the button moves. A press without enough currency still reaches on_buy,
  // which has to deal with it.
  const bool is_affordable = track.gvnt.hub.inventory->Has(conf.price);
  if (is_current) Plate("btn_green").As<Animator>().SetTrigger(is_affordable ? "Attraction" : "Normal");
}

Task<void> ExchangeCard::PlayCompleteAnim() {
  Plate("btn_green").Hide();
  Plate("done_mark").Show();
  const Ref<Animator> playing = animator ? animator : &Plate("done_mark").As<Animator>();
  const NameHash state = animator ? "mark" : "open";
  playing->SetTrigger(state);
  const auto has_begun = [=] { return playing->IsIn(state); };
  const auto has_ended = [=] { return !playing->IsIn(state); };
  // Trigger and state share one name. The state may not have begun right after the trigger is set,
  // and waiting for its end alone could then be over at once, so the beginning is awaited first.
  co_await Until(has_begun);
  co_await Until(has_ended);
  Update();
}

}  // namespace game
