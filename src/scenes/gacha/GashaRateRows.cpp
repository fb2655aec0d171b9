/*
 * Turns the chances of a gacha into a flat list of rows, each with a height known at once and a
 * function that builds its node later. createAll sets the order and gets its rows from the
 * functions above it; their builders hold copies of what they show, so they can run when the rates
 * are gone. The frame of a table has no node of its own: each row from categoryRow to footRow
 * draws its slice. Entries that can't be shown come as rows without a builder, which createAll
 * drops at the end.
 */
#include "scenes/gacha/GashaRateRows.h"

#include <array>

#include "db/models/MasterTable.h"
#include "db/models/MissingText.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/bar.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/bar.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;
namespace text = rzresource::bar;

namespace {

using Category = GashaRates::Category;
using Pattern = FontCodes::FONT_PATTERN;

constexpr float kWidth = GashaRateRow::WIDTH;
constexpr float kMiddle = kWidth / 2;
constexpr float kLine = 20;
constexpr float kNumberX = 250;  // where chances end

struct Look {
    int number;  // in its pictures
    const rzresource::StringResource& name;
    const rzlayout::Layout& layout;
};

// The category's value is the index, so the entries must stand in the order of Category's values,
// and a new category needs an entry here before it gets a row.
const Look& lookOf(Category category) {
    static const std::array looks{
        Look{1, text::GASHA_RATE_CATEGORY_CHOVANTRA, rzlayout::bar::GASHA_RATE_CATEGORY_CHOVANTRA},
        Look{2, text::GASHA_RATE_CATEGORY_VANTRA, rzlayout::bar::GASHA_RATE_CATEGORY_VANTRA},
        Look{3, text::GASHA_RATE_CATEGORY_NORMAL, rzlayout::bar::GASHA_RATE_CATEGORY_NORMAL}};
    return looks[static_cast<size_t>(category)];
}

// A frame goes on through several rows: each shows a band of it, stretched to its height.
void addBand(Node* row, const std::string& file, float width, float height, float y = 0) {
    constexpr float kTop = 8;
    // Cuts the strip from 8 to 12 below the picture's top and stretches only the line at 9.
    // categoryRow stretches the same line, so the sides of a frame go on unchanged from its head
    // into the rows below.
    auto* const band =
        engine::NineSlice::create(file, {0, kTop, width, 4}, {0, kTop + 1, width, 1});
    band->setContentSize({width, height});
    UtilityForKorvel::addChildAt(row, band, {kMiddle, y}, {0.5f, 0});
}

Node* createGround(float height) {
    Node* row = Node::create();
    // addText and addStars read this height to centre what they add, so it has to be set before
    // they are called.
    row->setContentSize({kWidth, height});
    addBand(row, "steeringInformation_bg_bace.png", kWidth, height);
    return row;
}

// The frame of a table.
constexpr float kFrame = 295;

std::string frameOf(Category category) {
    return formatText("gasha_rate_content_bg_%02d.png", lookOf(category).number);
}

Node* createGround(float height, Category category) {
    Node* row = createGround(height);
    addBand(row, frameOf(category), kFrame, height);
    return row;
}

// Every other row is dark.
Node* createLine(float height, Category category, bool isDark) {
    constexpr float kLineWidth = 277;
    Node* row = createGround(height, category);
    const int number = lookOf(category).number;
    addBand(row, formatText("gasha_rate_line_%02d_01.png", number), kLineWidth, height);
    if (isDark) {
        // Two less in height and one up leave 1 free at both edges: in a row of 20 the dark band
        // goes from 1 to 19.
        addBand(row, formatText("gasha_rate_line_%02d_02.png", number), kLineWidth, height - 2, 1);
    }
    return row;
}

void addSlidingText(Node* row, const std::string& words, const engine::Point& place, float width,
                    Pattern pattern, const engine::Point& anchor) {
    constexpr int kHeight = 20;
    RZSlideText* const text = RZSlideText::create(
        words, {.width = static_cast<int>(width), .height = kHeight, .pattern = pattern});
    text->startInnerScheduler();
    UtilityForKorvel::addChildAt(row, text, place, anchor);
}

void addText(Node* row, const std::string& words, float x, const engine::Point& anchor,
             Pattern pattern = FontCodes::FONT_PATTERN_12,
             FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL) {
    UtilityForKorvel::addChildAt(row, RZLabelTTF::createWithColor(words, pattern, color),
                                 {x, row->getContentSize().height / 2}, anchor);
}

constexpr engine::Point kLeft{0, 0.5f};
constexpr engine::Point kCentre{0.5f, 0.5f};
constexpr engine::Point kRight{1, 0.5f};

GashaRateRow titleRow(const std::string& title, bool isMain) {
    constexpr float kHeight = 26;
    return {kHeight, [=] {
                constexpr engine::Point kPlace{kMiddle, kHeight / 2};
                Node* row = createGround(kHeight);
                Node* const plate = UtilityForKorvel::addChildAt(
                    row,
                    UtilityForLayout::safeCreateForCCSprite(isMain ? "mission_pop_ttl_bg.png"
                                                                   : "gasha_rate_br.png"),
                    kPlace);
                // The width follows from the plate, as the two kinds of title have different
                // pictures; 8 less leaves 4 free on either side of the centred text.
                addSlidingText(row, title, kPlace, plate->getContentSize().width - 8,
                               FontCodes::FONT_PATTERN_14, kCentre);
                return row;
            }};
}

GashaRateRow descriptionRow(const std::string& description) {
    constexpr float kTextWidth = 280;
    // The height must be known before the row is built, so the text is laid out once just to
    // measure it and again by the builder. Both go through this function, so that the measure fits
    // what is shown.
    const auto create = [description] {
        return RZTextArea::createTextAreaAutoResizeHeight(description, kTextWidth, {});
    };
    const float height = create()->getContentSize().height + 10;
    return {height, [=] {
                Node* row = createGround(height);
                UtilityForKorvel::addChildAt(row, create(), {kMiddle, height / 2});
                return row;
            }};
}

GashaRateRow categoryRow(Category category, const std::string& probability) {
    constexpr float kHeight = 26;
    return {kHeight, [=] {
                const Look& look = lookOf(category);
                Node* row = createGround(kHeight);
                // Takes the upper 10 of the frame and stretches its line at 9 until the head is 26
                // high; what lies above that line keeps its shape.
                auto* const top = engine::NineSlice::create(frameOf(category), {0, 0, kFrame, 10},
                                                            {0, 9, kFrame, 1});
                top->setContentSize({kFrame, kHeight});
                UtilityForKorvel::addChildAt(row, top, {kMiddle, kHeight / 2});
                UtilityForKorvel::addChildAt(row,
                                             UtilityForLayout::safeCreateForCCSprite(formatText(
                                                 "gasha_rate_document_%02d.png", look.number)),
                                             {28, kHeight / 2});
                addText(row, look.name, 48, kLeft, look.layout.getFontPattern(),
                        look.layout.getFontColor());
                addText(row, text::GASHA_RATE_CHARACTER_TOTAL, 155, kLeft);
                addText(row, probability, kNumberX, kRight);
                return row;
            }};
}

GashaRateRow footRow(Category category) {
    constexpr float kHeight = 8;
    return {kHeight, [=] {
                Node* row = createGround(kHeight);
                Sprite* foot = UtilityForLayout::safeCreateForCCSprite(frameOf(category));
                // The part of the picture from 90 to 98 closes the table. It isn't stretched, so
                // the height of this row must stay that of the part.
                foot->setTextureRect({0, 90, kFrame, kHeight});
                UtilityForKorvel::addChildAt(row, foot, {kMiddle, kHeight / 2});
                return row;
            }};
}

void addStars(Node* row, const GashaRates::Rarity& rarity) {
    constexpr float kFirst = 24;
    constexpr float kStar = 15;
    // The stars stand 15 apart and the plus takes the next place after them: with three stars
    // these are at 24, 39 and 54 and the plus at 69.
    for (int i = 0; i < rarity.stars; ++i) {
        UtilityForKorvel::addChildAt(
            row,
            UtilityForLayout::safeCreateForCCSprite(
                rzlayout::bar::FEATURED_CHARACTER_RARITY.getFilename()),
            {kFirst + kStar * static_cast<float>(i), row->getContentSize().height / 2});
    }
    RZSSPlayer* const plus =
        rarity.isPlus ? RZSSPlayer::create("super_evolution_characterdetail_plus.ssd", 1) : nullptr;
    if (plus) {
        // The plus is an animation, paused before it is added so that it stands still beside the
        // stars.
        plus->tail();
        plus->pause();
        UtilityForKorvel::addChildAt(
            row, plus,
            {kFirst + kStar * static_cast<float>(rarity.stars), row->getContentSize().height / 2});
    }
}

GashaRateRow rarityRow(Category category, const GashaRates::Rarity& rarity,
                       const GashaRates::Share& share) {
    return {kLine, [=] {
                Node* row = createGround(kLine, category);
                addStars(row, rarity);
                // A count of 0 leaves the number out. createAll relies on this in the tables of
                // characters, where it sets the count to 0 and only the chance is shown.
                if (share.count > 0) {
                    addText(row, formatText(text::GASHA_RATE_CHARACTER_NUM.get(), share.count), 155,
                            kCentre);
                }
                addText(row, share.probability, kNumberX, kRight);
                return row;
            }};
}

GashaRateRow trademarkRow(int trademark, const std::string& probability) {
    namespace common = rzresource::common;
    static constexpr std::array names{
        &common::CHARACTER_TRADEMARK_STRENGTH, &common::CHARACTER_TRADEMARK_TECHNIQUE,
        &common::CHARACTER_TRADEMARK_AGILITY, &common::CHARACTER_TRADEMARK_SPILIT,
        &common::CHARACTER_TRADEMARK_INTELLIGENCE};
    // Trademarks count from 1, so 1 takes names[0] and 5 takes names[4]. Anything else gives a row
    // without a builder, which createAll removes.
    if (trademark < 1 || trademark > static_cast<int>(names.size())) {
        return {0, nullptr};
    }
    const std::string name = names[static_cast<size_t>(trademark) - 1]->get();
    return {kLine, [=] {
                Node* row = createGround(kLine);
                addText(row, name, kMiddle - 5, kRight);
                addText(row, probability, kNumberX, kRight);
                return row;
            }};
}

GashaRateRow characterRow(Category category, const GashaRates::Character& character, bool isDark) {
    constexpr float kSecondLine = 13;
    const auto* const known = masterRow<MstCharacterModel>(character.id);
    // A character that the master data doesn't know has no name to show, so its row gets no
    // builder either. The names of a known one are copied below, and the builder needn't look it
    // up again.
    if (!known) {
        return {0, nullptr};
    }
    std::string name = known->name;
    const std::string epithet = textOrNothing(known->subName);
    if (!character.illustName.empty()) {
        name += " " + character.illustName;
    }
    // A row with an epithet is 33 high, one without it 20. The builder tests the same string, so
    // height and content agree.
    const float height = epithet.empty() ? kLine : kLine + kSecondLine;
    return {height, [=] {
                Node* row = createLine(height, category, isDark);
                const auto add = [row](const std::string& words, float y, Pattern pattern) {
                    constexpr float kNameWidth = 200;
                    addSlidingText(row, words, {22, y}, kNameWidth, pattern, kLeft);
                };
                add(name, kLine / 2, FontCodes::FONT_PATTERN_12);
                if (!epithet.empty()) {
                    // This gives 20 + 6.5 - 2 = 24.5, while the name stays at 10 whether there is
                    // an epithet or not.
                    add(epithet, kLine + kSecondLine / 2 - 2, FontCodes::FONT_PATTERN_8);
                }
                // Here the chance ends at 288 rather than at kNumberX: the name may take the room
                // from 22 to 222.
                addText(row, character.probability, kWidth - 22, kRight);
                return row;
            }};
}

}  // namespace

