/*
 * Turns an answer of important news into a visit to the news screen, which is handed the callback
 * to go on with.
 */
#include "ui/scene/NewsFirst.h"

#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

bool readNewsFirst(RZNormalScene& screen, ASYNC_RESULT result, const FastDelegate0& goOn) {
    RZSceneBase* const news =
        result == ASYNC_RESULT_IMPORTANT_NEWS ? ScreenEntries::importantNews.create(goOn) : nullptr;
    return news && screen.pushScene(news);
}

void goHomeAfter(RZNormalScene& screen, ASYNC_RESULT result) {
    // With news on the screen, goHome is left to the callback.
    if (!readNewsFirst(screen, result, {&screen, &RZNormalScene::goHome})) {
        screen.goHome();
    }
}
