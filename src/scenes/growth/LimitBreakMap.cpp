/*
 * Shows the cells of a limit break board as a winding path in a scrolling window, reports taps and
 * long presses on them, and plays the films of an opening. The board belongs to somebody else and
 * is kept as a pointer, so it has to outlive the map, and show must be called after it changes.
 * The index into m_cells is the same as the board's, and the events report that index too. The
 * touch handlers and the timer share m_touched: whichever comes first takes it, so one touch gives
 * a tap or a press but not both.
 */
#include "scenes/growth/LimitBreakMap.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "text/limit_break_type.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/limit_break_map_cell.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using State = LimitBreakBoard::State;
using UtilityForKorvel::addChildAt;

namespace {

constexpr size_t kColumns = 5;
constexpr float kGap = 15;
const engine::Rect kWindow{0, 119, 320, 185};

std::string getPicture(const LimitBreakBoard::Cell& cell) {
    using namespace rzresource::limit_break_type;
    using enum LimitBreakType;
    // A lock hides the type, and types without a sign of their own look locked too.
    const auto getSign = [&cell]() -> std::string {
        if (cell.isLock) {
            return FILE_NAME_LOCK;
        }
        switch (cell.type) {
        case Stamina: return FILE_NAME_EIGHT;
        case Attack: return FILE_NAME_FIVE;
        case Healing: return FILE_NAME_SEVEN;
        case SkillInterval: return FILE_NAME_SIX;
        case OptionSkill: return FILE_NAME_FOUR;
        case LeaderSkill: return FILE_NAME_THREE;
        case MemberSkill: return FILE_NAME_TWO;
        case PotentialSkill: return FILE_NAME_ONE;
        case Extension: return FILE_NAME_EXTENSION_LOCK;
        case None:
        case Dummy: break;
        }
        return FILE_NAME_LOCK;
    };
    // An opened Attack cell ends in FILE_NAME_FIVE, "_on" and ".png"; one that can be opened has
    // no suffix, and one out of reach gets "_off". A locked cell has no suffix whatever its state.
    const char* state = cell.isLock                     ? ""
                        : cell.state == State::Opened   ? "_on"
                        : cell.state == State::Openable ? ""
                                                        : "_off";
    return BASE_FILE_NAME.get() + getSign() + state + ".png";
}

// The film over a cell, if there is any.
const char* getFilm(const LimitBreakBoard::Cell& cell, bool isChosen) {
    const bool isSkill = cell.type == LimitBreakType::PotentialSkill;
    // Asked before the state, so a chosen cell shows its choice and not that it can be opened.
    if (isChosen) {
        return isSkill ? "limitbreakpanel_ability_slot_selected.ssd"
                       : "limitbreakpanel_selected_front.ssd";
    }
    if (cell.state != State::Openable) {
        return nullptr;
    }
    return isSkill ? "limitbreakpanel_ability_slot_selectable.ssd"
                   : "limitbreakpanel_selectable_anim.ssd";
}

// For what a mark of a film begins: a film without that mark does it at its end.
std::function<void()> once(std::function<void()> action) {
    // The flag is shared because std::function copies its target: a flag inside the lambda would
    // be copied too, and each copy could run once. It is set before the action, so a call from
    // within the action does nothing.
    return [action = std::move(action), isDone = std::make_shared<bool>()] {
        if (!std::exchange(*isDone, true)) {
            action();
        }
    };
}

}  // namespace

LimitBreakMap* LimitBreakMap::create(const LimitBreakBoard& board, Events events) {
    return engine::make<LimitBreakMap>(board, std::move(events));
}

