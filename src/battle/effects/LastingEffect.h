/*
 * Ties an animation to a condition: tick() asks the condition, passes the answer to the player,
 * and ends the element once the player reports that it is done.
 */
#pragma once

#include <functional>
#include <optional>
#include <utility>

#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/LastingPlayer.h"

namespace Quest {

// Plays over the field or the screen as long as something lasts.
class LastingEffect : public BaseScreenElement {
public:
    template <class Depth>
    LastingEffect(BattleRun& run, const LastingPlayer::Look& look, Depth depth,
                  std::function<bool()> lasts)
        : BaseScreenElement(run), m_lasts(std::move(lasts)) {
        // This must come first: the player is built on m_node.
        place(engine::Node::create(), depth);
        m_player.emplace(*m_node, look);
    }

    void tick() override {
        if (!m_player->tick(m_lasts())) {
            end();
        }
    }

private:
    std::function<bool()> m_lasts;
    std::optional<LastingPlayer> m_player;
};

}  // namespace Quest
