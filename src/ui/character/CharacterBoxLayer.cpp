/*
 * Shows the player's characters as a grid of icons, with sorting, filters, search, pages and a
 * count. The listing holds the condition and the pages; refresh() feeds it characters, then
 * showPage() builds a new grid whose icons come back through fill() and whose touches come back
 * through tap() and hold(). What differs between screens lies in m_use, mostly as callbacks. Until
 * characters and arena season are there, a loading layer stands in and refresh() does nothing.
 * Page and height are written to static storage by update(), from where the next layer takes them.
 */
#include "ui/character/CharacterBoxLayer.h"

#include <algorithm>

#include "data/arena/ArenaRules.h"
#include "data/arena/ArenaSeason.h"
#include "data/character/CharacterDataManager.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/PlayerOptions.h"
#include "db/models/user/ReinforceDisplayPositionModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "engine/Actions.h"
#include "engine/GLView.h"
#include "engine/NineSlice.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_box.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterBoxPager.h"
#include "ui/character/CharacterBoxRows.h"
#include "ui/character/FilterFlag.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/SortFilterPopup.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterbox.h"
#include "ui/layout/common.h"
#include "ui/popup/ChildCharacterSelectPopup.h"
#include "ui/popup/LoadingShip.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZTouchStopLayer.h"

using engine::Node;
using engine::Sprite;
using Record = CharacterListing::Record;
using Condition = SortFilterCondition;
using UtilityForLayout::safeCreateForCCSprite;
namespace layout = rzlayout::characterbox;
namespace text = rzresource::character_box;

namespace {

constexpr size_t kPageSize = 500;
// Without pages the listing still gets a page size, so both settings run through the same code.
constexpr size_t kWithoutPages = 5000;

// Order among this layer's children, higher ones in front: the question about forms lies even over
// an open sort popup.
enum Depth {
    DEPTH_LIST = 0,
    DEPTH_LABELS = 1,
    DEPTH_SORT_BUTTON = 2,
    DEPTH_POPUP = 4,
    DEPTH_LOADING = 5,
    DEPTH_FORMS = 6,
};

constexpr float kCountRise = 24;

// The page and height at which lists of a kind were left; kept as long as the game runs.
struct Place {
    // References into the static storage, so assigning to them saves the place for the next layer.
    size_t& page;
    float& height;
};
// There are three saved places, and lists that fall on the same one share it. The logbook is asked
// for first, so it keeps its own even when it is tall.
Place placeOf(const BoxUse& use) {
    using Places = ReinforceDisplayPositionModel;
    if (use.list == ListConditionModel::CHARACTER_LOGBOOK_NEW) {
        return {Places::s_logbookPage, Places::s_logbookPosition};
    }
    return use.isTall || use.list == ListConditionModel::CHARACTER
               ? Place{Places::s_basePage, Places::s_basePosition}
               : Place{Places::s_materialPage, Places::s_materialPosition};
}

// ANY_PARTY only says how the chosen kinds of crews are joined, and is no choice by itself.
bool hasEmptyFilter(const Condition& condition) {
    // A filter with ANY_PARTY alone becomes 0 under this mask and counts as empty. So does any
    // other group in which nothing is chosen, as such a filter can let nobody through.
    constexpr int kParties = Condition::ALL_PARTIES & ~Condition::ANY_PARTY;
    return !condition.attributeFilter || !condition.typeFilter || !condition.styleFilter ||
           !condition.piratesAbilityFilter || !(condition.piratesPartyFilter & kParties) ||
           !condition.gpAbilityFilter;
}

void light(RZCharacterIconSprite& icon, BoxLight light) {
    const int id = icon.getCharacter()->characterId;
    // Trails have boosts of their own, so that light asks a different question from the event's.
    // Lights that are not about events leave this false.
    const bool hasEvent = light == BoxLight::Trail ? EventCharacterBoosts::isBoostedOnTrails(id)
                          : light == BoxLight::Event || light == BoxLight::EventAndArena
                              ? EventCharacterBoosts::isBoosted(id)
                              : false;
    const bool hasArena = (light == BoxLight::Arena || light == BoxLight::EventAndArena) &&
                          EventCharacterBoosts::isBoostedInArena(id);
    // At most one mark is set here: under EventAndArena a character with both boosts gets the
    // joint mark, one with just the arena's gets that one. Without a boost the icon is left as it
    // is.
    if (hasEvent || hasArena) {
        icon.setMark(hasEvent && hasArena ? IconMark::BothBoosts
                     : hasEvent           ? IconMark::BoardGameBoost
                                          : IconMark::ArenaBoost);
    }
}

}  // namespace

