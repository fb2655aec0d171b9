/*
 * Adds the rows between the icons of one page to the grid's options: the search field on the first
 * page, and the bars that head the two parts of a list. addTo() decides from the listing and the
 * page which rows are due. The methods it calls build the nodes, register their buttons in
 * options.buttons and pass each row to add() with the number of the page's icons before it. Rows
 * at the same place are added from top to bottom, so the search field precedes the first bar, and
 * a bar its notice.
 */
#include "ui/character/CharacterBoxRows.h"

#include "data/growth/ReinforceContext.h"
#include "data/user/UserDataManager.h"
#include "engine/NineSlice.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/character_box.h"
#include "text/reinforce_material_select.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterListing.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterbox.h"
#include "ui/layout/reinforce_material_select.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupEditBox.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
using rzresource::StringResource;
using Options = CharacterGrid::Options;
using Row = CharacterGrid::Row;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::reinforce_material_select;
namespace layout = rzlayout::characterbox;

namespace {

constexpr float kGap = 8;

// The captions of both bars, and what is said under a bar whose part is empty. The power-ups name
// just their captions and share NO_MATERIAL for both notices.
struct Bars {
    const StringResource& first;
    const StringResource& second;
    const StringResource& noFirst = text::NO_MATERIAL;
    const StringResource& noSecond = text::NO_MATERIAL;
};

// Without a power-up the list is in the order for co-op captains.
const Bars& barsOf(const ReinforceContext* growth) {
    // In the order of REINFORCE_KIND.
    static const Bars kGrowth[] = {
        {text::LEVEL_MATERIAL_BAR, text::LEVEL_MATERIAL_OTHER_BAR},
        {text::OPTION_SKILL_MATERIAL_BAR, text::OPTION_SKILL_MATERIAL_OTHER_BAR},
        {text::SUPPORT_SKILL_MATERIAL_BAR, text::SUPPORT_SKILL_MATERIAL_OTHER_BAR},
        {text::POTENTIAL_SKILL_MATERIAL_BAR, text::POTENTIAL_SKILL_MATERIAL_OTHER_BAR},
        {text::SKILL_MATERIAL_BAR, text::SKILL_MATERIAL_OTHER_BAR},
        {text::STATUS_MATERIAL_BAR, text::STATUS_MATERIAL_OTHER_BAR},
        {text::PIRATES_SKILL_MATERIAL_BAR, text::PIRATES_SKILL_MATERIAL_OTHER_BAR},
        {text::LEVEL_LIMIT_BREAK_MATERIAL_BAR, text::LEVEL_LIMIT_BREAK_MATERIAL_OTHER_BAR},
    };
    static const Bars kCaptains{
        text::MULTI_QUEST_UNLOCKED_COOP, text::MULTI_QUEST_NOT_UNLOCKED_COOP,
        text::NO_UNLOCKED_COOP_CHARA_FOUND, text::NO_LOCKED_COOP_CHARA_FOUND};
    // The kind is the index into the eight entries, without a check here. addTo() keeps out
    // REINFORCE_AUTOMATIC and the kinds after it, so a new kind below that needs its own entry at
    // the right place.
    return growth ? kGrowth[growth->kind] : kCaptains;
}

// "room" is the part of the bar's width that the caption may not use. The words begin kGap from
// the left, so a room of 2 * kGap leaves 8 points on either side.
Sprite* createBar(const StringResource& caption, float room) {
    Sprite* bar = safeCreateForCCSprite(
        rzlayout::reinforce_material_select::CHARACTER_BAR_OTHER.getFilename());
    const Size size = bar->getContentSize();
    RZSlideText* words = RZSlideText::create(caption, {.width = static_cast<int>(size.width - room),
                                                       .height = static_cast<int>(size.height),
                                                       .pattern = FontCodes::FONT_PATTERN_11,
                                                       .color = FontCodes::FONT_COLOR_YELLOW});
    addChildAt(bar, words, {kGap, size.height / 2}, {0, 0.5f});
    words->startInnerScheduler();
    return bar;
}

// The corners of 4 by 4 points keep their shape while the rest of the 12 by 12 image is stretched
// to the width of the list.
Node* createNotice(const StringResource& words, float width) {
    constexpr float kHeight = 50;
    auto* frame =
        engine::NineSlice::create("common_box_frame_01.png", {0, 0, 12, 12}, {4, 4, 4, 4});
    frame->setContentSize({width, kHeight});
    addChildAt(frame, RZLabelTTF::createNormalFont(words, RZLabelTTF::FONT_PATTERN_11),
               {width / 2, kHeight / 2});
    return frame;
}

// How far the plus values can go.
Node* createPlusLimits() {
    // Read each time the row is built, so that a page made anew shows the present limits.
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    Sprite* plate = safeCreateForCCSprite("filter_character_cottoncandy_text_bg.png");
    const Size size = plate->getContentSize();
    RZSlideText* limits = RZSlideText::create(
        formatText(rzresource::character_box::STATUS_MAX_DISPLAY.get(), user.getMaxPlusAttack(),
                   user.getMaxPlusStamina(), user.getMaxPlusHealing()),
        {.width = static_cast<int>(size.width),
         .height = static_cast<int>(size.height),
         .pattern = FontCodes::FONT_PATTERN_10});
    addChildAt(plate, limits, {size.width / 2, size.height / 2});
    limits->setLabelCenter();
    limits->startInnerScheduler();
    return plate;
}

// "before" counts the icons of this page that stand above the row, not those of the whole list; 0
// puts it above them all.
void add(Options& options, unsigned before, Node* node, Row::Align align = Row::LEFT,
         float above = kGap, float below = kGap) {
    options.rows.push_back({.insertIndex = before,
                            .node = node,
                            .marginTop = above,
                            .marginBottom = below,
                            .align = align});
}

}  // namespace

