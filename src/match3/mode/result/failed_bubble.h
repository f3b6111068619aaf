// UIM3FailedBubble warns a player who is about to leave a level of what else would be lost: the steps of a win streak,
// medals, what was gathered for an event.
//
// There are two designs. In the old one the first feature that has something to say makes a bubble of its own. The new
// one shows up to two bubbles, one at each attempt to leave, into which the features put icons. A feature takes part
// through its rows in failed_bubble_rows.cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/analytics/window_kinds_enums.h"
#include "records/match3/failed_bubble_enums.h"
#include "ui/place.h"

namespace game {

class IGvnt;
class ITmnt;
class LevelSequence;
class M3GameSession;
class SpecialOffersManager;
struct ConfUIM3FailedBubble;

class IUIM3FailedBubble {
 public:
  virtual ~IUIM3FailedBubble() = default;
  virtual std::uint32_t GetId() const = 0;  // of the bubble shown last, from 1; 0: none
  virtual bool ShowIfNecessary() = 0;
  virtual void HideIfNecessary() = 0;
};

class UIM3FailedBubble {
 public:
  // Features holds what the level counts for. Each pointer may be null.
  struct Features {
    ITmnt* active_tmnt = nullptr;
    std::vector<IGvnt*> active_gvnt;  // several may run: the first that has something at stake is shown
    SpecialOffersManager* special_offers = nullptr;

    static Features Of(const M3GameSession& session, bool is_lost, SpecialOffersManager* offers);
  };
  using OnPullablePrefabUsed = std::function<void(SceneObject&)>;  // the window gives it back when it goes

  // Stakes holds what a feature needs to answer whether the player has something to lose.
  struct Stakes : Features {
    const M3GameSession& session;
    OnPullablePrefabUsed on_prefab_used;
    const ConfUIM3FailedBubble* conf;  // the old design may lack it
  };
  // BubbleRow belongs to the old design: it builds its bubble while the root is inactive, activates the root, and says
  // whether it did. An entry is one of the side activities.
  struct BubbleRow {
    const char* entry;
    bool (*show)(const Stakes&, SceneObject& root);
  };
  // IconRow belongs to the new design. The first of several rows of one kind that has an icon counts.
  struct IconRow {
    const char* entry;
    UIM3FailedBubbleItemType kind;
    bool (LevelSequence::*counts)() const;                    // none: every sequence does
    SceneObject* (*build)(const Stakes&, SceneObject& spot);  // none: nothing is at stake
  };
  static std::span<const BubbleRow> BubbleRows();
  static std::span<const IconRow> IconRows();

  UIM3FailedBubble(SceneObject& root, const M3GameSession& session, OnPullablePrefabUsed on_prefab_used,
                   const Features& features);

  static bool IsNewBubble(const ConfUIM3FailedBubble* conf);
  static bool IsNewBubble();
  // The root's child of this name, made from the layout if it has none, and shown.
  static SceneObject& CreateBubble(Place root, const std::string& prefab, const std::string& name);

  bool ShowIfNecessary();  // true: it has just warned, and the window must stay
  void HideIfNecessary() { bubble->HideIfNecessary(); }
  std::uint32_t GetId() const { return bubble->GetId(); }
  void SendStats(std::uint32_t index, UIM3FailedBubbleWndType window, UIM3FailedBubbleAction action) const;

 private:
  std::unique_ptr<IUIM3FailedBubble> bubble;
};

}  // namespace game
