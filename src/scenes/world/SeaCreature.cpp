/*
 * Shows a tappable creature and takes the player through two requests to the server: one reports
 * the catch, the other fetches the gift. The path runs from caught() to offer(), which opens a
 * popup, and from its callback to take() and show(). The node stays alive but hidden meanwhile,
 * and becoming visible again is how a failed or declined catch returns to the start. m_popup is
 * set only while the popup stands over the screen.
 */
#include "scenes/world/SeaCreature.h"

#include <utility>

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/reward/CatchSnsCampaignPopupLayer.h"
#include "ui/reward/Reward.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

SeaCreature* SeaCreature::create(RZNormalScene& screen,
                                 const MstSnsCampaignPostPositionModel& place) {
    return engine::make<SeaCreature>(screen, place);
}

bool SeaCreature::init(RZNormalScene& screen, const MstSnsCampaignPostPositionModel& place) {
    constexpr engine::Size kBody{60, 60};
    m_screen = &screen;
    m_place = place.uniqueId;
    engine::Sprite* const body = engine::Sprite::create();
    body->setContentSize(kBody);
    // Without its picture the body still has its size, so the button is made all the same.
    if (RZSSPlayer* const picture = RZSSPlayer::create(CampaignCatch::pictureOf(place), 0)) {
        picture->setPosition({kBody.width / 2, kBody.height / 2});
        body->addChild(picture);
    }
    RZMenuItemSprite* const button = RZMenuItemSprite::create(body);
    button->setPosition({static_cast<float>(place.coordX), static_cast<float>(place.coordY)});
    button->setCallback([this] {
        if (!m_screen->isBusy()) {
            SoundManager::playTapSE();
            caught();
        }
    });
    RZMenu* const menu = RZMenu::createWithItem(button);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    addChild(menu);
    return true;
}

// Whatever goes wrong, it comes back, and can be caught again.
void SeaCreature::caught() {
    // It hides before the request goes out, not when the answer comes; the callback below brings
    // it back on failure.
    setVisible(false);
    askServer(
        this,
        [place = m_place](RZHttpAgent& agent, AsyncCallback done) {
            CampaignCatch::report(agent, place, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? offer() : setVisible(true);
        });
}

void SeaCreature::offer() {
    // The first callback asks for the gift; the second declines it, gives up the catch and brings
    // the creature back.
    m_popup = CatchSnsCampaignPopupLayer::create([this] { take(); },
                                                 [this] {
                                                     CampaignCatch::letGo();
                                                     setVisible(true);
                                                 });
    m_popup->setOkButtonDelegate({this, &SeaCreature::close});
    m_screen->popups().add(m_popup);
    m_popup->showPopup(nullptr);
}

void SeaCreature::close() {
    // The member is emptied before the popup is removed, so a second call finds null and does
    // nothing.
    if (CatchSnsCampaignPopupLayer* const popup = std::exchange(m_popup, nullptr)) {
        popup->removeFromParent();
    }
}

void SeaCreature::take() {
    askServer(
        this,
        [place = m_place](RZHttpAgent& agent, auto done) {
            CampaignCatch::take(agent, place, done);
        },
        std::function<void(ASYNC_RESULT, std::vector<CampaignCatch::Gift>)>(
            [this](ASYNC_RESULT result, const std::vector<CampaignCatch::Gift>& gifts) {
                // There are three outcomes. Gifts keep the popup open to show them, success
                // without gifts closes it and leaves the creature hidden, and a failure closes it
                // and brings the creature back unless the gift has come.
                if (result == ASYNC_RESULT_SUCCESS && !gifts.empty()) {
                    show(gifts);
                    return;
                }
                // Without an answer it may have come all the same.
                if (result != ASYNC_RESULT_SUCCESS && !CampaignCatch::hasCome(m_place)) {
                    setVisible(true);
                }
                close();
            }));
}

void SeaCreature::show(const std::vector<CampaignCatch::Gift>& gifts) {
    // The list must not be empty, which take() has checked. Only the first gift is shown, however
    // many came.
    const CampaignCatch::Gift& gift = gifts.front();
    m_popup->showReward({gift.kind, gift.quantity, gift.id});
}
