/*
 * Tells the player of gifts over a screen: popups are queued, shown one after another, and at the
 * end the layer removes itself and calls back. The static functions first decide whether there is
 * something to tell, then create a layer, set its fields and put it into the scene. The fields
 * must be set before the layer enters, because entering starts loading the pictures, and the
 * popups are built from those fields when loading is done. From then on the popup helper leads,
 * calling back through the listener methods, while update() lets it notice that a popup has ended.
 */
#include "ui/reward/GiftsLayer.h"

#include <set>

#include "data/character/CharacterDataFactory.h"
#include "data/errand/UserErrandDataManager.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/errand/ErrandRewards.h"
#include "ui/errand/NewErrands.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"

using namespace QuestResult;

namespace {

// Relies on the order of the enum: a kind inserted between these two would count as a character
// here.
bool isCharacter(REWARD_KIND kind) {
    return kind >= REWARD_CHARACTER && kind <= REWARD_CHARACTERS_SET;
}

// Bounties, stories and the phone's achievements have screens of their own.
bool hasPopup(const Bonus& bonus) {
    const Reward gift(bonus);
    const bool isSet = gift.kind == REWARD_CHARACTER_SET || gift.kind == REWARD_CHARACTERS_SET;
    // Works on the parsed quantity, so a gift whose reply has none is dropped unless its kind
    // counts as one. A set with "-" for its image has no popup either.
    return gift.quantity > 0 && gift.kind != REWARD_BOUNTY && gift.kind != REWARD_SCENARIO &&
           gift.kind != REWARD_PHONE_ACHIEVEMENT && !(isSet && gift.image == "-");
}

}  // namespace

