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
    const bool hasHeading = !heading.empty();
    passages.push_back({hasHeading ? heading : skill.name,
                        (hasHeading && !skill.name.empty() ? skill.name + "\n" : "") +
                            skill.description});
}

void addMemberSkills(Passages& passages, const Actor& ally) {
    const std::string& name = ally.parameter.characterName;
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

void addCaptainSkills(Passages& passages, const Actor& ally) {
    if (ally.hasCaptainMark()) {
        const bool isFriend = ally.parameter.isFriendLeader;
        add(passages, ally.leaderSkill,
            ally.parameter.isLeader ? ACTIVATION_EFFECT_TITLE_LS_MINE
            : isFriend              ? ACTIVATION_EFFECT_TITLE_LS_FRINED
                                    : ACTIVATION_EFFECT_TITLE_LS_ADVENTURE);
    }
    if (ally.hasSuperCooperation) {
        add(passages, ally.superCooperation, ACTIVATION_EFFECT_TITLE_SUPER_COOPERATION);
    }
}

std::string textOf(const Passages& passages) {
    std::string text;
    for (const auto& [heading, words] : passages) {
        const auto colour = [](int code) { return "<col=" + std::to_string(code) + ">"; };
        text += (text.empty() ? "" : "\n\n") + colour(FontCodes::FONT_COLOR_YELLOW) + heading +
                colour(FontCodes::FONT_COLOR_NORMAL) + "\n" + words;
    }
    return text.empty() ? NONE.get() : text;
}

}  // namespace

SkillTextMenu::SkillTextMenu(BattleRun& run, Subject subject) : BattleMenu(run), m_subject(subject) {
    constexpr float kMaxHeight = 260;
    const bool isOfCaptains = subject == Subject::Captains;
    Passages passages;
    run.battle->field.allies.each([&](const Actor& ally) {
        isOfCaptains ? addCaptainSkills(passages, ally) : addMemberSkills(passages, ally);
    });
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {303, 0});
    popup->addButton(OK, [this] { goBack(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addScrollText(textOf(passages), kMaxHeight);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addTitle(isOfCaptains ? QUEST_ACTIVATION_EFFECT_DETAIL_POPUP_TITLE.get()
                                 : rzresource::deck_select::MEMBER_SKILL_POPUP_TITLE.get());
    popup->resizeHeight();
    slideIn(popup);
}

bool SkillTextMenu::hasTexts(const Actor& ally) {
    Passages passages;
    addMemberSkills(passages, ally);
    return !passages.empty();
}

void SkillTextMenu::goBack() {
    if (m_subject == Subject::Captains) {
        answer({});
    } else {
        openNext<EffectListMenu>();
    }
}

}  // namespace Quest
