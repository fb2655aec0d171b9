/*
 * Draws the ship as one looping film and the number of steps left as a second film over it. The
 * way of the latest sail() picks the ship's picture, and it keeps facing that way once it stops.
 * While the ship is carried, a film of the cat with the ship takes the place of the ship's own,
 * and takeCat() and leaveCat() switch between the two with a film each. Whatever takes time gets a
 * callback, so that the caller can go on to the next step of the play.
 */
#include "scenes/boardgame/BoardShip.h"

#include "engine/Actions.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardFilms.h"
#include "ui/util/UtilityForFile.h"

namespace {

constexpr const char* kSteps = "map_solwyn_number_1_anime_1.ssd";

// From 1 to 4: right and down, left and down, right and up, left and up.
int directionOf(const engine::Point& way) {
    const bool isLeft = way.x < 0;
    return way.y < 0 ? (isLeft ? 2 : 1) : (isLeft ? 4 : 3);
}

}  // namespace

BoardShip* BoardShip::create(int islandId) {
    return engine::make<BoardShip>(islandId);
}

bool BoardShip::init(int islandId) {
    m_islandId = islandId;
    m_ship = RZSSPlayer::create(true);
    addChild(m_ship);
    m_steps = RZSSPlayer::create(true);
    m_steps->setVisible(false);
    addChild(m_steps, 5);
    show(false);
    return true;
}

// The cat's films know just two sides: directions 2 and 4 face left and give 4, directions 1 and 3
// face right and give 3.
int BoardShip::side() const {
    return m_direction % 2 == 0 ? 4 : 3;
}

// An island or side without a film of its own falls back to the film of island 1, side 3.
std::string BoardShip::catFile(const char* format) const {
    const std::string file = formatText(format, m_islandId, side());
    return UtilityForFile::isExistFile(file) ? file : formatText(format, 1, 3);
}

std::string BoardShip::shipFile(const char* format) const {
    const std::string file = formatText(format, side());
    return UtilityForFile::isExistFile(file) ? file : formatText(format, 3);
}

// While the ship is carried, sailing and resting look the same and isSailing has no effect.
void BoardShip::show(bool isSailing) {
    const std::string file =
        m_isCarried ? catFile("mapgame_cardaction_umineko_%02d_move_%d.ssd")
                    : formatText(isSailing ? "spot_solwyn_move_%d.ssd" : "spot_solwyn_stop_%d.ssd",
                                 m_direction);
    // A film that already runs is left alone, so several sails in the same direction don't throw
    // it back to its first frame.
    if (m_ship->getFileName() != file) {
        m_ship->setAnimation(file, 0);
        m_ship->play();
    }
}

void BoardShip::sail(const engine::Point& to, float seconds, std::function<void()> done) {
    // Must be read before the move starts, while the position is still the old one.
    m_direction = directionOf(to - getPosition());
    show(true);
    runAction(engine::Sequence::create(
        {engine::MoveTo::create(seconds, to), engine::Call::create([this, done = std::move(done)] {
             // The resting film comes first, since done() may start the next sail and its film
             // would then be overwritten.
             show(false);
             done();
         })}));
}

void BoardShip::setSteps(int steps, bool isByCard) {
    const std::string picture = formatText(
        isByCard ? "map_solwyn_number_steeringwheel_%d.png" : "map_solwyn_number%d.png", steps);
    m_steps->setVisible(true);
    // One film serves for each number: its picture of the 1 is exchanged for the picture wanted.
    m_steps->setAnimation(kSteps, 1, {{"map_solwyn_number1.png", picture}});
    m_steps->play();
}

void BoardShip::skipToSteps() {
    // Where the tag yields a negative frame number, the film stays at frame 0.
    m_steps->setFrameNo(std::max(m_steps->getFrameNoOfTag("number_stop"), 0));
}

void BoardShip::showSteps(int steps, bool isByCard, bool isChanged, std::function<void()> done) {
    setSteps(steps, isByCard);
    // The skip has to follow setSteps(), which sets the film anew.
    if (isChanged) {
        skipToSteps();
    }
    playToEnd(m_steps, [done = std::move(done)](Node*) { done(); });
}

void BoardShip::keepSteps(int steps, bool isByCard) {
    setSteps(steps, isByCard);
    // The same player also runs the films of showSteps(), so a callback still waiting there is
    // dropped and can't end a step a second time.
    m_steps->setCallbackForEndOfAnimation({});
    skipToSteps();
}

void BoardShip::hideSteps() {
    m_steps->setVisible(false);
}

void BoardShip::showChange(bool isRaised, std::function<void()> done) {
    BoardFilms::play(this, isRaised ? "spot_roulette_buff.ssd" : "spot_roulette_debuff.ssd", {},
                     std::move(done));
}

void BoardShip::takeCat(std::function<void()> done) {
    if (m_isCarried) {
        done();
        return;
    }
    // Set before the film ends, because show() in the callback goes by it to pick the carried
    // picture.
    m_isCarried = true;
    m_ship->setAnimation(shipFile("mapgame_cardaction_solwyn_out_%d.ssd"), 1);
    BoardFilms::play(this, catFile("mapgame_cardaction_umineko_%02d_in_%d.ssd"), {},
                     [this, done = std::move(done)] {
                         show(false);
                         done();
                     });
}

void BoardShip::leaveCat(std::function<void()> done) {
    if (!m_isCarried) {
        done();
        return;
    }
    const std::string cat = catFile("mapgame_cardaction_umineko_%02d_out_%d.ssd");
    // Cleared before the callback, so that show(false) there returns to the ship's own resting
    // film.
    m_isCarried = false;
    m_ship->setAnimation(shipFile("mapgame_cardaction_solwyn_in_%d.ssd"), 1);
    BoardFilms::play(this, cat, {}, [this, done = std::move(done)] {
        show(false);
        done();
    });
}
