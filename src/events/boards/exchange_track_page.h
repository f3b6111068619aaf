// ExchangeTrackPage is a reward track on the first quest board: its steps in a row, of which the player buys the next.
// The main track scrolls and ends with a larger card; that of the special shop counts down to its next beginning.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "events/boards/exchange_card.h"
#include "events/boards/slot_view.h"
#include "ui/place.h"

namespace engine {
class ScrollView;
}

namespace game {

class TimerView;

class ExchangeTrackPage {
 public:
  struct Callbacks {
    std::function<void()> on_not_enough_resources;
    std::function<void(const SettledItems& reward)> apply_reward;
  };

  ExchangeTrackPage(SceneObject& root, GvntWithQuestRewards& gvnt, bool is_special, const ResourceCounter& counter,
                    SceneObject& flight_layer, BonusTooltip& tooltip, Component& host, Callbacks callbacks);
  ExchangeTrackPage(const ExchangeTrackPage&) = delete;
  ~ExchangeTrackPage();
  static std::string Describe(GvntWithQuestRewards& gvnt, bool is_special);  // what there is to win

  void UpdateCards();
  bool IsBusy() const { return sequence.IsRunning(); }  // with a purchase

  const RewardTrack track;

 private:
  void InitMain();
  void InitSpecial();
  void AddCard(SceneObject& card);  // of the next step
  void OnExchange(ExchangeCard& card);
  Task<void> PlayExchangeSeq(ExchangeCard& card, SettledItems reward);
  Task<void> ScrollAfterFirstTick();
  float GetScrollPos(std::size_t card) const;

  const Place root, flight_layer;
  BonusTooltip& tooltip;
  const ResourceCounter& resource_counter;
  Component& host;
  const Callbacks callbacks;
  std::vector<std::unique_ptr<ExchangeCard>> card_views;
  Ref<ScrollView> scroll_rect;  // of the main track
  Ref<TimerView> timer;         // of the special one
  Routine sequence;
  Subscription on_reset;
};

}  // namespace game
