/*
 * Draws one person on the trail map and moves him with an unseen film. m_way plays the film, one
 * of its named parts gives a position, and update() copies that position to the shadow and the
 * figure. The motion of the figure itself is chosen apart from this by play(), so a step such as
 * goOn() starts both and lets the end of the film lead back to waiting.
 */
#include "scenes/trail/TrailFigure.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/character/MotionScale.h"
#include "ui/character/SmallMotion.h"
#include "ui/elements/Parts.h"

namespace {

constexpr float kScale = 0.7f;

enum FigureDepth { SHADOW = 10, BALLOON = 20, FIGURE = 100 };

std::string findMotion(int characterId, const char* motion, bool isOfCrew) {
    return isOfCrew ? findSmallMotion(characterId, motion) : findFacingMotion(characterId, motion);
}

}  // namespace

TrailFigure* TrailFigure::create(int characterId, bool isOfCrew) {
    return engine::make<TrailFigure>(characterId, isOfCrew);
}

bool TrailFigure::init(int characterId, bool isOfCrew) {
    if (!Node::init()) {
        return false;
    }
    m_characterId = characterId;
    m_isOfCrew = isOfCrew;
    m_shadow = addPicture(*this, "shadow_0001.png", {}, SHADOW);
    m_shadow->setScale(kScale);
    static_cast<engine::Sprite*>(m_shadow)->setOpacity(64);
    const std::string file = findMotion(characterId, "wait", isOfCrew);
    // Without a file the figure stays null, and the shadow and m_way do without it; play() and
    // update() check for this.
    m_figure = file.empty() ? nullptr : RZSSPlayer::create(file, 0);
    if (m_figure) {
        m_figure->setNoCache(true);
        fit("wait");
        addChild(m_figure, FIGURE);
    }
    m_way = RZSSPlayer::create(true);
    m_way->setVisible(false);
    addChild(m_way);
    stand();
    scheduleUpdate();
    return true;
}

void TrailFigure::play(const char* motion) {
    const std::string file = findMotion(m_characterId, motion, m_isOfCrew);
    // The same file is not set again, so a motion that is already running does not start over.
    if (m_figure && !file.empty() && file != m_figure->getFileName()) {
        m_figure->setAnimation(file, 0);
        fit(motion);
    }
}

// Who looks to the other side is as large as he is on this one.
void TrailFigure::fit(const char* motion) {
    const float scale =
        m_isOfCrew ? kScale
                   : kScale * scaleToPlainMotion(*m_figure, findSmallMotion(m_characterId, motion));
    m_figure->setScale(scale);
    // Comes after setScale(), which sets both axes. With a factor of 1.2 another person gets 0.7 *
    // 1.2 = 0.84, and -0.84 across to mirror him.
    m_figure->setScaleX(m_isOfCrew ? scale : -scale);
}

void TrailFigure::move(const char* film, int loop, const char* part) {
    // Only the pointer is kept and update() reads it later, so pass a string literal.
    m_part = part;
    m_way->setAnimation(film, loop);
}

void TrailFigure::stand() {
    play("wait");
    move("trail_grid_character_stand.ssd", 0, "chara_position");
}

void TrailFigure::meet(bool isUpwards) {
    play("go");
    move(
        isUpwards ? "trail_grid_character_pc_meet_up.ssd" : "trail_grid_character_pc_meet_down.ssd",
        1, "chara_position_pc");
    playToEnd(m_way, [this](engine::Node*) { play("wait"); });
}

void TrailFigure::standBeside(bool isUpwards) {
    meet(isUpwards);
    // meet() has set a callback for the end; it is dropped because the waiting motion is set
    // directly here.
    m_way->setCallbackForEndOfAnimation({});
    m_way->tail();
    play("wait");
}

void TrailFigure::goOn() {
    play("go");
    move("trail_grid_character_pc_move.ssd", 1, "chara_position_pc");
    playToEnd(m_way, [this](engine::Node*) { stand(); });
}

void TrailFigure::walk() {
    play("go");
}

void TrailFigure::fall() {
    play("damage");
}

void TrailFigure::setShadowVisible(bool isVisible) {
    m_shadow->setVisible(isVisible);
}

void TrailFigure::showHunger(int characterEventId, bool isHungry) {
    // Goes first, so a second call replaces the balloon instead of adding another.
    removePart(m_balloon);
    if (isHungry) {
        m_balloon = addPicture(*this, "trail_balloon_food.png", {-25, 14}, BALLOON);
        addPicture(*m_balloon, formatText("trail_icon_food_%02d.png", characterEventId), {13, 18},
                   0);
    }
}

void TrailFigure::update(float) {
    LTSSPlayer::PartState part;
    const bool isThere = m_way->getPartState(part, m_part);
    // Cut towards zero to whole units: 12.8 gives 12 and -12.8 gives -12. Without the part the
    // place is the node's origin.
    const engine::Point place =
        isThere ? engine::Point{std::trunc(part.x), std::trunc(part.y)} : engine::Point{};
    m_shadow->setPosition(place);
    if (m_figure) {
        m_figure->setPosition(place);
    }
}
