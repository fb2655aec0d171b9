/*
 * Checks how texts are measured, broken into lines and drawn, mostly by calling measureText and
 * drawText without a stage. Both take a text and a style, whose size and width are in pixels; a
 * width of 0 sets no limit. Where the shape of a character matters, the tests compare the sum of
 * its coverage instead of single pixels. One test holds a label against the same measure, at two
 * pixels to a point.
 */
#include "engine/Font.h"

#include <gmock/gmock.h>

#include <numeric>

#include "engine/TextLabel.h"
#include "framework/core/LTFontLoader.h"
#include "tests/kit/Stage.h"

using namespace engine;

namespace {

constexpr const char* kFontFile = "/usr/share/fonts/opentype/ipafont-gothic/ipag.ttf";

TextStyle style(float size, float width = 0) {
    TextStyle style;
    style.size = size;
    style.width = width;
    return style;
}

long inkOf(const TextPicture& picture) {
    // accumulate adds in the type of its start value, so 0L makes the sum a long.
    return std::accumulate(picture.coverage.begin(), picture.coverage.end(), 0L);
}

}  // namespace

TEST(FontTest, LinesBreakWhereTheyMay) {
    // The exact width of the four characters: a line of this width still holds them, one pixel
    // less breaks it in two.
    const float wide = static_cast<float>(measureText("海海海海", style(20)).width);
    const struct {
        const char* text;
        float width;
        int lines;
    } cases[] = {
        {"海海海海", 0, 1},   {"海海海海", wide, 1}, {"海海海海", wide - 1, 2},
        {"海海\n海海", 0, 2}, {"海\n\n海", 0, 3},    {"", 0, 1},
        {"one two", 60, 2},   {"one  two ", 200, 1}, {"Donaudampfschiff", 100, 2},
        {"海one", wide, 1},
    };
    for (const auto& [text, width, lines] : cases) {
        const TextMeasure measure = measureText(text, style(20, width));
        EXPECT_EQ(measure.lines, lines) << text << " in " << width;
        // Every line is equally high, also the empty one between two line feeds. The long word
        // without a space is broken inside rather than left to stick out.
        EXPECT_EQ(measure.height, measureText("x", style(20)).height * lines);
        if (width > 0) {
            EXPECT_LE(measure.width, width) << text;
        }
    }
}

TEST(FontTest, TheSpaceAtABreakTakesNoRoom) {
    // Wide enough for two characters and the space but not for the third, so the break falls right
    // after the space.
    const float width = static_cast<float>(measureText("海賊 ", style(20)).width);
    EXPECT_EQ(measureText("海賊 船", style(20, width)).width, measureText("海賊", style(20)).width);
}

TEST(FontTest, BrokenTextLosesOnlyItsBadBytes) {
    const TextMeasure good = measureText("ab海", style(20));
    // FF and C0 never occur in UTF-8, and E6 B5 is a character without its last byte; the whole
    // one after it must survive. The literal is split after FF because the b would otherwise count
    // as another hex digit.
    EXPECT_EQ(measureText("a\xFF"
                          "b\xE6\xB5"
                          "海\xC0",
                          style(20))
                  .width,
              good.width);
    EXPECT_EQ(inkOf(drawText("a\x80"
                             "b海",
                             style(20))),
              inkOf(drawText("ab海", style(20))));
}

TEST(FontTest, CharactersWithoutAShapeTakeNoRoom) {
    const TextMeasure plain = measureText("海 賊♥", style(20));
    // A variation selector, a joiner, a byte order mark and a control character add nothing. The
    // tab stands in place of the space and is as wide.
    for (const char* text : {"海\uFE0F 賊♥", "海 \u200D賊♥\uFE0F", "海\t賊♥", "\uFEFF海 賊♥\x01"}) {
        EXPECT_EQ(measureText(text, style(20)).width, plain.width) << text;
    }
}