// First the chances by rarity, then those by trademark, then those of each character. A group thus
// appears twice, each time opened by categoryRow and closed by footRow, which have to come in
// pairs for the frame to be whole.
std::vector<GashaRateRow> GashaRateRow::createAll(const GashaRates& rates) {
    std::vector<GashaRateRow> rows{titleRow(rates.title, true)};
    if (!rates.description.empty()) {
        rows.push_back(descriptionRow(rates.description));
    }
    rows.push_back(titleRow(text::GASHA_RATE_OF_RARITY, false));
    for (const GashaRates::Group& group : rates.groups) {
        rows.push_back(categoryRow(group.category, group.probability));
        // The rarities are walked from the last key to the first, here and in the tables of
        // characters, so both parts show them in the same order.
        for (auto share = group.rarities.rbegin(); share != group.rarities.rend(); ++share) {
            rows.push_back(rarityRow(group.category, share->first, share->second));
        }
        rows.push_back(footRow(group.category));
    }
    rows.push_back(titleRow(text::GASHA_RATE_OF_TRADEMARK, false));
    for (const auto& [trademark, probability] : rates.trademarks) {
        rows.push_back(trademarkRow(trademark, probability));
    }
    rows.push_back(titleRow(text::GASHA_RATE_OF_CHARACTER, false));
    for (const GashaRates::Group& group : rates.groups) {
        // Without this a group that names no characters would show as an empty frame.
        if (group.characters.empty()) {
            continue;
        }
        rows.push_back(categoryRow(group.category, group.probability));
        for (auto list = group.characters.rbegin(); list != group.characters.rend(); ++list) {
            // A rarity may have characters but no share of its own; its row then shows what an
            // empty Share holds.
            const auto share = group.rarities.find(list->first);
            GashaRates::Share told =
                share == group.rarities.end() ? GashaRates::Share() : share->second;
            told.count = 0;  // said above
            rows.push_back(rarityRow(group.category, list->first, told));
            bool isDark = false;
            for (const GashaRates::Character& character : list->second) {
                rows.push_back(characterRow(group.category, character, isDark));
                // The shade changes only after a row that will be shown. With a known, an unknown
                // and a known character isDark goes false, true, true: the unknown one is dropped
                // and the two that remain are light and dark.
                isDark = isDark != (rows.back().build != nullptr);
            }
        }
        rows.push_back(footRow(group.category));
    }
    // Whoever shows the list may call every build without a test, since calling an empty
    // std::function throws. It comes last because the loop above looks at the builder of the row
    // just added.
    std::erase_if(rows, [](const GashaRateRow& row) { return !row.build; });
    return rows;
}