// An empty list still gets the field if a name is searched, as the player could not otherwise
// change or clear a search that finds nobody. Without a search, an empty list has nothing to look
// through and gets no field.
void CharacterBoxRows::addTo(Options& options) const {
    const bool isSearched = !listing.getCondition().nameFilter.empty();
    if (page == 0 && (listing.count() > 0 || isSearched)) {
        addSearch(options);
    }
    // Null "growth" passes, for the captains' bars. An empty list gets no bars at all, so the
    // notices are for lists in which just one part is empty. It also means that addSecondBar() can
    // count on a last page.
    const bool hasBars = listing.hasParts() && (!growth || growth->kind < REINFORCE_AUTOMATIC);
    if (hasBars && listing.count() > 0) {
        if (page == 0) {
            addFirstBar(options);
        }
        addSecondBar(options);
    }
}

void CharacterBoxRows::addSearch(Options& options) const {
    constexpr int kLongestName = 64;
    const std::string& name = listing.getCondition().nameFilter;
    RZPopupEditBox* field = RZPopupEditBox::create(0, layout::NAME_FILTER_FIELD.getFilename(),
                                                   layout::NAME_FILTER_FIELD.getRect().height);
    field->setMaxLength(kLongestName);
    field->setInputMode(engine::InputMode::SingleLine);
    if (RZLanguage::getCurrentLanguage() != RZLanguage::LANGUAGE_JAPANESE) {
        field->setInputFlag(engine::InputFlag::Sensitive);
    }
    field->setPlaceHolder(rzresource::character_box::NAME_FILTER_PLACE_TEXT);
    field->setDelegate(searcher);
    field->setText(name);
    // The field scrolls with the list, which hears taps on it.
    field->setTouchEnabled(false);
    Node* clear =
        safeCreateForCCSprite(name.empty() ? layout::NAME_FILTER_CLEAR_BTN_OFF.getFilename()
                                           : layout::NAME_FILTER_CLEAR_BTN_ON.getFilename());

    const Size size = field->getContentSize();
    Node* row = Node::create();
    row->setContentSize({options.area.width, size.height});
    addChildAt(row, field, {size.width / 2, size.height / 2});
    // Leaves 3 points between the two: beside a field 200 wide, a button 30 wide has its middle at
    // 200 + 15 + 3 = 218 and its left edge at 203.
    addChildAt(row, clear, {size.width + clear->getContentSize().width / 2 + 3, size.height / 2});
    // The list may have scrolled since the field was placed, so its position is brought up to date
    // before editing starts.
    options.buttons.add(field, [field] {
        field->updateEditBoxPosition();
        field->startEditing();
    });
    // The same condition as for the image: the "off" button is just a picture and takes no taps.
    if (!name.empty()) {
        // The function is copied into the handler, which runs long after this method and so must
        // not rely on this object.
        options.buttons.add(clear, [clearSearch = clearSearch] {
            SoundManager::playSE("se_move.ogg");
            clearSearch();
        });
    }
    add(options, 0, row);
}

