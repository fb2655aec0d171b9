/*
 * Runs the title from its animation to the player's choice. play() lets the animation run and
 * brings the items by a timer, while playShown() and an early tap jump ahead through skip(); all
 * of them end in showItems(). A touch gets its Element when it begins, may lose it by moving, and
 * acts when it ends. The choice leaves through the functions in Ways, and finish() silences what
 * would still run here.
 */
#include "app/boot/TitleLayer.h"

#include <cmath>

#include "app/boot/GameServiceIcon.h"
#include "app/boot/TitleBanners.h"
#include "db/models/user/UserModel.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/opening.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/initialize.h"
#include "ui/popup/Popup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Size;

namespace {

constexpr const char* kTitleCall = "korvel_voice_r01_%s.ogg";
constexpr const char* kStartCall = "korvel_voice_r02_%s.ogg";

constexpr int kTitleFrame = 275;  // from the next one on the title stands
// 365 / 60.0f gives about 6.08 for scheduleOnce(); whole numbers would cut it down to 6.
constexpr float kItemsTime = (kTitleFrame + 90) / 60.0f;
// Where a tap counts as one on the picture, if it hits none of the items.
const engine::Rect kPicture(0, 0, 320, 420);
// A finger that has strayed less than this from its start keeps its element, even at the element's
// edge.
constexpr float kFingerTremble = 3;
constexpr float kPressedScale = 1.1f;
constexpr size_t kCodeGroup = 3;
constexpr float kGroupGap = 3;

enum ZOrder { Z_ITEMS = 1, Z_BANNERS };

// The caption's picture with digits behind it, in groups; "gap" leads from the one to the other.
Node* createNumbers(const std::string& caption, const Point& gap,
                    const std::vector<std::string>& groups) {
    Node* line = Node::create();
    Node* const picture = UtilityForLayout::safeCreateForCCSprite(caption);
    picture->setAnchorPoint({0, 0});
    line->addChild(picture);
    // x is the left edge of the next group. With a caption 40 wide and a gap of -1 the first group
    // stands at 39; if that is 24 wide, the second stands at 39 + 24 + 3 = 66.
    float x = picture->getContentSize().width + gap.x;
    for (const std::string& group : groups) {
        RZLabelAtlas* digits = RZLabelAtlas::create(group, RZLabelAtlas::FONT_TYPE_NUMBER_16);
        digits->setAnchorPoint({0, 0});
        digits->setPosition({x, gap.y});
        line->addChild(digits);
        x += digits->getContentSize().width + kGroupGap;
    }
    return line;
}

}  // namespace

TitleLayer* TitleLayer::create(const std::string& characterName, Ways ways) {
    return engine::make<TitleLayer>(characterName, std::move(ways));
}

bool TitleLayer::init(const std::string& characterName, Ways ways) {
    if (!Layer::init()) {
        return false;
    }
    m_ways = std::move(ways);
    m_characterName = characterName;
    setTouchMode(engine::TouchMode::OneByOne);
    addAnimation();
    m_banners = TitleBanners::create();
    addChild(m_banners, Z_BANNERS);
    // Hears of a sign-in that the phone makes by itself, long before the icon is seen.
    m_gameService = GameServiceIcon::create();
    // Stays hidden until showItems(); elementAt() passes over hidden nodes, so it can't be tapped
    // before.
    m_gameService->setVisible(false);
    addChild(m_gameService, Z_ITEMS);
    return true;
}

// ---- the title's way ----------------------------------------------------------------------------

void TitleLayer::addAnimation() {
    // May give null. The title then does without the animation: play() brings the items at once
    // and isComplete() is true from the start.
    m_animation = RZSSPlayer::create(rzresource::opening::OPENING_MOVIE_PART_B_ANIM.get(), 0);
    if (m_animation) {
        addChild(m_animation);
    }
}

void TitleLayer::play() {
    if (m_animation) {
        scheduleOnce(&TitleLayer::timeForItems, kItemsTime);
    } else {
        timeForItems(0);
    }
}

void TitleLayer::playShown() {
    // skip() itself is silent, so the call that timeForItems() would make is made here.
    callTitle();
    skip();
}

bool TitleLayer::isComplete() const {
    // Frame 275, where skip() puts the animation, doesn't count yet; 276 does.
    return !m_animation || m_animation->getCurrentFrame() > kTitleFrame;
}

void TitleLayer::skip() {
    if (m_animation) {
        m_animation->specifyFrame(kTitleFrame);
    }
    showItems(false);
}

void TitleLayer::timeForItems(float) {
    callTitle();
    showItems(true);
}

void TitleLayer::callTitle() {
    SoundManager::playVOICE(formatText(kTitleCall, m_characterName));
}

void TitleLayer::finish() {
    // From here on keyBackClicked() does nothing.
    m_isFinished = true;
    setTouchEnabled(false);
    // The choice can come before the timer has run out; the call would then be heard after it.
    unschedule(&TitleLayer::timeForItems);
    m_banners->stop();
    if (m_animation) {
        m_animation->pause();
    }
}

// ---- what stands on it --------------------------------------------------------------------------

