/*
 * Lists events by the faces of their characters, under captions by type, with a search field
 * above. m_all keeps what was handed in; filter() derives m_events from it, and showEvents()
 * builds m_list anew from m_events. A search or a new condition goes into m_listing first and then
 * through these two steps in that order. The list view asks for its cells by their index in
 * m_events and reports touches the same way, so the view and m_events have to change together. The
 * scroll position is kept in ReinforceDisplayPositionModel and outlasts a rebuilt list.
 */
#include "scenes/map/EventLibraryList.h"

#include "data/event/EventOpenDataManager.h"
#include "db/models/user/ReinforceDisplayPositionModel.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/event_open.h"
#include "ui/character/FilterFlag.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/event_open.h"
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
// Five cells of 59 take 295 of the 300 that kListArea is wide, so a wider cell or a sixth column
// needs a wider area.
constexpr engine::Size kCell{59, 62};
// Between the title and the points; the search field stands above the list.
const engine::Rect kListArea{8, 84, 300, 264};
constexpr engine::Point kSearchPlace{120, 362};
constexpr float kCaptionGap = 5;
constexpr int kOrderWithoutNumber = 203;

// Types without a case of their own share the title for others, so a new type still gets a
// caption.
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

}  // namespace

EventLibraryList* EventLibraryList::create(std::vector<EventOpenInfo> events, Tapped tapped,
                                           Tapped held) {
    return engine::make<EventLibraryList>(std::move(events), std::move(tapped), std::move(held));
}

// The search field and the filter flag come before the first showEvents(), which uses the flag.
// filter() and showEvents() are called directly rather than through showOthers(): m_events is
// still empty here, so the count would seem to have changed and the remembered scroll position
// would be lost.
bool EventLibraryList::init(std::vector<EventOpenInfo> events, Tapped tapped, Tapped held) {
    if (!Layer::init()) {
        return false;
    }
    m_all = std::move(events);
    m_tapped = std::move(tapped);
    m_held = std::move(held);
    addSearch();
    m_filterFlag = FilterFlag::create();
    addChild(m_filterFlag);
    filter();
    showEvents();
    return true;
}

// The condition has to be in m_listing before showOthers(), as filter() and the filter flag read
// it from there.
void EventLibraryList::setCondition(const SortFilterCondition& condition, bool hasSeenFilters) {
    m_listing.setCondition(condition, hasSeenFilters);
    showOthers();
}

void EventLibraryList::showOthers() {
    const size_t before = m_events.size();
    filter();
    // Only the count is compared. Another choice with equally many events keeps the scroll
    // position.
    if (m_events.size() != before) {
        ReinforceDisplayPositionModel::setEventPosition(1);
    }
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
    // Disabled until a name is searched for; searchFor() switches it with the text.
    m_clear->setEnabled(false);
    m_clear->setCallback([this] {
        SoundManager::playSE("se_move.ogg");
        m_search->setText("");
        m_clear->setEnabled(false);
        m_listing.search("");
        filter();
        showEvents();
    });
    // Half of both widths plus 3 puts the button right beside the field. With a field 160 wide and
    // a button of 30, for example, it would stand 98 to the right of the field's middle.
    m_clear->setPosition(
        kSearchPlace +
        engine::Point{(m_search->getContentSize().width + m_clear->getContentSize().width) / 2 + 3,
                      0});
    RZMenu* menu = RZMenu::createWithItem(m_clear);
    // At the origin, so that the button's position, reckoned from kSearchPlace, holds in the layer
    // as well.
    menu->setPosition({0, 0});
    addChild(menu);
}

void EventLibraryList::editBoxReturn(engine::EditBox* box) {
    searchFor(box->getText());
}

// An empty name is a valid search too; it turns the clear button off.
void EventLibraryList::searchFor(const std::string& name) {
    m_clear->setEnabled(!name.empty());
    m_listing.search(name);
    showOthers();
}

// ---- the list -----------------------------------------------------------------------------------

void EventLibraryList::filter() {
    // Starts from the full list again, since an earlier, narrower condition has cut events off
    // m_events.
    m_events = m_all;
    // filterAndSort() works on m_events itself and returns how many pass. They stand at the front,
    // and the rest is cut off.
    m_events.resize(EventOpenDataManager::filterAndSort(m_events, getCondition()));
}

