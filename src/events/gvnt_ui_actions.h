// GvntUIActions opens the windows of one live event. The event's configuration says for each role which window plays
// it; nothing opens for a role that it leaves out, and where the game must go on, it goes on at once.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"

namespace engine {
class SceneObject;
}

namespace game {

class GvntBase;
class MergeFieldBin;
class TmntGvnt;
class UIWindowBase;
enum class EnumGvntFlower : std::int32_t;
struct ConfGvntShopCard;
struct ConfGvntUIActions;
struct ConfUI;
struct ItemAmount;
struct ProtoBoosterBox;
struct ProtoDress;
struct ProtoFestiveDecor;

enum class GvntLocationMode : std::int32_t { Idle = 0, Completed = 1 };

struct NewRewardOptions {
  std::function<void()> on_close = {};
  bool via_shop = false;  // which presents it by itself
};

// GvntMilestone is the present for a milestone, as its window shows it.
struct GvntMilestone {
  std::int32_t reward_index = 0;
  SettledItems other = {}, decor = {};
  bool preview_decor = false;  // the player looks at it in the house next
  std::function<void()> on_close = {};
};

class GvntUIActions {
 public:
  using Action = std::function<void()>;
  using Items = SettledItems;

  GvntUIActions(GvntBase& gvnt, const ConfGvntUIActions& conf) : gvnt(gvnt), conf(conf) {}
  GvntUIActions(const GvntUIActions&) = delete;

  // Main screens
  void Welcome() const;
  void Remind() const;
  void Main(bool tutorial_mode = false) const;
  void Shop(bool scroll_to_saved_pos = false, Action on_close = {}, const Action& before_open = {}) const;
  void SpecialShop() const;
  void MilestonesProgress(Action return_action) const;
  void LocationMarker(SceneObject& target) const;
  void Info(Action custom_action = {}) const;
  void InfoBonus(Action custom_action = {}) const;
  void NotEnoughResources(std::int32_t mode, Action on_exit = {}) const;
  void Checkpoints(Action on_close = {}) const;
  void WinStreaksInfo(std::uint32_t current_progress, std::uint32_t max_progress, const ItemAmount& current_reward,
                      const ItemAmount& max_reward) const;
  void MergeFieldGuideChips(std::uint32_t item_proto_id) const;
  void RemoveMergeFieldItem(MergeFieldBin* bin, Action cancel_action) const;  // none: there are scissors
  void Tmnt(TmntGvnt& tmnt, Action on_close = {}, const Action& before_open = {}) const;
  void TmntInfo() const;

  // Previews and rewards
  void FullDecorPreview(std::vector<const ProtoFestiveDecor*> decor_protos, const ProtoFestiveDecor* focus_decor_proto,
                        Action on_close, bool continue_mode) const;
  void DressPreview(std::vector<const ProtoDress*> dresses, Action on_close) const;
  void FinalDecorPreview(Action on_close) const;
  void BoosterBoxReward(const ProtoBoosterBox& box_proto, Action on_close) const;
  void MilestoneReward(const GvntMilestone& milestone) const;
  void BonusReward(std::int32_t box_look, Items items, Action on_close) const;  // for who was quick
  void SpecialMilestoneReward(const GvntMilestone& milestone) const;
  void FinalDecorReward(Action on_close) const;
  void FinalConvertedReward(Items rewards, Items converted) const;
  void GrowingPlantsGrownCongrats(EnumGvntFlower flower, const ConfGvntShopCard& card, std::uint32_t total_flowers,
                                  bool is_new, Action on_close) const;
  void GrowingPlantsNewPot(std::uint32_t cost, Action on_ok) const;
  void NewRewardSeq(const Items& reward, NewRewardOptions options = {}) const;  // all that one reward has to show

  // The event's own place
  void Location(GvntLocationMode mode) const;
  void LocationPreview(Action on_close) const;
  void LocationHud(bool with_anim) const;
  void LocationCongratulations(Action on_close) const;
  void LocationSimpleReward(Items rewards, Action on_close) const;

  // End of the event
  void Ending() const;
  void EndingNotice() const;
  void Lose() const;

  bool Has(const ConfUI& role) const;  // of conf; whether a window plays it

  GvntBase& gvnt;
  const ConfGvntUIActions& conf;

 private:
  // Open returns whether there is such a window; if not, on_close is called at once. The window gets its event before
  // its assets load, and the rest before it starts.
  template <class Window>
  bool Open(const ConfUI& role, std::function<void(Window&)> init = {}, Action on_close = {}) const;
  template <class Window>
  void OpenOverHouse(const ConfUI& role, std::function<void(Window&)> init = {}, Action on_close = {}) const;
  template <class Window>
  void OpenReward(const ConfUI& role, std::function<void(Window&)> init, const Action& go_on) const;
  void OpenMilestone(const ConfUI& role, const GvntMilestone& milestone) const;
};

}  // namespace game
