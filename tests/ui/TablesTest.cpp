/*
 * Compares the layouts and texts built into the program with the tables in the source tree, and
 * checks the arithmetic and the choice of language that stand on them. Macros list the records,
 * readTable loads the rows, and both sides meet under the key "space::name". The paths are
 * relative, so the tests must run from the directory that holds src and tests. Expected values for
 * Layout assume Japanese as the current language.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <sstream>

#include "engine/ColorLayer.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "tests/kit/Stage.h"
#include "text/texts.index.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/layout/layouts.index.h"

namespace {

using rzlayout::Layout;
using Columns = std::vector<std::string>;

template <class Record>
struct Named {
    const char* name;
    const Record* record;
};

// KORVEL_EACH_LAYOUT calls RECORD once for each layout, which gives its key as a string and its
// address. Nothing is copied, so the tests read the very records that the program uses. RECORD is
// undefined afterwards because the texts need another one.
constexpr Named<Layout> LAYOUTS[] = {
#define RECORD(space, name) {#space "::" #name, &rzlayout::space::name},
    KORVEL_EACH_LAYOUT(RECORD)
#undef RECORD
};

constexpr Named<rzresource::Resource> TEXTS[] = {
#define RECORD(space, name) {#space "::" #name, &rzresource::space::name},
    KORVEL_EACH_TEXT(RECORD)
#undef RECORD
};

// The rows of a table by their names, without the heading.
std::map<std::string, Columns> readTable(const char* path) {
    std::map<std::string, Columns> rows;
    std::ifstream file(path);
    std::string line;
    // The first getline takes the heading away; the second one drives the loop. A file that can't
    // be opened leaves the map empty.
    for (std::getline(file, line); std::getline(file, line);) {
        Columns columns;
        // Without the extra tab a row whose last cell is empty would come out one column short, as
        // getline yields nothing after a final separator.
        std::istringstream rest(line + "\t");
        for (std::string column; std::getline(rest, column, '\t');) {
            columns.push_back(column);
        }
        // A key that comes twice overwrites the earlier row. The map is then smaller than the list
        // of records, and the comparison of sizes tells it.
        rows[columns.at(0) + "::" + columns.at(1)] = columns;
    }
    return rows;
}

int number(const std::string& column, int standard) {
    // An empty cell stands for the standard value. A cell that doesn't begin with a number makes
    // stoi throw, which fails the test.
    return column.empty() ? standard : std::stoi(column);
}

TEST(LayoutTablesTest, everyRecordHoldsItsRow) {
    const auto rows = readTable("src/ui/tables/layouts.tsv");
    ASSERT_EQ(std::size(LAYOUTS), rows.size());
    ASSERT_GT(rows.size(), 4000u);
    for (const auto& [name, record] : LAYOUTS) {
        SCOPED_TRACE(name);
        // Throws if the table lacks the record. As the sizes agree, finding each distinct name
        // also proves that no row is left without a record.
        const Columns& row = rows.at(name);
        const engine::Rect rect{float(number(row[2], 0)), float(number(row[3], 480)),
                                float(number(row[4], 0)), float(number(row[5], 0))};
        EXPECT_EQ(record->getRect(), rect);
        EXPECT_STREQ(record->getFilename(), row[6].c_str());
        EXPECT_EQ(record->getFontPattern(), number(row[7], 0));
        EXPECT_EQ(record->getAlignment(), number(row[8], 2));
        EXPECT_EQ(record->getVerticalAlignment(), number(row[9], 2));
        EXPECT_EQ(record->getFontColor(), number(row[10], 1));
        // Elements that slide in start up to a screen outside.
        EXPECT_TRUE(rect.x >= -320 && rect.x <= 640 && rect.y >= -500 && rect.y <= 480);
        EXPECT_TRUE(rect.width >= 0 && rect.width <= 640 && rect.height >= 0 && rect.height <= 500);
    }
}

// Boxes and names of a screen, from its table alone.
TEST(LayoutTablesTest, drawsAScreen) {
    const std::string_view screen = "quest_menu::";
    Stage stage;
    engine::Scene* scene = stage.scene();
    for (const auto& [name, record] : LAYOUTS) {
        // The colons belong to the prefix, so a screen whose name merely begins with quest_menu is
        // left out. The label below skips the same 12 characters.
        if (std::string_view(name).starts_with(screen)) {
            const engine::Rect rect = record->getRect();
            auto* box = engine::ColorLayer::create({60, 90, 140, 90}, rect.size());
            box->setPosition(rect.origin());
            scene->addChild(box);
            scene->addChild(RZLabelTTF::createWithLayout(name + screen.size(), *record));
        }
    }
    expectPicture(*stage.picture(), "tests/ui/pictures/layout.png");
}

// The kinds of arguments that a text asks for.
std::string kindsOf(const std::string& text) {
    // "%%" is matched too and dropped later; otherwise "100%% done" would seem to hold the
    // conversion "% d". Whole numbers of any notation count as d: "%s: %03d%% of %.1f" gives
    // "sdf".
    static const std::regex conversion("%[-+ #0]*[0-9]*(?:\\.[0-9]+)?[hljzt]*([diuxXfs%])");
    std::string kinds;
    for (std::sregex_iterator at(text.begin(), text.end(), conversion), end; at != end; ++at) {
        const char kind = *(*at)[1].first;
        if (kind != '%') {
            kinds += kind == 's' || kind == 'f' ? kind : 'd';
        }
    }
    return kinds;
}

TEST(TextTablesTest, everyRecordHoldsItsRow) {
    const auto rows = readTable("src/text/texts.tsv");
    ASSERT_EQ(std::size(TEXTS), rows.size());
    ASSERT_GT(rows.size(), 3900u);
    const std::regex date("%-?[mYHMSR]");
    for (const auto& [name, record] : TEXTS) {
        SCOPED_TRACE(name);
        const Columns& row = rows.at(name);
        // A row is one line of the file, so the table writes a line break as a backslash and an n.
        const std::string text = std::regex_replace(row[3], std::regex("\\\\n"), "\n");
        EXPECT_EQ(record->get(), text);
        const bool isPlain =
            std::string_view(name) == "vinclabattle_ranking::ALLIANCE_RANK_RANK_CLASS_OUT_OF_RANGE";
        // Texts with a date pattern, and the one named above, skip only the check of the format;
        // their wording has been compared already.
        EXPECT_TRUE(isPlain || std::regex_search(text, date) || hasFormat(text, kindsOf(text)))
            << text;
    }
}

// The rows are compared by their text column alone, so a few samples stand here for the other
// fields.
TEST(TextTablesTest, fieldsBesideTheText) {
    const auto& balloon = rzresource::bar::NOTICE_NEW_GOODS.balloon.current();
    EXPECT_EQ(balloon.characterType, rzresource::TutorialPopupResource::TEODRA_NORMAL);
    EXPECT_EQ(balloon.popup, rzresource::TutorialPopupResource::POPUP_STAYS);
    EXPECT_EQ(std::pair(balloon.x, balloon.y), std::pair(115, 200));
    const auto& arrow = rzresource::trail_tutorial::SELECTHELPER_ARROW;
    EXPECT_EQ(arrow.arrow.current().angle, 270);
    EXPECT_STREQ(arrow.get(), "");
    EXPECT_EQ(rzresource::character_detail::HEALTH.fontType.current(), 13);
}

TEST(LayoutTest, points) {
    constexpr Layout row = Layout::japanese(41, 274, 238, 42, nullptr, 3, 2, 2, 1);
    EXPECT_EQ(row.getPoint(), (engine::Point{41, 274}));
    // Half the size is added to the corner: 41 + 238 / 2 = 160 and 274 + 42 / 2 = 295. On a
    // display 568 high, y grows by 568 - 480 = 88, hence 383 below.
    EXPECT_EQ(row.getCenterPoint(), (engine::Point{160, 295}));
    EXPECT_EQ(row.getLeftUpPoint(), (engine::Point{41, 316}));
    EXPECT_EQ(row.getRightPoint(), (engine::Point{279, 274}));
    EXPECT_EQ(row.getPointChangeOrigin({20, 40}), (engine::Point{21, 234}));
    EXPECT_EQ(row.getRelativeCoordinateCenterPoint({20, 40}), (engine::Point{140, 255}));
    EXPECT_EQ(row.getRelativeCoordinateRect({20, 40}), (engine::Rect{21, 234, 238, 42}));
    EXPECT_EQ(row.getCenterPoint({320, 568}), (engine::Point{160, 383}));

    // Odd sizes have their centre on a whole point; a cell's records stand near the upper edge.
    constexpr Layout cell = Layout::japanese(0, 469, 125, 11, nullptr, 3, 2, 2, 1);
    // On a display 60 high the lower edge is 469 + 60 - 480 = 49. The centre would be 62.5 and
    // 54.5; both are rounded down.
    EXPECT_EQ(cell.getCenterPoint({320, 60}), (engine::Point{62, 54}));
    EXPECT_EQ(cell.getRectWithDisplaySize({320, 60}), (engine::Rect{0, 49, 125, 11}));
}

TEST(LayoutTest, aCopyCanBeChanged) {
    Layout copy = rzlayout::header::CRELL;
    copy.setLayoutRect(RZLanguage::LANGUAGE_JAPANESE, 1, 2, 3, 4);
    // Set last, yet it must not show, because each language has its own rectangle.
    copy.setLayoutRect(RZLanguage::LANGUAGE_ENGLISH, 5, 6, 7, 8);
    EXPECT_EQ(copy.getRect(), (engine::Rect{1, 2, 3, 4}));
    EXPECT_EQ(copy.getAlignment(), Layout::FONT_ALIGNMENT_RIGHT);
    EXPECT_EQ(rzlayout::header::CRELL.getRect(), (engine::Rect{23, 463, 60, 10}));
}

TEST(RZLanguageTest, onlyLanguagesWithTextsAreTaken) {
    for (const auto language : {RZLanguage::LANGUAGE_NONE, RZLanguage::LANGUAGE_FRENCH,
                                RZLanguage::LANGUAGE_COUNT, RZLanguage::LANGUAGE_TYPE(77)}) {
        EXPECT_FALSE(RZLanguage::isChangeable(language));
        RZLanguage::setCurrentLanguage(language);
        EXPECT_EQ(RZLanguage::getCurrentLanguage(), RZLanguage::LANGUAGE_JAPANESE);
    }
    EXPECT_STREQ(RZLanguage::getLanguageCode(), "ja");
    EXPECT_EQ(KorvelCommon::m_font_normal, "TT-Folk-Bold");
    EXPECT_EQ(KorvelCommon::m_font_normal_fname, "fob_20140130.ttf");
    EXPECT_EQ(KorvelCommon::m_agreement_android_file, "/agreement_android.txt");
}

TEST(RZLanguageTest, codes) {
    EXPECT_EQ(RZLanguage::getLanguageTypeFromString("ko"), RZLanguage::LANGUAGE_KOREAN);
    // Codes must match exactly, in case and in length.
    for (const char* unknown : {"non", "JA", "", "jaa"}) {
        EXPECT_EQ(RZLanguage::getLanguageTypeFromString(unknown), RZLanguage::LANGUAGE_NONE);
    }
}

}  // namespace
