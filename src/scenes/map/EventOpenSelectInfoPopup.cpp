/*
 * Shows an event's character and quests as rows of a list in a popup, with buttons to open the
 * event or close the popup. init() copies the event, quests and actions before it builds the rows,
 * which read them from the members. Rows and touches are tied together by tags: a quest's row
 * carries its index in m_quests, and the parts that answer to touches carry a Part. The touch
 * methods look up the part under the finger and either show a balloon or hand the quest or
 * character to m_actions.
 */
#include "scenes/map/EventOpenSelectInfoPopup.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/HighestForm.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/map/QuestIcon.h"
#include "sound/SoundManager.h"
#include "text/event_open.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using lussetApp::ui::WNListView;
using lussetApp::ui::WNListViewEventArgs;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace places = rzlayout::area_map;

namespace {

// A row of 250 with the list's left space of 10 leaves another 10 at the right.
constexpr float kWidth = 270;
constexpr float kHighest = 360;
constexpr engine::Size kQuestSize{250, 70};

// What rows are made of that answers to touches.
enum Part { DETAILS = 1, RULES, BALLOON };

Node* slide(const std::string& text, int width) {
    RZSlideText* line = RZSlideText::create(
        text, {.width = width, .height = 16, .pattern = FontCodes::FONT_PATTERN_12});
    line->startInnerScheduler();
    return line;
}

// False if the row has no such part or the event carries no touch. The part's own rectangle is
// brought into world coordinates, so the test also holds when the list has scrolled or the part is
// scaled, like the character's icon.
bool isTouched(const Node* row, int tag, const WNListViewEventArgs& args) {
    const Node* part = row->getChildByTag(tag);
    return part && args.touch &&
           part->getNodeToWorldTransform()
               .apply(engine::Rect({}, part->getContentSize()))
               .contains(args.touch->getLocation());
}

}  // namespace

EventOpenSelectInfoPopup* EventOpenSelectInfoPopup::create(const EventOpenInfo& event,
                                                           const std::vector<QuestInfo>& quests,
                                                           const Actions& actions) {
    return engine::make<EventOpenSelectInfoPopup>(event, quests, actions);
}

bool EventOpenSelectInfoPopup::init(const EventOpenInfo& event,
                                    const std::vector<QuestInfo>& quests, const Actions& actions) {
    using namespace rzresource::event_open;
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(TouchPriority::POPUP);
    addBlackLayer();
    m_event = event;
    m_quests = quests;
    m_actions = actions;

    std::vector<Node*> rows;
    // An event without a character shows only its quests. createCharacterRow() follows the pointer
    // and relies on this check.
    if (m_event.character) {
        rows.push_back(safeCreateForCCSprite(places::QUEST_INFO_TITLE_CHARACTER.getFilename()));
        rows.push_back(createCharacterRow());
    }
    for (size_t i = 0; i < m_quests.size(); ++i) {
        rows.push_back(createQuestRow(i));
    }
    constexpr float kGap = 5;
    // A gap above the first row and one below each. Three quests and no character make 5 + 3 * 75
    // = 230; five would make 380, so the list stays at 360 and scrolls.
    float height = kGap;
    for (const Node* row : rows) {
        height += row->getContentSize().height + kGap;
    }
    WNListView* list = WNListView::createVertical({kWidth, std::min(height, kHighest)});
    list->setSpaces({.row = kGap, .top = kGap, .left = 10});
    for (size_t i = 0; i < rows.size(); ++i) {
        list->addItem(rows[i]);
    }
    list->registerEventListener(this);
    list->setTouchPriority(TouchPriority::POPUP);

    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(TouchPriority::POPUP, {300, 0});
    // Without an action to open, the popup has just the button that closes it.
    if (m_actions.open) {
        popup->addTwoButton(OPEN, m_actions.open, CANCEL, m_actions.close, -1, -1,
                            RZCommonButton::BUTTON_ORANGE);
    } else {
        popup->addButton(CANCEL, m_actions.close);
    }
    popup->addHeight(8);
    // The list is wrapped in a node of its size, which also takes the scroll bar, so that the bar
    // lies beside the rows and doesn't scroll with them.
    Node* area = Node::create();
    area->setContentSize(list->getContentSize());
    area->addChild(list);
    popup->addItem(area);
    UtilityForList::addVerticalScrollBar(area, list->getScrollView(), -1, {.rightInset = 2});
    popup->addHeight(RZPopupWindow::MARGIN);
    // The popup was created with a height of 0, so it is sized once everything has been added.
    popup->resizeHeight();
    addChild(popup);
    return true;
}

