/*
 * Puts single parts of screens, such as title bands, badges, a slider and a rich text, on a stage
 * and checks what a player would see and what his taps do. The scene, the stage and lookTidy come
 * from the StageTest fixture; a test makes its parts, adds them to the scene and lets frames pass
 * before it looks at what a touch did. Touches go in at points of the screen, with y growing
 * upwards, not through calls on the parts.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "engine/Sprite.h"
#include "phone/Screen.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/StageTest.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/ship/ShipInformationBoard.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/util/SceneTitle.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZAttentionBadge.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZSlider.h"
#include "ui/widgets/TapAction.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using namespace UtilityForScene;

using ScreenParts = StageTest;

TEST_F(ScreenParts, ATitleBarAndAnInformationBarStandAroundTheScreen) {
    std::vector<std::string> taps;
    // Makes a callback that notes its own name. It refers to taps, so the list must live until the
    // last call, and it keeps the name only as a pointer, which is enough for string literals.
    const auto tell = [&taps](const char* tap) { return [&taps, tap] { taps.push_back(tap); }; };
    scene->addChild(createBackGroundSprite());
    scene->addChild(createBottomInformationSprite("強化するキャラを選んでください"));
    scene->addChild(createTitleAndBackButtonMenu("海賊船ドック", tell("back")));
    lookTidy("screen");
    // This point is beside the back button. Nothing is checked between the two taps, so the single
    // "back" at the end proves both that this one did nothing and that the next one worked.
    stage.tap(150, 410);
    stage.tap(28, 412);
    // A quick tap acts a moment later.
    stage.seconds(0.3f);
    EXPECT_THAT(taps, ElementsAre("back"));
}

TEST_F(ScreenParts, StandWithoutTheirPictures) {
    const std::string kMissing = "missing.png";
    std::vector<std::string> events;
    // The result is used without a check for null: a missing picture may cost a part its looks,
    // but not its existence.
    RZMenuItemSprite* const button = RZMenuItemSprite::createWithFileName(kMissing);
    button->setCallback([&] { events.emplace_back("tap"); });
    RZLabelAtlas* const number = RZLabelAtlas::create("12", -1);
    number->setString("13");
    RZCharacterIconSprite* const icon = RZCharacterIconSprite::create(kMissing);
    EXPECT_EQ(icon->getContentSize(), RZCharacterIconSprite::NORMAL_ICON_SIZE);
    icon->lazyLoad();
    // He can still write there.
    RZPopupEditBox* const box = RZPopupEditBox::create(0, kMissing, 30);
    EXPECT_GT(box->getContentSize().width, 100);
    RZSlider* const slider = RZSlider::create(false, {kMissing, kMissing, kMissing});
    slider->setMaximumValue(3);
    const engine::Point middle{160, 240};
    for (engine::Node* const part :
         std::initializer_list<engine::Node*>{button, number, icon, box, slider}) {
        part->setPosition(middle);
        scene->addChild(part);
    }
    stage.frames();
    const engine::Rect arrow = slider->getBoundingBox();
    // The tap is 3 points inside the slider's right edge. With a maximum of 3 it must give 1, not
    // a jump to the end.
    stage.tap(arrow.maxX() - 3, arrow.midY());
    EXPECT_EQ(slider->getValue(), 1);
    // All five parts share this centre. A position divided by the width of a track without a
    // picture could become infinite or no number, hence the check of the value.
    stage.tap(middle.x, middle.y);
    EXPECT_TRUE(std::isfinite(slider->getValue()));
    EXPECT_TRUE(stage.picture());
}

TEST_F(ScreenParts, TitlesFitTheirBands) {
    using namespace rzlayout::common;
    const struct {
        const char* text;
        bool hasButton;
        TitleLook look;
    } kTitles[] = {
        {"キャラ一覧", false, {}},
        {"強化", true, {TITLE_SHORT_LABEL}},
        {"ギフト", false, {TITLE_SHORT_LABEL, title::SHORT_SLIDE}},
        {"トレジャーマップの部隊編成", true, {TITLE_LONG_LABEL, title::MINI}},
        {"トレジャーマップの部隊をまとめて編成", true, {TITLE_LABEL_BLUE, title::SLIDE}},
        {"海賊同盟バトルの\n部隊編成", true, {TITLE_LABEL, title::MINIMINI}},
        {"Googleアカウントでバックアップする", true, {TITLE_LONG_LABEL, title::MINI}},
        {"とても長い名前の海賊同盟の船長", false, {TITLE_LONG_LABEL, title::MINI_SLIDE}},
    };
    float y = 190;
    for (const auto& given : kTitles) {
        engine::Sprite* band = createTitleSprite(given.text, given.hasButton, given.look);
        // The eight bands stand 55 points apart, from 190 + 250 = 440 for the first down to 440 -
        // 7 * 55 = 55 for the last.
        band->setPositionY(y + 250);
        y -= 55;
        for (const engine::Node* line : band->getChildren()) {
            EXPECT_LE(line->getBoundingBox().maxX(), band->getContentSize().width) << given.text;
        }
        scene->addChild(band);
    }
    lookTidy("titles");
}

TEST_F(ScreenParts, BadgesCountToNinetyNine) {
    const PlayerDatabase player;
    // A count of zero gives null instead of an empty badge, so a caller has to check before adding
    // it.
    EXPECT_FALSE(RZAttentionBadge::create(0));
    float x = 40;
    for (const int count : {1, 42, 99, 250}) {
        RZAttentionBadge* badge = RZAttentionBadge::create(count);
        badge->setPosition({x, 240});
        badge->setVisible(true);
        scene->addChild(badge);
        // The plus stands beside the number.
        EXPECT_EQ(badge->getChildrenCount(), count > 99 ? 2 : 1);
        x += 40;
    }
    lookTidy("badges");
}

TEST_F(ScreenParts, AShipsLongTextIsReadFromItsFirstLineByDrags) {
    const PlayerDatabase player;
    ShipData ship;
    ship.effect = "1\n2\n3\n4\n5\n6\n7\n8\n9";
    ship.maxEffect = "体力が30%増える。";
    ship.description = "はやい船。";
    auto* board = ShipInformationBoard::create();
    board->show(ship);
    scene->addChild(board);
    lookTidy("ship-text");
    const LTScrollView* view = LessonTargets::findBelow<LTScrollView>(*board);
    ASSERT_TRUE(view);
    const float height = view->getContentSize().height;
    // The offset is counted from the bottom of the text. If the text were 200 points high and the
    // view 80, the first line would show at 200 - 80 = 120.
    const float start = view->getScrollOffsetY();
    EXPECT_FLOAT_EQ(start, view->getContainer()->getContentSize().height - height);

    stage.touchBegan(100, 130);
    // Fifteen moves of 2 points, with a frame after each, carry the finger from 130 up to 160 as
    // one slow drag.
    for (int y = 132; y <= 160; y += 2) {
        stage.touchMoved(100, static_cast<float>(y));
        stage.frames();
    }
    stage.touchEnded(100, 160);
    EXPECT_LT(view->getScrollOffsetY(), start);
    stage.seconds(1);
    EXPECT_EQ(LessonTargets::findBelow<LTScrollView>(*board), view)
        << "a drag doesn't turn to the next text";

    // Taps turn from effect to maxEffect to description. The wait lets one turn finish before the
    // next tap.
    stage.tap(100, 150);
    stage.seconds(0.5f);
    EXPECT_TRUE(isShown(ship.maxEffect));
    stage.tap(100, 150);
    stage.seconds(0.5f);
    EXPECT_TRUE(isShown(ship.description));
}

// Every tag that needs no progress of the player.
TEST_F(ScreenParts, ARichTextShowsAllItsTags) {
    const RZTextArea::Style style{.pattern = RZTextArea::FONT_PATTERN_14};
    // Only the width of 300 is given. The height follows from the text, which is why it is checked
    // below.
    RZTextArea* page = RZTextArea::createTextAreaAutoResizeHeight(
        "普通の文、<col=3>赤<col=4>緑<col=5>黄<col=6>橙<col=0>、そして元の色。\n"
        "金貨<icon=common_checkbox_check.png>を<icon=common_checkbox_check.png>100枚集めよう。\n"
        "<hidden>隠れることもある文。</hidden>\n"
        "<img=common_news_label.png>\n"
        "<url=http://127.0.0.1/ img=consent_module_url1.png align=left>をご覧ください。\n"
        "<serial=ABC123 comment=\"コードを<col=5>使ってみよう\">"
        "<gasha_probability>\n"
        "<gasha>\n<sale=all>\n<exchange=all>\n<twitter>\n"
        "<steering_information img=detail_button.png>",
        300, style);
    page->setPosition({160, 240});
    scene->addChild(createBackGroundSprite());
    scene->addChild(page);
    EXPECT_EQ(page->getImageObjects().size(), 8u);
    EXPECT_LE(page->getContentSize().height, 480);
    lookTidy("richtext");
}

}  // namespace
