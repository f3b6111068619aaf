#include "progression/collections/windows/ui_collections_group_bonus.h"

#include "common/g.h"
#include "common/l.h"
#include "records/progression/items.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

std::string KindOfBonus(std::uint32_t id) {
  Configs& configs = *G::self->conf;
  if (configs.Find<ProtoGvntPlayerAvatar>(id)) return L::T("Аватар");
  if (configs.Find<ProtoFestiveDecor>(id) || configs.Find<ProtoDecor>(id)) return L::T("Декор");
  return configs.Find<ProtoDressFestive>(id) ? L::T("Наряд") : "";
}

}  // namespace

void UICollectionsGroupBonusBase::Start() {
  constexpr std::size_t kPlaces = 4, kInRow = 2;
  Part("title/title_text").Write(L::T("Вы собрали весь набор!"));
  SetupContinueButton();
  Part("card_conteiner/card_conteiner_horiz_02").Show(rewards.size() > kInRow);
  for (std::size_t i = 0; i < kPlaces; ++i) {
    const Place place = Part(Format("card_conteiner/card_conteiner_horiz_{0:00}/card_place_container_{1:00}",
                                    {i / kInRow + 1, i % kInRow + 1}));
    place.Show(i < rewards.size());
    if (i >= rewards.size()) continue;
    place["collections_part/plate_anchor/mask/icon"].Draw(UIRewardUtils::GetIcon(rewards[i], true),
                                                          SpriteFit::PreserveHeight);
    place["text"].Write(KindOfBonus(rewards[i].proto_id));
  }
  ShowDress(false);
}

}  // namespace game
