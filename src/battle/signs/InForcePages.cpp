/*
 * Builds the two pages of the menu for what is in force, as columns of banners, headings, texts
 * and icons. The captains' page takes the partner's captain, the player's own and the helper in
 * turn; the other goes through the allies and adds a block for each that has a cooperation and a
 * crew for it. The blocks are added from the top down, so the order of the calls is the order on
 * the page. The flags for attention are only read here; InForceMenu clears them.
 */
#include "battle/signs/InForcePages.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "battle/actors/Battle.h"
#include "battle/signs/CaptainNotes.h"
#include "battle/signs/HelpColumn.h"
#include "battle/special/Cooperations.h"
#include "battle/special/SpecialConditions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "text/quest_global.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/layout/quest_ui.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

using namespace rzresource::quest;

constexpr float kPageGap = 6;
// Centred even over several lines, which addText() would otherwise align to the left.
constexpr HelpText kText{FontCodes::FONT_PATTERN_12, true};

// A text that is too long slides.
engine::Node* createLine(const std::string& text, int width = 210) {
    RZSlideText* line = RZSlideText::create(
        text, {.width = width, .height = 15, .pattern = FontCodes::FONT_PATTERN_12});
    line->startInnerScheduler();
    return line;
}

void addRule(HelpColumn& column) {
    column.add(UtilityForLayout::safeCreateForCCSprite("common_someturn_line.png"));
    column.addSpace(3);
}

// A text between two ruled lines.
engine::Point addHeading(HelpColumn& column, const std::string& text) {
    // The answer is the middle of the text, not of the whole heading, so that addTitle() can set
    // its mark at the same height.
    column.addSpace(kPageGap);
    addRule(column);
    const engine::Point middle = column.add(createLine(text));
    addRule(column);
    return middle;
}

// The heading of a block; an animation on it calls for attention.
engine::Sprite* addBanner(HelpColumn& column, const std::string& title, bool needsAttention) {
    engine::Sprite* banner = UtilityForLayout::safeCreateForCCSprite("coop_subtitle_01.png");
    const engine::Size& size = banner->getContentSize();
    engine::Node* label = createLine(title, 140);
    label->setAnchorPoint({0.5f, 0.5f});
    label->setPosition({size.width / 2, size.height / 2 - 1});
    banner->addChild(label, 1);
    if (needsAttention) {
        if (RZSSPlayer* call =
                RZSSPlayer::create("captain_action_condition_caution_wait_anime_1.ssd", 0)) {
            call->setPosition({size.width - 13, size.height / 2 - 1});
            banner->addChild(call, 2);
        }
    }
    column.add(banner);
    // Answered so that the caller can put more on it, as addCooperation() does with its badge.
    return banner;
}

void addCaptain(HelpColumn& column, const Battle& battle, const Actor* captain,
                const std::string& title) {
    // A captain who is missing or has no skill leaves nothing in the column, not even a banner.
    if (!captain || captain->leaderSkill.isEmpty()) {
        return;
    }
    const PassiveSkillState& skill = captain->leaderSkill;
    addBanner(column, title, skill.stockValueConditionSatisfied);
    // A skill without a name goes from the banner straight to its text.
    if (!skill.name.empty()) {
        addHeading(column, skill.name);
    }
    column.addSpace(kPageGap);
    column.addText(skill.description + captainNotes(battle, *captain), kText);
    column.addSpace(2 * kPageGap);
}

// A title with the level that the cooperation has reached.
void addTitle(HelpColumn& column, const std::string& text, int level) {
    const auto& layout = rzlayout::quest_ui::QUEST_SUPER_COOPERATION_DETAIL_LEVEL;
    // A level of 0 shows the mark of level 1. The mark takes its x from the layout but its height
    // from the heading, wherever that has come to lie in the column.
    const engine::Point middle = addHeading(column, text);
    engine::Sprite* mark = UtilityForLayout::safeCreateForCCSprite(
        formatText(layout.getFilename(), std::max(1, level)));
    mark->setScale(0.9f);
    column.addAt(mark, {layout.getPoint().x, middle.y});
}

// Several characters in one place are seen as one.
std::string iconOf(const Battle& battle, const Actor& member) {
    // Without a whole, the member's own character gives the icon.
    const CharacterRecord* const whole = battle.deckOf(member).wholeOf(member.originalSlotIndex);
    return UtilityForCharacter::getCharacterIconFilename(whole ? whole->characterId
                                                               : member.parameter.characterId);
}

