/*
 * Lays out a character's skills on boards: pictures, texts, numbers, and areas that ask for a
 * longer explanation when tapped. The ground picture is found in tables by the kind of skill and
 * whether it has stages, and the texts then take their positions from layouts chosen by similar
 * conditions, so the two choices have to agree. In general the whole character decides which
 * blocks and grounds exist, while the record of the shown form supplies the words. Change skills
 * are the exception and come from the whole character alone. The functions keep no state between
 * calls.
 */
#include "scenes/character/SkillBlocks.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "text/RZLanguage.h"
#include "text/character_detail.h"
#include "text/common.h"
#include "ui/layout/characterdetail.h"
#include "ui/util/UtilityForLayout.h"

using engine::Sprite;
using rzlayout::Layout;
using namespace rzlayout::characterdetail;
namespace texts = rzresource::character_detail;

namespace {

enum class Kind { Double, Action, Usual };

// Page and rarePage are layouts of which only the file name is used here; view is a file name
// already.
struct GroundFiles {
    bool hasStages;
    Kind kind;
    const Layout& page;
    const Layout& rarePage;
    const char* view;
};
// Holds a row for each pair of hasStages and Kind. createGround() dereferences the row it finds
// without a check, so a new Kind needs two rows, one with stages and one without.
const GroundFiles kGrounds[] = {
    {true, Kind::Double, DETAIL_BOX_DOUBLE_SOMESKILL, DETAIL_BOX_DOUBLE_SOMESKILL_RARE,
     "characterdetail_box_bg_switch_someturn.png"},
    {true, Kind::Action, DETAIL_BOX_MOVIE_ACTION_SKILL_SOMESKILL,
     DETAIL_BOX_MOVIE_ACTION_SKILL_RARE_SOMESKILL, "characterdetail_box_bg_action_someturn.png"},
    {true, Kind::Usual, DETAIL_BOX_SOMESKILL, DETAIL_BOX_SOMESKILL_RARE,
     "characterdetail_box_bg_skill_sometune.png"},
    {false, Kind::Double, DETAIL_BOX_DOUBLE_SKILL, DETAIL_BOX_DOUBLE_SKILL_RARE,
     "characterdetail_box_bg_switch.png"},
    {false, Kind::Action, DETAIL_BOX_MOVIE_ACTION_SKILL, DETAIL_BOX_MOVIE_ACTION_SKILL_RARE,
     "characterdetail_box_bg_action.png"},
    {false, Kind::Usual, DETAIL_BOX, DETAIL_BOX_RARE, "characterdetail_box_bg_skill.png"},
};

// The ground for a book with two skills.
struct BookGround {
    bool hasStages;
    bool hasSecondStages;
    const Layout& page;
    const char* view;
};
// All four combinations of the two flags must stay present, for the same reason as in kGrounds.
const BookGround kBookGrounds[] = {
    {true, true, DETAIL_BOX_SUPER_EVOLUTION_SKILLBOOK_SOMESKILL_DOUBLE,
     "characterdetail_box_bg_skillbook_2_someturn.png"},
    {true, false, DETAIL_BOX_SUPER_EVOLUTION_SKILLBOOK_SOMESKILL_ORIGIN,
     "characterdetail_box_bg_skillbook_2.png"},
    {false, true, DETAIL_BOX_SUPER_EVOLUTION_SKILLBOOK_SOMESKILL_EXTRA,
     "characterdetail_box_bg_skillbook_1_someturn.png"},
    {false, false, DETAIL_BOX_SUPER_EVOLUTION_SKILLBOOK, "characterdetail_box_bg_skillbook_1.png"},
};

// A missing skill counts as one without stages, so callers can pass an empty optional.
bool hasStages(const std::optional<SkillInfo>& skill) {
    return skill && skill->sub1Turn > 0;
}

// Where a special skill stands, by whether it has stages, a movie, a second name.
struct SkillPlace {
    const Layout& name;
    const Layout& nameAlone;
    const Layout& secondName;
    const Layout& stages2;
    const Layout& stages3;
    const Layout& text;
    const Layout& button;
    const Layout& level;
    const Layout& turn;
};

SkillPlace placeOf(const SkillInfo& skill, bool isAction) {
    const bool isStaged = skill.sub1Turn > 0;
    // The written return type matters: a deduced one would be Layout by value, and the references
    // in SkillPlace would no longer refer to the layouts themselves.
    const auto pick = [isStaged](const Layout& staged, const Layout& usual) -> const Layout& {
        return isStaged ? staged : usual;
    };
    // In English the names need the room of the movie's sign.
    const bool hasSign =
        isAction && (isStaged || RZLanguage::getCurrentLanguage() != RZLanguage::LANGUAGE_ENGLISH);
    // In English, a movie skill without stages takes SKILL_NAME, while one with stages still takes
    // MOVIE_ACTION_SKILL_SOMESKILL_NAME. In other languages both take the movie's layouts.
    return {hasSign ? pick(MOVIE_ACTION_SKILL_SOMESKILL_NAME, MOVIE_ACTION_SKILL_NAME)
                    : pick(SOMESKILL_NAME, SKILL_NAME),
            hasSign
                ? pick(MOVIE_ACTION_SKILL_SOMESKILL_NAME_ONE_LINE, MOVIE_ACTION_SKILL_NAME_ONE_LINE)
                : pick(SOMESKILL_NAME_ONE_LINE, SKILL_NAME_ONE_LINE),
            pick(SOMESKILL_NAME_KANA, SKILL_NAME_KANA),
            SOMESKILL_ICON_2,
            SOMESKILL_ICON_3,
            SKILL_DETAIL_TEXT,
            SKILL_DETAIL_BUTTON,
            SKILL_LEVEL,
            SKILL_TURN};
}

// The counterpart of placeOf() for the second skill. It knows no movie variant, so only the stages
// change the places of the names.
SkillPlace secondPlaceOf(const SkillInfo& skill) {
    const bool isStaged = skill.sub1Turn > 0;
    return {
        isStaged ? SUPER_EVOLUTION_SOMESKILL_NAME : SUPER_EVOLUTION_SKILL_NAME,
        isStaged ? SUPER_EVOLUTION_SOMESKILL_NAME_ONE_LINE : SUPER_EVOLUTION_SKILL_NAME_ONE_LINE,
        isStaged ? SUPER_EVOLUTION_SOMESKILL_NAME_KANA : SUPER_EVOLUTION_SKILL_NAME_KANA,
        SUPER_EVOLUTION_SOMESKILL_ICON_2,
        SUPER_EVOLUTION_SOMESKILL_ICON_3,
        SUPER_EVOLUTION_SKILL_DETAIL_TEXT,
        SUPER_EVOLUTION_SKILL_DETAIL_BUTTON,
        SUPER_EVOLUTION_SKILL_LEVEL,
        SUPER_EVOLUTION_SKILL_TURN};
}

// The sign for more words, and the row that it stands in.
void addDetailButton(DetailBoard& board, const Layout& layout, const Explanation& explanation) {
    // Enlarges the tap area from the sign's own origin: a sign of 20 by 20 gets an area of 261 by
    // 34, which takes in the row beside it.
    constexpr engine::Size kMore{241, 14};
    board.addPicture(layout);
    const engine::Rect sign = layout.getRect();
    board.addTap({sign.origin(), {sign.width + kMore.width, sign.height + kMore.height}},
                 explanation);
}

void addSkill(DetailBoard& board, const SkillInfo& skill, const SkillPlace& place,
              const Explanation& explanation, bool hasTurn) {
    // A single name gets the layout for one line; with a second name both move to the pair of
    // layouts made for two.
    if (skill.subName.empty()) {
        board.addText(skill.name, place.nameAlone);
    } else {
        board.addText(skill.name, place.name);
        board.addText(skill.subName, place.secondName);
    }
    if (skill.sub1Turn > 0) {
        // Reached only with a first stage, so sub2Turn alone tells three stages from two.
        board.addPicture(skill.sub2Turn > 0 ? place.stages3 : place.stages2);
    }
    board.addText(skill.description, place.text);
    addDetailButton(board, place.button, explanation);

    if (skill.currentLevel >= skill.maxLevel) {
        // The test for a maximum above 0 is needed: a skill without such a bonus has 0 of 0, and 0
        // >= 0 would give it the picture for the shortest turn.
        const bool isShortest = skill.limitBreakTurnPlusMax > 0 &&
                                skill.limitBreakTurnPlus >= skill.limitBreakTurnPlusMax;
        board.addPicture(isShortest ? "common_lv_max_02.png" : "common_lv_max.png",
                         place.level.getCenterPoint());
    } else {
        board.addNumber(texts::SKILL_LEVEL, skill.currentLevel, place.level);
    }
    if (hasTurn) {
        board.addNumber(texts::SKILL_TURN, skill.turn, place.turn);
    } else {
        // A dash takes the place of the number of turns, in the font of the usual text and at the
        // same spot.
        board.addNumber("-", texts::SKILL_TURN.fontType.current(), place.turn.getCenterPoint());
    }
}

Sprite* createBoard(const Layout& layout) {
    return UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
}

// Chosen by the two places in the crew that are exchanged.
const Layout& leaderShiftGround(const std::string& positionsJson) {
    // Only the first two places count, and their order matters: 1 and 3 give board 13, while 3 and
    // 1 match no row. Anything unmatched, including an empty or shorter list, falls through to
    // board 12.
    const std::vector<int64_t> places = rizud::alt_json::readIds(positionsJson);
    const std::pair<std::vector<int64_t>, const Layout&> grounds[] = {
        {{1, 3}, MULTIPLE_CHARACTER_LEADER_SHIFT_BOARD_13},
        {{2, 2}, MULTIPLE_CHARACTER_LEADER_SHIFT_BOARD_22},
        {{2, 3}, MULTIPLE_CHARACTER_LEADER_SHIFT_BOARD_23},
    };
    for (const auto& [pair, ground] : grounds) {
        // The size has to be tested first, as first(2) is undefined on a span with fewer than two
        // elements.
        if (places.size() >= 2 && std::ranges::equal(pair, std::span(places).first(2))) {
            // The table is local, but its second member is a reference to a layout defined
            // elsewhere, so the returned reference outlives this call.
            return ground;
        }
    }
    return MULTIPLE_CHARACTER_LEADER_SHIFT_BOARD_12;
}

// Gives the board the size of its ground. Callers that stack blocks rely on that size, and the
// picture's anchor at its corner makes both cover the same area.
DetailBoard* createOn(const Layout& ground, const DetailBoard::Asked& asked) {
    DetailBoard* board = DetailBoard::create(asked);
    Sprite* picture = createBoard(ground);
    picture->setAnchorPoint({0, 0});
    board->setContentSize(picture->getContentSize());
    board->addChild(picture);
    return board;
}

}  // namespace

