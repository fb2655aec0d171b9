/*
 * Makes a button from an empty sprite that only gives the finger its area, and hangs an animation
 * and, if need be, a lock on it. init decides about the lock once; unlock removes it and shows the
 * picture that was hidden until then. The places are given in the coordinates around the button
 * and become its own by subtracting the finger area's origin.
 */
#include "scenes/world/SeaModeButton.h"

#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/adventure_menu.h"
#include "ui/layout/world_map_voyage.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;
using engine::Sprite;

namespace {

constexpr auto kVoyageUnlock = MstUnlockLevelModel::UNLOCK_CATEGORY_VOYAGE;

// Key hole and level hang on the lock's own sprite, so removing that one node takes all of it
// away.
engine::Node* createLock() {
    constexpr Point kKeyHole{68, 52};
    Sprite* const lock =
        UtilityForLayout::safeCreateForCCSprite("worldmap_lockicon_grandvoyage.png");
    UtilityForKorvel::addChildAt(lock,
                                 UtilityForLayout::safeCreateForCCSprite(
                                     rzlayout::adventure_menu::NORMAL_KEY_HOLE.getFilename()),
                                 kKeyHole);
    auto* const level =
        RZLabelAtlas::create(std::to_string(MstUnlockLevelModel::getUnlockLevel(kVoyageUnlock)),
                             RZLabelAtlas::FONT_TYPE_TUTORIAL_LOCKLEVEL);
    UtilityForKorvel::addChildAt(
        lock, level, rzlayout::world_map_voyage::FONT_VOYAGE_LOCK_LEVEL_POS.getPoint(), {0, 0.5F});
    return lock;
}

}  // namespace

SeaModeButton* SeaModeButton::create(bool isVoyage) {
    return engine::make<SeaModeButton>(isVoyage);
}

bool SeaModeButton::init(bool isVoyage) {
    constexpr Point kPicture{269, 454};  // which hangs below that point
    constexpr Point kLock{259, 382};
    const engine::Rect finger =
        isVoyage ? engine::Rect{229, 354, 80, 70} : engine::Rect{206, 347, 110, 70};
    Sprite* const blank = Sprite::create();
    blank->setContentSize(finger.size());
    if (!init(blank, nullptr, nullptr)) {
        return false;
    }
    enableTapAnimation();
    setPosition({finger.midX(), finger.midY()});
    m_picture = UtilityForLayout::safeCreateForSSPlayer(isVoyage ? "grandvoyage_mainstory_btn.ssd"
                                                                 : "world_map_grandvoyage_btn.ssd");
    // For the way back from the voyages this gives {269 - 229, 454 - 354} = {40, 100}, the middle
    // of an area 80 wide.
    UtilityForKorvel::addChildAt(this, m_picture, kPicture - finger.origin());
    if (!isVoyage && !TutorialContentLockUtility::isUnlockContentCategory(kVoyageUnlock)) {
        m_picture->setVisible(false);
        // The lock is placed by its key hole, where it breaks open.
        constexpr Point kHole{2, 18};
        m_lock = createLock();
        const engine::Size size = m_lock->getContentSize();
        // Place and anchor are moved by the same kHole, so the lock's middle stays at kLock
        // whatever its size. A lock of 100 by 100 gets the anchor {0.52, 0.68}.
        UtilityForKorvel::addChildAt(this, m_lock, kLock + kHole - finger.origin(),
                                     {0.5F + kHole.x / size.width, 0.5F + kHole.y / size.height});
    }
    return true;
}

void SeaModeButton::unlock() {
    // The member is emptied first: getLock never hands out a removed lock, and a second call finds
    // nothing to remove.
    if (engine::Node* const lock = std::exchange(m_lock, nullptr)) {
        lock->removeFromParent();
    }
    m_picture->setVisible(true);
}

void SeaModeButton::setFree(bool isFree) {
    constexpr engine::Color3 kBright{255, 255, 255};
    constexpr engine::Color3 kGrey{128, 128, 128};
    // Colours the whole tree only on a change. The lock keeps its colours.
    if (std::exchange(m_isFree, isFree) != isFree) {
        UtilityForKorvel::setColorRecursive(m_picture, isFree ? kBright : kGrey);
    }
}
