/*
 * Draws a trail's grids in a sideways scrolling view and moves the crew among them. init() builds
 * one Piece per grid, holding its tile and whatever stands on it, and the other methods find those
 * nodes through m_pieces by grid number. The longer motions (showAll, walkTo, leave) take a
 * callback and run it when their time is up, so the owner can chain them. m_crewsGrid says where
 * the crew is and decides which marks setChoosing() lights. update() runs each frame to glide the
 * view and to hide what is out of sight.
 */
#include "scenes/trail/TrailMapLayer.h"

#include <ranges>

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/trail/TrailFigure.h"
#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

// The distance between two columns. It is also how far the view glides on a walk, and the margin
// beyond the window within which figures stay visible.
constexpr float kColumn = 77;
// How far from the left edge of the window lookAt() keeps the spot it looks at.
constexpr float kMiddle = 154;
constexpr float kWalk = 0.5f;
constexpr float kLeaving = 0.5f;
constexpr float kGlide = 1;

// Contents lie at CONTENT less ten for each row, so a lower row covers the one above it: row 1
// gets 90, row 2 gets 80. The crew takes one more than its row, which puts it just before whoever
// stands there.
enum Depth { GROUND = 10, TILE = 20, CONTENT = 100, SMOKE = 150, FILM = 200, EFFECT = 400 };

// The goal is tested first, so a goal that is also a fight still gets its own tile.
const char* tileOf(const TrailGrid& grid) {
    return grid.isGoal()                                                      ? "05"
           : grid.kind == TrailGrid::Treasure || grid.kind == TrailGrid::Food ? "02"
           : grid.isFight()                                                   ? "03"
           : grid.kind == TrailGrid::Start                                    ? "01"
                                                                              : "04";
}

// Empty for grids where somebody stands.
std::string filmOf(const TrailGrid& grid, const char* motion) {
    // A treasure of rarity 3 that waits gives trail_grid_effect_treasure_03_wait.ssd.
    // createContent() takes an empty name as the sign to place a figure instead.
    const char* const kind = grid.kind == TrailGrid::Treasure ? "treasure"
                             : grid.kind == TrailGrid::Food   ? "food"
                             : grid.kind == TrailGrid::Arena  ? "zurovezeraro"
                                                              : nullptr;
    return kind ? formatText("trail_grid_effect_%s_%02d_%s.ssd", kind, grid.rarity, motion) : "";
}

}  // namespace

TrailMapLayer* TrailMapLayer::create(std::shared_ptr<const TrailMap> map, Look look) {
    return engine::make<TrailMapLayer>(std::move(map), std::move(look));
}

bool TrailMapLayer::init(std::shared_ptr<const TrailMap> map, Look look) {
    if (!Layer::init()) {
        return false;
    }
    // Must be set before the grids are added, since getPlace() and addGrid() read the map.
    m_map = std::move(map);
    m_look = std::move(look);
    const engine::Size window = UtilityForKorvel::getWinSize();
    // Half a window is left to the right of the last column, so that it can scroll to the middle.
    // With a window of 320 and 10 columns the field is 160 + 770 = 930 wide; at the greatest
    // offset of 610, column 10 at x 770 is seen at 160.
    const engine::Size size{window.width / 2 + kColumn * static_cast<float>(m_map->getWidth()),
                            window.height};
    m_view = LTScrollView::create(window, {std::max(size.width, window.width), size.height});
    m_view->setDirection(LTScrollView::HORIZONTAL);
    m_view->setBounceEnabled(false);
    m_view->setOverScrollAllowed(false);
    m_view->setTouchPriority(TouchPriority::LIST + 1);
    m_view->registerEventHandler(this);
    m_field = engine::Node::create();
    m_view->getContainer()->addChild(m_field);
    m_view->buildScrollView();
    addChild(m_view);
    if (RZSSPlayer* const ground =
            m_look.ground.empty() ? nullptr : RZSSPlayer::create(m_look.ground, 0)) {
        m_field->addChild(ground, GROUND);
    }
    for (const TrailGrid& grid : m_map->grids() | std::views::values) {
        addGrid(grid);
    }
    // The crew stays hidden until put(), showAll() or walkTo() gives it a place.
    m_crew = TrailFigure::create(m_look.adventurer, true);
    m_crew->setVisible(false);
    m_field->addChild(m_crew, CONTENT + 1);
    scheduleUpdate();
    return true;
}

