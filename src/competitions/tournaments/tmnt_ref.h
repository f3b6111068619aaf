// TmntRef is how a window or an icon holds a tournament: by its id, since the hub makes tournaments anew. It always
// leads to the latest one, which may be over by now.
#pragma once

#include "competitions/tournaments/tmnt_hub.h"

namespace game {

template <class T = ITmnt>
class TmntRef {
 public:
  TmntRef() = default;
  TmntRef(const T& tmnt) : id(tmnt.Info().id) {}

  T& operator*() const { return dynamic_cast<T&>(TmntHub::Latest(id)); }
  T* operator->() const { return &**this; }
  explicit operator bool() const { return id != 0; }
  bool operator==(const TmntRef&) const = default;

 private:
  std::uint32_t id = 0;
};

}  // namespace game
