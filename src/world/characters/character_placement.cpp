/*
 * Sets the local transform of pooled characters and of shadows, and turns a layout object into a
 * character when it is created inside a game.
 */
#include "world/characters/character_placement.h"

#include "common/g.h"
#include "core/text/format.h"
#include "save/configs.h"
#include "world/characters/character.h"

namespace game {

void CharacterInitialTransform::Init() {
  Transform& placement = Placement();
  if (is_init) return placement.SetLocal(position, rotation, scale);
  is_init = true;
  position = placement.LocalPosition();
  rotation = placement.LocalRotation();
  scale = placement.LocalScale();
}

void CharacterShadowConstraint::CharacterShadowConstraintFunc() {
  if (!target) return;
  Vec3 point = target->transform.Position();
  // The result is set as a local position, so the target's world position is first brought into
  // the space of the shadow's parent.
  if (target->Parent() && Owner().Parent()) point = Owner().Parent()->transform.PointToLocal(point);
  // The target's height is dropped: a point at 2, 5, 3 with offset 0, 0.1, 0 gives 2, 0.1, 3.
  Placement().SetLocalPosition({point.x + offset.x, offset.y, point.z + offset.z});
}

void PrefabCharacter::OnCreated() {
  if (CharacterStrid.empty() || !G::InGame()) return;
  Configs& configs = *G::self->conf;
  const auto* proto = configs.Find<ProtoCharacter>(CharacterStrid);
  if (!proto || proto->idle_cutscene == 0) return;
  const std::string suffix = Format("_from_prefab_{0}", {InstanceId()});
  Character& character = Character::Setup(Owner(), *proto, configs,
                                          {.suffix = suffix, .force_idle_cutscene = CharacterIdleCutsceneOverride});
  character.idle_cutscene_point = CutscenePoint(Point);
}

}  // namespace game
