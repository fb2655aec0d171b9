/*
 * Builds the popups that explain skills. Most functions here turn a character's data or the master
 * rows of a skill into a list of sections, put that list into a SkillPopup and let its create()
 * make the window with the caller's action and priority. Characters with versus forms take a
 * separate path, where ofForms() gives every form a block in the same list. Usually the list
 * becomes one unlabelled tab; the special potential skills get a tab for each level instead. The
 * list of a crew's skills bypasses SkillPopup and puts its window together by hand. Nothing is
 * kept between calls.
 */
#include "ui/skill/SkillPopups.h"

#include "data/character/LevelLimitBreak.h"
#include "data/deck/TeamSkills.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstPotentialSkillEffectModel.h"
#include "db/models/master/character/MstPotentialSkillGroupModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "db/models/master/character/MstSupportSkillEffectModel.h"
#include "db/models/master/character/MstSupportSkillModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/character_detail.h"
#include "text/deck_edit.h"
#include "text/deck_select.h"
#include "text/quest.h"
#include "ui/character/CharacterTags.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/characterdetail.h"
#include "ui/layout/friend_select.h"
#include "ui/skill/SkillPopup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using Detail = CharacterDataDetail;
using Section = SkillPopup::Section;
using Sections = SkillPopup::Sections;
namespace texts = rzresource::character_detail;

