/*
 * Collects up to 32 return addresses and turns them into one line each, with readable C++ names
 * where possible.
 */
#include "core/stack_trace.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>

namespace game {

std::string StackTrace() {
  void* frames[32];
  const int count = backtrace(frames, 32);
  // The lines share one block, so a single free releases them all.
  const std::unique_ptr<char*, decltype(&std::free)> lines(backtrace_symbols(frames, count), std::free);
  std::string text;
  // Frame 0 is StackTrace itself.
  for (int i = 1; lines && i < count; ++i) {
    // "program(mangled+0x12) [0x...]"
    const std::string line = lines.get()[i];
    const auto open = line.find('('), plus = line.find('+', open);
    const std::string name = open == line.npos || plus == line.npos ? "" : line.substr(open + 1, plus - open - 1);
    int status = 1;
    const std::unique_ptr<char, decltype(&std::free)> plain(
        name.empty() ? nullptr : abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status), std::free);
    // Names that cannot be demangled, such as C functions, leave the raw line.
    text += (status == 0 ? std::string(plain.get()) : line) + "\n";
  }
  return text;
}

}  // namespace game
