/*
 * Shows a popup with a tab of sort orders and a tab of filters, which edit the popup's own copy of
 * the condition; the caller gets it when the player confirms. init() reads the skill choices from
 * JSON into sets, show() builds the contents of the current tab anew, and confirm() writes the
 * sets back. Plain switches change the condition in place, while a change of the skill choices or
 * of a fold also calls showFilters(). Tab, scroll positions and unfolded menus are kept in
 * place(), apart from the condition, and change at once, without a "yes".
 */
#include "ui/character/SortFilterPopup.h"

#include <algorithm>

#include "db/models/master/character/MstCharacterTagModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_box.h"
#include "ui/character/CharacterSort.h"
#include "ui/character/FilterColumn.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
using Condition = SortFilterCondition;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::character_box;

namespace {

constexpr Size kSize{288, 310};

// ---- orders -------------------------------------------------------------------------------------

constexpr struct {
    int order;
    const char* image;
} kOrderImages[] = {
    {SORT_ORDER_FAVORITE, "common_sort_favorite.png"},
    {SORT_ORDER_GET_TIMING, "common_sort_get.png"},
    {SORT_ORDER_REINFORCE_COUNT, "common_sort_strengthen.png"},
    {SORT_ORDER_ATTACK_DAMAGE, "common_sort_attack.png"},
    {SORT_ORDER_COMBO_NUM, "common_sort_combo.png"},
    {SORT_ORDER_SKILL_TURN_COUNT, "common_sort_killer_technique.png"},
    {SORT_ORDER_HEALTH, "common_sort_power.png"},
    {SORT_ORDER_RESTORATION, "common_sort_arecovery.png"},
    {SORT_ORDER_LEVEL, "common_sort_level.png"},
    {SORT_ORDER_COST, "common_sort_cost.png"},
    {SORT_ORDER_RARITY, "common_sort_rare.png"},
    {SORT_ORDER_ATTRIBUTE, "common_sort_attribution.png"},
    {SORT_ORDER_SELL_PRICE, "common_sort_value.png"},
    {SORT_ORDER_PLUS, "common_sort_wata-ame.png"},
    {SORT_ORDER_TEAMSKILL_COUNT, "common_sort_teamskill.png"},
    {SORT_ORDER_LOGBOOK_ID, "common_sort_number.png"},
    {SORT_ORDER_MEMBERSKILL, "common_sort_memberskill.png"},
    {SORT_ORDER_EXCHANGE_POINT, "common_sort_point.png"},
    {SORT_ORDER_CHARACTER_GROUP, "common_sort_party.png"},
    {SORT_ORDER_SUPER_EVOLUTION, "common_sort_superevolution.png"},
    {SORT_ORDER_LIMIT_BREAK, "common_sort_limitbreak.png"},
    {SORT_ORDER_SKILL, "common_sort_skill.png"},
    {SORT_ORDER_SUPPORT, "common_sort_support.png"},
    {SORT_ORDER_EXCEED_ATTRIBUTE, "common_sort_cho.png"},
    {SORT_ORDER_SPECIAL, "common_sort_special.png"},
    {SORT_ORDER_EXCEED_TYPE, "common_sort_supertype.png"},
    {SORT_ORDER_EXCEED_MULTIPLE, "common_sort_ex.png"},
    {SORT_ORDER_CHARACTER_ID, "common_sort_charaid.png"},
    {SORT_ORDER_COOP_UNLOCKED, "common_sort_fight_together_captain.png"},
    {SORT_ORDER_LUCK, "common_sort_luck.png"},
    {SORT_ORDER_COOP_LEADER_SKILL, "common_sort_fight_together_captainskill.png"},
    {SORT_ORDER_COOP_SKILL, "common_sort_fight_together_skill.png"},
    {SORT_ORDER_COOP_EVENT_LEVEL, "common_sort_level.png"},
    {SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER, "common_sort_strength.png"},
    {SORT_ORDER_ZUROVEZ_ERARO_COST, "common_sort_cost.png"},
    {SORT_ORDER_ZUROVEZ_ERARO_BOOST, "common_sort_special.png"},
    {SORT_ORDER_ZUROVEZ_ERARO_LIMIT_BREAK, "common_sort_limitbreak.png"},
    {SORT_ORDER_ZUROVEZ_ERARO_GP_COMBAT_POWER, "common_sort_gp_strength.png"},
    {SORT_ORDER_GP_ABILITY, "common_sort_gp_stat.png"},
    {SORT_ORDER_AR_COMBAT_POWER, "common_sort_strength.png"},
    {SORT_ORDER_AR_COST, "common_sort_cost.png"},
};

// Searches the table from its start. An order without a row gets the picture of the first row, so
// the result is never null.
const char* imageOf(int order) {
    const auto* const found =
        std::ranges::find(kOrderImages, order, [](const auto& row) { return row.order; });
    return found == std::end(kOrderImages) ? kOrderImages[0].image : found->image;
}

// Orders that belong together have a caption.
constexpr struct {
    // The highest order of the group. A group begins right after the one before it, so the rows
    // must ascend: the second covers 70 to 99.
    int last;
    const char* caption;
} kOrderGroups[] = {
    {69, "filter_sort_order_text.png"},
    {99, "filter_sort_fight_together_text.png"},
    {199, "filter_sort_zurovez_eraro_text.png"},
    {299, "filter_sort_gp_text.png"},
    {std::numeric_limits<int>::max(), "filter_sort_assault_rumble_text.png"},
};

// ---- filters ------------------------------------------------------------------------------------

struct Choice {
    // May hold several bits: 0xE000 is three of them. Such a choice counts as on when one of them
    // is set, and a tap flips them together, so they stay equal if they start equal.
    int bits;
    const char* image;
    // Takes the place of the section's shadow for this one choice; null leaves the section's.
    const char* shadow = nullptr;
};

// The rows stand in the order of the buttons. addParties() takes the last five for its own
// pictures, so a new row belongs before them.
constexpr Choice kAttributes[] = {
    {0x20, "filter_attribute_none.png"},
    {0x8000, "filter_attribute_multiplecharacter.png"},
    {0x4000, "filter_attribute_vs.png", "filter_attribute_black_vs.png"},
    {0x1, "filter_attribute_power.png"},
    {0x2, "filter_attribute_technical.png"},
    {0x4, "filter_attribute_speed.png"},
    {0x8, "filter_attribute_heart.png"},
    {0x10, "filter_attribute_intellect.png"},
};
// addParties() takes the first eight rows, so these must stay in front and keep their order.
constexpr Choice kTypes[] = {
    {0x1, "filter_type_icn_1.png"},         {0x2, "filter_type_icn_2.png"},
    {0x4, "filter_type_icn_3.png"},         {0x8, "filter_type_icn_4.png"},
    {0x10, "filter_type_icn_5.png"},        {0x20, "filter_type_icn_6.png"},
    {0x40, "filter_type_icn_7.png"},        {0x80, "filter_type_icn_8.png"},
    {0xE000, "filter_type_icn_others.png"},
};
constexpr Choice kStyles[] = {
    {0x1, "filter_style_icon_01.png"},  {0x2, "filter_style_icon_02.png"},
    {0x4, "filter_style_icon_03.png"},  {0x8, "filter_style_icon_04.png"},
    {0x10, "filter_style_icon_05.png"}, {0x20, "filter_style_icon_00.png"},
};
constexpr Choice kArenaAbilities[] = {
    {2, "filter_btn_gp_exist.png"},
    {1, "filter_btn_gp_nothing.png"},
};
constexpr Choice kGpAbilities[] = {
    {2, "filter_btn_gp_unique.png"},
    {4, "filter_btn_gp_general.png"},
    {1, "filter_btn_gp_nothing.png"},
};

struct Section {
    const char* caption;
    // A pointer to a member, so the constant tables below name a field without being tied to one
    // condition; addSection() joins the two.
    int Condition::*mask;
    int all;
    std::span<const Choice> choices;
    int columns;
    const char* shadow = nullptr;  // without one the buttons are plates
    bool isShortRowFirst = false;
};
// Eight choices in rows of five leave a short row of three. It is put first here, so the last five
// attributes stand together below it.
const Section kAttributeSection{"filter_attribute_text.png",
                                &Condition::attributeFilter,
                                Condition::ALL_ATTRIBUTES,
                                kAttributes,
                                5,
                                "filter_attribute_black.png",
                                true};
const Section kTypeSection{
    "filter_type_text.png",     &Condition::typeFilter, Condition::ALL_TYPES, kTypes, 5,
    "filter_type_icn_black.png"};
const Section kStyleSection{
    "filter_style_text.png",    &Condition::styleFilter, Condition::ALL_STYLES, kStyles, 6,
    "filter_type_icn_black.png"};
// Without a shadow for the section or its choices, addSection() makes plates of them.
const Section kArenaAbilitySection{"filter_sort_pirateperformance_text.png",
                                   &Condition::piratesAbilityFilter,
                                   Condition::ALL_PIRATES_ABILITIES, kArenaAbilities, 3};
const Section kGpAbilitySection{"filter_sort_gp_ability_text.png", &Condition::gpAbilityFilter,
                                Condition::ALL_GP_ABILITIES, kGpAbilities, 3};

// The tab of the orders has a lighter ground.
engine::Color4 groundOf(int tab) {
    // Serves both the row of tabs and the column below it, so the shown tab and its contents have
    // the same ground.
    return tab == 0 ? engine::Color4{49, 43, 24, 255} : engine::Color4{32, 17, 7, 255};
}

constexpr float kRowGap = 6;
constexpr float kSectionGap = 14;

// Turns a whole section on or off.
Node* createAllButton(FilterColumn& column, int& mask, int all, int none = 0) {
    // The section counts as full only when the mask equals "all" exactly. From a partly chosen
    // one, a tap therefore fills it first, and the next tap empties it. "none" needn't be 0: the
    // parties pass ANY_PARTY, so that a way of searching is still set after emptying.
    return column.createSwitch(
        "filter_clear_btn.png", "filter_all_btn.png", [&mask, all] { return mask == all; },
        [&mask, all, none] { mask = mask == all ? none : all; });
}

void addSection(FilterColumn& column, const Section& section, Condition& condition) {
    // The callbacks keep this reference after the function has returned, so the condition must
    // outlive the buttons. The callers pass the popup's own member.
    int& mask = condition.*section.mask;
    column.addCaption(section.caption, createAllButton(column, mask, section.all));
    std::vector<Node*> buttons;
    for (const Choice& choice : section.choices) {
        const auto isOn = [&mask, bits = choice.bits] { return (mask & bits) != 0; };
        // Flips these bits and leaves the others: 0x3 with 0x1 becomes 0x2, and 0x3 again at the
        // next tap.
        const auto toggle = [&mask, bits = choice.bits] { mask ^= bits; };
        const char* const shadow = choice.shadow ? choice.shadow : section.shadow;
        buttons.push_back(shadow ? column.createButton(choice.image, shadow, isOn, toggle)
                                 : column.createPlate(choice.image, isOn, toggle));
    }
    column.addGrid(buttons, section.columns, kRowGap, section.isShortRowFirst);
    column.addGap(kSectionGap);
}

RZSlideText* createWords(const std::string& words, float width,
                         FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_11) {
    constexpr int kHeight = 16;
    RZSlideText* label = RZSlideText::create(
        words, {.width = static_cast<int>(width), .height = kHeight, .pattern = pattern});
    label->startInnerScheduler();
    return label;
}

}  // namespace