// The origin for a number the map doesn't know.
engine::Point TrailMapLayer::getPlace(int number) const {
    const TrailGrid* const grid = m_map->find(number);
    if (!grid) {
        return {};
    }
    // Columns are centred on the same height, whatever their count. Four grids stand at 120, 189,
    // 258 and 327; two stand at 189 and 258, as each grid short of four lifts the column by half a
    // row. Both have their middle at 223.5.
    constexpr float kRow = 69;
    return {kColumn * static_cast<float>(grid->column),
            120 + kRow * static_cast<float>(grid->row - 1) +
                kRow / 2 * static_cast<float>(4 - m_map->countInColumn(grid->column))};
}

void TrailMapLayer::setTile(const TrailGrid& grid, const char* number) {
    Piece& piece = m_pieces[grid.number];
    removePart(piece.tile);
    piece.tile =
        addPicture(*m_field, formatText("trail_grid_%s.png", number), getPlace(grid.number), TILE);
}

// A grid is in one of three states. Done, it is a bare tile. Passed by, it keeps its figure but
// has neither marks nor taps. Otherwise it has everything, and that includes the grid where the
// crew has arrived but not finished. With the crew in column 3, a grid of column 2 or 3 it never
// arrived at is passed by, while column 4 is still open. The crew's grid must exist in the map.
void TrailMapLayer::addGrid(const TrailGrid& grid) {
    Piece& piece = m_pieces[grid.number];
    const TrailGrid& crews = *m_map->find(m_map->getCrewsGrid());
    const bool isDone = grid.isArrived && grid.isFinished;
    const bool isPassedBy = !grid.isArrived && grid.column <= crews.column;
    setTile(grid, isDone ? "06" : isPassedBy ? "01" : tileOf(grid));
    if (!isDone) {
        // Stored before addMarks(), which hangs its nodes on piece.content.
        piece.content = createContent(grid, piece);
        if (!isPassedBy) {
            addMarks(grid, piece);
        }
        piece.content->setPosition(getPlace(grid.number));
        m_field->addChild(piece.content, CONTENT - 10 * grid.row);
    }
}

// Sets either piece.thing or piece.figure, never both. If the film can't be made, both stay null
// and the content has nothing standing in it, so users of either must check.
engine::Node* TrailMapLayer::createContent(const TrailGrid& grid, Piece& piece) {
    engine::Node* const content = engine::Node::create();
    if (const std::string film = filmOf(grid, "wait"); !film.empty()) {
        if (RZSSPlayer* const thing = RZSSPlayer::create(film, 0)) {
            content->addChild(thing, 102);
            piece.thing = thing;
        }
    } else {
        piece.figure = TrailFigure::create(grid.characterId, false);
        content->addChild(piece.figure, 103);
    }
    if (grid.kind == TrailGrid::Quest) {
        engine::Sprite* const label = addPicture(*content, "trail_label_enemy_lv.png", {}, 105);
        if (RZLabelAtlas* const level =
                addNumber(*label, RZLabelAtlas::FONT_TYPE_NUMBER_25_PURPLE_SMALL,
                          {label->getContentSize().width / 2, -8}, 0)) {
            level->setString(std::to_string(grid.shownLevel));
        }
    }
    return content;
}

// The two halves of the mark lie at 104 and 100, which encloses a thing at 102 and a figure at
// 103. They start hidden; setChoosing() shows those of the grids that can be reached.
void TrailMapLayer::addMarks(const TrailGrid& grid, Piece& piece) {
    // Around whoever stands there.
    constexpr std::pair<const char*, int> kSides[]{{"front", 104}, {"back", 100}};
    for (const auto& [side, depth] : kSides) {
        if (RZSSPlayer* const mark =
                RZSSPlayer::create(formatText("trail_grid_effect_select_wait_%s.ssd", side), 0)) {
            mark->setVisible(false);
            piece.content->addChild(mark, depth);
            piece.marks.push_back(mark);
        }
    }
    // An unseen area that hears taps and long ones; moves scroll the map.
    engine::Sprite* const area = engine::Sprite::create();
    // Smaller than the 77 between columns and the 69 between rows, so the areas of neighbours
    // don't overlap.
    area->setTextureRect({0, 0, 60, 60});
    area->setOpacity(0);
    RZMenuItemSprite* const item = RZMenuItemSprite::create(area);
    const int number = grid.number;
    item->setCallback([this, number] { m_look.tap(number); });
    item->setLongTapTarget([this, number] {
        if (!m_view->isDragged()) {
            m_look.hold(number);
        }
    });
    piece.area = packageListButtons({item}, TouchPriority::LIST);
    piece.content->addChild(piece.area);
}

