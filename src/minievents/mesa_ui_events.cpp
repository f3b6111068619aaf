/*
 * Holds what mini-events want shown as one ordered list of shared events, and tells listeners
 * through OnNewEvent when one is added or inserted. An event gets its id on entering, waits until
 * Complete removes it by that id, and can be picked out by mini-event or kind in between. Save
 * writes the list as plain rows; Load turns rows back into typed events through a table of
 * factories and drops those that an earlier ending has made pointless. Listeners with a list of
 * their own use Enqueue to mirror an insertion.
 */
#include "minievents/mesa_ui_events.h"

#include <algorithm>

#include "core/log.h"
#include "core/text/format.h"
#include "minievents/mesa_base.h"
#include "records/save/state.h"

namespace game {
namespace {

template <class T>
struct TypeRow {
  static constexpr EnumMesaUIEvent type = T::TYPE;
  static std::shared_ptr<MesaUIEvent> Make() { return std::make_shared<T>(); }
};

struct Row {
  EnumMesaUIEvent type;
  std::shared_ptr<MesaUIEvent> (*make)();
};

template <class... T>
constexpr std::array<Row, sizeof...(T)> RowsOf() {
  return {Row{TypeRow<T>::type, TypeRow<T>::Make}...};
}

// A kind that is not listed here can't be made by CreateEvent, so Load would log its saved rows
// and leave them out.
constexpr auto types =
    RowsOf<MesaUIEventStarted, MesaUIEventFinished, MesaUIEventProgressChanged, MesaUIEventMilestoneReached,
           MesaUIEventTutorial, MesaUIEventRemindRestart, MesaUIEventApplyCumulativeRewards, MesaUIEventStepFailed,
           MesaUIEventRewardUnlocked, MesaUIEventDummyReward, MesaUIEventRewardLocked, MesaUIEventM3LivesChanged,
           MesaUIEventM3RewardIntroMain, MesaUIEventM3RewardIntroLevelDesc, MesaUIEventCompletedM3Level>();

std::string NameOfKind(EnumMesaUIEvent type) {
  const EnumItem* item = TableOf(type).find(std::int32_t(type));
  return item ? std::string(item->name) : std::to_string(std::int32_t(type));
}

}  // namespace

// Defined here because the header has only a forward declaration of MesaBase, while its event
// constructors need the id.
std::uint32_t IdOf(const MesaBase& mesa) {
  return mesa.id;
}

std::shared_ptr<MesaUIEvent> MesaUIEvent::CreateEvent(EnumMesaUIEvent event_type) {
  const auto row = std::ranges::find(types, event_type, &Row::type);
  return row == types.end() ? nullptr : row->make();
}

// The id is set before listeners hear of the event. While the queue is disabled the event is
// dropped and uses up no id.
void MesaUIEventQueue::Add(EventPtr uie) {
  if (!enabled) return;
  uie->id = ids.NextId();
  events.push_back(uie);
  OnNewEvent(uie, nullptr);
}

// The index may be at most the queue's size. With A, B, C queued and index 1, the newcomer, B and
// C get fresh ids in that order, while A keeps its own.
void MesaUIEventQueue::Insert(std::size_t index, EventPtr uie) {
  if (!enabled) return;
  const EventPtr before = events.empty() ? nullptr : events.back();
  const auto place = events.insert(events.begin() + std::ptrdiff_t(index), uie);
  // Ids rise along the queue: by these the servers sort it.
  for (auto renumbered = place; renumbered != events.end(); ++renumbered) (*renumbered)->id = ids.NextId();
  OnNewEvent(uie, before.get());
}

// Merging keeps the queued event's arg1 and id and tells no listener: a change from 3 to 2
// followed by one from 2 to 1 is replayed as 3 to 1.
void MesaUIEventQueue::AddStacking(EventPtr uie) {
  if (!enabled) return;
  if (!events.empty() && events.back()->type == uie->type)
    events.back()->arg2 = uie->arg2;
  else
    Add(std::move(uie));
}

// The id is copied into the lambda because uie may be owned by the very entry that is erased.
void MesaUIEventQueue::Complete(const MesaUIEvent& uie) {
  std::erase_if(events, [id = uie.id](const EventPtr& queued) { return queued->id == id; });
}

bool MesaUIEventQueue::HasType(const Types& types, EnumMesaUIEvent t) {
  return std::ranges::find(types, t) != types.end();
}

// The result shares the events but is a list of its own, so a caller can complete events while
// walking through it.
MesaUIEventQueue::Events MesaUIEventQueue::SelectAll(const MesaBase* mesa, const Types* types) const {
  Events found;
  std::ranges::copy_if(events, std::back_inserter(found), [&](const EventPtr& uie) {
    return (!mesa || uie->mesa_id == mesa->id) && (!types || HasType(*types, uie->type));
  });
  return found;
}

void MesaUIEventQueue::RemoveAllRelated(const MesaBase& mesa) {
  std::erase_if(events, [&](const EventPtr& uie) {
    return uie->mesa_id == mesa.id && uie->type != EnumMesaUIEvent::RemindRestart;
  });
}

void MesaUIEventQueue::RemoveAllRelated(const MesaBase& mesa, EnumMesaUIEvent type) {
  std::erase_if(events, [&](const EventPtr& uie) { return uie->mesa_id == mesa.id && uie->type == type; });
}

// Compares addresses, not ids: a copy with the same id doesn't count.
bool MesaUIEventQueue::IsValidEvent(const MesaUIEvent& uie) const {
  return std::ranges::any_of(events, [&](const EventPtr& queued) { return queued.get() == &uie; });
}

void MesaUIEventQueue::Save(DataGame& data_game) const {
  data_game.mesa_ui_events.clear();
  for (const EventPtr& uie : events) {
    DataMesaUIEvent row;
    row.id = uie->id;
    row.mesa_id = uie->mesa_id;
    row.event_type = uie->type;
    row.arg1 = uie->arg1;
    row.arg2 = uie->arg2;
    data_game.mesa_ui_events.push_back(row);
  }
}

// Load keeps a single ending of each mini-event, and a single offer to play again.
void MesaUIEventQueue::Load(const DataGame& data_game) {
  // Loaded events keep their saved ids and go in without OnNewEvent.
  events.clear();
  for (const DataMesaUIEvent& row : data_game.mesa_ui_events) {
    const EventPtr uie = MesaUIEvent::CreateEvent(row.event_type);
    if (!uie) {
      Log::Error(Format("Unsupported MESA UI event type {0}", {NameOfKind(row.event_type)}));
      continue;
    }
    uie->id = row.id;
    uie->mesa_id = row.mesa_id;
    uie->arg1 = row.arg1;
    uie->arg2 = row.arg2;
    ids.Recognize(row.id);
    // Whatever follows an ending of the same mini-event is dropped, not just a second ending. An
    // offer to play again is compared with other offers alone, so it survives behind an ending.
    const bool is_outdated = std::ranges::any_of(events, [&](const EventPtr& queued) {
      return uie->type == EnumMesaUIEvent::RemindRestart
                 ? queued->type == uie->type
                 : queued->type == EnumMesaUIEvent::Finished && queued->mesa_id == uie->mesa_id;
    });
    if (!is_outdated) events.push_back(uie);
  }
}

// With a null before_uie nothing matches, and the event goes to the end.
bool Enqueue(MesaUIEventQueue::Events& list, const MesaUIEventQueue::EventPtr& uie, const MesaUIEvent* before_uie) {
  const auto place = std::ranges::find_if(
      list, [&](const MesaUIEventQueue::EventPtr& waiting) { return before_uie && waiting->id == before_uie->id; });
  // Must be worked out before the insertion, which invalidates the iterator.
  const bool is_before = place != list.end();
  list.insert(place, uie);
  return is_before;
}

}  // namespace game
