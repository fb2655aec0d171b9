/*
 * Gathers what the members of a deck do by themselves into rows, and lays these rows out in a
 * scrolled popup. CrewSkills::of takes ids, texts and levels out of the deck, so that createPopup
 * is handed neither the deck nor the helper. createPopup puts the texts on the damage limit on top
 * and the rows below, and collects the tap areas of the potential skills while it builds their
 * pictures. showCrewSkills joins the two over a screen and swaps the list with the explanation of
 * a tapped skill; its callbacks share a holder for the list's node, which has to be filled before
 * a tap can come.
 */
#include "ui/skill/CrewSkills.h"

#include "data/character/SkillInfo.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_detail.h"
#include "text/deck_select.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/friend_select.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace texts = rzresource::character_detail;

namespace {

// The parts and the column are laid out for this width; the popup itself is 300 wide, which leaves
// 50 for its sides.
constexpr float kWidth = 250;
constexpr int kLevelFont = RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S;

// ---- what stands in the list --------------------------------------------------------------------

CrewSkills::Form formOf(const CharacterDataDetail& character) {
    // Keeps the order of first and second skill and passes over one that isn't set, so the list
    // may hold none, one or two.
    CrewSkills::Form form{character.characterId, {}};
    for (const auto* skill : {&character.firstMemberSkill, &character.secondMemberSkill}) {
        if (*skill) {
            form.skills.push_back({(*skill)->skillType, (*skill)->description});
        }
    }
    return form;
}

// The locked ones are taken out here, so that a member with nothing but locked skills counts as
// having none when CrewSkills::of looks for empty rows.
std::vector<PotentialIconStatus> releasedSkills(const CharacterDataDetail& character) {
    std::vector<PotentialIconStatus> skills = getPotentialIcons(character);
    std::erase_if(skills, &PotentialIconStatus::isLocked);
    return skills;
}

// Just the first support skill is read. Without one the level stays 0 and the text empty; when the
// skill has no info, the level is still given.
CrewSkills::Support supportOf(const CharacterDataDetail& supporter) {
    CrewSkills::Support support{supporter.characterId, 0, ""};
    if (!supporter.supportSkills.empty()) {
        const SupportSkill& skill = supporter.supportSkills.front();
        support.level = skill.level;
        if (const auto info = SkillInfo::supportSkill(skill.id, skill.level)) {
            support.text = info->description;
        }
    }
    return support;
}

// ---- its parts ----------------------------------------------------------------------------------

Node* createIcon(int characterId, float scale) {
    Node* icon = UtilityForCharacter::createNormalCharacterIconSprite(characterId);
    icon->setScale(scale);
    return icon;
}

// The face with its mark, and the potential skills beside it.
Node* createHead(const CrewSkills::Row& row, std::vector<ScrolledTaps::Area>& areas,
                 const std::function<void(const PotentialIconStatus&)>& explain) {
    constexpr float kHeight = 54;
    constexpr float kApart = 46;
    Node* head = Node::create();
    head->setContentSize({kWidth, kHeight});
    addChildAt(head, createIcon(row.characterId, 0.7f), {32, kHeight / 2 + 4});
    if (row.place != CrewSkills::Place::Member) {
        addChildAt(head,
                   safeCreateForCCSprite(row.place == CrewSkills::Place::Captain
                                             ? "quest_frame_icon_captain.png"
                                             : "quest_frame_icon_friend.png"),
                   {32, 8});
    }
    // The first skill is centred at x = 90, right of the face, and the next ones follow 46 apart:
    // 90, 136, 182, 228. The y is 54 / 2 + 4 = 31, level with the face.
    Point place{90, kHeight / 2 + 4};
    for (const PotentialIconStatus& skill : row.potentialSkills) {
        addChildAt(head, safeCreateForCCSprite("teamskill_slot_bg_s.png"), place - Point{0, 13});
        Node* frame =
            addChildAt(head, safeCreateForCCSprite("potentialskill_iconframe.png"), place);
        const int group = MstPotentialSkillModel::getPotentialSkillGroupId(skill.skillId);
        addChildAt(head, safeCreateForCCSprite(formatText("potentialskill_icon_s_%03d.png", group)),
                   place);
        Node* level = RZLabelAtlas::create(std::to_string(skill.level), kLevelFont);
        addChildAt(head, level, place - Point{0, 24});
        // The action holds copies of "explain" and of the skill, because it is called long after
        // the row it was built from is gone. The frame is the node that takes the tap.
        areas.push_back({frame, [explain, skill] { explain(skill); }});
        place.x += kApart;
    }
    return head;
}

// Who supports the member, and how well.
Node* createSupporter(const CrewSkills::Support& support) {
    constexpr float kHeight = 40;
    constexpr float kFace = 40;
    Node* row = Node::create();
    row->setContentSize({kWidth, kHeight});
    addChildAt(row, createIcon(support.characterId, 0.5f), {kFace, kHeight / 2 + 4});
    addChildAt(row, safeCreateForCCSprite("deck_edit_support.png"), {kFace, 5});
    Node* sign = addChildAt(row, safeCreateForCCSprite("common_support_member_icon1.png"),
                            {kFace + 30, kHeight / 2});
    Node* level = RZLabelAtlas::create(std::to_string(support.level), kLevelFont);
    addChildAt(row, level, sign->getPosition() + Point{13, 0});
    // The text starts at 40 + 54 = 94 and is 250 - 40 - 60 = 150 wide, so it ends at 244, inside
    // the row.
    RZSlideText* text =
        RZSlideText::create(support.text, {.width = static_cast<int>(kWidth - kFace - 60),
                                           .height = 16,
                                           .pattern = FontCodes::FONT_PATTERN_12});
    text->startInnerScheduler();
    addChildAt(row, text, {kFace + 54, kHeight / 2}, {0, 0.5f});
    return row;
}

// A single form gets no face of its own, as the head of the row already shows it. With several
// forms each has its face, and one without skills says so, or its face would seem to belong to the
// skills below it.
void addTexts(InfoColumn& column, const CrewSkills::Row& row) {
    for (const CrewSkills::Form& form : row.forms) {
        if (row.forms.size() > 1) {
            column.addNode(createIcon(form.characterId, 0.65f), 2);
            if (form.skills.empty()) {
                column.addText(texts::NONE_MEMBER_SKILL);
            }
        }
        for (const CrewSkills::Skill& skill : form.skills) {
            column.addRow(
                safeCreateForCCSprite(formatText(
                    rzlayout::friend_select::MEMBER_SKILL_POPUP_LIST_TYPEICON.getFilename(),
                    skill.type)),
                skill.text);
        }
    }
    for (const CrewSkills::Support& support : row.support) {
        column.addPicture("common_member_skill_line_g.png", 4);
        column.addNode(createSupporter(support), 8);
    }
}

// The top of the list: a heading, the part that comes from levels, from the attribute and from the
// type, then the sum, an explanation and the heading over the rows that follow.
void addPenetration(InfoColumn& column, const Penetration& penetration) {
    constexpr float kMargin = 12;
    // The margin is taken off both sides, which leaves 250 - 24 = 226 for the words.
    const auto create = [](const std::string& text, FontCodes::FONT_PATTERN pattern) {
        return RZTextArea::createTextAreaAutoResizeHeight(text, kWidth - 2 * kMargin,
                                                          {.pattern = pattern});
    };
    // A text in the middle of a picture. The picture keeps its size whatever the text's height, so
    // long words would run over its edge.
    const auto add = [&](const char* ground, const std::string& text,
                         FontCodes::FONT_PATTERN pattern) {
        Node* line = safeCreateForCCSprite(ground);
        addChildAt(line, create(text, pattern),
                   UtilityForKorvel::getNodeCenter(line->getContentSize()));
        column.addNode(line, 3);
    };
    constexpr const char* kHeading = "character_detail_titleheadbg.png";
    constexpr const char* kValue = "character_detail_limitbg_1.png";
    const auto& [levels, attribute, type] = penetration;
    add(kHeading, texts::DAMAGE_LIMIT_BREAK_TITLE, FontCodes::FONT_PATTERN_14);
    add(kValue, formatText(texts::DAMAGE_LIMIT_BREAK_CHARA_LEVEL.get(), levels),
        FontCodes::FONT_PATTERN_11);
    // A code of 0 or less means that there is no attribute to show: no icon is looked up for it
    // and a fixed text stands in. The type below is handled alike.
    add(kValue,
        attribute.code > 0
            ? formatText(texts::DAMAGE_LIMIT_BREAK_POTENTIAL_ATTRIBUTE.get(),
                         UtilityForCharacter::getQuestAttributeIconFilename(attribute.code),
                         attribute.rate)
            : texts::DAMAGE_LIMIT_BREAK_POTENTIAL_ATTRIBUTE_ZERO.get(),
        FontCodes::FONT_PATTERN_11);
    add(kValue,
        type.code > 0
            ? formatText(texts::DAMAGE_LIMIT_BREAK_POTENTIAL_TYPE.get(), type.code, type.rate)
            : texts::DAMAGE_LIMIT_BREAK_POTENTIAL_TYPE_ZERO.get(),
        FontCodes::FONT_PATTERN_11);
    add("character_detail_limitbg_2.png",
        formatText(texts::DAMAGE_LIMIT_BREAK_SUM.get(), penetration.total()),
        FontCodes::FONT_PATTERN_14);
    column.addNode(create(texts::DAMAGE_LIMIT_BREAK_DESCRIPTION, FontCodes::FONT_PATTERN_10), 5);
    add(kHeading, texts::DAMAGE_LIMIT_BREAK_OTHER_TITLE, FontCodes::FONT_PATTERN_14);
    column.addGap(4);
}

}  // namespace

