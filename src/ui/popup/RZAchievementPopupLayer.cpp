/*
 * Plays the announcement of a reward as a chain of animations in which one step starts the next.
 * The title film brings in the frame, by its mark or at its end, and without a film the frame
 * comes at once; praise, reward and descriptions then follow from one another. The OK button
 * doesn't hang on that chain but on a timer that starts in showPopup. Button and back key both end
 * in the one delegate, so that has to be set before either is used.
 */
#include "ui/popup/RZAchievementPopupLayer.h"

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/OneLineText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using namespace engine;

namespace {

// The tags let later calls find title and frame again among the children; the z orders put the
// title over the button and the button over the frame.
enum Tag { TAG_FRAME = 10, TAG_TITLE = 11 };
enum ZOrder { Z_FRAME = 1, Z_BUTTON = 50, Z_TITLE = 100 };

constexpr int kAchievementPriority = -128;
constexpr Point kTitle{160, 388};
constexpr float kAppearTime = 0.25f;

// Grows into its place while it fades in.
void appear(Node* node, IntervalAction* then = nullptr) {
    // The start values must be set before the action runs, since ScaleTo and FadeTo go from
    // whatever the node has at that time.
    node->setVisible(true);
    node->setScale(0.8f);
    UtilityForKorvel::setOpacity(node, 0);
    IntervalAction* growing =
        Parallel::create({ScaleTo::create(kAppearTime, 1), FadeTo::create(kAppearTime, 255)});
    node->runAction(then ? Sequence::create({growing, then}) : growing);
}

}  // namespace

bool RZAchievementPopupLayer::init() {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(kAchievementPriority);
    return true;
}

std::string RZAchievementPopupLayer::getPopupFrameFileName() const {
    return rzlayout::world_map_pop::WORLD_MAP_POP_BG.getFilename();
}

Point RZAchievementPopupLayer::getPopupFramePlace() const {
    return rzlayout::world_map_pop::WORLD_MAP_POP_BG.getCenterPoint();
}

// ---- one piece after the other ------------------------------------------------------------------

RZSSPlayer* RZAchievementPopupLayer::playTitle(const std::string& file) {
    // Comes before the check of the name, so an empty one also takes the old title away.
    removeChildByTag(TAG_TITLE);
    RZSSPlayer* title = file.empty() ? nullptr : RZSSPlayer::create(file, 1);
    if (title) {
        title->setPosition(kTitle + Point{0, m_titleRaise});
        addChild(title, Z_TITLE, TAG_TITLE);
    }
    return title;
}

void RZAchievementPopupLayer::showPopup(IntervalAction* then) {
    if (RZSSPlayer* title = playTitle(getTitleSSDName())) {
        title->setCallbackWithTag("show_popup", [this](Node*) { showPopupFrame(); });
        title->setCallbackWithTag("area_clear", [this](Node*) { showAreaClear(); });
        // A title film without the mark "show_popup" brings the frame at its end.
        playToEnd(title, [this](Node*) {
            // With the mark the frame is there already, and another call would add a second one
            // under the same tag.
            if (!getChildByTag(TAG_FRAME)) {
                showPopupFrame();
            }
        });
    } else {
        showPopupFrame();
    }
    // Counted from this call, not from the frame: with m_okDelay at 2 the button comes after two
    // seconds, however far the title has got. The caller's action runs only after that.
    IntervalAction* button = Sequence::create(
        {Delay::create(m_okDelay), Call::create(this, &RZAchievementPopupLayer::showOkButton)});
    runAction(then ? Sequence::create({button, then}) : button);
}

// The frame sinks 50 points into its place while it fades in, and the end of that movement starts
// showCongrats.
void RZAchievementPopupLayer::showPopupFrame() {
    constexpr Point kRaised{0, 50};
    constexpr float kFrameTime = 0.2f;
    Sprite* frame = UtilityForLayout::safeCreateForCCSprite(getPopupFrameFileName());
    const Point place = getPopupFramePlace();
    frame->setPosition(place + kRaised);
    frame->setOpacity(0);
    frame->setScale(getPopupFrameScale());
    addChild(frame, Z_FRAME, TAG_FRAME);
    frame->runAction(Sequence::create(
        {Parallel::create({MoveTo::create(kFrameTime, place), FadeTo::create(kFrameTime, 255)}),
         Call::create(this, &RZAchievementPopupLayer::showCongrats)}));
}