const std::vector<int>& SortFilterPopup::boxOrders() {
    // The sequence here is the sequence of the buttons within a group, but the group follows from
    // the number: 26 stands after 28 and still under the first caption.
    static const std::vector<int> orders{0,  1,  8,  10, 11,  6,   3,   7,   9,   13,  2,   14, 4,
                                         5,  16, 18, 19, 20,  21,  22,  23,  24,  25,  27,  28, 26,
                                         70, 71, 72, 73, 100, 101, 102, 103, 200, 202, 300, 301};
    return orders;
}

SortFilterPopup* SortFilterPopup::create(const Condition& condition, Options options) {
    return engine::make<SortFilterPopup>(condition, std::move(options));
}

bool SortFilterPopup::init(const Condition& condition, Options options) {
    if (!Node::init()) {
        return false;
    }
    m_condition = condition;
    m_options = std::move(options);
    // The choices live in these sets of ids by category while the popup is open. The JSON in
    // m_condition is out of date from the first change until confirm().
    m_skillItems = readSkillItems(condition.skillFilterJson);
    // A caller without orders gets the filters, whatever tab was remembered, as there will be no
    // tabs to change it with.
    const bool areFilters = m_options.orders.empty() || place().tab == TAB_FILTERS;
    m_condition.selectingTab = areFilters ? TAB_FILTERS : TAB_ORDERS;
    RZPopupWindow* window = RZPopupWindow::createDecorationPopup(kSize);
    // The buttons of the window and the tabs take the priority less 1, the scroll view the
    // priority itself: with -10 given, -11 and -10.
    window->setMenuButtonPriority(m_options.priority - 1);
    window->addHeight(10);
    window->addYesButton({this, &SortFilterPopup::confirm});
    window->addHeight(6);
    m_base = Node::create();
    // The contents get the height that the button and the gaps leave, so those must be added
    // before. If they took 70, the base would be 310 - 70 - 8 = 232 high.
    m_base->setContentSize(
        {FilterColumn::WIDTH, kSize.height - static_cast<float>(window->getHeight()) - 8});
    m_base->setAnchorPoint({0.5f, 0.5f});
    window->addItem(m_base);
    window->resizeHeight();
    addChild(window);
    // fromTop has two entries and is indexed by the tab, so the values of Tab must stay 0 and 1.
    show(place().fromTop[m_condition.selectingTab]);
    return true;
}

