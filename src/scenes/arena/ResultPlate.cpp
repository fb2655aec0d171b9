/*
 * Builds the plate of one side on a result screen out of a FightOutcome, then counts its numbers
 * up. init chooses the way: an event gets an EventPlate through buildForEvent, the other kinds a
 * frame to which figure, info and crew are added in turn. Only the player's own plate after a
 * rival's match has points and tickets. The count methods are driven from outside with a frame
 * from 0 to kFrames; they work on labels and numbers that init has left in members and pass over
 * labels that weren't built.
 */
#include "scenes/arena/ResultPlate.h"

#include <algorithm>

#include "data/arena/ArenaSeason.h"
#include "data/arena/ChallengeRewards.h"
#include "data/character/CharacterDataFactory.h"
#include "data/deck/ArenaDeck.h"
#include "db/models/master/arena/MstAssaultRumbleEventEnemyLevelModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/arena/ArenaRewards.h"
#include "scenes/arena/EventPlate.h"
#include "text/zurovez_eraro_battle_result.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_battle_result.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_battle_result;
using engine::Node;
using engine::Sprite;
using UtilityForKorvel::integerToZenkakuString;

namespace text = rzresource::zurovez_eraro_battle_result;

namespace {

// The length of each count. Values are multiplied by the frame before they are divided by this;
// the other way round, whole numbers would stay 0 until the last frame.
constexpr int kFrames = 60;
constexpr float kCenter = 160;
// Of what stands in the box with the name.
constexpr float kMargin = 12;
constexpr float kStandingHeight = 29;

RZLabelTTF* addLabel(Node* parent, const std::string& words, const engine::Point& place,
                     const engine::Point& anchor,
                     FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_YELLOW) {
    return addText(*parent, words, place, anchor, FontCodes::FONT_PATTERN_11, color);
}

Sprite* addHanging(Node* parent, const rzlayout::Layout& picture, const engine::Point& place) {
    Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(picture.getFilename());
    sprite->setAnchorPoint({0.5f, 1});
    sprite->setPosition(place);
    parent->addChild(sprite);
    return sprite;
}

std::string plus(int value) {
    return text::PLUS.get() + integerToZenkakuString(value);
}

std::string rankText(int rank) {
    return ArenaSeason::getInstance().isRanked(rank)
               ? formatText(text::RANK_FORMAT_FULL_WIDTH.get(), integerToZenkakuString(rank))
               : text::RANK_OUTSIDE_RANGE.get();
}

RZCharacterIconSprite* createIcon(const FightOutcome::Member& member) {
    const auto character =
        CharacterDataFactory::createLiteCharacterDataFromMasterData(member.characterId);
    // A character unknown to the master data gets the blank icon, so its place in the crew stays
    // visible. An id of 0 never comes here, as addMember leaves it out.
    if (!character) {
        return UtilityForCharacter::createNormalCharacterIconSprite(
            CharacterDataLite::BLANK_CHARACTER_ID);
    }
    // Master data knows the character only in general. What this member had in the fight is filled
    // in before the icon is made from it.
    character->levelLimitBreakCompositionCount = member.levelLimitBreaks;
    character->level = member.level;
    RZCharacterIconSprite* const icon = RZCharacterIconSprite::create(*character);
    icon->updateDisplayStyle(DISPLAY_STYLE_LEVEL, true);
    icon->showStyleIcon(true);
    return icon;
}

}  // namespace

ResultPlate* ResultPlate::create(const FightOutcome& outcome, Side side) {
    return engine::make<ResultPlate>(outcome, side);
}

