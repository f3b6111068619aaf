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

// Tables of the save can be sorted too.
template <class Row>
inline constexpr ListOps row_list_ops = {
    sizeof(Row),
    list_ops<Row>.span,
    list_ops<Row>.resize,
    [](void* at, const std::size_t* from) {
      auto& list = *static_cast<std::vector<Row>*>(at);
      std::vector<Row> sorted;
      sorted.reserve(list.size());
      for (std::size_t i = 0; i < list.size(); ++i) sorted.push_back(std::move(list[from[i]]));
      list = std::move(sorted);
    },
};

}  // namespace game
