/*
 * Builds one tab of the panel at a time and polls its sliders instead of listening to them. build
 * throws away all children, fills m_rows afresh and adds the sliders; update then reads those
 * sliders on each frame to refresh the levels or figures, the medals needed and the yes button.
 * The chosen amounts live in the sliders alone, so a change of tab drops them. A tap on yes hands
 * them to the raise action. When show gets the character again, it rebuilds the same tab and
 * compares the old starting values with the new ones to find what to celebrate.
 */
#include "scenes/character/CoopRaisePanel.h"

#include "data/character/CharacterDataFactory.h"
#include "data/coop/CoopFigures.h"
#include "data/user/UserCurrencies.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/ColorLayer.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_box.h"
#include "text/character_detail.h"
#include "text/common.h"
#include "text/reinforce_confirm.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::ColorLayer;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace CoopAbilities;
namespace texts = rzresource::character_detail;

namespace {

constexpr engine::Size kSize{280, 430};
constexpr engine::Size kGround{262, 216};
constexpr Point kPanelCorner{0, 0};
constexpr Point kMiddle{0.5f, 0.5f};
constexpr engine::Color4 kBlack{0, 0, 0, 255};

struct Material {
    std::string name;
    std::string picture;
};

// Finds the name and picture of what a slider spends. Luck has an item model of its own, the ways
// before it ask getMaterialId, and the figures count up from the first plus item: HEALTH gives
// 9001, the way after it 9002. This relies on LUCK lying before HEALTH in the enumeration.
Material materialOf(const ShownCharacter& character, Way way) {
    if (way == LUCK) {
        const auto drop =
            MstLimitBreakItemModel::getItemModel(MstLimitBreakItemModel::ITEM_TYPE_LUCK_DROP,
                                                 MstLimitBreakItemModel::UNIQUE_ID_LUCK_DROP);
        return {drop.name, "item_t_LuckDrop.png"};
    }
    constexpr int kFirstPlusItem = 9001;
    const int id = way < LUCK ? getMaterialId(character, way) : kFirstPlusItem + way - HEALTH;
    const auto item = CharacterDataFactory::createCharacterDataFromMasterData(id);
    return {item ? item->name : "", UtilityForCharacter::getCharacterIconFilename(id)};
}

RZLabelTTF* addLabel(Node* parent, const std::string& text, const Point& place, const Point& anchor,
                     FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL) {
    RZLabelTTF* label = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_10);
    label->setColor(color);
    addChildAt(parent, label, place, anchor);
    return label;
}

}  // namespace

CoopRaisePanel* CoopRaisePanel::create(const ShownCharacter& character, int priority,
                                       const Actions& actions) {
    return engine::make<CoopRaisePanel>(character, priority, actions);
}

bool CoopRaisePanel::init(const ShownCharacter& character, int priority, const Actions& actions) {
    if (!Node::init()) {
        return false;
    }
    m_character = character;
    m_priority = priority;
    m_actions = actions;
    setContentSize(kSize);
    build(Tab::Skills);
    scheduleUpdate();
    return true;
}