Sprite* SkillBlocks::createGround(const ShownCharacter& character, Ground ground) {
    // With versus children, each form has its own ground, chosen by the shown record. Otherwise
    // the ground follows the whole character and stays the same when the form changes.
    const CharacterDataDetail& owner =
        character.whole->hasVersusChildCharacters ? *character.record : *character.whole;
    const bool isStaged = hasStages(owner.ability);
    // A second skill is asked for first and settles the ground alone: Kind plays no part then, and
    // Page and RarePage give the same picture.
    if (const auto second = getSecondSkill(owner)) {
        const auto found = std::ranges::find_if(kBookGrounds, [&](const BookGround& book) {
            return book.hasStages == isStaged && book.hasSecondStages == hasStages(second);
        });
        return UtilityForLayout::safeCreateForCCSprite(
            ground == Ground::View ? found->view : found->page.getFilename());
    }
    // Twin skills win over a movie: a character with both gets the Double ground. They are asked
    // of the whole character, even where the owner is a single form.
    const Kind kind = character.whole->hasTwinSkill() ? Kind::Double
                      : owner.isActionSkill == 1      ? Kind::Action
                                                      : Kind::Usual;
    const auto found = std::ranges::find_if(kGrounds, [&](const GroundFiles& files) {
        return files.hasStages == isStaged && files.kind == kind;
    });
    return UtilityForLayout::safeCreateForCCSprite(ground == Ground::View ? found->view
                                                   : ground == Ground::Page
                                                       ? found->page.getFilename()
                                                       : found->rarePage.getFilename());
}

