#include "world/quests/windows/ui_quest_not_enough_stars.h"

#include "common/g.h"
#include "common/l.h"
#include "match3/flow/level_sequence_manager.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIQuestNotEnoughStars::Start() {
  ChildText("plate/title/txt", L::T("Недостаточно звёзд"));
  ChildText("plate/txt2", L::T("Проходи уровни\nи получай больше звезд!"));
  MakeButton("plate/btn2", [this] { CloseSelf(); });
  MakeButton("plate/btn", [this] { PlayM3Level(); });
  ChildText("plate/btn/image/txt", L::T("Играть"));
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
}

void UIQuestNotEnoughStars::PlayM3Level() {
  GameModeIdle& idle = *G::self->idle_mode;
  const std::uint32_t number = sequence->GetLevelNumber();
  if (BonusLevels* bonus = G::self->m3_levels->GetBonusLevels(); bonus && bonus->HasBonusOnLevel(number)) {
    bonus->ActivateBonusLevel(bonus->GetBonusOnLevel(number), number);
    idle.PlayM3Bonus(*bonus);
  } else {
    idle.PlayM3(*sequence);
  }
  CloseSelf();
}

bool UIQuestNotEnoughStars::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
