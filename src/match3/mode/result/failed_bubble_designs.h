// The two designs of UIM3FailedBubble.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "match3/mode/result/failed_bubble.h"
#include "ui/place.h"

namespace game {

// UIM3OldFailedBubble shows one bubble, that of the first feature that has something to lose.
class UIM3OldFailedBubble final : public IUIM3FailedBubble {
 public:
  // The root and the rows are borrowed and must outlive this object; the stakes are taken over.
  UIM3OldFailedBubble(SceneObject& root, UIM3FailedBubble::Stakes stakes,
                      std::span<const UIM3FailedBubble::BubbleRow> rows)
      : root(root), stakes(std::move(stakes)), rows(rows) {}

  std::uint32_t GetId() const override { return last_id; }
  bool ShowIfNecessary() override;
  void HideIfNecessary() override;

 private:
  SceneObject& root;
  const UIM3FailedBubble::Stakes stakes;
  const std::span<const UIM3FailedBubble::BubbleRow> rows;
  // Keeps its value after hiding, so the bubble shown last can still be named.
  std::uint32_t last_id = 0;
};

// A bubble with places for icons. Its list of kinds begins one further with every attempt at the level.
class UIM3BaseFailedBubble {
 public:
  using IconFinder = std::function<SceneObject*(SceneObject& spot, UIM3FailedBubbleItemType)>;
  // Describes one bubble: its name under the root, the layout it is made from, and what fills it.
  struct Look {
    std::string bubble_name;
    std::string prefab;
    // Paths inside the bubble, filled in this order; their number is the limit on icons.
    std::vector<std::string> bubble_conts;  // one for each icon
    std::vector<UIM3FailedBubbleItemType> events;
  };

  UIM3BaseFailedBubble(SceneObject& root, Look look, IconFinder find_icon, std::function<std::uint32_t()> get_attempt);
  virtual ~UIM3BaseFailedBubble() = default;

  bool ShowIfNecessary();
  void HideIfNecessary();

  // True from a successful ShowIfNecessary until HideIfNecessary. UIM3NewFailedBubble reads it to
  // tell how far the warnings have come.
  bool showed_bubble = false;

 protected:
  // Runs on every try to show, after the old icons are hidden and before new ones are sought.
  virtual void DoInitBubble() {}
  // Asked after a candidate icon is placed but before its container is shown; false drops that
  // icon and moves on to the next kind.
  virtual bool CheckIcons() const { return true; }
  SceneObject* FindIconSpot(std::size_t index) const;

  // Empty until the first ShowIfNecessary, so hiding before then does nothing.
  Place bubble_go;

 private:
  std::size_t max_icons() const { return look.bubble_conts.size(); }
  void Reset();
  std::size_t CollectIcons();

  const IconFinder FindEventIcon;
  const std::function<std::uint32_t()> GetCurrentLevelAttempt;
  SceneObject& root;
  const Look look;
};

// Has room for two icons and a text, and refuses one pairing of icons.
class UIM3FirstFailedBubble final : public UIM3BaseFailedBubble {
 public:
  UIM3FirstFailedBubble(SceneObject& root, const ConfUIM3FailedBubble& conf, IconFinder find_icon,
                        std::function<std::uint32_t()> get_attempt);

 private:
  void DoInitBubble() override;
  bool CheckIcons() const override;
  bool Shows(std::size_t index, const std::string& icon) const;

  const ConfUIM3FailedBubble& conf;
};

// Has a single spot, so the first kind that yields an icon fills it.
class UIM3SecondFailedBubble final : public UIM3BaseFailedBubble {
 public:
  UIM3SecondFailedBubble(SceneObject& root, const ConfUIM3FailedBubble& conf, IconFinder find_icon,
                         std::function<std::uint32_t()> get_attempt);
};

// Leads through the two bubbles: the first attempt to leave shows one, the next replaces it with
// the other, and after that the player may go.
class UIM3NewFailedBubble final : public IUIM3FailedBubble {
 public:
  UIM3NewFailedBubble(SceneObject& root, UIM3FailedBubble::Stakes stakes,
                      std::span<const UIM3FailedBubble::IconRow> rows);

  std::uint32_t GetId() const override { return last_id; }
  bool ShowIfNecessary() override;
  void HideIfNecessary() override;

 private:
  SceneObject* FindEventIcon(SceneObject& spot, UIM3FailedBubbleItemType kind) const;
  std::uint32_t GetCurrentLevelAttempt() const;

  SceneObject& root;
  // Declared before the bubbles because members are initialised in this order and both bubbles are
  // built from its conf.
  const UIM3FailedBubble::Stakes stakes;
  const std::span<const UIM3FailedBubble::IconRow> rows;
  UIM3FirstFailedBubble first_bubble;
  UIM3SecondFailedBubble second_bubble;
  std::uint32_t last_id = 0;
};

}  // namespace game
