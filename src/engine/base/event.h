// Event calls its listeners in the order in which they joined. A listener may join, leave or raise the event
// again during the call; one that joined during a call first hears the next one. A copied event starts
// without listeners, so that copies of a component don't call on behalf of their template.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/at_work.h"

namespace engine {

// Subscription unsubscribes when it goes. It is safe to keep longer than the event.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::function<void()> leave) : leave_(std::move(leave)) {}
  Subscription(Subscription&& other) noexcept : leave_(std::exchange(other.leave_, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      Leave();
      leave_ = std::exchange(other.leave_, nullptr);
    }
    return *this;
  }
  ~Subscription() { Leave(); }

  void Leave() {
    if (auto leave = std::exchange(leave_, nullptr)) leave();
  }
  explicit operator bool() const { return leave_ != nullptr; }

 private:
  std::function<void()> leave_;
};

template <class... Args>
class Event {
 public:
  using Listener = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) {}
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(Listener listener) {
    auto id = Add(std::move(listener));
    return Subscription([list = std::weak_ptr<List>(list_), id] {
      if (auto alive = list.lock()) alive->Remove(id);
    });
  }

  // A listener that is added without a Subscription listens for as long as the event lives. The number serves Remove.
  int Add(Listener listener) {
    if (!list_) list_ = std::make_shared<List>();
    if (AtWork::FencesListeners()) listener = Fenced(std::move(listener));
    list_->entries.push_back({++list_->last_id, std::make_shared<Listener>(std::move(listener))});
    return list_->last_id;
  }
  void Remove(int id) {
    if (list_) list_->Remove(id);
  }
  void Clear() {
    if (!list_) return;
    for (auto& entry : list_->entries) entry.listener = nullptr;
    list_->Tidy();
  }
  bool HasListeners() const {
    if (!list_) return false;
    for (const auto& entry : list_->entries)
      if (entry.listener) return true;
    return false;
  }

  void operator()(Args... args) const {
    if (!list_ || list_->entries.empty()) return;
    auto list = list_;  // the event itself may go during the call
    const int newest = list->last_id;
    Call call(*list);
    for (std::size_t i = 0; i < list->entries.size(); ++i) {
      if (list->entries[i].id > newest) break;
      if (auto listener = list->entries[i].listener) (*listener)(args...);
    }
  }

 private:
  static Listener Fenced(Listener listener) {
    return [author = AtWork::Who(), listener = std::move(listener)](Args... args) {
      const AtWork at_work(author.Get(), AtWork::Listeners::Fenced);
      try {
        listener(args...);
      } catch (...) {
        if (!IsDealtWith(author.Get(), std::current_exception(), "an event")) throw;
      }
    };
  }

  struct Entry {
    int id;
    std::shared_ptr<Listener> listener;  // empty once it has left
  };
  struct List {
    std::vector<Entry> entries;
    int last_id = 0;
    int calls = 0;

    void Remove(int id) {
      for (auto& entry : entries)
        if (entry.id == id) entry.listener = nullptr;
      Tidy();
    }
    void Tidy() {
      if (calls == 0) std::erase_if(entries, [](const Entry& entry) { return !entry.listener; });
    }
  };
  struct Call {
    explicit Call(List& list) : list(list) { ++list.calls; }
    ~Call() {
      --list.calls;
      list.Tidy();
    }
    List& list;
  };

  std::shared_ptr<List> list_;
};

}  // namespace engine
