/*
 * Checks two popups whose button is held back for a while: a help popup that may want its pages
 * read first, and an achievement popup that brings on its pieces first. Both are put into a scene
 * and driven by simulated time and touches. Counters in the callbacks show when the button answers
 * and how a back key after it is treated: the help popup calls back again, the achievement popup
 * does not.
 */
#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/Sprite.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "ui/popup/RZAchievementPopupLayer.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

TEST(HelpPopup, UnlocksItsButtonOnTheLastPage) {
    Stage stage;
    paint("page.png", 494, 400, {255, 255, 255, 255});
    // With no page or one page there is nothing to turn, so even a locked button works at once.
    // With three pages it waits only if isOkLocked is set.
    const struct {
        size_t pages;
        bool isOkLocked;
        bool closesAtOnce;
    } kCases[] = {{0, true, true}, {1, true, true}, {3, false, true}, {3, true, false}};
    for (const auto& given : kCases) {
        engine::Scene* scene = stage.scene();
        int closed = 0;
        RZHelpPopup* popup =
            RZHelpPopup::create({.pages = std::vector<std::string>(given.pages, "page.png"),
                                 .isOkLocked = given.isOkLocked,
                                 .touchPriority = -502},
                                [&closed] { ++closed; });
        // The popup's -502 is asked before this layer's -501, so its touches get through although
        // the layer stops the others.
        scene->addChild(RZTouchStopLayer::createTouchStopLayer(-501));
        scene->addChild(popup);
        stage.seconds(0.35f);
        const engine::Rect box = popup->getBoundingBox();
        const auto tapOk = [&] {
            stage.tap(box.midX(), box.y + 20);
            stage.seconds(1.1f);
        };
        tapOk();
        EXPECT_EQ(closed, given.closesAtOnce) << given.pages;
        // The first swipe reaches the middle page, where the tap changes nothing; the second
        // reaches the last page, and the tap takes closed from 0 to 1.
        for (int page = 1; page < 3 && !given.closesAtOnce; ++page) {
            // The finger drags from 250 by way of 100 to 60, which turns to the next page; the
            // half second lets that page settle before the button is tried.
            stage.touchBegan(250, box.midY());
            stage.frames(3);
            stage.touchMoved(100, box.midY());
            stage.frames(3);
            stage.touchEnded(60, box.midY());
            stage.seconds(0.5f);
            tapOk();
            EXPECT_EQ(closed, page == 2);
        }
        // The key calls back even after the button did, so every case ends with 2.
        popup->backKeyPressed();
        EXPECT_EQ(closed, 2);
    }
}

// Notes the order in which the popup asks for its pieces and hands it an empty sprite for each.
class Announcement : public RZAchievementPopupLayer {
public:
    std::string getTitleSSDName() override { return "none.ssd"; }
    engine::Node* getShowCongrats() override { return add("congrats"); }
    engine::Node* getRewardPlate() override { return add("reward"); }
    engine::Node* getDescription() override { return add("description"); }
    engine::Node* getSubDescription() override { return add("sub"); }
    engine::Node* getComplementDescription() override { return add("complement"); }

    std::vector<std::string> shown;

private:
    engine::Node* add(const char* name) {
        shown.emplace_back(name);
        // The piece becomes a child before it is returned, so the popup's tree holds it by the
        // time the caller gets it.
        engine::Sprite* piece = engine::Sprite::create();
        addChild(piece);
        return piece;
    }
};

TEST(AchievementPopup, ShowsItsPiecesAndThenTheButton) {
    Stage stage;
    engine::Scene* scene = stage.scene();
    auto* popup = engine::make<Announcement>();
    scene->addChild(popup);
    struct Owner : WeakTarget {
        void close() { ++closed; }
        int closed = 0;
    } owner;
    popup->setOkButtonDelegate({&owner, &Owner::close});
    popup->showPopup(nullptr);
    const engine::Point ok = rzlayout::world_map_pop::MEDIUM_BTN_BROWN.getCenterPoint();
    stage.seconds(1.5f);
    // The description is asked for last, after sub and complement, unlike the order of the methods
    // above.
    EXPECT_EQ(popup->shown,
              (std::vector<std::string>{"congrats", "reward", "sub", "complement", "description"}));
    // All pieces have been asked for by now, but the button does not answer until the further 0.6
    // seconds are over.
    stage.tap(ok.x, ok.y);
    EXPECT_EQ(owner.closed, 0);
    stage.seconds(0.6f);
    stage.tap(ok.x, ok.y);
    // The tap has already closed it, so this key must not add a second call.
    popup->backKeyPressed();
    EXPECT_EQ(owner.closed, 1);
}

}  // namespace
