// UIM3FailedBubble warns a player who is about to leave a level of what else would be lost: the steps of a win streak,
// medals, what was gathered for an event.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/analytics/window_kinds_enums.h"

namespace game {

class IBattlePass;
class IGvnt;
class ITmnt;
class IWinStreak;
class M3GameSession;
class RainbowRush;
class Regatta;
class RiverRumble;
class SpecialOffersManager;

class UIM3FailedBubble {
 public:
  // What the level counts for; each may be none.
  struct Features {
    ITmnt* active_tmnt = nullptr;
    RainbowRush* active_rush = nullptr;
    Regatta* active_regatta = nullptr;
    IGvnt* active_gvnt = nullptr;
    IBattlePass* active_battle_pass = nullptr;
    IWinStreak* active_win_streak = nullptr;
    SpecialOffersManager* special_offers = nullptr;
    RiverRumble* active_river_rumble = nullptr;

    static Features Of(const M3GameSession& session, ITmnt* tmnt, SpecialOffersManager* offers);
  };
  using OnPullablePrefabUsed = std::function<void(SceneObject&)>;

  UIM3FailedBubble(SceneObject& root, const M3GameSession&, OnPullablePrefabUsed, const Features&) {
    root.SetActive(false);
  }

  static bool IsNewBubble() { return false; }  // stub: as the configuration and its test say
  bool ShowIfNecessary() { return false; }     // stub: true when it has just shown a warning, and the window must stay
  void HideIfNecessary() {}                    // stub: the same
  void SendStats(std::uint32_t /*index*/, UIM3FailedBubbleWndType, UIM3FailedBubbleAction) {}  // stub: the same
};

}  // namespace game
