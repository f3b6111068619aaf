/*
 * Keeps the progress of events by id, made at the first request or from the save, and picks each
 * source by the class name in the shop's record. An event's type leads to its record, that to its
 * shop, and the shop to a row of the table; a gap on this way makes CreateConf return null.
 * Loading then puts the saved row aside to write it back unchanged, while a request for a live
 * event falls back on the debug source. Load clears the list, so references taken before it must
 * not be used after it.
 */
#include "events/progress/gvnt_progress_tracker.h"

#include <algorithm>
#include <map>

#include "core/log.h"
#include "core/text/format.h"
#include "events/i_gvnt.h"
#include "events/ui/gvnt_helper.h"
#include "records/enum_names.h"
#include "records/events/base.h"
#include "records/net/gvnt_info.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {
namespace {

template <class Source>
std::unique_ptr<IGvntProgressConf> MakeSource(Configs& configs, const ConfGvntDecorShop& shop, IInventory& inventory) {
  return std::make_unique<Source>(configs, shop, inventory);
}

struct ProgressSource {
  std::string_view class_name;
  std::unique_ptr<IGvntProgressConf> (*make)(Configs&, const ConfGvntDecorShop&, IInventory&);
};
// The names are compared as text with those in the shop records, so renaming a class must not
// change its string here, or its shops would find no source.
constexpr ProgressSource SOURCES[] = {
    {"GvntProgressDecorShop", MakeSource<GvntProgressDecorShop>},
    {"GvntProgressCurrency", MakeSource<GvntProgressCurrency>},
    {"GvntProgressExchange", MakeSource<GvntProgressExchange>},
    {"GvntProgressConfDebug",
     [](Configs&, const ConfGvntDecorShop&, IInventory&) -> std::unique_ptr<IGvntProgressConf> {
       return std::make_unique<GvntProgressConfDebug>();
     }},
};

}  // namespace

GvntProgress& GvntProgressTracker::GetProgress(const IGvnt& gvnt) {
  const GvntInfo& info = gvnt.Info();
  if (GvntProgress* const known = GetProgress(info.id)) return *known;
  auto source = CreateConf(info.type);
  if (!source) source = std::make_unique<GvntProgressConfDebug>();
  // Adding at the end of a deque leaves references to its elements valid, so a caller may hold one
  // progress while others are made. A vector would break this.
  return progresses.emplace_back(std::move(source), info.id, info.type);
}

GvntProgress* GvntProgressTracker::GetProgress(std::uint32_t id) {
  const auto found = std::ranges::find(progresses, id, &GvntProgress::gvnt_id);
  return found == progresses.end() ? nullptr : &*found;
}

std::vector<const GvntProgress*> GvntProgressTracker::GetUnended() const {
  std::map<EnumGvntType, const GvntProgress*> last;
  for (const GvntProgress& its : progresses) {
    // `known` refers to the map's own slot, so assigning it stores the choice. A new slot is null,
    // which lets the first progress of a type in; on equal start times the later one in the list
    // wins.
    const GvntProgress*& known = last[its.type];
    if (!known || its.GetStartTime() >= known->GetStartTime()) known = &its;
  }
  // The filter comes after the choice: when the last event of a type is finished, an older
  // unfinished one of that type is not brought up in its place.
  std::vector<const GvntProgress*> unended;
  for (const auto& [type, its] : last)
    if (its->HasBeenStarted() && its->HasSeenIntro() && !its->HasBeenFinished()) unended.push_back(its);
  return unended;
}

std::int32_t GvntProgressTracker::GetAmountUsedGvnt() const {
  return std::int32_t(std::ranges::count_if(progresses, [](const GvntProgress& progress) {
    return progress.HasBeenStarted() || progress.HasBeenFinished() || progress.HasSeenIntro();
  }));
}

std::unique_ptr<IGvntProgressConf> GvntProgressTracker::CreateConf(EnumGvntType type) const {
  const ConfGvntBase* const gvnt = UIGvntHelper::GetGvntConfByType(type, configs);
  const auto* const shop = gvnt ? configs.Find<ConfGvntDecorShop>(gvnt->rewards) : nullptr;
  // A missing shop and an unknown class name both end at std::end, so the one check below also
  // guards the dereference of `shop`.
  const auto source = shop ? std::ranges::find(SOURCES, shop->gvnt_progress_class_name, &ProgressSource::class_name)
                           : std::end(SOURCES);
  if (source != std::end(SOURCES)) return source->make(configs, *shop, inventory);
  Log::Error(
      Format("Unknown GVNT type {0}, can't create progress conf!", {ToEnumName<EnumGvntType>(std::int32_t(type))}));
  return nullptr;
}

void GvntProgressTracker::Load(DataGame& state) {
  progresses.clear();
  unreadable.clear();
  for (const DataGvntProgression& row : state.gvnt_progress) {
    if (auto source = CreateConf(row.gvnt_type)) {
      progresses.emplace_back(std::move(source), row);
      continue;
    }
    Log::Error(Format("Skipping progress loading for GVNT id {0}", {row.gvnt_id}));
    unreadable.push_back(row);
  }
}

void GvntProgressTracker::Save(DataGame& state) {
  state.gvnt_progress.clear();
  for (const GvntProgress& progress : progresses) state.gvnt_progress.push_back(progress.Save());
  // If the event was asked for after loading, a progress with this id has been written above. The
  // old row then gives way, so that the id isn't saved twice.
  for (const DataGvntProgression& row : unreadable)
    if (!GetProgress(row.gvnt_id)) state.gvnt_progress.push_back(row);
}

}  // namespace game
