/*
 * Runs a Dock, a scene with title, back button and information bar, and checks it by touch, by key
 * and by the colour of single pixels. Dock makes the title and fade methods of its base public and
 * notes each way back in events. The fixture shows it before each test; tests then start a slide
 * or fade, let the stage run for part or all of it, and compare. Points are chosen by hand: (100,
 * 425) lies on the title, (28, 412) on the back button.
 */
#include "ui/scene/RZNormalScene.h"

#include <gmock/gmock.h>

#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "tests/kit/Tidiness.h"
#include "ui/popup/RZCommunicationLayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Dock : public RZNormalScene {
public:
    using RZNormalScene::closeSceneTitle;
    using RZNormalScene::endFade;
    using RZNormalScene::openSceneTitle;
    using RZNormalScene::openSlideinSceneTitle;
    using RZNormalScene::setInformationBarText;
    using RZNormalScene::setSceneLongTitleWithBackButton;
    using RZNormalScene::setSceneTitleWithBackButton;
    using RZNormalScene::startFade;

    void initStart() override {
        engine::Sprite* const label = engine::Sprite::create("common_news_label.png");
        label->setPosition({160, 240});
        getBaseLayer()->addChild(label);
    }
    void initAppearance() override {
        setDimBackground();
        setInformationBarText("強化するキャラを選んでください");
        setSceneTitleWithBackButton("海賊船ドック");
    }
    // The key tests below need this; it is set in the last of the three init steps.
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override { events.emplace_back("back"); }

    std::vector<std::string> events;
};

struct NormalScene : testing::Test {
    NormalScene() {
        runScreen(dock);
        stage.frames();
    }

    void tapBack() {
        stage.tap(28, 412);
        // A quick tap acts a moment later.
        stage.seconds(0.3f);
    }

    // The order of these members matters: resources and stage have to exist before the Dock is
    // made, and the constructor body then puts it on the stage.
    const SampleResources resources;
    Stage stage;
    Dock* const dock = new Dock();
};

TEST_F(NormalScene, HasItsTitleAndInformationAroundItsContent) {
    EXPECT_THAT(untidyTexts(dock), IsEmpty());
    EXPECT_TRUE(stage.picture()->saveToPng(picturePath("normal-scene")));
    // Title and bar are set a second time below. The same number of children shows that the new
    // ones replace the old instead of piling up.
    const size_t parts = dock->getChildrenCount();
    dock->setSceneLongTitleWithBackButton("海賊同盟のドック");
    dock->setInformationBarText("出航!");
    EXPECT_EQ(dock->getChildrenCount(), parts);
    // A tap on the title beside the button must do nothing, so the single "back" comes from
    // tapBack.
    stage.tap(150, 410);
    tapBack();
    EXPECT_THAT(dock->events, ElementsAre("back"));
}

TEST_F(NormalScene, GoesBackByTheKeyButNeverWhileItsTitleSlides) {
    const auto pressKey = [] { engine::Director::instance().keyBackClicked(); };
    const auto before = stage.picture();
    dock->closeSceneTitle([this] { dock->events.emplace_back("closed"); });
    // The title is already on its way out, so this second call is ignored together with its
    // callback. The key pressed during the slide is lost as well, and "closed" stands alone.
    dock->closeSceneTitle([this] { dock->events.emplace_back("closed twice"); });
    stage.frames();
    pressKey();
    stage.seconds(0.3f);
    EXPECT_THAT(dock->events, ElementsAre("closed"));
    dock->openSceneTitle();
    stage.seconds(0.3f);
    // One pixel of the title is compared with the picture taken before it left; equal colours mean
    // that it is back in place.
    EXPECT_EQ(colorAt(*stage.picture(), 100, 425), colorAt(*before, 100, 425));
    pressKey();
    pressKey();
    EXPECT_THAT(dock->events, ElementsAre("closed", "back", "back"));
}

// A screen that comes over this one may find it still on its way in.
TEST_F(NormalScene, BringsItsTitleHomeFromWhereverItIs) {
    const auto before = stage.picture();
    const std::function<void()> ways[] = {
        [this] { dock->openSlideinSceneTitle(); },
        [this] { dock->closeSceneTitle([this] { dock->openSceneTitle(); }); },
    };
    for (const auto& comeBack : ways) {
        // Starts the title on its way in. After 0.1 seconds it is still moving, and each way of
        // coming back has to start from there.
        dock->setSceneTitleWithBackButton("海賊船ドック", true);
        stage.seconds(0.1f);
        comeBack();
        stage.seconds(1);
        EXPECT_EQ(colorAt(*stage.picture(), 100, 425), colorAt(*before, 100, 425));
        // The picture alone wouldn't show whether the button can be pressed again at its old
        // place. Each round adds one "back".
        tapBack();
    }
    EXPECT_THAT(dock->events, ElementsAre("back", "back"));
}

// Or a second press would leave twice.
TEST_F(NormalScene, HearsNothingWhileItFadesAway) {
    dock->endFade([this] { dock->events.emplace_back("gone"); });
    stage.frames();
    // Key and tap are both tried during the fade. tapBack itself lets 0.3 seconds pass, and the
    // fade must outlast them; the half second further down brings it to its end.
    EXPECT_TRUE(dock->isBusy());
    engine::Director::instance().keyBackClicked();
    tapBack();
    EXPECT_THAT(dock->events, IsEmpty());
    stage.seconds(0.5f);
    EXPECT_THAT(dock->events, ElementsAre("gone"));
}

TEST_F(NormalScene, FadesInFromBlackOverItsContent) {
    // The black has to cover content and title for either order. The second round also shows that
    // a fade can be started again on the same scene.
    for (const int zOrder : {0, -1}) {
        engine::Node* const content = dock->getBaseLayer();
        content->removeAllChildren();
        content->addChild(engine::ColorLayer::create({255, 0, 0, 255}));
        dock->startFade(zOrder);
        EXPECT_EQ(colorAt(*stage.picture(), 160, 240), "000000");
        EXPECT_EQ(colorAt(*stage.picture(), 100, 410), "000000") << "its title, too";
        stage.seconds(1);
        EXPECT_EQ(colorAt(*stage.picture(), 160, 240), "ff0000");
    }
}

TEST_F(NormalScene, CarriesTheOverlayOfItsRequests) {
    RZCommunicationLayer* overlay = RZCommunicationLayer::overwrapLayer(dock);
    // The overlay is found again through the scene that carries it. While it lies there it
    // swallows the tap on the back button, and after its removal the same tap works.
    EXPECT_EQ(RZCommunicationLayer::getInstance(dock), overlay);
    tapBack();
    EXPECT_THAT(dock->events, IsEmpty());
    RZCommunicationLayer::unoverwrapLayer(dock);
    tapBack();
    EXPECT_THAT(dock->events, ElementsAre("back"));
}

}  // namespace
