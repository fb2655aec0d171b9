/*
 * Builds a sideways scrolling island with a figure, a shadow, a bounty plate and a name for each
 * member. init() lays out the scroll view, puts the members at fixed places and registers a tap
 * area for each, then adds the two arrows above the view. Scroll events come back to this layer,
 * which shows or hides the arrows and hands touches on to the buttons. The figures' poses and
 * directions are drawn by chance, so they can differ each time the island is built.
 */
#include "scenes/social/AllianceIsland.h"

#include <random>

#include "data/character/CharacterDataDetail.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/MotionScale.h"
#include "ui/character/SmallMotion.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/alliance_top.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;
using lussetApp::ui::WNScrollView;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// From the middle of the island, the captain first.
constexpr Point kPlaces[] = {{-25, 40},   {35, -85},   {-85, -110}, {95, 15},   {-145, 15},
                             {150, -110}, {-205, -85}, {215, 40},   {-265, 40}, {265, -105}};

// How high the name stands over a player whose captain has that size.
float heightOf(const FriendData& player) {
    // Indexed by the captain's unit size. Entry 0 also serves players without a captain and sizes
    // outside 1 to 5: size 2 gives 103, size 9 gives 85.
    constexpr float kHeights[] = {85, 70, 103, 120, 130, 140};
    const int size = player.leader ? static_cast<int>(player.leader->unitSize) : 0;
    return kHeights[size > 0 && size < static_cast<int>(std::size(kHeights)) ? size : 0];
}

bool tossCoin() {
    // Static, so the generator is seeded once and then goes on through its sequence for all
    // figures.
    static std::mt19937 chance{std::random_device()()};
    return chance() % 2 == 0;
}

// Some look to the other side, and some are tired. Null without any figure.
RZSSPlayer* createFigure(int characterId) {
    const bool isMirrored = tossCoin();
    // The second entry is the fallback: if the "tired" motion has no file or can't be loaded,
    // "wait" is tried before giving up.
    for (const char* const pose : {tossCoin() ? "tired" : "wait", "wait"}) {
        const std::string plain = findSmallMotion(characterId, pose);
        const std::string file = isMirrored ? findFacingMotion(characterId, pose) : plain;
        if (RZSSPlayer* player = file.empty() ? nullptr : RZSSPlayer::create(file, 0)) {
            // The mirrored motion is a different file, so its size is matched to the plain one.
            // setScale() must come before setScaleX(), which then turns only the horizontal part
            // round: 0.8 becomes -0.8 across and stays 0.8 upwards.
            const float scale = isMirrored ? scaleToPlainMotion(*player, plain) : 1;
            player->setScale(scale);
            player->setScaleX(isMirrored ? -scale : scale);
            return player;
        }
    }
    return nullptr;
}

// Taken by value because the units are replaced within the string. The plate's width must be
// worked out after that: 6 characters give 6 * 8 + 19 = 67.
Node* createBounty(std::string bounty) {
    constexpr float kDigit = 8;
    UtilityForKorvel::strReplaceUnitsForNumbers(bounty);
    auto* plate = engine::NineSlice::create("pirates_alliance_bg_bounty.png", {}, {14, 3, 62, 3});
    const Size size{kDigit * static_cast<float>(bounty.size()) + 19, 12};
    plate->setContentSize(size);
    RZLabelAtlas* number =
        RZLabelAtlas::create(bounty, RZLabelAtlas::FONT_TYPE_PIRATES_ALLIANCE_BOUNTY);
    number->setAnchorPoint({0.5f, 0.5f});
    number->setPosition({size.width / 2 + 5, size.height / 2});
    plate->addChild(number);
    return plate;
}

}  // namespace

AllianceIsland* AllianceIsland::create(const std::vector<AllianceMember>& members, Tapped tapped) {
    return engine::make<AllianceIsland>(members, std::move(tapped));
}