// ---- contents -----------------------------------------------------------------------------------

float SortFilterPopup::getFromTop() const {
    // The offset runs the other way than this distance: a maximum of 400 and an offset of 150 give
    // 250. Measured from the top, a position still means the same rows when a menu further down
    // unfolds and the maximum grows.
    return m_scroll->getMaxOffset().y - m_scroll->getScrollOffsetY();
}

void SortFilterPopup::show(float fromTop) {
    // The old buttons go together with their nodes; the new column is given the same m_buttons to
    // fill.
    m_buttons.clear();
    m_base->removeAllChildren();
    Size room = m_base->getContentSize();
    if (!m_options.orders.empty()) {
        Node* tabs = createTabs();
        // The tabs take their height off the top: of 232 with tabs 30 high, 202 remain for the
        // scroll view, and the tabs stand on its upper edge.
        room.height -= tabs->getContentSize().height;
        addChildAt(m_base, tabs, {0, room.height}, {0, 0});
    }
    FilterColumn column(m_buttons);
    if (m_condition.selectingTab == TAB_FILTERS) {
        // Stays set when the player goes back to the orders. confirm() passes it on, so the caller
        // learns whether the filters were shown at all.
        m_hasSeenFilters = true;
        addFilters(column);
    } else {
        addOrders(column);
    }
    m_scroll = UtilityForScroll::createScrollView(
        room, column.finish(room.height, groundOf(m_condition.selectingTab)));
    m_scroll->setAnchorPoint({0, 0});
    m_scroll->setTouchPriority(m_options.priority);
    m_scroll->registerEventHandler(this);
    m_base->addChild(m_scroll);
    // Turns getFromTop() round: a maximum of 400 and 250 from the top give 150. If the contents
    // have become shorter, say a maximum of 100, the difference would be -150 and is held at 0,
    // the end of the list.
    m_scroll->setScrollOffsetY(std::max(m_scroll->getMaxOffset().y - fromTop, 0.0f));
    UtilityForList::addVerticalScrollBar(m_base, m_scroll, kNoTag, {.rightInset = 4});
}

