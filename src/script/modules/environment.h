// ScriptEnvironment is the game's owner of the script runtime: it prepares the symbols and the module file, and loads
// both anew when the content changes.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/coding/stream.h"
#include "script/modules/builtin_symbols.h"
#include "script/modules/module_loader.h"
#include "script/runtime/interpreter.h"

namespace game {

// UserBindings is what the host adds to the symbols that scripts see.
class UserBindings {
 public:
  virtual ~UserBindings() = default;
  virtual void Register(GlobalScope& /*symbols*/) {}
};

class ScriptEnvironment {
 public:
  static constexpr const char* BundlePath = "ext_config/vexa.bytes";

  // The program sets `bindings` and `open_file` before the first use.
  static inline std::unique_ptr<UserBindings> bindings;
  static inline std::function<std::unique_ptr<Stream>(const std::string& path)> open_file;

  // The interpreter is ready for use when this gives it.
  static game::Interpreter& Interpreter();
  static void Init();
  // `Load` loads the modules in use again, from the file as it is now. No script may be running.
  static void Load();
  // Unload makes everything as before the first use, for a process that runs one game after another. What the game
  // still holds stays valid; once nothing of it is left, the rest can go, too.
  static void Unload();
  static void UnloadForGood();

 private:
  static void DoLoad();

  static inline bool inited = false;
  static inline auto& vexa_symbols = *new std::unique_ptr<GlobalScope>;  // built-ins and bindings; copied at each load
};

}  // namespace game