// Starts a tab from nothing, whether for the first display, a change of tab or a raised character.
// The order matters: the rows come before the sliders that read their ranges, the sliders before
// the conditions that disable them, and the medals and buttons before update, which writes to
// m_needed and m_yes without a check.
void CoopRaisePanel::build(Tab tab) {
    removeAllChildren();
    m_tab = tab;
    // A burst was a child too and is gone now, so its end can't be relied on to clear the flag.
    // Left set, it would keep isCelebrating true.
    m_isCelebrating = false;
    // This count stays fixed until the next build, and isOutdated measures against it.
    m_medals = UserCurrencies::getCoopMedalQuantity();
    addTabs();
    constexpr Point kPlate{7, 328.5f};
    addChildAt(this, safeCreateForCCSprite("common_character_window_wata_bg_wide.png"), kPlate,
               kPanelCorner);
    auto* icon = RZCharacterIconSprite::create(*m_character.whole);
    addChildAt(this, icon, kPlate + Point{9, 3.5f}, kPanelCorner);
    auto* ground = ColorLayer::create(kBlack, kGround);
    addChildAt(this, ground, {9, 109}, kPanelCorner);
    constexpr float kLine = 18;
    for (int i = 0; i < kRows; ++i) {
        // The three ways of a tab follow one another in the enumeration, so the first way and the
        // row number are enough to find each.
        const Way way = static_cast<Way>((tab == Tab::Skills ? CAPTAIN_SKILL : HEALTH) + i);
        // Replacing the whole row also sets its child pointers to null. The old ones point to
        // children just removed, and getAdded takes a null slider as nothing chosen.
        m_rows[i] = {.way = way, .range = getRange(m_character, way)};
        const float y = kPlate.y + 50 - kLine * static_cast<float>(i);
        if (tab == Tab::Skills) {
            addSkillRow(m_rows[i], y);
        } else {
            addFigureRow(m_rows[i], y);
        }
    }
    addSliders(ground);
    if (tab == Tab::Figures && !isOpenForFigures(*m_character.whole)) {
        addConditions(ground);
    }
    addMedals();
    addButtons();
    // Several labels were created empty; this fills them without waiting for the next frame.
    update(0);
}

void CoopRaisePanel::addTabs() {
    const struct {
        Tab tab;
        const char* name;
        float x;
    } tabs[] = {{Tab::Skills, "skill", 17}, {Tab::Figures, "status", 140}};
    for (const auto& [tab, name, x] : tabs) {
        // The open tab is a plain picture without a callback, so tapping it can't rebuild the
        // panel and lose what is chosen.
        if (tab == m_tab) {
            addChildAt(this,
                       safeCreateForCCSprite(
                           formatText("fight_together_btn_tab_reinforce_%s_on.png", name)),
                       {x, 400}, kPanelCorner);
            continue;
        }
        RZCommonButton* button = RZCommonButton::createImageButton(
            formatText("fight_together_btn_tab_reinforce_%s.png", name),
            RZCommonButton::BUTTON_MEDIUM);
        button->setAnchorPoint(kPanelCorner);
        button->setPosition({x, 400});
        button->setCallback([this, tab = tab] {
            SoundManager::playTapSE();
            build(tab);
        });
        addChild(UtilityForLayout::packageCommonButton(button, m_priority));
    }
}

// ---- what he is like ----------------------------------------------------------------------------

void CoopRaisePanel::addSkillRow(Row& row, float y) {
    // The way itself is the index, so the ways of this tab must count from 0 in this order.
    constexpr const char* kNames[] = {"captain", "skill", "luck"};
    constexpr float kLeft = 147;
    constexpr Point kMiddleLeft{0, 0.5f};
    Sprite* caption =
        safeCreateForCCSprite(formatText("fight_together_text_lv_%s.png", kNames[row.way]));
    addChildAt(this, caption, {kLeft, y}, {1, 0.5f});
    row.level = RZLabelAtlas::create("0", RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW);
    // Luck is a bare number: its levels stay empty and its gauge null, which is why showProgress
    // must return before it touches them.
    if (row.way == LUCK) {
        addChildAt(this, row.level, {kLeft, y}, kMiddleLeft);
        return;
    }
    row.levels = readLevels(m_character, row.way);
    Sprite* ground = safeCreateForCCSprite("reinforce_confirm_base_gauge_bg_pirates.png");
    addChildAt(this, ground, {kLeft, y}, kMiddleLeft);
    const engine::Size size = ground->getContentSize();
    // The gauge leaves room for the level.
    constexpr float kMostWidth = 90;
    // A picture 120 wide is squeezed to 90 by a scale of 0.75; a narrower one keeps its size. The
    // gauge is a child of the ground and shrinks with it, while the labels are children of the
    // panel so that their text keeps its shape.
    const float width = std::min(size.width, kMostWidth);
    ground->setScaleX(width / std::max(1.0f, size.width));
    row.gauge = engine::ProgressTimer::create(
        safeCreateForCCSprite("reinforce_confirm_base_gauge_pirates.png"));
    row.gauge->setMidpoint(kPanelCorner);
    row.gauge->setBarChangeRate({1, 0});
    addChildAt(ground, row.gauge, UtilityForKorvel::getNodeCenter(size));
    row.remaining = addLabel(this, "", {kLeft + width / 2, y}, kMiddle);
    row.highest =
        addChildAt(this, safeCreateForCCSprite("common_lv_max.png"), {kLeft + width / 2, y});
    addChildAt(this, row.level, {kLeft + width + 4, y}, kMiddleLeft);
    Node* most = RZLabelAtlas::create(formatText("/%d", static_cast<int>(row.levels.size())),
                                      RZLabelAtlas::FONT_TYPE_NUMBER_14);
    addChildAt(this, most, {kLeft + width + 12, y}, kMiddleLeft);
}