bool LimitBreakMap::init(const LimitBreakBoard& board, Events events) {
    if (!Node::init()) {
        return false;
    }
    m_board = &board;
    m_events = std::move(events);
    const size_t count = board.getCells().size();
    // One picture gives the height for every row, so the cells' pictures are expected to be as
    // high as this one.
    const float height = UtilityForLayout::safeCreateForCCSprite("panel_limitbreak_lock.png")
                             ->getContentSize()
                             .height;
    // Rounds up: 11 cells need (11 + 4) / 5 = 3 rows. With a height of 45 the body is then 60 * 3
    // + 15 = 195 high.
    const size_t rows = (count + kColumns - 1) / kColumns;
    m_body = Node::create();
    m_body->setContentSize({kWindow.width, (height + kGap) * static_cast<float>(rows) + kGap});
    for (size_t place = 0; place < count; ++place) {
        const size_t row = place / kColumns;
        // Every other row runs backwards, so that the path goes on right above where it ended:
        // cell 4 is in column 4 of row 0, cell 5 in column 4 of row 1, and cell 9 in column 0.
        const size_t column = row % 2 == 0 ? place % kColumns : kColumns - 1 - place % kColumns;
        Node* cell = Node::create();
        m_cells.push_back(cell);
        // Rails reach back under the cell before.
        m_body->addChild(cell, static_cast<int>(count - place));
        // The columns have their middles at 40, 100, 160, 220 and 280. Row 0 is the lowest, as y
        // grows upwards.
        cell->setPosition({30 * (2 * static_cast<float>(column) + 1) + 10,
                           (height + kGap) * static_cast<float>(row) + height / 2 + kGap});
        // The position is the middle of the cell; scrollTo, the films and the search for a touched
        // cell rely on that.
        cell->setAnchorPoint({0.5f, 0.5f});
    }
    m_view = LTScrollView::create(kWindow.size(), m_body->getContentSize());
    m_view->getContainer()->addChild(m_body);
    m_view->setTouchMode(engine::TouchMode::OneByOne);
    m_view->setTouchPriority(TouchPriority::LIST);
    m_view->setTouchEnabled(true);
    m_view->registerEventHandler(this);
    m_view->buildScrollView();
    m_view->setPosition(kWindow.origin());
    addChild(m_view);
    // Needs the finished m_cells, since it only fills the nodes and makes none.
    show();
    return true;
}

void LimitBreakMap::show() {
    for (size_t place = 0; place < m_cells.size(); ++place) {
        // The nodes themselves stay, so their places hold while pictures, rails and films are
        // replaced.
        m_cells[place]->removeAllChildren();
        addCell(place, m_cells[place]);
    }
}

void LimitBreakMap::addCell(size_t place, Node* node) {
    const LimitBreakBoard::Cell& cell = m_board->getCells()[place];
    Sprite* picture = UtilityForLayout::safeCreateForCCSprite(getPicture(cell));
    const engine::Size size = picture->getContentSize();
    const Point middle{size.width / 2, size.height / 2};
    // Comes before addRail, which reads it, and gives the cell the area in which find looks for
    // touches.
    node->setContentSize(size);
    addChildAt(node, picture, middle);
    if (place > 0) {
        addRail(place, node);
    }
    // A locked cell keeps its rail but gets no film, even if it is chosen.
    if (cell.isLock) {
        return;
    }
    const bool isChosen = m_board->isChosen(place);
    const auto addFilm = [&](const char* film, int depth) {
        if (RZSSPlayer* player = film ? RZSSPlayer::create(film, 0) : nullptr) {
            player->setPosition(middle);
            node->addChild(player, depth);
        }
    };
    addFilm(getFilm(cell, isChosen), 1);
    if (isChosen && cell.type != LimitBreakType::PotentialSkill) {
        addFilm("limitbreakpanel_selected_back.ssd", -1);
    }
}

