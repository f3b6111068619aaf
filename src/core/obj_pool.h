// ObjPool lends objects that are costly to make. It never resets them: what one held when it came back it still holds.
#pragma once

#include <cstdint>
#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene.h"

namespace game {

// Base is the common base of what the pool holds.
template <class Base>
class ObjPool {
 public:
  template <class T = Base>
  T& Request() {
    for (PoolItem& item : pool) {
      T* free = item.used || item.frame_freed >= Frame() ? nullptr : dynamic_cast<T*>(item.obj.get());
      if (!free) continue;
      item.used = true;
      ++Hits;
      return *free;
    }
    ++Miss;
    auto made = std::make_unique<T>();
    T& object = *made;
    pool.push_back({true, std::move(made), -1});
    return object;
  }

  // Release holds the object back until the next frame if wanted. An object that is not the pool's is ignored.
  void Release(const Base* obj, bool delay_frame = false) {
    for (PoolItem& item : pool) {
      if (item.obj.get() != obj) continue;
      item.used = false;
      item.frame_freed = delay_frame ? Frame() : -1;
      return;
    }
  }

  std::int32_t Hits = 0;  // requests served with an object that was there
  std::int32_t Miss = 0;  // objects made

 private:
  struct PoolItem {
    bool used;
    std::unique_ptr<Base> obj;
    std::int32_t frame_freed;  // -1: not held back
  };
  static std::int32_t Frame() { return Scenes::Get().clock.frame; }

  std::vector<PoolItem> pool;
};

}  // namespace game
