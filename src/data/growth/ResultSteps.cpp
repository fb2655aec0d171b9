/*
 * Turns the outcome of a power-up into the queue of steps that the result screen goes through.
 * Growth comes first, then what the player has to choose, then the end, and getResultSteps()
 * leaves out the parts that a restored or finished context doesn't need. The growth steps compare
 * the base as it was chosen with the result and take the states in between from the reply. Their
 * order matters, since a step shows the character with what the earlier ones have raised.
 */
#include "data/growth/ResultSteps.h"

#include <algorithm>

#include "data/growth/Evolution.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"

using Character = ReinforceResult::Character;
using Kind = ResultStep::Kind;

namespace {

class Steps {
public:
    // The context and the stored character are kept as references, so both must outlive this
    // object. It lives only as long as getResultSteps() runs.
    Steps(const ReinforceContext& context, const CharacterDataDetail& stored)
        : m_context(context),
          m_stored(stored),
          m_base(context.selection.getBaseCharacter()),
          m_result(context.result.getResultStatus()) {}

    void addGrowth() {
        add(Kind::Materials);
        add(Kind::Success);
        addLevelLimitBreak();
        addLevels();
        addPotentialSkills();
        addSkill();
        addSupportSkill();
        if (m_context.luckBefore < m_context.luckAfter) {
            add({.kind = Kind::Luck,
                 .rises = {{.before = m_context.luckBefore, .after = m_context.luckAfter}}});
        }
        // Comes last, because it leads from the last state before the plus values to the final
        // one.
        if (m_context.result.plusCharacter) {
            add({.kind = Kind::Plus, .from = getLast(), .state = m_result});
        }
    }

    void addChoices() {
        const ReinforceResult& result = m_context.result;
        if (!result.teamSkills.empty()) {
            add(Kind::ChooseTeamSkills);
        }
        if (result.dividableZurovezEraroPoint > 0 && !m_stored.isZurovezEraroSkillLevelMax()) {
            add(Kind::DivideArenaPoints);
        }
        // Finish doesn't depend on the step for dividing: if there are points but the stored
        // skills are at their highest, the player divides nothing and Finish is still queued.
        if (!result.teamSkills.empty() || result.dividableZurovezEraroPoint > 0) {
            add(Kind::Finish);
        }
    }

    void addEnd(bool isInTutorial) {
        add(Kind::Final);
        add(Kind::Gifts);
        if (!isInTutorial) {
            addGuide();
        }
        add(Kind::Leave);
    }

    std::deque<ResultStep> steps;

private:
    void add(ResultStep step) { steps.push_back(std::move(step)); }
    void add(Kind kind) { add({.kind = kind}); }

    // As he was before his plus values rose.
    const Character& getLast() const {
        // Relies on at least one state in "characters", also when nothing has risen.
        const ReinforceResult& result = m_context.result;
        return result.bonusCharacters.empty() ? result.characters.back()
                                              : result.bonusCharacters.back();
    }

    // Not beyond "most", since replies can name any level.
    static std::vector<ResultStep::Rise> getEach(int before, int after, int most, int id = 0) {
        std::vector<ResultStep::Rise> rises;
        // One rise for each level: from 3 to 7 with a highest of 5 gives 3 to 4 and 4 to 5. If
        // nothing has risen, or the start is already at the highest, the list is empty and callers
        // add no step.
        for (int level = before; level < std::min(after, most); ++level) {
            rises.push_back({.before = level, .after = level + 1, .most = most, .id = id});
        }
        return rises;
    }

    // The special skill rises in steps of its own, whatever else has risen before.
    static Character withSkillLevel(const Character& state, int level) {
        // The state is shared with the result, so the level is changed in a copy.
        auto shown = std::make_shared<CharacterDataDetail>(*state);
        shown->abilityLevel = level;
        return shown;
    }

    void addSkill() {
        // A step for each level, all on the last state: from 2 to 4 there are two, which show him
        // with level 3 and then 4.
        for (const ResultStep::Rise& rise :
             getEach(m_base->abilityLevel, m_result->abilityLevel, m_base->abilityMaxLevel)) {
            add({.kind = Kind::Skill, .state = withSkillLevel(getLast(), rise.after)});
        }
    }

    void addLevelLimitBreak() {
        const int before = m_base->levelLimitBreakCompositionCount;
        const int after = m_result->levelLimitBreakCompositionCount;
        if (!m_result->levelLimitBreakEnabled || after <= before) {
            return;
        }
        // Shows the base as he was, with only the new highest level and step. His levels rise in
        // addLevels(), which has to come after this.
        auto broken = std::make_shared<CharacterDataDetail>(*m_base);
        broken->maxLevel = m_result->maxLevel;
        broken->levelLimitBreakStep = m_result->levelLimitBreakStep;
        add({.kind = Kind::LevelLimitBreak,
             .rises = {{.before = before, .after = after}},
             .state = std::move(broken)});
        constexpr int kSecondPencil = 2;
        const auto recipe =
            MstEffectPencilRecipeModel::getRecipeModel(m_base->characterId, kSecondPencil);
        if (recipe && m_base->effectPencilStep < kSecondPencil) {
            const int oldPrice = getPencilPrice(recipe->requiredItemCount, before);
            const int newPrice = getPencilPrice(recipe->requiredItemCount, after);
            // A recipe that was free before can't get cheaper: both prices are 0 then, and the
            // step is left out.
            if (newPrice < oldPrice) {
                add({.kind = Kind::PencilPrice,
                     .rises = {{.before = oldPrice, .after = newPrice}}});
            }
        }
        add({.kind = Kind::LimitBreakDetails, .state = m_result});
    }

