#include "scenes/map/EventLibraryList.h"

#include "data/event/EventOpenDataManager.h"
#include "db/models/user/ListConditionModel.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/event_open.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/event_open.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupEditBox.h"

using engine::Node;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;
namespace text = rzresource::event_open;

namespace {

constexpr unsigned kColumns = 5;
constexpr engine::Size kCell{59, 62};
// Between the title and the points; the search field stands above the list.
const engine::Rect kListArea{8, 84, 300, 264};
constexpr engine::Point kSearchPlace{120, 362};
constexpr float kCaptionGap = 5;

EventOpenDataManager& data() {
    return EventOpenDataManager::getInstance();
}

bool runsAnyway(const EventOpenInfo& event) {
    return !event.isColosseumType() &&
           EventOpenDataManager::isEventBeingHeld(static_cast<int>(event.targetId));
}

const rzresource::StringResource& titleOf(EVENT_OPEN_TYPE type) {
    switch (type) {
    case EVENT_OPEN_CLASH_HARD: return text::EVENT_OPEN_TYPE_CLASH_HARD;
    case EVENT_OPEN_CLASH_NORMAL: return text::EVENT_OPEN_TYPE_CLASH_NORMAL;
    case EVENT_OPEN_CLASH_EASY: return text::EVENT_OPEN_TYPE_CLASH_EASY;
    case EVENT_OPEN_COLOSSEUM_CHAOS: return text::EVENT_OPEN_TYPE_COLOSSEUM_CHAOS;
    case EVENT_OPEN_COLOSSEUM_UNDERGROUND: return text::EVENT_OPEN_TYPE_COLOSSEUM_UNDERGROUND;
    case EVENT_OPEN_COLOSSEUM_EXHIBITION: return text::EVENT_OPEN_TYPE_COLOSSEUM_EXHIBITION;
    case EVENT_OPEN_ADVENTURE: return text::EVENT_OPEN_TYPE_EVENT;
    case EVENT_OPEN_ADVENTURE_COLOSSEUM: return text::EVENT_OPEN_TYPE_ADVENTURE_COLOSSEUM;
    default: return text::EVENT_OPEN_TYPE_OTHER;
    }
}

ListConditionModel storedCondition() {
    return ListConditionModel::createConditionWithListType(ListConditionModel::EVENT_OPEN_SELECT);
}

}  // namespace

EventLibraryList* EventLibraryList::create(std::vector<EventOpenInfo> events, Tapped tapped,
                                           Tapped held) {
    return engine::make<EventLibraryList>(std::move(events), std::move(tapped), std::move(held));
}

bool EventLibraryList::init(std::vector<EventOpenInfo> events, Tapped tapped, Tapped held) {
    if (!Layer::init()) {
        return false;
    }
    m_all = std::move(events);
    m_tapped = std::move(tapped);
    m_held = std::move(held);
    const ListConditionModel stored = storedCondition();
    m_condition.attributeFilter = stored.attributeFilterType;
    m_condition.typeFilter = stored.typeFilterType;
    m_condition.styleFilter = stored.styleFilterType;
    addSearch();
    addFilterState();
    showEvents();
    return true;
}

void EventLibraryList::setCondition(const SortFilterCondition& condition) {
    m_condition = condition;
    ListConditionModel stored = storedCondition();
    stored.attributeFilterType = condition.attributeFilter;
    stored.typeFilterType = condition.typeFilter;
    stored.styleFilterType = condition.styleFilter;
    stored.update();
    showEvents();
}

// ---- search -------------------------------------------------------------------------------------

void EventLibraryList::addSearch() {
    constexpr int kLongestName = 64;
    using namespace rzlayout::event_open;
    m_search = RZPopupEditBox::create(NAME_FILTER_FIELD.getFilename());
    m_search->setMaxLength(kLongestName);
    m_search->setInputMode(engine::InputMode::SingleLine);
    m_search->setPlaceHolder(text::NAME_FILTER_PLACE_TEXT);
    m_search->setDelegate(this);
    m_search->setPosition(kSearchPlace);
    addChild(m_search);
    m_search->updateEditBoxPosition();

    const auto picture = [](const rzlayout::Layout& layout) {
        return UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
    };
    m_clear = RZMenuItemSprite::create(picture(NAME_FILTER_CLEAR_BTN_ON), nullptr,
                                       picture(NAME_FILTER_CLEAR_BTN_OFF));
    m_clear->setEnabled(false);
    m_clear->setCallback([this] {
        m_search->setText("");
        searchFor("");
    });
    m_clear->setPosition(
        kSearchPlace +
        engine::Point{(m_search->getContentSize().width + m_clear->getContentSize().width) / 2 + 3,
                      0});
    RZMenu* menu = RZMenu::createWithItem(m_clear);
    menu->setPosition({0, 0});
    addChild(menu);
}

void EventLibraryList::addFilterState() {
    constexpr engine::Point kPlace{283, 381};
    RZLabelTTF* state = RZLabelTTF::createNormalFont("", RZLabelTTF::FONT_PATTERN_10);
    state->setPosition(kPlace);
    LiveText::keep(state, [this] {
        return text::CURRENT_FILTER_FLAG_HEAD.get() +
               std::string(isFiltering(m_condition) ? rzresource::common::ON_STR
                                                    : rzresource::common::OFF_STR);
    });
    addChild(state);
}

