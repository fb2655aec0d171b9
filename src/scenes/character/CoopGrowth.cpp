/*
 * Builds the popups for releasing, raising and explaining a character's co-op abilities. Release
 * and raise read the character when they open, send their request through askServer and report
 * back through callbacks, so the screen behind can refresh itself. Those callbacks carry a copy of
 * the CoopGrowth object, which may therefore be a temporary; the copy still refers to the same
 * screen, so that one has to live on. Explaining and help send no request.
 */
#include "scenes/character/CoopGrowth.h"

#include "data/coop/CoopAbilities.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/master/coop/MstCoopActionModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/WeakPointer.h"
#include "scenes/character/CoopRaisePanel.h"
#include "text/character_detail.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/AttributeSign.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/tutorial.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/skill/SkillPopups.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace texts = rzresource::character_detail;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
constexpr float kWidth = 250;

// The attribute, types and style that the character has as a captain.
Node* createSigns(const CharacterDataDetail& character) {
    const std::string attribute = getAttributeSignFilename(character.getCoopAttribute());
    // Type 0 and types from 900 up share one picture: 3 gives filter_type_icn_3.png, 900 gives the
    // one for others.
    const auto type = [](int id) {
        return id == 0 || id >= 900 ? std::string("filter_type_icn_others.png")
                                    : formatText("filter_type_icn_%d.png", id);
    };
    // Attribute and main type are in the row even when the character has none, with a picture that
    // says so. Second type and style are added only if present, which makes two to four signs.
    std::vector<std::string> pictures = {
        attribute.empty() ? "filter_attribute_none.png" : attribute, type(character.characterType)};
    if (character.subCharacterType != 0) {
        pictures.push_back(type(character.subCharacterType));
    }
    if (character.piratesStyle > 0) {
        pictures.push_back(formatText("filter_style_icon_%02d.png", character.piratesStyle));
    }
    constexpr float kHeight = 30;
    constexpr float kSign = 20;
    Node* row = engine::make<Node>();
    row->setContentSize({kWidth, kHeight});
    addChildAt(
        row,
        RZLabelTTF::createWithColor(texts::COOP_RELEASE_POPUP_CAPTAIN_STATUS_LABEL,
                                    FontCodes::FONT_PATTERN_12, FontCodes::FONT_COLOR_YELLOW),
        {8, kHeight / 2}, {0, 0.5f});
    // Signs advance by 24, so four of them start at 140, 164, 188 and 212.
    float x = 140;
    for (const std::string& picture : pictures) {
        Node* sign = safeCreateForCCSprite(picture);
        // A picture 40 high is scaled by 0.5. The lower bound of 1 avoids a division by zero for a
        // picture without a size.
        sign->setScale(kSign / std::max(1.0f, sign->getContentSize().height));
        addChildAt(row, sign, {x, kHeight / 2}, {0, 0.5f});
        x += kSign + 4;
    }
    return row;
}

// A header with its description below. The text is made before the node, because its wrapped
// height decides how tall the node is and where the header goes.
Node* createAbility(const std::string& title, const std::string& description) {
    Node* header = safeCreateForCCSprite("common_list_header.png");
    const engine::Size size = header->getContentSize();
    addChildAt(header,
               RZLabelTTF::createWithColor(title, FontCodes::FONT_PATTERN_12,
                                           FontCodes::FONT_COLOR_YELLOW),
               UtilityForKorvel::getNodeCenter(size));
    RZTextArea* text = RZTextArea::createTextAreaAutoResizeHeight(
        description, kWidth - 46, {.pattern = FontCodes::FONT_PATTERN_12});
    const float height = text->getContentSize().height;
    Node* node = engine::make<Node>();
    // With a header 20 high and a text 30 high the node is 65 high: the text fills 6 to 36, the
    // header 42 to 62, and 3 remain above.
    node->setContentSize({kWidth, size.height + height + 15});
    addChildAt(node, text, {16, 6}, {0, 0});
    addChildAt(node, header, {6, height + 12}, {0, 0});
    return node;
}

