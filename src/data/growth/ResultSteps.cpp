#include "data/growth/ResultSteps.h"

#include <algorithm>

#include "data/character/Evolution.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"

using Character = ReinforceResult::Character;
using Kind = ResultStep::Kind;

namespace {

class Steps {
public:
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
        addEach(Kind::Skill, m_base->abilityLevel, m_result->abilityLevel, m_base->abilityMaxLevel);
        addSupportSkill();
        if (m_context.luckBefore < m_context.luckAfter) {
            add({.kind = Kind::Luck, .before = m_context.luckBefore, .after = m_context.luckAfter});
        }
        if (m_context.result.plusCharacter) {
            add({.kind = Kind::Plus,
                 .from = m_context.result.bonusCharacters.empty()
                             ? m_context.result.characters.back()
                             : m_context.result.bonusCharacters.back(),
                 .state = m_result});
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

    // Replies can name any level.
    void addEach(Kind kind, int before, int after, int most, int id = 0) {
        for (int level = before; level < std::min(after, most); ++level) {
            add({.kind = kind, .before = level, .after = level + 1, .most = most, .id = id});
        }
    }

    void addLevelLimitBreak() {
        const int before = m_base->levelLimitBreakCompositionCount;
        const int after = m_result->levelLimitBreakCompositionCount;
        if (!m_result->levelLimitBreakEnabled || after <= before) {
            return;
        }
        add({.kind = Kind::LevelLimitBreak, .before = before, .after = after, .state = m_result});
        constexpr int kSecondPencil = 2;
        const auto recipe =
            MstEffectPencilRecipeModel::getRecipeModel(m_base->characterId, kSecondPencil);
        if (recipe && m_base->effectPencilStep < kSecondPencil) {
            const int oldPrice = getPencilPrice(recipe->requiredItemCount, before);
            const int newPrice = getPencilPrice(recipe->requiredItemCount, after);
            if (newPrice < oldPrice) {
                add({.kind = Kind::PencilPrice, .before = oldPrice, .after = newPrice});
            }
        }
        add({.kind = Kind::LimitBreakDetails, .state = m_result});
    }

    void addRise(const Character& from, const Character& to) {
        add({.kind = Kind::Levels,
             .before = from->level,
             .after = to->level,
             .from = from,
             .state = to});
    }

    void addLevels() {
        const auto& states = m_context.result.characters;
        if (states.size() > 1) {
            addRise(states.front(), states.back());
        }
        const auto& bonus = m_context.result.bonusCharacters;
        if (!bonus.empty()) {
            add(Kind::SameCharacter);
        }
        Character last = states.back();
        for (const Character& state : bonus) {
            addRise(last, state);
            last = state;
        }
    }

    void addPotentialSkills() {
        const auto& finalForm = m_context.selection.getFinalForm();
        for (size_t slot = 0; slot < m_base->potentialSkills.size(); ++slot) {
            int id = m_base->potentialSkills[slot].id;
            if (id <= 0 && finalForm) {
                id = finalForm->potentialSkills[slot].id;
            }
            const int group = id > 0 ? MstPotentialSkillModel::getPotentialSkillGroupId(id) : -1;
            if (group != -1) {
                addEach(Kind::PotentialSkill, m_base->potentialSkills[slot].level,
                        m_result->potentialSkills[slot].level,
                        MstPotentialSkillModel::getPotentialSkillMaxLevel(id), group);
            }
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
        if (before < 1 && !m_base->lockedSupportSkill) {
            add(Kind::NewSupportSkill);
            before = 1;
        }
        const auto& skills = finalForm && finalForm->hasSupportSkill() ? finalForm->supportSkills
                                                                       : m_result->supportSkills;
        if (!skills.empty()) {
            addEach(Kind::SupportSkill, before, after, getSupportSkillMaxLevel(skills.front().id));
        }
    }

    void addGuide() {
        const auto addGuideTo = [this](GrowthGuide guide) {
            add({.kind = Kind::Guide, .id = static_cast<int>(guide)});
        };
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

int getPencilPrice(int requiredItems, int compositionCount) {
    constexpr int kLessForEach = 5;
    return std::max(requiredItems - kLessForEach * compositionCount, 0);
}

std::deque<ResultStep> getResultSteps(const ReinforceContext& context,
                                      const CharacterDataDetail& stored, bool isInTutorial) {
    Steps steps(context, stored);
    if (!context.isRestored) {
        steps.addGrowth();
    }
    if (context.status != ReinforceContext::FINISHED) {
        steps.addChoices();
    }
    steps.addEnd(isInTutorial);
    return std::move(steps.steps);
}

void skipToChoice(std::deque<ResultStep>& steps) {
    while (!steps.empty() && steps.front().kind < Kind::ChooseTeamSkills) {
        steps.pop_front();
    }
}
