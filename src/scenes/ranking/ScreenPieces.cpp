/*
 * Puts together the parts that ranking and reward screens share, from grounds and tabs to the
 * league bar, the help and the way back. addPicture and addButton do the basic work, and the
 * larger pieces are composed of them. Nothing is kept here between calls: what is created goes
 * into the node tree of the screen or parent passed in. The buttons' callbacks hold the screen by
 * reference, so they must not outlive it.
 */
#include "scenes/ranking/ScreenPieces.h"

#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

Ranking::Picture ScreenPieces::pictureOf(const rzlayout::Layout& layout) {
    return {layout.getFilename(), layout.getCenterPoint()};
}

Ranking::Picture ScreenPieces::frameOf(const rzlayout::Layout& layout) {
    return {layout.getFilename(), layout.getCenterPoint(), layout.getRect().size()};
}

std::vector<Ranking::Picture> ScreenPieces::arenaEventGrounds() {
    constexpr float kBeyondEdge = 10;
    const std::string list = "assault_rumble_list_base.png";
    // The sprite is made just to measure the file. At a width of 340 the middle would lie at 170 -
    // 10 = 160, so the picture would span -10 to 330 and begin 10 beyond the left edge.
    const float width = UtilityForLayout::safeCreateForCCSprite(list)->getContentSize().width;
    return {{list, {width / 2 - kBeyondEdge, 187}},
            {.file = "assault_rumble_ranking_btn_base.png",
             .place = {160, 212},
             .part = {0, 35, 360, 360}}};
}

void ScreenPieces::addGround(RZNormalScene& screen, const std::string& background, float darkness) {
    engine::Layer* const base = screen.getBaseLayer();
    // A background whose file doesn't exist is left out, yet the darkening below still applies.
    if (!background.empty() && UtilityForFile::isExistFile(background)) {
        addPicture(base, {background, {160, 240}});
    }
    if (darkness > 0) {
        base->addChild(UtilityForScene::createBlackBackground(darkness));
    }
}

// The width of size decides between two ways: above 0 the file becomes a nine-slice frame
// stretched to that size, and part is ignored; otherwise it is a plain sprite, cut to part if that
// has a width.
void ScreenPieces::addPicture(engine::Node* parent, const Ranking::Picture& picture, int depth) {
    if (picture.size.width > 0) {
        engine::NineSlice* frame = engine::NineSlice::create(picture.file);
        frame->setContentSize(picture.size);
        frame->setAnchorPoint(picture.anchor);
        frame->setPosition(picture.place);
        parent->addChild(frame, depth);
        return;
    }
    engine::Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(picture.file);
    if (picture.part.width > 0) {
        sprite->setTextureRect(picture.part);
    }
    sprite->setAnchorPoint(picture.anchor);
    sprite->setPosition(picture.place);
    parent->addChild(sprite, depth);
}

// Uses the picture's file, place and anchor, but not its size or part. The item returned may still
// be moved by the caller, as addLeague does.
RZMenuItemSprite* ScreenPieces::addButton(RZNormalScene& screen, engine::Node* parent,
                                          const Ranking::Picture& picture,
                                          const std::function<void()>& tapped) {
    RZMenuItemSprite* const button = RZMenuItemSprite::createWithFileName(picture.file);
    button->enableTapAnimation();
    // The button bounces about its middle.
    const engine::Size size = button->getContentSize();
    // Moves the place from the picture's anchor to its middle. With anchor x 0 and a width of 100,
    // x grows by 0.5 * 100 = 50, so the left edge stays at the given place.
    button->setPosition(picture.place + engine::Point{(0.5f - picture.anchor.x) * size.width,
                                                      (0.5f - picture.anchor.y) * size.height});
    // Busy is asked at the tap, not when the button is made; a tap refused this way makes no sound
    // either.
    button->setCallback([&screen, tapped] {
        if (!screen.isBusy()) {
            SoundManager::playTapSE();
            tapped();
        }
    });
    parent->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST),
                     BUTTON_DEPTH);
    return button;
}

void ScreenPieces::addTitleButton(RZNormalScene& screen, const Ranking::Picture& picture,
                                  const std::function<void()>& tapped) {
    engine::Layer* const layer = engine::Layer::create();
    addButton(screen, layer, picture, tapped);
    screen.addLayerAboveSceneTitle(layer);
}