void SkillBlocks::addMainSkills(DetailBoard& board, const ShownCharacter& character) {
    const CharacterDataDetail& record = *character.record;
    if (record.ability) {
        // The whole of a versus character gets a dash instead of a number of turns.
        addSkill(board, *record.ability, placeOf(*record.ability, record.isActionSkill == 1),
                 {Explained::SpecialSkill}, !character.isVersusWhole());
    } else if (character.whole == character.record) {
        board.addText(rzresource::common::CONTENT_NONE, SKILL_DETAIL_TEXT);
    }
    const auto second = getSecondSkill(record);
    if (second) {
        addSkill(board, *second, secondPlaceOf(*second), {Explained::SecondSkill}, true);
    }
    if (record.leaderSkill) {
        board.addText(record.leaderSkill->name, CAPTAIN_SKILL_NAME);
        board.addText(record.leaderSkill->description, CAPTAIN_SKILL_DETAIL_TEXT);
        addDetailButton(board, CAPTAIN_SKILL_DETAIL_BUTTON, {Explained::CaptainSkill});
    } else if (!second) {
        board.addText(rzresource::common::CONTENT_NONE, CAPTAIN_SKILL_DETAIL_TEXT);
    }
}

DetailBoard* SkillBlocks::createMemberSkills(const ShownCharacter& character,
                                             const DetailBoard::Asked& asked) {
    constexpr engine::Point kNextRow{0, -45};
    // The whole character decides whether the block exists and whether its ground has one row or
    // two, so the size stays the same for each form, even if the shown form lacks a skill.
    if (!character.whole->firstMemberSkill) {
        return nullptr;
    }
    DetailBoard* board = createOn(
        character.whole->secondMemberSkill ? MEMBER_SKILL_BOARD_2 : MEMBER_SKILL_BOARD, asked);
    engine::Point offset;
    int number = 0;
    for (const auto* skill :
         {&character.record->firstMemberSkill, &character.record->secondMemberSkill}) {
        // Number and offset advance outside the condition. If a form has only the second skill, it
        // still stands in the second row, 45 lower, and asks for explanation number 2.
        ++number;
        if (*skill) {
            // The layout's file name is a pattern, completed here with the type of the skill.
            board->addPicture(
                formatText(MEMBER_SKILL_DETAIL_TEXT_ICON.getFilename(), (*skill)->skillType),
                MEMBER_SKILL_DETAIL_TEXT_ICON.getPoint() + offset, {0, 0});
            board->addText((*skill)->description, MEMBER_SKILL_DETAIL_TEXT, offset);
            const engine::Rect sign = MEMBER_SKILL_DETAIL_BUTTON.getRect();
            board->addPicture(MEMBER_SKILL_DETAIL_BUTTON.getFilename(), sign.center() + offset);
            board->addTap({sign.origin() + offset, {255, 28}}, {Explained::MemberSkill, number});
        }
        offset += kNextRow;
    }
    return board;
}