// ---- the crew ----

void TrailMapLayer::lookAt(float x) {
    // The clamp keeps the view on the field at both ends. Column 1 at x 77 would ask for -77 and
    // gets 0; column 5 at 385 gets 231, if the field is that long.
    m_view->setScrollOffsetX(std::clamp(x - kMiddle, 0.0f, m_view->getMaxOffset().x));
}

void TrailMapLayer::put(int grid) {
    m_crewsGrid = grid;
    m_crew->setPosition(getPlace(grid));
    m_crew->setVisible(true);
    m_crew->stand();
    if (m_pieces[grid].figure) {
        m_crew->standBeside(hasComeUp(grid));
    }
    lookAt(getPlace(grid).x);
}

// Whether the way from the last grid that is done leads upwards.
bool TrailMapLayer::hasComeUp(int grid) const {
    // Starts from grid 1, in case nothing earlier is done. The last match in the map's order wins,
    // and equal heights count as upwards. The grid asked for must exist.
    float before = getPlace(1).y;
    for (const TrailGrid& each : m_map->grids() | std::views::values) {
        if (each.isArrived && each.isFinished && each.column < m_map->find(grid)->column) {
            before = getPlace(each.number).y;
        }
    }
    return before <= getPlace(grid).y;
}

// Until he may choose, nothing but the film moves the map.
void TrailMapLayer::jumpToGoal() {
    // Touch stays off until setChoosing(true) turns it on again.
    m_view->setTouchEnabled(false);
    m_view->setScrollOffsetX(m_view->getMaxOffset().x);
}

// Runs in a chain: the view goes from the goal to the start within kGlide, the crew falls from 276
// above grid 1, and the start film plays. Only after that does done run, also when the film
// couldn't be made.
void TrailMapLayer::showAll(std::function<void()> done) {
    constexpr float kDrop = 0.15f;
    jumpToGoal();
    m_view->updateContainerPosition({0, 0}, true);
    after(this, kGlide, [this, done = std::move(done)] {
        lookAt(0);
        m_crewsGrid = 1;
        m_crew->walk();
        m_crew->setShadowVisible(false);
        m_crew->setPosition(getPlace(1) + engine::Point{0, 276});
        m_crew->setVisible(true);
        const auto landed = [this, done] {
            m_crew->setShadowVisible(true);
            m_crew->stand();
            RZSSPlayer* const start = RZSSPlayer::create("trail_start_effect_full.ssd", 1);
            if (start) {
                start->setPosition({0, 80});
                addChild(start, FILM);
            }
            playToEnd(start, [done](engine::Node* film) {
                if (film) {
                    film->removeFromParent();
                }
                done();
            });
        };
        m_crew->runAction(engine::Sequence::create(
            {engine::MoveTo::create(kDrop, getPlace(1)), engine::Call::create(landed)}));
    });
}

// The crew is put on the new grid at once; the feeling of a walk comes from its own motion and
// from the view, which update() moves across one column in the same time.
void TrailMapLayer::walkTo(int number, std::function<void()> done) {
    const TrailGrid& grid = *m_map->find(number);
    const engine::Point place = getPlace(number);
    // Has to be found before the crew is moved. When it is already on this grid its own height
    // tells nothing, so the grids done earlier are asked instead.
    const bool isUphill =
        number == m_crewsGrid ? hasComeUp(number) : m_crew->getPosition().y <= place.y;
    m_crewsGrid = number;
    m_crew->setVisible(true);
    m_crew->setPosition(place);
    m_field->reorderChild(m_crew, CONTENT + 1 - 10 * grid.row);
    m_crew->meet(isUphill);
    SoundManager::playTapSE();
    m_glideLeft = kWalk;
    m_goal = place.x;
    after(this, kWalk, [this, number, done = std::move(done)] {
        const std::string film = filmOf(*m_map->find(number), "action");
        if (RZSSPlayer* const thing = m_pieces[number].thing;
            thing && UtilityForFile::isExistFile(film)) {
            thing->setAnimation(film, 1);
        }
        done();
    });
}

