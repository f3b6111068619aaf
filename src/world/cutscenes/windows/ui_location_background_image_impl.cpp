/*
 * Fills the window's "Image" part from a prefab that is requested inactive. A prefab with a Canvas
 * on its root becomes the picture itself and stays in the scene, while any other only lends its
 * sprite and is released. Without a prefab the image is turned off.
 */
#include "world/cutscenes/windows/ui_location_background_image_impl.h"

#include "assets/assets.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"

namespace game {

void UILocationBackgroundImageImpl::Start() {
  Image& image = Part("Image").As<Image>();
  SceneObject* instance = Assets::Request(image_prefab, {.activate = false, .can_be_null = true});
  if (!instance)
    image.SetEnabled(false);
  else if (instance->Get<Canvas>())
    SetupCanvasBackground(image, *instance);
  else
    SetupSpriteBackground(image, *instance);
}

void UILocationBackgroundImageImpl::SetupCanvasBackground(Image& image, SceneObject& instance) {
  image.SetEnabled(false);
  // It becomes the image's sibling and is activated only once it is laid out.
  instance.SetParent(image.Owner().Parent(), Keep::Local);
  auto& rect = AsComponent<RectTransform>(instance);
  rect.SetPivot({0.5f, 0.5f});
  rect.Fill();
  instance.transform.SetLocalScale(Vec3::One());
  instance.SetActive(true);
}

void UILocationBackgroundImageImpl::SetupSpriteBackground(Image& image, SceneObject& instance) {
  image.sprite = GetSprite(&instance);
  Assets::Release(&instance);
}

}  // namespace game
