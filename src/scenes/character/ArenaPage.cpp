/*
 * Builds the arena view of one character as a board that init() lays out once: background, figure,
 * name plate, values, style and skills, set at fixed points or at offsets from a plate or frame.
 * The record and the visit are only read. The visit decides whether the arena's rules enter the
 * power, whether a high health is hidden and which buttons appear. Later changes come from
 * outside: the buttons call the actions that the scene handed in, and for the other set of skills
 * the scene builds a new page.
 */
#include "scenes/character/ArenaPage.h"

#include "data/arena/CrewPower.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/character/LevelMark.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/character/ArenaBlocks.h"
#include "text/character_detail.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/characterdetail.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForFile.h"

using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using namespace rzlayout::characterdetail;
namespace texts = rzresource::character_detail;

namespace {

constexpr int kArenaFont = RZLabelAtlas::FONT_TYPE_NUMBER_14;
constexpr int kYellowArenaFont = RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW;
constexpr int kBlueFont = RZLabelAtlas::FONT_TYPE_NUMBER_14_BLUE;
// Style, cost and names stand that much higher than their records.
constexpr Point kRaisedBlocks{0, 38};
// The layouts of the values hold offsets from this frame, not places on the page.
const engine::Point kFrame = PIRATES_STATUS_STATUS_FRAME.getPoint();

ArenaKind kindOf(CharacterVisit::From from) {
    using From = CharacterVisit::From;
    // A visit from anywhere but these two is judged by the rules for an attack, so a new origin
    // gets those until it has its own line here.
    return from == From::GrandParty   ? ArenaKind::GrandParty
           : from == From::ArenaEvent ? ArenaKind::AssaultRumble
                                      : ArenaKind::Attack;
}

std::string figureFile(const CharacterDataDetail& character) {
    // Of a pair the first one fights.
    const CharacterDataDetail* const first =
        character.hasChildCharacters ? character.getChildCharacterAt(0) : nullptr;
    const int id = first ? first->characterId : character.characterId;
    // The file with "_n" is preferred and the one without it is the fallback. The id is padded to
    // four digits: with an empty prefix, id 12 looks for motion_n_0012_wait.ssd, then for
    // motion_0012_wait.ssd.
    for (const char* side : {"_n", ""}) {
        const std::string file =
            formatText("motion%s%s_%04d_wait.ssd", character.piratesReplaceFilePrefix, side, id);
        if (UtilityForFile::isExistFile(file)) {
            return file;
        }
    }
    return "";
}

}  // namespace

ArenaPage* ArenaPage::create(const ShownCharacter& character, const CharacterVisit& visit,
                             Skills skills, const Actions& actions) {
    return engine::make<ArenaPage>(character, visit, skills, actions);
}

bool ArenaPage::init(const ShownCharacter& character, const CharacterVisit& visit, Skills skills,
                     const Actions& actions) {
    // The base takes the action for explanations, since the boost sign in addName() names only
    // what is to be explained.
    if (!DetailBoard::init(actions.explain)) {
        return false;
    }
    const CharacterDataDetail& shown = *character.record;
    const bool isGrandParty = skills == Skills::GrandParty;
    constexpr Point kMiddle{160, 230};
    addPicture(
        isGrandParty ? "characterdetail_box_bg_gp.png" : PIRATES_STATUS_BACKGROUND.getFilename(),
        kMiddle);
    addFigure(shown);
    addName(shown);
    addValues(shown, visit);
    addStyle(shown);
    if (isGrandParty) {
        ArenaBlocks::addGrandPartySkills(*this, shown);
    } else {
        ArenaBlocks::addSkills(*this, shown);
    }
    Sprite* other = addPicture(isGrandParty ? "characterdetail_btn_change_pirates.png"
                                            : "characterdetail_btn_change_gp.png",
                               {280, 257});
    // Asks for the set of skills that is not shown now. The flag is copied into the lambda,
    // because the tap comes after init() has returned.
    addTap(
        other->getBoundingBox(),
        [show = actions.show, isGrandParty] {
            show(isGrandParty ? Skills::Fights : Skills::GrandParty);
        },
        other);
    // For the highest form this place stays free, as the scene puts its button for turning pages
    // at the same point then.
    if (!visit.isHighest) {
        Sprite* help = addPicture(PIRATES_STATUS_HELP_BUTTON.getFilename(),
                                  PIRATES_STATUS_HELP_BUTTON.getPoint());
        addTap(help->getBoundingBox(), actions.showHelp, help);
    }
    if (!isGrandParty) {
        Sprite* toSkills =
            addPicture("character_detail_charatag_btn_detailchange.png", {322, 0}, {1, 0});
        addTap(toSkills->getBoundingBox(), actions.showAllSkills, toSkills);
    }
    return true;
}

void ArenaPage::addFigure(const CharacterDataDetail& character) {
    const std::string file = figureFile(character);
    // A missing file or a failed create() only leaves the figure out; the rest of the page is
    // built as usual.
    RZSSPlayer* figure = file.empty() ? nullptr : RZSSPlayer::create(file, 0);
    if (figure) {
        addChildAt(this, figure, {85, 308});
    }
}

