// Helpers that the windows of all tournaments share: names, the marks and presents in their tables, which windows were
// shown, and when tournaments show themselves in the house.
//
// ui_tmnt_chain.cpp has what comes unasked, tmnt_failed_bubbles.cpp the warnings before a level is lost.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "common/g.h"
#include "common/settled_items.h"
#include "competitions/shared/reminder_gate.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/base/math.h"
#include "engine/scene/scene_object.h"
#include "records/match3/board_enums.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

class LevelSequence;
class LevelSequenceManager;
class M3GameSession;
class TimerView;
struct ConfUIM3FailedBubble;
struct M3Pos;

struct UITmntHelper {
  using Action = std::function<void()>;

  // Names, ready for a label
  static std::string GetHumanName(const TmntInfo& info);
  static std::string GetLeagueName(EnumTmntIndividualLeague league);
  static std::string PlayerName(const std::string& name);  // literally
  // Counts down to the tournament's end, and says then that the scores are counted or the results are there.
  static TimerView& SetupTimer(SceneObject& label, const ITmnt& tmnt, Action on_end = {});

  // Rows of tables; places count from 0
  static void ShowTopPlaceMark(Place row, std::int32_t place, std::string prefix);
  static void SetGiftSprite(SceneObject& icon, std::int32_t place);
  // TryAddConditionalRewards tells what this player would get of these rewards, and what a campaign adds.
  static SettledItems TryAddConditionalRewards(EnumTmntType type, const std::vector<ItemAmount>& rewards,
                                               std::uint32_t place_or_milestone);
  static void SetupConditionalReward(EnumTmntType type, Place row, std::uint32_t place_or_milestone);
  static bool HasMilestones(EnumTmntType type) { return type == EnumTmntType::Chest; }

  // Icons of golden medals' goals. The last goal has the last look.
  static std::int32_t GetGoldenRewardIconIndexOffset(Place root, std::size_t rewards_amount);
  static void SetupGoldenRewardIcon(Place root, std::int32_t index);

  // A bubble with presents, such as tournaments/gifts, at a place in the world
  struct Bubble {
    Component& owner;  // its window
    SceneObject& tooltip;
    Vec3 pos, offset;
    bool show_mark_up;
  };
  static void ShowGiftsFor(const Bubble& bubble, const SettledItems& reward,
                           const std::optional<std::string>& title = {});
  static void ShowGiftsAt(Component& owner, SceneObject& tooltip, const SceneObject& icon, const SettledItems& reward);
  static void ShowGoldenGiftsFor(Component& owner, SceneObject& tooltip, const SceneObject& icon,
                                 const ConfTmntMedalsReward& reward, std::int32_t medals_left);
  static void HideTooltip(Component& owner, SceneObject& tooltip);

  // Windows that were shown
  static void SetCongratsShown(std::uint32_t tmnt_id);
  static bool CongratsAlreadyShown(std::uint32_t tmnt_id);
  static void SetMilestoneCongratsShown(std::uint32_t tmnt_id, std::uint32_t milestone_id);
  static bool MilestoneCongratsAlreadyShown(std::uint32_t tmnt_id, std::uint32_t milestone_id);  // 0: a place's reward
  static bool IsTeaPartyHeld(std::uint32_t tmnt_id);  // the last milestone's reward was shown
  static bool CanInvite(const ITmnt& tmnt);           // levels still bring something
  static void SetMilestoneShown(std::uint32_t tmnt_id, std::uint32_t milestone_id);
  static bool MilestoneAlreadyShown(std::uint32_t tmnt_id, std::uint32_t milestone_id);

  // Levels
  // What the player would play next: a bonus level that is due, the main levels, or after them the champions'.
  static LevelSequence* GetMainOrChampsSequence(const TmntHub& hub, LevelSequenceManager& levels);
  // Points of a rainbow fly up from a cell of the board. The time is in milliseconds.
  static void ShowAnimRainbowRushScore(M3Pos pos, std::uint32_t score, EnumRainbowActivationType type,
                                       std::uint32_t duration);
  // ShowHint shows its icon on a level's first plate, and gives the text. None when no tournament counts the level.
  static std::optional<std::string> ShowHint(Place plate, const M3GameSession& session);