void EventOpenSelectInfoPopup::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    // Called through a copy, as m_actions goes away with the popup while the function is still
    // running.
    const auto close = m_actions.close;  // which ends this popup
    close();
}

// The row gets no tag, unlike those of the quests. itemTouchSelected() tells it from them by that.
// Only the icon is marked DETAILS, so a touch on the name does nothing.
Node* EventOpenSelectInfoPopup::createCharacterRow() {
    const CharacterDataLite& character = *m_event.character;
    Node* row = Node::create();
    row->setContentSize({kQuestSize.width, 56});
    auto* icon = UtilityForCharacter::createNormalCharacterIconSprite(character.characterId);
    icon->addVersusIcon(character.hasVersusChildCharacters);
    icon->setScale(0.95f);
    addChildAt(row, icon, {5, 28}, {0, 0.5f}, DETAILS);
    addChildAt(row, slide(character.name + " " + character.subName, 175), {68, 28}, {0, 0.5f});
    return row;
}

Node* EventOpenSelectInfoPopup::createQuestRow(size_t index) {
    const QuestInfo& quest = m_quests[index];
    Node* row = Node::create();
    row->setContentSize(kQuestSize);
    // Leads from a touched row back to its quest, so it must stay the index in m_quests.
    row->setTag(static_cast<int>(index));
    auto* frame = engine::NineSlice::create(places::TTL_BASE.getFilename());
    frame->setContentSize(kQuestSize);
    addChildAt(row, frame, {0, 0}, {0, 0});
    const bool isLast = index + 1 == m_quests.size();
    // Colosseum quests are numbered from 1, and the last one is told that it is the last.
    addChildAt(row,
               m_event.isColosseumType()
                   ? QuestIcon::createColosseumQuestIcon(quest, static_cast<int>(index) + 1, isLast)
                   : QuestIcon::createEventQuestIcon(quest),
               {35, 37});
    addChildAt(row, slide(quest.questTitle, 135), {66, 45}, {0, 0});
    RZLabelTTF* battles = RZLabelTTF::createNormalFont(
        formatText(rzresource::event_open::ROUND.get(), quest.battleNum),
        places::EVENT_QUESTINFO_ROUND_TEXT.getFontPattern());
    battles->setColor(engine::Color3{250, 255, 60});
    addChildAt(row, battles, {66, 19}, {0, 0});
    addChildAt(row, safeCreateForCCSprite(places::TTL_BTN_DETAIL.getFilename()), {222, 28},
               {0.5f, 0.5f}, DETAILS);
    if (quest.canReceiveJewel) {
        addChildAt(row, safeCreateForCCSprite(places::TTL_JEWEL.getFilename()), {214, 52});
    }
    // The button and its balloon are made together or not at all, so a row with RULES also has a
    // BALLOON.
    if (isNeedDisplayQuestConditionAtention(quest)) {
        addChildAt(row, safeCreateForCCSprite(places::TTL_BTN_CONDITION.getFilename()), {165, 27},
                   {0.5f, 0.5f}, RULES);
        Sprite* balloon = safeCreateForCCSprite(places::EVENT_CONDITION_BASE.getFilename());
        const engine::Size& size = balloon->getContentSize();
        // A picture of the rules goes before their text. The text is 40 narrower than the balloon
        // and starts at 28, behind the icon, which leaves 12 free at the right.
        Node* words = quest.conditionImageFileName.empty()
                          ? slide(quest.conditionSlideText, static_cast<int>(size.width) - 40)
                          : safeCreateForCCSprite(quest.conditionImageFileName);
        addChildAt(balloon, safeCreateForCCSprite(places::CONDITION_ICON.getFilename()),
                   {0, size.height / 2}, {0, 0.5f});
        addChildAt(balloon, words, {28, size.height / 2}, {0, 0.5f});
        // Hidden until the RULES button is touched. It is added last and lies across the middle of
        // the row.
        addChildAt(row, balloon, {kQuestSize.width / 2, 50}, {0.5f, 0.5f}, BALLOON)
            ->setVisible(false);
    }
    return row;
}