// All that a release brings, in a window that scrolls.
Node* createAbilities(const CharacterDataDetail& shown) {
    // There may be no action for this pair of types; its row then keeps the header over an empty
    // text.
    const auto action =
        MstCoopActionModel::loadCoopActionDescription(shown.characterType, shown.subCharacterType);
    // The level passed for skill texts is 1, whatever the character has, as this popup is about
    // what a release gives.
    Node* const rows[] = {
        createSigns(shown),
        createAbility(
            texts::COOP_RELEASE_POPUP_CAPTAIN_SKILL_LABEL,
            MstCoopLeaderSkillModel::loadCoopLeaderSkillDescription(shown.getCoopAttribute(), 1)),
        createAbility(texts::COOP_RELEASE_POPUP_SKILL_LABEL,
                      MstCoopSkillModel::loadCoopSkillDescription(shown.piratesStyle, 1)),
        createAbility(texts::COOP_RELEASE_POPUP_ACTION_LABEL,
                      action ? action->description.value() : "")};
    // First the sum of all heights, then the top edge of the next row. Rows of 30 and 65 give a
    // body of 95, with the first hung at 95 and the second at 65, so the array's order reads from
    // top to bottom.
    float height = 0;
    for (const Node* row : rows) {
        height += row->getContentSize().height;
    }
    Node* body = engine::make<Node>();
    body->setContentSize({kWidth, height});
    for (Node* row : rows) {
        addChildAt(body, row, {0, height}, {0, 1});
        height -= row->getContentSize().height;
    }
    return body;
}

// An icon beside a plate that carries the book's name on the left and the quantity on the right.
Node* createBook(const MstLimitBreakItemModel& book, int quantity) {
    Node* plate = safeCreateForCCSprite("common_character_window_fight_together_bg_narrow.png");
    const engine::Size size = plate->getContentSize();
    constexpr float kIcon = 32;
    Node* icon = safeCreateForCCSprite(book.thumbnailImageFileName);
    icon->setScale(kIcon / std::max(1.0f, icon->getContentSize().width));
    Node* row = engine::make<Node>();
    row->setContentSize({size.width + kIcon + 4, std::max(size.height, kIcon)});
    const float middle = row->getContentSize().height / 2;
    addChildAt(row, icon, {0, middle}, {0, 0.5f});
    addChildAt(row, plate, {kIcon + 4, middle}, {0, 0.5f});
    // The texts are children of the plate, so x counts from its left edge and not from the row's.
    // Anchor 1 lets a longer quantity grow to the left.
    const auto add = [&](const std::string& text, float x, float anchor) {
        addChildAt(plate, RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_12),
                   {x, size.height / 2}, {anchor, 0.5f});
    };
    add(book.name, 8, 0);
    add(std::to_string(quantity), size.width - 8, 1);
    return row;
}

}  // namespace

// Shows what a release brings and what it takes, and sends the request on "yes". The character is
// read once, so the one the player saw is the one the request is for.
void CoopGrowth::release(std::function<void(bool isByLevel)> released,
                         const std::optional<Lesson>& lesson) const {
    const ShownCharacter character = m_character();
    const bool isByLevel = CoopAbilities::isReleasedByLevel(*character.whole);
    const int64_t bookId = CoopAbilities::getBookId(character);
    // The lesson lends a book.
    const int books = UserDataManager::getInstance().getUserItemQuantity(bookId) + (lesson ? 1 : 0);
    // The popup is gone with the tap: nothing can be spent twice.
    const auto release = [growth = *this, character, isByLevel, released, lesson] {
        askServer(
            &growth.m_screen,
            [&character, &lesson](RZHttpAgent& agent, AsyncCallback done) {
                lesson ? lesson->request(agent, std::move(done))
                       : CoopAbilities::release(character, agent, std::move(done));
            },
            [growth, isByLevel, released, lesson](ASYNC_RESULT result) {
                // Exactly one callback follows a reply: released after a success, the lesson's
                // failed after a failure in a lesson, and otherwise m_changed, so that the screen
                // can catch up with the real state.
                if (result == ASYNC_RESULT_SUCCESS) {
                    released(isByLevel);
                } else if (lesson) {
                    lesson->failed(result);
                } else {
                    growth.m_changed();
                }
            });
    };
    // May capture by reference, as it is called below while the rows are put together. A release
    // by level needs no book, so no item is looked up for it.
    const auto createPrice = [&]() -> PopupRow {
        if (isByLevel) {
            return texts::COOP_RELEASE_POPUP_CONFIRM_LABEL;
        }
        return createBook(MstLimitBreakItemModel::getItemModel(
                              MstLimitBreakItemModel::ITEM_TYPE_COOP_BOOK, bookId),
                          books);
    };
    // Stays an empty function outside a lesson, yet still takes the first place among the rows.
    std::function<void(RZPopupWindow&)> addArrow;
    if (lesson) {
        addArrow = [](RZPopupWindow& window) {
            constexpr engine::Point kButton{120, 33};
            // The leading :: is needed: inside this class plain Lesson means CoopGrowth::Lesson,
            // which has no arrow.
            window.addChild(::Lesson::createArrow(
                LessonArrow::atButton(rzlayout::tutorial::GOTO_REINFORCE_ARROW), kButton));
        };
    }
    constexpr float kHeight = 200;
    // The last text depends on level first and books second. A release by level gets the orange
    // label even with no books; otherwise one book gives the text about using it, and none gives
    // the text about lacking it.
    Popup popup{
        .title = texts::COOP_RELEASE_POPUP_TITLE,
        .rows = {addArrow, 8, PopupRow::scrolled(createAbilities(*character.record), kHeight), 8,
                 createPrice(), 4,
                 isByLevel
                     ? PopupRow(texts::COOP_RELEASE_POPUP_LV_MAX_LABEL, PopupRow::FONT_COLOR_ORANGE)
                 : books > 0 ? PopupRow(texts::COOP_RELEASE_POPUP_USE_ITEM_LABEL)
                             : PopupRow(texts::COOP_RELEASE_POPUP_NO_ITEM_LABEL),
                 8},
        .buttons = {Popup::yes(release)}};
    if (lesson) {
        // In a lesson only "yes" leads on: this unseen button keeps the back key from working.
        popup.buttons.push_back({.label = "", .when = [] { return false; }, .isBack = true});
    } else {
        // "Yes" works only if the level suffices or there is at least one book, as counted when
        // the popup opened.
        popup.buttons[0].when = [isPossible = isByLevel || books > 0] { return isPossible; };
        popup.buttons.push_back(Popup::no());
    }
    m_screen.popups().show(popup);
}

