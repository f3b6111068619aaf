// Listeners are what a control calls when it is used. They can be copied with the control and swapped as a
// whole:
//
//   auto kept = std::exchange(toggle.on_changed, {});  // silent while it is set
//
// Authored ones come from a layout and stay when those added in code are removed.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

template <class... Args>
class Listeners {
 public:
  using Listener = std::function<void(Args...)>;

  int Add(Listener listener) { return Add(std::move(listener), false); }
  int AddAuthored(Listener listener) { return Add(std::move(listener), true); }
  void Remove(int id) {
    std::erase_if(entries_, [id](const Entry& entry) { return entry.id == id; });
  }
  void RemoveAdded() {
    std::erase_if(entries_, [](const Entry& entry) { return !entry.authored; });
  }
  void Clear() { entries_.clear(); }
  bool IsEmpty() const { return entries_.empty(); }

  // A call reaches those that listen now; what they change holds from the next call on, and the control may go
  // meanwhile.
  void operator()(Args... args) const {
    const auto now = entries_;
    for (const Entry& entry : now) (*entry.listener)(args...);
  }

 private:
  struct Entry {
    int id;
    bool authored;
    std::shared_ptr<const Listener> listener;
  };
  int Add(Listener listener, bool authored) {
    entries_.push_back({++last_id_, authored, std::make_shared<const Listener>(std::move(listener))});
    return last_id_;
  }

  std::vector<Entry> entries_;
  int last_id_ = 0;
};

}  // namespace engine