Node* SortFilterPopup::createTabs() {
    constexpr float kGap = 5;
    constexpr struct {
        Tab tab;
        const char* shown;
        const char* hidden;
    } kTabs[] = {{TAB_ORDERS, "sort_tab.png", "sort_tab_black.png"},
                 {TAB_FILTERS, "filter_tab.png", "filter_tab_black.png"}};
    std::vector<engine::MenuItem*> items;
    Node* row = engine::ColorLayer::create(groundOf(m_condition.selectingTab));
    for (const auto& [tab, shown, hidden] : kTabs) {
        const bool isShown = m_condition.selectingTab == tab;
        auto* item = RZMenuItemSprite::create(safeCreateForCCSprite(isShown ? shown : hidden));
        const Size size = item->getContentSize();
        // The row has no size until a picture is known. It is set anew for the second tab, so both
        // pictures should be equally high.
        row->setContentSize({FilterColumn::WIDTH, size.height + 2 * kGap});
        const float side = tab == TAB_ORDERS ? -1 : 1;
        // The tabs lie mirrored about the middle: with pictures 100 wide, their centres are 60 to
        // the left and right of it, which leaves 20 between them.
        item->setPosition(
            {FilterColumn::WIDTH / 2 + side * (size.width / 2 + 2 * kGap), size.height / 2 + kGap});
        // The tab already shown gets no callback, so a tap on it neither sounds nor rebuilds
        // anything.
        if (!isShown) {
            item->setCallback([this, tab] {
                SoundManager::playTapSE();
                // Both must be set before show(), which picks the contents by selectingTab;
                // place() remembers the tab for the next popup.
                place().tab = m_condition.selectingTab = tab;
                // show() removes the row in which this item stands, so nothing may follow it here.
                show(place().fromTop[tab]);
            });
        }
        items.push_back(item);
    }
    RZMenu* menu = RZMenu::create(items);
    menu->setPosition({0, 0});
    menu->setTouchPriority(m_options.priority - 1);
    row->addChild(menu);
    return row;
}