std::function<void(bool isOpen)> slidingAway(Node*& frame) {
    // Holds a reference to the caller's pointer, not the node: the variable must outlive the
    // function returned, and may be given another node in the meantime. It must point to a node at
    // each call.
    return [&frame](bool isOpen) {
        // A slide that is still running is broken off and the frame put back first, so quick
        // opening and closing doesn't add up offsets.
        frame->stopAllActions();
        frame->setPosition({0, 0});
        isOpen ? UIAnimation::slidOut(frame, UIAnimation::kLocationLeft)
               : UIAnimation::slidIn(frame, UIAnimation::kLocationLeft);
    };
}

CharacterBoxLayer* CharacterBoxLayer::addTo(RZNormalScene& screen, BoxUse use) {
    auto* const box = engine::make<CharacterBoxLayer>(screen, std::move(use));
    screen.getBaseLayer()->addChild(box);
    return box;
}

CharacterBoxLayer::CharacterBoxLayer() = default;
CharacterBoxLayer::~CharacterBoxLayer() = default;

bool CharacterBoxLayer::init(RZNormalScene& screen, BoxUse use) {
    if (!Layer::init()) {
        return false;
    }
    m_screen = &screen;
    m_use = std::move(use);
    const bool hasPages = PlayerOptions::hasBoxPages();
    m_listing = std::make_unique<CharacterListing>(m_use.list, m_use.context,
                                                   hasPages ? kPageSize : kWithoutPages);
    // Done before the first refresh(), so that the first list shown already follows it.
    if (m_use.adjust) {
        m_listing->adjust(m_use.adjust);
    }
    const Place place = placeOf(m_use);
    // Copies, not references: m_page and m_height change freely and update() writes them back.
    m_page = place.page;
    m_height = place.height;
    if (hasPages) {
        // Turning a page rebuilds the grid alone; the listing is already sorted and filtered.
        m_pager = CharacterBoxPager::create([this](size_t page) {
            m_page = page;
            showPage();
        });
        addChild(m_pager, DEPTH_LIST);
    }
    addSortButton();
    m_filterFlag = FilterFlag::create();
    addChild(m_filterFlag, DEPTH_LABELS);
    // Runs from now on, possibly before there is a grid; update() returns early until then.
    scheduleUpdate();
    ArenaSeason& season = ArenaSeason::getInstance();
    if (CharacterBox::isLoaded() && season.isUpToDate()) {
        refresh();
    } else {
        // While this is set, refresh() does nothing and goBack() reports the step back as used up.
        m_loading = createLoadingLayer();
        addChild(m_loading, DEPTH_LOADING);
        // Icons and orders need figures of the arena; without an answer the last known ones stay.
        askServer(
            this,
            [&season](RZHttpAgent& agent, AsyncCallback done) {
                season.bringUpToDate(agent, std::move(done));
            },
            [this](ASYNC_RESULT) {
                // The characters are waited for only after the season's request is over, whatever
                // its result, so that the first refresh() has both.
                CharacterBox::waitUntilLoaded({this, &CharacterBoxLayer::loaded});
            });
    }
    return true;
}

void CharacterBoxLayer::loaded() {
    m_loading->removeFromParent();
    // Must be null before refresh(), which returns at once while something is loading.
    m_loading = nullptr;
    refresh();
}

// ---- what is shown ------------------------------------------------------------------------------

void CharacterBoxLayer::refresh() {
    // Calls that come too early may be dropped, since loaded() refreshes in the end.
    if (m_loading) {
        return;
    }
    // A screen may supply its own characters; otherwise the whole box is listed.
    m_listing->update(m_use.characters ? m_use.characters() : CharacterBox::all(),
                      m_use.growth.get());
    // Depends on the order just settled in the listing, and must be ready before showPage(),
    // because fill() hands it to the icons.
    m_rules = std::make_shared<ArenaRules>(
        getRulesOfOrder(m_listing->getCondition().sortOrder, m_use.context.isOnTrail));
    showPage();
    showCount();
    // The label is an empty node that stays on the button; only the picture of the current order
    // inside it is exchanged.
    m_sortLabel->removeAllChildren();
    UtilityForKorvel::addChildAt(
        m_sortLabel,
        safeCreateForCCSprite(getSortOrderLabelFileName(m_listing->getCondition().sortOrder)), {});
    m_filterFlag->show(m_listing->isFiltered());
}

