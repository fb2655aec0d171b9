/*
 * Shows a popup in which the player picks character tags from a list in two columns, narrowed by a
 * search. m_allTags is the full set, m_shownTags the part that matches the search, and m_selected
 * the chosen ids, which outlast a change of search. Each search goes through showTags(), which
 * rebuilds the list if its tags differ. The list then asks for ribbons by index, and such an index
 * is a place in m_shownTags. Whatever changes the selection ends in showSelection(), which sets
 * shadows and buttons to match.
 */
#include "scenes/character/CharacterTagSelectLayer.h"

#include <algorithm>

#include "data/character/CharacterFilter.h"
#include "db/models/MissingText.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/character_box.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterTags.h"
#include "ui/layout/event_open.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Size;
using lussetApp::ui::WNVirtualListView;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr unsigned kColumns = 2;
// In two columns these make 12 rows.
constexpr unsigned kHolders = 24;  // as many as are seen

RZMenuItemSprite* createButton(const std::string& file, const std::string& disabledFile,
                               const TapAction& action) {
    // One sprite serves as two of the button's faces, so it is the tap animation that makes a
    // press visible.
    Node* face = safeCreateForCCSprite(file);
    auto* button = RZMenuItemSprite::create(face, face, safeCreateForCCSprite(disabledFile));
    button->enableTapAnimation();
    button->setTapGuardTime(0.3f);
    button->setCallback(action);
    return button;
}

// The searched text must have been through toSearched() already, as the tag's own texts are
// converted the same way before they are compared. An empty search is found at position 0 of any
// text and so matches every tag.
bool isMatching(const MstCharacterTagModel& tag, const std::string& searched) {
    const auto contains = [&searched](const std::string& text) {
        return toSearched(text).find(searched) != std::string::npos;
    };
    return contains(tag.name) || contains(textOrNothing(tag.searchWord));
}

}  // namespace

CharacterTagSelectLayer* CharacterTagSelectLayer::create(const TagIds& selected,
                                                         const TapAction& okAction) {
    return engine::make<CharacterTagSelectLayer>(selected, okAction);
}

bool CharacterTagSelectLayer::init(const TagIds& selected, const TapAction& okAction) {
    m_selected = selected;
    m_allTags = MstCharacterTagModel::getAllModels(true);
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {303, 0});
    popup->addYesButton(okAction);
    popup->addHeight(8);
    m_clearButton = createButton("filter_charatag_btn_clear.png",
                                 "filter_charatag_btn_clear_off.png", [this] { select(false); });
    m_allButton = createButton("filter_charatag_btn_all.png", "filter_charatag_btn_all_off.png",
                               [this] { select(true); });
    constexpr int kGap = 20;
    popup->addButtonsFromTopLeft({m_clearButton, m_allButton}, kGap, kColumns, -1, {0.5f, 0.5f});
    popup->addHeight(8);
    m_listArea = safeCreateForCCSprite("filter_charatag_bg.png");
    popup->addItem(m_listArea);
    popup->addHeight(4);
    popup->addItem(createSearchField());
    popup->addHeight(8);
    popup->resizeHeight();
    addChild(popup);
    // Moves the popup 18 down from the place it was given. This must happen before the edit box is
    // told to update its position, or the typing line would be laid where the field was before.
    constexpr engine::Point kBelowTitle{0, -18};
    popup->setPosition(popup->getPosition() + kBelowTitle);
    // The phone lays the line in which one types over the field.
    m_searchBox->updateEditBoxPosition();
    // Needs the list area, both selection buttons and the button that clears the search, so it
    // can't run before all of them are made.
    showTags("");
    UIAnimation::slidIn(popup);
    return true;
}

Node* CharacterTagSelectLayer::createSearchField() {
    Node* field = safeCreateForCCSprite("charatag_search_field_bg.png");
    const Size& size = field->getContentSize();
    constexpr int kLongestName = 64;
    m_searchBox = RZPopupEditBox::create("charatag_search_field.png");
    m_searchBox->setMaxLength(kLongestName);
    m_searchBox->setInputMode(engine::InputMode::SingleLine);
    m_searchBox->setPlaceHolder(rzresource::character_box::CHARACTER_TAG_FILTER_PLACE_TEXT);
    m_searchBox->setDelegate(this);
    m_searchBox->setScale(0.95f);
    m_searchBox->setPosition({m_searchBox->getContentSize().width / 2 + 1, size.height / 2});
    field->addChild(m_searchBox);

    m_searchClearButton =
        createButton(rzlayout::event_open::NAME_FILTER_CLEAR_BTN_ON.getFilename(),
                     rzlayout::event_open::NAME_FILTER_CLEAR_BTN_OFF.getFilename(),
                     {this, &CharacterTagSelectLayer::clearSearch});
    m_searchClearButton->setPosition(
        {size.width - m_searchClearButton->getContentSize().width / 2 - 6, size.height / 2 - 1});
    RZMenu* menu = RZMenu::createWithItem(m_searchClearButton);
    menu->setPosition({0, 0});
    field->addChild(menu);
    return field;
}

// ---- the list ----