void TitleLayer::showItems(bool isAnimated) {
    using namespace rzlayout::initialize;
    // Both skip() and the timer come here in one run of the title. A second pass would add each
    // item again.
    if (m_hasItems) {
        return;
    }
    m_hasItems = true;
    addVersion();
    addUserId();
    m_supportButton = UtilityForLayout::createSpriteFromRZLayout(SUPPORT_BUTTON);
    addChild(m_supportButton, Z_ITEMS);
    addChild(UtilityForLayout::createSpriteFromRZLayout(MALTREN_LOGO), Z_ITEMS);
    addChild(UtilityForLayout::createSpriteFromRZLayout(CRI_LOGO), Z_ITEMS);
    m_gameService->setVisible(true);
    m_banners->show(isAnimated);
}

void TitleLayer::addVersion() {
    Node* version =
        createNumbers("opening_version.png", {-1, 0}, {KorvelCommon::m_application_version});
    version->setPosition(rzlayout::initialize::VERSION.getPoint());
    addChild(version, Z_ITEMS);
}

void TitleLayer::addUserId() {
    const std::string code = UserModel::getCode();
    // Without a code there is nothing to show, not even the caption.
    if (code.empty()) {
        return;
    }
    // Two groups of three, then all the rest: "12345678901" becomes 123, 456 and 78901, while
    // "1234" becomes 123 and 4.
    std::vector<std::string> groups{code.substr(0, kCodeGroup)};
    for (const size_t start : {kCodeGroup, 2 * kCodeGroup}) {
        // Keeps out an empty group when the code ends just at start, and the exception that
        // substr() throws when start lies beyond the end.
        if (code.size() > start) {
            const bool isLast = start == 2 * kCodeGroup;
            groups.push_back(code.substr(start, isLast ? std::string::npos : kCodeGroup));
        }
    }
    Node* id = createNumbers("opening_id.png", {0, 1}, groups);
    id->setPosition(rzlayout::initialize::ID.getPoint());
    addChild(id, Z_ITEMS);
}

// ---- touches ------------------------------------------------------------------------------------

TitleLayer::Element TitleLayer::elementAt(const Point& point) const {
    // The first match wins where the items overlap, and the picture behind them is asked last.
    const std::pair<const Node*, Element> elements[] = {{m_supportButton, Element::SupportButton},
                                                        {m_banners, Element::Banners},
                                                        {m_gameService, Element::GameService}};
    for (const auto& [node, element] : elements) {
        // The support button is null before showItems(), and the banners have no size until a
        // picture has come; neither may swallow a tap meant for the picture.
        if (node && node->isVisible() && node->getContentSize() != Size() &&
            node->getBoundingBox().contains(point)) {
            return element;
        }
    }
    return kPicture.contains(point) ? Element::Picture : Element::None;
}

void TitleLayer::press(Element element) {
    // Keeps the touched element and the button's size in step. Element::None serves as the reset
    // after a touch ends, is cancelled or has wandered off.
    m_touched = element;
    if (m_supportButton) {
        m_supportButton->setScale(element == Element::SupportButton ? kPressedScale : 1);
    }
}

bool TitleLayer::ccTouchBegan(engine::Touch* touch) {
    press(elementAt(touch->getLocation()));
    return true;
}

void TitleLayer::ccTouchMoved(engine::Touch* touch) {
    // The distance is measured from the start of the touch, not from the last move: 2 across and 2
    // down make 2.83 and are still a tremble. Once the element is lost, coming back to it doesn't
    // restore it.
    const Point way = touch->getLocation() - touch->getStartLocation();
    if (std::hypot(way.x, way.y) >= kFingerTremble &&
        elementAt(touch->getLocation()) != m_touched) {
        press(Element::None);
    }
}

void TitleLayer::ccTouchEnded(engine::Touch*) {
    // Copied first, since press() clears m_touched and brings the button back to its size before
    // the action runs.
    const Element touched = m_touched;
    press(Element::None);
    switch (touched) {
    case Element::SupportButton: m_ways.openMenu(); break;
    case Element::Banners: m_banners->open(); break;
    case Element::GameService: m_gameService->open(); break;
    case Element::Picture:
        SoundManager::stopAllVoice();
        // The same tap has two meanings: while the animation still runs it only completes the
        // title, afterwards it starts the game with the character's second call.
        if (isComplete()) {
            SoundManager::playVOICE(formatText(kStartCall, m_characterName));
            m_ways.startGame();
        } else {
            skip();
        }
        break;
    case Element::None: break;
    }
}

// ---- the back key -------------------------------------------------------------------------------

void TitleLayer::keyBackClicked() {
    // Before the items stand and after the choice the key isn't marked as done here, and no
    // question comes up.
    if (!m_hasItems || m_isFinished) {
        return;
    }
    BackKeyExecuteStatus::instance()->setIsDone(true);
    SoundManager::playTapSE();
    press(Element::None);  // A finger may still lie there.
    const Popup question{
        .title = rzresource::common::EXIT_GAME_STR,
        .buttons = {Popup::yes([] { engine::Director::instance().end(); }), Popup::no()}};
    question.showOver(*this, TouchPriority::POPUP);
}
