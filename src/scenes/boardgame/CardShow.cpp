#include "scenes/boardgame/CardShow.h"

#include <algorithm>
#include <random>

#include "db/models/user/UserMapGameModel.h"
#include "scenes/boardgame/BoardFilms.h"
#include "scenes/boardgame/BoardLayer.h"
#include "scenes/boardgame/BoardShip.h"
#include "scenes/boardgame/BoardWheel.h"
#include "ui/animation/After.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"

void CardShow::play(const BoardStep& step, const Done& done) {
    switch (step.card.type) {
    case CardType::Roulette:
        if (step.hasWorked) {
            done();
            break;
        }
        BoardFilms::play(&m_board.ship(), "mapgame_cardaction_steeringwheel_failed_s.ssd", {0, 100},
                         [] {});
        m_wheel.failCard(done);
        break;
    case CardType::Boss: fire(step, done); break;
    case CardType::NavigationLevel: openChart(step.hasWorked, done); break;
    case CardType::TreasurePoint:
        m_board.ship().isCarried() ? done() : m_board.ship().takeCat(done);
        break;
    case CardType::Unknown: done(); break;
    }
}

void CardShow::fire(const BoardStep& step, const Done& done) {
    const auto clear = [this, beaten = step.beaten, done] {
        m_board.clearBosses(beaten);
        done();
    };
    m_screen.getBaseLayer()->addChild(BoardArtillery::create(step.card, targetsOf(step), clear),
                                      BoardFilms::DEPTH);
}

// The bosses whom the card has beaten, and others that it missed: as many as it aims at.
std::vector<BoardArtillery::Target> CardShow::targetsOf(const BoardStep& step) const {
    std::vector<BoardArtillery::Target> missed;
    if (const auto& area = m_game.area()) {
        const auto fallen = UserMapGameModel::getSelf().getKnockoutBossOnTheWayIds();
        for (const BoardBoss& boss : area->bosses) {
            if (!boss.isLast && std::ranges::count(fallen, boss.characterId) == 0 &&
                std::ranges::count(step.beaten, boss.characterId) == 0) {
                missed.push_back({boss.characterId});
            }
        }
    }
    std::vector<BoardArtillery::Target> targets;
    for (const int64_t id : step.beaten) {
        targets.push_back({id, true});
    }
    static std::minstd_rand random(std::random_device{}());
    std::ranges::shuffle(missed, random);
    while (std::ssize(targets) < step.card.number && !missed.empty()) {
        targets.push_back(missed.back());
        missed.pop_back();
    }
    std::ranges::shuffle(targets, random);
    return targets;
}

void CardShow::openChart(bool hasWorked, const Done& done) {
    RZSSPlayer* const chart =
        BoardFilms::playOver(m_screen.getBaseLayer(),
                             hasWorked ? "mapgame_cardaction_nauticalchart.ssd"
                                       : "mapgame_cardaction_nauticalchart_failure.ssd",
                             done, UtilityForKorvel::getGameWindowCenter());
    if (!chart || !hasWorked) {
        return;
    }
    // The chart rolls up once it has been looked at.
    constexpr float kSeconds = 2;
    after(chart, kSeconds, [chart] {
        if (const int end = chart->getFrameNoOfTag("loopout"); end > chart->getCurrentFrame()) {
            chart->specifyFrame(end);
        }
    });
}
