/*
 * Fills the dialog for a completed collection: Start clears the collection's mark, writes the
 * texts, lets both buttons close the window, lays out the cards and models the dress if there is
 * one. The opener must have set collection before Start, which dereferences it at once.
 */
#include "progression/collections/windows/ui_collection_completed.h"

#include "common/l.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "ui/place.h"

namespace game {

void UICollectionCompletedBase::Start() {
  collection->ResetMark();
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/title/title_text").Write(L::T("Вы собрали коллекцию!"));
  Part("text_bottom").Write(L::T(row->text_bottom));
  Part("bottom_btn/image/text").Write(L::T("Хорошо"));
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/close_btn").OnPress([this] { CloseSelf(); });
  Part("bottom_btn").OnPress([this] { CloseSelf(); });
  UICollectionHelper::FillSlots(Part("card_conteiner"), *collection,
                                [this](Place slot, const ConfCollectionItem& card) {
                                  // The card is made beside card_place rather than inside it,
                                  // because card_place is hidden afterwards and would hide the
                                  // card too. Its rotation is copied first, so the card keeps the
                                  // tilt of the slot.
                                  SceneObject& object = UICollectionHelper::MakeCard(slot, "collection_card");
                                  const Place place = slot["card_place"];
                                  object.transform.SetLocalRotation(place->transform.LocalRotation());
                                  place.Hide();
                                  UICollectionHelper::InitCard(object, card, *collection);
                                });
  // Decor collections come through here too; with dress_id 0 this does nothing.
  ShowDress(false);
}

}  // namespace game
