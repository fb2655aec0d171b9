/*
 * Opens the popup that tells about one tapped thing of a character, or the help pictures that
 * belong to it. A table of rows maps each Explained value to a builder, to a layout for its help
 * and to the source of its help pages. explain finds the row, lets the builder make a window and
 * shows it; a builder may answer null, and then nothing opens. When help pages exist, the window
 * gets a button that leads to showHelp, and closing the help calls explain again with the same
 * arguments. The builders keep no state and get all input through Question.
 */
#include "ui/skill/SkillExplanations.h"

#include <algorithm>

#include "data/character/ArenaSkills.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/EventCharacterBoosts.h"
#include "db/models/master/character/MstLeaderActionHelpModel.h"
#include "db/models/master/character/MstSkillActionHelpModel.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_detail.h"
#include "ui/popup/HelpPopups.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/skill/SkillPopup.h"
#include "ui/skill/SkillPopups.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using Detail = CharacterDataDetail;
using Pages = std::vector<std::string>;
namespace texts = rzresource::character_detail;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

// The input of a builder. It holds only references, so it must not be kept after the call: explain
// makes it as a temporary from its own parameters and its local close action.
struct Question {
    const ShownCharacter& character;
    const Explanation& explanation;
    const TapAction& ok;
};

// An empty text gives null, so routine and target can pass on what they get without a check.
// Otherwise the braces make one tab with one section, whose second value, the bar, is empty. A
// single tab without a label gets no row of tabs in SkillPopup::create.
RZPopupWindow* createText(const std::string& title, const std::string& text, const TapAction& ok) {
    return text.empty()
               ? nullptr
               : SkillPopup{.title = title, .tabs = {{{{text, ""}}}}}.create(ok, kPriority);
}

// ---- skills of the shown form -------------------------------------------------------------------

RZPopupWindow* specialSkill(const Question& asked) {
    const Detail& character = *asked.character.record;
    // When isVersusWhole holds, the popup opens even though the record has no ability. The captain
    // skill and the member skills make the same exception.
    return character.ability || asked.character.isVersusWhole()
               ? SkillPopups::createSkillDetailPopup(character, asked.ok, kPriority)
               : nullptr;
}

RZPopupWindow* secondSkill(const Question& asked) {
    // A copy, because the second skill is written over the ability fields below and the shown
    // character must keep its own. This way the popup of the special skill serves for both.
    Detail book = *asked.character.whole;
    const auto skill = getSecondSkill(book);
    if (!skill) {
        return nullptr;
    }
    book.ability = skill;
    // Level and maximum are replaced along with the skill; otherwise the popup would pair the
    // second skill with the levels of the first.
    book.abilityLevel = 1;
    book.abilityMaxLevel = skill->maxLevel;
    return SkillPopups::createSkillDetailPopup(book, asked.ok, kPriority);
}

RZPopupWindow* captainSkill(const Question& asked) {
    const Detail& character = *asked.character.record;
    return character.leaderSkill || asked.character.isVersusWhole()
               ? SkillPopups::createCaptainDetailPopup(character, asked.ok, kPriority)
               : nullptr;
}

RZPopupWindow* memberSkill(const Question& asked) {
    const Detail& character = *asked.character.record;
    const int number = asked.explanation.number;
    // Number 1 means the first member skill and any other number the second, so callers have to
    // pass 1 or 2.
    const bool isThere = number == 1 ? character.firstMemberSkill.has_value()
                                     : character.secondMemberSkill.has_value();
    return isThere || asked.character.isVersusWhole()
               ? SkillPopups::createMemberSkillDetailPopup(character, number, asked.ok, kPriority)
               : nullptr;
}

// One builder for three skills. The field is a template argument rather than a parameter, so that
// each instance has the plain function type that Row::create stores.
template <auto skill>
RZPopupWindow* changeSkill(const Question& asked) {
    // Unary * binds tighter than .*, so this takes the field from the record behind "whole"; the
    // field itself isn't dereferenced until the description is read.
    const auto& info = *asked.character.whole.*skill;
    const auto& title = skill == &Detail::changeSkill ? texts::CHANGE_SKILL_DETAIL_TITLE
                        : skill == &Detail::superChangeSkill
                            ? texts::SUPER_CHANGE_SKILL_DETAIL_TITLE
                            : texts::LEADER_SHIFT_SKILL_DETAIL_TITLE;
    return info ? createText(title, info->description, asked.ok) : nullptr;
}

