/*
 * Builds a plan of up to five enabled power-ups, marks those that the player's coins pay for, and
 * runs them on the server. A recipe goes through start, execute and finish; then the step callback
 * is told, and the caller asks for the next one. updateWithinCrell must come before the run, as
 * recipes without its mark are passed over. The plan and the list of those kept out hold separate
 * recipe objects, matched by lineage. The ids of started base characters are stored, so that the
 * plan can be shown after an interruption.
 */
#include "data/growth/AutoReinforceManager.h"

#include <numeric>
#include <set>

#include "data/InterruptedWork.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/user/UserDataManager.h"

using Manager = AutoReinforceManager;
using Character = ReinforceResult::Character;

namespace {

constexpr InterruptedWork<std::vector<uint64_t>> kAutoBackup(
    RecoverModel::AUTO_CHARACTER_REINFORCE);

Manager::Recipe createRecipe(AutoReinforceGroup group, bool isEnabled) {
    auto recipe = std::make_shared<AutoReinforceRecipe>();
    recipe->context = std::make_shared<ReinforceContext>();
    recipe->context->kind = REINFORCE_AUTOMATIC;
    auto& selection = recipe->context->selection;
    selection.materialLimit = AutoReinforceGroup::MATERIALS_MAX;
    selection.addBaseCharacter(group.base->createFullCharacterData());
    for (const auto& material : group.materials) {
        selection.addCharacter(material->createFullCharacterData(), 1);
    }
    // Asked for only now, when the base and all materials are in the selection.
    recipe->cost = selection.getNeedCrellin();
    recipe->isEnabled = isEnabled;
    // Moved last, because the steps above still read the base and the materials.
    recipe->group = std::move(group);
    return recipe;
}

// Whether the character is worth more than a mere material.
bool isPrecious(const CharacterDataLite& character) {
    // Level 1 is not training, and a level without a skill id doesn't count.
    const auto isTrained = [](int64_t skillId, int level) { return skillId > 0 && level > 1; };
    return character.isChoVantraCategory || character.getTotalPlus() > 0 ||
           !character.optionSkills.empty() || character.limitBreakSequence > 0 ||
           isTrained(character.piratesPassiveSkillId, character.piratesPassiveSkillLevel) ||
           isTrained(character.piratesActiveSkillId, character.piratesActiveSkillLevel) ||
           isTrained(character.piratesGpAbilityId, character.piratesGpAbilityLevel);
}

// Asks for one character after the other.
void syncInTurn(const std::shared_ptr<std::vector<uint64_t>>& ids, RZHttpAgent& agent,
                const AsyncCallback& done) {
    while (!ids->empty() && CharacterBox::isSync(ids->back())) {
        ids->pop_back();
    }
    // If none needs a request, done is called at once, before the caller's own call returns.
    if (ids->empty()) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    const uint64_t id = ids->back();
    ids->pop_back();
    CharacterDataManager::syncUserCharacterDataOne(
        id, agent, [ids, done](RZHttpAgent& same, ASYNC_RESULT result) {
            // The list is shared by the whole chain and shrinks with each request. The first
            // failure ends the chain and hands its result to done.
            result == ASYNC_RESULT_SUCCESS ? syncInTurn(ids, same, done) : done(same, result);
        });
}

}  // namespace

Manager& Manager::getInstance() {
    static AutoReinforceManager manager;
    return manager;
}

void Manager::empty() {
    m_recipes.clear();
    m_excluded.clear();
    m_exclusions = {};
    m_hasMore = false;
    m_current = nullptr;
    // The callbacks are dropped without being called, so a reply that comes in later finds nobody
    // to tell.
    m_step = m_end = nullptr;
}

// ---- the plan ----

void Manager::createAutoReinforceRecipes() {
    m_exclusions = AutoReinforceExclusions::load();
    m_recipes.clear();
    m_hasMore = false;
    Recipes off;
    // Goes on when the plan is full, because later groups may still be kept out and have to be
    // listed. Of seven groups with one kept out, five are enabled, one only sets m_hasMore, and
    // the last is added switched off.
    for (AutoReinforceGroup& group : findAutoReinforceGroups(category, CharacterBox::all())) {
        if (m_exclusions.contains(group.lineage)) {
            off.push_back(createRecipe(std::move(group), false));
        } else if (m_recipes.size() < GROUPS_MAX) {
            m_recipes.push_back(createRecipe(std::move(group), true));
        } else {
            m_hasMore = true;
        }
    }
    // Those switched off come after the enabled ones and take none of the five places.
    m_recipes.insert(m_recipes.end(), off.begin(), off.end());
}

Manager::Recipes Manager::getEnabledRecipes() const {
    Recipes enabled;
    std::ranges::copy_if(m_recipes, std::back_inserter(enabled),
                         [](const Recipe& recipe) { return recipe->isEnabled; });
    return enabled;
}

