/*
 * Lets the player take the gift of a caught creature and tells what it gave. The node hangs in the
 * screen's base layer while its popup is open: sharing runs take(), whose answer reaches show(),
 * and the popup's OK runs close(). From there tellRest() announces the remaining gifts one by one,
 * and end() removes the node and reports to the caller.
 */
#include "ui/reward/CreatureGift.h"

#include <utility>

#include "ui/frame/RZCommonMenu.h"
#include "ui/reward/CatchSnsCampaignPopupLayer.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/TouchPriority.h"

namespace {

Reward rewardOf(const CampaignCatch::Gift& gift) {
    return {gift.kind, gift.quantity, gift.id};
}

}  // namespace

void CreatureGift::offer(RZNormalScene& screen, int placeId, Done done) {
    screen.getBaseLayer()->addChild(engine::make<CreatureGift>(screen, placeId, std::move(done)));
}

bool CreatureGift::init(RZNormalScene& screen, int placeId, Done done) {
    m_screen = &screen;
    m_place = placeId;
    m_done = std::move(done);
    m_popup = CatchSnsCampaignPopupLayer::create([this] { take(); }, CampaignCatch::letGo);
    // The popup may lie over the greetings.
    m_popup->setTouchPriority(TouchPriority::POPUP);
    m_popup->setOkButtonDelegate({this, &CreatureGift::close});
    screen.popups().add(m_popup);
    m_popup->showPopup(nullptr);
    return true;
}

void CreatureGift::take() {
    askServer(
        this,
        [place = m_place](RZHttpAgent& agent, auto done) {
            CampaignCatch::take(agent, place, done);
        },
        std::function<void(ASYNC_RESULT, std::vector<CampaignCatch::Gift>)>(
            [this](ASYNC_RESULT result, const std::vector<CampaignCatch::Gift>& gifts) {
                show(result, gifts);
            }));
}

void CreatureGift::show(ASYNC_RESULT result, const std::vector<CampaignCatch::Gift>& gifts) {
    // Without an answer the gift may have come all the same.
    m_isTaken = result == ASYNC_RESULT_SUCCESS || CampaignCatch::hasCome(m_place);
    if (result == ASYNC_RESULT_SUCCESS && !gifts.empty()) {
        // The first gift goes into the popup that is still open; the others wait until close().
        m_rest.assign(gifts.begin() + 1, gifts.end());
        m_hasJewels = gifts.front().kind == QuestResult::REWARD_JEWEL;
        m_popup->showReward(rewardOf(gifts.front()));
        return;
    }
    close();
    if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
        if (RZSceneBase* const news = ScreenEntries::importantNews.create({})) {
            m_screen->pushScene(news);
        }
    }
}

void CreatureGift::close() {
    // Emptying m_popup first makes a second call do nothing, so the rest is told once.
    if (CatchSnsCampaignPopupLayer* const popup = std::exchange(m_popup, nullptr)) {
        popup->removeFromParent();
        if (m_hasJewels && m_screen->getCommonMenu()) {
            m_screen->getCommonMenu()->getHeader().playMagicStoneAnimation();
        }
        tellRest();
    }
}

void CreatureGift::tellRest() {
    if (m_rest.empty()) {
        end();
        return;
    }
    const RewardPopupContent next = RewardPopupContent::of(rewardOf(m_rest.front()));
    // Taken out before the announcement, as its callback comes back here. With three gifts m_rest
    // holds two at first, and the third call finds it empty and ends.
    m_rest.erase(m_rest.begin());
    GiftsLayer::announce(*m_screen, next, [this] { tellRest(); });
}

void CreatureGift::end() {
    // Both are held in locals because removeFromParent() may destroy this node, and its members
    // can't be read after that.
    const Done done = std::exchange(m_done, {});
    const bool isTaken = m_isTaken;
    removeFromParent();
    done(isTaken);
}