namespace {

// Bars that several popups share. kFormName heads the block of a form and kSkillName the skill
// inside it, but the versus popup, which has no such blocks, writes the form's name on kSkillName.
constexpr const char* kTitleBar = "popup_title_bg_02.png";
constexpr const char* kFormName = "character_detail_vs_subttl_01.png";
constexpr const char* kSkillName = "character_detail_vs_subttl_02.png";
constexpr const char* kSectionBar = "common_list_header_02.png";

std::string turnsText(int turns) {
    return formatText(texts::SKILL_STEP_TURN.get(), turns);
}

// The skills of two forms have no name in common.
std::string titleOf(const Detail& character, const std::optional<SkillInfo>& skill,
                    const rzresource::StringResource& ofForms) {
    // Forms win over the skill: even when the character has a skill itself, its name isn't used
    // then. The optional is tested before it is read, so a character without the skill is fine
    // here.
    return character.hasVersusChildCharacters ? ofForms.get() : skill ? skill->name : "";
}

// The forms each have a block of their own, with their names.
template <class AddSkill>
Sections ofForms(const Detail& character, const AddSkill& addSkill) {
    // addSkill gets the whole list, not just the block of its form, so it may only append. The
    // name goes in before the call, which means that a form without the skill still shows its name
    // with nothing below it.
    Sections sections;
    for (const Detail& form : character.childCharacters) {
        sections.push_back({.bar = kFormName, .heading = form.name});
        addSkill(form, sections);
    }
    return sections;
}

// A level of 0 has a wording of its own instead of a number. Negative levels would get that
// wording too, so a caller for whom they mean something else has to test for them first, as
// createSupportSkillDetailPopup does.
std::string levelText(int level) {
    return level > 0 ? formatText(texts::POTENTIAL_SKILL_LEVEL.get(), level)
                     : texts::SUPPORT_SKILL_LEVEL_ZERO.get();
}

// With its stages, each after its own turns. The last one is the skill as it is without stages.
void addStages(const SkillInfo& skill, Sections& sections) {
    // The order of this array is the order on the screen. It holds pointers into the skill, which
    // outlives the loop; the sections get copies of the texts.
    const std::pair<int, const std::string*> stages[] = {{skill.sub1Turn, &skill.sub1Description},
                                                         {skill.sub2Turn, &skill.sub2Description},
                                                         {skill.turn, &skill.description}};
    // The last description doesn't count, since a skill without stages has it too. With that one
    // alone there is a single section on the plain bar, without a badge.
    const bool hasStages = !skill.sub1Description.empty() || !skill.sub2Description.empty();
    int stage = 0;
    for (const auto& [turns, description] : stages) {
        if (description->empty()) {
            continue;
        }
        // Counted only after the check for an empty text, so the badges have no gaps. If the first
        // description is empty and the other two aren't, those two become stages 1 and 2, not 2
        // and 3.
        ++stage;
        sections.push_back({.text = *description,
                            .bar = hasStages ? "characterdetail_box_someturn_list.png"
                                             : "characterdetail_box_turn_list.png",
                            .heading = turnsText(turns),
                            .headingLeft = 16});
        // The badge stands at the bar's left, so the heading has to begin further right, at 60
        // instead of 16.
        if (hasStages) {
            sections.back().headingLeft = 60;
            sections.back().badge = formatText("characterdetail_box_someturn_stage%d.png", stage);
        }
    }
}

RZPopupWindow* createExceedPopup(const std::optional<SkillInfo>& skill, const std::string& title,
                                 const std::string& kind, const TapAction& okAction, int priority) {
    // Only "ex" has a condition bar of its own; the other kinds share that of "cho". So
    // "supertype" takes character_detail_cho_subttl_condition.png for the condition, but
    // character_detail_supertype_subttl_skill.png for the skill.
    const std::string conditionKind = kind == "ex" ? "ex" : "cho";
    // Without the skill a default SkillInfo stands in, so the popup still opens with both of its
    // bars.
    const SkillInfo info = skill.value_or(SkillInfo());
    // These values have no field names and fill Section from its first field on: text, then bar.
    // Both are strings, so swapping the two fields in the struct would still compile and mix them
    // up here and in the other short lists below.
    const Sections sections{
        {info.conditionDescription, "character_detail_" + conditionKind + "_subttl_condition.png"},
        {info.description, "character_detail_" + kind + "_subttl_skill.png"}};
    // The outer braces are the list of tabs, the inner ones a single Tab of which only the
    // sections are given. Having no label, it isn't shown as a tab.
    return SkillPopup{.title = title, .tabs = {{sections}}}.create(okAction, priority);
}

// The name, icon and own level of a potential skill.
SkillPopup potentialSkillTitle(int skillId, int level, bool isLocked = false) {
    using Group = MstPotentialSkillGroupModel;
    constexpr engine::Color3 kLocked{128, 128, 128};
    // The name belongs to the group of the skill, while the picture is looked up by the skill
    // itself. Skills of one group therefore share a title but can differ in their icons.
    const int group = MstPotentialSkillModel::getPotentialSkillGroupId(skillId);
    engine::Sprite* const frame =
        UtilityForLayout::safeCreateForCCSprite("potentialskill_iconframe.png");
    engine::Sprite* const icon = UtilityForLayout::safeCreateForCCSprite(
        MstPotentialSkillModel::getPotentialSkillIconFileName(skillId));
    // A child's position counts from its parent's corner, so the middle is worked out from the
    // frame's size and not from where the frame will stand.
    icon->setPosition(UtilityForKorvel::getNodeCenter(frame->getContentSize()));
    if (isLocked) {
        icon->setColor(kLocked);
    }
    frame->addChild(icon);
    // The tabs are still empty here. Both callers fill them before they call create().
    return {.title = findRows<Group>(Group::UniqueId == group).first(&Group::name, ""),
            .level = levelText(level),
            .titlePicture = kTitleBar,
            .icon = frame,
            .isLocked = isLocked};
}

}  // namespace

// ---- in quests ----

RZPopupWindow* SkillPopups::createSkillDetailPopup(const Detail& character,
                                                   const TapAction& okAction, int priority) {
    Sections sections;
    if (character.hasVersusChildCharacters) {
        // A form with a first stage gets its skill's name on a bar, then one section per stage
        // from addStages(). Otherwise one section is enough: the name on the bar, the turns as a
        // note at its right and the description below.
        sections = ofForms(character, [](const Detail& form, Sections& added) {
            if (form.ability && form.ability->sub1Turn > 0) {
                added.push_back({"", kSkillName, form.ability->name});
                addStages(*form.ability, added);
            } else if (form.ability) {
                added.push_back({.text = form.ability->description,
                                 .bar = kSkillName,
                                 .heading = form.ability->name,
                                 .headingLeft = 13,
                                 .note = turnsText(form.ability->turn)});
            }
        });
    } else if (character.ability) {
        addStages(*character.ability, sections);
    }
    // The level is that of the character as a whole, also when forms are listed, since the forms'
    // own levels aren't read. It is shown even if there was no ability to add.
    return SkillPopup{.title = titleOf(character, character.ability,
                                       rzresource::deck_edit::VERSUS_PARENT_CHARACTER_SKILL_TITLE),
                      .level = skillLevelText(character.abilityLevel, character.abilityMaxLevel),
                      .tabs = {{sections}}}
        .create(okAction, priority);
}