bool ResultPlate::init(const FightOutcome& outcome, Side side) {
    if (!Node::init()) {
        return false;
    }
    // Outcome and side must be stored before anything is built, since side, isRivals and the add
    // methods read them from here.
    m_outcome = outcome;
    m_side = side;
    if (outcome.kind == FightType::Event) {
        buildForEvent();
        return true;
    }
    const bool isOwn = side == Side::Own;
    // Only a rival's match uses the PVP frames; the remaining kinds share the CPU ones.
    const rzlayout::Layout& frame = isRivals() ? isOwn ? PLATE_BG_PLAYER_PVP : PLATE_BG_OPPONENT_PVP
                                    : isOwn    ? PLATE_BG_PLAYER_CPU
                                               : PLATE_BG_OPPONENT_CPU;
    // Only against the computer do the plates stand lower than their layout says, the player's by
    // 30 and the other by 10.
    const float lower = outcome.kind != FightType::Computer ? 0.0f : isOwn ? 30.0f : 10.0f;
    m_frame = addHanging(this, frame, {kCenter, frame.getPoint().y - lower});
    addFigure();
    addInfo();
    addCrew();
    if (isRivals() && isOwn) {
        addFigures();
    }
    // Shades the loser. isWon tells of the player: after his win the test is true for the other
    // side only, after his defeat for his own only. The shade is added last, so it lies over all
    // that stands on the frame.
    if (outcome.isWon != isOwn) {
        Sprite* const shade =
            UtilityForLayout::safeCreateForCCSprite("ZurovezEraro_Result_frame_shadow.png");
        const engine::Size size = m_frame->getContentSize();
        const engine::Size own = shade->getContentSize();
        // A picture without a size would make the scale a division by zero; it is then left
        // unscaled.
        if (own.width > 0 && own.height > 0) {
            shade->setScaleX(size.width / own.width);
            shade->setScaleY(size.height / own.height);
        }
        shade->setPosition(engine::Rect({}, size).center());
        m_frame->addChild(shade);
    }
    return true;
}

const FightOutcome::Side& ResultPlate::side() const {
    return m_side == Side::Own ? m_outcome.own : m_outcome.other;
}

bool ResultPlate::isRivals() const {
    return m_outcome.kind == FightType::Rival;
}

void ResultPlate::addFigure() {
    constexpr float kScale = 0.8f;
    const auto& members = side().members;
    // The first member gives the figure. An empty crew, an id of 0 or a picture that can't be
    // created leaves the frame without one.
    Sprite* const figure = members.empty() || members.front().characterId == 0
                               ? nullptr
                               : Sprite::create(UtilityForCharacter::getCharacterLiteSkillFilename(
                                     members.front().characterId));
    if (figure) {
        const engine::Size size = m_frame->getContentSize();
        figure->setScale(kScale);
        figure->setAnchorPoint({0.5f, 1});
        figure->setPosition({size.width / 2 - 70, size.height - 6});
        m_frame->addChild(figure);
    }
}

void ResultPlate::addInfo() {
    constexpr float kSmall = 5;
    const engine::Size size = m_frame->getContentSize();
    Sprite* const box =
        addHanging(m_frame, isRivals() ? PLATE_PLAYER_INFO_BASE_PVP : PLATE_PLAYER_INFO_BASE_CPU,
                   {size.width - 88, size.height - 8});
    RZSlideText* const name =
        RZSlideText::create(side().name, {.width = static_cast<int>(PLATE_NAME.getRect().width),
                                          .height = 16,
                                          .pattern = FontCodes::FONT_PATTERN_10,
                                          .isPlain = true});
    name->setPosition({8, isRivals() ? 36.0f : 29 - kSmall});
    name->startInnerScheduler();
    box->addChild(name);
    if (isRivals()) {
        addRank(box);
    }
    // On a trail nothing adds to a crew's power, so it isn't marked.
    addLabel(box, integerToZenkakuString(side().power), {box->getContentSize().width - 12, 12},
             {1, 0.5f},
             m_outcome.kind == FightType::Trail ? FontCodes::FONT_COLOR_NORMAL
                                                : FontCodes::FONT_COLOR_YELLOW);
}

void ResultPlate::addRank(Node* box) {
    const int before = side().rankingBefore;
    const int after = side().rankingAfter;
    // The label starts with the old rank; countRank leads it to the new one. It has to exist
    // before addArrow, which reads its text and position.
    m_rank = addLabel(box, rankText(before),
                      {box->getContentSize().width - kMargin, kStandingHeight}, {1, 0.5f});
    // No rank counts as the worst one. From 0 to 500 is therefore a rise, from 500 to 0 a fall,
    // and two ranks below 1 are equal and get no arrow.
    const auto place = [](int rank) { return rank < 1 ? INT_MAX : rank; };
    if (place(before) != place(after)) {
        const bool rises = place(after) < place(before);
        addArrow(box, (rises ? PLATE_ARROW_RANK_UP : PLATE_ARROW_RANK_DOWN).getFilename());
    }
}

