/*
 * Parses marked-up text with RZTextParser, flattens the resulting tree of rows and pieces to
 * strings through rowsOf, and compares these with expected rows. The RichText fixture provides a
 * running stage and the picture a.png; its parse runs the parser with fixed font and colour
 * settings. Most tests are tables of input and rows, while others look at node sizes, at the
 * objects a player can tap or at the time taken. The last test goes through RZTextArea and checks
 * how parsed rows are placed in a box.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "engine/Sprite.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"

namespace {

using engine::Node;
using Rows = std::vector<std::string>;

// "text/colour+text/colour" for each row; pictures are "[]".
Rows rowsOf(const RZTextParser& parser) {
    Rows rows;
    for (Node* row : parser.getParsedNode()->getChildren()) {
        std::string text;
        for (Node* piece : row->getChildren()) {
            // What isn't an RZLabelTTF counts as a picture, so "a<icon=a.png>b" comes out as
            // "a+[]+b".
            const auto* label = dynamic_cast<RZLabelTTF*>(piece);
            text += (text.empty() ? "" : "+") + (label ? label->getString() : "[]");
            // Just the patterns 3 to 6 are tried. A label in another colour gets no suffix, which
            // is why the text after <col=24> is expected as a plain "c".
            for (int color = 3; label && color <= 6; ++color) {
                if (label->getColor() ==
                    RZLabelTTF::getColorFromPattern(RZLabelTTF::FONT_COLOR(color))) {
                    text += "/" + std::to_string(color);
                }
            }
        }
        // An <img> stands in a row of its own, where the row itself is the sprite. Such a row has
        // no label to read, so the text gathered above is dropped for "[]".
        rows.push_back(dynamic_cast<engine::Sprite*>(row) ? "[]" : text);
    }
    return rows;
}

struct RichText : testing::Test {
    // The member stage is built before this body runs, so the picture is painted while a stage
    // exists. Its width of 40 matters in the table of row breaks: four wide characters of 16 and
    // the icon make 104, too much for 80.
    RichText() { paint("a.png", 40, 20, {255, 0, 0, 255}); }

    // With the default maxWidth of -1 the tests expect new rows just from line breaks and
    // pictures, not from the length of the text.
    RZTextParser parse(const std::string& text, int maxWidth = -1,
                       AUTO_LINE_BREAK_TYPE breakType = AUTO_LINE_BREAK_CHARACTERS,
                       bool isPlain = false) {
        RZTextParser parser({.maxWidth = maxWidth,
                             .baseColor = RZTextParser::FONT_COLOR_NORMAL,
                             .fontType = RZTextParser::FONT_PATTERN_16,
                             .isPlain = isPlain});
        parser.parse(text, breakType);
        return parser;
    }

    const Stage stage;
};

TEST_F(RichText, ReadsTagsAndLeavesOutBrokenOnes) {
    const ExpectedErrors errors("broken tag");
    // Two outcomes are told apart. What the parser doesn't know as a tag, such as "<COL=3>" or a
    // closing "</hidden>" without its opening, stays as text. A known tag that is cut off or has a
    // bad value vanishes. A bad colour also ends the colour before it: after <col=3>, both <col=>
    // and <col=3x> lead back to plain text, so c and d join into one piece "cd". An empty line
    // becomes a row with a single blank.
    const struct {
        const char* text;
        Rows rows;
    } kCases[] = {
        {"", {}},
        {"a<b > c<COL=3></col>", {"a<b > c<COL=3></col>"}},
        {"a<col=3>b<col=24>c", {"a+b/3+c"}},
        {"a<col=3>b<col=>c<col=3x>d", {"a+b/3+cd"}},
        {"a\n\nb", {"a", " ", "b"}},
        {"a\r\nb\rc", {"a", "b", "c"}},
        {"a<icon=a.png>b", {"a+[]+b"}},
        {"a<img=a.png>b", {"a", "[]", "b"}},
        {"a<img=missing.png>b", {"a", "b"}},
        {"a<img=a.png", {"a"}},
        {"a<url=http://x img=a.png>b", {"a", "[]", "b"}},
        {"a<url=http://x align=left>b", {"ab"}},
        {"a<url=http://x", {"a"}},
        {"a<serial=C comment=\"x<col=3>y\">b", {"a", "x+y/3", "b"}},
        {"a<serial=C comment=\"xy", {"a"}},
        {"a<hidden>b</hidden>c<hidden>d", {"abcd"}},
        {"a</hidden>b", {"a</hidden>b"}},
        // A character cut in the middle, and a tag behind damaged bytes.
        {"a\xe3\x81", {"a"}},
        {"a\xe3\x81<col=3>b\xff", {"a+b/3"}},
    };
    for (const auto& given : kCases) {
        EXPECT_EQ(rowsOf(parse(given.text)), given.rows) << given.text;
    }
}

TEST_F(RichText, LeavesOutHiddenSectionsWhileTheyAreHidden) {
    // The switch is static and outlives this test, so it has to be turned back below; the table
    // above expects "abcd" for this same text. A section that is never closed hides nothing, hence
    // the d.
    RZTextParser::setHidesSections(true);
    EXPECT_EQ(rowsOf(parse("a<hidden>b</hidden>c<hidden>d")), Rows{"acd"});
    RZTextParser::setHidesSections(false);
}

TEST_F(RichText, ShowsWhatPlayersWroteAsItIs) {
    const std::string text = "<img=a.png><hidden>x</hidden><col=3>";
    EXPECT_EQ(rowsOf(parse(text, -1, AUTO_LINE_BREAK_CHARACTERS, true)), Rows{text});

    // Wide letters stay in their box.
    for (const char* words : {"wwwwwwwwwwwwwwwwwwww", "GOOD MORNING EVERYBODY"}) {
        // Counted at 8 for each narrow character, ten letters would fill 80. A drawn w can be
        // wider than that, so the real size of the row is compared, not the number of letters.
        for (const Node* row :
             parse(words, 80, AUTO_LINE_BREAK_CHARACTERS, true).getParsedNode()->getChildren()) {
            EXPECT_LE(row->getContentSize().width, 80) << words;
        }
    }
}

TEST_F(RichText, BreaksRowsByItsRule) {
    // At a width of 80 five wide characters of 16 fill a row. In "あいうえお、か" the mark would start
    // the second row, so お moves down with it; with "」。" the break moves back before え. At width 1
    // there is nothing to take along, and the mark does begin a row. A line break right after a
    // full row adds no empty row. WORDS keeps the space at the end of a row and leaves a long word
    // whole, while FILL splits words and drops the space at which it breaks.
    const struct {
        AUTO_LINE_BREAK_TYPE breakType;
        int maxWidth;
        const char* text;
        Rows rows;
    } kCases[] = {
        // Half a font's size for each narrow character.
        {AUTO_LINE_BREAK_CHARACTERS, 80, "ABCDEFGHIJKL", {"ABCDEFGHIJ", "KL"}},
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえおか", {"あいうえお", "か"}},
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえお\nか", {"あいうえお", "か"}},
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえお<col=3>\nか", {"あいうえお", "か/3"}},
        {AUTO_LINE_BREAK_CHARACTERS, 1, "あab", {"あ", "ab"}},
        // No row begins with a mark that closes what stands before it.
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえお、か", {"あいうえ", "お、か"}},
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえ」。か", {"あいう", "え」。か"}},
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえ<col=3>お。", {"あいうえ", "お。/3"}},
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえ<col=3>」<col=4>。", {"あいう", "え+」/3+。/4"}},
        {AUTO_LINE_BREAK_CHARACTERS, 80, "あいうえ<icon=a.png>。", {"あいうえ", "[]+。"}},
        {AUTO_LINE_BREAK_CHARACTERS, 1, "あ。", {"あ", "。"}},
        {AUTO_LINE_BREAK_FILL, 80, "あいうえお。か", {"あいうえ", "お。か"}},
        {AUTO_LINE_BREAK_WORDS,
         80,
         "あい うえ おかきくけこさ し",
         {"あい うえ ", "おかきくけこさ ", "し"}},
        {AUTO_LINE_BREAK_WORDS, 80, "あい う<col=3>えおか", {"あい ", "う+えおか/3"}},
        {AUTO_LINE_BREAK_FILL, 80, "あいう えおか", {"あいう え", "おか"}},
        {AUTO_LINE_BREAK_FILL, 80, "あいうえお か", {"あいうえお", "か"}},
        {AUTO_LINE_BREAK_FILL, 1, "あい", {"あ", "い"}},
    };
    const auto character =
        RZLabelTTF::createNormalFont("あ", RZLabelTTF::FONT_PATTERN_16)->getContentSize().width;
    for (const auto& given : kCases) {
        // The measured rules go by the font at hand, which may be narrower than its size.
        const bool isMeasured = given.breakType >= AUTO_LINE_BREAK_WORDS && given.maxWidth > 1;
        // WORDS and FILL get room for five characters as this font draws them, so the expected
        // rows hold for fonts of other widths. A maxWidth of 1 stays as it is, because it stands
        // for a box narrower than any character. The comparison above relies on the order of the
        // enum values.
        const int maxWidth = isMeasured ? static_cast<int>(5 * character) : given.maxWidth;
        EXPECT_EQ(rowsOf(parse(given.text, maxWidth, given.breakType)), given.rows)
            << given.text << " " << given.breakType;
    }
}

TEST_F(RichText, TakesTimeInProportionToItsLength) {
    const ExpectedErrors errors("broken tag");
    // Whole parts are added until the length is reached, so the text may run over by less than one
    // part: "<col=3>" with its 7 bytes ends at 10003 for a length of 10000.
    const auto repeated = [](std::string_view part, size_t length) {
        std::string text;
        while (text.size() < length) {
            text += part;
        }
        return text;
    };
    const auto start = std::chrono::steady_clock::now();
    // Many of these parts open a tag or a quote that is never closed. A parser that searched the
    // whole rest of the text for each of them would need time growing with the square of the
    // length.
    for (const char* part :
         {"あいうえお ", "<col=3>", "<col=", "<serial=a comment=\"", "<serial=a comment=x>",
          "<url=a img=", "<url=a>", "<hidden>", "<area_map area_id=\"", "<", "\"", "\n",
          "<character_id=1,2", "\xe3\x81"}) {
        for (const int type : {0, 2, 3}) {
            const RZTextParser parser =
                parse(repeated(part, 10'000), 200, AUTO_LINE_BREAK_TYPE(type));
            EXPECT_TRUE(parser.getParsedNode());
        }
    }
    // The limit covers all 42 parses together, 14 parts by 3 break types. The steady clock keeps a
    // change of the system time out of the result.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

TEST_F(RichText, KeepsWhatCanBeTapped) {
    paint("common_message_select_gift_button.png", 20, 20, {255, 0, 0, 255});
    paint("common_banner_push_shop.png", 20, 20, {255, 0, 0, 255});
    const RZTextParser parser = parse(
        "<url=http://x img=a.png align=right><serial=ABC comment=\"Use it\"><sale=all>"
        "<steering_information img=a.png><img=a.png>",
        200);
    const auto& objects = parser.getImageObjects();
    // Five tags are given but four objects expected: the plain <img> at the end can't be tapped.
    // The objects keep the order of the text. ASSERT stops here on a wrong count, since the lines
    // below index the list.
    ASSERT_EQ(objects.size(), 4u);
    EXPECT_EQ(objects[0].kind, TextAreaImageObject::URL);
    EXPECT_EQ(objects[0].target, "http://x");
    // The picture is 40 wide and ends at the right edge of 200, so its middle lies at 200 - 20 =
    // 180.
    EXPECT_EQ(objects[0].node->getPositionX(), 180);
    EXPECT_EQ(objects[1].target, "ABC");
    EXPECT_EQ(objects[1].comment, "Use it");
    // For a sale the target is the opening of the tag, without the value "all".
    EXPECT_EQ(objects[2].target, "<sale=");
    EXPECT_EQ(objects[3].target, "SteeringInformationScene");
}

TEST_F(RichText, FillsItsArea) {
    RZTextArea::Style style;
    style.lineSpace = 6;
    RZTextArea* area = RZTextArea::createTextAreaAutoResizeHeight("a\nb", 100, style);
    const float height = area->getContentSize().height;
    const float row = area->getChildren()[0]->getChildren()[0]->getContentSize().height;
    // Two rows have one gap between them, and it comes out as 4 for a lineSpace of 6. Rows 20 high
    // would give 44.
    EXPECT_EQ(height, 2 * row + 4);

    // Positions count from the bottom of an area 100 high. With a row of 20 the text lies at 80,
    // 40 and 0.
    const struct {
        RZTextArea::FONT_VERTICAL_ALIGNMENT alignment;
        float y;
    } kCases[] = {{RZTextArea::FONT_VERTICAL_ALIGNMENT_TOP, 100 - row},
                  {RZTextArea::FONT_VERTICAL_ALIGNMENT_CENTER, (100 - row) / 2},
                  {RZTextArea::FONT_VERTICAL_ALIGNMENT_BOTTOM, 0}};
    for (const auto& given : kCases) {
        style.verticalAlignment = given.alignment;
        style.color = RZTextArea::FONT_COLOR_RED;
        area = RZTextArea::createTextArea("a", {50, 50}, style);
        // The area is made 50 high and grows afterwards. The expected positions are those for 100,
        // so they hold only if the new size lays out the text again.
        area->setContentSize({50, 100});
        const Node* text = area->getChildren()[0];
        EXPECT_EQ(text->getPositionY(), given.y);
        // The colour stays when the text is laid out anew.
        const auto* label =
            dynamic_cast<RZLabelTTF*>(text->getChildren()[0]->getChildren()[0].get());
        EXPECT_EQ(label->getColor(), RZLabelTTF::getColorFromPattern(style.color));
    }
}

}  // namespace