// Throws away the old list and builds another for the present m_events. Call it after filter(), or
// the cells and their indices don't fit the new condition.
void EventLibraryList::showEvents() {
    if (m_list) {
        m_list->removeFromParent();
    }
    m_list = engine::make<Layer>();
    addChild(m_list);
    m_filterFlag->show(m_listing.isFiltered());
    if (m_events.empty()) {
        Node* none = createEmptyNotice(noneText());
        none->setPosition(kListArea.center());
        m_list->addChild(none);
        // m_list holds just the notice now. It is still set, so the next call removes the notice
        // like any list.
        return;
    }
    lussetApp::ui::WNVirtualListViewLayoutParam layout{
        .direction = WNScrollView::VERTICAL,
        .itemCount = static_cast<unsigned>(m_events.size()),
        .itemSize = kCell,
        .columnCount = kColumns};
    for (unsigned i = 0; i < m_events.size(); ++i) {
        // A caption goes before the first event and wherever the type differs from the one before.
        // This relies on the events being sorted by type; a type that came in two runs would get
        // two captions.
        if (i == 0 || m_events[i].type != m_events[i - 1].type) {
            layout.insertSprites.push_back({.insertIndex = i,
                                            .node = createCaption(m_events[i].type),
                                            .marginTop = kCaptionGap,
                                            .marginBottom = kCaptionGap});
        }
    }
    // Cells are reused while scrolling, so there are only as many as can be in sight, with some to
    // spare: 264 / 62 gives 4 full rows, and with 3 more that makes 7 rows of 5, or 35 holders.
    const unsigned holders =
        (static_cast<unsigned>(kListArea.height / kCell.height) + 3) * kColumns;
    WNVirtualListView* list = WNVirtualListView::create(kListArea.size(), holders, layout, this);
    list->setPosition(kListArea.origin());
    list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_list->addChild(list);
    // Read before the list starts, because listViewDidScroll() stores a new position whenever the
    // list reports scrolling. It is applied after start().
    const float place = ReinforceDisplayPositionModel::s_eventPosition;
    list->start();
    list->getScrollView()->setScrollPerY(place);
    UtilityForList::addVerticalScrollBar(m_list, list);
}

// One plate with two labels: the title is anchored at its left edge, the points at its right edge,
// so both grow inward from the margin.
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
    if (!isFiltering(getCondition())) {
        return text::MATCH_EVENT_NONE_WITHOUT_FILTER;
    }
    const bool hasAttributes = getCondition().attributeFilter != 0;
    const bool hasTypes = getCondition().typeFilter != 0;
    const bool hasStyles = getCondition().styleFilter != 0;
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
    // The filters that have something chosen make up a number: 4 for attributes, 2 for types, 1
    // for styles. The text at that index names the ones left empty. With attributes and styles but
    // no types it is 4 + 1 = 5, the text for types only; 7 means that every filter has a choice
    // and still nothing matches.
    return texts[hasAttributes * 4 + hasTypes * 2 + hasStyles]->get();
}

// Fills a holder for the event at the index. Holders come back with the icon of another event, so
// they are emptied first; without an icon the cell stays blank. The event must have a character,
// as the pointer is followed unchecked.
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
    const SortFilterCondition& condition = getCondition();
    icon->lazyLoad(RZCharacterIconSprite::LAZYLOAD_EVENT);
    // Type and style are passed as true only when the filter leaves some of them out.
    icon->updateDisplayStyleBySortOrder(kOrderWithoutNumber,
                                        condition.typeFilter != SortFilterCondition::ALL_TYPES,
                                        condition.styleFilter != SortFilterCondition::ALL_STYLES);
    // An event that the player has opened gets that mark even if it is running anyway.
    if (EventOpenDataManager::getInstance().isOpen(event)) {
        icon->setMark(IconMark::EventOpen);
    } else if (EventOpenDataManager::runsAnyway(event)) {
        icon->setMark(IconMark::EventBeingHeld);
    }
}

void EventLibraryList::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    // A copy, since the callback may lead to setCondition(), which replaces m_events and would
    // leave a reference dangling.
    const EventOpenInfo event = m_events.at(args->itemIndex);
    m_tapped(event);
}

// The next time the list opens there again.
void EventLibraryList::listViewDidScroll(WNVirtualListView*, WNScrollView* view) {
    ReinforceDisplayPositionModel::setEventPosition(view->getScrollPerY());
}

void EventLibraryList::itemLongTouched(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    args->handled = true;
    // Copied for the same reason as in itemTouchSelected().
    const EventOpenInfo event = m_events.at(args->itemIndex);
    m_held(event);
}
