/*
 * Loads the configs, sets up an orthographic camera and builds one location from its record, with
 * numbers read from the optional arguments. With a style other than 0 it restores the location's
 * objects before the scene prepares them.
 */
#include "location.h"

#include "assets/assets.h"
#include "common/object_tree.h"
#include "engine/content/layout.h"
#include "engine/drawing/camera.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "world/camera/location_camera_space_choreographer.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/scene/register_scene.h"
#include "world/scene/world_scene.h"

namespace game {
namespace {

// What has states goes to its second, what is hidden comes, and the rest goes.
void Restore(LocationObject& object, int style) {
  SceneObject& owner = object.Owner();
  object.SetState(1, object.state == 0 || !object.is_enabled);
  // Decor is made only where there is no renderer yet, inactive ones included. With style 2 an
  // object "lamp" below "hall" gets decor/hall_lamp_2.
  if (!owner.GetInChildren<Renderer>(Search::AlsoInactive))
    MakeLayout("decor/" + owner.Parent()->Name() + "_" + owner.Name() + "_" + std::to_string(style), &owner);
}

}  // namespace

void ShowLocation(const std::vector<std::string>& arguments) {
  const auto number = [&](std::size_t i, float otherwise) {
    return i < arguments.size() ? std::stof(arguments[i]) : otherwise;
  };
  RegisterWorldScene();
  static Configs configs;
  ConfigsExtensions::Load(configs);
  Assets::Init();

  auto& camera = AsComponent<Camera>(*Assets::Request("main/orthographic_camera"));
  camera.SetSize(number(2, 6.5f));
  // The offsets add to the position that the loaded camera came with: "0 0" leaves it there, and
  // without arguments it moves by half a unit along x and z.
  camera.Placement().SetPosition(camera.Placement().Position() + Vec3{number(3, 0.5f), 0, number(4, 0.5f)});
  LocationCameraSpaceChoreographer::Setup(camera);

  const Location& location = Location::Create(configs.Get<ProtoLocation>(arguments.front()));
  if (const int style = int(number(1, 0)))
    for (LocationObject* object : GetComponentsRecursive<LocationObject>(location.Owner())) Restore(*object, style);
  WorldScene::PrepareLocationObjects(location.Owner());
}

}  // namespace game