void CharacterBoxLayer::refreshBelow() {
    // refresh() replaces the grid, so the distance is read from the old one and set on the new.
    // There must be a grid already.
    const float above = m_grid->getPointsAbove();
    refresh();
    m_grid->setPointsAbove(above);
}

void CharacterBoxLayer::showFromTop() {
    m_page = 0;
    m_height = 1;
    refresh();
}

void CharacterBoxLayer::showPage() {
    // The notice's pointer is cleared here because a new one comes only for an empty page; the
    // grid's is overwritten below in any case.
    for (Node* const old : {static_cast<Node*>(m_grid), std::exchange(m_notice, nullptr)}) {
        if (old) {
            old->removeFromParent();
        }
    }
    // The listing must report at least one page, even for an empty list: 0 - 1 would wrap around
    // in size_t.
    const size_t last = m_listing->pageCount() - 1;
    // The page may come from an earlier visit or a longer list. With page 3 saved and two pages
    // left, last is 1, so page 1 is shown from its top.
    if (m_page > last) {
        m_page = last;
        m_height = 1;
    }
    if (m_pager) {
        m_pager->show(m_page, last + 1);
    }
    CharacterGrid::Options options{.area = getArea(),
                                   .freeBelow = m_use.freeBelow,
                                   .height = m_height,
                                   .createIcon = m_use.createIcon,
                                   .fill = [this](RZCharacterIconSprite& icon) { fill(icon); },
                                   .tap = [this](const Record& character) { tap(character); },
                                   .hold = [this](const Record& character) { hold(character); }};
    // Adds its rows to the options, with places counted in the page's characters. It has to run
    // before the empty cell below shifts them.
    CharacterBoxRows{.listing = *m_listing,
                     .page = m_page,
                     .growth = m_use.growth.get(),
                     .guide = m_use.guide,
                     .searcher = this,
                     .clearSearch = [this] { search(""); }}
        .addTo(options);
    const auto page = m_listing->getPage(m_page);
    LiteCharacterList characters(page.begin(), page.end());
    // The null in front is the cell for choosing nobody; tap() knows it by that. It exists on the
    // first page only.
    if (m_use.empty && m_page == 0) {
        characters.insert(characters.begin(), nullptr);
        for (CharacterGrid::Row& row : options.rows) {
            // The cell moves the characters by one, so a row before the fourth character goes from
            // 3 to 4 and stays before him. Rows at 0 stay above the cell.
            row.insertIndex += row.insertIndex > 0 ? 1 : 0;
        }
    }
    m_grid = CharacterGrid::create(std::move(characters), std::move(options));
    addChild(m_grid, DEPTH_LIST);
    // Asks the page and not the list handed to the grid, which has been moved away and may have
    // held the empty cell.
    if (page.empty()) {
        addNotice();
    }
}

engine::Rect CharacterBoxLayer::getArea() const {
    const rzlayout::Layout& area =
        m_pager ? (m_use.isTall ? layout::NORMAL_CHARACTER_BOX : layout::SMALL_CHARACTER_BOX)
                : (m_use.isTall ? layout::DISABLE_NORMAL_CHARACTER_BOX
                                : layout::DISABLE_SMALL_CHARACTER_BOX);
    return area.getRect();
}

// Says which of the player's choices leaves nobody in the list.
void CharacterBoxLayer::addNotice() {
    const Condition& condition = m_listing->getCondition();
    // Checked from the most particular case on: the pencil choice without other filters, then a
    // group of filters with nothing chosen, then a combination that simply matches nobody.
    const auto& words = condition.effectPencilOnly && !isFiltering(condition)
                            ? text::MATCH_CHARACTER_NONE_WITHOUT_FILTER
                        : hasEmptyFilter(condition) ? text::MATCH_CHARACTER_NONE_COMMON
                                                    : text::MATCH_CHARACTER_NONE;
    m_notice = UtilityForKorvel::addChildAt(this, createEmptyNotice(words),
                                            layout::MATCH_CHARACTER_NONE_BG.getPoint());
}

// ---- icons --------------------------------------------------------------------------------------

void CharacterBoxLayer::refreshIcons() {
    if (m_grid) {
        m_grid->refreshIcons();
    }
}