void SortFilterPopup::addOrders(FilterColumn& column) {
    constexpr int kColumns = 3;
    int first = std::numeric_limits<int>::min();
    // Each group picks its orders out of the whole list, so the caller needn't sort them by group.
    // A group that finds none leaves no caption.
    for (const auto& [last, caption] : kOrderGroups) {
        std::vector<Node*> buttons;
        for (const int order : m_options.orders) {
            if (order >= first && order <= last) {
                // The plates exclude one another because they compare with the same sortOrder:
                // choosing one turns the one before it off.
                buttons.push_back(column.createPlate(
                    imageOf(order), [this, order] { return m_condition.sortOrder == order; },
                    [this, order] { m_condition.sortOrder = order; }));
            }
        }
        if (!buttons.empty()) {
            // Empty nodes fill the last row, or its buttons would stand in the middle.
            while (buttons.size() % kColumns > 0) {
                // Seven buttons in three columns get two empty nodes, which makes nine.
                buttons.push_back(Node::create());
            }
            column.addCaption(caption);
            column.addGrid(buttons, kColumns);
            column.addGap(5);
        }
        // The next group starts one higher, 70 after 69. The last one ends at the largest int,
        // where adding 1 would overflow.
        first = last + (last < std::numeric_limits<int>::max() ? 1 : 0);
    }
}

void SortFilterPopup::addFilters(FilterColumn& column) {
    addSection(column, kAttributeSection, m_condition);
    addSection(column, kTypeSection, m_condition);
    bool& containsOthers = m_condition.containOtherType;
    Node* onOff = Node::create();
    // Two buttons share one flag, and each is lit when the flag has its own value. So exactly one
    // is lit, and a tap on that one changes nothing.
    const auto addChoice = [&](const char* image, bool value, float x) {
        Node* button = column.createButton(
            image, "filter_completely_black.png",
            [&containsOthers, value] { return containsOthers == value; },
            [&containsOthers, value] { containsOthers = value; });
        // The row takes the height of the button first, since the button is then centred by that
        // height.
        onOff->setContentSize({FilterColumn::WIDTH, button->getContentSize().height});
        addChildAt(onOff, button, {x, onOff->getContentSize().height / 2});
    };
    constexpr float kOn = 192;
    constexpr float kOff = 236;
    addChoice("filter_completely_on.png", true, kOn);
    addChoice("filter_completely_off.png", false, kOff);
    // Has to come after the choices: the row has no height before their buttons are there.
    addChildAt(onOff, createWords(text::CONTAIN_OTHER_TYPES, 150),
               {14, onOff->getContentSize().height / 2}, {0, 0.5f});
    onOff->setAnchorPoint({0.5f, 0.5f});
    column.addNode(onOff);
    column.addGap(kSectionGap);
    addSkillMenus(column);
    addSection(column, kStyleSection, m_condition);
    if (m_options.hasTags) {
        addTags(column);
    }
    // Without these sections, what the condition already holds for them stays as it was and is
    // handed back unchanged.
    if (m_options.hasArenaFilters) {
        addSection(column, kArenaAbilitySection, m_condition);
        addParties(column);
        addSection(column, kGpAbilitySection, m_condition);
    }
}

