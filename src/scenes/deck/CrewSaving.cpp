/*
 * Runs a save through askServer and goes on after a success or a second failure in a row;
 * otherwise it shows the failure and the player stays.
 */
#include "scenes/deck/CrewSaving.h"

#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/RZNormalScene.h"

void CrewSaving::ask(RZNormalScene& screen, const Request& save, std::function<void()> go) {
    const auto saved = [this, &screen, go = std::move(go)](ASYNC_RESULT result) {
        const bool isSaved = result == ASYNC_RESULT_SUCCESS;
        // The exchange comes first so that each result is stored: failure, failure gives stay, go;
        // a success clears the flag again.
        if (std::exchange(m_hasFailed, !isSaved) || isSaved) {
            go();
        } else {
            readNewsFirst(screen, result);
        }
    };
    askServer(&screen, save, saved);
}
