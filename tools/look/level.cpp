/*
 * Loads the configs and assets, opens the board's window and starts it on one level record. A
 * component on a scene object ticks the UI at each update. The configs and the repo are static, so
 * what the setup points to outlives the call.
 */
#include "level.h"

#include "app/script_bindings.h"
#include "assets/files/ext_files.h"
#include "engine/scene/component.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/view/ui_m3.h"
#include "save/configs.h"
#include "script/modules/environment.h"
#include "ui/ui.h"

namespace game {
namespace {

struct Ticker : Component {
  void Update() override { UI::Tick(); }
};

}  // namespace

void ShowLevel(const std::string& name) {
  ScriptEnvironment::bindings = std::make_unique<VEXA_Bindings>();
  ScriptEnvironment::open_file = [](const std::string& path) { return ExtFiles::GetStream(path); };
  static Configs configs;
  static const M3ConfRepo repo(configs);
  ConfigsExtensions::Load(configs);
  Assets::Init();
  UI::Init();
  SceneObject::Create("game").Add<Ticker>();
  M3LevelSetup setup;
  setup.configs = &repo;
  setup.level = &configs.Get<M3ConfLevel>(name);
  setup.rseed = 1;
  // The leading "0" gives stoul a digit even where the last part of the name begins with none,
  // which makes 0. "@m3/levels/007" becomes "0007", so 7.
  setup.level_number = static_cast<std::uint32_t>(std::stoul("0" + name.substr(name.rfind('/') + 1)));
  UIM3& window = UI::OpenSync<UIM3>();
  window.editor_resets_num = 1;  // the goals don't pass by
  window.Init(setup);
}

}  // namespace game
