/*
 * Builds a window that tells what an actor's skill does, what stands in its way now, and how many
 * turns each of its stages needs. The constructor does all the work: it measures the texts first,
 * derives the window's height from them, and then lays everything out from the top down. The
 * content is fixed from then on, and tick() changes nothing.
 */
#include "battle/menus/SkillWindow.h"

#include "battle/actors/Battle.h"
#include "battle/actors/SkillCharge.h"
#include "battle/flow/BattleRun.h"
#include "battle/skills/SkillNotes.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {
namespace {

using namespace rzresource::quest;

constexpr float kWidth = 310;
constexpr float kMargin = 12;
constexpr float kRowHeight = 18;

// A skill that does less at earlier stages is described as it would act now.
const std::string& descriptionOf(const Skill& skill, const SkillCharge& charge) {
    // With three stages, a stage() of 2 leaves one and gives sub2Description, while 0 or 1 gives
    // sub1Description. With two stages, what isn't full is described by sub1Description. A full
    // charge or a single stage takes the whole description.
    const int stagesLeft = static_cast<int>(charge.stages().size()) - charge.stage();
    return charge.isFull() || charge.stages().size() < 2   ? skill.description
           : stagesLeft == 1 && charge.stages().size() > 2 ? skill.sub2Description
                                                           : skill.sub1Description;
}

std::string turnsOf(const SkillCharge& charge, int stage) {
    const int turns = charge.stages()[static_cast<size_t>(stage)];
    // For a stage at 8 turns and a charge of 5, the text says that 3 are left. From 8 on it names
    // the 8 turns that the stage takes. The stage must be a valid index, as it isn't checked here.
    const int left = turns - charge.turns();
    return left > 0 ? formatText(TURN_LEFT.get(), left) : formatText(ENABLE_TURN_LEFT.get(), turns);
}

RZTextArea* createArea(const std::string& text) {
    return RZTextArea::createTextAreaAutoResizeHeight(
        text, kWidth - 2 * kMargin,
        {.pattern = FontCodes::FONT_PATTERN_10, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
}

std::string textOf(SkillNote note) {
    // There is no default, so that compilers can warn when a new note has no text. None falls
    // through to the empty string, and the window then leaves the line out.
    switch (note) {
    case SkillNote::None: break;
    case SkillNote::UsesGone: return SKILL_ATTENTION_LIMIT_USING_SKILL_COUNT;
    case SkillNote::NoCondition: return SKILL_ATTENTION_NONECONDITION;
    case SkillNote::SomeConditions: return SKILL_ATTENTION_NONECONDITIONS;
    case SkillNote::NoTarget: return SKILL_ATTENTION_OBSTACLE;
    case SkillNote::InForce: return SKILL_ATTENTION_USED;
    case SkillNote::Sealed: return SKILL_ATTENTION_INVALID;
    }
    return {};
}

}  // namespace

SkillWindow::SkillWindow(BattleRun& run, const Actor& actor) : BaseScreenElement(run) {
    const SkillCharge charge(actor.skill);
    const int stages = static_cast<int>(charge.stages().size());
    RZTextArea* title = createArea(actor.parameter.isCoopFirstLeader ? COOP_SKILL_WINDOW_TITLE
                                   : actor.isActionSkill ? MOVIE_ACTION_SKILL_WINDOW_TITLE
                                                         : SKILL_WINDOW_TITLE);
    const std::string& name = actor.skill.name;
    const std::string note = textOf(noteOn(*run.battle, actor));
    RZTextArea* words =
        createArea((name.empty() ? "" : name + "\n") + descriptionOf(actor.skill, charge) +
                   (note.empty() ? "" : "\n" + note));
    const float rows = kRowHeight * static_cast<float>(stages);
    // The four margins lie above the title, between title and words, between words and rows, and
    // below the rows. A title of 20, words of 50 and two stages give 20 + 50 + 36 + 48 = 154.
    const float height =
        title->getContentSize().height + words->getContentSize().height + rows + 4 * kMargin;
    auto* window = RZGradientWindow::createSmallDecorationWindow({kWidth, height});
    // Half the height is taken off so that the upper edge stays at 470 while the window grows
    // downwards. A height of 154 puts the centre at 393.
    window->setPosition({UtilityForKorvel::getGameWindowCenter().x, 470 - height / 2});

    // Follows the upper edge of what is still to be placed. In a window 154 high it goes from 142
    // to 110 after a title of 20, to 48 after words of 50, and two rows bring it to 12, the lower
    // margin.
    float top = height - kMargin;
    for (RZTextArea* area : {title, words}) {
        area->setAnchorPoint({0.5f, 1});
        area->setPosition({kWidth / 2, top});
        window->addChild(area);
        top -= area->getContentSize().height + kMargin;
    }
    for (int stage = 0; stage < stages; ++stage) {
        auto* line =
            RZLabelTTF::createNormalFont(turnsOf(charge, stage), FontCodes::FONT_PATTERN_10);
        line->setPosition({kWidth / 2, top - kRowHeight / 2});
        window->addChild(line);
        // A single stage needs no number. The pictures count from 1, the stages from 0.
        if (stages > 1) {
            auto* badge = UtilityForLayout::safeCreateForCCSprite(
                formatText("common_someturn_stage%d.png", stage + 1));
            badge->setPosition({kMargin + 40, top - kRowHeight / 2});
            window->addChild(badge);
        }
        top -= kRowHeight;
    }
    place(window, ScreenDepth::Help);
}

}  // namespace Quest