void ResultPlate::addArrow(Node* box, const std::string& file) {
    m_arrow = UtilityForLayout::safeCreateForSSPlayer(file);
    m_arrow->setLoop(1);
    // Hidden until countRank shows and plays it at frame 0.
    m_arrow->setVisible(false);
    box->addChild(m_arrow);
    // Setting the same text again changes no words, but it puts the new arrow beside them.
    setStanding(m_rank->getString());
}

// Changes the text and moves the arrow along. The label is anchored at its right edge, so its left
// end shifts with each change of width, as from 1000 to 999, and the arrow must follow.
void ResultPlate::setStanding(const std::string& text) {
    constexpr float kAside = 16;
    m_rank->setString(text);
    // In the event the arrow has a place of its own.
    if (m_arrow && m_outcome.kind != FightType::Event) {
        m_arrow->setPosition(m_rank->getPosition() -
                             engine::Point{m_rank->getContentSize().width + kAside, 0});
    }
}

// The standing means two things here: for the player his rank, where less is better, and for the
// boss his level, where more is. Both sides share the steps below, but compare the other way
// round.
void ResultPlate::buildForEvent() {
    const bool isOwn = m_side == Side::Own;
    const auto plateSide = isOwn ? EventPlate::Side::Own : EventPlate::Side::Other;
    const FightOutcome::Score& score = m_outcome.score;
    const auto& members = side().members;
    EventPlate* const plate = EventPlate::create(
        {plateSide, members.empty() ? 0 : members.front().characterId, side().name, side().power});
    plate->setAnchorPoint({0.5f, 0});
    plate->setPosition({kCenter, isOwn ? 90.0f : 275.0f});
    addChild(plate);
    m_frame = plate;
    const EventPlate::Places& places = EventPlate::getPlaces(plateSide);
    // Members beyond the places of the plate aren't shown.
    for (size_t i = 0; i < std::min(members.size(), places.size()); ++i) {
        const engine::Rect icon = places[i]->getRect();
        // With a boss falls his whole crew.
        addMember(plate, members[i], icon.center(), icon.width,
                  members[i].hasFallen || (!isOwn && m_outcome.isWon));
    }
    const int highest =
        MstAssaultRumbleEventEnemyLevelModel::loadAssaultRumbleEventMaxLevel(score.eventId);
    // A boss already at the highest level can't rise. The plate gets its mark at once, and without
    // a label, an arrow or a new standing countRank has nothing to do.
    if (!isOwn && score.level == highest) {
        plate->addHighestLevel();
        return;
    }
    const int before = isOwn ? side().rankingBefore : score.level;
    // The boss gains one level when he is beaten: 9 becomes 10 after a win and stays 9 after a
    // defeat.
    const int after = isOwn ? side().rankingAfter : score.level + (m_outcome.isWon ? 1 : 0);
    m_rank = plate->addStanding(before);
    // Kept for the last frame of countRank. If the win brings the boss to the highest level, the
    // mark replaces the number; otherwise the plate words the new standing itself.
    m_showNewStanding = [=, this] {
        if (!isOwn && after == highest) {
            setStanding("");
            plate->addHighestLevel();
        } else {
            setStanding(EventPlate::tellStanding(plateSide, after));
        }
    };
    // Only a rise gets an arrow. For the player that is a first rank, as from 0 to 300, or a
    // smaller one, as from 300 to 200; falling from 200 to 300 shows none. For the boss it is a
    // higher level.
    if (isOwn ? after > 0 && (before < 1 || after < before) : after > before) {
        addArrow(plate->getStandingBox(), "assault_rumble_result_up_arrow.ssd");
        // Placed by hand, because setStanding leaves the arrow alone in an event.
        m_arrow->setPosition({118, isOwn ? 6.0f : 8.0f});
    }
}

void ResultPlate::addCrew() {
    constexpr float kIcon = 36;
    constexpr float kStep = 36.5f;
    constexpr float kReserves = 196.5f;
    const engine::Size size = m_frame->getContentSize();
    const rzlayout::Layout& picture = m_side == Side::Own ? PLATE_DECK_BG_PLAYER
                                      : isRivals()        ? PLATE_DECK_BG_OPPONENT_PVP
                                                          : PLATE_DECK_BG_OPPONENT_CPU;
    Sprite* const strip = addHanging(m_frame, picture, {size.width / 2, size.height - 59});
    const auto& members = side().members;
    for (int i = 0; i < std::ssize(members); ++i) {
        const int main = ArenaDeck::MAIN_PLACES;
        // Main members and reserves form two groups, each with its own left edge. The third main
        // place begins at 8 + 2 * 36.5 = 81, so its middle is at 99; the first reserve begins at
        // 196.5 whatever comes before it.
        const float left = i < main ? 8 + kStep * static_cast<float>(i)
                                    : kReserves + kStep * static_cast<float>(i - main);
        addMember(strip, members[i], {left + kIcon / 2, strip->getContentSize().height / 2}, kIcon,
                  members[i].hasFallen);
    }
}

