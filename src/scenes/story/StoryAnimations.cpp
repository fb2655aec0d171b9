/*
 * Runs a story's animations in numbered slots and lets the story wait for them through holds,
 * which are let go by setting them to null. play fills a slot, and the end of the animation or a
 * mark inside it releases the holds. The other commands pick their slots through change. A slot is
 * busy until its animation ends; a kept one then leaves its last picture standing in a slot that
 * is free again. Playing there moves the old picture to m_covered, where it stays until everything
 * is stopped.
 */
#include "scenes/story/StoryAnimations.h"

namespace {

constexpr const char* PAUSE_MARK = "pause";
constexpr const char* GO_ON_MARK = "ctrl";
constexpr float FRAMES_PER_SECOND = 60;

// The mode is read when an animation starts, so a later change doesn't move those already showing.
int depthOfMode(int mode) {
    return mode == 1 ? 4 : mode == 2 ? 202 : 251;
}

}  // namespace

// A negative slot means all that have a player, busy or not. A number means that slot alone, and
// only while it is busy unless isKeptMeant is set: a kept picture in slot 3 can be moved by its
// number but not coloured. A number out of range matches nothing.
template <class Change>
void StoryAnimations::change(int slot, const Change& change, bool isKeptMeant) {
    for (int i = 0; i < static_cast<int>(m_slots.size()); ++i) {
        const bool isMeant = i == slot && (m_slots[i].isBusy || isKeptMeant);
        if (m_slots[i].player && (slot < 0 || isMeant)) {
            change(m_slots[i]);
        }
    }
}

float StoryAnimations::play(int index, const std::string& file, const Look& look,
                            const StoryHold& hold) {
    // A busy slot isn't replaced: the new animation is dropped, and 0 seconds are returned as for
    // a missing file.
    if (index < 0 || index >= static_cast<int>(m_slots.size()) || m_slots[index].isBusy) {
        return 0;
    }
    RZSSPlayer* const player = RZSSPlayer::create(file, look.isEndless ? 0 : 1, m_changes, true);
    if (!player) {
        return 0;
    }
    player->setNoCache(true);
    player->setPosition(look.position);
    // The sign mirrors the picture: flipped at 50 percent gives -0.5.
    player->setScaleX((look.isFlipped ? -1 : 1) * look.scaleXPercent / 100.0f);
    player->setScaleY(look.scaleYPercent / 100.0f);
    player->setCallbackForEndOfAnimation(
        [this, index, isKept = look.isKept](engine::Node*) { ended(index, isKept); });
    player->setCallbackWithTag(PAUSE_MARK, [this, index](engine::Node*) { pausedByMark(index); });
    // This mark lets the story go on while the animation keeps running.
    player->setCallbackWithTag(
        GO_ON_MARK, [this, index](engine::Node*) { m_slots[index].untilMark = nullptr; });
    m_layer.addChild(player, depthOfMode(m_depthMode));

    Slot& slot = m_slots[index];
    if (slot.player) {
        m_covered.push_back(slot.player);
    }
    // An endless animation gets no hold, since its end would never come to release it.
    slot = {.player = player, .isBusy = true, .untilEnd = look.isEndless ? nullptr : hold};
    // 90 frames give 1.5 seconds.
    return player->getTotalFrame() / FRAMES_PER_SECOND;
}

void StoryAnimations::ended(int index, bool isKept) {
    Slot& slot = m_slots[index];
    if (!isKept) {
        slot.player->removeFromParent();
        slot.player = nullptr;
    }
    slot.isBusy = false;
    // Releases the hold for a mark as well, so an animation that ends without reaching one doesn't
    // block the story.
    slot.untilEnd = slot.untilMark = nullptr;
}

void StoryAnimations::pausedByMark(int index) {
    Slot& slot = m_slots[index];
    // In the last frame it would come upon the same mark again.
    if (slot.player->getCurrentFrame() + 1 < slot.player->getTotalFrame()) {
        slot.player->next();
    }
    slot.player->pause();
    slot.isPaused = true;
    // The area is taken while the picture stands still; replay erases it before the animation
    // moves on.
    slot.player->updateMsgRect();
    // The end doesn't come either as long as it stands still.
    slot.untilMark = slot.untilEnd = nullptr;
}

void StoryAnimations::stop(int slot) {
    // Covered pictures have no slot number any more, so only stopping everything reaches them.
    if (slot < 0) {
        for (const engine::Ref<RZSSPlayer>& player : std::exchange(m_covered, {})) {
            player->removeFromParent();
        }
    }
    change(slot, [](Slot& each) {
        each.player->removeFromParent();
        // Emptying the slot also drops its holds, so a story that waited for this animation goes
        // on.
        each = {};
    });
}

void StoryAnimations::pause(int slot) {
    // Keeps the holds, unlike a pause by a mark, so a story that waits for the end waits through
    // the pause too.
    change(slot, [](Slot& each) {
        each.player->pause();
        each.isPaused = true;
    });
}

void StoryAnimations::replay(int slot) {
    change(slot, [](Slot& each) {
        each.player->eraseMsgRect();
        each.player->play();
        each.isPaused = false;
    });
}

void StoryAnimations::setColor(int slot, const engine::Color3& color) {
    change(slot, [&](Slot& each) { each.player->setColor(color.r, color.g, color.b); });
}

void StoryAnimations::move(int slot, const engine::Point& offset, float seconds,
                           const StoryHold& hold) {
    const auto moveIt = [&](Slot& each) {
        each.player->runAction(holding(engine::MoveBy::create(seconds, offset), hold));
    };
    // Kept pictures can be moved as well. With a negative slot, the movements of all players share
    // the one hold.
    change(slot, moveIt, true);
}

void StoryAnimations::await(int slot, const StoryHold& hold) {
    change(slot, [&](Slot& each) {
        // One that stands still, or an endless one without marks, would hold the story up for ever.
        if (slot >= 0 && !each.isPaused && (each.player->getLoop() > 0 || hasMark(*each.player))) {
            // Replaces an earlier hold for a mark. The next mark releases it, or the end if none
            // comes.
            each.untilMark = hold;
        }
    });
}

bool StoryAnimations::hasMark(const RZSSPlayer& player) const {
    // A negative frame number means that the tag is missing; 0 is a valid frame.
    return player.getFrameNoOfTag(PAUSE_MARK) >= 0 || player.getFrameNoOfTag(GO_ON_MARK) >= 0;
}

std::optional<engine::Rect> StoryAnimations::messageRect(int slot) const {
    if (slot < 0 || slot >= static_cast<int>(m_slots.size()) || !m_slots[slot].player) {
        return std::nullopt;
    }
    const engine::Rect rect = m_slots[slot].player->getMsgRect();
    // An area without width counts as none.
    return rect.width > 0 ? std::optional(rect) : std::nullopt;
}
