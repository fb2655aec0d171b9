#pragma once

#include <functional>
#include <string>

#include "ui/frame/HeaderType.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/scene/RZScene.h"
#include "ui/util/SceneTitle.h"
#include "ui/util/UtilityForScene.h"

class FadeLayer;
class RZCommonMenu;

// Base of most screens: the screen's own content on a base layer, with a background behind it and
// the title and the information bar before it.
class RZNormalScene : public RZScene<RZNormalScene> {
public:
    bool init() override;
    void initScene() override;

    // Holds the screen's content.
    engine::Layer* getBaseLayer() const { return m_baseLayer; }
    // Layers between the parts of the frame.
    void addLayerAboveBaseLayer(engine::Layer* layer) { addPart(layer, 400); }
    void addLayerAboveInformationBar(engine::Layer* layer) { addPart(layer, 600); }
    void addLayerAboveSceneTitle(engine::Layer* layer) { addPart(layer, 800); }
    void addLayerAboveAllFront(engine::Layer* layer) { addPart(layer, 10001); }

    // The header and the footer with their menus. A second call changes nothing.
    void setCommonMenu(HEADER_TYPE headerType);
    // Null without them.
    RZCommonMenu* getCommonMenu() const { return m_commonMenu; }

    // What lies over the screen and its frame.
    ScreenPopups& popups() { return m_screenPopups; }

    // Figures over the screen can't be tapped while the ship sails.
    virtual bool isUnderWay() const { return false; }

    // The device's back key does what the title's back button does.
    void keyBackClickedForScene() override;

protected:
    // The steps of the screen's own initialisation.
    virtual void initStart() {}
    virtual void initLogic() {}
    virtual void initAppearance() {}
    virtual void initEnd() {}

    // The title's buttons; neither is heard while the title slides.
    virtual void backButtonPressed() {}
    virtual void decideButtonPressed() {}
    void backButtonCallback();
    void decideButtonCallback();

    // ---- the title; a new one takes the place of the old, and may slide in ----
    void setSceneTitle(const std::string& text, bool slidesIn = false,
                       const UtilityForScene::TitleLook& look = {});
    void setSceneTitleWithBackButton(const std::string& text, bool slidesIn = false,
                                     const UtilityForScene::TitleLook& look = {});
    // On the long band, in smaller letters if it needs them.
    void setSceneLongTitleWithBackButton(const std::string& text, bool slidesIn = false);
    void setSceneTitleWithDecideButton(const std::string& text, bool slidesIn = false);
    // Any other, its buttons tied to the callbacks above.
    void setSceneTitle(engine::Node* title, bool slidesIn = false);

    void closeSceneTitle(std::function<void()> then = {});
    void openSceneTitle(std::function<void()> then = {});
    // Slides in a title that stands in its place already.
    void openSlideinSceneTitle(std::function<void()> then = {});

    // ---- the information bar ----
    void setInformationBarText(const std::string& text);
    void setInformationVisible(bool isVisible);
    void closeSceneInformation(std::function<void()> then = {});
    void openSceneInformation(std::function<void()> then = {});

    // ---- the background ----
    engine::Sprite* setBackground(const std::string& fileName = UtilityForScene::BACKGROUND);
    struct DimBackground {
        engine::Sprite* background;
        engine::ColorLayer* dimming;
    };
    DimBackground setDimBackground();

    // Uncovers the screen from black: all of it but its frame, or the content below that depth.
    FadeLayer* startFade(int zOrder = 0);
    // Covers it with black before the change to another.
    void endFade(std::function<void()> then);

private:
    // A child of the screen itself would lie behind the background.
    using RZScene::addChild;

    struct Bar {
        engine::Ref<engine::Node> node;
        engine::Point home;
        bool isSliding = false;
    };

    void addPart(engine::Node* part, int zOrder);
    void replace(Bar& bar, engine::Node* node, int zOrder);
    void slide(Bar& bar, bool isClosing, std::function<void()> then);

    engine::Ref<engine::Layer> m_baseLayer;
    RZCommonMenu* m_commonMenu = nullptr;  // a child
    Bar m_title;
    Bar m_information;
    ScreenPopups m_screenPopups{*this};
};
