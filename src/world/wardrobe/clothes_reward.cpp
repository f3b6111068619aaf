/*
 * Presents a garment just received on the character who wears it. The wearer decides the colours,
 * the title and the place in the layout for the avatar, which is built from the garment and shown
 * in the default skin.
 */
#include "world/wardrobe/clothes_reward.h"

#include "common/g.h"
#include "common/l.h"
#include "events/ui/gvnt_helper.h"
#include "records/world/characters.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

const char* DressedAvatarPivot(EnumCharacter wearer) {
  // Animals are sorted out first, so that the male or female pivot is chosen for people alone.
  if (UIGvntHelper::IsAnimal(wearer)) return "texture_render_03/pivot";
  return UIGvntHelper::IsMale(wearer) ? "texture_render_02/pivot" : "texture_render_01/pivot";
}

}  // namespace

void UIClothesReward::Start() {
  const EnumCharacter wearer = dress_proto->character;
  ShowColors(UIGvntHelper::IsMale(wearer));
  Part("bottom_text").Write(L::T("Вы получили {0}!", {dress_proto->name()}));
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
  character_view.emplace(Part(DressedAvatarPivot(wearer)), *this, *dress_proto, *G::self->conf,
                         *G::self->equipment_manager);
  character_view->SetupCharacterAvatar(character_view->GetDefaultSkinId(wearer));
}

void UIClothesReward::ShowColors(bool is_male) {
  Part("vfx_anchor/vfx_anim/blue_shining_vfx").Show(is_male);
  Part("vfx_anchor/vfx_anim/pink_shining_vfx").Show(!is_male);
  Part("title/title_blue").Show(is_male);
  Part("title/title_pink").Show(!is_male);
  // Both titles get the text, whichever of them is visible.
  for (const char* title : {"title/title_blue", "title/title_pink"}) Part(title).Write(L::T("Поздравляем!"));
}

void UIClothesReward::OnClose() {
  // The view exists only once Start has built it, and it is disposed of before the base class
  // closes the window it was built in.
  if (character_view) character_view->Dispose();
  UIWindowBase::OnClose();
}

}  // namespace game
