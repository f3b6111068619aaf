// UIGvntXMultiply tells that a live event gives more for a while, and lets the player make use of it.
#pragma once

#include <functional>
#include <string>

#include "shop/offers/offer_window.h"

namespace game {

class GvntBase;
struct ConfSpecialOfferGvntXMultiply;

class UIGvntXMultiply final : public UIOfferWindow {
 public:
  enum class Bonus { None, Named, Plain };  // how it is written: "More stars" and "50%", or as it is and "+50%"
  enum class Play { Event, Location, NextLevel };
  struct Row {
    std::string root;
    Bonus bonus = Bonus::None;
    Play play = Play::Event;
  };

  void Start() override;
  void OnClose() override;

  std::function<void()> on_complete;  // set by an event's window that has opened it, and waits
  const Row* row = nullptr;

 private:
  void Init(const GvntBase* gvnt);
  void OnPlayClick();
  void ShowGvntMainUI() const;
  void OpenLocation() const;
  const ConfSpecialOfferGvntXMultiply& conf() const;
};

}  // namespace game
