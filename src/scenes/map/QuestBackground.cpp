/*
 * Makes the dimmed backdrop and the title bar for a chosen quest, both picked by its area.
 */
#include "scenes/map/QuestBackground.h"

#include "battle/data/QuestChoice.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/ColorLayer.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "ui/util/SceneTitle.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

engine::Node* createQuestBackground(const Quest::QuestChoice& choice, int subBgId) {
    constexpr float kDimming = 0.45f;
    engine::Node* const background = engine::Node::create();
    // A voyage takes the common background, so subBgId and the colosseum's scale have no effect on
    // it.
    if (MstAreaModel::isVoyageArea(choice.areaId)) {
        background->addChild(UtilityForScene::createBackGroundSprite());
    } else {
        AreaMapBgSprite* const picture = AreaMapBgSprite::create(choice.areaId, subBgId);
        if (choice.colosseumData.isColosseum) {
            picture->setScale(AreaMapBgSprite::NEAR);
        }
        background->addChild(picture);
    }
    // Added last, so that it is drawn over the picture and dims it.
    background->addChild(UtilityForScene::createBlackBackground(kDimming));
    return background;
}

engine::Node* createQuestTitle(const Quest::QuestChoice& choice, const std::string& text,
                               const TapAction& back) {
    using namespace UtilityForScene;
    // Areas that are not of the map game get the default look.
    return createTitleAndBackButtonMenu(
        text, back, MstAreaModel::isMapGameQuest(choice.areaId) ? title::BLUE : TitleLook());
}
