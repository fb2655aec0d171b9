/*
 * Builds a popup window from a SkillPopup, a description made of a title, tabs and sections.
 * SkillPopup::create stacks the window from the foot up to the title and puts a SkillPages area in
 * its middle. That area keeps the tabs and, whenever a tab or the detail button is tapped, throws
 * its content away and builds a new column for the current tab. createColumn turns sections into
 * bars, texts and nodes, and Column works out where they stand. The tab buttons must be created
 * before the first show, because show also sets which of them can be tapped.
 */
#include "ui/skill/SkillPopup.h"

#include <functional>

#include "engine/ColorLayer.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_detail.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterdetail.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZScrollText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::ColorLayer;
using engine::Node;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::getNodeCenter;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr float kWidth = 250;
constexpr float kListHeight = 246;
// Together with kTextLeft this takes 232 of the 250 in kWidth, so 18 stay free on the right, where
// the scroll bar stands.
constexpr float kTextWidth = 218;
constexpr float kTextLeft = 14;
constexpr float kGap = 5;
constexpr int kTabsInRow = 5;
constexpr engine::Color3 kLocked{128, 128, 128};

// A line that moves when it is too long.
Node* createLine(const std::string& text, int width, FontCodes::FONT_PATTERN pattern) {
    RZScrollText* line =
        RZScrollText::create(text, {.width = width, .height = 18, .pattern = pattern});
    line->setAnchorPoint({0.5f, 0.5f});
    line->startInnerScheduler();
    return line;
}

// The line begins at "left"; without that it stands in the middle of its ground.
void placeLine(Node* line, float left, const Size& ground, float y) {
    // A "left" of 0 counts as not given. On a ground 200 wide, 0 centres the line at 100, while 33
    // puts its left edge at 33.
    line->setAnchorPoint({left > 0 ? 0 : 0.5f, 0.5f});
    line->setPosition({left > 0 ? left : ground.width / 2, y});
}

Sprite* createBar(const SkillPopup::Section& section) {
    Sprite* bar = safeCreateForCCSprite(section.bar);
    const Size& size = bar->getContentSize();
    const float middle = size.height / 2;
    if (!section.heading.empty()) {
        constexpr float kNoteRoom = 100;
        // The heading gives way to the note at the right end. On a bar 240 wide with headingLeft
        // 30, it may be 110 wide beside a note and 190 without one; a longer text scrolls inside
        // that width.
        const float room = size.width - (section.note.empty() ? 20 : kNoteRoom);
        Node* heading = createLine(section.heading, static_cast<int>(room - section.headingLeft),
                                   FontCodes::FONT_PATTERN_12);
        placeLine(heading, section.headingLeft, size, middle);
        bar->addChild(heading);
    }
    if (!section.note.empty()) {
        RZLabelTTF* note = RZLabelTTF::createNormalFont(section.note, FontCodes::FONT_PATTERN_12);
        note->setAnchorPoint({1, 0.5f});
        note->setPosition({size.width - 10, middle});
        bar->addChild(note);
    }
    // Level and badge share the place at the left end, and a level above 0 wins. The level's
    // number is part of the picture's file name.
    if (section.level > 0 || !section.badge.empty()) {
        constexpr float kScale = 0.9f;
        const std::string file =
            section.level > 0
                ? formatText(rzlayout::characterdetail::TEAM_SKILL_POPUP_LV.getFilename(),
                             section.level)
                : section.badge;
        addPicture(*bar, file, {4, middle}, {0, 0.5f})->setScale(kScale);
    }
    if (section.plus > 0) {
        addNumber(*bar, std::to_string(section.plus), RZLabelAtlas::FONT_TYPE_NUMBER_20,
                  {rzlayout::characterdetail::TEAM_SKILL_POPUP_PLUS.getPoint().x, middle});
    }
    if (!section.figure.empty()) {
        // The number is always attached to "place", so without a frame an empty sprite stands in
        // as its parent. The number's right edge lies 6 inside the right edge of that parent: at
        // 34 in a frame 40 wide.
        Node* place = section.figureFrame.empty() ? Sprite::create()
                                                  : safeCreateForCCSprite(section.figureFrame);
        place->setAnchorPoint({1, 0.5f});
        place->setPosition({size.width - 8, middle});
        bar->addChild(place);
        addNumber(*place, section.figure, RZLabelAtlas::FONT_TYPE_NUMBER_14,
                  {place->getContentSize().width - 6, place->getContentSize().height / 2},
                  {1, 0.5f});
    }
    return bar;
}