// For a power-up the bar carries a button that leads to more materials, lit up when the list has
// none to offer; the captains' bar has no button.
void CharacterBoxRows::addFirstBar(Options& options) const {
    using namespace rzlayout::reinforce_material_select;
    const Bars& bars = barsOf(growth);
    const bool isEmpty = listing.getFirstCount() == 0;
    const bool hasLimits = growth && growth->kind == REINFORCE_STATUS;
    Sprite* button =
        growth ? safeCreateForCCSprite(CHARACTER_BAR_GET_BUTTON.getFilename()) : nullptr;
    const Size buttonSize = button ? button->getContentSize() : Size{};
    // Without a button the size is zero and 11 points stay free. With one, the words begin at 8
    // and end 3 points before the button, as 8 + (width - button - 11) = width - button - 3.
    Sprite* bar = createBar(bars.first, buttonSize.width + 11);
    if (button) {
        const Size size = bar->getContentSize();
        addChildAt(bar, button, {size.width - buttonSize.width / 2, size.height / 2});
        if (isEmpty) {
            addChildAt(button,
                       UtilityForLayout::safeCreateForSSPlayer(
                           GET_MATERIAL_BUTTON_LIGHT_EFFECT.getFilename()),
                       {buttonSize.width / 2, buttonSize.height / 2});
        }
        options.buttons.add(button, [guide = guide] {
            SoundManager::playTapSE();
            if (guide) {
                guide();
            }
        });
    }
    // The limits belong to this bar, so the usual margins between the two rows shrink to 2 below
    // the bar and 0 above the limits.
    add(options, 0, bar, Row::LEFT, kGap, hasLimits ? 2 : kGap);
    if (hasLimits) {
        add(options, 0, createPlusLimits(), Row::CENTER, 0);
    }
    if (isEmpty) {
        add(options, 0, createNotice(bars.noFirst, options.area.width));
    }
}

// The bar stands before the first character of the second part, on whichever page that falls. With
// 50 to a page and 60 in the first part, it goes to page 60 / 50 = 1, before icon 60 - 50 = 10.
void CharacterBoxRows::addSecondBar(Options& options) const {
    const Bars& bars = barsOf(growth);
    const size_t before = listing.getFirstCount();
    const bool isEmpty = before >= listing.count();
    // If the first part takes up the whole list, the bar goes below the last icon. With 100 of 100
    // characters and 50 to a page, the division would give page 2, which does not exist; the last
    // page is 1, and the bar's index there is 100 - 50 = 50.
    const size_t pageOfBar = isEmpty ? listing.pageCount() - 1 : before / listing.getPageSize();
    if (page != pageOfBar) {
        return;
    }
    const auto index = static_cast<unsigned>(before - page * listing.getPageSize());
    add(options, index, createBar(bars.second, 2 * kGap));
    if (isEmpty) {
        add(options, index, createNotice(bars.noSecond, options.area.width));
    }
}
