/*
 * Renders panels and pop-ups about a character, most of them through show(), which puts one node
 * on an empty scene, lets it settle and hands it to lookTidy. Some tests also check a value that a
 * picture would not prove, such as the percentage of a gauge or the tag of the tapped child. The
 * fixture's character is shared by the steps of a test, so changes made to it on the way hold for
 * the steps after.
 */
#include <gmock/gmock.h>

#include "data/character/CharacterDataDetail.h"
#include "db/master/MstLevelLimitBreak.h"
#include "engine/Layer.h"
#include "engine/ProgressTimer.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/StageTest.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/FriendLeaderPanel.h"
#include "ui/character/RZCharacterIconSpriteForLogBook.h"
#include "ui/popup/ChildCharacterSelectPopup.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

struct CharacterPanels : StageTest {
    CharacterPanels() {
        character.characterId = 1;
        character.name = "若き船長アン";
        character.subName = "嵐を越えて";
        character.level = 70;
        character.maxLevel = character.baseMaxLevel = 99;
        character.health = 2345;
        character.attackDamage = 1234;
        character.restoration = 321;
        character.healthPlus = 12;
        character.maxOptionSkill = 2;
        // One option skill for two slots, so one slot stays empty.
        character.optionSkills = {{1, 3}};
        character.potentialSkills[0] = {11, 2};
        character.potentialSkills[1] = {12, 0};
        character.levelLimitBreakEnabled = true;
        character.levelLimitBreakStep = 1;
        character.levelLimitBreakCompositionCount = 5;
        // Has to come last: the two children are copies of the character as it is at this point,
        // with all fields above set and no children of their own.
        character.childCharacters = {character, character};
    }
    void show(const std::string& name, engine::Node* node) {
        // Clears the node before, so that each picture holds one panel only.
        scene->removeAllChildren();
        scene->addChild(node);
        stage.seconds(1.5f);  // names slide in
        lookTidy("panel-" + name);
    }

    const MasterDatabases master;
    const PlayerDatabase player;
    CharacterDataDetail character;
};

TEST_F(CharacterPanels, ShowWhoAFriendLends) {
    show("friend", UtilityForFriend::createFriendLeaderCharacterDetailLayer(
                       {"海賊王ボルト", "123-456", character}, true));
    // A stranger has no friend id; the field between name and character is left at its default.
    show("stranger", UtilityForFriend::createFriendLeaderCharacterDetailLayer(
                         {.name = "海賊王ボルト", .character = character}, false));
}

TEST_F(CharacterPanels, ShowHowFarAnIconsCharacterHasCome) {
    // Steps begin at 3 and 7 compositions. The character has 5, so the gauge stands at (5 - 3) /
    // (7 - 3), which is 50 percent.
    addRows<masterdb2::MstLevelLimitBreak>("step, compositionCount, maxLevel, startAt",
                                           "(1, 3, 105, 5), (2, 7, 110, 5)");
    engine::Node* block = UtilityForCharacter::createLevelLimitBreakInfo(character);
    block->setPosition({100, 240});
    const auto& parts = block->getChildren();
    // Looks at direct children only, so the gauge must not be nested deeper in the block.
    const auto gauge = std::ranges::find_if(
        parts, [](const auto& part) { return dynamic_cast<engine::ProgressTimer*>(part.get()); });
    // An ASSERT, because the next line dereferences the iterator.
    ASSERT_NE(gauge, parts.end());
    EXPECT_EQ(static_cast<engine::ProgressTimer*>(gauge->get())->getPercentage(), 50);
    show("limit-break", block);
    engine::Node* luck = UtilityForCharacter::createLuckInfo(character);
    luck->setPosition({100, 240});
    show("luck", luck);
    // Step 2 with 7 compositions is the last row, so there is no next step to measure against, and
    // a block must still come back.
    character.levelLimitBreakStep = 2;
    character.levelLimitBreakCompositionCount = 7;
    EXPECT_TRUE(UtilityForCharacter::createLevelLimitBreakInfo(character)) << "the highest";
    character.levelLimitBreakEnabled = false;
    // Without limit breaks there is no block at all but null.
    EXPECT_FALSE(UtilityForCharacter::createLevelLimitBreakInfo(character));

    character.logbookId = 1234;
    auto* icon = RZCharacterIconSpriteForLogBook::createNormalSizeWithLazyLoad(
        std::make_shared<CharacterDataDetail>(character));
    icon->setPosition({160, 240});
    icon->lazyLoad();
    icon->updateDisplayStyle(DISPLAY_STYLE_DEFAULT);
    show("logbook", icon);
}

TEST_F(CharacterPanels, AskAndWarn) {
    using namespace UtilityForPopup;
    // -1 means that nobody was chosen, as tags of children start at 0. The callbacks hold a
    // reference to this variable.
    int chosen = -1;
    show("forms", createVersusChildCharacterSelectPopup(
                      {.character = character,
                       .marks = {ChildMark::Used, ChildMark::CostOver},
                       .look = [](RZCharacterIconSprite& icon) { icon.recommendMark(); },
                       .chosen = [&](engine::MenuItem* item) { chosen = item->getTag(); }}));
    // The tap falls on the second form, whose tag is 1.
    stage.tap(198, 228);
    stage.seconds(0.5f);
    EXPECT_EQ(chosen, 1);
    // Reset, or the 1 from the pop-up would still stand in the first turn below.
    chosen = -1;
    scene->removeAllChildren();
    // The first tap, at x 28, is the way back and must leave -1. The second, at x 122, picks the
    // first form. The order matters, as chosen is not reset between the turns.
    for (const float x : {28.0f, 122.0f}) {
        // Built anew in each turn, since the layer takes itself off the scene once it is answered.
        engine::Layer* layer = createVersusChildCharacterSelectLayer(
            {.character = character,
             .chosen = [&](engine::MenuItem* item) { chosen = item->getTag(); }});
        scene->addChild(layer);
        stage.seconds(1);
        EXPECT_TRUE(stage.picture()->saveToPng(picturePath("panel-forms-layer")));
        stage.tap(x, x < 100 ? 412 : 252);
        stage.seconds(0.5f);
        EXPECT_EQ(scene->getChildrenCount(), 0) << "it goes with the answer";
        EXPECT_EQ(chosen, x < 100 ? -1 : 0) << "the way back chooses nobody";
    }
    show("members", createMultipleChildCharacterSelectPopup({.character = character}));
    // With no cost exceeded there is nothing to confirm, so the result is null. The next line
    // passes a flag and gets a pop-up.
    EXPECT_FALSE(createZurovezEraroDeckCostOverConfirmPopup(0, {}, {}, -200));
    show("cost", createZurovezEraroDeckCostOverConfirmPopup(DECK_COST_OVER_ALL, {}, {}, -200));
    show("cost-defence", createZurovezEraroDeckCostOverPopup({}, {}, -200));
    show("cost-again", createZurovezEraroDeffenceDeckCostOverPopup({}, -200));
    show("duplicates", createMapGameDeckDuplicationErrorPopup({1, 2, 3}, {}, {}, -200));
}

}  // namespace