void CoopRaisePanel::addFigureRow(Row& row, float y) {
    namespace box = rzresource::character_box;
    const rzresource::StringResource* const names[] = {&box::HEALTH_LABEL, &box::ATTACK_LABEL,
                                                       &box::RESTORATION_LABEL};
    addLabel(this, *names[row.way - HEALTH], {112, y}, {1, 0.5f});
    row.value = addLabel(this, "", {158, y}, {1, 0.5f});
    row.plus = addLabel(this, "", {198, y}, {1, 0.5f}, FontCodes::FONT_COLOR_YELLOW);
    addLabel(this,
             formatText(rzresource::reinforce_confirm::STATUSUP_POPUP_MAX.get(),
                        static_cast<int>(CharacterDataLite::PLUS_STATUS_COOP_MAX)),
             {204, y}, {0, 0.5f});
}

// Shows the level he would have with the chosen amount added. For luck, or when no levels were
// read, the plain value takes the place of the level; otherwise getProgress finds where the value
// lies among the levels.
void CoopRaisePanel::showProgress(Row& row) {
    const int value = row.range.begin + getAdded(row);
    if (row.way == LUCK || row.levels.empty()) {
        row.level->setString(std::to_string(value));
        return;
    }
    const Progress progress = getProgress(row.levels, value);
    row.gauge->setPercentage(static_cast<float>(progress.percent));
    // The mark for the highest level and the text for what remains share one place, so just one of
    // them may be visible.
    row.highest->setVisible(progress.isHighest());
    row.remaining->setVisible(!progress.isHighest());
    row.remaining->setString(
        formatText(texts::COOP_REINFORCE_SKILL_REMAIN_VALUE.get(), progress.remaining));
    row.level->setString(std::to_string(progress.level));
}

// Gives getCoopFigures the full plus, what he has and what is chosen together: with 10 to begin
// with and 3 more chosen, the row shows +13. The rows must stand in the order health, attack,
// restoration, as pluses is filled by position.
void CoopRaisePanel::showFigures() {
    const auto plus = [this](int row) { return m_rows[row].range.begin + getAdded(m_rows[row]); };
    const CoopFigures pluses{plus(0), plus(1), plus(2)};
    const auto figures = getCoopFigures(*m_character.record, *m_character.whole, pluses);
    const int values[] = {figures ? figures->health : 0, figures ? figures->attack : 0,
                          figures ? figures->restoration : 0};
    for (int i = 0; i < kRows; ++i) {
        m_rows[i].value->setString(std::to_string(values[i]));
        m_rows[i].plus->setString(formatText("+%d", plus(i)));
    }
}

// ---- what is chosen -----------------------------------------------------------------------------