// True if a condition is worth showing. No conditions at all give false, and so does a turn limit
// with a forced defeat when it is the quest's sole condition. Together with another condition it
// is shown.
bool EventOpenSelectInfoPopup::isNeedDisplayQuestConditionAtention(const QuestInfo& quest) {
    using Condition = MstQuestConditionModel;
    const std::vector<Condition> conditions = Condition::getConditionData(quest.questId);
    bool isNeeded = false;
    bool endsInDefeat = false;
    for (const Condition& condition : conditions) {
        // The cheaper first clear matters only while the quest is uncleared and costs stamina. It
        // can add a reason to show the rules but doesn't take away one found earlier.
        if (condition.conditionType == Condition::CONDITION_TYPE_REDUCE_STAMINA_FIRST_CLEAR) {
            isNeeded = isNeeded || (!quest.isClear() && quest.stamina > 0);
            continue;
        }
        isNeeded = true;
        const JsonTree tree(condition.effectsJson);
        endsInDefeat =
            endsInDefeat || (condition.conditionType == Condition::CONDITION_TYPE_TURN_LIMIT &&
                             ServerObject(tree).integer("force_gameover") == 1);
    }
    // A story that has to be lost is no rule to know.
    return isNeeded && (!endsInDefeat || conditions.size() > 1);
}

// ---- touches ----

void EventOpenSelectInfoPopup::setBalloonsVisible(const Node* row, bool isVisible) {
    // Rows without rules, such as the character's, have no balloon and are left alone.
    if (Node* balloon = row->getChildByTag(BALLOON)) {
        balloon->setVisible(isVisible);
    }
}

// The balloon shows only while the finger is down: it opens here and is hidden again in
// itemTouchEnded() or itemTouchCancelled().
void EventOpenSelectInfoPopup::itemTouchBegan(WNListView*, WNListViewEventArgs* args) {
    const Node* row = args->item->getNode();
    if (isTouched(row, RULES, *args)) {
        setBalloonsVisible(row, true);
    }
}

void EventOpenSelectInfoPopup::itemTouchCancelled(WNListView*, WNListViewEventArgs* args) {
    setBalloonsVisible(args->item->getNode(), false);
}

void EventOpenSelectInfoPopup::itemTouchEnded(WNListView*, WNListViewEventArgs* args) {
    // Hidden wherever the finger is lifted, even if it has left the button by then.
    setBalloonsVisible(args->item->getNode(), false);
}

void EventOpenSelectInfoPopup::itemTouchSelected(WNListView*, WNListViewEventArgs* args) {
    const Node* row = args->item->getNode();
    // Touches beside the DETAILS part open nothing, including those on the RULES button.
    if (!isTouched(row, DETAILS, *args)) {
        return;
    }
    SoundManager::playTapSE();
    // Quest rows have tags from 0 up. The title row has no tag either but also no DETAILS part, so
    // whatever else gets here is the character's row and m_event.character is set.
    if (row->getTag() >= 0) {
        m_actions.showQuest(m_quests[row->getTag()]);
    } else if (const auto character = CharacterDataFactory::createCharacterDataFromMasterData(
                   m_event.character->characterId)) {
        // Raised to his highest values before he is shown. If he can't be created from the master
        // data, nothing opens.
        setMaxLevelParamter(*character);
        m_actions.showCharacter(*character);
    }
}
