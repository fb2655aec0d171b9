#include "scenes/deck/CrewSaving.h"

#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/RZNormalScene.h"

void CrewSaving::ask(RZNormalScene& screen, const Request& save, std::function<void()> go,
                     std::function<void()> stay) {
    const auto saved = [this, &screen, go = std::move(go),
                        stay = std::move(stay)](ASYNC_RESULT result) {
        const bool isSaved = result == ASYNC_RESULT_SUCCESS;
        if (std::exchange(m_hasFailed, !isSaved) || isSaved) {
            go();
            return;
        }
        if (stay) {
            stay();
        }
        readNewsFirst(screen, result);
    };
    askServer(&screen, save, saved);
}
