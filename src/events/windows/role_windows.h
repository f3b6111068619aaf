// What the windows of live events are handed by the roles that open them. Each is a stub here until it is built: move
// it into a file of its own then, and include that in its place.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "events/popups/ui_gvnt_attempts_reward.h"
#include "events/popups/ui_gvnt_checkpoints.h"
#include "events/popups/ui_gvnt_lose_confirmation.h"
#include "events/popups/ui_gvnt_not_enough.h"
#include "events/popups/ui_gvnt_win_streaks_info.h"
#include "events/popups/ui_gvnt_win_streaks_reward.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/events/currency_events_enums.h"
#include "records/events/rewards.h"

namespace game {

class GvntProgress;
class GvntWinStreaksRewards;
class IGvnt;
class MergeFieldBin;
class TmntGvnt;
enum class GvntLocationMode : std::int32_t;
struct ProtoBoosterBox;
struct ProtoDress;
struct ProtoFestiveDecor;
struct ProtoGeoSocietyDecor;

// stub: all of these windows
class UIGvntGrowingPlantsWelcome : public UIGvntBase {};
class UIGvntFinalDecorReward : public UIGvntBase {};
class UIGvntLocationPreview : public UIGvntBase {};
class UIGvntLocationCongratulations : public UIGvntBase {};

class UIMilestonesProgress : public UIGvntBase {
 public:
  std::function<void()> return_action;
};

class UIFestiveDecorFullPreview : public UIGvntBase {
 public:
  std::vector<const ProtoFestiveDecor*> decor_protos;
  const ProtoFestiveDecor* focus_decor_proto = nullptr;
  bool continue_mode = false;
};

class UIDressPreview : public UIGvntBase {
 public:
  std::vector<const ProtoDress*> dresses;
};

class UIGvntBoosterBoxReward : public UIGvntBase {
 public:
  const ProtoBoosterBox* box_proto = nullptr;
  std::function<void()> on_collect;
};

class UIFestiveMilestoneRewardBase : public UIGvntBase {
 public:
  std::vector<ItemAmount> decor, other;
  std::int32_t reward_index = 0;
  std::function<void()> return_to_shop;
  bool preview_decor = false;
};

class UIFestiveMilestoneReward : public UIFestiveMilestoneRewardBase {};

class UIGvntFinalConvertedReward : public UIGvntBase {
 public:
  std::vector<ItemAmount> rewards, converted;
};

class UIGvntMergeFieldGuideChips : public UIGvntBase {
 public:
  std::uint32_t chip_id = 0;
};

class UIRemoveMergeFieldItem : public UIGvntBase {
 public:
  MergeFieldBin* bin = nullptr;
  std::function<void()> cancel_action;
};

class UIGvntLocation : public UIGvntBase {
 public:
  GvntLocationMode mode{};
};

class UIGvntLocationReward : public UIGvntBase {
 public:
  std::vector<ItemAmount> rewards;
};

class UIGvntGrowingPlantsGrownCongrats : public UIGvntBase {
 public:
  EnumGvntFlower flower{};
  ConfGvntShopCard card;
  std::uint32_t total_flowers = 0;
  bool is_new = false;
};

class UIGvntGrowingPlantsNewPot : public UIGvntBase {
 public:
  std::uint32_t cost = 0;
  std::function<void()> on_ok;
};

class UIGvntTmnt : public UIGvntBase {
 public:
  TmntGvnt* tmnt = nullptr;
};

// stub: these put decor into the house or the festival square, and go on when the player has seen it
struct UIFestiveDecorAutoApply {
  static void Open(GvntBase&, const ProtoFestiveDecor&, GvntProgress&, std::int32_t /*index*/,
                   const std::function<void()>& return_action) {
    return_action();
  }
};
struct UIGeoSocietyDecorAutoApply {
  static void Open(GvntBase&, const ProtoGeoSocietyDecor&, GvntProgress&, std::int32_t /*index*/,
                   const std::function<void()>& return_action) {
    return_action();
  }
};

// stub: these show a dress and an avatar that were won
struct UIGvntClothesReward {
  static void Open(const ProtoDress&, GvntBase&, const std::function<void()>& on_close) { on_close(); }
};
struct UIGvntAvatarReward {
  static void Open(const ItemAmount&, const std::function<void()>& on_close) { on_close(); }
};

}  // namespace game
