/*
 * Turns C++ type information into short readable class names and builds the errors of a failed
 * cast from them.
 */
#include "script/binding/object_ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace game {

std::string ShortTypeName(const std::type_info& type) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                        std::free);
  std::string name = status == 0 ? readable.get() : type.name();
  // The search runs back from the first '<', so that a::B<c::D> gives B<c::D>; without a '<' it
  // starts at the end of the name.
  const auto inner = name.rfind("::", name.find('<'));
  return inner == std::string::npos ? name : name.substr(inner + 2);
}

std::string ObjectRef::TypeName() const {
  const void* address = Address();
  return address ? ShortTypeName(how_->type(address)) : "";
}

void ObjectRef::FailCast(const std::type_info& wanted) const {
  if (!*this) throw Error("No object where a " + ShortTypeName(wanted) + " is needed");
  throw Error("Invalid cast: " + TypeName() + " is no " + ShortTypeName(wanted));
}

}  // namespace game