void ResultPlate::addMember(Node* parent, const FightOutcome::Member& member,
                            const engine::Point& middle, float size, bool hasFallen) {
    // An id of 0 is an empty place: it gets no icon, but the members after it keep their own
    // places.
    RZCharacterIconSprite* const icon = member.characterId == 0 ? nullptr : createIcon(member);
    if (!icon) {
        return;
    }
    // size is the width wanted on the plate, so the icon is scaled by its ratio to the normal
    // width.
    icon->setScale(size / RZCharacterIconSprite::NORMAL_ICON_SIZE.width);
    icon->setPosition(middle);
    icon->selfUpdate();
    parent->addChild(icon);
    if (hasFallen) {
        Sprite* const mark = UtilityForLayout::safeCreateForCCSprite(
            m_outcome.kind == FightType::Event ? "assault_rumble_result_thumbnail_down.png"
                                               : PLATE_DECK_DEAD.getFilename());
        mark->setPosition(engine::Rect({}, icon->getContentSize()).center());
        // The mark is a child of the icon and shrinks with it, so it is fitted to the icon's
        // unscaled width. A mark without a width is left as it is, to avoid dividing by zero.
        if (const float width = mark->getContentSize().width; width > 0) {
            mark->setScale(icon->getContentSize().width / width);
        }
        // One above the highest order of the icon's own parts, so that none of them covers the
        // mark.
        icon->addChild(mark, RZCharacterIconSprite::getMaxZOrder() + 1);
    }
}

// ---- what he has gained ----

void ResultPlate::addFigures() {
    const engine::Size size = m_frame->getContentSize();
    Sprite* const box =
        addHanging(m_frame, PLATE_USER_INFO_BG, {size.width / 2, size.height - 116});
    // Tickets among the rewards are told later, so they don't count here yet.
    const int rewards = ArenaRewards::countTickets(m_outcome.challengeRewardIds) +
                        ArenaRewards::countTickets(m_outcome.gifts);
    // The bonus is part of what was added and has a line of its own, so it is taken out of the
    // gain: 60 added with a bonus of 10 leave a gain of 50. Without a row of wins nothing is taken
    // out.
    const int bonus = m_outcome.winsInARow >= 1 ? m_outcome.bonusForWinsInARow : 0;
    m_points = createFigures(box, 0, m_outcome.pointsAdded - bonus, m_outcome.points,
                             m_outcome.pointsAdded);
    // Tickets added may be fewer than the bonus; the gain then stays at 0 instead of turning
    // negative.
    m_tickets = createFigures(box, 160, std::max(0, m_outcome.ticketsAdded - bonus),
                              m_outcome.tickets - rewards, m_outcome.ticketsAdded);
}

// Lays out one column of three lines and returns its numbers together with the labels that the
// count methods will change. x is the left edge of the column: 0 for points, 160 for tickets.
ResultPlate::Figures ResultPlate::createFigures(Node* box, float x, int gain, int total,
                                                int added) {
    constexpr float kRows[]{42, 28, 14};
    const std::string captions[]{m_outcome.isWon ? text::WIN.get() : text::LOSE.get(),
                                 text::CONSECUTIVE_WIN_BONUS.get(), text::TOTAL.get()};
    for (size_t i = 0; i < std::size(captions); ++i) {
        addLabel(box, captions[i], {x + 10, kRows[i]}, {0, 0.5f}, FontCodes::FONT_COLOR_NORMAL);
    }
    const auto add = [box, x](const std::string& words, float y) {
        return addLabel(box, words, {x + 142, y}, {1, 0.5f});
    };
    const std::string none = text::HYPHEN.get();
    // Gain and bonus begin as hyphens and keep them if they are never counted. The total begins
    // with the value before the match: 560 with 60 added starts at 500.
    return {.gain = gain,
            .bonus = m_outcome.bonusForWinsInARow,
            .total = total,
            .added = added,
            .gainLabel = add(none, kRows[0]),
            .bonusLabel = add(none, kRows[1]),
            .totalLabel = add(integerToZenkakuString(total - added), kRows[2])};
}

