/*
 * Draws one spot of the board: a fixed plate, and over it a waiting figure chosen by the spot's
 * kind and the state of the play. When the ship arrives, act() plays the spot's film up to a mark
 * and calls back there; a treasure film is then held until endAct() lets it run on. Spots that
 * grow also have a level board, made by createLevelBoard() and placed by the caller, which grow()
 * changes together with the figure.
 */
#include "scenes/boardgame/BoardSpotNode.h"

#include "data/boardgame/BoardGame.h"
#include "db/models/master/boardgame/MstMapGameSquareGrowthModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardFilms.h"
#include "ui/boardgame/BoardEffectBoxes.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;

namespace {

// Empty if the group has no row for this level; showLevel() and stepOf() both accept that.
std::string pictureOf(int64_t group, int level) {
    const auto row = MstMapGameSquareGrowthModel::createModel(group, level);
    return row ? row->squareImage.value() : std::string();
}

// The digit before the ending.
int stepOf(const std::string& picture) {
    const size_t dot = picture.rfind('.');
    return dot == std::string::npos || dot == 0 ? 0 : picture[dot - 1] - '0';
}

// Level 27 sets 07 as the units and 02 as the tens. Below 10 the film's own picture for the tens
// is left as it is.
RZSSTextureChangeData digitsOf(int level) {
    RZSSTextureChangeData digits{
        {"Spot_grow_number_dummy01.png", formatText("Spot_grow_number_01_%02d.png", level % 10)}};
    if (level >= 10) {
        digits.emplace_back("Spot_grow_number_dummy02.png",
                            formatText("Spot_grow_number_02_%02d.png", level / 10));
    }
    return digits;
}

}  // namespace

BoardSpotNode* BoardSpotNode::create(const BoardGame& game, const BoardSpot& spot) {
    return engine::make<BoardSpotNode>(game, spot);
}

bool BoardSpotNode::init(const BoardGame& game, const BoardSpot& spot) {
    // Kept as a pointer and read again later, so the game must outlive this node.
    m_game = &game;
    m_spot = spot;
    setPosition({spot.x, spot.y});
    m_plate = UtilityForLayout::safeCreateForCCSprite(
        formatText("spot_%d.png", static_cast<int>(spot.kind)));
    addChild(m_plate);
    showWaiting();
    return true;
}

void BoardSpotNode::showWaiting() {
    const int kind = static_cast<int>(m_spot.kind);
    switch (m_spot.kind) {
    case SpotKind::Plain:
    case SpotKind::Plain2: break;
    case SpotKind::BossOnTheWay:
        if (m_game->hasBoss(m_spot)) {
            // Stored for updateSign(), which needs it to look up the boost of this boss.
            m_bossId = BoardAreas::findBoss(m_spot.questId, m_spot.enemyCharacterId).characterId;
            addFigure(formatText("motion_%04lld_wait.ssd", m_bossId));
            // The sign has to come after the figure, because addFigure() begins with clear(),
            // which would take the sign away again.
            addSign();
        }
        break;
    case SpotKind::LastBoss:
        // With the ship on his spot the last boss stands in the offer, or has fallen.
        if (const BoardBoss* const boss = m_game->area() ? m_game->area()->lastBoss() : nullptr;
            boss && m_game->play().spot != m_spot.id) {
            addFigure(formatText("motion_%04lld_wait.ssd", boss->characterId));
        }
        break;
    case SpotKind::RouteBlock:
        // The rock is loaded but stopped at once; breakBlock() later plays this same film.
        if (!m_game->play().intruder.isBlockBroken) {
            addFigure("map_obstacle_rock_anim.ssd", 1);
            if (m_figure) {
                m_figure->stop();
            }
        }
        break;
    case SpotKind::Growing: showLevel(m_game->play().shownGrowth); break;
    case SpotKind::Buff:
    case SpotKind::Debuff:
        m_figure =
            RZSSPlayer::create(formatText("spot_effect_wait_%d.ssd", kind), 0,
                               BoardEffectBoxes::pictures(m_spot.kind == SpotKind::Buff,
                                                          m_spot.status, m_spot.characterTypes));
        if (m_figure) {
            addChild(m_figure, 2);
        }
        break;
    default: addFigure(formatText("spot_effect_wait_%d.ssd", kind)); break;
    }
}