void CharacterTagSelectLayer::showTags(const std::string& searched) {
    // Goes by the text as typed, before it is converted for the search.
    m_searchClearButton->setEnabled(!searched.empty());
    const std::string wanted = toSearched(searched);
    std::vector<MstCharacterTagModel> tags;
    std::ranges::copy_if(m_allTags, std::back_inserter(tags),
                         [&](const auto& tag) { return isMatching(tag, wanted); });
    const auto id = [](const MstCharacterTagModel& tag) { return tag.serverId.value(); };
    // If one more letter leaves the same tags, the list stays and keeps its scroll position. The
    // test for m_list matters on the first call: with no tags at all both sides would be equal,
    // and no list would ever be made.
    if (m_list && std::ranges::equal(tags, m_shownTags, {}, id, id)) {
        return;
    }
    m_shownTags = std::move(tags);
    // The old list goes with the other children, so m_list must not be used until the new one is
    // assigned below.
    m_listArea->removeAllChildren();
    const Size& area = m_listArea->getContentSize();
    // All items get the size of the first ribbon. An empty result has no first tag to measure, so
    // 1 by 1 fills in for it.
    const Size ribbon = m_shownTags.empty()
                            ? Size{1, 1}
                            : CharacterTags::createTag(m_shownTags.front(), true)->getContentSize();
    m_list = WNVirtualListView::create({area.width, area.height - 4}, kHolders,
                                       {.direction = lussetApp::ui::WNScrollView::VERTICAL,
                                        .rowSpacing = 6,
                                        .columnSpacing = 10,
                                        .itemCount = static_cast<unsigned>(m_shownTags.size()),
                                        .itemSize = ribbon,
                                        .columnCount = kColumns,
                                        .marginLeft = 14,
                                        .marginTop = 8,
                                        .marginBottom = 8},
                                       this);
    m_list->setPosition({0, 2});
    m_listArea->addChild(m_list);
    m_list->start();
    m_list->setTouchPriority(RZPopupWindow::DEFAULT_BUTTON_PRIORITY);
    UtilityForList::addVerticalScrollBar(m_listArea, m_list->getScrollView(), -1,
                                         {.rightInset = 8});
    // The two buttons depend on which tags are shown, so they need a new look even though the
    // selection hasn't changed.
    showSelection();
}

// The list calls this to fill a holder, which may still carry the ribbon of another item and is
// therefore emptied first.
void CharacterTagSelectLayer::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    holder->removeAllChildren();
    RZMenuItemSprite* ribbon = CharacterTags::createTagButton(m_shownTags[index]);
    ribbon->setAnchorPoint({0, 0});
    // showSelection() finds the ribbon's tag again by this index, so it must match the place in
    // m_shownTags.
    ribbon->setTag(static_cast<int>(index));
    CharacterTags::setShadowVisible(ribbon, !m_selected.contains(m_shownTags[index].serverId));
    holder->addChild(ribbon);
}

void CharacterTagSelectLayer::itemTouchSelected(WNVirtualListView*,
                                                lussetApp::ui::WNVirtualListViewEventArgs* args) {
    SoundManager::playTapSE();
    const int64_t id = m_shownTags[args->itemIndex].serverId;
    // erase() returns how many ids it removed. With 7 chosen, a tap on 7 returns 1 and leaves it
    // out; the next tap returns 0 and puts it back.
    if (m_selected.erase(id) == 0) {
        m_selected.insert(id);
    }
    showSelection();
}

// Touches just the tags that the search lets through. If 5 of 100 are shown, these 5 are added or
// removed, and choices among the other 95 stay as they are.
void CharacterTagSelectLayer::select(bool isSelected) {
    SoundManager::playTapSE();
    for (const MstCharacterTagModel& tag : m_shownTags) {
        if (isSelected) {
            m_selected.insert(tag.serverId);
        } else {
            m_selected.erase(tag.serverId);
        }
    }
    showSelection();
}

void CharacterTagSelectLayer::showSelection() {
    const auto isSelected = [this](const MstCharacterTagModel& tag) {
        return m_selected.contains(tag.serverId);
    };
    // Only ribbons that are in a holder now can be changed here. The rest get the right shadow
    // from m_selected when the list asks for them.
    for (Node* holder : m_list->getListItemContainer()->getChildren()) {
        for (Node* ribbon : holder->getChildren()) {
            CharacterTags::setShadowVisible(static_cast<RZMenuItemSprite*>(ribbon),
                                            !isSelected(m_shownTags[ribbon->getTag()]));
        }
    }
    // Each button is enabled only if it would change something. With no tags shown, all_of is true
    // and any_of is false, so both are disabled.
    m_allButton->setEnabled(!std::ranges::all_of(m_shownTags, isSelected));
    m_clearButton->setEnabled(std::ranges::any_of(m_shownTags, isSelected));
}

// ---- the search ----

void CharacterTagSelectLayer::editBoxReturn(engine::EditBox* box) {
    showTags(box->getText());
}

// Empties the field and brings back the full list. The selection is kept, so tags chosen during
// the search are still marked among the others.
void CharacterTagSelectLayer::clearSearch() {
    SoundManager::playSE("se_move.ogg");
    m_searchBox->setText("");
    showTags("");
}
