// EventsSystem is the channel through which a manager tells whoever listens that something happened.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/base/event.h"
#include "records/record.h"

namespace game {

// EventTypeName gives a type's full name with its outer types before it: "GameModeM3+Event".
template <class T>
std::string EventTypeName() {
  if constexpr (std::is_same_v<T, std::string>) return "System.String";
  std::string_view name = __PRETTY_FUNCTION__;
  name = name.substr(name.find("T = ") + 4);
  std::string text(name.substr(0, name.find_first_of(";]")));
  for (std::size_t at; (at = text.find("game::")) != std::string::npos;) text.erase(at, 6);
  for (std::size_t at; (at = text.find("::")) != std::string::npos;) text.replace(at, 2, "+");
  return text;
}

template <class T>
std::string EventText(const T& event) {
  if constexpr (std::is_convertible_v<T, std::string>) {
    return event;
  } else if constexpr (requires { event.ToString(); }) {
    return event.ToString();
  } else if constexpr (requires { NameOf(event); }) {
    return std::string(NameOf(event));
  } else {
    const EnumItem* item = TableOf(event).find(std::int32_t(event));
    return item ? std::string(item->name) : std::to_string(std::int32_t(event));
  }
}

template <class T>
class EventsSystem {
 public:
  struct Payload {
    T e{};
    std::uint32_t arg = 0;        // what it means is the event's matter
    std::uint32_t sender_id = 0;  // of what raised it, where events have that

    std::string ToString() const {
      return EventTypeName<T>() + "." + EventText(e) + ", arg: " + std::to_string(arg) +
             ", sender id: " + std::to_string(sender_id);
    }
  };

  EventsSystem() { OnEvent.Add(LogEvent); }

  void Fire(T evt, std::uint32_t arg = 0, std::uint32_t sender_id = 0) { OnEvent({std::move(evt), arg, sender_id}); }
  static void LogEvent(const Payload&) {}

  Event<const Payload&> OnEvent;
};

}  // namespace game