void LimitBreakMap::addRail(size_t place, Node* node) const {
    using namespace rzlayout::limit_break_map_cell;
    // The rail leads to the cell before. The first cell of a row has that one straight below, the
    // others have it beside them.
    const bool isUp = place % kColumns == 0;
    const bool isOpened = m_board->getCells()[place].state == State::Opened;
    Sprite* rail = UtilityForLayout::safeCreateForCCSprite(
        (isUp ? BASE_VERTICAL_RAIL : BASE_PARALLEL_RAIL).getFilename());
    const engine::Size size = node->getContentSize();
    const engine::Size length = rail->getContentSize();
    const bool isRightwards = place / kColumns % 2 == 0;
    // The rail overlaps its cell a little, by 10 below or by 3 at the side. With a length of 40 in
    // a row going right, its middle is at 3 - 20 = -17 and it reaches from -37 to 3.
    const Point at = isUp           ? Point{size.width / 2, 10 - length.height / 2}
                     : isRightwards ? Point{3 - length.width / 2, size.height / 2}
                                    : Point{size.width + length.width / 2 - 3, size.height / 2};
    rail->setPosition(at);
    node->addChild(rail, -1);
    const bool isChosen = m_board->isChosen(place);
    if (isChosen || isOpened) {
        // A choice wins over an opened state; with neither, the bare rail stays.
        const auto& gauge = isChosen ? (isUp ? SELECTED_VERTICAL_RAIL : SELECTED_PARALLEL_RAIL)
                                     : (isUp ? COMPLETE_VERTICAL_RAIL : COMPLETE_PARALLEL_RAIL);
        addChildAt(rail, UtilityForLayout::safeCreateForCCSprite(gauge.getFilename()),
                   {length.width / 2, length.height / 2});
    }
}

void LimitBreakMap::scrollTo(size_t place) {
    // An unknown place is ignored, and a body that fits into the window isn't moved. Otherwise the
    // cell goes to the middle, but not below the start: a y of 200 gives 200 - 92.5 = 107.5, and a
    // y of 40 gives 0.
    if (place < m_cells.size() && m_body->getContentSize().height > kWindow.height) {
        m_view->setScrollOffsetY(
            std::max(m_cells[place]->getPosition().y - kWindow.height / 2, 0.0f));
    }
}

Point LimitBreakMap::getPlace(size_t place) const {
    // Depends on how far the list is scrolled, so ask after scrollTo. The place isn't checked and
    // has to be valid.
    return m_body->convertToWorldSpace(m_cells[place]->getPosition());
}

void LimitBreakMap::playOpening(size_t place, std::function<void()> changes,
                                std::function<void()> done) {
    scrollTo(place);
    const auto& cells = m_board->getCells();
    // Cell 0 has the greatest depth of the cells, which is their count, so one more lies above
    // them all.
    const int above = static_cast<int>(m_cells.size()) + 1;
    Node* films = Node::create();
    m_body->addChild(films, above);
    const auto play = [this, films](const char* file, size_t cell) {
        RZSSPlayer* film = RZSSPlayer::create(file, 1);
        if (film) {
            film->setPosition(m_cells[cell]->getPosition());
            films->addChild(film);
        }
        return film;
    };
    // Cells that are opened together with this one light up a moment later.
    const auto openOthers = once([&cells, place, play] {
        // Looks at the cells before this one that are still openable at that moment.
        for (size_t i = 0; i < place; ++i) {
            if (cells[i].state == State::Openable) {
                play("limitbreakpanel_sametime_open_anim.ssd", i);
            }
        }
    });
    // The others come first because they are found by their state, which the changes may alter. If
    // the film's earlier mark has already started them, the call does nothing.
    const auto change = once([openOthers, changes = std::move(changes)] {
        openOthers();
        changes();
    });
    const bool isSkill = cells[place].type == LimitBreakType::PotentialSkill;
    RZSSPlayer* film = play(
        isSkill ? "limitbreakpanel_ability_open_anim.ssd" : "limitbreakpanel_open_anim.ssd", place);
    if (film) {
        film->setCallbackWithTag("sequence_open", [openOthers](Node*) { openOthers(); });
        film->setCallbackWithTag("panel_line", [change](Node*) { change(); });
    }
    playToEnd(film, [films, change, done = std::move(done)](Node*) {
        // Makes up for a mark that the film didn't have. The films are gone before done runs, so
        // it finds the map clear.
        change();
        films->removeFromParent();
        done();
    });
}

