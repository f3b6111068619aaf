/*
 * Fills a gift box window with a title, the text of `row` and a sound; `row` must be set before
 * Start.
 */
#include "events/mahjong/windows/ui_gvnt_mahjong_tile_reward.h"

#include "common/l.h"
#include "ui/sound/sound.h"

namespace game {

void UIGvntMahjongTileReward::Start() {
  UIGiftBox::Start();
  SetTitle(L::T("Ваша награда!"));
  Part("message_text").Write(L::T(row->text));
  Sound::PlayOnceAt("sound/ui/getting_extra_moves");
}

}  // namespace game