void SortFilterPopup::addTags(FilterColumn& column) {
    auto& tags = m_condition.characterTagIds;
    // One tag is enough to count as on, unlike the sections, which need the full mask. So with one
    // tag of twenty chosen the button clears, and only from an empty set does it choose them all.
    const auto isAny = [&tags] { return !tags.empty(); };
    column.addCaption(
        "filter_sort_charatag_text.png",
        column.createSwitch("filter_clear_btn.png", "filter_all_btn.png", isAny, [&tags] {
            if (!tags.empty()) {
                tags.clear();
                return;
            }
            for (const auto& tag : MstCharacterTagModel::getAllModels(true)) {
                tags.insert(tag.serverId);
            }
        }));
    Node* button =
        column.createSwitch("filter_sort_charatag_btn.png", "filter_sort_charatag_btn_off.png",
                            isAny, [this] { chooseTags(); });
    column.addNode(button, 14 + button->getContentSize().width / 2);
    column.addGap(kSectionGap);
}

void SortFilterPopup::chooseTags() {
    // The popup, still open below, shows the choice when the player comes back.
    const auto take = [popup = WeakPointer<SortFilterPopup>(this)](const std::set<int64_t>& tags) {
        // The weak pointer gives null once the popup is gone, and the choice is then dropped.
        if (SortFilterPopup* const open = popup.get()) {
            open->m_condition.characterTagIds = tags;
            open->showFilters();
        }
    };
    // Needs m_options.screen, so whoever sets hasTags must give a screen too.
    m_options.screen->pushScene(
        ScreenEntries::characterTags.create(m_condition.characterTagIds, take));
}

// For what kind of crew somebody's skill in the arena is made.
void SortFilterPopup::addParties(FilterColumn& column) {
    constexpr int kAttributesOfCrew = 5;
    constexpr int kTypesOfCrew = 8;
    constexpr float kSmall = 0.8f;
    int& mask = m_condition.piratesPartyFilter;
    column.addCaption("filter_sort_suitabilityparty_text.png",
                      createAllButton(column, mask, Condition::ALL_PARTIES, Condition::ANY_PARTY));
    const auto create = [&](const std::string& image, const char* shadow, int bit) {
        return column.createButton(
            image, shadow, [&mask, bit] { return (mask & bit) != 0; },
            [&mask, bit] { mask ^= bit; });
    };
    const auto addLine = [&column] {
        column.addGap(kRowGap);
        column.addNode(safeCreateForCCSprite("filter_sort_line.png"));
        column.addGap(kRowGap);
    };
    // Bits are dealt out by position and have nothing to do with those in the tables: the
    // attributes get 0x1 to 0x10, the types 0x20 to 0x1000, and the last two buttons 0x2000 and
    // 0x4000. Adding or moving a button would change what a stored mask means.
    int bit = 1;
    std::vector<Node*> attributes;
    // Only the pictures are taken from the table.
    for (const Choice& choice : std::span(kAttributes).last(kAttributesOfCrew)) {
        attributes.push_back(create(choice.image, "filter_attribute_black.png", bit));
        bit *= 2;
    }
    column.addGrid(attributes, kAttributesOfCrew);
    addLine();
    std::vector<Node*> types;
    for (const Choice& choice : std::span(kTypes).first(kTypesOfCrew)) {
        types.push_back(create(choice.image, "filter_type_icn_black.png", bit));
        // Eight types stand in one row here, against five in their own section, hence the smaller
        // size.
        types.back()->setScale(kSmall);
        bit *= 2;
    }
    column.addGrid(types, kTypesOfCrew);
    addLine();
    std::vector<Node*> others;
    for (const char* const image :
         {"filter_btn_gp_party_pirates_m.png", "filter_btn_gp_party_pirates_other_m.png"}) {
        Node* button = create(image, "filter_btn_black_m.png", bit);
        Sprite* ground = safeCreateForCCSprite("filter_btn_bg_m.png");
        const Size size = button->getContentSize();
        addChildAt(button, ground, {size.width / 2, size.height / 2});
        // Behind the button's own picture, which the plate would otherwise cover.
        ground->setZOrder(-1);
        others.push_back(button);
        bit *= 2;
    }
    column.addGrid(others, 2);
    addLine();

    constexpr float kFingerMargin = 16;
    constexpr float kHeight = 22;
    Node* row = Node::create();
    row->setContentSize({FilterColumn::WIDTH, kHeight});
    addChildAt(row, createWords(text::CONTAIN_PIRATES_PARTY_FINDSTR, 110), {25, kHeight / 2},
               {0, 0.5f});
    float x = 158;
    for (const auto& [way, caption] :
         {std::pair(Condition::ANY_PARTY, &text::CONTAIN_PIRATES_PARTY_FIND_OR),
          std::pair(Condition::EACH_PARTY, &text::CONTAIN_PIRATES_PARTY_FIND_AND)}) {
        // Both ways are cleared before the tapped one is set, so one replaces the other while the
        // party bits of the same mask stay.
        constexpr int kWays = Condition::ANY_PARTY | Condition::EACH_PARTY;
        Node* radio = column.createButton(
            "filter_sort_radio_on.png", "filter_sort_radio_off.png",
            [&mask, way] { return (mask & way) != 0; },
            [&mask, way] { mask = (mask & ~kWays) | way; }, kFingerMargin);
        addChildAt(row, radio, {x, kHeight / 2});
        addChildAt(row, createWords(*caption, 36), {x + 14, kHeight / 2}, {0, 0.5f});
        // The radios stand at 158 and 213, each with its word 14 further right.
        x += 55;
    }
    row->setAnchorPoint({0.5f, 0.5f});
    column.addNode(row);
    column.addGap(kSectionGap);
}