// What stands below each other, from the top.
class Column {
public:
    void add(Node* node, float left, float gap) {
        // Notes the distance from the top, as the full height isn't known yet. The first node
        // starts at kGap, 5; if it is 24 high with a gap of 5, the next one starts at 34. The size
        // is read here, so a node must have its final size and scale before it is added.
        m_entries.push_back({node, left, m_height});
        // The content size doesn't include the scale, so a scaled node would otherwise take up the
        // wrong height.
        m_height += node->getContentSize().height * node->getScaleY() + gap;
    }

    Node* create() const {
        Node* column = Node::create();
        column->setContentSize({kWidth, m_height});
        for (const auto& [node, left, top] : m_entries) {
            node->setAnchorPoint({0, 1});
            // Positions count from the bottom, so the stored distance is turned round with the
            // full height: in a column 100 high, a node with top 5 has its upper edge at 95.
            node->setPosition({left, m_height - top});
            column->addChild(node);
        }
        return column;
    }

private:
    struct Entry {
        // Holds the node between add and create, while it has no parent yet.
        engine::Ref<Node> node;
        float left;
        float top;
    };
    std::vector<Entry> m_entries;
    float m_height = kGap;
};

// A section gives up to three entries, in the order bar, text, node, and empty ones take no room.
// The detail button sits on the bar, so a section without a bar can't offer it.
Node* createColumn(const SkillPopup::Sections& sections, bool isDetailed,
                   const std::function<void(Sprite* bar)>& addToggle) {
    Column column;
    for (const SkillPopup::Section& section : sections) {
        if (!section.bar.empty()) {
            Sprite* bar = createBar(section);
            if (!section.detail.empty()) {
                addToggle(bar);
            }
            column.add(bar, kGap, kGap);
        }
        if (!section.text.empty()) {
            column.add(
                RZTextArea::createTextAreaAutoResizeHeight(
                    isDetailed && !section.detail.empty() ? section.detail : section.text,
                    kTextWidth, {.breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()}),
                kTextLeft, 2 * kGap);
        }
        if (section.node) {
            column.add(section.node, kTextLeft, 2 * kGap);
        }
    }
    return column.create();
}

// The black area with the texts of one tab.
class SkillPages : public ColorLayer {
public:
    static SkillPages* create(const SkillPopup& popup, float height, int priority) {
        return engine::make<SkillPages>(popup, height, priority);
    }
    // Declaring this init would hide those of ColorLayer, which is why they are brought back with
    // "using" below.
    bool init(const SkillPopup& popup, float height, int priority) {
        // The tabs are copied because the SkillPopup is often a temporary that is gone once create
        // returns, while the player can still change tabs.
        m_tabs = popup.tabs;
        m_areFixed = popup.areTabsFixed;
        m_sound = popup.tabSound;
        m_priority = priority;
        return initWithColor(engine::Color4{0, 0, 0, 255}, {kWidth, height});
    }
    using ColorLayer::init;

    void show(size_t tab) {
        removeAllChildren();
        for (size_t i = 0; i < m_items.size(); ++i) {
            // The current tab can't be tapped again, and with fixed tabs none can. Without tab
            // buttons the list is empty and nothing happens here.
            m_items[i]->setEnabled(i != tab && !m_areFixed);
        }
        // Also covers a popup without any tabs: the area stays black and empty, and m_current
        // keeps its value.
        if (tab >= m_tabs.size()) {
            return;
        }
        m_current = tab;
        Node* column = createColumn(m_tabs[tab].sections, m_isDetailed,
                                    [this](Sprite* bar) { addToggle(bar); });
        // The view is 2 lower than the area and starts at 1, which leaves a black edge of 1 above
        // and below. In an area 246 high, a column scrolls once it is higher than 244.
        const Size size{kWidth, getContentSize().height - 2};
        const bool isScrolling = column->getContentSize().height > size.height;
        LTScrollView* view = UtilityForScroll::createScrollView(size, column);
        view->setTouchPriority(m_priority);
        view->setAnchorPoint({0, 0});
        view->setPosition({0, 1});
        addChild(view);
        if (isScrolling) {
            UtilityForList::addVerticalScrollBar(this, view, -1, {.rightInset = 2});
        } else {
            // A column that fits shouldn't move under the finger.
            view->setDirection(LTScrollView::NONE);
        }
    }