// ---- what the player has raised -----------------------------------------------------------------

RZPopupWindow* teamSkill(const Question& asked) {
    const Detail& character = *asked.character.whole;
    const int slot = asked.explanation.number;
    // Slots count from 0. With three entries, slot 3 is past the end and gives null, and so does
    // slot 1 if its id is 0. The range has to be tested first, since || then skips the access.
    if (slot >= std::ssize(character.optionSkills) || character.optionSkills[slot].id == 0) {
        return nullptr;
    }
    const TeamSkill& skill = character.optionSkills[slot];
    return SkillPopups::createTeamSkillDetailPopup(
        skill.id, skill.plus, !character.isTeamSkillRelease(slot), asked.ok, kPriority);
}

RZPopupWindow* potentialSkill(const Question& asked) {
    const auto icons = getPotentialIcons(*asked.character.whole, asked.character.finalForm.get());
    const int number = asked.explanation.number;
    // The number is an index into the icons, counted from 0. An icon at level 0 has nothing to
    // explain and gives null, just like a number past the last icon.
    return number < std::ssize(icons) && icons[number].level > 0
               ? SkillPopups::createPotentialSkillDetailPopup(
                     icons[number].skillId, icons[number].level, icons[number].isLocked, asked.ok,
                     kPriority)
               : nullptr;
}

// The id comes from the character itself or, failing that, from its final form, while level and
// release come from the character alone. So if only the final form has a skill, say with id 12,
// the popup shows 12 at level 0 and locked. With no skill in either place the id stays -1 and
// nothing opens.
RZPopupWindow* supportSkill(const Question& asked) {
    const Detail& character = *asked.character.whole;
    const auto idOf = [](const Detail* owner) {
        return owner && !owner->supportSkills.empty() ? owner->supportSkills.front().id : -1;
    };
    const int own = idOf(&character);
    const int id = own < 0 ? idOf(asked.character.finalForm.get()) : own;
    const int level = character.supportSkills.empty() ? 0 : character.supportSkills.front().level;
    // This must come before the normal case: for a character on offer the level is passed as -1
    // and the lock as false, whatever its record holds.
    if (id >= 0 && asked.explanation.isOnOffer) {
        return SkillPopups::createSupportSkillDetailPopup(id, -1, false, asked.ok, kPriority);
    }
    return id < 0 ? nullptr
                  : SkillPopups::createSupportSkillDetailPopup(
                        id, level, level == 0 || !character.isSupportSkillRelease(), asked.ok,
                        kPriority);
}

template <SkillPopups::SpecialSkill skill>
RZPopupWindow* specialAction(const Question& asked) {
    // getOwner picks the record that the skill is read from, and the popup must get that same
    // record, because it reads the skill through the same member pointer.
    const Detail& owner = asked.character.getOwner(skill);
    return (owner.*skill).levels.empty() ? nullptr
                                         : SkillPopups::createSpecialPotentialSkillDetailPopup(
                                               owner, skill, asked.ok, kPriority);
}

// Joins a field with the popup function that belongs to it. Both are fixed in the table, so a new
// pair needs only a row there, provided that its function takes the character, the action and the
// priority.
template <auto skill, auto create>
RZPopupWindow* exceeding(const Question& asked) {
    const Detail& character = *asked.character.whole;
    return character.*skill ? create(character, asked.ok, kPriority) : nullptr;
}

RZPopupWindow* versusSkill(const Question& asked) {
    return SkillPopups::createVersusSkillDetailPopup(*asked.character.record, asked.ok, kPriority);
}

RZPopupWindow* limitBreakAndLuck(const Question& asked) {
    return SkillPopups::createLevelLimitBreakAndLuckDetailPopup(*asked.character.record, asked.ok,
                                                                kPriority);
}