RZPopupWindow* SkillPopups::createCaptainDetailPopup(const Detail& character,
                                                     const TapAction& okAction, int priority) {
    Sections sections;
    if (character.hasVersusChildCharacters) {
        sections = ofForms(character, [](const Detail& form, Sections& added) {
            if (form.leaderSkill) {
                added.push_back(
                    {form.leaderSkill->description, kSkillName, form.leaderSkill->name});
            }
        });
    } else if (character.leaderSkill) {
        sections = {{character.leaderSkill->description, ""}};
    }
    return SkillPopup{
        .title = titleOf(character, character.leaderSkill,
                         rzresource::deck_edit::VERSUS_PARENT_CHARACTER_LEADER_SKILL_TITLE),
        .tabs = {{sections}}}
        .create(okAction, priority);
}

RZPopupWindow* SkillPopups::createMemberSkillDetailPopup(const Detail& character, int number,
                                                         const TapAction& okAction, int priority) {
    // Any number but 1 means the second skill. Both choices are members of the owner, so the
    // reference binds to one of them without a copy, and the if then tests whether that optional
    // holds a skill. The section has no name: its bar is a picture chosen by the skill's type.
    const auto add = [number](const Detail& owner, Sections& added) {
        if (const auto& skill = number == 1 ? owner.firstMemberSkill : owner.secondMemberSkill) {
            added.push_back(
                {skill->description,
                 formatText(rzlayout::characterdetail::MEMBER_SKILL_DETAIL_TEXT_ICON.getFilename(),
                            skill->skillType)});
        }
    };
    Sections sections;
    if (character.hasVersusChildCharacters) {
        sections = ofForms(character, add);
    } else {
        add(character, sections);
    }
    return SkillPopup{.title = texts::MEMBER_SKILL_DETAIL_TITLE, .tabs = {{sections}}}.create(
        okAction, priority);
}

RZPopupWindow* SkillPopups::createPotentialSkillDetailPopup(int skillId, int level, bool isLocked,
                                                            const TapAction& okAction,
                                                            int priority) {
    Sections sections;
    const int highest = MstPotentialSkillModel::getPotentialSkillMaxLevel(skillId);
    // Levels count from 1 and all of them are listed, whatever level the character has reached.
    // That one appears only below the title.
    for (int each = 1; each <= highest; ++each) {
        sections.push_back(
            {.text = MstPotentialSkillEffectModel::getDescription(skillId, each), .level = each});
    }
    SkillPopup popup = potentialSkillTitle(skillId, level, isLocked);
    popup.tabs = {{sections}};
    return popup.create(okAction, priority);
}

Sections SkillPopups::explainSupportTargets(int skillId) {
    // This section is always there, so callers can put their own behind it without checking. The
    // one with the tags follows only if there are some, as its heading would otherwise stand above
    // nothing.
    Sections sections{{MstSupportSkillModel::getSupportTargetDescription(skillId), kSectionBar,
                       texts::SUPPORT_SKILL_TARGET.get()}};
    const auto tags = MstCharacterTagModel::getCharacterTags(
        MstSupportSkillModel::getCharacterTagSupportTargets(skillId), true);
    if (!tags.empty()) {
        sections.push_back({.bar = kSectionBar,
                            .heading = texts::SUPPORT_SKILL_TARGET_CHARACTER_TAG.get(),
                            .node = CharacterTags::createTags(tags, true)});
    }
    return sections;
}

