#pragma once

#include "data/SessionCheck.h"
#include "data/growth/ReinforceContext.h"

// Has the server power characters up. It starts a transaction, does the work in it, and finishes it
// with what the player chooses after the result. Characters are spent with the second step: if the
// application dies then, the next start brings the choice back.
class ReinforceManager {
public:
    using Context = std::shared_ptr<ReinforceContext>;

    // For the same character once more; null when the player has him no longer.
    static Context reCreateContext(const ReinforceContext& old);

    static void reinforceStart(const Context& context, RZHttpAgent& agent, AsyncCallback done);
    // Which way it goes depends on the kind. ASYNC_RESULT_UNEXPECTED means that nobody knows
    // whether the characters are spent; reinforceRecovery() tells.
    static void reinforceExecute(const Context& context, RZHttpAgent& agent, AsyncCallback done);
    static void reinforceExecuteForTutorial(const Context& context, RZHttpAgent& agent,
                                            AsyncCallback done);
    // What fails here leads to the title, and the next start asks for the choice again; unless the
    // server has no such choice.
    static void reinforceFinish(const Context& context, RZHttpAgent& agent, AsyncCallback done);

    // ---- after an interruption ----
    static bool isExistBackupData();
    static void clearBackup();
    // Null when the record is damaged.
    static Context restoreContext();
    // Fills a restored context. What is gone is cleared; while nobody knows, it is kept.
    static void reinforceRecovery(const Context& context, RZHttpAgent& agent, SessionCallback done);
    // The one that was filled last, for the screen that goes on with it. Null without one.
    static const Context& getRestored();
};
