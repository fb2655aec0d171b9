/*
 * Plays an animation once over the whole screen and lets other nodes take part in it. Guests copy
 * the place, scale and turn of an animation part in every update(), while extras and the button
 * appear when the film reaches their marks. Marks lead through watch() to reach(), which reveals
 * whatever waits for them. The button, or the back key once the button is visible, ends the film.
 */
#include "ui/reward/ResultFilm.h"

#include <algorithm>
#include <utility>

#include "sound/SoundManager.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

// When this gives null, "done" has not been called and won't be, so the caller has to go on by
// itself.
ResultFilm* ResultFilm::create(const Content& content, std::function<void()> done) {
    // A button whose picture is missing can't be pressed.
    const bool hasButton = content.button && content.button->getContentSize() != engine::Size();
    return hasButton && UtilityForFile::isExistFile(content.file)
               ? engine::make<ResultFilm>(content, std::move(done))
               : nullptr;
}

bool ResultFilm::init(const Content& content, std::function<void()> done) {
    m_player = RZSSPlayer::create(content.file, 1, content.pictures);
    if (!RZTouchStopLayer::init() || !m_player) {
        return false;
    }
    addBlackLayer();
    setTouchPriority(TouchPriority::POPUP);
    m_done = std::move(done);
    m_player->setPosition(content.place);
    addChild(m_player);
    for (const Guest& guest : content.guests) {
        if (guest.node) {
            // Hidden until update() has found the part, or the guest would show for a moment in
            // the wrong place.
            guest.node->setVisible(false);
            m_player->addChild(guest.node);
            m_followers.push_back({guest, guest.node, guest.mark.empty()});
        }
    }
    // A loop of its own, after all guests are gathered: for a mark that the film lacks, watch()
    // calls reach() at once, which sees only the followers already listed.
    for (const Follower& follower : m_followers) {
        watch(follower.guest.mark);
    }
    for (const auto& [mark, node] : content.extras) {
        if (node) {
            addChild(node);
            reveal(node, mark);
        }
    }
    m_menu = UtilityForLayout::packageCommonButton(content.button, TouchPriority::POPUP - 1);
    // Hidden before reveal(), which leaves a node as it is when the film lacks the mark. For
    // extras that means visible, for the button hidden until the end.
    m_menu->setVisible(false);
    addChild(m_menu);
    content.button->setCallback([this] {
        SoundManager::playTapSE();
        finish();
    });
    reveal(m_menu, content.buttonMark);
    // A film without the mark ends, too.
    playToEnd(m_player, [this](engine::Node*) { m_menu->setVisible(true); });
    scheduleUpdate();
    return true;
}

// Things whose mark the film lacks are there from the beginning; the button waits for its end.
void ResultFilm::reveal(engine::Node* node, const std::string& mark) {
    if (!mark.empty() && m_player->getFrameNoOfTag(mark) >= 0) {
        node->setVisible(false);
        m_hidden.emplace_back(mark, node);
        watch(mark);
    }
}

void ResultFilm::watch(const std::string& mark) {
    if (m_player->getFrameNoOfTag(mark) >= 0) {
        // Setting the action again for a shared mark loses nothing, because reach() goes through
        // all that wait for it.
        m_player->setCallbackWithTag(mark, [this, mark](engine::Node*) { reach(mark); });
    } else {
        reach(mark);
    }
}

void ResultFilm::reach(const std::string& mark) {
    for (Follower& follower : m_followers) {
        // Once revealed, a guest stays so; whether it is seen then depends on its part in
        // update().
        follower.isRevealed |= follower.guest.mark == mark;
    }
    for (const auto& [awaited, node] : m_hidden) {
        if (awaited == mark) {
            node->setVisible(true);
        }
    }
}

void ResultFilm::update(float) {
    for (const Follower& follower : m_followers) {
        LTSSPartState part;
        const bool isThere =
            follower.isRevealed && m_player->getPartState(part, follower.guest.part) && part.sprite;
        follower.node->setVisible(isThere);
        if (isThere) {
            // With the part at (40, 10) and an offset of (0, -5) the guest goes to (40, 5); a
            // fixed one stays at (0, -5).
            const engine::Point origin =
                follower.guest.isFixed ? engine::Point() : engine::Point{part.x, part.y};
            follower.node->setPosition(origin + follower.guest.offset);
            follower.node->setScaleX(part.sprite->getScaleX());
            follower.node->setScaleY(part.sprite->getScaleY());
            follower.node->setRotation(part.sprite->getRotation());
        }
    }
}

void ResultFilm::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_menu->isVisible()) {
        SoundManager::playTapSE();
        finish();
    }
}

void ResultFilm::finish() {
    // Button and back key may both get here; only the first finds the callback. The local copy is
    // needed because removal may destroy the layer.
    if (const auto done = std::exchange(m_done, {})) {
        removeFromParent();
        done();
    }
}
