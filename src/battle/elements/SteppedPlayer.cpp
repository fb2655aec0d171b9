/*
 * Hangs stopped animations in a parent node and takes them out again.
 */
#include "battle/elements/SteppedPlayer.h"

namespace Quest {

RZSSPlayer* addPlayer(engine::Node& parent, const std::string& file, const PlayerLook& look) {
    RZSSPlayer* player = RZSSPlayer::create(file, look.loop, look.changes);
    if (player) {
        player->stop();
        player->setPosition(look.place);
        parent.addChild(player, look.depth);
    }
    return player;
}

void removePlayer(RZSSPlayer*& player) {
    if (player) {
        player->removeFromParent();
        // Clears the caller's own pointer, so that a second call does nothing.
        player = nullptr;
    }
}

}  // namespace Quest
