/*
 * Plays an unlocking scene on an opponent's card and waits for the player to end it. init puts the
 * card on a dark backdrop and hangs the effect films on it; update watches the lock film and then
 * reveals message and prompt. A tap and the back key both lead to finish, which acts only once the
 * message is visible, so that visibility is the state that links the two halves.
 */
#include "scenes/arena/UnlockedOpponentLayer.h"

#include <utility>

#include "engine/Sprite.h"
#include "scenes/deck/CrewPage.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/login_stamp.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_rival_select_scene;
using engine::Node;

UnlockedOpponentLayer* UnlockedOpponentLayer::create(CrewPage* card, const std::string& words,
                                                     std::function<void()> done) {
    return engine::make<UnlockedOpponentLayer>(card, words, std::move(done));
}

bool UnlockedOpponentLayer::init(CrewPage* card, const std::string& words,
                                 std::function<void()> done) {
    constexpr engine::Point kCard{0, 230};
    constexpr float kMargin = 20;
    constexpr engine::Point kPrompt{160, 100};
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_done = std::move(done);
    addBlackLayer();
    setTouchPriority(TouchPriority::POPUP);
    card->setPosition(kCard);
    card->buildOnce();
    addChild(card);
    // The films become children of the card, so their places are relative to it; negative depths
    // lie behind its content, positive ones in front. The result is null if a film can't be
    // created.
    const auto play = [card](const rzlayout::Layout& film, const engine::Point& place, int depth) {
        RZSSPlayer* const player = RZSSPlayer::create(film.getFilename(), depth > 0 ? 1 : 0);
        if (player) {
            player->setPosition(place);
            card->addChild(player, depth);
        }
        return player;
    };
    play(S_UNLOCK_BACK_LIGHT, S_UNLOCK_BACK_LIGHT.getPoint(), -1);
    play(S_UNLOCK_FRAME_EFFECT, S_UNLOCK_FRAME_EFFECT.getPoint(), -1);
    play(S_UNLOCK_FADE, S_UNLOCK_FADE.getPoint(), 31);
    // Only the lock is remembered, since its end is what update waits for. If it is null, the
    // message appears on the first update.
    m_lock = play(S_PLATE_UNLOCK, S_PLATE_UNLOCK.getCenterPoint(), 32);

    m_message = UtilityForLayout::createSpriteFromRZLayout(P_UNLOCK_MESSAGE_PLATE);
    const engine::Size size = m_message->getContentSize();
    RZTextArea* const text = RZTextArea::createTextAreaAutoResizeHeight(
        words, size.width - kMargin,
        {.pattern = RZTextArea::FONT_PATTERN_12, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition(engine::Rect({}, size).center());
    m_message->addChild(text);
    // Message and prompt are built now but stay hidden until the lock is gone.
    m_message->setVisible(false);
    addChild(m_message);
    m_prompt =
        UtilityForLayout::safeCreateForSSPlayer(rzlayout::login_stamp::TOUCH_ANIM.getFilename());
    m_prompt->setPosition(kPrompt);
    m_prompt->setVisible(false);
    addChild(m_prompt);
    scheduleUpdate();
    return true;
}

void UnlockedOpponentLayer::update(float) {
    if (m_lock && m_lock->isEndOfAnimation()) {
        // Removal can free the player, so the pointer is cleared at once; the null then stands for
        // "lock finished" in the test below.
        m_lock->removeFromParent();
        m_lock = nullptr;
    }
    if (!m_lock) {
        m_message->setVisible(true);
        m_prompt->setVisible(true);
    }
}

void UnlockedOpponentLayer::keyBackClicked() {
    // Set even while the lock still plays and finish does nothing.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    finish();
}

void UnlockedOpponentLayer::finish() {
    if (m_message->isVisible() && m_done) {
        SoundManager::playTapSE();
        // Taken out before removal, which may destroy the layer; the emptied m_done also makes a
        // second tap do nothing.
        const auto done = std::exchange(m_done, {});
        removeFromParent();
        done();
    }
}