RZPopupWindow* eventBoost(const Question& asked) {
    const auto* boost = EventCharacterBoosts::findTold(asked.character.whole->characterId);
    return boost ? SkillPopups::createBoostIconDetailPopup(
                       texts::EVENT_BOOST_TITLE, boost->description, false, asked.ok, kPriority)
                 : nullptr;
}

// ---- in the arena -------------------------------------------------------------------------------

// Levels that aren't to be seen become 0, which the popups leave out.
Detail inArena(const Question& asked) {
    // Changed in a copy, so that hiding the levels in a popup doesn't touch the record that the
    // rest of the screen shows.
    Detail character = *asked.character.record;
    if (asked.explanation.hidesArenaLevel) {
        character.piratesActiveSkillLevel = 0;
        character.piratesPassiveSkillLevel = 0;
        character.piratesGpAbilityLevel = 0;
    }
    return character;
}

RZPopupWindow* activeSkill(const Question& asked) {
    // The lookup uses level 1 only to find out whether the skill exists. The character's own level
    // would be no good for that, as it may be 0; the popup gets it through inArena. The passive
    // skill and grandParty are tested in the same way.
    return SkillInfo::piratesActiveSkill(asked.character.record->piratesActiveSkillId, 1)
               ? SkillPopups::createActiveSkillDetailWindow(
                     inArena(asked), getSuperSkill(*asked.character.record),
                     asked.character.isVersusWhole(), asked.ok, kPriority)
               : nullptr;
}

RZPopupWindow* passiveSkill(const Question& asked) {
    return SkillInfo::piratesPassiveSkill(asked.character.record->piratesPassiveSkillId, 1)
               ? SkillPopups::createPassiveSkillDetailWindow(inArena(asked), asked.ok, kPriority)
               : nullptr;
}

RZPopupWindow* grandParty(const Question& asked) {
    // The number chooses which side of the switch is opened: 1 passes true, anything else false.
    return SkillInfo::piratesGpAbility(asked.character.record->piratesGpAbilityId, 1)
               ? SkillPopups::createPiratesGPSwitchSkillDetailPopup(
                     inArena(asked), asked.explanation.number == 1, asked.ok, kPriority)
               : nullptr;
}

RZPopupWindow* routine(const Question& asked) {
    return createText(texts::PIRATES_STATUS_POPUUP_BEHAVIOR,
                      getRoutineText(*asked.character.record, true), asked.ok);
}

RZPopupWindow* target(const Question& asked) {
    return createText(texts::PIRATES_STATUS_POPUUP_ACTION_TARGET,
                      getTargetText(*asked.character.record), asked.ok);
}

RZPopupWindow* resistance(const Question& asked) {
    const ArenaResistances resistances = getArenaResistances(*asked.character.record);
    SkillPopup::Sections sections;
    if (!resistances.own.empty()) {
        sections.push_back({resistances.own, "character_detail_resistance_subttl_skill_1.png"});
    }
    if (!resistances.granted.empty()) {
        // While the granted resistance isn't released, its text moves to a second section under
        // the heading of the release condition. The first section then has an empty text, and
        // since createColumn skips empty texts, only its bar remains.
        sections.push_back({resistances.isReleased ? resistances.granted : "",
                            "character_detail_resistance_subttl_skill_2.png"});
        if (!resistances.isReleased) {
            sections.push_back({resistances.granted,
                                "character_detail_release_conditions_base_skill.png",
                                texts::PIRATES_STATUS_POPUUP_ABILITY_RELEASE_CONDITION});
        }
    }
    return sections.empty()
               ? nullptr
               : SkillPopup{.title = texts::PIRATES_STATUS_POPUUP_ABILITY, .tabs = {{sections}}}
                     .create(asked.ok, kPriority);
}

RZPopupWindow* arenaEventBoost(const Question& asked) {
    const int cost = EventCharacterBoosts::getArenaCost(asked.character.record->characterId);
    // Only a negative cost means that there is no boost; a cost of 0 still opens the popup.
    return cost < 0 ? nullptr
                    : createText(texts::PIRATES_STATUS_POPUUP_EVENT_BOOST_EFFECT,
                                 formatText(texts::ZUROVEZ_ERARO_CHARA_BOOST_DESC.get(), cost),
                                 asked.ok);
}