void ScreenPieces::addLeague(RZNormalScene& screen, const Ranking::League& league,
                             const std::function<void()>& chooseOther) {
    // This is depth 2, which is also above the content that RewardsScene adds at 1.
    constexpr int kBelowButtons = BUTTON_DEPTH - 1;
    const engine::Size size =
        rzlayout::mapgame_ranking::RANKING_LEAGUE_BUTTON_BASE.getRect().size();
    engine::ColorLayer* const bar = engine::ColorLayer::create({16, 49, 109, 255}, size);
    // Turns the middle into the lower left corner. For a bar of 200 x 20 around x 160 and height
    // 340, that is (60, 330).
    bar->setPosition({league.name.place.x - size.width / 2, league.height - size.height / 2});
    screen.getBaseLayer()->addChild(bar, kBelowButtons);
    RZSlideText* const line = RZSlideText::create(
        league.text, OneLineText::Look::of(rzlayout::mapgame_ranking::RANKING_LASTUPDATE));
    line->startInnerScheduler();
    UtilityForKorvel::addChildAt(bar, line, UtilityForKorvel::getNodeCenter(size));
    // Where its list ends.
    const rzlayout::Layout& end = rzlayout::mapgame_ranking::RANKING_LIST_BOTTOM_LINE;
    UtilityForKorvel::addChildAt(screen.getBaseLayer(),
                                 UtilityForLayout::safeCreateForCCSprite(end.getFilename()),
                                 {league.name.place.x, end.getPoint().y});

    RZMenuItemSprite* const name =
        addButton(screen, screen.getBaseLayer(), league.name, chooseOther);
    if (!name) {
        return;
    }
    const engine::Size& nameSize = name->getContentSize();
    // Replaces the position from addButton, so the y of the name's place has no effect. The name
    // stands on the bar's upper edge: with height 340, a bar 20 high and a name 30 high, its
    // middle is at 340 + 25 = 365 and its lower edge at 350, where the bar ends.
    name->setPosition({league.name.place.x, league.height + (size.height + nameSize.height) / 2});
    // As a child of the name it moves along with it; anchored at its own right edge, it ends flush
    // with the name's.
    UtilityForKorvel::addChildAt(
        name, UtilityForLayout::safeCreateForCCSprite("mapbattle_rank_league_btn_00.png"),
        {nameSize.width, nameSize.height / 2}, {1, 0.5f});
}

void ScreenPieces::addTab(RZNormalScene& screen, engine::Node* parent, const TabLook& look,
                          bool isChosen, const std::function<void()>& tapped) {
    if (!isChosen) {
        // Takes place and anchor from the chosen picture, so a tab keeps its spot when it changes
        // state. The chosen tab is no button, so tapping it doesn't build the list again.
        addButton(screen, parent, {look.other, look.chosen.place, {}, look.chosen.anchor}, tapped);
        return;
    }
    addPicture(parent, look.chosen);
    if (!look.cursor.empty()) {
        addPicture(parent, {look.cursor, look.chosen.place + look.cursorPlace});
    }
}

void ScreenPieces::addHelp(RZNormalScene& screen, const Ranking::Help& help) {
    if (help.pages.empty()) {
        return;
    }
    // The pages are copied, since the button may be tapped long after the caller's Help is gone.
    const auto show = [&screen, pages = help.pages](bool isFirst) {
        screen.popups().showHelp(pages, isFirst);
    };
    addTitleButton(screen, pictureOf(rzlayout::mapgame_ranking::RANKING_HELP_BUTTON),
                   [show] { show(false); });
    // Asked once, while the screen is built; when due, the help opens by itself and is marked as
    // the first showing.
    if (help.isDue && help.isDue()) {
        show(true);
    }
}

void ScreenPieces::goBack(RZNormalScene& screen, const std::function<RZSceneBase*()>& create) {
    // The running scene counts too, so more than 1 means that another lies below; create isn't
    // called then. An empty create, or one that returns null, leads home.
    if (engine::Director::instance().getSceneCount() > 1) {
        screen.popScene();
    } else if (RZSceneBase* next = create ? create() : nullptr) {
        screen.replaceScene(next);
    } else {
        screen.goHome();
    }
}
