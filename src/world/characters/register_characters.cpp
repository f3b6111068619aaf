/*
 * Registers the component classes of characters, wardrobe and decor, then the windows with the
 * prefabs and options they open with. Registration goes by type, so a class needs its header
 * included above as well as its line in the list.
 */
#include "world/characters/register_characters.h"

#include "engine/scene/component_class.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/characters/avatars/posed_cat.h"
#include "world/characters/avatars/texture_render.h"
#include "world/characters/behaviour/previews.h"
#include "world/characters/breath.h"
#include "world/characters/character_dress.h"
#include "world/characters/character_placement.h"
#include "world/characters/dialogs/render_avatar.h"
#include "world/characters/material_manager.h"
#include "world/characters/puppet.h"
#include "world/decor/decor_camera_viewport_settings.h"
#include "world/decor/decor_open_ui.h"
#include "world/decor/decor_placeholder.h"
#include "world/decor/highlighting_decor.h"
#include "world/decor/windows/ui_decor_selection.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/festival_square_monitor.h"
#include "world/festival/festive_decor_previewer.h"
#include "world/festival/geo_society_hideable.h"
#include "world/wardrobe/clothes_reward.h"
#include "world/wardrobe/windows/ui_shop.h"

namespace game {

// The components stand in alphabetical order, which makes a missing or doubled one easy to notice.
// Those shown with a NAME and Fields, such as Puppet, MaterialManager and RenderAvatar, are here;
// PersonFade has neither and is added from code.
void RegisterCharactersAndDecor() {
  ComponentClass::Register<AnimationPreview>();
  ComponentClass::Register<Breath>();
  ComponentClass::Register<CharacterShadowConstraint>();
  ComponentClass::Register<DecorCameraUIPreview>();
  ComponentClass::Register<DecorCameraViewportSettings>();
  ComponentClass::Register<DecorOpenUI>();
  ComponentClass::Register<DecorOpenUIByType>();
  ComponentClass::Register<DecorPlaceholder>();
  ComponentClass::Register<DecorPlaceholderFestive>();
  ComponentClass::Register<DressPart>();
  ComponentClass::Register<FestivalSquareTapHandler>();
  ComponentClass::Register<FestiveDecorPreviewer>();
  ComponentClass::Register<FestiveDecorPreviewerSingle>();
  ComponentClass::Register<GeoSocietyHideable>();
  ComponentClass::Register<GeoSocietyThemesPreview>();
  ComponentClass::Register<HighlightingDecor>();
  ComponentClass::Register<MaterialManager>();
  ComponentClass::Register<PosedCat>();
  ComponentClass::Register<PrefabCharacter>();
  ComponentClass::Register<PreviewCharacter>();
  ComponentClass::Register<Puppet>();
  ComponentClass::Register<RenderAvatar>();
  ComponentClass::Register<TextureRender>();
  WindowClass::Register<UIDecorSelection>({.prefab = "ui/placement_3_objects", .has_tint = false, .is_modal = true});
  // UIClothesReward is listed here without a window registration in this function, unlike the
  // other two.
  NeedsOpener::Add<UIClothesReward, UIDecorSelection, UIShop>();
  // This object lives to the end of the function, so UIShop is registered while it exists and
  // UIDecorSelection before it. Moving a registration across this line changes which side it falls
  // on.
  const WindowClass::BesideTheStory here;  // nobody has to change clothes
  WindowClass::Register<UIShop>({.prefab = "ui/shop", .has_tint = false, .is_modal = true});
}

}  // namespace game
