/*
 * Lays out a group's rewards in a grid of two rows with two places each. Start reads the rewards
 * once, so they must be set before it runs.
 */
#include "progression/collections/windows/ui_collections_group_bonus.h"

#include "common/l.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {

void UICollectionsGroupBonusBase::Start() {
  constexpr std::size_t PLACES = 4, IN_ROW = 2;
  Part("title/title_text").Write(L::T("Вы собрали весь набор!"));
  SetupContinueButton();
  // One or two rewards fit in the first row, so the second is hidden as a whole.
  Part("card_conteiner/card_conteiner_horiz_02").Show(rewards.size() > IN_ROW);
  for (std::size_t i = 0; i < PLACES; ++i) {
    // Rows and places count from 1: the third reward, i = 2, goes to row 2, place 1.
    const Place place = Part(Format("card_conteiner/card_conteiner_horiz_{0:00}/card_place_container_{1:00}",
                                    {i / IN_ROW + 1, i % IN_ROW + 1}));
    place.Show(i < rewards.size());
    if (i >= rewards.size()) continue;
    place["collections_part/plate_anchor/mask/icon"].Draw(UIRewardUtils::GetIcon(rewards[i], true),
                                                          SpriteFit::PreserveHeight);
    place["text"].Write(UICollectionHelper::GetBonusText(rewards[i]));
  }
  ShowDress(false);
}

}  // namespace game
