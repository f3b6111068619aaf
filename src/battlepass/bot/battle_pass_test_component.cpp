#include "battlepass/bot/battle_pass_test_component.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/scene/scene.h"
#include "records/battlepass/battle_pass.h"
#include "records/settings/services.h"
#include "save/configs.h"

namespace game {

BattlePassTestComponent& BattlePassTestComponent::Make(const ProtoBattlePass& season) {
  constexpr const char* NAME = "TestBattlePassGameObj";
  SceneObject* object = Scenes::Get().Find(NAME);
  auto& test = AddComponentOnce<BattlePassTestComponent>(object ? *object : SceneObject::Create(NAME));
  test.proto = &G::self->conf->Get<ConfStandaloneScript>("@tests/test_complete_battle_pass_engine");
  test.Init();
  test.battle_pass_proto_conf = season.strid;
  return test;
}

void BattlePassTestComponent::Init() {
  task_manager.Add(MakeNode<VEXA_Node>(proto->script));
}

}  // namespace game
