/*
 * Passes on a participant's avatar once it arrives, with the report and the data copied into the
 * callback, which therefore doesn't need the retriever to live on.
 */
#include "competitions/derby/race_avatar_retriever.h"

#include "ui/players/ui_helper.h"

namespace game {

void RaceAvatarRetriever::Retrieve(std::uint32_t player_id, EnumPlayerAvatar avatar,
                                   EnumPlayerAvatarFrame frame) const {
  UIHelper::RequestAvatar(player_id, avatar,
                          [=, proto = GetAvatarProto(avatar), report = OnAvatarRetrieved](Sprite* sprite) {
                            report({sprite, frame, player_id, proto});
                          });
}

}  // namespace game