void ArenaPage::addName(const CharacterDataDetail& character) {
    // Origin for the offsets of the name and of the boost sign. The picture takes only its height
    // from here, as it is centred by its own anchor.
    const Point plate{0, 240};
    addPicture(PIRATES_STATUS_NAME_BACKGROUND.getFilename(), {160, plate.y}, {0.5f, 0});
    const auto add = [&](const std::string& text, const rzlayout::Layout& layout) {
        addText(text, plate + layout.getPoint(), OneLineText::Look::of(layout));
    };
    if (character.subName.empty()) {
        add(character.name, PIRATES_STATUS_SLIDE_NAME_NORMAL);
    } else {
        add(character.name, PIRATES_STATUS_SLIDE_NAME_TWOLINE_MAIN);
        add(character.subName, PIRATES_STATUS_SLIDE_NAME_TWOLINE_SUB);
    }
    if (EventCharacterBoosts::isBoostedInArena(character.characterId)) {
        Sprite* sign = addPicture(EVENT_BOOST_DETAIL_BUTTON.getFilename(), plate + Point{30, 54});
        addTap(sign->getBoundingBox(), {Explained::ArenaEventBoost}, sign);
    }
}

void ArenaPage::addValues(const CharacterDataDetail& character, const CharacterVisit& visit) {
    addPicture(PIRATES_STATUS_STATUS_FRAME);
    // The default anchor is at the right, so that figures of different lengths line up at their
    // last digit. The level and its limit are centred instead.
    const auto add = [this](const std::string& text, const rzlayout::Layout& layout,
                            const Point& anchor = {1, 0.5f}) {
        addNumber(text, kArenaFont, kFrame + layout.getPoint(), anchor);
    };
    const LevelMark mark = getLevelMark(character);
    if (mark == LevelMark::Number) {
        add(std::to_string(character.level), PIRATES_STATUS_LEVEL, {0.5f, 0.5f});
    } else {
        addPicture(mark == LevelMark::Highest ? PIRATES_STATUS_LEVEL_MAX_ICON.getFilename()
                                              : "characterdetail_icon_lvmax2.png",
                   kFrame + PIRATES_STATUS_LEVEL_MAX_ICON.getPoint());
    }
    add(std::to_string(character.maxLevel), PIRATES_STATUS_LEVEL_LIMIT, {0.5f, 0.5f});

    const ArenaFigures figures = getArenaFigures(character);
    // The enemies of the arena's event have more health than the player should know.
    constexpr int kHidden = 100'000;
    // Both conditions must hold: in the event a health of 99,999 is still written out and 100,000
    // is not, while other visits show the health in full.
    const bool isHidden =
        visit.from == CharacterVisit::From::ArenaEvent && figures.health >= kHidden;
    add(isHidden ? ")))))" : std::to_string(figures.health), PIRATES_STATUS_HEALTH);
    add(std::to_string(figures.attackDamage), PIRATES_STATUS_ATTACK);
    add(std::to_string(figures.restoration), PIRATES_STATUS_RESTORATION);
    add(std::to_string(figures.defense), PIRATES_STATUS_DEFFENCE);
    add(std::to_string(figures.speed), PIRATES_STATUS_SPEED);
    addPower(character, figures, visit);
}

// The colour of the power tells whether the arena's rules raise or lower it.
void ArenaPage::addPower(const CharacterDataDetail& character, const ArenaFigures& figures,
                         const CharacterVisit& visit) {
    // The plain power is kept for the comparison below. If it is 5,000, effects that lead to 5,500
    // give yellow, those that lead to 4,800 give blue, and those that cancel out give the usual
    // font. A visit that wants the plain power leaves both equal and so gets the usual font too.
    const int plain = getCombatPower(character, figures);
    int power = plain;
    if (!visit.showsPlainPower) {
        // The effects go into the figures before the power is worked out, not onto the finished
        // power.
        const ArenaFigures effects =
            getArenaRules(kindOf(visit.from)).getEffects(character, visit.isGpLeader);
        power = getCombatPower(character, addRuleEffects(figures, effects));
    }
    addNumber(std::to_string(power),
              power > plain   ? kYellowArenaFont
              : power < plain ? kBlueFont
                              : kArenaFont,
              kFrame + PIRATES_STATUS_CPMBAT_POWER.getPoint(), {0.5f, 0.5f});
}

void ArenaPage::addStyle(const CharacterDataDetail& character) {
    // A negative cost means that no event sets one, and the record's own cost is used. Zero counts
    // as an event's cost and is shown in yellow.
    const int boostedCost = EventCharacterBoosts::getArenaCost(character.characterId);
    addNumber(std::to_string(boostedCost < 0 ? character.zurovezEraroCost : boostedCost),
              boostedCost < 0 ? kArenaFont : kYellowArenaFont,
              PIRATES_STATUS_COST.getPoint() + kRaisedBlocks);

    // The order must follow the numbers of the styles, which start at 1 and also name the icons:
    // style 3 takes common_style_icon_03.png and names[2], the healer.
    const rzresource::StringResource* const names[] = {
        &texts::PIRATES_STATUS_STYLE_ATTACKER, &texts::PIRATES_STATUS_STYLE_DEFENDER,
        &texts::PIRATES_STATUS_STYLE_HEALER, &texts::PIRATES_STATUS_STYLE_SUPPORTER,
        &texts::PIRATES_STATUS_STYLE_JAMMER};
    const int style = character.piratesStyle;
    // A style outside 1 to 5, such as 0, gets neither icon nor name, which also keeps the index
    // inside the table.
    if (style >= 1 && style <= static_cast<int>(std::size(names))) {
        addPicture(formatText("common_style_icon_%02d.png", style),
                   PIRATES_STATUS_STYLE_ICON_POS.getPoint() + kRaisedBlocks);
        addText(*names[style - 1], PIRATES_STATUS_STYLE_NAME_LAYOUT.getPoint() + kRaisedBlocks,
                OneLineText::Look::of(PIRATES_STATUS_STYLE_NAME_LAYOUT));
    }
    addTypes(character);
}