RZCharacterIconSprite* CharacterBoxLayer::findIcon(const CharacterDataLite& character) const {
    // Null before the first grid as well, so callers have to check.
    return m_grid ? m_grid->findIcon(character) : nullptr;
}

void CharacterBoxLayer::fill(RZCharacterIconSprite& icon) const {
    const CharacterDataLite& character = *icon.getCharacter();
    const Condition& condition = m_listing->getCondition();
    icon.lazyLoad(m_use.list == ListConditionModel::MULTI_QUEST_CAPTAIN
                      ? RZCharacterIconSprite::LAZYLOAD_BOX
                      : RZCharacterIconSprite::LAZYLOAD_SELECTION);
    icon.setRules(m_rules);
    icon.setBoosts(m_use.context.boosts);
    // The types and styles of a versus character are those of his forms.
    const bool showsKinds = m_use.showsKinds && !character.hasVersusChildCharacters;
    icon.updateDisplayStyleBySortOrder(
        condition.sortOrder, showsKinds || condition.typeFilter != Condition::ALL_TYPES,
        showsKinds || condition.styleFilter != Condition::ALL_STYLES);
    icon.setMark(IconMark::New, character.isNew());
    icon.setFavorite(character.isFavorite());
    // The screen's own touches come before the marks for boosts and for the board, which are set
    // after it.
    if (m_use.look) {
        m_use.look(icon);
    }
    light(icon, m_use.light);
    markForBoard(icon);
}

void CharacterBoxLayer::markForBoard(RZCharacterIconSprite& icon) const {
    const CharacterDataLite& character = *icon.getCharacter();
    const bool isTired = hasFought(character);
    if (isTired) {
        icon.setMark(IconMark::Exclamation);
    }
    // The exclamation mark goes before the text for crew members: someone in the crew who has
    // fought gets the mark alone. A recommendation is added independently of both.
    if (!isTired && m_use.inCrew.contains(character.characterId)) {
        icon.duplicatureText();
    }
    if (m_use.recommended.contains(character.characterId)) {
        icon.recommendMark();
    }
}

bool CharacterBoxLayer::hasFought(const CharacterDataLite& character) const {
    // Without forms the character's own id decides. With an empty set the answer is false right
    // away, which spares building the full data for each icon.
    if (m_use.fought.empty() || !character.hasVersusChildCharacters) {
        return m_use.fought.contains(character.characterId);
    }
    const auto whole = character.createFullCharacterData();
    // A versus character counts as having fought once all his forms have: with forms 11 and 12 and
    // only 11 in the set, he is still fresh. If the full data can't be made, he also counts as
    // fresh.
    return whole && std::ranges::all_of(whole->childCharacters, [this](const auto& form) {
               return m_use.fought.contains(form.characterId);
           });
}

bool CharacterBoxLayer::isFooterOpen() const {
    const RZCommonMenu* const menu = m_screen->getCommonMenu();
    return menu && menu->getFooter().getOverlays().isOpen();
}

void CharacterBoxLayer::tap(const Record& character) {
    // The empty cell has no character to ask canTap about, so it skips that test, but an open
    // footer blocks it too.
    if (isFooterOpen() || (character && m_use.canTap && !m_use.canTap(*character))) {
        return;
    }
    SoundManager::playTapSE();
    if (!character) {
        // A null record comes from the cell that showPage() adds only when m_use.empty is set, so
        // the call has a target.
        m_use.empty();
    } else if (m_use.tap) {
        m_use.tap(character);
    }
}

void CharacterBoxLayer::hold(const Record& character) {
    if (isFooterOpen() || TutorialProgress::isInTutorial()) {
        return;
    }
    if (character->isNew()) {
        // A long touch is what ends the "new" state. The icons are refreshed so that fill() reads
        // isNew() again.
        UserCharacterNewModel::deleteIfExist(character->userCharacterId);
        m_grid->refreshIcons();
    }
    // The screen's own answer goes first. Otherwise a versus character leads to the question about
    // forms, except on visits from quests, where he is shown directly.
    if (m_use.hold) {
        m_use.hold(character);
    } else if (m_use.visit.from != CharacterVisit::From::Quests &&
               character->hasVersusChildCharacters) {
        chooseForm(character);
    } else {
        look(*character);
    }
}

void CharacterBoxLayer::look(const CharacterDataLite& character) {
    if (m_pager) {
        m_pager->fit();
    }
    m_use.visit.of(character).open(*m_screen);
}

