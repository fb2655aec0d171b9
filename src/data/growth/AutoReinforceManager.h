#pragma once

#include <functional>

#include "data/growth/AutoReinforceExclusions.h"
#include "data/growth/AutoReinforceRules.h"
#include "data/growth/ReinforceManager.h"
#include "db/models/AccountCache.h"

// One power-up that the game proposes.
struct AutoReinforceRecipe {
    AutoReinforceGroup group;
    ReinforceManager::Context context;
    bool isEnabled = true;  // in the plan, or on the list of those that are kept out
    bool isExecuted = false;
    bool isWithinCrell = false;
    int64_t cost = 0;
};

// Proposes power-ups that spend spare relatives of a character, and has the server do one after the
// other. What the player switches off is not proposed again.
class AutoReinforceManager final : private AccountCache {
public:
    using Recipe = std::shared_ptr<AutoReinforceRecipe>;
    using Recipes = std::vector<Recipe>;
    static constexpr size_t GROUPS_MAX = 5;
    static constexpr size_t EXCLUDED_MAX = 99;

    enum class Result { Success, Failed, ImportantNews };

    static AutoReinforceManager& getInstance();

    // ---- the plan; the characters must be in the box ----
    AUTO_REINFORCE_CATEGORY category = CATEGORY_ALL;
    void createAutoReinforceRecipes();
    // In their order, also those that are switched off.
    const Recipes& getRecipes() const { return m_recipes; }
    Recipes getEnabledRecipes() const;
    bool existsAutoReinforceRecipes() const { return !getEnabledRecipes().empty(); }
    bool isAutoReinforceRecipeCountMax() const { return getEnabledRecipes().size() >= GROUPS_MAX; }
    // There was something left when the plan was full.
    bool existsMoreCharacterGroups() const { return m_hasMore; }
    // Asks the server for the characters that are to grow, as they are now, and makes the plan anew
    // with them.
    void syncBaseCharacters(RZHttpAgent& agent, AsyncCallback done);

    // ---- kept out ----
    void createExcludedRecipes();
    const Recipes& getExcludedRecipes() const { return m_excluded; }
    // Only those whom the list shows: who has no group any more is kept out all the same.
    size_t getExcludedRecipeCount() const;
    bool isExcludedRecipeCountMax() const { return getExcludedRecipeCount() >= EXCLUDED_MAX; }
    // Puts a recipe into the plan, or keeps its lineage out from now on. False when the list of
    // those is full.
    bool enableRecipe(const Recipe& recipe, bool isEnabled);

    // ---- costs and warnings ----
    int64_t getTotalCost() const;
    // Marks the recipes that the player's coins pay for, in their order. Only these run.
    void updateWithinCrell();
    int64_t getTotalConsumeCost() const;
    std::vector<ReinforceResult::Character> getConsumeCharacters() const;
    // Those of them that the player may miss.
    std::vector<ReinforceResult::Character> getDisplayAlertCharacters() const;

    // ---- running it: "step" is told of each recipe that is done, and the caller then has the next
    // one started; "end" once ----
    using Callback = std::function<void(Result)>;
    void startAllAutoReinforce(RZHttpAgent& agent, Callback step, Callback end);
    void startNextReinforce(RZHttpAgent& agent);
    // Of the recipe that runs; null between them.
    ReinforceManager::Context getCurrentReinforceContext() const;
    std::vector<ReinforceManager::Context> getAllReinforceContext() const;

    // ---- after an interruption: the plan is what was started, to be shown; none of it runs ----
    static bool isExistAutoReinforceRecoveryData();
    static void clearAutoReinforceBackup();
    void restoreAutoReinforceBackup();

private:
    AutoReinforceManager() = default;
    void empty() override;
    void execute(const Recipe& recipe, RZHttpAgent& agent);
    void finish(const Recipe& recipe, RZHttpAgent& agent);
    void end(Result result);
    void keepStarted() const;

    Recipes m_recipes;
    Recipes m_excluded;
    AutoReinforceExclusions m_exclusions;
    bool m_hasMore = false;

    Recipe m_current;
    size_t m_executed = 0;
    Callback m_step;
    Callback m_end;
};
