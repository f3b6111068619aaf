/*
 * Fills the guide with the tokens that a repeated gold or silver card is worth and with the
 * progress towards the next joker. It only reads the manager: no tokens are exchanged here, and
 * the count last seen stays as it was for the album page's animation.
 */
#include "progression/collections/windows/ui_collections_joker_guide.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/collections/collections_manager.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

void UICollectionsJokerGuide::Start() {
  UIGuide::Start();
  const CollectionsManager& collections = *G::self->collections;
  Part("title/text").Write(L::T("Марки"));
  Part("top_text").Write(L::T("Повторяющиеся карты превращаются в марки.\nСобирайте марки, чтобы получить посылку."));
  const auto fill_plate = [&](const char* path, std::string text, CollectionItemType rarity) {
    Part(path)["message_text"].Write(std::move(text));
    // GetCardCost serves both ways: for gold and silver it is what a repeat brings, for a joker
    // what one costs.
    Part(path)["joker_token_counter"].Write(Format("x{0}", {collections.GetCardCost(rarity)}));
  };
  fill_plate("plate_01_anchor/plate_01_anim", L::T("Повтор золотой карты"), CollectionItemType::gold);
  fill_plate("plate_02_anchor/plate_02_anim", L::T("Повтор обычной карты"), CollectionItemType::silver);

  const std::int64_t tokens = collections.GetJokerTokensCount();
  const float cost = collections.GetCardCost(CollectionItemType::joker);
  Part("progressbar_anchor/text_progress_counter").Write(Format("{0}/{1}", {tokens, cost}));
  // 45 tokens at a cost of 60 fill 0.75 of the bar, without animation.
  LinearSmoothProgressBar::Setup(Part("progressbar_anchor/progressbar/progressbar"))
      .SetProgress(cost > 0 ? float(tokens) / cost : 0, false);
}

}  // namespace game
