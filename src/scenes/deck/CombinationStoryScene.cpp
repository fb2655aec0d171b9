/*
 * Plays a tutorial story and then replaces itself with the screen it was put before. before()
 * decides by the player's tutorial row whether the story is needed, and finish() reports its end
 * and makes the next screen.
 */
#include "scenes/deck/CombinationStoryScene.h"

#include "db/models/user/TutorialModel.h"
#include "net/http/TellServer.h"
#include "scenes/story/AdvLayer.h"
#include "ui/scene/AskServer.h"

// createNext runs either at once or after the story, so what it captures must still be alive then.
RZSceneBase* CombinationStoryScene::before(std::function<RZSceneBase*()> createNext) {
    return TutorialModel::getRow().isCooperationTutorialEnd
               ? createNext()
               : new CombinationStoryScene(std::move(createNext));
}

void CombinationStoryScene::initAppearance() {
    setBackground();
    AdvLayer* const story = AdvLayer::create("tutorial_quest_combination_script");
    story->setFinishCallback([this] { finish(); });
    getBaseLayer()->addChild(story, 2);
}

// Tells the server; otherwise the story comes again the next time.
void CombinationStoryScene::finish() {
    const auto report = [](RZHttpAgent& agent, AsyncCallback done) {
        tellServer(agent, {.path = "/cooperation_tutorials/finish", .body = ""}, std::move(done));
    };
    askServer(this, report, [this](ASYNC_RESULT result) {
        // The local row is marked only after the server has agreed.
        if (result != ASYNC_RESULT_SUCCESS) {
            popScene();
            return;
        }
        TutorialModel row = TutorialModel::getRow();
        row.isCooperationTutorialEnd = true;
        row.update();
        replaceScene(m_createNext());
    });
}
