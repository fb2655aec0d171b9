/*
 * Loads the pictures of the characters among the errand bonuses, then queues the bonuses in a
 * helper that shows popup after popup. The layer is the helper's listener: it adds the popups,
 * opens a character's detail screen and, at the end, removes itself and calls "done".
 */
#include "app/boot/ErrandRewardsLayer.h"

#include <set>

#include "data/character/CharacterDataFactory.h"
#include "data/errand/UserErrandDataManager.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/ScreenEntries.h"

using namespace QuestResult;

namespace {

bool isCharacter(REWARD_KIND kind) {
    // Relies on the order of the enum: a new kind placed between these two counts as a character
    // as well.
    return kind >= REWARD_CHARACTER && kind <= REWARD_CHARACTERS_SET;
}

// Whose pictures the popups show.
std::vector<int64_t> findCharacters(const std::vector<Bonus>& bonuses) {
    // A set, so a character that comes with several bonuses is loaded once.
    std::set<int64_t> ids;
    for (const Bonus& bonus : bonuses) {
        if (isCharacter(bonus.kind)) {
            const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
                static_cast<int>(Reward(bonus).id));
            if (character) {
                ids.insert(character->getActualCharacterId());
            }
        }
    }
    return {ids.begin(), ids.end()};
}

}  // namespace

ErrandRewardsLayer* ErrandRewardsLayer::create(RZSceneBase& screen, std::function<void()> done) {
    return engine::make<ErrandRewardsLayer>(screen, std::move(done));
}

bool ErrandRewardsLayer::init(RZSceneBase& screen, std::function<void()> done) {
    m_screen = &screen;
    m_done = std::move(done);
    scheduleUpdate();
    return Layer::init();
}

void ErrandRewardsLayer::onEnter() {
    Layer::onEnter();
    // The layer is entered again when the detail screen closes. Only the first time does the
    // exchange give false and start the loading.
    if (!std::exchange(m_isLoading, true)) {
        loadResources(this, m_pictures, RESOURCE_CHARACTERS,
                      findCharacters(UserErrandDataManager::getInstance().getBonuses()),
                      {this, &ErrandRewardsLayer::show});
    } else if (m_detailClosed) {
        // The member is emptied before the call, so the callback can open another detail screen
        // and store a new callback there.
        std::exchange(m_detailClosed, {})();
    }
}

void ErrandRewardsLayer::show() {
    UserErrandDataManager& errands = UserErrandDataManager::getInstance();
    m_rewards.setListener(this);
    for (const Bonus& bonus : errands.getBonuses()) {
        m_rewards.addReward(Reward(bonus), 0);
    }
    // Comes after the loop, which still reads the bonuses from the manager.
    errands.finish();
    m_rewards.showNextPopup();
}

void ErrandRewardsLayer::update(float) {
    m_rewards.checkPopupExecuteEnd();
}

void ErrandRewardsLayer::addPopup(engine::Node* popup, std::optional<int> zOrder) {
    addChild(popup, zOrder.value_or(1));
}

void ErrandRewardsLayer::showPopupEnd() {
    // Moved to a local first, since removing the layer may destroy it; no member is touched after
    // that. A second call finds nothing and does nothing.
    if (const auto done = std::exchange(m_done, {})) {
        removeFromParent();
        done();
    }
}

void ErrandRewardsLayer::showCharacterDetail(uint64_t userCharacterId,
                                             std::function<void()> closed) {
    RZSceneBase* const detail = ScreenEntries::characterDetail.create(userCharacterId);
    if (detail && m_screen->pushScene(detail)) {
        m_detailClosed = std::move(closed);
    } else {
        // No screen was opened, so no onEnter will follow; the callback has to be called here or
        // the helper would never hear that the detail is closed.
        closed();
    }
}

void ErrandRewardsLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    m_rewards.backKeyPressed();
}