void CoopRaisePanel::addSliders(Node* ground) {
    constexpr float kRow = kGround.height / kRows;
    for (int i = 0; i < kRows; ++i) {
        Row& row = m_rows[i];
        const Material material = materialOf(m_character, row.way);
        // The slider starts at its minimum, the value he already has, so it can raise but not
        // lower, and getAdded begins at 0.
        row.slider =
            RZSliderPopupItem::create(safeCreateForCCSprite(material.picture), material.name,
                                      {.value = row.range.begin,
                                       .minimum = row.range.begin,
                                       .maximum = row.range.greatest,
                                       .labelOffsetX = -30});
        // A row is 216 / 3 = 72 high and y grows upwards, so the rows start at 144, 72 and 0 from
        // the first to the last.
        const float bottom = kRow * static_cast<float>(kRows - 1 - i);
        addChildAt(ground, row.slider, {kGround.width / 2, bottom}, {0.5f, 0});
        addLabel(ground, formatText(texts::COOP_REINFORCE_POPUP_STOCK_VALUE.get(), row.range.stock),
                 {200, bottom + 45}, kMiddle);
        const std::string cost =
            formatText("*%d", CharacterDataLite::COOP_PLUS_STATUS_COST_PER_ONE);
        if (Node* price = row.way < HEALTH ? nullptr
                                           : RZLabelAtlas::create(
                                                 cost, RZLabelAtlas::FONT_TYPE_NUMBER_SKILLBOOKS)) {
            addChildAt(ground, price, {8, bottom + 6}, kPanelCorner);
        }
        if (i > 0) {
            addChildAt(ground, safeCreateForCCSprite("popup_line_01.png"),
                       {kGround.width / 2, bottom + kRow}, kMiddle);
        }
    }
}

// Only who has grown enough by himself can be raised further.
void CoopRaisePanel::addConditions(Node* panel) {
    // The shade is just drawn over the sliders, so they are disabled as well. While they stay at
    // their minimum no medals are needed, and update keeps the yes button off.
    for (const Row& row : m_rows) {
        row.slider->getSlider()->setEnabled(false);
    }
    constexpr engine::Color4 kShade{0, 0, 0, 230};
    Node* ground = addChildAt(panel, ColorLayer::create(kShade, kGround), {0, 0}, kPanelCorner);
    const CharacterDataDetail& whole = *m_character.whole;
    const int sum = whole.healthPlus + whole.attackDamagePlus + whole.restorationPlus;
    const float middle = kGround.width / 2;
    addChildAt(ground, safeCreateForCCSprite("fight_together_label_conditions.png"), {middle, 180});
    const std::string condition = texts::COOP_REINFORCE_STATUS_CONDITION;
    // The text is split at its first line break into two labels. Without a break, end is npos and
    // the first label takes the whole text.
    const size_t end = condition.find('\n');
    addLabel(ground, condition.substr(0, end), {middle, 152}, kMiddle);
    if (end != std::string::npos) {
        addLabel(ground, condition.substr(end + 1), {middle, 138}, kMiddle);
    }
    addLabel(ground, texts::COOP_REINFORCE_STATUS_SUM_TITLE, {middle, 104}, kMiddle,
             FontCodes::FONT_COLOR_YELLOW);
    const struct {
        const rzresource::StringResource& name;
        int plus;
        float y;
    } lines[] = {{texts::COOP_REINFORCE_STATUS_HEALTH_LABEL, whole.healthPlus, 84},
                 {texts::COOP_REINFORCE_STATUS_ATTACK_LABEL, whole.attackDamagePlus, 69},
                 {texts::COOP_REINFORCE_STATUS_HEAL_LABEL, whole.restorationPlus, 54},
                 {texts::COOP_REINFORCE_STATUS_SUM_LABEL, sum, 30}};
    for (const auto& line : lines) {
        addLabel(ground, line.name, {middle - 10, line.y}, {1, 0.5f});
        addLabel(ground, formatText("+%d", line.plus), {middle + 40, line.y}, {1, 0.5f});
    }
}

void CoopRaisePanel::addMedals() {
    constexpr engine::Size kBar{262, 20};
    auto* bar = ColorLayer::create(kBlack, kBar);
    addChildAt(this, bar, {9, 83}, kPanelCorner);
    const float middle = kBar.height / 2;
    RZLabelTTF* name =
        addLabel(bar, texts::COOP_REINFORCE_POPUP_REQUIRE_MEDAL_LABEL, {4, middle}, {0, 0.5f});
    Node* medal = safeCreateForCCSprite("item_icon_CoopMedal.png");
    medal->setScale(kBar.height / std::max(1.0f, medal->getContentSize().height));
    addChildAt(bar, medal, {name->getContentSize().width + 8, middle}, {0, 0.5f});
    const RZLabelTTF* owned =
        addLabel(bar, formatText("/%d", m_medals), {kBar.width - 4, middle}, {1, 0.5f});
    // Its right edge touches the left edge of the owned amount, so that both read as one, such as
    // 30/120, and a longer number grows to the left.
    m_needed =
        addLabel(bar, "", {kBar.width - 4 - owned->getContentSize().width, middle}, {1, 0.5f});
}

