/*
 * Draws the player's figures from tables that give, for each number, its place, its font and how
 * to read it. init makes one label per row of the table for the header's type, and adds level,
 * name and experience gauge where that type has them. show walks the same table again and writes
 * row i into label i, so both rely on the type that init stores in m_type.
 */
#include "ui/frame/HeaderFigures.h"

#include <algorithm>
#include <span>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/user/UserDataObject.h"
#include "engine/ProgressTimer.h"
#include "text/common.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/header.h"
#include "ui/layout/map_header.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Color3;
using rzlayout::Layout;
namespace header = rzlayout::header;
namespace map_header = rzlayout::map_header;

namespace {

constexpr int kNumberFont = RZLabelAtlas::FONT_TYPE_HEADER_NUMBER;
constexpr int kMapNumberFont = RZLabelAtlas::FONT_TYPE_HEADER_NUMBER02;

constexpr Color3 kManyDigits{255, 234, 0};
constexpr int64_t kTenDigits = 1'000'000'000;

// One row of a table. The value is a plain function pointer, so the lambdas below can capture
// nothing; a negative result is drawn as a dash.
struct Number {
    const Layout& layout;
    int font;
    int64_t (*value)(const UserDataObject& user);
    bool isMoney = false;
};

const Number kPlayer[] = {
    {header::CRELL, kNumberFont, [](const UserDataObject& user) { return user.getCoin(); }, true},
    {header::STONE, kNumberFont,
     [](const UserDataObject& user) { return int64_t{user.getMagicStone()}; }},
};
const Number kMapGame[] = {
    {map_header::TREASURE_POINT, kMapNumberFont,
     [](const UserDataObject&) {
         // What is held back comes off the points, but never more than there are: 500 with 120
         // held back gives 380, with 700 held back it gives 0. The inner max keeps the upper bound
         // from falling below 0, which clamp doesn't allow, so a negative count stays negative and
         // show draws a dash.
         const int64_t points = MapGameEventDataManager::getInstance().getCurrentTreasurePoint();
         return points -
                std::clamp<int64_t>(HeldBack::all().points, 0, std::max<int64_t>(points, 0));
     }},
    {map_header::STONE, kMapNumberFont,
     [](const UserDataObject& user) { return int64_t{user.getMagicStone()}; }},
};
const Number kGashaMedal[] = {
    {header::MEDAL_LIMITED_GASHA_MEDAL, kNumberFont,
     [](const UserDataObject& user) { return int64_t{user.getLimitedGashaMedal()}; }},
    {header::STONE_LIMITED_GASHA_MEDAL, kNumberFont,
     [](const UserDataObject& user) { return int64_t{user.getMagicStone()}; }},
    {header::SUPER_JEWEL_LIMITED_GASHA_MEDAL, kNumberFont,
     [](const UserDataObject& user) { return int64_t{user.getSuperJewel()}; }},
};

// The spans point into the constant tables above, so they stay valid; a type without numbers gets
// an empty one.
std::span<const Number> numbersOf(HEADER_TYPE type) {
    switch (type) {
    case HEADER_NORMAL:
    case HEADER_VINCLA: return kPlayer;
    case HEADER_MAP_GAME: return kMapGame;
    case HEADER_GASHA_MEDAL: return kGashaMedal;
    case HEADER_ALLIANCE: break;
    }
    return {};
}

}  // namespace

HeaderFigures* HeaderFigures::create(HEADER_TYPE type) {
    return engine::make<HeaderFigures>(type);
}

bool HeaderFigures::init(HEADER_TYPE type) {
    m_type = type;
    for (const Number& number : numbersOf(type)) {
        m_numbers.push_back(
            UtilityForLayout::createNumberFromRZLayout("0", number.font, number.layout));
        addChild(m_numbers.back());
    }
    if (type != HEADER_GASHA_MEDAL && type != HEADER_ALLIANCE) {
        addLevel();
        addName();
    }
    if (type == HEADER_NORMAL || type == HEADER_VINCLA) {
        m_experience = UtilityForLayout::createProgressTimerFromRZLayout(header::EXP_GAGE);
        addChild(m_experience);
    }
    return true;
}

void HeaderFigures::addLevel() {
    const bool isMap = m_type == HEADER_MAP_GAME;
    m_level = UtilityForLayout::createNumberFromRZLayout(
        "0", isMap ? RZLabelAtlas::FONT_TYPE_HEADER_LV02 : RZLabelAtlas::FONT_TYPE_HEADER_LV,
        isMap ? map_header::LEVEL : header::LEVEL);
    addChild(m_level);
}

void HeaderFigures::addName() {
    auto look = OneLineText::Look::of(m_type == HEADER_MAP_GAME ? map_header::USER_NAME
                                                                : header::USER_NAME);
    look.isPlain = true;
    m_name = RZSlideText::create(rzresource::common::INITIAL_TITLE, look);
    m_name->setAnchorPoint({0.5f, 0.5f});
    m_name->setPosition(header::USER_NAME.getCenterPoint());
    m_name->startInnerScheduler();
    addChild(m_name);
}

void HeaderFigures::show(const UserDataObject& user) {
    const auto numbers = numbersOf(m_type);
    for (size_t i = 0; i < numbers.size(); ++i) {
        const int64_t value = numbers[i].value(user);
        // Money from 1,000,000,000 on goes through bigintToString10Digits and turns yellow;
        // 999,999,999 is still written out in white. The colour is set on each pass, so a sum that
        // shrinks turns white again.
        const bool isLong = numbers[i].isMoney && value >= kTenDigits;
        m_numbers[i]->setString(isLong      ? UtilityForKorvel::bigintToString10Digits(value)
                                : value < 0 ? "-"
                                            : std::to_string(value));
        m_numbers[i]->setColor(isLong ? kManyDigits : RZLabelAtlas::FONT_COLOR_WHITE);
    }
    if (m_level) {
        showLevel(user.getRank());
    }
    // An empty name leaves the old text, and an unchanged one doesn't restart the sliding.
    if (m_name && !user.getUserName().empty() && m_name->getText() != user.getUserName()) {
        m_name->setText(user.getUserName());
        m_name->startInnerScheduler();
    }
    // Progress within the level: from 1000 to 1500 with 1200 reached is 200 / 500, or 40 percent.
    // With no span between the two the gauge keeps its last state, as there is nothing to divide
    // by.
    const int64_t needed = user.getNextExperience() - user.getStartExperience();
    if (m_experience && needed != 0) {
        m_experience->setPercentage(
            static_cast<float>(user.getCurrentExperience() - user.getStartExperience()) /
            static_cast<float>(needed) * 100);
    }
}

void HeaderFigures::showLevel(int level) {
    constexpr int kMaxThreeDigits = 999;
    const bool isMap = m_type == HEADER_MAP_GAME;
    const Layout& place = isMap ? map_header::LEVEL : header::LEVEL;
    m_level->setString(std::to_string(level));
    // A level of 1000 or more moves to the wide layout at 0.9 of the size. The other branch sets
    // scale, place and alignment anew, so the label doesn't keep the small size at 999.
    if (level > kMaxThreeDigits) {
        const Layout& wide =
            isMap ? map_header::LEVEL_OVER_TRIPLE_NINE : header::LEVEL_OVER_TRIPLE_NINE;
        m_level->setScale(0.9f);
        m_level->setPosition(wide.getPoint());
    } else {
        m_level->setScale(1);
        m_level->setPosition({place.getPoint().x, place.getCenterPoint().y});
        m_level->setAlignment(place.getRect(), place.getAlignment());
    }
}
