/*
 * Feeds five quests with different conditions to the popup of an event, first to its static check
 * for a notice and then to the popup itself on a stage. The condition rows are put into the master
 * databases first, because the check depends on them by quest id. A tap on a quest's button comes
 * back through the showQuest callback.
 */
#include "scenes/map/EventOpenSelectInfoPopup.h"

#include <gmock/gmock.h>

#include "data/character/CharacterDataLite.h"
#include "db/master/MstQuestCondition.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/StageTest.h"

namespace {

using Popup = EventOpenSelectInfoPopup;

using EventOpenSelectInfoPopupTest = StageTest;

TEST_F(EventOpenSelectInfoPopupTest, ShowsTheQuestsOfAnEvent) {
    const MasterDatabases master;
    addRows<masterdb3::MstQuestCondition>("questId, conditionType, effectsJson",
                                          "(2, 9, '{}'), (3, 16, '{\"force_gameover\":1}'),"
                                          "(4, 16, '{\"force_gameover\":1}'), (4, 9, '{}'),"
                                          "(5, 23, '{}')");
    std::vector<QuestInfo> quests(5);
    for (int i = 0; i < 5; ++i) {
        quests[i].questId = i + 1;
        quests[i].questTitle = "嵐の海";
        quests[i].battleNum = 5;
        quests[i].stamina = 10;
        quests[i].difficulty = 7 * i;
        quests[i].canReceiveJewel = i == 1;
        quests[i].isNew = i == 2;
        quests[i].conditionSlideText = "コスト30以下";
    }
    quests[0].clearCount = 1;
    std::vector<bool> notices;
    for (const QuestInfo& quest : quests) {
        notices.push_back(Popup::isNeedDisplayQuestConditionAtention(quest));
    }
    // Quest 1 has no condition and quest 3 only the forced game over of type 16, so neither needs
    // a notice. Quest 4 has that one too, but its type 9 still counts.
    EXPECT_THAT(notices, testing::ElementsAre(false, true, false, true, true));

    EventOpenInfo event;
    CharacterDataLite character;
    character.characterId = 1;
    character.name = "若き船長アン";
    event.character = std::make_shared<CharacterDataLite>(character);
    // Ids begin at 1, so 0 means that nothing has been tapped yet.
    int shown = 0;
    Popup* popup =
        Popup::create(event, quests,
                      {.open = [] {}, .showQuest = [&](const QuestInfo& q) { shown = q.questId; }});
    scene->addChild(popup);
    stage.seconds(1.5f);
    lookTidy("event-open");
    // The whole list is searched for the button: its place is the picture's business.
    for (int y = 400; y > 60 && !shown; y -= 10) {
        stage.tap(257, static_cast<float>(y));
        stage.seconds(0.1f);
    }
    EXPECT_EQ(shown, 1);
}

}  // namespace
