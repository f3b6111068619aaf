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
#include <type_traits>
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
class UIQueue;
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

// SavedTable is one table of the save, as save/saved_rows.h describes it. Rows whose record is gone wait outside of the
// state: `part` moves them there before the entry loads, and `join` brings them back afterwards.
struct SavedTable {
  void (*copy)(const DataGame& from, DataGame& to);
  void (*part)(DataGame& state, DataGame& waiting) = nullptr;
  void (*join)(const DataGame& waiting, DataGame& state) = nullptr;
};
// SavedPart is what an entry loads and saves, with the tables that nobody else writes.
struct SavedPart {
  const void* part;
  std::vector<SavedTable> tables;
};

// LentBooster is a booster that every level has while an entry runs.
struct LentBooster {
  explicit operator bool() const { return id != 0; }

  std::uint32_t id = 0;                   // 0: the entry lends none now
  std::function<void()> offer = nullptr;  // opens the window where players get the booster
};

// OfferSpot is a place in another feature's window where an entry may sell something.
struct OfferSpot {
  enum class Window { MoreLives, LostLevel, LevelStart };

  Window window;
  engine::SceneObject& object;  // hidden until an entry shows its offer there
  std::function<void()> on_bought = nullptr;
  const M3GameSession* session = nullptr;  // the level that was lost; null in the other windows
};

// RestoreWorld tells when the decor that players have won is put back into the house.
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

// SideActivity is one entry. Its feature makes it, and leaves out each question to which it has no answer.
struct SideActivity {
  std::string name;  // tells the maker which entry has failed

  std::vector<SavedPart> saved;               // what the entry keeps in the player's save
  ILocalPersistentBase* on_device = nullptr;  // what it keeps on this device only
  bool needs_story = false;                   // `on_device` is read after the player's story has been chosen

  std::function<Task<bool>()> sync;                     // asks the servers, and says whether their answer was good
  bool syncs_at_start = true;                           // `sync` is also called while the game loads
  std::function<void(const SideActivityFrame&)> check;  // is called every frame at home

  // Levels
  std::function<LevelFollowers(const M3GameSession&)> followers;  // names, in their order, those who hear of this level
  bool follows_interrupted_levels = false;  // they also hear of a level that broke off, when the next start settles it
  // `warn_before_level` asks the player whether to play a level that would not count for the entry. It answers false if
  // there is nothing to ask, and the level begins.
  std::function<bool(const LevelSequence&, std::function<void()> play, std::function<void()> cancel)> warn_before_level;
  std::function<void(LevelStartWindow&)> show_cards;  // shows the entry's cards in the window before a level
  std::vector<WinCounter> win_counters;
  // `before_summary` keeps what a won level has brought. The player may leave the game from the summary on.
  std::function<void(const M3GameSession&)> before_summary;
  // `on_victory` and `on_loss` queue the windows that follow a level. Those of a lower `turn_after_level` come first.
  std::function<void(UIQueue&, M3GameSession&)> on_victory, on_loss;
  int turn_after_level = 100;
  bool is_in_rich_summary = false;  // the summary that shows rewards itself stands for `on_victory`

  // `bundles` tells which downloads the entry needs, and `bundles_of` under which activity the registry of downloads
  // keeps the answer.
  DLCActivity bundles_of{};
  std::function<std::shared_ptr<const ISideActivityDLCResolver>(const std::shared_ptr<const GlobalDLCDeps>&)> bundles;

  // At home
  std::function<bool()> check_fullscreen_dialog;  // opens a window if one is due, and says whether it did
  std::function<std::unique_ptr<IGameActivity>()> activity_at_home;  // makes one that runs when the house is quiet
  std::function<std::unique_ptr<BehaviorTreeNode>()> hud_reminder;   // makes a reminder that greets the player
  // `decor_monitor` makes what lets players change the entry's decor by a tap.
  std::function<std::unique_ptr<IReplacementMonitor>(std::function<void()> on_done)> decor_monitor;
  std::function<bool(RestoreWorld)> restore_world;  // puts won decor back, and says whether the world has changed
  bool* hold_fullscreen_dialog = nullptr;           // the flag that is set while other features have the screen
  // Competitive activities take turns at opening windows. `type` is the type of those that belong to the entry, and
  // `check_competitive_dialog` opens a window for one of them if that is due, and says whether it did.
  EnumActivityType type{};
  std::function<bool(ICompetitiveActivity&)> check_competitive_dialog;

