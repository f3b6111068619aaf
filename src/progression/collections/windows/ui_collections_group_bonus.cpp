#include "progression/collections/windows/ui_collections_group_bonus.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/collections/collection_group.h"
#include "records/progression/items.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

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
  ChildText("title/title_text", L::T("Вы собрали весь набор!"));
  SetupContinueButton();
  const std::vector<ItemAmount>& rewards = gr->rewards();
  GetChild("card_conteiner/card_conteiner_horiz_02").SetActive(rewards.size() > kInRow);
  for (std::size_t i = 0; i < kPlaces; ++i) {
    SceneObject& place = GetChild(Format("card_conteiner/card_conteiner_horiz_{0:00}/card_place_container_{1:00}",
                                         {i / kInRow + 1, i % kInRow + 1}));
    place.SetActive(i < rewards.size());
    if (i >= rewards.size()) continue;
    UIExtensions::SetImage(game::GetChild(place, "collections_part/plate_anchor/mask/icon"),
                           UIRewardUtils::GetIcon(rewards[i], true), UIExtensions::SpriteFit::PreserveHeight);
    UIExtensions::ChildText(place, "text", KindOfBonus(rewards[i].proto_id));
  }
  ShowDress(false);
}

}  // namespace game
