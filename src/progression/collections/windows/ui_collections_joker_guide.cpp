#include "progression/collections/windows/ui_collections_joker_guide.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/collections/collections_manager.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

void UICollectionsJokerGuide::Start() {
  UIGuide::Start();
  const CollectionsManager& collections = *G::self->collections;
  ChildText("title/text", L::T("Марки"));
  ChildText("top_text", L::T("Повторяющиеся карты превращаются в марки.\nСобирайте марки, чтобы получить посылку."));
  const auto fill_plate = [&](const char* path, std::string text, CollectionItemType rarity) {
    UIExtensions::ChildText(GetChild(path), "message_text", std::move(text));
    UIExtensions::ChildText(GetChild(path), "joker_token_counter", Format("x{0}", {collections.GetCardCost(rarity)}));
  };
  fill_plate("plate_01_anchor/plate_01_anim", L::T("Повтор золотой карты"), CollectionItemType::gold);
  fill_plate("plate_02_anchor/plate_02_anim", L::T("Повтор обычной карты"), CollectionItemType::silver);

  const std::int64_t tokens = collections.GetJokerTokensCount();
  const float cost = collections.GetCardCost(CollectionItemType::joker);
  ChildText("progressbar_anchor/text_progress_counter", Format("{0}/{1}", {tokens, cost}));
  LinearSmoothProgressBar::Setup(GetChild("progressbar_anchor/progressbar/progressbar"))
      .SetProgress(cost > 0 ? float(tokens) / cost : 0, false);
}

}  // namespace game
