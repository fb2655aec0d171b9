#include "scenes/boardgame/IntruderShow.h"

#include "scenes/boardgame/BoardFilms.h"
#include "scenes/boardgame/BoardIntruderCards.h"
#include "scenes/boardgame/BoardLayer.h"
#include "scenes/boardgame/BoardSpeech.h"
#include "sound/SoundManager.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"

using Intrusion = BoardStep::Intrusion;

namespace {

constexpr float kLook = 0.5f;

}  // namespace

const BoardBoss* IntruderShow::intruder() const {
    const auto& area = m_game.area();
    return area && area->intruder ? &*area->intruder : nullptr;
}

void IntruderShow::play(const BoardStep& step, const Done& done) {
    switch (step.intrusion) {
    case Intrusion::Comes: come(step.to, done); break;
    case Intrusion::Moves: move(step, done); break;
    case Intrusion::Meets:
        BoardFilms::playOver(m_screen.getBaseLayer(), "boss_intruder_fight_start_anim.ssd", done,
                             UtilityForKorvel::getGameWindowCenter());
        break;
    case Intrusion::Fled:
    case Intrusion::Beaten: go(step, done); break;
    }
}

void IntruderShow::come(int64_t to, const Done& done) {
    const auto drop = [this, to, done] { m_board.dropIntruder(to, done); };
    BoardFilms::playOver(
        m_screen.getBaseLayer(), "boss_intruder_start_anim.ssd",
        [this, to, drop] { announce([this, to, drop] { m_board.lookAt(to, kLook, drop); }); },
        UtilityForKorvel::getGameWindowCenter());
}

void IntruderShow::move(const BoardStep& step, const Done& done) {
    const auto move = [this, to = step.to, done] { m_board.moveIntruder(to, done); };
    const auto set = [this, to = step.to, move, breaks = step.breaksBlock] {
        if (!breaks) {
            move();
            return;
        }
        // The intruder comes at the rock from the spot behind it, against the way of the ship.
        const BoardSpot* const block = m_game.map().find(to);
        const auto attack = [this, to, move] {
            m_board.turnIntruder(to);
            say(m_game.area() ? m_game.area()->obstacleMessage : "",
                [this, to, move] { m_board.breakBlock(to, move); });
        };
        block && !block->ways.empty() ? m_board.moveIntruder(block->ways.front(), attack)
                                      : attack();
    };
    m_board.lookAt(step.from ? step.from : step.to, kLook, set);
}

void IntruderShow::go(const BoardStep& step, const Done& done) {
    const bool isBeaten = step.intrusion == Intrusion::Beaten;
    const Done goes = [this, isBeaten, done] { m_board.removeIntruder(isBeaten, done); };
    if (!isBeaten) {
        say(m_game.area() ? m_game.area()->birdMessage : "", goes);
    } else if (step.factor > 0 && intruder()) {
        const auto ok = m_screen.popups().closing(goes);
        m_screen.popups().show(
            BoardIntruderCards::createVictory(*intruder(), m_game.play().lapLevel, step.factor, ok),
            ok);
    } else {
        goes();
    }
}

void IntruderShow::announce(const Done& then) {
    if (!intruder()) {
        then();
        return;
    }
    SoundManager::playSE("se_map_encount.ogg");
    const auto ok = m_screen.popups().closing(then);
    m_screen.popups().show(BoardIntruderCards::createArrival(*intruder(), ok), ok);
}

void IntruderShow::say(const std::string& message, const Done& then) {
    BoardSpeech::play(m_screen.getBaseLayer(), intruder() ? intruder()->characterId : 0, message,
                      then);
}