// Rows come in the order of the slots, the helper last. The penetration is worked out from the
// whole deck and the helper, whether or not they get a row.
CrewSkills CrewSkills::of(const Deck& deck, const CharacterDataDetail* helper) {
    CrewSkills skills{{}, getPenetration(deck, helper)};
    // The one way into the list, which keeps rows with nothing to read out of it.
    const auto add = [&skills](Row row) {
        if (!row.isEmpty()) {
            skills.rows.push_back(std::move(row));
        }
    };
    for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
        const DeckCharacter& member = deck.getCharacterData(slot);
        // The test for an empty slot comes first, since the member is looked into below. The
        // leader of a multi battle gets no row, and neither does his supporter.
        if (!member || member == deck.getMultiBattleLeaderCharacterData()) {
            continue;
        }
        const bool isCaptain = slot == Deck::CAPTAIN;
        Row row{member->characterId,
                isCaptain ? Place::Captain : Place::Member,
                releasedSkills(*member),
                {},
                {}};
        // A captain has his own effect in place of a member's.
        if (!isCaptain && member->hasChildCharacters) {
            // Each child gets a form even when it has no skills, so that the row shows who fights
            // together.
            for (const CharacterDataDetail& child : member->childCharacters) {
                row.forms.push_back(formOf(child));
            }
        } else if (!isCaptain && member->firstMemberSkill) {
            // The first skill decides whether there is a form at all; formOf then adds the second
            // one if it is set.
            row.forms.push_back(formOf(*member));
        }
        // This holds for a captain too. He has no forms, so his row stays when he has a released
        // potential skill or a supporter.
        if (const DeckCharacter& supporter = deck.getSupportCharacterData(slot)) {
            row.support.push_back(supportOf(*supporter));
        }
        add(std::move(row));
    }
    if (helper) {
        // A helper brings neither forms nor a supporter here, so without released potential skills
        // he is left out.
        add({helper->characterId, Place::Helper, releasedSkills(*helper), {}, {}});
    }
    return skills;
}

