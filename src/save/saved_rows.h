// The part of a side activity in the save, with its fence: what can't be loaded keeps its rows as they were, over any
// number of saves, and loads them when its records are back.
#pragma once

#include <memory>

#include "common/side_activities.h"
#include "records/save/state.h"
#include "save/persistent.h"

namespace game {

// Copies the tables of the save that are named.
template <auto... Rows>
void CopyRows(const DataGame& from, DataGame& to) {
  ((to.*Rows = from.*Rows), ...);
}

// Names the tables that belong to one part of an entry.
template <auto... Rows, class Part>
SavedPart Saved(const Part& part) {
  return {&part, CopyRows<Rows...>};
}

class FencedPart final : public IPersistent {
 public:
  FencedPart(IPersistent& part, std::shared_ptr<SideActivity> activity, SavedPart saved)
      : part(part), activity(std::move(activity)), saved(saved) {}

  void Load(DataGame& state) override {
    saved.copy_rows(state, kept);  // first: loading may change the state
    activity->has_loaded &= activity->fence->Try("loading", [&] { part.Load(state); });
  }
  void Save(DataGame& state) override {
    const bool is_saved = activity->has_loaded && activity->fence->TryAnyway("saving", [&] { part.Save(state); });
    is_saved ? saved.copy_rows(state, kept) : saved.copy_rows(kept, state);
  }

 private:
  IPersistent& part;
  const std::shared_ptr<SideActivity> activity;
  const SavedPart saved;
  DataGame kept;  // the rows as they were last known to be whole
};

}  // namespace game