std::vector<int64_t> GiftsLayer::findCharacters(const Gifts& gifts) {
    // The set removes duplicates and sorts: gifts that lead to the actual characters 7, 3 and 7
    // give {3, 7}. Ids without master data are left out.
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

void GiftsLayer::show(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done,
                      Form form) {
    const UserErrandDataManager& errands = UserErrandDataManager::getInstance();
    // Errand news alone is enough for a layer. Without either, "done" runs before this function
    // returns, so the caller must be ready for it by then.
    const bool hasGifts = std::ranges::any_of(gifts, hasPopup);
    if (!hasGifts && errands.getCompletedErrandGrade() == ERRAND_GRADE_NONE &&
        errands.getNewUnlockedErrands().errandIds.empty()) {
        done();
        return;
    }
    put(screen, create(screen, gifts, std::move(done), form));
}

void GiftsLayer::showAs(RZSceneBase& screen, const Gifts& gifts, const Look& look,
                        std::function<void()> done) {
    if (std::ranges::none_of(gifts, hasPopup)) {
        done();
        return;
    }
    GiftsLayer* layer = create(screen, gifts, std::move(done));
    layer->m_look = look;
    // Errand news is not told here, so it doesn't count in the check above either.
    layer->m_tellsErrands = false;
    put(screen, layer);
}

void GiftsLayer::showTogether(RZSceneBase& screen, const Gifts& gifts,
                              const RewardPopupContent& content, std::function<void()> done) {
    if (std::ranges::none_of(gifts, hasPopup)) {
        done();
        return;
    }
    GiftsLayer* const layer = create(screen, gifts, std::move(done));
    layer->m_together = content;
    layer->m_tellsErrands = false;
    put(screen, layer);
}

void GiftsLayer::announce(RZSceneBase& screen, const RewardPopupContent& notice,
                          std::function<void()> done) {
    put(screen, createNotice(screen, notice, std::move(done)));
}

GiftsLayer* GiftsLayer::createNotice(RZSceneBase& screen, const RewardPopupContent& notice,
                                     std::function<void()> done) {
    GiftsLayer* layer = create(screen, {}, std::move(done));
    layer->m_notices = {notice};
    layer->m_tellsErrands = false;
    return layer;
}

void GiftsLayer::tell(RZSceneBase& screen, const std::vector<RewardPopupContent>& notices,
                      const Gifts& gifts, std::function<void()> done) {
    // With notices there is a layer even if no gift has a popup, and errand news still follows the
    // gifts. Without them show() decides, and may call "done" at once.
    if (notices.empty()) {
        show(screen, gifts, std::move(done));
        return;
    }
    GiftsLayer* const layer = create(screen, gifts, std::move(done));
    layer->m_notices = notices;
    put(screen, layer);
}

void GiftsLayer::put(RZSceneBase& screen, GiftsLayer* layer) {
    if (auto* framed = dynamic_cast<RZNormalScene*>(&screen)) {
        framed->popups().add(layer);
    } else {
        constexpr int kAboveAll = 1000;
        screen.addChild(layer, kAboveAll);
    }
}

GiftsLayer* GiftsLayer::create(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done,
                               Form form) {
    return engine::make<GiftsLayer>(screen, gifts, std::move(done), form);
}

void GiftsLayer::holdBack(const Gifts& gifts, HeldBack& unseen) {
    for (const Bonus& gift : gifts) {
        // Gifts without a popup are not held back, as no popup would come to tell of their coins
        // or jewels.
        if (hasPopup(gift)) {
            unseen.hold(Reward(gift).getFigures());
        }
    }
}

bool GiftsLayer::init(RZSceneBase& screen, const Gifts& gifts, std::function<void()> done,
                      Form form) {
    m_screen = &screen;
    // Filtered once here, so whatever reads m_gifts later needs no check of its own.
    std::ranges::copy_if(gifts, std::back_inserter(m_gifts), hasPopup);
    holdBack(m_gifts, m_unseen);
    m_done = std::move(done);
    m_form = form;
    scheduleUpdate();
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(RewardPopupHelper::TOUCH_PRIORITY);
    addBlackLayer();
    return true;
}

void GiftsLayer::onEnter() {
    RZTouchStopLayer::onEnter();
    // The layer enters again when a screen opened above it closes, so only the first time loads.
    // Later entries finish a visit to a character's details, if one is pending.
    if (!std::exchange(m_isLoading, true)) {
        std::vector<int64_t> characters = findCharacters(m_gifts);
        for (const RewardPopupContent& notice : m_notices) {
            if (notice.characterId > 0) {
                characters.push_back(notice.characterId);
            }
        }
        loadResources(this, m_pictures, RESOURCE_CHARACTERS, characters,
                      {this, &GiftsLayer::showGifts});
    } else if (m_detailClosed) {
        // Emptied before the call, because the callback may open the next details and store a new
        // one, which clearing afterwards would lose.
        std::exchange(m_detailClosed, {})();
    }
}

void GiftsLayer::showGifts() {
    m_popups.setListener(this);
    // The order of adding is the order of telling: notices, gifts, errand news. One common popup
    // wins over the list form, and m_look counts only for gifts told one by one.
    for (const RewardPopupContent& notice : m_notices) {
        m_popups.addNotice(notice, 0);
    }
    if (m_together) {
        m_popups.addRewards({m_gifts.begin(), m_gifts.end()}, 0, *m_together);
    } else if (m_form == Form::List) {
        ErrandRewards::add(m_popups, m_gifts, 0);
    } else {
        for (const Bonus& gift : m_gifts) {
            m_popups.addReward(Reward(gift), 0, m_look ? m_look(gift) : ErrandRewards::of(gift));
        }
    }
    // Let go only when the popups are queued; earlier, the header could show the new figures
    // before the player is told of them.
    m_unseen.letGo();
    if (m_tellsErrands) {
        addErrandNews(m_popups, 1);
    }
    m_popups.showNextPopup();
}

RZCommonMenu* GiftsLayer::getRZCommonMenu() {
    const auto* const framed = dynamic_cast<const RZNormalScene*>(m_screen);
    return framed ? framed->getCommonMenu() : nullptr;
}

void GiftsLayer::update(float) {
    m_popups.checkPopupExecuteEnd();
}

void GiftsLayer::addPopup(engine::Node* popup, std::optional<int> zOrder) {
    addChild(popup, zOrder.value_or(1));
}

void GiftsLayer::showPopupEnd() {
    // Taken out of the member first: a second call then does nothing, and the local copy outlives
    // the layer, which removal may destroy.
    if (const auto done = std::exchange(m_done, {})) {
        removeFromParent();
        done();
    }
}

void GiftsLayer::showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) {
    // If the details open, the popups wait until onEnter() runs again. If not, they go on at once;
    // otherwise they would wait for a return that never comes.
    if (CharacterVisit::justGot().of(userCharacterId).open(*m_screen)) {
        m_detailClosed = std::move(closed);
    } else {
        closed();
    }
}

void GiftsLayer::keyBackClicked() {
    // Marked as handled whatever the current popup does with the key.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    m_popups.backKeyPressed();
}