// ---- help ---------------------------------------------------------------------------------------

Pages pagesOf(const std::string& prefix) {
    constexpr int kMost = 20;
    return UtilityForPopup::getPagerHelpItems(prefix, kMost, 2);
}

Pages specialSkillHelp(const ShownCharacter& character) {
    // The pages depend on the skill, so the prefix is built from the id of the help entry: 7 gives
    // "skill_help_7_". Without an entry the list is empty, and explain then adds no help button.
    const auto page = MstSkillActionHelpModel::createSkillActionHelp(character.record->abilityId);
    return page ? pagesOf(formatText("skill_help_%d_", page->serverId.value())) : Pages();
}

Pages captainSkillHelp(const ShownCharacter& character) {
    const auto& skill = character.record->leaderSkill;
    const auto page =
        skill ? MstLeaderActionHelpModel::createLeaderActionHelp(skill->id) : std::nullopt;
    return page ? pagesOf(formatText("leaderaction_help_%d_", page->serverId.value())) : Pages();
}

enum class HelpForm { None, Pager, Strip };

// One line of the table below. A row without "create" has only help pictures, and explain sends it
// straight to showHelp. Most rows are filled by position, so the order of the fields matters, and
// new ones belong at the end with a default.
struct Row {
    Explained what;
    RZPopupWindow* (*create)(const Question& asked) = nullptr;
    HelpForm form = HelpForm::None;
    const char* helpPrefix = nullptr;
    // For pages that depend on the skill.
    Pages (*help)(const ShownCharacter& character) = nullptr;

    Pages getHelp(const ShownCharacter& character) const {
        // The function wins over the prefix. A row with neither gives no pages, which is how
        // explain and showHelp learn that there is no help.
        return help ? help(character) : helpPrefix ? pagesOf(helpPrefix) : Pages();
    }
};

// rowOf searches by value, so the order of the rows is free, but each value of Explained needs its
// row. Rows with a help function put nullptr in the place of the prefix.
const Row kRows[] = {
    {Explained::SpecialSkill, specialSkill, HelpForm::Pager, nullptr, specialSkillHelp},
    {Explained::SecondSkill, secondSkill},
    {Explained::CaptainSkill, captainSkill, HelpForm::Pager, nullptr, captainSkillHelp},
    {Explained::MemberSkill, memberSkill},
    {Explained::ChangeSkill, changeSkill<&Detail::changeSkill>},
    {Explained::SuperChangeSkill, changeSkill<&Detail::superChangeSkill>},
    {Explained::LeaderShift, changeSkill<&Detail::leaderChangeSkill>},
    {Explained::TeamSkill, teamSkill},
    {Explained::PotentialSkill, potentialSkill},
    {Explained::SupportSkill, supportSkill, HelpForm::Pager, "support_help_"},
    {Explained::LastTap, specialAction<&Detail::lastTap>, HelpForm::Strip, "lasttapskill_help_"},
    {Explained::SuperCooperation, specialAction<&Detail::superCooperation>, HelpForm::Strip,
     "SuperCooperation_help_"},
    {Explained::RushAttack, specialAction<&Detail::rushAttack>, HelpForm::Strip,
     "rushattack_help_"},
    {Explained::SuperCooperationBoost, specialAction<&Detail::superCooperationBoost>,
     HelpForm::Strip, "SuperCooperationBoost_help_"},
    {Explained::ExceedAttribute,
     exceeding<&Detail::exceedTrademarkSkill, SkillPopups::createExceedAttributeSkillDetailPopup>,
     HelpForm::Pager, "cho_help_"},
    {Explained::ExceedType,
     exceeding<&Detail::exceedCharacterTypeSkill, SkillPopups::createExceedTypeSkillDetailPopup>,
     HelpForm::Pager, "supertype_help_"},
    {Explained::ExceedMultiple,
     exceeding<&Detail::extraExceedSkill, SkillPopups::createExceedMultipleSkillDetailPopup>,
     HelpForm::Strip, "ex_help_"},
    {Explained::VersusSkill, versusSkill},
    {Explained::EventBoost, eventBoost},
    {Explained::LevelLimitBreakAndLuck, limitBreakAndLuck},
    {Explained::ActiveSkill, activeSkill},
    {Explained::PassiveSkill, passiveSkill},
    {Explained::Routine, routine},
    {Explained::Target, target},
    {Explained::Resistance, resistance},
    {Explained::GrandParty, grandParty},
    {Explained::ArenaEventBoost, arenaEventBoost},
    {.what = Explained::Pair, .form = HelpForm::Pager, .helpPrefix = "multiplecharacter_help_"},
    {.what = Explained::TwoForms, .form = HelpForm::Strip, .helpPrefix = "versuscharacter_help_"},
};