// Opens the panel for raising abilities. It stays open over several requests, so after a reply it
// may be shown again with the character's new values.
void CoopGrowth::raise() const {
    const auto close = m_screen.popups().closing(m_changed);
    // The raise callback goes into the panel's creation but also has to reach the panel. This
    // shared holder solves that: the callback gets it empty, and it is filled once the panel
    // exists. Being weak, it yields null if a reply arrives after the panel is gone.
    const auto panel = std::make_shared<WeakPointer<CoopRaisePanel>>();
    const auto raise = [growth = *this, panel](const CoopAbilities::Increase& increase) {
        askServer(
            &growth.m_screen,
            [&](RZHttpAgent& agent, AsyncCallback done) {
                CoopAbilities::raise(growth.m_character(), increase, agent, std::move(done));
            },
            // What was chosen stays after a refusal; not after a lost reply, or it would be paid
            // twice.
            [growth, panel](ASYNC_RESULT result) {
                // Runs before the panel is shown again, so that m_character is asked only after
                // the owner has heard of the change.
                growth.m_changed();
                CoopRaisePanel* shown = panel->get();
                if (shown && (result == ASYNC_RESULT_SUCCESS || shown->isOutdated())) {
                    shown->show(growth.m_character());
                }
            });
    };
    // Must come before the holder is filled, and both before the popup opens.
    CoopRaisePanel* node =
        CoopRaisePanel::create(m_character(), kPriority, {.raise = raise, .close = close});
    *panel = node;
    // Takes the panel's width and starts without a height; that is fitted by resizeHeight, which
    // has to follow addItem.
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(kPriority, {node->getContentSize().width, 0});
    popup->addHeight(-RZPopupWindow::MARGIN);
    popup->addItem(node);
    popup->resizeHeight();
    // Dismissing the popup does nothing while the panel celebrates, so the animation isn't cut
    // off. If the panel no longer exists, the popup still closes.
    m_screen.popups().show(popup, [panel, close] {
        if (const CoopRaisePanel* shown = panel->get(); !shown || !shown->isCelebrating()) {
            close();
        }
    });
}

void CoopGrowth::explain(CoopPage::Skill skill) const {
    const ShownCharacter character = m_character();
    // The three creators share one signature, so the skill only selects which of them to call.
    // Whatever is neither Captain nor Special gets the action's popup.
    const auto create =
        skill == CoopPage::Skill::Captain   ? SkillPopups::createCoopCaptainSkillDetailPopup
        : skill == CoopPage::Skill::Special ? SkillPopups::createCoopSkillDetailPopup
                                            : SkillPopups::createCoopActionDetailPopup;
    // No callback is passed here, unlike in raise: reading a description changes nothing.
    const auto close = m_screen.popups().closing();
    // A creator may return null, and then no popup opens.
    if (RZPopupWindow* popup = create(*character.record, close, kPriority)) {
        m_screen.popups().show(popup, close);
    }
}

void CoopGrowth::showHelp() const {
    constexpr int kCategory = 5;
    // The layer goes in through add rather than show, and only if it could be created.
    if (auto* help = UtilityForHelp::HelpPopupLayer::create(kCategory, kPriority, {},
                                                            {.size = {320, 370}})) {
        m_screen.popups().add(help);
    }
}