// Asks which form is meant. The question stays open below a close look at one.
void CharacterBoxLayer::chooseForm(const Record& character) {
    // Shared, because the callbacks below keep it alive for as long as the question is open.
    const std::shared_ptr<const CharacterDataDetail> whole = character->createFullCharacterData();
    if (!whole) {
        return;
    }
    const auto lookAt = [this, whole](engine::MenuItem* item) {
        // Still the character that the player has, in that form.
        CharacterDataDetail shown = *whole;
        // The item's tag is the index of the form. It is set on a copy, so the next choice starts
        // from the unchanged character.
        shown.childIndex = item->getTag();
        // With two forms, tags 0 and 1 open a close look and a tag of 2 opens nothing.
        if (shown.childIndex < std::ssize(whole->childCharacters)) {
            look(shown);
        }
    };
    // A tap, unlike a long touch, closes the question: it is opened again below the close look.
    const auto chosen = [this, character, lookAt](engine::MenuItem* item) {
        // Opened again before the look, which therefore comes to lie over it.
        chooseForm(character);
        lookAt(item);
    };
    if (Node* const question = UtilityForPopup::createVersusChildCharacterSelectLayer(
            {.character = *whole, .chosen = chosen, .heldLong = lookAt})) {
        addChild(question, DEPTH_FORMS);
    }
}

// ---- order, filters, search ---------------------------------------------------------------------

void CharacterBoxLayer::addSortButton() {
    Sprite* base = safeCreateForCCSprite("common_sort_btn_base.png");
    const engine::Size size = base->getContentSize();
    // Still empty; refresh() puts the picture of the order in it.
    m_sortLabel = Node::create();
    UtilityForKorvel::addChildAt(base, m_sortLabel, {size.width / 2, size.height / 2});
    RZMenuItemSprite* button = RZMenuItemSprite::create(base);
    button->enableTapAnimation();
    button->setTapGuardEnabled(false);
    button->setCallback([this] {
        SoundManager::playTapSE();
        // The same button opens and closes, with m_popup telling which is due.
        m_popup ? closePopup() : openPopup();
    });
    constexpr float kLower = 7;
    button->setPosition(rzlayout::common::TITLE_FUNCTION_BUTTON.getCenterPoint() -
                        engine::Point{0, kLower});
    // In the tutorial the button stays in sight, darkened to half, but takes no taps.
    if (TutorialProgress::isInTutorial()) {
        constexpr float kDark = 0.5f;
        UtilityForKorvel::multiplicationColorRecursive(button, kDark);
        button->setEnabled(false);
    }
    RZMenu* menu = RZMenu::createWithItem(button);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    addChild(menu, DEPTH_SORT_BUTTON);
}

void CharacterBoxLayer::openPopup() {
    // The popup works on this copy; the listing changes only when the popup reports that it is
    // done.
    const Condition condition = m_listing->getConditionToChange();
    SortFilterPopup* popup = SortFilterPopup::create(
        condition, {.orders = m_use.orders.empty() ? SortFilterPopup::boxOrders() : m_use.orders,
                    .hasArenaFilters = m_listing->hasArenaFilters(),
                    .place = &m_popupPlace,
                    .screen = m_screen,
                    .done =
                        [this](const Condition& chosen, bool hasSeenFilters) {
                            // Stays true once the filters have been seen, even if a later popup is
                            // closed without looking at them.
                            m_hasSeenFilters = m_hasSeenFilters || hasSeenFilters;
                            // Set before showFromTop(), whose refresh() sorts and filters by it.
                            // The list starts from the top, as the old place means little in a new
                            // order.
                            m_listing->setCondition(chosen, m_hasSeenFilters);
                            closePopup();
                            showFromTop();
                        },
                    .priority = TouchPriority::LIST - 50});
    popup->setPosition(rzlayout::common::SORT_POPUP_POSITION.getCenterPoint());
    // Touches go to the popup and its button only.
    m_popup = RZTouchStopLayer::createTouchStopLayer(TouchPriority::LIST + 50);
    m_popup->addChild(popup);
    addChild(m_popup, DEPTH_POPUP);
    // A doubled tap on the button doesn't close it again.
    engine::GLView::instance().dropSecondTap();
    UIAnimation::slidIn(popup);
    if (m_use.menu) {
        m_use.menu(true);
    }
}

