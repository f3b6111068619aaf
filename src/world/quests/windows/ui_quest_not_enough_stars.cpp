#include "world/quests/windows/ui_quest_not_enough_stars.h"

#include "common/g.h"
#include "common/l.h"
#include "match3/flow/level_sequence_manager.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIQuestNotEnoughStars::Start() {
  Part("plate/title/txt").Write(L::T("Недостаточно звёзд"));
  Part("plate/txt2").Write(L::T("Проходи уровни\nи получай больше звезд!"));
  Part("plate/btn2").OnPress([this] { CloseSelf(); });
  Part("plate/btn").OnPress([this] { PlayM3Level(); });
  Part("plate/btn/image/txt").Write(L::T("Играть"));
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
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