void BoardSpotNode::addFigure(const std::string& file, int loop) {
    clear();
    m_figure = RZSSPlayer::create(file, loop);
    if (m_figure) {
        addChild(m_figure, 2);
    }
}

void BoardSpotNode::clear() {
    for (Node* const part : {static_cast<Node*>(m_figure), m_board}) {
        if (part) {
            part->removeFromParent();
        }
    }
    m_figure = nullptr;
    m_board = nullptr;
    // The label is a child of the board and goes with it, so its pointer must be reset too, or
    // updateSign() would use a dead label.
    m_sign = nullptr;
}

void BoardSpotNode::addSign() {
    m_board = UtilityForLayout::safeCreateForCCSprite("mapgame_spot_encounter_signboard.png");
    const engine::Size size = m_plate->getContentSize();
    // Measured from the lower left corner of the plate, whose middle is this node's origin: on a
    // plate 93 wide and 43 high, the board would sit at (0, 0).
    m_board->setPosition({46.5f - size.width / 2, 21.5f - size.height / 2});
    addChild(m_board, 5);
    m_sign = RZLabelAtlas::create("*1.00", RZLabelAtlas::FONT_TYPE_NUMBER_16_MAPGAME_ENCOUNTER);
    m_sign->setScale(0.9f);
    m_sign->setAnchorPoint({0.5f, 0.5f});
    m_sign->setPosition({25, 16});
    m_board->addChild(m_sign);
    updateSign();
}

// Does nothing on a spot without a sign, so it may be called whatever the kind.
void BoardSpotNode::updateSign() {
    if (m_sign) {
        m_sign->setString(
            formatText("*%.2f", BoardNumbers::getSign(m_game->play().intruder.trigger,
                                                      m_game->getBoost(m_bossId).coefficient)));
    }
}

void BoardSpotNode::ripple() {
    BoardFilms::play(this,
                     m_spot.kind == SpotKind::LastBoss ? "spot_ripple_2.ssd" : "spot_ripple_1.ssd",
                     {}, [] {});
}

// A growing spot keeps its figure and borrows the film of a treasure; elsewhere the waiting figure
// makes room for the action.
void BoardSpotNode::act(std::function<void()> done) {
    const bool isGrowing = m_spot.kind == SpotKind::Growing;
    if (!isGrowing) {
        clear();
    }
    playAction(isGrowing ? SpotKind::Treasure : m_spot.kind, std::move(done));
}

void BoardSpotNode::openTreasure(std::function<void()> done) {
    // On a treasure spot act() has already played this film up to its mark, so there is nothing to
    // wait for. Elsewhere, or once endAct() has released the film, a new one is played.
    m_action&& isTreasure(m_spot.kind) ? done() : playAction(SpotKind::Treasure, std::move(done));
}

void BoardSpotNode::playAction(SpotKind kind, std::function<void()> done) {
    const bool isEffect = kind == SpotKind::Buff || kind == SpotKind::Debuff;
    RZSSPlayer* const film = RZSSPlayer::create(
        formatText("spot_effect_action_%d.ssd", static_cast<int>(kind)), 1,
        isEffect ? BoardEffectBoxes::pictures(kind == SpotKind::Buff, m_spot.status,
                                              m_spot.characterTypes)
                 : RZSSTextureChangeData());
    if (film) {
        addChild(film, 2);
    }
    // Set before playback starts, since the callback at the mark finds the film to pause through
    // it.
    m_action = film;
    // Runs at the mark, not at the film's end. A treasure stays open there while its contents are
    // shown; other films run on behind whatever done() starts.
    const auto stop = [this, kind, done = std::move(done)](Node*) {
        if (m_action && isTreasure(kind)) {
            m_action->pause();
        }
        done();
    };
    playToMark(film,
               isCard(kind)       ? "card_get_open"
               : isTreasure(kind) ? "tresure_point_stop"
                                  : "tresure_popup_disp",
               stop, AtEnd::Goes);
}