DetailBoard* SkillBlocks::createChangeSkills(const ShownCharacter& character,
                                             const DetailBoard::Asked& asked) {
    const CharacterDataDetail& whole = *character.whole;
    // The change skill is the condition for the block: without it, a leader shift or super change
    // alone shows nothing.
    if (!whole.changeSkill) {
        return nullptr;
    }
    const auto& shift = whole.leaderChangeSkill;
    const auto& super = whole.superChangeSkill;
    // A leader shift comes before a super change if both are set. Its sub1Description is read as a
    // list of positions, not shown as text.
    DetailBoard* board = createOn(shift   ? leaderShiftGround(shift->sub1Description)
                                  : super ? MULTIPLE_CHARACTER_SUPER_CHANGE_BOARD
                                          : MULTIPLE_CHARACTER_BOARD,
                                  asked);
    board->addText(whole.changeSkill->description, SKILL_DETAIL_TEXT);
    addDetailButton(*board, MEMBER_SKILL_DETAIL_BUTTON, {Explained::ChangeSkill});
    // Both are optionals of the same type, so this binds to one of them without a copy, and the
    // condition then tests whether it holds a skill. The later tests of shift follow the same
    // precedence, which keeps text, explanation and count together.
    if (const auto& second = shift ? shift : super) {
        board->addText(second->description, CAPTAIN_SKILL_DETAIL_TEXT);
        addDetailButton(*board, CAPTAIN_SKILL_DETAIL_BUTTON,
                        {shift ? Explained::LeaderShift : Explained::SuperChangeSkill});
        // For these skills the field turn is shown as the number of changes.
        board->addNumber(
            shift ? texts::LEADER_SHIFT_SKILL_CHANGE_COUNT : texts::SUPER_CHANGE_SKILL_CHANGE_COUNT,
            second->turn,
            shift ? LEADER_SHIFT_SKILL_CHANGE_COUNT : SUPER_CHANGE_SKILL_CHANGE_COUNT);
    }
    return board;
}
