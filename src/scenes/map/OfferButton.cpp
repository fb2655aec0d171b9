/*
 * Builds a button whose mark and lock are child nodes, and whose pointers to them also serve as
 * its state: null means that there is none. Creation decides on both, and each can be taken off
 * later without the other. A mark under a lock is made but hidden, so that unlocking only has to
 * show it.
 */
#include "scenes/map/OfferButton.h"

#include <algorithm>

#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/attention_badge.h"
#include "ui/layout/common.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

OfferButton* OfferButton::create(const std::vector<MapEntry>& offers) {
    using namespace rzlayout::common;
    constexpr engine::Point kMark{47, 25};
    if (offers.empty()) {
        return nullptr;
    }
    auto* button = engine::make<OfferButton>(
        safeCreateForCCSprite(JEWEL_QUEST_SPRITE.getFilename()), nullptr, nullptr);
    if (std::ranges::any_of(offers, [](const MapEntry& entry) { return entry.offer.isNew; })) {
        button->m_mark = RZSSPlayer::create("stone_open_quest_attention_mark.ssd", 0);
        // Without the animation a still picture takes its place.
        if (!button->m_mark) {
            button->m_mark = safeCreateForCCSprite(
                rzlayout::attention_badge::COMMON_ATTENTION_EXCLAMATION.getFilename());
        }
        addChildAt(button, button->m_mark, kMark);
    }
    if (!TutorialContentLockUtility::isUnlockContentCategory(
            MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST)) {
        const engine::Size size = button->getContentSize();
        button->m_lock = safeCreateForCCSprite(JEWEL_QUEST_LOCK_SPRITE.getFilename());
        addChildAt(button, button->m_lock, {size.width / 2, size.height / 2});
        if (button->m_mark) {
            button->m_mark->setVisible(false);
        }
    }
    return button;
}

void OfferButton::unlock() {
    // The pointer is cleared before the node goes, so isLocked turns false and a second call finds
    // no lock to remove.
    if (engine::Node* lock = std::exchange(m_lock, nullptr)) {
        lock->removeFromParent();
    }
    if (m_mark) {
        m_mark->setVisible(true);
    }
}

void OfferButton::removeMark() {
    // Clearing the pointer also keeps a later unlock from touching the removed node.
    if (engine::Node* mark = std::exchange(m_mark, nullptr)) {
        mark->removeFromParent();
    }
}
