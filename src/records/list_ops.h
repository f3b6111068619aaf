// The list operations of one element type, for the field tables.
#pragma once

#include "records/record.h"

namespace game {

template <class T>
inline constexpr ListOps list_ops = {
    sizeof(T),
    [](const void* at) -> ListOps::Span {
      const auto& list = *static_cast<const std::vector<T>*>(at);
      return {reinterpret_cast<const char*>(list.data()), list.size()};
    },
    [](void* at, std::size_t count) {
      auto& list = *static_cast<std::vector<T>*>(at);
      list.resize(count);
      return reinterpret_cast<char*>(list.data());
    },
};

}  // namespace game
