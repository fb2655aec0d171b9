#include "ui/reward/GiftsLayer.h"

#include <set>

#include "data/character/CharacterDataFactory.h"
#include "data/errand/UserErrandDataManager.h"
#include "framework/core/Log.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZSceneBase.h"
#include "ui/scene/ScreenEntries.h"

using namespace QuestResult;

namespace {

constexpr int kDepth = 1000;

bool isCharacter(REWARD_KIND kind) {
    return kind >= REWARD_CHARACTER && kind <= REWARD_CHARACTERS_SET;
}

// Whose pictures the popups show.
std::vector<int64_t> findCharacters(const GiftsLayer::Gifts& gifts) {
    std::set<int64_t> ids;
    for (const Bonus& gift : gifts) {
        if (isCharacter(gift.kind)) {
            const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
                static_cast<int>(Reward(gift).id));
            if (character) {
                ids.insert(character->getActualCharacterId());
            }
        }
    }
    return {ids.begin(), ids.end()};
}

// Bounties, stories and the phone's achievements have screens of their own.
bool hasPopup(const Reward& gift) {
    const bool isSet = gift.kind == REWARD_CHARACTER_SET || gift.kind == REWARD_CHARACTERS_SET;
    return gift.quantity > 0 && gift.kind != REWARD_BOUNTY && gift.kind != REWARD_SCENARIO &&
           gift.kind != REWARD_PHONE_ACHIEVEMENT && !(isSet && gift.image == "-");
}

}  // namespace

void GiftsLayer::show(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done) {
    if (UserErrandDataManager::getInstance().isUnlockedNewErrandGrade()) {
        notBuilt("popup of new errands");
    }
    if (std::ranges::none_of(gifts, [](const Bonus& gift) { return hasPopup(Reward(gift)); })) {
        done();
        return;
    }
    screen.addChild(create(screen, gifts, std::move(done)), kDepth);
}

GiftsLayer* GiftsLayer::create(RZSceneBase& screen, const Gifts& gifts,
                               std::function<void()> done) {
    return engine::make<GiftsLayer>(screen, gifts, std::move(done));
}

bool GiftsLayer::init(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done) {
    m_screen = &screen;
    m_gifts = gifts;
    m_done = std::move(done);
    scheduleUpdate();
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(RewardPopupHelper::TOUCH_PRIORITY + 1);
    return true;
}

void GiftsLayer::onEnter() {
    RZTouchStopLayer::onEnter();
    if (!std::exchange(m_isLoading, true)) {
        loadResources(this, m_pictures, RESOURCE_CHARACTERS, findCharacters(m_gifts),
                      {this, &GiftsLayer::showGifts});
    } else if (m_detailClosed) {
        std::exchange(m_detailClosed, {})();
    }
}

void GiftsLayer::showGifts() {
    m_popups.setListener(this);
    for (const Bonus& bonus : m_gifts) {
        if (const Reward gift(bonus); hasPopup(gift)) {
            m_popups.addReward(gift, 0);
        }
    }
    m_popups.showNextPopup();
}

void GiftsLayer::update(float) {
    m_popups.checkPopupExecuteEnd();
}

void GiftsLayer::addPopup(engine::Node* popup, std::optional<int> zOrder) {
    addChild(popup, zOrder.value_or(1));
}

void GiftsLayer::showPopupEnd() {
    if (const auto done = std::exchange(m_done, {})) {
        removeFromParent();
        done();
    }
}

void GiftsLayer::showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) {
    RZSceneBase* const detail = ScreenEntries::characterDetail.create(userCharacterId);
    if (detail && m_screen->pushScene(detail)) {
        m_detailClosed = std::move(closed);
    } else {
        closed();
    }
}

void GiftsLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    m_popups.backKeyPressed();
}
