// house_pack_scripts <folder for the packed files>: adds the script modules to what house_pack made.
#include <cstdio>
#include <exception>

#include "app/script_bindings.h"
#include "content/scripts/scripts.h"
#include "engine/device/files.h"
#include "pack.h"
#include "save/configs.h"
#include "script/modules/environment.h"

int main(int argc, char** argv) {
  if (argc != 2) {
    std::fprintf(stderr, "usage: %s <folder for the packed files>\n", argv[0]);
    return 2;
  }
  try {
    game::Configs content;
    const std::filesystem::path records =
        std::filesystem::path(argv[1]) / "ext_files" / game::ConfigsExtensions::BUNDLE_FILE;
    content.Load(std::make_unique<game::MemoryStream>(engine::ReadFile(records).value()));
    const std::vector<std::string> mistakes = game::FindMissingFunctions(content, game::content::Scripts());
    for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
    if (!mistakes.empty()) return 1;

    const auto symbols = game::SymbolTable::CreateBuiltins();
    game::VEXA_Bindings().Register(*symbols);
    game::Install({{game::ScriptEnvironment::BundlePath, game::content::PackScripts(*symbols)}}, argv[1]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