Popup CrewSkills::createPopup(std::function<void(const PotentialIconStatus&)> explain) const {
    constexpr float kHeight = 280;
    // createHead fills this with frames that stand in the column. Both are handed to the same
    // scrolled row at the end, since the areas refer to nodes inside it.
    std::vector<ScrolledTaps::Area> areas;
    InfoColumn column(kWidth);
    addPenetration(column, penetration);
    for (const Row& row : rows) {
        column.addPicture(rzlayout::friend_select::MEMBER_SKILL_POPUP_LIST_LINE.getFilename(), 4);
        column.addNode(createHead(row, areas, explain), 2);
        addTexts(column, row);
    }
    return {.title = rzresource::deck_select::MEMBER_SKILL_POPUP_TITLE,
            .rows = {8, PopupRow::scrolled(column.build(), kHeight, std::move(areas)), 12},
            .width = 300,
            .buttons = {Popup::ok()}};
}

void showCrewSkills(RZNormalScene& screen, const Deck& deck, const CharacterDataDetail* helper) {
    ScreenPopups& popups = screen.popups();
    // The list makes room for an explanation and comes back after it.
    const auto list = std::make_shared<Node*>();
    // The list doesn't exist yet when this is made, and it is copied into every tap area. The
    // shared holder lets the copies see the node that is put in later. It holds a plain pointer,
    // so the list's own actions don't keep the list alive.
    const auto explain = [&popups, list](const PotentialIconStatus& skill) {
        SoundManager::playTapSE();
        // Reads the node out of the holder at the time of the tap, when it is already filled.
        const auto close = popups.closing([list = engine::Ref(*list)] {
            // The list was slid out to the left, so it is put back to the centre before it slides
            // in from there.
            list->setPosition(UtilityForKorvel::getGameWindowCenter());
            UIAnimation::slidIn(list.get(), UIAnimation::kLocationLeft);
        });
        RZPopupWindow* const explanation = SkillPopups::createPotentialSkillDetailPopup(
            skill.skillId, skill.level, false, close, ScreenPopups::BUTTON_PRIORITY);
        // The same action goes to the window and to show(), so the list comes back whichever of
        // the two calls it.
        popups.show(explanation, close);
        UIAnimation::slidOut(*list, UIAnimation::kLocationLeft);
        UIAnimation::slidIn(explanation);
    };
    const auto closing = [&popups](std::function<void()> then) {
        return popups.closing(std::move(then));
    };
    // The CrewSkills is a temporary that ends with this statement. The popup must therefore own
    // what it shows, and the holder has to be filled next, before the list is shown.
    const Popup popup = CrewSkills::of(deck, helper).createPopup(explain);
    *list = popup.create(ScreenPopups::BUTTON_PRIORITY, closing);
    popups.show(*list, popup.getBack(closing));
}