// The owner is marked among those who strike with him.
void addIcons(HelpColumn& column, const Battle& battle, const std::vector<const Actor*>& members,
              const Actor& owner) {
    constexpr size_t kColumns = 4;
    constexpr float kCell = 57.2f;
    constexpr float kScale = 0.95f;
    // Four to a row. addAt() doesn't lengthen the column, so each row begins by adding room for
    // itself, and bottom() is then its lower edge. Five members take two rows, 114.4 high
    // together; the fifth, with i = 4, stands at x = 10 + 57.2 * 0.5 = 38.6 and 28.6 above the new
    // bottom.
    for (size_t i = 0; i < members.size(); ++i) {
        if (i % kColumns == 0) {
            column.addSpace(kCell);
        }
        engine::Sprite* icon = UtilityForLayout::safeCreateForCCSprite(iconOf(battle, *members[i]));
        icon->setScale(kScale);
        column.addAt(icon, {10 + kCell * (static_cast<float>(i % kColumns) + 0.5f),
                            column.bottom() + kCell / 2});
        // Compares addresses, so the owner has to be the very actor in the list, not a copy of
        // him.
        if (members[i] == &owner) {
            const engine::Size& size = icon->getContentSize();
            addPicture(*icon, "coop_icon_ren.png", {size.width, size.height}, 1)
                ->setAnchorPoint({1, 1});
        }
    }
}

// The number is the place among the cooperations on the page, counted from 1, and goes into the
// title of the banner.
void addCooperation(HelpColumn& column, Battle& battle, const Actor& owner, int number) {
    const Skill& skill = owner.superCooperation;
    engine::Sprite* banner =
        addBanner(column, formatText(ACTIVATION_EFFECT_TITLE_SUPER_COOPERATION.get(), number),
                  owner.status.needSuperCooperationAttention);
    // The owner himself needn't be one of those who strike.
    if (battle.field.allies.find(
            [&](const Actor& ally) { return canStillJoin(battle, owner, ally); })) {
        engine::Sprite* badge = addPicture(*banner, "coop_badge_canbeactived.png", {}, 2);
        badge->setPosition(
            {badge->getContentSize().width / 2 + 5, banner->getContentSize().height / 2 - 1});
    }
    addTitle(column, SUPER_COOPERATION_DETAIL_CONDITION_TITLE, skill.superCooperationLevel);
    column.addText(skill.conditionDescription, kText);
    // The owner comes first and is then left out of the candidates, so that he doesn't appear
    // twice.
    std::vector<const Actor*> members{&owner};
    std::ranges::copy_if(candidatesOf(battle, owner), std::back_inserter(members),
                         [&owner](const Actor* member) { return member != &owner; });
    addIcons(column, battle, members, owner);
    addTitle(column, SUPER_COOPERATION_DETAIL_EFFECT_TITLE, skill.superCooperationLevel);
    column.addText(skill.description, kText);
    const std::vector<Actor*> others = fellowsOf(battle, owner);
    // Copied because a vector of Actor* doesn't convert to one of const Actor*, which addIcons()
    // takes.
    const std::vector<const Actor*> fellows(others.begin(), others.end());
    // Without fellows the heading is left out as well.
    if (!fellows.empty()) {
        addHeading(column, SUPER_COOP_BOOST_INGAME_DETAIL);
        addIcons(column, battle, fellows, owner);
    }
    column.addSpace(2 * kPageGap);
}

// Both the page and hasCooperations() go by this test, so the tabs of the menu and the blocks on
// the page follow the same rule.
bool hasCooperation(const Battle& battle, const Actor& ally) {
    return ally.hasSuperCooperation && hasCrewToJoin(battle, ally);
}

}  // namespace

engine::Node* createCaptainsPage(const Battle& battle, float width) {
    const BattleField& field = battle.field;
    const Actor* const helper = field.friendCaptain();
    // False without a helper; addCaptain() then passes over the null.
    const bool isGuest = helper && helper->parameter.isGuestLeader;
    HelpColumn column(width);
    // In a battle for two the partner's comes first.
    addCaptain(column, battle, field.partnerCaptain(),
               rzresource::quest_global::ACTIVATION_EFFECT_TITLE_LS_MULTI);
    addCaptain(column, battle, field.captain(), ACTIVATION_EFFECT_TITLE_LS_MINE);
    addCaptain(column, battle, helper,
               isGuest ? ACTIVATION_EFFECT_TITLE_LS_ADVENTURE : ACTIVATION_EFFECT_TITLE_LS_FRINED);
    return column.createPage();
}

bool hasCooperations(const Battle& battle) {
    return battle.field.allies.find(
        [&battle](const Actor& ally) { return hasCooperation(battle, ally); });
}

engine::Node* createCooperationsPage(Battle& battle, float width) {
    HelpColumn column(width);
    int number = 0;
    battle.field.allies.each([&](const Actor& ally) {
        // Only allies with a block are counted: if just the first and the fourth have one, the
        // titles carry 1 and 2.
        if (hasCooperation(battle, ally)) {
            addCooperation(column, battle, ally, ++number);
        }
    });
    return column.createPage();
}

}  // namespace Quest
