/*
 * Builds the row of tabs and reports taps on it through the functions in Taps, without deciding
 * itself what a tab shows. Every tab is a pair of nodes, a picture for the current state and a
 * button for the other, and setCurrent() shows one of the two. A locked tab has a third node over
 * it, which getOpenings() lets others find and remove.
 */
#include "scenes/map/AreaMapTabs.h"

#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/layout/area_map.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::area_map;
using engine::Node;
using Category = MstUnlockLevelModel::UNLOCK_CATEGORY;

namespace {

constexpr int kPriority = -150;

engine::Point placeOf(MapTab tab) {
    // The tabs stand 80 apart: the value 0 gives x 40 and the value 2 gives x 200.
    return {40 + 80 * static_cast<float>(tab), 230};
}

// Only tabs named here can be locked. addLock() relies on that, as at() throws for any other.
const std::map<MapTab, Category> kCategories{
    {MapTab::Event, MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST},
    {MapTab::Challenge, MstUnlockLevelModel::UNLOCK_CATEGORY_CHALLENGE_QUEST}};

RZMenu* createButton(const rzlayout::Layout& picture, const engine::Point& place,
                     const TapAction& action, int priority) {
    auto* item =
        RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(picture.getFilename()));
    item->setPosition(place);
    item->setTapGuardEnabled(false);
    item->enableTapAnimation();
    item->setCallback(action);
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(priority);
    return menu;
}

}  // namespace

AreaMapTabs* AreaMapTabs::create(MapTab current, Taps taps) {
    return engine::make<AreaMapTabs>(current, std::move(taps));
}

bool AreaMapTabs::init(MapTab current, Taps taps) {
    if (!Node::init()) {
        return false;
    }
    m_taps = std::move(taps);
    addChild(UtilityForLayout::createSpriteFromRZLayout(CATEGORY_TAB_BASE));
    addTab(MapTab::Attention, CATEGORY_TAB_0_ON, CATEGORY_TAB_0_OFF);
    addTab(MapTab::Material, CATEGORY_TAB_1_ON, CATEGORY_TAB_1_OFF);
    addTab(MapTab::Event, CATEGORY_TAB_2_ON, CATEGORY_TAB_2_OFF);
    addTab(MapTab::Challenge, CATEGORY_TAB_3_ON, CATEGORY_TAB_3_OFF);
    // Has to follow the addTab() calls, because it goes through m_tabs; a tab added later would
    // show both of its nodes.
    setCurrent(current);
    return true;
}

void AreaMapTabs::addTab(MapTab tab, const rzlayout::Layout& on, const rzlayout::Layout& off) {
    Node* selected = UtilityForLayout::safeCreateForCCSprite(on.getFilename());
    selected->setPosition(placeOf(tab));
    addChild(selected);
    Node* button = createButton(
        off, placeOf(tab),
        [this, tab] {
            SoundManager::playTapSE();
            m_taps.chosen(tab);
        },
        kPriority);
    addChild(button);
    m_tabs[tab] = {.on = selected, .off = button};
    const auto category = kCategories.find(tab);
    if (category != kCategories.end() &&
        !TutorialContentLockUtility::isUnlockContentCategory(category->second)) {
        addLock(tab);
    }
}

void AreaMapTabs::addLock(MapTab tab) {
    const Category category = kCategories.at(tab);
    Node* lock = Node::create();
    lock->setPosition(placeOf(tab));
    // The lock gets a button of its own at priority -151, next to the tab's -150, and lies at
    // depth 1 over it, so that a tap reports the category to locked instead of choosing the tab.
    lock->addChild(createButton(
        CATEGORY_TAB_LOCK_FRAME, {}, [this, category] { m_taps.locked(category); }, kPriority - 1));
    Node* key = UtilityForLayout::safeCreateForCCSprite(CATEGORY_TAB_LOCK_KEY_ICON.getFilename());
    key->setScale(0.6f);
    key->setPosition({0, 4});
    lock->addChild(key, 1);
    if (Node* level = UtilityForLock::createLevelLabel(category)) {
        level->setPosition({0, -12});
        lock->addChild(level, 1);
    }
    addChild(lock, 1);
    m_tabs[tab].lock = lock;
}

void AreaMapTabs::setCurrent(MapTab current) {
    for (const auto& [tab, parts] : m_tabs) {
        parts.on->setVisible(tab == current);
        parts.off->setVisible(tab != current);
    }
}

std::vector<ContentOpening> AreaMapTabs::getOpenings() {
    std::vector<ContentOpening> openings;
    for (const auto& [tab, category] : kCategories) {
        openings.push_back({.category = category,
                            .findLock = [this, tab = tab] { return m_tabs[tab].lock; },
                            .open =
                                [this, tab = tab] {
                                    // The exchange clears the member before the node goes, so no
                                    // pointer to a removed lock is left. A second call finds null,
                                    // and opened is reported once.
                                    if (Node* lock = std::exchange(m_tabs[tab].lock, nullptr)) {
                                        lock->removeFromParent();
                                        m_taps.opened(tab);
                                    }
                                }});
    }
    return openings;
}