const Row& rowOf(Explained what) {
    // The result of the search is dereferenced at once, which relies on the table being complete:
    // add a row together with any new value of Explained.
    return *std::ranges::find(kRows, what, &Row::what);
}

void addHelpButton(RZPopupWindow* popup, const TapAction& help) {
    constexpr engine::Point kFromCorner{30, 28};
    auto* button = RZMenuItemSprite::createWithFileName("common_help_btn_simple.png");
    // The place is measured from the upper right corner, so the popup must already have its final
    // size. A popup of 280 by 400 puts the button at 250, 372.
    const engine::Size& size = popup->getContentSize();
    button->setPosition({size.width - kFromCorner.x, size.height - kFromCorner.y});
    button->enableTapAnimation();
    button->setCallback(help);
    RZMenu* menu = RZMenu::createWithItem(button);
    menu->setPosition({0, 0});
    menu->setTouchPriority(kPriority);
    popup->addChild(menu);
}

}  // namespace

void explain(RZNormalScene& screen, const ShownCharacter& character,
             const Explanation& explanation) {
    const Row& row = rowOf(explanation.what);
    // Values such as Pair have no text popup. Their help opens alone, without a way back to
    // explain.
    if (!row.create) {
        showHelp(screen, character, explanation.what);
        return;
    }
    const auto close = screen.popups().closing();
    // The Question lives until the end of this statement, and so do the things it refers to. The
    // same close action goes to the OK button here and to the popup stack below.
    RZPopupWindow* popup = row.create({character, explanation, close});
    if (!popup) {
        return;
    }
    if (!row.getHelp(character).empty()) {
        // Character and explanation are captured by value, because the button is tapped long after
        // this call has returned and the caller's objects may be gone. The screen is captured by
        // reference and has to outlive its popups.
        const auto again = [&screen, character, explanation] {
            explain(screen, character, explanation);
        };
        // The button closes this popup and opens the help with "again" as its closing action, so
        // the player comes back to a freshly built popup. That one gets its own help button, and
        // the round can be repeated.
        addHelpButton(popup, screen.popups().closing([&screen, character, explanation, again] {
            showHelp(screen, character, explanation.what, again);
        }));
    }
    screen.popups().show(popup, close);
}

bool showHelp(RZNormalScene& screen, const ShownCharacter& character, Explained what,
              std::function<void()> closed) {
    constexpr int kStripHeight = 360;
    const Row& row = rowOf(what);
    const Pages pages = row.getHelp(character);
    // Leaves before anything is shown, and "closed" isn't called either, so a caller who relies on
    // it must look at the result.
    if (pages.empty()) {
        return false;
    }
    const auto close = screen.popups().closing(std::move(closed));
    engine::Node* popup = nullptr;
    // Everything but Strip goes to the pager. Rows with HelpForm::None have no pages and have
    // already returned above.
    if (row.form == HelpForm::Strip) {
        popup =
            UtilityForPopup::createVirticalScrollHelpPopup(pages, close, kPriority, kStripHeight);
    } else {
        popup = RZHelpPopup::create({.pages = pages, .touchPriority = kPriority}, close);
    }
    screen.popups().show(popup, close);
    return true;
}
