// BattlePassTestComponent plays a whole season by itself: it runs the script that completes one, on an object of its
// own.
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "script/runtime/task_manager.h"

namespace game {

struct ConfStandaloneScript;
struct ProtoBattlePass;

class BattlePassTestComponent final : public Component {
 public:
  static BattlePassTestComponent& Make(const ProtoBattlePass& season);

  void Init();  // queues the script
  bool IsBusy() const { return task_manager.IsBusy(); }
  const std::string& BattlePassProtoConf() const { return battle_pass_proto_conf; }  // the season's name

  void Update() override { task_manager.Tick(); }
  void OnDestroyed() override { task_manager.Stop(); }

 private:
  ScriptTaskManager task_manager{true};
  const ConfStandaloneScript* proto = nullptr;
  std::string battle_pass_proto_conf;
};

}  // namespace game