    // Makes the buttons and keeps them in m_items for show. It appends, so it is to be called only
    // once.
    std::vector<engine::MenuItem*> createTabs(size_t current) {
        for (size_t i = 0; i < m_tabs.size(); ++i) {
            const SkillPopup::Tab& tab = m_tabs[i];
            // Builds a new face at each call, because every state of a button needs a sprite of
            // its own.
            const auto picture = [&tab](const std::string& file, FontCodes::FONT_COLOR color) {
                Sprite* face = safeCreateForCCSprite(file);
                if (!tab.label.empty()) {
                    RZLabelTTF* label =
                        RZLabelTTF::createWithColor(tab.label, FontCodes::FONT_PATTERN_12, color);
                    const Size& size = face->getContentSize();
                    placeLine(label, tab.labelLeft, size, size.height / 2);
                    face->addChild(label);
                }
                return face;
            };
            auto* item = RZMenuItemSprite::create(
                picture(tab.picture, FontCodes::FONT_COLOR_DARK_GREY),
                picture(tab.currentPicture, FontCodes::FONT_COLOR_NORMAL),
                m_areFixed && i != current
                    ? picture(tab.picture, FontCodes::FONT_COLOR_DARK_GREY)
                    : picture(tab.currentPicture, FontCodes::FONT_COLOR_NORMAL));
            item->setTag(static_cast<int>(i));
            item->enableTapAnimation();
            item->setCallback([this, i] { tapped(i); });
            m_items.emplace_back(item);
        }
        return {m_items.begin(), m_items.end()};
    }

private:
    // For taps only: create calls show directly, so opening the popup plays no tab sound. The
    // detail button comes through here as well and shares the sound.
    void tapped(size_t tab) {
        SoundManager::playSE(m_sound);
        show(tab);
    }

    void addToggle(Sprite* bar) {
        auto* item =
            RZMenuItemSprite::create(safeCreateForCCSprite("common_button_detailchange.png"));
        const Size& size = bar->getContentSize();
        // Keeps the button's right edge 6 from the end of the bar: a button 50 wide on a bar 240
        // wide has its centre at 209.
        item->setPosition({size.width - item->getContentSize().width / 2 - 6, size.height / 2 - 1});
        item->setTag(SkillPopup::DETAIL_TAG);
        item->enableTapAnimation();
        item->setCallback([this] {
            m_isDetailed = !m_isDetailed;
            tapped(m_current);
        });
        RZMenu* menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        menu->setTouchPriority(m_priority - 2);  // before the texts, which scroll
        bar->addChild(menu);
    }

    std::vector<SkillPopup::Tab> m_tabs;
    std::vector<engine::Ref<engine::MenuItem>> m_items;
    std::string m_sound;
    bool m_areFixed = false;
    int m_priority = 0;
    size_t m_current = 0;
    // Belongs to the whole popup and not to one section: a tap on any detail button switches all
    // sections, and the choice stays when the tab changes.
    bool m_isDetailed = false;
};

void addLock(Sprite* picture) {
    Sprite* lock = safeCreateForCCSprite("character_detail_icon_lock_ability2.png");
    lock->setAnchorPoint({0, 0.5f});
    lock->setPosition({0, picture->getContentSize().height / 4});
    picture->addChild(lock);
}

