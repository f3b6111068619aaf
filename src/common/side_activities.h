// SideActivities is the list of what runs beside the story: competitions, live events, mini-events, offers, quests and
// the like. Loading, saving, the frame, a level and the house walk it, and ask each entry the same few questions.
//
// Each entry stands behind a fence: one that fails is left out, and the others go on. docs/side_activities.md tells how
// an entry is added, and what a failure costs.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/fence.h"
#include "core/time/time_utils.h"

namespace engine {
class SceneObject;
}

namespace game {

class BehaviorTreeNode;
class GlobalDLCDeps;
class GlobalQuestSystem;
class GlobalQuestTaskGenerator;
class IAnnouncementSubject;
class IClubPresents;
class ICompetitiveActivity;
class IGameActivity;
class ILocalPersistentBase;
class IM3MetaAttachment;
class IReplacementMonitor;
class ISideActivityDLCResolver;
class LevelSequence;
class LevelStartWindow;
class M3GameSession;
class NotificationScheduler;
class Survey;
struct ConfAnnouncementSubject;
struct ConfFeedbackSurvey;
struct ConfGlobalQuestTaskGeneratorRules;
struct ConfGlobalQuestTaskPool;
struct DataGame;
enum class DLCActivity : std::int32_t;
enum class EnumActivityType : std::int32_t;
enum class EnumLocalNotification : std::int32_t;
struct SideActivityFrame;
struct SurveyContext;

using LevelFollowers = std::vector<IM3MetaAttachment*>;

// SavedPart is one part of the save that belongs to an entry, with the tables that are its own (save/saved_rows.h).
struct SavedTable {
  void (*copy)(const DataGame& from, DataGame& to);
  void (*part)(DataGame& state, DataGame& waiting) = nullptr;        // takes the rows apart whose record is gone,
  void (*join)(const DataGame& waiting, DataGame& state) = nullptr;  // and puts them back
};
struct SavedPart {
  const void* part;
  std::vector<SavedTable> tables;
};

// LentBooster is a booster that every level has while an entry runs.
struct LentBooster {
  std::uint32_t id = 0;                   // 0: none
  std::function<void()> offer = nullptr;  // opens where players get it
};

// OfferSpot is a place that a window of others keeps for what an entry sells.
struct OfferSpot {
  enum class Window { MoreLives, LostLevel, LevelStart };

  Window window;
  engine::SceneObject& object;
  std::function<void()> on_bought = nullptr;
  const M3GameSession* session = nullptr;  // the level, where there is one
};

// RestoreWorld tells when what players have won in the house is put back into it.
enum class RestoreWorld { AfterUpdate, Now, AtNextStart };

// WinCounter is one of the small counters beside a won level's coins. The victory window has a place for each kind, and
// the first entry that has won something of it gets the place.
struct WinCounter {
  enum class Kind { Race, LiveEvent, Season, Tournament };
  struct Item {
    bool is_empty() const { return icon.empty() || amount == 0; }

    std::string icon;
    std::uint32_t amount = 0;
  };

  Kind kind;
  Item (*won)(const M3GameSession&);
};

// SideActivity is one entry. Its feature makes it, and leaves out what it has no answer to.
struct SideActivity {
  std::string name;  // by which the maker hears of it

  std::vector<SavedPart> saved;
  ILocalPersistentBase* on_device = nullptr;  // what it keeps on this device, beside the save
  bool needs_story = false;                   // reads that only when the story is known

  std::function<Task<bool>()> sync;  // asks the servers, and says whether it got a good answer
  bool syncs_at_start = true;
  std::function<void(const SideActivityFrame&)> check;  // every frame at home

  std::function<LevelFollowers(const M3GameSession&)> followers;  // who follows this level, in their order
  bool follows_interrupted_levels = false;                        // also one that is settled at the next start

  // `warn_before_level` asks the player whether to play a level that would not count for the entry. False: it may
  // begin.
  std::function<bool(const LevelSequence&, std::function<void()> play, std::function<void()> cancel)> warn_before_level;
  std::function<void(LevelStartWindow&)> show_cards;  // those of the window before a level
  std::vector<WinCounter> win_counters;

  // `bundles_of` and `bundles` tell which bundles the entry needs. The registry knows those of events, offers and the
  // like.
  DLCActivity bundles_of{};
  std::function<std::shared_ptr<const ISideActivityDLCResolver>(const std::shared_ptr<const GlobalDLCDeps>&)> bundles;