void Manager::syncBaseCharacters(RZHttpAgent& agent, AsyncCallback done) {
    const auto ids = std::make_shared<std::vector<uint64_t>>();
    for (const Recipe& recipe : getEnabledRecipes()) {
        // Put in front because syncInTurn takes from the back: recipes A, B, C become C, B, A, and
        // A is asked for first.
        ids->insert(ids->begin(), recipe->group.base->userCharacterId);
    }
    syncInTurn(ids, agent, [this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // Done after a failure, too. Recipes that a caller got before this are no longer the ones
        // in the plan.
        createAutoReinforceRecipes();
        createExcludedRecipes();
        done(same, result);
    });
}

// ---- kept out ----

void Manager::createExcludedRecipes() {
    m_exclusions = AutoReinforceExclusions::load();
    m_excluded.clear();
    // A plan for some characters can have groups that one for all lacks.
    std::set<int> found;
    for (const auto part : {CATEGORY_ALL, CATEGORY_ONLY_CHOVANTRA, CATEGORY_EXCLUDE_CHOVANTRA}) {
        for (AutoReinforceGroup& group : findAutoReinforceGroups(part, CharacterBox::all())) {
            // The insertion into found lets a lineage in once, with the group of the first
            // category that has it.
            if (m_exclusions.contains(group.lineage) && found.insert(group.lineage).second) {
                m_excluded.push_back(createRecipe(std::move(group), true));
            }
        }
    }
    // The latest exclusion comes first; equal times keep the order in which the groups were found.
    std::ranges::stable_sort(m_excluded, std::greater(), [this](const Recipe& recipe) {
        return m_exclusions.getTime(recipe->group.lineage);
    });
}

size_t Manager::getExcludedRecipeCount() const {
    return static_cast<size_t>(
        std::ranges::count_if(m_excluded, [](const Recipe& recipe) { return recipe->isEnabled; }));
}

bool Manager::enableRecipe(const Recipe& recipe, bool isEnabled) {
    const int lineage = recipe->group.lineage;
    // The store is changed before the lists, so a failure returns with both lists as they were. A
    // lineage already kept out needs neither a free place nor a new entry.
    if (!isEnabled && !m_exclusions.contains(lineage) &&
        (isExcludedRecipeCountMax() || !m_exclusions.add(lineage))) {
        return false;
    }
    if (isEnabled && m_exclusions.contains(lineage) && !m_exclusions.remove(lineage)) {
        return false;
    }
    const auto isRelated = [lineage](const Recipe& other) {
        return other->group.lineage == lineage;
    };
    // Looked up by lineage and not by pointer, since the recipe given may come from either list.
    const auto inPlan = std::ranges::find_if(m_recipes, isRelated);
    if (inPlan != m_recipes.end()) {
        // Who is let in again while the plan is full waits for the next one.
        (*inPlan)->isEnabled =
            isEnabled && ((*inPlan)->isEnabled || !isAutoReinforceRecipeCountMax());
    }
    const auto kept = std::ranges::find_if(m_excluded, isRelated);
    if (kept != m_excluded.end()) {
        (*kept)->isEnabled = !isEnabled;
    } else if (!isEnabled) {
        // In front, where the newest belongs by the order of createExcludedRecipes. It is a recipe
        // of its own, because isEnabled means the opposite here.
        m_excluded.insert(m_excluded.begin(), createRecipe(recipe->group, true));
    }
    return true;
}

// ---- costs and warnings ----

int64_t Manager::getTotalCost() const {
    const Recipes enabled = getEnabledRecipes();
    return std::accumulate(enabled.begin(), enabled.end(), int64_t{0},
                           [](int64_t sum, const Recipe& recipe) { return sum + recipe->cost; });
}

void Manager::updateWithinCrell() {
    int64_t left = UserDataManager::getInstance().createUserData().getCoin();
    for (const Recipe& recipe : getEnabledRecipes()) {
        // The cost is taken off even when it can't be paid, so nothing after the first gap runs.
        // With 100 coins and costs of 60, 50 and 30, only the first is marked, though the third
        // would fit into the remaining 40.
        left -= recipe->cost;
        recipe->isWithinCrell = left >= 0;
    }
}

int64_t Manager::getTotalConsumeCost() const {
    int64_t sum = 0;
    for (const Recipe& recipe : getEnabledRecipes()) {
        // Without an earlier updateWithinCrell no recipe is marked, and the sum is 0.
        sum += recipe->isWithinCrell ? recipe->cost : 0;
    }
    return sum;
}

std::vector<Character> Manager::getConsumeCharacters() const {
    std::vector<Character> characters;
    for (const Recipe& recipe : getEnabledRecipes()) {
        if (recipe->isWithinCrell) {
            const auto materials = recipe->context->selection.getMaterials();
            characters.insert(characters.end(), materials.begin(), materials.end());
        }
    }
    return characters;
}

