/*
 * Leads the player through steps laid over a screen. begin() shows what the current step has, and
 * a tap, the end of a film or a finished act calls next(), which begins the following step or
 * removes the lesson and reports that it is done. m_index names the step, while m_wait and
 * m_isActing hold back taps that come too early or twice. Balloons, mask, picture and film pass
 * from step to step where they stay the same; lifted parts and arrow are made anew.
 */
#include "ui/tutorial/Lesson.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Actions.h"
#include "engine/MenuItem.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/tutorial/LessonBalloon.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZTouchLayer.h"

using engine::Node;
using engine::Point;

namespace {

// Later names are drawn above earlier ones. Pictures that belong to the words go one above
// BALLOONS.
enum Depth { MASK, PARTS, FILMS, BALLOONS };
enum PartDepth { LIFTED, ARROW };

// Before all parts of the popups that are open, and after those that open later.
constexpr int kShieldPriority = TouchPriority::POPUP - 20;

// Shows a part of the screen once more, above the dimming.
class LiftedPart : public Node {
public:
    // The part is looked up when first drawn, not here, so it may appear on the screen after the
    // step has begun. The function must not be empty.
    bool init(std::function<Node*()> find) {
        m_find = std::move(find);
        return Node::init();
    }
    using Node::init;

    void visit() override {
        // A part that has left the running scene is looked up again, so a screen that rebuilds its
        // buttons gets the new one lifted. The reference keeps the old one alive for this
        // question.
        if (!m_part || !m_part->isRunning()) {
            m_part = m_find();
        }
        if (!m_part || !m_part->isVisibleInTree()) {
            return;
        }
        // Drawn from here, it must still stand where its own parent has it.
        setAdditionalTransform(m_part->getParent()->getNodeToWorldTransform().then(
            getParent()->getNodeToWorldTransform().inverted()));
        // The part's own place is relative to its parent, hence the transform from that parent to
        // the world and back into this node's parent. With the one at (100, 50) and the other at
        // the origin, a part at (10, 10) is drawn at (110, 60).
        pushTransform();
        m_part->visit();
        popTransform();
    }

private:
    std::function<Node*()> m_find;
    engine::Ref<Node> m_part;
};

Point middleOf(const Node& node) {
    const engine::Size& size = node.getContentSize();
    return node.convertToWorldSpace({size.width / 2, size.height / 2});
}

}  // namespace

Node* Lesson::createArrow(const LessonArrow& arrow, const Point& place) {
    constexpr float kShowAfter = 0.25f;
    constexpr float kFadeSeconds = 0.2f;
    constexpr float kLength = 34;
    constexpr float kLargeLength = 78.1f;
    // The distance is the gap between the place and the near end of the arrow, so half the arrow's
    // length is added for its centre. A small arrow at distance 10 and angle 90 stands 10 + 17 =
    // 27 straight above the place.
    const float way =
        static_cast<float>(arrow.distance) + (arrow.isLarge ? kLargeLength : kLength) / 2;
    const float angle = static_cast<float>(arrow.angle) * std::numbers::pi_v<float> / 180;
    RZSSPlayer* player = UtilityForLayout::safeCreateForSSPlayer(
        arrow.isLarge ? "tutorial_common_tutorial_navi_anime.ssd.png"
                      : "tutorial_navi_01_anim.ssd.png");
    player->setPosition(place + Point{std::cos(angle) * way, std::sin(angle) * way});
    player->setRotation(static_cast<float>(-arrow.angle));
    player->setOpacity(0);
    player->runAction(engine::Sequence::create(
        {engine::Delay::create(kShowAfter), engine::FadeIn::create(kFadeSeconds)}));
    return player;
}

Lesson* Lesson::show(Node& screen, std::vector<LessonStep> steps, std::function<void()> done,
                     BackKey backKey) {
    // Without steps there is nothing to tap, so the lesson counts as done at once and the caller
    // gets a null pointer.
    if (steps.empty()) {
        if (done) {
            done();
        }
        return nullptr;
    }
    auto* lesson = engine::make<Lesson>(screen, std::move(steps), std::move(done), backKey);
    if (auto* const framed = dynamic_cast<RZNormalScene*>(&screen)) {
        framed->popups().add(lesson);
    } else {
        constexpr int kAboveAll = 20000;
        screen.addChild(lesson, kAboveAll);
    }
    // Only now, as begin() needs the parent to bring the lesson to the front.
    lesson->begin();
    return lesson;
}

Lesson* Lesson::tell(Node& screen, const std::vector<LessonWords>& words,
                     std::function<void()> done) {
    std::vector<LessonStep> steps;
    for (const LessonWords& said : words) {
        steps.push_back({.words = {said}});
    }
    return show(screen, std::move(steps), std::move(done), BackKey::Taps);
}

