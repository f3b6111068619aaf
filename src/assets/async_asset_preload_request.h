// AsyncAssetPreloadRequest loads a list of assets ahead of their use, several at a time, and tells loading screens how
// far it is. What began goes on without the request object.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

#include "assets/assets.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class AsyncAssetPreloadRequest {
 public:
  static constexpr std::size_t WORKERS_COUNT = 16;  // so many load at once

  explicit AsyncAssetPreloadRequest(std::vector<Assets::PreloadRequest> entries);
  explicit AsyncAssetPreloadRequest(const std::vector<std::string>& prefabs)
      : AsyncAssetPreloadRequest(OneOfEach(prefabs)) {}
  static std::vector<Assets::PreloadRequest> OneOfEach(const std::vector<std::string>& prefabs);

  // Run goes from the end of the list to its front. Cancelled, it still ends what it has begun.
  Task<void> Run(std::shared_ptr<const CancelSource> cancel = nullptr);
  float GetProgress() const;  // 0 to 1

 private:
  struct State {
    std::vector<Assets::PreloadRequest> entries;  // those that wait
    std::size_t initial_count = 0;
    std::size_t loading = 0;
  };
  static Task<void> Work(std::shared_ptr<State> state, std::shared_ptr<const CancelSource> cancel);

  std::shared_ptr<State> state = std::make_shared<State>();
};

}  // namespace game