void CharacterBoxLayer::closePopup() {
    // The pointer is cleared at once, while the node lives on until it has slid out. A second call
    // in that time does nothing, and a tap on the button opens a fresh popup.
    if (Node* const popup = std::exchange(m_popup, nullptr)) {
        UIAnimation::slidOut(popup, UIAnimation::kLocationRight,
                             engine::Call::create([popup] { popup->removeFromParent(); }));
        if (m_use.menu) {
            m_use.menu(false);
        }
    }
}

bool CharacterBoxLayer::goBack() {
    // Read before closePopup() clears it. True tells the caller that the step back was used up
    // here, by closing the popup or because loading is still going on.
    const bool isOpen = m_popup != nullptr;
    closePopup();
    return isOpen || m_loading;
}

void CharacterBoxLayer::search(const std::string& name) {
    m_listing->search(name);
    // Later, since the field that is calling here ends with the old list.
    scheduleOnce(&CharacterBoxLayer::showFound, 0);
}

void CharacterBoxLayer::editBoxReturn(engine::EditBox* field) {
    // Leaving the field with the same name must not start a search, which would rebuild the list
    // for nothing.
    if (field->getText() != m_listing->getCondition().nameFilter) {
        search(field->getText());
    }
}

// ---- how many there are -------------------------------------------------------------------------

void CharacterBoxLayer::showCount() {
    if (m_count) {
        m_count->removeFromParent();
    }
    const int held = CharacterDataManager::getHoldCharacterCount();
    const int most = UserDataManager::getInstance().createUserData().getMaxHoldCardNum();
    const engine::Rect box = layout::CHARACTER_COUNT_INFO_BOX_FRAME.getRect();
    auto* frame = engine::NineSlice::create(layout::CHARACTER_COUNT_INFO_BOX_FRAME.getFilename(),
                                            {0, 0, 12, 12}, {4, 4, 4, 4});
    frame->setContentSize(box.size());
    frame->addChild(RZLabelTTF::createWithLayout(text::CHARACTER_BOX, layout::LABEL_HOLD_TITLE));
    frame->addChild(RZTextArea::createTextArea(
        formatText(held > most ? "<col=3>%d<col=1>/%d" : "%d/%d", held, most),
        layout::LABEL_HOLD_COUNT));
    // The layout's place belongs to the tall list. For a short one the count moves up by what the
    // list lacks: with heights of 400 and 300, by 100.
    const float frameBelow = m_use.isTall ? 0
                                          : layout::NORMAL_CHARACTER_BOX.getRect().height -
                                                layout::SMALL_CHARACTER_BOX.getRect().height;
    // Remembered for update(), which puts the count back here before it hides or shows it.
    m_countPlace = {box.midX(), box.midY() + frameBelow};
    UtilityForKorvel::addChildAt(this, frame, m_countPlace);
    frame->setZOrder(DEPTH_LABELS);
    m_count = frame;
    // The new count is visible. If a finger is on the icons right now, update() sees a change and
    // hides it in the next frame.
    m_isCountHidden = false;
}

// Hides the count while a finger is on the icons: nothing may lie over them then.
void CharacterBoxLayer::update(float) {
    if (!m_grid) {
        return;
    }
    // Keeps m_height at the grid's present height, so that a rebuilt page starts from there, and
    // yields the former one for the comparison.
    const float before = std::exchange(m_height, m_grid->getHeight());
    if (m_height != before && m_use.scrolled) {
        m_use.scrolled();
    }
    const Place place = placeOf(m_use);
    // Written through references into static storage, so the place outlasts this layer however it
    // is left.
    place.page = m_page;
    place.height = m_height;
    const bool isHidden = m_grid->isOperating();
    // Goes on only in the frame in which a finger comes or goes; otherwise the movement below
    // would start anew in each frame.
    if (std::exchange(m_isCountHidden, isHidden) == isHidden) {
        return;
    }
    // The rise may still be running when the next touch comes. Without stopping it and resetting
    // the place, the count could end up beside its spot.
    m_count->stopAllActions();
    m_count->setPosition(m_countPlace);
    if (isHidden) {
        UtilityForKorvel::setAllOpacity(m_count, 0);
    } else {
        UtilityForKorvel::setAllOpacity(m_count, 255);
        UIAnimation::addEaseMoveFrom(m_count, {0, -kCountRise}, 2 * UIAnimation::DEFAULT_DURATION,
                                     0.5f);
    }
}