// ---- touches ------------------------------------------------------------------------------------

std::optional<size_t> LimitBreakMap::find(const engine::Touch& touch) const {
    // The cells' boxes are in the body's coordinates, so the touch is turned into those, which
    // also takes care of scrolling. A touch in a gap finds nothing.
    const Point place = m_body->convertToNodeSpace(touch.getLocation());
    const auto found = std::ranges::find_if(
        m_cells, [&place](const Node* cell) { return cell->getBoundingBox().contains(place); });
    return found == m_cells.end() ? std::nullopt : std::optional<size_t>(found - m_cells.begin());
}

void LimitBreakMap::scrollViewTouchBegan(engine::Touch* touch) {
    constexpr float kSeconds = 0.25f;
    m_start = touch->getLocation();
    m_touched = find(*touch);
    // Stops the timer of an earlier touch, which could otherwise cut the quarter of a second short
    // for this one.
    unschedule(&LimitBreakMap::explain);
    if (m_touched) {
        scheduleOnce(&LimitBreakMap::explain, kSeconds);
    }
}

void LimitBreakMap::scrollViewTouchMoved(engine::Touch* touch) {
    constexpr float kFingerTremble = 15;
    if (touch->getLocation().distance(m_start) > kFingerTremble) {
        // Beyond 15 it counts as scrolling, and both the tap and the long press are off, even if
        // the finger comes back.
        m_touched = std::nullopt;
    }
}

void LimitBreakMap::scrollViewTouchEnded(engine::Touch* touch) {
    const auto touched = std::exchange(m_touched, std::nullopt);
    // The finger has to leave the cell it came down on. After a long press m_touched is already
    // empty, so no tap follows.
    if (touched && touched == find(*touch)) {
        m_events.tapped(*touched);
    }
}

void LimitBreakMap::explain(float) {
    // Empty if the finger has been lifted or has moved away in the meantime; the timer then passes
    // without effect.
    if (const auto touched = std::exchange(m_touched, std::nullopt)) {
        m_events.pressed(*touched);
    }
}

// ---- orbs ---------------------------------------------------------------------------------------

namespace {

void playOrb(Node& parent, const Point& place, int number, int count,
             const std::function<void()>& done) {
    constexpr int kKinds = 6;
    constexpr int kOverAll = 20;
    // The six films repeat: number 0 plays 01, number 5 plays 06 and number 6 plays 01 again.
    RZSSPlayer* orb = RZSSPlayer::create(
        formatText("limitbreakpanel_orb_coming_%02d.ssd", number % kKinds + 1), 1);
    // An orb that can't be made ends the chain, so that done still gets its call. A count of 0
    // also plays one orb, as 0 + 1 >= 0.
    const bool isLast = !orb || number + 1 >= count;
    // Called by the mark or at the end of the film, whichever is first, so the next orb can start
    // while this one is still flying. The place is copied, but the parent is a reference and must
    // last until the final orb.
    const auto next =
        once([=, &parent] { isLast ? done() : playOrb(parent, place, number + 1, count, done); });
    if (orb) {
        orb->setPosition(place);
        parent.addChild(orb, kOverAll);
        // The last orb ignores the mark, so done waits for the end of its film.
        if (!isLast) {
            orb->setCallbackWithTag("next_orb_start", [next](Node*) { next(); });
        }
    }
    playToEnd(orb, [orb, next](Node*) {
        if (orb) {
            orb->removeFromParent();
        }
        next();
    });
}

}  // namespace

void playLimitBreakOrbs(Node& parent, const Point& place, int count, std::function<void()> done) {
    playOrb(parent, place, 0, count, done);
}