  std::function<bool()> check_fullscreen_dialog;  // opens what it wants to show at home, and says whether it does
  std::function<std::unique_ptr<IGameActivity>()> activity_at_home;  // has its turn when the house is quiet
  std::function<std::unique_ptr<BehaviorTreeNode>()> hud_reminder;   // one of those that greet the player at home
  std::function<std::unique_ptr<IReplacementMonitor>(std::function<void()> on_done)> decor_monitor;
  std::function<bool(RestoreWorld)> restore_world;                      // says whether the world has changed
  bool* hold_fullscreen_dialog = nullptr;                               // set while others have the screen
  EnumActivityType type{};                                              // of what it adds to the competitive activities
  std::function<bool(ICompetitiveActivity&)> check_competitive_dialog;  // opens what one of those wants to show

  // The entry's rows in lists of others; each function gives none where the record or reason isn't about the entry.
  std::function<std::shared_ptr<const IAnnouncementSubject>(const ConfAnnouncementSubject&)> announcement;
  std::function<std::unique_ptr<NotificationScheduler>(EnumLocalNotification, std::uint32_t delay)> notification;
  std::function<std::unique_ptr<Survey>(const ConfFeedbackSurvey&, const SurveyContext&)> survey;
  std::function<std::unique_ptr<GlobalQuestTaskGenerator>(const ConfGlobalQuestTaskPool&, GlobalQuestSystem&,
                                                          const ConfGlobalQuestTaskGeneratorRules&)>
      quest_tasks;
  std::shared_ptr<IClubPresents> club_presents;

  // What the entry brings to windows of others. An offer listens as long as its answer is kept.
  std::function<std::shared_ptr<void>(const OfferSpot&)> show_offer;
  std::function<LentBooster()> lent_booster;
  std::function<std::optional<bool>()> gold_frame;  // whether this player's picture has one; none: nobody's has
  std::int32_t update_offer_type = -1;              // of offers to update the game for what comes next,
  std::function<bool()> waits_for_update;           // once this version has no more of it

  // The list itself keeps the fields below.
  std::shared_ptr<Fence> fence = nullptr;
  bool has_loaded = true;       // else it is out until the next start, and its rows stay as they were
  bool has_read_device = true;  // else that stays as it was until the servers have told all anew
  TimeIntervalFlag last_check{0};
};

// SideActivityFrame is a frame at home, as one entry sees it.
struct SideActivityFrame {
  bool Passed(double seconds) const { return activity->last_check.Passed(real_time, seconds); }
  void SyncEvery(double seconds) const;

  const std::shared_ptr<SideActivity>& activity;
  double real_time;
  bool is_online;
};

class SideActivities {
 public:
  SideActivities() { Fence::ForgetReports(); }

  using List = std::vector<std::shared_ptr<SideActivity>>;

  void Add(SideActivity activity);  // to the end: it is asked after all others
  const List& Entries() const { return list; }

  void LoadFromDevice(bool with_story, const std::function<void(ILocalPersistentBase&)>& load);
  void SaveToDevice(const std::function<void(ILocalPersistentBase&)>& save);
  Task<void> SyncAtStart();                      // all at once
  void Check(double real_time, bool is_online);  // every frame at home
  List ThoseWhoFollowInterruptedLevels() const;

  // Both checks tell whether an entry has taken the screen.
  bool CheckFullscreenDialogs();
  bool CheckDialogOf(EnumActivityType type, ICompetitiveActivity& activity);

  // A level asks these of all entries.
  bool WarnBeforeLevel(const LevelSequence& levels, const std::function<void()>& play,
                       const std::function<void()>& cancel);
  void ShowCards(LevelStartWindow& window);
  WinCounter::Item FirstWon(WinCounter::Kind kind, const M3GameSession& session);
  // Show is for what a level's windows show of an entry: a failure costs that part of them.
  static void Show(std::string_view entry, const std::function<void()>& show);

  static const List& OfGame();  // none without a game

  // The functions below answer for all entries of the game.
  static bool Restore(RestoreWorld when);                         // whether the world has changed
  static std::shared_ptr<void> ShowOffer(const OfferSpot& spot);  // the first; or none
  static LentBooster FindLentBooster();
  static std::optional<bool> GoldFrame();

  struct Owned {
    std::shared_ptr<SideActivity> activity;  // none: the part belongs to nobody here
    SavedPart saved;
  };
  Owned FindOwner(const void* part) const;

 private:
  static Task<void> Sync(std::shared_ptr<SideActivity> activity);
  friend struct SideActivityFrame;

  List list;
};

}  // namespace game
