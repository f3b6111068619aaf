/*
 * Announces the engine's own component types to ComponentClass, one Register call for each type,
 * all from a single function.
 */
#include "engine/animator.h"
#include "engine/audio.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/clip_player.h"
#include "engine/collider_2d.h"
#include "engine/component_class.h"
#include "engine/event_system.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "engine/layout_group.h"
#include "engine/mesh_renderer.h"
#include "engine/particle_system.h"
#include "engine/raw_image.h"
#include "engine/rect_transform.h"
#include "engine/scroll_view.h"
#include "engine/sprite_mask.h"
#include "engine/sprite_renderer.h"
#include "engine/tile_map.h"

namespace engine {

// Register is a template that is given the type itself, so this file includes the headers that
// define the components. A new component needs its header above as well as a line here; nothing in
// this function finds types by itself. The lines are sorted by type name, which makes a missing or
// doubled one easy to spot.
void RegisterEngineComponents() {
  ComponentClass::Register<Animator>();
  ComponentClass::Register<AudioListener>();
  ComponentClass::Register<AudioSource>();
  // Concrete shapes are listed, not their base: Collider2D has pure virtual methods, so no object
  // of it can be made. The other shape is PolygonCollider2D, further down.
  ComponentClass::Register<BoxCollider2D>();
  ComponentClass::Register<Button>();
  ComponentClass::Register<Camera>();
  ComponentClass::Register<Canvas>();
  ComponentClass::Register<CanvasGroup>();
  ComponentClass::Register<CanvasScaler>();
  ComponentClass::Register<ClipPlayer>();
  ComponentClass::Register<ColliderRaycaster>();
  ComponentClass::Register<EventSystem>();
  // Grid and TileLayer share the header tile_map.h, so the list of includes is shorter than this
  // one.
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
  ComponentClass::Register<SafeArea>();
  ComponentClass::Register<ScrollBar>();
  ComponentClass::Register<ScrollView>();
  ComponentClass::Register<SizeFitter>();
  ComponentClass::Register<SpriteMask>();
  ComponentClass::Register<SpriteRenderer>();
  ComponentClass::Register<TileLayer>();
  ComponentClass::Register<Toggle>();
  ComponentClass::Register<VerticalGroup>();
}

}  // namespace engine