void EventLibraryList::editBoxReturn(engine::EditBox* box) {
    searchFor(box->getText());
}

void EventLibraryList::searchFor(const std::string& name) {
    m_clear->setEnabled(!name.empty());
    m_condition.nameFilter = name;
    showEvents();
}

// ---- the list -----------------------------------------------------------------------------------

void EventLibraryList::showEvents() {
    if (m_list) {
        m_list->removeFromParent();
    }
    m_list = engine::make<Layer>();
    addChild(m_list);
    m_events = m_all;
    m_events.resize(EventOpenDataManager::filterAndSort(m_events, m_condition));
    if (m_events.empty()) {
        RZTextArea* none = RZTextArea::createTextAreaAutoResizeHeight(
            noneText(), kListArea.width,
            {.pattern = FontCodes::FONT_PATTERN_10, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        none->setAnchorPoint({0.5f, 0.5f});
        none->setPosition(kListArea.center());
        m_list->addChild(none);
        return;
    }
    lussetApp::ui::WNVirtualListViewLayoutParam layout{
        .direction = WNScrollView::VERTICAL,
        .itemCount = static_cast<unsigned>(m_events.size()),
        .itemSize = kCell,
        .columnCount = kColumns};
    for (unsigned i = 0; i < m_events.size(); ++i) {
        if (i == 0 || m_events[i].type != m_events[i - 1].type) {
            layout.insertSprites.push_back({.insertIndex = i,
                                            .node = createCaption(m_events[i].type),
                                            .marginTop = kCaptionGap,
                                            .marginBottom = kCaptionGap});
        }
    }
    const unsigned holders =
        (static_cast<unsigned>(kListArea.height / kCell.height) + 3) * kColumns;
    WNVirtualListView* list = WNVirtualListView::create(kListArea.size(), holders, layout, this);
    list->setPosition(kListArea.origin());
    list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_list->addChild(list);
    list->start();
    UtilityForList::addVerticalScrollBar(m_list, list);
}

Node* EventLibraryList::createCaption(EVENT_OPEN_TYPE type) const {
    constexpr float kMargin = 8;
    engine::Sprite* plate =
        UtilityForLayout::safeCreateForCCSprite("eventopen_base_quest_category.png");
    const float middle = plate->getContentSize().height / 2;
    const auto add = [plate](const std::string& line, const engine::Point& place, float anchor) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(line, RZLabelTTF::FONT_PATTERN_12);
        label->setAnchorPoint({anchor, 0.5f});
        label->setPosition(place);
        plate->addChild(label);
    };
    add(titleOf(type), {kMargin, middle}, 0);
    add(formatText(text::REPRINT_POINT.get(), EventOpenDataManager::getOpenReprintPoint(type)),
        {plate->getContentSize().width - kMargin, middle}, 1);
    return plate;
}

// Says which choice leaves nobody.
std::string EventLibraryList::noneText() const {
    if (!isFiltering(m_condition)) {
        return text::MATCH_EVENT_NONE_WITHOUT_FILTER;
    }
    const bool hasAttributes = m_condition.attributeFilter != 0;
    const bool hasTypes = m_condition.typeFilter != 0;
    const bool hasStyles = m_condition.styleFilter != 0;
    const rzresource::StringResource* const texts[] = {
        &text::MATCH_EVENT_NONE_ATTRIBUTE_AND_TYPE_AND_STYLE,
        &text::MATCH_EVENT_NONE_ATTRIBUTE_AND_TYPE,
        &text::MATCH_EVENT_NONE_ATTRIBUTE_AND_STYLE,
        &text::MATCH_EVENT_NONE_ATTRIBUTE_ONLY,
        &text::MATCH_EVENT_NONE_STYLE_AND_TYPE,
        &text::MATCH_EVENT_NONE_TYPE_ONLY,
        &text::MATCH_EVENT_NONE_STYLE_ONLY,
        &text::MATCH_EVENT_NONE,
    };
    return texts[hasAttributes * 4 + hasTypes * 2 + hasStyles]->get();
}

void EventLibraryList::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    holder->removeAllChildren();
    const EventOpenInfo& event = m_events.at(index);
    RZCharacterIconSprite* icon =
        RZCharacterIconSprite::createNormalSizeWithLazyLoad(*event.character);
    if (!icon) {
        return;
    }
    // Some marks stick out at the left.
    icon->setPosition({kCell.width / 2 + 4, kCell.height / 2});
    holder->addChild(icon);
    icon->lazyLoad();
    if (data().isOpen(event)) {
        icon->setMark(IconMark::EventOpen);
    } else if (runsAnyway(event)) {
        icon->setMark(IconMark::EventBeingHeld);
    }
}

void EventLibraryList::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    const EventOpenInfo event = m_events.at(args->itemIndex);
    m_tapped(event);
}

void EventLibraryList::itemLongTouched(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    args->handled = true;
    const EventOpenInfo event = m_events.at(args->itemIndex);
    m_held(event);
}
