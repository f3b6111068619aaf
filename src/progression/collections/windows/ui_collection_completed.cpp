#include "progression/collections/windows/ui_collection_completed.h"

#include "common/l.h"
#include "progression/collections/windows/ui_collection_helper.h"

namespace game {

void UICollectionCompletedBase::Start() {
  collection->ResetMark();
  ChildText("ui_safe_area/top_panel_anchor/top_panel_anim/title/title_text", L::T("Вы собрали коллекцию!"));
  ChildText("text_bottom", L::T(row->text_bottom));
  ChildText("bottom_btn/image/text", L::T("Хорошо"));
  MakeButton("ui_safe_area/top_panel_anchor/top_panel_anim/close_btn", [this] { CloseSelf(); });
  MakeButton("bottom_btn", [this] { CloseSelf(); });
  UICollectionHelper::FillSlots(GetChild("card_conteiner"), *collection,
                                [this](SceneObject& slot, const ConfCollectionItem& card) {
                                  SceneObject& object = UICollectionHelper::MakeCard(slot, "collection_card");
                                  SceneObject& place = game::GetChild(slot, "card_place");
                                  object.transform.SetLocalRotation(place.transform.LocalRotation());
                                  place.SetActive(false);
                                  UICollectionHelper::InitCard(object, card, *collection);
                                });
  ShowDress(false);
}

}  // namespace game