// Shows the gain as far as it has grown by this frame: 50 gives 25 at frame 30 and 50 at frame 60.
// Returns whether there is more to count. A plate without points returns false at once. The value
// isn't capped, so frames must not run past kFrames.
bool ResultPlate::countGain(int frame) {
    if (m_points.gainLabel && m_outcome.isInPeriod) {
        // Outside the period the points keep their hyphen while the tickets still count. The plus
        // is set from 1 on; a gain that is 0 or negative is shown without it.
        const int points = m_points.gain * frame / kFrames;
        m_points.gainLabel->setString(points >= 1 ? plus(points) : integerToZenkakuString(points));
    }
    if (m_tickets.gainLabel) {
        m_tickets.gainLabel->setString(plus(m_tickets.gain * frame / kFrames));
    }
    return m_points.gainLabel && frame < kFrames;
}

bool ResultPlate::countBonus(int frame) {
    // One text serves both columns, since createFigures gives both the same bonus.
    const std::string words = plus(m_points.bonus * frame / kFrames);
    if (m_points.bonusLabel && m_outcome.isInPeriod) {
        m_points.bonusLabel->setString(words);
    }
    if (m_tickets.bonusLabel) {
        m_tickets.bonusLabel->setString(words);
    }
    return m_points.bonusLabel && frame < kFrames;
}

bool ResultPlate::countTotal(int frame) {
    for (const Figures* const figures : {&m_points, &m_tickets}) {
        if (figures->totalLabel) {
            // Starts at the old total and ends exactly at the new one: 560 with 60 added shows 500
            // at frame 0, 530 at frame 30 and 560 at frame 60.
            figures->totalLabel->setString(integerToZenkakuString(
                figures->total - figures->added + figures->added * frame / kFrames));
        }
    }
    return m_points.totalLabel && frame < kFrames;
}

// Unlike the other counts it returns nothing and ignores frames past the end, so it may be called
// along with longer ones. Frame 0 must be among the calls, as only that starts the arrow.
void ResultPlate::countRank(int frame) {
    if (!m_rank || frame > kFrames) {
        return;
    }
    if (m_arrow && frame == 0) {
        m_arrow->setVisible(true);
        m_arrow->head();
        m_arrow->play();
    }
    // In an event the standing doesn't count through the numbers between; it changes at one stroke
    // at the last frame.
    if (m_showNewStanding) {
        if (frame >= kFrames) {
            m_showNewStanding();
        }
        return;
    }
    const int outOfRange = std::max(1, ArenaSeason::getInstance().getOutOfRankingRange());
    // No rank counts from the edge of the ranking, so the number has somewhere to start. If that
    // edge is 1001, a rise from 0 to 501 shows the rank for 1001 first and 751 at frame 30.
    const auto ranked = [outOfRange](int rank) { return rank < 1 ? outOfRange : rank; };
    const int before = ranked(side().rankingBefore);
    const int after = ranked(side().rankingAfter);
    // The last frame takes the new rank itself. On the way rankText chooses between digits and
    // words anew for each value.
    setStanding(rankText(frame < kFrames ? before + (after - before) * frame / kFrames : after));
}

void ResultPlate::celebrate() {
    constexpr float kDuration = 0.3f;
    constexpr float kHeight = 24;
    // Only the frame jumps: the plate itself may still be sliding in.
    m_frame->runAction(engine::JumpBy::create(kDuration, {}, kHeight, 1));
    const bool hasWon = m_outcome.isWon;
    // The picture goes by the player's result, not by the side of this plate.
    const rzlayout::Layout& effect =
        isRivals() ? hasWon ? PLATE_RESULT_EFFECT_PVP_WIN : PLATE_RESULT_EFFECT_PVP_LOSE
        : hasWon   ? PLATE_RESULT_EFFECT_CPU_WIN
                   : PLATE_RESULT_EFFECT_CPU_LOSE;
    RZSSPlayer* const player = UtilityForLayout::safeCreateForSSPlayer(effect.getFilename());
    player->setLoop(1);
    player->setPosition({m_frame->getContentSize().width / 2, 0});
    // A child of the frame, so the effect jumps along with it.
    m_frame->addChild(player);
}
