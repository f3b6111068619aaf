// UIFestiveMilestoneRewardBase shows what a milestone of an event has brought: a piece of decor on a card, other
// rewards in a row, or both. A tap on the card leads on to the piece in the house. The player has got it all before.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "events/rewards/ui_gvnt_box.h"

namespace game {

struct ConfGvntDecorShop;
struct ProtoFestiveDecor;

class UIFestiveMilestoneRewardBase final : public UIGvntBox {
 public:
  struct Row {
    std::string text;           // a source text; empty for none
    bool is_special = false;    // of the event's special shop
    bool offers_decor = false;  // the piece is shown as the shop shows it, for nothing
  };

  void SafeStart() override;
  void OnClose() override;

  const Row* row = nullptr;

  // Whoever opens the window sets what follows.
  Items decor;  // the first one is shown
  Items other;
  std::int32_t reward_index = 0;
  std::optional<std::int32_t> box_look;  // none: that of the reward's box on the track
  Action return_to_shop;
  bool preview_decor = false;  // after closing

 private:
  void SetupCard();
  void OnClickDecorCard();
  void Collect() override;
  void PreviewCard();
  Action AfterPreview() const;
  bool HasCards() const;

  const ConfGvntDecorShop* shop = nullptr;
  const ProtoFestiveDecor* decor_proto = nullptr;
};

}  // namespace game
