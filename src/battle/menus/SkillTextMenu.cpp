/*
 * Gathers the texts of the allies' member, potential and support skills into one scrolling popup.
 * Each skill becomes a passage of heading and words, and textOf() joins these into coloured text.
 * hasTexts() runs the same gathering for one ally, so its answer can't differ from what the menu
 * would show. Going back leads to the effect list.
 */
#include "battle/menus/SkillTextMenu.h"

#include "battle/actors/Battle.h"
#include "battle/menus/EffectListMenu.h"
#include "text/deck_select.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

using namespace rzresource::quest;

struct Passage {
    std::string heading;
    std::string text;
};
using Passages = std::vector<Passage>;

// Skills that have no words of their own are left out.
template <class Skill>
void add(Passages& passages, const Skill& skill, const std::string& heading = {}) {
    if (skill.name.empty() && skill.description.empty()) {
        return;
    }
    // With the heading "Ann", a skill "Guard" gives the heading "Ann" and the words "Guard", a new
    // line and the description. Without a heading, "Guard" itself moves up there and the words are
    // the description alone.
    const bool hasHeading = !heading.empty();
    passages.push_back(
        {hasHeading ? heading : skill.name,
         (hasHeading && !skill.name.empty() ? skill.name + "\n" : "") + skill.description});
}

void addMemberSkills(Passages& passages, const Actor& ally) {
    const std::string& name = ally.parameter.characterName;
    // A captain's member skills are left out, but his potential and support skills are still
    // listed.
    if (ally.memberSkillEnabled && !ally.hasCaptainMark()) {
        for (const PassiveSkillState& skill : ally.memberSkills) {
            add(passages, skill, name);
        }
    }
    if (ally.potentialSkillEnabled) {
        for (const PassiveSkillState& skill : ally.potentialSkills) {
            add(passages, skill, name);
        }
    }
    if (ally.supportActor) {
        add(passages, ally.supportActor->supportSkill, name);
    }
}

std::string textOf(const Passages& passages) {
    std::string text;
    for (const auto& [heading, words] : passages) {
        const auto colour = [](int code) { return "<col=" + std::to_string(code) + ">"; };
        // The blank line goes between passages and not before the first, which is known by the
        // text still being empty.
        text += (text.empty() ? "" : "\n\n") + colour(FontCodes::FONT_COLOR_YELLOW) + heading +
                colour(FontCodes::FONT_COLOR_NORMAL) + "\n" + words;
    }
    return text.empty() ? NONE.get() : text;
}

}  // namespace

SkillTextMenu::SkillTextMenu(BattleRun& run) : BattleMenu(run) {
    constexpr float kMaxHeight = 260;
    Passages passages;
    run.battle->field.allies.each([&](const Actor& ally) { addMemberSkills(passages, ally); });
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {303, 0});
    // The popup is filled from the bottom up, so the button comes first and the title last.
    // resizeHeight() follows once all parts are in, as the popup starts with a height of 0.
    popup->addButton(OK, [this] { goBack(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addScrollText(textOf(passages), kMaxHeight);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addTitle(rzresource::deck_select::MEMBER_SKILL_POPUP_TITLE);
    popup->resizeHeight();
    slideIn(popup);
}

bool SkillTextMenu::hasTexts(const Actor& ally) {
    Passages passages;
    addMemberSkills(passages, ally);
    return !passages.empty();
}

void SkillTextMenu::goBack() {
    openNext<EffectListMenu>();
}

}  // namespace Quest
