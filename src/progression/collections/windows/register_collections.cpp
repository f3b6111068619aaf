/*
 * Registers the windows of the collections with their prefabs, and points the rewards' CardsApart
 * hook at the window that deals cards. Several classes are registered more than once under
 * different names, with a row of texts or paths and a prefab for each variant. The paths in these
 * rows lead into the prefab registered beside them, so the two have to change together.
 */
#include "progression/collections/windows/register_collections.h"

#include "progression/collections/windows/ui_collection_completed.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/collections/windows/ui_collection_page.h"
#include "progression/collections/windows/ui_collection_reward.h"
#include "progression/collections/windows/ui_collection_use_joker.h"
#include "progression/collections/windows/ui_collection_you_win.h"
#include "progression/collections/windows/ui_collections.h"
#include "progression/collections/windows/ui_collections_group_bonus.h"
#include "progression/collections/windows/ui_collections_joker_guide.h"
#include "ui/rewards/cards_apart.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {
void RegisterCollections() {
  // This goes to the overload of Open that turns the reward into real cards itself. If it finds
  // none, it still destroys the icon and runs and_then, so the caller's sequence goes on.
  CardsApart::open = [](const ItemAmount& cards, SceneObject* icon, std::function<void()> and_then) {
    UICollectionGainCards::Open(cards, icon, std::move(and_then));
  };
  WindowClass::Register<UICollections>({.prefab = "ui/event/collections/collections_main_screen"});
  WindowClass::Register<UICollectionGainCards>(
      {.prefab = "ui/event/collections/collections_gain_cards", .type = UIType::DIALOG});
  WindowClass::Register<UICollectionYouWin>(
      {.prefab = "ui/event/collections/collections_you_win", .type = UIType::DIALOG});
  WindowClass::Register<UICollectionReward>(
      {.prefab = "ui/event/collections/collections_reward_screen", .type = UIType::DIALOG});
  WindowClass::Register<UICollectionsJokerGuide>(
      {.prefab = "ui/event/collections/collections_guide_joker", .type = UIType::DIALOG});
  // The decor and dress bonuses share one class without a row, and differ only in name and prefab.
  WindowClass::Register<UICollectionsGroupBonusBase>(
      "UICollectionsGroupBonusDecor",
      {.prefab = "ui/event/collections/collections_you_collect_all_kit", .type = UIType::DIALOG});
  WindowClass::Register<UICollectionsGroupBonusBase>(
      "UICollectionsGroupBonusDress",
      {.prefab = "ui/event/collections/collections_you_collect_all_kit_dress", .type = UIType::DIALOG});

  // One class serves both kinds of collection. The row carries what differs: a promise for before
  // the collection is complete and praise for after.
  WindowClass::Register<UICollectionBase>(
      "UICollectionDecor",
      {.promise = "Эти декорации станут вашими, как только вы соберете коллекцию!",
       .praise = "Теперь вы можете использовать эти декорации!"},
      {.prefab = "ui/event/collections/collections_kit_item", .type = UIType::DIALOG});
  WindowClass::Register<UICollectionBase>(
      "UICollectionDress",
      {.promise = "Этот наряд станет вашим, как только вы соберете коллекцию!",
       .praise = "Теперь вы можете переодеть персонажа в этот наряд!"},
      {.prefab = "ui/event/collections/collections_kit_dress", .type = UIType::DIALOG});
  // The names come from the class's constants because they contain Cyrillic letters that look like
  // Latin ones; a name retyped here in Latin would be a different string. The text is registered
  // untranslated, and UICollectionCompletedBase::Start passes it through L::T.
  WindowClass::Register<UICollectionCompletedBase>(
      UICollectionCompletedBase::DECOR,
      {"Декор из коллекции теперь доступен в игре!\nВы можете применить весь полученный декор."},
      {.prefab = "ui/event/collections/collections_you_collect_all_collection_decor", .type = UIType::DIALOG});
  WindowClass::Register<UICollectionCompletedBase>(
      UICollectionCompletedBase::DRESS, {"Наряд из коллекции теперь доступен в игре!\nВы можете переодеть персонажа."},
      {.prefab = "ui/event/collections/collections_you_collect_all_collection_dresses", .type = UIType::DIALOG});

  // Here the plates lie inside a scroll view, so the container path runs through its viewport and
  // scrolls is true.
  WindowClass::Register<UICollectionUseJokerBase>(
      "UICollectionUseJoker",
      {.collection_container = "ui_safe_area/collections_use_joker_anchor/collections_use_joker_anim/content/"
                               "scroll_view/viewport/content/collection_use_joker_plate",
       .scrolls = true},
      {.prefab = "ui/event/collections/collections_use_joker", .type = UIType::DIALOG});
  // The single plate sits directly under the animated node, with no scroll view on its path, so
  // scrolls must be false.
  WindowClass::Register<UICollectionUseJokerBase>(
      "UICollectionUseJokerSinglePlate",
      {.collection_container =
           "ui_safe_area/collections_use_joker_anchor/collections_use_joker_anim/collection_use_joker_plate",
       .scrolls = false},
      {.prefab = "ui/event/collections/collections_use_joker_single_plate", .type = UIType::DIALOG});

  // This guide needs no class of its own: its row pairs the path of each text in the prefab with
  // the words to write there.
  WindowClass::Register<UIGuide>(
      "UICollectionsGeneralGuide",
      {{{"title/text", "Коллекции"},
        {"plate_01_anchor/plate_01_anim/message_text", "Собирайте карты из различных событий"},
        {"plate_02_anchor/plate_02_anim/message_text", "Завершайте коллекции"},
        {"plate_03_anchor/plate_03_anim/message_text", "Получите ценные награды - бустеры, декор и наряды"},
        {"bottom_container/message_text_bottom", "Вы можете обменять посылку на любую недостающую карту!"}}},
      {.prefab = "ui/event/collections/collections_guide_general", .type = UIType::DIALOG});
  // These windows rely on fields their opener fills in. UICollectionCompletedBase::Start, for
  // instance, dereferences collection, and UICollectionGainCards picks its table by the number of
  // rewards. The list goes by class, so one entry covers all the names registered for it.
  NeedsOpener::Add<UICollectionBase, UICollectionCompletedBase, UICollectionGainCards, UICollectionsGroupBonusBase>();
}

}  // namespace game
