#include "scenes/ranking/ScreenPieces.h"

#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

constexpr int kButtonDepth = 3;

}  // namespace

Ranking::Picture ScreenPieces::pictureOf(const rzlayout::Layout& layout) {
    return {layout.getFilename(), layout.getCenterPoint()};
}

Ranking::Picture ScreenPieces::frameOf(const rzlayout::Layout& layout) {
    return {layout.getFilename(), layout.getCenterPoint(), layout.getRect().size()};
}

void ScreenPieces::addGround(RZNormalScene& screen, const std::string& background, float darkness) {
    engine::Layer* const base = screen.getBaseLayer();
    if (!background.empty() && UtilityForFile::isExistFile(background)) {
        addPicture(base, {background, {160, 240}});
    }
    if (darkness > 0) {
        base->addChild(UtilityForScene::createBlackBackground(darkness));
    }
}

void ScreenPieces::addPicture(engine::Node* parent, const Ranking::Picture& picture, int depth) {
    if (picture.size.width > 0) {
        if (engine::NineSlice* frame = engine::NineSlice::create(picture.file)) {
            frame->setContentSize(picture.size);
            frame->setPosition(picture.place);
            parent->addChild(frame, depth);
        }
        return;
    }
    engine::Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(picture.file);
    sprite->setPosition(picture.place);
    parent->addChild(sprite, depth);
}

void ScreenPieces::addButton(RZNormalScene& screen, engine::Node* parent,
                             const Ranking::Picture& picture, const std::function<void()>& tapped) {
    if (RZMenuItemSprite* button = RZMenuItemSprite::createWithFileName(picture.file)) {
        button->enableTapAnimation();
        button->setPosition(picture.place);
        button->setCallback([&screen, tapped] {
            if (!screen.isBusy()) {
                SoundManager::playTapSE();
                tapped();
            }
        });
        parent->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST),
                         kButtonDepth);
    }
}

void ScreenPieces::addTab(RZNormalScene& screen, engine::Node* parent, const TabLook& look,
                          bool isChosen, const std::function<void()>& tapped) {
    if (!isChosen) {
        addButton(screen, parent, {look.other, look.chosen.place}, tapped);
        return;
    }
    addPicture(parent, look.chosen);
    if (!look.cursor.empty()) {
        addPicture(parent, {look.cursor, look.chosen.place + look.cursorPlace});
    }
}

UtilityForScene::TitleLook ScreenPieces::titleBeside(const Ranking::Help& help) {
    return help.pages.empty()
               ? UtilityForScene::TitleLook()
               : UtilityForScene::TitleLook{.text = UtilityForScene::title::HELP_SLIDE};
}

void ScreenPieces::addHelp(RZNormalScene& screen, const Ranking::Help& help) {
    if (help.pages.empty()) {
        return;
    }
    const auto show = [&screen, pages = help.pages](bool isFirst) {
        const auto close = screen.popups().closing();
        screen.popups().show(RZHelpPopup::create({.pages = pages,
                                                  .isOkLocked = isFirst,
                                                  .touchPriority = ScreenPopups::BUTTON_PRIORITY},
                                                 close),
                             close);
    };
    engine::Layer* const button = engine::Layer::create();
    addButton(screen, button, pictureOf(rzlayout::mapgame_ranking::RANKING_HELP_BUTTON),
              [show] { show(false); });
    screen.addLayerAboveSceneTitle(button);
    if (help.isDue && help.isDue()) {
        show(true);
    }
}

void ScreenPieces::goBack(RZNormalScene& screen, const std::function<RZSceneBase*()>& create) {
    if (engine::Director::instance().getSceneCount() > 1) {
        screen.popScene();
    } else if (RZSceneBase* next = create ? create() : nullptr) {
        screen.replaceScene(next);
    } else {
        screen.goHome();
    }
}
