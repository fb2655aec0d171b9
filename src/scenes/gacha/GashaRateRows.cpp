#include "scenes/gacha/GashaRateRows.h"

#include <array>

#include "db/models/MasterTable.h"
#include "db/models/MissingText.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/bar.h"
#include "text/common.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/bar.h"
#include "ui/richtext/RZTextArea.h"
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
    const char* icon;
    const rzresource::StringResource& name;
    const rzlayout::Layout& layout;
    engine::Color4 ground;
};

const Look& lookOf(Category category) {
    static const std::array looks{Look{"gasha_rate_document_01.png",
                                       text::GASHA_RATE_CATEGORY_CHOVANTRA,
                                       rzlayout::bar::GASHA_RATE_CATEGORY_CHOVANTRA,
                                       {92, 30, 24, 255}},
                                  Look{"gasha_rate_document_02.png",
                                       text::GASHA_RATE_CATEGORY_VANTRA,
                                       rzlayout::bar::GASHA_RATE_CATEGORY_VANTRA,
                                       {88, 68, 20, 255}},
                                  Look{"gasha_rate_document_03.png",
                                       text::GASHA_RATE_CATEGORY_NORMAL,
                                       rzlayout::bar::GASHA_RATE_CATEGORY_NORMAL,
                                       {58, 58, 64, 255}}};
    return looks[static_cast<size_t>(category)];
}

Node* createGround(float height, const engine::Color4& color = {40, 28, 16, 255}) {
    Node* row = Node::create();
    row->setContentSize({kWidth, height});
    row->addChild(engine::ColorLayer::create(color, {kWidth, height}));
    return row;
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
                Node* row = createGround(kHeight);
                UtilityForKorvel::addChildAt(
                    row,
                    UtilityForLayout::safeCreateForCCSprite(isMain ? "mission_pop_ttl_bg.png"
                                                                   : "gasha_rate_br.png"),
                    {kMiddle, kHeight / 2});
                addText(row, title, kMiddle, kCentre, FontCodes::FONT_PATTERN_14);
                return row;
            }};
}

GashaRateRow descriptionRow(const std::string& description) {
    constexpr float kTextWidth = 280;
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
                Node* row = createGround(kHeight, look.ground);
                UtilityForKorvel::addChildAt(
                    row, UtilityForLayout::safeCreateForCCSprite(look.icon), {28, kHeight / 2});
                addText(row, look.name, 48, kLeft, look.layout.getFontPattern(),
                        look.layout.getFontColor());
                addText(row, text::GASHA_RATE_CHARACTER_TOTAL, 155, kLeft);
                addText(row, probability, kNumberX, kRight);
                return row;
            }};
}

void addStars(Node* row, const GashaRates::Rarity& rarity) {
    constexpr float kFirst = 24;
    constexpr float kStar = 15;
    for (int i = 0; i < rarity.stars; ++i) {
        UtilityForKorvel::addChildAt(
            row,
            UtilityForLayout::safeCreateForCCSprite(
                rzlayout::bar::FEATURED_CHARACTER_RARITY.getFilename()),
            {kFirst + kStar * static_cast<float>(i), row->getContentSize().height / 2});
    }
    if (rarity.isPlus) {
        addText(row, "+", kFirst + kStar * static_cast<float>(rarity.stars), kCentre,
                FontCodes::FONT_PATTERN_14, FontCodes::FONT_COLOR_YELLOW);
    }
}

GashaRateRow rarityRow(Category category, const GashaRates::Rarity& rarity,
                       const GashaRates::Share& share) {
    return {kLine, [=] {
                Node* row = createGround(kLine, lookOf(category).ground);
                addStars(row, rarity);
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

GashaRateRow characterRow(const GashaRates::Character& character, bool isDark) {
    constexpr float kSecondLine = 13;
    const auto* const known = masterRow<MstCharacterModel>(character.id);
    if (!known) {
        return {0, nullptr};
    }
    std::string name = known->name;
    const std::string epithet = textOrNothing(known->subName);
    if (!character.illustName.empty()) {
        name += " " + character.illustName;
    }
    const float height = epithet.empty() ? kLine : kLine + kSecondLine;
    return {height, [=] {
                Node* row = createGround(height, isDark ? engine::Color4{34, 24, 14, 255}
                                                        : engine::Color4{48, 34, 20, 255});
                const auto add = [row](const std::string& words, float y, Pattern pattern) {
                    constexpr float kNameWidth = 200;
                    RZLabelTTF* label = RZLabelTTF::createNormalFont(words, pattern);
                    label->scaleToFitWidth(kNameWidth);
                    UtilityForKorvel::addChildAt(row, label, {16, y}, kLeft);
                };
                add(name, kLine / 2, FontCodes::FONT_PATTERN_12);
                if (!epithet.empty()) {
                    add(epithet, kLine + kSecondLine / 2 - 2, FontCodes::FONT_PATTERN_8);
                }
                addText(row, character.probability, kWidth - 22, kRight);
                return row;
            }};
}

}  // namespace

std::vector<GashaRateRow> GashaRateRow::createAll(const GashaRates& rates) {
    std::vector<GashaRateRow> rows{titleRow(rates.title, true)};
    if (!rates.description.empty()) {
        rows.push_back(descriptionRow(rates.description));
    }
    rows.push_back(titleRow(text::GASHA_RATE_OF_RARITY, false));
    for (const GashaRates::Group& group : rates.groups) {
        rows.push_back(categoryRow(group.category, group.probability));
        for (auto share = group.rarities.rbegin(); share != group.rarities.rend(); ++share) {
            rows.push_back(rarityRow(group.category, share->first, share->second));
        }
    }
    rows.push_back(titleRow(text::GASHA_RATE_OF_TRADEMARK, false));
    for (const auto& [trademark, probability] : rates.trademarks) {
        rows.push_back(trademarkRow(trademark, probability));
    }
    rows.push_back(titleRow(text::GASHA_RATE_OF_CHARACTER, false));
    for (const GashaRates::Group& group : rates.groups) {
        if (group.characters.empty()) {
            continue;
        }
        rows.push_back(categoryRow(group.category, group.probability));
        for (auto list = group.characters.rbegin(); list != group.characters.rend(); ++list) {
            const auto share = group.rarities.find(list->first);
            rows.push_back(
                rarityRow(group.category, list->first,
                          share == group.rarities.end() ? GashaRates::Share() : share->second));
            bool isDark = false;
            for (const GashaRates::Character& character : list->second) {
                rows.push_back(characterRow(character, isDark));
                isDark = isDark != (rows.back().build != nullptr);
            }
        }
    }
    std::erase_if(rows, [](const GashaRateRow& row) { return !row.build; });
    return rows;
}