bool Lesson::init(Node& screen, std::vector<LessonStep> steps, std::function<void()> done,
                  BackKey backKey) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_steps = std::move(steps);
    m_done = std::move(done);
    m_backKey = backKey;
    // The lesson itself is asked before everything else. The shield is a second layer further
    // back, switched on only while a tap does its work.
    setTouchPriority(TouchPriority::ABOVE_ALL);
    m_shield = RZTouchLayer::create();
    m_shield->setTouchPriority(kShieldPriority);
    m_shield->setTouchEnabled(false);
    addChild(m_shield);
    scheduleUpdate();
    return true;
}

// ---- what a step shows --------------------------------------------------------------------------

void Lesson::begin() {
    // Back to the front: a popup may have opened with the last tap.
    getParent()->reorderChild(this, getZOrder());
    // Comes before new children are added, as it makes those hidden during the last tap visible
    // again. It also reads the step's isFree, so m_index must already be the new one.
    setActing(false);
    m_wait = step().wait;
    dim();
    // Sets the balloons and may lengthen m_wait, so it follows the line that sets m_wait and
    // precedes showPicture(), which asks the first balloon for its time.
    speak();
    if (m_parts) {
        m_parts->removeFromParent();
    }
    m_parts = Node::create();
    addChild(m_parts, PARTS);
    for (const auto& find : step().lifted) {
        addLifted(find);
    }
    if (step().button) {
        addLifted(step().button);
    }
    showPicture();
    addArrow();
    playFilm();
}

void Lesson::dim() {
    constexpr float kFadeSeconds = 0.5f;
    const bool isDimmed = step().mask != nullptr;
    // A null mask means no dimming, an empty name a plain black cover, and other names a picture.
    const std::string file = isDimmed ? step().mask : "";
    const auto opacity = static_cast<uint8_t>(step().darkness);
    // The same mask stays as it is, so that the screen doesn't flash between steps.
    if (m_mask && isDimmed && file == m_maskFile) {
        return;
    }
    if (m_mask) {
        m_mask->removeFromParent();
        // With the pointer cleared, a later step with the same file builds its mask again,
        // although m_maskFile still holds the name.
        m_mask = nullptr;
    }
    if (!isDimmed) {
        return;
    }
    m_maskFile = file;
    if (file.empty()) {
        m_mask = UtilityForScene::createBlackBackground(0);
    } else {
        engine::Sprite* picture = UtilityForLayout::safeCreateForCCSprite(file);
        picture->setAnchorPoint({});
        picture->setOpacity(0);
        m_mask = picture;
    }
    m_mask->runAction(engine::FadeTo::create(kFadeSeconds, opacity));
    addChild(m_mask, MASK);
}

void Lesson::speak() {
    std::vector<LessonBalloon*> speaking;
    for (const LessonWords& words : step().words) {
        const auto known = std::ranges::find_if(
            m_balloons, [&](const LessonBalloon* balloon) { return balloon->isOf(words); });
        if (known != m_balloons.end()) {
            (*known)->say(words);
            speaking.push_back(*known);
            // A balloon that speaks on is taken out of the old list, so two words can't share it,
            // and what is left over at the end is silent and leaves.
            m_balloons.erase(known);
        } else {
            speaking.push_back(LessonBalloon::create(words, !m_balloons.empty()));
            addChild(speaking.back(), BALLOONS);
        }
        // Taps wait for the slowest: a step's wait of 0.5 with balloons that need 0.3 and 0.8
        // seconds becomes 0.8.
        m_wait = std::max(m_wait, speaking.back()->getSecondsToCome());
    }
    for (LessonBalloon* silent : m_balloons) {
        silent->leave();
    }
    m_balloons = std::move(speaking);
}

void Lesson::addLifted(std::function<Node*()> find) {
    m_parts->addChild(engine::make<LiftedPart>(std::move(find)), LIFTED);
}

void Lesson::showPicture() {
    constexpr float kFadeSeconds = 0.3f;
    // Stores the new picture and compares the former one in a single step; the same picture stays
    // without fading in again.
    if (std::exchange(m_shownPicture, step().picture) == step().picture) {
        return;
    }
    if (m_picture) {
        std::exchange(m_picture, nullptr)->removeFromParent();
    }
    if (m_shownPicture) {
        engine::Sprite* const picture = UtilityForLayout::createSpriteFromRZLayout(*m_shownPicture);
        picture->setOpacity(0);
        float wait = 0;
        if (step().isPictureInWords) {
            picture->setAnchorPoint({});
            wait = m_balloons.empty() ? 0 : m_balloons.front()->getSecondsToCome();
        }
        picture->runAction(engine::Sequence::create(
            {engine::Delay::create(wait), engine::FadeIn::create(kFadeSeconds)}));
        addChild(picture, step().isPictureInWords ? BALLOONS + 1 : FILMS);
        m_picture = picture;
    }
}