// ---- skills -------------------------------------------------------------------------------------

void SortFilterPopup::addSkillMenus(FilterColumn& column) {
    constexpr int kWithoutArena = 1;
    for (const SkillFilterMenu& category : getSkillFilterMenus()) {
        // Without the arena only category 1 has a menu. Choices in the others stay in
        // m_skillItems, and confirm() treats them like the visible ones.
        if (!m_options.hasArenaFilters && category.id != kWithoutArena) {
            continue;
        }
        // Creates an empty set for a category without choices. The callbacks hold the reference,
        // so m_skillItems must not be replaced or lose this entry while the buttons exist.
        std::set<int>& chosen = m_skillItems[category.id];
        Sprite* plate = safeCreateForCCSprite("filter_character_caption_bg.png");
        const float middle = plate->getContentSize().height / 2;
        addChildAt(plate,
                   safeCreateForCCSprite(formatText("filter_skill_text_%02d.png", category.id)),
                   {0, middle - 3}, {0, 0.5f});
        // 0 stands for the category itself, so no menu inside it may have the id 0, or the two
        // would fold together.
        const std::pair menu{category.id, 0};
        addChildAt(plate, createFold(column, menu), {169, middle});
        addChildAt(plate,
                   column.createClearer(
                       "filter_clear_btn.png", "filter_clear_btn_off.png",
                       [&chosen] { return !chosen.empty(); },
                       [this, &chosen] {
                           // Empties the category with its menus, folded ones included; the
                           // rebuild then brings their counts to 0.
                           chosen.clear();
                           showFilters();
                       }),
                   {219, middle + 4});
        column.addNode(plate);
        column.addGap(5);
        if (place().unfolded.contains(menu)) {
            for (const SkillFilterMenu& main : category.children) {
                addSkillItems(column, category.id, main);
            }
        }
    }
    column.addGap(kSectionGap);
}