void TrailMapLayer::update(float dt) {
    if (m_glideLeft > 0) {
        // Ends at exactly 0, so the last call lands on m_goal itself. With 0.25 of the 0.5 seconds
        // left, the view looks 38.5 short of it.
        m_glideLeft = std::max(m_glideLeft - dt, 0.0f);
        lookAt(m_goal - m_glideLeft / kWalk * kColumn);
    }
    // Who isn't seen doesn't move.
    const float left = m_view->getScrollOffsetX();
    for (const auto& [number, piece] : m_pieces) {
        const float x = getPlace(number).x - left;
        const bool isSeen = x > -kColumn && x < UtilityForKorvel::getWinSize().width + kColumn;
        if (piece.content && piece.content->isVisible() != isSeen) {
            piece.content->setVisible(isSeen);
        }
    }
}

void TrailMapLayer::scrollViewDidScroll(lussetApp::ui::WNScrollView* view) {
    m_look.scrolled(view->getScrollOffsetX());
}

// ---- the grids ----

void TrailMapLayer::setChoosing(bool isChoosing) {
    // Not turned off again when the choice is over: the player may go on scrolling until
    // jumpToGoal() takes that from him.
    if (isChoosing) {
        m_view->setTouchEnabled(true);
    }
    for (const auto& [number, piece] : m_pieces) {
        for (engine::Node* const mark : piece.marks) {
            mark->setVisible(isChoosing && m_map->isConnected(m_crewsGrid, number));
        }
    }
}

// The others keep standing there, but get the tile that addGrid() gives to grids passed by, so the
// map looks the same when it is built again.
void TrailMapLayer::closeOthers(int chosen) {
    if (RZSSPlayer* const mark =
            RZSSPlayer::create("trail_grid_effect_select_wait_submit.ssd", 1)) {
        addEffect(mark, chosen);
        playToEnd(mark, [](engine::Node* film) { film->removeFromParent(); });
    }
    const int column = m_map->find(chosen)->column;
    for (auto& [number, piece] : m_pieces) {
        const TrailGrid& grid = *m_map->find(number);
        if (grid.column == column && number != chosen && piece.content) {
            setTile(grid, "01");
            removePart(piece.area);
            // The list is emptied as the marks go, because setChoosing() still walks through the
            // marks of every piece.
            for (engine::Node* const mark : std::exchange(piece.marks, {})) {
                mark->removeFromParent();
            }
        }
    }
}

// done runs after kLeaving, whether or not something stood there. A beaten enemy waits 0.1 seconds
// before it flies, so it is still in the air for that long when done is called; its node removes
// itself.
void TrailMapLayer::leave(int number, std::function<void()> done) {
    const TrailGrid& grid = *m_map->find(number);
    Piece& piece = m_pieces[number];
    setTile(grid, "06");
    if (piece.content) {
        removePart(piece.area);
        const bool isBeaten = grid.kind == TrailGrid::Quest && grid.result == TrailGrid::Won;
        const auto gone =
            engine::Call::createWithNode([](engine::Node* node) { node->removeFromParent(); });
        if (isBeaten && piece.figure) {
            piece.figure->fall();
            SoundManager::playSE("se_skill_ginskill_b.ogg");
            if (RZSSPlayer* const smoke = RZSSPlayer::create("lite_stand_reverse.ssd", 1)) {
                smoke->setPosition(getPlace(number));
                m_field->addChild(smoke, SMOKE);
                playToEnd(smoke, [](engine::Node* film) { film->removeFromParent(); });
            }
            piece.content->runAction(engine::Sequence::create(
                {engine::Delay::create(0.1f), engine::MoveBy::create(kLeaving, {320, 240}), gone}));
        } else {
            UIAnimation::fadeOutAll(piece.content);
            piece.content->runAction(
                engine::Sequence::create({engine::Delay::create(kLeaving), gone}));
        }
        // The content lives on until its action ends, but must be forgotten here: update() would
        // otherwise hide it in flight or touch it once it is gone. The tile is all that remains of
        // the piece.
        piece = {.tile = piece.tile};
    }
    m_crew->goOn();
    after(this, kLeaving, std::move(done));
}

void TrailMapLayer::updateHunger(const TrailRun& run) {
    for (const auto& [number, piece] : m_pieces) {
        const TrailGrid& grid = *m_map->find(number);
        // Done grids have no figure any more and are passed over. For a character's grid the id
        // serves as the number of its event in the run.
        if (piece.figure && grid.kind == TrailGrid::Character) {
            const int event = static_cast<int>(grid.id);
            piece.figure->showHunger(event, run.isHungry(event));
        }
    }
}

// The effect stays until the caller takes it away, as closeOthers() does when its film ends.
void TrailMapLayer::addEffect(engine::Node* effect, int grid) {
    effect->setPosition(getPlace(grid));
    m_field->addChild(effect, EFFECT);
}