RZPopupWindow* SkillPopups::createSupportSkillDetailPopup(int skillId, int level, bool isLocked,
                                                          const TapAction& okAction, int priority) {
    Sections sections = explainSupportTargets(skillId);
    for (int each = 1; each <= MstSupportSkillModel::getSupportSkillMaxLevel(skillId); ++each) {
        sections.push_back(
            {.text = MstSupportSkillEffectModel::getDescription(skillId, each), .level = each});
    }
    // Only levels from 0 up reach levelText(). Level 0 is a skill that exists but hasn't been
    // raised, and gets the wording for zero; below 0 there is no level to tell.
    return SkillPopup{.title = texts::SUPPORT_SKILL_TITLE.get(),
                      .level = level < 0 ? "" : levelText(level),
                      .titlePicture = level < 0 ? "" : kTitleBar,
                      .isLocked = isLocked,
                      .tabs = {{sections}}}
        .create(okAction, priority);
}

RZPopupWindow* SkillPopups::createExceedAttributeSkillDetailPopup(const Detail& character,
                                                                  const TapAction& okAction,
                                                                  int priority) {
    return createExceedPopup(character.exceedTrademarkSkill, texts::EXCEED_ATTRIBUTE_SKILL_TITLE,
                             "cho", okAction, priority);
}

RZPopupWindow* SkillPopups::createExceedTypeSkillDetailPopup(const Detail& character,
                                                             const TapAction& okAction,
                                                             int priority) {
    return createExceedPopup(character.exceedCharacterTypeSkill, texts::EXCEED_TYPE_SKILL_TITLE,
                             "supertype", okAction, priority);
}

RZPopupWindow* SkillPopups::createExceedMultipleSkillDetailPopup(const Detail& character,
                                                                 const TapAction& okAction,
                                                                 int priority) {
    // createExceedPopup() compares this word exactly to choose the condition bar and also builds a
    // file name from it, so it has to match the pictures' names.
    return createExceedPopup(character.extraExceedSkill, texts::EXCEED_MULTIPLE_SKILL_TITLE, "ex",
                             okAction, priority);
}

RZPopupWindow* SkillPopups::createVersusSkillDetailPopup(const Detail& character,
                                                         const TapAction& okAction, int priority) {
    // The check for an empty list matters for the next statement, which takes the first form.
    const bool isWhole = character.hasVersusChildCharacters && !character.childCharacters.empty();
    // When the character as a whole has no versus skill, its first form lends the condition. Both
    // choices are existing objects, so this is a reference and not a copy.
    const Detail& owner =
        isWhole && !character.versusSkill ? character.childCharacters.front() : character;
    const SkillInfo skill = owner.versusSkill.value_or(SkillInfo());
    Sections sections{{skill.conditionDescription, "character_detail_vs_subttl_condition.png"},
                      {isWhole ? "" : skill.description, "character_detail_vs_subttl_skill.png"}};
    // With forms the description above was left out because each form tells its own here. Two
    // forms with a skill each make four sections: the condition, the skill's bar, then one for
    // each form. The loop doesn't ask for isWhole, so it lists any child character that has a
    // versus skill.
    for (const Detail& form : character.childCharacters) {
        if (form.versusSkill) {
            sections.push_back({form.versusSkill->description, kSkillName, form.name});
        }
    }
    return SkillPopup{.title = rzresource::quest::VERSUS_SKILL_WINDOW_TITLE.get(),
                      .tabs = {{sections}}}
        .create(okAction, priority);
}