TEST(FontTest, KanjiAreWholeInALatinFace) {
    for (const float size : {20.0f, 29.0f, 34.0f}) {
        TextStyle wanted = style(size);
        wanted.face = "/usr/share/fonts/truetype/dejavu/DejaVuMathTeXGyre.ttf";
        // Without a height the picture is only as high as its line. With 100 pixels there is room
        // to spare, so equal ink means that nothing was cut off before.
        const long ink = inkOf(drawText("驚", wanted));
        wanted.height = 100;
        wanted.verticalAlignment = VerticalTextAlignment::Center;
        EXPECT_EQ(ink, inkOf(drawText("驚", wanted))) << size;
    }
}

TEST(FontTest, FacesComeFromTheLoaderOrAreStoodInFor) {
    const auto widthIn = [](const char* face) {
        TextStyle wanted = style(20);
        wanted.face = face;
        return measureText("iiii", wanted).width;
    };
    // Has to come before the loading, while the name is still unknown and a face with a narrow i
    // stands in.
    EXPECT_LT(widthIn("Even"), 40);
    ASSERT_EQ(lussetBase::LTFontLoader::getImp()->load(kFontFile, "Even"), 0);
    // This one gives all letters half a square.
    EXPECT_EQ(widthIn("Even"), 40);
    EXPECT_EQ(widthIn(kFontFile), 40);
    EXPECT_LT(widthIn("never heard of"), 40);
    EXPECT_EQ(widthIn("never heard of"), widthIn(""));
}

TEST(FontTest, LabelsAreAsLargeAsTheirTextIsMeasured) {
    Stage stage;
    Scene* scene = stage.scene();
    TextLabel* label = TextLabel::create("残り 3回", "", 14);
    const TextMeasure measure = measureText("残り 3回", style(28));
    EXPECT_EQ(label->getContentSize(), Size(measure.width / 2.0f, measure.height / 2.0f));
    label->setString("残り 3回 と少し");
    EXPECT_GT(label->getContentSize().width, measure.width / 2.0f);
    // The width is now fixed, so the text can only grow in height.
    label->setDimensions({40, 0});
    EXPECT_EQ(label->getContentSize().width, 40);
    EXPECT_GT(label->getContentSize().height, measure.height / 2.0f);
    label->setFontSize(0);
    label->setString("");
    scene->addChild(label);
    stage.frames();
}

TEST(FontTest, TextStandsWhereItsAlignmentPutsIt) {
    const auto middleOfInk = [](TextAlignment alignment, VerticalTextAlignment vertical) {
        TextStyle wanted = style(20, 100);
        wanted.height = 100;
        wanted.alignment = alignment;
        wanted.verticalAlignment = vertical;
        const TextPicture picture = drawText("海", wanted);
        Point sum;
        for (int i = 0; i < picture.width * picture.height; ++i) {
            // Works because the picture is 100 pixels wide: the remainder is the column and the
            // quotient the row, counted from the top. Weighted by coverage, the sum leads to the
            // centre of the ink.
            sum += Point(i % 100, i / 100) * picture.coverage[i];
        }
        return sum / static_cast<float>(inkOf(picture));
    };
    const Point topLeft = middleOfInk(TextAlignment::Left, VerticalTextAlignment::Top);
    const Point middle = middleOfInk(TextAlignment::Center, VerticalTextAlignment::Center);
    const Point bottomRight = middleOfInk(TextAlignment::Right, VerticalTextAlignment::Bottom);
    // The character is 20 pixels wide, so its middle is at 10, 50 or 90 in a line of 100.
    EXPECT_NEAR(topLeft.x, 10, 2);
    EXPECT_NEAR(middle.x, 50, 2);
    EXPECT_NEAR(bottomRight.x, 90, 2);
    EXPECT_LT(topLeft.y, 15);
    EXPECT_NEAR(middle.y, 50, 5);
    EXPECT_GT(bottomRight.y, 80);
}