void SortFilterPopup::addSkillItems(FilterColumn& column, int category,
                                    const SkillFilterMenu& menu) {
    // The menus of a category share this one set. An item id that occurred in two of them would be
    // switched in both.
    std::set<int>& chosen = m_skillItems[category];
    const std::pair fold{category, menu.id};
    Sprite* plate = safeCreateForCCSprite("filter_character_caption_02_bg.png");
    const Size size = plate->getContentSize();
    // Counts only this menu's own items: with {3, 8, 20} chosen and the items 3, 4 and 8, it tells
    // 2 of 3.
    const auto count = std::ranges::count_if(
        menu.children, [&chosen](const auto& item) { return chosen.contains(item.id); });
    addChildAt(plate, createWords(menu.name, 150), {15, size.height / 2}, {0, 0.5f});
    addChildAt(plate,
               RZLabelTTF::createNormalFont(formatText(text::SKILLFILTER_SUBITEM_SELECT_COUNT.get(),
                                                       count, menu.children.size()),
                                            RZLabelTTF::FONT_PATTERN_11),
               {205, size.height / 2}, {1, 0.5f});
    addChildAt(plate, createFold(column, fold), {229, size.height / 2});
    column.addNode(plate);
    column.addGap(3);
    // A folded menu still shows its name and count, which is why the plate comes before this
    // check.
    if (!place().unfolded.contains(fold)) {
        return;
    }
    for (const SkillFilterMenu& item : menu.children) {
        Node* button = column.createButton(
            "filter_character_category_box_l.png", "filter_character_category_box_l_off.png",
            [&chosen, id = item.id] { return chosen.contains(id); },
            [this, &chosen, id = item.id] {
                // erase() returns how many it removed: 1 means the item was chosen and now isn't,
                // 0 that it wasn't and has to be put in.
                if (chosen.erase(id) == 0) {
                    chosen.insert(id);
                }
                // The menu above tells how many are chosen.
                showFilters();
            });
        const Size box = button->getContentSize();
        addChildAt(button, createWords(item.name, 215), {box.width / 2, box.height / 2});
        column.addNode(button);
        column.addGap(kRowGap);
    }
}

Node* SortFilterPopup::createFold(FilterColumn& column, const std::pair<int, int>& menu) {
    // The callbacks copy the pair, as the callers pass a local variable that is gone by the time
    // of a tap.
    return column.createSwitch(
        "filter_arrow_close_btn.png", "filter_arrow_open_btn.png",
        [this, menu] { return place().unfolded.contains(menu); },
        [this, menu] {
            // The same switch as for an item, but on place(), so a fold outlasts the popup and
            // doesn't depend on a "yes".
            if (place().unfolded.erase(menu) == 0) {
                place().unfolded.insert(menu);
            }
            showFilters();
        });
}

// ---- touches ------------------------------------------------------------------------------------

void SortFilterPopup::scrollViewDidScroll(lussetApp::ui::WNScrollView*) {
    // Noted at every scroll, under the tab that is shown, so that changing tabs or opening the
    // popup again finds the position without a separate step for saving it.
    place().fromTop[m_condition.selectingTab] = getFromTop();
}

void SortFilterPopup::scrollViewTouchBegan(engine::Touch* touch) {
    // The scroll view takes the touches and passes them on here; m_buttons finds out which button
    // is meant.
    m_buttons.touchBegan(*touch);
}

void SortFilterPopup::scrollViewTouchEnded(engine::Touch* touch) {
    // A button's callback may cause the popup to be released. This reference keeps it, and with it
    // m_buttons, alive until touchEnded() has returned.
    const engine::Ref<SortFilterPopup> self = this;
    m_buttons.touchEnded(*touch);
}

void SortFilterPopup::confirm() {
    // As long as a finger is on the list, "yes" does nothing.
    if (m_scroll->isTouched()) {
        return;
    }
    SoundManager::playTapSE();
    ChosenSkillItems chosen;
    for (const SkillFilterMenu& category : getSkillFilterMenus()) {
        // Only ids that have a place in skillFilterConditions are taken: with four places, 0 to 3.
        if (category.id >= 0 && category.id < std::ssize(m_condition.skillFilterConditions)) {
            chosen[category.id] = m_skillItems[category.id];
        }
    }
    // Empty sets are entered above as well, so clearing all choices is written too. "chosen" is
    // empty only when no category fits, and then the JSON stays as it was.
    if (!chosen.empty()) {
        m_condition.skillFilterJson = writeSkillItems(chosen);
    }
    // Gets nothing but the condition, so the new JSON must already be in it.
    applySkillItems(m_condition);
    // The popup doesn't close itself here; what happens next is up to the caller.
    m_options.done(m_condition, m_hasSeenFilters);
}