RZPopupWindow* SkillPopups::createSpecialPotentialSkillDetailPopup(const Detail& character,
                                                                   SpecialSkill skill,
                                                                   const TapAction& okAction,
                                                                   int priority) {
    // The caller chooses the skill by a pointer to a member, so the same expression reads it from
    // the character here and from each of its members below.
    const auto& own = character.*skill;
    SkillPopup popup = potentialSkillTitle(character.getPotentialSkillId(own),
                                           character.getPotentialSkillLevel(own));
    // Two members, or forms, may have different ones.
    const auto& members = character.childCharacters;
    // Only the first two members are compared, by the id of their first level. The order of the
    // checks protects the indexing: first that there are two members, then that both have levels,
    // and only then the ids. If one has no levels, the skill counts as shared and is shown once.
    const bool areDifferent = character.hasForms() && members.size() > 1 &&
                              !(members[0].*skill).levels.empty() &&
                              !(members[1].*skill).levels.empty() &&
                              (members[0].*skill).levels[0].id != (members[1].*skill).levels[0].id;
    const bool hasMoreWords = skill == &Detail::rushAttack;
    const auto add = [hasMoreWords](const SkillInfo& info, Sections& sections) {
        sections.push_back({info.conditionDescription, "common_list_header.png",
                            texts::LAST_TAP_SKILL_CONDITION_TITLE.get()});
        sections.push_back({info.effectDescription, "common_list_header.png",
                            texts::LAST_TAP_SKILL_EFFECT_TITLE.get()});
        // back() is the effect's section that was added just before, so this has to stay behind
        // that push_back. The longer words exist for rushAttack alone.
        sections.back().detail = hasMoreWords ? info.effectDescriptionDetail : "";
    };
    // The character's own levels decide how many tabs there are. A member with fewer levels is
    // left out of the higher tabs instead of being read past its end.
    for (size_t level = 0; level < own.levels.size(); ++level) {
        Sections sections;
        for (const Detail& member : members) {
            const auto& levels = (member.*skill).levels;
            if (areDifferent && level < levels.size()) {
                sections.push_back({.bar = kSectionBar, .heading = member.name});
                add(levels[level], sections);
            }
        }
        if (!areDifferent) {
            add(own.levels[level], sections);
        }
        popup.tabs.push_back(
            {sections, formatText(texts::DETAIL_TAB_LEVEL.get(), static_cast<int>(level) + 1)});
    }
    // Tabs count from 0 and levels from 1, so level 3 opens tab 2. Level 0 opens the first tab as
    // well; without the max it would give -1, which turns into a huge number in the unsigned
    // currentTab.
    popup.currentTab = std::max(character.getPotentialSkillLevel(own), 1) - 1;
    popup.tabSound = "se_move.ogg";
    return popup.create(okAction, priority);
}

RZPopupWindow* SkillPopups::createBoostIconDetailPopup(const std::string& title,
                                                       const std::string& text, bool hasIcon,
                                                       const TapAction& okAction, int priority) {
    engine::Sprite* const sign =
        hasIcon ? UtilityForLayout::safeCreateForCCSprite("friend_list_friend_special_icon.png")
                : nullptr;
    // From the outside in, the braces are the list of tabs, one Tab, its list of sections and one
    // Section with its text and bar.
    return SkillPopup{.title = title, .sign = sign, .tabs = {{{{text, ""}}}}}.create(okAction,
                                                                                     priority);
}

// ---- of a whole crew ----