// Null ends the chain here, for the plate is started from the end of this animation.
void RZAchievementPopupLayer::showCongrats() {
    if (Node* congrats = getShowCongrats()) {
        appear(congrats, Call::create(this, &RZAchievementPopupLayer::showRewardPlate));
    }
}

void RZAchievementPopupLayer::showRewardPlate() {
    constexpr float kBounceTime = 0.1f;
    Node* plate = getRewardPlate();
    if (!plate) {
        return;
    }
    plate->setVisible(true);
    // From 210 degrees it turns by 150 more and so lands upright at 360. The sound marks the
    // landing, then the scale swings from 0.8 over 0.9 and 1.1 to 1. The descriptions follow after
    // 0.25 + 3 * 0.1 = 0.55 seconds.
    plate->setRotation(210);
    plate->setScale(2);
    UtilityForKorvel::setOpacity(plate, 0);
    plate->runAction(Sequence::create(
        {Parallel::create({ScaleTo::create(kAppearTime, 0.8f), FadeTo::create(kAppearTime, 255),
                           RotateBy::create(kAppearTime, 150)}),
         Call::create(this, &RZAchievementPopupLayer::playBoundSE),
         ScaleTo::create(kBounceTime, 0.9f), ScaleTo::create(kBounceTime, 1.1f),
         ScaleTo::create(kBounceTime, 1),
         Call::create(this, &RZAchievementPopupLayer::showGetDescription)}));
}

void RZAchievementPopupLayer::showGetDescription() {
    Node* sub = getSubDescription();
    Node* complement = getComplementDescription();
    // If one of the three is null, neither text appears. The main description is only asked for
    // here, not animated.
    if (getDescription() && sub && complement) {
        sub->setAnchorPoint({0.5f, 0.5f});
        if (auto* line = dynamic_cast<OneLineText*>(sub)) {
            line->startInnerScheduler();
        }
        appear(sub);
        appear(complement);
    }
}

void RZAchievementPopupLayer::playBoundSE() {
    SoundManager::playSE("se_movie_chara_open.ogg");
}

// ---- its end ------------------------------------------------------------------------------------

RZMenuItemSprite* RZAchievementPopupLayer::createOkButton() {
    return RZCommonButton::createMediumButton(rzresource::common::OK_STR,
                                              RZCommonButton::BUTTON_BROWN,
                                              RZCommonButton::FONT_COLOR_NORMAL, m_okButtonLayout);
}

void RZAchievementPopupLayer::showOkButton() {
    RZMenuItemSprite* button = createOkButton();
    button->setCallback({this, &RZAchievementPopupLayer::callOkButtonDelegate});
    // The layout's position is converted into this layer's coordinates before the button is added.
    button->setPosition(convertToNodeSpace(button->getPosition()) + Point{0, m_okRaise});
    addChild(UtilityForLayout::packageCommonButton(button, getTouchPriority() - 1), Z_BUTTON);
    m_hasButton = true;
}

void RZAchievementPopupLayer::backKeyPressed() {
    if (m_hasButton) {
        callOkButtonDelegate();
    }
}

void RZAchievementPopupLayer::keyBackClicked() {
    // Marks the key as used even while there is no button yet and the press has no effect.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    backKeyPressed();
}

void RZAchievementPopupLayer::callOkButtonDelegate() {
    // The member is emptied before the delegate runs, so nothing here is touched after a delegate
    // that removes the popup.
    std::exchange(m_okDelegate, {})();
}

// Has no closing animation of its own; it only runs the caller's action, and null does nothing.
void RZAchievementPopupLayer::closePopup(IntervalAction* then) {
    if (then) {
        runAction(then);
    }
}

void RZAchievementPopupLayer::removeAllItemInPopup() {
    // A copy, because removeChild changes the layer's own list while the loop runs.
    const std::vector<Ref<Node>> children = getChildren();
    for (Node* child : children) {
        if (child->getTag() != TAG_FRAME && child->getTag() != TAG_TITLE) {
            removeChild(child);
        }
    }
}
