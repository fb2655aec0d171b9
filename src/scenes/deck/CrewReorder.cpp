/*
 * Lets the player drag the members of a crew onto each other to exchange their places. All changes
 * go to a draft opened in init(); after each exchange showMembers() builds the members anew from
 * it. While m_held is not -1, it names the dragged place, m_finger the finger and m_home where the
 * icon came from. finish() keeps the draft, removes the layer and reports back. Screen and visit
 * are held as pointers and must outlive the layer.
 */
#include "scenes/deck/CrewReorder.h"

#include <utility>

#include "scenes/deck/CrewKind.h"
#include "scenes/deck/CrewPopups.h"
#include "sound/SoundManager.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

namespace {

constexpr int kPriority = TouchPriority::POPUP;
// Members lie at depth 1; the one being dragged must be drawn over them.
constexpr int kHeldDepth = 50;

}  // namespace

CrewReorder* CrewReorder::create(RZNormalScene& screen, const CrewVisit& visit, size_t page,
                                 std::function<void()> done) {
    return engine::make<CrewReorder>(screen, visit, page, std::move(done));
}

bool CrewReorder::init(RZNormalScene& screen, const CrewVisit& visit, size_t page,
                       std::function<void()> done) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_visit = &visit;
    m_page = page;
    const CrewKind& kind = *visit.kind;
    m_draft = kind.open(visit, page);
    m_done = std::move(done);
    setTouchPriority(kPriority);
    setKeyEnabled(true);
    addBlackLayer();
    // The title's back button and the reorder button do the same, as does the back key: each keeps
    // the new order, and none discards it.
    const auto finish = [this] {
        SoundManager::playTapSE();
        this->finish();
    };
    RZMenu* title = UtilityForScene::createTitleAndBackButtonMenu(
        kind.title, finish, visit.getTitleLook(), kPriority - 1);
    title->setPositionY(title->getPositionY() + kind.titleRaise);
    addChild(title, 1);
    addChild(
        UtilityForLayout::createCCMenuFromRZLayout(kind.reorderButton, finish, -1, kPriority - 1),
        1);
    showMembers();
    return true;
}

void CrewReorder::showMembers() {
    if (m_crew) {
        m_crew->removeFromParent();
    }
    m_crew = engine::Node::create();
    addChild(m_crew, 2);
    // The old entries point to nodes that went with the old crew, so they are cleared before
    // anything can use them.
    m_members.clear();
    const CrewKind& kind = *m_visit->kind;
    if (kind.createOrderInfo) {
        m_crew->addChild(kind.createOrderInfo(*m_draft));
    }
    for (int place = 0; place < m_draft->countPlaces(); ++place) {
        // Each place gets an entry, even one without a node, so that an index in the list is also
        // the place in the draft.
        m_members.push_back(kind.createMember(*m_visit, m_page, *m_draft, place));
        if (engine::Node* const member = m_members.back().node) {
            m_crew->addChild(member, 1);
        }
    }
}

int CrewReorder::find(const engine::Point& point) const {
    for (size_t place = 0; place < m_members.size(); ++place) {
        const int index = static_cast<int>(place);
        // The held icon is skipped because it lies under the finger itself and would hide the one
        // it is dropped on. The bounding box is in the parent's coordinates, hence the conversion.
        const engine::Node* const icon = m_members[place].icon;
        // Some icons stand in a node that is drawn smaller.
        if (index != m_held && !m_draft->isFixed(index) && icon &&
            icon->getBoundingBox().contains(icon->getParent()->convertToNodeSpace(point))) {
            return index;
        }
    }
    return -1;
}

// ---- dragging -----------------------------------------------------------------------------------

bool CrewReorder::ccTouchBegan(engine::Touch* touch) {
    // A second finger may come down during a drag; the member held so far goes home first.
    putDown();
    const int place = find(touch->getLocation());
    // An empty place can be found, as a target to drop on, but there is nobody in it to pick up.
    if (place >= 0 && m_draft->at(place)) {
        m_held = place;
        m_finger = touch->getId();
        m_home = m_members[place].icon->getPosition();
        m_crew->reorderChild(m_members[place].node, kHeldDepth);
    }
    return true;
}

void CrewReorder::ccTouchMoved(engine::Touch* touch) {
    if (m_held >= 0 && touch->getId() == m_finger) {
        engine::Node* const icon = m_members[m_held].icon;
        icon->setPosition(icon->getParent()->convertToNodeSpace(touch->getLocation()));
    }
}

void CrewReorder::ccTouchEnded(engine::Touch* touch) {
    if (touch->getId() != m_finger) {
        return;
    }
    // The search must come before putDown(), which resets m_held and so would let the dragged
    // member be found. The held place is saved for the same reason: 1 dropped on 3 calls
    // exchange(1, 3).
    const int other = m_held >= 0 ? find(touch->getLocation()) : -1;
    const int held = m_held;
    if (held >= 0) {
        SoundManager::playTapSE();
    }
    putDown();
    if (other >= 0) {
        m_draft->exchange(held, other);
        showMembers();
    }
}

void CrewReorder::ccTouchCancelled(engine::Touch* touch) {
    if (touch->getId() == m_finger) {
        putDown();
    }
}

void CrewReorder::putDown() {
    // The index is reset as it is read, so a further call does nothing.
    if (const int held = std::exchange(m_held, -1); held >= 0) {
        m_members[held].icon->setPosition(m_home);
        m_crew->reorderChild(m_members[held].node, 1);
    }
}

// ---- the end ------------------------------------------------------------------------------------

bool CrewReorder::canAnybodyMove() const {
    for (int place = 0; place < m_draft->countPlaces(); ++place) {
        if (m_draft->at(place) && !m_draft->isFixed(place)) {
            return true;
        }
    }
    return false;
}

void CrewReorder::finish() {
    // A crew that can't stand is refused only while somebody can be moved; otherwise the player
    // could never leave.
    if (!m_draft->canStand() && canAnybodyMove()) {
        CrewPopups::showNeeded(*m_screen, m_visit->kind->needed);
        return;
    }
    m_draft->keep();
    // Removing the layer may drop the last reference to it, and m_done is still needed afterwards.
    const engine::Ref<CrewReorder> self = this;
    removeFromParent();
    m_done();
}

void CrewReorder::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    finish();
}
