/*
 * Works through a list of preloads with a limited number of workers that take entries from one
 * shared state. Each worker holds that state itself, so loading and counting go on when the
 * request object is gone.
 */
#include "assets/async_asset_preload_request.h"

#include <algorithm>
#include <utility>

namespace game {

AsyncAssetPreloadRequest::AsyncAssetPreloadRequest(std::vector<Assets::PreloadRequest> entries) {
  // Taken before the move, which empties the source.
  state->initial_count = entries.size();
  state->entries = std::move(entries);
}

std::vector<Assets::PreloadRequest> AsyncAssetPreloadRequest::OneOfEach(const std::vector<std::string>& prefabs) {
  std::vector<Assets::PreloadRequest> entries;
  for (const std::string& prefab : prefabs) entries.push_back({.prefab = prefab});
  return entries;
}

Task<void> AsyncAssetPreloadRequest::Run(std::shared_ptr<const CancelSource> cancel) {
  std::vector<Task<void>> workers;
  const std::size_t count = std::min(WORKERS_COUNT, state->initial_count);
  for (std::size_t i = 0; i < count; ++i) workers.push_back(Work(state, cancel));
  return All(std::move(workers));
}

Task<void> AsyncAssetPreloadRequest::Work(std::shared_ptr<State> state, std::shared_ptr<const CancelSource> cancel) {
  while (!state->entries.empty()) {
    // The entry is taken out before any wait, so no two workers load the same one.
    const Assets::PreloadRequest next = std::move(state->entries.back());
    state->entries.pop_back();
    if (cancel && cancel->IsCancelled()) co_return;
    ++state->loading;
    co_await Assets::PreloadAsync(next.prefab, next.type, next.amount).ToItsEnd();
    --state->loading;
  }
}

float AsyncAssetPreloadRequest::GetProgress() const {
  if (state->initial_count == 0) return 1;
  // Of 20 entries, 16 loading and 2 waiting leave 18 open, which gives 0.1. An entry counts only
  // when its load has ended.
  return 1 - float(state->loading + state->entries.size()) / float(state->initial_count);
}

}  // namespace game