std::vector<Character> Manager::getDisplayAlertCharacters() const {
    std::vector<Character> characters = getConsumeCharacters();
    // Works on the copy that getConsumeCharacters returned; the selections keep their materials.
    std::erase_if(characters, [](const Character& character) { return !isPrecious(*character); });
    return characters;
}

// ---- running it ----

void Manager::startAllAutoReinforce(RZHttpAgent& agent, Callback step, Callback end) {
    m_step = std::move(step);
    m_end = std::move(end);
    m_executed = 0;
    startNextReinforce(agent);
}

void Manager::startNextReinforce(RZHttpAgent& agent) {
    const auto isNext = [](const Recipe& recipe) {
        return recipe->isEnabled && recipe->isWithinCrell && !recipe->isExecuted;
    };
    // Searches from the front each time, so the recipes run in the order of the plan, and
    // isExecuted is what moves the search on.
    const auto next = std::ranges::find_if(m_recipes, isNext);
    if (next == m_recipes.end() || m_executed == GROUPS_MAX) {
        // The run is complete, so there is nothing left to recover. The stored ids go before the
        // caller hears of the end.
        clearAutoReinforceBackup();
        end(Result::Success);
        return;
    }
    m_current = *next;
    ReinforceManager::reinforceStart(
        m_current->context, agent,
        [this, recipe = m_current](RZHttpAgent& same, ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                // Stored before the execution is asked for, so the base's id is already kept if
                // the application stops during it.
                keepStarted();
                execute(recipe, same);
            } else {
                // Important news is told apart only here; in the two later stages anything but
                // success counts as failed.
                end(result == ASYNC_RESULT_IMPORTANT_NEWS ? Result::ImportantNews : Result::Failed);
            }
        });
}

void Manager::execute(const Recipe& recipe, RZHttpAgent& agent) {
    ReinforceManager::reinforceExecute(
        recipe->context, agent, [this, recipe](RZHttpAgent& same, ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? finish(recipe, same) : end(Result::Failed);
        });
}

void Manager::finish(const Recipe& recipe, RZHttpAgent& agent) {
    ReinforceManager::reinforceFinish(recipe->context, agent,
                                      [this, recipe](RZHttpAgent&, ASYNC_RESULT result) {
                                          if (result != ASYNC_RESULT_SUCCESS) {
                                              end(Result::Failed);
                                              return;
                                          }
                                          // Set before the step callback, which may start the next
                                          // recipe at once and would otherwise find this one
                                          // again.
                                          recipe->isExecuted = true;
                                          ++m_executed;
                                          // Called through a copy: the callback may start the next
                                          // recipe, and if that ends the run, m_step is cleared
                                          // while the function is still running.
                                          if (const Callback step = m_step) {
                                              step(Result::Success);
                                          }
                                      });
}

void Manager::end(Result result) {
    m_current = nullptr;
    m_step = nullptr;
    // Taken out before the call, so it can't be called twice, and a run started from within the
    // callback keeps its own m_end. The stored ids are not touched here; after a failure they
    // remain.
    if (const Callback end = std::exchange(m_end, nullptr)) {
        end(result);
    }
}

ReinforceManager::Context Manager::getCurrentReinforceContext() const {
    return m_current ? m_current->context : nullptr;
}

std::vector<ReinforceManager::Context> Manager::getAllReinforceContext() const {
    std::vector<ReinforceManager::Context> contexts;
    for (const Recipe& recipe : m_recipes) {
        if (recipe->isExecuted) {
            contexts.push_back(recipe->context);
        }
    }
    return contexts;
}

// ---- after an interruption ----

void Manager::keepStarted() const {
    std::vector<uint64_t> bases;
    for (const Recipe& recipe : m_recipes) {
        // Lists whatever has a transaction at this moment, not only the current recipe, as the
        // list is put together anew each time.
        if (recipe->context->transactionId != ReinforceContext::NO_TRANSACTION) {
            bases.push_back(recipe->group.base->userCharacterId);
        }
    }
    kAutoBackup.keep(bases);
}

bool Manager::isExistAutoReinforceRecoveryData() {
    return kAutoBackup.exists();
}

void Manager::clearAutoReinforceBackup() {
    kAutoBackup.clear();
}

void Manager::restoreAutoReinforceBackup() {
    m_recipes.clear();
    m_excluded.clear();
    const auto bases = kAutoBackup.load();
    // Without a stored list the loop has nothing to do, and the plan stays empty.
    for (const uint64_t id : bases ? *bases : std::vector<uint64_t>()) {
        // A character that can't be created any more is left out.
        if (std::shared_ptr<const CharacterDataLite> base =
                CharacterDataFactory::createHoldLiteCharacter(id)) {
            // Only the base was stored, so this recipe has no materials.
            m_recipes.push_back(createRecipe({.base = base}, true));
            // Makes startNextReinforce pass it over and getAllReinforceContext return it.
            m_recipes.back()->isExecuted = true;
        }
    }
}