RZPopupWindow* SkillPopups::createTeamSkillListPopup(const TeamSkills& skills,
                                                     const TapAction& boardAction,
                                                     const TapAction& okAction, int priority) {
    namespace places = rzlayout::friend_select;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    // The parts go in from the button up to the title, the reverse of how they are read, and
    // resizeHeight() comes after all of them because it needs their heights.
    popup->addYesButton(okAction, SkillPopup::OK_TAG);
    popup->addHeight(12);
    constexpr engine::Size kArea{250, 210};
    auto* area = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, kArea);
    std::vector<engine::MenuItem*> boards;
    for (int type = TEAM_SKILL_DAMAGE_CUT; type <= TEAM_SKILL_GUTS; ++type) {
        auto* board =
            RZMenuItemSprite::createWithFileName(places::TEAM_SKILL_POPUP_LIST_BOARD.getFilename());
        // A board that couldn't be made is left out. The others keep their places, since those are
        // worked out from the type and not from how many boards there are.
        if (!board) {
            continue;
        }
        // The places are measured on the board, because the parts become its children. The anchor
        // says which point of the part lies there: {0, 0.5f} keeps its left edge in place however
        // wide the picture is.
        const auto add = [board](engine::Node* part, const engine::Point& place,
                                 const engine::Point& anchor) {
            part->setAnchorPoint(anchor);
            part->setPosition(place);
            board->addChild(part);
        };
        const auto picture = [](const rzlayout::Layout& layout, int number) {
            return UtilityForLayout::safeCreateForCCSprite(
                formatText(layout.getFilename(), number));
        };
        const int level = skills.getSkillLevel(type);
        const int plus = skills.getSkillPlus(type);
        if (level > 0) {
            add(picture(places::TEAM_SKILL_POPUP_LIST_LV, level),
                places::TEAM_SKILL_POPUP_LIST_LV.getPoint(), {0, 0.5f});
        }
        auto* number =
            plus > 0 ? RZLabelAtlas::create(std::to_string(plus), RZLabelAtlas::FONT_TYPE_NUMBER_20)
                     : nullptr;
        // Null either because there is no plus or because the label couldn't be made; both leave
        // the place empty.
        if (number) {
            add(number, places::TEAM_SKILL_POPUP_LIST_PLUS.getPoint(), {0.5f, 0.5f});
        }
        add(picture(places::TEAM_SKILL_POPUP_LIST_ICON, type),
            places::TEAM_SKILL_POPUP_LIST_ICON.getPoint(), {0.5f, 0.5f});
        // The cover darkens a skill that the crew doesn't have. It is added after the icon so that
        // it lies above it, and at 128 of 255 the icon still shows through.
        if (level == 0) {
            auto* cover = UtilityForLayout::safeCreateForCCSprite(
                places::TEAM_SKILL_POPUP_LIST_BLACK.getFilename());
            cover->setOpacity(128);
            add(cover, UtilityForKorvel::getNodeCenter(board->getContentSize()), {0.5f, 0.5f});
        }
        // Boards at level 0 get the action and the tag as well, so boardAction has to cope with a
        // type that the crew has no level in.
        board->setBeginTapTarget(boardAction);
        board->setTag(type);
        // The boards stand in two columns of five.
        const int row = (type - 1) % 5;
        const int column = (type - 1) / 5;
        // Type 7 has row 1 and column 1, which gives x = 65 + 120 = 185 and y = 210 - 25 - 40 =
        // 145. The columns at 65 and 185 are equally far from the sides of the area, and the rows
        // run from 185 down to 25, equally far from top and bottom.
        board->setPosition({65 + 120 * static_cast<float>(column),
                            kArea.height - 25 - 40 * static_cast<float>(row)});
        boards.push_back(board);
    }
    RZMenu* menu = RZMenu::create(boards);
    // At zero the menu's coordinates are those of the area, which the places of the boards were
    // computed for.
    menu->setPosition({0, 0});
    menu->setTouchPriority(priority);
    area->addChild(menu);
    popup->addItem(area);
    popup->addHeight(8);
    popup->addTitle(rzresource::deck_select::TEAM_SKILL_LIST);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* SkillPopups::createTeamSkillDetailPopup(int type, int plus, bool isLocked,
                                                       const TapAction& okAction, int priority) {
    Sections sections;
    // Every level is listed with the plus it requires, not only those reached. The plus the crew
    // has goes on the title's picture, so the two can be compared.
    for (const TeamSkills::Level& level : TeamSkills::getLevels(type)) {
        sections.push_back({.text = level.description,
                            .bar = "teamskill_list_header.png",
                            .level = level.level,
                            .plus = level.requiredPlus});
    }
    // The name of the skill is part of a picture chosen by the type, so no title is set and the
    // picture stands in its place. A plus of 0 puts no number on it.
    return SkillPopup{.titlePicture = formatText(
                          rzlayout::characterdetail::TEAM_SKILL_POPUP_NAME.getFilename(), type),
                      .titleNumber = plus,
                      .isLocked = isLocked,
                      .tabs = {{sections}}}
        .create(okAction, priority);
}
