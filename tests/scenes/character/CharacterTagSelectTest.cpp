/*
 * Checks how tags are chosen, first on the layer alone, with a search narrowing the ribbons, then
 * as a scene that hands the choice to the screen below when the player goes back. Both need the
 * sample resources and a stage, and the tag rows are added before the layer or scene is created.
 */
#include <gtest/gtest.h>

#include "db/master/MstCharacterTag.h"
#include "engine/Director.h"
#include "scenes/character/CharacterTagSelectScene.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupEditBox.h"

namespace {

using TagIds = CharacterTagSelectLayer::TagIds;

TEST(CharacterTagSelect, ChoosesAmongTheTagsThatASearchShows) {
    const MasterDatabases master;
    const SampleResources resources;
    Stage stage;
    addRows<masterdb::MstCharacterTag>(
        "serverId, name, searchWord, category, priority",
        "(1, '大砲の名手', 'タイホウ', 1, 9), (2, 'Gunner', '', 2, 8), (3, 'ガンマン', '', 3, 7)");
    engine::Scene* scene = stage.scene();
    auto* layer = CharacterTagSelectLayer::create({1}, {});
    scene->addChild(layer);
    stage.seconds(1);
    EXPECT_TRUE(stage.picture()->saveToPng(picturePath("character-tags")));

    const std::vector<RZPopupEditBox*> boxes = findAll<RZPopupEditBox>(*layer);
    ASSERT_EQ(boxes.size(), 1);
    const auto tapAll = [&] {
        // "OK", "clear", "all" and the search field's button come before the ribbons.
        for (RZMenuItemSprite* button : findAll<RZMenuItemSprite>(*layer)) {
            // Size, place and state pick out the ribbons that can be tapped; the other buttons are
            // passed over, as activating them would change the whole choice or the search.
            if (button->getContentSize().width == 120 && button->getPositionX() > 100 &&
                button->isEnabled()) {
                button->activate();
            }
        }
    };
    // The choice carries over from case to case, so the order matters. Tag 1 is chosen from the
    // start, the first search adds 2 and the second adds 3. Wide letters find the plain ones, and
    // hiragana finds katakana, as with the third tag.
    const struct {
        const char* searched;
        TagIds selected;
    } cases[] = {
        {"ｇｕｎ", {1, 2}},  // as the phone types it
        {"がん", {1, 2, 3}},
        {"nothing", {1, 2, 3}},
        {"たいほう", {1, 2, 3}},
    };
    for (const auto& [searched, selected] : cases) {
        boxes[0]->setText(searched);
        // The test reports the end of typing itself, which starts the search.
        layer->editBoxReturn(boxes[0]);
        tapAll();
        EXPECT_EQ(layer->getSelectedTagIds(), selected) << searched;
        stage.seconds(0.5f);
    }
    EXPECT_TRUE(stage.picture()->saveToPng(picturePath("character-tags-searched")));
}

struct List : RZNormalScene {};

TEST(CharacterTagSelect, HandsTheChoiceToTheListBelow) {
    const MasterDatabases master;
    const SampleResources resources;
    Stage stage;
    addRows<masterdb::MstCharacterTag>("serverId, name, category, priority",
                                       "(1, '大砲の名手', 1, 9), (2, '剣豪', 2, 8)");
    auto* const list = new List();
    runScreen(list);
    stage.frames();
    // Empty until the choice is handed over, which sets it apart from a choice without tags. The
    // scene's callback writes to it, so it has to outlive the scene.
    std::optional<TagIds> chosen;
    list->pushScene(new CharacterTagSelectScene({1}, [&](const TagIds& tags) { chosen = tags; }));
    stage.seconds(1);
    EXPECT_TRUE(stage.picture()->saveToPng(picturePath("character-tags-scene")));
    stage.tap(207, 344);
    stage.seconds(0.5f);
    // A tap alone tells the list nothing; the back key hands over both tags at once.
    EXPECT_FALSE(chosen);
    engine::Director::instance().keyBackClicked();
    stage.seconds(0.5f);
    EXPECT_EQ(chosen, TagIds({1, 2}));
    EXPECT_EQ(engine::Director::instance().getRunningScene(), list->getParent());
}

}  // namespace