Node* createTitle(const SkillPopup& texts) {
    // Without a picture the title is a plain line. Icon, number and lock need the picture to stand
    // on and are left out, and the level is placed by SkillPopup::create.
    if (texts.titlePicture.empty()) {
        return createLine(texts.title, static_cast<int>(kWidth), FontCodes::FONT_PATTERN_16_B);
    }
    Sprite* picture = safeCreateForCCSprite(texts.titlePicture);
    const Size& size = picture->getContentSize();
    // Title and level share the picture's height. On a picture 60 high the title moves from 30 up
    // to 42, and the level stands at about 16.
    const float lineY = texts.level.empty() ? size.height / 2 : size.height * 0.7f;
    if (!texts.title.empty()) {
        constexpr float kBehindIcon = 33;
        Node* title = createLine(texts.title, static_cast<int>(size.width) - 80,
                                 FontCodes::FONT_PATTERN_16_B);
        // The title starts behind the icon if there is one; 0 makes placeLine centre it.
        placeLine(title, texts.icon ? kBehindIcon : 0, size, lineY);
        picture->addChild(title);
    }
    if (!texts.level.empty()) {
        auto* level = RZTextArea::createTextAreaAutoResizeHeight(
            texts.level, size.width, {.alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        level->setPosition({size.width / 2, size.height * 0.27f});
        picture->addChild(level);
    }
    if (texts.icon) {
        texts.icon->setScale(0.8f);
        texts.icon->setPosition({18, size.height / 2});
        picture->addChild(texts.icon);
    }
    if (texts.titleNumber > 0) {
        addNumber(*picture, std::to_string(texts.titleNumber), RZLabelAtlas::FONT_TYPE_NUMBER_20,
                  {size.width - 32, size.height / 2});
    }
    if (texts.isLocked) {
        addLock(picture);
        // Without a title, the picture itself shows the skill's name.
        if (texts.title.empty()) {
            picture->setColor(kLocked);
        }
    }
    return picture;
}

}  // namespace

std::string skillLevelText(int level, int maxLevel) {
    return formatText(rzresource::character_detail::SKILL_LEVEL_AND_MAX_LEVEL.get(), level,
                      maxLevel);
}

RZPopupWindow* SkillPopup::create(const TapAction& okAction, int priority) const {
    // One tab without a label needs no button, but one with a label gets it.
    const bool hasTabs = tabs.size() > 1 || (!tabs.empty() && !tabs.front().label.empty());
    // Rounds up to whole rows: 5 tabs give 1 row, 6 give 2.
    const auto tabRows = hasTabs ? (tabs.size() + kTabsInRow - 1) / kTabsInRow : 0;
    constexpr float kTabRow = 26;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesButton(okAction, OK_TAG);
    popup->addHeight(foot ? 4 : 12);
    if (foot) {
        popup->addItem(foot);
        popup->addHeight(4);
    }
    // The rows of tabs take their height from the text area, so the window hardly grows with them.
    // Two rows leave 246 - 52 = 194.
    auto* pages =
        SkillPages::create(*this, kListHeight - kTabRow * static_cast<float>(tabRows), priority);
    popup->addItem(pages);
    if (hasTabs) {
        popup->addHeight(4);
        popup->addButtonsFromTopLeft(pages->createTabs(currentTab), 4,
                                     std::min<int>(std::ssize(tabs), kTabsInRow), -1, {0.5f, 0.5f});
    }
    // Must follow createTabs, because show disables the button of the current tab and can only do
    // so once the buttons exist.
    pages->show(currentTab);
    if (sign) {
        popup->addHeight(2);
        popup->addItem(sign);
    }
    popup->addHeight(8);
    // With a title picture, createTitle draws the level on it; this test keeps it from appearing
    // twice.
    if (titlePicture.empty() && !level.empty()) {
        popup->addItem(RZTextArea::createTextAreaAutoResizeHeight(
            level, kWidth, {.alignment = FontCodes::FONT_ALIGNMENT_CENTER}));
        popup->addHeight(4);
    }
    if (!title.empty() || !titlePicture.empty()) {
        popup->addItem(createTitle(*this));
        popup->addHeight(12);
    }
    // Comes last, when all items and gaps have been added, so that the window's height takes in
    // the title too.
    popup->resizeHeight();
    return popup;
}

Node* SkillPopup::createTexts(const Sections& sections) {
    // Gives the column alone, without window or scrolling. Nobody could react to a detail button
    // here, so the normal texts are used and the callback adds nothing to the bars.
    return createColumn(sections, false, [](Sprite*) {});
}