void CoopRaisePanel::addButtons() {
    addLabel(this, texts::COOP_REINFORCE_POPUP_CONFIRM_LABEL, {kSize.width / 2, 70}, kMiddle);
    const auto add = [this](const std::string& text, float x, const TapAction& action) {
        RZCommonButton* button = RZCommonButton::createMediumButton(text);
        button->setPosition({x, 38});
        button->setCallback(action);
        addChild(UtilityForLayout::packageCommonButton(button, m_priority));
        return button;
    };
    m_yes = add(rzresource::common::YES_STR, 92, [this] {
        SoundManager::playTapSE();
        // Starts at zero because the rows cover just the ways of the open tab; the others must
        // reach the raise action as no increase.
        Increase increase{};
        for (const Row& row : m_rows) {
            increase[row.way] = getAdded(row);
        }
        m_actions.raise(increase);
    });
    add(rzresource::common::NO_STR, 188, [this] { m_actions.close(); });
}

// The slider holds a total, so the start is taken off: 15 set with 12 to begin with is an increase
// of 3. Before the slider exists the answer is 0.
int CoopRaisePanel::getAdded(const Row& row) const {
    return row.slider ? row.slider->getSettingQuantity() - row.range.begin : 0;
}

void CoopRaisePanel::update(float) {
    int units = 0;
    for (Row& row : m_rows) {
        units += getAdded(row);
        if (m_tab == Tab::Skills) {
            showProgress(row);
        }
    }
    if (m_tab == Tab::Figures) {
        showFigures();
    }
    const int needed = units * MEDALS_FOR_EACH;
    m_needed->setString(std::to_string(needed));
    m_needed->setColor(needed > m_medals ? FontCodes::FONT_COLOR_RED
                                         : FontCodes::FONT_COLOR_NORMAL);
    // Spending the very last medal is allowed, but choosing nothing is not: the cost must be above
    // 0 and at most m_medals.
    m_yes->setEnabled(needed > 0 && needed <= m_medals);
}

bool CoopRaisePanel::isOutdated() const {
    return m_medals != UserCurrencies::getCoopMedalQuantity();
}

void CoopRaisePanel::show(const ShownCharacter& character) {
    // The starting values must be saved first, since build overwrites the rows. It keeps the same
    // tab, so an index means the same way before and after: 3 before and 5 now counts as risen, an
    // equal or lower value does not.
    std::array<int, kRows> before{};
    std::ranges::transform(m_rows, before.begin(), [](const Row& row) { return row.range.begin; });
    m_character = character;
    build(m_tab);
    const float x = m_tab == Tab::Skills ? 240 : 170;
    bool hasRisen = false;
    for (int i = 0; i < kRows; ++i) {
        if (m_rows[i].range.begin <= before[i]) {
            continue;
        }
        // Set before the animation is created, so the fanfare plays even if no burst could be
        // made, and once however many rows have risen.
        hasRisen = true;
        // A child of this, so that switching the tab takes it away.
        if (RZSSPlayer* burst = RZSSPlayer::create("fight_together_status_levelup_eff.ssd", 1)) {
            addChildAt(this, burst,
                       {m_rows[i].way == LUCK ? 158 : x, 414 - 18 * static_cast<float>(i)});
            m_isCelebrating = true;
            // Several bursts share this one flag. They are the same animation started together, so
            // the first to end may clear it for all.
            playToEnd(burst, [this, burst](Node*) {
                m_isCelebrating = false;
                burst->removeFromParent();
            });
        }
    }
    if (hasRisen) {
        SoundManager::playSE("se_fanfare_charracter_up.ogg");
    }
}
