/*
 * Gives the collection dialogs their common behaviour: closing by the continue button or the back
 * key, and an optional character modelling a dress. A derived window calls ShowDress and
 * SetupContinueButton when it needs them, and OnClose takes the character down.
 */
#include "progression/collections/windows/ui_collection_dialog.h"

#include "common/g.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/widgets/continue_button.h"
#include "world/characters/avatars/animated_dressed_character.h"
#include "world/characters/character.h"

namespace game {

// Both are defined here, where AnimatedDressedCharacter is a complete type; the header only
// declares it, and unique_ptr needs the full type to delete it.
UICollectionDialog::UICollectionDialog() = default;
UICollectionDialog::~UICollectionDialog() = default;

void UICollectionDialog::ShowDress(bool hide_shadow) {
  if (dress_id == 0) return;
  Configs& configs = *G::self->conf;
  const auto& dress = configs.Get<ProtoDressFestive>(dress_id);
  character_go = std::make_unique<AnimatedDressedCharacter>(Part("texture_render/pivot"), *this, dress, configs,
                                                            *G::self->equipment_manager);
  // This has to come before avatar_character is used below.
  character_go->SetupCharacterAvatar();
  const Place avatar = character_go->avatar_character->Owner();
  if (dress.character == EnumCharacter::Ferret) avatar->transform.SetLocalPosition({0.15f, -0.05f, 0});
  if (const Place shadow = avatar.Find("character_shadow"); shadow && hide_shadow) shadow.Hide();
}

void UICollectionDialog::SetupContinueButton() {
  MakeContinueButton(Part(UICollectionHelper::CONTINUE_BUTTON), [this] { CloseSelf(); });
}

void UICollectionDialog::OnClose() {
  // The character goes first, while the window and the pivot it was built on are still there.
  character_go.reset();
  UIWindowBase::OnClose();
}

bool UICollectionDialog::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
