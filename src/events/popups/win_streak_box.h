// The three sizes of box that win streaks and attempts earn, and the parts of a window that stand for them.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

enum class GvntBoxSize { Small = 0, Middle = 1, Big = 2, None = 3 };

template <class Event>
GvntBoxSize SizeOfBox(const Event& event, std::uint32_t item) {
  if (item == event.GetSmallBoxProtoId()) return GvntBoxSize::Small;
  if (item == event.GetMiddleBoxProtoId()) return GvntBoxSize::Middle;
  return item == event.GetBigBoxProtoId() ? GvntBoxSize::Big : GvntBoxSize::None;
}

// Shows the part of this size alone.
inline void ShowForBox(UIWindowBase& window, GvntBoxSize size, const std::array<std::string, 3>& parts_by_size,
                       bool show = true) {
  for (std::size_t i = 0; i < parts_by_size.size(); ++i)
    window.Part(parts_by_size[i]).Show(show && std::size_t(size) == i);
}

}  // namespace game