void Lesson::addArrow() {
    if (!step().arrow) {
        return;
    }
    const LessonArrow& arrow = *step().arrow;
    // An explicit place wins, then the button, then the first lifted part. If none of them is
    // there, the step has no arrow.
    const Node* target = findButton();
    if (!target && !step().lifted.empty()) {
        target = step().lifted.front()();
    }
    if (arrow.place || target) {
        m_parts->addChild(createArrow(arrow, arrow.place ? *arrow.place : middleOf(*target)),
                          ARROW);
    }
}

void Lesson::playFilm() {
    const bool isSame = m_shownFilm == step().film;
    m_shownFilm = step().film;
    if (!isSame && m_film) {
        std::exchange(m_film, nullptr)->removeFromParent();
    }
    if (isSame || !m_shownFilm) {
        return;
    }
    const std::string& hand = m_shownFilm->hand;
    RZSSPlayer* player = RZSSPlayer::create(m_shownFilm->file, m_shownFilm->isEndless ? 0 : 1,
                                            m_shownFilm->pictures);
    if (player) {
        // The hand is a child of the film's player, so it moves with it and is removed with it.
        if (RZSSPlayer* const above = hand.empty() ? nullptr : RZSSPlayer::create(hand, 0)) {
            player->addChild(above, 1);
        }
        player->setPosition(m_shownFilm->place);
        addChild(player, FILMS);
        m_film = player;
    }
    if (m_shownFilm->leadsOn) {
        playToEnd(player, [this](Node*) { next(); });
    }
}

// ---- taps ---------------------------------------------------------------------------------------

void Lesson::update(float dt) {
    m_wait -= dt;
}

Node* Lesson::findButton() const {
    Node* const button = step().button ? step().button() : nullptr;
    // A button that is hidden or has no size counts as absent, and then a tap anywhere on the
    // screen moves the step on.
    const bool isThere =
        button && button->isVisibleInTree() && !(button->getContentSize() == engine::Size());
    return isThere ? button : nullptr;
}

bool Lesson::isMeant(const engine::Touch* touch) const {
    const Node* const button = findButton();
    return !button || engine::Rect({}, button->getContentSize())
                          .contains(button->convertTouchToNodeSpace(touch));
}

bool Lesson::ccTouchBegan(engine::Touch* touch) {
    m_isPressed = isMeant(touch);
    // Touches beside the button are taken as well, so they don't reach the screen below. To count,
    // a touch must both begin and end on the button.
    return true;
}

void Lesson::ccTouchEnded(engine::Touch* touch) {
    if (std::exchange(m_isPressed, false) && isMeant(touch)) {
        tap();
    }
}

void Lesson::tap() {
    if (m_wait > 0 || m_isActing || step().isFree || (step().film && step().film->leadsOn)) {
        return;
    }
    // The button's action or next() may remove the lesson or the button, so both are held until
    // this function is through.
    const engine::Ref<Lesson> kept = this;
    const engine::Ref<Node> button = findButton();
    auto* const item = dynamic_cast<engine::MenuItem*>(button.get());
    const auto act = step().act;
    if (act || !item) {
        SoundManager::playTapSE();
    }
    // Must precede the act, which may report back at once: ended() ignores reports while nothing
    // is acting.
    setActing(true);
    if (act) {
        // The index goes along so that a report for an earlier step can't move a later one on.
        act(whileAlive(this, [this, index = m_index](bool isDone) { ended(index, isDone); }));
        return;
    }
    if (item) {
        item->activate();
    }
    next();
}

// While the tap does its work, only what opens for that can be touched.
void Lesson::setActing(bool isActing) {
    m_isActing = isActing;
    for (engine::Node* const child : getChildren()) {
        child->setVisible(!isActing);
    }
    // In a free step the lesson lets touches through to the screen.
    setTouchEnabled(!isActing && !step().isFree);
    m_shield->setTouchEnabled(isActing);
}

void Lesson::ended(size_t index, bool isDone) {
    if (!m_isActing || index != m_index) {
        return;
    }
    if (isDone) {
        next();
    } else {
        // The act came to nothing, so the same step is shown again and can be tapped once more.
        setActing(false);
    }
}

void Lesson::next() {
    const engine::Ref<Lesson> kept = this;
    if (m_index + 1 < m_steps.size()) {
        ++m_index;
        begin();
        return;
    }
    // The lesson is gone before done() runs, so that it can show another one. The callback is
    // moved out first and so runs only once.
    removeFromParent();
    if (const auto done = std::exchange(m_done, {})) {
        done();
    }
}

void Lesson::keyBackClicked() {
    // A popup that belongs to the step has the key, and a free screen, too.
    if (step().isFree || (m_isActing && m_screen && RZTouchStopLayer::isOver(m_screen.get()))) {
        return;
    }
    // The key is used up here even if nothing follows, so it can't close the screen under the
    // lesson.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    // A step with a button wants that very button tapped, so the key doesn't stand in for it.
    if (m_backKey == BackKey::Taps && !step().button) {
        tap();
    }
}