  // Each of these makes what a record or reason asks for, and gives none if that isn't about the entry.
  std::function<std::shared_ptr<const IAnnouncementSubject>(const ConfAnnouncementSubject&)> announcement;
  std::function<std::unique_ptr<NotificationScheduler>(EnumLocalNotification, std::uint32_t delay)> notification;
  std::function<std::unique_ptr<Survey>(const ConfFeedbackSurvey&, const SurveyContext&)> survey;
  std::function<std::unique_ptr<GlobalQuestTaskGenerator>(const ConfGlobalQuestTaskPool&, GlobalQuestSystem&,
                                                          const ConfGlobalQuestTaskGeneratorRules&)>
      quest_tasks;
  IClubPresents* club_presents = nullptr;  // what buyers in this entry give to their clubs

  // What the entry adds to other features' windows
  // `show_offer` puts an offer into the spot, or answers null. The window keeps the answer for as long as the offer
  // should listen for purchases.
  std::function<std::shared_ptr<void>(const OfferSpot&)> show_offer;
  std::function<LentBooster()> lent_booster;
  std::function<std::optional<bool>()> gold_frame;  // says whether this player's picture has one; none: nobody's has
  // Offers to update the game that have this type are shown only while `waits_for_update` is true: when the player has
  // finished all that this version has of the entry.
  std::int32_t update_offer_type = -1;
  std::function<bool()> waits_for_update;

  // The list itself keeps the fields below.
  std::shared_ptr<Fence> fence = nullptr;
  bool has_loaded = true;       // false: the entry is left out until the next start, and its rows stay as they were
  bool has_read_device = true;  // false: `on_device` isn't written until the servers have given a good answer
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
  void BeforeSummary(const M3GameSession& session);
  void QueueVictory(UIQueue& queue, M3GameSession& session, bool is_rich_summary);
  void QueueLoss(UIQueue& queue, M3GameSession& session);
  WinCounter::Item FirstWon(WinCounter::Kind kind, const M3GameSession& session);
  // Show lets a level's window show its part about an entry, behind the entry's fence: a failure costs that part.
  static void Show(std::string_view entry, const std::function<void()>& show);
  template <class Work>  // Ask is Show for a part that also answers. One that fails has nothing to say.
  static auto Ask(std::string_view entry, const Work& work) {
    std::invoke_result_t<Work> answer{};
    Show(entry, [&] { answer = work(); });
    return answer;
  }

  static const List& OfGame();  // the entries of the running game; tools have none

  // FirstAnswer asks the entries of the game a question, in their order, until one answers it. AllAnswers asks them
  // all. An entry that fails is left out, and the maker hears at which `step`.
  template <class Answer, class... Params>
  static Answer FirstAnswer(std::function<Answer(Params...)> SideActivity::*question, const char* step,
                            const std::type_identity_t<Params>&... args) {
    Answer answer{};
    for (const auto& activity : OfGame())
      if (const auto& ask = (*activity).*question; ask && !answer)
        activity->fence->Try(step, [&] { answer = ask(args...); });
    return answer;
  }
  template <class Answer, class... Params>
  static std::vector<Answer> AllAnswers(std::function<Answer(Params...)> SideActivity::*question, const char* step,
                                        const std::type_identity_t<Params>&... args) {
    std::vector<Answer> answers;
    for (const auto& activity : OfGame())
      if (const auto& ask = (*activity).*question) activity->fence->Try(step, [&] { answers.push_back(ask(args...)); });
    return answers;
  }

  // The functions below answer for all entries of the game.
  static bool Restore(RestoreWorld when);                         // whether the world has changed
  static std::shared_ptr<void> ShowOffer(const OfferSpot& spot);  // the first that an entry has; or null
  static LentBooster FindLentBooster();
  static std::optional<bool> GoldFrame();

  struct Owned {
    std::shared_ptr<SideActivity> activity;  // none: the part belongs to nobody here
    SavedPart saved;
  };
  Owned FindOwner(const void* part) const;

 private:
  static Task<void> Sync(std::shared_ptr<SideActivity> activity);
  List ByTurnAfterLevel() const;
  friend struct SideActivityFrame;

  List list;
};

}  // namespace game
