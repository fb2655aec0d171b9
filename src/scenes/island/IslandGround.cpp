/*
 * Draws the island as one picture that scrolls sideways, with an icon for each facility, and hands
 * taps on the icons to the function given to create(). refresh() builds the scroll view and the
 * icons from what the data manager holds at that moment, so it has to run again when facilities or
 * their marks change. The arrows are children beside that view and outlive it. An icon from
 * findFacility() is good only until the next refresh(), which removes the old view with all its
 * icons.
 */
#include "scenes/island/IslandGround.h"

#include <algorithm>
#include <utility>

#include "data/island/MiningIslandDataManager.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/island/FacilityFilm.h"
#include "ui/layout/mining_island.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzlayout::mining_island;

IslandGround* IslandGround::create(Tapped tapped) {
    return engine::make<IslandGround>(std::move(tapped));
}

bool IslandGround::init(Tapped tapped) {
    m_tapped = std::move(tapped);
    for (const auto& [arrow, place] : {std::pair(&m_left, &ARROW_LEFT), {&m_right, &ARROW_RIGHT}}) {
        *arrow = UtilityForLayout::createSSPlayerFromRZLayout(*place);
        // Order 1 keeps the arrows in front of the view, which refresh() removes and adds anew
        // after them.
        addChild(*arrow, 1);
    }
    // Comes before scheduleUpdate(), because update() needs m_view.
    refresh();
    scheduleUpdate();
    return true;
}

void IslandGround::refresh() {
    constexpr Size kSeen{320, 480};
    // The new view takes over the old one's scroll position, so that a refresh doesn't move the
    // island under the player. The first view starts in the middle.
    const float place = m_view ? m_view->getScrollPerX() : 0.5F;
    if (m_view) {
        m_view->removeFromParent();
    }
    Sprite* const ground = safeCreateForCCSprite(ISLAND_BG.getFilename());
    m_view = UtilityForScroll::createScrollView(kSeen, ground);
    m_view->setDirection(LTScrollView::HORIZONTAL);
    m_view->setAnchorPoint({0, 0});
    m_view->setTouchPriority(TouchPriority::LIST);
    m_view->setBounceEnabled(false);
    m_view->setOverScrollAllowed(false);
    m_view->setScrollPerX(place);
    addChild(m_view);
    const Size size = ground->getContentSize();
    std::vector<ScrolledTaps::Area> taps;
    for (const FacilityData& facility : MiningIslandDataManager::getInstance().getFacilities()) {
        const auto tap = [this, id = facility.facilityId] { m_tapped(id); };
        Node* const icon = createFacility(facility, tap, taps);
        // x and y count from the middle of the ground: on a picture 800 wide, x = -100 puts the
        // icon at 400 - 100 = 300.
        addChildAt(ground, icon,
                   {size.width / 2 + static_cast<float>(facility.x),
                    size.height / 2 + static_cast<float>(facility.y)});
        m_facilities[facility.facilityId] = icon;
        taps.push_back({icon, tap});
    }
    ScrolledTaps::addTo(*m_view, std::move(taps));
}

Node* IslandGround::findFacility(int64_t facilityId) const {
    const auto found = m_facilities.find(facilityId);
    return found == m_facilities.end() ? nullptr : found->second;
}

Node* IslandGround::createFacility(const FacilityData& facility, const std::function<void()>& tap,
                                   std::vector<ScrolledTaps::Area>& taps) const {
    constexpr float kSize = 0.7F;
    constexpr Size kTouch{128, 128};
    constexpr Point kMiddle{kTouch.width / 2, kTouch.height / 2};
    Node* const place = Node::create();
    place->setContentSize(kTouch);
    place->setScale(kSize);
    if (RZSSPlayer* const picture = FacilityFilm::createFigure(facility, facility.level)) {
        addChildAt(place, picture, kMiddle);
    }
    // A facility that isn't built gets the lock, but neither bubble nor new mark. refresh() makes
    // it tappable all the same.
    if (!facility.isBuilt()) {
        addChildAt(place, safeCreateForCCSprite(FACILITY_ICON_LOCK.getFilename()), kMiddle);
        return place;
    }
    if (facility.getNowStockCount() > 0) {
        const bool isDaily = facility.type == MstFacilityModel::FACILITY_TYPE_DAILY;
        Sprite* const bubble =
            safeCreateForCCSprite((isDaily ? NOTIFICATION_OTHER : NOTIFICATION_ITEM).getFilename());
        const Size size = bubble->getContentSize();
        if (!facility.gift.empty()) {
            constexpr float kShare = 0.7F;
            Sprite* const gift = safeCreateForCCSprite(facility.gift);
            // The gift fills 70% of the bubble's height: with a bubble 50 high and a gift 100 high
            // the scale is 0.7 * 50 / 100 = 0.35. The lower limit of 1 prevents a division by
            // zero.
            gift->setScale(kShare * size.height / std::max(gift->getContentSize().height, 1.0F));
            addChildAt(bubble, gift, {size.width / 2, size.height / 2});
        }
        // Offsets are divided by kSize because the whole place is scaled by it: 40 / 0.7 is about
        // 57, which shows as 40 on the ground.
        addChildAt(place, bubble, kMiddle + Point{0, 40 / kSize});
        taps.push_back({bubble, tap});
    }
    if (UserConditionModel::isFacilityIdNewMark(facility.facilityId)) {
        addChildAt(place, safeCreateForCCSprite(NEW_MARK.getFilename()),
                   kMiddle + Point{32 / kSize, 16 / kSize});
    }
    return place;
}

void IslandGround::forgetNew(int64_t facilityId) {
    if (UserConditionModel::isFacilityIdNewMark(facilityId)) {
        UserConditionModel::setFacilityIdNewMark(facilityId, false);
    }
}

// Arrows tell to which side there is more.
void IslandGround::update(float) {
    constexpr float kEnd = 0.01F;
    // An arrow hides within 1% of its end: at 0.005 only the right one shows, at 0.5 both do.
    m_left->setVisible(m_view->getScrollPerX() > kEnd);
    m_right->setVisible(m_view->getScrollPerX() < 1 - kEnd);
}
