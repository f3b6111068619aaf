/*
 * Puts borrowed layouts into start windows: a mystery box's own layout or a plain picture with the
 * item's icon, both by way of CreateRewardPrefab, which also notes each for its return to the
 * pool.
 */
#include "match3/mode/start/level_start_window.h"

#include "assets/assets.h"
#include "common/g.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {

SceneObject& LevelStartWindow::CreateRewardPrefab(const std::string& path, SceneObject& parent) {
  SceneObject& instance = *Assets::Request(path, {.parent = &parent, .world_position_stays = false});
  // A layout from the pool may still have the scale, position and hidden state of its last use, so
  // all three are set anew.
  instance.transform.SetLocalScale(Vec3::One());
  instance.transform.SetLocalPosition({});
  instance.SetActive(true);
  OnPullablePrefabUsed(instance);
  return instance;
}

SceneObject& LevelStartWindow::CreateRewardPicture(const ItemAmount& reward, bool small, SceneObject& parent) {
  if (const auto* const box = G::self->conf->Find<ProtoMysteryBox>(reward.proto_id))
    return CreateRewardPrefab(GetIconByAmount(*box, reward.amount, small), parent);
  const Place picture = CreateRewardPrefab("kit/picture", parent);
  picture.Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::None);
  return picture;
}

}  // namespace game