void BoardSpotNode::endAct() {
    if (RZSSPlayer* const film = m_action.get()) {
        // Forgotten before it runs on, so that a later openTreasure() starts a film of its own.
        m_action = nullptr;
        film->play();
    }
}

void BoardSpotNode::breakBlock(std::function<void()> done) {
    if (m_figure) {
        m_figure->play();
    }
    playToEnd(m_figure, [this, done = std::move(done)](Node*) {
        clear();
        done();
    });
}

void BoardSpotNode::showLevel(int level) {
    const std::string picture = pictureOf(m_spot.growthGroup, level);
    // With no picture for this level the former figure stays, as clear() is reached through
    // addFigure() alone.
    if (!picture.empty() && UtilityForFile::isExistFile(picture)) {
        addFigure(picture);
    }
}

engine::Node* BoardSpotNode::createLevelBoard() {
    m_levelBoard = RZSSPlayer::create(true);
    // The board is not added here but returned, and it takes this node's position, so it belongs
    // under a parent with the same coordinates. The methods that change the board use it unchecked
    // and need this call first.
    m_levelBoard->setPosition(getPosition());
    showOnBoard(m_game->play().shownGrowth);
    return m_levelBoard;
}

engine::Node* BoardSpotNode::getLevelBoard() const {
    return m_levelBoard;
}

void BoardSpotNode::showOnBoard(int level) {
    m_levelBoard->setAnimation("spot_effect_wait_19_billboard.ssd", 0, digitsOf(level));
    m_levelBoard->play();
}

void BoardSpotNode::changeBoard(const char* film, int level) {
    m_levelBoard->setAnimation(film, 1, digitsOf(level));
    m_levelBoard->play();
    // The film for the change plays once, then the waiting film takes over with the same level.
    playToEnd(m_levelBoard, [this, level](Node*) { showOnBoard(level); });
}

// Goes from level step.change to step.number. With a ship the film for the new level plays first
// and settle() follows it; without one the board shows the new number at once.
void BoardSpotNode::grow(const BoardStep& step, engine::Node* ship, std::function<void()> done) {
    const int to = step.number;
    const int before = stepOf(pictureOf(m_spot.growthGroup, step.change));
    const int after = stepOf(pictureOf(m_spot.growthGroup, to));
    const auto settle = [this, to, before, after, ship, done = std::move(done)] {
        // Several levels can share one picture, and then the number alone changes. If level 4 has
        // a picture ending in 1 and level 5 one ending in 2, the film
        // "spot_effect_change_19_1_2.ssd" plays between them.
        if (before == after) {
            done();
            return;
        }
        if (ship) {
            ship->setVisible(false);
        }
        // The old figure goes before the film that shows its change; showLevel() puts the new one
        // in place at the end, before the ship returns.
        clear();
        changeBoard("spot_effect_change_19_billboard_growup.ssd", to);
        BoardFilms::play(this, formatText("spot_effect_change_19_%d_%d.ssd", before, after), {},
                         [this, to, ship, done] {
                             showLevel(to);
                             if (ship) {
                                 ship->setVisible(true);
                             }
                             done();
                         });
    };
    if (ship) {
        changeBoard("spot_effect_change_19_billboard_lvup.ssd", to);
        // Higher for a ship that only passes, which would hide the film.
        BoardFilms::play(this, "spot_effect_action_19_lvup.ssd", {0, step.isPassing ? 50.f : 0.f},
                         settle);
    } else {
        showOnBoard(to);
        settle();
    }
}

void BoardSpotNode::setInView(bool isInView) {
    setVisible(isInView);
    // A rock stands still until it breaks.
    RZSSPlayer* const figure = m_spot.kind == SpotKind::RouteBlock ? nullptr : m_figure;
    // The level board is not a child added by this node, so setVisible() above doesn't cover it;
    // here its film is merely suspended along with the figure's.
    for (RZSSPlayer* const film : {figure, m_levelBoard}) {
        if (film) {
            film->setSuspend(!isInView);
        }
    }
}