    // The skill is held at its old level here, so that addSkill() can raise it afterwards without
    // the player having seen it.
    void addRise(const Character& from, const Character& to) {
        add({.kind = Kind::Levels,
             .from = from,
             .state = withSkillLevel(to, m_base->abilityLevel)});
    }

    void addLevels() {
        const auto& states = m_context.result.characters;
        // A single state means that there is nothing to go to. With more, one step leads from the
        // first straight to the last.
        if (states.size() > 1) {
            addRise(states.front(), states.back());
        }
        const auto& bonus = m_context.result.bonusCharacters;
        if (!bonus.empty()) {
            add(Kind::SameCharacter);
        }
        // The bonus states form a chain: the first starts where the usual growth ended, each later
        // one where the bonus before it did.
        Character last = states.back();
        for (const Character& state : bonus) {
            addRise(last, state);
            last = state;
        }
    }

    void addPotentialSkills() {
        std::vector<ResultStep::Rise> rises;
        const auto& finalForm = m_context.selection.getFinalForm();
        for (size_t slot = 0; slot < m_base->potentialSkills.size(); ++slot) {
            int id = m_base->potentialSkills[slot].id;
            // A skill that the base hasn't got yet is named by the final form, slot by slot. The
            // result and the final form must have as many slots as the base.
            if (id <= 0 && finalForm) {
                id = finalForm->potentialSkills[slot].id;
            }
            const int group = id > 0 ? MstPotentialSkillModel::getPotentialSkillGroupId(id) : -1;
            if (group != -1) {
                // The rises of all slots go into one step, each marked with the group of its
                // skill: slots that go from 1 to 3 and from 0 to 1 give three rises.
                std::ranges::copy(
                    getEach(m_base->potentialSkills[slot].level,
                            m_result->potentialSkills[slot].level,
                            MstPotentialSkillModel::getPotentialSkillMaxLevel(id), group),
                    std::back_inserter(rises));
            }
        }
        if (!rises.empty()) {
            add({.kind = Kind::PotentialSkill, .rises = std::move(rises)});
        }
    }

    void addSupportSkill() {
        const auto levelOf = [](const Character& character) {
            return character->supportSkills.empty() ? 0 : character->supportSkills.front().level;
        };
        const auto& finalForm = m_context.selection.getFinalForm();
        const int after = levelOf(m_result);
        int before = levelOf(m_base);
        if (before >= after) {
            return;
        }
        // The step for the new skill stands for the way from 0 to 1, so counting goes on from 1: a
        // result of 3 adds the rises 1 to 2 and 2 to 3, a result of 1 adds none. A locked skill
        // isn't new and is counted from 0.
        if (before < 1 && !m_base->lockedSupportSkill) {
            add(Kind::NewSupportSkill);
            before = 1;
        }
        const auto& skills = finalForm && finalForm->hasSupportSkill() ? finalForm->supportSkills
                                                                       : m_result->supportSkills;
        auto rises = skills.empty()
                         ? std::vector<ResultStep::Rise>()
                         : getEach(before, after, getSupportSkillMaxLevel(skills.front().id));
        if (!rises.empty()) {
            add({.kind = Kind::SupportSkill, .rises = std::move(rises)});
        }
    }

    void addGuide() {
        const auto addGuideTo = [this](GrowthGuide guide) {
            add({.kind = Kind::Guide, .guide = guide});
        };
        // A guide appears only when this power-up has crossed the required level, not each time he
        // is above it. There is one at most, and evolution goes before the limit break.
        if (!isReachLevelRequireEvolution(*m_base) && isReachLevelRequireEvolution(*m_result) &&
            canEvolution(m_result->characterId, MstEvolutionModel::EVOLUTION_TYPE_NOMAL)) {
            addGuideTo(GrowthGuide::Evolution);
        } else if (!isOverLimitBreakRequiredLevel(*m_base) &&
                   isOverLimitBreakRequiredLevel(*m_result)) {
            addGuideTo(GrowthGuide::LimitBreak);
        }
    }

    const ReinforceContext& m_context;
    const CharacterDataDetail& m_stored;
    const Character m_base;
    const Character m_result;
};

}  // namespace

// Each composition takes 5 items off, down to nothing: 50 items cost 40 after 2 compositions, and
// 30 items cost 0 after 7.
int getPencilPrice(int requiredItems, int compositionCount) {
    constexpr int kLessForEach = 5;
    return std::max(requiredItems - kLessForEach * compositionCount, 0);
}

std::deque<ResultStep> getResultSteps(const ReinforceContext& context,
                                      const CharacterDataDetail& stored, bool isInTutorial) {
    Steps steps(context, stored);
    // After a restart the growth isn't shown again; the queue begins with the open choice.
    if (!context.isRestored) {
        steps.addGrowth();
    }
    if (context.status != ReinforceContext::FINISHED) {
        steps.addChoices();
    }
    steps.addEnd(isInTutorial);
    // The queue is a member of a local object, which a plain return would copy.
    return std::move(steps.steps);
}

// Relies on the order of the kinds: those declared before ChooseTeamSkills are skipped, so a new
// kind that shows growth belongs before it. Without a choice it stops at the first step of a later
// kind, and an empty queue stays empty.
void skipToChoice(std::deque<ResultStep>& steps) {
    while (!steps.empty() && steps.front().kind < Kind::ChooseTeamSkills) {
        steps.pop_front();
    }
}