// The members' order decides their places. Beyond the ten places of kPlaces, further members all
// stand at the middle of the island.
bool AllianceIsland::init(const std::vector<AllianceMember>& members, Tapped tapped) {
    using namespace rzlayout::alliance_top;
    if (!Layer::init()) {
        return false;
    }
    const Size window = UtilityForKorvel::getWinSize();
    Sprite* island = safeCreateForCCSprite(ISLAND_BG.getFilename());
    island->setAnchorPoint({0, 0});
    const Size size = island->getContentSize();
    m_view = WNScrollView::create(window, size);
    m_view->setDirection(WNScrollView::HORIZONTAL);
    m_view->setBounceEnabled(false);
    m_view->setOverScrollAllowed(false);
    Layer* ground = m_view->getContainer();
    ground->addChild(island);
    const Point middle{size.width / 2, size.height / 2};
    for (size_t i = 0; i < members.size(); ++i) {
        Node* figure = createMember(members[i]);
        const Point place = i < std::size(kPlaces) ? kPlaces[i] : Point{};
        figure->setPosition(middle + place);
        // Who stands nearer hides the others.
        ground->addChild(figure, 1000 - static_cast<int>(place.y));
        // Each button keeps its own copy of the member and of the callback, so the caller's vector
        // may go away.
        m_buttons.add(figure, [tapped, member = members[i]] { tapped(member); });
    }
    m_view->registerEventHandler(this);
    m_view->buildScrollView();
    m_view->setTouchPriority(TouchPriority::LIST);
    addChild(m_view);
    // The arrows are children of this layer and not of the scrolled ground, so they stay put while
    // the island moves.
    const auto addArrow = [this](const rzlayout::Layout& layout) {
        Node* arrow = UtilityForLayout::createSSPlayerFromRZLayout(layout);
        addChild(arrow, 1);
        return arrow;
    };
    m_left = addArrow(ARROW_LEFT);
    m_right = addArrow(ARROW_RIGHT);
    m_view->setScrollPerX(0.5f);
    // Called by hand so that the arrows fit the starting offset, even if no scroll event has come
    // since they were created.
    scrollViewDidScroll(m_view);
    return true;
}

// The node's anchor is the middle of its lower edge, so its position is where the member stands.
// Layers go from shadow (0) over figure (1) to bounty and name (2). Without a captain or a motion
// file the figure is left out, and the rest still appears.
Node* AllianceIsland::createMember(const AllianceMember& member) {
    constexpr uint8_t kShadow = 64;
    constexpr int kNameWidth = 100;
    const Size size = rzlayout::alliance_top::CHARACTER_SD_RECT.getRect().size();
    const float centre = size.width / 2;
    Node* place = Node::create();
    place->setContentSize(size);
    place->setAnchorPoint({0.5f, 0});
    Sprite* shadow = safeCreateForCCSprite("shadow_0001.png");
    shadow->setOpacity(kShadow);
    shadow->setPosition({centre, 0});
    place->addChild(shadow);
    if (RZSSPlayer* figure =
            member.player.leader ? createFigure(member.player.getLeaderId()) : nullptr) {
        figure->setPosition({centre, 0});
        LTSSPartState feet;
        // If the motion has a part for the shadow, the sprite moves there. The part's offset is
        // multiplied by the figure's scale, whose negative x also mirrors it: 10 at a scale of -1
        // ends up 10 left of the centre.
        if (figure->getPartStatePrefix(feet, "shadow")) {
            shadow->setPosition({centre + static_cast<float>(feet.x) * figure->getScaleX(),
                                 static_cast<float>(feet.y) * figure->getScaleY()});
        }
        place->addChild(figure, 1);
    }
    const float height = heightOf(member.player);
    Node* bounty = createBounty(member.player.bounty);
    bounty->setPosition({centre, height});
    place->addChild(bounty, 2);
    auto look = OneLineText::Look{.width = kNameWidth, .pattern = FontCodes::FONT_PATTERN_12};
    look.isPlain = true;
    RZSlideText* name = RZSlideText::create(member.player.nickname, look);
    // Set by half of the displayed width, so that short names are centred too.
    name->setPosition({centre - name->getDisplaySentenceWidth() / 2, height + 10});
    name->startInnerScheduler();
    place->addChild(name, 2);
    return place;
}

// Can be called while init() is still building the view, when the arrows are null. At offset 0 the
// left arrow is hidden, at the greatest offset the right one.
void AllianceIsland::scrollViewDidScroll(WNScrollView* view) {
    if (m_left && m_right) {
        m_left->setVisible(view->getScrollOffsetX() > 0);
        m_right->setVisible(view->getScrollOffsetX() < view->getMaxOffset().x);
    }
}
