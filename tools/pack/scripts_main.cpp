// house_pack_scripts <folder for the packed files>: adds the script modules to what house_pack made.
#include <algorithm>
#include <cstdio>
#include <exception>
#include <iterator>
#include <string>
#include <vector>

#include "app/register_app.h"
#include "app/script_bindings.h"
#include "content/scripts/scripts.h"
#include "engine/device/files.h"
#include "pack.h"
#include "records/shared/shared.h"
#include "save/configs.h"
#include "save/content_rules/rules.h"
#include "script/modules/environment.h"
#include "ui/windows/window_class.h"

namespace {

std::vector<std::string> FindMissingWindows(game::Configs& content) {
  // Has to run before the search, since WindowClass::Find is asked for registered windows.
  game::RegisterApp();
  std::vector<std::string> mistakes;
  content.Foreach<game::ConfBase>([&](const game::ConfBase& record) {
    game::WalkValues(record, [&](const game::Field& field, const void* value) {
      // value points to a ConfUI only when the field belongs to ConfUI's table, so this check must
      // stand before the cast. An empty ui_class names no window and passes.
      if (field.record != &game::ConfUI::TABLE) return;
      const std::string& name = static_cast<const game::ConfUI*>(value)->ui_class;
      if (!name.empty() && !game::WindowClass::Find(name))
        mistakes.push_back(record.strid + ": " + std::string(field.name) + " names the window " + name +
                           ", which nobody registers");
    });
  });
  return mistakes;
}

}  // namespace

// Returns 2 for wrong usage, 1 for mistakes or an exception, and 0 when the scripts are in place.
int main(int argc, char** argv) {
  if (argc != 2) {
    std::fprintf(stderr, "usage: %s <folder for the packed files>\n", argv[0]);
    return 2;
  }
  try {
    game::Configs content;
    // house_pack must have filled the folder before: without this file value() throws, and the
    // handler below turns that into exit code 1.
    const std::filesystem::path records =
        std::filesystem::path(argv[1]) / "ext_files" / game::ConfigsExtensions::BUNDLE_FILE;
    content.Load(std::make_unique<game::MemoryStream>(engine::ReadFile(records).value()));
    // Both searches feed one list, so a single run names missing functions and windows together.
    // Nothing is installed unless the list stays empty.
    std::vector<std::string> mistakes = game::FindMissingFunctions(content, game::content::Scripts());
    std::ranges::move(FindMissingWindows(content), std::back_inserter(mistakes));
    for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
    if (!mistakes.empty()) return 1;

    // The app's bindings join the built-in symbols before PackScripts is given the table.
    const auto symbols = game::SymbolTable::CreateBuiltins();
    game::VEXA_Bindings().Register(*symbols);
    game::Install({{game::ScriptEnvironment::BundlePath, game::content::PackScripts(*symbols)}}, argv[1]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
