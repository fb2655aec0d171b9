/*
 * Shows a campaign's creature on a map and lets the player catch it with a tap. An empty button
 * follows the body of the animation; a tap fades the creature out and reports the catch to the
 * server. Success leads to the offer of the gift, and the creature stays away only if that is
 * taken; in the other cases comeBack() shows it again.
 */
#include "ui/reward/NoticeCreature.h"

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/WeakPointer.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/reward/CreatureGift.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

NoticeCreature* NoticeCreature::create(RZNormalScene& screen,
                                       const MstSnsCampaignPostPositionModel& place) {
    return engine::make<NoticeCreature>(screen, place);
}

bool NoticeCreature::init(RZNormalScene& screen, const MstSnsCampaignPostPositionModel& place) {
    constexpr engine::Size kBody{60, 60};
    const engine::Point at{static_cast<float>(place.coordX), static_cast<float>(place.coordY)};
    m_screen = &screen;
    m_place = place.uniqueId;
    m_picture = RZSSPlayer::create(CampaignCatch::pictureOf(place, Clock::wallSeconds()), 0);
    // update() reads the picture unchecked, so it is scheduled only with one. Without it the
    // button keeps the size and place set below, and the catch still works.
    if (m_picture) {
        m_picture->setPosition(at);
        addChild(m_picture);
        scheduleUpdate();
    }
    m_button = RZMenuItemSprite::create(engine::Sprite::create());
    m_button->setContentSize(kBody);
    // Half a body lower than the picture's point: for a place at (100, 200) the button is at (100,
    // 170).
    m_button->setPosition(at - engine::Point{0, kBody.height / 2});
    m_button->setCallback([this] {
        if (!m_screen->isBusy() && !m_screen->isUnderWay()) {
            SoundManager::playTapSE();
            caught();
        }
    });
    RZMenu* const menu = RZMenu::createWithItem(m_button);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    addChild(menu);
    comeBack();
    return true;
}

// The creature can be caught wherever its body is.
void NoticeCreature::update(float) {
    LTSSPartState body;
    if (m_picture->getPartState(body, "body") && body.sprite) {
        // From the sprite's space to the world and back into this node's, which is also the
        // button's, since the menu lies at (0, 0). In a frame without the body the button keeps
        // its last area.
        const engine::Rect area = body.sprite->getNodeToWorldTransform()
                                      .then(getNodeToWorldTransform().inverted())
                                      .apply(engine::Rect({}, body.sprite->getContentSize()));
        m_button->setContentSize(area.size());
        m_button->setPosition(area.center());
    }
}

// Whatever goes wrong, the creature comes back, and can be caught again.
void NoticeCreature::comeBack() {
    constexpr float kComing = 0.25F;
    // An answer may come before the 0.2 seconds of fading out are over; the pending Hide would
    // then make the returned creature vanish again.
    stopAllActions();
    setVisible(true);
    UtilityForKorvel::setAllOpacity(this, 0);
    UIAnimation::fadeInAll(this, nullptr, kComing);
}

void NoticeCreature::caught() {
    constexpr float kGoing = 0.2F;
    UIAnimation::fadeOutAll(this, engine::Hide::create(), kGoing);
    askServer(
        this,
        [place = m_place](RZHttpAgent& agent, AsyncCallback done) {
            CampaignCatch::report(agent, place, std::move(done));
        },
        [this](ASYNC_RESULT result) { answered(result); });
}

void NoticeCreature::answered(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        // The player may decide after the map and its creature are gone, hence whileAlive.
        CreatureGift::offer(*m_screen, m_place, whileAlive(this, [this](bool isTaken) {
            if (!isTaken) {
                comeBack();
            }
        }));
        return;
    }
    comeBack();
    RZSceneBase* const news =
        result == ASYNC_RESULT_IMPORTANT_NEWS ? ScreenEntries::importantNews.create({}) : nullptr;
    if (news) {
        m_screen->pushScene(news);
    }
}
