/*
 * Holds the entries of one list and puts to each the questions for which it has a callback,
 * running the callbacks behind the entry's own fence so that a failure stays with that entry. Add
 * comes first, since it makes the fence that the other methods use. Check asks healthy entries
 * every frame and only syncs those that are out; a good answer in Sync lets them in again. The
 * flags has_loaded and has_read_device link loading, syncing and saving, so that data which could
 * not be read isn't overwritten. The static questions reach the list through G::self and do
 * without entries if there is no game.
 */
#include "common/side_activities.h"

#include <algorithm>

#include "common/g.h"
#include "engine/base/error.h"

namespace game {
namespace {

constexpr double SECONDS_TO_LET_IN = 30;  // between the questions whether what has failed can go on

}  // namespace

// The interval is measured with the entry's single last_check, which Passed uses too, so calls
// with different intervals share one clock. The sync runs on by itself; the frame doesn't wait for
// it.
void SideActivityFrame::SyncEvery(double seconds) const {
  if (Passed(seconds)) SideActivities::Sync(activity).Forget();
}

void SideActivities::Add(SideActivity activity) {
  // The fence takes its name from the entry, so the name must be set before Add. A fence that the
  // caller has put in is replaced.
  activity.fence = std::make_shared<Fence>(activity.name);
  list.push_back(std::make_shared<SideActivity>(std::move(activity)));
}

// Each call handles one half of the entries: those whose needs_story equals with_story. Both
// halves need a call of their own.
void SideActivities::LoadFromDevice(bool with_story, const std::function<void(ILocalPersistentBase&)>& load) {
  for (const auto& activity : list) {
    if (!activity->on_device || activity->needs_story != with_story) continue;
    // A failed read leaves false here, and SaveToDevice then skips the entry, so what is stored on
    // the device survives until a good sync.
    activity->has_read_device = activity->fence->Try("loading", [&] { load(*activity->on_device); });
  }
}

void SideActivities::SaveToDevice(const std::function<void(ILocalPersistentBase&)>& save) {
  for (const auto& activity : list)
    if (activity->on_device && activity->has_loaded && activity->has_read_device)
      activity->fence->TryAnyway("saving", [&] { save(*activity->on_device); });
}

// Sync catches what an entry's sync throws, so one failure doesn't end the wait for the others.
Task<void> SideActivities::SyncAtStart() {
  std::vector<Task<void>> syncs;
  for (const auto& activity : list)
    if (activity->sync && activity->syncs_at_start) syncs.push_back(Sync(activity));
  return All(std::move(syncs));
}

// A good answer lets in an entry that has failed before. What could not load waits for the next start.
Task<void> SideActivities::Sync(std::shared_ptr<SideActivity> activity) {
  // The entry's rows were left as they are, so an answer from the servers must not be worked into
  // a state that never loaded.
  if (!activity->has_loaded) co_return;
  const std::shared_ptr<Fence> fence = activity->fence;
  Task<bool> sync;
  // Making the task may throw before there is anything to await, so this step has a guard of its
  // own. The try block below covers the waiting, which can't be done inside the lambda.
  if (!fence->TryAnyway("a sync", [&] { sync = activity->sync(); })) co_return;
  try {
    // A bad answer is no failure: the fence and has_read_device stay as they were.
    if (!co_await sync.ToItsEnd()) co_return;
    fence->LetIn();
    // The servers' answer makes up for a failed read, so SaveToDevice may write this entry again.
    activity->has_read_device = true;
  } catch (...) {
    fence->Catch(std::current_exception(), "a sync");
  }
}

void SideActivities::Check(double real_time, bool is_online) {
  for (const auto& activity : list) {
    // The frame refers to the list's own pointer, so a check must not keep the frame after it
    // returns.
    const SideActivityFrame frame{activity, real_time, is_online};
    // An entry that is out gets no check. Its way back is a good sync, tried here only while
    // online; without a sync callback, nothing in this loop lets it in.
    if (activity->fence->IsOut()) {
      if (activity->sync && is_online) frame.SyncEvery(SECONDS_TO_LET_IN);
    } else if (activity->check) {
      activity->fence->Try("a frame", [&] { activity->check(frame); });
    }
  }
}

// The order of the list decides who may open a window, and the first that does ends the round, so
// that two don't open in one call.
bool SideActivities::CheckFullscreenDialogs() {
  bool is_shown = false;
  for (const auto& activity : list) {
    if (!activity->check_fullscreen_dialog) continue;
    // If the question throws, is_shown keeps its false and the next entry is asked.
    activity->fence->Try("a window at home", [&] { is_shown = activity->check_fullscreen_dialog(); });
    if (is_shown) return true;
  }
  return false;
}

bool SideActivities::CheckDialogOf(EnumActivityType type, ICompetitiveActivity& activity) {
  const auto found = std::ranges::find_if(list, [type](const auto& entry) { return entry->type == type; });
  // This is thrown outside of any fence and reaches the caller: a type without an entry is a
  // mistake in the list, not a failure of one entry.
  if (found == list.end()) throw Error("No entry of the side activities has the type " + std::to_string(int(type)));
  bool is_shown = false;
  (*found)->fence->Try("a window at home", [&] { is_shown = (*found)->check_competitive_dialog(activity); });
  return is_shown;
}

bool SideActivities::WarnBeforeLevel(const LevelSequence& levels, const std::function<void()>& play,
                                     const std::function<void()>& cancel) {
  // Once one entry has asked the player, the rest are passed over, because play or cancel now
  // settles how things go on. An entry that throws counts as not having asked.
  bool has_warned = false;
  for (const auto& activity : list)
    if (activity->warn_before_level && !has_warned)
      activity->fence->Try("a warning", [&] { has_warned = activity->warn_before_level(levels, play, cancel); });
  return has_warned;
}

void SideActivities::ShowCards(LevelStartWindow& window) {
  for (const auto& activity : list)
    if (activity->show_cards) activity->fence->TryAnyway("a level's windows", [&] { activity->show_cards(window); });
}

void SideActivities::BeforeSummary(const M3GameSession& session) {
  for (const auto& activity : list)
    if (activity->before_summary)
      activity->fence->TryAnyway("a level's windows", [&] { activity->before_summary(session); });
}

// Sorts a copy, so the other questions keep the order of Add. The sort is stable: with turns 100,
// 20 and 100, the second entry comes first and the other two keep their order.
SideActivities::List SideActivities::ByTurnAfterLevel() const {
  List sorted = list;
  std::ranges::stable_sort(sorted, {}, [](const auto& activity) { return activity->turn_after_level; });
  return sorted;
}

void SideActivities::QueueVictory(UIQueue& queue, M3GameSession& session, bool is_rich_summary) {
  for (const auto& activity : ByTurnAfterLevel())
    if (activity->on_victory && !(is_rich_summary && activity->is_in_rich_summary))
      activity->fence->TryAnyway("a level's windows", [&] { activity->on_victory(queue, session); });
}

void SideActivities::QueueLoss(UIQueue& queue, M3GameSession& session) {
  for (const auto& activity : ByTurnAfterLevel())
    if (activity->on_loss) activity->fence->TryAnyway("a level's windows", [&] { activity->on_loss(queue, session); });
}

// An empty item doesn't take the place: if the first counter of a kind answers with amount 0 and
// the next with 3, the second is returned. After that no counter is called.
WinCounter::Item SideActivities::FirstWon(WinCounter::Kind kind, const M3GameSession& session) {
  WinCounter::Item item;
  for (const auto& activity : list)
    for (const WinCounter& counter : activity->win_counters)
      if (counter.kind == kind && item.is_empty())
        activity->fence->TryAnyway("a level's windows", [&] { item = counter.won(session); });
  return item;
}

void SideActivities::Show(std::string_view entry, const std::function<void()>& show) {
  const SideActivities* const all = G::self ? G::self->side_activities.Get() : nullptr;
  // Without a game there is no fence, so the work runs bare and its exceptions reach the caller.
  if (!all) return show();
  for (const auto& activity : all->list)
    if (activity->name == entry) return void(activity->fence->TryAnyway("a level's windows", show));
  throw Error("No entry of the side activities is called " + std::string(entry));
}

const SideActivities::List& SideActivities::OfGame() {
  // Static, because the function returns a reference that must outlive the call.
  static const List none;
  const SideActivities* const all = G::self ? G::self->side_activities.Get() : nullptr;
  return all ? all->list : none;
}

// Every entry with the callback is called, even after one has reported a change. One that throws
// leaves the result of the earlier ones as it was.
bool SideActivities::Restore(RestoreWorld when) {
  bool has_changed = false;
  for (const auto& activity : OfGame())
    if (activity->restore_world)
      activity->fence->Try("the house", [&] { has_changed |= activity->restore_world(when); });
  return has_changed;
}

std::shared_ptr<void> SideActivities::ShowOffer(const OfferSpot& spot) {
  return FirstAnswer(&SideActivity::show_offer, "an offer", spot);
}

LentBooster SideActivities::FindLentBooster() {
  return FirstAnswer(&SideActivity::lent_booster, "a level");
}

// FirstAnswer stops at the first optional that holds a value, so an entry that answers false
// settles the question just as one that answers true.
std::optional<bool> SideActivities::GoldFrame() {
  return FirstAnswer(&SideActivity::gold_frame, "a picture");
}

// Parts are compared by address, so the caller must pass the same object that the entry lists in
// saved. If none matches, the activity in the answer is null.
SideActivities::Owned SideActivities::FindOwner(const void* part) const {
  for (const auto& activity : list)
    for (const SavedPart& saved : activity->saved)
      if (saved.part == part) return {activity, saved};
  return {};
}

SideActivities::List SideActivities::ThoseWhoFollowInterruptedLevels() const {
  List found;
  for (const auto& activity : list)
    if (activity->follows_interrupted_levels) found.push_back(activity);
  return found;
}

}  // namespace game
