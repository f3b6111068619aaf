#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/raw_image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/device/audio.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/mesh_renderer.h"
#include "engine/drawing/particle_system.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/tile_map.h"
#include "engine/input/collider_2d.h"
#include "engine/input/event_system.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/component_class.h"

namespace engine {

void RegisterEngineComponents() {
  ComponentClass::Register<Animator>();
  ComponentClass::Register<AudioListener>();
  ComponentClass::Register<AudioSource>();
  ComponentClass::Register<BoxCollider2D>();
  ComponentClass::Register<Button>();
  ComponentClass::Register<Camera>();
  ComponentClass::Register<Canvas>();
  ComponentClass::Register<CanvasGroup>();
  ComponentClass::Register<CanvasScaler>();
  ComponentClass::Register<ClipPlayer>();
  ComponentClass::Register<ColliderRaycaster>();
  ComponentClass::Register<EventSystem>();
  ComponentClass::Register<Grid>();
  ComponentClass::Register<GridGroup>();
  ComponentClass::Register<HorizontalGroup>();
  ComponentClass::Register<Image>();
  ComponentClass::Register<InputField>();
  ComponentClass::Register<Label>();
  ComponentClass::Register<LayoutElement>();
  ComponentClass::Register<MeshRenderer>();
  ComponentClass::Register<ParticleSystem>();
  ComponentClass::Register<PolygonCollider2D>();
  ComponentClass::Register<RawImage>();
  ComponentClass::Register<Raycaster>();
  ComponentClass::Register<RectMask>();
  ComponentClass::Register<RectTransform>();

  ComponentClass::Register<ScrollBar>();
  ComponentClass::Register<ScrollView>();
  ComponentClass::Register<SizeFitter>();
  ComponentClass::Register<SpriteMask>();
  ComponentClass::Register<SpriteRenderer>();
  ComponentClass::Register<TileLayer>();
  ComponentClass::Register<Toggle>();
  ComponentClass::Register<ToggleGroup>();
  ComponentClass::Register<VerticalGroup>();
}

}  // namespace engine
