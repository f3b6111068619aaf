// What the windows of live events are handed by the roles that open them. Each is a stub here until it is built: move
// it into a file of its own then, and include that in its place.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "events/decor/ui_festive_decor_placement.h"
#include "events/decor/ui_festive_decor_preview.h"
#include "events/decor/ui_geo_society_decor_auto_apply.h"
#include "events/dresses/ui_dress_preview.h"
#include "events/garden/garden_popups.h"
#include "events/location/gvnt_location_windows.h"
#include "events/location/ui_gvnt_location.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/popups/ui_gvnt_attempts_reward.h"
#include "events/popups/ui_gvnt_checkpoints.h"
#include "events/popups/ui_gvnt_lose_confirmation.h"
#include "events/popups/ui_gvnt_not_enough.h"
#include "events/popups/ui_gvnt_win_streaks_info.h"
#include "events/popups/ui_gvnt_win_streaks_reward.h"
#include "events/rewards/gvnt_reward_windows.h"
#include "events/rewards/ui_festive_milestone_reward.h"
#include "events/rewards/ui_gvnt_booster_box_reward.h"
#include "events/rewards/ui_gvnt_final_converted_reward.h"
#include "events/rewards/ui_gvnt_location_reward.h"
#include "events/shop/ui_milestones_progress.h"
#include "events/tmnt/ui_gvnt_tmnt.h"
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

// stub: both of these windows

class UIGvntMergeFieldGuideChips : public UIGvntBase {
 public:
  std::uint32_t chip_id = 0;
};

class UIRemoveMergeFieldItem : public UIGvntBase {
 public:
  MergeFieldBin* bin = nullptr;
  std::function<void()> cancel_action;
};

}  // namespace game