  // Warnings; none when the tournament has nothing to lose
  // FindAtStake gives the first kind of tournament that the level counts for and that a warning speaks of.
  static ITmnt* FindAtStake(const M3GameSession& session, bool is_lost);
  static SceneObject* TryShowFailedBubbleTmntIndividual(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                        const ITmnt* active_tmnt);
  static SceneObject* TryShowFailedBubbleTmntBugz(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                  const ITmnt* active_tmnt);
  static SceneObject* TryShowFailedBubbleTmntRainbowRush(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                         const ITmnt* active_tmnt);
  static SceneObject* TryShowFailedBubbleTmntBakeryMarathon(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                            const ITmnt* active_tmnt);
  static bool ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, const ITmnt* active_tmnt);  // the old design

  // Windows that open by themselves. These answer whether one does.
  static bool CheckFullscreenDialog();
  static void HoldCheckFullscreenDialog(bool hold) { hold_check_fullscreen_dialog = hold; }
  template <class T>
  static bool TryWelcome(void (*open)(T&), bool welcome_only_for_newbie, EnumUIAttentionGroup attention) {
    T* const tmnt = G::self->tmnt_hub->FindAllowed<T>();
    return tmnt && TryWelcome(
                       *tmnt, [=] { open(*tmnt); }, welcome_only_for_newbie, attention);
  }
  // TryRemind opens the tournament's table once it has been loaded, or a welcome for a player who has not taken part
  // yet.
  template <class Window>
  static bool TryRemind(EnumUIAttentionGroup attention, void (*welcome)(typename Window::Tmnt&) = nullptr) {
    auto* const tmnt = G::self->tmnt_hub->FindAllowed<typename Window::Tmnt>();
    if (!tmnt) return false;
    const Action welcome_to_it = welcome ? Action([=] { welcome(*tmnt); }) : Action();
    return TryRemind(*tmnt, {OpenTable<Window>, IsShown<Window>}, attention, welcome_to_it);
  }
  static bool TryIncomingAnnouncement(EnumTmntType type);

  inline static bool hold_check_fullscreen_dialog = false;

 private:
  using Ratings = Poly<TmntRatings>;
  struct Table {
    void (*Open)(ITmnt& tmnt, const Ratings& ratings);
    bool (*IsShown)();
  };

  template <class Window>
  static void OpenTable(ITmnt& tmnt, const Ratings& ratings) {
    if (dynamic_cast<const typename Window::Ratings*>(ratings.get()))
      Window::OpenWithPreloadedRating(dynamic_cast<typename Window::Tmnt&>(tmnt), ratings);
  }
  template <class Window>
  static bool IsShown() {
    return UI::Exists<Window>();
  }
  static bool TryWelcome(const ITmnt& tmnt, const Action& open, bool welcome_only_for_newbie,
                         EnumUIAttentionGroup attention);
  static bool TryRemind(const ITmnt& tmnt, Table table, EnumUIAttentionGroup attention, const Action& welcome);
  static Task<void> OpenUIWithRatingPreloading(std::uint32_t tmnt_id, Table table);

  static bool CheckShowFullscreenDialog();
  static bool CheckWelcomes();
  static bool CheckRewards(TmntHub& hub);
  static bool CheckReminders();
  static bool TryFinishTmntRainbowRush(TmntHub& hub);
  static bool TryRemindIndividual(TmntHub& hub);
  static bool TryRemindIndividualWelcome();
  static bool TryRemindRainbowRush(TmntHub& hub);
  static bool ShowGoalCongrats(TmntHub& hub);
  static bool ShowCongratsIfNeccessary(TmntHub& hub, const TmntPlace& place, const TmntHub::MilestoneItems& rewards);
  static void AddWithoutCongrats(TmntHub& hub, const TmntPlace& place, const TmntHub::MilestoneItems& rewards);
  static bool ShowMilestoneCongrats(TmntHub& hub, const TmntPlace& place, const TmntHub::MilestoneItems& rewards);
  static bool ShowPlaceCongrats(TmntHub& hub, const TmntPlace& place, const TmntHub::MilestoneItems& rewards);
  static SettledItems Settle(const TmntHub& hub, const TmntPlace& place, std::uint32_t milestone_id,
                             std::vector<ItemAmount> sent);
  static void CorrectRewardsCondition(std::vector<ItemAmount>& rewards, const std::vector<ItemAmount>& origs);
  static void ShowConditionalRewardIfNecessary(std::uint32_t tmnt_id);
};

}  // namespace game
